import { operation } from '../editing/operation'
import { CRotation } from '../objects/display/transformations'
import { CCercleOR } from '../objects/geometry/circles'
import { CDroiteOm, CDroiteParEq } from '../objects/geometry/derivedLines'
import type { Fields, Form } from './form'
import { lineEquationForm, radiusForm, rotationForm, slopeForm } from './geometryForms'

/** The form by which an object that exists is changed, the one that it was made with; null for none. */
export const modification = operation<[], Form<Fields> | null>(() => null)

modification.for(CCercleOR, () => radiusForm)
modification.for(CDroiteOm, () => slopeForm)
modification.for(CDroiteParEq, () => lineEquationForm)
modification.for(CRotation, () => rotationForm)
