/*
 * Opens figures in a real browser at phone and desk sizes, works them with touch events sent
 * through the browser's debugging protocol, and measures what is seen. A Recipe builds a figure
 * and its code, open() loads that code into a fresh container, and the helpers turn places of the
 * figure into places of the window. Most tests share the variables container and app, which open()
 * sets anew, so the helpers that read them work only after it. Touch emulation holds for the whole
 * run; a test that needs a desk turns it off while it loads its figure and on again before it
 * checks.
 */
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { cdp, page } from 'vitest/browser'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { FrameStyle, type Position, WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import { centred } from '../objects/Builder'
import { CLieuDePoints } from '../objects/display/loci'
import { CSurfaceLieuDroite } from '../objects/display/locusSurfaces'
import { CSurfaceDisque } from '../objects/display/surfaces'
import { CCercleOA } from '../objects/geometry/circles'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CRepere } from '../objects/geometry/frame'
import { CDroiteAB } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { CMacroApparition } from '../objects/macros/showMacros'
import type { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { frameFigures } from '../player/figures/frames'
import { Recipe } from '../player/figures/Recipe'
import { placeInElement } from '../player/figureView'
import { kvxLoad } from '../player/kvxLoad'
import { Lens } from '../player/lens'
import type { KvxApp } from './KvxApp'

/**
 * Set by open(), or by the one test that loads a player by itself, and removed after each test.
 */
let container: HTMLElement
let app: KvxApp

const emulateTouch = (enabled: boolean) =>
  cdp().send('Emulation.setTouchEmulationEnabled', { enabled })

beforeAll(() => emulateTouch(true))
afterAll(() => emulateTouch(false))
// Only the container of the last figure is removed here, so a test that opens several in a loop
// has to remove the earlier ones itself. The viewport is put back because its size would otherwise
// carry over into the next test.
afterEach(async () => {
  container.remove()
  await page.viewport(1000, 700)
})

async function open(fig: string, width: number, height: number): Promise<void> {
  // The viewport gets its size before the figure loads, so that the figure is laid out for that
  // window from the start. Waiting for ready() at the end lets callers measure at once.
  await page.viewport(width, height)
  container = document.createElement('div')
  document.body.append(container)
  const options = { language: 'en', fig }
  app = (await kvxLoad(container, { width, height, idSvg: 'figure' }, options)) as KvxApp
  await app.ready()
}

/** Where a place of the figure is in the window. */
function seenAt(place: Position): Position {
  // The svg may be scaled and shifted, so placeInElement first gives the place within the element,
  // and the element's own corner is then added. The result holds until the next resize or scroll;
  // callers therefore ask anew for each touch.
  const { x, y } = placeInElement(place, app.svg)
  const { left, top } = app.svg.getBoundingClientRect()
  return { x: left + x, y: top + y }
}

/** A finger as the browser has it, with all that it makes of a touch; places are those of the window. */
async function touch(at: Position, lifted = at, second?: Position): Promise<void> {
  // The protocol counts from the corner of the outermost page, while places here count from the
  // window of the test, which may be an iframe. Without such a frame the empty DOMRect adds 0.
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect()
  // A plain tap gives touchStart and touchEnd. A different lifted place puts a touchMove between
  // them, and a second finger adds a touchStart that lists both fingers. The comparison with at is
  // by identity: an equal place in another object would count as a move.
  const steps = [
    ['touchStart', at],
    ...(second ? [['touchStart', at, second]] : []),
    ...(lifted === at ? [] : [['touchMove', lifted]]),
    ['touchEnd'],
  ]
  for (const [type, ...places] of steps as [string, ...Position[]][]) {
    // The index serves as the id of a finger, so the first one keeps id 0 from its start through
    // its move. For touchEnd the list is empty, which lifts all fingers.
    const touchPoints = places.map(({ x, y }, id) => ({ x: frame.x + x, y: frame.y + y, id }))
    await cdp().send('Input.dispatchTouchEvent', { type: type as 'touchStart', touchPoints })
  }
  // The browser sends its own click some time after the finger is lifted. The pause lets that
  // arrive before a test looks at the outcome.
  await new Promise(resolve => setTimeout(resolve, 100))
}

async function tap(at: Position, lifted = at): Promise<void> {
  // Passing undefined lets touch() use its default, the very same object as at. Calling seenAt
  // twice would make two equal objects and so a needless touchMove.
  await touch(seenAt(at), lifted === at ? undefined : seenAt(lifted))
  await app.ready()
}

const named = (name: string) =>
  app.listePr.col.find(object => (object as CPt).nom === name && object.existe) as CPt

/** Made in a large window: in a small one its upper left corner is empty. */
function exercise(xNom = 560): string {
  // A and B lie right of x = 600, so a phone 390 wide shows neither of them unless the view is
  // fitted to the exercise.
  const r = new Recipe()
  const [point1, point2] = [r.point(620, 420, { nom: 'A' }), r.point(980, 380, { nom: 'B' })]
  // The answer is the middle of (620, 420) and (980, 380), that is (800, 400). It is hidden and
  // handed to the #Solution# macro below, against which the pupil's own M is judged.
  const target = r.add(CMilieu, { point1, point2, nom: 'M', masque: true })
  // Only its ends say how far it goes.
  r.segment(r.point(700, 500, { masque: true }), r.point(1040, 500, { masque: true }))
  const chaineCommentaire = 'Construct the point in the middle of [AB], and call it M.'
  r.add(CCommentaire, { chaineCommentaire, xNom, yNom: 40 })
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee: [target] })
  return r.code()
}

