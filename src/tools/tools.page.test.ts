/*
 * Tries the tools of the editor in a browser, as a user would, with presses, moves and keys, and
 * checks the list of objects, the dialogs, the messages and what is drawn. Each test begins with
 * `open`, which sets the `container` and `app` that the helpers share; afterwards the container is
 * removed. Tools run asynchronously, so the helpers wait with `settled` after what they send, and
 * a test that calls the app directly has to wait itself where that matters.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import type { CCalcul } from '../calculation/objects/CCalcul'
import { CValeur } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CLongueur } from '../calculation/objects/measures'
import type { KvxApp } from '../editor/KvxApp'
import { uniteRadian } from '../kernel/base/constants'
import { WindowSize } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { refresh } from '../kernel/model/listDisplay'
import { pause } from '../kernel/model/pauses'
import { CMarqueAngleOriente } from '../objects/display/angleMarks'
import { CLieuDiscretParVariable } from '../objects/display/discreteLoci'
import { type CLieuDePoints, CLieuParVariable } from '../objects/display/loci'
import { CSurfaceDisque } from '../objects/display/surfaces'
import { CCercleOA, CCercleOR } from '../objects/geometry/circles'
import { CMediatrice } from '../objects/geometry/derivedLines'
import { CRepere } from '../objects/geometry/frame'
import { CIntDroiteDroite } from '../objects/geometry/intersections'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointLie, CPointLieCercle } from '../objects/geometry/linkedPoints'
import type { CPointBase, CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import { CMacroApparition } from '../objects/macros/showMacros'
import type { CAffLiePt } from '../objects/texts/CAffLiePt'
import type { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { frameFigures } from '../player/figures/frames'
import type { Recipe } from '../player/figures/Recipe'
import { solids } from '../player/figures/solids'
import { kvxLoad } from '../player/kvxLoad'
import { changesWhenReopened } from '../player/reopened'

/**
 * Pixels from the top left corner of the drawing, not of the page; `pointer` adds the offset of
 * the drawing.
 */
type Place = readonly [x: number, y: number]

/**
 * Many places below follow from these corners: (200, 300) is the middle of the side ab and (150,
 * 225) that of ac, so a press there means the triangle and none of its corners.
 */
const [a, b, c]: readonly Place[] = [
  [100, 300],
  [300, 300],
  [200, 150],
]

/**
 * `open` replaces both, so an `app` kept from an earlier call belongs to an editor that is gone.
 */
let container: HTMLElement
let app: KvxApp

/** An editor on a triangle. */
async function open(add = (_: Recipe) => {}, width = 800, height = 600): Promise<void> {
  // The figure is built first and handed over as code. Objects that `add` keeps hold of are
  // therefore not those of the editor's list; only their numbers can be used later. They come
  // after the triangle, which matters where a test takes the last objects.
  const figure = frameFigures.withUnit('degree')
  figure.polygon(...[a, b, c].map(([x, y]) => figure.point(x, y)))
  add(figure)
  container = document.createElement('div')
  document.body.append(container)
  const options = { language: 'en', fig: figure.code(), pointsAuto: true } as const
  app = (await kvxLoad(container, { width, height, idSvg: 'small' }, options)) as KvxApp
}

afterEach(() => {
  container.remove()
  // The promise is returned so that the next test waits until the window has its usual size again.
  return page.viewport(1000, 700)
})

const settled = async () => {
  // The timeout lets pending promises of the running tool go on first; only then is there
  // something for `ready` to wait for.
  await new Promise(resolve => setTimeout(resolve))
  await app.ready()
}

async function pointer(types: string, [x, y]: Place, pointerType = 'mouse'): Promise<void> {
  // The corner is read again at each call, since a test may scroll the page or resize the editor
  // in between.
  const { left, top } = app.svg.getBoundingClientRect()
  const at = { clientX: left + x, clientY: top + y, isPrimary: true, bubbles: true, pointerType }
  // The types are parts of event names: 'down up' is a press, 'down move cancel' a finger that
  // turns out to scroll. The tool can react to one before the next is sent.
  for (const type of types.split(' ')) {
    app.svg.dispatchEvent(new PointerEvent(`pointer${type}`, at))
    await settled()
  }
}

/** From now on presses follow as those of a swift user do, however busy the machine is. */
function pressSwiftly(): void {
  // Successive presses are 150 milliseconds apart by their time stamps. The stamp of an event
  // can't be assigned, so a property of its own is defined over it, and the listener captures on
  // the container to come before those on the drawing inside.
  let time = 0
  const follow = (event: Event) => {
    time += 150
    Object.defineProperty(event, 'timeStamp', { value: time })
  }
  container.addEventListener('pointerdown', follow, true)
}

async function use(tool: string, ...places: readonly Place[]): Promise<void> {
  // Choosing the tool starts it afresh, even if it is in use already; tests that must go on with a
  // started tool call `pointer` instead.
  app.selectTool(tool)
  for (const place of places) await pointer('down up', place)
}

const dialog = () => app.dialogs.querySelector('dialog')
const ok = async () => {
  // The first button confirms, the last one cancels. Without an open dialog nothing is clicked,
  // and the helper merely waits.
  dialog()?.querySelector<HTMLElement>('.buttons button')?.click()
  await settled()
}
const cancel = async () => {
  dialog()?.querySelector<HTMLElement>('.buttons button:last-child')?.click()
  await settled()
}
const count = () => app.listePr.longueur()
/**
 * Compared with false on purpose: an object without `masque` is not counted as one that can be
 * seen.
 */
const shown = () => app.listePr.col.filter(each => (each as CElementGraphique).masque === false)

test.each([
  [600, 400],
  [400, 600],
  [600, 600],
  [390, 690],
])('every tool can be reached in an editor of %i × %i', async (width, height) => {
  await open(undefined, width, height)
  const editor = container.querySelector('.kvxEditor') as HTMLElement
  const area = editor.getBoundingClientRect()
  // Names are gathered instead of failing at the first one, so that a failure lists all buttons
  // that are out of reach.
  const lost: string[] = []
  const seek = (button: HTMLElement) => {
    // This may scroll any ancestor. If the editor itself had to scroll for it, its layout has
    // overflowed, which is why `scrollTop` must remain 0.
    button.scrollIntoView({ block: 'nearest', inline: 'nearest' })
    const { x, y, width, height } = button.getBoundingClientRect()
    const [left, top] = [x + width / 2, y + height / 2]
    const isInside = left < area.right && top < area.bottom && editor.scrollTop === 0
    // A press usually hits an icon within the button, so what is found there has to be contained
    // in the button, not equal to it.
    const found = document.elementFromPoint(left, top)
    if (!isInside || !button.contains(found)) lost.push(button.title || `${button.textContent}`)
  }
  // Buttons that aren't rendered have no offset parent. They are left out here, and the menus
  // opened below are searched on their own.
  for (const button of editor.querySelectorAll<HTMLElement>('.kvxTool'))
    if (button.offsetParent !== null) seek(button)
  for (const more of editor.querySelectorAll<HTMLElement>('.more')) {
    more.click()
    for (const row of more.parentElement?.querySelectorAll<HTMLElement>('[role=menuitem]') ?? [])
      seek(row)
  }
  expect(lost).toEqual([])
})

