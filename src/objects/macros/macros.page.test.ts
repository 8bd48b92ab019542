/*
 * Builds figures with a recipe, loads them into a page, presses their macro buttons with pointer
 * events and compares what is then drawn, traced or played. A recipe must be finished before
 * `show` is called, because the player reads the code that the recipe gives at that moment and
 * later changes to it have no effect. Time passes only through the test clock, so animations are
 * followed tick by tick and leftover timers can be counted. The early tests each follow one
 * behaviour through a small figure, while the last runs a table of buttons on one large figure and
 * describes each outcome as a line of changes.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CLongueur } from '../../calculation/objects/measures'
import { RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { CPrototype } from '../../kernel/figure/CPrototype'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { displayElts } from '../../kernel/model/listDisplay'
import { create } from '../../kernel/model/record'
import { Recipe } from '../../player/figures/Recipe'
import type { KvxAppLecteur } from '../../player/KvxAppLecteur'
import { kvxLoad } from '../../player/kvxLoad'
import { changesWhenReopened } from '../../player/reopened'
import type { Definition } from '../Builder'
import { implemente } from '../constructions'
import { construction } from '../everything'
import { CMilieu } from '../geometry/derivedPoints'
import { CRepere } from '../geometry/frame'
import { CCommentaire } from '../texts/CCommentaire'
import { CLatex } from '../texts/CLatex'
import {
  CMacroAnimAvecTraceParVar,
  CMacroAnimationAvecTrace,
  CMacroAnimationParVar,
  CMacroAnimationPointLie,
} from './animations'
import { CMacroTraceAuto, CMacroTraceAutoParVariable } from './autoTraces'
import type { CMacro } from './CMacro'
import { macroClasses } from './classes'
import {
  CMacroConstructionIterative,
  CMacroConstructionRecursive,
  lineChoices,
} from './constructionMacros'
import { CMacroBoucleAvecAnimation, CMacroBoucleAvecTrace } from './loops'
import { CMacroJouantSon, CMacroPause, CMacroSuiteMacros } from './sequence'
import {
  CMacroAffichantTout,
  CMacroApparition,
  CMacroClignotement,
  CMacroDisparition,
  CMacroModeTraceActivation,
  CMacroModeTraceDesactivation,
} from './showMacros'
import { TestClock } from './testClock'
import {
  CMacroAffectationPointLie,
  CMacroAffectationValeurVariable,
  CMacroDecrementationVariable,
  CMacroIncrementationVariable,
  CMacroModificationVariable,
} from './valueMacros'

// The figures use the same id `fig`, and `show` finds its SVG by that id, so one left over from an
// earlier test would be found first.
afterEach(() => document.body.replaceChildren())

/**
 * Loads the figure from the recipe's code, so the objects in the returned `list` are new ones and
 * not those that the recipe made. Tests therefore look them up by label, name, tag or place in the
 * list.
 */
async function show(recipe: Recipe) {
  const clock = new TestClock()
  const box = document.createElement('div')
  document.body.append(box)
  const size = { width: 600, height: 400, idSvg: 'fig' }
  const options = { isEditable: false, fig: recipe.code(), language: 'en' } as const
  const player = (await kvxLoad(box, size, options)) as KvxAppLecteur
  const list = player.getList('fig')
  const svg = document.getElementById('fig') as unknown as SVGSVGElement
  // The events go to the SVG itself and not to the element under the point, so the player has to
  // find the button from the coordinates alone. Waiting for `ready` lets the display catch up
  // before a test looks at it.
  const press = async (clientX: number, clientY: number, pointerType = 'mouse') => {
    const event = { clientX, clientY, isPrimary: true, bubbles: true, pointerType }
    for (const type of ['pointerdown', 'pointerup'])
      svg.dispatchEvent(new PointerEvent(type, event))
    await player.ready()
  }
  const button = (label: string) => {
    // The first object with this label is taken, so labels must differ within a figure. Objects
    // that are not macros have no `intitule` and simply don't match.
    const macro = list.col.find(object => (object as CMacro).intitule === label) as CMacro
    // The box is measured at each press, in the same client coordinates that the pointer events
    // use, and its centre is pressed.
    const box = (macro.g as SVGElement).getBoundingClientRect()
    return press(box.x + box.width / 2, box.y + box.height / 2)
  }
  // Advancing the clock runs what is due, and the wait that follows lets the page show it before
  // anything is compared.
  const ticks = async (milliseconds: number) => {
    clock.advance(milliseconds)
    await player.ready()
  }
  return { clock, player, list, svg, press, button, ticks }
}

