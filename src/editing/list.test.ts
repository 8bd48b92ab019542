/*
 * Checks moving, inserting, deleting, merging, resizing and naming on figures that are built in
 * memory, without an SVG. The broadest test grows figures at random but repeatably, applies random
 * operations, and after each has `expectSound` check the order of the list and a round trip
 * through the bytes. `stateOf` reduces objects to comparable values for this, and `opened` reads
 * the bytes into a fresh, positioned document. The other tests start from small recipes whose
 * results can be worked out by hand.
 */
import { beforeAll, expect, test } from 'vitest'
import { genereNomPourCalcul } from '../calculation/language/names'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CLongueur } from '../calculation/objects/measures'
import { base64Encode } from '../kernel/base/figureCode'
import { BinaryInputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { Builder } from '../objects/Builder'
import { implemente } from '../objects/constructions'
import { CCercleOR } from '../objects/geometry/circles'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { CMacroConstructionIterative } from '../objects/macros/constructionMacros'
import { CMacroDisparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { Recipe } from '../player/figures/Recipe'
import { startFigure } from '../player/figureView'
import fr from '../texts/base/fr'
import { antecedentsOf } from './antecedents'
import { fusionImpConst, fusionImpConstByName } from './fusion'
import * as order from './order'
import { detruitDependants, detruitDepuis } from './remove'
import { changeTailles } from './sizes'

beforeAll(() => setBaseTexts(fr))

/** Numbers that look random, the same at each run. */
function dice(seed: number): (n: number) => number {
  // The seed must not be 0 or a multiple of the modulus, or the state would stay 0 for good.
  let state = seed
  return n => {
    // The product stays below 2^53, so it is exact. Seed 7919 gives 7919 * 48271 = 382258049,
    // which is below the modulus and so becomes the state; `next(12)` then returns 5.
    state = (state * 48271) % 2147483647
    return state % n
  }
}

/** Of two points: a circle of radius 1, a middle, a value and a text, by way of steps with names. */
function construction(nom: string): CPrototype {
  const r = new Recipe()
  const [a, b] = [r.point(0, 0, { nom: 'A' }), r.point(9, 0, { nom: 'B' })]
  r.unit(a, b)
  const middle = r.add(CMilieu, { point1: a, point2: b, nom: 'M' })
  const steps = [middle, r.calculation('k', '2+1'), r.add(CDroiteAB, { a, b, nom: 'd' })]
  // With k = 3 the radius is 3 / 3 = 1 and m is 4, so the text reads "3 4".
  const finals = [
    r.add(CCercleOR, { o: middle, r: r.value('k/3') }),
    r.add(CMilieu, { point1: a, point2: middle, nom: 'N' }),
    r.calculation('m', 'k+1'),
    r.add(CCommentaire, { chaineCommentaire: '#Val(k) #Val(m)' }),
  ]
  const [objects, results] = [new CListeObjets(), new CListeObjets()]
  // This order decides the places in the `objects` that `implemente` returns: M 0, k 1, d 2, the
  // circle 3, N 4, m 5 and the text 6. Tests below pick objects by these numbers, so a new step
  // has to be counted there too.
  for (const object of [a, b, ...steps, ...finals]) objects.add(object)
  for (const object of finals) results.add(object)
  const proto = CPrototype.fromFigure(r.list, CPrototype.graph, 2, objects, results)
  proto.nom = nom
  return proto
}

type State = readonly (number | string | boolean)[]

/** What can be seen of an object. */
function stateOf(object: CElementBase): State {
  const { x, y, rayon, valeur, chaineAAfficher, existe } = object as CPt & Record<string, never>
  // Only the class counts for an object that does not exist at present; leftover coordinates would
  // make equal figures look different.
  if (!existe) return [object.className]
  // Most classes have just some of these fields; the absent ones are undefined and drop out here.
  const numbers = [x, y, rayon, valeur].filter(value => typeof value === 'number')
  // Six decimals hide rounding noise: 0.1 + 0.2 and 0.3 both become 0.300000.
  return [object.className, chaineAAfficher ?? '', ...numbers.map(n => n.toFixed(6))]
}

/**
 * Sets the window size before reading and positions everything afterwards, since no display does
 * so here and `stateOf` needs the coordinates. The `known` objects are offered to the list for the
 * reading only.
 */
function opened(bytes: Uint8Array<ArrayBuffer>, known: readonly CElementBase[] = []) {
  const doc = new CKorvantixDoc('fig')
  doc.dimf = new WindowSize(600, 400)
  doc.listePr.connus = known
  doc.read(new BinaryInputStream(bytes))
  doc.listePr.connus = []
  doc.listePr.positionneFull(false, doc.dimf)
  return doc
}

/** What every operation of a figure relies on. */
function expectSound(doc: CKorvantixDoc): void {
  const { listePr: list } = doc
  // An object at place 3 may rest only on those at places 0 to 2, and the header of its
  // construction counts as one of them. Something it needs that is not in the list at all is
  // reported as well.
  const misplaced = list.col.filter((object, i) => {
    const { impProto } = object
    const before = [...antecedentsOf(object), ...(impProto === null ? [] : [impProto])]
    return object.index !== i || before.some(other => !list.col.slice(0, i).includes(other))
  })
  expect(misplaced).toEqual([])
  for (const header of list.col) {
    if (!(header instanceof CImplementationProto)) continue
    const { index, nbIntermediaires, nbFinaux } = header
    // The members of an applied construction follow their header without a gap, and the last is a
    // final one. With a header at place 5 and seven members, these fill places 6 to 12, and the
    // counts in the header have to agree.
    const members = list.col.filter(({ impProto }) => impProto === header)
    const finals = members.filter(({ estElementFinal }) => estElementFinal)
    expect([members.length - finals.length, finals.length]).toEqual([nbIntermediaires, nbFinaux])
    expect(members.at(-1)).toBe(finals.at(-1))
    expect(members.every((member, i) => member.index === index + 1 + i)).toBe(true)
  }
  // The bytes must give back the same visible state, and writing the copy must give the same code
  // again.
  const again = opened(doc.getBytes())
  expect(again.listePr.col.map(stateOf)).toEqual(list.col.map(stateOf))
  expect(again.getBase64Code()).toBe(doc.getBase64Code())
}

test('however objects are moved, deleted and merged, the figure stays one', () => {
  for (let seed = 1; seed <= 8; seed++) {
    const next = dice(seed * 7919)
    // Reading an empty figure through `opened` gives the document its window size before anything
    // is built in it.
    const { listePr } = opened(new Recipe().doc.getBytes())
    const r = new Builder(listePr)
    const points: CPt[] = [r.point(100, 100, { nom: 'O' }), r.point(180, 120, { nom: 'I' })]
    r.unit(points[0], points[1])
    const protos = [construction('one'), construction('two')]
    const any = () => points[next(points.length)]
    const pair = () => {
      const a = any()
      // `points` starts with two entries and never shrinks, so another point is always left to
      // choose from.
      const others = points.filter(point => point !== a)
      return [a, others[next(others.length)]] as const
    }
    const growths = [
      () => points.push(r.point(next(600), next(400))),
      () => points.push(r.add(CMilieu, { point1: any(), point2: any() })),
      () => r.add(CCercleOR, { o: any(), r: r.value('v+1') }),
      () => r.add(CLongueur, { point1: any(), point2: any() }),
      () => r.add(CCommentaire, { chaineCommentaire: '#Val(v) #Val(m) #Val(k)' }),
      () => r.add(CMacroDisparition, { listeAssociee: pair(), intitule: 'hide' }),
      () => {
        const { objects } = implemente(r.list, protos[next(2)], pair(), 16)
        // N joins the points, so later growths can build on the result of an applied construction,
        // even with another one.
        points.push(objects[4] as CPt)
      },
    ]
    // The growths refer to v, so it has to be in the list before the first of them runs.
    r.add(CVariableBornee, { nomCalcul: 'v', valeur: 1 })
    for (let i = 0; i < 25; i++) growths[next(growths.length)]()

    let doc = listePr.documentProprietaire as CKorvantixDoc
    doc.listePr.metAJourEtPositionne(false, doc.dimf)
    // The objects are copied to an array of their own because the list goes on changing. Together
    // with the bytes they are what a later undo starts from.
    let past = { bytes: doc.getBytes(), objects: [...doc.listePr.col] }
    for (let step = 0; step < 25; step++) {
      const { listePr: list } = doc
      // Both are drawn from the whole list and can be the same object, so the operations have to
      // cope with every such pair.
      const [a, b] = [0, 0].map(() => list.col[next(list.longueur())])
      // Texts can find more values from a later place.
      const seen = list.col.filter(object => !(object instanceof CCommentaire))
      // Taken before the operation and in the order of `seen`, so the comparison below follows the
      // objects and not their places.
      const before = seen.map(stateOf)
      const moves = [
        () => order.reclasseVersDebutAvecDependants(list, a),
        () => order.reclasseVersFinAvecDependants(list, a),
        () => order.reclassUpOneStep(list, a),
        () => order.reclassDownOneStep(list, a),
        () => order.reclasseVersDebutAvant(list, a, b),
        () => order.reclasseVersFinApres(list, a, b),
      ]
      // 0 to 7 move something, where 6 and 7 wrap round to the first two moves; 8 deletes, 9 and
      // 10 merge, choose a unit or insert, and 11 goes back to the saved state. A 9 whose second
      // throw is not 0 changes nothing.
      const what = next(12)
      if (what < 8) moves[what % moves.length]()
      else if (what === 8 && next(3) === 0) detruitDepuis(list, list.col.slice(-5)[0])
      else if (what === 8) detruitDependants(list, a)
      else if (what === 9 && next(3) === 0) fusionImpConstByName(list, 'one')
      else if (what === 10 && next(6) === 0) fusionImpConst(list)
      else if (what === 10 && a instanceof CLongueur) order.choisitLongueurUnite(list, a)
      else if (what === 10) order.insereElement(list, new CPointBase(list), next(list.longueur()))
      else if (what === 11) {
        // The document is replaced, not rolled back, so the list has to be fetched from `doc` anew
        // at each step.
        doc = opened(past.bytes, past.objects)
        expect(doc.getBase64Code()).toBe(base64Encode(past.bytes))
      }
      expectSound(doc)
      // A move changes places only, so what is seen of each object stays as it was. Deleting or
      // choosing a unit may change it.
      if (what < 8) expect(seen.map(stateOf)).toEqual(before)
      if (next(4) === 0) past = { bytes: doc.getBytes(), objects: [...doc.listePr.col] }
    }
  }
})

test('an object goes where it is moved, with what has to stand before or behind it', () => {
  // M is the middle of A and B.
  const rows: [string, (list: CListeObjets, of: (name: string) => CElementBase) => void][] = [
    ['DABCM', (list, of) => order.reclasseVersDebutAvecDependants(list, of('D'))],
    ['ABMCD', (list, of) => order.reclasseVersDebutAvecDependants(list, of('M'))],
    ['BCDAM', (list, of) => order.reclasseVersFinAvecDependants(list, of('A'))],
    ['ABCDM', (list, of) => order.reclassUpOneStep(list, of('D'))],
    ['ABMCD', (list, of) => order.reclassUpOneStep(list, of('M'))],
    ['BACMD', (list, of) => order.reclassDownOneStep(list, of('A'))],
    [
      // What it is built on stands next to it, and goes with it.
      'BAMCD',
      (list, of) => {
        // This first move gives BCAMD. M then passes C and takes A along, which leaves BAMCD.
        order.reclasseVersFinApres(list, of('A'), of('C'))
        order.reclassUpOneStep(list, of('M'))
      },
    ],
    ['ACBMD', (list, of) => order.reclassDownOneStep(list, of('B'))],
    ['ADBCM', (list, of) => order.reclasseVersDebutAvant(list, of('D'), of('B'))],
    ['BCAMD', (list, of) => order.reclasseVersFinApres(list, of('A'), of('C'))],
    ['ABNCMD', list => order.insereElement(list, create(CPointBase, list, { nom: 'N' }), 3)],
    ['CD', (list, of) => detruitDependants(list, of('A'), of('B'))],
    ['BCD', (list, of) => detruitDependants(list, of('A'))],
    ['ABC', (list, of) => detruitDepuis(list, of('M'))],
  ]
  // Each row starts from a fresh list with the order ABCMD, so no row depends on another.
  const found = rows.map(([, move]) => {
    const r = new Recipe()
    const [point1, point2] = ['A', 'B', 'C'].map(nom => r.point(0, 0, { nom }))
    r.add(CMilieu, { point1, point2, nom: 'M' })
    r.point(0, 0, { nom: 'D' })
    const nameOf = (object: CElementBase) => (object as CPt).nom
    move(r.list, name => r.list.col.find(one => nameOf(one) === name) as CElementBase)
    // The list begins with pi, which adds no letter to the result. That is why inserting at place
    // 3 puts N behind B and not behind C.
    return r.list.col.map(nameOf).join('')
  })
  expect(found).toEqual(rows.map(([expected]) => expected))
})

test('what counts in units follows a length that becomes the unit later', () => {
  const r = new Recipe()
  const [o, a, b] = [r.point(0, 0), r.point(50, 0), r.point(90, 0)]
  r.unit(o, a)
  const circle = r.add(CCercleOR, { o, r: r.value('1') })
  const onIt = r.add(CPointLieCercle, { cercleLie: circle })
  const length = r.add(CLongueur, { point1: o, point2: b })
  const circular = r.add(CLongueur, { point1: o, point2: onIt })
  // This length ends on a circle whose radius is itself counted in units, so as the unit it would
  // depend on itself. It has to be refused.
  expect(order.choisitLongueurUnite(r.list, circular)).toBe(false)
  expect(order.choisitLongueurUnite(r.list, length)).toBe(true)
  // The unit is now the distance from `o` to `b`, so a radius of 1 becomes 100. With the former
  // unit it would stay 50, and positioning the dependants of `b` would not reach the circle.
  b.x = 100
  r.list.positionneDependantsDe(false, r.doc.dimf, b)
  expect([circle.rayon, onIt.x]).toEqual([100, 100])
})

test('names and texts grow and shrink as far as they can be read, fields only grow', () => {
  const r = new Recipe()
  const sized = (tailleNom: number) => Object.assign(r.point(0, 0, { nom: 'A' }), { tailleNom })
  const points = [10, 11, 79, 80].map(sized)
  const text = r.add(CCommentaire, { chaineCommentaire: 'a', taillePolice: 80 })
  const field = r.add(CEditeurFormule, {
    calculAssocie: r.calculation('k', '1'),
    taillePolice: 20,
  })
  const sizes = () => [...points.map(each => each.tailleNom), text.taillePolice, field.taillePolice]
  // The size is changed before `sizes()` reads the result, as array elements are evaluated from
  // left to right. At the limits steps are lost: 79 and 80 both become 80, then both 79, so
  // shrinking does not undo growing.
  const changed = ([1, -1, -1] as const).map(by => [changeTailles(r.list, by), ...sizes()])
  expect(changed).toEqual([
    [true, 11, 12, 80, 80, 80, 21],
    [true, 10, 11, 79, 79, 79, 21],
    [true, 10, 10, 78, 78, 78, 21],
  ])
  const least = new Recipe()
  least.add(CPointBase, { nom: 'A', tailleNom: 10 })
  // At 10 the only name cannot shrink, so nothing changes and the answer is false; growing to 11
  // gives true.
  expect([-1, 1].map(by => changeTailles(least.list, by as 1 | -1))).toEqual([false, true])
})

test('steps get free names, and texts follow the values that they show', () => {
  for (const size of [0, 5000]) {
    const r = new Recipe()
    // M here and k below are names that the steps of the construction have too, so these steps
    // need other names when it is applied.
    const [a, b] = [r.point(0, 0, { nom: 'M' }), r.point(9, 0, { nom: 'B' })]
    r.calculation('k', '7')
    const own = r.add(CCommentaire, { chaineCommentaire: '#Val(k)' })
    for (let i = 0; i < size; i++) r.point(i, 0)
    const proto = construction('one')
    // Applied twice, so the second set of steps has to avoid the names of the first as well.
    const applied = [0, 1].map(() => implemente(r.list, proto, [a, b], 16).objects)
    fusionImpConst(r.list)
    const names = r.list.col.map(object => (object as CPt).nom || object.getNom())
    const named = names.filter(name => name !== '')
    expect(new Set(named).size).toBe(named.length)
    const texts = [own, ...applied.map(objects => objects[6] as CCommentaire)]
    // The user's text keeps showing the k that is 7, while the applied ones follow their own k,
    // which is 3, under its new name.
    expect(texts.map(text => text.chaineAAfficher)).toEqual(['7', '3 4', '3 4'])
    const [k] = applied[0].slice(1)
    expect([k.getNom(), (applied[0][0] as CPt).nom]).toEqual(
      size === 0 ? ['k2', 'M1'] : ['calc1', 'A1'],
    )
  }
})

test('of applied constructions only those of a name are merged', () => {
  const r = new Recipe()
  const ends = [r.point(0, 0), r.point(80, 0)]
  // Each pass makes a prototype of its own, so the two called 'one' have only their name in
  // common.
  for (const name of ['one', 'two', 'one']) implemente(r.list, construction(name), ends, 16)
  fusionImpConstByName(r.list, 'one')
  const left = r.list.col.filter(object => object instanceof CImplementationProto)
  expect(left.map(({ nomProto }) => nomProto)).toEqual(['two'])
})

test('merged objects of a start macro are not built again', () => {
  const r = new Recipe()
  const [a, b] = [r.point(0, 0), r.point(80, 0)]
  const proto = construction('one')
  r.doc.tablePrototypes.push(proto)
  r.list.macroDemarrage = r.add(CMacroConstructionIterative, {
    proto,
    listeAssociee: [a, b],
    nbSourcesPourIter: 1,
    nbIter: 1,
  })
  startFigure(r.doc)
  const built = r.list.longueur()
  fusionImpConst(r.list)
  const again = opened(r.doc.getBytes())
  startFigure(again)
  // 12 is pi, two points, the macro, a header and seven built objects. Merging drops the header,
  // which leaves 11; building again would add eight more.
  expect([built, again.listePr.longueur()]).toEqual([12, 11])
})

test('thousands of values with one beginning get their names in a moment', () => {
  const { list } = new Recipe()
  // Each name is sought while all earlier ones are in the list. Trying every number from the start
  // each time would take about 3000 * 3000 / 2, or 4.5 million, tries.
  for (let i = 0; i < 3000; i++)
    list.add(create(CVariableBornee, list, { nomCalcul: genereNomPourCalcul(list, 'v') }))
  expect(list.col.at(-1)?.getNom()).toBe('v2999')
})
