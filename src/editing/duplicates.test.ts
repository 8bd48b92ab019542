/*
 * Pins down which objects of a figure `confonduAvec` takes for the same. The first test copies
 * each object in the list that `everything` gives, changes one field or exchanges two, and records
 * by class in a snapshot which changes still pass for the original. The second builds rows of
 * objects by hand, where the first two are the same and the rest differ from the first, and asks
 * in both directions.
 */
import { beforeAll, expect, test } from 'vitest'
import { CValeur } from '../calculation/objects/CValeur'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CElementBase } from '../kernel/model/CElementBase'
import type { ClassOf } from '../kernel/model/COb'
import { copyRecord, isOfClass, recordOf } from '../kernel/model/record'
import { everything } from '../objects/everything'
import { CArcDeCercle } from '../objects/geometry/arcs'
import { CCercleOA } from '../objects/geometry/circles'
import { CBarycentre, CNoeudPondere, CPointParSommeVect } from '../objects/geometry/derivedPoints'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee } from '../objects/geometry/polygons'
import { CPointInterieurCercle, CPointInterieurPolygone } from '../objects/geometry/regionPoints'
import { CVecteur } from '../objects/geometry/segments'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'

beforeAll(() => setBaseTexts(fr))

const dimf = new WindowSize(600, 400)

/**
 * Lets fields be read by names that are known only at run time, from the class's record.
 */
type Held = CElementBase & Record<string, unknown>

/** Which other objects pass for one that the figure has; null where it can have the very same twice. */
function passesFor(object: Held): string | null {
  const { listeProprietaire: list } = object
  const isSame = (change: object) => {
    // The change is laid over a copy, so `object` keeps its own values for the next trial.
    const twin = Object.assign(copyRecord(object, list, list), change)
    return object.confonduAvec(twin) || twin.confonduAvec(object)
  }
  if (!isSame({})) return null
  const { antecedents, compared } = recordOf(object)
  // A field may be in both lists, and the Set merges it only if both hold the very same
  // descriptor. Fields that the object lacks are dropped, since a trial would add them instead of
  // changing them.
  const fields = [...new Set([...antecedents, ...compared])].filter(({ name }) => name in object)
  // The object, its field values and the items of its array fields. None of these may be offered
  // as another object, or a trial could change nothing.
  const used = [object, ...Object.values(object)].flat()
  /** A figure can have several of what there is one of here, such as frames. */
  const newOne = (type: string) => {
    // Only a type that the object uses already can be made anew, with the constructor of the one
    // found; the new one gets its list and nothing else.
    const present = used.find(one => one instanceof CElementBase && isOfClass(one, type))
    return present && new (present.constructor as ClassOf<CElementBase>)(list)
  }
  const anotherOf = (type: string) =>
    list.col.find(one => isOfClass(one, type) && !used.includes(one)) ?? newOne(type)
  const value = new CValeur(list, 0.123)
  // The values to try in place of `now`, by its kind: false gives [true], 3 gives [4]. An array
  // [p, q, r] gives [p, q], then itself with q replaced by each alternative to q. An empty result
  // means that there is nothing to try, and the field is not reported.
  const otherThan = (now: unknown, refersTo = ''): unknown[] => {
    if (typeof now === 'boolean') return [!now]
    if (typeof now === 'number') return [now + 1]
    if (now instanceof CValeur) return [value]
    if (now instanceof CNoeudPondere) return [new CNoeudPondere(list, now.pointAssocie, value)]
    if (Array.isArray(now))
      return [now.slice(0, -1), ...otherThan(now[1], refersTo).map(item => now.with(1, item))]
    return [anotherOf(refersTo)].filter(Boolean)
  }
  const others = fields.filter(({ name, refersTo }) =>
    otherThan(object[name], refersTo).some(other => isSame({ [name]: other })),
  )
  // An array is tried in reverse, and fields that refer to the same type are tried in pairs.
  // Slicing from k + 1 takes each pair once.
  const exchanged = fields.flatMap(({ name: a, refersTo }, k) => {
    const now = object[a]
    const pairs = fields.slice(k + 1).filter(other => refersTo && other.refersTo === refersTo)
    return [
      ...(Array.isArray(now) && isSame({ [a]: now.toReversed() }) ? [a] : []),
      ...pairs.flatMap(({ name: b }) => {
        const other = anotherOf(refersTo as string)
        // The angle AOB is not that of B, O and C.
        const [one, two] = [
          { [a]: object[b], [b]: other },
          { [a]: other, [b]: now },
        ]
        // For a = P and b = Q the trials are (Q, X) and (X, P). If either passes, one shared
        // object in the other place is enough, which says more than a plain exchange to (Q, P);
        // that is tried only when both fail.
        if (other && (isSame(one) || isSame(two))) return [`${a} or ${b}`]
        return isSame({ [a]: object[b], [b]: now }) ? [`${a} and ${b}`] : []
      }),
    ]
  })
  return [
    ...others.map(({ name }) => `whatever its ${name}`),
    ...exchanged.map(names => `with ${names} in another order`),
  ].join(', ')
}

