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
  if (!(elt instanceof CElementLigne)) throw new Error('Parameter elt is not a line object')
  const { style, strokeWidth } = elt.style
  const { style: dash = style, width = strokeWidth } = change
  elt.setLineStyle(new StrokeStyle(elt.listeProprietaire, dash, width), true)
}

/** Puts a point of another class in the place of one that scripts may hold. */
function exchange(scene: Scene, old: CPt, replacement: CPt): void {
  scene.succeed(old, replacement)
  remplaceObjet(scene.list, old, replacement)
}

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
  if (!x)
    throw new Error(
      `Incorrect parameter for a calculation or measure (type ${typeof x} and value "${x}")`,
    )
  if (typeof x === 'number')
    throw new Error('Error in getValue, parameter calc must be a string or a calculation object')
  const found =
    typeof x === 'string' ? pointeurObjetCalcul(list, x, CalcNatures.NTteValRSaufConst) : x
  if (found === null)
    throw new Error(`Error in getValue : ${x} is not a real calculation or measure name`)
  if (!(found instanceof CValDyn))
    throw new Error('invalid calculation Object (without "rendValeur" method)')
  return found.existe ? found.rendValeur() : Number.NaN
}

export const lookOperations = {
  setColor: does('elt color', 'opacity', (_, { elt, color, opacity = 1 }) => {
    elt.donneCouleur(color(opacity))
    lookChanged(elt)
  }),
  setBackgroundColor: does('elt backgroundColor', '', (_, { elt, backgroundColor }) => {
    if (!elt.estDeNature(O.NComouLatex))
      throw new Error('setBackgroundColor can only be applied on a text or LaReX display')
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
    a.placeEn(checkNumber(x.given, 'x'), checkNumber(y.given, 'y'))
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
    inTurn(list, () => deleteTraces(list))
    redessine(list, list.col)
    doc.modeTraceActive = Boolean(active)
  }),
  setLinkPointPoint: does('a b', '', (scene, { a, b }) => {
    if (!a.estDeNature(O.NPointBase))
      throw new Error('Attempt of using setLinkPointPoint on a point that is not a free point')
    if (emportes(scene.list, a).includes(b))
      throw new Error('Impossible link attempt in setLinkPointPoint')
    const linked = linkedToPoint(a, b)
    exchange(scene, a, linked)
    if (linked.index < b.index) reclasseVersFinApres(scene.list, linked, b)
  }),
  removePointLink: does('a', '', (scene, { a }, [given]) => {
    const name = typeof given === 'string' ? given : a.nom
    if (!a.estDeNature(O.NPointLie) && !a.estDeNature(O.NPointLiePoint))
      throw new Error(`Point ${name} is not a linked point`)
    const free = freed(a)
    if (isNeededAsItIs(scene.list, a, free))
      throw new Error(
        `Impossible to remove ink of point ${name} because other objects depend on it`,
      )
    exchange(scene, a, free)
  }),
  fixPoint: does('a', '', pinned(true, 'Attempt to fix a point that is not moveable')),
  releasePoint: does('a', '', pinned(false, 'Tentative de libérer un point qui n’est pas mobile')),
  giveFormulaTo: does('calc formula', '', ({ list }, { calc, formula }) => {
    if (calc.estDeNatureCalcul(CalcNatures.NDerivee))
      throw new Error('Impossible to change a derivative function')
    if (!giveFormula2Calc(list, calc, formula))
      throw new Error(`Incorrect formula in giveFormulaTo: ${formula}`)
    refresh(list, list.dependantsDe(calc))
  }),
  getValue: {
    mandatory: ['x'],
    optional: [],
    gives: 'value',
    run: (scene, given) => measured(scene, named(given, ['x']).x),
  },
  getMatValue: plain((_, matrix) => {
    if (!(matrix instanceof CValDyn && matrix.estDeNatureCalcul(CalcNatures.NTteMatrice)))
      throw new Error('getMatValue must be called on a Korvantix matrix object')
    const value = matrix.rendValeurMat()
    return typeof value === 'number' ? [[value]] : value.to2DArray()
  }, 'value'),
  getCalcName: plain((_, calc) => {
    if (calc instanceof CElementBase && estCalculNomme(calc)) return calc.getNom()
    throw new Error('Error in getCalcName: argument is not a named calculation or function')
  }, 'value'),
} satisfies Record<string, Operation>
