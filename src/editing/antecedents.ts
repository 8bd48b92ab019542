import { CElementBase } from '../kernel/model/CElementBase'
import type { COb } from '../kernel/model/COb'
import { type Antecedent, recordOf } from '../kernel/model/record'
import {
  CArcDeCercleImage,
  CCercleImage,
  CDemiDroiteImage,
  CDroiteImage,
  CPointImage,
} from '../objects/display/images'
import { CPointLieBipoint } from '../objects/geometry/intersections'
import { operation } from './operation'

function* within(part: COb, fields = recordOf(part).antecedents): Generator<CElementBase> {
  for (const field of fields)
    for (const found of [field.antecedents?.(part) ?? []].flat() as Antecedent[])
      if (found instanceof CElementBase) yield found
      else yield* within(found as Antecedent & COb)
}

/**
 * What an object is built on: the objects that it refers to, those inside its values, formulas and
 * parts included, and the unit length where it counts in units. What these are built on in their
 * turn is not among them.
 */
export function antecedentsOf(object: CElementBase): readonly CElementBase[] {
  return [...new Set(within(object))]
}

/**
 * Those that its record refers to: a construction that lacks one of them cannot be read again. Fields
 * without a name are not stored, as the unit length is not.
 */
export function recordedIn(object: CElementBase): readonly CElementBase[] {
  const stored = recordOf(object).antecedents.filter(field => field.name !== '')
  return [...new Set(within(object, stored))]
}

/**
 * What makes an object out of another one, and is changed, moved or deleted in its place: the
 * transformation of an image, the pair of an intersection point. Else the object itself.
 */
export const antecedentDirect = operation<[], CElementBase>(object => object)
antecedentDirect.for(
  [CPointImage, CDroiteImage, CDemiDroiteImage, CCercleImage, CArcDeCercleImage],
  image => image.transformation,
)
antecedentDirect.for(CPointLieBipoint, point => point.ptBipoint)

/** The images under a transformation. */
export function imagesPar(transformation: CElementBase): readonly CElementBase[] {
  return transformation.listeProprietaire.col.filter(
    object => object !== transformation && antecedentDirect(object) === transformation,
  )
}