test('what a tool has left hidden is shown when it is asked for, and hidden again by undo', async () => {
  await open()
  await use('MesAire', [200, 300])
  await ok()
  // The measure has left hidden objects in the list. The middle of ab must be one of them: asked
  // for by its tool, it raises the number of those shown, but not the length of the list.
  const [before, drawn] = [count(), shown().length]
  await use('Milieu', a, b)
  expect([dialog(), count(), shown().length]).toEqual([null, before, drawn + 1])
  app.annule()
  await settled()
  expect(shown()).toHaveLength(drawn)

  // The lines through (450, 150) and (550, 250) and through (450, 250) and (550, 150) cross here.
  const cross: Place = [500, 200]
  await use('DtAB', [450, 150], [550, 250], [450, 250], [550, 150])
  await use('Int', cross)
  await use('Gomme', cross)
  // The eraser hides the point and leaves it in the list, so this length still includes it, and
  // the second request must not change it.
  const lines = count()
  await use('Int', cross)
  expect([dialog(), count()]).toEqual([null, lines])
  // Now it can be seen.
  await use('Int', [460, 160], [460, 240])
  // This time the meet is visible, so the user is told instead of being given it once more.
  expect(dialog()?.textContent).toContain('already')
})

test('a frame shows axes that were hidden; a line through points one above the other is missed in it', async () => {
  const [o, i, j]: readonly Place[] = [
    [400, 400],
    [500, 400],
    [400, 300],
  ]
  await open(figure => {
    const [first, second] = [o, i, j].map(([x, y]) => figure.point(x, y))
    // The hidden line runs from the second point to the first, so it has to be recognised as the
    // axis although its points are the other way round.
    figure.add(CDroiteAB, { a: second, b: first, masque: true })
  })
  await use('Repere', o, i, j)
  await ok()
  // One is the hidden line shown again, the other is the axis that was missing; a duplicate would
  // make three.
  expect(shown().filter(object => object instanceof CDroiteAB)).toHaveLength(2)
  // Both points have x = 400, so the line is upright and has no slope in this frame.
  await use('DtReg', o, j)
  container.querySelector<HTMLElement>('.kvxStop')?.click()
  await settled()
  expect(container.querySelector('.kvxToast.warning')?.textContent).toContain("doesn't exist")
})

test.each([
  [0, '2'],
  [2017, '5'],
])('where x begins at %i, the equation of a line gets %s decimals', async (first, decimals) => {
  await open(figure => {
    // A unit is 40 pixels long on both axes, so the two cases differ in nothing but the number at
    // the origin.
    const [o, i, j] = [figure.point(400, 400), figure.point(440, 400), figure.point(400, 360)]
    figure.add(CRepere, { o, i, j, abscisseOrigine: new CValeur(figure.list, first) })
    figure.add(CDroiteAB, { a: i, b: j })
  })
  // The second place is the middle between (440, 400) and (400, 360), on the line but away from
  // the points that define it.
  await use('AffichageEq', [100, 500], [420, 380])
  const field = page.getByRole('textbox', { name: 'Decimals' })
  expect((field.element() as HTMLInputElement).value).toBe(decimals)
})

test('a slider has the value that it shows, also when that gets other decimals', async () => {
  await open()
  await use('Curseur', [100, 500])
  const fields = () => page.elementLocator(app.dialogs).getByRole('textbox')
  // The fields are filled in order: name, least and most value.
  for (const [i, typed] of ['p', '0', '100'].entries()) await fields().nth(i).fill(typed)
  await ok()
  const text = () => app.listePr.col.at(-1) as CValeurAffichee
  const worth = async (abscisse: number) => {
    // The cursor and the text are looked up each time, so that no object from before an undo is
    // used.
    const cursor = app.listePr.col.findLast(each => each instanceof CPointLie) as CPt
    app.modifie(cursor, { abscisse } as Partial<CPt>)
    await settled()
    return [(text().valeurAssociee as CCalcul).valeur, text().g?.textContent]
  }
  // On a slider from 0 to 100 the abscissa 0.70913 would be 70.913; with two decimals both the
  // value and the text must be 70.91. Without decimals they become 71, and undo brings back the
  // two decimals.
  expect(await worth(0.70913)).toEqual([70.91, '70.91'])
  const { x, y, width, height } = text().emprise
  await use('ModifObjGraph', [x + width / 2, y + height / 2])
  await page.getByRole('textbox', { name: 'Decimals' }).fill('0')
  await ok()
  expect(await worth(0.70913)).toEqual([71, '71'])
  app.annule()
  expect(await worth(0.70913)).toEqual([70.91, '70.91'])
})

test('a slider has decimals for fifty values between its bounds, until others are typed', async () => {
  await open()
  await use('Curseur', [100, 500])
  const field = (name: string) => page.elementLocator(app.dialogs).getByRole('textbox', { name })
  const proposed = async (least: string, most: string) => {
    await field('Minimum').fill(least)
    await field('Maximum').fill(most)
    return (field('Decimals').element() as HTMLInputElement).value
  }
  // A fiftieth of the range decides, with two decimals at least. From 0 to 0.02 it is 0.0004,
  // which needs four; from pi to 3 it is about 0.0028, which needs three. From 0 to 100 it is 2
  // and would need none. Equal bounds and an empty one also lead to two.
  for (const [least, most, decimals] of [
    ['0', '100', '2'],
    ['0.2', '0.7', '2'],
    ['0', '0.02', '4'],
    ['pi', '3', '3'],
    ['3', '3', '2'],
    ['0', '', '2'],
  ])
    expect(await proposed(least, most), `${least} – ${most}`).toBe(decimals)
  // The number typed equals the one proposed, yet it counts as typed: the narrow range that led to
  // 4 above must now leave it alone.
  await field('Decimals').fill('2')
  expect(await proposed('0', '0.02')).toBe('2')
})

