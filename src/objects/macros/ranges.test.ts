/*
 * Presses the macros that lead a variable or a linked point through a range, and compares the
 * values handed over, their order and how a run ends with exact lists. A test builds its objects
 * with `add` in a fresh figure, sets the range with `variable`, and starts the macro by a press.
 * Steps on a timer come as the test clock is advanced, so a test decides how far a run has got
 * when it looks. `given` records the values, and has to be set up before the press. Where a run
 * gives the start value back, that is the last entry recorded.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CalcParser } from '../../calculation/language/CalcParser'
import { CCalcul } from '../../calculation/objects/CCalcul'
import { CValeur } from '../../calculation/objects/CValeur'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { WindowSize } from '../../kernel/base/values'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import { CLieuDiscretParVariable } from '../display/discreteLoci'
import { CCercleOA } from '../geometry/circles'
import { CBissectrice } from '../geometry/derivedLines'
import { CDroiteAB } from '../geometry/lines'
import { CPointLieCercle, CPointLieDroite, CPointLieLigne } from '../geometry/linkedPoints'
import { CPointBase } from '../geometry/points'
import { CPolygone } from '../geometry/polygons'
import { CSegment } from '../geometry/segments'
import '../registerAll'
import {
  CMacroAnimAvecTraceParVar,
  CMacroAnimationParVar,
  CMacroAnimationPointLie,
} from './animations'
import { CMacroTraceAuto, CMacroTraceAutoParVariable } from './autoTraces'
import type { CMacro } from './CMacro'
import { macroClasses } from './classes'
import { CMacroBoucleAvecAnimation, CMacroBoucleAvecTrace } from './loops'
import { pressAilleurs, pressSurMacro } from './press'
import { CMacroSuiteMacros } from './sequence'
import { TestClock } from './testClock'
import { CMacroAffectationValeurVariable, CMacroModificationVariable } from './valueMacros'

let clock: TestClock
let list: CListeObjets
let variableAssociee: CVariableBornee

/**
 * Computes the new object alone, so what its definition refers to must have been added before. The
 * window of 600 by 400 matters for results that depend on its edges, such as traces along a whole
 * line.
 */
const add = <T extends CElementBase>(
  type: ClassOf<T>,
  definition: Parameters<typeof create<T>>[2],
): T => {
  const object = create(type, list, definition)
  list.add(object)
  list.recalcule([object], false, false, new WindowSize(600, 400))
  return object
}
/**
 * The formula is parsed against the list, so a name in it, as in 'n+0.1', has to belong to an
 * object that was added earlier.
 */
const value = (formula: string) => new CValeur(list, CalcParser.parse(formula, list))
/**
 * Assigns the properties directly and not through `donneValeur`, so a spy does not record it, and
 * the value may lie outside the bounds, as 5 does for a range from 0 to 1.
 */
const variable = (valeurMini: number, valeurMaxi: number, valeurPas: number, valeur = valeurMini) =>
  Object.assign(variableAssociee, { valeurMini, valeurMaxi, valeurPas, valeur })

/** The values that a variable or a point is given from now on. */
function given(element: CVariableBornee | CPointLieDroite | CPointLieCercle): number[] {
  // Filled as the calls come in. The spy keeps hold of this very array, so a test that starts
  // afresh must empty it with `length = 0` and not replace it.
  const values: number[] = []
  const name = element instanceof CVariableBornee ? 'donneValeur' : 'donneAbscisse'
  const holder = element as unknown as Record<string, (value: number) => void>
  // Fetched before the spy takes the name over; looked up inside the spy, it would be the spy
  // itself, and the call would never end.
  const give = holder[name]
  // Records the argument, then passes it on, so the element still gets its value and the list
  // holds what was handed over, whether or not the element keeps it.
  vi.spyOn(holder, name).mockImplementation(value => {
    values.push(value)
    give.call(element, value)
  })
  return values
}

// The spies of `given` sit on single objects, so with a new figure and variable none of them
// reaches the next test.
beforeEach(() => {
  clock = new TestClock()
  list = new CKorvantixDoc('fig').listePr
  variableAssociee = add(CVariableBornee, { nomCalcul: 'n' })
})

