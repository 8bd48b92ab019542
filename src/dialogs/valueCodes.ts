import type { CValDyn } from '../calculation/objects/CValDyn'
import { infoHist } from '../editing/descriptions'
import { select } from '../editing/queries'
import { createHtmlElement } from '../kernel/base/dom'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import { type About, checkbox, choice, constant, type Entered, lastBefore, when } from './fields'
import { type Form, form } from './form'

const { NTteValRPourComDyn, NTteValPourComDynSaufFonc, NTteValPourComDynSaufFoncSaufComp } =
  CalcNatures
const { NCalcouFoncParFormule, NMatrice, NTteMatrice, NTteValC } = CalcNatures

/** The values of some kinds that a text can name: those before it, and of two with one name the nearer. */
function namedValues(about: About, ...kinds: NatureMask[]) {
  const before = kinds.flatMap(calculation =>
    select(about.list, { calculation, upTo: lastBefore(about) }),
  )
  const byName = new Map(before.map(value => [value.getNom(), value]))
  return before.filter(value => byName.get(value.getNom()) === value)
}

const value = (label: TextKey, ...kinds: NatureMask[]) =>
  choice(label, about => namedValues(about, ...kinds).map(each => [each, each.getNom()]))

/** What the chosen value is, and the code that will stand for it. */
function codePreview(codeOf: (entered: Entered) => string) {
  return () => {
    const element = createHtmlElement('div', { class: 'code' })
    const info = createHtmlElement('p')
    const code = createHtmlElement('code', { dir: 'ltr', title: getTitle('InsDynDlg3') })
    element.append(info, code)
    const show = (entered: Entered) => {
      info.textContent = infoHist(entered.value as CValDyn)
      code.textContent = codeOf(entered)
    }
    return { element, show }
  }
}

/** A dialog that ends with a code to be put into a text. */
export interface CodeForm {
  readonly button: TextKey
  /** Whether the figure has something to insert. */
  available(about: About): boolean
  // biome-ignore lint/suspicious/noExplicitAny: each form has fields of its own
  readonly form: Form<any>
  codeOf(entered: Entered): string
}

const is = (kinds: NatureMask) => (above: Entered) =>
  (above.value as CValDyn | undefined)?.estDeNatureCalcul(kinds) === true

const hasNoSign = (above: Entered) => is(NTteMatrice)(above) || is(NTteValC)(above)

/** The value that something has at the moment, with so many decimals. */
function valueCode(latex: boolean): CodeForm {
  const kinds = latex ? NTteValPourComDynSaufFonc : NTteValRPourComDyn
  const codeOf = ({ value, fraction, digits, plus }: Entered) => {
    const options = [
      (value as CValDyn).getNom(),
      // Two decimals are what a code means without a number.
      ...(fraction || digits === undefined || digits === 2 ? [] : [digits]),
      ...(plus ? ['+'] : []),
    ].join(',')
    if (!latex) return `#Val(${options})`
    return `\\${fraction ? 'ValFrac' : 'Val'}{${options}}`
  }
  return {
    button: 'InsVal',
    available: about => namedValues(about, kinds).length > 0,
    codeOf,
    form: form({
      title: 'InsDynDlg1',
      fields: {
        value: value('ChoixValeur', kinds),
        fraction: when(
          above => latex && is(NTteValPourComDynSaufFoncSaufComp)(above),
          checkbox('FracRat'),
        ),
        digits: when(
          above => above.fraction !== true,
          constant('Decimales', { min: 0, max: 16, start: 2 }),
        ),
        plus: when(above => !hasNoSign(above), checkbox('InsDynDlg2')),
      },
      preview: codePreview(codeOf),
    }),
  }
}

/** How LaTeX shows a formula: with values in place of names, simplified or not, or as it is written. */
const ways = { ForSimp: 'InsForDlg3', ForRep: 'InsForDlg4', For: 'InsForDlg5' } as const

/** The formula of a calculation or function. */
function formulaCode(latex: boolean): CodeForm {
  const kinds = latex ? [NCalcouFoncParFormule, NMatrice] : [NCalcouFoncParFormule]
  const codeOf = ({ value, way, fraction }: Entered) => {
    const name = (value as CValDyn).getNom()
    return latex ? `\\${way}${fraction ? 'Frac' : ''}{${name}}` : `#For(${name})`
  }
  return {
    button: 'InsForDlg1',
    available: about => namedValues(about, ...kinds).length > 0,
    codeOf,
    form: form({
      title: 'InsForDlg1',
      fields: {
        value: value('InsForDlg2', ...kinds),
        way: when(
          () => latex,
          choice('InsForDlg1', () =>
            Object.entries(ways).map(([way, key]) => [way, getText(key)] as const),
          ),
        ),
        fraction: when(above => above.way === 'ForSimp', checkbox('FracRat')),
      },
      preview: codePreview(codeOf),
    }),
  }
}

export const valueCodes = (latex: boolean) => [valueCode(latex), formulaCode(latex)]