test.each([150, 450])(
  'the meet of two circles that was pressed, at y = %d, stays where they touch',
  async y => {
    await open(figure => {
      // The centres are 160 pixels apart and the radii are 170, so the circles meet at x = 530,
      // and sqrt(170² - 80²) = 150 above and below y = 300.
      const centres = [figure.point(450, 300), figure.point(610, 300, { tag: 'o' })]
      for (const o of centres) figure.add(CCercleOR, { o, r: figure.value('170'), inPixels: true })
    })
    await use('Int', [530, y])
    const meet = app.listePr.col.at(-1) as CPt
    const meetAt = async (x: number) => {
      app.modifie(app.listePr.getByTag('o') as CPt, { x })
      await settled()
      return meet.existe && [meet.x, meet.y].map(Math.round)
    }
    // At x = 790 the distance is 340, twice the radius: the circles touch at (620, 300). One pixel
    // further there is no meet, and on the way back the point must return to the side that was
    // pressed.
    expect(await meetAt(790)).toEqual([620, 300])
    expect(await meetAt(791)).toBe(false)
    expect(await meetAt(610)).toEqual([530, y])
  },
)

test.each([250, 450])(
  'a name that is typed is for the meet that was pressed, at x = %d',
  async x => {
    await open(figure => {
      const o = figure.point(350, 420)
      figure.add(CCercleOR, { o, r: figure.value('100'), inPixels: true })
      figure.add(CDroiteAB, { a: o, b: figure.point(500, 420) })
    })
    // The line through the centre is level and the radius is 100, so the meets lie at x = 250 and
    // x = 450. The name must reach the pressed one, whichever is made first.
    await use('Int', [x, 420])
    await userEvent.keyboard('P{Enter}')
    expect(app.listePr.col.find(each => (each as CPt).nom === 'P')).toMatchObject({ x })
  },
)

test('undo after the centre begins with the centre again; the last image goes without a question', async () => {
  await open()
  // The code of the whole figure is compared, so that anything left behind would be noticed, even
  // if hidden.
  const before = app.getBase64Code()
  await use('SymCentrale', a)
  app.annule()
  await settled()
  expect(app.getBase64Code()).toBe(before)
  // The tool wasn't chosen again: after undo it must ask for the centre, so these two presses make
  // a complete image.
  await pointer('down up', a)
  await pointer('down up', c)
  expect(app.gestionnaire.labels.undo).toBe('SymCentrale')
  // What has led to the image is no longer in the way.
  app.annule()
  expect(app.getBase64Code()).toBe(before)
  app.refait()
  await settled()
  const { x, y } = app.listePr.col.at(-1) as CElementGraphique & { x: number; y: number }
  // The image is the only thing deleted by hand. The code must nevertheless equal that of the
  // beginning, so what was made only for the image has to go as well, and without a dialog.
  await use('Sup', [x, y])
  expect(dialog()).toBeNull()
  expect(app.getBase64Code()).toBe(before)
})

test('a polygon passes a corner again, but not twice in a row, also when that was taken back', async () => {
  await open()
  // The second b is allowed since another corner lies between. The two undos then take back that b
  // and (400, 450), which leaves a and b.
  await use('Polygone', a, b, [400, 450], b)
  for (const _ of [1, 2]) {
    app.annule()
    await settled()
  }
  for (const place of [b, [400, 300], a] as const) await pointer('down up', place)
  // The b pressed first is refused, as b is the last corner again. What remains is a, b, (400,
  // 300) and the closing a, which is stored too; an accepted b would make five.
  expect((app.listePr.col.at(-1) as CPolygone).colPoints).toHaveLength(4)
})

test('a finger gives its place when it is lifted, once, and none when it scrolls the page', async () => {
  await open()
  const before = count()
  for (const tool of ['PtLib', 'Seg']) {
    app.selectTool(tool)
    // The browser sends a cancel when it takes a touch for scrolling, and nothing may have been
    // made by then.
    await pointer('down move cancel', [400, 400], 'touch')
    expect(count(), tool).toBe(before)
  }
  app.selectTool('PtLib')
  await pointer('down up', [400, 400], 'touch')
  expect(count()).toBe(before + 1)
})

test('a double click does what a click does, and leaves the name to be typed', async () => {
  await open()
  pressSwiftly()
  const before = count()
  const pressTwice = async (...[x, y]: Place) => {
    await userEvent.dblClick(app.svg, { position: { x, y } })
    await settled()
  }
  app.selectTool('Seg')
  await pressTwice(400, 400)
  await pressTwice(500, 400)
  await userEvent.keyboard('P{Enter}')
  // Two ends and a segment: had the second click of a pair counted, there would be more objects,
  // or the tool would still be working.
  expect([count(), app.isWorking]).toEqual([before + 3, false])
  expect((app.listePr.col.at(-3) as CPt).nom).toBe('P')
  app.selectTool('Gomme')
  const seen = shown().length
  await pressTwice(450, 400)
  // The eraser hides the segment with the first click, and must not go on to something else with
  // the second.
  expect(shown()).toHaveLength(seen - 1)
  // The choice among two stays open.
  app.selectTool('DtAB')
  await pressTwice(...a)
  await pressTwice(...b)
  app.selectTool('Sup')
  // The side ab and the new line through a and b both lie under this place, so there are two to
  // choose from. The second click may neither choose one nor close the menu.
  await pressTwice(200, 300)
  expect(container.querySelectorAll('.kvxMenu button')).toHaveLength(2)
})

test('who is swift begins where the last object has ended, and means one thing twice', async () => {
  await open()
  pressSwiftly()
  const before = count()
  const press = async (...places: readonly Place[]) => {
    for (const [x, y] of places) {
      await userEvent.click(app.svg, { position: { x, y } })
      await settled()
    }
  }
  app.selectTool('Seg')
  // Each end pressed twice closes one segment and begins the next. All places are corners that
  // exist, so the list grows by three segments and by no point.
  await press(a, b, b, c, c, a)
  expect(app.listePr.col.slice(before).map(({ className }) => className)).toEqual(
    Array(3).fill('CSegment'),
  )
  // The end of a translation is moved by it, and a radius can lead to the centre.
  app.selectTool('Trans')
  await press(c, b, b)
  // The translation leads from c to b, that is by (100, 150), and moves b from (300, 300) to (400,
  // 450).
  expect(app.listePr.col.at(-1)).toMatchObject({ x: 400, y: 450 })
  app.selectTool('CerOAB')
  await press(a, c, c)
  // The radius is the distance from a to c, with legs of 100 and 150.
  expect((app.listePr.col.at(-1) as CCercleOA).rayon).toBeCloseTo(Math.hypot(100, 150))
  // A double click on the first vertex ends a polygon, and does not begin another one.
  app.selectTool('Polygone')
  // The fourth press closes the polygon on its first corner; the fifth is the other half of the
  // double click and must be ignored.
  await press(a, b, [400, 450], a, a)
  expect(app.listePr.col.at(-1)).toBeInstanceOf(CPolygone)
  expect(app.isWorking).toBe(false)
})

/** What the next press leads to, as far as it can be seen. */
async function onItsWay(): Promise<readonly Element[]> {
  // The preview is not looked at before the next frame, so that what the move has caused can be
  // drawn.
  await new Promise(requestAnimationFrame)
  return [...container.querySelectorAll('.kvxPreview > [visibility=visible]')]
}

