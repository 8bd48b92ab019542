/*
 * Opens a page anew for each case of a table, with the options of that case, and compares what the
 * row's `see` function finds there with what is expected. `open` puts the result into `container`
 * and `app`, which the small helpers read at the moment they are called, so it has to complete
 * before they are used. Figures are built by a recipe and handed over as codes. The last test runs
 * some of the same rows on a figure that a page adds to a player itself.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { ScriptedApp } from '../api/install'
import { commandsOf } from '../editor/commands'
import type { KvxApp } from '../editor/KvxApp'
import { type Place, userOf } from '../editor/toolUses'
import { ObjectNatures } from '../kernel/base/kinds'
import { PointMotifs } from '../kernel/base/styles'
import { valeurDe } from '../kernel/figure/listValues'
import { CMilieu } from '../objects/geometry/derivedPoints'
import type { CPointBase, CPt } from '../objects/geometry/points'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { tools } from '../tools/tools'
import { Recipe } from './figures/Recipe'
import type { KvxAppLecteur } from './KvxAppLecteur'
import { kvxLoad, type LoadOptions } from './kvxLoad'

/**
 * Pixels from the figure's top left corner. Its two points stand at `a` and `b`, 200 apart;
 * `nowhere` is away from them and their segment, so that a press there doesn't take hold of A.
 */
const a: Place = [100, 100]
const b: Place = [300, 100]
const nowhere: Place = [350, 300]

/**
 * The rows depend on what is in here: the text shows `half`, which tells 0.5 from 0,5, and
 * `chance` tells whether random numbers are drawn anew. One more point or text would change the
 * counts and names expected below.
 */
function figure(): Recipe {
  const r = new Recipe()
  const [point1, point2] = [r.point(...a, { nom: 'A' }), r.point(...b, { nom: 'B' })]
  r.segment(point1, point2)
  r.unit(point1, point2)
  r.calculation('half', '1/2')
  r.calculation('chance', 'rand(0)')
  r.add(CCommentaire, { chaineCommentaire: '#Val(half)', xNom: 50, yNom: 200 })
  return r
}

/** A stored figure has its random numbers. */
function code(r: Recipe): string {
  r.list.positionneFull(true, r.doc.dimf)
  return r.code()
}
/**
 * What `open` loads for a case without a figure of its own. It is made once, so pages opened with
 * it begin with the same value of `chance`.
 */
const plain = code(figure())

/** The midpoint, which is hidden, is to be constructed. */
function exercise(): Recipe {
  const r = figure()
  // At this moment the list has no points but A and B; the midpoint joins them on the next line.
  const [point1, point2] = r.list.col.filter(object => object.estDeNature(ObjectNatures.NTtPoint))
  const target = r.add(CMilieu, { point1, point2, nom: 'M', masque: true } as object)
  // In the editor this figure opens as an exercise with the button hidden; with
  // `editionConstruction` it is no exercise and the button shows.
  r.add(CMacroApparition, { intitule: '#Solution#', listeAssociee: [target], xNom: 20, yNom: 20 })
  return r
}
const asked = code(exercise())
const answer = exercise()
/**
 * Counted before the next line adds a point, since `nbObjInit` is about the objects that were
 * given, not those there are in the end.
 */
const given = answer.list.longueur()
answer.point(...nowhere)

/** Its teacher lets pupils have one tool. */
const withOneTool = figure()
// The protocol tool is not offered for a figure with this restriction, which is what
// `forceProtocol` is tried on.
Object.assign(withOneTool.doc, { itemsCochesInterdits: false, listeIdMenus: [32807] })

/**
 * Both are replaced by each `open`. The type of `app` joins editor, player and script functions
 * because rows ask for members of each; which of them exist depends on the options, hence checks
 * such as `'python' in app`.
 */
let container: HTMLElement
let app: KvxApp & KvxAppLecteur & ScriptedApp

