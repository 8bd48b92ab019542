/*
 * Builds small figures and checks where filled regions and angle marks are found and what they
 * cover. Each test adds its objects to a recipe and positions the list before asking for
 * distances, since shapes are computed only then. The regions are tried with several kinds of
 * border, with a hole that shrinks to nothing or stops existing, and the marks with a right angle,
 * a narrower one and a turned one.
 */
import { expect, test } from 'vitest'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { WindowSize } from '../../kernel/base/values'
import { Recipe } from '../../player/figures/Recipe'
import { CArcDeCercleDirect } from '../geometry/arcs'
import { type CCercle, CCercleOR } from '../geometry/circles'
import { CDroiteAB } from '../geometry/lines'
import { CPointLieCercle } from '../geometry/linkedPoints'
import { CMarqueAngleGeometrique } from './angleMarks'
import { CCercleImage } from './images'
import { CLieuDePoints } from './loci'
import { CSurfaceDeuxLieux, CSurfaceLieuDeuxPoints, CSurfaceLieuDroite } from './locusSurfaces'
import { CSurfaceArc } from './surfaces'
import { CHomothetie } from './transformations'

test('surfaces are found on all sides of their border, and not inside', () => {
  const r = new Recipe()
  // Row by row: a (100, 100), b (400, 100), c (100, 300), d (400, 300).
  const [a, b, c, d] = [100, 300].flatMap(y => [100, 400].map(x => r.point(x, y)))
  // The segment from a to b as a locus, and the one from c to d
  const locus = (from: typeof a, to: typeof a) => {
    // The point generates the locus and is also the one traced, so the locus is the segment
    // itself.
    const traced = r.onLine(r.segment(from, to), 0.5)
    return r.add(CLieuDePoints, { pointATracer: traced, pointLieGenerateur: traced })
  }
  const bord = locus(a, b)
  const arc = r.add(CArcDeCercleDirect, { o: r.point(250, 300), a: d, pointFinArc: c })
  const surfaces = [
    r.add(CSurfaceDeuxLieux, { bord, deuxiemeLieu: locus(c, d) }),
    r.add(CSurfaceLieuDeuxPoints, { bord, point1: c, point2: d }),
    r.add(CSurfaceLieuDroite, { bord, droiteAssociee: r.add(CDroiteAB, { a: c, b: d }) }),
    r.add(CSurfaceArc, { bord: arc }),
  ]
  r.list.positionne(false, new WindowSize(800, 600))
  const found = (x: number, y: number) =>
    surfaces.map(surface => {
      // -1 stands for not found and would pass a bare test for less than 10, hence the separate
      // check.
      const distance = surface.distancePoint(x, y, true, 10)
      return distance !== -1 && distance < 10
    })
  // 5 pixels above the side from c to d, which closes each of the four regions.
  expect(found(250, 295)).toEqual([true, true, true, true])
  // Well inside: 100 pixels from both segments and 50 from the top of the arc at (250, 150).
  expect(found(250, 200)).toEqual([false, false, false, false])
})

test('a ring without an inner radius is a disc, one without a value is none', () => {
  const r = new Recipe()
  const n = r.add(CVariableBornee, { nomCalcul: 'n' })
  const o = r.point(200, 200)
  const circle = (radius: string) => r.add(CCercleOR, { o, r: r.value(radius), inPixels: true })
  const dilated = (antecedent: CCercle, ratio: string) => {
    const transformation = r.add(CHomothetie, { centre: o, rapport: r.value(ratio) })
    return r.add(CCercleImage, { antecedent, transformation })
  }
  const border = (cercleLie: CCercle) => {
    const pointATracer = r.add(CPointLieCercle, { cercleLie })
    return r.add(CLieuDePoints, { pointATracer, pointLieGenerateur: pointATracer })
  }
  // The radius is 50 for n = 1 and 0 for n = 0, and has no value for n = -1.
  const shrinking = circle('50*sqrt(n)')
  const [outer, inner] = [circle('100'), shrinking].map(border)
  // Two more ways to the same radius: the source circle shrinks under a ratio of 1, or a fixed
  // circle shrinks under the ratio sqrt(n).
  const images = [dilated(shrinking, '1'), dilated(circle('50'), 'sqrt(n)')].map(border)
  const rings = [
    [outer, inner],
    [inner, outer],
    [inner, inner],
    ...images.map(hole => [outer, hole]),
  ]
  const surfaces = rings.map(([bord, deuxiemeLieu]) =>
    r.add(CSurfaceDeuxLieux, { bord, deuxiemeLieu }),
  )
  // Whether each covers places at 20 and at 80 pixels from the centre
  for (const [value, expected] of [
    [1, '01 01 00 01 01'],
    [0, '11 11 00 11 11'],
    [-1, '00 00 00 00 00'],
  ] as const) {
    // A new value reaches the circles, loci and surfaces only through the positioning that
    // follows.
    n.donneValeur(value)
    r.list.positionne(false, new WindowSize(800, 600))
    // The places are about 14 and 61 pixels from the centre. With radii 50 and 100 the first falls
    // in the hole and the second in the ring, hence 01; with radius 0 both are covered, hence 11.
    const covers = (surface: CSurfaceDeuxLieux) =>
      [190, 260].map(x => Number(surface.existe && surface.contient(x, 210))).join('')
    expect([value, surfaces.map(covers).join(' ')]).toEqual([value, expected])
  }
})

test('the mark of a right angle is found along its square, that of another one along its arc', () => {
  const r = new Recipe()
  const [o, a, b, c] = [r.point(0, 0), r.point(90, 0), r.point(0, 90), r.point(50, 90)]
  const marks = [b, c].map(end => r.add(CMarqueAngleGeometrique, { a, o, b: end, rayon: 50 }))
  r.list.positionne(false, new WindowSize(800, 600))
  const distances = (x: number, y: number) => marks.map(mark => mark.distancePoint(x, y, true))
  // (50, 50) is the outer corner of the square; the arc of radius 50 is 70.71 - 50 away.
  expect(distances(50, 50)).toEqual([0, expect.closeTo(20.71)])
  // (30, 40) is 50 from the vertex, so on the arc, and 10 short of the side of the square at y =
  // 50.
  expect(distances(30, 40)).toEqual([10, 0])
  expect(marks.map(mark => mark.rayonVers({ x: 30, y: 40 }))).toEqual([40, 50])
  // A square that is turned, by places 10 and 20 along its sides
  const sides = { a: r.point(30, 40), o, b: r.point(-40, 30) }
  const turned = r.add(CMarqueAngleGeometrique, sides)
  r.list.positionne(false, new WindowSize(800, 600))
  // The sides run along (0.6, 0.8) and (-0.8, 0.6). (4, 22) is 20 along the first and 10 along the
  // second, (-10, 20) the reverse; the larger one counts.
  const radii = [turned.rayonVers({ x: 4, y: 22 }), turned.rayonVers({ x: -10, y: 20 })]
  expect(radii).toEqual([expect.closeTo(20), expect.closeTo(20)])
})