test.each<[string, readonly Place[], number]>([
  ['Seg', [a], 1],
  ['Proj', [[500, 300]], 3],
  ['Trans', [a, c], 3],
])(
  'what %s leads to follows a mouse over empty places, also without new points',
  async (tool, places, parts) => {
    await open(figure => figure.segment(figure.point(400, 300), figure.point(600, 300)))
    // An empty place can't give a point now, but the preview still has to follow the pointer
    // there.
    app.options.pointsAuto = false
    await use(tool, ...places)
    await pointer('move', [450, 400])
    expect(await onItsWay()).toHaveLength(parts)
  },
)

test('a protractor counts from its zero to both sides', async () => {
  await open()
  await use('Rapporteur', a)
  await pointer('move', b)
  // Parts without text would give empty strings; an empty array makes `flatMap` drop them.
  const numbers = (await onItsWay()).flatMap(({ textContent }) => textContent || [])
  // 0° and 180° stand there once, 10° and 90° twice, once for each direction from the zero.
  expect(numbers).toEqual(['0°', '10°', '90°', '180°', '90°', '10°'])
})

test('an angle has the chosen line and is called by its sides; on its way it has no value that will not stand there', async () => {
  await open()
  app.selectTool('MesAngOr')
  // The second line style is chosen before anything is made, and the mark must then have a dash
  // pattern or other stroke of its own.
  container.querySelectorAll<HTMLElement>('[title="Line style"] input')[1].click()
  // The second press is the vertex. The unnamed corners get letters in the order of the presses,
  // so the vertex a is called B, and the sides are BA and BC.
  for (const place of [b, a, c]) await pointer('down up', place)
  expect(dialog()?.textContent).toContain('(BA, BC)')
  await ok()
  const mark = app.listePr.col.find(object => object instanceof CMarqueAngleOriente)
  expect(mark?.style.stroke).not.toBe('')
  app.listePr.uniteAngle = uniteRadian
  await use('MesAngNor', b, a)
  await pointer('move', [300, 200])
  // While the third point is still open, a question mark stands in place of a number.
  expect((await onItsWay()).map(({ textContent }) => textContent)).toEqual(['', '?'])
  await pointer('down up', c)
  // The angle at a has the tangent 150 / 100; that is about 56.3 degrees, or 0.98 in radians.
  expect([...container.querySelectorAll('.kvxToast')].at(-1)?.textContent).toContain('0.98')
  await use('MesAngOr', a, b, c)
  // Every field gets the same text, so the test needn't know which of them holds the name.
  for (const field of dialog()?.querySelectorAll('input') ?? []) field.value = 'w'
  await ok()
  const made = app.listePr.col.slice(-2).map(each => [each.className, each.getNom()])
  expect(made).toEqual([
    ['CMesureAngleGeometrique', expect.anything()],
    ['CMesureAngleOriente', 'w'],
  ])
})

test('what a press opens has the keyboard before the next key, also on a busy page', async () => {
  await open()
  const typedIn: unknown[] = []
  // At the window the handlers further in have had their turn. Without `preventDefault` the
  // browser would still move the focus after this event, so the field having it now would prove
  // nothing; then false is noted.
  const note = (event: Event) =>
    typedIn.push(event.defaultPrevented && document.activeElement?.localName)
  window.addEventListener('mousedown', note)
  // The second time the field is there already.
  for (const [tool, x] of [
    ['PtLib', 150],
    ['PtLib', 300],
    ['Commentaire', 450],
  ] as const) {
    app.selectTool(tool)
    await userEvent.click(app.svg, { position: { x, y: 400 } })
  }
  window.removeEventListener('mousedown', note)
  expect(typedIn).toEqual(['input', 'input', 'textarea'])
})

test('points can be named while what they are made for is not done yet', async () => {
  await open()
  const before = count()
  app.selectTool('Polygone')
  // P, Q and R go to (150, 400), (250, 430) and (350, 400), far enough from the triangle to make
  // new points.
  const corners = [...'PQR'].map((name, i) => [name, 150 + 100 * i, 400 + 30 * (i % 2)] as const)
  for (const [name, x, y] of corners) {
    await userEvent.click(app.svg, { position: { x, y } })
    // Only Q is confirmed with Enter. P has to be taken over by the next press, and R by the one
    // that closes the polygon.
    await userEvent.keyboard(name === 'Q' ? 'Q{Enter}' : name)
  }
  const names = () => app.listePr.col.slice(before).map(each => (each as CPt).nom)
  // The last one is on its way until something else is done.
  expect(names()).toEqual(['P', 'Q', ''])
  await userEvent.click(app.svg, { position: { x: 150, y: 400 } })
  expect(names()).toEqual(['P', 'Q', 'R', ''])
  // One undo takes back points, names and polygon together, and redo must bring the names back as
  // well.
  app.annule()
  expect(count()).toBe(before)
  app.refait()
  expect(names()).toEqual(['P', 'Q', 'R', ''])
})

test('a letter is for the point that the last press has made, while it is there', async () => {
  await open()
  // The field stays in the page while it is not needed, so only one that isn't hidden counts.
  const field = () => container.querySelector<HTMLInputElement>('.kvxNameInput:not([hidden])')
  const press = (x: number, y: number) => userEvent.click(app.svg, { position: { x, y } })
  app.selectTool('Polygone')
  await press(150, 400)
  // Something else on the page that can have the focus: a letter typed there is not meant for the
  // point.
  const list = document.createElement('div')
  list.tabIndex = 0
  container.prepend(list)
  list.focus()
  await userEvent.keyboard('P')
  expect(field()).toBe(null)
  list.remove()
  // A corner of the triangle has no name either.
  await press(...a)
  await userEvent.keyboard('P')
  expect(field()).toBe(null)
  await press(250, 430)
  // Emptying the field doesn't close it. Undo does, since the point that the name was for is gone.
  await userEvent.keyboard('P{Backspace}')
  expect(field()).not.toBe(null)
  app.annule()
  expect(field()).toBe(null)
  // On a tablet the field is there, but has no keyboard yet.
  app.selectTool('PtLib')
  await press(350, 400)
  // The point is still the one made last, so a letter typed without the focus has to end up in its
  // field.
  field()?.blur()
  await userEvent.keyboard('R')
  expect(field()?.value).toBe('R')
})

