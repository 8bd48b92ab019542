import type { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { infoHist } from '../editing/descriptions'
import { select } from '../editing/queries'
import { listeMacrosAvecListeModif, peutEtreMacroFinBoucle } from '../editing/roles'
import { whyUnsolvable } from '../editing/solution'
import { createHtmlElement } from '../kernel/base/dom'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { atMost } from '../kernel/base/numbers'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CMacro } from '../objects/macros/CMacro'
import type { CMacroBoucleAvecAnimation } from '../objects/macros/loops'
import type { CMacroApparition } from '../objects/macros/showMacros'
import { anchor, background, fontSize } from './anchorFields'
import { withCharacters } from './characters'
import {
  type About,
  type Answer,
  checkbox,
  choice,
  constant,
  type Entered,
  type Field,
  formula,
  input,
  lastBefore,
  paragraph,
  readPart,
  type Subject,
  text,
  when,
} from './fields'
import { type Fields, type Form, form, type Preview, type Values } from './form'
import { orderedList } from './OrderedList'
import { described, pick } from './pickers'

const filled = (typed: string) => (typed === '' ? 'Vide' : null)

/** Shows a choice even where there is only one: something is said about it. */
export const named = <T>(field: Field<T>): Field<T> => ({
  ...field,
  build(about, now) {
    const control = field.build(about, now)
    control.element.hidden = false
    return control
  },
})

/** Says something about what is chosen. */
export function words<F extends Fields>(
  about: (entered: Partial<Values<F>>) => string,
): Preview<F> {
  const element = createHtmlElement('p', { class: 'kvxWords', dir: 'auto' })
  return {
    element,
    show(entered) {
      element.textContent = about(entered)
    },
  }
}

const head = {
  intitule: withCharacters(text('Intitule', { check: filled })),
  commentaireMacro: paragraph('Info'),
}
const foot = { alignementHorizontal: anchor(), taillePolice: fontSize(), ...background }

/** The form of a button: its label and look, and between them what is its own. */
export const macroForm = <F extends Fields>(
  title: TextKey,
  own: F,
  verify?: Form<F & typeof head & typeof foot>['verify'],
) => form<F & typeof head & typeof foot>({ title, fields: { ...head, ...own, ...foot }, verify })

/** One of some numbers; another one that an object has is offered too. */
const numberAmong = (
  label: TextKey,
  numbers: readonly number[],
  shown: (value: number) => string,
  start: number,
): Field<number> => ({
  label,
  build(about, now = start) {
    const all = numbers.includes(now) ? numbers : [...numbers, now]
    return choice(
      label,
      all.map(value => [value, shown(value)]),
    ).build(about, now)
  },
})

// Time

const periods = [
  ...[10, 20, 30, 40, 50, 100, 200, 300, 400, 500, 600, 700, 800, 900, 1000],
  ...[1, 2, 3, 4, 5, 6, 7, 8, 9],
]

/** Milliseconds as fractions of a second. */
function inSeconds(period: number): string {
  const parts = [1, 10, 100].find(parts => (period * parts) % 1000 === 0) ?? 1000
  if (period === 0) return 'Max'
  return parts === 1 ? String(period / 1000) : `${(period * parts) / 1000}/${parts}`
}

/** The time between two steps; none at all where everything can come at once. */
const period = (start: number, orNone = false) =>
  numberAmong('Freq', orNone ? [0, ...periods] : periods, inSeconds, start)

/** How something is animated. */
export interface Pace {
  readonly nombrePointsPourAnimation: number
  readonly frequenceAnimationMacro: number
  readonly animationCyclique: boolean
  readonly inverserSens: boolean
}

/** What the next animation takes over from one. */
export const paceOf = ({
  nombrePointsPourAnimation,
  frequenceAnimationMacro,
  animationCyclique,
  inverserSens,
}: Pace): Pace => ({
  nombrePointsPourAnimation,
  frequenceAnimationMacro,
  animationCyclique,
  inverserSens,
})

const positions = (label: TextKey, start: number) => constant(label, { min: 2, max: 10_000, start })

export const paceFields = (start: Pace, count: TextKey = 'NbPtsPourAnim') => ({
  nombrePointsPourAnimation: positions(count, start.nombrePointsPourAnimation),
  frequenceAnimationMacro: period(start.frequenceAnimationMacro),
  animationCyclique: checkbox('AnimCycl', start.animationCyclique),
  inverserSens: checkbox('InvSens', start.inverserSens),
})

