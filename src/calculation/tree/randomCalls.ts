import { CalcNatures } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { COb } from '../../kernel/model/COb'
import type { CCalculAncetre, CValDyn } from '../objects/CValDyn'
import type { CSuiteRec } from '../objects/sequences'
import type { CCb } from './CCb'
import { estTest, NodeCodes, Operators } from './codes'
import { formulasOf } from './formulasOf'
import type { CFonction } from './functions1'
import type { CVariableFormelle } from './leaves'
import type { COperation } from './operators'
import { inCall, joined, presentCall } from './randomDraws'
import { remembered } from './remembered'

/** What a function makes of random numbers: nothing, a throw for each call, or one curve for all. */
export type Chance = 'none' | 'throws' | 'curve'

const isRandom = (formula: CCb): boolean =>
  formula.randomNumbers().length > 0 ||
  formula.objetsUtilises().some(({ chance }) => chance !== 'none')

const isWholePart = (formula: CCb): boolean =>
  formula.nature() === NodeCodes.natFonction && (formula as CFonction).opef === 'intgr'

const operatorOf = (formula: CCb): number | null =>
  formula.nature() === NodeCodes.natOperation ? (formula as COperation).ope : null

/** An equation is none: it has the same coefficients for all that ask, as a line. */
const isTest = (formula: CCb): boolean => {
  const ope = operatorOf(formula)
  return ope !== null && estTest(ope) && ope !== Operators.Egalite
}

const isRandomNumber = (formula: CCb): boolean => formula.randomNumbers()[0] === formula

/** Whether a random number itself counts, not only its whole part. */
const countsAsDrawn: (formula: CCb) => boolean = remembered(formula => {
  if (isWholePart(formula)) return false
  const body = formula.calledFunction()?.calcul ?? []
  return isRandomNumber(formula) || [formula.operandes(), body].flat().some(f => countsAsDrawn(f))
})

/** `int(6*rand(0))` is a die, `rand(0)<p` a coin; `x<int(6*rand(0))` only looks at a die. */
const isThrow = (formula: CCb): boolean =>
  (isWholePart(formula) && isRandom(formula)) || (isTest(formula) && countsAsDrawn(formula))

type AboutVariable = (formula: CCb, variable?: number) => boolean

/** Whether a variable counts in a formula beside some parts of it; `rand(x)` makes nothing of `x`. */
function countsBeside(isLeftOut: (part: CCb) => boolean): AboutVariable {
  const counts: AboutVariable = remembered((formula, variable) => {
    if (formula.nature() === NodeCodes.natVariableFormelle)
      return (formula as CVariableFormelle).indvar === variable
    if (isRandomNumber(formula) || isLeftOut(formula)) return false
    const body = formula.calledFunction()?.calcul ?? null
    return formula
      .operandes()
      .some((operande, k) => counts(operande, variable) && (body === null || counts(body, k)))
  })
  return counts
}

const counts = countsBeside(() => false)
const countsBesideThrows = countsBeside(isThrow)

/** Whether a variable says how far random numbers go: it does in `n*rand(0)`, not in `(n+rand(0))/2`. */
function spreads(formula: CCb, variable: number): boolean {
  const hasBoth = (part: CCb) => countsAsDrawn(part) && counts(part, variable)
  const parts = formula.operandes().filter(hasBoth)
  if (parts.length > 0) return parts.some(part => spreads(part, variable))
  const ope = operatorOf(formula)
  return ope !== Operators.Plus && ope !== Operators.Moin && hasBoth(formula)
}

/** Whether a variable says how many sides a die has. */
const setsSides: AboutVariable = remembered((formula, variable) => {
  const operandes = formula.operandes()
  if (isWholePart(formula)) return spreads(operandes[0], variable)
  const body = formula.calledFunction()?.calcul ?? null
  return operandes.some(
    (operande, k) =>
      setsSides(operande, variable) ||
      (body !== null && counts(operande, variable) && setsSides(body, k)),
  )
})

/**
 * `int(6*rand(0))+1` and `int(2*n*rand(0))-n` are dice; `int(5*rand(0))*x+1` is a line, whose points,
 * tangents and values must fit. The formula alone tells, or drawing a curve would change its function.
 */
export function chanceOf(formula: CCb, variables: number): Chance {
  if (!isRandom(formula)) return 'none'
  const isCurve = variables === 1 && countsBesideThrows(formula) && !setsSides(formula)
  return isCurve ? 'curve' : 'throws'
}

/** Who calls a function, which one, and whether each call is a throw of its own. */
type Call = readonly [caller: COb, f: CCalculAncetre, isThrow: boolean]

function* callsIn(formula: CCb): Generator<Call> {
  if (formula.objetsUtilises().length === 0) return
  const f = formula.calledFunction()
  if (f !== null) yield [formula, f, f.chance === 'throws']
  for (const operande of formula.operandes()) yield* callsIn(operande)
}

