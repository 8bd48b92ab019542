import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CAbscisseOrigineRep, COrdonneeOrigineRep } from '../../calculation/objects/frameValues'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { type Builder, rightAngle } from '../../objects/Builder'
import { CCercleOR } from '../../objects/geometry/circles'
import { CRepere } from '../../objects/geometry/frame'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import { CLieuObjetParVariable } from '../../objects/geometry/objectLoci'
import type { CPt } from '../../objects/geometry/points'

// What several constructions are made of.

/** A frame that counts pixels from a point, to the right and upwards. */
export function pixels(b: Builder, origin: CPt): CRepere {
  const cercleLie = b.add(CCercleOR, { o: origin, r: b.value('100'), inPixels: true })
  const [i, j] = [0, Math.PI / 2].map(abscisse => b.add(CPointLieCercle, { cercleLie, abscisse }))
  const [uniteX, uniteY] = [b.value('100'), b.value('100')]
  return b.add(CRepere, { o: origin, i, j, uniteX, uniteY })
}

/** A frame about its origin whose first axis goes through another point, `length` units away. */
export function frameAlong(b: Builder, o: CPt, i: CPt, length = '1'): CRepere {
  const j = b.turned(i, o, rightAngle)
  return b.add(CRepere, { o, i, j, uniteX: b.value(length), uniteY: b.value(length) })
}

/**
 * Names for the next formulas: `x0` and `y0`, where the axes of a frame meet, `lx` and `ly`, the
 * pixels in a unit along each of them.
 */
export function scale(b: Builder, rep: CRepere): void {
  b.add(CAbscisseOrigineRep, { rep, nomCalcul: 'x0' })
  b.add(COrdonneeOrigineRep, { rep, nomCalcul: 'y0' })
  const o = pixels(b, b.at(rep, 'x0', 'y0'))
  for (const [length, x, y] of [
    ['lx', 'x0+1', 'y0'],
    ['ly', 'x0', 'y0+1'],
  ]) {
    b.coordinates(o, b.at(rep, x, y), 'dx', 'dy')
    b.calculation(length, 'sqrt(dx^2+dy^2)')
  }
}

export type Axis = 'x' | 'y'

/** The point of a frame at a coordinate along one of its axes and another across it. */
export const along = (b: Builder, rep: CRepere, axis: Axis, value: string, across: string): CPt =>
  axis === 'x' ? b.at(rep, value, across) : b.at(rep, across, value)

/** A number that runs from 0 to a bound while loci are drawn. */
export function running(b: Builder, nomCalcul: string, valeurMaxi: number): CVariableBornee {
  return b.add(CVariableBornee, {
    nomCalcul,
    valeur: 0.5,
    valeurMini: 0,
    valeurMaxi,
    valeurPas: 0.1,
    chaineValeurMini: '0',
    chaineValeurMaxi: String(valeurMaxi),
    chaineValeurPas: '0.1',
  })
}

/**
 * Objects in as many copies as a formula says, for `k` from 0 on. More than 2000 would hold up the
 * page: there are none then.
 */
export function copies<const T extends readonly CElementGraphique[]>(
  b: Builder,
  count: string,
  draw: () => T,
): { -readonly [I in keyof T]: CLieuObjetParVariable } {
  const variableGeneratrice = running(b, 't', 1)
  b.calculation('k', `intgr(t*(${count}-1)+0.5)`)
  const nombreTraces = () => b.value(`(${count})/((${count})<=2000)`)
  return draw().map(elementAssocie =>
    b.add(CLieuObjetParVariable, {
      elementAssocie,
      variableGeneratrice,
      nombreTraces: nombreTraces(),
    }),
  ) as { -readonly [I in keyof T]: CLieuObjetParVariable }
}
