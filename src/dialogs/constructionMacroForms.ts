/*
 * Asks for what a button needs to apply constructions repeatedly, either one construction iterated
 * or one for each level of a recursion. Both forms share the fields for the look of the result and
 * offer constructions that depend on the sources of the button being edited. Their final checks go
 * from obstacles in the figure, for a new button only, to whether the constructions can follow one
 * another, and then to the number of objects.
 */
import { nombreMaxObj } from '../calculation/tree/codes'
import { estIterable, estRecursible } from '../editing/applicable'
import { RgbaColor } from '../kernel/base/colors'
import { createHtmlElement } from '../kernel/base/dom'
import { getText } from '../kernel/base/texts'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { convient, slotsOf } from '../objects/constructions'
import type { CMacro } from '../objects/macros/CMacro'
import { lineChoices, nombreObjets } from '../objects/macros/constructionMacros'
import { colour, lineStyle } from './anchorFields'
import { obstacle, ofFigure } from './constructionForms'
import { checkbox, choice, constant, type Entered, type Field, type Subject, when } from './fields'
import { macroForm } from './macroForms'

/** The constructions that a new button can have; those that fit the sources of one that is there. */
function fitting({ list, object }: Subject): readonly (readonly [CPrototype, string])[] {
  const sources = (object as CMacro | null)?.listeAssociee
  const fitting = ofFigure(list).filter(([proto]) => {
    const slots = slotsOf(proto)
    const fits = (source: CElementBase, i: number) => convient(slots[i], source)
    // Counts are compared first, so there is a slot for each source tested. Without sources, as
    // for a new button, every construction passes.
    return !sources || (slots.length === sources.length && sources.every(fits))
  })
  // A button can be left without its construction.
  return fitting.length > 0 ? fitting : [[new CPrototype(list), '']]
}

const kinds = [
  [lineChoices.none, 'MacRecDlg9'],
  [lineChoices.polygon, 'MacRecDlg10'],
  [lineChoices.brokenLine, 'MacRecDlg11'],
] as const

/**
 * This looks at values read so far, so choixLigne must stay ahead of the fields that depend on it.
 * Read later, it would be undefined here and count as a joined line.
 */
const joins = (above: Entered) => above.choixLigne !== lineChoices.none

/** The look of what is made, and how its points are joined. */
const looks = {
  imposerCouleur: checkbox('MacRecDlg7'),
  couleurImp: when(above => above.imposerCouleur === true, colour('ChoixCouleur', RgbaColor.black)),
  choixLigne: choice<number>('PointsFinaux', () =>
    kinds.map(([kind, key]) => [kind, getText(key)]),
  ),
  polygoneRempli: when(above => above.choixLigne === lineChoices.polygon, checkbox('MacRecDlg8')),
  styleLigne: when(joins, lineStyle),
  couleurLigne: when(joins, colour('ChoixCouleur', RgbaColor.black)),
}

const reused = constant('MacRecDlg5', { min: 0, max: 1000, start: 0 })

export const iterationForm = macroForm(
  'MacConsItDlg1',
  {
    proto: choice('Const', fitting),
    nbIter: constant('MacItDlg1', { min: 2, max: 500_000 }),
    nbSourcesPourIter: reused,
    ...looks,
  },
  ({ proto, nbIter, nbSourcesPourIter }, about) => {
    // An existing button skips this, so its other settings can be changed even where the
    // construction could not be newly applied.
    const wrong = about.object === null ? obstacle(proto, about) : null
    if (wrong) return [wrong[0], 'proto', wrong[1]]
    if (!estIterable(proto, nbSourcesPourIter)) return ['errIter', 'nbSourcesPourIter']
    // Reaching the limit exactly is still accepted.
    return nombreObjets([{ proto, fois: nbIter }]) > nombreMaxObj ? ['errImpMax', 'nbIter'] : null
  },
)

/**
 * The highest level that can be chosen. Levels count from 0, so there are at most thirteen
 * constructions.
 */