/**
 * The buttons stand in one column at x = 10, so callers must choose values of `yNom` far enough
 * apart for the presses not to meet the wrong one.
 */
const at = (yNom: number, intitule: string) => ({ xNom: 10, yNom, intitule })

test('buttons are pressed where they are seen, and the figure shows what they do', async () => {
  const recipe = new Recipe()
  const [a, b] = [200, 300].map(x => recipe.point(x, 200))
  const n = recipe.add(CVariableBornee, { nomCalcul: 'n', dialogueAssocie: true })
  const turned = recipe.turned(b, a, '9*n')
  recipe.add(CMacroIncrementationVariable, { ...at(10, '$\\frac{n+1}{1}$'), variableAssociee: n })
  // With `clicPourObjetSuivant` the objects come one at a time: the button shows the first point,
  // and a press elsewhere in the figure brings the second.
  const shown = { listeAssociee: [a, b], clicPourObjetSuivant: true }
  recipe.add(CMacroApparition, { ...at(80, 'show'), ...shown })
  recipe.add(CMacroClignotement, { ...at(120, 'blink'), listeAssociee: [turned] })
  recipe.add(CMacroJouantSon, { ...at(160, 'sound'), wavePath: 'a.b/bell.wav' })
  const settings = { variableAssociee: n, nombrePointsPourAnimation: 3, effacementFinCycle: true }
  recipe.add(CMacroAnimAvecTraceParVar, {
    ...at(200, 'trace'),
    ...settings,
    listeAssociee: [turned],
  })
  // The points are hidden only now, after the others were built on them, but still before `show`
  // takes the code. At first only `turned` is drawn, hence the count of 1 below.
  for (const point of [a, b]) point.masque = true
  const { clock, player, list, svg, press, button, ticks } = await show(recipe)
  const drawn = () => svg.querySelectorAll(':scope > circle, :scope > g > circle').length
  const panel = () => svg.querySelector<HTMLInputElement>('foreignObject input')?.value

  await button('$\\frac{n+1}{1}$')
  expect([panel(), drawn()]).toEqual(['n = 1', 1])
  await button('show')
  expect(drawn()).toBe(2)
  await press(500, 300)
  expect(drawn()).toBe(3)
  // Blinking hides `turned` by 500 ms, which takes the count from 3 to 2. Pressing the button
  // again must both stop the timer and bring the point back.
  await button('blink')
  await ticks(500)
  expect(drawn()).toBe(2)
  await button('blink')
  expect([drawn(), clock.running]).toEqual([3, 0])

  await button('trace')
  // Three points over the range 0 to 10 give the values 0, 5 and 10, so three traces stand after
  // 150 ms. At 200 ms the next cycle has begun: the old traces are gone and one new trace is
  // there.
  await ticks(150)
  expect([list.nbTraces, panel()]).toEqual([3, 'n = 10'])
  await ticks(50)
  expect([list.nbTraces, panel()]).toEqual([1, 'n = 10'])
  // The animation would go on for ever, since it is not limited to one cycle, so removing the
  // document has to end its timer.
  player.removeDoc('fig')
  expect(clock.running).toBe(0)
})

// Both buttons run the same kind of loop, one by timer and one at a stretch. Without an end macro
// the loop doesn't redraw at each value, so the page lags behind the variable until the loop ends
// or is stopped.
test('a loop without an end macro shows at its end, or where it is stopped, what has become', async () => {
  const recipe = new Recipe()
  const n = recipe.add(CVariableBornee, { nomCalcul: 'n', dialogueAssocie: true })
  recipe.add(CCommentaire, { xNom: 300, chaineCommentaire: 'n is #Val(n)' })
  for (const animationVisible of [true, false])
    recipe.add(CMacroBoucleAvecAnimation, {
      ...at(animationVisible ? 40 : 80, `${animationVisible}`),
      animationVisible,
      variableAssociee: n,
    })
  const { svg, button, ticks } = await show(recipe)
  // The text of the whole SVG also holds the button labels, so it is only searched for the phrase,
  // while the input's value is compared exactly.
  const seen = () => [svg.textContent, svg.querySelector<HTMLInputElement>('input')?.value]
  const shows = (value: number) => [expect.stringContaining(`n is ${value}`), `n = ${value}`]
  await button('true')
  // At 50 ms a step, 150 ms take n through 0, 1 and 2. The page still shows 0, and only the second
  // press, which stops the loop, draws the 2 that was reached.
  await ticks(150)
  expect(seen()).toEqual(shows(0))
  await button('true')
  expect(seen()).toEqual(shows(2))
  // The invisible loop runs through its remaining values without any tick of the clock and shows
  // only the last, 10.
  await button('false')
  expect(seen()).toEqual(shows(10))
})