/**
 * Each text and circle must lie wholly within the parent of the svg. The count comes first because
 * a loop over nothing would pass for an empty figure.
 */
function expectInSight(): void {
  const place = (app.svg.parentElement as Element).getBoundingClientRect()
  const shown = app.svg.querySelectorAll('text, circle')
  expect(shown.length).toBeGreaterThan(2)
  for (const each of shown) {
    const { left, right, top, bottom } = each.getBoundingClientRect()
    expect(left >= place.left && right <= place.right).toBe(true)
    expect(top >= place.top && bottom <= place.bottom).toBe(true)
  }
}

test('a pupil with a phone sees and solves what was made at a desk, also when the phone is turned', async () => {
  await open(exercise(), 390, 700)
  // Kept to be compared at the end, when the construction is undone: neither turning the phone nor
  // fitting the view may leave a trace in the code of the figure.
  const given = app.getBase64Code()
  expectInSight()
  // The right end of the segment is a hidden point at x = 1040, so the window of the figure has to
  // reach beyond it.
  expect(app.dimf.x).toBeGreaterThan(1040)
  const shown = () => Math.round(app.svg.viewBox.baseVal.width)
  const upright = shown()
  // A finger over what is asked for does not move it.
  await tap({ x: 600, y: 50 }, { x: 700, y: 250 })
  // The tool gets its first point while the phone is upright and its second after several turns,
  // so what a tool has begun must outlast each resize.
  app.selectTool('Milieu')
  await tap(named('A'))
  await page.viewport(800, 390)
  app.resize(800, 390)
  await expect.poll(() => app.svg.clientWidth).toBeGreaterThan(400)
  await app.ready()
  expectInSight()
  // The width seen in landscape, against which the second turn to landscape is compared; upright
  // holds the same for portrait.
  const before = shown()
  await page.viewport(390, 700)
  // Some pages wait a moment before they tell the new size.
  await expect.poll(() => app.svg.clientWidth).toBeLessThan(400)
  app.resize(390, 700)
  await expect.poll(shown).toBe(upright)
  await page.viewport(800, 390)
  app.resize(800, 390)
  // However often: what is seen does not get smaller and smaller.
  await expect.poll(shown).toBe(before)
  await app.ready()
  await tap(named('B'))
  // The midpoint is the newest object and so the last of the list. Only with the name M does it
  // match what the exercise asks for and score 1.
  app.nomme(app.listePr.col.at(-1) as CPt, 'M')
  expect(app.getResult().score).toBe(1)
  app.annule()
  expect(app.getBase64Code()).toBe(given)
})

/**
 * Hides an object together with its name, so that it takes part in the construction without
 * showing where it is.
 */
const hidden = { masque: true, nomMasque: true }

