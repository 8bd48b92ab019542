/*
 * Operations that add calculations, functions, measures, variables, tests and matrices, and one
 * that computes the image of a number under a function. Nearly all follow the same path: check
 * that the new name is well formed and free, create the object from its fields, then hand it to
 * `scene.add`, whose result goes back to the caller. Checks come before `scene.add`, so a refused
 * call adds nothing. Small factories build the entries that differ only in class, formula language
 * or kind of value.
 */
import {
  CalcParser,
  ComplexCalcParser,
  type FormulaLanguage,
  MatrixCalcParser,
} from '../../calculation/language/CalcParser'
import {
  validationNomCalculSansMessage,
  validationNomVariableOuCalcul,
} from '../../calculation/language/names'
import { CCalcul, CCalculComplexe, CFonc, CFoncComplexe } from '../../calculation/objects/CCalcul'
import type { CValDyn } from '../../calculation/objects/CValDyn'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CDerivee } from '../../calculation/objects/derivatives'
import { CCalcMat, CMatrice } from '../../calculation/objects/matrices'
import {
  CLongueur,
  CMesureAbscisse,
  CMesureAffixe,
  CMesureX,
  CMesureY,
} from '../../calculation/objects/measures'
import { CTestExistence } from '../../calculation/objects/tests'
import { calculationFailure } from '../../calculation/tree/failure'
import { choisitLongueurUnite } from '../../editing/order'
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import { asWritten, atMost } from '../../kernel/base/numbers'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { inTurn } from '../../kernel/model/listDisplay'
import { creePaneVariables } from '../../kernel/model/listFields'
import { pointeurParNatureCalcul } from '../../kernel/model/listNames'
import { create } from '../../kernel/model/record'
import type { CPt } from '../../objects/geometry/points'
import { type Amount, readAmount } from '../amounts'
import { does, type Operation } from '../operation'

/**
 * Flags shared by the entries: the result is a value for the caller, and for measures of
 * coordinates a frame must be found as well.
 */
const value = { gives: 'value' } as const
const inFrame = { ...value, frame: 'needed' } as const

/**
 * Guards every name given to a new calculation here. The form is checked first, then that no
 * calculation of the list bears the name, so the two errors can be told apart.
 */
function checkName(list: CListeObjets, name: string): void {
  if (!validationNomVariableOuCalcul(name))
    throw new Error(`This is not a valid name for a calculation: ${name}`)
  if (!validationNomCalculSansMessage(list, name))
    throw new Error(`A calculation with this name already exists: ${name}`)
}

/**
 * Factory of the coordinate measures. `rep` is mandatory, yet callers may leave it out: the flag
 * `frame: 'needed'` fills in the usual frame before mandatory options are checked.
 */
const measure = (type: ClassOf<CMesureX | CMesureAffixe>): Operation =>
  does(
    'a nameCalc rep',
    '',
    (scene, { a: pointMesure, nameCalc: nomCalcul, rep: repereAssocie }) => {
      checkName(scene.list, nomCalcul)
      return scene.add(create(type, scene.list, { pointMesure, nomCalcul, repereAssocie }))
    },
    inFrame,
  )

/** What is computed by a formula, with the names of its variables. */
function byFormula(
  type: ClassOf<CCalcul | CFonc>,
  language: FormulaLanguage,
  variable?: string,
): Operation {
  // The default `variable` decides two things: whether the operation accepts `varName` at all, and
  // which name the variable has without it. `addFunc` passes 'x' and `addFuncComp` 'z'; plain
  // calculations pass none.
  return does(
    'nameCalc formula',
    variable ? 'varName' : '',
    (scene, { nameCalc: nomCalcul, formula, varName }) => {
      const { list } = scene
      checkName(list, nomCalcul)
      // An empty `varName` passes its reader, so `||` is used for it to fall back to the default
      // too.
      const nomsVariables = varName || variable
      // Complex formulas have the real part of a variable as a name of its own.
      const blank = create(type, list, {
        nomCalcul,
        ...(nomsVariables && { nomsVariables }),
      } as object)
      // The parser has to know the names of the variables, and the unfinished object supplies
      // them. That is why it is created first, without a formula, and gets `calcul` only
      // afterwards. It enters the figure once the formula has been read, so an invalid one leaves
      // nothing behind.
      const calcul = language.read(list, formula, blank.variableFormelle())
      if (calcul === null) throw new Error(`This formula is not valid: ${formula}`)
      return scene.add(Object.assign(blank, { calcul }))
    },
    value,
  )
}

