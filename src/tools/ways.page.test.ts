import { afterEach, expect, test } from 'vitest'
import type { CFonc } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CLongueur } from '../calculation/objects/measures'
import { construit } from '../editing/userConstructions'
import type { KvxApp } from '../editor/KvxApp'
import {
  figureForTools,
  type Place,
  pinned,
  pinnedMark,
  pinnedText,
  type Step,
  userOf,
} from '../editor/toolUses'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CLieuDePoints, CLieuParVariable } from '../objects/display/loci'
import { CSurface } from '../objects/display/surfaces'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { CCercleOA } from '../objects/geometry/circles'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee } from '../objects/geometry/polygons'
import { CVecteur } from '../objects/geometry/segments'
import { frameFigures } from '../player/figures/frames'
import { Recipe } from '../player/figures/Recipe'
import { kvxLoad, type LoadOptions } from '../player/kvxLoad'
import { changesWhenReopened } from '../player/reopened'

let container: HTMLElement
let app: KvxApp

async function open(draw: (r: Recipe) => void, options: LoadOptions = {}): Promise<void> {
  const r = new Recipe()
  r.unit(r.point(40, 30, { nom: 'O' }), r.point(80, 30, { nom: 'I' }))
  draw(r)
  container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 640, idSvg: 'ways' }
  app = (await kvxLoad(container, size, { language: 'en', fig: r.code(), ...options })) as KvxApp
}

afterEach(() => container.remove())

const { settled, click, drag, take, choose, dialog, answer, ok } = userOf(() => app)

const shown = () =>
  (app.listePr.col as CElementGraphique[]).filter(({ masque }) => masque === false)

/** A circle about (500, 300) through a place. */
const circle = (r: Recipe, ...[x, y]: Place) =>
  r.add(CCercleOA, { o: r.point(500, 300), a: r.point(x, y) })

/** A curve that a variable draws: a circle about (500, 300). */
const curve = (r: Recipe, radius: number, variableGeneratrice: CVariableBornee) => {
  const name = variableGeneratrice.nomCalcul
  const pointATracer = r.turned(r.point(500 + radius, 300), r.point(500, 300), `60*${name}`)
  return r.add(CLieuParVariable, { pointATracer, variableGeneratrice, fermeOuNon: true })
}
const variable = (r: Recipe, nomCalcul: string) =>
  r.add(CVariableBornee, { nomCalcul, valeurMaxi: 6, valeurPas: 1 })

/** What a tool can be given besides the usual things, and a place where that has its object lie. */
const ways: readonly (readonly [
  tool: string,
  given: string,
  draw: (r: Recipe) => unknown,
  steps: readonly Step[],
  place: Place,
])[] = [
  [
    'Trans',
    'a vector',
    r => {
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
      const { o } = circle(r, 500, 200)
      r.add(CDroiteAB, { a: o, b: r.point(700, 300) })
    },
    [[400, 300], () => choose('Gomme'), [400, 300], () => choose('Int'), [400, 300]],
    [400, 300],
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
      variable(r, 'v')
      variable(r, 'w')
      r.turned(r.point(600, 300), r.point(500, 300), '60*w+45')
    },
    [
      async () => {
        const select = dialog()?.querySelector('select') as HTMLSelectElement
        select.selectedIndex = [...select.options].findIndex(({ text }) => text === 'w')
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
      const [o, a, pointFinArc] = [r.point(500, 300), r.point(600, 300), r.point(500, 200)]
      r.add(CArcDeCercle, { o, a, pointFinArc })
    },
    [[580, 240]],
    [520, 280],
  ],
  ['Surface', 'a closed curve', r => curve(r, 100, variable(r, 'v')), [[580, 240]], [520, 280]],
  [
    'Couronne',
    'two closed curves',
    r => {
      for (const radius of [50, 100]) curve(r, radius, variable(r, `v${radius}`))
    },
    [
      [580, 240],
      [540, 270],
    ],
    [560, 255],
  ],
]

test.each(ways)('%s also takes %s', async (tool, _, draw, steps, [x, y]) => {
  await open(draw, { pointsAuto: false })
  const before = new Set(shown())
  await choose(tool)
  for (const step of steps) await take(step)
  expect(dialog()?.textContent).toBe(undefined)
  const gained = shown().filter(object => !before.has(object))
  const isThere = (object: CElementGraphique) => {
    if (object instanceof CSurface) return object.contient(x, y)
    const distance = object.distancePoint(x, y, true, 9)
    return distance !== -1 && distance < 2
  }
  expect(gained.filter(isThere)).toHaveLength(1)
  expect(await changesWhenReopened(app.doc)).toEqual([])
})

