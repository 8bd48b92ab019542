/*
 * Decides by which form an existing object can be changed, if by any. The calls to
 * modification.for run when the module loads and fill a table from class to answer; the handler
 * itself runs when an object is asked about, so it can look at the object's state. Most answers
 * depend on the class alone, while arcs, object loci, matrices and texts are looked at
 * individually. isModifiable adds the rule for results of applied constructions, which comes
 * before the table, and hasGivenWords picks the smaller form for texts whose words belong to their
 * construction.
 */
import {
  CCalcConst,
  CCalcul,
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncComplexeNVar,
  CFoncNVar,
} from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import {
  CArgument,
  CDerivee,
  CDeriveePartielle,
  CModule,
  CPartieImaginaire,
  CPartieReelle,
} from '../calculation/objects/derivatives'
import {
  CAbscisseOrigineRep,
  CAbsMaxRep,
  CAbsMinRep,
  COrdMaxRep,
  COrdMinRep,
  COrdonneeOrigineRep,
  CUnitexRep,
  CUniteyRep,
} from '../calculation/objects/frameValues'
import {
  CCalcMat,
  CMatrice,
  CMatriceAleat,
  CMatriceDecomp,
  CMatriceParForm,
} from '../calculation/objects/matrices'
import { CMesureAffixe, CMesureCoefDir, CMesureX, CMesureY } from '../calculation/objects/measures'
import { CIntegrale, CMaxFonc, CMinFonc, CSolutionEquation } from '../calculation/objects/searches'
import {
  CSuiteRec,
  CSuiteRec2,
  CSuiteRec3,
  CSuiteRecComplexe,
  CSuiteRecComplexe2,
  CSuiteRecComplexe3,
} from '../calculation/objects/sequences'
import { CProduit, CSomme } from '../calculation/objects/sums'
import {
  CTestDependanceVariable,
  CTestEqNatOp,
  CTestEquivalence,
  CTestExistence,
  CTestFact,
} from '../calculation/objects/tests'
import { antecedentDirect } from '../editing/antecedents'
import { operation } from '../editing/operation'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import { CLieuDiscretDeBase } from '../objects/display/discreteLoci'
import { CLieuDeBase } from '../objects/display/loci'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../objects/display/sequenceGraphs'
import {
  CHomothetie,
  CInversion,
  CRotation,
  CSimilitude,
  CTranslationParCoord,
} from '../objects/display/transformations'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { CCercleOR } from '../objects/geometry/circles'
import { CDroiteOm, CDroiteParEq } from '../objects/geometry/derivedLines'
import {
  CBarycentre,
  CPointDansRepere,
  CPointParAbscisse,
  CPointParAffixe,
  CPointParMultVect,
} from '../objects/geometry/derivedPoints'
import { CRepere } from '../objects/geometry/frame'
import { CLieuObjetAncetre } from '../objects/geometry/objectLoci'
import { CPointBaseEnt } from '../objects/geometry/regionPoints'
import {
  CMacroAnimAvecTraceParVar,
  CMacroAnimationAvecTrace,
  CMacroAnimationParVar,
  CMacroAnimationPointLie,
} from '../objects/macros/animations'
import { CMacroTraceAuto, CMacroTraceAutoParVariable } from '../objects/macros/autoTraces'
import { CMacro } from '../objects/macros/CMacro'
import {
  CMacroConstructionIterative,
  CMacroConstructionRecursive,
} from '../objects/macros/constructionMacros'
import { CMacroBoucleAvecAnimation, CMacroBoucleAvecTrace } from '../objects/macros/loops'
import { CMacroJouantSon, CMacroPause, CMacroSuiteMacros } from '../objects/macros/sequence'
import {
  CMacroAffichantTout,
  CMacroApparition,
  CMacroClignotement,
  CMacroDisparition,
  CMacroModeTraceActivation,
  CMacroModeTraceDesactivation,
} from '../objects/macros/showMacros'
import {
  CMacroAffectationPointLie,
  CMacroAffectationValeurVariable,
  CMacroDecrementationVariable,
  CMacroIncrementationVariable,
  CMacroModificationVariable,
} from '../objects/macros/valueMacros'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { CImage } from '../objects/texts/CImage'
import { CLatex } from '../objects/texts/CLatex'
import { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { iterationForm, recursionForm } from './constructionMacroForms'
import {
  complexSequenceGraphForm,
  discreteLocusForm,
  locusForm,
  objectLocusForm,
  sequenceGraphForm,
  textLocusForm,
} from './curveForms'
import type { Fields, Form } from './form'
import { frameForm } from './frameForms'
import {
  abscissaForm,
  affixForm,
  arcAngleForm,
  coordinatesForm,
  dilationForm,
  inversionForm,
  latticeForm,
  lineEquationForm,
  markForm,
  multipleForm,
  radiusForm,
  rotationForm,
  similarityForm,
  slopeForm,
  vectorForm,
  weightsForm,
} from './geometryForms'
import {
  assignForm,
  autoTraceForm,
  blinkForm,
  boundsForm,
  loopForm,
  pauseForm,
  plainMacroForm,
  pointAnimationForm,
  pointTraceForm,
  sequenceForm,
  showMacroForm,
  soundForm,
  stepForm,
  variableAnimationForm,
  variableAutoTraceForm,
  variableTraceForm,
} from './macroForms'
import { formulaMatrixForm, randomMatrixForm, termsForm } from './matrixForms'
import { coordinateForm, slopeMeasureForm } from './measureForms'
import {
  calculationForm,
  complexCalculationForm,
  complexFunctionForm,
  complexFunctionNVarForm,
  complexPartForm,
  dependenceForm,
  derivativeForm,
  equivalenceForm,
  existenceForm,
  factorisationForm,
  factorsForm,
  frameValueForm,
  functionForm,
  functionNVarForm,
  integralForm,
  matrixCalculationForm,
  maximumForm,
  minimumForm,
  partialDerivativeForm,
  productForm,
  sameOperationForm,
  sequenceForms,
  solutionForm,
  sumForm,
  variableForm,
} from './numberForms'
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

// A class whose objects have values needs an entry here, even if it answers null, as the test of
// the default answers demands. A handler that names a constant gives the same form object each
// time; one that calls a function has its form worked out at each request, so forms should not be
// compared by identity.
modification.for(CRepere, () => frameForm)
modification.for(CCercleOR, () => radiusForm)
modification.for(CDroiteOm, () => slopeForm)
modification.for(CDroiteParEq, () => lineEquationForm)
modification.for(CRotation, () => rotationForm)
modification.for(CSimilitude, () => similarityForm)
modification.for(CHomothetie, () => dilationForm)
modification.for(CInversion, () => inversionForm)
modification.for(CTranslationParCoord, () => vectorForm)
modification.for(CPointBaseEnt, () => latticeForm)
modification.for(CPointDansRepere, () => coordinatesForm)
modification.for(CPointParAffixe, () => affixForm)
modification.for(CPointParAbscisse, () => abscissaForm)
modification.for(CPointParMultVect, () => multipleForm)
modification.for(CBarycentre, () => weightsForm)
modification.for(CMarqueAngleAncetre, () => markForm)
// An arc without an end point is set by its angle, which the form can change. With an end point
// there is no angle to enter, so the answer is null and isModifiable gives false.
modification.for(CArcDeCercle, arc => (arc.pointFinArc === null ? arcAngleForm : null))
modification.for(CLieuDeBase, () => locusForm)
modification.for(CLieuDiscretDeBase, () => discreteLocusForm)
// The same question, estCapturableSouris, decides in isOwnInConstructions whether such a locus can
// be changed after a construction has made it. The two must stay in step: a locus answering true
// gets textLocusForm in both situations, and one answering false gets objectLocusForm only if no
// construction made it.
modification.for(CLieuObjetAncetre, locus =>
  locus.estCapturableSouris() ? textLocusForm(locus) : objectLocusForm,
)
modification.for(CGrapheSuiteRec, () => sequenceGraphForm)
modification.for(CGrapheSuiteRecComplexe, () => complexSequenceGraphForm)

modification.for(CCalcul, () => calculationForm)
modification.for(CCalculComplexe, () => complexCalculationForm)
modification.for(CCalcMat, () => matrixCalculationForm)
// What every figure begins with
modification.for(CCalcConst, () => null)
// This form is reached for variables made by a construction too, since CVariableBornee is also
// listed in isOwnInConstructions. CCalcul has a form as well but is not listed there, so a
// calculation made that way stays fixed.
modification.for(CVariableBornee, () => variableForm)
modification.for(CFonc, () => functionForm)
modification.for(CFoncComplexe, () => complexFunctionForm)
modification.for(CFoncNVar, () => functionNVarForm())
modification.for(CFoncComplexeNVar, () => complexFunctionNVarForm())
modification.for(CDerivee, () => derivativeForm)
modification.for(CDeriveePartielle, () => partialDerivativeForm)
modification.for(CSolutionEquation, () => solutionForm)
modification.for(CMaxFonc, () => maximumForm)
modification.for(CMinFonc, () => minimumForm)
modification.for(CIntegrale, () => integralForm)
// The key follows the class: real or complex terms, then the number that ends the class name, with
// none for the first. CSuiteRecComplexe2 thus takes complex2. A wrong pairing would show the
// fields of another kind of sequence.
modification.for(CSuiteRec, () => sequenceForms.real)
modification.for(CSuiteRec2, () => sequenceForms.real2)
modification.for(CSuiteRec3, () => sequenceForms.real3)
modification.for(CSuiteRecComplexe, () => sequenceForms.complex)
modification.for(CSuiteRecComplexe2, () => sequenceForms.complex2)
modification.for(CSuiteRecComplexe3, () => sequenceForms.complex3)
// The four parts of a complex number share one form builder, and the key alone tells them apart.
modification.for(CPartieReelle, () => complexPartForm('PartieReelle'))
modification.for(CPartieImaginaire, () => complexPartForm('PartieImaginaire'))
modification.for(CModule, () => complexPartForm('Module'))
modification.for(CArgument, () => complexPartForm('Argument'))
modification.for(CSomme, () => sumForm)
modification.for(CProduit, () => productForm)
modification.for(CTestEquivalence, () => equivalenceForm)
modification.for(CTestFact, () => factorisationForm)
modification.for(CTestEqNatOp, () => sameOperationForm)
modification.for(CTestExistence, () => existenceForm)
modification.for(CTestDependanceVariable, () => dependenceForm)
// The handler passes the matrix on because this form is built for the one matrix being changed,
// unlike the constant forms of the other matrix classes below.
modification.for(CMatrice, matrix => termsForm(matrix))
modification.for(CMatriceAleat, () => randomMatrixForm)
modification.for(CMatriceParForm, () => formulaMatrixForm)
modification.for(CMatriceDecomp, () => factorsForm)
// The eight values read from a frame differ in their key only, so a change to frameValueForm
// reaches all of them.
modification.for(CAbscisseOrigineRep, () => frameValueForm('AbsOrRep'))
modification.for(COrdonneeOrigineRep, () => frameValueForm('OrdOrRep'))
modification.for(CUnitexRep, () => frameValueForm('UnitexRep'))
modification.for(CUniteyRep, () => frameValueForm('UniteyRep'))
modification.for(CAbsMinRep, () => frameValueForm('AbsMinRep'))
modification.for(CAbsMaxRep, () => frameValueForm('AbsMaxRep'))
modification.for(COrdMinRep, () => frameValueForm('OrdMinRep'))
modification.for(COrdMaxRep, () => frameValueForm('OrdMaxRep'))
// Of a measure only the frame can be another one.
modification.for(CMesureX, () => coordinateForm('MesAbsRep', 'x'))
// The stem is what a new name is proposed from, here y; x and z serve the other two coordinate
// measures.
modification.for(CMesureY, () => coordinateForm('MesOrdRep', 'y'))
modification.for(CMesureAffixe, () => coordinateForm('MesAffRep', 'z'))
// The slope cannot use coordinateForm: its frame is in the field rep, while that form has it in
// repereAssocie.
modification.for(CMesureCoefDir, () => slopeMeasureForm)
modification.for(CMacroApparition, () => showMacroForm)
modification.for(CMacroPause, () => pauseForm)
modification.for(CMacroJouantSon, () => soundForm)
modification.for(CMacroClignotement, () => blinkForm)
// The four animation entries call their builders, so the parentheses are needed: without them the
// handler would return a function in place of a form.
modification.for(CMacroAnimationPointLie, () => pointAnimationForm())
modification.for(CMacroAnimationAvecTrace, () => pointTraceForm())
modification.for(CMacroAnimationParVar, () => variableAnimationForm())
modification.for(CMacroAnimAvecTraceParVar, () => variableTraceForm())
modification.for(CMacroTraceAuto, () => autoTraceForm)
modification.for(CMacroTraceAutoParVariable, () => variableAutoTraceForm)
modification.for(CMacroAffectationValeurVariable, () => assignForm)
modification.for(CMacroModificationVariable, () => boundsForm)
modification.for(CMacroSuiteMacros, () => sequenceForm)
// Both loops have the same form under different keys, as have the two step macros further down.
modification.for(CMacroBoucleAvecAnimation, () => loopForm('MacBoucAnim'))
modification.for(CMacroBoucleAvecTrace, () => loopForm('MacBoucTr'))
modification.for(CMacroConstructionIterative, () => iterationForm)
modification.for(CMacroConstructionRecursive, () => recursionForm)
modification.for(CMacroIncrementationVariable, () => stepForm('MacIncVar'))
modification.for(CMacroDecrementationVariable, () => stepForm('MacDecVar'))
// These five macros share the plain form and differ by key. CMacroDisparition is among them
// although its counterpart CMacroApparition has a form of its own, showMacroForm.
modification.for(CMacroDisparition, () => plainMacroForm('MacDisp'))
modification.for(CMacroAffectationPointLie, () => plainMacroForm('MacAffPtLie'))
modification.for(CMacroAffichantTout, () => plainMacroForm('MacReaff'))
modification.for(CMacroModeTraceActivation, () => plainMacroForm('MacActTr'))
modification.for(CMacroModeTraceDesactivation, () => plainMacroForm('MacDesactTr'))
/** What is changed by itself where an applied construction has made it; all else is built there. */
const isOwnInConstructions = operation<[], boolean>(() => false)
// True here only lifts the ban on results of constructions. The object still needs a form in
// modification to count as modifiable, so adding a class to this list is not enough by itself.
isOwnInConstructions.for(
  [CAffLiePt, CVariableBornee, CLieuDeBase, CLieuDiscretDeBase, CMarqueAngleAncetre],
  () => true,
)
// A locus of this kind can answer either way, so it cannot join the list above.
isOwnInConstructions.for(CLieuObjetAncetre, locus => locus.estCapturableSouris())
// False is the default already, so this entry matters where a macro would otherwise take true from
// a listed class that it descends from.
isOwnInConstructions.for(CMacro, () => false)

/** Whether a user can change an object: an image is changed through its transformation. */
export function isModifiable(object: CElementBase): boolean {
  // This looks at the object itself, before any step to its antecedent. A CCalcul made by a
  // construction has estElementFinal true and is not listed, so the result is false though
  // calculationForm exists. A CVariableBornee made the same way passes, and variableForm then
  // makes the result true.
  if (object.estElementFinal && !isOwnInConstructions(object)) return false
  // The table is asked about the direct antecedent, but modification does not take that step by
  // itself. Code that opens the form must therefore ask about the same antecedent, or it may get
  // another answer than the one given here.
  return modification(antecedentDirect(object)) !== null
}

/** A text of a construction keeps its words where they show values of it. */
const hasGivenWords = ({ estElementFinal, impProto, listValDynUsed }: CCommentaire) =>
  estElementFinal && listValDynUsed.some(value => value.impProto === impProto)

// One value from the text's own construction is enough to withhold the words, even beside values
// of the user. If a construction's label shows just a user's value a, impProto differs and
// commentForm is given. A text that the user made has estElementFinal false and gets commentForm
// whatever it shows.
modification.for(CCommentaire, text => (hasGivenWords(text) ? settingForm : commentForm))
// The spread makes a new form with another title and leaves settingForm, shared with the comments,
// as it is. Its fields are the same object in both, so a change to them affects the two kinds of
// text.
modification.for(CLatex, text =>
  hasGivenWords(text) ? { ...settingForm, title: 'Latex' } : latexForm,
)
modification.for(CValeurAffichee, () => displayedValueForm)
modification.for(CEditeurFormule, () => formulaFieldForm)
modification.for(CImage, () => pictureForm)
