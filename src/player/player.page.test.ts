/*
 * Drives the player in a real browser as a page and its reader would, and checks what can be seen
 * from outside: places of points, sizes of elements, focus, messages on the console. Many tests
 * build a figure with a recipe, turn it into code, load it through kvxLoad, send events to the SVG
 * and read the result back from the player or the page. The tests share one document and one
 * viewport, so containers are told apart by id. What is drawn or laid out a moment later is
 * awaited with ready or polled for.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { cdp, page } from 'vitest/browser'
import { CCalculComplexe, CFonc } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CAbsMaxRep } from '../calculation/objects/frameValues'
import { CMesureAbscisse, CMesureX, CMesureY } from '../calculation/objects/measures'
import { graduationReperePourTrigoAvecPas } from '../editing/constructions/graduations'
import { RgbaColor } from '../kernel/base/colors'
import { lens } from '../kernel/base/constants'
import { type Position, WindowSize } from '../kernel/base/values'
import { implemente } from '../objects/constructions'
import { CLieuDePoints } from '../objects/display/loci'
import { CCercleOA } from '../objects/geometry/circles'
import { CRepere } from '../objects/geometry/frame'
import { CIntDroiteDroite } from '../objects/geometry/intersections'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointLieCercle, CPointLieDroite } from '../objects/geometry/linkedPoints'
import { CLieuObjetParVariable } from '../objects/geometry/objectLoci'
import type { CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import { CSegment } from '../objects/geometry/segments'
import { CMacroDisparition } from '../objects/macros/showMacros'
import {
  CMacroAffectationValeurVariable,
  CMacroIncrementationVariable,
} from '../objects/macros/valueMacros'
import type { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { CLatex } from '../objects/texts/CLatex'
import { frameFigures } from './figures/frames'
import { Recipe } from './figures/Recipe'
import type { KvxAppLecteur } from './KvxAppLecteur'
import { kvxLoad } from './kvxLoad'
import type { PlayerDocuments } from './PlayerDocuments'
import { changesWhenReopened } from './reopened'

afterEach(async () => {
  // Taking out the containers frees their ids for the next test. The viewport, adopted style
  // sheets and the body's own attributes are not touched by this and outlive a test.
  document.body.replaceChildren()
  // Pages are told a moment later what they misname.
  await new Promise(resolve => setTimeout(resolve))
  // The spies go last: a warning that comes during the wait above still reaches the mock of the
  // test that caused it, not the real console.
  vi.restoreAllMocks()
})

/**
 * The element has to be in the page before a figure is loaded into it, since kvxLoad rejects one
 * that is outside.
 */
function container(id: string): HTMLElement {
  const element = document.createElement('div')
  element.id = id
  document.body.append(element)
  return element
}

/**
 * The size that load asks for. The helper pointer divides by this width, so a figure loaded with
 * another size cannot be pointed at in its own coordinates through it.
 */
const size = { width: 500, height: 400 }
/**
 * Loads a figure into the element of that id, which is made when the page has none. Two calls with
 * the same id therefore share a container, and the second figure replaces the first. The SVG gets
 * the id with "svg-" before it, by which the tests address the figure afterwards. Options are
 * spread last, so a test can override the language or give a code instead of a reference.
 */
const load = async (id: string, figRef: string, options = {}) => {
  const player = await kvxLoad(
    document.getElementById(id) ?? container(id),
    { ...size, idSvg: `svg-${id}` },
    { isEditable: false, figRef, language: 'en', ...options },
  )
  // The cast hides that the result can be undefined, which happens when a later load into the same
  // container overtakes this one.
  return player as KvxAppLecteur
}

/** Sends a pointer event to a place of a figure, as a browser does. */
function pointer(
  type: string,
  svg: Element,
  x: number,
  y: number,
  pointerType = 'mouse',
  more: PointerEventInit = {},
) {
  // The rectangle is measured after CSS transforms, so its width tells how large the figure is
  // really shown. With the body scaled by 0.5 it is 250, the scale is 250 / 500 = 0.5, and a point
  // at x = 406 is pressed 203 pixels from the left edge.
  const { left, top, width } = svg.getBoundingClientRect()
  const scale = width / size.width
  const at = { clientX: left + x * scale, clientY: top + y * scale }
  // Such an event is handed to the element directly, without the browser asking what lies under
  // the place. The further settings come last and can replace those above, as a test does for the
  // right button.
  svg.dispatchEvent(
    new PointerEvent(type, {
      ...at,
      pointerType,
      isPrimary: true,
      bubbles: true,
      cancelable: true,
      ...more,
    }),
  )
}

// One load of three is meant to fail. It must neither stop the other two nor leave anything behind
// in its own container.
test('figures of one page live side by side, and each failure is its own', async () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  // With allSettled the rejection of the third load becomes a value that can be examined;
  // Promise.all would throw and lose the two figures that succeeded.
  const [first, second, broken] = await Promise.allSettled([
    load('one', 'fig5'),
    load('two', 'fig12'),
    kvxLoad(container('three'), size, { isEditable: false, fig: 'S29ydmFu' }),
  ])
  expect([first.status, second.status, broken.status]).toEqual([
    'fulfilled',
    'fulfilled',
    'rejected',
  ])
  expect(quiet).toHaveBeenCalled()
  // The loading overlay is the element with the role "status". None may be left, not even over the
  // container whose load was rejected.
  expect(document.querySelector('[role="status"]')).toBeNull()
  expect(document.getElementById('three')?.childElementCount).toBe(0)
  // The application that the first load gave also lists the figure of the second, so what one load
  // returns can be used for the other figures of the page.
  const player = (first as PromiseFulfilledResult<KvxAppLecteur>).value
  expect(player.getDocsIds().sort()).toEqual(['svg-one', 'svg-two'])

  // Another figure in the same place; the other one stays as it is.
  const other = document.getElementById('svg-two')?.innerHTML
  await load('one', 'fig0')
  // Reading the list under the same id after the second load shows that the document behind the id
  // was exchanged, not just the drawing: fig0 has no object of this class.
  expect(player.getList('svg-one').col.some(o => o.className === 'CPointImage')).toBe(false)
  expect(document.getElementById('svg-two')?.innerHTML).toBe(other)
  player.removeDoc('svg-one')
  // Removing a figure empties its SVG and leaves the SVG itself in the page. Were the element
  // gone, the optional chaining would give undefined and not 0.
  expect(document.getElementById('svg-one')?.childElementCount).toBe(0)

  // Of two loads in one container the later one counts.
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // Both loads start before either has finished. The overtaken one resolves with undefined and is
  // not rejected, so a page that starts two loads has no failure to handle; the container ends up
  // with a single SVG.
  const [given, kept] = await Promise.all([load('two', 'fig4'), load('two', 'fig7')])
  expect(given).toBeUndefined()
  expect(kept.getPointPosition('svg-two', 'D')).not.toBeNull()
  expect(document.querySelectorAll('#two > svg')).toHaveLength(1)
})

test.each(['mouse', 'touch', 'pen'])(
  'a point follows the %s, even in a scaled page',
  async kind => {
    const player = await load('drag', 'fig5')
    const svg = document.getElementById('svg-drag') as Element
    // Halving the page makes a distance on the screen differ from one in the figure. A player that
    // took client coordinates for its own would miss the point at 406, 306.
    document.body.style.transform = 'scale(0.5)'
    // Waiting for the queue lets the drawing catch up with the move, as the attribute of the line
    // is read below as well as the position.
    const move = async (x: number, y: number) => {
      pointer('pointermove', svg, x, y, kind)
      await player.ready()
    }
    // The page is scrolled by what the figure does not take.
    const scrolls = () =>
      svg.dispatchEvent(new TouchEvent('touchmove', { bubbles: true, cancelable: true }))
    // dispatchEvent returns false once a listener has called preventDefault. So true means that
    // the finger may scroll the page, and false, after the press on a point, that the figure has
    // taken the gesture.
    expect(scrolls()).toBe(true)
    pointer('pointerdown', svg, 406, 306, kind)
    expect(scrolls()).toBe(false)
    await move(300, 300)
    expect(player.getPointPosition('svg-drag', 'B')).toEqual({ x: 300, y: 300 })
    // The end of the drawn line has moved with the point, which shows that what depends on the
    // point was computed and displayed again.
    expect(svg.querySelector('line')?.getAttribute('x2')).toBe('300')
    // Out of the window it stays where it was last.
    await move(900, 100)
    // The release has to end the drag although it lies outside the window: the move to 200, 200
    // after it must find no point held.
    pointer('pointerup', svg, 900, 100, kind)
    await move(200, 200)
    expect(player.getPointPosition('svg-drag', 'B')).toEqual({ x: 300, y: 300 })
    // An inactive figure ignores the press on the very place where the point now lies, so the
    // following move has nothing to drag.
    player.setActive('svg-drag', false)
    pointer('pointerdown', svg, 300, 300, kind)
    await move(250, 250)
    expect(player.getPointPosition('svg-drag', 'B')).toEqual({ x: 300, y: 300 })
    // The scale sits on the body, which the cleanup after each test leaves as it is; without this
    // line the next test would start in a halved page.
    document.body.style.transform = ''
  },
)

// The column is 200 pixels high where the figure asks for 400, so its drawing is halved while its
// box keeps the width. A point at 406, 306 is then seen at 203, 153, and a move to 150, 100 means
// 300, 200 in the figure. Scaling by the width alone would go wrong here.
test('a point follows the pointer where the page leaves the figure less height than it asks for', async () => {
  const place = container('low')
  place.style.cssText = 'display: flex; flex-direction: column; height: 200px'
  const player = await load('low', 'fig5')
  const svg = document.getElementById('svg-low') as Element
  pointer('pointerdown', svg, 203, 153)
  pointer('pointermove', svg, 150, 100)
  await player.ready()
  expect(player.getPointPosition('svg-low', 'B')).toEqual({ x: 300, y: 200 })
})

// The points lie 16 apart, near enough for a press to mean either. At x = 101 the first is 1 away
// and the second 15, so the nearer one has to be taken and the other has to stay at 116.
test('of two near points the pressed one moves', async () => {
  const r = frameFigures.empty('degree')
  for (const x of [100, 116]) r.point(x, 100, { nom: `P${x}` })
  const player = await load('near', '', { fig: r.code() })
  const svg = document.getElementById('svg-near') as Element
  pointer('pointerdown', svg, 101, 100)
  pointer('pointermove', svg, 200, 200)
  // The positions are read without waiting for the queue: the coordinates of a dragged point are
  // up to date as soon as the event has been handled.
  const places = ['P100', 'P116'].map(name => player.getPointPosition('svg-near', name)?.x)
  expect(places).toEqual([200, 116])
})

// M starts halfway along a segment from x = 100 to x = 200, thus at 150. One single move jumps to
// 390, 130, far past the end, and must bring the point to the end at 200, 100 and not leave it
// where it was because the pointer is off the segment.
test('a point reaches the end of its segment however fast the pointer is', async () => {
  const r = frameFigures.empty('degree')
  const droiteLiee = r.segment(r.point(100, 100), r.point(200, 100))
  r.add(CPointLieDroite, { droiteLiee, abscisse: 0.5, nom: 'M' })
  const player = await load('fast', '', { fig: r.code() })
  const svg = document.getElementById('svg-fast') as Element
  pointer('pointerdown', svg, 150, 100)
  pointer('pointermove', svg, 390, 130)
  await player.ready()
  expect(player.getPointPosition('svg-fast', 'M')).toEqual({ x: 200, y: 100 })
})