test('a trace of a typeset value shows the value of its own step', async () => {
  const recipe = new Recipe()
  const n = recipe.add(CVariableBornee, { nomCalcul: 'n' })
  // The semicolon separates the values, because the text of several traces is read as one string
  // without gaps.
  const shown = recipe.add(CLatex, { xNom: 300, chaineCommentaire: '\\text{\\Val{n};}' })
  const settings = { variableAssociee: n, nombrePointsPourAnimation: 3, unCycle: true }
  recipe.add(CMacroAnimAvecTraceParVar, { ...at(40, 'go'), ...settings, listeAssociee: [shown] })
  const { list, button, ticks } = await show(recipe)
  await button('go')
  // 500 ms are more than the three steps need, and `unCycle` ends the animation after them. A
  // trace that read the variable too late would repeat a later value instead of giving 0, 5 and
  // 10.
  await ticks(500)
  expect(list.documentProprietaire?.gTraces?.textContent).toBe('0;5;10;')
})

test('sounds are files of the page’s own site, asked for when their button is pressed', async () => {
  const asked: string[] = []
  // A `function` is needed here rather than an arrow, since `this` is the audio element being
  // played. The resolved promise is what callers of `play` expect.
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(function (
    this: HTMLMediaElement,
  ) {
    asked.push(`${this.preload} ${this.src}`)
    return Promise.resolve()
  })
  const recipe = new Recipe()
  const paths = [
    '/a.b/bell.wav',
    '/logout?now=1#',
    '//elsewhere.test/bell.wav',
    'data:audio/mp3,a',
    '',
  ]
  // Each path gets a button labelled with its index, so the loop below can press them in order.
  const sounds = paths.map((wavePath, i) =>
    recipe.add(CMacroJouantSon, { ...at(40 * i, `${i}`), wavePath }),
  )
  // The sequence runs the sounds in reverse, which tells its requests apart from those of the
  // single buttons: after bell and logout come logout and bell.
  recipe.add(CMacroSuiteMacros, { ...at(200, 'all'), listeAssociee: sounds.toReversed() })
  const { button } = await show(recipe)
  for (const i of paths.keys()) await button(`${i}`)
  await button('all')
  // The ending becomes `.mp3`, or is added where there is none, and the dot in the folder `a.b` is
  // left alone. The characters `?` and `#` are encoded, so they stay part of the path. The other
  // three paths ask for nothing, which leaves two requests from the single buttons and two from
  // the sequence.
  const [bell, other] = ['/a.b/bell.mp3', '/logout%3Fnow=1%23.mp3'].map(
    path => `none ${location.origin}${path}`,
  )
  expect(asked).toEqual([bell, other, other, bell])
  play.mockRestore()
})

test('a variable keeps the step that its user takes while it moves, and another goes on moving', async () => {
  const recipe = new Recipe()
  const [moving, other] = ['a', 'k'].map(nomCalcul =>
    recipe.add(CVariableBornee, { nomCalcul, dialogueAssocie: true }),
  )
  recipe.add(CMacroAnimationParVar, { ...at(20, 'move'), variableAssociee: moving })
  const { clock, player, svg, button, ticks } = await show(recipe)
  // Clicks the step button beside the variable's input, found by its label, for example `k +`. If
  // it were absent nothing would be clicked, and the expected values would not be reached.
  const step = (name: string) => svg.querySelector<HTMLElement>(`[aria-label="${name} +"]`)?.click()
  await button('move')
  await ticks(500)
  // Stepping k from 0 to 1 must not disturb the animation of a, so one timer is still running.
  step(other.nomCalcul)
  expect([player.valueOf('fig', 'k'), clock.running]).toEqual([1, 1])
  // A step on the moving variable ends its animation. The further 500 ms prove that nothing moves
  // it from 1 afterwards.
  step(moving.nomCalcul)
  await ticks(500)
  expect([player.valueOf('fig', 'a'), clock.running]).toEqual([1, 0])
})

test('a page that throws a running figure away leaves no timer behind', async () => {
  const recipe = new Recipe()
  const point = recipe.point(200, 200)
  recipe.add(CMacroClignotement, { ...at(120, 'blink'), listeAssociee: [point] })
  const { clock, svg, button, ticks } = await show(recipe)
  await button('blink')
  expect(clock.running).toBe(1)
  // The element is taken out of the page without a word to the player, unlike with `removeDoc`, so
  // the running timer has to notice this by itself at a later tick.
  svg.remove()
  await ticks(1000)
  expect(clock.running).toBe(0)
})

