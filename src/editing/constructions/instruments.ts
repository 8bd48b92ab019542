import { RgbaColor } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { type Builder, centred, flatAngle } from '../../objects/Builder'
import { CSurfaceArc, CSurfaceDisque, CSurfacePolygone } from '../../objects/display/surfaces'
import { CArcDeCercleDirect } from '../../objects/geometry/arcs'
import { CCercleOA, CCercleOR } from '../../objects/geometry/circles'
import type { CRepere } from '../../objects/geometry/frame'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import type { CLieuObjetParVariable } from '../../objects/geometry/objectLoci'
import type { CPt } from '../../objects/geometry/points'
import { CPolygone } from '../../objects/geometry/polygons'
import { CValeurAffichee } from '../../objects/texts/CValeurAffichee'
import { construction } from './construction'
import { copies, frameAlong, pixels } from './pieces'
import { aNumber, aPoint } from './sources'

const edge = new RgbaColor(54, 92, 132)
/** What lies under the instrument can still be seen. */
const body = new RgbaColor(150, 190, 225, 0.25)

/**
 * A point by which an instrument is turned about P, and a frame that turns with it; `tilt` is the angle
 * by which what is written on it is turned.
 */
function handle(b: Builder, P: CPt, distance: string, inPixels = true, length = distance) {
  const cercleLie = b.add(CCercleOR, { o: P, r: b.value(distance), inPixels })
  const H = b.add(CPointLieCercle, { cercleLie, abscisse: 0, motif: PointMotifs.grandRond })
  H.donneCouleur(edge)
  b.coordinates(pixels(b, P), H, 'hx', 'hy')
  b.calculation('tilt', 'arccos(hx/sqrt(hx^2+hy^2))*si(hy<0,-1,1)')
  return { H, own: frameAlong(b, P, H, length) }
}

/** A number that is written on the instrument, a whole one if nothing else is said. */
function number(
  b: Builder,
  value: string,
  taillePolice: number,
  pointLie: CPt,
  nombreDecimales = 0,
): CValeurAffichee {
  const valeurAssociee = b.calculation('number', value)
  const look = { ...centred, angText: b.angle('tilt'), taillePolice, nombreDecimales }
  return b.add(CValeurAffichee, { ...look, valeurAssociee, pointLie })
}

/** Marks of an instrument; those that are named are its results. */
function coloured<T extends Readonly<Record<string, CLieuObjetParVariable>>>(loci: T): T {
  for (const locus of Object.values(loci)) locus.donneCouleur(edge)
  return loci
}

/**
 * Marks at every degree around P, longer ones at every fifth and tenth, and the numbers of these, none
 * lower than a place in the frame of the instrument.
 */
function dial(b: Builder, own: CRepere, degrees: number, largest: number, lowest: number) {
  const at = (radius: number, least = -radius) =>
    b.at(own, `${radius}*cos(turn)`, `max(${radius}*sin(turn),${least})`)
  const marks = (step: number, inner: number) =>
    copies(b, String(degrees / step + 1), () => {
      b.calculation('turn', `k*${step}*${flatAngle}/180`)
      return [b.segment(at(inner), at(150))]
    })[0]
  const [ones, fives, tens] = [marks(1, 144), marks(5, 140), marks(10, 134)]
  const [numbers] = copies(b, String(largest / 10 + 1), () => {
    b.calculation('turn', `k*10*${flatAngle}/180`)
    return [number(b, '10*k', 10, at(123, lowest))]
  })
  return coloured({ ones, fives, tens, numbers })
}

export const rapporteurTranslatable = construction('RapporteurTranslatable', [aPoint], (b, P) => {
  const { H, own } = handle(b, P, '150')
  const [a, pointFinArc] = [b.at(own, '150', '0'), b.at(own, '-150', '0')]
  const arc = b.add(CArcDeCercleDirect, { o: P, a, pointFinArc, couleur: edge })
  const surface = b.add(CSurfaceArc, { bord: arc, couleur: body })
  const base = b.segment(pointFinArc, a)
  base.donneCouleur(edge)
  return { H, arc, surface, base, ...dial(b, own, 180, 180, 8) }
})

export const rapporteurCirculaireTranslatable = construction(
  'RapporteurCirculaireTranslatable',
  [aPoint],
  (b, P) => {
    const { H, own } = handle(b, P, '150')
    const circle = b.add(CCercleOA, { o: P, a: b.at(own, '150', '0'), couleur: edge })
    const surface = b.add(CSurfaceDisque, { bord: circle, couleur: body })
    return { H, circle, surface, ...dial(b, own, 360, 350, -123) }
  },
)

/** A closed outline and what lies in it. */
function plate(b: Builder, ...corners: CPt[]) {
  const colPoints = [...corners, corners[0]]
  const outline = b.add(CPolygone, { colPoints, couleur: edge })
  return { outline, surface: b.add(CSurfacePolygone, { bord: outline, couleur: body }) }
}

/** A set square with its right angle at P. */
export const equerreTranslatable = construction('EquerreTranslatable', [aPoint], (b, P) => {
  const { H, own } = handle(b, P, '200')
  return { H, ...plate(b, P, b.at(own, '200', '0'), b.at(own, '0', '115')) }
})

/**
 * How many unit lengths of so many pixels there are from one number of a ruler to the next: 1 where these can
 * be told apart and many have room, or else 2, 5, 10, 20 … or a half, a fifth, a tenth …
 */
export function stepOfRuler(unit: number): number {
  if (!(unit > 0) || (unit >= 16 && unit <= 120)) return 1
  const wanted = Math.max(unit / 36, 36 / unit)
  const power = 10 ** Math.floor(Math.log10(wanted))
  const factor = [1, 2, 5, 10].findLast(each => each * power <= 1.4 * wanted) as number
  return unit < 36 ? factor * power : 1 / (factor * power)
}

/** A ruler from 0, at P, to n unit lengths, with a number after each step. */
export const regleGraduee = (step = 1) =>
  construction('RegleGradueeTranslatable', [aNumber('n'), aPoint], (b, _length, P) => {
    const factor = Math.round(Math.max(step, 1 / step))
    const [times, by] = step < 1 ? ['*', '/'] : ['/', '*']
    // In the frame of the ruler a step is 1.
    const [steps, value] = factor === 1 ? ['n', 'k'] : [`n${times}${factor}`, `k${by}${factor}`]
    const { H, own } = handle(b, P, 'n', false, steps)
    const corner = (x: string, y: string) => b.at(own, x, y)
    const left = [corner('-0.3', '-1.2'), corner('-0.3', '0')]
    const right = [corner(`${steps}+0.3`, '0'), corner(`${steps}+0.3`, '-1.2')]
    const marks = (parts: number, length: number) =>
      copies(b, `intgr(${steps}*${parts})+1`, () => [
        b.segment(b.at(own, `k/${parts}`, '0'), b.at(own, `k/${parts}`, `-${length}`)),
      ])[0]
    const shape = plate(b, ...left, ...right)
    const [tenths, halves, wholes] = [marks(10, 0.15), marks(2, 0.25), marks(1, 0.35)]
    const [numbers] = copies(b, `intgr(${steps})+1`, () => [
      number(b, value, 12, b.at(own, 'k', '-0.65'), step < 1 ? 6 : 0),
    ])
    return { H, ...shape, ...coloured({ tenths, halves, wholes, numbers }) }
  })
