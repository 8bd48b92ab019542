import type { CValeur } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { ObjectNatures } from '../kernel/base/kinds'
import { added } from '../kernel/base/numbers'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CPointLie, CPointLieCercle, CPointLieDroite } from '../objects/geometry/linkedPoints'
import { CPointBase } from '../objects/geometry/points'
import {
  CPointBaseEnt,
  CPointInterieurCercle,
  CPointInterieurPolygone,
} from '../objects/geometry/regionPoints'
import { operation } from './operation'

/** A number that the user changes in the figure by dragging an object, or with its + and -. */
interface Degree {
  readonly name: string
  /** About as far as it usually goes. */
  readonly span: number
  readonly least?: number
  readonly most?: number
  /** It goes in such steps from its least value on, or from where it is. */
  readonly step?: number
}

/** What can change in a figure of some size while nothing is built: none for most objects. */
const degrees = operation<[size: number], readonly Degree[]>(() => [])

const between = (name: string, a: number, b: number): Degree => {
  const [least, most] = [Math.min(a, b), Math.max(a, b)]
  return { name, span: most - least, least, most }
}

degrees.for(CPointBase, (_, span) => [
  { name: 'x', span },
  { name: 'y', span },
])
const alongObject = (point: CPointLie) =>
  between('abscisse', point.abscisseMinimale(), point.abscisseMaximale())
degrees.for(CPointLie, point => [alongObject(point)])
degrees.for(CPointLieCercle, point => {
  const { span, ...ends } = alongObject(point)
  return [{ ...(point.lieALigneFermee() ? { name: 'abscisse' } : ends), span }]
})
// A line goes on beyond the window.
degrees.for(CPointLieDroite, ({ droiteLiee: line }, size) => {
  const endless = { name: 'abscisse', span: size / (line.vect.norme() || 1) }
  if (line.estDeNature(ObjectNatures.NDroite)) return [endless]
  return [
    line.estDeNature(ObjectNatures.NDemiDroite)
      ? { ...endless, least: 0 }
      : between('abscisse', 0, 1),
  ]
})
/** A coordinate on a grid, which sliders bound. */
function onGrid(
  name: string,
  isFree: boolean,
  [min, max]: readonly CValeur[],
  origin: number,
  unit: number,
): Degree {
  if (isFree) return { name, span: 10, step: 1 }
  const [least, most] = [min, max].map(bound => Math.round((bound.rendValeur() - origin) / unit))
  return { ...between(name, least, most), step: 1 }
}
degrees.for(CPointBaseEnt, ({ rep, absLibres, ordLibres, absMin, absMax, ordMin, ordMax }) => [
  onGrid('abs', absLibres, [absMin, absMax], rep.valAbscisseOrigine, rep.unitex),
  onGrid('ord', ordLibres, [ordMin, ordMax], rep.valOrdonneeOrigine, rep.unitey),
])
degrees.for(CPointInterieurCercle, () => [
  between('rapportHomothetie', 0, 1),
  { name: 'anglePolaire', span: 2 * Math.PI },
])
degrees.for(CPointInterieurPolygone, () =>
  ['alpha', 'beta', 'gamma'].map(name => between(name, 0, 1)),
)
degrees.for(CVariableBornee, ({ valeurMini, valeurMaxi, valeurPas: step }) => [
  { ...between('valeur', valeurMini, valeurMaxi), step },
])

/** Where something is that can be dragged, or the value of what has one to be changed. */
export type Place = readonly number[]

const held = (object: CElementBase) => object as unknown as Record<string, number>

export const isMobile = (object: CElementBase): boolean => degrees(object, 1).length > 0

export const placeOf = (object: CElementBase): Place =>
  degrees(object, 1).map(({ name }) => held(object)[name])

export function putAt(object: CElementBase, place: Place): void {
  degrees(object, 1).forEach(({ name, least, most }, k) => {
    held(object)[name] = Math.min(Math.max(place[k], least ?? place[k]), most ?? place[k])
  })
  if (object instanceof CPointLie) object.donneAbscisse(object.abscisse)
}

/** How far each number of a place goes in a figure of some size. */
export const spansOf = (object: CElementBase, size: number): Place =>
  degrees(object, size).map(({ span }) => span)

/** From a fifth of a distance to all of it, to one side or the other. */
const someOf = (distance: number) =>
  distance * (0.2 + 0.8 * Math.random()) * (Math.random() < 0.5 ? -1 : 1)

/** A place beside another one, by a part of the way that there is; at its end it turns back. */
export const beside = (object: CElementBase, place: Place, part: number, size: number): Place =>
  degrees(object, size).map(({ span, least, most }, k) => {
    const there = place[k] + someOf(part * span)
    return there < (least ?? there) || there > (most ?? there) ? 2 * place[k] - there : there
  })

/** The place at a part of the way from one end to the other, where it goes in steps one of these. */
export const placeAt = (object: CElementBase, part: number): Place =>
  degrees(object, 1).map(({ name, span, least = held(object)[name] - span / 2, step = 0 }) => {
    if (!(step > 0)) return least + part * span
    return added(least, Math.floor(part * (Math.floor(span / step + 1e-9) + 1)) * step)
  })
