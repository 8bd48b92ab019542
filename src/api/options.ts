/*
 * Turns the raw arguments of a call into checked options. `readOptions` first has `named` bring
 * them into one record, whether they came as an object, in order or as a list. Each option then
 * goes through the reader of its name, which returns the value or throws, or returns null for an
 * object that is not found. After that come the checks that concern several options, the usual
 * frame where one is asked for, and last the mandatory options. The types of the options derive
 * from the table of readers, so a new option needs only an entry there.
 */
import { CalcParser } from '../calculation/language/CalcParser'
import { validationNomVariableOuCalcul } from '../calculation/language/names'
import type { CCalculAncetre } from '../calculation/objects/CValDyn'
import { colorFromString, type RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { CalcNatures, NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { asWhole } from '../kernel/base/numbers'
import { mostTextBytes, Utf8Codec } from '../kernel/base/stream'
import {
  ArrowStyles,
  FillStyles,
  MarkStyles,
  PointMotifs,
  SegmentMarkKinds,
} from '../kernel/base/styles'
import { FrameStyle } from '../kernel/base/values'
import { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { getPointByName, pointeurParNatureCalcul } from '../kernel/model/listNames'
import { CTransformation } from '../objects/display/transformations'
import type { CCercle } from '../objects/geometry/circles'
import { CRepere } from '../objects/geometry/frame'
import type { CDroiteAncetre } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import type { CPolygone } from '../objects/geometry/polygons'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { type Amount, readAmount } from './amounts'
import type { Scene } from './Scene'

const O = ObjectNatures
const C = CalcNatures
const { or } = NatureMask

/** What is asked of options beyond their own rows. */
export interface Flags {
  /** Coordinates count in a frame: one must be there, or the figure's own place stands for it. */
  readonly frame?: 'needed' | 'orFigure'
  /** Names are names of a line. */
  readonly nameForLine?: boolean
  /** A derivative is no function that can be derived. */
  readonly noDer?: boolean
}

/** How an option is read and checked: what it is worth, or an error before anything is changed. */
type Reader<T> = (given: unknown, name: string, scene: Scene, flags: Flags) => T

/**
 * Keeps both what was written and what it is worth, so an operation can still tell a constant from
 * a formula.
 */
const amount: Reader<Amount> = (given, name, { list }) => readAmount(list, name, given)

/**
 * Both bounds belong to the range; one left out is not tested.
 */
interface Bounds {
  readonly min?: number
  readonly max?: number
  readonly whole?: boolean
}

/** A plain number within bounds, and of a size that figures can store. */
export function checkNumber(
  given: unknown,
  name: string,
  { min, max, whole = false }: Bounds = {},
): number {
  // Only numbers go through `asWhole`; anything else stays as it is and fails the next test with
  // its own type in the message.
  const value = whole && typeof given === 'number' ? asWhole(given) : (given as number)
  const told = `Option ${name} invalid, `
  // Rounding to single precision turns what is too large into Infinity: 1e39 is finite in double
  // precision but is refused here. The value returned is not rounded.
  if (typeof value !== 'number' || !Number.isFinite(Math.fround(value)))
    throw new Error(`${told}not a finite number (${typeof given}: ${given})`)
  // `asWhole` comes first, so this refuses what is still not an integer after it.
  if (whole && !Number.isInteger(value)) throw new Error(`${told}not an integer (${value})`)
  // A number out of range is a TypeError, unlike the plain errors above. For a thickness of 13 the
  // message ends in "13 > 12".
  if (min !== undefined && value < min) throw new TypeError(`${told}${value} < ${min}`)
  if (max !== undefined && value > max) throw new TypeError(`${told}${value} > ${max}`)
  return value
}

/**
 * Makes a reader from bounds; the number keeps its double precision.
 */
const number =
  (bounds: Bounds = {}): Reader<number> =>
  (given, name) =>
    checkNumber(given, name, bounds)

/** Figures keep these in single precision, which takes the smallest numbers for 0. */
const single =
  (bounds: Bounds = {}): Reader<number> =>
  (given, name) =>
    Math.fround(checkNumber(given, name, bounds))

/**
 * Follows the truth rules of JavaScript, so the string "false" counts as true. Null and undefined
 * do not get here, since `readOptions` skips them.
 */
const flag: Reader<boolean> = given => Boolean(given)

const text: Reader<string> = (given, name) => {
  if (typeof given !== 'string') throw new Error(`Option ${name} invalid, not a string`)
  // The limit is in bytes, not characters. One UTF-16 unit takes at most 3 bytes in UTF-8, so a
  // string of up to a third of the limit must fit, and only longer ones are encoded to be
  // measured.
  if (given.length > mostTextBytes / 3 && Utf8Codec.encode(given).length > mostTextBytes)
    throw new Error(`Option ${name} invalid, longer than ${mostTextBytes} bytes`)
  return given
}

/**
 * An object of the figure: itself, or by its tag, or a point by its name. What the figure no longer
 * holds is none: whatever was built on it could not be saved.
 */
function object<T extends CElementGraphique>(
  kinds: NatureMask<T>,
  byName: 'first' | 'last' | 'never',
  told: string,
): Reader<T | null> {
  // The reader throws for an object of the wrong kind and returns null for one that is not found.
  // `readOptions` makes undefined of null: a mandatory option then fails with a message of its
  // own, an optional one counts as not given.
  return (given, _name, scene) => {
    // Objects without a name or tag have an empty one, so an empty string must not be looked up.
    if (given === '') return null
    if (given instanceof CElementBase) {
      if (!given.estDeNature(kinds)) throw new Error(told)
      return scene.present(given as unknown as T)
    }
    // A number works as a key too: 12 finds the tag "12".
    const key = String(given)
    const named = byName === 'never' ? null : getPointByName(scene.list, key)
    const tagged = scene.list.getByTag(key)
    // Where a name and a tag are the same, points prefer the name and other elements the tag. The
    // second lookup counts only if the first finds nothing, not if it finds something of the wrong
    // kind.
    const found = byName === 'first' ? (named ?? tagged) : (tagged ?? named)
    return found?.estDeNature(kinds) ? (found as T) : null
  }
}

const point = object<CPt>(O.NTtPoint, 'first', 'The object given as a point is not a point')
const line = object<CDroiteAncetre>(
  O.NTteDroite,
  'never',
  'The object given as a line is not a line',
)
const circle = object<CCercle>(O.NTtCercle, 'never', 'The object given as a circle is not a circle')
/**
 * The outline of a surface can be of three unrelated kinds, so their masks are joined.
 */
const edge = object<CElementGraphique>(
  or(O.NTtCercle, O.NPolygone, O.NLieu),
  'never',
  'The edge of a surface must be a circle, a polygon or a point locus',
)
/**
 * Accepts all drawn objects; operations that need a certain kind test it themselves.
 */
const element = object<CElementGraphique>(
  O.NTtObj,
  'last',
  'Incorrect object as parameter (neither a drawn object nor a name or tag)',
)

/**
 * Uses the general reader but throws where that returns null, so an unknown polygon is an error
 * even where the option is not mandatory.
 */
const polygon: Reader<CPolygone> = (given, name, scene, flags) => {
  const told = 'The object given as a polygon is not a polygon'
  const found = object<CPolygone>(O.NPolygone, 'never', told)(given, name, scene, flags)
  // Also reached for an empty string and for a polygon that the figure no longer holds.
  if (found === null) throw new Error(`There is no polygon with tag ${given}`)
  return found
}

/**
 * Takes a frame or its tag and never returns null: a wrong `rep` must not be replaced silently by
 * the usual frame.
 */
const frame: Reader<CRepere> = (given, _name, scene) => {
  if (given instanceof CElementBase) {
    const found = given instanceof CRepere ? scene.present(given) : null
    if (found === null) throw new Error('Option rep is not a valid frame')
    return found
  }
  const found = scene.list.getByTag(String(given))
  if (!(found instanceof CRepere))
    throw new Error(`There is no frame with tag ${given} in the figure`)
  return found
}

/**
 * Frames found so far for each figure, with the length and revision of its list at that time. The
 * keys are weak, so an entry does not keep a figure in memory.
 */
const known = new WeakMap<CListeObjets, { frames: CRepere[]; length: number; revision: number }>()

/** All frames of a figure. Long programs ask at each call: only what has been added since is looked at. */
function framesOf(list: CListeObjets): readonly CRepere[] {
  const { col, revision } = list
  const last = known.get(list)
  // If the revision has grown by as much as the length, the changes since were additions at the
  // end. From length 10 and revision 50 to 12 and 52, both differences are 2 and the scan resumes
  // at index 10. With revision 53 something else has changed too, and everything is looked at
  // again.
  const isLonger = last && revision - last.revision === col.length - last.length
  // When the scan resumes, the stored array itself is extended, so callers get it as read-only and
  // must not change it.
  const [frames, length] = isLonger ? [last.frames, last.length] : [[] as CRepere[], 0]
  for (let i = length; i < col.length; i++) {
    const object = col[i]
    if (object instanceof CRepere) frames.push(object)
  }
  // Length and revision have to be stored together with the frames they belong to, or the next
  // comparison would skip objects or count them twice.
  known.set(list, { frames, length: col.length, revision })
  return frames
}

/** The frame that is meant where none is given: the only one that can be seen. */
function usualFrame({ list }: Scene): CRepere | null {
  // Frames that exist only as intermediate elements are not for callers to choose and do not
  // count.
  const own = framesOf(list).filter(each => !each.estElementIntermediaire())
  // Hidden frames do not make the choice ambiguous; two visible ones do, and the caller has to
  // name one.
  if (own.filter(({ masque }) => !masque).length > 1)
    throw new Error(
      'There is more than one frame in the figure. Give the tag of the one to use as option rep',
    )
  return own.find(({ existe }) => existe) ?? null
}

const calculation: Reader<CCalculAncetre> = (given, _name, scene, { noDer }) => {
  // `noDer` narrows the accepted kinds, so for `addDerivative` a derivative is unknown by name and
  // refused as an object.
  const kinds = noDer ? C.NCalcouFoncParFormule : or(C.NCalcouFoncParFormule, C.NDerivee)
  const told = 'The object given as calc is neither a calculation nor a function'
  // An empty string is an error here, unlike for drawn objects, where it counts as nothing found.
  if (given === '') throw new Error('Option calc invalid (empty string)')
  if (typeof given === 'string') {
    // Strings are names only; calculations are not looked up by tag.
    const found = pointeurParNatureCalcul(scene.list, kinds, given)
    if (found !== null) return found as CCalculAncetre
    throw new Error(`Option calc invalid: ${given} is not the name of a calculation or function`)
  }
  const found = given instanceof CElementBase && given.estDeNatureCalcul(kinds)
  // An object of the right kind must also still be in the figure, otherwise it fails like one of
  // the wrong kind.
  const present = found ? scene.present(given) : null
  if (present === null) throw new Error(told)
  return present as CElementBase as CCalculAncetre
}

/**
 * Every entry has to be found: one wrong point refuses the whole option, since leaving it out
 * would change the shape that is built from the list.
 */
const points: Reader<readonly CPt[]> = (given, _name, scene) => {
  const told = (wrong: string) =>
    new Error(
      `Option points invalid ${wrong}: it must be an array of points or of names of existing points`,
    )
  if (!Array.isArray(given)) throw told('(not an array)')
  if (given.length === 0) throw told('(no point)')
  given.forEach((each: unknown, i) => {
    if (!each) throw told('(empty point)')
    // Names and objects may be mixed in one array. The error quotes a wrong name but gives the
    // index of a wrong object, counted from 0.
    const isName = typeof each === 'string'
    const found = isName
      ? getPointByName(scene.list, each)
      : each instanceof CElementBase && each.estDeNature(O.NTtPoint) && scene.present(each)
    if (!found)
      throw told(
        isName
          ? `(${each} is not the name of an existing point)`
          : `(point at index ${i} is not a valid point)`,
      )
    // The points found are written into the array that was given, in the same order, and that same
    // array is returned. A caller who keeps it sees objects where names stood.
    given[i] = found
  })
  return given
}

/**
 * Transformations are accepted as objects only, not by name or tag.
 */
const transformation: Reader<CTransformation> = (given, _name, scene) => {
  const found = given instanceof CTransformation ? scene.present(given) : null
  if (found === null) throw new Error('Option transf invalid, not a transformation object')
  return found
}

/**
 * What a term may be before `addMatrix` turns it into an amount.
 */
type MatrixTerm = number | string | CElementBase

/**
 * Checks the shape first and then each term, but returns the matrix as written; the terms are
 * converted when the matrix is added.
 */
const matrix: Reader<readonly (readonly MatrixTerm[])[]> = (given, _name, { list }) => {
  const told = (wrong: string) => new Error(`Matrix argument incorrect: ${wrong}`)
  if (!Array.isArray(given)) throw told('not an array')
  if (given.length === 0 || !given.every(Array.isArray)) throw told('not an array of arrays')
  // Every row must be as long as the first and hold something: [[1, 2], [3]] and [[]] are both
  // refused.
  if (given.some(row => row.length !== given[0].length || row.length === 0))
    throw told('not an array of arrays of the same size')
  // `flat` opens one level only, so an array within a row stays a term and fails the last test.
  for (const term of given.flat()) {
    if (typeof term === 'number') {
      if (!Number.isFinite(term)) throw told(`${term} is not a finite number`)
    } else if (typeof term === 'string') {
      // The formula is parsed only to see whether it is valid; the result is dropped.
      if (CalcParser.read(list, term) === null) throw told(`${term} is not a valid formula`)
    } else if (!(term instanceof CElementBase && term.estDeNatureCalcul(C.NTteValR)))
      throw told(`${term} is neither a number nor a string nor a calculation`)
  }
  return given
}

/** A name for something new, which nothing bears yet. */
const freeName: Reader<string> = (given, name, scene, flags) => {
  // Changes the wording of the error, not the check: names of points and lines share one set, and
  // a new name may repeat neither.
  const kind = flags.nameForLine ? 'line' : 'point'
  if (typeof given !== 'string')
    throw new Error(`Option ${name} invalid, the name of a ${kind} must be a string`)
  // What an exercise asks for is to be called so by its pupil.
  const isTaken = (other: CElementBase) =>
    other.estDeNature(O.NObjNommable) && other.nom === given && !other.secret
  // An empty name can be borne by many objects. The name of a secret object can be given again.
  if (given !== '' && scene.list.col.some(isTaken))
    throw new Error(`Option ${name} invalid, the name ${given} is already in use`)
  // The shared reader adds the limit on length, which applies to names as to every stored text.
  return text(given, name, scene, flags)
}

const freeTag: Reader<string> = (given, name, scene, flags) => {
  const tag = text(given, name, scene, flags)
  // Tags identify objects, so each may be used once; the empty one stands for no tag and is not
  // looked up.
  if (tag !== '' && scene.list.getByTag(tag) !== null)
    throw new Error(`Tag ${tag} already belongs to an object`)
  return tag
}

const variableName: Reader<string> = given => {
  // An empty name is accepted and means that the operation uses its default variable.
  if (typeof given !== 'string' || (given !== '' && !validationNomVariableOuCalcul(given)))
    throw new Error('Option varName invalid, not the name of a variable')
  return given
}

/**
 * Only the type can be checked in advance; arguments and result stay unknown.
 */
const callback: Reader<(...given: unknown[]) => unknown> = given => {
  if (typeof given !== 'function') throw new Error('Option callBack invalid, it must be a function')
  return given as (...given: unknown[]) => unknown
}

/** A style by its names; an unknown one is told, and the usual one taken. */
function style(
  names: Readonly<Record<string, number>>,
  usual: number,
  told?: (name: string) => string,
): Reader<number> {
  // A value that is not a string still throws, through `text`; the usual style stands in only for
  // strings that the table lacks.
  return (given, name, scene, flags) => {
    const asked = text(given, name, scene, flags)
    // `hasOwn` keeps inherited names such as "toString" from passing as styles.
    if (Object.hasOwn(names, asked)) return names[asked]
    // Without `told` the usual style is taken silently, as for `pointStyle` and the alignments.
    if (told) console.warn(new Error(told(asked)))
    return usual
  }
}

const S = StrokeStyle
/**
 * Every style has a word and a sign for it, and both lead to the same constant.
 */
const lineStyles = {
  line: S.styleTraitContinu,
  '-': S.styleTraitContinu,
  dot: S.styleTraitPointille,
  '.': S.styleTraitPointille,
  dashdash: S.styleTraitTrait,
  '--': S.styleTraitTrait,
  dashdotdot: S.styleTraitPointPoint,
  '-..': S.styleTraitPointPoint,
  dashdotdotdot: S.styleTraitPointPointPoint,
  '-...': S.styleTraitPointPointPoint,
  dashdashdash: S.styleTraitTraitLongTrait,
  '---': S.styleTraitTraitLongTrait,
}

const M = PointMotifs
/**
 * Case matters here: `o` is the little round and `O` the round one, `x` the cross and `X` the big
 * one.
 */
const pointStyles = {
  square: M.pave,
  '[]': M.pave,
  round: M.rond,
  O: M.rond,
  cross: M.croix,
  '+': M.croix,
  mult: M.multi,
  x: M.multi,
  littleround: M.petitRond,
  o: M.petitRond,
  diamond: M.losange,
  '<>': M.losange,
  pixel: M.pixel,
  '.': M.pixel,
  biground: M.grandRond,
  OO: M.grandRond,
  bigmult: M.grandMult,
  X: M.grandMult,
}

const A = ArrowStyles
const arrowStyles = {
  longfull: A.FlecheLonguePleine,
  shortfull: A.FlecheCourtePleine,
  long: A.FlecheLongueSimple,
  short: A.FlecheCourteSimple,
}

const K = MarkStyles
const angleMarkStyles = {
  simple: K.marqueSimple,
  'simple-': K.marqueSimple1Trait,
  'simple--': K.marqueSimple2Traits,
  'simple---': K.marqueSimple3Traits,
  simplex: K.marqueSimpleCroix,
  full: K.marquePleine,
  'full-': K.marquePleine1Trait,
  'full--': K.marquePleine2Traits,
  'full---': K.marquePleine3Traits,
  fullx: K.marquePleineCroix,
}

const segmentMarkStyles = {
  '-': SegmentMarkKinds.marqueSimple,
  '--': SegmentMarkKinds.marqueDouble,
  '---': SegmentMarkKinds.marqueTriple,
  x: SegmentMarkKinds.marqueCroix,
}

const F = FillStyles
const fillStyles = {
  vert: F.vertical,
  hor: F.horizontal,
  '/': F.haut45,
  '\\': F.bas45,
  fill: F.plein,
  transp: F.transp,
}

const borders = { none: FrameStyle.Sans, simple: FrameStyle.Simple, '3D': FrameStyle.Effet3D }

// The side of its anchor on which a text lies.
const sides = {
  left: CAffLiePt.alignHorRight,
  center: CAffLiePt.alignHorCent,
  right: CAffLiePt.alignHorLeft,
}
/**
 * Reversed in the same way as the sides: a text on top of its anchor is aligned by its low edge.
 */
const heights = {
  top: CAffLiePt.alignVerLow,
  middle: CAffLiePt.alignVerCent,
  bottom: CAffLiePt.alignVerTop,
}

const alignments = { left: 0, center: 1, right: 2 }

/** What options can say of the look of an object, by the names of the options. */
export const styleNames = {
  pointStyle: pointStyles,
  lineStyle: lineStyles,
  arrowStyle: arrowStyles,
  fillStyle: fillStyles,
  angleMarkStyle: angleMarkStyles,
  segmentMarkStyle: segmentMarkStyles,
  border: borders,
  hAlign: sides,
  vAlign: heights,
  textAlign: alignments,
}

const color: Reader<(opacity: number) => RgbaColor> = (given, name, scene, flags) => {
  const asked = text(given, name, scene, flags)
  // The reader checks the string at once but leaves the color as a function of opacity, because
  // that is another option and each operation may fix it: `setBackgroundColor` always asks for 1.
  return opacity => colorFromString(asked, opacity)
}

/**
 * Every option that a call can be given. It means the same in all operations: where three points are given,
 * they are `a`, `o` and `b`, and `c` is a circle.
 */
const readers = {
  a: point,
  b: point,
  o: point,
  points,
  d: line,
  d2: line,
  c: circle,
  c2: circle,
  edge,
  poly: polygon,
  elt: element,
  elt2: element,
  calc: calculation,
  transf: transformation,
  mat: matrix,
  x: amount,
  y: amount,
  r: amount,
  val: amount,
  min: amount,
  max: amount,
  step: amount,
  z: ((given, name, { list }) => readAmount(list, name, given, true)) as Reader<Amount>,
  k: number(),
  rep: frame,
  name: freeName,
  name2: freeName,
  tag: freeTag,
  tag2: freeTag,
  text,
  latex: text,
  nameCalc: text,
  formula: text,
  eventName: text,
  varName: variableName,
  hidden: flag,
  hiddenName: flag,
  absCoord: flag,
  smartIntersect: flag,
  dialog: flag,
  verticalGrid: flag,
  horizontalGrid: flag,
  dottedGrid: flag,
  closed: flag,
  opaque: flag,
  transparent: flag,
  callBack: callback,
  color,
  backgroundColor: color,
  opacity: single({ min: 0, max: 1 }),
  thickness: number({ min: 1, max: 12, whole: true }),
  fontSize: number({ min: 10, max: 80, whole: true }),
  offsetX: single(),
  offsetY: single(),
  lineStyle: style(
    lineStyles,
    S.styleTraitContinu,
    asked => `Unknown line style "${asked}": "-" is used instead`,
  ),
  pointStyle: style(pointStyles, M.rond),
  arrowStyle: style(
    arrowStyles,
    A.FlecheLonguePleine,
    asked => `Unknown arrow style "${asked}": "longfull" is used instead`,
  ),
  angleMarkStyle: style(
    angleMarkStyles,
    K.marquePleine,
    asked => `Unknown angle mark style "${asked}": "full" is used instead`,
  ),
  segmentMarkStyle: style(
    segmentMarkStyles,
    SegmentMarkKinds.marqueSimple,
    asked => `Unknown segment mark style "${asked}": "-" is used instead`,
  ),
  fillStyle: style(
    fillStyles,
    F.transp,
    asked => `Unknown fill style "${asked}": "transp" is used instead`,
  ),
  border: style(
    borders,
    FrameStyle.Sans,
    asked => `Unknown border "${asked}": "none" is used instead`,
  ),
  hAlign: style(sides, sides.right),
  vAlign: style(heights, heights.bottom),
  textAlign: style(alignments, 0),
} satisfies Record<string, Reader<unknown>>

/**
 * The order of the table is the order of reading, so if several options are wrong, the first in
 * the table is reported, not the first in the call.
 */
const inOrder = Object.entries<Reader<unknown>>(readers)

export type OptionName = keyof typeof readers
/**
 * Null is taken out of the type because `readOptions` never stores it: an object not found is
 * undefined or ends in an error.
 */
type Worth<N extends OptionName> = NonNullable<ReturnType<(typeof readers)[N]>>

/** What a call was given: the mandatory options are there. */
export type Options<M extends OptionName> = { readonly [N in M]: Worth<N> } & {
  /**
   * Every other option may be there as well, since a call by object can give any known option,
   * even one that the operation does not list.
   */
  readonly [N in OptionName]?: Worth<N>
}

/** The options of any call, none of them for certain. */
export type AnyOptions = Options<never>

/**
 * Tells an object of options from a value. An element of the figure is an object too, but stands
 * for itself, as does an array.
 */
const isPlain = (given: unknown): given is Record<string, unknown> =>
  typeof given === 'object' &&
  given !== null &&
  !Array.isArray(given) &&
  !(given instanceof CElementBase)

/**
 * The arguments of a call as options: an object with their names, or values in their order; either can
 * also come as one list, which is how other languages pass them on.
 */
export function named(
  given: readonly unknown[],
  names: readonly string[],
): Record<string, unknown> {
  const [first] = given
  // A list as the first argument replaces all arguments.
  const list = Array.isArray(first) ? first : given
  // Directly among the arguments, an object counts as options only if it stands alone; within a
  // list, it does so whatever follows. Thus both `[{ a: 'A' }]` and `[[{ a: 'A' }]]` give `{ a:
  // 'A' }`.
  if (isPlain(list[0]) && (list !== given || list.length === 1)) return list[0]
  // Names and values are paired by position: names a, b, name with the values 'A', 'B' give a
  // record of a and b. Values beyond the last name are dropped.
  return Object.fromEntries(names.slice(0, list.length).map((name, i) => [name, list[i]]))
}

/** Two new objects of one call cannot be called the same. */
function checkPairs(asked: Readonly<Record<string, unknown>>): void {
  // The readers compare each name and tag only with what the figure holds, so two new ones that
  // are equal would both pass them. Empty ones may repeat.
  const { name, name2, tag, tag2 } = asked
  if (name && name === name2)
    throw new Error(`Option name2 invalid, the name ${name2} is already in use`)
  if (tag && tag === tag2) throw new Error(`Tag ${tag2} already belongs to an object`)
}

/** Reads and checks all options of a call, before it changes anything. */
export function readOptions<M extends OptionName>(
  scene: Scene,
  given: readonly unknown[],
  mandatory: readonly M[],
  optional: readonly OptionName[],
  flags: Flags,
): Options<M> {
  // The order here is the one for arguments given by position: mandatory options first, then
  // optional ones.
  const asked = named(given, [...mandatory, ...optional])
  const options: Record<string, unknown> = {}
  // Goes through the table and not through what was given, so names without a reader are ignored.
  // Null and undefined count as not given, while false, 0 and the empty string do reach their
  // readers.
  for (const [name, read] of inOrder)
    if (asked[name] !== undefined && asked[name] !== null)
      options[name] = read(asked[name], name, scene, flags) ?? undefined
  // Compares what was asked, after the readers have made sure that names and tags are strings.
  checkPairs(asked)
  // With `absCoord`, even a frame that was given is dropped, and the coordinates count in the
  // figure. Otherwise the usual frame fills a missing `rep`, and an ambiguous choice throws. This
  // has to precede the loop below, because the measures list `rep` as mandatory and rely on it
  // being filled in.
  if (flags.frame === 'orFigure' && options.absCoord) delete options.rep
  else if (flags.frame) options.rep ??= usualFrame(scene) ?? undefined
  for (const name of mandatory) {
    if (options[name] !== undefined) continue
    const told = `Option ${name} is mandatory`
    // The raw value tells why an option is missing: it was not given, it was given without a
    // value, or nothing in the figure matches it.
    const given = asked[name]
    // What is misspelt, such as Math.Pi, has no value either.
    if (given === undefined || given === null)
      throw new TypeError(name in asked ? `${told}, what was provided has no value` : told)
    // Lines are not found by name, so a name that does belong to a line gets a hint; it is for
    // options such as `d`, `d2` or `elt`, where a line can be meant.
    const isLine = scene.list.col.some(each => each.estDeNature(O.NTteDroite) && each.nom === given)
    const tag = isLine && /^(d|elt)/.test(name) ? ': a line is found by its tag, not its name' : ''
    throw new TypeError(
      `${told}, ${given} was provided but does not match an object of the figure${tag}`,
    )
  }
  // The loop above has shown that all mandatory options have a value, which the type of the record
  // cannot express.
  return options as Options<M>
}
