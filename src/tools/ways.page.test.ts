/*
 * Tests tools in a page by using them much as a user does. Mostly a test has `open` draw a figure
 * with a `Recipe`, write it as code and load that into a new container; then it chooses tools,
 * clicks, drags and answers dialogs, and checks the objects, the drawing or the words shown.
 * `container` and `app` are shared and replaced by each `open`, and the helpers from `userOf` look
 * the app up through a callback, so they follow it. The table `ways` feeds one parametrised test,
 * while the others stand alone.
 */
import { afterEach, expect, test } from 'vitest'
import { CCalcul, CCalculComplexe, CFonc } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CCalcMat, CMatrice } from '../calculation/objects/matrices'
import { CLongueur } from '../calculation/objects/measures'
import { infoHist } from '../editing/descriptions'
import { construit } from '../editing/userConstructions'
import type { KvxApp } from '../editor/KvxApp'
import {
  a,
  alone,
  b,
  c,
  figureForTools,
  type Place,
  pinned,
  pinnedMark,
  pinnedText,
  type Step,
  userOf,
} from '../editor/toolUses'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { finauxDe, implemente } from '../objects/constructions'
import { CLieuDeBase, CLieuDePoints, CLieuParVariable } from '../objects/display/loci'
import { CSurface } from '../objects/display/surfaces'
import { everything } from '../objects/everything'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { CCercleOA, CCercleOR } from '../objects/geometry/circles'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CRepere } from '../objects/geometry/frame'
import { CIntDroiteCercle, CPointLieBipoint } from '../objects/geometry/intersections'
import { CDemiDroiteOA, CDroiteAB } from '../objects/geometry/lines'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import { CLieuObjetParPtLie } from '../objects/geometry/objectLoci'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee } from '../objects/geometry/polygons'
import { CVecteur } from '../objects/geometry/segments'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import type { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { frameFigures } from '../player/figures/frames'
import { Recipe } from '../player/figures/Recipe'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { changesWhenReopened } from '../player/reopened'
import { chooseObject } from './chooseObject'

let container: HTMLElement
let app: KvxApp

async function open(draw: (r: Recipe) => void, options: LoadOptions = {}): Promise<void> {
  const r = new Recipe()
  // These two points are 40 pixels apart, and later numbers rest on that unit: a side of 200
  // pixels measures 5, and a radius of 2 is 80 pixels.
  r.unit(r.point(40, 30, { nom: 'O' }), r.point(80, 30, { nom: 'I' }))
  draw(r)
  container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 640, idSvg: 'ways' }
  // `options` is spread last, so a test that passes its own `fig` replaces the drawn figure
  // altogether, unit points included.
  app = (await kvxLoad(container, size, { language: 'en', fig: r.code(), ...options })) as KvxApp
}

// Just the latest container is known here. A test that opens several figures has to remove the
// earlier ones itself.
afterEach(() => container.remove())

const { settled, pointer, click, drag, take, choose, dialog, answer, ok, stop } = userOf(() => app)

/**
 * The comparison with `false` is strict because the list also holds elements without a `masque`,
 * such as values, which the cast conceals.
 */
const shown = () =>
  (app.listePr.col as CElementGraphique[]).filter(({ masque }) => masque === false)

/** A circle about (500, 300) through a place. */
const circle = (r: Recipe, ...[x, y]: Place) =>
  r.add(CCercleOA, { o: r.point(500, 300), a: r.point(x, y) })

/** A curve that a variable draws: a circle about (500, 300). */
const curve = (r: Recipe, radius: number, variableGeneratrice: CVariableBornee) => {
  // The traced point turns by 60 degrees for each unit of the variable. At the maximum of 6 that
  // makes 360, so the curve closes.
  const name = variableGeneratrice.nomCalcul
  const pointATracer = r.turned(r.point(500 + radius, 300), r.point(500, 300), `60*${name}`)
  return r.add(CLieuParVariable, { pointATracer, variableGeneratrice, fermeOuNon: true })
}
const variable = (r: Recipe, nomCalcul: string) =>
  r.add(CVariableBornee, { nomCalcul, valeurMaxi: 6, valeurPas: 1 })

/** What a ring can lie between, about (500, 300), and where that is pressed: so far to the right. */
const borders: readonly (readonly [string, (r: Recipe, radius: number) => unknown, number])[] = [
  [
    'a circle',
    (r, radius) =>
      r.add(CCercleOR, { o: r.point(500, 300), r: r.value(`${radius}`), inPixels: true }),
    0.8,
  ],
  [
    'a square',
    (r, radius) =>
      r.polygon(
        ...[1, 1, -1, -1].map((x, i) =>
          r.point(500 + radius * x, 300 + radius * [1, -1, -1, 1][i]),
        ),
      ),
    1,
  ],
  ['a closed curve', (r, radius) => curve(r, radius, variable(r, `v${radius}`)), 0.8],
]

/**
 * `given` serves the title alone. `place` is where exactly one newly shown object has to lie in
 * the end, which need not be where the last press was.
 */
type Way = readonly [
  tool: string,
  given: string,
  draw: (r: Recipe) => unknown,
  steps: readonly Step[],
  place: Place,
]

