import { Matrix } from 'ml-matrix'
import { CalcParser } from '../calculation/language/CalcParser'
import { genereNomPourCalcul } from '../calculation/language/names'
import type { CValDyn } from '../calculation/objects/CValDyn'
import { CValeur } from '../calculation/objects/CValeur'
import { select } from '../editing/queries'
import { createHtmlElement, isComposing } from '../kernel/base/dom'
import { CalcNatures } from '../kernel/base/kinds'
import { asWhole, formatNumber, isWhole } from '../kernel/base/numbers'
import { getText, type TextKey } from '../kernel/base/texts'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import {
  type About,
  type Control,
  calculationName,
  constant,
  type Field,
  formula,
  must,
  readPart,
  refined,
  tree,
} from './fields'
import { form } from './form'
import { frame } from './geometryForms'
import { pick } from './pickers'

/** The terms of a matrix, row by row. */
type Terms = readonly (readonly CValeur[])[]

const nomCalcul = calculationName('NomMat', {
  start: ({ list }) => genereNomPourCalcul(list, 'mat'),
  isCalled: true,
})

/** Most terms of a matrix, and of one that has a field for each. */
const mostTerms = 100_000
const mostFields = 200
/** Most points of a cloud. */
const mostPoints = 5000

const tooMany = (most: number) =>
  ({ error: 'nbCelMax1', more: `${most}${getText('nbCelMax2')}` }) as const

/** As much of a matrix as tells whether it is the right one. */
export function matrixPicture(rows: readonly (readonly number[])[], list: CListeObjets) {
  const [height, width] = [6, 8]
  const table = createHtmlElement('table', { class: 'kvxMatrix', dir: 'ltr' })
  const row = (cells: readonly string[]) => {
    const line = table.insertRow()
    for (const cell of cells) line.insertCell().textContent = cell
  }
  for (const cells of rows.slice(0, height)) {
    const shown = cells.slice(0, width).map(x => formatNumber(x, 4, list.decimalDot))
    row(cells.length > width ? [...shown, '⋯'] : shown)
  }
  if (rows.length > height) row(['⋮'])
  const size = table.createCaption()
  size.textContent = `${rows.length} × ${rows[0].length}`
  return table
}

/** A field for each term. A size that changes keeps what has been typed. */
const grid: Field<Terms> = {
  label: 'Matrice',
  build(about, now) {
    const element = createHtmlElement('div', { class: 'kvxGrid', dir: 'ltr' })
    const cells = new Map<string, Control<CValeur>>()
    const cell = (i: number, j: number) => {
      const key = `${i + 1}, ${j + 1}`
      const known = cells.get(key)
      if (known !== undefined) return known
      const made = formula('Valeur', { start: '0' }).build(about, now?.[i][j])
      made.element.setAttribute('aria-label', key)
      // A press leaves the caret behind a zero that nobody wants.
      const field = made.element as HTMLInputElement
      field.className = 'short'
      field.addEventListener('click', () => {
        if (field.value === '0') field.select()
      })
      cells.set(key, made)
      return made
    }
    let shown: readonly (readonly Control<CValeur>[])[] = []
    const show = (rows: number, columns: number) => {
      if (shown.length === rows && shown[0]?.length === columns) return
      shown = Array.from({ length: rows }, (_, i) =>
        Array.from({ length: columns }, (_, j) => cell(i, j)),
      )
      element.style.gridTemplateColumns = `repeat(${columns}, minmax(56px, 1fr))`
      element.replaceChildren(...shown.flat().map(each => each.element))
    }
    return {
      element,
      language: CalcParser,
      read(above) {
        const { lignes = now?.length ?? 0, colonnes = now?.[0].length ?? 0 } = above
        const [rows, columns] = [lignes as number, colonnes as number]
        if (rows * columns > mostFields) return tooMany(mostFields)
        show(rows, columns)
        let doubt: TextKey | undefined
        const value: CValeur[][] = []
        for (const row of shown) {
          const terms: CValeur[] = []
          for (const each of row) {
            const answer = readPart(each, above)
            if ('error' in answer) return answer
            doubt ??= answer.doubt
            terms.push(answer.value)
          }
          value.push(terms)
        }
        return { value, doubt }
      },
    }
  },
}

/** A size that anybody can type; the number of terms is looked at where they are. */
const size = (label: TextKey, start: number) => constant(label, { min: 1, max: mostTerms, start })