const deepest = 12

/** The construction of each level: the depth first, then one after another. */
const levels: Field<readonly CPrototype[]> = {
  label: 'MacRecDlg1',
  build(about, now) {
    const rows = fitting(about)
    // All thirteen are prepared at once, because the depth can change while the dialog is open.
    // Levels beyond those held repeat the last one: A, B goes on as B, B and so on. The fallback
    // rows[0][0] exists because fitting never returns an empty list.
    const chosen = Array.from(
      { length: deepest + 1 },
      (_, i) => now?.[i] ?? now?.at(-1) ?? rows[0][0],
    )
    // The depth is one less than the number of constructions: two of them mean levels 0 and 1.
    // With none held yet, 3 - 1 starts it at 2.
    const depth = choice<number>(
      'MacRecDlg1',
      chosen.map((_, i) => [i, String(i)]),
    ).build(about, (now?.length ?? 3) - 1)
    const each = chosen.map((proto, level) => {
      const caption = createHtmlElement('label', { class: 'level' })
      const control = choice('Const', rows).build(about, proto)
      control.element.classList.add('half')
      caption.append(`${getText('MacRecDlg2')} ${level}`, control.element)
      return { caption, control }
    })
    const element = createHtmlElement('div', { class: 'kvxLevels long' })
    element.append(depth.element, ...each.map(({ caption }) => caption))
    const read = () => (depth.read({}) as { value: number }).value
    const show = () => {
      // With a single construction to pick from, every level stays hidden and only the depth is
      // asked for.
      for (const [level, { caption }] of each.entries())
        caption.hidden = rows.length < 2 || level > read()
    }
    element.addEventListener('input', show)
    show()
    return {
      element,
      // Hidden levels keep their choice but are cut off beyond the depth: a depth of 2 gives the
      // constructions of levels 0, 1 and 2. Where all are hidden for want of choice, they still
      // count.
      read: () => ({
        value: each
          .slice(0, read() + 1)
          .map(({ control }) => (control.read({}) as { value: CPrototype }).value),
      }),
    }
  },
}

/** One that an object has stays: its sources were chosen for it. */
const fixed = (field: Field<number>): Field<number> => ({
  ...field,
  build(about, now) {
    // A value is undefined when there is no object yet, so a new button leaves the field open.
    const control = field.build(about, now)
    ;(control.element as HTMLInputElement).disabled = now !== undefined
    return control
  },
})

export const recursionForm = macroForm(
  'MacConsRecDlg1',
  {
    tableProto: levels,
    nbImp: fixed(constant('MacRecDlg3', { min: 2, max: 1000, start: 2 })),
    pasRec: fixed(constant('MacRecDlg4', { min: 1, max: 1000, start: 1 })),
    nbSourcesPourIter: fixed(reused),
    creationNiveauMax: checkbox('MacRecDlg6'),
    ...looks,
  },
  ({ tableProto, nbImp, pasRec, nbSourcesPourIter }, about) => {
    for (const proto of about.object === null ? tableProto : []) {
      const wrong = obstacle(proto, about)
      if (wrong) return [wrong[0], 'tableProto', wrong[1]]
    }
    const [first, ...others] = tableProto
    // As others begins at level 1, tableProto[level] is the construction just before next: A, B, C
    // are tested as A with B, then B with C. Each must also have as many sources as the first. At
    // depth 0 there is no pair, and the test passes.
    const fit = others.every(
      (next, level) =>
        next.nbObjSources === first.nbObjSources &&
        estRecursible(tableProto[level], nbSourcesPourIter, nbImp, pasRec, next),
    )
    if (!fit) return ['errRec', 'tableProto']
    // Applications multiply by nbImp from level to level: with nbImp 3 and a depth of 2 they are
    // 1, 3 and 9.
    const count = nombreObjets(tableProto.map((proto, level) => ({ proto, fois: nbImp ** level })))
    return count > nombreMaxObj ? ['errImpMax', 'tableProto'] : null
  },
)