/**
 * The calls in each formula of an object. Sequences call their function themselves: two random walks by
 * one function are not the same.
 */
function callsOf(object: CElementBase): readonly (readonly Call[])[] {
  const calls = [...formulasOf(object)].map(formula => [...callsIn(formula)])
  if (!object.estDeNatureCalcul(CalcNatures.NTteSuiteRec)) return calls
  return [[[object, (object as unknown as CSuiteRec).fonctionAssociee, true]], ...calls]
}

/**
 * Numbers that tell the calls of random functions in a list apart. They are not stored, and must be the
 * same when the figure is opened again, whatever else has come or gone: they follow from the name of the
 * object that calls and the place of the call in its formulas. Objects without a name in formulas, such
 * as points, are told apart by their order among those that call the same function.
 */
class Calls {
  /** Stays as it is while the list only grows at its end. */
  private readonly origin: number
  /** How many objects have been looked at. */
  private count = 0
  private readonly numbers = new Map<COb, number>()
  /** The call that sees a function, or a random number in it, before all others. */
  readonly firsts = new Map<COb, number>()
  /** How many objects of a name call a function. */
  private readonly namesakes = new Map<COb, Map<string, number>>()

  constructor({ col, revision }: CListeObjets) {
    this.origin = revision - col.length
  }

  /** The number of a call within another one; all that ask a curve see the same. */
  numberOf(caller: COb, isThrow: boolean, outer: number): number {
    return isThrow ? joined(outer, this.numbers.get(caller) ?? 0) : 0
  }

  /** Looks at the objects that are new; false where others have changed. */
  suit({ col, revision }: CListeObjets): boolean {
    if (revision - col.length !== this.origin) return false
    while (this.count < col.length) this.add(col[this.count++])
    return true
  }

  /** Whether a call of both has another number now. */
  differsFrom({ numbers }: Calls): boolean {
    return [...this.numbers].some(([caller, number]) => (numbers.get(caller) ?? number) !== number)
  }

  private add(object: CElementBase): void {
    const formulas = callsOf(object)
    const starts = new Map<COb, number>()
    for (const [i, calls] of formulas.entries())
      for (const [k, [caller, f, isThrow]] of calls.entries()) {
        if (!isThrow) continue
        const start = starts.get(f) ?? this.startOf(object, f)
        starts.set(f, start)
        // A coordinate has its numbers whatever the other one calls.
        this.numbers.set(caller, joined(start, i + k * formulas.length))
      }
    // A function is not worked out before another object calls it.
    if (object.estDeNatureCalcul(CalcNatures.NTteFoncRouC)) return
    for (const call of formulas.flat()) this.noteFirst(call, 0)
  }

  /** What the numbers of an object's calls of a function begin with. */
  private startOf(object: CElementBase, f: COb): number {
    const name = object.getNom() || object.className
    const known = this.namesakes.get(f) ?? new Map<string, number>()
    const namesake = known.get(name) ?? 0
    this.namesakes.set(f, known.set(name, namesake + 1))
    return [...name].reduce((sum, c) => joined(sum, c.charCodeAt(0)), namesake)
  }

  private noteFirst([caller, f, isThrow]: Call, outer: number): void {
    const { firsts } = this
    if (f.chance === 'none' || f.calcul === null || firsts.has(f)) return
    const number = this.numberOf(caller, isThrow, outer)
    for (const one of [f, ...f.calcul.randomNumbers()])
      if (!firsts.has(one)) firsts.set(one, number)
    for (const call of callsIn(f.calcul)) this.noteFirst(call, number)
  }
}

const known = new WeakMap<CListeObjets, Calls>()

function callsInList(list: CListeObjets): Calls {
  let calls = known.get(list)
  if (!calls?.suit(list)) {
    calls = new Calls(list)
    calls.suit(list)
    known.set(list, calls)
  }
  return calls
}

/**
 * Works out the call of a function. Whoever calls one that throws has random values of its own, until the
 * figure draws anew.
 */
export function byChance<T>(
  caller: COb,
  { chance }: CValDyn,
  compute: () => T,
  isThrow = chance === 'throws',
): T {
  if (chance === 'none') return compute()
  const calls = callsInList(caller.listeProprietaire)
  return inCall(calls.numberOf(caller, isThrow, presentCall()), compute)
}

/** The first call that sees a random number: files have what that makes of it. */
export const firstCall = (drawn: CCb): number =>
  callsInList(drawn.listeProprietaire).firsts.get(drawn) ?? 0

/**
 * Whether objects that are there throw otherwise since the last computing: those that have another name,
 * or another place among their like.
 */
export function throwsAnew(list: CListeObjets): boolean {
  const before = known.get(list)
  return before !== undefined && callsInList(list).differsFrom(before)
}