/** Enter leads on to the next row, where all is filled in but nothing was said yet. */
const leadingOn = <T>(field: Field<T>): Field<T> => ({
  ...field,
  build(about, now) {
    const control = field.build(about, now)
    control.element.addEventListener('keydown', event => {
      const next = control.element.closest('.field')?.nextElementSibling?.querySelector('input')
      if (event.key !== 'Enter' || isComposing(event) || !next) return
      event.preventDefault()
      event.stopPropagation()
      next.select()
    })
    return control
  },
})

export const matrixForm = form({
  title: 'Matrice',
  fields: {
    nomCalcul: leadingOn(nomCalcul),
    lignes: leadingOn(size('NbLi', 2)),
    colonnes: leadingOn(size('NbCo', 2)),
    tabVal: grid,
  },
})

/** Blanks between thousands, or in any groups behind a decimal mark. */
const blanks = /(?<=\d)\s(?=\d{3}(?!\d))|(?<=[.,]\d{3}.*)\s(?=\d)/g
/** Commas between thousands, or anywhere before a decimal point. */
const commas = /(?<=^[-+]?[1-9]\d{0,2}(,\d{3})*),(?=\d{3}(,|$))|,(?=.*\.)/g

/** The number in a cell with this decimal mark; the other one can only part thousands. */
function cellNumber(cell: string, mark: string): number {
  const digits = cell.trim().replace(blanks, '').replace('−', '-')
  return Number(digits.replace(/[.,]/g, sign => (sign === mark ? '.' : ',')).replace(commas, ''))
}

/**
 * Reads cells that were copied from a worksheet. Whether 1,234 is more than a thousand is told by the other
 * ones; if not, the last mark in each cell is the decimal one.
 */
function cellReader(cells: readonly string[]): (cell: string) => number {
  const marks = ['.', ','].filter(mark =>
    cells.every(cell => !Number.isNaN(cellNumber(cell, mark))),
  )
  const last = (cell: string) => (cell.lastIndexOf(',') > cell.lastIndexOf('.') ? ',' : '.')
  return cell => cellNumber(cell, marks.length === 1 ? marks[0] : last(cell))
}

/** Why the worksheet can have held other numbers than those that were read. */
function doubtAbout(
  cells: readonly string[],
  numberIn: (cell: string) => number,
): TextKey | undefined {
  // Where worksheets write 1 000 000, a comma or point can only be a decimal mark.
  const million = (1e6).toLocaleString([], { numberingSystem: 'latn' })
  const mark = { ',': '.', '.': ',' }[million[1]]
  const meant = cells.map(cell => (mark ? cellNumber(cell, mark) : numberIn(cell)))
  if (!meant.some(Number.isNaN) && meant.some((x, i) => x !== numberIn(cells[i])))
    return 'MilliersLus'
  return cells.some(cell => cell.trim() === '') ? 'CellulesVides' : undefined
}

/** What was copied from a worksheet: lines of cells between tabs. Empty lines at the end are none. */
const cellsOf = (text: string) =>
  text
    .replace(/[\r\n]+$/, '')
    .split(/\r?\n/)
    .map(line => line.split('\t'))

/** The same terms as text. Those that nobody has touched stay as they are, formulas included. */
const pasted: Field<Terms> = {
  label: 'TxtMat',
  build({ list }, now = []) {
    const before = now.map(row => row.map(term => term.chaineInfo()))
    // These have decimal points, whatever is typed beside them.
    const own = new Set(before.flat())
    const element = createHtmlElement('textarea', { class: 'kvxCells', dir: 'ltr', rows: '9' })
    element.spellcheck = false
    element.value = before.map(row => row.join('\t')).join('\n')
    return {
      element,
      read() {
        if (element.value.trim() === '') return { error: 'DonneesInvalides' }
        const cells = cellsOf(element.value)
        const width = cells[0].length
        if (cells.length * width > mostTerms) return tooMany(mostTerms)
        const others = cells.flat().filter(cell => !own.has(cell))
        const numberIn = cellReader(others)
        const value: CValeur[][] = []
        for (const [i, row] of cells.entries()) {
          const terms = row.map((cell, j) =>
            cell === before[i]?.[j]
              ? now[i][j]
              : new CValeur(list, own.has(cell) ? Number(cell) : numberIn(cell)),
          )
          if (row.length !== width || !terms.every(term => Number.isFinite(term.valeur)))
            return { error: 'DonneesInvalides' }
          value.push(terms)
        }
        return { value, doubt: doubtAbout(others, numberIn) }
      },
    }
  },
}

