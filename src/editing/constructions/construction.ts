import { ObjectNatures } from '../../kernel/base/kinds'
import { CPrototype } from '../../kernel/figure/CPrototype'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { recordOf } from '../../kernel/model/record'
import type { Application } from '../../objects/constructions'
import { classRegistry } from '../../objects/registerAll'
import { Builder } from '../../player/figures/Builder'

type Results = Readonly<Record<string, CElementBase>>

type Sources<C extends readonly ClassOf<CElementBase>[]> = {
  -readonly [I in keyof C]: C[I] extends ClassOf<infer T> ? T : never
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
  /** What a tool would make of some sources, in no list; steps cannot be seen. */
  preview(
    list: CListeObjets,
    ...sources: S
  ): { readonly objects: CElementBase[]; readonly results: R }
}

/** An object that stands for any of its class; what it must refer to is there as well. */
function standIn(type: ClassOf<CElementBase>, list: CListeObjets): CElementBase {
  const object = new type(list)
  for (const { name, required, refersTo } of recordOf(object).all) {
    const needed = required && refersTo ? classRegistry.get(refersTo) : undefined
    if (needed) Object.assign(object, { [name]: standIn(needed as ClassOf<CElementBase>, list) })
  }
  return object
}

/**
 * A construction on sources of some classes:
 *
 *     construction('TriangleEq', [CPt, CPt], (b, A, B) => ({ C: b.turned(B, A, 'arccos(0.5)') }))
 */
export function construction<
  const C extends readonly ClassOf<CElementBase>[],
  const R extends Results,
>(
  name: string,
  classes: C,
  build: (builder: Builder, ...sources: Sources<C>) => R,
): Construction<Sources<C>, R> {
  /** Built once on stand-ins, to know what stands where. */
  function pattern(uniteAngle: CListeObjets['uniteAngle']) {
    const list = new CListeObjets(uniteAngle)
    const sources = classes.map(type => standIn(type, list))
    for (const source of sources) list.add(source)
    return { list, results: build(new Builder(list), ...(sources as Sources<C>)) }
  }
  return {
    name,
    build,
    prototype(owner) {
      const { list, results } = pattern(owner.uniteAngle)
      const finals = new CListeObjets()
      for (const object of Object.values(results)) finals.add(object)
      const { mixtes } = CPrototype
      const proto = CPrototype.fromFigure(owner, mixtes, classes.length, list, finals)
      proto.nom = name
      return proto
    },
    resultsOf({ header, objects }) {
      const { list, results } = pattern(header.listeProprietaire.uniteAngle)
      const made = Object.entries(results).map(
        ([key, object]) => [key, objects[list.indexOf(object) - classes.length]] as const,
      )
      return Object.fromEntries(made) as R
    },
    preview(list, ...sources) {
      const objects: CElementBase[] = []
      const results = build(new Builder(list, object => objects.push(object)), ...sources)
      const shown = new Set(Object.values(results))
      for (const object of objects)
        if (!shown.has(object) && object.estDeNature(ObjectNatures.NTtObj))
          (object as CElementGraphique).masque = true
      return { objects, results }
    },
  }
}