// Five points over 0 to 1 make steps of 1 / (5 - 1) = 0.25. A cyclic run from 0.3 gives 0.55 and
// 0.8, and as 1.05 is past the end it goes on at 0. Without a cycle the run turns round and gives
// each end twice. One pass begins at an end of the range, not at 0.3; with `retourDepart` off its
// last value is given once more in place of the start value.
test.each([
  // From where it is, and over the end; the last value is the return.
  [{ animationCyclique: true }, 0.3, [0.3, 0.55, 0.8, 0, 0.25, 0.5, 0.75, 1, 0, 0.3]],
  [{ nombrePointsPourAnimation: 3 }, 0, [0, 0.5, 1, 1, 0.5, 0, 0, 0.5, 1, 0]],
  [
    { animationCyclique: true, inverserSens: true },
    0.5,
    [0.5, 0.25, 0, 1, 0.75, 0.5, 0.25, 0, 1, 0.5],
  ],
  [{ unCycle: true }, 0.3, [0, 0.25, 0.5, 0.75, 1, 0.3]],
  [{ unCycle: true, inverserSens: true, retourDepart: false }, 0.3, [1, 0.75, 0.5, 0.25, 0, 0]],
  // No way to take a step
  [{ nombrePointsPourAnimation: 0, unCycle: true }, 0.3, [0, 1, 0.3]],
])('an animation %j from %d', (settings, start, expected) => {
  variable(0, 1, 0.1, start)
  const values = given(variableAssociee)
  const nombrePointsPourAnimation = 5
  pressSurMacro(
    add(CMacroAnimationParVar, { nombrePointsPourAnimation, ...settings, variableAssociee }),
  )
  // The first value comes one period after the press, so nine periods give nine values and the
  // return is the tenth. A single pass is over by then, and the press that follows finds nothing
  // to end.
  clock.advance(9 * 50)
  pressAilleurs(list)
  expect(values).toEqual(expected)
  expect([clock.running, list.macroEnCours]).toEqual([0, null])
})

test.each([
  // After each period; with a return the last value is seen as long as the others.
  [true, [0, 1, 2, 0]],
  [false, [0, 1, 2, 2]],
])('one pass of an animation that goes back in the end (%s)', (retourDepart, expected) => {
  // The values 0, 1 and 2 come at 50, 100 and 150 ms, and the run ends at 200 ms. If it ended
  // together with the last step, the return would hide the 2 at once.
  variable(0, 2, 1)
  const settings = { nombrePointsPourAnimation: 3, unCycle: true, retourDepart }
  pressSurMacro(add(CMacroAnimationParVar, { variableAssociee, ...settings }))
  const seen = expected.map(() => {
    clock.advance(50)
    return variableAssociee.valeur
  })
  expect([seen, clock.running]).toEqual([expected, 0])
})

test('an animation ends with its time, and only then', () => {
  variable(0, 1, 0.1)
  const animation = add(CMacroAnimationParVar, { variableAssociee, dureeAnimation: 30 })
  pressSurMacro(animation)
  // Has no effect, as this run has a duration; the timer still counted below shows it.
  pressAilleurs(list)
  // A duration of 30 makes 3000 ms. The run is still on at that moment; the step due at 3050 ms
  // ends it and brings the variable back to 0.
  clock.advance(3000)
  expect(clock.running).toBe(1)
  clock.advance(50)
  expect([clock.running, variableAssociee.valeur]).toEqual([0, 0])
})

test('with traces a run begins at the end of the range, and any press ends its one pass', () => {
  variable(0, 1, 0.1, 0.4)
  const values = given(variableAssociee)
  const settings = { variableAssociee, nombrePointsPourAnimation: 3, unCycle: true }
  // A duration of 1 is 100 ms, less than three steps of 50 ms take, yet 0, 0.5 and 1 all come: it
  // does not cut a single pass short. The second run gets one value, 0, before the press beside it
  // brings back 0.4.
  const animation = add(CMacroAnimAvecTraceParVar, { ...settings, dureeAnimation: 1 })
  pressSurMacro(animation)
  clock.advance(1000)
  pressSurMacro(animation)
  clock.advance(50)
  pressAilleurs(list)
  expect(values).toEqual([0, 0.5, 1, 0.4, 0, 0.4])
})

test('a point goes along its line and back; where there is no way it stays', () => {
  const [point1, point2] = [0, 100].map(x => add(CPointBase, { x: 100 + x, y: 50 }))
  const segment = add(CSegment, { point1, point2 })
  // The segment goes from x = 100 to x = 200, so abscissa 0.2 is x = 120, where the point has to
  // stand again after the pass.
  const point = add(CPointLieDroite, { droiteLiee: segment, abscisse: 0.2 })
  const animation = add(CMacroAnimationPointLie, {
    pointLieAssocie: point,
    nombrePointsPourAnimation: 3,
    unCycle: true,
  })
  const values = given(point)
  pressSurMacro(animation)
  clock.advance(1000)
  expect([values, point.x]).toEqual([[0, 0.5, 1, 0.2], 120])
})

