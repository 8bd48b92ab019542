/*
 * Follows macros from start to end: how a sequence passes from step to step, what a press or a
 * stop does to it, what runs when a figure is opened, and which steps are refused. The tests share
 * three points, whose visibility `seen` turns into a short text, and a variable n that increments
 * count up, so the two together tell which steps have been done. Presses come through
 * `pressSurMacro` for a button and `press` for anywhere else, where a waiting macro is served
 * first. Timers move with the test clock, and `clock.running` must be 0 once all has ended.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CalcParser } from '../../calculation/language/CalcParser'
import { CCalcul, CFonc } from '../../calculation/objects/CCalcul'
import { CValeur } from '../../calculation/objects/CValeur'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { BinaryInputStream } from '../../kernel/base/stream'
import { setBaseTexts } from '../../kernel/base/texts'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import fr from '../../texts/base/fr'
import { CPointBase } from '../geometry/points'
import '../registerAll'
import { CMacroAnimationParVar } from './animations'
import type { CMacro } from './CMacro'
import { executeDemarrage, executeMacro, pressAilleurs, pressAttendu, pressSurMacro } from './press'
import { CMacroPause, CMacroSuiteMacros } from './sequence'
import { CMacroApparition, CMacroClignotement, CMacroDisparition } from './showMacros'
import { TestClock } from './testClock'
import {
  CMacroAffectationValeurVariable,
  CMacroIncrementationVariable,
  CMacroModificationVariable,
} from './valueMacros'

let clock: TestClock
let list: CListeObjets
let points: CPointBase[]
let n: CVariableBornee

/**
 * Positions the new object at once, so whatever it refers to must be in the list already.
 */
const add = <T extends CElementBase>(
  type: ClassOf<T>,
  definition: Parameters<typeof create<T>>[2],
): T => {
  const object = create(type, list, definition)
  list.add(object)
  object.positionne(false, list.documentProprietaire?.dimf as never)
  return object
}
const sequence = (...listeAssociee: CMacro[]) => add(CMacroSuiteMacros, { listeAssociee })
const increment = () => add(CMacroIncrementationVariable, { variableAssociee: n })
/**
 * A hidden point is a dash, so 'A--' means that only A is shown.
 */
const seen = () => points.map(({ nom, masque }) => (masque ? '-' : nom)).join('')
/** A press anywhere but on a button. */
const press = () => pressAttendu(list) || pressAilleurs(list)

beforeEach(() => {
  clock = new TestClock()
  list = new CKorvantixDoc('fig').listePr
  // Added before n, so the points are 0 to 2 in the list and n is 3; the test that reads a saved
  // figure finds them by these places.
  points = ['A', 'B', 'C'].map(nom => add(CPointBase, { nom }))
  n = add(CVariableBornee, { nomCalcul: 'n' })
})

test('all that call a function see what it has drawn, also when it draws for a step of one of them', () => {
  setBaseTexts(fr)
  const dimf = list.documentProprietaire?.dimf as never
  const calcul = (nomCalcul: string, chaineCalcul: string) =>
    add(CCalcul, { nomCalcul, chaineCalcul })
  // The term 0*x keeps the argument out of the result, so calls with 1 and with 2 must agree if
  // they use the same draw. In b, 0*n does the same for n, but makes the formula depend on it.
  add(CFonc, { nomCalcul: 'f', chaineCalcul: 'rand(0)+0*x' })
  const calls = [calcul('a', 'f(1)'), calcul('b', 'f(2)+0*n'), calcul('c', 'f(1)')]
  // The first way draws for the whole figure, the second only through b, which n affects.
  // Positioning again with false must keep the values in both cases.
  const drawn = [() => list.positionne(true, dimf), () => pressSurMacro(increment())].map(draw => {
    draw()
    const values = calls.map(({ valeur }) => valeur)
    list.positionne(false, dimf)
    expect(calls.map(({ valeur }) => valeur)).toEqual(values)
    return new Set(values)
  })
  expect(drawn.map(({ size }) => size)).toEqual([1, 1])
  expect(drawn[0]).not.toEqual(drawn[1])
})