// The two segments are horizontal, at heights 100 and 200, and so never meet. Their intersection
// is known by name but has no place, which is told by NaN in both coordinates; null is kept for a
// name that the figure does not have.
test('a point that does not exist has no place; a free one has its own before all is computed', async () => {
  const r = frameFigures.empty('degree')
  const [droite1, droite2] = [100, 200].map(y => r.segment(r.point(90, y), r.point(190, y)))
  r.add(CIntDroiteDroite, { droite1, droite2, nom: 'M' })
  r.point(50, 60, { nom: 'F' })
  const player = await load('absent', '', { fig: r.code() })
  const places = () => ['M', 'F'].map(name => player.getPointPosition('svg-absent', name))
  const expected = [
    { x: Number.NaN, y: Number.NaN },
    { x: 50, y: 60 },
  ]
  // toEqual takes NaN for equal to NaN, which a comparison with === would not.
  expect(places()).toEqual(expected)
  // The same code is put in again and the places are asked for at once, before any calculation was
  // requested. The free point has its stored coordinates, and the intersection must not show
  // numbers left from somewhere.
  player.addDoc('svg-absent', r.code(), false)
  expect(places()).toEqual(expected)
})

// Real input is sent through the browser's debugging protocol here, because it is the browser that
// says on each move which buttons are down. A synthetic event would just repeat what the test
// claims.
test('a point stays where it was dragged when a menu of the browser has taken the release', async () => {
  const player = await load('menu', 'fig0')
  const at = () => player.getPointPosition('svg-menu', 'A') ?? { x: 0, y: 0 }
  const { x } = at()
  // The test runs in a frame, and the protocol counts from the corner of the outer page. The place
  // of the frame, that of the SVG and that of the point in the figure are therefore added up.
  // Without a frame an empty rectangle adds nothing.
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect()
  const place = document.getElementById('svg-menu')?.getBoundingClientRect() as DOMRect
  const [left, y] = [frame.x + place.x + x, frame.y + place.y + at().y]
  // The button is held for the move by 20 and is up for those by 60 and 70, with no release in
  // between. The drag has to end when a move arrives without a button, so the point stays at 20.
  for (const [type, dx, button] of [
    ['mousePressed', 0, 'left'],
    ['mouseMoved', 20, 'left'],
    ['mouseMoved', 60, 'none'],
    ['mouseMoved', 70, 'none'],
  ] as const)
    await cdp().send('Input.dispatchMouseEvent', { type, x: left + dx, y, button })
  expect(Math.round(at().x - x)).toBe(20)
})

// The pen holds P when a touch lands exactly on Q and slides 40 to the right. Q must stay at 300
// because a second pointer may not start a drag, and the pen must go on dragging P to 150 after
// the touch has ended.
test('a palm beside the pen that drags a point changes nothing', async () => {
  const r = frameFigures.empty('degree')
  for (const [i, x] of [100, 300].entries()) r.point(x, 100, { nom: 'PQ'[i] })
  const player = await load('palm', '', { fig: r.code() })
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect()
  const place = document.getElementById('svg-palm')?.getBoundingClientRect() as DOMRect
  const at = (x: number) => ({ x: frame.x + place.x + x, y: frame.y + place.y + 100 })
  const places = () =>
    ['P', 'Q'].map(name => Math.round(player.getPointPosition('svg-palm', name)?.x ?? 0))
  const pen = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', x: number) => {
    const buttons = type === 'mouseReleased' ? 0 : 1
    // The protocol sends a pen as a mouse event with another pointer type. The set of pressed
    // buttons has to stay 1 during the moves, otherwise they would look like moves after a
    // release.
    const event = { type, ...at(x), button: 'left', buttons, pointerType: 'pen' } as const
    return cdp().send('Input.dispatchMouseEvent', event)
  }
  // The end of a touch is sent with an empty list of places, since no finger is left on the
  // screen.
  const palm = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...places: readonly number[]) =>
    cdp().send('Input.dispatchTouchEvent', { type, touchPoints: places.map(at) })
  await pen('mousePressed', 100)
  await pen('mouseMoved', 120)
  await palm('touchStart', 300)
  await palm('touchMove', 340)
  await palm('touchEnd')
  await pen('mouseMoved', 150)
  await pen('mouseReleased', 150)
  expect(places()).toEqual([150, 300])
})

// A rectangle around a turned element says nothing about its direction, so coordinates cannot be
// had from its corner and width. The player has to undo the whole transform.
test('a point follows the pointer in a page that is turned towards the other side of a table', async () => {
  const player = await load('turned', 'fig5')
  const svg = document.getElementById('svg-turned') as Element
  const place = document.getElementById('turned') as HTMLElement
  place.style.transform = 'rotate(180deg)'
  // Half a turn puts the place x, y of the figure at 500 - x, 400 - y, counted from the corner
  // that is now the upper left one. The point at 406, 306 is thus pressed at 94, 94.
  const turned = (x: number, y: number) => [size.width - x, size.height - y] as const
  pointer('pointerdown', svg, ...turned(406, 306))
  pointer('pointermove', svg, ...turned(300, 200))
  // A turned matrix holds sines and cosines that are not exact, so the coordinates are compared to
  // six decimals.
  expect(player.getPointPosition('svg-turned', 'B')).toEqual({
    x: expect.closeTo(300, 6),
    y: expect.closeTo(200, 6),
  })
})

// Host pages are plain scripts without type checks, so wrong values arrive at run time. Good calls
// come first, then a list of bad ones, and after these the figure must be as it was.
test('host pages move, hide, colour and name what is in a figure, or are refused', async () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const player = await load('host', 'fig0')
  const id = 'svg-host'
  const b = player.getList(id).col.find(o => (o as CPt).nom === 'B') as CPt
  // The index of an object in its list is accepted wherever a name or tag is, and it survives the
  // renaming of the point further down.
  const key = b.index

  expect(await player.setPointPosition(id, 'B', 400, 100)).not.toBe(false)
  expect(player.translatePoint(id, 'B', 10, 5, false)).toBe(true)
  expect(player.getPointPosition(id, 'B')).toEqual({ x: 410, y: 105 })
  // Each call has one thing wrong: a number that is not finite, a name that does not exist, a
  // string for a number, a negative zoom, an unknown figure, a missing text or listener. Refusal
  // is the plain value false, at once, and neither an exception nor a promise.
  const refused = [
    player.setPointPosition(id, 'B', Number.NaN, 3),
    player.setPointPosition(id, 'Z', 1, 1),
    player.translatePoint(id, 'B', '5' as never, 0),
    player.zoom(id, 0, 0, -2),
    player.zoom(id, Number.NaN, 0, 2),
    player.translate(id, Number.POSITIVE_INFINITY, 0),
    player.setText(id, key, null as never),
    player.setColor(id, key, Number.NaN, 0, 0),
    player.setLineStyle(id, 'nothing', 1, 1),
    player.setVisible('nowhere', key, true),
    player.addEventListener(id, key, 'click', null as never),
    player.syntaxValidation(id, 'f', null as never),
    player.giveFormula2(id, 'f', null as never),
  ]
  expect(refused).toEqual(refused.map(() => false))
  // valueOf has to return a number, so it answers -1 where the other methods say false. A page
  // cannot tell this from a calculation whose value really is -1.
  expect(player.valueOf(id, null as never, true)).toBe(-1)
  // The point is still where the last accepted call put it: 400 + 10 and 100 + 5. No refused call
  // has moved it halfway.
  expect(player.getPointPosition(id, key)).toEqual({ x: 410, y: 105 })
  expect(quiet).toHaveBeenCalled()

  player.setColor(id, key, 255, 0, 0)
  player.rename(id, 'B', 'K')
  await player.ready()
  expect(player.getSVGElement(id, key)?.getAttribute('style')).toContain('255, 0, 0')
  expect(document.getElementById(id)?.textContent).toContain('K')

  const pressed = vi.fn()
  player.addEventListener(id, key, 'click', pressed)
  await player.ready()
  // The event does not bubble and goes straight to the element of the object, so the listener must
  // be reached there. It gets the event and two numbers for the place.
  player.getSVGElement(id, key)?.dispatchEvent(new MouseEvent('click', { clientX: 5, clientY: 5 }))
  expect(pressed).toHaveBeenCalledWith(expect.anything(), expect.any(Number), expect.any(Number))
  // The element is looked up again after the figure was displayed anew, since a held reference
  // might no longer be in the page. The count of 2 shows that the listener outlives the redrawing.
  await player.display(id)
  player.getSVGElement(id, key)?.dispatchEvent(new MouseEvent('click'))
  expect(pressed).toHaveBeenCalledTimes(2)
  expect(player.removeEventListener(id, key, 'click')).toBe(true)

  player.setVisible(id, key, false)
  await player.ready()
  // A hidden object still has an element that can be asked for; it is merely empty. Scripts that
  // keep hold of it need no check for null.
  expect(player.getSVGElement(id, key)?.childElementCount).toBe(0)
})

// The strokes of a fraction cover little of its box, and a reader presses anywhere in it. A
// listener must therefore give the formula a surface that can be hit between the strokes as well.
test('a formula that a page listens to is pressed wherever it is, not at its strokes only', async () => {
  const recipe = new Recipe()
  recipe.add(CLatex, { chaineCommentaire: '\\frac{1}{2}', tag: 'half', xNom: 50, yNom: 50 })
  const player = await load('formula', '', { fig: recipe.code() })
  player.addEventListener('svg-formula', '#half', 'click', () => {})
  await player.ready()
  const half = player.getSVGElement('svg-formula', '#half') as SVGElement
  const { left, top, width, height } = half.getBoundingClientRect()
  // The numbers are fractions of the box, so 0.1, 0.9 is near the lower left corner.
  // elementFromPoint asks the browser what a real press would meet there, and contains also
  // accepts the element itself.
  const isHit = ([x, y]: readonly number[]) =>
    half.contains(document.elementFromPoint(left + x * width, top + y * height))
  const places = [
    [0.1, 0.1],
    [0.9, 0.3],
    [0.1, 0.9],
  ]
  expect(places.every(isHit)).toBe(true)
})

test('a callback gets the application or the error, and arguments are checked', async () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  // The promise made here resolves either way, with the error or with the name of the class, so
  // that both outcomes can be compared like ordinary values.
  const byCallback = (target: string | HTMLElement) =>
    new Promise(resolve => {
      const options = { isEditable: false, figRef: 'empty' }
      kvxLoad(target, size, options, (error, app) => resolve(error ?? app?.constructor.name))
    })
  expect(await byCallback(container('call'))).toBe('KvxAppLecteur')
  // A container that is not in the page reaches the callback as an error and is not thrown, as the
  // page asked to be told that way.
  expect(await byCallback('nowhere')).toBeInstanceOf(TypeError)
  // A callback that is no function cannot be told anything, so this mistake is thrown at once by
  // the call itself.
  expect(() => kvxLoad('x', size, {}, 'no function' as never)).toThrow('4e argument')
  expect(quiet).toHaveBeenCalled()
})