test('traces of a point on a line begin at one edge of the window, and end at the other', () => {
  const [a, b] = [100, 200].map(x => add(CPointBase, { x, y: 50 }))
  // On this line abscissa k is x = 100 + 100 * k: the window edges 0 and 600 are k = -1 and k = 5,
  // and the start at 0.5 is x = 150.
  const point = add(CPointLieDroite, { droiteLiee: add(CDroiteAB, { a, b }), abscisse: 0.5 })
  const values = given(point)
  pressSurMacro(add(CMacroTraceAuto, { pointLieAssocie: point, nombrePointsPourTrace: 3 }))
  expect(values.map(x => 100 + 100 * x)).toEqual([0, 300, 600, 150])
})

test('a file saved while a corner of a polygon moves has the points on its sides in their places', () => {
  const [a, b, o] = [100, 500, 300].map(x => add(CPointBase, { x, y: 300 }))
  // As c is a corner of the polygon, moving it round the circle also moves the sides that the last
  // point is linked to.
  const c = add(CPointLieCercle, { cercleLie: add(CCercleOA, { o, a }), abscisse: 1 })
  const ligneLiee = add(CPolygone, { colPoints: [a, b, c, a] })
  add(CPointLieLigne, { ligneLiee, abscisse: 0.3 })
  const settings = { pointLieAssocie: c, frequenceAnimationMacro: 50 }
  // Both are added before the first code is taken, because they are saved too and would change it.
  const macros = [add(CMacroAnimationPointLie, settings), add(CMacroTraceAuto, settings)]
  const code = () => list.documentProprietaire?.getBase64Code()
  const start = code()
  for (const macro of macros) {
    pressSurMacro(macro)
    clock.advance(500)
    // Taken in mid-run: the code has to be that of the figure at rest, and the timer must still be
    // there after the save.
    expect([clock.running, code()]).toEqual([1, start])
    pressSurMacro(macro)
    expect(code()).toBe(start)
  }
})

test('a point that was on its way while the figure was zoomed comes back to its place', () => {
  // The vertex a lies at y = 201 and the other two at y = 200, so the three are not on one line.
  const [b, a, c] = [100, 0, -100].map((x, k) => add(CPointBase, { x: 300 + x, y: 200 + (k % 2) }))
  const droiteLiee = add(CBissectrice, { a, b, c })
  const pointLieAssocie = add(CPointLieDroite, { droiteLiee, abscisse: 300 })
  const animation = add(CMacroAnimationPointLie, { pointLieAssocie, unCycle: true })
  pressSurMacro(animation)
  clock.advance(100)
  // Comes while the point is away from its start. The abscissa to return to is kept from before
  // the zoom, so it has to grow with the figure: 300 * 2 = 600.
  list.zoom(300, 200, 2)
  clock.advance(10_000)
  expect([clock.running, pointLieAssocie.abscisse]).toEqual([0, 600])
})

test('what runs by itself takes a step as often as was chosen', () => {
  variable(0, 99, 1)
  const [point1, point2] = [100, 200].map(x => add(CPointBase, { x, y: 50 }))
  const droiteLiee = add(CSegment, { point1, point2 })
  const pointLieAssocie = add(CPointLieDroite, { droiteLiee })
  const steps = [given(variableAssociee), given(pointLieAssocie)]
  const wrong = macroClasses.flatMap(type => {
    const times = ['frequenceAnimationMacro', 'frequenceAnimation']
    // The period goes by one of two names, so a new object of the class is asked which one it has;
    // a class with neither is passed over.
    const time = times.find(name => name in new (type as ClassOf<CMacro>)(list))
    return [100, 250].flatMap(period => {
      if (time === undefined) return []
      // Given both a variable and a point, whichever of them the class moves; the steps of the two
      // are counted together.
      const moves: object = { variableAssociee, pointLieAssocie, [time]: period }
      const macro = add(type as ClassOf<CMacro>, moves)
      for (const values of steps) values.length = 0
      pressSurMacro(macro)
      clock.advance(1000)
      // Counted before the second press, since ending the run may hand over one more value. In
      // 1000 ms a period of 100 makes 10 steps and one of 250 makes 4.
      const taken = steps.flat().length
      pressSurMacro(macro)
      return taken === 1000 / period ? [] : [`${type.className}: ${taken} steps of ${period} ms`]
    })
  })
  expect(wrong).toEqual([])
})