/** How long something goes on, in tenths of a second: 0 until a press stops it. */
const duration: Field<number> = {
  label: 'StopClic',
  build(about, stored = 0) {
    // A button of one cycle has a duration that never held.
    const now = (about.object as { unCycle?: boolean } | null)?.unCycle ? 0 : stored
    const untilPress = input('checkbox', { class: 'check' })
    untilPress.checked = now === 0
    const given = constant('DureeDon', { min: 0, max: 3000 }).build(about, now || 50)
    const caption = createHtmlElement('label', { class: 'given' })
    caption.append(getTitle('DureeDon'), given.element)
    const element = createHtmlElement('div', { class: 'kvxDuration' })
    element.append(untilPress, caption)
    const show = () => {
      caption.hidden = untilPress.checked
    }
    element.addEventListener('input', show)
    show()
    return {
      element,
      read: above => (untilPress.checked ? { value: 0 } : readPart(given, above)),
    }
  },
}

/** One pass ends by itself: no press stops it. */
const oneCycle: Field<boolean> = {
  label: 'UnCyc',
  build(about, now) {
    const control = checkbox('UnCyc').build(about, now)
    const read = (above: Entered): Answer<boolean> => {
      const answer = control.read(above)
      return 'value' in answer && answer.value
        ? { value: true, also: { dureeAnimation: 50 } }
        : answer
    }
    return { ...control, read }
  },
}
const severalCycles = (above: Entered) => above.unCycle !== true

const course = {
  unCycle: oneCycle,
  retourDepart: checkbox('RetFinCyc', true),
  dureeAnimation: when(severalCycles, duration),
}
const courseWithTraces = {
  ...course,
  effacementFinCycle: when(severalCycles, checkbox('EffFinCyc', true)),
}

// Variables

/** Those that the user may change: all but what an exercise gives without a panel. */
const variables = (about: About): readonly CVariableBornee[] =>
  select(about.list, { calculation: CalcNatures.NVariable, upTo: lastBefore(about) }).filter(
    (each): each is CVariableBornee =>
      about.isOwn?.(each) !== false || (each as CVariableBornee).dialogueAssocie,
  )

const variable = (label: TextKey = 'Variable') =>
  pick<CVariableBornee>(label, CalcNatures.NVariable, variables)

/** Bounds are compared. */
const bound = (label: TextKey) => formula(label, { isNeeded: true })

// Other macros

const macrosFor = (about: Subject, fits: (macro: CMacro) => boolean = () => true) =>
  select(about.list, { kind: ObjectNatures.NMacro, upTo: lastBefore(about) }).filter(fits)

const shown = (macro: CMacro) => [macro, macro.intitule] as const

/** The macros that a sequence runs; it can run one several times. */
const sequenceOf: Field<readonly CElementBase[]> = {
  label: 'MacAExec',
  build(about, now = []) {
    const texts = ['MacDispo', 'MacAExec', 'ErrNoMac'] as const
    return orderedList(texts, macrosFor(about).map(shown), (now as readonly CMacro[]).map(shown))
  },
}

/**
 * A macro that sets variables before a loop, or at the end of each of its steps. A loop keeps the one
 * that it has, though a sequence may have got other macros since.
 */
const role = (label: TextKey, property: 'macroAvantBoucles' | 'macroFinBoucle') =>
  choice<CMacro | null>(label, about => {
    const has = (about.object as Partial<CMacroBoucleAvecAnimation> | null)?.[property]
    const fits = (macro: CMacro) => macro === has || peutEtreMacroFinBoucle(macro)
    return [[null, getText('NoMac')], ...macrosFor(about, fits).map(shown)]
  })

// The forms

export const plainMacroForm = (title: TextKey) => macroForm(title, {})

/** What keeps a button that shows some objects from the title that makes an exercise of them. */
function wrongTitle(
  button: { readonly intitule: string },
  shown: readonly CElementBase[] = [],
): readonly [TextKey, 'intitule'] | null {
  const [reason] = shown.flatMap(object => whyUnsolvable(button, object) ?? [])
  return reason ? [reason, 'intitule'] : null
}

/** The objects are chosen after the dialog; a button that is changed has them. */
export const showMacroForm = macroForm(
  'MacApp',
  { clicPourObjetSuivant: checkbox('ClicSuiv') },
  (values, { object }) => wrongTitle(values, (object as CMacroApparition | null)?.listeAssociee),
)