/** What a tool can be given besides the usual things, and a place where that has its object lie. */
const ways: readonly Way[] = [
  [
    'Trans',
    'a vector',
    r => {
      // The vector is (60, 20), so the point (400, 100) goes to (460, 120).
      r.add(CVecteur, { point1: r.point(100, 400), point2: r.point(160, 420) })
      r.point(400, 100)
    },
    [
      [130, 410],
      [400, 100],
    ],
    [460, 120],
  ],
  [
    'Int',
    'a line through a point of a circle',
    r => {
      // The line already meets the circle at `a`, (600, 300). The meet still to be made is the
      // opposite one, 100 pixels to the left of the centre.
      const { o, a } = circle(r, 600, 300)
      r.add(CDroiteAB, { a: o, b: a })
    },
    [[400, 300]],
    [400, 300],
  ],
  [
    'Int',
    'two circles through one point',
    r => {
      // The centres lie on the level y = 300, and mirroring the common point (550, 250) there
      // gives the other meet, (550, 350).
      const a = r.point(550, 250)
      for (const x of [500, 600]) r.add(CCercleOA, { o: r.point(x, 300), a })
    },
    [[550, 350]],
    [550, 350],
  ],
  [
    'Int',
    'a circle and a line whose meet was hidden',
    r => {
      // The circle has the radius 100 and touches no axis of the line: it meets the level y = 300
      // at x = 400 and x = 600. The steps make the meet at 400, hide it and ask for it again,
      // after which it has to be shown once, not twice.
      const { o } = circle(r, 500, 200)
      r.add(CDroiteAB, { a: o, b: r.point(700, 300) })
    },
    [[400, 300], () => choose('Gomme'), [400, 300], () => choose('Int'), [400, 300]],
    [400, 300],
  ],
  [
    'Int',
    'a circle before a line',
    r => {
      // Both presses are away from the meets, which lie at x = 400 and x = 600, so the two objects
      // are picked one after the other and in this order.
      const { o } = circle(r, 500, 200)
      r.add(CDroiteAB, { a: o, b: r.point(700, 300) })
    },
    [
      [500, 400],
      [650, 300],
    ],
    [600, 300],
  ],
  [
    'PtInterieur',
    'a polygon',
    r => r.polygon(r.point(200, 500), r.point(300, 500), r.point(250, 400)),
    [
      [230, 500],
      [250, 460],
    ],
    [250, 460],
  ],
  [
    'PtBaseEnt',
    'the second of two frames',
    r => {
      for (const [x, y, unit] of [
        [110, 110, 40],
        [500, 300, 60],
      ]) {
        // `j` lies at `y - unit` because pixels count downwards while the frame's second axis
        // points up.
        const [o, i, j] = [r.point(x, y), r.point(x + unit, y), r.point(x, y - unit)]
        r.add(CRepere, { o, i, j })
      }
    },
    [
      async () => {
        // The second frame has its origin at (500, 300) and a unit of 60, so (620, 240) is its
        // point (2, 1). The press at (630, 230) misses that by 10 pixels each way, which shows
        // that the point goes to the nearest whole coordinates.
        const select = dialog()?.querySelector('select') as HTMLSelectElement
        select.selectedIndex = 1
        await answer('first')
      },
      [630, 230],
    ],
    [620, 240],
  ],
  [
    'CreationLiaison',
    'a point that another one is to stay on',
    r => [r.point(200, 200), r.point(300, 300)],
    [
      [200, 200],
      [300, 300],
    ],
    [300, 300],
  ],
  [
    'PtLie',
    'a polygon',
    r => r.polygon(r.point(200, 500), r.point(300, 500), r.point(250, 400)),
    [[230, 500]],
    [230, 500],
  ],
  [
    'PtLie',
    'a broken line',
    r =>
      r.add(CLigneBrisee, { colPoints: [r.point(200, 500), r.point(300, 500), r.point(250, 400)] }),
    [[230, 500]],
    [230, 500],
  ],
  [
    'PtLie',
    'an arc',
    r => {
      // A quarter of a circle with the radius 100. The press is 80 to the right of the centre and
      // 60 above it, and 80² + 60² = 100², so it is on the arc.
      const [o, a, pointFinArc] = [r.point(500, 300), r.point(600, 300), r.point(500, 200)]
      r.add(CArcDeCercle, { o, a, pointFinArc })
    },
    [[580, 240]],
    [580, 240],
  ],
  [
    'PtLie',
    'a locus of a point',
    r => {
      // The circle about (500, 300) is moved by 100 pixels to the left, so the locus is a circle
      // about (400, 300). The press at (320, 240) is 80 to the left of that centre and 60 above
      // it.
      const pointLieGenerateur = r.add(CPointLieCercle, { cercleLie: circle(r, 600, 300) })
      const pointATracer = r.moved(pointLieGenerateur, r.point(100, 100), r.point(0, 100))
      r.add(CLieuDePoints, { pointATracer, pointLieGenerateur, nombreDePoints: 400 })
    },
    [[320, 240]],
    [320, 240],
  ],
  [
    'PtLie',
    'a locus by a variable',
    r => curve(r, 100, variable(r, 'v')),
    [[580, 240]],
    [580, 240],
  ],
  [
    'CerOAB',
    'a centre among the two points',
    r => [r.point(200, 200), r.point(260, 280)],
    [
      [200, 200],
      [260, 280],
      [200, 200],
    ],
    [300, 200],
  ],
  [
    'LieuParVariable',
    'the second of two variables',
    r => {
      // The traced point depends on `w` alone, so a choice of `v` would not give the circle that
      // is looked for. With `w` at 0 it stands at 45 degrees, about (571, 229), and that is where
      // it is pressed.
      variable(r, 'v')
      variable(r, 'w')
      r.turned(r.point(600, 300), r.point(500, 300), '60*w+45')
    },
    [
      async () => {
        const select = dialog()?.querySelector('select') as HTMLSelectElement
        select.selectedIndex = [...select.options].findIndex(({ text }) => text === 'w')
        // Setting `selectedIndex` from a script fires no event, so the dialog has to be told of
        // the change.
        select.dispatchEvent(new Event('input', { bubbles: true }))
        await answer('first')
      },
      [571, 229],
      ok(),
    ],
    [580, 240],
  ],
  [
    'Surface',
    'a polygon',
    r => r.polygon(r.point(200, 500), r.point(300, 500), r.point(250, 400)),
    [[230, 500]],
    [250, 460],
  ],
  [
    'Surface',
    'an arc',
    r => {
      // The place (520, 280) lies between the centre and the chord of the arc. The surface that
      // contains it is therefore the whole sector and not just the part beyond the chord.
      const [o, a, pointFinArc] = [r.point(500, 300), r.point(600, 300), r.point(500, 200)]
      r.add(CArcDeCercle, { o, a, pointFinArc })
    },
    [[580, 240]],
    [520, 280],
  ],
  ['Surface', 'a closed curve', r => curve(r, 100, variable(r, 'v')), [[580, 240]], [520, 280]],
  ...borders.flatMap(([outer, drawOuter, x]) =>
    borders.map(
      ([inner, drawInner, y]): Way => [
        'Couronne',
        `${outer} about ${inner}`,
        r => [drawOuter(r, 100), drawInner(r, 50)],
        [
          [500 + 100 * x, 300 - 100 * (1.4 - x)],
          [500 + 50 * y, 300 - 50 * (1.4 - y)],
        ],
        [575, 299],
      ],
    ),
  ),
  [
    'Barycentre',
    'a point whose weight was given up at first',
    r => [r.point(200, 200), r.point(400, 200)],
    [[200, 200], () => answer('last'), [200, 200], ok('1'), [400, 200], ok('1'), () => stop()],
    [300, 200],
  ],
]

// For the rings, a border with the number x is pressed at x and 1.4 - x times its radius, to the
// right and upwards. For a circle 0.8 gives (0.8, 0.6), which is on it; for a square 1 gives (1,
// 0.4), on its right side. The place (575, 299) is between the radii 50 and 100 for each pair.
test.each(ways)('%s also takes %s', async (tool, _, draw, steps, [x, y]) => {
  await open(draw, { pointsAuto: false })
  // The objects themselves are remembered, not their number, so that the new ones can be told
  // apart from the old.
  const before = new Set(shown())
  await choose(tool)
  for (const step of steps) await take(step)
  // A dialog that is still open would mean that the tool wants more or has an objection. Without
  // one the optional chaining yields `undefined`.
  expect(dialog()?.textContent).toBe(undefined)
  const gained = shown().filter(object => !before.has(object))
  const isThere = (object: CElementGraphique) => {
    // A surface counts by its inside, other objects by their distance. There -1 means that no
    // distance was found, and as it is less than 2 it has to be ruled out by itself.
    if (object instanceof CSurface) return object.contient(x, y)
    const distance = object.distancePoint(x, y, true, 9)
    return distance !== -1 && distance < 2
  }
  // Other new objects may lie elsewhere, such as a second meet, so only those at the place are
  // counted.
  expect(gained.filter(isThere)).toHaveLength(1)
  expect(await changesWhenReopened(app.doc)).toEqual([])
})

