import {
  CalcParser,
  ComplexCalcParser,
  type FormulaLanguage,
  MatrixCalcParser,
  straight,
} from '../calculation/language/CalcParser'
import { validationNomCalculSansMessage } from '../calculation/language/names'
import type { CCalculAncetre } from '../calculation/objects/CValDyn'
import { CValeur, CValeurAngle, CValeurComp } from '../calculation/objects/CValeur'
import type { CCb, Names } from '../calculation/tree/CCb'
import { isFunctionName } from '../calculation/tree/functionTable'
import { directed } from '../editing/sentence'
import { createHtmlElement } from '../kernel/base/dom'
import type { NatureMask } from '../kernel/base/kinds'
import { asWhole, decimalsWithinLimit } from '../kernel/base/numbers'
import { mostLetters, mostTextBytes, Utf8Codec } from '../kernel/base/stream'
import type { TextKey } from '../kernel/base/texts'
import { ValueRef } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { withoutReserved } from '../kernel/model/reserved'
import type { Fields, Form, Values } from './form'

/** What a form is about: an object of the figure, or none while a new one is made. */
export interface Subject {
  readonly list: CListeObjets
  readonly object: CElementBase | null
}

export interface About extends Subject {
  /** The figure is an exercise, and the user solves it. */
  readonly inExercise?: boolean
  /** Tools put a point where there is none to designate. */
  readonly makesPoints?: boolean
  /** Whether the user may change an object: what an exercise gives stays as it is. */
  isOwn?(object: CElementBase): boolean
  /** Asks for something on the way, about the same object. */
  ask<F extends Fields>(form: Form<F>): Promise<Values<F> | null>
}

/** Place of the last object that a form may refer to: the last before its own. */
export const lastBefore = ({ list, object }: Subject): number =>
  (object !== null && list.contains(object) ? list.indexOf(object) : list.longueur()) - 1

/** What was entered in the fields above. */
export type Entered = Readonly<Record<string, unknown>>

export type Answer<T> =
  | {
      readonly value: T
      /** Accepted, though something about it is worth a word. */
      readonly doubt?: TextKey
      /** Other properties of the object that follow from the value. */
      readonly also?: Entered
    }
  /**
   * `at`: place of the mistake in the text; `more`: what the message goes on with; `part`: which of
   * several inputs it is in.
   */
  | {
      readonly error: TextKey
      readonly at?: number
      readonly more?: string
      readonly part?: HTMLInputElement
    }

/** A field on the screen. */
export interface Control<T> {
  readonly element: HTMLElement
  read(above: Entered): Answer<T>
  /** Whether it is a question at all, after what was entered above; otherwise it is left out. */
  applies?(above: Entered): boolean
  /** Completes when it can be read, where that takes time. */
  ready?(): Promise<void>
  /** Names of the figure can be picked into it: it is a formula in this language. */
  readonly language?: FormulaLanguage
  /** It takes an angle, of which some are usual. */
  readonly isAngle?: boolean
}

/** One row of a form. */
export interface Field<T> {
  readonly label: TextKey
  /** What it is called where that is no text of the program. */
  readonly caption?: string
  /** What to know before filling it in. */
  readonly help?: readonly TextKey[]
  /** What the figure must have for an answer to be possible. */
  readonly needs?: NatureMask
  /** Property with the object that the value belongs to, where the form is about more than its own. */
  readonly of?: string
  /** Title of the part of the form that begins with it. */
  readonly begins?: TextKey
  /** `now` is what the object has at present. */
  build(about: About, now: T | undefined): Control<T>
}

/** What is read of one of several inputs that make a field together: a mistake is in this one. */
export function readPart<T>({ element, read }: Control<T>, above: Entered): Answer<T> {
  const answer = read(above)
  return 'error' in answer ? { part: element as HTMLInputElement, ...answer } : answer
}

export const input = (type: string, attributes: Record<string, string> = {}) =>
  createHtmlElement('input', {
    type,
    autocomplete: 'off',
    spellcheck: 'false',
    ...attributes,
    ...(type === 'text' && { maxlength: mostLetters }),
  })