/** What exercises are about besides points: a figure, its answer, and places that a phone must show. */
const subjects: Record<string, (r: Recipe) => readonly [CElementBase, ...Position[]]> = {
  'a reflection in a line through hidden points'(r) {
    // The images are returned as points, not as numbers, because their places are unknown until
    // the list is computed. The place (565, 150) is on the axis: from (560, 90) to (600, 600) it
    // moves 40 across in 510 down, so 60 down gives about 5.
    const corners = [r.point(200, 250), r.point(300, 400), r.point(120, 380)]
    const axis = r.add(CDroiteAB, { a: r.point(560, 90, hidden), b: r.point(600, 600, hidden) })
    const images = corners.map(corner => r.reflected(corner, axis, hidden))
    return [r.polygon(...images), { x: 565, y: 150 }, ...images]
  },
  'lines that cross beyond all points'(r) {
    const line = (x1: number, y1: number, x2: number, y2: number) =>
      r.add(CDroiteAB, { a: r.point(x1, y1, hidden), b: r.point(x2, y2, hidden) })
    // These lines meet at (700, 300), and the answer, which goes through (600, 200) and (800,
    // 400), passes there as well. No point stands at that place, so looking at points alone would
    // miss it.
    line(500, 300, 900, 300)
    line(700, 100, 700, 600)
    return [line(600, 200, 800, 400), { x: 700, y: 300 }]
  },
  'two lines that run by the task and cross far from it'(r) {
    // The answer is near the upper left corner, whereas the lines meet at (850, 450). That
    // crossing is wanted in sight too, though it is far from what is asked.
    const [a, b] = [r.point(400, 0, hidden), r.point(0, 250, hidden)]
    const crossing = r.point(850, 450, hidden)
    r.add(CDroiteAB, { a, b: crossing })
    r.add(CDroiteAB, { a: b, b: crossing })
    return [r.point(60, 90), { x: 850, y: 450 }]
  },
  'a line by itself'(r) {
    const line = { a: r.point(0, 560, hidden), b: r.point(500, 560, hidden) }
    return [r.add(CDroiteAB, line), { x: 100, y: 560 }]
  },
  'what lies where a slider would cover it'(r) {
    // At y = 630 in a window 700 high the point is near the lower edge. The place must be within
    // the window of the figure and free of the slider's panel.
    r.add(CVariableBornee, { nomCalcul: 'a', valeurMaxi: 5, dialogueAssocie: true })
    return [r.point(100, 630), { x: 100, y: 630 }]
  },
  'a frame with its origin in the middle of a desk'(r) {
    // One unit is 40 wide, since the points stand at 590 and 630. The answer at -3 thus has x =
    // 590 - 120 = 470, and the wanted places 400 and 780 are 190 to either side of the origin.
    const [o, i] = [r.point(590, 350), r.point(630, 350)]
    const rep = r.add(CRepere, { o, i, j: r.turned(i, o, '90') })
    return [r.at(rep, '-3', '2'), { x: 400, y: 350 }, { x: 780, y: 350 }]
  },
  'a curve that ends'(r) {
    // The traced point is the one on the segment turned by 10 about (550, 390). Everything it
    // hangs on is hidden, so it is the curve itself that has to bring the place (950, 230), near
    // its right end, into view.
    const line = r.add(CSegment, {
      point1: r.point(100, 500, hidden),
      point2: r.point(1000, 300, hidden),
      ...hidden,
    })
    const point = r.onLine(line, 0.5, hidden)
    const pointATracer = r.turned(point, r.point(550, 390, hidden), '10', hidden)
    r.add(CLieuDePoints, { pointATracer, pointLieGenerateur: point })
    return [r.point(150, 450, hidden), { x: 950, y: 230 }]
  },
  'all points so near to another'(r) {
    // The circle has its centre at (560, 350) and a radius of 350 - 130 = 220. The wanted places
    // are 210 to the left and right of the centre, just inside the disc, where no point stands.
    const [o, a] = [r.point(560, 350), r.point(560, 130, hidden)]
    const bord = r.add(CCercleOA, { o, a, ...hidden })
    return [r.add(CSurfaceDisque, { bord }), { x: 350, y: 350 }, { x: 770, y: 350 }]
  },
}