// The segment from A to B lies inside the circle around A through B, and both points lie on the
// segment, so one press can mean several objects. The order that has to come out is points, then
// lines with some room beside them, then the disc of the circle.
test('a page hears a press beside a thin line, before the disc around it and after the points on it', async () => {
  const recipe = new Recipe()
  const [point1, point2] = [100, 300].map((x, i) => recipe.point(x, 200, { tag: 'AB'[i] }))
  recipe.add(CSegment, { point1, point2, tag: 's' })
  recipe.add(CCercleOA, { o: point1, a: point2, tag: 'c' })
  // Two upright segments stand 12 apart in the figure, which is 6 pixels on the page. The zones
  // beside them overlap, and each must still be heard on its own line.
  for (const x of [350, 362]) {
    const [point1, point2] = [50, 150].map(y => recipe.point(x, y))
    recipe.add(CSegment, { point1, point2, tag: `${x}` })
  }
  const place = container('thin')
  place.style.width = '250px'
  const player = await load('thin', '', { fig: recipe.code() })
  const id = 'svg-thin'
  const heard: string[] = []
  const tags = ['#A', '#s', '#c', '#350', '#362']
  // The listener notes its tag only if the event's target is the element of the object itself. A
  // wide zone that announced itself as the target would show up as some other text.
  for (const tag of tags)
    player.addEventListener(id, tag, 'click', ({ target }) => {
      heard.push(target === player.getSVGElement(id, tag) ? tag : `${target}`)
    })
  player.addEventListener(id, '#s', 'dblclick', () => {})
  await player.ready()
  // Taking away the listener for a double click must not take along the zone that the click
  // listener on the same segment still needs.
  player.removeEventListener(id, '#s', 'dblclick')
  const { left, top } = place.querySelector('svg')?.getBoundingClientRect() ?? { left: 0, top: 0 }
  // The press goes to whatever the browser finds at that place and bubbles from there. Emptying
  // the list while reading it makes each answer stand for one press, and an empty string means
  // that nobody heard it.
  const press = (x: number, y: number) => {
    const target = document.elementFromPoint(left + x, top + y)
    target?.dispatchEvent(new MouseEvent('click', { bubbles: true }))
    return heard.splice(0).join()
  }
  // The page shows it half as large.
  const places = [
    [100, 107],
    [100, 93],
    [100, 110],
    [55, 103],
    [140, 103],
    // One beside the other.
    [175, 50],
    [181, 50],
  ] as const
  const expected = ['#s', '#s', '#c', '#A', '#s', '#350', '#362']
  // Places are in page pixels, half of those of the figure. 100, 107 is 200, 214, so 14 below the
  // line, and still means the segment; 100, 110 is 20 below and means the circle. 55, 103 is near
  // A, which wins over the line. 140, 103 is as near to B, but nobody listens to B, so the line
  // gets it.
  expect(places.map(([x, y]) => press(x, y))).toEqual(expected)

  player.setVisible(id, '#s', false)
  // B goes up to 300, 100 while the segment is hidden. The press at 100, 80 is 200, 160 in the
  // figure, 10 under the middle of the moved line: it belongs to the circle while the line is
  // hidden, and to the line once it is shown. So the zone follows both place and visibility.
  await player.setPointPosition(id, '#B', 300, 100)
  expect(press(100, 80)).toBe('#c')
  player.setVisible(id, '#s', true)
  await player.ready()
  expect(press(100, 80)).toBe('#s')
  for (const tag of tags) player.removeEventListener(id, tag, 'click')
  // The press at 100, 75 falls exactly on the line, at 200, 150. With all listeners gone nothing
  // is heard, and no hidden helper element is left in the figure.
  expect([press(100, 75), place.querySelector('[style*=hidden]')]).toEqual(['', null])
})

// Each row puts something far to the right that a window of a phone's width would cut off. The
// figure is given no size, so the player has to find out from the content how wide it must be.
test.each<[string, (r: Recipe) => void]>([
  [
    'what its page says later',
    r => r.add(CCommentaire, { chaineCommentaire: 'Yes!', xNom: 900, masque: true, tag: 'yes' }),
  ],
  [
    'a circle that goes on below',
    r => r.add(CCercleOA, { o: r.point(500, 400), a: r.point(500, 0) }),
  ],
  ['a point that only wide windows show', r => r.point(1200, 100)],
  ['a name that goes on at the right', r => r.point(850, 100, { nom: 'Hospital' })],
  [
    'a locus that ends at the right',
    r => {
      // The construction is hidden so that the locus alone can ask for room. The circle around 800
      // reaches 950, and the point turned on it traces the same circle, so the locus ends at 950
      // too.
      const hidden = { masque: true }
      const o = r.point(800, 200, hidden)
      const cercleLie = r.add(CCercleOA, { o, a: r.point(950, 200, hidden), ...hidden })
      const point = r.add(CPointLieCercle, { cercleLie, abscisse: 0, ...hidden })
      r.add(CLieuDePoints, {
        pointATracer: r.turned(point, o, '10', hidden),
        pointLieGenerateur: point,
      })
    },
  ],
  [
    'a polygon',
    r => {
      // The remainders give the heights 100, 100 and 130, so the corners do not lie on one line.
      // The list ends with its first corner again to close the polygon.
      const corners = [100, 500, 930].map(x => r.point(x, x % 200, { masque: true }))
      r.add(CPolygone, { colPoints: [...corners, corners[0]] })
    },
  ],
  [
    'a long formula',
    r => r.add(CLatex, { chaineCommentaire: 'a+b+c+d+e+f+g+h+i+j+k+l+m+n+o+p', xNom: 700 }),
  ],
  [
    'the right half of a graph',
    r => {
      // The axes meet in the middle of a window 1000 wide, and no object lies far to the right:
      // the need for room comes from the graph reaching out on both sides.
      const [o, i, j] = [r.point(500, 300), r.point(540, 300), r.point(500, 260)]
      r.add(CDroiteAB, { a: o, b: i })
      r.add(CRepere, { o, i, j })
    },
  ],
])('on a phone a figure without a size has room for %s', async (_, build) => {
  const r = new Recipe()
  build(r)
  // The window is narrowed before the load, because the size is chosen then. It is widened again
  // before the check, whose result must not depend on it: the viewBox holds the width of the
  // figure, not the width at which it is shown.
  await page.viewport(390, 700)
  const place = container('later')
  await kvxLoad(place, {}, { isEditable: false, fig: r.code() })
  await page.viewport(1000, 700)
  expect(place.querySelector('svg')?.viewBox.baseVal.width).toBeGreaterThan(900)
})

test.each([
  // It leaves a desk's window at the top.
  ['x', 700],
  // It has no end.
  ['1', 600],
])('on a phone a graph of %s whose axes meet at the left has room', async (ordinate, width) => {
  const r = new Recipe()
  // From the origin at 100, 600 with units of 40, the line y = x reaches the upper edge after 600
  // / 40 = 15 units, at x = 100 + 15 * 40 = 700. That is the expected width of the first row. The
  // constant graph never leaves the window, so it says nothing about the width.
  const [o, i, j] = [r.point(100, 600), r.point(140, 600), r.point(100, 560)]
  const droiteLiee = r.add(CDroiteAB, { a: o, b: i })
  const rep = r.add(CRepere, { o, i, j })
  const pointLieGenerateur = r.onLine(droiteLiee, 2)
  r.add(CMesureX, { repereAssocie: rep, pointMesure: pointLieGenerateur, nomCalcul: 'x' })
  r.add(CLieuDePoints, { pointATracer: r.at(rep, 'x', ordinate), pointLieGenerateur })
  // The name of the axis is at its end in every window.
  r.add(CAbsMaxRep, { rep, nomCalcul: 'end' })
  r.add(CCommentaire, { chaineCommentaire: 'x', pointLie: r.at(rep, 'end', '0') })
  await page.viewport(390, 700)
  const place = container('left')
  await kvxLoad(place, {}, { isEditable: false, fig: r.code() })
  await page.viewport(1000, 700)
  // A precision of -2 accepts a difference of less than 50, so 700 stands for 651 to 749. The
  // margin that the player leaves is its own affair.
  expect(place.querySelector('svg')?.viewBox.baseVal.width).toBeCloseTo(width, -2)
})

// The figure is 1000 wide and shown in 300 pixels, so texts would shrink to less than a third.
// They have to be enlarged, and because larger numbers would run into each other, fewer of them
// are shown.
test('the numbers of a graph can be read on a phone, and no side of the window cuts one', async () => {
  const r = frameFigures.orthonormal('degree', {})
  const rep = r.list.getByTag('rep') as CRepere
  const numbers = ['20', '1', '40'].map(count => r.calculation('n', count))
  const construction = graduationReperePourTrigoAvecPas.prototype(r.list)
  implemente(r.list, construction, [rep, ...numbers], 16)
  const place = container('graph')
  place.style.width = '300px'
  const options = { isEditable: false, fig: r.code() }
  const player: unknown = await kvxLoad(place, { width: 1000, height: 600 }, options)
  const [doc] = (player as KvxAppLecteur).docs
  // Gathers the numbers that the loci of the graduation draw as one line of text. Blanks and
  // backslashes are dropped, so that the LaTeX for pi reads "pi" in the expectations.
  const shown = () => {
    const loci = doc.listePr.col.filter(object => object instanceof CLieuObjetParVariable)
    const texts = loci.flatMap(({ numbers }) => [...(numbers?.keys() ?? [])]) as CAffLiePt[]
    return texts.map(({ chaineAAfficher: text }) => text.replace(/[ \\]/g, '')).join(' ')
  }
  // Measures the height of the texts on the page, after all scaling: the size in the figure's own
  // units would tell nothing about legibility.
  const isLegible = () =>
    [...place.querySelectorAll('text')].every(text => text.getBoundingClientRect().height > 9)
  // The enlarging goes through the queue and an animation frame, so the result is polled for. In
  // the narrow place the steps are pi across and 2 upwards; with more room below they become half
  // of that.
  await expect.poll(shown).toBe('-2pi -pi pi 2pi 3pi 4pi 5pi -8 -6 -4 -2 2 4')
  expect(isLegible()).toBe(true)
  place.style.width = '1000px'
  await expect.poll(shown).toMatch(/^-2pi -frac\{3pi\}\{2\} -pi .* 5pi -8 -7 -6 .* 4 5 6$/)
  // Showing fewer or larger numbers is a matter of display. A figure that was shown small and is
  // opened again must not differ from what was stored.
  expect(await changesWhenReopened(doc)).toEqual([])
})

// An inline block takes its width from the figure in it, and the figure takes its own from the
// place. Watching just these two would keep both at 300 for good, so growth has to be noticed from
// farther out.
test('a figure grows with what is around it, also where its place is as wide as the figure', async () => {
  const around = container('around')
  around.style.width = '300px'
  const place = container('place')
  place.style.cssText = 'display: inline-block; max-width: 100%'
  around.append(place)
  await load('place', 'fig0')
  const width = () => place.querySelector('svg')?.clientWidth
  // The first width is right as soon as the load has ended, without polling: the figure is not
  // first shown too large. The later change comes through an observer and has to be polled for.
  expect(width()).toBe(300)
  around.style.width = '450px'
  await expect.poll(width).toBe(450)
})

const one = '<div id="place"></div>'
const two = '<div id="place"></div><div id="other"></div>'