/**
 * True for a constant written as a number, not for a formula or a name that merely has a numeric
 * value.
 */
const isNumber = ({ given }: Amount) => typeof given === 'number'

/** Tells whether a value of some kind can be computed at present. */
function test(option: 'x' | 'z', kinds: NatureMask): Operation {
  // Used in the error texts only, which name the operation the caller sees.
  const name = option === 'x' ? 'addTest' : 'addTestComp'
  return does(
    `${option} nameCalc`,
    '',
    (scene, options) => {
      // The option to read, `x` or `z`, is known only at run time, which the typed options cannot
      // express; hence the cast.
      const { given } = (options as unknown as Record<string, Amount>)[option]
      const { list } = scene
      // A constant can always be computed, so a test of it would say nothing; the test needs an
      // object whose existence can change.
      if (typeof given === 'number')
        throw new Error(`${name} needs a value of the figure or its name, not a number`)
      // A string must be the name of a value of the right kind: `kinds` covers real values for `x`
      // and complex ones for `z`. An object given directly is used as it is.
      const found = typeof given === 'string' ? pointeurParNatureCalcul(list, kinds, given) : given
      if (found === null) throw new Error(`${name}: there is no value named ${given}`)
      checkName(list, options.nameCalc)
      const valeurAssociee = found as CElementBase as CValDyn
      return scene.add(
        create(CTestExistence, list, { nomCalcul: options.nameCalc, valeurAssociee }),
      )
    },
    value,
  )
}

/**
 * Length and abscissa measures are refused when one of their points has an empty name.
 */
const haveNames = (...points: readonly CPt[]) => points.every(({ nom }) => nom !== '')