test('a slider goes by its step, and is marked by another one', async () => {
  await open(() => {})
  await choose('Curseur')
  await click([200, 200])
  // Finds an input by how the label of its row begins. `Step` also begins `Step between`, so it
  // gets the right row just because that one comes first.
  const field = (name: string) => {
    const rows = [...(dialog()?.querySelectorAll('.field') ?? [])]
    const row = rows.find(each => each.firstElementChild?.textContent?.startsWith(name))
    return row?.querySelector('input') as HTMLInputElement
  }
  for (const name of ['Slider with a step', 'With tick marks']) field(name).click()
  for (const [name, text] of Object.entries({
    'Name of the value': 's',
    'Minimum value': '0',
    'Maximum value': '12',
    Step: '2',
    'Step between': '3',
  })) {
    field(name).value = text
    field(name).dispatchEvent(new Event('input', { bubbles: true }))
  }
  await answer('first')
  expect(dialog()?.textContent).toBe(undefined)
  const { col } = app.listePr
  const cursor = col.find(({ className }) => className === 'CPointBaseEnt') as CPt
  // For values from 0 to 12 in steps of 2, 30 pixels of the track mean 3.6, which goes to 4, and
  // 45 pixels mean 5.4, which goes to 6.
  const worths: (string | null | undefined)[] = []
  // The track is a hundred pixels long.
  for (const way of [0, 30, 45, 100]) {
    await choose('Capt')
    // The cursor's place is read anew in each round, as the drag before has moved it. The target
    // is counted from the left end of the track, at x = 200.
    await drag([cursor.x, cursor.y], [200 + way, 200])
    worths.push((col.at(-1) as CElementGraphique).g?.textContent)
  }
  expect(worths).toEqual(['0', '4', '6', '12'])
  const marks = shown().find(({ className }) => className.startsWith('CLieuObjet'))
  // Marks at every 3 from 0 to 12 are five: 0, 3, 6, 9 and 12. They are counted as line elements
  // or as the move commands of a path, whichever way they are drawn.
  expect(marks?.g?.outerHTML.match(/[mM] ?-?\d|<line/g)).toHaveLength(5)
})

test('the meets of two objects go together, once the user agrees', async () => {
  await open(r => {
    const { o } = circle(r, 500, 200)
    r.add(CDroiteAB, { a: o, b: r.point(700, 300) })
  })
  const before = shown().length
  await choose('Int')
  // At (400, 300) the circle and the line are pressed together, which makes this one meet. Picked
  // singly afterwards they would give both meets, one of which is there already, hence the dialog.
  await click([400, 300])
  for (const place of [
    [500, 400],
    [650, 300],
  ] as const)
    await click(place)
  expect(dialog()?.textContent).toContain('already exist')
  // `ok()` only builds a step, and the second call carries it out.
  await ok()()
  await choose('Sup')
  // After the dialog there are two meets more than before. Declining with the last button keeps
  // both, and agreeing with the first removes both, though just one was pressed.
  const left = [shown().length - before]
  for (const button of ['last', 'first'] as const) {
    await click([400, 300])
    expect(dialog()?.textContent).toContain('intersection')
    await answer(button)
    left.push(shown().length - before)
  }
  expect(left).toEqual([2, 2, 0])
})

test.each([
  ['All these objects', [200, 200, 250, 200]],
  ['This object only', [200, 200, 300, 150]],
  ['Cancel', [300, 100, 300, 150]],
])('by another angle a rotation turns %s', async (which, places) => {
  // The centre is (300, 200), and the other points lie 100 and 50 pixels to its right. By 90
  // degrees their images are (300, 100) and (300, 150), by 180 degrees (200, 200) and (250, 200).
  // The expected lists mix these as the chosen button demands.
  await open(r => {
    for (const [x, y] of [
      [300, 200],
      [400, 200],
      [350, 200],
    ])
      r.point(x, y)
  })
  await choose('Rot')
  // An equal rotation is the same one.
  for (const x of [400, 350]) {
    await choose('Rot')
    for (const step of [[300, 200], ok('90'), [x, 200]] as readonly Step[]) await take(step)
  }
  await choose('ModifObjGraph')
  await click([300, 100])
  const buttons = [...(dialog()?.querySelectorAll<HTMLElement>('.buttons button') ?? [])]
  buttons.find(({ textContent }) => textContent === which)?.click()
  await settled()
  // After `Cancel` there is no form to fill in, so the new angle is typed only where a dialog is
  // open.
  if (dialog()) await answer('first', '180')
  const images = (app.listePr.col as CPt[]).filter(({ className }) => className === 'CPointImage')
  expect(images.flatMap(({ x, y }) => [x, y].map(Math.round))).toEqual(places)
})

test('a measure is told where its value is not to stand in the figure', async () => {
  await open(r => r.polygon(r.point(100, 300), r.point(300, 300), r.point(100, 150)), {
    displayMeasures: false,
  } as LoadOptions)
  const told: (string | null | undefined)[] = []
  const letters = () => app.svg.querySelectorAll('text').length
  const before = letters()
  // The side of 200 pixels is 5 units long, and the angle at (100, 300) is a right one.
  for (const [tool, ...steps] of [
    ['MesLong', [100, 300], [300, 300]],
    ['MesAngNor', [300, 300], [100, 300], [100, 150]],
  ] as const) {
    await choose(tool)
    for (const step of steps) await click(step)
    // Earlier messages may still be on the page, so the last one is read.
    told.push([...container.querySelectorAll('.kvxToast')].at(-1)?.textContent)
  }
  // The `\D` before the number keeps a value such as 15 or 190 from passing.
  expect(told).toEqual([expect.stringMatching(/\D5$/), expect.stringMatching(/\D90$/)])
  // Only the names of the corners have come.
  expect(letters() - before).toBe(3)
})

test.each([
  ['level', [200, 300, 600, 300], [120, -10]],
  ['upright', [300, 200, 300, 500], [-10, 120]],
  ['aslant', [300, 200, 500, 400], [80, 60]],
] as const)(
  'the name of a line that lies %s goes with the pointer, again and again',
  async (_, ends, way) => {
    const [x1, y1, x2, y2] = ends
    await open(r =>
      r.add(CDroiteAB, { a: r.point(x1, y1), b: r.point(x2, y2), nom: '(d)', abscisseNom: 0.5 }),
    )
    // Gives the middle of the text as it is really drawn, counted from the corner of the figure,
    // so that it can serve as the start of a drag.
    const place = () => {
      const text = [...app.svg.querySelectorAll('text')].find(each =>
        each.textContent?.includes('d'),
      )
      const { x, y, width, height } = (text as SVGTextElement).getBoundingClientRect()
      const { left, top } = app.svg.getBoundingClientRect()
      return [x + width / 2 - left, y + height / 2 - top] as const
    }
    await choose('CaptNom')
    // Twice the same way and then back: the second and third drags start from a name that has
    // already been moved, where an error that adds up would show.
    for (const sign of [1, 1, -1]) {
      const [x, y] = place()
      const [dx, dy] = way.map(step => sign * step)
      await drag([x, y], [x + dx, y + dy])
      const [nowX, nowY] = place()
      expect([nowX - x, nowY - y].map(Math.round)).toEqual([dx, dy])
    }
  },
)