async function open(options: LoadOptions): Promise<void> {
  // The programs hold an escaped `<`. They run only if the loader reads them as text: taken as
  // markup, `1 &lt; 2` is a syntax error and neither J nor P would appear.
  document.body.innerHTML = `<div id="figure"></div><div id="beside"></div>
    <pre id="js">if (1 &lt; 2) addFreePoint(9, 9, 'J')</pre>
    <pre id="py">if 1 &lt; 2: addFreePoint(9, 9, 'P')</pre>`
  container = document.getElementById('figure') as HTMLElement
  // The options of a case come last and so win over the defaults. Cases of `figRef` and `figData`
  // must replace `fig` too, because the loader drops both where a figure code is given.
  const all = { language: 'en', fig: plain, ...options }
  app = (await kvxLoad(container, { width: 600, height: 400 }, all)) as unknown as typeof app
  await settled()
}

// Runs after a whole row, not after each case: what one case leaves in `localStorage` is still
// there for the next one of its row.
afterEach(() => {
  document.body.replaceChildren()
  localStorage.clear()
})

/**
 * Gets a function rather than the app, which doesn't exist yet and is another one after each
 * `open`.
 */
const { choose, click, dialog, settled } = userOf(() => app)

const svg = () => container.querySelector('svg[id]') as SVGSVGElement
/**
 * Where there is a list of figures the first is meant, otherwise the single `doc`. So the helpers
 * serve editor and player alike, and also a figure added by `addDoc`.
 */
const objects = () => (app.docs?.[0] ?? app.doc).listePr.col
const points = () =>
  objects().flatMap(object => (object.estDeNature(ObjectNatures.NTtPoint) ? [object as CPt] : []))
/**
 * Joined in the order of the list: a program that adds J to A and B gives 'ABJ'. Points without a
 * name leave no trace here.
 */
const names = () =>
  points()
    .map(({ nom }) => nom)
    .join('')
/**
 * Compares the exact class, so that a midpoint, though a point as well, is not counted.
 */
const freePoints = () => objects().filter(({ className }) => className === 'CPointBase').length
const point = (name: string) => points().find(({ nom }) => nom === name) as CPt
/**
 * Events are placed in the window and not in the figure, so the corner of the drawing is added: if
 * that is at (8, 8), the place [100, 100] is sent as (108, 108).
 */
const pointer = (type: string, [x, y]: Place) => {
  const { left, top } = svg().getBoundingClientRect()
  const at = { clientX: left + x, clientY: top + y, isPrimary: true, bubbles: true }
  svg().dispatchEvent(new PointerEvent(`pointer${type}`, { ...at, pointerType: 'mouse' }))
}
/** Whether a point goes with the pointer that was pressed somewhere. */
const dragged = (from: Place) => async () => {
  // The number is kept, not the point, whose `x` may change in place. Pressed at `a` the pointer
  // takes A itself; pressed at `nowhere` it moves A only if the whole figure goes along.
  const { x } = point('A')
  pointer('down', from)
  for (const step of [10, 20, 30]) pointer('move', [from[0] + step, from[1]])
  pointer('up', [from[0] + 30, from[1]])
  await settled()
  return point('A').x !== x
}
/**
 * Without such a button nothing happens and nothing is thrown; what comes after has to notice.
 */
const press = (words: string) =>
  [...container.querySelectorAll('button')]
    .find(({ textContent }) => textContent === words)
    ?.click()
/**
 * Returns a function, to serve as the `see` of a row. A misspelt name gives false just like a tool
 * that is withheld, so a row needs a case that expects true as well.
 */
const offers = (name: string) => () =>
  [...commandsOf(app), ...tools].some(each => each.name === name && app.offers(each))
const chance = () => valeurDe(objects()[0].listeProprietaire, 'chance')
/** Whether another reader of the same page, or the same one next time, has the same random numbers. */
const drawsAgain = async (options: LoadOptions) => {
  // The first value is from the page that the test has opened already, the second from a new one
  // with the same options. Both load the same code, so they differ only if numbers are drawn on
  // loading.
  const before = chance()
  await open(options)
  return chance() !== before
}
/**
 * Makes a free point and tells its shape and the size of its name. The new object is the last of
 * the list.
 */
const look = async () => {
  await choose('PtLib')
  await click(nowhere)
  const made = objects().at(-1) as CPointBase
  return [made.motif, made.tailleNom]
}
/**
 * Shared by several rows and not reset between cases. `saved` clears it first, and the row of
 * `callBackAfterReady` compares its last argument with the present `app`, so that a call from an
 * earlier page can't pass for a new one.
 */