test('what a figure has already is not made again, and nothing else passes for it', () => {
  const found: Record<string, string[]> = {}
  for (const object of everything().listePr.col) {
    const answer = passesFor(object as Held)
    if (answer === null) continue
    // An empty answer means that only the unchanged copy passed; null, for objects that are no
    // duplicate even of their copy, is skipped above.
    const group = answer || 'nothing else'
    const classes = found[group] ?? []
    if (!classes.includes(object.className)) found[group] = [...classes, object.className]
  }
  expect(found).toMatchSnapshot()
})

test('objects are two if they differ in a number, or if one is built on more', () => {
  const r = new Recipe()
  const [a, b, c, d] = [r.point(0, 0), r.point(90, 0), r.point(90, 90), r.point(0, 90)]
  const [ab, ac, ad] = [b, c, d].map(end => r.add(CVecteur, { point1: a, point2: end }))
  const side = r.segment(a, b)
  const circle = r.add(CCercleOA, { o: a, a: b })
  const square = r.polygon(a, b, c, d)
  // Each call makes its own nodes, so two barycentres can be the same only by their points and
  // weights, not by sharing a node.
  const weighted = (...weights: [CPt, string][]) => {
    const col = weights.map(([point, weight]) => new CNoeudPondere(r.list, point, r.value(weight)))
    return r.add(CBarycentre, { col })
  }
  const moved = (vecteur1: CVecteur, vecteur2: CVecteur) =>
    r.add(CPointParSommeVect, { antecedent: b, vecteur1, vecteur2 })
  const path = (...colPoints: CPt[]) => r.add(CLigneBrisee, { colPoints })
  const arc = (degrees: string) =>
    r.add(CArcDeCercle, { o: a, a: b, angleAuCentre: r.angle(degrees) })
  /** The same point three times, dragged to two places. */
  const inside = (make: () => CPt) =>
    [20, 20, 50].map(x => {
      // Only x differs: (20, 9) twice, then (50, 9). Both places lie inside the circle of radius
      // 90 about `a` and inside the square.
      const point = make()
      r.list.positionne(false, dimf)
      point.placeEn(x, 9)
      return point
    })
  // The first two are the same; the others are not.
  const rows: (readonly CElementBase[])[] = [
    [
      weighted([a, '1'], [b, '2']),
      weighted([b, '2'], [a, '1']),
      weighted([a, '1'], [b, '3']),
      weighted([a, '1'], [c, '2']),
      weighted([a, '1'], [b, '2'], [c, '1']),
    ],
    [
      ...[moved(ab, ac), moved(ac, ab)],
      ...[moved(ab, ad), moved(ad, ac), moved(ac, ad), moved(ad, ab)],
    ],
    [path(a, b, c), path(c, b, a), path(a, b, c, d), path(a, c, b)],
    [square, r.polygon(c, b, a, d), r.polygon(a, c, b, d), r.polygon(a, b, c)],
    [arc('60'), arc('60'), arc('90')],
    [r.onLine(side, 0.2), r.onLine(side, 0.2), r.onLine(side, 0.7)],
    inside(() => r.add(CPointInterieurCercle, { cercleAssocie: circle })),
    inside(() => r.add(CPointInterieurPolygone, { polygoneAssocie: square })),
  ]
  const found = rows.map(([one, ...others]) => {
    // Both directions are asked, so a one-sided answer such as 'true,false' fails the test.
    const answers = others.map(other => [one.confonduAvec(other), other.confonduAvec(one)].join())
    return [one.className, ...answers].join(' ')
  })
  // The hole skips the second object, whose answer is the fixed 'true,true'. A row of five so
  // expects that and three times 'false,false'. Later objects are not compared with each other.
  const expected = rows.map(([one, , ...others]) =>
    [one.className, 'true,true', ...others.map(() => 'false,false')].join(' '),
  )
  expect(found).toEqual(expected)
})