// Each row gives the width of the surroundings, their layout and the width expected for each
// figure, which is made 500 wide. A card with a padding of 20 leaves 300 - 40 = 260. In a flex
// row, 500 and 200 exceed 600 by 100, and the figure bears five sevenths of that: 500 - 71.4,
// rounded to 429. Beside a long text it gets 270 of 600. Where there is room it keeps its 500, and
// so does one in an absolute layer that nothing bounds.
test.each([
  [
    'in the middle',
    300,
    `<main style="display: flex; flex-flow: column; align-items: center">${one}</main>`,
    [300],
  ],
  [
    'in a wrapper without a box',
    300,
    `<main style="display: grid; justify-items: center"><div style="display: contents; margin: auto">${one}</div></main>`,
    [300],
  ],
  [
    'in a card',
    300,
    `<fieldset style="padding: 20px; border: 0; margin: 0">${one}</fieldset>`,
    [260],
  ],
  [
    'beside another',
    700,
    `<main style="display: grid; grid-template-columns: 1fr 1fr">${two}</main>`,
    [350, 350],
  ],
  [
    'beside another and over a third',
    700,
    `<main style="display: grid; grid-template-columns: 1fr 1fr">${two}<div id="third"></div></main>`,
    [350, 350, 350],
  ],
  [
    'beside a text',
    700,
    `<main style="display: grid; grid-template-columns: 1fr auto"><p>a b</p>${one}</main>`,
    [500],
  ],
  [
    'in a place that shares its row with others by their widths',
    600,
    `<main style="display: flex"><div style="min-width: 0">${one}</div><i style="width: 200px"></i></main>`,
    [429],
  ],
  [
    'beside a long text',
    600,
    `<main style="display: flex"><p>${'some words '.repeat(99)}</p><div>${one}</div></main>`,
    [270],
  ],
  [
    'in the middle of its part of a row, beside a long text',
    600,
    `<main style="display: flex"><p>${'some words '.repeat(99)}</p>${one.replace('id', 'style="display: flex; justify-content: center" id')}</main>`,
    [270],
  ],
  [
    'in a wrapper that centres it, beside a long text',
    600,
    `<main style="display: flex"><p>${'some words '.repeat(99)}</p><div style="display: flex; justify-content: center">${one}</div></main>`,
    [270],
  ],
  [
    'in the middle of a column that the page holds narrow',
    600,
    `<main style="display: grid; grid-template-columns: repeat(4, minmax(0, 1fr))"><p>a b</p>${one.replace('id', 'style="display: flex; justify-content: center" id')}</main>`,
    [150],
  ],
  [
    'in the middle of its part of a row, where there is room',
    900,
    `<main style="display: flex; width: fit-content"><p>a b</p>${one.replace('id', 'style="display: flex; justify-content: center" id')}</main>`,
    [500],
  ],
  [
    'in a card that the page bounds in a layer',
    700,
    `<style>@layer page { .card { max-width: 300px } }</style>
      <main style="display: flex"><div class="card">${one}</div><p>a b</p></main>`,
    [300],
  ],
  [
    'as wide as it can be in a narrow column',
    600,
    `<main style="display: grid; grid-template-columns: 200px 1fr"><div><div style="display: inline-block">${one}</div></div><p>a b</p></main>`,
    [200],
  ],
  [
    'in a card that a layer over the page centres',
    50,
    `<main style="position: fixed; width: 300px; display: flex; justify-content: center"><div style="padding: 20px">${one}</div></main>`,
    [260],
  ],
  [
    'over others',
    50,
    `<main style="position: relative"><div style="position: absolute">${one}</div></main>`,
    [500],
  ],
])(
  'a figure %s gives way where it would leave the page, and only there',
  async (_, width, html, widths) => {
    await page.viewport(800, 700)
    const around = container('around')
    around.style.width = `${width}px`
    around.innerHTML = html
    // clientWidth is a whole number and ignores transforms, which makes it fit for comparing with
    // the layout computed by hand.
    const shown = () => [...around.querySelectorAll('svg')].map(svg => svg.clientWidth)
    const places = [...around.querySelectorAll('[id]')]
    // The helper finds the places that the layout already contains by their ids. Loading them
    // together means that each is fitted while its neighbours may still be empty.
    await Promise.all(places.map(({ id }) => load(id, 'fig0')))
    await expect.poll(shown).toEqual(widths)
    // What the page says later counts.
    const place = around.querySelector('#place') as HTMLElement
    // A limit set by the page after the load must win over whatever the player has written to make
    // the figure give way, and the figure must follow it.
    place.style.maxWidth = '120px'
    await expect.poll(() => shown()[0]).toBe(120)
  },
)

// A flex container stretches what it holds to its own height, 600 here, while the figure is 400
// high. The figure must resist that, and the card must stay the box from which its decoration is
// measured.
test('a figure keeps its height in a place that is higher, and what the page draws around it', async () => {
  const around = container('around')
  around.innerHTML = `<style>.card::before { content: ''; position: absolute; inset: 0 }</style>
    <main style="display: flex"><div class="card" style="position: relative">
      <div id="place" style="display: flex; min-height: 600px"></div></div><p>a b</p></main>`
  await load('place', 'fig0')
  expect(around.querySelector('svg')?.clientHeight).toBe(400)
  const card = around.querySelector('.card') as Element
  // The decoration is stretched between the edges of the nearest positioned ancestor. It reads
  // 600px as long as that is still the card, with its height untouched.
  expect(getComputedStyle(card, '::before').height).toBe('600px')
})

// A floating box is as wide as its widest content. If one figure gave way alone, the other would
// still hold the box at 500, and each would see room enough. Both have to shrink at the same time.
test('figures that hold their place open for each other give way together', async () => {
  const around = container('around')
  around.style.width = '600px'
  around.innerHTML = `<main style="float: left">${two}</main>`
  // The figures are loaded one after the other, so the second one arrives in a box that the first
  // already holds open.
  for (const { id } of around.querySelectorAll('[id]')) await load(id, 'fig0')
  const widths = () => [...around.querySelectorAll('svg')].map(svg => svg.clientWidth)
  expect(widths()).toEqual([500, 500])
  around.style.width = '300px'
  await expect.poll(widths).toEqual([300, 300])
})

// A figure beside a long text gets 270 of 600. When a second comes, the row is shared in thirds,
// 200 each, so the first has to shrink for a neighbour that did not exist when it was fitted. At
// 750 the thirds are 250.
test('each figure of a row has as much of it, also one that comes later or where the row gets wider', async () => {
  const around = container('around')
  around.style.width = '600px'
  around.innerHTML = `<main style="display: flex"><p>${'some words '.repeat(99)}</p>${two}</main>`
  const widths = () => [...around.querySelectorAll('svg')].map(svg => svg.clientWidth)
  await load('place', 'fig0')
  expect(widths()).toEqual([270])
  await load('other', 'fig0')
  await expect.poll(widths).toEqual([200, 200])
  around.style.width = '750px'
  await expect.poll(widths).toEqual([250, 250])
  // Frameworks write all classes of an element when one of them changes.
  for (const { parentElement } of around.querySelectorAll('svg'))
    parentElement?.setAttribute('class', 'active')
  // Overwriting the class attribute has thrown out the classes that the player had put on the
  // place. The widths must not depend on them alone.
  await expect.poll(widths).toEqual([250, 250])
  // Fingers have magnified the page, and the browser counts only what it shows of that.
  vi.spyOn(window, 'innerWidth', 'get').mockReturnValue(innerWidth / 2)
  around.style.width = '600px'
  // Dividing by ten before rounding accepts 195 to 204 pixels for the expected 200. The halved
  // width of the window must not be mistaken for a narrower page.
  await expect.poll(() => widths().map(width => Math.round(width / 10))).toEqual([20, 20])
})

test('figures that load at once stay on a phone, one under the other', async () => {
  await page.viewport(390, 700)
  const around = container('around')
  around.innerHTML = `<main style="display: grid; padding: 0 20px">${two}</main>`
  await Promise.all(['place', 'other'].map(id => load(id, 'fig0')))
  const main = around.querySelector('main') as Element
  const widths = () => [...around.querySelectorAll('svg')].map(svg => svg.clientWidth)
  // clientWidth includes the padding, of which there are 20 pixels on either side. What is left is
  // the whole width that a figure can have.
  const room = main.clientWidth - 40
  // Each figure is fitted while the other is still arriving, yet both must end up with the full
  // room and not with a share of it, since they stand one below the other.
  await expect.poll(widths).toEqual([room, room])
})

// A table cell grows with its content and does not shrink below it, so a figure in it could push
// the table beyond the page. The nesting in a flex row and in another table makes the width pass
// through several such boxes.
test('figures in a table within a row or another table stay within the page', async () => {
  const around = container('around')
  around.style.width = '600px'
  const table = '<table><tr><td id="place"></td><td id="other"></td></tr></table>'
  const rows = [
    `<main style="display: flex">${table}<div id="third"></div></main>`,
    `<table><tr><td id="third"></td><td>${table}</td></tr></table>`,
  ]
  for (const row of rows) {
    around.innerHTML = row
    await Promise.all(['place', 'other', 'third'].map(id => load(id, 'fig0')))
    // scrollWidth exceeds the 600 of the element as soon as anything sticks out of it. The test
    // thus asks for no overflow and leaves open how the figures divide the room.
    await expect.poll(() => around.scrollWidth).toBe(600)
  }
})

// The slide is laid out 960 wide and shown at 0.4 of that, 384 pixels, which fits the phone.
// Comparing the layout width with that of the window would shrink the figure a second time;
// clientWidth, which ignores the transform, must still be 500.
test('a figure on a slide that is shown smaller than it is keeps its size', async () => {
  await page.viewport(390, 700)
  const slide = container('slide')
  slide.style.cssText = 'position: relative; width: 960px; transform: scale(0.4)'
  slide.innerHTML = `<div style="position: absolute">${one}</div>`
  await load('place', 'fig0')
  expect(slide.querySelector('svg')?.clientWidth).toBe(500)
  await page.viewport(1000, 700)
})

// Two figures of 500 make 1000 in a row that shows 600, so 400 is as far as it scrolls. Were a
// figure made smaller for a moment to measure the room, the browser would cut the scroll position
// down, and it would not come back.
test('a row of figures stays where it was scrolled when its window changes', async () => {
  const row = container('row')
  row.style.cssText = 'display: flex; width: 600px; overflow: auto'
  row.innerHTML = two
  // Some pages hold themselves in place, for phones.
  document.documentElement.style.position = 'fixed'
  for (const { id } of row.querySelectorAll('[id]')) await load(id, 'fig0')
  row.scrollLeft = 400
  // The event is dispatched synchronously, so a listener for it has run before the position is
  // compared.
  window.dispatchEvent(new Event('resize'))
  document.documentElement.style.position = ''
  expect(row.scrollLeft).toBe(400)
})

// The figure itself says that it needs 600. Given no size, it must take those as its viewBox and
// be scaled down to the width of the place, so that it is seen whole and not cut off at the width
// of the phone.
test('a figure that says how much it needs is whole on a phone whose page says nothing', async () => {
  await page.viewport(390, 700)
  const place = container('least')
  await kvxLoad(place, {}, { isEditable: false, figRef: 'loiBinen' })
  const svg = place.querySelector('svg')
  expect([svg?.clientWidth, svg?.viewBox.baseVal.width]).toEqual([place.clientWidth, 600])
  await page.viewport(1000, 700)
})

// At a phone's width a figure of 1000 by 700 is at most 390 * 0.7 = 273 high, so it fits the place
// of 280. Panels put under it end below 280, which is fine where the page shows what sticks out.
// Where it cuts that off, they have to stand on the figure.
test('on a phone the panels of variables can be reached, also where the page cuts off what goes beyond', async () => {
  const r = new Recipe()
  for (const nomCalcul of 'ab') r.add(CVariableBornee, { nomCalcul, dialogueAssocie: true })
  await page.viewport(390, 700)
  for (const [overflow, isBelow] of [
    ['visible', true],
    ['hidden', false],
  ] as const) {
    const place = container(overflow)
    place.style.cssText = `height: 280px; overflow: ${overflow}`
    const options = { isEditable: false, fig: r.code() } as const
    const player = await kvxLoad(place, { width: 1000, height: 700 }, options)
    await player?.ready()
    const { top } = place.getBoundingClientRect()
    // The lower edge of each panel is measured from the top of the place, so that it can be
    // compared with the height of 280 wherever the place lies in the page.
    const panels = [...place.querySelectorAll('.kvxVariable')].map(panel =>
      Math.round(panel.getBoundingClientRect().bottom - top),
    )
    expect(panels.map(bottom => bottom > 280)).toEqual([isBelow, isBelow])
  }
  await page.viewport(1000, 700)
})

