/*
 * Lets scripts act on the figure as a whole: redraw and recompute it, zoom and shift it, reorder,
 * show, hide or delete its objects, and read its size or code. Operations made with does receive
 * arguments already read by name, while those made with plain get the raw value and must check it
 * themselves. Computing and drawing are separate steps, so an operation that changes values has to
 * compute first and draw afterwards. What concerns the order of drawing goes through the queue
 * under list.id.
 */
import {
  reclasseVersDebutAvant,
  reclasseVersDebutAvecDependants,
  reclasseVersFinApres,
  reclasseVersFinAvecDependants,
} from '../../editing/order'
import { detruitDependants, emportes, retire } from '../../editing/remove'
import { uniteDegre, uniteRadian } from '../../kernel/base/constants'
import { addQueue } from '../../kernel/base/queue'
import { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { putOnTop, redessine, refresh, updateDependants } from '../../kernel/model/listDisplay'
import { pause } from '../../kernel/model/pauses'
import { does, type Operation, plain } from '../operation'
import { placeOf } from '../places'

/** Moves an object in the list; its drawing follows in its turn. What cannot be is only told. */
function reclass(
  names: 'elt' | 'elt elt2',
  told: string,
  move: (list: CListeObjets, elt: CElementGraphique, other: CElementGraphique) => boolean,
): Operation {
  // With 'elt' alone, elt2 falls back to elt, so that all four moves can be called with the same
  // three arguments.
  return does(
    names,
    '',
    ({ list }, { elt, elt2 = elt }) => {
      // A refused move is logged without being thrown, so the script goes on and still receives
      // the result of the queue.
      if (!move(list, elt, elt2)) console.error(new Error(`The object cannot be moved ${told}`))
      return addQueue(() => {}, list.id)
    },
    { gives: 'value' },
  )
}

/**
 * Draws from the values already there and computes nothing, unlike recalculate below, which
 * computes and does not draw.
 */
const redraw = (list: CListeObjets) => redessine(list, list.col)

function recalculate(list: CListeObjets, random: boolean): void {
  list.recalcule(list.col, random)
}

/** An object of the figure, whatever its kind. */
function own(list: CListeObjets, given: unknown, told: string): CElementBase {
  // An instance of the right class can still belong to another figure, hence the second test.
  // Objects that are not graphic pass as well, which the callers with a raw argument rely on.
  if (given instanceof CElementBase && list.contains(given)) return given
  throw new Error(told)
}

/**
 * Three spellings lead to the same degree constant, so changing from 'degre' to 'degree' counts as
 * no change in setAngleUnity.
 */
const units: Readonly<Record<string, number>> = {
  degree: uniteDegre,
  degre: uniteDegre,
  degré: uniteDegre,
  radian: uniteRadian,
}

export const figureOperations = {
  updateFigDisplay: plain(({ list }) => {
    redraw(list)
  }),
  updateDependantDisplay: plain(({ list }, given) => {
    const told = 'updateDependantDisplay must be called on an object of the figure'
    const object = own(list, given, told)
    // The dependants must be computed before they are updated on screen, or they would be drawn
    // with their former values.
    list.recalcule(list.dependantsDe(object), false)
    updateDependants(list, object)
  }),
  deleteAfter: does('elt', '', ({ list }, { elt }) => {
    // For an elt at index 4 this starts at index 5, so elt itself is not among the starting
    // objects.
    const later = list.col.slice(elt.index + 1)
    // Deleting an object carries others off with it, and the same one can be reached from several;
    // the Set keeps it once. Objects from the same applied construction as elt are then left out,
    // unless impProto is null.
    const gone = new Set(later.flatMap(object => emportes(list, object)))
    // A block of an applied construction goes as a whole, or not at all.
    retire(
      list,
      [...gone].filter(object => object.impProto === null || object.impProto !== elt.impProto),
    )
  }),
  recalculate: plain(({ list }, random) => recalculate(list, random === true)),
  sleep: plain(({ list }, seconds) => pause(list, Number(seconds)), 'value'),
  getFigDim: plain(({ doc }) => [doc.dimf.x, doc.dimf.y], 'value'),
  setAngleUnity: plain(({ list }, unit) => {
    // Object.hasOwn keeps inherited names such as 'toString' from passing as units.
    if (!Object.hasOwn(units, String(unit)))
      throw new Error("The angle unit must be 'radian' or 'degree'")
    // Setting the current unit again ends here and spares the computing and drawing of the whole
    // list.
    if (list.uniteAngle === units[String(unit)]) return
    // The unit has to change before the computation that uses it, and the drawing comes last to
    // show the new values.
    list.uniteAngle = units[String(unit)] as typeof uniteDegre
    recalculate(list, false)
    redraw(list)
  }),
  getElement: does('elt', '', (_, { elt }) => elt, { gives: 'value' }),
  zoomFig: does(
    'x y k',
    '',
    ({ list }, options) => {
      // Tested before the list is touched, so a refused factor leaves the figure as it was.
      if (options.k <= 0) throw new Error('Option k invalid, the zoom factor must be positive')
      const { x, y } = placeOf(options)
      list.zoom(x, y, options.k)
      refresh(list)
    },
    { frame: 'orFigure' },
  ),
  translateFig: does('x y', '', ({ list }, options) => {
    const { x, y } = placeOf(options)
    list.translateDe(x, y)
    refresh(list)
  }),
  setVisible: does('elt', '', ({ list }, { elt }) => {
    // The state changes first and then only this object is redrawn; its dependants are not
    // recomputed.
    elt.montre()
    redessine(list, [elt])
  }),
  setHidden: does('elt', '', ({ list }, { elt }) => {
    elt.cache()
    redessine(list, [elt])
  }),
  reclassMax: reclass('elt', 'toward the end of the list', reclasseVersFinAvecDependants),
  reclassMin: reclass('elt', 'toward the beginning of the list', reclasseVersDebutAvecDependants),
  reclassBefore: reclass('elt elt2', 'before the other one', reclasseVersDebutAvant),
  reclassAfter: reclass('elt elt2', 'after the other one', reclasseVersFinApres),
  displayOnTop: does(
    'elt',
    '',
    ({ list }, { elt }) => addQueue(() => putOnTop(list, [elt.g, elt.gname]), list.id),
    { gives: 'value' },
  ),
  deleteElt: does('elt', '', ({ list }, { elt }) => detruitDependants(list, elt)),
  deleteObj: plain(({ list }, given) => {
    const told = 'deleteObj must be called on an object of the figure'
    // Takes the object itself instead of an argument read by name, and so also reaches objects
    // that are not graphic. As in deleteElt, the dependants go with it.
    detruitDependants(list, own(list, given, told))
  }),
  getBase64Code: plain(({ doc }) => doc.getBase64Code(), 'value'),
} satisfies Record<string, Operation>