test.each(Object.entries(subjects))('a phone shows %s', async (_, build) => {
  const r = new Recipe()
  r.add(CCommentaire, { chaineCommentaire: 'Do it.', xNom: 20, yNom: 20 })
  const [answer, ...places] = build(r)
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee: [answer] })
  // The answer is hidden only now, after the builder has made it, so that a builder need not do so
  // itself.
  Object.assign(answer, hidden)
  // Computes the figure in a desk window 1100 wide. Before this the derived points, such as the
  // images of a reflection, have no places to read.
  r.list.positionneFull(false, new WindowSize(1100, 700))
  // Copies plain numbers, since some of these places are points of the recipe's list. They stay
  // what the desk window gave, whatever happens once the code is opened.
  const wanted = places.map(({ x, y }) => ({ x, y }))
  await open(r.code(), 390, 700)
  // Asks the browser what is on top at that place. A hit inside a variable's panel counts as
  // covered even where the window of the figure includes the place.
  const panelOver = (place: Position) => {
    const { x, y } = seenAt(place)
    return document.elementFromPoint(x, y)?.closest('.kvxVariable')
  }
  const unseen = () =>
    wanted.filter(place => !app.dimf.dansFenetre(place.x, place.y) || panelOver(place))
  // Comparing with an empty list, instead of a count, makes a failure name the places that are
  // missing.
  expect(unseen()).toEqual([])
  // Nor is it shown smaller than it must be.
  expect(app.dimf.x).toBeLessThan(Math.max(250, ...wanted.map(({ x }) => x)) + 150)
  await page.viewport(800, 390)
  app.resize(800, 390)
  await expect.poll(() => app.svg.clientWidth).toBeGreaterThan(400)
  await expect.poll(unseen).toEqual([])
})

test('what lies under a curve that ends with the window takes no room of its own', async () => {
  const r = new Recipe()
  const axis = r.add(CDroiteAB, { a: r.point(60, 300), b: r.point(100, 300) })
  const point = r.onLine(axis, 2)
  const pointATracer = r.moved(point, r.point(60, 200, hidden), r.point(60, 100, hidden))
  const bord = r.add(CLieuDePoints, { pointATracer, pointLieGenerateur: point })
  r.add(CSurfaceLieuDroite, { bord, droiteAssociee: axis })
  // The solution is a hidden point at x = 600, which the view must reach. The limit of 640 leaves
  // only a margin: the curve and the surface under it, which go on as far as the window does, must
  // not widen it further.
  const listeAssociee = [r.point(600, 150, hidden)]
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee })
  await open(r.code(), 390, 700)
  expect(app.dimf.x).toBeGreaterThan(600)
  expect(app.dimf.x).toBeLessThan(640)
})

test('what is measured in a figure from a desk can be read on a phone', async () => {
  const r = frameFigures.withUnit()
  const [a, b, c] = [r.point(400, 500), r.point(900, 520), r.point(640, 200)]
  r.polygon(a, b, c)
  r.segment(c, r.add(CMilieu, { point1: a, point2: b }))
  await open(r.code(), 390, 700)
  app.selectTool('MesAire')
  // The place is on the side from (400, 500) to (900, 520): a quarter of the way along, 20 / 4 = 5
  // lower than its start. It is well away from the midpoint at (650, 510), so the finger means the
  // polygon.
  await tap({ x: 525, y: 505 })
  app.dialogs.querySelector<HTMLElement>('dialog .buttons button')?.click()
  // The measure is the newest object. Its letters have to be enlarged by the factor coefMult, and
  // the check above 1.5 makes sure that the figure really was shrunk enough for this to matter.
  const letters = () => (app.listePr.col.at(-1) as CAffLiePt).fit?.scale
  const { coefMult } = app.listePr
  await expect.poll(letters).toBeCloseTo(coefMult)
  expect(coefMult).toBeGreaterThan(1.5)
  // A picture is as large as the figure was made, and so are the points in it.
  const picture = await (await app.getBlobImage('svg')).text()
  // The space before r keeps other attributes that end in that letter from matching. One entry in
  // the set means that all circles have the same radius, and the last check shows that making the
  // picture leaves the factor of the screen as it was.
  const radii = [...picture.matchAll(/<circle[^>]* r="([^"]+)/g)].map(([, radius]) => radius)
  expect([new Set(radii), app.listePr.coefMult]).toEqual([new Set(['2.5']), coefMult])
})