test.each([0, 50])(
  'one trace at each quarter of a circle, every %d ms',
  frequenceAnimationMacro => {
    const [o, a] = [100, 150].map(x => add(CPointBase, { x, y: 100 }))
    const circle = add(CCercleOA, { o, a })
    const point = add(CPointLieCercle, { cercleLie: circle, abscisse: 1 })
    const settings = { frequenceAnimationMacro, nombrePointsPourTrace: 4, listeAssociee: [point] }
    const values = given(point)
    pressSurMacro(add(CMacroTraceAuto, { pointLieAssocie: point, ...settings }))
    clock.advance(1000)
    const start = circle.abscisseMinimale()
    // Takes the return to the start off the list, which leaves the traces alone. Their distance
    // from the smallest abscissa is then turned into quarter turns: 0, 1, 2 and 3, with none at 4,
    // where the first one already is.
    expect(values.pop()).toBe(1)
    expect(values.map(x => ((x - start) * 2) / Math.PI)).toEqual([0, 1, 2, 3])
  },
)

/**
 * Too small to count beside 1: in floating point 1 + 1e-17 is 1 again, so adding this step would
 * never move the variable.
 */
const tiny = 1e-17
// Steps of 0.3 reach 0.9, and a run on a timer then adds the bound 1. Adding 0.1 three times gives
// a little more than 0.3, yet 0.3 must not be lost. A step of zero, below zero or too small to
// count leaves the first value, and bounds in the wrong order leave none at once and only the
// upper bound on a timer.
test.each([
  // Bounds and step of the variable; its values all at once, and what comes after them on a timer
  [[0, 1, 0.25], [0, 0.25, 0.5, 0.75, 1], []],
  [[0, 1, 0.3], [0, 0.3, 0.6, 0.9], [1]],
  [[0, 0.3, 0.1], [0, 0.1, 0.2, 0.3], []],
  [[0, 1, 0], [0], [1]],
  [[0, 1, -1], [0], [1]],
  [[1, 2, tiny], [1], [2]],
  [[1, 0, 1], [], [0]],
])('a variable with %j takes the values %j', ([min, max, step], all, rest) => {
  variable(min, max, step, 5)
  const listeAssociee = [variableAssociee]
  const values = given(variableAssociee)
  const taken = (macro: CMacroTraceAutoParVariable | CMacroBoucleAvecAnimation) => {
    values.length = 0
    pressSurMacro(macro)
    clock.advance(1000)
    expect([clock.running, list.macroEnCours]).toEqual([0, null])
    // A copy, because the next run empties the array that the spy fills.
    return [...values]
  }
  const trace = { variableAssociee, listeAssociee }
  // A trace ends by giving back the 5 the variable stood at; the loops further down leave it where
  // they stop, so they have no such entry.
  expect(taken(add(CMacroTraceAutoParVariable, trace))).toEqual([...all, 5])
  const timed = { ...trace, frequenceAnimationMacro: 10 }
  expect(taken(add(CMacroTraceAutoParVariable, timed))).toEqual([...all, ...rest, 5])
  for (const animationVisible of [true, false]) {
    expect(taken(add(CMacroBoucleAvecAnimation, { variableAssociee, animationVisible }))).toEqual(
      all,
    )
  }
})

test('whatever leads a variable through its range, it takes the numbers that it shows', () => {
  // Each is one whole number divided by 10, the nearest number to the decimal shown. Adding 0.1
  // again and again would drift away from these, and `toEqual` allows no difference.
  const tenths = Array.from({ length: 21 }, (_, k) => (k - 10) / 10)
  variable(-1, 1, 0.1)
  const values = given(variableAssociee)
  const taken = (act: () => unknown) => {
    values.length = 0
    act()
    // Cuts off the value that a run gives back after its 21 steps.
    return values.slice(0, tenths.length)
  }
  // Gives a function back, so that the run starts inside `taken`, after the list was emptied.
  const run = (macro: CMacro) => () => {
    pressSurMacro(macro)
    clock.advance(10_000)
  }
  const settings = { variableAssociee, nombrePointsPourAnimation: 21, unCycle: true }
  expect(taken(run(add(CMacroAnimationParVar, settings)))).toEqual(tenths)
  expect(taken(run(add(CMacroTraceAutoParVariable, { variableAssociee })))).toEqual(tenths)
  const more = add(CMacroAffectationValeurVariable, {
    variableAssociee,
    valeurAssociee: value('n+0.1'),
  })
  // The variable is back at -1, so 20 presses lead from -0.9 to 1. The last press asks for 1.1,
  // which is over the bound, and hands nothing over.
  expect(taken(() => tenths.forEach(run(more)))).toEqual(tenths.slice(1))
  const pointATracer = add(CPointBase, {})
  const locus = { variableGeneratrice: variableAssociee, pointATracer, nombreDePoints: 21 }
  // No press is needed here: computing the locus as it is added leads the variable through the
  // range.
  expect(taken(() => add(CLieuDiscretParVariable, locus))).toEqual(tenths)
})