test('a slider goes by its step, and is marked by another one', async () => {
  await open(() => {})
  await choose('Curseur')
  await click([200, 200])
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
  const worths: (string | null | undefined)[] = []
  // The track is a hundred pixels long.
  for (const way of [0, 30, 45, 100]) {
    await choose('Capt')
    await drag([cursor.x, cursor.y], [200 + way, 200])
    worths.push((col.at(-1) as CElementGraphique).g?.textContent)
  }
  expect(worths).toEqual(['0', '4', '6', '12'])
  const marks = shown().find(({ className }) => className.startsWith('CLieuObjet'))
  expect(marks?.g?.outerHTML.match(/[mM] ?-?\d|<line/g)).toHaveLength(5)
})

test('the meets of two objects go together, once the user agrees', async () => {
  await open(r => {
    const { o } = circle(r, 500, 200)
    r.add(CDroiteAB, { a: o, b: r.point(700, 300) })
  })
  const before = shown().length
  await choose('Int')
  await click([400, 300])
  await choose('Sup')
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
])('by another angle a rotation turns %s', async (which, places) => {
  await open(r => {
    for (const [x, y] of [
      [300, 200],
      [400, 200],
      [350, 200],
    ])
      r.point(x, y)
  })
  await choose('Rot')
  for (const step of [[300, 200], ok('90'), [400, 200], [350, 200]] as readonly Step[])
    await take(step)
  await choose('ModifObjGraph')
  await click([300, 100])
  const buttons = [...(dialog()?.querySelectorAll<HTMLElement>('.buttons button') ?? [])]
  buttons.find(({ textContent }) => textContent === which)?.click()
  await settled()
  await answer('first', '180')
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
  for (const [tool, ...steps] of [
    ['MesLong', [100, 300], [300, 300]],
    ['MesAngNor', [300, 300], [100, 300], [100, 150]],
  ] as const) {
    await choose(tool)
    for (const step of steps) await click(step)
    told.push([...container.querySelectorAll('.kvxToast')].at(-1)?.textContent)
  }
  expect(told).toEqual([expect.stringMatching(/\D5$/), expect.stringMatching(/\D90$/)])
  // Only the names of the corners have come.
  expect(letters() - before).toBe(3)
})

test('the name of a line goes with the pointer, and along the line', async () => {
  await open(r =>
    r.add(CDroiteAB, { a: r.point(200, 300), b: r.point(600, 300), nom: '(d)', abscisseNom: 0.5 }),
  )
  const place = () => {
    const text = [...app.svg.querySelectorAll('text')].find(each => each.textContent?.includes('d'))
    const { x, y, width, height } = (text as SVGTextElement).getBoundingClientRect()
    const { left, top } = app.svg.getBoundingClientRect()
    return [x + width / 2 - left, y + height / 2 - top] as const
  }
  await choose('CaptNom')
  const [x, y] = place()
  await drag([x, y], [x + 120, y - 10])
  const [nowX, nowY] = place()
  expect([nowX - x, nowY - y].map(Math.round)).toEqual([120, -10])
})

test('the one of two near points that was chosen, by keys too, is dragged next', async () => {
  await open(r => [r.point(400, 400), r.point(404, 400)])
  await choose('Capt')
  await click([402, 400])
  const item = () => document.activeElement as HTMLElement
  await expect.poll(() => item().role).toBe('menuitem')
  item().dispatchEvent(new KeyboardEvent('keydown', { key: 'ArrowDown', bubbles: true }))
  item().click()
  await settled()
  await drag([402, 400], [502, 450])
  const places = (app.listePr.col as CPt[]).slice(-2).map(({ x }) => x)
  expect(places.filter(x => x < 450)).toEqual([400])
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
      const { tailleNom, taillePolice } = app.listePr.col.at(-1) as CElementGraphique & {
        taillePolice?: number
      }
      made.push(taillePolice ?? tailleNom)
    }
    sizes.push(made)
    if (!dys) container.remove()
  }
  expect(sizes[1].map((size, i) => size > sizes[0][i])).toEqual([true, true, true, true])
})

