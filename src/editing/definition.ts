import { CCalcul } from '../calculation/objects/CCalcul'
import { CDerivee, CDeriveePartielle } from '../calculation/objects/derivatives'
import { CMatriceParForm } from '../calculation/objects/matrices'
import { CSolutionEquation } from '../calculation/objects/searches'
import { CalcNatures } from '../kernel/base/kinds'
import { CElementGenerique } from '../kernel/figure/CElementGenerique'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { CPointLieBipoint } from '../objects/geometry/intersections'
import { CPointBase } from '../objects/geometry/points'
import { CMacroAnimAvecTraceParVar, CMacroAnimationAvecTrace } from '../objects/macros/animations'
import { CMacroAvecListe } from '../objects/macros/CMacro'
import { CMacroBoucleAvecTrace } from '../objects/macros/loops'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { recordedIn } from './antecedents'
import { operation } from './operation'

const { NVariable, NTtCalcouFoncRouC, NTtObjNum } = CalcNatures

type Objects = ReadonlySet<CElementBase>

/** Who refers to whom in a figure, looked up once for many questions. */
class References {
  private readonly of: ReadonlyMap<CElementBase, readonly CElementBase[]>

  constructor(list: CListeObjets) {
    this.of = new Map(list.col.map(object => [object, recordedIn(object)]))
  }

  /** Some objects, with all that is built on one of them. */
  above(objects: Iterable<CElementBase>): Objects {
    const found = new Set(objects)
    for (const [object, others] of this.of)
      if (others.some(other => found.has(other))) found.add(object)
    return found
  }

  /** All that some objects are built on; what is given need not be built. */
  below(objects: Objects, given: Objects = new Set()): Objects {
    const found = new Set<CElementBase>()
    for (const [object, others] of [...this.of].reverse())
      if ((objects.has(object) || found.has(object)) && !given.has(object))
        for (const other of others) found.add(other)
    return found
  }
}

/** What is known of a set when its turn comes to an object: all before it has been looked at. */
interface Known {
  readonly set: Objects
  /** What the set defines, its own objects only where others of it define them. */
  readonly defined: Objects
  /** The set, with all that is built on one of its objects. */
  readonly above: Objects
}

function hasItsRecord(object: CElementBase, { set, defined }: Known): boolean {
  return recordedIn(object).every(one => set.has(one) || defined.has(one))
}

/** Whether an object can be built anew from a set of others. */
export const estDefiniParObjDs = operation<[Known], boolean>(hasItsRecord)

estDefiniParObjDs.for([CImplementationProto, CElementGenerique], () => false)
estDefiniParObjDs.for(CPointBase, (point, { set }) => set.has(point))
estDefiniParObjDs.for(CPointLieBipoint, (point, { defined }) => defined.has(point.ptBipoint))
// Numbers that have nothing to do with the set are no part of what is built on it.
estDefiniParObjDs.for(
  [CCalcul, CMatriceParForm, CSolutionEquation],
  (value, known) => known.above.has(value) && hasItsRecord(value, known),
)
// They count as calculations elsewhere, but always have a function that they follow from.
estDefiniParObjDs.for([CDerivee, CDeriveePartielle], hasItsRecord)
// What a text shows and what a button acts on must be built in its turn, sources too.
estDefiniParObjDs.for(
  CCommentaire,
  (text, known) =>
    hasItsRecord(text, known) && text.listValDynUsed.every(value => known.defined.has(value)),
)
estDefiniParObjDs.for(
  [CMacroAvecListe, CMacroAnimationAvecTrace, CMacroAnimAvecTraceParVar, CMacroBoucleAvecTrace],
  (macro, known) =>
    hasItsRecord(macro, known) && macro.listeAssociee.every(object => known.defined.has(object)),
)

/** The objects of a figure that a set of them defines. */
export function objetsDefinis(list: CListeObjets, set: Objects): Objects {
  const defined = new Set<CElementBase>()
  const known = { set, defined, above: new References(list).above(set) }
  for (const object of list.col) if (estDefiniParObjDs(object, known)) defined.add(object)
  return defined
}

const isVariable = (object: CElementBase) => object.estDeNatureCalcul(NVariable)
const isConstant = (object: CElementBase) =>
  object.estDeNatureCalcul(NTtCalcouFoncRouC) && object.estConstant()

/**
 * The sources chosen for a new construction, with the variables and constants that are used together
 * with them: the construction takes those along.
 */
export function sourcesEtendues(list: CListeObjets, sources: Iterable<CElementBase>): Objects {
  const references = new References(list)
  const found = new Set(sources)
  const usedWithThem = () => references.below(references.above(found))
  let used = usedWithThem()
  for (const object of list.col) {
    if (found.has(object) || !used.has(object)) continue
    if (!isVariable(object) && !isConstant(object)) continue
    found.add(object)
    used = usedWithThem()
  }
  return found
}

/** The numbers of a figure that can be results of a construction on some sources. */
export function listObjFinDisp(
  list: CListeObjets,
  sources: Iterable<CElementBase>,
): CElementBase[] {
  const set = sourcesEtendues(list, sources)
  const defined = objetsDefinis(list, set)
  return list.col.filter(
    object =>
      object.estDeNatureCalcul(NTtObjNum) &&
      !object.estElementIntermediaire() &&
      (isVariable(object) ? set.has(object) : defined.has(object) && !set.has(object)),
  )
}

/** The steps from the sources of a construction to its results, in the order of the figure. */
export function listeIntermediaires(
  list: CListeObjets,
  sources: Objects,
  finals: Objects,
): CElementBase[] {
  const needed = new References(list).below(finals, sources)
  return list.col.filter(
    object => needed.has(object) && !sources.has(object) && !finals.has(object),
  )
}