// The page asks for 300, the figure needs 600 and keeps them, and the place becomes a window that
// scrolls over it. This differs from a figure without a given size, which is scaled down.
test('a figure that asks for more than the page gives is scrolled, also by the wheel', async () => {
  const row = container('row')
  row.style.cssText = 'display: flex; flex-flow: column; align-items: center; width: 300px'
  row.innerHTML = one
  const place = row.firstElementChild as HTMLElement
  const options = { isEditable: false, figRef: 'loiBinen', zoomOnWheel: true } as const
  const player = await kvxLoad(place, { width: 300, height: 200, idSvg: 'wide' }, options)
  const svg = place.querySelector('svg') as SVGSVGElement
  expect([place.clientWidth, svg.clientWidth]).toEqual([300, 600])
  svg.dispatchEvent(new WheelEvent('wheel', { deltaX: 120, deltaY: 60, cancelable: true }))
  // The turn of the wheel goes mostly sideways, 120 against 60, and scrolls the place although
  // zooming by the wheel is switched on for this figure.
  expect(place.scrollLeft).toBe(120)
  player?.removeDoc('wide')
  // Both the classes and the overflow that made the place scroll are taken back with the figure,
  // as another content of the page would be cut off otherwise.
  expect([place.className, place.style.overflow]).toEqual(['', ''])
})

// Printing lays the page out anew and leaves no time for observers to correct widths. What makes a
// figure give way must therefore hold in the layout for paper as well.
test.each([
  ['beside a text', `<p>${'some words '.repeat(99)}</p>${one}`, [293]],
  [
    'beside each other',
    `${two}<div id="third"></div>`.replaceAll('id', 'class="third" id'),
    [200, 200, 200],
  ],
])('figures %s have the same room on paper as on the screen', async (_, html, widths) => {
  const around = container('around')
  around.innerHTML = `<style>.third { flex: 1; min-width: 0 }</style><main style="display: flex">${html}</main>`
  // A single expected width stands for the row with the text, which is 650 wide; the other row has
  // three figures in 600, thus 200 each.
  around.style.width = `${widths.length === 1 ? 650 : 600}px`
  for (const { id } of around.querySelectorAll('[id]')) await load(id, 'fig0')
  const shown = () => [...around.querySelectorAll('svg')].map(svg => svg.clientWidth)
  await expect.poll(shown).toEqual(widths)
  await cdp().send('Emulation.setEmulatedMedia', { media: 'print' })
  // The widths are read at once and kept until the screen is back. Polling here would hide a
  // layout that is wrong at first and is repaired later.
  const printed = shown()
  await cdp().send('Emulation.setEmulatedMedia', { media: '' })
  expect(printed).toEqual(widths)
  await expect.poll(shown).toEqual(widths)
})

// Names are wrong on purpose, and the whole round is made twice. Each mistake may be told a single
// time, otherwise a page that asks in a loop would fill the console.
test('who names a figure or something in it wrongly is told once what there is', async () => {
  const told = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const player = await load('named', 'fig0')
  const id = 'svg-named'
  for (const again of [1, 2]) {
    expect(player.getPointPosition('named', 'A'), `${again}`).toBeNull()
    player.setPointPosition(id, 'a', 1, 2)
    player.setColor(id, '#A', 1, 2, 3)
    player.valueOf(id, 'length')
    // Asked for, and then made.
    player.getSVGElement(id, '#new')
    // The tag is asked for one line earlier, when nothing bears it. As warnings are given a moment
    // later, an object that gets its tag in the meantime must cause none.
    player.setTag(id, `${id}#5`, 'new')
  }
  await new Promise(resolve => setTimeout(resolve))
  // Four messages for two rounds: the figure, the point, the object and the calculation that do
  // not exist, each with a list of what there is. The case of "a" matters, and "length" must not
  // be found as a property that every list has.
  expect(told.mock.calls.flat()).toEqual([
    'Aucune figure d’idSvg « named ». Il y a : svg-named',
    'svg-named : Aucun point « a ». Il y a : A, B, C',
    expect.stringMatching(/^svg-named : Aucun objet « #A ». Il y a : .*\d \(A\)/),
    expect.stringMatching(/^svg-named : Aucun calcul « length ». Il y a : /),
  ])
})

// Field "a" is hidden at first and "b" is shown. Emptying has to be remembered for a field that
// has no input element as yet.
test('formula fields can be emptied before they are shown, and take allowed characters only', async () => {
  const r = frameFigures.empty('degree')
  for (const [name, masque] of [
    ['a', true],
    ['b', false],
  ] as const) {
    const calculAssocie = r.calculation(name, '12')
    r.add(CEditeurFormule, { calculAssocie, masque, tag: name, xNom: 90, yNom: masque ? 50 : 90 })
  }
  r.add(CVariableBornee, { nomCalcul: 'v', dialogueAssocie: true })
  r.point(300, 300, { nom: 'P' })
  document.body.innerHTML = '<form><div id="fields"></div></form>'
  const player = await load('fields', '', { fig: r.code(), translatable: true })
  const id = 'svg-fields'
  player.setEditorsEmpty(id)
  player.activateFirstEmptyField(id)
  // The first empty field would be "a", but a hidden field cannot have the focus, so the next one
  // gets it. The id of an input is that of the figure followed by the name of the calculation.
  expect(document.activeElement?.id).toBe(`${id}b`)
  player.setVisible(id, '#a', true)
  await player.ready()
  const field = document.getElementById(`${id}a`) as HTMLInputElement
  // Once shown, the field is empty while its calculation still has 12: emptying a field changes
  // what the reader sees and not the value behind it.
  expect([field.value, player.valueOf(id, 'a')]).toEqual(['', 12])

  player.setEditorCharset(id, 'a', '0123456789')
  field.value = '7 and 8'
  // Text composed by an input method is already in the field when the event comes and cannot be
  // refused beforehand. It has to be filtered afterwards: of "7 and 8" the digits remain.
  field.dispatchEvent(new CompositionEvent('compositionend', { data: ' and 8' }))
  expect(field.value).toBe('78')
  // A drag selects what is in a field, and nothing else of the figure.
  const selects = [field, field.closest('svg')].map(element =>
    element?.dispatchEvent(new Event('selectstart', { bubbles: true, cancelable: true })),
  )
  expect(selects).toEqual([true, false])
  // The figure can be moved by dragging its ground, and the field lies on it. A drag that begins
  // in the field belongs to the field, so the point must not move along.
  pointer('pointerdown', field, 5, 5)
  pointer('pointermove', field, 60, 5)
  expect(player.getPointPosition(id, 'P')).toEqual({ x: 300, y: 300 })

  // What the page asks in a form around the figure is not in the figure.
  const [form] = document.forms
  form.reset()
  // The form's reset has left the field alone, and FormData has no entry for it. Spreading the
  // entries behind the value checks both in one comparison.
  expect([field.value, ...new FormData(form)]).toEqual(['78'])
})

// The first function takes 50 ms and the second none. The order shows that the queue waits for the
// promise of a function before it goes on, and that display and ready stand in the same queue.
test('functions of the page wait for what was queued before them, however long that takes', async () => {
  const player = await load('queued', 'fig0')
  const done: string[] = []
  player.addFunctionToQueue(async () => {
    await new Promise(resolve => setTimeout(resolve, 50))
    done.push('slow')
  })
  player.addFunctionToQueue(() => done.push('next'))
  player.display('svg-queued').then(() => done.push('display'))
  await player.ready(() => done.push('ready'))
  expect(done).toEqual(['slow', 'next', 'display', 'ready'])
})

// The SVG named by idSvg exists already and is a child of the body. The player must use it where
// it is and must not treat the body as a place that holds nothing but a figure.
test('a figure in the page’s own SVG changes nothing around it, and its end leaves no listener', async () => {
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  document.body.innerHTML =
    '<svg id="own" width="300" height="200"></svg><svg><path class="mine"/></svg><p>text</p>'
  const sheet = new CSSStyleSheet()
  sheet.replaceSync('.mine { stroke: blue }')
  document.adoptedStyleSheets.push(sheet)
  const options = { isEditable: false, figRef: 'fig0', isInteractive: false } as const
  const player = await kvxLoad(container('empty'), { idSvg: 'own' }, options)
  // A figure's own place is set to read from left to right; doing so to the body would turn the
  // direction of the whole page.
  expect(document.body.dir).toBe('')
  expect(document.body.textContent).toContain('text')
  const { stroke } = getComputedStyle(document.querySelector('.mine') as Element)
  expect(stroke).toBe('rgb(0, 0, 255)')
  document.adoptedStyleSheets.splice(document.adoptedStyleSheets.indexOf(sheet), 1)

  const svg = document.getElementById('own') as Element
  const moved = vi.fn()
  player?.addCallBackToSVGListener('own', 'mousemove', moved)
  // The figure was loaded as not interactive and is made active afterwards, which attaches
  // listeners late. Removing it must find those as well.
  player?.setActive('own', true)
  svg.dispatchEvent(new MouseEvent('mousemove'))
  player?.removeDoc('own')
  svg.dispatchEvent(new MouseEvent('mousemove'))
  // One of the two events came before the removal and one after it. The SVG belongs to the page
  // and stays, so a listener left on it would have been called twice.
  expect(moved).toHaveBeenCalledTimes(1)
})

// A page's rule for all elements reaches into the SVG, since nothing separates the two. White on
// white, delayed changes or a figure deaf to the pointer would be the result if the player's own
// styles did not win.
test('rules for all that a page holds change no figure, which gives its place back as it was', async () => {
  const place = container('lent')
  Object.assign(place, { className: 'mine', dir: 'rtl' })
  place.style.margin = '1px'
  // The markup is kept as text, with its class, direction and style. Comparing it at the end
  // covers attributes that a list of single checks might forget.
  const before = place.outerHTML
  const sheet = new CSSStyleSheet()
  sheet.replaceSync('* { color: white; transition: all 1s } svg { pointer-events: none }')
  document.adoptedStyleSheets.push(sheet)
  const recipe = new Recipe()
  recipe.add(CLatex, { chaineCommentaire: 'x' })
  const player = await load('lent', '', { fig: recipe.code() })
  const letter = place.querySelector('path') as Element
  const { fill, transitionDuration } = getComputedStyle(letter)
  const { pointerEvents } = getComputedStyle(place.querySelector('svg') as Element)
  expect([fill, transitionDuration, pointerEvents]).toEqual(['rgb(0, 0, 0)', '0s', 'auto'])
  document.adoptedStyleSheets.splice(document.adoptedStyleSheets.indexOf(sheet), 1)

  // While the figure is there, the page's own class remains beside the added ones, and the
  // direction is ltr in spite of the page's rtl.
  expect(place.matches('.mine.tex2jax_ignore[dir=ltr]')).toBe(true)
  player.removeDoc('svg-lent')
  // The emptied SVG stays in the place after the removal, so it is taken out before the markup is
  // compared.
  place.replaceChildren()
  expect(place.outerHTML).toBe(before)
})

test('a figure that the page takes out and brings back can be used as before', async () => {
  const player = await load('tab', 'fig0')
  const tab = document.getElementById('tab') as HTMLElement
  tab.remove()
  await load('other', 'fig1')
  // A figure whose element is out of the page is neither listed nor found by its id, which keeps
  // methods for all figures from working on what cannot be measured. It is not forgotten, however.
  expect([player.getDocsIds(), player.getDoc('svg-tab')]).toEqual([['svg-other'], null])
  document.body.append(tab)
  await player.setPointPosition('svg-tab', 'A', 50, 60)
  // The fallback to an empty object makes both coordinates undefined if the element is missing,
  // and the next line would then fail.
  const { x, y } = player.getSVGElement('svg-tab', 1)?.getBoundingClientRect() ?? {}
  expect([x, y]).not.toContain(undefined)
  expect(player.getPointPosition('svg-tab', 'A')).toEqual({ x: 50, y: 60 })

  // Each tab can have a figure of the same id: the one that is shown is meant.
  tab.remove()
  const next = container('next')
  const options = { isEditable: false, figRef: 'fig5' } as const
  // A second figure gets the same id while the first is out of the page. When the first takes its
  // place again, the id has to lead to it, recognised by the position 50, 60 set earlier.
  await kvxLoad(next, { ...size, idSvg: 'svg-tab' }, options)
  next.replaceWith(tab)
  expect(player.getPointPosition('svg-tab', 'A')).toEqual({ x: 50, y: 60 })
  // One that is taken out can be ended, too, and has then given its place back.
  tab.replaceWith(next)
  await load('other', 'fig1')
  tab.remove()
  // The tab is out of the page at this moment and was not among the listed figures. Ending all
  // must reach it nevertheless and restore its direction and classes.
  player.removeAllDoc()
  expect([tab.dir, tab.className, tab.querySelector('svg *')]).toEqual(['', '', null])
})

test('a figure needs a place in the page; its size and code may be written as pages write them', async () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const options = { isEditable: false, figRef: 'fig0' } as const
  const outside = document.createElement('div')
  // An element outside the page has no size to fit a figure to, so this load is rejected. The next
  // one starts inside and loses its place on the way, which has to be treated differently.
  await expect(kvxLoad(outside, size, options)).rejects.toThrow('pas dans la page')
  const tab = container('tab')
  const loading = kvxLoad(tab, size, options)
  tab.remove()
  await new Promise(resolve => setTimeout(resolve, 200))
  // The load neither fails nor draws into the detached element: it waits. Bringing the container
  // back lets the same promise resolve, so a page that switches tabs early still gets its figure.
  expect(tab.querySelector('circle')).toBeNull()
  document.body.append(tab)
  await loading
  expect(tab.querySelector('circle')).not.toBeNull()

  const { figures } = await import('./figures/figures')
  // Pages break long codes into lines and indent them. Blanks and line ends of both kinds at the
  // start, after 60 characters and at the end must not matter.
  const fig = `\n  ${figures.fig5.slice(0, 60)}\r\n  ${figures.fig5.slice(60)}\n`
  const inPage = container('inPage')
  const player = await kvxLoad(inPage, { width: '500px', height: '9em' }, { ...options, fig })
  const svg = inPage.querySelector('svg') as SVGSVGElement
  expect([svg.clientWidth, player?.getPointPosition(svg.id, 'D')?.y]).toEqual([500, 95])
  // Something else in the page has that id.
  const same = container('same')
  // The id asked for the SVG is already that of the container. The figure must be drawn all the
  // same and not mistake the div for its SVG.
  await kvxLoad(same, { ...size, idSvg: 'same' }, options)
  expect(same.querySelector('circle')).not.toBeNull()
  expect(quiet).toHaveBeenCalled()
})