/** A text; `check` gives what is wrong with it. */
export function text(
  label: TextKey,
  { start = '', check }: { start?: string; check?: (text: string) => TextKey | null } = {},
): Field<string> {
  return {
    label,
    build(_about, now = start) {
      const element = input('text', { value: now, dir: 'auto' })
      return {
        element,
        read() {
          const error = check?.(element.value) ?? null
          return error === null ? { value: element.value } : { error }
        },
      }
    },
  }
}

/** A name as it was meant. */
export const straightened = (name: string) => straight(name).trim()

/** A number as the figure writes it. */
export const withMark = (written: string, list: CListeObjets) =>
  /^[+-]?\d*[.,]\d+$/.test(written) ? written.replace(/[.,]/, list.decimalDot ? '.' : ',') : written

/** The tree of what was typed, which can name only what stands before the object that the form is about. */
export function parsed(
  typed: string,
  about: About,
  language: FormulaLanguage,
  names: Names,
  last = lastBefore(about),
): Answer<CCb> {
  if (typed.trim() === '') return { error: 'ARemplir' }
  const known = withoutReserved(about.list)
  const written = language.written(known, typed.trim())
  const at = new ValueRef(0)
  const valid = language.verifieSyntaxe(known, written, at, last, names)
  if (language !== MatrixCalcParser && !decimalsWithinLimit(written))
    return { error: 'NbDecMax', at: at.getValue() ?? 0 }
  if (!valid) {
    const place = at.getValue() ?? 0
    // Sums and integrals need a letter of their own.
    const [letter] = /[\p{L}'"][\p{L}\d'"]*$/u.exec(written.slice(0, place).trimEnd()) ?? []
    const longer = written.replaceAll(new RegExp(`, *${letter}(?= *,)`, 'g'), '$&99')
    if (letter && language.verifieSyntaxe(known, longer, undefined, last, names))
      return { error: 'ExisteMemeNom', at: place - 1 }
    const withPoints = written.replaceAll(/(\d),(?=\d)/g, '$1.')
    // A semicolon, which can stand for a comma between arguments, was none in a number.
    const isDecimal =
      !typed.includes(';') &&
      withPoints !== written &&
      (/^\d,/.test(written.slice(place - 1)) ||
        language.verifieSyntaxe(known, withPoints, undefined, last, names))
    return { error: isDecimal ? 'ErrVirgule' : 'ErrSyntaxe', at: place }
  }
  return { value: language.parse(written, about.list, names, known) }
}

/** What is wrong with a value, and what the message goes on with. */
type Objection = readonly [error: TextKey, more?: string]

/** What a message says in signs, whatever the direction of its language. */
const inSigns = (allowed: string) => ` \u2066(${allowed})\u2069`

/** Refuses numbers that are not as they must be, which the message says in signs: "> 0". */
export const must =
  (be: string, fits: (x: number) => boolean) =>
  (x: number): Objection | null =>
    fits(x) ? null : ['Incorrect', inSigns(be)]

export const between = (min: number, max: number, whole = true) =>
  must(`${min} – ${max}`, given => {
    const x = whole ? asWhole(given) : given
    return x >= min && x <= max && (!whole || Number.isInteger(x))
  })

interface FormulaOptions {
  readonly start?: string
  readonly check?: (x: number) => Objection | null
  /** Something is made of its value at once: it must have one at present. */
  readonly isNeeded?: boolean
  /** The variables that it may have. */
  readonly names?: Names | ((above: Entered) => Names)
}

type Value = CValeur | CValeurAngle | CValeurComp

function valueField<V extends Value>(
  label: TextKey,
  language: FormulaLanguage,
  type: new (list: CListeObjets, calcul: CCb) => V,
  { start = '', check, isNeeded, names = null }: FormulaOptions,
): Field<V> {
  return {
    label,
    build(about, now) {
      const { list } = about
      const shown = now === undefined ? start : withMark(now.chaineInfo(), list)
      const element = input('text', { value: shown, dir: 'ltr', inputmode: 'text' })
      return {
        element,
        language,
        isAngle: (type as unknown) === CValeurAngle,
        read(above) {
          const variables = typeof names === 'function' ? names(above) : names
          // Shown with fewer decimals than it has, a value that nobody touched must stay the same.
          if (now !== undefined && variables === null && element.value === shown)
            return { value: now }
          const tree = parsed(element.value, about, language, variables)
          if ('error' in tree) return tree
          const value = new type(list, tree.value)
          if (variables !== null) return { value }
          value.positionne(false)
          if (!value.existe) return isNeeded ? { error: noValue } : { value, doubt: noValue }
          const [error, more] = check?.((value as CValeur).rendValeur()) ?? []
          return error === undefined ? { value } : { error, more }
        },
      }
    },
  }
}

const noValue = 'ErrCalculNonExist'

/** A number given by a formula. */
export const formula = (label: TextKey, options: FormulaOptions = {}): Field<CValeur> =>
  valueField(label, CalcParser, CValeur, options)

/** An angle in the figure's unit. */
export const angle = (label: TextKey, options: FormulaOptions = {}): Field<CValeurAngle> =>
  valueField(label, CalcParser, CValeurAngle, options)

export const complex = (
  label: TextKey,
  options: Omit<FormulaOptions, 'check'> = {},
): Field<CValeurComp> => valueField(label, ComplexCalcParser, CValeurComp, options)

interface TreeOptions {
  readonly start?: () => string
  /** The variables that it may have. */
  readonly names?: (above: Entered) => Names
}

/** A formula as such: what it is worth is left to the object that takes it. */
export function tree(
  label: TextKey,
  language: FormulaLanguage,
  { start = () => '', names = () => null }: TreeOptions = {},
): Field<CCb> {
  return {
    label,
    build(about, now) {
      const { variableFormelle } = (about.object as Partial<CCalculAncetre> | null) ?? {}
      const namesNow = variableFormelle?.call(about.object) ?? null
      const shown = now ? withMark(now.chaineTapee(namesNow), about.list) : start()
      const element = input('text', { value: shown, dir: 'ltr', class: 'long' })
      // To change a formula is why its form is opened again.
      element.autofocus = now !== undefined
      return {
        element,
        language,
        read(above) {
          const variables = names(above)
          const isSame = element.value === shown && `${variables ?? ''}` === `${namesNow ?? ''}`
          if (now !== undefined && isSame) return { value: now }
          return parsed(element.value, about, language, variables)
        },
      }
    },
  }
}

interface Range {
  readonly min: number
  readonly max: number
  /** Only whole numbers. */
  readonly whole?: boolean
  readonly start?: number
  /** What is said about a number outside. */
  readonly error?: TextKey
}

/** A number that stays as it is: an expression without names, computed once. */
export function constant(
  label: TextKey,
  { min, max, whole = true, start, error }: Range,
): Field<number> {
  return {
    label,
    build(about, now = start) {
      const { list } = about
      const shown = now === undefined ? '' : withMark(String(whole ? Math.round(now) : now), list)
      const element = input('text', { value: shown, dir: 'ltr', inputmode: 'decimal' })
      return {
        element,
        read() {
          if (now !== undefined && element.value === shown) return { value: now }
          // A number by itself can have either mark, whatever formulas have.
          const typed = element.value.replace(/^([^,]*\d),(\d+\s*)$/, '$1.$2')
          const tree = parsed(typed, about, CalcParser, null, -1)
          if ('error' in tree) return tree
          const value = new CValeur(list, tree.value)
          value.positionne(false)
          if (!value.existe) return { error: noValue }
          const wrong = between(min, max, whole)(value.valeur)
          if (wrong === null) return { value: whole ? asWhole(value.valeur) : value.valeur }
          return error === undefined ? { error: wrong[0], more: wrong[1] } : { error }
        },
      }
    },
  }
}

/** A field whose value is looked at once more: it can be wrong after all, or something follows from it. */
export const refined = <T>(
  field: Field<T>,
  look: (value: T, above: Entered, about: About) => Partial<Answer<T>> | null,
): Field<T> => ({
  ...field,
  build(about, now) {
    const control = field.build(about, now)
    return {
      ...control,
      read(above) {
        const answer = control.read(above)
        if ('error' in answer) return answer
        const found = look(answer.value, above, about) ?? {}
        return 'error' in found ? (found as Answer<T>) : { ...answer, ...found }
      },
    }
  },
})

/** A name for a file, of letters without accents, digits, underlines and such other signs. */
export const fileName = (others = ''): Field<string> =>
  refined(text('saveDlg1'), name => {
    const isAllowed = (sign: string) => /\w/.test(sign) || others.includes(sign)
    if (name !== '' && [...name].every(isAllowed)) return null
    const allowed = ['A–Z a–z 0–9 _', ...others.trim()].join(' ')
    return { error: 'NomFichierErr', more: inSigns(allowed) }
  })

/** A field that is only there after certain answers above it. */
export const when = <T>(applies: (above: Entered) => boolean, field: Field<T>): Field<T> => ({
  ...field,
  build: (about, now) => ({ ...field.build(about, now), applies }),
})

/**
 * The name of a calculation: a new one must be free, that of an object stays. What formulas call has
 * none of the names that built-in functions have in any language: its figure is read in all of them.
 */
export function calculationName(
  label: TextKey,
  { start, isCalled = false }: { start?: (about: About) => string; isCalled?: boolean } = {},
): Field<string> {
  return {
    label,
    build(about, now) {
      const element = input('text', { value: now ?? start?.(about) ?? '', dir: 'auto' })
      element.disabled = now !== undefined
      return {
        element,
        read() {
          if (now !== undefined) return { value: now }
          const name = straightened(element.value)
          if (name === '') return { error: 'ARemplir' }
          const valid =
            validationNomCalculSansMessage(withoutReserved(about.list), name) &&
            !(isCalled && isFunctionName(name))
          return valid ? { value: name } : { error: 'NomInvalide' }
        },
      }
    },
  }
}

export function checkbox(label: TextKey, start = false): Field<boolean> {
  return {
    label,
    build(_about, now = start) {
      const element = input('checkbox')
      element.checked = now
      return { element, read: () => ({ value: element.checked }) }
    },
  }
}

type Options<T> = readonly (readonly [value: T, text: string])[]

/**
 * One of some values, of any kind, each shown by its text; one alone is no question. They can follow
 * from what was entered above: then a new choice there begins with the first of them.
 */
export function choice<T>(
  label: TextKey,
  options: Options<T> | ((about: About, above: Entered) => Options<T>),
  start?: (about: About) => NoInfer<T> | undefined,
): Field<T> {
  return {
    label,
    build(about, now = start?.(about)) {
      const element = createHtmlElement('select')
      let rows: Options<T> = []
      let isNew = true
      const offer = (above: Entered) => {
        const offered = typeof options === 'function' ? options(about, above) : options
        const isSame = ([value, shown]: Options<T>[number], i: number) =>
          value === rows[i][0] && shown === rows[i][1]
        if (offered.length === rows.length && offered.every(isSame)) return
        const at = isNew ? offered.findIndex(([value]) => value === now) : 0
        isNew = false
        rows = offered
        element.replaceChildren(
          ...rows.map(([, shown]) => {
            const option = createHtmlElement('option')
            option.textContent = directed(shown)
            return option
          }),
        )
        element.selectedIndex = Math.max(at, 0)
        element.hidden = rows.length === 1
      }
      offer({})
      return {
        element,
        read(above) {
          offer(above)
          const chosen = rows[element.selectedIndex]
          return chosen === undefined ? { error: 'Incorrect' } : { value: chosen[0] }
        },
      }
    },
  }
}

/** A text of several lines. */
export const paragraph = (label: TextKey, start = ''): Field<string> => ({
  label,
  build(_about, now = start) {
    const element = createHtmlElement('textarea', { rows: 3, dir: 'auto' })
    element.value = now
    return {
      element,
      read() {
        const fits = Utf8Codec.encode(element.value).length <= mostTextBytes
        return fits ? { value: element.value } : { error: 'TexteLong' }
      },
    }
  },
})
