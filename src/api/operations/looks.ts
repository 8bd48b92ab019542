/*
 * Operations that change objects already in the figure, or read a value from them: color, line
 * style, position, links, formulas and results. An entry made with `does` gets checked options,
 * tests what the option readers could not know, such as whether a point is free, then changes the
 * object and has the display follow. Replacing a point by a linked or a free one goes through
 * `exchange`, which updates both the scene and the list. The entries that take a raw argument
 * check it themselves.
 */
import { giveFormula2Calc } from '../../calculation/language/CalcParser'
import { CValDyn } from '../../calculation/objects/CValDyn'
import { reclasseVersFinApres, remplaceObjet } from '../../editing/order'
import { emportes } from '../../editing/remove'
import { StrokeStyle } from '../../kernel/base/colors'
import { CalcNatures, ObjectNatures } from '../../kernel/base/kinds'
import { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import {
  deleteTraces,
  inTurn,
  lookChanged,
  redessine,
  refresh,
} from '../../kernel/model/listDisplay'
import { estCalculNomme, pointeurObjetCalcul } from '../../kernel/model/listNames'
import { CElementLigne } from '../../objects/geometry/lines'
import type { CPt } from '../../objects/geometry/points'
import { freed, isNeededAsItIs, linkedToPoint } from '../../tools/linkTools'
import { does, type Operation, plain } from '../operation'
import { checkNumber, named, type Options } from '../options'
import type { Scene } from '../Scene'

const O = ObjectNatures

/** A line with its present look, but for what a call changes. */
function restyle(elt: CElementGraphique, change: { style?: number; width?: number }): void {
  // The reader of `elt` lets through drawn objects of many kinds, so the test for an object made
  // of lines belongs here.
  if (!(elt instanceof CElementLigne))
    throw new Error('The object given as elt is not made of lines')
  const { style, strokeWidth } = elt.style
  // What the call leaves out keeps its present value: thickness 3 on a dotted line of width 1
  // gives a dotted line of width 3.
  const { style: dash = style, width = strokeWidth } = change
  elt.setLineStyle(new StrokeStyle(elt.listeProprietaire, dash, width), true)
}

/** Puts a point of another class in the place of one that scripts may hold. */
function exchange(scene: Scene, old: CPt, replacement: CPt): void {
  scene.succeed(old, replacement)
  remplaceObjet(scene.list, old, replacement)
}

/**
 * Builds both `fixPoint` and `releasePoint`. A point that cannot be moved is only reported on the
 * console: the call does not throw, and the point stays as it was.
 */
const pinned =
  (fixed: boolean, told: string) =>
  (_: Scene, { a }: Options<'a'>): void => {
    if (a.estDeNature(O.NPointMobile)) a.fixed = fixed
    else console.error(new Error(told))
  }

const marked =
  (marquePourTrace: boolean) =>
  (_: Scene, { a }: Options<'a'>): void => {
    a.marquePourTrace = marquePourTrace
  }

/** The value of a real calculation or measure, by its name or itself. */
function measured({ list }: Scene, x: unknown): number {
  // Catches the empty string, null, undefined and also 0, so 0 gets this message and other numbers
  // the next one.
  if (!x) throw new Error(`Neither a calculation nor a measurement: "${x}" (${typeof x})`)
  if (typeof x === 'number')
    throw new Error('Error in getValue: calc must be a string or a calculation object')
  // A string is looked up as a name among real values other than constants; anything else is taken
  // for the object itself and has to pass the `CValDyn` test below.
  const found =
    typeof x === 'string' ? pointeurObjetCalcul(list, x, CalcNatures.NTteValRSaufConst) : x
  if (found === null)
    throw new Error(`Error in getValue: ${x} is not the name of a real calculation or measurement`)
  if (!(found instanceof CValDyn))
    throw new Error('Invalid calculation object (without a "rendValeur" method)')
  // An object that does not exist at present, for example because of what it depends on, gives NaN
  // instead of an error.
  return found.existe ? found.rendValeur() : Number.NaN
}

export const lookOperations = {
  setColor: does('elt color', 'opacity', (_, { elt, color, opacity = 1 }) => {
    // The color option is a function of opacity, because the opacity comes as an option of its
    // own; without it the color is fully opaque.
    elt.donneCouleur(color(opacity))
    lookChanged(elt)
  }),
  setBackgroundColor: does('elt backgroundColor', '', (_, { elt, backgroundColor }) => {
    if (!elt.estDeNature(O.NComouLatex))
      throw new Error('setBackgroundColor can only be applied to a text or a LaTeX display')
    // The background color is set together with `effacementFond`, and always with opacity 1.
    Object.assign(elt, { couleurFond: backgroundColor(1), effacementFond: true })
    lookChanged(elt)
  }),
  setLineStyle: does('elt lineStyle', '', (_, { elt, lineStyle }) =>
    restyle(elt, { style: lineStyle }),
  ),
  setThickness: does('elt thickness', '', (_, { elt, thickness }) =>
    restyle(elt, { width: thickness }),
  ),
  setFreePointPosition: does('a x y', '', ({ list }, { a, x, y }) => {
    if (!a.estDeNature(O.NPointBase))
      throw new Error('setFreePointPosition called on a point that is not a free point')
    // Works on `given`, what the caller wrote, so a formula or a name in a string is refused: a
    // free point takes plain numbers.
    a.placeEn(checkNumber(x.given, 'x'), checkNumber(y.given, 'y'))
    // The point has its new place already; what depends on it has to be computed again.
    refresh(list, list.dependantsDe(a))
  }),
  setPointNameOffset: does('a offsetX offsetY', '', ({ list }, { a, offsetX, offsetY }) => {
    a.decaleNom(offsetX, offsetY)
    redessine(list, [a])
  }),
  setPointStyle: does('a pointStyle', '', (_, { a, pointStyle }) => {
    a.donneMotif(pointStyle)
    lookChanged(a)
  }),
  setMarked: does('a', '', marked(true)),
  setUnmarked: does('a', '', marked(false)),
  activateTraceMode: plain(({ list, doc }, active) => {
    // The traces go whether the mode is being turned on or off, and the whole list is redrawn
    // before the new mode is stored.
    inTurn(list, () => deleteTraces(list))
    redessine(list, list.col)
    doc.modeTraceActive = Boolean(active)
  }),
  setLinkPointPoint: does('a b', '', (scene, { a, b }) => {
    if (!a.estDeNature(O.NPointBase))
      throw new Error('setLinkPointPoint called on a point that is not a free point')
    // If b depends on a, a link from a to b would close a circle in which neither could be
    // computed first.
    if (emportes(scene.list, a).includes(b))
      throw new Error('setLinkPointPoint cannot link a point to one that depends on it')
    const linked = linkedToPoint(a, b)
    exchange(scene, a, linked)
    // The linked point has taken the place of a in the list and must come after the point it
    // follows. With a at index 2 and b at index 5 it is moved behind b; with a at 7 it can stay.
    if (linked.index < b.index) reclasseVersFinApres(scene.list, linked, b)
  }),
  removePointLink: does('a', '', (scene, { a }, [given]) => {
    // Errors repeat the string that the caller passed, which can also be a tag; otherwise they use
    // the point's own name.
    const name = typeof given === 'string' ? given : a.nom
    if (!a.estDeNature(O.NPointLie) && !a.estDeNature(O.NPointLiePoint))
      throw new Error(`Point ${name} is not a linked point`)
    const free = freed(a)
    // Tested before the exchange, so a refusal leaves the link and the figure as they were.
    if (isNeededAsItIs(scene.list, a, free))
      throw new Error(
        `The link of point ${name} cannot be removed because other objects depend on it`,
      )
    exchange(scene, a, free)
  }),
  fixPoint: does('a', '', pinned(true, 'fixPoint called on a point that cannot be moved')),
  releasePoint: does('a', '', pinned(false, 'releasePoint called on a point that cannot be moved')),
  giveFormulaTo: does('calc formula', '', ({ list }, { calc, formula }) => {
    // The reader of `calc` accepts derivatives too unless `noDer` is set, so they are turned away
    // here.
    if (calc.estDeNatureCalcul(CalcNatures.NDerivee))
      throw new Error('The formula of a derivative cannot be changed')
    if (!giveFormula2Calc(list, calc, formula))
      throw new Error(`Incorrect formula in giveFormulaTo: ${formula}`)
    // The calculation has its new formula; only what depends on it is refreshed.
    refresh(list, list.dependantsDe(calc))
  }),
  getValue: {
    mandatory: ['x'],
    optional: [],
    gives: 'value',
    // Takes the raw arguments and skips `readOptions`, since the usual reader of `x` would turn
    // the argument into an amount, while here it must remain a name or an object.
    run: (scene, given) => measured(scene, named(given, ['x']).x),
  },
  getMatValue: plain((_, matrix) => {
    if (!(matrix instanceof CValDyn && matrix.estDeNatureCalcul(CalcNatures.NTteMatrice)))
      throw new Error('getMatValue must be called on a Korvantix matrix object')
    const value = matrix.rendValeurMat()
    // A matrix calculation can yield a single number. It is wrapped so that callers get rows in
    // both cases: 5 becomes [[5]].
    return typeof value === 'number' ? [[value]] : value.to2DArray()
  }, 'value'),
  getCalcName: plain((_, calc) => {
    if (calc instanceof CElementBase && estCalculNomme(calc)) return calc.getNom()
    throw new Error('Error in getCalcName: argument is not a named calculation or function')
  }, 'value'),
} satisfies Record<string, Operation>