test('a font that never answers keeps no figure waiting', async () => {
  vi.spyOn(FontFace.prototype, 'load').mockReturnValue(new Promise(() => {}))
  // Just setTimeout is faked, so promises and animation frames go on as usual. After five
  // simulated seconds the load must have stopped waiting for the font: once the real timers are
  // back, a simulated one that is still pending would never fire.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const loading = load('font', 'fig5')
  await vi.advanceTimersByTimeAsync(5000)
  vi.useRealTimers()
  expect((await loading).getDocsIds()).toContain('svg-font')
})

test('zooming changes what is seen, not the numbers', async () => {
  const r = frameFigures.orthonormal('degree', {})
  const [pointMesure, repereAssocie] = [r.point(500, 130), r.list.getByTag('rep') as CRepere]
  for (const [type, nomCalcul] of [
    [CMesureX, 'x1'],
    [CMesureY, 'y1'],
  ] as const)
    r.add(type, { nomCalcul, pointMesure, repereAssocie })
  const player = await load('zoom', '', { fig: r.code(), zoomOnWheel: true })
  const id = 'svg-zoom'
  const svg = document.getElementById(id) as Element
  const unit = () => {
    const [o, i] = ['O', 'I'].map(name => player.getPointPosition(id, name)?.x ?? 0)
    return Math.round(i - o)
  }
  const numbers = () => ['x1', 'y1'].map(name => player.valueOf(id, name).toFixed(6))
  expect(numbers()).toEqual(['5.000000', '3.000000'])

  // A trackpad sends what a wheel sends at once in many small moves, a pinch in smaller ones.
  const steps = [
    [46, 12, { deltaY: -9 }],
    [53, 5, { deltaY: -3, ctrlKey: true }],
    [61, 1, { deltaY: -4.000244140625 }],
    [61, 3, { deltaY: -4 }],
    // Some browsers count in lines.
    [70, 1, { deltaY: -3, deltaMode: 1 }],
    // Whoever turns back begins anew.
    [70, 10, { deltaY: -9 }],
    [61, 12, { deltaY: 9 }],
  ] as const
  // Lengths of 46, 53, 61 and 70 each lie about 15 percent above the one before, so one step of
  // the zoom was made. Twelve moves of 9 add up to 108 and give a step, while ten, or 90, give
  // none. In the last row the turn goes the other way, and the 90 left over must not count against
  // it.
  for (const [i, [length, moves, turn]] of steps.entries()) {
    for (let move = 0; move < moves; move++) {
      const event = new WheelEvent('wheel', { ...turn, cancelable: true })
      // timeStamp cannot be set through the constructor, so the event gets a property of its own
      // that hides the inherited one. Moves of a row share one time, and rows are a second apart.
      Object.defineProperty(event, 'timeStamp', { value: 1000 * i })
      svg.dispatchEvent(event)
    }
    expect([unit(), ...numbers()], `${i}`).toEqual([length, '5.000000', '3.000000'])
  }
  player.zoom(id, 10, 20, 2)
  // A call from a script zooms by exactly the factor given: twice 61 is 122.
  expect([unit(), ...numbers()]).toEqual([122, '5.000000', '3.000000'])
})

test('what a figure does at its start counts with the random numbers that its reader sees', async () => {
  const r = new Recipe()
  r.calculation('r', 'rand(0)')
  // A step of 1e-9 is fine enough for the variable to take over a random number between 0 and 1
  // nearly unchanged; it explains why the comparison below stops at eight decimals.
  const bounds = { valeurMini: 0, valeurMaxi: 1, valeurPas: 1e-9 }
  const variableAssociee = r.add(CVariableBornee, { nomCalcul: 'v', valeur: 0, ...bounds })
  const valeurAssociee = r.value('r')
  // The macro runs when the figure starts and copies the value of r into v. If the numbers were
  // drawn anew after it, v would keep one that the reader no longer sees.
  r.list.macroDemarrage = r.add(CMacroAffectationValeurVariable, {
    intitule: 'begin',
    variableAssociee,
    valeurAssociee,
  })
  const player = await load('start', '', { fig: r.code(), randomOnInit: true })
  const [drawn, taken] = ['r', 'v'].map(name => player.valueOf('svg-start', name))
  // The variable starts at 0, so a value above it shows that the macro has run at all.
  expect(taken).toBeGreaterThan(0)
  expect(taken).toBeCloseTo(drawn, 8)
})

test('on phones, too, each pupil has other random numbers', async () => {
  const r = new Recipe()
  r.calculation('r', 'rand(0)')
  // A stored figure has its own.
  r.list.positionneFull(true, r.doc.dimf)
  const options = { isEditable: false, fig: r.code(), randomOnInit: true } as const
  await page.viewport(390, 700)
  const place = container('phone')
  // Both loads use the same code, place and id. A set counts different values, so a number taken
  // over from the code or from the first load would leave it with one entry.
  const drawn = new Set<unknown>()
  for (const _ of ['one', 'another'])
    drawn.add((await kvxLoad(place, { idSvg: 'drawn' }, options))?.valueOf('drawn', 'r'))
  await page.viewport(1000, 700)
  expect(drawn.size).toBe(2)
})

// The options are given with the first load alone. Figures put in later under the same id, with or
// without a removal in between, must keep the decimal comma, the dragging and the zoom.
test('a figure that takes the place of another is zoomed, moved and written as that was', async () => {
  const r = frameFigures.empty('degree')
  const point = r.point(100, 100, { nom: 'A' })
  r.calculation('a', '1/2')
  r.add(CCommentaire, { chaineCommentaire: '#Val(a)', tag: 'half', xNom: 50, yNom: 50 })
  const fig = r.code()
  const options = { fig, zoomOnWheel: true, translatable: true, decimalDot: false }
  const player = await load('next', '', options)
  const id = 'svg-next'
  const svg = document.getElementById(id) as Element
  for (const again of ['the first', 'another', 'one after an end']) {
    if (again !== 'the first') {
      if (again !== 'another') player.removeDoc(id)
      player.addDoc(id, fig)
      // addDoc puts the figure in without showing it, so it has to be computed and displayed
      // before its text can be read.
      await player.calculateAndDisplayAll()
    }
    expect(svg.textContent, again).toContain('0,5')
    pointer('pointerdown', svg, 300, 200)
    pointer('pointermove', svg, 305, 200)
    pointer('pointermove', svg, 310, 200)
    pointer('pointerup', svg, 310, 200)
    // Nothing lies at 300, 200, so the press takes the whole figure, and two moves of 5 shift the
    // free point by 10 in all. Were listeners of the former figure still at work, the shift would
    // be counted more than once.
    expect(player.getPointPosition(id, 'A'), again).toEqual({ x: point.x + 10, y: point.y })
    svg.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, cancelable: true }))
    expect(player.getPointPosition(id, 'A')?.x, again).not.toBe(point.x + 10)
  }
  // What the page listens to is pressed, and nothing moves.
  const before = player.getPointPosition(id, 'A')
  player.addEventListener(id, '#half', 'click', () => {})
  await player.ready()
  // The formula has a listener of the page, so pressing it belongs to the page. The same drag that
  // moved the figure before must now leave it where it is.
  pointer('pointerdown', player.getSVGElement(id, '#half') as Element, 2, 2)
  pointer('pointermove', svg, 310, 200)
  expect(player.getPointPosition(id, 'A')).toEqual(before)
  // What its fields give can be given back.
  expect(['0,25', '0,25+'].map(each => player.giveFormula2(id, 'a', each))).toEqual([true, false])
  player.updateFigure(id)
  expect(player.valueOf(id, 'a')).toBe(0.25)
})

test('what options say twice, or in another way, still gives one figure', async () => {
  const said = vi.spyOn(console, 'error').mockImplementation(() => {})
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { figures } = await import('./figures/figures')
  const rows = [
    [{ fig: figures.fig5, figRef: 'fig0' }, 'figRef est ignorée', true],
    [{ fig: { type: 'unity' } }, 'réservée à l’éditeur', false],
    [{ figRef: 'nothing' }, 'nothing est inconue', false],
  ] as const
  // All rows load into the same container, one after the other. The first shows a point D, since
  // the code wins over the reference; for the other two the null also tells that this earlier
  // figure is gone. In each case the load resolves and the message goes to the console.
  for (const [given, message, square] of rows) {
    const player = await load('one', '', given)
    expect(player.getPointPosition('svg-one', 'D') !== null).toBe(square)
    expect(String(said.mock.lastCall)).toContain(message)
  }
})