test('a name that is typed counts for a button of the page', async () => {
  await open()
  const field = container.querySelector('.kvxNameInput') as HTMLInputElement
  // Another window has the keyboard for a while.
  const lookAway = () => field.dispatchEvent(new FocusEvent('blur'))
  app.selectTool('PtLib')
  await userEvent.click(app.svg, { position: { x: 150, y: 400 } })
  await userEvent.keyboard('M')
  lookAway()
  // A keyboard may give the curved apostrophe; the name must get the straight one. The field also
  // has to go on after losing the focus in between, or the M would be lost.
  await userEvent.keyboard('’')
  lookAway()
  expect((app.listePr.col.at(-1) as CPt).nom).toBe("M'")
  const button = document.createElement('button')
  button.textContent = 'Check'
  container.prepend(button)
  let name = ''
  // The page reads the name in its own click handler, so it must have been taken over before that
  // runs, not merely some time after the press.
  button.addEventListener('click', () => {
    name = (app.listePr.col.at(-1) as CPt).nom
  })
  await userEvent.click(button)
  expect([name, field.hidden]).toEqual(["M'", true])
  // The name is a step of its own for undo: the point is still the last object, but nameless.
  app.annule()
  expect((app.listePr.col.at(-1) as CPt).nom).toBe('')
})

test('what is hidden while a program pauses is gone at once', async () => {
  await open()
  await app.ready()
  const [polygon] = app.listePr.col.slice(-1) as CElementGraphique[]
  // The drawn element is kept, since the object may have another one, or none, after the change.
  const before = polygon.g
  pause(app.listePr, 0.5)
  app.modifie(polygon, { masque: true })
  // Checked without waiting: a pause of the program must not delay the removal.
  expect(before?.isConnected).toBe(false)
})

test.each(['ExecutionMacro', 'Capt'])(
  'a button that waits for a press gets it anywhere, with the tool %s',
  async tool => {
    await open(figure => {
      // Both points start hidden, and `clicPourObjetSuivant` makes each further one wait for a
      // press.
      const listeAssociee = [400, 500].map(x => figure.point(x, 400, { masque: true }))
      const settings = { listeAssociee, clicPourObjetSuivant: true }
      figure.add(CMacroApparition, { intitule: 'Show', xNom: 400, yNom: 50, ...settings })
    })
    const before = shown().length
    await use(tool, [410, 60])
    // The press on the button shows the first point only. The next press must reach the waiting
    // macro, and not be taken by the tool for the point lying there.
    expect(shown()).toHaveLength(before + 1)
    // One of them lies there.
    await pointer('down up', [400, 400])
    expect(shown()).toHaveLength(before + 2)
  },
)

test('in a zoomed page the figure comes to rest, also while something in its corner is pointed at', async () => {
  await open()
  container.style.zoom = '0.67'
  const errors: string[] = []
  // A loop of resize observers is reported as an error event of the window, not as a rejected
  // promise, so it has to be listened for.
  const hear = ({ message }: ErrorEvent) => errors.push(message)
  window.addEventListener('error', hear)
  for (const more of [0, 1, 3, 4, 6]) {
    app.resize(800 + more, 600 + more)
    // Several frames pass after each size, so that a layout that keeps answering itself has time
    // to show.
    for (let frame = 0; frame < 4; frame++) await new Promise(requestAnimationFrame)
  }
  window.removeEventListener('error', hear)
  expect(errors).toEqual([])

  const place = app.svg.parentElement as HTMLElement
  const { right, bottom, width, height } = place.getBoundingClientRect()
  // This puts a point 4 pixels from the corner, where the words about it would run out of the
  // drawing if they weren't moved inwards.
  await use('PtLib', [width - 4, height - 4])
  app.selectTool('Seg')
  await pointer('move', [width - 4, height - 4])
  const words = place.querySelector('.kvxDesignation')?.getBoundingClientRect()
  expect(words?.width).toBeGreaterThan(0)
  expect([words?.right, words?.bottom]).toEqual([
    expect.toSatisfy(x => x < right),
    expect.toSatisfy(y => y < bottom),
  ])
  // A scroll bar would take room from the client size but not from the offset size, so equality
  // means that none has appeared.
  expect([place.clientWidth, place.clientHeight]).toEqual([place.offsetWidth, place.offsetHeight])
})

test('the name of a new point is typed on while the page gets smaller, beside the point', async () => {
  await open()
  const field = container.querySelector('.kvxNameInput') as HTMLInputElement
  // A point lies where the field would stand.
  await use('PtLib', [c[0], c[1] - 15])
  // The field has to go above the new point, since c lies 15 pixels below it.
  expect(field.offsetTop + field.offsetHeight).toBeLessThan(c[1] - 15)
  const lowest = app.dimf.y - 10
  await use('PtLib', [400, lowest])
  // Ten pixels above the lower edge there is no room underneath, so the field goes above this
  // point too.
  expect(field.offsetTop + field.offsetHeight).toBeLessThan(lowest)
  field.value = 'P'
  // The window gets lower than the place of the point. The field must stay open with the letter
  // typed so far, and move up into what is left.
  app.resize(800, 400)
  expect([field.hidden, field.value]).toEqual([false, 'P'])
  expect(field.offsetTop + field.offsetHeight).toBeLessThanOrEqual(app.dimf.y)
})

test('no press on a grid falls into the field for the name of the point before', async () => {
  await open(figure => {
    // The squares of the grid are 26 pixels wide. (504, 352) is exactly 4 squares right and 2
    // down; (481, 426) misses the crossing at (478, 430) by 3 and 4 pixels.
    const [o, i, j] = [
      [400, 300],
      [426, 300],
      [400, 274],
    ].map(([x, y]) => figure.point(x, y))
    figure.add(CRepere, { o, i, j, quadrillageHorizontal: true, quadrillageVertical: true })
  })
  const before = count()
  const field = container.querySelector('.kvxNameInput') as HTMLInputElement
  const press = (x: number, y: number) =>
    userEvent.click(app.svg, { position: { x, y }, force: true })
  app.selectTool('PtLib')
  // Upright and aslant, well aimed and less so, the last one at the very edge.
  for (const [x, y] of [
    [504, 352],
    [504, 374],
    [478, 404],
    [481, 426],
    [452.7, 456.7],
    [428, 479],
  ])
    await press(x, y)
  // A press caught by the field would make no point and leave the count too low.
  expect(count()).toBe(before + 6)
  // Near its own point a press means that, in its middle the field.
  app.selectTool('Capt')
  app.selectTool('PtLib')
  await press(450, 200)
  field.blur()
  await press(450, field.offsetTop + field.offsetHeight / 2)
  // One more point came from the press at (450, 200); the press in the middle of the field gave it
  // the focus and made nothing.
  expect([count(), document.activeElement]).toEqual([before + 7, field])
})