test.each([true, false])('a loop adds up, step by step or not (%s)', animationVisible => {
  const sum = add(CVariableBornee, { nomCalcul: 's', valeurMaxi: 1000 })
  const square = add(CCalcul, { nomCalcul: 'c', chaineCalcul: 'n*n' })
  const shown = add(CCalcul, { nomCalcul: 'd', chaineCalcul: 's+1' })
  const give = (variableAssociee: CVariableBornee, formula: string) =>
    add(CMacroAffectationValeurVariable, { variableAssociee, valeurAssociee: value(formula) })
  const bounds = { valMin: value('1'), valMax: value('4'), valPas: value('1'), valAct: value('1') }
  const before = [give(sum, '0'), add(CMacroModificationVariable, { variableAssociee, ...bounds })]
  // Before the loop s becomes 0 and n gets the range 1 to 4. Then s takes s + c at the end of each
  // step, which only adds up to 1 + 4 + 9 + 16 = 30 if c is computed anew for each n.
  const loop = add(CMacroBoucleAvecTrace, {
    animationVisible,
    variableAssociee,
    macroAvantBoucles: add(CMacroSuiteMacros, { listeAssociee: before }),
    macroFinBoucle: give(sum, 's+c'),
  })
  // The second run gives 30 again and not 60, because the macros before the loop reset s.
  for (let times = 0; times < 2; times++) {
    pressSurMacro(loop)
    clock.advance(1000)
    expect([sum.valeur, shown.rendValeur(), square.rendValeur()]).toEqual([30, 31, 16])
  }
  expect(variableAssociee.valeur).toBe(4)
})

test('formulas follow what the macros of a loop set, up to its bound', () => {
  variable(1, 5, 1)
  const [s, t] = ['s', 't'].map(nomCalcul => add(CVariableBornee, { nomCalcul, valeurMaxi: 20 }))
  add(CCalcul, { nomCalcul: 'd', chaineCalcul: '2*s' })
  const give = (variableAssociee: CVariableBornee, formula: string) =>
    add(CMacroAffectationValeurVariable, { variableAssociee, valeurAssociee: value(formula) })
  const run = (macroFinBoucle: CMacro) => {
    pressSurMacro(
      add(CMacroBoucleAvecAnimation, {
        animationVisible: false,
        variableAssociee,
        macroAvantBoucles: give(s, '1'),
        macroFinBoucle,
      }),
    )
    return [s.valeur, t.valeur]
  }
  // From 1, s doubles to 2, 4, 8 and 16; the fifth step asks for 32, over the bound of 20, and
  // leaves 16. With the bound at 100 the next run gets to 32.
  expect(run(give(s, 'd'))).toEqual([16, 0])
  s.valeurMaxi = 100
  expect(run(give(s, 'd'))).toEqual([32, 0])
  expect(run(add(CMacroSuiteMacros, { listeAssociee: [give(s, 'd'), give(t, 'd+1')] }))).toEqual([
    ...[32, 65],
  ])
})

test('work that never ends leaves the page its time, and ends at a press on its button', () => {
  variable(0, 1e9, 1, 7)
  // Makes the work cost time on the test clock, so a press does a first part and returns long
  // before 1e9 is reached.
  clock.cost = 1
  for (const macro of [
    add(CMacroTraceAutoParVariable, { variableAssociee }),
    add(CMacroBoucleAvecAnimation, { variableAssociee, animationVisible: false }),
  ]) {
    pressSurMacro(macro)
    // How far the press itself got; the rest must go on from the timer, and the second press finds
    // the macro still running and ends it.
    const reached = variableAssociee.valeur
    clock.advance(100)
    expect(variableAssociee.valeur).toBeGreaterThan(reached)
    pressSurMacro(macro)
    expect([clock.running, list.macroEnCours]).toEqual([0, null])
  }
})

test('a loop whose variable has gone ends at once', () => {
  // The definition names no variable. The clock is not advanced, so the end has to come within the
  // press.
  pressSurMacro(add(CMacroBoucleAvecAnimation, {}))
  expect(list.macroEnCours).toBeNull()
})
