import type { CElementBase } from '../kernel/model/CElementBase'
import { lineageOf } from '../kernel/model/record'

/** A class of the object model, abstract ones included. */
export interface ModelClass<T> {
  readonly className: string
  readonly prototype: T
}

type Rule<T, A extends readonly unknown[], R> = (object: T, ...args: A) => R

/** One question that the editor asks of every class, with a table of answers. */
export interface Operation<A extends readonly unknown[], R> {
  (object: CElementBase, ...args: A): R
  /** Lets a class, with those derived from it, answer in its own way. */
  for<C extends ModelClass<CElementBase>>(
    types: C | readonly C[],
    rule: Rule<C['prototype'], A, R>,
  ): void
  /** What the object would answer if its class, and those between, had no rule up to `type`. */
  above(type: ModelClass<CElementBase>, object: CElementBase, ...args: A): R
  /** The class whose rule answers for a class, "" where the default does. */
  answering(type: ModelClass<CElementBase>): string
}

/**
 * A question with one row for each class that has an answer of its own; the nearest class up the
 * chain answers for the others:
 *
 *     export const infoHist = operation<[], string>(() => '')
 *     infoHist.for(CMilieu, o => say`${o.nom} : ${T.Milieu} …`)
 *
 * A new class answers as its base until it has a row: where that is wrong nothing says so but the
 * test that holds each table against all classes.
 */
export function operation<A extends readonly unknown[], R>(
  otherwise: Rule<CElementBase, A, R>,
): Operation<A, R> {
  const rules = new Map<string, Rule<CElementBase, A, R>>()
  const nearest = (names: readonly string[]) => names.find(name => rules.has(name)) ?? ''
  /** The nearest class with a rule, by the class that was asked. */
  let known = new Map<object, string>()

  function answering(type: ModelClass<CElementBase>): string {
    let name = known.get(type)
    if (name === undefined) {
      name = nearest(lineageOf(type))
      known.set(type, name)
    }
    return name
  }
  const typeOf = (object: CElementBase) => object.constructor as unknown as ModelClass<CElementBase>
  const ask = (object: CElementBase, ...args: A) =>
    (rules.get(answering(typeOf(object))) ?? otherwise)(object, ...args)

  return Object.assign(ask, {
    answering,
    for<C extends ModelClass<CElementBase>>(
      types: C | readonly C[],
      rule: Rule<C['prototype'], A, R>,
    ): void {
      for (const type of [types].flat() as C[]) {
        if (!Object.hasOwn(type, 'className'))
          throw new Error(`a class derived from ${type.className} has no class name`)
        rules.set(type.className, rule as unknown as Rule<CElementBase, A, R>)
      }
      known = new Map()
    },
    above(type: ModelClass<CElementBase>, object: CElementBase, ...args: A): R {
      const names = lineageOf(typeOf(object))
      const name = nearest(names.slice(names.indexOf(type.className) + 1))
      return (rules.get(name) ?? otherwise)(object, ...args)
    },
  })
}