test.each([{ nomMasque: true }, { masque: true }])(
  'what the unit points of a frame are called unseen, by %o, is free for others',
  async unseen => {
    await open(figure => {
      // O is called P here and stays visible; U and V, the ends of the units, get the setting
      // under test, as spreading false for the first point adds nothing.
      const [o, i, j] = [...'PUV'].map((nom, k) =>
        figure.point(k === 1 ? 440 : 400, k === 2 ? 260 : 300, { nom, ...(k > 0 && unseen) }),
      )
      figure.add(CRepere, { o, i, j })
      figure.add(CLongueur, { point1: o, point2: j })
    })
    const unit = app.listePr.col.find(each => (each as CPt).nom === 'U') as CPt
    app.selectTool('PtLib')
    const names: string[] = []
    for (const name of 'PVU') {
      await userEvent.click(app.svg, { position: { x: 350 + 50 * names.length, y: 400 } })
      await userEvent.keyboard(name)
      // Choosing the tool again ends the typing, so the name is accepted or refused before it is
      // read.
      app.selectTool('PtLib')
      names.push((app.listePr.col.at(-1) as CPt).nom)
    }
    // One is seen, the other is in the name of a length.
    expect([names, unit.nom]).toEqual([['', '', 'U'], 'U1'])
    // The new name and the renaming of the unit point are one step, so one undo must give U back
    // to it. It is read from the list by its index, not from the object found before.
    app.annule()
    expect((app.listePr.col[unit.index] as CPt).nom).toBe('U')
    // The same has to happen when the name is given in the dialog: the second of the new points
    // gets U, and the unit point gives way again.
    await use('Nommer', [400, 400])
    await page.elementLocator(app.dialogs).getByRole('textbox').first().fill('U')
    await ok()
    expect((app.listePr.col[unit.index] as CPt).nom).toBe('U1')
  },
)

test('a triangle can be read with all that is measured of it', async () => {
  await open()
  const sides = [a, b, c, a]
  // Both kinds of length are measured on all three sides, so each side has two texts to find room
  // for.
  for (const tool of ['MesLong', 'MesLongOr'])
    for (const i of [0, 1, 2]) await use(tool, sides[i], sides[i + 1])
  for (const tool of ['MesAngNor', 'MesAngOr', 'MesAire', 'MesLongLigne']) {
    await use(tool, ...(tool.startsWith('MesAng') ? [b, a, c] : [[200, 300] as const]))
    for (const field of dialog()?.querySelectorAll('input') ?? []) field.value = tool
    await ok()
  }
  const texts = [...app.svg.querySelectorAll('text')].map(text => text.getBoundingClientRect())
  // Each text is compared only with those after it, so every pair is looked at once. The
  // comparisons are strict: texts that merely touch are no overlap.
  const covered = texts.filter((one, i) =>
    texts
      .slice(i + 1)
      .some(
        ({ left, right, top, bottom }) =>
          left < one.right && one.left < right && top < one.bottom && one.top < bottom,
      ),
  )
  expect([texts.length, covered]).toEqual([15, []])
})

test.each([
  [160, 'in it, also when it turns'],
  [60, 'beside it'],
])('the area of a square of %i pixels on a side of a triangle stands %s', async (side, where) => {
  await open(figure => {
    const [p, q] = [figure.point(450, 250), figure.point(450 + side, 250)]
    // The triangle rises above the common side and the square hangs below it, so a text moved out
    // through that side would land in the triangle.
    figure.polygon(p, q, figure.point(450, 150))
    figure.polygon(p, q, figure.turned(p, q, '90'), figure.turned(q, p, '-90'))
  }, 1000)
  await use('MesAire', [450 + side / 2, 250 + side])
  await ok()
  const polygons = app.listePr.col.filter(each => each instanceof CPolygone).slice(-2)
  const holdText = () => {
    const { x, y, width, height } = (app.listePr.col.at(-1) as CAffLiePt).emprise
    // The middle of the text is tested, first for the triangle and then for the square.
    return polygons.map(each => each.pointInterieur(x + width / 2, y + height / 2))
  }
  expect(holdText()).toEqual([false, where !== 'beside it'])
  if (where === 'beside it') return
  ;(polygons[1].colPoints[1] as CPointBase).placeEn(450, 250 + side)
  // The second corner was put where the lower left one was, so the square turns about its first
  // corner; the text has to go with it when everything is placed anew.
  app.listePr.positionneFull(false, app.dimf)
  expect(holdText()).toEqual([false, true])
})

/** What lies in a square, and where the text about its area stands. */
test.each<[string, string, (figure: Recipe) => unknown]>([
  ['its centre', 'beside', figure => figure.point(430, 250)],
  [
    'another square',
    'beside',
    figure => {
      // Pairs of x and y: the smaller square stands on its tip, with its corners in the middles of
      // the sides of the larger one.
      const corners = [430, 150, 530, 250, 430, 350, 330, 250]
      figure.polygon(...[0, 2, 4, 6].map(i => figure.point(corners[i], corners[i + 1])))
    },
  ],
  [
    'a diagonal',
    'beside',
    figure => figure.segment(figure.point(330, 350), figure.point(530, 150)),
  ],
  [
    'an axis',
    'in',
    figure => {
      // The x-axis runs at y = 250 through the centre of the square. A line drawn there would
      // drive the text out, but an axis must not.
      const [o, i, j] = [figure.point(100, 250), figure.point(140, 250), figure.point(100, 210)]
      figure.add(CRepere, { o, i, j })
      figure.add(CDroiteAB, { a: o, b: i })
    },
  ],
])('the area of a square with %s in the middle stands %s it', async (_, where, fill) => {
  await open(figure => {
    // The square reaches from (330, 150) to (530, 350), so its centre is (430, 250), where each
    // filling has something lying.
    const [p, q] = [figure.point(330, 150), figure.point(530, 150)]
    figure.polygon(p, q, figure.turned(p, q, '90'), figure.turned(q, p, '-90'))
    fill(figure)
  })
  // The triangle of `open` comes first, then the square; another square of the filling would
  // follow and is ignored.
  const [, square] = app.listePr.col.filter(each => each instanceof CPolygone)
  // This is on the upper side of the square, away from its corners and from its middle, where the
  // smaller square has a corner.
  await use('MesAire', [360, 150])
  await ok()
  const { x, y, width, height } = (app.listePr.col.at(-1) as CAffLiePt).emprise
  expect(square.pointInterieur(x + width / 2, y + height / 2)).toBe(where === 'in')
})

test.each([
  [12, 'Area of ABCDEFGHJKLM: ', 'M'],
  [13, 'Area: ', ''],
])('the area of a polygon with %i corners can be read', async (n, told, name) => {
  await open(figure => {
    const angle = (2 * Math.PI) / n
    // The corners lie on a circle of 99 pixels around (430, 250), the first one at its right end,
    // where the press goes.
    const corners = Array.from({ length: n }, (_, k) => [Math.cos(k * angle), Math.sin(k * angle)])
    figure.polygon(...corners.map(([x, y]) => figure.point(430 + 99 * x, 250 + 99 * y)))
  })
  // The polygon is the last object at this moment, so its last corner comes just before it.
  const lastCorner = app.listePr.col.at(-2) as CPt
  await use('MesAire', [430 + 99, 250])
  await ok()
  const { enTete } = app.listePr.col.at(-1) as CValeurAffichee
  // Twelve corners are given letters, without I, and all appear in the text. With thirteen the
  // names are left out, and the corners must not be named in vain.
  expect([enTete, lastCorner.nom]).toEqual([told, name])
})