test('what a figure builds at its start is drawn once, and is there once when it is read again', async () => {
  const recipe = new Recipe()
  const { list, doc } = recipe
  const [a, b] = [200, 300].map(x => recipe.point(x, 200))
  const middle = recipe.add(CMilieu, { point1: a, point2: b })
  // `all` holds the sources and what is built on them, and `finals` only the result that an
  // application hands on.
  const [all, finals] = [new CListeObjets(), new CListeObjets()]
  for (const object of [a, b, middle]) all.add(object)
  finals.add(middle)
  doc.tablePrototypes.push(CPrototype.fromFigure(list, CPrototype.mixtes, 2, all, finals))
  const build = { proto: doc.tablePrototypes[0], listeAssociee: [a, b], nbSourcesPourIter: 1 }
  // As the start macro, the iteration runs on loading without a press. Its four rounds add the 8
  // objects counted below.
  list.macroDemarrage = recipe.add(CMacroConstructionIterative, { ...build, nbIter: 4 })
  const first = await show(recipe)
  // An object drawn both by the macro and by the first display of the figure would have two
  // elements with one id, and the set would then be smaller than the list.
  const ids = [...first.svg.querySelectorAll('[id^="fig#"]')].map(element => element.id)
  expect(new Set(ids).size).toBe(ids.length)
  expect(first.list.longueur()).toBe(list.longueur() + 8)
  // The saved code already contains the built objects and still has the start macro. Reading it
  // must not add another 8.
  const code = first.list.documentProprietaire?.getBase64Code() as string
  // `show` only calls `code` on its argument, so a plain object with the saved text will do.
  const again = await show({ code: () => code } as Recipe)
  expect(again.list.longueur()).toBe(first.list.longueur())
})

test('the names that a construction gives are seen at once, and the variables that it brings', async () => {
  const recipe = new Recipe()
  const { list: model, doc } = recipe
  const [point1, point2] = [200, 300].map((x, i) => recipe.point(x, 200, { nom: 'AB'[i] }))
  // The length and the variable are results of the construction, which brings them into a figure
  // only where it is applied.
  const length = create(CLongueur, model, { point1, point2 })
  const variable = create(CVariableBornee, model, { nomCalcul: 'n', dialogueAssocie: true })
  doc.tablePrototypes.push(construction(model, [point1, point2], length, variable))
  // These two points come last in the recipe, so `slice(-2)` below finds them as the sources.
  // Their names may be shown, as `nomMasque` is false.
  for (const x of [200, 300]) recipe.point(x, 300, { nomMasque: false })
  const { player, list, svg } = await show(recipe)
  const application = implemente(list, list.constructions[0], list.col.slice(-2), 16)
  await displayElts(list, [application.header, ...application.objects])
  expect(svg.querySelectorAll('.kvxVariable')).toHaveLength(1)
  // Saving and reopening the figure must give what the live page shows, so no difference is
  // allowed.
  expect(await changesWhenReopened(player.docs[0])).toEqual([])
})

test('a finger between two buttons presses the nearer one', async () => {
  const recipe = new Recipe()
  const variableAssociee = recipe.add(CVariableBornee, { nomCalcul: 'n', valeur: 5 })
  // The hidden button lies between the two others and would lower n if it were pressed. It is
  // added first so that the last two objects of the list are the visible ones.
  const hidden = { ...at(56, 'hidden'), masque: true }
  recipe.add(CMacroDecrementationVariable, { ...hidden, variableAssociee })
  recipe.add(CMacroIncrementationVariable, { ...at(40, 'more'), variableAssociee })
  recipe.add(CMacroDecrementationVariable, { ...at(72, 'less'), variableAssociee })
  const { player, list, press } = await show(recipe)
  const [more, less] = list.col
    .slice(-2)
    .map(macro => ((macro as CMacro).g as SVGElement).getBoundingClientRect())
  const values = []
  // The first touch is 2 pixels below `more` and raises 5 to 6. The next two are 2 pixels above
  // `less` and lower it to 5 and 4. None of them lies inside a button.
  for (const y of [more.bottom + 2, less.top - 2, less.top - 2]) {
    await press(more.left + 10, y, 'touch')
    values.push(player.valueOf('fig', 'n'))
  }
  expect(values).toEqual([6, 5, 4])
})

