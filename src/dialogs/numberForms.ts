/*
 * Declares the dialog forms for entering numeric objects, from calculations, variables and
 * functions to searches, sequences, sums and tests. A form is a set of named fields: build makes a
 * field's control, and read answers with a value or an error. Many fields depend on what was
 * entered above them, as a formula depends on the names of its variables, so both the order and
 * the names of the fields matter. Checks that need several values at once stand in verify, and
 * what is shown during typing comes from preview.
 */
import {
  CalcParser,
  ComplexCalcParser,
  type FormulaLanguage,
  MatrixCalcParser,
} from '../calculation/language/CalcParser'
import { validationNomVariableOuCalcul } from '../calculation/language/names'
import {
  CCalcul,
  CCalculComplexe,
  type CFonc,
  type CFoncNVar,
} from '../calculation/objects/CCalcul'
import type { CCalculAncetre, CValDyn } from '../calculation/objects/CValDyn'
import { CValeur, type CValeurComp } from '../calculation/objects/CValeur'
import type { CVariableBornee } from '../calculation/objects/CVariableBornee'
import type { CDerivee, CDeriveePartielle } from '../calculation/objects/derivatives'
import { CCalcMat } from '../calculation/objects/matrices'
import { isLeftByRounding } from '../calculation/objects/roundings'
import type { CCb, Names } from '../calculation/tree/CCb'
import { complexNames } from '../calculation/tree/complexContext'
import { fonctionsSansDerivee, select } from '../editing/queries'
import { uniteDegre } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import { asWritten, atMost, formatNumber } from '../kernel/base/numbers'
import { getText, getUiLanguage, type TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import {
  type About,
  between,
  calculationName,
  checkbox,
  choice,
  complex,
  constant,
  type Entered,
  type Field,
  formula,
  input,
  lastBefore,
  must,
  parsed,
  refined,
  straightened,
  text,
  tree,
  when,
  withMark,
} from './fields'
import { form } from './form'
import { frame, isEquation } from './geometryForms'
import { matrixPicture } from './matrixForms'
import { pick } from './pickers'

const {
  NFonction,
  NFoncR1Var,
  NFoncRNvar,
  NTteFoncRouC,
  NTteValR,
  NTteValC,
  NTteValROuC,
  NVariable,
  NCalcouFoncParFormule,
} = CalcNatures

/**
 * The plain name field, shared by the forms below that need neither a label nor an option of their
 * own.
 */
const nomCalcul = calculationName('NomCalcul')

// Calculations

/** A formula, and below it the unit of angles where it has sines or the like. */
function calcul(language: FormulaLanguage, names?: (above: Entered) => Names): Field<CCb> {
  // For functions, names gives the variables from what is entered above; plain calculations pass
  // nothing.
  const field = tree('Formule', language, { names })
  return {
    ...field,
    build(about, now) {
      const control = field.build(about, now)
      const { texts, uniteAngle } = about.list
      const unit = createHtmlElement('span', { class: 'help' })
      // French typography wants a no-break space before the colon.
      const colon = getUiLanguage() === 'fr' ? '\u00a0:' : ':'
      const name = getText(uniteAngle === uniteDegre ? 'Degre' : 'Radian')
      unit.textContent = `${getText('UniteAngFig')}${colon} ${name}`
      return {
        ...control,
        // Each read also brings the line about the unit up to date, then hands on the answer of
        // the wrapped control unchanged.
        read(above) {
          // The row is whatever parent the input has at this moment; while it has none, the unit
          // is not put anywhere.
          const { value, parentElement: row } = control.element as HTMLInputElement
          const typed = value.toLowerCase()
          // This is a search in the text and not a parse, so it works on a formula that is still
          // incomplete. It finds endings too: where the sine is called 'sin', 'arcsin(' counts as
          // well.
          const takesAngles = [texts.sin, texts.cos, texts.tan].some(f => typed.includes(`${f}(`))
          // It is the same span each time, so appending it again moves it and does not add a
          // second one.
          if (takesAngles) row?.append(unit)
          else unit.remove()
          return control.read(above)
        },
      }
    },
  }
}

/** A number with six decimals, or with its exponent where these would leave little of it. */
function shownWorth(worth: number, value: CCalcul): string {
  if (Math.abs(worth) >= 1e-4 || isLeftByRounding(value))
    return value.rendChaineValeurPourCommentaire(6)
  // A worth of 0.0000123456 is split into '1.234560' and '-5'. Only the digits go through
  // formatNumber, which is told the figure's decimal sign; the exponent is put back behind them as
  // it is.
  const [digits, exponent] = worth.toExponential(6).split('e')
  return `${formatNumber(Number(digits), 6, value.listeProprietaire.decimalDot)}e${exponent}`
}

/** A calculation, which says what it is worth while its formula is typed. */
function calculation(title: TextKey, type: typeof CCalcul, language: FormulaLanguage) {
  // Matrix calculations set isCalled as functions, derivatives and sequences do; real and complex
  // calculations leave it off.
  const isCalled = language === MatrixCalcParser
  return form({
    title,
    fields: { nomCalcul: calculationName('NomCalcul', { isCalled }), calcul: calcul(language) },
    preview({ list }) {
      const element = createHtmlElement('output', { class: 'worth', dir: 'ltr' })
      return {
        element,
        show({ calcul }) {
          // Emptied first, so that each early return below leaves the preview blank and not with
          // the worth of an earlier formula.
          element.replaceChildren()
          if (calcul === undefined) return
          // A temporary object of the form's own type carries the formula, so that it is computed
          // as the finished calculation will be. It has to be positioned before its existence and
          // its worth are read.
          const value = Object.assign(new type(list), { calcul })
          value.positionne(false)
          if (!value.existe) return
          const worth = value.rendValeurMat()
          // The worth is either a number, written as text, or a matrix, which is drawn.
          if (typeof worth === 'number') element.append(`= ${shownWorth(worth, value)}`)
          else element.append('= ', matrixPicture(worth.to2DArray(), list))
        },
      }
    },
  })
}

export const calculationForm = calculation('CalculReel', CCalcul, CalcParser)
export const complexCalculationForm = calculation('CalculComp', CCalculComplexe, ComplexCalcParser)
export const matrixCalculationForm = calculation('CalculMat', CCalcMat, MatrixCalcParser)

// Variables

type Bound = 'valeurMini' | 'valeurMaxi' | 'valeurPas'

/**
 * A number that a variable keeps, computed once from what is typed. It can name pi only: variables
 * stand right behind that, before all else. Bounds are also kept as they were typed.
 */
function bound(label: TextKey, name?: Bound): Field<number> {
  // Swaps the first letter for a capital one: 'valeurMini' gives 'chaineValeurMini' and
  // 'valeurPas' gives 'chaineValeurPas'. Without a name the key is not used, as both places below
  // test the name first.
  const stored = `chaineV${name?.slice(1)}` as 'chaineValeurMini'
  return {
    label,
    build(about, now) {
      const { list, object } = about
      const typed = name && (object as CVariableBornee | null)?.[stored]
      // The text typed earlier is preferred, so that a bound entered as 2*pi comes back in that
      // form; where it is missing or empty, the number itself is written.
      const shown = now === undefined ? '' : withMark(typed || formatNumber(now, 12), list)
      const element = input('text', { value: shown, dir: 'ltr' })
      // The present value is the one field without a name. It gets the focus when an existing
      // variable is opened, but not when a new one is made.
      element.autofocus = now !== undefined && name === undefined
      return {
        element,
        read() {
          // Untouched text gives back the very number it stands for. Reading it again could change
          // that number, since 1/3 written out by formatNumber is no longer exact.
          if (now !== undefined && element.value === shown) return { value: now }
          const answer = parsed(element.value, about, CalcParser, null, 0)
          if ('error' in answer) return answer
          // A formula can be well formed and still have no value, so it is computed once here and
          // refused if the result does not exist.
          const value = new CValeur(list, answer.value)
          value.positionne(false)
          if (!value.existe) return { error: 'ErrCalculNonExist' }
          // The text travels beside the number: ' 2*pi ' typed as the maximum gives about 6.283 as
          // the value and '2*pi' under 'chaineValeurMaxi'. The present value has no name and so
          // keeps no text.
          const also = name && { [stored]: element.value.trim() }
          return { value: asWritten(value.rendValeur()), also }
        },
      }
    },
  }
}

/** Whoever may not change a variable itself gives it one of its values. */
export const variableValueForm = form({
  title: 'Variable',
  fields: { valeur: bound('ValAct') },
  // The bounds are taken from the variable itself, so this form needs an existing object. Both
  // ends are allowed: between -5 and 5, the value 5 passes and 5.1 is refused with the range added
  // to the message.
  verify({ valeur }, { object }) {
    const { valeurMini: min, valeurMaxi: max } = object as CVariableBornee
    return valeur < min || valeur > max ? ['vardlg3', 'valeur', ` (${min} – ${max})`] : null
  },
})

export const variableForm = form({
  title: 'Variable',
  fields: {
    nomCalcul: calculationName('NomVar'),
    valeurMini: bound('ValMin', 'valeurMini'),
    valeurMaxi: bound('ValMax', 'valeurMaxi'),
    valeurPas: bound('ValPas', 'valeurPas'),
    valeur: bound('ValAct'),
    dialogueAssocie: checkbox('DlgAss'),
  },
  // The order counts: once the minimum is known to be below the maximum, their difference is
  // positive and can limit the step. From 0 to 10 a step of 10 passes, while 0 and 11 are refused.
  // Each error names the field that it belongs to.
  verify({ valeurMini: min, valeurMaxi: max, valeurPas: step, valeur }) {
    if (min >= max) return ['vardlg1', 'valeurMaxi']
    if (step <= 0 || !atMost(step, max - min)) return ['vardlg2', 'valeurPas']
    return atMost(min, valeur) && atMost(valeur, max) ? null : ['vardlg3', 'valeur']
  },
})

// Functions

const isName = (name: string) =>
  validationNomVariableOuCalcul(straightened(name)) ? null : 'NomInvalide'

/** The names of two to six variables; how many there are is settled when a function is made. */
const variables = (start: readonly string[]): Field<readonly string[]> => ({
  label: 'Variable',
  build(_about, now) {
    const element = createHtmlElement('div', { class: 'kvxVariables' })
    const count = createHtmlElement('select', {
      class: 'short',
      'aria-label': getText('NbVar'),
    })
    // Takes away the inputs alone, so that the list for the count stays in its place before them.
    const show = (names: readonly string[]) => {
      for (const old of element.querySelectorAll('input')) old.remove()
      element.append(
        ...names.map((value, i) =>
          input('text', {
            value,
            class: 'short',
            dir: 'auto',
            'aria-label': `${getText('Variable')} ${i + 1}`,
          }),
        ),
      )
    }
    if (now === undefined) {
      // The first option stands for two variables, so a place in the list is always the count less
      // two. Hence start must hold two to six names.
      for (let n = 2; n <= 6; n++) count.append(new Option(String(n)))
      count.selectedIndex = start.length - 2
      // Another count starts again from the usual letters: choosing 3 shows x, y and z, whatever
      // was typed before.
      count.addEventListener('input', () => show([...'xyztab'].slice(0, count.selectedIndex + 2)))
      element.append(count)
    }
    // For an existing function its own names are shown, and there is no list to change their
    // number.
    show(now ?? start)
    return {
      element,
      read() {
        const inputs = [...element.querySelectorAll('input')]
        // The first unsuitable name is reported together with its input, because the element holds
        // several of them.
        const part = inputs.find(({ value }) => isName(value) !== null)
        if (part !== undefined) return { error: 'NomInvalide', part }
        return { value: inputs.map(({ value }) => straightened(value)) }
      },
    }
  },
})

/**
 * One variable arrives as a string and several as an array; both become an array, so 'x' gives
 * ['x'] and ['x', 'y'] stays as it is. Before anything is entered the result is empty.
 */
const realNames = ({ nomsVariables = [] }: Entered) => [nomsVariables].flat() as string[]
/**
 * Forms for one variable and for several share these two fields, since realNames copes with both.
 * The names are asked for anew from the entries above, so a renamed variable counts in the
 * formula.
 */
const ofFunction = {
  real: calcul(CalcParser, realNames),
  complex: calcul(ComplexCalcParser, above => complexNames(realNames(above))),
}
const nomFonction = calculationName('NomFonction', { isCalled: true })
/**
 * The check looks at the straightened name and the refinement keeps that same form, so what is
 * stored is what was tested.
 */
const variable = (start: string, label: TextKey = 'Variable') =>
  refined(text(label, { start, check: isName }), name => ({ value: straightened(name) }))

export const functionForm = form({
  title: 'Fonction',
  fields: { nomCalcul: nomFonction, nomsVariables: variable('x'), calcul: ofFunction.real },
})
export const complexFunctionForm = form({
  title: 'FoncComp',
  fields: { nomCalcul: nomFonction, nomsVariables: variable('z'), calcul: ofFunction.complex },
})
/**
 * The names given are those a new function starts with, and their number sets the count that is
 * chosen at first.
 */
export const functionNVarForm = (...start: readonly string[]) =>
  form({
    title: 'Fonction',
    fields: { nomCalcul: nomFonction, nomsVariables: variables(start), calcul: ofFunction.real },
  })
export const complexFunctionNVarForm = (...start: readonly string[]) =>
  form({
    title: 'FoncComp',
    fields: { nomCalcul: nomFonction, nomsVariables: variables(start), calcul: ofFunction.complex },
  })

/**
 * Compared with true, so that a box without a value counts as not ticked.
 */
const withCurve = ({ avecCourbe }: Entered) => avecCourbe === true

/** A new function, and its curve in a frame. */
export const functionWithCurveForm = form({
  title: 'Fonction',
  fields: {
    ...functionForm.fields,
    avecCourbe: checkbox('TracerCourbe', true),
    rep: when(withCurve, frame),
    nombreDePoints: when(
      withCurve,
      constant('nbPtsCourbe', { min: 4, max: 5000, start: 500, error: 'nbPtsCourbeMsg' }),
    ),
  },
})

/** One of the variables of the function above, by its place. */
const variableOf = (label: TextKey): Field<number> =>
  choice(label, (_about, { fonctionAssociee }) => {
    // The function is found under the field name 'fonctionAssociee', which a form must therefore
    // use. Until one is chosen there is nothing to choose from. What is kept is the place: for
    // f(x, y), choosing y gives 1.
    const names = (fonctionAssociee as CCalculAncetre | undefined)?.variableFormelle() ?? []
    return names.map((name, i) => [i, name])
  })

export const derivativeForm = form({
  title: 'Der',
  fields: {
    nomCalcul: calculationName('DerDlg1', { isCalled: true }),
    fonctionAssociee: pick<CFonc>('DerDlg2', NFoncR1Var, about => {
      const now = (about.object as CDerivee | null)?.fonctionAssociee
      return fonctionsSansDerivee(about.list, lastBefore(about), now)
    }),
  },
})

export const partialDerivativeForm = form({
  title: 'DeriveePart',
  fields: {
    nomCalcul: calculationName('DerPartDlg1', { isCalled: true }),
    fonctionAssociee: pick<CFoncNVar>('DerDlg2', NFoncRNvar, about => {
      // What calls it does so with as many arguments.
      const count = (about.object as CDeriveePartielle | null)?.nombreVariables()
      const all = select(about.list, { calculation: NFoncRNvar, upTo: lastBefore(about) })
      // For a new derivative the count is undefined, which the pair contains, so each function
      // passes. For an existing one of two variables the count is 2, and only functions of two
      // variables remain.
      return all.filter(f => [undefined, (f as CCalculAncetre).nombreVariables()].includes(count))
    }),
    indiceVariableDerivation: variableOf('DerPartDlg2'),
  },
})

// Searches

const bounds = { a: formula('SolEqDlg5'), b: formula('SolEqDlg6') }
/**
 * Apart from the bounds because the integral takes those too, but asks for n in place of this.
 */
const incertitude = formula('SolEqDlg7')

export const solutionForm = form({
  title: 'SolEqDlg1',
  fields: {
    nomCalcul: calculationName('SolEqDlg2'),
    inconnue: variable('', 'SolEqDlg3'),
    equation: refined(
      tree('SolEqDlg4', CalcParser, { names: ({ inconnue }) => [inconnue as string] }),
      equation => {
        // The two escapes around the hint isolate it as left-to-right text, so that it keeps its
        // order within a message written from right to left.
        if (!isEquation(equation)) return { error: 'ErrSyntaxe', more: ' \u2066(… = …)\u2069' }
        // The unknown is the only name handed to the parser here, so it is variable 0. An equation
        // such as 2 = 3, in which it does not occur, is refused.
        return equation.dependDeVariable(0) ? null : { error: 'ch185' }
      },
    ),
    ...bounds,
    incertitude,
  },
})

/**
 * Maximum and minimum ask for the same things and differ in their texts alone.
 */
const extremum = (title: TextKey, name: TextKey) =>
  form({
    title,
    fields: {
      nomCalcul: calculationName(name),
      fonctionAssociee: pick<CFonc>('Fonction', NFonction),
      ...bounds,
      incertitude,
    },
  })
export const maximumForm = extremum('MaxDlg1', 'MaxDlg2')
export const minimumForm = extremum('MinDlg1', 'MinDlg2')

export const integralForm = form({
  title: 'Integ',
  fields: {
    nomCalcul,
    fonctionAssociee: pick<CFonc>('IntegDlg2', NFoncR1Var),
    ...bounds,
    n: {
      ...formula('IntegDlg3', { check: must('1 – 200', n => n > 0 && n <= 200) }),
      help: ['IntegDlg1'],
    },
  },
})

// Sequences, each with the kind of its function

/** How each term follows from those before it, by the number of variables of the function. */
const rules = ['u(n+1) = f(u(n))', 'u(n+1) = f(n, u(n))', 'u(n+2) = f(n, u(n+1), u(n))']

/** The rule of a sequence in signs, with the names as they are typed. */
function rule({ list }: About) {
  const element = createHtmlElement('output', { class: 'worth rule', dir: 'ltr' })
  return {
    element,
    // Without a function there is neither a name nor a number of variables to go by, so nothing is
    // written.
    show({ nomCalcul, fonctionAssociee }: { nomCalcul?: string; fonctionAssociee?: CFonc }) {
      if (fonctionAssociee === undefined) return
      const f = fonctionAssociee.getNom()
      // Until the sequence has a name it is shown as u, or as v if the function is itself called
      // u, so that the two can be told apart.
      const signs: Readonly<Record<string, string>> = {
        f,
        u: nomCalcul ?? (f === 'u' ? 'v' : 'u'),
        ',': list.decimalDot ? ',' : ';',
      }
      const written = rules[fonctionAssociee.nombreVariables() - 1]
      // All signs are replaced in one pass, so a name that contains u or f is not replaced again.
      // With a function g of two variables, a sequence w and a decimal comma, the text is 'w(n+1)
      // = g(n; w(n)), n ≥ 0'.
      element.textContent = `${written.replace(/[uf,]/g, sign => signs[sign])}, n\u00a0≥\u00a00`
    },
  }
}

const nombreTermes = formula('NbTerm', { check: between(1, 100_000) })

/**
 * The kind limits the functions on offer, and term makes the field for the first term, real or
 * complex to match.
 */
const sequence = <V extends CValeur | CValeurComp>(
  title: TextKey,
  kind: NatureMask,
  term: (label: TextKey) => Field<V>,
) =>
  form({
    title,
    fields: {
      nomCalcul: calculationName('suiteRecDlg1', { isCalled: true }),
      fonctionAssociee: pick<CFonc>('suiteRecDlg2', kind),
      premierTerme: term('PremTerm'),
      nombreTermes,
    },
    preview: rule,
  })

/** One in which two terms are given, and each other follows from the two before it. */
function sequence3<V extends CValeur | CValeurComp>(
  title: TextKey,
  kind: NatureMask,
  term: (label: TextKey) => Field<V>,
) {
  // The number of terms is taken out and put back last, so that the second term follows the first.
  // Adding it to the spread fields alone would place it behind the number of terms.
  const { nombreTermes, ...fields } = sequence(title, kind, term).fields
  return form({
    title,
    fields: { ...fields, deuxiemeTerme: term('chinfo186'), nombreTermes },
    preview: rule,
  })
}

/**
 * A function of two variables gets n and the term before, so one given term is enough; only with
 * three variables are two earlier terms needed, hence sequence3.
 */
export const sequenceForms = {
  real: sequence('SuiteRec', NFoncR1Var, formula),
  real2: sequence('SuiteRec2', CalcNatures.NFonction2Var, formula),
  real3: sequence3('SuiteRec3', CalcNatures.NFonction3Var, formula),
  complex: sequence('SuiteRecComplexe', CalcNatures.NFonctionComplexe, complex),
  complex2: sequence('SuiteRecComplexe2', CalcNatures.NFonctionComplexe2Var, complex),
  complex3: sequence3('SuiteRecComplexe3', CalcNatures.NFonctionComplexe3Var, complex),
}

// What is computed from another value

export const complexPartForm = (title: TextKey) =>
  form({ title, fields: { nomCalcul, complexeAssocie: pick<CValDyn>('Valeur', NTteValC) } })

export const existenceForm = form({
  title: 'TestExistence',
  fields: { nomCalcul, valeurAssociee: pick<CValDyn>('Valeur', NTteValROuC) },
})

export const factorsForm = form({
  title: 'MatDecomp',
  fields: { nomCalcul, nb: pick<CValDyn>('DecompDlg1', NTteValR) },
})

export const frameValueForm = (title: TextKey) => form({ title, fields: { nomCalcul, rep: frame } })

/**
 * The term may be any real value, but the index has to be a variable of the figure.
 */
const sum = (title: TextKey, term: TextKey) =>
  form({
    title,
    fields: {
      nomCalcul,
      terme: pick<CValDyn>(term, NTteValR),
      indice: pick<CVariableBornee>('VarInd', NVariable),
      indiceMin: formula('chinfo117'),
      indiceMax: formula('chinfo118'),
    },
  })
export const sumForm = sum('SomInd', 'ValSom')
export const productForm = sum('ProdInd', 'ValProd')

// Tests

/** Another formula of the same kind as the one above. */
const compared = (label: TextKey) =>
  pick<CCalcul>(label, NCalcouFoncParFormule, (about, { calcul1 }) => {
    // The kind of the first formula decides what may stand beside it, so nothing is on offer until
    // that one is chosen.
    if (calcul1 === undefined) return []
    const first = calcul1 as CElementBase
    const calculation = first.getNatureCalcul()
    const all = select(about.list, { calculation, upTo: lastBefore(about) })
    // The first formula is of its own kind and would be found too; it is taken out so that it is
    // not compared with itself.
    return all.filter(other => other !== first)
  })

/** How a formula is prepared before it is compared. */
const preparation = (replaced: string, start: boolean) =>
  [
    checkbox('RempVal', start),
    when(above => above[replaced] === true, checkbox('SupMul1', start)),
  ] as const
/**
 * The string has to be the name under which the first box stands in the form, because the second
 * box looks it up there and applies only while the first is ticked.
 */
const [remplacementValeurs1, eliminMultUn1] = preparation('remplacementValeurs1', true)
const [remplacementValeurs2, eliminMultUn2] = preparation('remplacementValeurs2', false)

/**
 * The first formula has to stand above the second, whose choices depend on it, and each box for
 * replacing above the box that depends on it.
 */
const comparison = (title: TextKey, first: TextKey, second: TextKey) =>
  form({
    title,
    fields: {
      nomCalcul,
      calcul1: pick<CCalcul>(first, NCalcouFoncParFormule),
      remplacementValeurs1,
      eliminMultUn1,
      calcul2: compared(second),
      remplacementValeurs2,
      eliminMultUn2,
      equivalenceDecimalFracIrr: checkbox('EqDecFr', true),
      test: formula('CondEx', { start: '1' }),
    },
  })
export const equivalenceForm = comparison('TestEq', 'AComp', 'CompAvec')
export const factorisationForm = comparison('TestFact', 'FacComp', 'FactAttendu')

/**
 * Both formulas are picked freely: unlike in a comparison, the second may be of another kind than
 * the first, or the same one.
 */
export const sameOperationForm = form({
  title: 'TestEqNatOp',
  fields: {
    nomCalcul,
    calcul1: pick<CCalcul>('AComp', NCalcouFoncParFormule),
    calcul2: pick<CCalcul>('CompAvec', NCalcouFoncParFormule),
  },
})

/**
 * The function is kept under the name that variableOf looks for, and real and complex functions
 * are both admitted.
 */
export const dependenceForm = form({
  title: 'TestDepVar',
  fields: {
    nomCalcul,
    fonctionAssociee: pick<CCalcul>('Fonction', NTteFoncRouC),
    indiceVariable: variableOf('DepRap'),
  },
})
