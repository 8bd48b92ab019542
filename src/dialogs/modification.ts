import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { antecedentDirect } from '../editing/antecedents'
import { operation } from '../editing/operation'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import { CLieuDiscretDeBase } from '../objects/display/discreteLoci'
import { CLieuDeBase } from '../objects/display/loci'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../objects/display/sequenceGraphs'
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
import { CLieuObjetAncetre } from '../objects/geometry/objectLoci'
import { CPointBaseEnt } from '../objects/geometry/regionPoints'
import { CMacro } from '../objects/macros/CMacro'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { CImage } from '../objects/texts/CImage'
import { CLatex } from '../objects/texts/CLatex'
import { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import {
  complexSequenceGraphForm,
  discreteLocusForm,
  locusForm,
  objectLocusForm,
  sequenceGraphForm,
} from './curveForms'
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
import {
  commentForm,
  displayedValueForm,
  formulaFieldForm,
  latexForm,
  pictureForm,
  settingForm,
} from './textForms'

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
modification.for(CLieuDeBase, () => locusForm)
modification.for(CLieuDiscretDeBase, () => discreteLocusForm)
modification.for(CLieuObjetAncetre, () => objectLocusForm)
modification.for(CGrapheSuiteRec, () => sequenceGraphForm)
modification.for(CGrapheSuiteRecComplexe, () => complexSequenceGraphForm)

/** What is changed by itself where an applied construction has made it; all else is built there. */
const isOwnInConstructions = operation<[], boolean>(() => false)
isOwnInConstructions.for(
  [CAffLiePt, CVariableBornee, CLieuDeBase, CLieuDiscretDeBase, CMarqueAngleAncetre],
  () => true,
)
isOwnInConstructions.for(CMacro, () => false)

/** Whether a user can change an object: an image is changed through its transformation. */
export function isModifiable(object: CElementBase): boolean {
  if (object.estElementFinal && !isOwnInConstructions(object)) return false
  return modification(antecedentDirect(object)) !== null
}

const utiliseValDyn = ({ listValDynUsed }: CCommentaire) => listValDynUsed.length > 0

/** A text of a construction keeps its words where they show values of it. */
const hasGivenWords = (text: CCommentaire) => text.estElementFinal && utiliseValDyn(text)

modification.for(CCommentaire, text => (hasGivenWords(text) ? settingForm : commentForm))
modification.for(CLatex, text =>
  hasGivenWords(text) ? { ...settingForm, title: 'Latex' } : latexForm,
)
modification.for(CValeurAffichee, () => displayedValueForm)
modification.for(CEditeurFormule, () => formulaFieldForm)
modification.for(CImage, () => pictureForm)