test('the one of two near points that was chosen, by keys too, is dragged next, if it is pressed', async () => {
  // The first two points are 4 pixels apart, so a press at x = 402 means either and brings up a
  // menu. The third is far from both.
  await open(r => [r.point(400, 400), r.point(404, 400), r.point(600, 200)])
  await choose('Capt')
  const item = () => document.activeElement as HTMLElement
  const chooseSecond = async () => {
    await click([402, 400])
    // The menu takes the focus a little later than the click, so its item is waited for.
    await expect.poll(() => item().role).toBe('menuitem')
    item().dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true }))
    // `item()` is evaluated again on purpose: the arrow key has moved the focus to the second
    // entry.
    item().click()
    await settled()
  }
  const places = () => (app.listePr.col as CPt[]).slice(-3).map(({ x }) => x)
  // A choice must not take hold of a drag that starts elsewhere: the far point moves, and the
  // chosen one stays.
  await chooseSecond()
  await drag([600, 200], [650, 200])
  expect(places()).toEqual([400, 404, 650])
  await chooseSecond()
  // This time the drag starts between the two near points. The chosen one, at 404, goes along
  // without another menu, so just 400 is left below 450.
  await drag([402, 400], [502, 450])
  expect(places().filter(x => x < 450)).toEqual([400])
})

test('who is asked which object is meant is told all that it is built on by its name', async () => {
  await open(() => {}, { fig: everything().getBase64Code() })
  const objects = shown()
  // With its name gone, an object can be told only by what it is built on. A question mark in a
  // label would show that something there could not be named.
  for (const object of objects) object.donneNom('')
  const press = new PointerEvent('pointerdown')
  const labels: string[] = []
  for (const object of objects) {
    // The promise is kept and awaited after the click below. Awaited here it would never settle,
    // as nobody would have chosen yet.
    const answer = chooseObject(app, [object], press)
    const item = container.querySelector('.kvxMenu button') as HTMLElement
    labels.push(`${object.className}: ${item.textContent}`)
    item.click()
    expect(await answer).toBe(object)
  }
  expect(labels.filter(label => label.includes('?'))).toEqual([])
})

test('in the accessible mode all letters of what is made are larger', async () => {
  const sizes: number[][] = []
  for (const dys of [false, true]) {
    await open(r => r.segment(r.point(100, 300, { nom: 'A' }), r.point(300, 300, { nom: 'B' })), {
      dys,
    } as LoadOptions)
    const made: number[] = []
    for (const [tool, ...steps] of [
      ['PtLib', [100, 500]],
      ['DtAB', [100, 300], [300, 300]],
      ['MesLong', [100, 300], [300, 300]],
      ['AffichageValeur', [400, 500], ok()],
    ] as readonly (readonly [string, ...Step[]])[]) {
      await choose(tool)
      for (const step of steps) await take(step)
      // The newest object has either the size of a text or that of a name. The first is preferred
      // where there is one.
      const { tailleNom, taillePolice } = app.listePr.col.at(-1) as CElementGraphique & {
        taillePolice?: number
      }
      made.push(taillePolice ?? tailleNom)
    }
    sizes.push(made)
    // The second `open` replaces `container`, so the first one has to go now.
    if (!dys) container.remove()
  }
  // The sizes are compared tool by tool, since different objects may start from different sizes.
  expect(sizes[1].map((size, i) => size > sizes[0][i])).toEqual([true, true, true, true])
})

test('a button is moved without being pressed, and pressed by a hand that trembles, or where it is pinned', async () => {
  await open(r => {
    // The pinned button is made first and the free one last, so `at(-1)` below is the free one.
    // Both stand at x = 200, at the heights 300 and 200.
    for (const [yNom, fixed] of [
      [300, true],
      [200, false],
    ] as const) {
      // Each button shows a hidden point of its own, so the number of shown objects tells how many
      // of the buttons have been pressed.
      const listeAssociee = [r.point(400, yNom, { masque: true })]
      r.add(CMacroApparition, { intitule: 'Show', xNom: 200, yNom, fixed, listeAssociee })
    }
  })
  const before = shown().length
  await choose('Capt')
  const button = app.listePr.col.at(-1) as CMacroApparition
  const { x, y } = button.emprise
  await drag([210, 205], [260, 245])
  expect([button.emprise.x - x, button.emprise.y - y, shown().length]).toEqual([50, 40, before])
  // A way of one pixel still counts as a press, while the longer drag before moved the button and
  // showed nothing.
  await drag([260, 245], [261, 246])
  expect(shown()).toHaveLength(before + 1)
  // A finger that scrolls the page from there takes its press along.
  for (const type of ['down', 'cancel']) await pointer(type, [210, 305], 'touch')
  expect(shown()).toHaveLength(before + 1)
  await click([210, 305])
  expect(shown()).toHaveLength(before + 2)
})

test('what is pinned stays where it is, whoever drags it', async () => {
  // The figure as a whole is not translatable here, so that a drag which takes hold of nothing
  // cannot move it and change the code.
  await open(() => {}, { fig: figureForTools(), translatable: false })
  await choose('Capt')
  // The code holds the figure as it is saved, so comparing it finds a change to any object, not
  // just to the three that are dragged.
  const before = app.getBase64Code()
  for (const [x, y] of [pinned, pinnedText, pinnedMark]) await drag([x, y], [x + 20, y - 20])
  expect(app.getBase64Code()).toBe(before)
})

test('a text that a locus repeats is moved by any of its copies', async () => {
  await open(r => {
    const pointLie = r.add(CPointLieCercle, { cercleLie: circle(r, 600, 300), abscisse: 0 })
    const elementAssocie = r.add(CCommentaire, { chaineCommentaire: 'here', pointLie })
    r.add(CLieuObjetParPtLie, { elementAssocie, pointLieGenerateur: pointLie })
  })
  // A copy in the midst of the locus is taken, not the original, yet the offset that changes is
  // that of the original text, on which the copies rest.
  const { copies, elementAssocie } = app.listePr.col.at(-1) as CLieuObjetParPtLie
  const { x, y, width, height } = (copies[8] as CCommentaire).emprise
  const [left, top] = [x + width / 2, y + height / 2]
  // The numbers are copied before the drag, since the object itself is changed by it.
  const { decX, decY } = elementAssocie
  await choose('Capt')
  await drag([left, top], [left + 20, top - 10])
  expect([elementAssocie.decX - decX, elementAssocie.decY - decY]).toEqual([20, -10])
})