test('the perimeter goes on to a side that has room for it', async () => {
  const edge = 540
  await open(figure =>
    figure.polygon(figure.point(310, 490), figure.point(edge, 490), figure.point(edge, 350)),
  )
  // Two lengths are measured first, on the upright side and on the slanting one, so their texts
  // already take up room when the perimeter looks for its place.
  await use('MesLongOr', [edge, 350], [edge, 490], [edge, 350], [310, 490])
  await use('MesLongLigne', [400, 490])
  await ok()
  const { x, width } = (app.listePr.col.at(-1) as CAffLiePt).emprise
  // The text must end to the left of the upright side.
  expect(x + width).toBeLessThan(edge)
})

test('texts about a figure in a corner of the window can be read to their end', async () => {
  await open(figure =>
    figure.polygon(figure.point(470, 420), figure.point(550, 420), figure.point(550, 500)),
  )
  for (const tool of ['MesLongLigne', 'MesAire']) {
    await use(tool, [510, 420])
    await ok()
    const { x, width } = (app.listePr.col.at(-1) as CAffLiePt).emprise
    // The width of the drawing is the limit, not that of the whole editor.
    expect(x + width).toBeLessThanOrEqual(app.dimf.x)
  }
})

test('a dialog stays in a small window while it grows, and shows where to type', async () => {
  await page.viewport(700, 420)
  await open(undefined, 600, 400)
  // The margins make the page much higher than the window, so that it can be scrolled and the
  // editor isn't at its top.
  container.style.margin = '500px 0 900px'
  scrollTo(0, 400)
  await use('Calcul')
  const edge = (selector: string, side: 'top' | 'bottom') =>
    dialog()?.querySelector(selector)?.getBoundingClientRect()[side]
  const [, functions] = dialog()?.querySelectorAll<HTMLElement>('.tabs button') ?? []
  // The second tab fills the dialog with many more buttons; the check that follows makes sure that
  // it has really grown.
  functions.click()
  expect(dialog()?.querySelectorAll('.names button').length).toBeGreaterThan(20)
  // 420 is the height of the window. Polling allows the dialog some time to find its place after
  // it has grown.
  await expect.poll(() => edge('.buttons', 'bottom')).toBeLessThanOrEqual(420)
  await cancel()
  await use('Commentaire', [100, 50])
  await expect.poll(() => edge('textarea', 'bottom')).toBeLessThan(edge('.buttons', 'top') ?? 0)
})

test('an image shares the points that stay in place, which have none of their own', async () => {
  await open()
  const side: Place = [150, 225]
  const added = async (tool: string, ...places: readonly Place[]) => {
    const before = count()
    await use(tool, ...places)
    return count() - before
  }
  // A symmetry about a leaves one corner in place, one about the side ab leaves two. So the second
  // image needs one new object fewer.
  expect(await added('SymCentrale', a, side)).toBe(4)
  expect(await added('Seg', a, b)).toBe(1)
  expect(await added('SymAxiale', [200, 300], side)).toBe(3)
  // The axis passes through b, so its image is b itself, and the user is told that it exists.
  await pointer('down up', b)
  expect(dialog()?.textContent).toContain('already')
})

test('no line joins the branches of a hyperbola that is made as a locus', async () => {
  let [driver, traced]: readonly CPt[] = []
  const [o, f]: readonly Place[] = [
    [300, 300],
    [420, 330],
  ]
  await open(figure => {
    const [centre, focus] = [figure.point(...o), figure.point(...f)]
    // The circle has the radius 60 and the focus is about 124 pixels from its centre. With the
    // focus outside, the meet of the two lines runs along a hyperbola with the foci o and f.
    const cercleLie = figure.add(CCercleOA, { o: centre, a: figure.point(360, 300) })
    driver = figure.add(CPointLieCercle, { cercleLie, abscisse: 2 })
    const droite1 = figure.add(CMediatrice, { point1: focus, point2: driver })
    const droite2 = figure.add(CDroiteAB, { a: centre, b: driver })
    traced = figure.add(CIntDroiteDroite, { droite1, droite2 })
    // The tool is given the coordinates of both points, so they have to be calculated before the
    // figure is opened.
    figure.list.positionne(false, new WindowSize(800, 600))
  })
  await use('LieuParPtLie', [traced.x, traced.y], [driver.x, driver.y])
  await ok()
  const { absPoints, ordPoints, infoLignes } = app.listePr.col.at(-1) as CLieuDePoints
  const sides = infoLignes.map(({ indicePremierPoint: first, nombrePoints }) => {
    const piece = Array.from({ length: nombrePoints }, (_, k) => first + k)
    // On one branch all points are nearer to o, on the other all are nearer to f. A piece that
    // holds both answers has been drawn across the gap, and its set has the size 2.
    const to = ([x, y]: Place, k: number) => Math.hypot(absPoints[k] - x, ordPoints[k] - y)
    return new Set(piece.map(k => to(o, k) < to(f, k))).size
  })
  expect(Math.max(...sides)).toBe(1)
})

test('surfaces that a locus repeats can be seen through', async () => {
  await open(figure => {
    const [o, a] = [figure.point(400, 400), figure.point(450, 400)]
    const cercleLie = figure.add(CCercleOA, { o, a })
    const centre = figure.add(CPointLieCercle, { cercleLie, abscisse: 0 })
    const r = figure.value('30')
    // The border is hidden, and its centre starts at (450, 400) on the guiding circle. With a
    // radius of 30 its right end is at (480, 400), which is pressed first.
    const bord = figure.add(CCercleOR, { o: centre, r, inPixels: true, masque: true })
    figure.add(CSurfaceDisque, { bord })
  })
  await use('LieuObjetParPtLie', [480, 400], [450, 400])
  await ok()
  const { className, couleur } = app.listePr.col.at(-1) as CElementGraphique
  expect([className, couleur.opacity < 0.5]).toEqual(['CLieuObjetParPtLie', true])
})

test('the image of a discrete locus has the chosen motif', async () => {
  await open(figure => {
    const variableGeneratrice = figure.add(CVariableBornee, { nomCalcul: 't', valeurMaxi: 6 })
    // The point goes round (500, 400) at a distance of 40, which puts (460, 400) opposite to its
    // start.
    const pointATracer = figure.turned(figure.point(540, 400), figure.point(500, 400), '50*t')
    figure.add(CLieuDiscretParVariable, { pointATracer, variableGeneratrice })
  })
  await use('SymCentrale', a, [460, 400])
  expect(app.listePr.col.at(-1)).toMatchObject({ motif: app.styles.stylePoint })
})

