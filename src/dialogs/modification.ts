import { operation } from '../editing/operation'
import {
  CHomothetie,
  CRotation,
  CSimilitude,
  CTranslationParCoord,
} from '../objects/display/transformations'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { CCercleOR } from '../objects/geometry/circles'
import { CDroiteOm, CDroiteParEq } from '../objects/geometry/derivedLines'
import {
  CPointDansRepere,
  CPointParAbscisse,
  CPointParAffixe,
  CPointParMultVect,
} from '../objects/geometry/derivedPoints'
import { CPointBaseEnt } from '../objects/geometry/regionPoints'
import type { Fields, Form } from './form'
import {
  abscissaForm,
  affixForm,
  arcAngleForm,
  coordinatesForm,
  dilationForm,
  latticeForm,
  lineEquationForm,
  multipleForm,
  radiusForm,
  rotationForm,
  similarityForm,
  slopeForm,
  vectorForm,
} from './geometryForms'

/** The form by which an object that exists is changed, the one that it was made with; null for none. */
export const modification = operation<[], Form<Fields> | null>(() => null)

modification.for(CCercleOR, () => radiusForm)
modification.for(CDroiteOm, () => slopeForm)
modification.for(CDroiteParEq, () => lineEquationForm)
modification.for(CRotation, () => rotationForm)
modification.for(CSimilitude, () => similarityForm)
modification.for(CHomothetie, () => dilationForm)
modification.for(CTranslationParCoord, () => vectorForm)
modification.for(CPointBaseEnt, () => latticeForm)
modification.for(CPointDansRepere, () => coordinatesForm)
modification.for(CPointParAffixe, () => affixForm)
modification.for(CPointParAbscisse, () => abscissaForm)
modification.for(CPointParMultVect, () => multipleForm)
modification.for(CArcDeCercle, arc => (arc.pointFinArc === null ? arcAngleForm : null))
