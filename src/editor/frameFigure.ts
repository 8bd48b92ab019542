/*
 * Builds what a new figure starts with: a frame or graph paper, with graduations, arrows and
 * labels on its axes. The choices come either from the options of a page, through firstFigure, or
 * from a dialog, through askFrame, and both end in build, which adds everything to the list of the
 * given Recipe. There the frame comes first and is computed at once, since the bounds of the paper
 * are read from its values; graduations and axis ends are then constructions applied to it.
 */
import { digitsOf } from '../calculation/language/CalcParser'
import { ask } from '../dialogs/ask'
import type { DialogOwner } from '../dialogs/Dialog'
import { checkbox, choice, type Field, formula, must, text } from '../dialogs/fields'
import type { Values } from '../dialogs/form'
import { gridFields } from '../dialogs/frameForms'
import { axisEnds, named } from '../editing/constructions/axes'
import {
  graduationAxesRepere,
  graduationReperePourTrigo,
  papierMillimetre,
} from '../editing/constructions/graduations'
import {
  ajouteRepereOblique,
  ajouteRepereObliqueNorme,
  ajouteRepereOrthogonal,
  ajouteRepereOrthonormal,
} from '../editing/frames'
import { select } from '../editing/queries'
import { uniteRadian } from '../kernel/base/constants'
import { ObjectNatures } from '../kernel/base/kinds'
import { asWritten } from '../kernel/base/numbers'
import { getText, type TextKey } from '../kernel/base/texts'
import type { WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import { type Application, implemente } from '../objects/constructions'
import { CObjetDuplique } from '../objects/display/CObjetDuplique'
import type { CRepere } from '../objects/geometry/frame'
import { frameFigures } from '../player/figures/frames'
import { Recipe } from '../player/figures/Recipe'
import type { FigureData } from '../player/options'

/**
 * Each entry pairs the function that makes a frame with the key of its text, so the value chosen
 * in the dialog is the function that build calls.
 */
const kinds = [
  [ajouteRepereOrthonormal, 'NewRepDlg1'],
  [ajouteRepereOrthogonal, 'NewRepDlg2'],
  [ajouteRepereOblique, 'NewRepDlg3'],
  [ajouteRepereObliqueNorme, 'NewRepDlg4'],
] as const

/**
 * The value null stands for no graduation, and build tests for exactly that.
 */
const graduations = [
  [graduationAxesRepere, 'NewRepDlg13'],
  [graduationReperePourTrigo, 'NewRepDlg14'],
  [null, 'NewRepDlg12'],
] as const

/** One of some values, each under its text key. */
const among = <T>(label: TextKey, options: readonly (readonly [T, TextKey])[]): Field<T> => ({
  label,
  // The texts are looked up when the field is built, not when the module loads, which is when
  // common and frame are made.
  build: (about, now) =>
    choice(
      label,
      options.map(([value, key]) => [value, getText(key)]),
    ).build(about, now),
})

/**
 * A unit of 0 or less is refused, as the graduations and the paper count in multiples of it.
 */
const unit = (label: TextKey) =>
  formula(label, { start: '1', isNeeded: true, check: must('> 0', x => x > 0) })

/** What a frame and graph paper have in common. */
const common = {
  abscisseOrigine: formula('OrAbs', { start: '0' }),
  ordonneeOrigine: formula('OrOrd', { start: '0' }),
  uniteX: unit('Unitex'),
  uniteY: unit('Unitey'),
  graduation: among('Graduation', graduations),
  vectors: checkbox('NewRepDlg15'),
  arrowx: checkbox('AddFlechex', true),
  labelx: text('EtiqAxex'),
  arrowy: checkbox('AddFlechey', true),
  labely: text('EtiqAxey'),
}

/**
 * Only this part holds kind. Its absence from the values is what tells build that graph paper was
 * asked for.
 */
const frame = { kind: among('Repere', kinds), ...gridFields(true) }

type Pattern = Pick<typeof papierMillimetre, 'prototype'>

function apply(
  { list }: Recipe,
  construction: Pattern,
  sources: readonly CElementBase[],
  name: TextKey,
): Application {
  const application = implemente(list, construction.prototype(list), [...sources], 16)
  application.header.nomProto = name
  return application
}

/** Graph paper would cover what stands before it: the frame is drawn once more. */
function addPaper(r: Recipe, rep: CRepere): void {
  // Collected before the paper is applied, so the paper is not among the objects to be repeated
  // above it. The frame may be, and is skipped below because it is the source of the paper.
  const shown = select(r.list, { kind: ObjectNatures.NTtObj, shown: true })
  const bounds = (axis: 'x' | 'y', origin: number, unit: number, units: number) =>
    [-units, units].map((count, k) => {
      // With origin 0 and unit 1, 25 units give xmin = -25 and xmax = 25; with origin 2 and unit
      // 0.5 they give -10.5 and 14.5. The construction receives them by position, so the order
      // xmin, xmax, ymin, ymax must stay.
      const bound = asWritten(origin + count * unit)
      return r.calculation(axis + ['min', 'max'][k], digitsOf(bound))
    })
  const numbers = [
    ...bounds('x', rep.valAbscisseOrigine, rep.unitex, 25),
    ...bounds('y', rep.valOrdonneeOrigine, rep.unitey, 20),
  ]
  apply(r, papierMillimetre, [rep, ...numbers], 'PapierMilli')
  for (const elementDuplique of shown)
    if (elementDuplique !== rep)
      r.add(CObjetDuplique, { elementDuplique, couleur: elementDuplique.couleur })
}

function endAxis(r: Recipe, rep: CRepere, axis: 'x' | 'y', arrow: boolean, label: string): void {
  // An arrow and a label together are one construction, not two applied in turn. An empty label
  // leaves just the arrow, and without either the axis stays as it is.
  const { arrow: arrowOnly, both, label: labelOnly } = axisEnds[axis]
  if (label === '') {
    if (arrow) apply(r, arrowOnly, [rep], `AddArrow${axis}`)
    return
  }
  const construction = arrow ? both : labelOnly
  const made = apply(r, construction, [rep], arrow ? `AddArrow${axis}` : `AddLabel${axis}`)
  const shown = construction.resultsOf(made).label
  Object.assign(shown, named(shown, rep, axis, label))
}

function build(r: Recipe, values: Values<typeof common> & Partial<Values<typeof frame>>): void {
  const { kind = ajouteRepereOrthonormal, graduation, vectors, ...look } = values
  const gradue = graduation !== null
  const rep = kind(r, { ...look, gradue, vecteurs: vectors ? ['i', 'j'] : ['', ''] })
  // The frame needs its numeric values before addPaper reads its origin and units.
  r.list.positionneFull(false, r.doc.dimf)
  if (values.kind === undefined) addPaper(r, rep)
  if (graduation !== null) {
    const counts = [r.calculation('nbgradx', '40'), r.calculation('nbgrady', '30')]
    apply(r, graduation, [rep, ...counts], 'Graduation')
    // The trigonometric graduation switches the whole figure to radians, not only the axis.
    if (graduation === graduationReperePourTrigo) r.list.uniteAngle = uniteRadian
  }
  endAxis(r, rep, 'x', values.arrowx, values.labelx)
  endAxis(r, rep, 'y', values.arrowy, values.labely)
}

const kindsOfStart = { orthonormal: ajouteRepereOrthonormal, orthogonal: ajouteRepereOrthogonal }

/** What an editor of some size begins with, mostly a frame with its graduations. */
export function firstFigure({ type, datarep }: FigureData, dimf: WindowSize): Recipe {
  if (type === 'simple') return frameFigures.empty()
  // An own-property test, so that an inherited name such as toString is not taken for a kind of
  // frame; unknown types get the figure with a unit length.
  if (!Object.hasOwn(kindsOfStart, type)) return frameFigures.withUnit()
  const r = new Recipe()
  // Has to precede build, which computes the frame for this window.
  r.doc.dimf = dimf
  const { quadhor, quadver, grid } = datarep ?? { quadhor: true, quadver: true }
  build(r, {
    kind: kindsOfStart[type as keyof typeof kindsOfStart],
    // The flags of a frame are named after the axis along which its lines follow one another.
    quadrillageHorizontal: quadver === true,
    quadrillageVertical: quadhor === true,
    pointilles: grid === true,
    graduation: graduationAxesRepere,
    vectors: false,
    abscisseOrigine: r.value('0'),
    ordonneeOrigine: r.value('0'),
    uniteX: r.value('1'),
    uniteY: r.value('1'),
    arrowx: true,
    labelx: '$x$',
    arrowy: true,
    labely: '$y$',
  })
  return r
}

/** Asks how the frame of a new figure is to be, and builds it; false when the user thinks better of it. */
export async function askFrame(
  { dialogs, dlg }: DialogOwner,
  r: Recipe,
  paper: boolean,
): Promise<boolean> {
  // Formulas are about the new figure, not about the one that it replaces.
  const owner = { dialogs, dlg, listePr: r.list }
  const fields = paper ? common : { ...frame, ...common }
  const values = await ask(owner, { title: 'NewRepDlg', fields })
  // Until the dialog is confirmed nothing is built, so a cancelled one adds neither frame nor
  // paper.
  if (values !== null) build(r, values)
  return values !== null
}