test('a sequence hands over to what acts at once, on a timer, at a press, or is one itself', () => {
  const hide = add(CMacroDisparition, { listeAssociee: points })
  const show = add(CMacroApparition, { listeAssociee: points, clicPourObjetSuivant: true })
  // Lasts 2 s and goes on by itself, while the pause of 0 waits for a press.
  const inner = sequence(increment(), add(CMacroPause, { dureePause: 2 }), increment())
  const wait = add(CMacroPause, { dureePause: 0 })
  const all = sequence(hide, inner, wait, show, inner, inner)
  pressSurMacro(all)
  expect([seen(), n.valeur]).toEqual(['---', 1])
  // Falls into the timed pause and changes nothing: n is still 1 after 1900 ms, and 2 once the two
  // seconds are over.
  press()
  clock.advance(1900)
  expect(n.valeur).toBe(1)
  clock.advance(200)
  expect([n.valeur, clock.running, all.macroEnCours()]).toEqual([2, 0, wait])
  press()
  expect(seen()).toBe('A--')
  // With B shown by hand, the next press passes over it and shows C. Nothing is left to show then,
  // so the same press starts `inner`, and n becomes 3.
  points[1].montre()
  press()
  expect([seen(), n.valeur]).toEqual(['ABC', 3])
  // A press on the button goes on to the next step.
  pressSurMacro(all)
  // The press ends the pause inside `inner`: its second increment makes 4, and the next `inner`
  // starts with 5 and pauses in turn.
  expect(n.valeur).toBe(5)
  clock.advance(3000)
  expect([n.valeur, list.macroEnCours, all.executionEnCours, clock.running]).toEqual([
    6,
    null,
    false,
    0,
  ])
})

test('steps that take long let the page answer, and a press between them ends the sequence', () => {
  const inner = sequence(increment(), increment())
  const all = sequence(inner, increment(), increment())
  // One step now takes so long that the sequence hands the time back after it: the press makes one
  // increment, and the other three follow on the timer.
  clock.cost = 60
  pressSurMacro(all)
  expect(n.valeur).toBe(1)
  clock.advance(10_000)
  expect([n.valeur, list.macroEnCours, clock.running]).toEqual([4, null, 0])
  for (const stop of [() => pressSurMacro(inner), () => list.arreteMacros()]) {
    n.donneValeur(0)
    pressSurMacro(inner)
    // Comes between two steps, when no step is active that could be ended, so the whole sequence
    // stops and n stays at 1.
    stop()
    clock.advance(10_000)
    expect([n.valeur, list.macroEnCours, clock.running]).toEqual([1, null, 0])
  }
})

test('what cannot run when its turn comes ends a sequence', () => {
  n.valeurMaxi = 1
  const blink = add(CMacroClignotement, { listeAssociee: points, dureeAnimation: 10 })
  const all = sequence(increment(), increment(), blink)
  pressSurMacro(all)
  // The first increment reaches the bound of 1, and the second has no room left. The sequence ends
  // there, without going on to the blinking.
  expect([n.valeur, list.macroEnCours, clock.running]).toEqual([1, null, 0])
  pressSurMacro(all)
  expect([list.macroEnCours, clock.running]).toEqual([null, 0])
})

test('a macro that was part of a sequence ends by itself when started alone', () => {
  const blink = add(CMacroClignotement, { intitule: 'blink', listeAssociee: points })
  const all = sequence(blink, increment())
  pressSurMacro(all)
  // Unlike a press on a button, this starts a macro while another one runs; the sequence gives
  // way, and only the timer of the blinking is left.
  expect(executeMacro(list, 'blink')).toBe(true)
  expect([all.executionEnCours, clock.running]).toEqual([false, 1])
  // Ignored, because a button starts its macro only while none is running. The press after it ends
  // the blinking, and n at 0 shows that the old sequence does not go on.
  pressSurMacro(increment())
  press()
  expect([n.valeur, list.macroEnCours, clock.running]).toEqual([0, null, 0])
  expect(executeMacro(list, 'other')).toBe(false)
})

test('stopping ends all that runs, without the next step', () => {
  const blinks = [1, 2].map(() => add(CMacroClignotement, { listeAssociee: points }))
  const wait = add(CMacroPause, { dureePause: 0 })
  list.macroDemarrage = sequence(...blinks, wait, sequence(increment()))
  // The steps are started one after the other without waiting for each other, also those of the
  // inner sequence: both blinks run, and the increment is done already.
  executeDemarrage(list)
  expect([clock.running, n.valeur]).toEqual([2, 1])
  clock.advance(600)
  expect(seen()).toBe('---')
  list.arreteMacros()
  // Stopping also shows the points again that the blinking had hidden.
  expect([clock.running, seen(), wait.executionEnCours]).toEqual([0, 'ABC', false])

  // Halts at the pause inside the inner sequence. Stopped there, neither increment follows; ended
  // by a press, both do, and n goes from 1 to 3.
  const all = sequence(sequence(wait, increment()), increment())
  pressSurMacro(all)
  list.arreteMacros()
  expect([n.valeur, all.executionEnCours, list.macroEnCours]).toEqual([1, false, null])
  pressSurMacro(all)
  press()
  expect(n.valeur).toBe(3)
})

