import { RgbaColor } from '../kernel/base/colors'
import { NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CElementLigne } from '../objects/geometry/lines'
import type { Looks } from './looks'

const { or } = NatureMask
const O = ObjectNatures

/** By kind: the field that holds a style of its own, and the chosen look that goes there. */
const ownStyles: readonly (readonly [kinds: NatureMask, field: string, look: keyof Looks])[] = [
  [or(O.NTtPoint, O.NLieuDiscret, O.NGrapheSuiteRecComplexe), 'motif', 'stylePoint'],
  [O.NMarqueSegment, 'motif', 'styleMarqueSegment'],
  [O.NMarqueAngle, 'styleMarque', 'styleMarqueAngle'],
  [or(O.NVecteur, O.NMarqueAngle), 'motifFleche', 'styleFleche'],
  [or(O.NSurface, O.NDemiPlan), 'styleRemplissage', 'styleRemplissage'],
]

const stylesOf = (object: CElementGraphique) =>
  ownStyles.filter(([kinds, field]) => object.estDeNature(kinds) && field in object)

/** Gives an object the chosen looks, as far as it has a use for them. */
export function dress(object: CElementGraphique, looks: Looks): void {
  object.donneCouleur(looks.getCouleur())
  if (object instanceof CElementLigne) object.donneStyle(looks.getStyleTrait())
  for (const [, field, look] of stylesOf(object)) Object.assign(object, { [field]: looks[look] })
}

/** The looks that an object has. */
export function looksOf(object: CElementGraphique): Partial<CElementGraphique> {
  const fields = ['couleur', ...stylesOf(object).map(([, field]) => field)]
  if (object instanceof CElementLigne) fields.push('style')
  return Object.fromEntries(
    fields.map(field => [field, (object as unknown as Record<string, unknown>)[field]]),
  )
}

/** Makes the looks of an object the chosen ones; how points are drawn stays. */
export function copyLooks(object: CElementGraphique, looks: Looks): void {
  const { red, green, blue, opacity } = object.couleur
  Object.assign(looks, { couleurActive: new RgbaColor(red, green, blue), opacity })
  if (object instanceof CElementLigne) {
    const { style: lineStyle, strokeWidth: thickness } = object.style
    Object.assign(looks, { lineStyle, thickness })
  }
  for (const [, field, look] of stylesOf(object))
    if (look !== 'stylePoint')
      Object.assign(looks, { [look]: (object as unknown as Record<string, unknown>)[field] })
}