/** A picture of the matrix that the terms give. */
const showsTerms = ({ list }: About) => {
  const element = createHtmlElement('div')
  return {
    element,
    show({ tabVal = [] }: { readonly tabVal?: Terms }) {
      const rows = tabVal.map(row => row.map(term => term.rendValeur()))
      element.replaceChildren(...(rows.length > 0 ? [matrixPicture(rows, list)] : []))
    },
  }
}

export const pastedMatrixForm = form({
  title: 'MatriceParTxt',
  fields: { nomCalcul, tabVal: pasted },
  preview: showsTerms,
})

/** The terms of a matrix whose size is settled. */
export const termsForm = ({ tabVal }: { readonly tabVal: Terms }) =>
  tabVal.length * tabVal[0].length > mostFields
    ? form({ title: 'Matrice', fields: { nomCalcul, tabVal: pasted }, preview: showsTerms })
    : form({ title: 'Matrice', fields: { nomCalcul, tabVal: grid } })

// Matrices that compute their terms

/** As far as random values are stored. */
const farthest = 32767
const extreme = (label: TextKey, start: string) =>
  formula(label, {
    start,
    isNeeded: true,
    check: must(`±${farthest}`, x => Math.abs(Math.round(x)) <= farthest),
  })

export const randomMatrixForm = form({
  title: 'MatriceAleat',
  fields: {
    nomCalcul,
    lignes: size('NbLi', 1),
    colonnes: size('NbCo', 10),
    min: extreme('ValMin', '1'),
    // Without values new ones are drawn.
    max: {
      ...refined(extreme('ValMax', '10'), () => ({ also: { mat: new Matrix(0, 0) } })),
      help: ['MatAleatDlg1'],
    },
  },
  verify({ lignes, colonnes, min, max }) {
    if (lignes * colonnes > mostTerms)
      return ['nbCelMax1', 'lignes', `${mostTerms}${getText('nbCelMax2')}`]
    const range = max.rendValeur() - min.rendValeur()
    if (range < 0) return ['ErrMinMax', 'max']
    return range > 1000 ? ['ErrMatAleat1', 'max'] : null
  },
})

/** A number of rows or columns that can follow from other values. */
const computedSize = (label: TextKey) =>
  formula(label, {
    start: '3',
    check: must('0, 1, 2…', n => isWhole(n) && asWhole(n) >= 0),
  })

const rowAndColumn = ['i', 'j']

export const formulaMatrixForm = form({
  title: 'MatriceParForm',
  fields: {
    nomCalcul,
    nbrow: computedSize('NbLi'),
    nbcol: computedSize('NbCo'),
    calcul: tree('Formule', CalcParser, {
      // The identity, in the words of the user's language
      start: () => getText('formMat'),
      names: () => rowAndColumn,
    }),
  },
})

// What begins with a matrix, or with points

export const determinantForm = form({
  title: 'Det',
  fields: {
    nomCalcul: calculationName('NomCalcul'),
    matrice: pick<CValDyn>('Matrice', CalcNatures.NTteMatrice),
  },
})

export const coordinateMatrixForm = (title: 'MatriceCoord' | 'DtReg') =>
  form({ title, fields: { nomCalcul, rep: frame } })

/** The columns that a matrix has now. */
const columns = (matrix: CValDyn) => {
  const value = matrix.rendValeurMat()
  return typeof value === 'number' ? 1 : value.columns
}

export const tabMat2Col = (list: CListeObjets) =>
  select(list, { calculation: CalcNatures.NTteMatrice }).filter(matrix => columns(matrix) === 2)

export const cloudForm = form({
  title: 'NuagePt',
  fields: {
    matrice: refined(
      pick<CValDyn>('NuagePtDlg1', CalcNatures.NTteMatrice, ({ list }) => tabMat2Col(list)),
      matrix => {
        const { rows } = matrix.rendValeurMat() as Matrix
        return rows > mostPoints ? tooMany(2 * mostPoints) : null
      },
    ),
    rep: frame,
  },
})