test('a figure is saved as it is at rest, and what runs goes on', () => {
  const blink = add(CMacroClignotement, { listeAssociee: points })
  const move = add(CMacroAnimationParVar, { variableAssociee: n, nombrePointsPourAnimation: 11 })
  list.macroDemarrage = sequence(blink, move)
  executeDemarrage(list)
  clock.advance(600)
  // The animation gives 0 at 50 ms and 10 at 550 ms, and at the turn it gives 10 once more, at 600
  // ms.
  expect([seen(), n.valeur]).toEqual(['---', 10])
  const again = new CKorvantixDoc('fig')
  again.read(new BinaryInputStream(list.documentProprietaire?.getBytes() as Uint8Array))
  const read = again.listePr.col as CPointBase[]
  expect(read.slice(0, 3).map(point => point.masque)).toEqual([false, false, false])
  expect((again.listePr.col[3] as CVariableBornee).valeur).toBe(0)
  // Saving puts the state at rest into the file but leaves the live figure hidden, at 10 and with
  // both timers.
  expect([seen(), n.valeur, clock.running]).toEqual(['---', 10, 2])
})

test('a step that fails ends its macro, and the sequence goes on', () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const blink = add(CMacroClignotement, { listeAssociee: points })
  const all = sequence(blink, increment())
  pressSurMacro(all)
  // Put in place after the start, so it is the first hiding on the timer that fails. One call in
  // 5000 ms shows that the blinking is not tried again.
  const cache = vi.spyOn(points[0], 'cache').mockImplementation(() => {
    throw new Error('cannot be hidden')
  })
  clock.advance(5000)
  expect([cache.mock.calls.length, n.valeur, clock.running]).toEqual([1, 1, 0])
  expect(quiet).toHaveBeenCalledOnce()
  // The console outlives this test, unlike the points, so its spy has to be taken off.
  quiet.mockRestore()
})

test('a variable takes only values between its bounds, and bounds between which it has some', () => {
  setBaseTexts(fr)
  const value = (formula: string) => new CValeur(list, CalcParser.parse(formula, list))
  const given = ['3', '12', '0-1', '1/0'].map(formula => {
    const valeurAssociee = value(formula)
    pressSurMacro(add(CMacroAffectationValeurVariable, { valeurAssociee, variableAssociee: n }))
    return n.valeur
  })
  // Only 3 lies between 0 and 10; 12, -1 and a division by zero leave it as it is.
  expect(given).toEqual([3, 3, 3, 3])

  // From, to, by, and the value
  const rows = [
    ['9', '2', '3', '5'],
    ['2', '9', '8', '5'],
    ['2', '9', '3', '1'],
    ['2', '9', '3', '10'],
    ['2', '9', '3', '1/0'],
    ['2', '9', '3', '5'],
  ].map(formulas => {
    const [valMin, valMax, valPas, valAct] = formulas.map(value)
    const bounds = { valMin, valMax, valPas, valAct }
    pressSurMacro(add(CMacroModificationVariable, { ...bounds, variableAssociee: n }))
    return [n.valeurMini, n.valeurMaxi, n.valeurPas, n.valeur]
  })
  // The five refused rows have bounds in the wrong order, a step of 8 in a range of 7, a value
  // below or above the bounds, and one that does not exist. None of them changes even one of the
  // four numbers; the last row sets them all.
  expect(rows).toEqual([...Array(5).fill([0, 10, 1, 3]), [2, 9, 3, 5]])
})

test('sequences of sequences that would never end cannot run', () => {
  let all = sequence(increment(), increment())
  const runs = Array.from({ length: 40 }, () => {
    // Holds the same sequence twice, so each round doubles the steps while adding one object.
    // After 40 rounds there are 2^41 increments, too many to be counted one by one.
    all = sequence(all, all)
    return all.executionPossible()
  })
  // Round 11 has 2 * 2^12 = 8192 increments and is the last that may run; the next one, with
  // 16384, may not.
  expect(runs.lastIndexOf(true)).toBe(11)
  pressSurMacro(all)
  expect(n.valeur).toBe(0)
})
