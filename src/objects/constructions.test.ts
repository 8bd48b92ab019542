/*
 * Each test sets up a small figure, turns some of its objects into a construction, applies that to
 * chosen sources and compares names, values and displayed texts. Objects are created for a list
 * but belong to it only once added, so the helpers add and compute them before a construction is
 * made. Single applications go through implemente, which names the copies at once; chained ones go
 * through implementeUneFois and get their names from nommeApplications when all exist. The last
 * test checks the stored bytes instead.
 */
import { beforeAll, expect, test } from 'vitest'
import { CCalcul } from '../calculation/objects/CCalcul'
import { CLongueur, CMesureAffixe, CMesureAngleGeometrique } from '../calculation/objects/measures'
import { formatVersion } from '../kernel/base/constants'
import { BinaryInputStream, BinaryOutputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import fr from '../texts/base/fr'
import { finauxDe, implemente, implementeUneFois, nommeApplications } from './constructions'
import { CMilieu } from './geometry/derivedPoints'
import { CRepere } from './geometry/frame'
import { CDroiteAB } from './geometry/lines'
import { CPointBase } from './geometry/points'
import './registerAll'
import { CCommentaire } from './texts/CCommentaire'

beforeAll(() => setBaseTexts(fr))

const figure = () => new CKorvantixDoc('fig').listePr
const point = (list: CListeObjets, x: number, nom = '') => create(CPointBase, list, { x, nom })
const value = (list: CListeObjets, nomCalcul: string, chaineCalcul: string) =>
  create(CCalcul, list, { nomCalcul, chaineCalcul })
/**
 * Only a null or undefined nom falls back to getNom, so an unnamed point is listed as '' and a
 * calculation by its own name.
 */
const named = (objects: readonly CElementBase[]) =>
  objects.map(object => (object as CElementGraphique).nom ?? object.getNom())

/** Adds objects to a figure and makes a construction of them, the last ones being its results. */
function construction(
  list: CListeObjets,
  sources: readonly CElementBase[],
  steps: readonly CElementBase[],
  finals = steps,
): CPrototype {
  // Sources have to come first: the construction is told only how many there are, and takes that
  // many objects from the front as its slots.
  const objects = new CListeObjets()
  for (const object of [...sources, ...steps]) {
    // Several tests add their sources beforehand or use the same steps in two constructions, so an
    // object already in the figure is not added again.
    if (!list.contains(object)) list.add(object)
    objects.add(object)
  }
  const results = new CListeObjets()
  for (const object of finals) results.add(object)
  // Computes the originals, so that a test can read their values and texts as soon as the
  // construction is made.
  list.metAJourEtPositionne(false, new WindowSize(600, 400))
  return CPrototype.fromFigure(list, CPrototype.mixtes, sources.length, objects, results)
}

/** The middle M of two points, a line (d), the length AB. */
function middle(list: CListeObjets): CPrototype {
  const [a, b] = [point(list, 0, 'A'), point(list, 10, 'B')]
  return construction(
    list,
    [a, b],
    [
      create(CMilieu, list, { point1: a, point2: b, nom: 'M', tag: 'mid' }),
      create(CDroiteAB, list, { a, b, nom: '(d)' }),
      create(CLongueur, list, { point1: a, point2: b }),
    ],
  )
}

test('an application has names and tags of its own, and gives the figure its unit', () => {
  const proto = middle(figure())
  const list = figure()
  // The second point has no name on purpose. The slot it fills is called B, so the application
  // names it B, and the length is then called CB.
  const [a, b] = [point(list, 0, 'C'), point(list, 100)]
  for (const object of [a, b]) list.add(object)
  list.recalcule([a, b], false)
  const first = implemente(list, proto, [a, b], 20)
  expect(b.nom).toBe('B')
  expect(named(first.objects)).toEqual(['M', '(d)', 'CB'])
  expect(list.pointeurLongueurUnite).toBe(first.objects[2])
  // M lies halfway between 0 and 100. The two points have indices 0 and 1 and the header of the
  // application 2, which leaves 3 for M.
  const [m] = first.objects as CMilieu[]
  expect([m.x, m.tailleNom, m.tag, m.id, m.estElementIntermediaire()]).toEqual([
    50,
    20,
    'mid',
    'fig#3',
    false,
  ])

  // M, (d) and the tag are taken now. The tag gets the place of its object in the construction as
  // a suffix: two sources plus index 0 gives mid#2. The unit stays with the first length, as it is
  // set only where there is none.
  const second = implemente(list, proto, [a, m], 20)
  expect(named(second.objects)).toEqual(['M1', '(d1)', 'CM'])
  expect((second.objects[0] as CMilieu).tag).toBe('mid#2')
  expect(list.pointeurLongueurUnite).toBe(first.objects[2])
  expect(second.header.nbFinaux).toBe(3)
  expect(() => implemente(list, proto, [a], 20)).toThrow('1 sources')
})

test('the affix of a point has a name of its own in each application', () => {
  const list = figure()
  const [o, i, j] = [0, 1, 2].map(x => point(list, x))
  const rep = create(CRepere, list, { o, i, j })
  const affix = create(CMesureAffixe, list, { pointMesure: o, repereAssocie: rep, nomCalcul: 'z' })
  for (const object of [o, i, j, rep]) list.add(object)
  // The original z is added to the figure here, so the first copy already finds its name taken and
  // becomes z1, and the second finds both.
  const proto = construction(list, [o, rep], [affix])
  const applied = [0, 1].flatMap(() => implemente(list, proto, [o, rep], 16).objects)
  expect(named(applied)).toEqual(['z1', 'z2'])
})

test('chance draws for each application anew', () => {
  const list = figure()
  const p = point(list, 0, 'A')
  const drawn = value(list, 'r', 'rand(0)')
  const proto = construction(list, [p], [drawn])
  const values = [0, 1, 2].map(
    () => (implemente(list, proto, [p], 16).objects[0] as CCalcul).valeur,
  )
  // Four different values, three copies and the original, show that no copy kept a draw made
  // before it.
  expect(new Set([...values, drawn.valeur]).size).toBe(4)
})

test('texts follow the values they show, however these are exchanged', () => {
  const list = figure()
  const [a, b] = [value(list, 'a', '1'), value(list, 'b', '2')]
  for (const object of [a, b]) list.add(object)
  const sum = value(list, 's', 'a+2*b')
  const text = create(CCommentaire, list, { chaineCommentaire: '#Val(a) #Val(b) #Val(s)' })
  const proto = construction(list, [a, b], [sum, text])
  expect(text.chaineAAfficher).toBe('1 2 5')
  // Exchanging the sources turns a+2*b into b+2*a, which is 2+2*1 = 4, where the original gives
  // 1+2*2 = 5.
  const { objects } = implemente(list, proto, [b, a], 16)
  expect(named(objects)[0]).toBe('s1')
  expect([
    (objects[0] as CCalcul).chaineCalcul,
    (objects[1] as CCommentaire).chaineAAfficher,
  ]).toEqual(['b+2*a', '2 1 4'])
  // So they do where steps that nobody sees have names that the figure has, too.
  const steps = [value(list, 'v1', 'a*2'), value(list, 'v2', 'a*3')]
  const both = create(CCommentaire, list, { chaineCommentaire: '#Val(v1) #Val(v2)' })
  // Only the text is a result, so v1 and v2 are intermediate. Built on b = 2 the text must show 4
  // and 6; the figure's own v1 and v2 are 2 and 3.
  const second = construction(list, [a], [...steps, both], [both])
  const shown = implemente(list, second, [b], 16).objects[2] as CCommentaire
  expect(shown.chaineAAfficher).toBe('4 6')
})

test('texts follow angles, which are called by their points', () => {
  const list = figure()
  const points = ['A', 'O', 'B'].map((nom, i) => create(CPointBase, list, { x: i, y: i * i, nom }))
  const [a, o, b] = points
  const angle = create(CMesureAngleGeometrique, list, { a, o, b })
  const text = create(CCommentaire, list, { chaineCommentaire: '#Val(AOB)' })
  // Writing and reading the construction first shows that the link between the text and the
  // angle's name survives storage.
  const stored = new BinaryOutputStream()
  construction(list, points, [angle, text], [text]).write(stored)
  const proto = new CPrototype(list)
  proto.read(new BinaryInputStream(stored.ba), formatVersion)
  // Only A is exchanged, for P at (3, 0). O at (1, 1) and B at (2, 4) are in the figure already,
  // so P alone has to be added and computed.
  const others = [point(list, 3, 'P'), ...points.slice(1)]
  list.add(others[0])
  list.recalcule(list.col, false)
  const [, copy] = implemente(list, proto, others, 16).objects as [unknown, CCommentaire]
  // From O, the directions to P and B are (2, -1) and (1, 3). Their cosine is -1/√50, about
  // -0.141, which makes 1.71 radians.
  expect([copy.chaineCommentaire, copy.chaineAAfficher]).toEqual(['#Val(POB)', '1.71'])
})

test('repeated applications are numbered through', () => {
  const list = figure()
  const [p, r] = [point(list, 0), value(list, "k'1", '1')]
  for (const object of [p, r]) list.add(object)
  const next = value(list, "k'2", "k'1+1")
  const double = value(list, "k'3", "2*k'1")
  const shown = create(CCommentaire, list, { chaineCommentaire: "#Val(k'1) #Val(k'2)" })
  const [hidden, q] = [point(list, 1, 'P'), point(list, 2, 'Q')]
  const steps = [next, double, shown, hidden, q]
  // P is left out of the results, yet it is numbered along with Q below, because naming goes over
  // all objects of an application.
  const proto = construction(list, [r], steps, [next, double, shown, q])
  let source: CElementBase = r
  const applications = [0, 1, 2].map(() => {
    const application = implementeUneFois(list, proto, [source])
    // The first result is the copy of k'2, one more than its source, so the three applications
    // start from 1, 2 and 3.
    source = finauxDe(application)[0]
    return application
  })
  nommeApplications(list, applications, false)
  list.recalcule(list.col, false)
  // Points are counted on through all applications, two in each. A calculation keeps one stem for
  // its place in the construction and takes the number of the application; both stems begin with
  // k, but must differ.
  expect(applications.map(({ objects }) => named(objects))).toEqual([
    ['ka1', 'kac1', '', 'A1', 'A2'],
    ['ka2', 'kac2', '', 'A3', 'A4'],
    ['ka3', 'kac3', '', 'A5', 'A6'],
  ])
  const texts = applications.map(({ objects }) => (objects[2] as CCommentaire).chaineAAfficher)
  expect(texts).toEqual(['1 2', '2 3', '3 4'])
  // The source of the third application is the first result of the second, so its formula follows
  // that one's new name.
  expect((applications[2].objects[0] as CCalcul).chaineCalcul).toBe('ka2+1')
})

test('points that only the next application calls by name do not show it', () => {
  const list = figure()
  const [a, b] = [point(list, 0, 'A'), point(list, 80, 'B')]
  const length = create(CLongueur, list, { point1: a, point2: b })
  const [m, n] = ['', 'N'].map(nom => create(CMilieu, list, { point1: a, point2: b, nom }))
  const proto = construction(list, [a, b], [length, m, n])
  const first = implementeUneFois(list, proto, [a, b])
  // The length is the first result, so slicing it off leaves the two midpoints as sources for
  // slots A and B.
  const second = implementeUneFois(list, proto, finauxDe(first).slice(1))
  nommeApplications(list, [first, second], false)
  const points = [first, second].flatMap(({ objects }) => objects.slice(1) as CMilieu[])
  // The unnamed midpoint fills slot A of the second application and so needs a name, which is
  // masked. Its copy in the second application is used by nothing further and stays unnamed.
  expect(points.map(({ nom, nomMasque }) => [nom, nomMasque])).toEqual([
    ['C1', true],
    ['C2', false],
    ['', false],
    ['C3', false],
  ])
})

test('levels can have constructions of different sizes, and build no more than is wanted', () => {
  const list = figure()
  const [a, b] = [point(list, 0, 'A'), point(list, 80, 'B')]
  const m = create(CMilieu, list, { point1: a, point2: b, nom: 'M' })
  const n = create(CMilieu, list, { point1: a, point2: m, nom: 'N' })
  const [small, large] = [construction(list, [a, b], [m]), construction(list, [a, b], [m, n])]
  const first = implementeUneFois(list, small, [a, b])
  const second = implementeUneFois(list, large, [a, finauxDe(first)[0]])
  // Stops after one result, so N is not built and the three applications have 1 + 2 + 1 = 4
  // points.
  const third = implementeUneFois(list, large, [a, b], 1)
  nommeApplications(list, [first, second, third], true)
  expect(named([first, second, third].flatMap(({ objects }) => objects))).toEqual([
    'C1',
    'C2',
    'C3',
    'C4',
  ])
  // The first M is at 40. Built on 0 and 40, the second application has its M at 20 and its N at
  // 10.
  expect((second.objects[1] as CMilieu).x).toBe(10)
})

test('a construction file is one record, and old ones read by the versions they tell', () => {
  const proto = middle(figure())
  proto.nom = 'mid'
  const stream = new BinaryOutputStream()
  proto.write(stream)
  // The version as a four-byte integer, 9, then the name as a two-byte length, 3, and the letters
  // of mid.
  expect([...stream.ba.slice(0, 9)]).toEqual([0, 0, 0, 9, 0, 3, 109, 105, 100])
  const again = new CKorvantixDoc('fig').addPrototype(new BinaryInputStream(stream.ba))
  const rewritten = new BinaryOutputStream()
  again.write(rewritten)
  expect(rewritten.ba).toEqual(stream.ba)

  /** A slot for a point and a free point, whose record tells which version it has. */
  const old = (version: number, opacity: boolean, tag: boolean) => {
    // Version, opacity and tag are chosen separately, so a record can tell one version while its
    // objects have the layout of another.
    const out = new BinaryOutputStream()
    out.writeInt(version)
    for (const text of ['old', '']) out.writeUTF(text)
    for (const count of [1, 1]) out.writeInt(count)
    out.writeByte(0)
    for (const word of [2, -1, 1]) out.writeInt(word)
    out.writeUTF('CElementGenerique')
    out.writeUTF('A')
    for (const word of [1, -1, -1, 1]) out.writeInt(word)
    out.writeUTF('CPointBase')
    for (const byte of [1, 255, 255, 255, 255, 0, 9, 8, 7]) out.writeByte(byte)
    if (opacity) out.writeFloat(0.5)
    // The name with its size, no offsets
    for (const byte of [0, 20, 0, 1, 66, 1]) out.writeByte(byte)
    if (tag) out.writeUTF('t')
    for (const byte of [2, 0, 1]) out.writeByte(byte)
    for (const place of [30, 40]) out.writeDouble(place)
    return out.ba
  }
  for (const [bytes, opacity, size] of [
    // Sizes were codes.
    [old(4, false, false), 1, 47],
    [old(5, false, false), 1, 19],
    [old(6, false, true), 1, 19],
    [old(7, true, true), 0.5, 19],
    [old(8, true, true), 0.5, 19],
    [old(9, true, true), 0.5, 20],
    // Tells the present version, but its objects are older
    [old(9, false, false), 1, 19],
  ] as const) {
    const read = new CKorvantixDoc('fig').addPrototype(new BinaryInputStream(bytes))
    const [slot, b] = read.col as CPointBase[]
    // The stored bytes for the size are the same in all cases; what is read from them depends on
    // the version and layout. Without a stored opacity it is 1, and numeroVersion is 23 whatever
    // the record tells.
    expect([b.nom, b.y, b.couleur.opacity, b.tailleNom, read.numeroVersion]).toEqual([
      'B',
      40,
      opacity,
      size,
      23,
    ])
    expect([slot.getNature().indice(), slot.estElementIntermediaire()]).toEqual([1, false])
  }
})