test('a point keeps its name, and stays pinned, when it is linked to a line; freed, it has its name', async () => {
  await open(r => {
    r.add(CDroiteAB, { a: r.point(100, 400), b: r.point(500, 400) })
    r.point(300, 200, { nom: 'M', fixed: true })
  })
  // The point is looked up by its name each time, because linking and freeing give it another
  // class.
  const point = () => app.listePr.col.find(each => (each as CPt).nom === 'M')
  await choose('CreationLiaison')
  for (const place of [
    [300, 200],
    [300, 400],
  ] as const)
    await click(place)
  // Linked to the level line, the point leaves y = 200 for y = 400 but remains pinned.
  expect(point()).toMatchObject({ className: 'CPointLieDroite', fixed: true, y: 400 })
  await choose('SuppressionLiaison')
  await click([300, 400])
  // Freed, it stays where the line had it and does not go back to its first place.
  expect(point()).toMatchObject({ className: 'CPointBase', x: 300, y: 400 })
})

test.each([false, true])(
  'a curve has the slopes that are typed for its points; as a polynomial: %s',
  async isPolynomial => {
    const r = frameFigures.orthonormal('degree', {})
    const places: readonly Place[] = [
      [300, 300],
      [380, 240],
      [460, 300],
    ]
    for (const [x, y] of places) r.point(x, y)
    await open(() => {}, { fig: r.code() })
    await choose('CourbeAvecTan')
    if (isPolynomial) dialog()?.querySelector<HTMLElement>('[type=checkbox]')?.click()
    // The first dialog is confirmed as it stands, then come the three points, and the second
    // dialog takes one slope for each of them.
    for (const step of [ok(), ...places, ok('1', '0.5', '-2')]) await take(step)
    const curve = app.listePr.col.findLast(each => each instanceof CLieuDeBase) as CLieuDeBase
    const { absPoints: xs, ordPoints: ys } = curve
    const slopes = places.map(([x, y]) => {
      const to = (k: number) => Math.hypot(xs[k] - x, ys[k] - y)
      // The curve is known by its sampled points in pixels. The two nearest to a given point stand
      // for the tangent there, provided that the nearest is really close.
      const near = [...xs.keys()].sort((i, j) => to(i) - to(j))
      expect(to(near[0])).toBeLessThan(2)
      // The difference of the heights is taken the other way round than that of the x values,
      // because y counts downwards on the screen. Which of the two samples is nearer does not
      // matter to the quotient.
      return (ys[near[0]] - ys[near[1]]) / (xs[near[1]] - xs[near[0]])
    })
    // With no decimals `closeTo` allows a difference below 0.5, which leaves room for a slope
    // between two samples instead of a true tangent.
    expect(slopes).toEqual([1, 0.5, -2].map(slope => expect.closeTo(slope, 0)))
  },
)

test('a list of points can end as soon as there are enough of them', async () => {
  await open(() => {}, { fig: figureForTools() })
  const places = [a, c, b, alone]
  const enough: Record<string, number> = {}
  for (const tool of ['Polygone', 'LigneBrisee', 'Barycentre', 'MatriceCoord', 'DtReg']) {
    await choose(tool)
    if (dialog()) await answer('first', 'n')
    // The button that ends a list is found in the page and counts as offered once it is no longer
    // hidden.
    const canStop = () => app.root.querySelector<HTMLElement>('.kvxStop')?.hidden === false
    let count = 0
    // Counts how many points a tool takes before it offers to stop. The length of `places` bounds
    // the loop, should the button never appear.
    for (; !canStop() && count < places.length; count++) {
      await click(places[count])
      // A tool may ask for something with each point, as `Barycentre` does for a weight.
      if (dialog()) await answer('first', '1')
    }
    enough[tool] = count
  }
  expect(enough).toEqual({ Polygone: 3, LigneBrisee: 3, Barycentre: 2, MatriceCoord: 2, DtReg: 2 })
})

test('what comes to lie outside the window stays only if the user wants it', async () => {
  await open(r => [r.point(100, 300), r.point(300, 300)])
  const before = shown().length
  await choose('SymCentrale')
  await click([100, 300])
  for (const [button, made] of [
    ['last', 0],
    ['first', 1],
  ] as const) {
    // The image of (300, 300) about (100, 300) is (-100, 300), left of the window. Refused, it is
    // not made, and the same press asks again.
    await click([300, 300])
    expect(dialog()?.textContent).toContain('outside the window')
    await answer(button)
    expect(shown().length - before).toBe(made)
  }
  expect(app.listePr.col.at(-1)).toMatchObject({ x: -100, y: 300 })
})

test('a clone stays where its original is, whatever that is', async () => {
  const [a, b, c, d]: readonly Place[] = [
    [100, 100],
    [200, 100],
    [300, 100],
    [400, 100],
  ]
  await open(r => {
    const point = ([x, y]: Place) => r.point(x, y)
    const below = ([x]: Place) => r.point(x, 200)
    r.add(CDroiteAB, { a: point(a), b: below(a) })
    r.add(CDemiDroiteOA, { o: point(b), a: below(b) })
    r.segment(point(c), below(c))
    r.add(CCercleOA, { o: point(d), a: below(d) })
    r.add(CArcDeCercle, {
      o: r.point(600, 400),
      a: r.point(700, 400),
      pointFinArc: r.point(600, 300),
    })
  })
  // Each row gives the press, then a place and whether the clone lies there. The places tell the
  // kinds apart: a line goes on to y = 600 and a ray too, but not above its origin at y = 100,
  // while a segment ends at y = 200. For the arc, (500, 400) is on its circle but beyond its end.
  // The last row clones the centre, a point.
  for (const [press, x, y, isThere] of [
    [[100, 150], 100, 600, true],
    [[200, 150], 200, 600, true],
    [[200, 150], 200, 50, false],
    [[300, 150], 300, 180, true],
    [[300, 150], 300, 250, false],
    [[500, 100], 400, 0, true],
    [[680, 340], 620, 302, true],
    [[680, 340], 500, 400, false],
    [[600, 400], 600, 400, true],
  ] as const) {
    await choose('ObjetClone')
    await click(press)
    const clone = app.listePr.col.at(-1) as CElementGraphique
    expect(clone.className).toMatch(/Clone$/)
    const distance = clone.distancePoint(x, y, true, 3)
    expect(distance !== -1 && distance < 2, `${clone.className} at ${x}, ${y}`).toBe(isThere)
    // Taking the clone back lets each row start from the same figure, where the press finds the
    // original alone.
    app.annule()
    await settled()
  }
})

test('a measure of a polygon is there once, and its value can come back', async () => {
  await open(r => r.polygon(r.point(200, 500), r.point(300, 500), r.point(250, 400)))
  const count = (name: string) =>
    app.listePr.col.filter(({ className }) => className === name).length
  const measure = async () => {
    await choose('MesAire')
    await click([230, 500])
  }
  // The first measure opens its dialog and makes the value; the second finds the measure and only
  // says so.
  await measure()
  await ok()()
  await measure()
  expect(dialog()?.textContent).toContain('already')
  await ok()()
  const { emprise } = app.listePr.col.at(-1) as CValeurAffichee
  await choose('Sup')
  await click([emprise.x + 5, emprise.y + 5])
  // What was deleted is the shown value. The measure behind it remains, so the next use brings the
  // value back without asking anything and without a second measure.
  expect([count('CMesureAire'), count('CValeurAffichee')]).toEqual([1, 0])
  await measure()
  expect(dialog()).toBe(null)
  expect([count('CMesureAire'), count('CValeurAffichee')]).toEqual([1, 1])
  await choose('MesLong')
  // The first round has to pass without a dialog, and the second, with the same two points, ends
  // in the notice.
  for (let n = 0; n < 2; n++) {
    expect(dialog()).toBe(null)
    for (const place of [
      [200, 500],
      [300, 500],
    ] as const)
      await click(place)
  }
  expect(dialog()?.textContent).toContain('already')
})