test.each([
  { corners: [32, 253, 175, 79, 164, 299], above: 299 },
  { corners: [105, 19, 246, 35, 186, 173], above: 140 },
])(
  'the perimeter of a triangle at the edge of a phone stands beside it: $corners',
  async ({ corners: [ax, ay, bx, by, cx, cy], above }) => {
    const r = frameFigures.withUnit()
    r.polygon(...[r.point(ax, ay), r.point(bx, by), r.point(cx, cy)])
    await open(r.code(), 390, 700)
    app.selectTool('MesLongLigne')
    // The middle of the first side, (103.5, 166) in the first case, is on the outline and away
    // from every corner.
    await tap({ x: (ax + bx) / 2, y: (ay + by) / 2 })
    app.dialogs.querySelector<HTMLElement>('dialog .buttons button')?.click()
    // The vertical axis points down, so a greater y is lower. In the first case the lowest corner
    // is at 299, and the text must begin below the whole triangle; in the second it must begin
    // lower than 140, near the tip at 173.
    const top = () => (app.listePr.col.at(-1) as CAffLiePt).emprise?.y
    await expect.poll(top).toBeGreaterThan(above)
  },
)

test('a text that has left its place to a line goes with the finger from where it is seen', async () => {
  const r = new Recipe()
  const segment = r.segment(r.point(300, 500), r.point(1000, 500))
  // The text is bound to the middle of the segment, (650, 500), with an offset of only -10. Shown
  // smaller on a phone, with letters that must stay legible, it would lie on the line.
  const pointLie = r.add(CMilieu, { point1: segment.point1, point2: segment.point2, masque: true })
  const beside = { ...centred, pointLie, decY: -10 }
  const text = r.add(CCommentaire, { ...beside, chaineCommentaire: '12.34' })
  await open(r.code(), 390, 700)
  // The recipe's own object is not the one on screen. The opened figure has its objects in the
  // same order, so the index finds the counterpart.
  const shown = app.listePr.col[text.index] as CCommentaire
  const centre = () => {
    const { x, y, width, height } = shown.emprise
    return { x: x + width / 2, y: y + height / 2 }
  }
  const from = centre()
  // The centre is more than 17 above the line at 500, so the text has indeed given way. Otherwise
  // the drag below would test nothing.
  expect(from.y).toBeLessThan(483)
  await tap(from, { x: from.x, y: from.y - 200 })
  // It has room in its own place there.
  await expect.poll(() => shown.fit?.dy).toBe(0)
  // The text must follow by the 200 that the finger moved, counted from where it was seen. If the
  // shift that kept it off the line were added or lost during the drag, the difference would
  // exceed 3.
  expect(Math.abs(centre().y - (from.y - 200))).toBeLessThan(3)
})

test('the magnifying glass, the field for a name and what a point is called are beside it on a phone', async () => {
  await open(exercise(), 390, 700)
  /** How far it is to the nearest part of something from where a point is seen. */
  const wayFrom = ({ g }: CPt, selector: string) => {
    // Measures from the centre of the drawn point to a rectangle. For one from 100 to 200 across,
    // a centre at 80 gives 20, one at 230 gives 30, and one at 150 gives 0, since it is level with
    // the rectangle.
    const { x, y, width, height } = (g as Element).getBoundingClientRect()
    const [across, down] = [x + width / 2, y + height / 2]
    const other = document.querySelector(selector) as Element
    const { left, right, top, bottom } = other.getBoundingClientRect()
    return Math.hypot(
      Math.max(left - across, 0, across - right),
      Math.max(top - down, 0, down - bottom),
    )
  }
  const lens = new Lens(app.svg)
  lens.moveTo(named('A'))
  expect(wayFrom(named('A'), '[popover] svg > circle')).toBeLessThan(50)
  const { x, y } = seenAt(named('A'))
  // A second finger reaches the figure under it.
  expect(app.svg.contains(document.elementFromPoint(x, y))).toBe(true)
  lens.remove()
  app.selectTool('Milieu')
  // A mouse that hovers, sent as an event of the page and not as a touch: it makes the designation
  // appear without pressing anything.
  const mouse = { clientX: x, clientY: y, isPrimary: true, bubbles: true, pointerType: 'mouse' }
  app.svg.dispatchEvent(new PointerEvent('pointermove', mouse))
  const words = '.kvxDesignation:not([hidden])'
  await expect.poll(() => container.querySelector(words)).not.toBeNull()
  expect(wayFrom(named('A'), words)).toBeLessThan(50)
  app.selectTool('PtLib')
  await tap({ x: 800, y: 300 })
  expect(wayFrom(app.listePr.col.at(-1) as CPt, '.kvxNameInput:not([hidden])')).toBeLessThan(50)
})

