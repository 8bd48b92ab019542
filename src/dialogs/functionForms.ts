/*
 * Describes the forms for tangents and curves: of functions, with signs at their ends, and through
 * points. They only ask; the one for curves with signs also gives back the construction that fits
 * the chosen interval. Some rows depend on an answer above them, so the interval has to stand
 * before its bounds. Texts of intervals are made inside functions, which lets them follow the
 * language at the time they are called.
 */
import { genereNomPourCalcul } from '../calculation/language/names'
import type { CFonc } from '../calculation/objects/CCalcul'
import type { CValDyn } from '../calculation/objects/CValDyn'
import type { CValeur } from '../calculation/objects/CValeur'
import type { Construction } from '../editing/constructions/construction'
import {
  courbeSurabCrocheta,
  courbeSurabCrochetab,
  courbeSurabCrochetb,
  courbeSuraInfCrocheta,
  courbeSurInfaCrocheta,
} from '../editing/constructions/curves'
import { createHtmlElement } from '../kernel/base/dom'
import { CalcNatures } from '../kernel/base/kinds'
import { getText, getUiLanguage, type TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CLieuDeBase } from '../objects/display/loci'
import type { CRepere } from '../objects/geometry/frame'
import type { CPt } from '../objects/geometry/points'
import { calculationName, checkbox, choice, constant, formula, when } from './fields'
import { form } from './form'
import { frame } from './geometryForms'
import { pick } from './pickers'

/** A function of one variable. */
const aFunction = (label: TextKey) => pick<CFonc>(label, CalcNatures.NFoncR1Var)

export const tangentForm = form({
  title: 'Tangente',
  fields: {
    fonction: aFunction('TgteDlg1'),
    frame,
    abscissa: formula('TgteDlg2'),
    nomCalcul: calculationName('TgteDlg3', {
      start: ({ list }) => genereNomPourCalcul(list, 'm', true),
    }),
  },
})

/**
 * The number of points a curve is computed at, within the same limits in the four forms that ask
 * for it; only the start differs.
 */
const samples = (start: number) => constant('courbeDlg10', { min: 4, max: 5000, start })

/**
 * The value that the form gives, and the key of its text. The bounds of functionCurveForm depend
 * on these values: "everywhere" needs none, "between" needs a and b, and the other two need a
 * alone.
 */
const intervals = [
  ['everywhere', 'courbeDlg2'],
  ['between', 'courbeDlg3'],
  ['from', 'courbeDlg4'],
  ['upTo', 'courbeDlg5'],
] as const

/**
 * The name a serves for either end: the lower bound after "from" and the upper one after "upTo".
 * Its row vanishes only for the whole line.
 */
export const functionCurveForm = form({
  title: 'CourbeFonc',
  fields: {
    fonction: aFunction('Fonction'),
    frame,
    interval: choice<(typeof intervals)[number][0]>('courbeDlg1', () =>
      intervals.map(([value, key]) => [value, getText(key)]),
    ),
    a: when(above => above.interval !== 'everywhere', formula('Valeura')),
    b: when(above => above.interval === 'between', formula('Valeurb')),
    nombreDePoints: samples(500),
    pointLieMasque: checkbox('courbeDlg7', true),
    pointATracerMasque: checkbox('courbeDlg8', true),
    gestionDiscontinuite: checkbox('courbeDlg9', true),
  },
})

/**
 * What the constructions below have in common: they take a frame and a function, then as many
 * numbers as the tuple says, and give a curve along with other graphical elements.
 */
type Curve<Numbers extends readonly CValDyn[]> = Construction<
  [CRepere, CFonc, ...Numbers],
  { readonly curve: CLieuDeBase } & Readonly<Record<string, CElementGraphique>>
>

/** An interval, and the construction that draws a curve on it. */
type EndedCurve =
  | { readonly bounded: true; readonly construction: Curve<[a: CValDyn, b: CValDyn, r: CValDyn]> }
  | { readonly bounded: false; readonly construction: Curve<[a: CValDyn, r: CValDyn]> }

/**
 * The flag bounded goes with the numbers that a construction takes: a, b and a radius, or a and a
 * radius. The form hides b by this flag, and TypeScript can tell the two kinds apart by it. The
 * intervals are written with French brackets, which point outwards where an end is left out.
 */
const endedCurves: readonly (readonly [EndedCurve, string])[] = [
  [{ bounded: true, construction: courbeSurabCrochetab }, ']a;b['],
  [{ bounded: true, construction: courbeSurabCrochetb }, '[a;b['],
  [{ bounded: true, construction: courbeSurabCrocheta }, ']a;b]'],
  [{ bounded: false, construction: courbeSuraInfCrocheta }, ']a;+∞['],
  [{ bounded: false, construction: courbeSurInfaCrocheta }, ']-∞;a['],
]

/** English has parentheses at ends that are left out, and a comma between. */
const inOwnSigns = (interval: string) =>
  getUiLanguage() === 'en'
    ? interval.replace(/^\]/, '(').replace(/\[$/, ')').replace(';', ', ')
    : interval

/** A curve with signs at its ends that say whether they belong to it. */
export const endedCurveForm = form({
  title: 'CourbeFoncCr',
  fields: {
    fonction: aFunction('Fonction'),
    frame,
    drawn: choice('courbeDlg1', () =>
      endedCurves.map(([curve, interval]) => [curve, inOwnSigns(interval)] as const),
    ),
    a: formula('Valeura'),
    b: when(({ drawn }) => (drawn as EndedCurve).bounded, formula('Valeurb')),
    radius: formula('RayPix', { start: '6' }),
    nombreDePoints: samples(500),
  },
})

/**
 * Offers the whole numbers from least to most, both included: 2 and 10 give nine options. The
 * start is 3, so the range of a form has to contain it, as both ranges below do.
 */
const pointCount = (least: number, most: number) =>
  choice<number>(
    'NbPts',
    Array.from({ length: most - least + 1 }, (_, i) => [least + i, String(least + i)] as const),
    () => 3,
  )

/**
 * Two points are enough here, while the polynomial below asks for at least three. The help is
 * added to a copy of the field.
 */
export const smoothCurveForm = form({
  title: 'CourbeAvecTan',
  fields: {
    frame,
    count: { ...pointCount(2, 10), help: ['CourbeAvecTanDlg1', 'CourbeAvecTanDlg2'] },
    isPolynomial: checkbox('CourbeAvecTanDlg5'),
    nombreDePoints: samples(1000),
  },
})

export const polynomialCurveForm = form({
  title: 'CourbePoly',
  fields: {
    frame,
    count: { ...pointCount(3, 20), help: ['CourbeAvecTanDlg1'] },
    nombreDePoints: samples(1000),
  },
})

/** The slopes of a curve at its points; the curve shows at once what they make of it. */
export const slopesForm = (
  points: readonly CPt[],
  change: (slopes: readonly (CValeur | undefined)[]) => void,
) =>
  form({
    title: 'CourbeAvecTanDlg3',
    fields: Object.fromEntries(
      points.map(({ nom }, i) => [i, { ...formula('CoefDir', { start: '0' }), caption: nom }]),
    ),
    // The paragraph stays empty: what there is to see is the curve itself, which change() is told
    // to adapt.
    preview: () => ({
      element: createHtmlElement('p'),
      // The fields are named by the index of their point, so points of the same name do not clash.
      // A slope that cannot be read is passed as undefined in its place: with three points and the
      // second slope unreadable, the first and third still reach their own points.
      show: entered => change(points.map((_, i) => entered[i])),
    }),
  })