test('what the tools have made keeps its shape when the figure comes to count in radians', async () => {
  await open()
  for (const [tool, places] of [
    ['TriangleEq', [a, b]],
    ['Carre', [a, c]],
    ['MesAngNor', [b, a, c]],
  ] as const)
    await use(tool, ...places)
  app.selectTool('PolygoneReg')
  for (const field of dialog()?.querySelectorAll('input') ?? []) field.value = '5'
  await ok()
  await pointer('down up', [500, 200])
  await pointer('down up', [580, 200])
  const look = () => {
    // Rounded places let tiny differences of calculation pass; objects without coordinates give
    // null each time and don't disturb the comparison.
    const places = (app.listePr.col as CPt[]).map(({ x, y }) => [x, y].map(Math.round))
    return JSON.stringify([places, app.svg.textContent])
  }
  const before = look()
  expect(before).toContain('56°')
  // Only the unit is switched, so angles that the tools stored as bare degrees would now be read
  // as radians and bend the figure. The measure must still say 56° too.
  app.listePr.uniteAngle = uniteRadian
  await refresh(app.listePr)
  expect(look()).toBe(before)
  expect(await changesWhenReopened(app.doc)).toEqual([])
})

test('half-planes are light, but not where they are hatched, nor the points made for them', async () => {
  await open(figure => figure.segment(figure.point(400, 300), figure.point(600, 300)))
  // The last two objects are the new point and then its half-plane.
  const made = () => (app.listePr.col as CElementGraphique[]).slice(-2).map(o => o.couleur.opacity)
  await use('DemiPlan', [500, 300], [500, 400])
  expect(made()).toEqual([1, 0.2])
  // The third filling is the hatched one, chosen while the tool is in use, so the next half-plane
  // must already heed it.
  const hatching = container.querySelectorAll<HTMLElement>('[title="Fill style"] input')[2]
  hatching.click()
  await pointer('down up', [500, 300])
  await pointer('down up', [500, 200])
  expect(made()).toEqual([1, 1])
  // Another tool has been in use, which draws opaque lines.
  await use('PtLib', [700, 400])
  await use('DemiPlan', [500, 300], [550, 200])
  // The hatching is still chosen after the other tool, and neither object may have become light.
  expect(made()).toEqual([1, 1])
})

test('a ring lies between closed curves only, whatever draws them', async () => {
  await open(figure => {
    const variableGeneratrice = figure.add(CVariableBornee, { nomCalcul: 't', valeurMaxi: 6 })
    for (const [y, fermeOuNon] of [
      [400, false],
      [450, true],
    ] as const) {
      // Both curves are turned by at most 300 degrees, so they have the same gap; nothing but the
      // flag tells whether one is closed.
      const pointATracer = figure.turned(figure.point(540, y), figure.point(500, y), '50*t')
      figure.add(CLieuParVariable, { pointATracer, variableGeneratrice, fermeOuNon })
    }
  })
  const before = count()
  await use('Couronne', [460, 400], [200, 300])
  // The open locus is refused, so the press on the triangle is only the first choice, and nothing
  // has been made yet.
  expect(count()).toBe(before)
  await use('Couronne', [460, 450], [200, 300])
  expect(count()).toBeGreaterThan(before)
})

test('the frame of exports leaves a point on its edge to be dragged, and fits a smaller window', async () => {
  await open()
  app.frame.montre(true)
  // The right edge of the frame passes through c, so the press that follows could mean either the
  // edge or the point.
  app.frame.bounds = new WindowSize(c[0], 400)
  await pointer('down', c)
  await pointer('move up', [260, 150])
  // The point has followed the pointer, so it went before the edge. Further down, at y = 350, the
  // edge is alone and can be dragged to 500.
  expect(app.listePr.col.filter(each => (each as CPt).x === 260)).toHaveLength(1)
  await pointer('down', [c[0], 350])
  await pointer('move up', [500, 350])
  expect(app.frame.size).toMatchObject({ x: 500, y: 400 })
  app.resize(400, 300)
  // The window is now smaller than the frame in both directions, so the frame shrinks to it
  // exactly.
  expect(app.frame.size).toEqual(app.dimf)
})

test('measures say once in a figure that they count otherwise than its axes or its solid suggest', async () => {
  const told = () =>
    [...container.querySelectorAll('.kvxToast.notice')].map(
      ({ textContent }) => textContent?.match(/x-axis|in space/)?.[0],
    )
  // While the figure is being built there is no list of the editor yet, so the list can be passed
  // in; otherwise it is read at each call, as opening another code may replace it.
  const named = (names: string, list = app.listePr) =>
    [...names].map(name => list.col.find(each => (each as CPt).nom === name) as CPt)
  await open(figure => {
    const [o, i] = named('OI', figure.list)
    figure.add(CRepere, { o, i, j: figure.point(40, 130, { nom: 'J' }) })
  })
  const code = app.getBase64Code()
  await use('MesLong', a, b)
  await use('MesAngNor', a, b, c)
  // Neither the length along ab nor the angle calls for the notice; the slanting length ac is the
  // first that does.
  expect(told()).toEqual([])
  await use('MesLong', a, c)
  expect(told()).toEqual(['x-axis'])
  // The old message is removed so that a second one would be noticed. Taking the measure back
  // doesn't make the editor say it again.
  container.querySelector('.kvxToast.notice')?.remove()
  app.annule()
  await use('MesLong', b, c)
  expect(told()).toEqual([])
  // Opening the figure anew makes it count as not told yet, and an area is a reason as well.
  app.ouvreCode(code, {})
  await use('MesAire', [200, 300])
  await ok()
  expect(told()).toEqual(['x-axis'])

  app.ouvreCode(solids.boite().code(), {})
  await settled()
  await use('MesAngNor', [30, 500], [100, 500], [100, 550])
  expect(told()).toEqual([])
  // The names belong to points of the solid, unlike the three empty places before, which only gave
  // new points in the plane.
  await use('MesAngNor', ...named('GAC').map(({ x, y }): Place => [x, y]))
  expect(told()).toEqual(['in space'])
})

test('a name goes to a point that is there, whatever was taken back before it', async () => {
  await open()
  // The corner made here is taken back, and the tool goes on from its beginning. Its point must
  // not be remembered as the one to be named.
  await use('Polygone', [400, 400])
  app.annule()
  await settled()
  for (const place of [
    [500, 400],
    [600, 400],
    [600, 500],
    [500, 400],
  ] as const)
    await pointer('down up', place)
  await userEvent.keyboard('P{Enter}')
  // The last press closes the polygon at (500, 400), so P belongs there. Comparing the whole array
  // also makes sure that no other object has got the name.
  expect(app.listePr.col.filter(each => (each as CPt).nom === 'P')).toMatchObject([{ x: 500 }])
})