/** Whose objects the user may change. */
const buttonsWithObjects = (about: About, least: number) =>
  listeMacrosAvecListeModif(about.list, least).filter(macro => about.isOwn?.(macro) !== false)

/** The objects of another macro, once and for all. */
const sameObjects = {
  listeAssociee: named(
    choice('MacAppDispDlg1', about =>
      buttonsWithObjects(about, 1).map(macro => [macro.listeAssociee, macro.intitule] as const),
    ),
  ),
}
export const showSameForm = macroForm('MacAppParAut', sameObjects, values =>
  wrongTitle(values, values.listeAssociee),
)
export const hideSameForm = macroForm('MacDispParAut', sameObjects)

/** A macro that acts on so many objects at least. */
export const macroChoiceForm = (title: TextKey, least: number) =>
  form({
    title,
    fields: {
      macro: named(choice('Macro', about => buttonsWithObjects(about, least).map(shown))),
    },
    preview: () => words(({ macro }) => (macro ? infoHist(macro) : '')),
  })

const untilPress = () => getText('Jusqclic')
export const pauseForm = macroForm('MacPause', {
  dureePause: numberAmong(
    'Durs',
    Array.from({ length: 31 }, (_, seconds) => seconds),
    seconds => (seconds === 0 ? untilPress() : String(seconds)),
    2,
  ),
})

export const soundForm = macroForm('MacJouantSon', { wavePath: text('Path') })
export const blinkForm = macroForm('MacClign', { dureeAnimation: duration })

/** How things are animated until the user chooses otherwise. */
export const usualPace: Pace = {
  nombrePointsPourAnimation: 100,
  frequenceAnimationMacro: 20,
  animationCyclique: true,
  inverserSens: false,
}

export const pointAnimationForm = (pace = usualPace) =>
  macroForm('MacAnim', { ...paceFields(pace), ...course })
export const pointTraceForm = (pace = usualPace) =>
  macroForm('MacAnimTr', { ...paceFields(pace), ...courseWithTraces })
export const variableAnimationForm = (pace = usualPace) =>
  macroForm('MacAnimParVar', {
    variableAssociee: variable(),
    ...paceFields(pace, 'NbPtsPourAnimVar'),
    ...course,
  })
export const variableTraceForm = (pace = usualPace) =>
  macroForm('MacAnimParVarTr', {
    variableAssociee: variable(),
    ...paceFields(pace, 'NbPtsPourAnimVar'),
    ...courseWithTraces,
  })

export const autoTraceForm = macroForm('MacTraceAuto', {
  nombrePointsPourTrace: positions('NbPtsPourAnim', 100),
  frequenceAnimationMacro: period(0, true),
})
export const variableAutoTraceForm = macroForm('MacTraceAutoVa', {
  variableAssociee: variable(),
  frequenceAnimationMacro: period(0, true),
})

export const assignForm = macroForm('MacAffValVar', {
  valeurAssociee: formula('Valeur'),
  variableAssociee: variable('AffectA'),
})
export const stepForm = (title: TextKey) => macroForm(title, { variableAssociee: variable() })

export const boundsForm = macroForm(
  'MacModifVar',
  {
    variableAssociee: variable(),
    valAct: bound('ValAct'),
    valPas: bound('ValPas'),
    valMin: bound('ValMin'),
    valMax: bound('ValMax'),
  },
  values => {
    const [now, step, min, max] = [
      ...[values.valAct, values.valPas, values.valMin, values.valMax],
    ].map(value => value.rendValeur())
    if (min >= max) return ['vardlg1', 'valMax']
    if (step <= 0 || !atMost(step, max - min)) return ['vardlg2', 'valPas']
    return atMost(min, now) && atMost(now, max) ? null : ['vardlg3', 'valAct']
  },
)

export const sequenceForm = macroForm('MacSuiteMac', { listeAssociee: sequenceOf })

/** An old figure can have lost the variable of a loop, and all others with it. */
const loopVariable: Field<CVariableBornee | null> = described(
  choice('Variable', about => {
    const offered = variables(about)
    return offered.length === 0 ? [[null, '']] : offered.map(each => [each, each.getNom()])
  }),
)

export const loopForm = (title: TextKey) =>
  macroForm(title, {
    variableAssociee: loopVariable,
    animationVisible: checkbox('AnimVis', true),
    frequenceAnimation: when(above => above.animationVisible === true, period(10, true)),
    macroAvantBoucles: role('MacAvBou', 'macroAvantBoucles'),
    macroFinBoucle: role('MacFinBou', 'macroFinBoucle'),
  })
