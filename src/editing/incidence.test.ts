import { beforeAll, expect, test } from 'vitest'
import { CValeur, CValeurAngle } from '../calculation/objects/CValeur'
import { type NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import {
  CCercleImage,
  CDemiDroiteImage,
  CDroiteImage,
  CPointImage,
} from '../objects/display/images'
import {
  CHomothetie,
  CRotation,
  CSymetrieAxiale,
  CSymetrieCentrale,
  CTranslation,
} from '../objects/display/transformations'
import { type CCercle, CCercleOA, CCercleOAB } from '../objects/geometry/circles'
import {
  CDroiteParallele,
  CDroitePerpendiculaire,
  CMediatrice,
} from '../objects/geometry/derivedLines'
import { CCentreGravite, CMilieu, CPointProjete } from '../objects/geometry/derivedPoints'
import {
  CIntCercleCercle,
  CIntDroiteCercle,
  CIntDroiteDroite,
  CPointLieBipoint,
} from '../objects/geometry/intersections'
import { CDemiDroiteOA, CDroite, CDroiteAB } from '../objects/geometry/lines'
import { CPointLieCercle, CPointLieDroite } from '../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import fr from '../texts/base/fr'
import { appartientParDefinition, pointAtMeet } from './incidence'

beforeAll(() => setBaseTexts(fr))

const window = new WindowSize(1000, 700)

/** Builds at random, with the numbers that a seed gives. */
function builder(seed: number) {
  let state = seed
  const random = () => {
    state = (state * 48271) % 2147483647
    return state / 2147483647
  }
  const list = new CListeObjets()
  const of = <T extends CElementBase>(mask: NatureMask<T>) => {
    const found = list.col.filter(object => object.estDeNature(mask))
    return found[Math.floor(random() * found.length)]
  }
  const point = () => of(ObjectNatures.NTtPoint)
  const line = () => of(ObjectNatures.NTteDroite)
  const circle = () => of(ObjectNatures.NCercle)
  const add = <T extends CElementBase>(type: ClassOf<T>, of: Parameters<typeof create<T>>[2]) => {
    const object = create(type, list, of)
    object.positionne(false, window)
    list.add(object)
    return object
  }
  const scatter = () => {
    for (const object of list.col) {
      if (object instanceof CPointBase) object.placeEn(100 + 800 * random(), 80 + 540 * random())
      if (object instanceof CPointLieDroite) object.donneAbscisse(random())
      if (object instanceof CPointLieCercle) object.donneAbscisse(6 * random())
    }
    list.positionneFull(false, window)
  }
  return { list, random, point, line, circle, add, scatter }
}

/** One more object of any class that points can lie on, or be found by. */
function grow({ point, line, circle, add, random }: ReturnType<typeof builder>): void {
  const pair = { point1: point(), point2: point() }
  const transformations = [
    () => add(CTranslation, { or: point(), ex: point() }),
    () =>
      add(CRotation, { centre: point(), angle: new CValeurAngle(point().listeProprietaire, 2) }),
    () => add(CHomothetie, { centre: point(), rapport: new CValeur(point().listeProprietaire, 2) }),
    () => add(CSymetrieCentrale, { centre: point() }),
    () => add(CSymetrieAxiale, { axe: line() }),
  ]
  const image = () => {
    const transformation = transformations[Math.floor(random() * 5)]()
    const antecedents = [point(), point()]
    for (const antecedent of antecedents) add(CPointImage, { antecedent, transformation })
    const carrier = line()
    if (carrier instanceof CDroite && !(carrier instanceof CSegment))
      add(CDroiteImage, { antecedent: carrier, transformation })
    if (carrier instanceof CDemiDroiteOA)
      add(CDemiDroiteImage, { antecedent: carrier, transformation })
    add(CCercleImage, { antecedent: circle(), transformation })
  }
  const meet = () => {
    const [c1, c2] = [circle(), circle()]
    const both = random() < 0.5
    const ptBipoint = both
      ? add(CIntCercleCercle, { c1, c2 })
      : add(CIntDroiteCercle, { d: line(), c: c1 })
    for (const indiceDansBipoint of [1, 2]) add(CPointLieBipoint, { indiceDansBipoint, ptBipoint })
  }
  const ways = [
    () => add(CPointBase, {}),
    () => add(CDroiteAB, { a: point(), b: point() }),
    () => add(CSegment, pair),
    () => add(CDemiDroiteOA, { o: point(), a: point() }),
    () => add(CMediatrice, pair),
    () => add(CMilieu, pair),
    () => add(CCentreGravite, { ...pair, point3: point() }),
    () => add(CDroiteParallele, { a: point(), d: line() }),
    () => add(CDroitePerpendiculaire, { a: point(), d: line() }),
    () => add(CCercleOA, { o: point(), a: point() }),
    () => add(CCercleOAB, { o: point(), a: point(), b: point() }),
    () => add(CPointLieDroite, { droiteLiee: line() }),
    () => add(CPointLieCercle, { cercleLie: circle() }),
    () => add(CPointProjete, { a: point(), d: line() }),
    () => add(CIntDroiteDroite, { droite1: line(), droite2: line() }),
    meet,
    image,
    image,
  ]
  ways[Math.floor(random() * ways.length)]()
}

/** How far a point lies off a line or circle, as far as that reaches. */
function offBy(point: CPt, object: CElementBase): number {
  const { x, y } = point
  if (object.estDeNature(ObjectNatures.NTteDroite)) {
    const { point_x, point_y, vect } = object
    const length = Math.hypot(vect.x, vect.y)
    return Math.abs((x - point_x) * vect.y - (y - point_y) * vect.x) / length
  }
  const { centreX, centreY, rayon } = object as CCercle
  return Math.abs(Math.hypot(x - centreX, y - centreY) - rayon)
}

test('what lies on a line or circle by definition is there in every position', () => {
  const wrong = new Set<string>()
  let asked = 0
  for (let seed = 1; seed <= 60; seed++) {
    const b = builder(seed)
    for (let i = 0; i < 4; i++) b.add(CPointBase, { x: 100 + 200 * i, y: 90 + 130 * (i % 3) })
    b.add(CDroiteAB, { a: b.list.col[0] as CPt, b: b.list.col[1] as CPt })
    b.add(CCercleOA, { o: b.list.col[2] as CPt, a: b.list.col[3] as CPt })
    for (let i = 0; i < 24; i++) grow(b)
    const points = b.list.col.filter(object => object.estDeNature(ObjectNatures.NTtPoint)) as CPt[]
    const carriers = b.list.col.filter(
      object =>
        object.estDeNature(ObjectNatures.NTteDroite) || object.estDeNature(ObjectNatures.NCercle),
    )
    const pairs = carriers.flatMap(object =>
      points.filter(point => appartientParDefinition(point, object)).map(p => [p, object] as const),
    )
    for (let turn = 0; turn < 4; turn++) {
      b.scatter()
      for (const [point, object] of pairs) {
        const size = Math.hypot(point.x, point.y)
        if (!point.existe || !object.existe || size > 1e5) continue
        asked++
        if (offBy(point, object) > 1e-4) wrong.add(`${point.className} on ${object.className}`)
      }
    }
  }
  expect([...wrong]).toEqual([])
  expect(asked).toBeGreaterThan(4000)
})

test('a right construction made another way counts, a chance position does not', () => {
  const { list, add } = builder(1)
  const [a, b, c] = [
    add(CPointBase, { x: 100, y: 100 }),
    add(CPointBase, { x: 300, y: 100 }),
    add(CPointBase, { x: 200, y: 100 }),
  ]
  const line = add(CDroiteAB, { a, b })
  const half = add(CMilieu, { point1: a, point2: b })
  const side = add(CSegment, { point1: a, point2: b })
  const held = add(CPointLieDroite, {
    droiteLiee: add(CSegment, { point1: b, point2: a }),
    abscisse: 0.3,
  })
  expect([c, half, held].map(p => appartientParDefinition(p, line))).toEqual([false, true, true])
  expect(appartientParDefinition(held, side)).toBe(true)

  // The third corner of an equilateral triangle, by two circles, lies on the third circle too.
  const [first, second] = [add(CCercleOA, { o: a, a: b }), add(CCercleOA, { o: b, a })]
  const pair = add(CIntCercleCercle, { c1: first, c2: second })
  const corner = add(CPointLieBipoint, { indiceDansBipoint: 1, ptBipoint: pair })
  const back = add(CCercleOA, { o: corner, a })
  expect([a, b].map(p => appartientParDefinition(p, back))).toEqual([true, true])

  const across = add(CMediatrice, { point1: b, point2: a })
  expect(pointAtMeet(list, half, line, across)).toBe(half)
  expect(
    pointAtMeet(
      list,
      c,
      add(CSegment, { point1: a, point2: b }),
      add(CDroitePerpendiculaire, { a: held, d: line }),
    ),
  ).toBe(null)
  expect(pointAtMeet(list, corner, first, second)).toBe(corner)
})
