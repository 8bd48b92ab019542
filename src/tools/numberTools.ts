/*
 * Makes the tools that put a number, function, sequence or test into the figure from what the user
 * enters in a dialog. Apart from one, each tool is a row of data: place, name, class and form go
 * through number to sequence, which gets no objects to pick, so the form alone supplies the
 * definition. The rows are built while the module loads, so the helpers they read must stand above
 * the array. The tool for a function of one variable is written out by hand, because its dialog
 * depends on the figure and it can add a curve as well.
 */
import {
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
import type { Fields, Form, Values } from '../dialogs/form'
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
  frameValueForm,
  functionForm,
  functionNVarForm,
  functionWithCurveForm,
  integralForm,
  maximumForm,
  minimumForm,
  partialDerivativeForm,
  productForm,
  sameOperationForm,
  sequenceForms,
  solutionForm,
  sumForm,
  variableForm,
} from '../dialogs/numberForms'
import { fonctionsSansDerivee } from '../editing/queries'
import type { KvxApp } from '../editor/KvxApp'
import { CalcNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import { buildCurve } from './builtCurves'
import { answers, values } from './needs'
import { sequence } from './sequence'
import type { LevelOfUse, Tool, ToolName } from './Tool'

/** A tool that asks for all that defines a number of some class. */
export const number =
  (place: 'Calculs' | 'AddCalcul') =>
  (
    order: number,
    name: ToolName,
    id: number,
    level: LevelOfUse,
    type: ClassOf<CElementBase>,
    form: Form<Fields>,
    available = answers(form),
  ): Tool =>
    sequence({
      name,
      id,
      level,
      at: [place, order],
      available,
      styles: [],
      once: true,
      pick: [],
      form,
      // The answers go to create unchanged, with no renaming on the way. The form and the class of
      // a row must therefore agree on their field names.
      make: ({ list }, entered) => create(type, list, entered),
    })

/**
 * The place is bound first, so that a row below begins with its position there: inBar(2, 'Calcul',
 * ...) ends up with at: ['Calculs', 2].
 */
const inBar = number('Calculs')
const further = number('AddCalcul')

/**
 * Replaces the default answers(form) for the derivative. The list is looked at on each call, and a
 * single function returned by fonctionsSansDerivee is enough.
 */
const derivable = ({ listePr }: KvxApp) => fonctionsSansDerivee(listePr).length > 0
/**
 * Shared by TestEq, TestFact and TestEqNatOp, where it replaces what would be derived from their
 * forms.
 */
const twoFormulas = values(CalcNatures.NCalcouFoncParFormule, 2)

/**
 * Position 3 in Calculs is left out here because fonc below takes it. One class can serve two
 * rows: CFoncNVar stands behind both Fonc2Var and Fonc3Var, and the form decides the number of
 * variables, ('x', 'y') against ('x', 'y', 'z').
 */
export const numbers: readonly Tool[] = [
  inBar(2, 'Calcul', 32879, 0, CCalcul, calculationForm),
  inBar(4, 'Variable', 32884, 1, CVariableBornee, variableForm),
  inBar(6, 'SolutionEq', 32989, 2, CSolutionEquation, solutionForm),
  inBar(7, 'Max', 32025, 2, CMaxFonc, maximumForm),
  inBar(8, 'Min', 32024, 2, CMinFonc, minimumForm),
  inBar(9, 'Derivee', 33132, 2, CDerivee, derivativeForm, derivable),
  inBar(10, 'SuiteRec', 32881, 2, CSuiteRec, sequenceForms.real),
  inBar(11, 'CalculComp', 33133, 3, CCalculComplexe, complexCalculationForm),
  inBar(12, 'FoncComp', 33134, 3, CFoncComplexe, complexFunctionForm),
  inBar(13, 'SuiteRecComplexe', 33138, 3, CSuiteRecComplexe, sequenceForms.complex),

  further(2, 'TestExistence', 33032, 2, CTestExistence, existenceForm),
  further(3, 'Fonc2Var', 32996, 2, CFoncNVar, functionNVarForm('x', 'y')),
  further(4, 'Fonc3Var', 32999, 2, CFoncNVar, functionNVarForm('x', 'y', 'z')),
  further(5, 'FoncComp2Var', 32997, 3, CFoncComplexeNVar, complexFunctionNVarForm('x', 'y')),
  further(6, 'FoncComp3Var', 33006, 3, CFoncComplexeNVar, complexFunctionNVarForm('x', 'y', 'z')),
  further(7, 'SuiteRec2', 32043, 2, CSuiteRec2, sequenceForms.real2),
  further(8, 'SuiteRec3', 32045, 2, CSuiteRec3, sequenceForms.real3),
  further(9, 'SuiteRecComplexe2', 32042, 3, CSuiteRecComplexe2, sequenceForms.complex2),
  further(10, 'SuiteRecComplexe3', 32044, 3, CSuiteRecComplexe3, sequenceForms.complex3),
  further(11, 'PartieReelle', 33135, 3, CPartieReelle, complexPartForm('PartieReelle')),
  further(12, 'PartieImaginaire', 33136, 3, CPartieImaginaire, complexPartForm('PartieImaginaire')),
  further(13, 'Module', 33144, 3, CModule, complexPartForm('Module')),
  further(14, 'Argument', 33143, 3, CArgument, complexPartForm('Argument')),
  further(15, 'DeriveePart', 32038, 2, CDeriveePartielle, partialDerivativeForm),
  further(24, 'Integ', 33008, 2, CIntegrale, integralForm),
  further(25, 'TestEq', 32037, 2, CTestEquivalence, equivalenceForm, twoFormulas),
  further(26, 'TestFact', 33058, 2, CTestFact, factorisationForm, twoFormulas),
  further(27, 'TestEqNatOp', 32041, 2, CTestEqNatOp, sameOperationForm, twoFormulas),
  further(28, 'TestDepVar', 32039, 2, CTestDependanceVariable, dependenceForm),
  further(29, 'SomInd', 33187, 2, CSomme, sumForm),
  further(30, 'ProdInd', 33188, 2, CProduit, productForm),
  further(31, 'AbsOrRep', 32031, 2, CAbscisseOrigineRep, frameValueForm('AbsOrRep')),
  further(32, 'OrdOrRep', 32032, 2, COrdonneeOrigineRep, frameValueForm('OrdOrRep')),
  further(33, 'UnitexRep', 32033, 2, CUnitexRep, frameValueForm('UnitexRep')),
  further(34, 'UniteyRep', 32034, 2, CUniteyRep, frameValueForm('UniteyRep')),
  further(35, 'AbsMinRep', 34012, 2, CAbsMinRep, frameValueForm('AbsMinRep')),
  further(36, 'AbsMaxRep', 34013, 2, CAbsMaxRep, frameValueForm('AbsMaxRep')),
  further(37, 'OrdMinRep', 34014, 2, COrdMinRep, frameValueForm('OrdMinRep')),
  further(38, 'OrdMaxRep', 34015, 2, COrdMaxRep, frameValueForm('OrdMaxRep')),
]

/** A function of one variable, with its curve if there is a frame and the user wants it. */
export const fonc: Tool = {
  name: 'Fonc',
  id: 32880,
  level: 1,
  at: ['Calculs', 3],
  styles: ['line'],
  once: true,
  async run(run) {
    const { app, list } = run
    const hasFrame = app.holdings.values(CalcNatures.NRepere) > 0
    // Partial brings the answers of both forms under one type. After functionForm the fields about
    // the curve are simply absent, and the defaults below stand in for them.
    const asked: Partial<Values<typeof functionWithCurveForm.fields>> = hasFrame
      ? await run.ask(functionWithCurveForm)
      : await run.ask(functionForm)
    // Takes the three curve answers out, so that definition holds what belongs to the function and
    // CFonc gets nothing else. Without a frame this leaves avecCourbe false and rep undefined,
    // hence no curve.
    const { avecCourbe = false, rep, nombreDePoints = 0, ...definition } = asked
    // The object that addNew returns need not be the one passed in, so the curve has to be built
    // on the returned function.
    const fonction = await run.addNew(create(CFonc, list, definition))
    const hidden = { pointLieMasque: true, pointATracerMasque: true }
    // Both are tested, since the user may decline the curve although a frame exists, and
    // buildCurve needs a defined rep. The function is added first because the curve is built on
    // it.
    if (avecCourbe && rep)
      buildCurve(run, rep, fonction, { ...hidden, nombreDePoints, gestionDiscontinuite: true })
    run.commit([])
  },
}