test('the last fifty steps can be taken back and done again, and none of them is another one', async () => {
  await open(() => {})
  const count = () => app.listePr.longueur()
  const before = count()
  // 52 steps are two more than can be taken back, so two points are left when undoing ends. Each x
  // is different, which makes the steps distinguishable.
  for (let x = 1; x <= 52; x++) {
    app.ajouteElement(app.styles.newPoint({ x: 10 * x, y: 300 }))
    app.gestionnaire.enregistreFigureEnCours('PtLib')
  }
  while (app.gestionnaire.annulationPossible()) app.annule()
  expect(count() - before).toBe(2)
  while (app.gestionnaire.refairePossible()) app.refait()
  // Doing all again ends with the last point, at 10 * 52 = 520.
  expect(app.listePr.col.at(-1)).toMatchObject({ x: 520 })
})

test('what is chosen for one object is proposed for the next ones', async () => {
  await open(r => {
    // Gives a point in the middle of the segment, at (200, 300), which is what the animation below
    // takes.
    r.onLine(r.segment(r.point(100, 300), r.point(300, 300)), 0.5)
    r.point(400, 300, { nom: 'A' })
    variable(r, 'v')
  })
  // The size 33 is typed for the name of one point and is expected of the next point that is made,
  // by another tool.
  await choose('Nommer')
  for (const step of [[400, 300], ok('B', '', '33')] as readonly Step[]) await take(step)
  await choose('PtLib')
  await click([500, 400])
  const { tailleNom } = app.listePr.col.at(-1) as CPt
  await choose('MacAnim')
  for (const step of [[100, 500], ok('Go', '77'), [200, 300]] as readonly Step[]) await take(step)
  await choose('MacAnimParVar')
  await click([100, 550])
  // The 77 given to the first animation has to be proposed by the dialog of the other kind, in
  // whichever field it stands.
  const typed = [...(dialog()?.querySelectorAll('input') ?? [])].map(({ value }) => value)
  expect([tailleNom, typed.includes('77')]).toEqual([33, true])
})

test.each([
  [true, '(2.5, 1)'],
  [false, '(2,5 ; 1)'],
])('coordinates are parted so that decimals can be read', async (decimalDot, told) => {
  await open(() => {}, { fig: frameFigures.orthonormal('degree', {}).code(), decimalDot })
  app.ajouteElement(app.styles.newPoint({ x: 400, y: 210 }))
  await choose('AffichageCoord')
  for (const step of [[500, 500], [400, 210], ok()] as readonly Step[]) await take(step)
  // Asked for again at each poll, since the drawing may follow the last step with a delay.
  const text = () => (app.listePr.col.at(-1) as CElementGraphique).g?.textContent
  await expect.poll(text).toContain(told)
})

test('an axis of a new frame has the arrow and the label that are asked for', async () => {
  const told: string[] = []
  for (const arrow of [true, false])
    for (const label of ['', 'time']) {
      // Each of the four combinations starts from a new figure, and the end of the loop removes
      // its container.
      await open(r => [r.point(300, 300), r.point(340, 300), r.point(300, 260)])
      await choose('Repere')
      for (const place of [
        [300, 300],
        [340, 300],
        [300, 260],
      ] as const)
        await click(place)
      const boxes = [...(dialog()?.querySelectorAll<HTMLInputElement>('[type=checkbox]') ?? [])]
      // The other axis has one where this one has none.
      boxes.slice(-2)[arrow ? 1 : 0].click()
      // The last two text fields are the labels of the axes, and the first of these is that of the
      // x axis.
      const [x] = [...(dialog()?.querySelectorAll<HTMLInputElement>('[type=text]') ?? [])].slice(-2)
      x.value = label
      await answer('first')
      const arrows = shown().filter(object => object instanceof CVecteur)
      // An arrow whose ends are at the same height belongs to the x axis. Joined into the text
      // below, two arrows would read `x,y`, so the expected words also prove that there is just
      // one.
      const ways = arrows.map(({ y1, y2 }) => (Math.round(y1 - y2) === 0 ? 'x' : 'y'))
      told.push(`${ways} ${app.svg.textContent?.includes('time')}`)
      container.remove()
    }
  expect(told).toEqual(['x false', 'x true', 'y false', 'y true'])
})

test('a hidden frame that is chosen again is shown, as it is asked for', async () => {
  const places = [
    [300, 300],
    [340, 300],
    [300, 260],
  ] as const
  await open(r => {
    const [o, i, j] = places.map(([x, y]) => r.point(x, y))
    r.add(CRepere, { o, i, j, quadrillageVertical: true, masque: true })
  })
  const frames = () =>
    app.listePr.col.flatMap(object => {
      // Frames that are mere steps of a construction are left out, so a second frame made beside
      // the hidden one would show up as another row.
      if (!(object instanceof CRepere) || object.estElementIntermediaire()) return []
      const { x, y } = object.coordonnees(340, 260)
      return [[object.masque, (object.g?.childElementCount ?? 0) > 0, x, y]]
    })
  await choose('Repere')
  for (const place of places) await click(place)
  // Giving up leaves the frame hidden. It is one unit from the origin to (340, 260) along each
  // axis, hence 1 and 1.
  await answer('last')
  expect(frames()).toEqual([[true, false, 1, 1]])
  await choose('Repere')
  for (const place of places) await click(place)
  const texts = [...(dialog()?.querySelectorAll<HTMLInputElement>('[type=text]') ?? [])]
  // Behind the width of its lines: where its axes begin, then their units.
  for (const [i, text] of ['1', '2', '5', '10'].entries()) texts[i + 1].value = text
  await answer('first')
  // The axes now begin at 1 and 2 and their units are 5 and 10, so the same place reads 1 + 5 = 6
  // and 2 + 10 = 12.
  expect(frames()).toEqual([[false, true, 6, 12]])
  // One step back restores all at once: hidden, undrawn and with the old units.
  app.annule()
  await settled()
  expect(frames()).toEqual([[true, false, 1, 1]])
})

test.each([
  [40, 12],
  [8, 60],
  [400, 1.2],
])('a ruler for unit lengths of %d pixels goes to %d', async (unit, last) => {
  const r = new Recipe()
  // These points have no names, because the texts of the figure are read as numbers below and a
  // letter would make the maximum `NaN`.
  r.unit(r.point(40, 30), r.point(40 + unit, 30))
  await open(() => {}, { fig: r.code() })
  await choose('RegleVirt')
  await click([100, 300])
  const numbers = () =>
    [...app.svg.querySelectorAll('text')].map(({ textContent }) => Number(textContent))
  // In each case the ruler is 480 pixels long: 40 * 12, 8 * 60 and 400 * 1.2.
  await expect.poll(() => Math.max(...numbers())).toBe(last)
})

