import type { CValDyn } from '../calculation/objects/CValDyn'
import type { CValeur } from '../calculation/objects/CValeur'
import type { CLongueur } from '../calculation/objects/measures'
import { epoch } from '../kernel/base/dependencyStamp'
import { CalcNatures, type NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { isReserved } from '../kernel/model/reserved'
import type { CPointDansRepere } from '../objects/geometry/derivedPoints'
import type { CRepere } from '../objects/geometry/frame'
import { samePair } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'

/** What is asked of objects; what is left open does not matter. */
export interface Wanted<T extends CElementBase = CElementBase> {
  readonly kind?: NatureMask<T>
  readonly calculation?: NatureMask<T>
  /** Not hidden by the user. */
  readonly shown?: boolean
  readonly existing?: boolean
  readonly pinned?: boolean
  /** Not behind this position of the list. */
  readonly upTo?: number
}

interface Known {
  readonly revision: number
  readonly epoch: number
  readonly byKind: Map<string, readonly CElementBase[]>
}

const knownOf = new WeakMap<CListeObjets, Known>()

/**
 * The objects of some kinds but for the steps of constructions and what is reserved. At each step of
 * the user hundreds of tools ask whether the figure has what they need: each kind is looked up once
 * until the list changes.
 */
function ofKind(list: CListeObjets, { kind, calculation }: Wanted): readonly CElementBase[] {
  const { revision } = list
  let known = knownOf.get(list)
  if (known?.revision !== revision || known.epoch !== epoch) {
    known = { revision, epoch, byKind: new Map() }
    knownOf.set(list, known)
  }
  const key = `${kind?.low} ${kind?.high} ${calculation?.low} ${calculation?.high}`
  let found = known.byKind.get(key)
  if (found === undefined) {
    found = list.col.filter(
      object =>
        !object.estElementIntermediaire() &&
        !isReserved(object) &&
        (kind === undefined || object.estDeNature(kind)) &&
        (calculation === undefined || object.estDeNatureCalcul(calculation)),
    )
    known.byKind.set(key, found)
  }
  return found
}

/** The objects of a figure that a tool or a form can offer, in the order of the list. */
export function select<T extends CElementBase>(list: CListeObjets, wanted: Wanted<T>): T[] {
  const { shown, existing, pinned, upTo = -1 } = wanted
  const agrees = (asked: boolean | undefined, is: boolean) => asked === undefined || asked === is
  return (ofKind(list, wanted) as readonly (CElementGraphique & T)[]).filter(
    object =>
      agrees(shown, !object.masque) &&
      agrees(existing, object.existe) &&
      agrees(pinned, object.fixed) &&
      (upTo === -1 || object.index <= upTo),
  )
}

/** The length of two points that the figure measures, in either order. */
export function pointeurMesLong(list: CListeObjets, a: CPt, b: CPt): CLongueur | null {
  const lengths = select(list, { calculation: CalcNatures.NMesureLongueur })
  return lengths.find(({ point1, point2 }) => samePair(point1, point2, a, b)) ?? null
}

/** The functions that can be derived and have not been yet; and the one that a derivative has now. */
export function fonctionsSansDerivee(
  list: CListeObjets,
  upTo = -1,
  now: CElementBase | null = null,
): CElementBase[] {
  const derivatives = select(list, { calculation: CalcNatures.NDerivee })
  const derived = new Set<CElementBase>(derivatives.map(({ fonctionAssociee }) => fonctionAssociee))
  return select(list, { calculation: CalcNatures.NFoncR1Var, upTo }).filter(
    f => f === now || (!derived.has(f) && f.deriveePossible(0)),
  )
}

/** A real or complex value by its name; `later` tells that only one behind the position has it. */
export function pointeurValeurReelleOuComplexe(
  list: CListeObjets,
  name: string,
  upTo = -1,
): { readonly value: CValDyn | null; readonly later: boolean } {
  const last = upTo === -1 ? list.longueur() - 1 : upTo
  const isIt = (object: CElementBase) =>
    object.estDeNatureCalcul(CalcNatures.NTteValROuC) && object.chaineEgaleANom(name)
  const value = select(list, { calculation: CalcNatures.NTteValROuC, upTo }).find(isIt) ?? null
  return {
    value,
    later: value === null && list.col.slice(last + 1).some(isIt),
  }
}

/** The point that a frame has on its first axis at an abscissa; the ordinate says how high that runs. */
export function existePtAbs(
  rep: CRepere,
  abscissa: CValeur,
  ordinate: CValeur,
): CPointDansRepere | null {
  const { listeProprietaire: list } = rep
  const points = select(list, { kind: ObjectNatures.NPointDansRepere }) as CPointDansRepere[]
  const isIt = (point: CPointDansRepere) =>
    point.rep === rep && point.abs.confonduAvec(abscissa) && point.ord.confonduAvec(ordinate)
  return points.find(isIt) ?? null
}