export const numberOperations = {
  addXMeasure: measure(CMesureX),
  addYMeasure: measure(CMesureY),
  addZMeasure: measure(CMesureAffixe),
  addLengthMeasure: does(
    'a b',
    '',
    (scene, { a: point1, b: point2 }) => {
      if (!haveNames(point1, point2))
        throw new Error('To measure a length, both points must have names')
      // A length is measured against the unit length, which `setUnity` chooses; so that call has
      // to come before any length measure.
      if (scene.list.pointeurLongueurUnite === null)
        throw new Error('The figure has no unit length')
      return scene.add(create(CLongueur, scene.list, { point1, point2 }))
    },
    value,
  ),
  addAbsMeasure: does(
    'b o a nameCalc',
    '',
    (scene, { b: pointMesure, o: origine, a: extremite, nameCalc: nomCalcul }) => {
      if (!haveNames(pointMesure, origine, extremite))
        throw new Error('To measure an abscissa, all three points must have names')
      checkName(scene.list, nomCalcul)
      const places = { pointMesure, origine, extremite }
      return scene.add(create(CMesureAbscisse, scene.list, { ...places, nomCalcul }))
    },
    value,
  ),
  setUnity: does('a b', '', (scene, { a: point1, b: point2 }) => {
    const { list } = scene
    // The unit length can be set once. A second call is refused, so lengths already measured keep
    // their unit.
    if (list.pointeurLongueurUnite !== null) throw new Error('The figure already has a unit length')
    // The unit is itself a length measure. It is created directly, because `addLengthMeasure`
    // would ask for the unit that is about to be set, and it has to be in the figure before it is
    // chosen.
    choisitLongueurUnite(list, scene.add(create(CLongueur, list, { point1, point2 })))
  }),
  addCalc: byFormula(CCalcul, CalcParser),
  addCalcComp: byFormula(CCalculComplexe, ComplexCalcParser),
  addCalcMat: byFormula(CCalcMat as ClassOf<CElementBase> as ClassOf<CCalcul>, MatrixCalcParser),
  addFunc: byFormula(CFonc, CalcParser, 'x'),
  addFuncComp: byFormula(CFoncComplexe, ComplexCalcParser, 'z'),
  addVariable: does(
    'nameCalc val min max step',
    'dialog',
    (scene, { nameCalc: nomCalcul, dialog = false, ...bounds }) => {
      const { list } = scene
      const given = [bounds.val, bounds.min, bounds.max, bounds.step]
      // Tests the written form of all four: a formula is refused even where its value would fit.
      if (!given.every(isNumber))
        throw new Error('Variable creation error: val, min, max and step must be constants')
      const [valeur, valeurMini, valeurMaxi, valeurPas] = given.map(each =>
        asWritten(each.given as number),
      )
      // Both ends of the range belong to it.
      const fits = atMost(valeurMini, valeur) && atMost(valeur, valeurMaxi)
      const range = valeurMaxi - valeurMini
      // The range must be longer than 0 and hold at least one step. With min 0, max 10, val 2 and
      // step 1 the range is 10 and the variable is accepted; step 11 fails because 11 exceeds 10,
      // and min equal to max fails because the range is 0.
      if (!fits || range <= 0 || valeurPas <= 0 || !atMost(valeurPas, range))
        throw new Error('Variable creation error: incorrect values')
      checkName(list, nomCalcul)
      // The bounds and the step are stored twice, as numbers and as the strings that stand for
      // them, and both must agree.
      const variable = scene.add(
        create(CVariableBornee, list, {
          nomCalcul,
          valeur,
          valeurMini,
          valeurMaxi,
          valeurPas,
          dialogueAssocie: dialog,
          chaineValeurMini: String(valeurMini),
          chaineValeurMaxi: String(valeurMaxi),
          chaineValeurPas: String(valeurPas),
        }),
      )
      // The pane is made after the variable has been added, so that the variable is in the list by
      // then.
      if (dialog) inTurn(list, () => creePaneVariables(list))
      return variable
    },
    value,
  ),
  addDerivative: does(
    'calc nameCalc',
    '',
    (scene, { calc, nameCalc: nomCalcul }) => {
      checkName(scene.list, nomCalcul)
      // `noDer` already keeps derivatives out, but the reader still accepts calculations without a
      // variable and functions of other kinds; only a real function of one variable can be derived
      // here.
      if (!calc.estDeNatureCalcul(CalcNatures.NFoncR1Var))
        throw new Error('The object given as calc is neither a calculation nor a function')
      return scene.add(create(CDerivee, scene.list, { nomCalcul, fonctionAssociee: calc as CFonc }))
    },
    { ...value, noDer: true },
  ),
  addTest: test('x', CalcNatures.NTteValR),
  addTestComp: test('z', CalcNatures.NTteValC),
  addMatrix: does(
    'nameCalc mat',
    '',
    (scene, { nameCalc: nomCalcul, mat }) => {
      const { list } = scene
      checkName(list, nomCalcul)
      // The reader of `mat` has checked the shape and the terms but left them as written. Here
      // each number, formula or calculation becomes an amount, and the rows keep their order.
      const tabVal = mat.map(row => row.map(term => readAmount(list, 'mat', term).value))
      return scene.add(create(CMatrice, list, { nomCalcul, tabVal }))
    },
    value,
  ),
  getFuncImage: does(
    'calc x',
    '',
    ({ list }, { calc, x }) => {
      // The reader of `calc` accepts more than functions, so the kind is tested before anything is
      // evaluated.
      if (!calc.estDeNatureCalcul(CalcNatures.NFoncR1Var))
        throw new Error('Argument calc of getFuncImage must be a real function')
      if (!isNumber(x)) throw new Error('Argument x of getFuncImage must be a number')
      // Starts the count of iterations afresh, so that earlier computations do not weigh on this
      // one.
      list.initialiseNombreIterations()
      try {
        // Three failures end in the same error below: no formula, a formula that has no value
        // here, and an exception during the computation. That is why the catch is empty.
        if (calc.calcul?.existePourFonc()) return calc.rendValeurFonction(false, x.given as number)
      } catch {}
      // Formulas fail with one error for all: programs could not say where, and in Python only once.
      throw new Error(`${calculationFailure.message} : ${calc.getNom()}(${x.given})`)
    },
    value,
  ),
} satisfies Record<string, Operation>