test('what is pinned stays where it is, whoever drags it', async () => {
  await open(() => {}, { fig: figureForTools(), translatable: false })
  await choose('Capt')
  const before = app.getBase64Code()
  for (const [x, y] of [pinned, pinnedText, pinnedMark]) await drag([x, y], [x + 20, y - 20])
  expect(app.getBase64Code()).toBe(before)
})

test('the last fifty steps can be taken back and done again, and none of them is another one', async () => {
  await open(() => {})
  const count = () => app.listePr.longueur()
  const before = count()
  for (let x = 1; x <= 52; x++) {
    app.ajouteElement(app.styles.newPoint({ x: 10 * x, y: 300 }))
    app.gestionnaire.enregistreFigureEnCours('PtLib')
  }
  while (app.gestionnaire.annulationPossible()) app.annule()
  expect(count() - before).toBe(2)
  while (app.gestionnaire.refairePossible()) app.refait()
  expect(app.listePr.col.at(-1)).toMatchObject({ x: 520 })
})

test('what is chosen for one object is proposed for the next ones', async () => {
  await open(r => {
    r.onLine(r.segment(r.point(100, 300), r.point(300, 300)), 0.5)
    r.point(400, 300, { nom: 'A' })
    variable(r, 'v')
  })
  await choose('Nommer')
  for (const step of [[400, 300], ok('B', '', '33')] as readonly Step[]) await take(step)
  await choose('PtLib')
  await click([500, 400])
  const { tailleNom } = app.listePr.col.at(-1) as CPt
  await choose('MacAnim')
  for (const step of [[100, 500], ok('Go', '77'), [200, 300]] as readonly Step[]) await take(step)
  await choose('MacAnimParVar')
  await click([100, 550])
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
  const text = () => (app.listePr.col.at(-1) as CElementGraphique).g?.textContent
  await expect.poll(text).toContain(told)
})

test('an axis of a new frame has the arrow and the label that are asked for', async () => {
  const told: string[] = []
  for (const arrow of [true, false])
    for (const label of ['', 'time']) {
      await open(r => [r.point(300, 300), r.point(340, 300), r.point(300, 260)])
      await choose('Repere')
      for (const place of [
        [300, 300],
        [340, 300],
        [300, 260],
      ] as const)
        await click(place)
      const boxes = [...(dialog()?.querySelectorAll<HTMLInputElement>('[type=checkbox]') ?? [])]
      // Of those for the axes and their arrows, the first one is checked in any case.
      for (const box of boxes.slice(-2)) if (box.checked !== arrow) box.click()
      const [x] = [...(dialog()?.querySelectorAll<HTMLInputElement>('[type=text]') ?? [])].slice(-2)
      x.value = label
      await answer('first')
      const { length } = shown().filter(({ className }) => className === 'CVecteur')
      told.push(`${length} ${app.svg.textContent?.includes('time')}`)
      container.remove()
    }
  expect(told).toEqual(['2 false', '2 true', '0 false', '0 true'])
})

test('a function can be defined where there is no frame', async () => {
  await open(() => {})
  await choose('Fonc')
  await answer('first', 'f', 'x', '2*x+1')
  const f = app.listePr.col.at(-1) as CFonc
  expect([f.getNom(), f.rendValeurFonction(false, 3)]).toEqual(['f', 7])
})

test('a construction that measures a length gives a figure its unit', async () => {
  const r = new Recipe()
  const [point1, point2] = [r.point(100, 300, { nom: 'A' }), r.point(200, 300, { nom: 'B' })]
  const length = r.add(CLongueur, { point1, point2 })
  const proto = Object.assign(construit(r.list, [point1, point2], [length]), { nom: 'AB' })
  r.doc.tablePrototypes.push(proto)
  r.list.remove(length.index)
  await open(() => {}, { fig: r.code() })
  await choose('ImpConstFig')
  for (const step of [ok(), [100, 300], [200, 300]] as readonly Step[]) await take(step)
  expect(app.listePr.pointeurLongueurUnite?.rendLongueur()).toBe(100)
})

test('the protocol lists the steps of constructions where that is wanted', async () => {
  await open(() => {})
  await choose('Curseur')
  for (const step of [[200, 200], ok('s', '0', '10')] as readonly Step[]) await take(step)
  await choose('Protocole')
  const rows = () => container.querySelectorAll('.protocol [role=option]').length
  const [steps] = container.querySelectorAll<HTMLElement>('.protocol .checks input')
  const before = rows()
  steps.click()
  await expect.poll(rows).toBeGreaterThan(before)
  steps.click()
  await expect.poll(rows).toBe(before)
})