// The point lies on an upright segment from 5 to 395, at 0.75 of it: 5 + 0.75 * 390 = 297.5, which
// is why the finger goes down at 297. The narrower figure checks that the glass does not shrink
// with it.
test.each([500, 250])(
  'a magnifying glass beside the finger shows the point that it drags, in a figure %i pixels wide',
  async width => {
    const r = new Recipe()
    const droiteLiee = r.segment(r.point(250, 5), r.point(250, 395))
    r.add(CPointLieDroite, { droiteLiee, abscisse: 0.75 })
    // The margins move the figure off the corner of the page, so that a glass placed without
    // regard to the figure's position would be noticed.
    container('lens').style.cssText = `margin: 5px 0 0 40px; width: ${width}px`
    await load('lens', '', { fig: r.code(), useLens: true })
    const svg = document.getElementById('svg-lens') as Element
    pointer('pointerdown', svg, 250, 297, 'touch')
    const glass = document.querySelector('[popover] svg') as SVGSVGElement
    const [copy] = glass.getElementsByTagName('use')
    const disc = glass.querySelector(':scope > circle') as SVGCircleElement
    // Near the upper edge there is room below only.
    for (const [y, side] of [
      [300, -1],
      [20, 1],
    ] as const) {
      // The finger leaves the line, the point does not.
      pointer('pointermove', svg, 290, y, 'touch')
      const place = glass.getBoundingClientRect()
      // The glass covers the same rectangle as the figure, so places in both can be compared
      // directly. The first three values of the rectangle are x, y and width.
      expect([place.x, place.y, place.width]).toEqual(
        Object.values(svg.getBoundingClientRect().toJSON()).slice(0, 3),
      )
      const { matrix } = copy.transform.baseVal.consolidate() as SVGTransform
      // The transform of the copy tells where a place of the figure is shown. The point at 250, y,
      // not the finger at 290, must land in the centre of the disc.
      const shown = new DOMPoint(250, y).matrixTransform(matrix)
      expect([disc.cx, disc.cy].map(({ baseVal: { value } }) => value)).toEqual(
        [shown.x, shown.y].map(x => expect.closeTo(x, 3)),
      )
      // The sign tells on which side the glass stands: above the point at height 300, below it at
      // 20, where the disc would stick out at the top.
      expect(Math.sign(shown.y - y)).toBe(side)
      expect(matrix.a).toBeGreaterThan(1)
      // It is as large as ever.
      expect(disc.getBoundingClientRect().width).toBeCloseTo(2 * lens.radius, 0)
    }
    pointer('pointerup', svg, 250, 20, 'touch')
    expect(document.querySelector('[popover]')).toBeNull()
  },
)

// The centre of a zoom is the one place that does not move. It cannot be read off directly, so it
// is worked out from where another point goes.
test('the wheel zooms about the unit length, else the frame, else the middle of the window', async () => {
  const build = (add: (r: Recipe, o: CPt, i: CPt, j: CPt) => unknown) => {
    const r = new Recipe()
    const [o, i, j] = [r.point(300, 100, { nom: 'O' }), r.point(340, 100), r.point(300, 60)]
    r.point(350, 220, { nom: 'P' })
    add(r, o, i, j)
    return r.code()
  }
  // In the first row the frame has its origin at 340 and the unit length begins at 300, so the two
  // candidates differ and the unit length must win. The last row sees 300 to 500 across and 200 to
  // 320 down, whose middle is 400, 260.
  const rows = [
    [build((r, o, i, j) => [r.add(CRepere, { o: i, i: o, j }), r.unit(o, i)]), 300, 100],
    [build((r, o, i, j) => r.add(CRepere, { o, i, j })), 300, 100],
    [build(() => {}), size.width / 2, size.height / 2],
    // Only a part of it is in sight.
    [build(() => {}), 400, 260, new WindowSize(500, 320, 300, 200)],
  ] as const
  for (const [fig, x, y, part] of rows) {
    const player = await load('about', '', { fig, zoomOnWheel: true })
    if (part !== undefined) player.docs[0].dimf = part
    const svg = document.getElementById('svg-about') as Element
    svg.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, cancelable: true }))
    const p = player.getPointPosition('svg-about', 'P') as Position
    // Distances from the assumed centre are divided by those before, 350 - x and 220 - y. If the
    // centre is right, both quotients are the factor of the zoom and agree to nine decimals; a
    // wrong centre would make them differ.
    const [across, down] = [(p.x - x) / (350 - x), (p.y - y) / (220 - y)]
    expect(across).toBeGreaterThan(1.05)
    expect(down).toBeCloseTo(across, 9)
  }
})

// The layers are compared in order, because what comes first in an SVG lies underneath: the paper,
// then the picture if it is visible, then the group with the objects.
test('a figure has its paper and its picture under it', async () => {
  const r = new Recipe()
  const picture = { imageFond: Uint8Array.of(1), widthImageFond: 90, heightImageFond: 60 }
  Object.assign(r.doc, { couleurFond: RgbaColor.blue, natImageFond: 0, ...picture })
  for (const isShown of [true, false]) {
    r.doc.imageFondVisible = isShown
    await load('paper', '', { fig: r.code() })
    const layers = [...(document.getElementById('svg-paper')?.children ?? [])].map(layer =>
      [layer.localName, layer.getAttribute('width'), layer.getAttribute('height')].join(' '),
    )
    const shown = isShown ? ['image 90 60'] : []
    // An attribute that is missing is null, and join writes nothing for it. The group has neither
    // width nor height, hence its name followed by two blanks.
    expect(layers).toEqual(['rect 100% 100%', ...shown, 'g  '])
    const paper = document.querySelector('#svg-paper rect') as Element
    expect(getComputedStyle(paper).fill).toBe('rgb(0, 0, 255)')
  }
})

test('pages write a figure as an element', async () => {
  // The import is made for its effect, which is to register the elements with the browser. Markup
  // written before or after it is treated alike, but here it comes after.
  await import('./elements')
  const r = new Recipe()
  r.point(123, 45)
  const figures = [
    `fig="${r.code()}"`,
    'fig-ref="fig5"',
    'fig-ref="figVide" python-code-id="program" hide-commands="true"',
  ]
  const elements = figures.map(
    figure => `<korvantix-player ${figure} width="300" height="200"></korvantix-player>`,
  )
  // The program stands in the page before the players, and the third one finds it by its id. The
  // point that it adds at 67, 89 shows that the program was run.
  document.body.innerHTML = `<pre id="program">addFreePoint(67, 89)</pre>${elements.join('')}`
  const shown = () =>
    [...document.querySelectorAll('korvantix-player svg')].map(svg => [
      svg.getAttribute('viewBox'),
      svg.querySelector('circle')?.getAttribute('cx'),
    ])
  // Within this test the name hides the global window, so nothing below may use that one.
  const window = '0 0 300 200'
  await expect.poll(shown).toEqual([
    [window, '123'],
    [window, expect.any(String)],
    [window, '67'],
  ])
  expect(document.querySelector('.kvxRun')).toBeNull()
  // One that the page moves goes on as it is.
  const [first] = document.querySelectorAll('korvantix-player')
  const circle = first.querySelector('circle')
  // Appending an element that is already in the page takes it out and puts it back, which custom
  // elements are told as an end and a new start. The circle has to be the same node, so the figure
  // was not loaded again.
  document.body.append(first)
  expect(first.querySelector('circle')).toBe(circle)

  document.body.innerHTML = `<korvantix-editor fig="${r.code()}" language="es"></korvantix-editor>`
  const editor = document.body.firstElementChild as Element
  const parts = () =>
    ['[title^="Nueva figura"]', 'circle[cx="123"]'].map(part => editor.querySelector(part) !== null)
  // The title in Spanish shows that the language attribute arrived, and the circle that the editor
  // has opened the figure given as code.
  await expect.poll(parts).toEqual([true, true])
})

// Two points share one place and a button of the figure stands at 200, 200, so the test can tell
// which object a press means, and when it counts.
test('a press takes what lies there, and a hand shows where', async () => {
  const r = new Recipe()
  for (const nom of 'PQ') r.point(100, 100, { nom })
  const variableAssociee = r.add(CVariableBornee, { nomCalcul: 'n' })
  r.add(CMacroIncrementationVariable, { intitule: 'more', xNom: 200, yNom: 200, variableAssociee })
  const player = await load('press', '', { fig: r.code() })
  const id = 'svg-press'
  const svg = document.getElementById(id) as Element as SVGElement
  const cursors = [
    [300, 300],
    [100, 100],
    [210, 205],
  ].map(([x, y]) => {
    pointer('pointermove', svg, x, y)
    return svg.style.cursor
  })
  expect(cursors).toEqual(['default', 'pointer', 'pointer'])

  // Of two points on one place the one above; what traces show is no longer so.
  const traces = document.getElementById(`${id}Traces`) as Element
  // A copy of the empty SVG serves as a trace. The next press has to clear the traces, since the
  // figure changes from then on.
  traces.append(svg.cloneNode())
  pointer('pointerdown', svg, 100, 100)
  expect(traces.childElementCount).toBe(0)
  for (const x of [150, 180]) pointer('pointermove', svg, x, 120)
  pointer('pointerup', svg, 180, 120)
  // Q was added after P and is thus drawn above it. It follows the pointer to 180 while P stays.
  expect(['P', 'Q'].map(name => player.getPointPosition(id, name)?.x)).toEqual([100, 180])

  // The right mouse button is the browser's own, so it must not run the macro.
  pointer('pointerdown', svg, 210, 205, 'mouse', { button: 2 })
  expect(player.valueOf(id, 'n')).toBe(0)
  // A finger that goes on scrolls the page.
  for (const [x, pressed] of [
    [290, 0],
    [212, 1],
  ]) {
    pointer('pointerdown', svg, 210, 205, 'touch')
    pointer('pointerup', svg, x, 205, 'touch')
    // A touch counts when the finger is lifted. Lifted 80 farther on, it was a scroll, and the
    // variable stays 0; lifted 2 farther on, it was a press, and the macro adds 1.
    expect(player.valueOf(id, 'n')).toBe(pressed)
  }
})

