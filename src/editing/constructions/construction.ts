import { ObjectNatures } from '../../kernel/base/kinds'
import { CPrototype } from '../../kernel/figure/CPrototype'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { Builder } from '../../objects/Builder'
import type { Application } from '../../objects/constructions'
import type { Source } from './sources'

export type Results = Readonly<Record<string, CElementBase>>

type Given<S extends readonly Source[]> = {
  -readonly [I in keyof S]: S[I] extends Source<infer T> ? T : never
}

/**
 * A construction that comes with the program: a small program over real objects. The same one draws a
 * preview, is applied to a figure, and can be stored in it.
 */
export interface Construction<S extends readonly CElementBase[], R extends Results> {
  readonly name: string
  /** Builds on the sources; what it gives are the results, all else are steps on the way. */
  build(builder: Builder, ...sources: S): R
  /** The construction as a figure stores and applies it. */
  prototype(list: CListeObjets): CPrototype
  /** The results of an application, by their names. */
  resultsOf(application: Application): R
  /**
   * What a tool would make of some points, in no list; steps cannot be seen. Nor can loci, whose steps
   * are looked for in the list, and numbers, which formulas call by the names of the samples.
   */
  preview(
    list: CListeObjets,
    ...sources: S
  ): { readonly objects: CElementBase[]; readonly results: R }
}

/** Steps stay hidden, also when a figure takes them for its own. */
function hideSteps(objects: readonly CElementBase[], results: Results): void {
  const shown = new Set(Object.values(results))
  for (const object of objects)
    if (!shown.has(object) && object.estDeNature(ObjectNatures.NTtObj)) object.masque = true
}

/**
 * A construction on sources of some kinds:
 *
 *     construction('TriangleEq', [aPoint, aPoint], (b, A, B) => ({
 *       C: b.turned(B, A, 'arccos(0.5)'),
 *     }))
 */
export function construction<const S extends readonly Source[], const R extends Results>(
  name: string,
  asked: S,
  build: (builder: Builder, ...sources: Given<S>) => R,
): Construction<Given<S>, R> {
  /** Built once on samples, to know what stands where. */
  function pattern() {
    const list = new CListeObjets()
    const samples = asked.map(sample => sample(list))
    for (const sample of samples) list.add(sample)
    const results = build(new Builder(list), ...(samples as Given<S>))
    hideSteps(list.col.slice(samples.length), results)
    return { list, results }
  }
  return {
    name,
    build,
    prototype(owner) {
      const { list, results } = pattern()
      const finals = new CListeObjets()
      for (const object of Object.values(results)) finals.add(object)
      const { mixtes } = CPrototype
      const proto = CPrototype.fromFigure(owner, mixtes, asked.length, list, finals)
      proto.nom = name
      return proto
    },
    resultsOf({ objects }) {
      const { list, results } = pattern()
      const made = Object.entries(results).map(
        ([key, object]) => [key, objects[list.indexOf(object) - asked.length]] as const,
      )
      return Object.fromEntries(made) as R
    },
    preview(list, ...sources) {
      const objects: CElementBase[] = []
      const results = build(new Builder(list, object => objects.push(object)), ...sources)
      hideSteps(objects, results)
      return { objects, results }
    },
  }
}