/** How each thing changes from one look at the figure to the next; what doesn't change is left out. */
function course(looks: readonly Readonly<Record<string, string>>[]): string {
  const told: Record<string, string[]> = {}
  // After `slice(1)` the index is one behind, so `looks[i]` is the look just before `look`.
  for (const [i, look] of looks.slice(1).entries())
    for (const [name, now] of Object.entries(look)) {
      const before = looks[i][name]
      // The first change also records the value before it. Looks with n at 4, 4, 6 and 6 give `n:
      // 4 → 6`.
      if (now !== before) told[name] = [...(told[name] ?? [before]), now]
    }
  // Names stand in the order in which they first changed, and within one look in the order of its
  // keys. The expected rows depend on this order. An empty value is written as a dash.
  return Object.entries(told)
    .map(([name, values]) => `${name}: ${values.map(value => value || '-').join(' → ')}`)
    .join('; ')
}

test('each button does what it is for, and nothing else', async () => {
  const recipe = new Recipe()
  const { list, doc } = recipe
  const typed = { chaineValeurMini: '0', chaineValeurMaxi: '10', chaineValeurPas: '2' }
  // Each row starts from these values: n is 4 in steps of 2, k is 1 with a maximum of 3, and s is
  // 7.
  const [n, k, s] = [
    { nomCalcul: 'n', valeur: 4, valeurPas: 2, ...typed },
    { nomCalcul: 'k', valeur: 1, valeurMaxi: 3 },
    { nomCalcul: 's', valeur: 7 },
  ].map(variable => recipe.add(CVariableBornee, variable))
  // A and B stand at 300 and 460 and are visible, while G and H at 320 and 340 start hidden. Rows
  // name points by tag and give their x coordinate.
  const [a, b, g, h] = [300, 460, 320, 340].map((x, i) =>
    recipe.point(x, 20, { tag: 'ABGH'[i], masque: i > 1 }),
  )
  const hidden = { masque: true }
  const track = recipe.segment(recipe.point(500, 40, hidden), recipe.point(580, 40, hidden))
  // On the track from 500 to 580, M starts at 500 + 0.25 · 80 = 520 and P at 560.
  const [m, p] = [0.25, 0.75].map((at, i) => recipe.onLine(track, at, { tag: 'MP'[i] }))
  // The frame has its origin at x = 200 and a unit of 10 pixels, so T stands at 200 + 10n, which
  // is 240 for n = 4.
  const [o, i, j] = [0, 10, 0].map((x, i) => recipe.point(200 + x, 20 - (i === 2 ? 10 : 0), hidden))
  const rep = recipe.add(CRepere, { o, i, j })
  // What is not there now takes nothing from the others.
  const [t, absent] = ['n', '1/0'].map(x => recipe.at(rep, x, '0'))
  // Only T is marked, so trace mode leaves traces of T and of no other point.
  Object.assign(t, { tag: 'T', marquePourTrace: true })
  // Each recomputation of r draws a new random number, so a changed text reveals that the figure
  // was drawn anew. Nine decimals make two equal draws very unlikely.
  recipe.calculation('r', 'rand(0)')
  recipe.add(CCommentaire, { xNom: 300, yNom: 200, chaineCommentaire: '#Val(r,9)', tag: 'r' })
  // The middle of two points, and that between it and the second, or the first
  const middle = create(CMilieu, list, { point1: a, point2: b })
  // From 300 and 460 the middle is 380, and the second result is 420 for `after` and 340 for
  // `before`.
  const [after, before] = [b, a].map(point2 =>
    construction(list, [a, b], middle, create(CMilieu, list, { point1: middle, point2 })),
  )
  // Two pairs of points, each of which can be given to the next level
  const [first, third] = [a, b].map(point2 => create(CMilieu, list, { point1: middle, point2 }))
  const last = create(CMilieu, list, { point1: third, point2: b })
  // From 300 and 460 this gives 380, 340, 420 and 440. Taken two by two, 380 and 340 then yield
  // 360, 370, 350 and 345, while 420 and 440 yield 430, 425, 435 and 437.5.
  const pairs = construction(list, [a, b], middle, first, third, last)
  doc.tablePrototypes.push(after, before, pairs)

  let count = 0
  const button = <T extends CMacro>(type: ClassOf<T>, definition: Definition<T>): T => {
    // Buttons fill rows of four, 50 pixels apart, with 25 pixels between rows. The sixth, labelled
    // 5, stands at x = 60 and y = 85. The running number keeps labels unique for the search by
    // label.
    const place = { xNom: 10 + 50 * (count % 4), yNom: 60 + 25 * Math.floor(count / 4) }
    return recipe.add(type, { ...place, intitule: `${count++}`, ...definition } as Definition<T>)
  }
  // This adds a button of its own even where the macro only serves inside a loop or sequence.
  const give = (variableAssociee: CVariableBornee, formula: string) => {
    const valeurAssociee = recipe.value(formula)
    return button(CMacroAffectationValeurVariable, { variableAssociee, valeurAssociee })
  }
  const ofN = { variableAssociee: n }
  const [plus, minus] = [CMacroIncrementationVariable, CMacroDecrementationVariable].map(type =>
    button(type, ofN),
  )
  // The pause makes the middle of a sequence visible: after `minus` n is seen at 2, and the two
  // steps up that follow are seen together as 6.
  const pause = button(CMacroPause, { dureePause: 1 })
  const drawAnew = button(CMacroAffichantTout, {})
  // The point in the middle doesn't exist and must not use up a press: H comes first, and the next
  // press brings G.
  const eachPress = { listeAssociee: [h, absent, g], clicPourObjetSuivant: true }
  const oneByOne = button(CMacroApparition, eachPress)
  const traceMode = button(CMacroModeTraceActivation, {})
  const noTraceMode = button(CMacroModeTraceDesactivation, {})
  // With k = 1 the maximum is 9. From 5 a step up gives 8, and another would give 11 and changes
  // nothing. Going down gives 5, then 2, and the last press would fall below the minimum and is
  // ignored.
  const [valMin, valMax, valPas, valAct] = ['2', 'k+8', '3', '5'].map(x => recipe.value(x))
  // Three points on the track are 500, 540 and 580, after which M returns to 520 unless
  // `retourDepart` is false.
  const alongTrack = { pointLieAssocie: m, nombrePointsPourAnimation: 3, unCycle: true }
  const alongRange = { ...ofN, nombrePointsPourAnimation: 3, unCycle: true }
  const untilPress = { unCycle: false, frequenceAnimationMacro: 300 }
  const back = { inverserSens: true, retourDepart: false }
  // The first macro sets s to 0, and the end macro then adds k at each value 0, 1, 2 and 3, which
  // makes s 0, 1, 3 and 6.
  const sum = { macroAvantBoucles: give(s, '0'), macroFinBoucle: give(s, 's+k') }
  // The first source stays and only the last is replaced by a result. The iteration goes on from
  // 300 and 380, then from 300 and 340. The recursion uses each result of the first level, so it
  // applies the next construction to 300 with 380 and to 300 with 420.
  const built = { listeAssociee: [a, b], nbSourcesPourIter: 1 }
  const styleLigne = recipe.style(StrokeStyle.styleTraitContinu, 3)
  const joined = { choixLigne: lineChoices.brokenLine, couleurLigne: RgbaColor.blue, styleLigne }

  const ofT = { ...ofN, listeAssociee: [t] }
  const trail = button(CMacroTraceAuto, {
    pointLieAssocie: m,
    listeAssociee: [m],
    nombrePointsPourTrace: 3,
  })
  // `trail` first leaves traces at 500, 540 and 580. Where a row doesn't list them, the second
  // step cleared them within the same press.
  const afterTrail = (step: CMacro) => button(CMacroSuiteMacros, { listeAssociee: [trail, step] })

  /** What is pressed, one after the other, and what that changes. */
  const rows: readonly (readonly [string, ...CMacro[]])[] = [
    ['n: 4 → 0 → 2; T: 240 → 200 → 220', give(n, '0'), minus, plus],
    ['n: 4 → 10 → 8; T: 240 → 300 → 280', give(n, '10'), plus, minus],
    ['n: 4 → 7; T: 240 → 270', give(n, '2*n-1')],
    [
      'n: 4 → 5 → 8 → 5 → 2; range of n: 0 to 10 by 2 → 2 to 9 by 3; T: 240 → 250 → 280 → 250 → 220',
      button(CMacroModificationVariable, { ...ofN, valMin, valMax, valPas, valAct }),
      ...[plus, plus, minus, minus, minus],
    ],
    [
      'M: 520 → 560',
      button(CMacroAffectationPointLie, { pointLieAPositionner: m, pointLieAssocie: p }),
    ],
    ['G: - → 320; H: - → 340', button(CMacroApparition, { listeAssociee: [h, absent, g] })],
    ['H: - → 340; G: - → 320', oneByOne],
    [
      'H: - → 340 → - → 340; G: - → 320 → - → 320',
      ...[oneByOne, oneByOne, button(CMacroDisparition, { listeAssociee: [h, g] }), oneByOne],
    ],
    ['A: 300 → -; B: 460 → -', button(CMacroDisparition, { listeAssociee: [a, absent, b] })],
    ['A: 300 → - → 300', button(CMacroClignotement, { listeAssociee: [a, absent] })],
    ['A: 300 → - → 300', button(CMacroClignotement, { listeAssociee: [a], dureeAnimation: 9 })],
    ['draw: 1 → 2', drawAnew],
    [
      'traces: - → 240 → 240 260 → 260; draw: 1 → 2 → 3; n: 4 → 6; T: 240 → 260',
      traceMode,
      plus,
      drawAnew,
    ],
    ['heard: - → bell', button(CMacroJouantSon, { wavePath: 'bell.wav' })],
    [
      'n: 4 → 2 → 6; T: 240 → 220 → 260',
      button(CMacroSuiteMacros, { listeAssociee: [minus, pause, plus, plus] }),
    ],
    ['traces: - → 240 → -; draw: 1 → 2 → 3', traceMode, noTraceMode],
    [
      'traces: - → 240 → -; draw: 1 → 2 → 3; n: 4 → 6; T: 240 → 260',
      ...[traceMode, noTraceMode, plus],
    ],
    ['M: 520 → 500 → 540 → 580 → 520', button(CMacroAnimationPointLie, alongTrack)],
    ['M: 520 → 580 → 540 → 500', button(CMacroAnimationPointLie, { ...alongTrack, ...back })],
    [
      'n: 4 → 0 → 5 → 10 → 4; T: 240 → 200 → 250 → 300 → 240',
      button(CMacroAnimationParVar, alongRange),
    ],
    [
      'M: 520 → 500 → 540 → 580 → 520; traces: - → 500 → 500 540 → 500 540 580 → 500 540 580 580',
      button(CMacroAnimationAvecTrace, { ...alongTrack, ...untilPress, listeAssociee: [m] }),
    ],
    [
      'n: 4 → 10 → 5 → 0; T: 240 → 300 → 250 → 200; traces: - → 300 → 300 250 → 300 250 200',
      button(CMacroAnimAvecTraceParVar, { ...alongRange, ...back, listeAssociee: [t] }),
    ],
    [
      // What is hidden leaves its trace too.
      'traces: - → 500 320 540 320 580 320',
      button(CMacroTraceAuto, {
        pointLieAssocie: m,
        listeAssociee: [m, g],
        nombrePointsPourTrace: 3,
      }),
    ],
    [
      'traces: - → 200 220 240 260 280 300',
      button(CMacroTraceAutoParVariable, { ...ofN, listeAssociee: [t] }),
    ],
    [
      's: 7 → 0 → 1 → 3 → 6; k: 1 → 0 → 1 → 2 → 3; draw: 1 → 2 → 3 → 4 → 5',
      button(CMacroBoucleAvecAnimation, { variableAssociee: k, ...sum }),
    ],
    [
      'n: 4 → 10; T: 240 → 300; traces: - → 200 220 240 260 280 300; draw: 1 → 2',
      button(CMacroBoucleAvecTrace, {
        ...{ ...ofN, listeAssociee: [t], animationVisible: false },
        macroFinBoucle: give(n, 'n+1'),
      }),
    ],
    [
      'built: - → 380 420 340 360 320 330; joined: - → rgb(0, 0, 255) 3: 300 380 320',
      button(CMacroConstructionIterative, { ...built, proto: after, nbIter: 3, ...joined }),
    ],
    [
      'built: - → 380 420 340 320 360 330; joined: - → rgb(0, 0, 255) 3: 340 320 360 330',
      button(CMacroConstructionRecursive, { ...built, tableProto: [after, before], ...joined }),
    ],
    [
      'built: - → 380 340 420 440 360 370 350 345 430 425 435 437.5; ' +
        'joined: - → rgb(0, 0, 255) 3: 360 370 345 430 425 437.5',
      button(CMacroConstructionRecursive, {
        ...{ listeAssociee: [a, b], tableProto: [pairs, pairs], pasRec: 2, ...joined },
        creationNiveauMax: true,
      }),
    ],
    // Traces of an earlier step go when others begin, and when objects come and go.
    ['n: 4 → 6; T: 240 → 260; traces: - → 500 540 580', afterTrail(plus)],
    ['traces: - → 200 220 240 260 280 300', afterTrail(button(CMacroTraceAutoParVariable, ofT))],
    [
      'n: 4 → 10 → 5 → 0; T: 240 → 300 → 250 → 200; traces: - → 300 → 300 250 → 300 250 200',
      afterTrail(button(CMacroAnimAvecTraceParVar, { ...ofT, ...alongRange, ...back })),
    ],
    [
      'n: 4 → 10; T: 240 → 300; traces: - → 200 220 240 260 280 300; draw: 1 → 2',
      afterTrail(button(CMacroBoucleAvecTrace, { ...ofT, animationVisible: false })),
    ],
    ['G: - → 320', afterTrail(button(CMacroApparition, { listeAssociee: [g] }))],
    ['A: 300 → -', afterTrail(button(CMacroDisparition, { listeAssociee: [a] }))],
  ]
  // Whoever adds a button says here what it does.
  const tried = new Set(list.col.map(({ className }) => className))
  // Building the rows is what adds most of the buttons, so this must come after them. A class with
  // no macro in the figure is reported by name.
  const untried = macroClasses.filter(({ className }) => !tried.has(className))
  expect(untried.map(({ className }) => `${className} needs a row`)).toEqual([])

  let heard = ''
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(function (
    this: HTMLMediaElement,
  ) {
    // Removes everything up to the last slash and from the next dot on, so an address ending in
    // `/bell.mp3` becomes `bell`.
    heard = this.src.replace(/.*\/|\..*$/g, '')
    return Promise.resolve()
  })
  const changes: string[] = []
  // Each row loads the figure afresh, so no row depends on what another changed. The page is
  // emptied here because `afterEach` runs only once the whole table is done.
  for (const [, ...buttons] of rows) {
    document.body.replaceChildren()
    const { player, list: shown, svg, ...user } = await show(recipe)
    const range = shown.col.find(object => object.getNom() === 'n') as CVariableBornee
    const draws = new Set()
    heard = ''
    // Takes a string of one-letter names apart and makes each value a string, since `course`
    // compares and joins strings.
    const each = (names: string, see: (name: string) => string | number) =>
      Object.fromEntries([...names].map(name => [name, `${see(name)}`]))
    const at = (point: Element | null) => point?.getAttribute('cx') ?? ''
    const all = (points: string) => [...svg.querySelectorAll(points)].map(at).join(' ')
    // A look also counts: it adds the current text of r to `draws`, whose size is the number of
    // different draws seen so far in this row.
    const look = () => {
      draws.add(player.getSVGElement('fig', '#r')?.textContent)
      return {
        ...each('nks', name => player.valueOf('fig', name)),
        'range of n': `${range.chaineValeurMini} to ${range.chaineValeurMaxi} by ${range.chaineValeurPas}`,
        ...each('ABGHMPT', tag => at(player.getSVGElement('fig', `#${tag}`))),
        built: all(':scope > circle:not([data-kvx-tag])'),
        joined: [...svg.querySelectorAll<SVGPolylineElement>(':scope > polyline')]
          .map(
            ({ style, points }) =>
              `${style.stroke} ${style.strokeWidth}: ${[...points].map(({ x }) => x).join(' ')}`,
          )
          .join(),
        traces: all('#figTraces > circle'),
        draw: `${draws.size}`,
        heard,
      }
    }
    const looks = [look()]
    for (const { intitule } of buttons) {
      expect(svg.textContent).toContain(`⇒${intitule}`)
      await user.button(intitule)
      looks.push(look())
    }
    // Stops early once no macro is running. The limit of 24 ticks is 1200 ms, enough for four
    // steps of the animation with 300 ms between steps, which never ends by itself.
    for (let i = 0; i < 24 && shown.macroEnCours !== null; i++) {
      await user.ticks(50)
      looks.push(look())
    }
    // A press in an empty corner stops what is still running, as when M returns to 520, or brings
    // the next object of a button that shows them one by one. For other rows it must change
    // nothing.
    await user.press(590, 390)
    // A timer that outlives this press adds words that no row expects, so the comparison fails.
    const end = user.clock.running === 0 ? '' : ', and goes on'
    changes.push(course([...looks, look()]) + end)
  }
  play.mockRestore()
  const named = (told: readonly string[]) =>
    told.map(
      (changed, i) => `${rows[i].slice(1).map(macro => (macro as CMacro).className)} ${changed}`,
    )
  // All rows are compared at once, each with its class names in front, so a failure shows which
  // buttons differ and how.
  expect(named(changes)).toEqual(named(rows.map(([changed]) => changed)))
})