// Goes through the player's methods in a table, each on a fresh copy of one figure that has
// something for all of them. What a method promises to pages is written in its row.
test('a page gets what it asks the player for', async () => {
  const r = new Recipe()
  const [a, b] = [r.point(100, 100, { nom: 'A', tag: 'A' }), r.point(300, 200, { nom: 'B' })]
  r.add(CSegment, { point1: a, point2: b, tag: 's', nomMasque: true })
  const n = r.calculation('n', '2')
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'n*x+1' })
  // The names m and M differ in their case alone. Asked for M, valueOf gives 9; with a true third
  // argument the case is ignored and the first match is m, which is 2 + 1 = 3.
  r.calculation('m', 'n+1')
  r.calculation('M', '9')
  r.calculation('r', 'rand(0)')
  // 0, wherever both are.
  r.add(CMesureAbscisse, { origine: a, extremite: b, pointMesure: a, nomCalcul: 'zero' })
  // The sum is random and also depends on the measured points through a term that is 0. If moving
  // a point or changing a formula drew new random numbers, this value would tell.
  r.calculation('chance', 'rand(0)+zero')
  r.add(CVariableBornee, { nomCalcul: 'k', dialogueAssocie: true })
  for (const [nomCalcul, chaineCalcul] of Object.entries({ u: 'i', w: 'u^2' }))
    r.add(CCalculComplexe, { nomCalcul, chaineCalcul })
  for (const [i, calculAssocie] of [n, f].entries())
    r.add(CEditeurFormule, { calculAssocie, xNom: 100, yNom: 300 + 40 * i })
  r.add(CCommentaire, { chaineCommentaire: 'm is #Val(m)', tag: 't', xNom: 100, yNom: 250 })
  // Two formulas are told apart by tag, by their order or by how their text begins. The second
  // contains a value, so its code as shown, with 2 in it, differs from its code as written.
  for (const [i, chaineCommentaire] of ['x^2', 'say:\\Val{n}'].entries())
    r.add(CLatex, { chaineCommentaire, tag: `latex${i}`, xNom: 200, yNom: 200 + 50 * i })
  r.add(CMacroDisparition, { intitule: 'hide', listeAssociee: [a], xNom: 300, yNom: 250 })
  const player = await load('ask', '', { fig: r.code() })
  const id = 'svg-ask'
  const svg = document.getElementById(id) as Element

  const element = (tag: string) => player.getSVGElement(id, tag) as SVGElement
  const attributes = (tag: string, ...names: string[]) =>
    names.map(name => element(tag).getAttribute(name)).join(' ')
  const place = () => attributes('#A', 'cx', 'cy')
  const ends = () => attributes('#s', 'x1', 'y1', 'x2', 'y2')
  const words = () => element('#t').textContent
  // The id of a field is that of the figure with the name of its calculation behind it, and the
  // helper below cuts the first part off again.
  const field = (name: string) => document.getElementById(id + name) as HTMLInputElement
  const focused = () => document.activeElement?.id.slice(id.length)
  const heard: unknown[] = []
  // The event itself is left out and the coordinates alone are kept, so that the answers can be
  // compared as short texts.
  const hear = (_: unknown, x?: number, y?: number) => heard.push(x, y)
  const at = () => {
    // The events lie 100 from the left and 90 from the top of the figure. Listeners must get these
    // numbers, already counted from the figure's corner and not from the window's.
    const { left, top } = svg.getBoundingClientRect()
    return { clientX: left + 100, clientY: top + 90 }
  }
  const click = (target: Element) => {
    target.dispatchEvent(new MouseEvent('click', { ...at(), bubbles: true }))
    return heard.splice(0).join(' ')
  }
  const touch = (target: Element) => {
    // A touch event has no coordinates of its own; they have to be taken from the touch on the
    // target.
    const targetTouches = [new Touch({ identifier: 0, target, ...at() })]
    target.dispatchEvent(new TouchEvent('touchstart', { targetTouches }))
    return heard.splice(0).join(' ')
  }

  // All methods of the player except those it has from its base of documents. As the table is a
  // record over these names, a new method without a row does not compile.
  type Asked = Exclude<keyof KvxAppLecteur, keyof PlayerDocuments>
  type Row = readonly [ask: () => unknown, see: (answer: unknown) => unknown, expected: unknown]
  const said = (answer: unknown) => answer
  /** What is seen after each of several calls. */
  const inTurn =
    <T>(values: readonly T[], ask: (value: T) => unknown, see: () => unknown) =>
    async () => {
      // After each value the queue is awaited and the state noted, which shows what a later call
      // makes of an earlier one: a value that is refused leaves the former state in the list.
      const seen: unknown[] = []
      for (const value of values) {
        ask(value)
        await player.ready()
        seen.push(see())
      }
      return seen
    }
  const rows: Record<Asked, Row> = {
    setPointPosition: [() => player.setPointPosition(id, 'A', 120, 80), ends, '120 80 300 200'],
    translatePoint: [() => player.translatePoint(id, 'A', 10, -5), ends, '110 95 300 200'],
    getPointPosition: [() => player.getPointPosition(id, 'B'), said, { x: 300, y: 200 }],
    setText: [
      inTurn(['twice #Val(n)', 7], text => player.setText(id, '#t', text), words),
      said,
      ['twice 2', '7'],
    ],
    setVisible: [() => player.setVisible(id, '#A', false), place, ' '],
    setColor: [
      inTurn(
        [[], [true, 0.5]],
        more => player.setColor(id, '#s', 250, 9, 0, ...(more as [boolean?, number?])),
        () => element('#s').style.stroke,
      ),
      said,
      ['rgb(250, 9, 0)', 'rgba(250, 9, 0, 0.5)'],
    ],
    setLineStyle: [
      inTurn(
        [[2, 5], [''], [0], [6, 1], [1, 13]],
        ([style, width]) => player.setLineStyle(id, '#s', style, width),
        () => [element('#s').style.strokeWidth, element('#s').style.strokeDasharray],
      ),
      said,
      [
        ['5', '10, 10'],
        ['5', '10, 10'],
        ['5', ''],
        ['5', ''],
        ['5', ''],
      ],
    ],
    getSVGElement: [() => player.getSVGElement(id, '#A'), () => place(), '100 100'],
    setTag: [() => player.setTag(id, `${id}#2`, 'end'), () => attributes('#end', 'cx'), '300'],
    rename: [
      () => player.rename(id, 'A', 'K'),
      () => player.getPointPosition(id, 'K'),
      { x: 100, y: 100 },
    ],
    zoom: [() => player.zoom(id, 100, 0, 2), ends, '100 200 500 400'],
    translate: [() => player.translate(id, 30, -20), ends, '130 80 330 180'],
    updateFigure: [
      () => [player.setPointPosition(id, 'A', 120, 80, false), player.updateFigure(id)],
      ends,
      '120 80 300 200',
    ],
    updateDisplay: [
      () => [player.setVisible(id, '#A', false, false), player.updateDisplay(id)],
      place,
      ' ',
    ],
    calculate: [
      async () => {
        // Three ways of computing are each asked in three ways. Without the argument or with false
        // the first number stays; with true each of the three draws another, so 1 + 3 = 4
        // different ones are left. Then n becomes 5 and m 6, yet the text still says 3, because
        // calculate computes and does not display.
        const draws = [player.valueOf(id, 'r')]
        // A page that does not say so keeps the numbers of its exercise.
        for (const random of [undefined, false, true])
          for (const compute of [
            () => player.calculate(id, random),
            () => player.calculateFirstTime(id, random),
            () => player.calculateAndDisplayAll(random),
          ]) {
            await compute()
            draws.push(player.valueOf(id, 'r'))
          }
        player.giveFormula2(id, 'n', '5')
        player.calculate(id)
        return [new Set(draws).size, player.valueOf(id, 'm')]
      },
      drawn => [drawn, words()],
      [[4, 6], 'm is 3'],
    ],
    setActive: [
      () =>
        [false, true].map(active => {
          // Switching off makes the fields read-only and disables the button, and switching on
          // must undo both.
          player.setActive(id, active)
          const button = svg.querySelector<HTMLInputElement>('[type=button]')
          return [field('n').readOnly, button?.disabled]
        }),
      said,
      [
        [true, true],
        [false, false],
      ],
    ],
    addEventListener: [
      inTurn(
        [() => heard.push('of before'), hear],
        listener => player.addEventListener(id, '#A', 'click', listener),
        () => {},
      ),
      () => click(element('#A')),
      '100 90',
    ],
    removeEventListener: [
      () => [
        player.addEventListener(id, '#A', 'click', hear),
        player.removeEventListener(id, '#A', 'click'),
      ],
      () => click(element('#A')),
      '',
    ],
    addCallBackToSVGListener: [
      () => {
        // A second callback for the same type replaces the first, so "of before" must not be
        // heard.
        player.addCallBackToSVGListener(id, 'click', () => heard.push('of before'))
        for (const type of ['click', 'touchstart']) player.addCallBackToSVGListener(id, type, hear)
      },
      () => [click(svg), touch(svg)],
      ['100 90', '100 90'],
    ],
    removeCallBackToSVGListener: [
      () => [
        player.addCallBackToSVGListener(id, 'click', hear),
        player.removeCallBackToSVGListener(id, 'click'),
      ],
      () => click(svg),
      '',
    ],
    valueOf: [() => [player.valueOf(id, 'M'), player.valueOf(id, 'M', true)], said, [9, 3]],
    getFormula: [
      () => [player.getFormula(id, 'M'), player.getFormula(id, 'F', true)],
      said,
      ['9', '(n*x+1)'],
    ],
    giveFormula2: [
      () => [player.giveFormula2(id, 'n', 7), player.updateFigure(id)],
      words,
      'm is 8',
    ],
    setFormula4Prosca: [
      () => player.setFormula4Prosca(id, 'w', ['u']),
      () => player.getFormula(id, 'w'),
      'abs(u)^2',
    ],
    getLatexFormula: [() => player.getLatexFormula(id, 'f'), said, 'nx+1'],
    getSimplifiedLatexFormula: [() => player.getSimplifiedLatexFormula(id, 'f'), said, '2x+1'],
    getLatexCode: [
      () => [1, '#latex1', '#latex0'].map(which => player.getLatexCode(id, which)),
      said,
      ['say:2', 'say:2', 'x^2'],
    ],
    getLatex: [() => player.getLatex(id, 'say:'), said, '\\Val{n}'],
    syntaxValidation: [
      () => ['2x', '2+'].map(formula => player.syntaxValidation(id, 'f', formula)),
      said,
      [true, false],
    ],
    addImplicitMult: [() => player.addImplicitMult(id, '2n'), said, '2*n'],
    calcVectOK: [
      () => player.calcVectOK(id, '2*u', ['u']),
      said,
      { syntaxOK: true, syntaxVecOK: true, isVec: true },
    ],
    fieldsValidation: [
      () => [player.setEditorValue(id, 'f', 'x+'), player.fieldsValidation(id)],
      said,
      [undefined, false],
    ],
    fieldValidation: [
      () => [
        player.setEditorValue(id, 'f', 'x+'),
        ...['n', 'f'].map(name => player.fieldValidation(id, name)),
      ],
      said,
      [undefined, true, false],
    ],
    getFieldValue: [() => player.getFieldValue(id, 'f'), said, 'n*x+1'],
    activateField: [() => player.activateField(id, 'f'), focused, 'f'],
    activateFirstEmptyField: [
      () => [player.setEditorValue(id, 'f', ''), player.activateFirstEmptyField(id)],
      focused,
      'f',
    ],
    activateFirstInvalidField: [
      () => [player.setEditorValue(id, 'f', '+'), player.activateFirstInvalidField(id)],
      focused,
      'f',
    ],
    activateFirstInvalidOrEmptyField: [
      () => [player.setEditorValue(id, 'f', ''), player.activateFirstInvalidOrEmptyField(id)],
      focused,
      'f',
    ],
    setEditorsEmpty: [
      () => player.setEditorsEmpty(id),
      () => field('n').value + field('f').value,
      '',
    ],
    setEditorValue: [
      inTurn(
        [0, 'x^2', null],
        value => player.setEditorValue(id, 'f', value as string),
        () => field('f').value,
      ),
      said,
      ['0', 'x^2', ''],
    ],
    setEditorCharset: [
      () => player.setEditorCharset(id, 'f', '12'),
      () =>
        ['2', 'x'].map(data =>
          field('f').dispatchEvent(new InputEvent('beforeinput', { data, cancelable: true })),
        ),
      [true, false],
    ],
    setEditorCallBackOK: [
      () => player.setEditorCallBackOK(id, 'f', () => heard.push('f')),
      () =>
        ['x+', 'x'].map(value => {
          // The value is written straight into the input and then confirmed with Enter. The
          // incomplete "x+" must not call the page back, the valid "x" must, once.
          field('f').value = value
          field('f').dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter' }))
          return heard.splice(0)
        }),
      [[], ['f']],
    ],
    setEditorsSize: [() => player.setEditorsSize(id, 30), () => field('n').style.fontSize, '30px'],
    executeMacro: [() => player.executeMacro(id, 'hide'), place, ' '],
  }
  const seen: Record<string, unknown> = {}
  const drawing: string[] = []
  for (const [name, [ask, see]] of Object.entries(rows)) {
    // Each row starts from the same code under the same id. This replaces the figure of the row
    // before, so no row can build on what another has changed.
    player.addDoc(id, r.code())
    await player.calculateAndDisplayAll()
    // The random number is noted after the figure was computed and compared once the method and
    // its queue are done. A difference can then come from the method alone.
    const drawn = player.valueOf(id, 'chance')
    const answer = await ask()
    await player.ready()
    if (player.valueOf(id, 'chance') !== drawn) drawing.push(name)
    seen[name] = see(answer)
  }
  expect(seen).toEqual(
    Object.fromEntries(Object.entries(rows).map(([name, row]) => [name, row[2]])),
  )
  // No other method may draw new random numbers behind the page's back, as that would change the
  // exercise under the reader's hands. calculate does it because its row asks for that.
  expect(drawing).toEqual(['calculate'])
})
