/*
 * Asks for the values, functions and frames that a construction starts from, with one field for
 * each such slot. A slot of a calculable kind gets a text input, where the name of a known value
 * gives that value and other text is parsed into a new calculation; the rest get a choice among
 * the candidates of the list. `sourcesForm` wraps these fields in a form and tells through
 * `isOpen` whether there is anything to ask, while `only` gives the first candidate of each slot
 * for when there is not.
 */
import {
  CalcParser,
  ComplexCalcParser,
  type FormulaLanguage,
  MatrixCalcParser,
} from '../calculation/language/CalcParser'
import { CCalcul, CCalculComplexe } from '../calculation/objects/CCalcul'
import { CCalcMat } from '../calculation/objects/matrices'
import { complexNames } from '../calculation/tree/complexContext'
import { candidates, chIndSource, nbSrcCal } from '../editing/applicable'
import { getNom } from '../editing/describe/composedNames'
import { createHtmlElement } from '../kernel/base/dom'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import type { CElementGenerique } from '../kernel/figure/CElementGenerique'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import { slotsOf } from '../objects/constructions'
import { described } from './constructionForms'
import { type About, type Control, choice, type Field, input, parsed } from './fields'
import { form } from './form'
import { named, words } from './macroForms'

/**
 * The first nature that a slot accepts decides how its text is parsed and which class the result
 * has, so the order matters for a slot that accepts several.
 */
const typedKinds: readonly (readonly [NatureMask, ClassOf<CCalcul>, FormulaLanguage])[] = [
  [CalcNatures.NTteMatrice, CCalcMat, MatrixCalcParser],
  [CalcNatures.NCalculComplexe, CCalculComplexe, ComplexCalcParser],
  [CalcNatures.NCalculReel, CCalcul, CalcParser],
]

const byName = (slot: CElementGenerique, list: CListeObjets) =>
  candidates(slot, list).map(object => [object, getNom(object)] as const)

/**
 * An input finds its datalist by an id that has to be unique in the page, so each control takes
 * the next number.
 */
let lists = 0

/** A formula, or the name of a value; what is typed becomes a calculation that has no name yet. */
function typedSource(
  slot: CElementGenerique,
  [, type, language]: (typeof typedKinds)[number],
  about: About,
): Control<CElementBase> {
  const { list } = about
  const id = `kvxValues${++lists}`
  const element = input('text', { dir: 'ltr', list: id })
  const known = createHtmlElement('datalist', { id })
  const values = byName(slot, list)
  for (const [, name] of values) known.append(createHtmlElement('option', { value: name }))
  const box = createHtmlElement('div')
  box.append(element, known)
  return {
    element: box,
    read() {
      const typed = element.value.trim()
      // Names go before formulas: text that is exactly a known name gives the object itself, and
      // no new calculation is made around it.
      const value = values.find(([, name]) => name === typed)
      if (value) return { value: value[0] }
      // Only complex formulas get a list of names for the parser; the other languages pass null.
      const names = type === CCalculComplexe ? complexNames() : null
      const tree = parsed(typed, about, language, names)
      if ('error' in tree) return tree
      return { value: create(type, list, { calcul: tree.value }) }
    },
  }
}

/** What stands for a slot, under what its author says about it. */
const source = (proto: CPrototype, slot: CElementGenerique, i: number): Field<CElementBase> => ({
  label: 'SrcNumDlg3',
  build(about) {
    // A slot that fits none of the typed kinds can only be filled by choosing an object that
    // exists.
    const kind = typedKinds.find(([kind]) => slot.natCal.isOfNature(kind))
    const control = kind
      ? typedSource(slot, kind, about)
      : named(choice('SrcNumDlg3', byName(slot, about.list))).build(about, undefined)
    const element = createHtmlElement('div', { class: 'kvxSource' })
    const prompt = createHtmlElement('span', { dir: 'auto' })
    prompt.textContent = chIndSource(proto, i)
    element.append(prompt, control.element)
    // The reading stays that of the inner control; only the element is replaced, by one that has
    // the prompt in front.
    return { ...control, element }
  },
})

/** Numbers, functions and frames for a construction; null where there is nothing to choose. */
export function sourcesForm(proto: CPrototype, list: CListeObjets) {
  // Only the leading slots, as many as `nbSrcCal` counts, are asked for here, and their index is
  // also the one that finds the prompt.
  const slots = slotsOf(proto).slice(0, nbSrcCal(proto))
  // A typed slot is open even without candidates, as a formula can be entered. Others need at
  // least two; with none at all a slot counts as closed, and `only` holds undefined for it.
  const isOpen = (slot: CElementGenerique) =>
    typedKinds.some(([kind]) => slot.natCal.isOfNature(kind)) || candidates(slot, list).length > 1
  const fields = Object.fromEntries(slots.map((slot, i) => [`source${i}`, source(proto, slot, i)]))
  return {
    form: form({ title: 'SrcNumDlg1', fields, preview: () => words(() => described(proto)) }),
    isOpen: slots.some(isOpen),
    /** What each slot can only take. */
    only: () => slots.map(slot => candidates(slot, list)[0]),
  }
}