test('a function can be defined where there is no frame', async () => {
  await open(() => {})
  await choose('Fonc')
  await answer('first', 'f', 'x', '2*x+1')
  const f = app.listePr.col.at(-1) as CFonc
  // The function is evaluated to prove that the formula was taken: 2 * 3 + 1 = 7.
  expect([f.getNom(), f.rendValeurFonction(false, 3)]).toEqual(['f', 7])
})

test('a construction gives a figure a unit and its points names, where it needs them', async () => {
  // This recipe gets no `r.unit`, so the figure starts without the unit that a length needs.
  const r = new Recipe()
  const points = [r.point(100, 300, { nom: 'A' }), r.point(200, 300, { nom: 'B' })]
  const [point1, point2] = points
  const length = r.add(CLongueur, { point1, point2 })
  const proto = Object.assign(construit(r.list, points, [length]), { nom: 'AB' })
  r.doc.tablePrototypes.push(proto)
  // The length was there to define the construction. It is taken out, and the names after it, so
  // that using the construction has to bring them back.
  r.list.remove(length.index)
  for (const point of points) point.donneNom('')
  await open(() => {}, { fig: r.code() })
  await choose('ImpConstFig')
  for (const step of [ok(), [100, 300], [200, 300]] as readonly Step[]) await take(step)
  expect(app.listePr.pointeurLongueurUnite?.rendLongueur()).toBe(100)
  const names = [...app.svg.querySelectorAll('text')].map(({ textContent }) => textContent)
  expect(names).toEqual(['A', 'B'])
})

test('a construction takes values by their names, and asks for points in the words of its author', async () => {
  const r = new Recipe()
  const k = r.calculation('k', '45')
  // `f` is x and `g` is 2x. The construction is made with `f`, by which 45 stays 45.
  const [f] = ['x', '2*x'].map((chaineCalcul, i) =>
    r.add(CFonc, { nomCalcul: 'fg'[i], nomsVariables: 'x', chaineCalcul }),
  )
  const [centre, point] = [r.point(100, 300), r.point(200, 300)]
  const proto = construit(r.list, [k, f, centre, point], [r.turned(point, centre, 'f(k)')])
  // The numbers behind `#` follow the order of the sources, `k`, `f`, `centre` and `point`, so 3
  // and 4 are the two points.
  const commentaire = 'Turns a point#3:Which centre?#4:Which point?'
  r.doc.tablePrototypes.push(Object.assign(proto, { nom: 'Turn', commentaire }))
  for (const x of [300, 400]) r.point(x, 400)
  await open(() => {}, { fig: r.code() })
  const values = () => app.listePr.col.filter(({ className }) => className === 'CCalcul').length
  const before = values()
  const hint = () => app.root.querySelector('.kvxHint')?.textContent
  await choose('ImpConstFig')
  await ok()()
  const functions = dialog()?.querySelector('select') as HTMLSelectElement
  // With `g` the angle is 2 * 45 = 90 degrees, which takes (400, 400) about (300, 400) to (300,
  // 300). With `f` the point would end elsewhere.
  functions.selectedIndex = [...functions.options].findIndex(({ text }) => text === 'g')
  await answer('first', 'k')
  // Values and functions were settled in the dialog, so the hint counts the two points alone.
  expect(hint()).toContain('Which centre? (1/2)')
  await click([300, 400])
  expect(hint()).toContain('Which point? (2/2)')
  await click([400, 400])
  expect(app.listePr.col.at(-1)).toMatchObject({ x: 300, y: 300 })
  // `k` was taken by its name, so no new calculation was made for it.
  expect(values()).toBe(before)
})

test.each([
  [CCalculComplexe, '1+i', 'k*i', '1+2*i', '-2 + i'],
  [CCalcMat, 'M', 'k*2', 'M*M', '18'],
  [CCalcul, '3', 'k*2', '1/2', '1'],
])('a construction from a %o takes a formula for it', async (type, now, formula, typed, worth) => {
  await open(r => {
    // `M` has the single entry 3, so M*M is 9 and twice that is 18. For the complex number, (1 +
    // 2i) * i is -2 + i.
    r.add(CMatrice, { nomCalcul: 'M', tabVal: [[r.value('3')]] })
    const k = r.add(type as typeof CCalcul, { nomCalcul: 'k', chaineCalcul: now })
    const made = r.add(type as typeof CCalcul, { nomCalcul: 'd', chaineCalcul: formula })
    r.doc.tablePrototypes.push(Object.assign(construit(r.list, [k], [made]), { nom: 'Twice' }))
  })
  await choose('ImpConstFig')
  await ok()()
  await answer('first', typed)
  expect(dialog()).toBe(null)
  // A string given to `toMatch` needs only to occur in the text, so the words around the value do
  // not matter.
  expect(infoHist(app.listePr.col.at(-1) as CCalcul)).toMatch(worth)
})

test('a construction is refused where the figure lacks what it needs, and says what', async () => {
  const r = new Recipe()
  const [o, a] = [r.point(100, 300), r.point(200, 300)]
  const given = r.add(CCercleOA, { o, a })
  const [on, measured] = [
    r.add(CPointLieCercle, { cercleLie: given }),
    r.add(CCercleOR, { o, r: r.value('2') }),
  ]
  // The first construction needs a circle. The second starts from a point but has a radius of 2
  // units, so it needs a unit length, which this recipe never gets.
  const constructions = [construit(r.list, [given], [on]), construit(r.list, [o], [measured])]
  for (const [i, proto] of constructions.entries())
    r.doc.tablePrototypes.push(Object.assign(proto, { nom: `${i}` }))
  // The circle goes last, after the point that lies on it.
  for (const object of [measured, on, given]) r.list.remove(object.index)
  await open(() => {}, { fig: r.code() })
  await choose('ImpConstFig')
  const select = dialog()?.querySelector('select') as HTMLSelectElement
  const told = []
  for (const i of [0, 1]) {
    select.selectedIndex = i
    await ok()()
    // The refusal leaves the dialog open, so the same `select` serves for the second construction.
    told.push(dialog()?.querySelector('.problem')?.textContent)
  }
  expect(told).toEqual([
    expect.stringMatching(/missing:\s*circle/),
    expect.stringMatching(/no unit length/),
  ])
})

test('a free point that is a source and a result is made anew each time, if the user wants that', async () => {
  await open(r => r.segment(r.point(100, 300), r.point(200, 300)))
  await choose('CreationConst')
  for (const place of [
    [100, 300],
    [200, 300],
  ] as const)
    await click(place)
  await stop()
  // Back to the sources by their title, and on again.
  for (const [list, words] of [
    ['sources', 'Source objects'],
    ['results', 'Final objects'],
  ]) {
    // The title of a list leads to it, and `ariaPressed` is false as long as the other list is the
    // current one.
    const title = app.dialogs.querySelector(`.${list} .turn`) as HTMLElement
    expect([title.textContent, title.ariaPressed]).toEqual([words, 'false'])
    title.click()
    await settled()
  }
  for (const place of [
    [200, 300],
    [150, 300],
  ] as const)
    await click(place)
  await stop()
  expect(dialog()?.textContent).toContain('free source point')
  // Declining returns to the choice of results, so stopping once more asks the same question.
  await answer('last')
  expect(dialog()).toBe(null)
  // The results are still there, to be chosen otherwise.
  await stop()
  await answer('first')
  await answer('first', 'Beside')
  // Two sources were chosen, but the free point that is also a result is made anew and no longer
  // counts as one. The results are that point and the segment.
  expect(app.doc.tablePrototypes).toMatchObject([
    { nom: 'Beside', nbObjSources: 1, nbObjFinaux: 2 },
  ])
})