const handed = vi.fn()
/** Whether the page has been given the figure, and whether its user is told something. */
const saved = async () => {
  handed.mockClear()
  app.press('Save')
  await settled()
  return [handed.mock.calls.length, dialog() !== null]
}

/**
 * Rows that the last test uses must have this very object as a case, not a copy of it: their
 * expected value is found there by identity.
 */
const player = { isEditable: false } as const
const scripted = { ...player, loadApi: true } as const

/**
 * `see` gets the options of the case because `drawsAgain` has to open the same page a second time.
 * It may return a promise.
 */
type Row = readonly [
  see: (options: LoadOptions) => unknown,
  ...cases: (readonly [LoadOptions, expected: unknown])[],
]

/**
 * What a page can say, and what comes of it. The rest is said by the loader and the desktop program, or
 * counts once, when the typesetter starts.
 */
const rows: Record<
  Exclude<keyof LoadOptions, 'kvxContainer' | 'desktop' | 'typesetterBase'>,
  Row
> = {
  fig: [names, [{}, 'AB'], [player, 'AB']],
  figRef: [names, [{ fig: '', figRef: 'fig5', ...player }, 'ABDC']],
  figData: [
    () => {
      const frame = objects().find(({ className }) => className === 'CRepere')
      // Without a frame all three are undefined, as for 'simple' and 'unity'. In the cases below
      // `quadhor` alone sets the vertical one, listed first, and `quadver` alone the horizontal
      // one.
      const { quadrillageHorizontal, quadrillageVertical, pointilles } = (frame ?? {}) as never
      const hasUnit = app.listePr.pointeurLongueurUnite !== null
      return [hasUnit, quadrillageVertical, quadrillageHorizontal, pointilles]
    },
    [{ fig: '', figData: { type: 'simple' } }, [false, undefined, undefined, undefined]],
    [{ fig: '', figData: { type: 'unity' } }, [true, undefined, undefined, undefined]],
    [{ fig: '', figData: { type: 'orthonormal' } }, [true, true, true, false]],
    [
      { fig: '', figData: { type: 'orthonormal', datarep: { quadhor: true } } },
      [true, true, false, false],
    ],
    [
      { fig: '', figData: { type: 'orthonormal', datarep: { quadver: true, grid: true } } },
      [true, false, true, true],
    ],
  ],
  language: [
    () => container.querySelector('[title^="Nouvelle figure"]') !== null,
    [{ language: 'fr' }, true],
    [{ language: 'en' }, false],
  ],
  isInteractive: [
    dragged(a),
    [player, true],
    [{ ...player, isInteractive: true }, true],
    [{ ...player, isInteractive: false }, false],
  ],
  displayOnLoad: [
    () => svg().querySelector('line') !== null,
    [player, true],
    [{ ...player, displayOnLoad: false }, false],
    [{ displayOnLoad: false }, false],
  ],
  randomOnInit: [
    drawsAgain,
    [player, false],
    [{ ...player, randomOnInit: false }, false],
    [{ ...player, randomOnInit: true }, true],
  ],
  brandom: [drawsAgain, [{}, false], [{ brandom: true }, true]],
  loadCoreOnly: [
    () => [container.childElementCount, app.getDocsIds()],
    [{ ...player, loadCoreOnly: true }, [0, []]],
  ],
  loadCoreWithTypesetter: [
    () => [container.childElementCount, 'kvxTypesetter' in globalThis],
    [{ ...player, loadCoreWithTypesetter: true }, [0, true]],
  ],
  callBackAfterReady: [
    () => handed.mock.lastCall?.[0] === app,
    [{ callBackAfterReady: handed }, true],
    [{ callBackAfterReady: handed, ...player }, true],
  ],
  isEditable: [
    () => container.querySelector('.kvxEditor') !== null,
    [{}, true],
    [{ isEditable: true }, true],
    [player, false],
  ],
  loadApi: [() => 'addFreePoint' in app, [player, false], [scripted, true]],
  isPromiseMode: [
    () => app.addFreePoint(1, 1) instanceof Promise,
    [scripted, false],
    [{ ...scripted, isPromiseMode: true }, true],
    // Python programs can't wait for promises.
    [{ loadPython: true, isPromiseMode: true }, false],
  ],
  loadJavascript: [() => 'javascript' in app, [{ loadJavascript: true }, true]],
  loadPython: [() => 'python' in app, [{ loadPython: true }, true]],
  javascriptCode: [names, [{ javascriptCode: "addFreePoint(9, 9, 'J')" }, 'ABJ']],
  javascriptCodeId: [names, [{ javascriptCodeId: 'js' }, 'ABJ']],
  pythonCode: [names, [{ pythonCode: "addFreePoint(9, 9, 'P')" }, 'ABP']],
  pythonCodeId: [
    names,
    [{ pythonCodeId: 'py' }, 'ABP'],
    [{ pythonCodeId: 'py', hideCommands: true }, 'ABP'],
  ],
  hideCommands: [
    () => [names(), container.querySelector('.kvxRun') !== null],
    [{ javascriptCodeId: 'js' }, ['ABJ', true]],
    [{ javascriptCodeId: 'js', hideCommands: true }, ['ABJ', false]],
  ],
  commandsContainer: [
    () => document.querySelector('#beside .kvxRun') !== null,
    [{ loadJavascript: true }, false],
    [{ loadJavascript: true, commandsContainer: 'beside' }, true],
  ],
  commandsFigs: [
    async () => {
      press('mine')
      // The figure is replaced some time after the click, so its names are asked for until they
      // fit.
      await expect.poll(names).toBe('AB')
      return container.querySelectorAll('select').length
    },
    [
      {
        loadJavascript: true,
        fig: '',
        commandsFigs: [
          { name: 'other', figRef: 'fig5' },
          { name: 'mine', fig: plain },
        ],
      },
      0,
    ],
  ],
  pointsAuto: [
    async () => {
      // The segment's first end is A, its second a place without a point. Only where points are
      // made automatically does that click add one to the 2 there are.
      await choose('Seg')
      for (const place of [a, nowhere]) await click(place)
      return freePoints()
    },
    [{}, 2],
    [{ pointsAuto: true }, 3],
    [{ pointsAuto: true, dys: true }, 2],
  ],
  dys: [look, [{}, [PointMotifs.rond, 16]], [{ dys: true }, [PointMotifs.grandRond, 22]]],
  stylePointCroix: [look, [{ stylePointCroix: true }, [PointMotifs.grandMult, 16]]],
  autoComplete: [
    async () => {
      await choose('Milieu')
      for (const place of [a, b]) await click(place)
      return objects().filter(object => object instanceof CMarqueSegment).length
    },
    [{}, 0],
    [{ autoComplete: true }, 2],
  ],
  useLens: [
    () => {
      pointer('down', a)
      pointer('move', [120, 120])
      // Looked for while the pointer is still down, and in the whole document, wherever the
      // popover stands.
      const isThere = document.querySelector('[popover] circle') !== null
      pointer('up', [120, 120])
      return isThere
    },
    [{}, false],
    [{ useLens: true }, true],
    [player, false],
    [{ ...player, useLens: true }, true],
  ],
  decimalDot: [
    () => /0[.,]5/.exec(svg().textContent)?.[0],
    [{}, '0.5'],
    [{ decimalDot: false }, '0,5'],
    [player, '0.5'],
    [{ ...player, decimalDot: false }, '0,5'],
  ],
  translatable: [
    dragged(nowhere),
    [{ translatable: true }, true],
    [{ translatable: false }, false],
    [player, false],
    [{ ...player, translatable: true }, true],
  ],
  zoomOnWheel: [
    () => {
      svg().dispatchEvent(new WheelEvent('wheel', { deltaY: -100, cancelable: true }))
      // B begins at 300, so any enlargement that pushes it to the right is noticed.
      return point('B').x > b[0]
    },
    [{}, false],
    [{ zoomOnWheel: true }, true],
    [player, false],
    [{ ...player, zoomOnWheel: true }, true],
  ],
  noShortcuts: [
    async () => {
      // The new point is the third. Ctrl+Z takes it away again, which leaves 2, unless shortcuts
      // are off.
      await choose('PtLib')
      await click(nowhere)
      document.body.dispatchEvent(
        new KeyboardEvent('keydown', { key: 'z', ctrlKey: true, bubbles: true }),
      )
      await settled()
      return freePoints()
    },
    [{}, 2],
    [{ noShortcuts: true }, 3],
  ],
  level: [
    () => ['Seg', 'MesAbsRep', 'MesAngOr', 'MesAffRep'].filter(name => offers(name)()).length,
    ...[0, 1, 2, 3].map(level => [{ level }, level + 1] as const),
  ],
  pwa: [
    () => {
      // Changes a setting, which only the `pwa` case stores. The case without it must come first,
      // as the storage is not emptied between the two.
      app.press('ModePointsAuto')
      return localStorage.length
    },
    [{}, 0],
    [{ pwa: true }, 1],
  ],
  newFig: [
    offers('New'),
    [{}, true],
    [{ newFig: false }, false],
    [{ fig: asked }, false],
    [{ fig: asked, newFig: true }, true],
  ],
  options: [
    offers('OptionsFig'),
    [{}, true],
    [{ options: false }, false],
    [{ fig: asked }, false],
    [{ fig: asked, options: true }, true],
  ],
  open: [offers('Open'), [{}, true], [{ open: false }, false]],
  save: [
    offers('Save'),
    [{}, true],
    [{ save: false }, false],
    [{ save: false, functionOnSave: handed }, true],
  ],
  forceProtocol: [
    offers('Protocole'),
    [{ fig: withOneTool.code() }, false],
    [{ fig: withOneTool.code(), forceProtocol: true }, true],
  ],
  bplayer: [() => app.player !== null, [{}, false], [{ bplayer: true }, true]],
  editionConstruction: [
    () => {
      const button = objects().find(object => object instanceof CMacroApparition)
      return [app.exercise !== null, button?.masque]
    },
    [{ fig: asked }, [true, true]],
    [{ fig: asked, editionConstruction: true }, [false, false]],
  ],
  edition: [
    () => app.exercise !== null,
    [{ fig: asked, edition: false }, true],
    [{ fig: asked, edition: true }, false],
  ],
  onlyPoints: [
    () => ObjectNatures.NSegment.isOfNature(app.natPourImages()),
    [{}, true],
    [{ onlyPoints: true }, false],
  ],
  resultatContenu: [
    () => app.getResult().nbObjInit,
    [{ fig: answer.code(), resultatContenu: { nbObjInit: given } }, given],
  ],
  displayMeasures: [
    async () => {
      await choose('MesLong')
      for (const place of [a, b]) await click(place)
      // The names A and B and the text make 3; a measure that is displayed is the fourth.
      return svg().querySelectorAll('text').length
    },
    [{}, 4],
    [{ displayMeasures: false }, 3],
  ],
  functionOnSave: [saved, [{ functionOnSave: handed }, [1, true]]],
  avertOnSave: [saved, [{ functionOnSave: handed, avertOnSave: false }, [1, false]]],
  preview: [
    saved,
    [{ fig: asked, functionOnSave: handed, avertOnSave: false }, [1, false]],
    [{ fig: asked, functionOnSave: handed, avertOnSave: false, preview: true }, [0, true]],
  ],
}

test.each(Object.entries(rows))('a page says %s', async (_, [see, ...cases]) => {
  for (const [options, expected] of cases) {
    await open(options)
    // The figure code is left out of the message, where it would bury the options that matter.
    const { fig, ...told } = options
    expect(await see(options), JSON.stringify(told)).toEqual(expected)
  }
})

test('a figure that the page adds to a player is like one of which it says nothing', async () => {
  await open({ ...player, loadCoreOnly: true })
  // The drawing needs an id, both for `addDoc` and for `svg()` to find it.
  container.innerHTML = '<svg id="own" width="600" height="400"></svg>'
  app.addDoc('own', plain)
  await app.calculateAndDisplayAll()
  // The page is not opened again in between, so each row finds what the others did: after
  // `isInteractive` A is no longer at `a`. A row added here must bear that, and leave B where
  // `zoomOnWheel` expects it.
  for (const name of [
    'displayOnLoad',
    'isInteractive',
    'useLens',
    'decimalDot',
    'translatable',
    'zoomOnWheel',
  ] as const) {
    const [see, ...cases] = rows[name]
    const expected = cases.find(([options]) => options === player)?.[1]
    expect(await see(player), name).toEqual(expected)
  }
})