test('what an exercise asks for at length can be read on a phone', async () => {
  const chaineCommentaire =
    'Construct #Gthe point#N in the middle of [AB], call it M, and drag A until M is on the circle.'
  // Drops each # with the character after it, so #G and #N vanish and the plain words remain, as
  // the hint shows them.
  const task = chaineCommentaire.replace(/#./g, '')
  const hint =
    'Begin with the segment [AB], which is just as long as the radius of the given circle here is now.'
  const letters = () => app.svg.querySelector('text')?.getBoundingClientRect().height
  // Where the solution names no task, it is the longest text.
  for (const [below, commentaireMacro, told] of [
    [200, '#Enonce', null],
    [36, '#Enonce', task],
    [36, '', hint],
  ] as const) {
    const r = new Recipe()
    const target = r.point(250, below, { nom: 'A', masque: true })
    r.add(CCommentaire, { chaineCommentaire: hint, xNom: 10, yNom: below })
    r.add(CCommentaire, { chaineCommentaire, xNom: 10, yNom: 10 })
    r.add(CMacroApparition, { intitule: '#Solution#', commentaireMacro, listeAssociee: [target] })
    await open(r.code(), 390, 700)
    const said = () => container.querySelector('.kvxHint')?.textContent
    if (told === null) {
      expect(letters()).toBeGreaterThan(9)
      expectInSight()
      expect(said()).not.toBe(task)
    } else await expect.poll(said).toBe(told)
    // Each round opens a figure of its own, and querySelector or the layout of the page could
    // otherwise still meet the previous one.
    container.remove()
  }
})

test('an exercise that opens in a closed tab is in sight once the tab opens', async () => {
  const showTab = async () => {
    document.body.hidden = false
    // In a hidden body nothing has a size, so the view cannot be fitted yet. The exercise lies far
    // to the right, hence a viewBox that still begins at 0 has not been moved to it.
    await expect.poll(() => app.svg.getAttribute('viewBox')).not.toMatch(/^0 /)
    await app.ready()
    expectInSight()
  }
  document.body.hidden = true
  await open(exercise(), 390, 700)
  await showTab()
  // The next one opens in a tab that has been seen, and has the same size again.
  document.body.hidden = true
  // The container keeps its size here, so a change of size alone cannot tell that the second
  // figure needs fitting.
  await app.setFigByCode(exercise())
  await showTab()
})

test('pupils whose window is smaller than their teacher’s see all of an exercise, also at a desk', async () => {
  await emulateTouch(false)
  await open(exercise(), 800, 480)
  // Touch returns before the check, so that a failed expectation does not leave the following
  // tests without it.
  await emulateTouch(true)
  expectInSight()
})

test('an exercise that only has to be moved is as large as it was made, however far its text goes', async () => {
  await emulateTouch(false)
  await open(exercise(760), 1000, 640)
  const { x, width } = app.svg.viewBox.baseVal
  const shown = app.svg.clientWidth
  await emulateTouch(true)
  expectInSight()
  // The view has moved to the right, x > 0, yet its width equals that of the element in pixels,
  // which means a scale of exactly 1.
  expect([x > 0, width]).toEqual([true, shown])
})

test('a figure that a phone shows smaller than it was made can be read and pressed', async () => {
  const r = new Recipe()
  const target = r.point(400, 300, { masque: true })
  const text = { chaineCommentaire: 'Here it is.', xNom: 20, yNom: 68, masque: true }
  const pointLie = r.point(780, 250)
  for (const [chaineCommentaire, xNom, yNom] of [
    ['Show C and drag it.', 20, 20],
    ['Or leave it.', 20, 44],
  ] as const)
    r.add(CCommentaire, { chaineCommentaire, xNom, yNom })
  const framed = { xNom: 770, yNom: 400, encadrement: FrameStyle.Effet3D }
  r.add(CCommentaire, { chaineCommentaire: 'At the edge', ...framed })
  r.add(CCommentaire, { chaineCommentaire: 'At a point', pointLie, decY: 10 })
  const listeAssociee = [target, r.add(CCommentaire, text)]
  r.add(CMacroApparition, { intitule: 'Show', xNom: 20, yNom: 200, listeAssociee })
  r.add(CVariableBornee, { nomCalcul: 'a', valeurMaxi: 5, dialogueAssocie: true })
  r.calculation('b', '1')
  r.add(CCommentaire, { chaineCommentaire: 'b is #Val(b,0)', xNom: 300, yNom: 500 })
  r.add(CCommentaire, { chaineCommentaire: 'beside it', xNom: 420, yNom: 500 })
  // Loads the figure without open(), because this one is not editable and is given a width of 860
  // in a window of 390. The variable app is not set here, so helpers such as seenAt and tap must
  // not be used.
  await page.viewport(390, 700)
  container = document.createElement('div')
  document.body.append(container)
  const size = { width: 860, height: 600, idSvg: 'figure' }
  const options = { isEditable: false, loadApi: true, fig: r.code() } as const
  const player = await kvxLoad(container, size, options)
  await player?.ready()

  const place = container.getBoundingClientRect()
  const boxes = () =>
    [...container.querySelectorAll('text')].map(text => text.getBoundingClientRect())
  const texts = boxes()
  const panel = container.querySelector('.kvxVariable')?.getBoundingClientRect()
  // The figure shrinks to the width of its container and keeps its proportions. At 374 wide it is
  // about 261 high, and 0.95 of that, 248, is what the panel must at least stand below.
  expect(panel?.top).toBeGreaterThan(place.top + (0.95 * place.width * 600) / 860)
  for (const { height, right } of texts) {
    expect(height).toBeGreaterThan(10)
    expect(right).toBeLessThan(place.right + 1)
  }
  for (const frame of container.querySelectorAll('rect, rect + path'))
    expect(frame.getBoundingClientRect().right).toBeLessThan(place.right)
  // The texts were made 24 apart. Shrunk to 374 of 860 that is barely 10, too little for letters
  // more than 10 high, so the second line has to move down.
  expect(texts[1].top - texts[0].top).toBeGreaterThan(0.8 * texts[0].height)

  const shown = () => container.querySelectorAll('circle:not([visibility=hidden] *)').length
  // The boxes follow the order of the list, and the hidden text has none yet, so index 4 is the
  // button. The touch goes 7 below its letters, as a finger often does.
  const { left: x, bottom } = texts[4]
  const below = { x: x + 10, y: bottom + 7 }
  // Who scrolls the page with a finger on a button does not press it.
  await touch(below, { x: below.x, y: below.y + 60 })
  expect(shown()).toBe(1)
  await touch(below)
  await expect.poll(shown).toBe(2)
  // Now that the solution is shown, its text comes before the button, which moves on to index 5
  // and the calculated number to index 6.
  const [, above, , , solution] = boxes()
  expect(solution.height).toBeCloseTo(above.height)
  expect(solution.top - above.top).toBeGreaterThan(0.8 * above.height)

  // A text that had no room to the right of its point has it where the point is dragged to.
  const at = container.querySelectorAll('circle')[1].getBoundingClientRect()
  const y = at.y + at.height / 2
  // The second circle is the point near the right edge to which the text at index 3 is bound.
  await touch({ x: at.x, y }, { x: at.x - 150, y })
  await expect.poll(() => boxes()[3].left).toBeLessThan(at.x - 100)
  expect(boxes()[3].left).toBeGreaterThan(at.x - 152)

  // A number that becomes long covers nothing.
  const { height } = boxes()[6]
  player?.giveFormula2('figure', 'b', '123456')
  player?.updateFigure('figure')
  await expect.poll(() => boxes()[6].height).toBeLessThan(height)
  const [number, beside] = boxes().slice(6)
  expect(number.right).toBeLessThan(beside.left)

  // The panels of a program stand under the figure as well.
  const { addVariable } = player as unknown as { addVariable(given: object): void }
  addVariable({ nameCalc: 'c', val: 1, min: 0, max: 5, step: 1, dialog: true })
  const panels = [...container.querySelectorAll('.kvxVariable')]
  expect(panels).toHaveLength(2)
  for (const each of panels)
    expect(each.getBoundingClientRect().top).toBeGreaterThan((panel?.top ?? 0) - 1)
})

test('between two places on a grid a finger finds the field for a name', async () => {
  const r = new Recipe()
  // One unit is 34 pixels, so grid lines are at x = 368 and at y = 334, 368 and 402. The touches
  // at x = 371 miss them by 3 across and by 0, 5 and 6 down, and each must still make a point.
  const [o, i, j] = [r.point(300, 300), r.point(334, 300), r.point(300, 266)]
  r.add(CRepere, { o, i, j, quadrillageHorizontal: true, quadrillageVertical: true })
  await open(r.code(), 900, 690)
  const field = container.querySelector('.kvxNameInput') as HTMLInputElement
  const before = app.listePr.longueur()
  app.selectTool('PtLib')
  // Never quite where it should be.
  for (const y of [334, 363, 408]) await tap({ x: 371, y })
  expect(app.listePr.longueur()).toBe(before + 3)
  const { x, y, width, height } = field.getBoundingClientRect()
  // The finger lands 6 and 8 pixels off the centre of the field. It has to give the field the
  // focus, and no fourth point may appear in the figure behind it.
  await touch({ x: x + width / 2 + 6, y: y + height / 2 + 8 })
  expect([app.listePr.longueur(), document.activeElement]).toEqual([before + 3, field])
})

test('the touch that opens a dialog presses nothing in it', async () => {
  await open(frameFigures.withUnit().code(), 390, 700)
  const pressed = vi.fn()
  app.dialogs.addEventListener('click', pressed)
  // From the lower edge up: buttons and fields come to lie there.
  for (const up of [20, 100, 180, 260]) {
    app.selectTool('Curseur')
    await tap({ x: 200, y: app.dimf.y - up })
    expect([app.dlg.length, pressed.mock.calls]).toEqual([1, []])
    // This click is a press as well and reaches the listener, so the record is cleared before the
    // next round.
    app.dialogs.querySelector<HTMLElement>('.buttons button:last-child')?.click()
    pressed.mockClear()
    await app.ready()
  }
})

test('a finger that has left the figure presses nothing, and a pen means what it points at', async () => {
  const r = frameFigures.withUnit()
  // The points are 14 apart, so close that a finger on one of them could mean either. The pen
  // further down has to take the one it is on, without a dialog that asks.
  for (const x of [150, 164]) r.point(x, 200, { nom: `P${x}` })
  await open(r.code(), 390, 700)
  app.selectTool('Commentaire')
  // The finger starts in the figure and is lifted 40 beyond its left edge, so the tool must not
  // act and no dialog may open.
  await tap({ x: 100, y: 300 }, { x: -40, y: 300 })
  expect(app.dlg).toEqual([])
  // Two enlarge the page.
  const [one, other] = [seenAt({ x: 100, y: 300 }), seenAt({ x: 200, y: 400 })]
  await touch(one, one, other)
  expect(app.dlg).toEqual([])

  app.selectTool('Gomme')
  const { x: clientX, y: clientY } = seenAt({ x: 150, y: 200 })
  const pen = { clientX, clientY, isPrimary: true, bubbles: true, pointerType: 'pen' }
  for (const type of ['pointerdown', 'pointerup'])
    app.svg.dispatchEvent(new PointerEvent(type, pen))
  await expect.poll(() => named('P150').masque).toBe(true)
  expect([app.dlg, named('P164').masque]).toEqual([[], false])

  // A palm lies on another point while the pen drags its own.
  app.activeOutilCapt()
  const frame = window.frameElement?.getBoundingClientRect() ?? new DOMRect()
  // clientX belongs to x = 150 in the figure, so x - 150 is the way from there. This takes one
  // unit of the figure as one pixel of the window.
  const penTo = (type: 'mousePressed' | 'mouseMoved' | 'mouseReleased', x: number) => {
    const at = { x: frame.x + clientX + x - 150, y: frame.y + clientY }
    const buttons = type === 'mouseReleased' ? 0 : 1
    const event = { type, ...at, button: 'left', buttons, pointerType: 'pen' } as const
    return cdp().send('Input.dispatchMouseEvent', event)
  }
  // Copies the numbers, because the point itself would show its new place if the palm did move it.
  const origin = { x: named('O').x, y: named('O').y }
  await penTo('mousePressed', 164)
  await penTo('mouseMoved', 180)
  // The touch comes between two moves of the pen. It must neither drag its own point by 30 nor end
  // the drag of the pen, which goes on to 200.
  await tap(origin, { x: origin.x + 30, y: origin.y })
  await penTo('mouseMoved', 200)
  await penTo('mouseReleased', 200)
  expect([named('O').x, Math.round(named('P164').x)]).toEqual([origin.x, 200])
})