test('the protocol tells all of an object, gives it a tag, and changes no two at once', async () => {
  await open(r => {
    const [o, end] = [
      r.point(300, 300, { nom: 'P' }),
      r.point(400, 300, { nom: 'H', masque: true }),
    ]
    const c = r.add(CCercleOR, { o, r: r.value('1') })
    const d = r.add(CDroiteAB, { a: r.point(600, 100), b: r.point(600, 300) })
    // The circle reaches 40 pixels from (300, 300) and the line stands at x = 600, so they do not
    // meet. `M` is therefore an object that is in the list but does not exist.
    const ptBipoint = r.add(CIntDroiteCercle, { c, d })
    r.add(CPointLieBipoint, { ptBipoint, indiceDansBipoint: 1, nom: 'M' })
    const middle = r.add(CMilieu, { point1: o, point2: end })
    const proto = Object.assign(construit(r.list, [o, end], [middle]), { nom: 'Middle' })
    r.doc.tablePrototypes.push(proto)
    const [made] = finauxDe(implemente(r.list, proto, [o, d.a], 16))
    Object.assign(made, { nom: 'N' })
  })
  await choose('Protocole')
  const panel = () => container.querySelector('.protocol') as HTMLElement
  const row = (begin: string) =>
    [...panel().querySelectorAll<HTMLElement>('[role=option]')].find(({ textContent }) =>
      textContent?.startsWith(begin),
    )
  // Selects a row by a click and reads what is told of it, without the first and the last line of
  // the words.
  const facts = (begin: string) => {
    row(begin)?.click()
    return panel().querySelector('.words')?.textContent?.split('\n').slice(1, -1)
  }
  const press = async (label: string) => {
    panel().querySelector<HTMLElement>(`[aria-label="${label}"]`)?.click()
    await settled()
  }
  expect(['P', 'H', 'M', 'N'].map(facts)).toEqual([
    [],
    ['Hidden object'],
    ["Doesn't exist"],
    ['Final object of construction Middle'],
  ])
  const isShown = () => {
    // The answer is true just for a point that is drawn and lacks the class; a point without a
    // drawing does not count as shown.
    const point = app.listePr.col.find(each => (each as CPt).nom === 'H') as CPt
    return point.g?.matches('.kvxLater') === false
  }
  expect(isShown()).toBe(true)
  panel().querySelectorAll<HTMLElement>('.checks input')[1].click()
  await expect.poll(isShown).toBe(false)
  row('N')?.click()
  await press('Change the tag')
  await answer('first', 'middle')
  expect(facts('N')).toEqual(['Tag: middle', 'Final object of construction Middle'])
  expect(app.listePr.getByTag('middle')).toMatchObject({ nom: 'N' })
  // With Ctrl held, `P` joins `N` in the selection, and a tag cannot be given to two objects.
  row('P')?.dispatchEvent(new MouseEvent('click', { bubbles: true, ctrlKey: true }))
  await press('Change the tag')
  expect(dialog()?.textContent).toContain('only one object')
  await ok()()
  // A row that is pressed twice leads to what can be changed.
  row('circ')?.click()
  row('circ')?.dispatchEvent(new MouseEvent('dblclick', { bubbles: true }))
  await settled()
  await answer('first', '2')
  // The radius is typed in units of 40 pixels, so 2 makes 80.
  expect(app.listePr.col.find(each => each instanceof CCercleOR)).toMatchObject({ rayon: 80 })
})

test('the protocol lists the steps of constructions where that is wanted', async () => {
  await open(() => {})
  // A slider is made by a construction, so its intermediate steps give the protocol something to
  // list.
  await choose('Curseur')
  for (const step of [[200, 200], ok('s', '0', '10')] as readonly Step[]) await take(step)
  await choose('Protocole')
  const rows = () => container.querySelectorAll('.protocol [role=option]').length
  const [steps] = container.querySelectorAll<HTMLElement>('.protocol .checks input')
  const before = rows()
  steps.click()
  // The list is redrawn some time after the click, so the number of rows is polled. The second
  // click has to bring back exactly the first number.
  await expect.poll(rows).toBeGreaterThan(before)
  steps.click()
  await expect.poll(rows).toBe(before)
})

test.each([
  ['GraduationAxes', false, ['1', '6', '2', '4'], [-3, -2, -1, 1, 2, 3], [-4, -2, 2, 4]],
  // Multiples of π are no plain texts.
  ['GraduationAxes', true, ['', '6', '2', '4'], [], [-4, -2, 2, 4]],
  ['Quadrillage', true, ['-4', '6', '2', '-2', '4', '1'], [-4, -2, 2, 4, 6], [-2, -1, 1, 2, 3, 4]],
])('%s, ticked: %s, has the numbers of each axis where they belong', async (...given) => {
  // For the grid the typed texts are, for each axis, where its numbers begin, where they end and
  // their step: -4, 6 and 2 give -4, -2, 2, 4 and 6. The zero is not expected on either axis.
  const [tool, ticked, typed, level, upright] = given
  await open(() => {}, { fig: frameFigures.orthonormal('degree', {}).code() })
  await choose(tool)
  const fields = [...(dialog()?.querySelectorAll<HTMLInputElement>('input') ?? [])]
  if (ticked) fields.find(({ type }) => type === 'checkbox')?.click()
  const texts = fields.filter(({ type }) => type === 'text')
  for (const [i, text] of typed.entries()) texts[i].value = text
  await answer('first')
  const frame = app.listePr.col.find(each => each instanceof CRepere) as CRepere
  const figure = app.svg.getBoundingClientRect()
  const numbers = [...app.svg.querySelectorAll('text')].flatMap(text => {
    // Takes texts of digits with at most some other signs before them. Whatever stands there is
    // read as a minus, so the exact character used for it does not matter.
    const [, sign, digits] = text.textContent?.match(/^(\D*)(\d+)$/) ?? []
    const { left, top, width, height } = text.getBoundingClientRect()
    const at = [left + width / 2 - figure.left, top + height / 2 - figure.top] as const
    return digits ? [{ n: sign ? -digits : +digits, at: frame.coordonnees(...at) }] : []
  })
  // A number belongs to an axis if its middle has nearly that coordinate there, within 0.2 of a
  // unit.
  const along = (axis: 'x' | 'y') =>
    numbers.flatMap(({ n, at }) => (Math.abs(at[axis] - n) < 0.2 ? n : []))
  // The total is checked too, so that a number which stands at neither place, or one too many, is
  // noticed.
  expect([along('x'), along('y'), numbers.length]).toEqual([
    level,
    upright,
    level.length + upright.length,
  ])
})
