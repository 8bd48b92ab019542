/*
 * Presses macros that apply constructions to their own results, then counts or reads what they
 * have added to the figure. Each test starts from the points A and B, at 0 and 64, and one
 * prototype made from them. The helpers work on the shared list variable, so a test that opens a
 * saved figure again has to assign list before it goes on counting.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { CCalcul } from '../../calculation/objects/CCalcul'
import { RgbaColor } from '../../kernel/base/colors'
import { BinaryInputStream, BinaryOutputStream } from '../../kernel/base/stream'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../../kernel/figure/CPrototype'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import { implemente } from '../constructions'
import { CMilieu } from '../geometry/derivedPoints'
import { CDroiteAB } from '../geometry/lines'
import { CPointBase } from '../geometry/points'
import type { CPolygone } from '../geometry/polygons'
import '../registerAll'
import type { CMacro } from './CMacro'
import {
  CMacroConstructionIterative,
  CMacroConstructionRecursive,
  lineChoices,
} from './constructionMacros'
import { executeDemarrage, pressSurMacro } from './press'
import { CMacroSuiteMacros } from './sequence'
import { TestClock } from './testClock'

let doc: CKorvantixDoc
let list: CListeObjets
let sources: CPointBase[]
/** From A and B the middles M of both, and N of A and M, and a number. */
let proto: CPrototype

/**
 * Recalculates the object at once, because the macros and the next objects build on its position.
 */
const add = <T extends CElementBase>(
  type: ClassOf<T>,
  definition: Parameters<typeof create<T>>[2],
): T => {
  const object = create(type, list, definition)
  list.add(object)
  list.recalcule([object], false)
  return object
}
/**
 * Compares exact class names, so objects of a subclass are not counted.
 */
const count = (className: string) => list.col.filter(o => o.className === className).length
const last = (n: number) => list.col.slice(-n)

beforeEach(() => {
  new TestClock()
  doc = new CKorvantixDoc('fig')
  list = doc.listePr
  sources = [0, 64].map((x, i) => add(CPointBase, { x, nom: 'AB'[i] }))
  const [a, b] = sources
  const m = add(CMilieu, { point1: a, point2: b, nom: 'M' })
  const couleur = RgbaColor.colorWithOpacity(RgbaColor.black, 0.2)
  const n = add(CMilieu, { point1: a, point2: m, nom: 'N', couleur })
  const k = add(CCalcul, { nomCalcul: 'k', chaineCalcul: '2' })
  const [all, finals] = [new CListeObjets(), new CListeObjets()]
  for (const object of [a, b, m, n, k]) all.add(object)
  for (const object of [m, n, k]) finals.add(object)
  proto = CPrototype.fromFigure(list, CPrototype.mixtes, 2, all, finals)
  proto.nom = 'middles'
  doc.tablePrototypes.push(proto)
  // Leaves only A and B, now that the prototype is made. Counts of middles therefore begin at 0,
  // and the first macro that a test adds has index 2, on which some tests rely.
  list.col.length = 2
})

test('results feed the next application, get names and colours, and can be joined', () => {
  const macro = add(CMacroConstructionIterative, {
    listeAssociee: sources,
    proto,
    nbIter: 5,
    nbSourcesPourIter: 1,
    imposerCouleur: true,
    couleurImp: RgbaColor.red,
    choixLigne: lineChoices.polygon,
    couleurLigne: RgbaColor.blue,
    polygoneRempli: true,
  })
  pressSurMacro(macro)
  expect([count('CImplementationProto'), count('CMilieu')]).toEqual([5, 10])
  const points = list.col.filter(o => o instanceof CMilieu)
  // A stays fixed and each M becomes the next second source: 0 and 64 give 32 and 16, then 0 and
  // 32 give 16 and 8, and so on.
  expect(points.map(({ nom, x }) => `${nom} ${x}`)).toEqual([
    ...['C1 32', 'C2 16', 'C3 16', 'C4 8', 'C5 8', 'C6 4', 'C7 4', 'C8 2', 'C9 2', 'C10 1'],
  ])
  const { red } = RgbaColor
  // M is opaque and N has opacity 0.2; the imposed red keeps both opacities, in turn for each of
  // the 5 applications.
  const both = [red, RgbaColor.colorWithOpacity(red, 0.2)]
  expect(points.map(({ couleur }) => couleur)).toEqual(Array(5).fill(both).flat())
  // Only results are coloured, not the sources.
  expect(sources[0].couleur).toBe(RgbaColor.black)
  const [polygon, surface] = last(2) as CPolygone[]
  // The corners are the first source point, then the first point of each application, its M, and
  // the first corner again to close the line.
  expect(polygon.colPoints.map(point => (point as unknown as CPointBase).x)).toEqual([
    0, 32, 16, 8, 4, 2, 0,
  ])
  expect([surface.className, surface.couleur.opacity < 1]).toEqual(['CSurfacePolygone', true])

  // Once only, as long as its objects are there
  pressSurMacro(macro)
  expect(count('CMilieu')).toBe(10)
  // Keeps A, B and the macro. With none of its applications left the macro may run again, so the
  // 10 middles counted next are new ones.
  list.col.length = 3
  pressSurMacro(macro)
  expect(count('CMilieu')).toBe(10)
})

test.each([
  [{ nbImp: 2 }, 7, 14],
  [{ nbImp: 1, creationNiveauMax: true }, 3, 4],
  // The second branch needs what the first leaves.
  [{ nbImp: 2, creationNiveauMax: true }, 7, 14],
])('levels branch out: %j', (settings, headers, points) => {
  // Three levels with 2 branches make 1 + 2 + 4 = 7 applications of 2 points each. With 1 branch,
  // the two upper levels make only the 1 result that the next needs, and the last makes both: 1 +
  // 1 + 2 = 4.
  const tableProto = [proto, proto, proto]
  const fed = { listeAssociee: sources, tableProto, nbSourcesPourIter: 1 }
  const joined = { choixLigne: lineChoices.polygon }
  pressSurMacro(add(CMacroConstructionRecursive, { ...fed, ...joined, ...settings }))
  expect([count('CImplementationProto'), count('CMilieu')]).toEqual([headers, points])
  // One polygon joins the points of the whole last level; it has no surface, as filling is off by
  // default.
  expect([count('CPolygone'), count('CSurfacePolygone')]).toEqual([1, 0])
})

test('what a figure builds at its start is saved, and not built again', () => {
  const built = { listeAssociee: sources, proto, nbIter: 3 }
  const macros: CMacro[] = [
    add(CMacroConstructionIterative, { ...built, nbSourcesPourIter: 1 }),
    add(CMacroConstructionIterative, { ...built, listeAssociee: [sources[1], sources[0]] }),
  ]
  // Writing the prototype and reading it back gives a second one, which gets a name of its own
  // because macros find their applications by name.
  const stored = new BinaryOutputStream()
  proto.write(stored)
  const other = doc.addPrototype(new BinaryInputStream(stored.ba))
  const tableProto = [Object.assign(other, { nom: 'others' }), proto]
  macros.push(add(CMacroConstructionRecursive, { listeAssociee: sources, tableProto, nbImp: 1 }))
  list.macroDemarrage = add(CMacroSuiteMacros, { listeAssociee: macros })
  // One application of the same by hand is none of the macro's.
  implemente(list, proto, sources, 16)
  // The iterations make 3 applications each, the recursion 2, and 1 was made by hand: 9. From the
  // second turn on the macros are freshly read, so only the series found in the figure can tell
  // them that they have run.
  for (let times = 0; times < 3; times++) {
    executeDemarrage(list)
    expect(count('CImplementationProto')).toBe(9)
    pressSurMacro(list.col[2] as CMacro)
    expect(count('CImplementationProto')).toBe(9)
    const again = new CKorvantixDoc('fig')
    again.read(new BinaryInputStream(doc.getBytes()))
    doc = again
    list = again.listePr
    list.positionneFull(false, doc.dimf)
  }
})

test('a recursion that would fill the page is refused, a deep one is not', () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Gives the count over the whole figure, not just for this macro; the second call can expect its
  // own number because the first adds no application.
  const recursion = (depth: number, nbImp: number) => {
    const tableProto = Array.from({ length: depth + 1 }, () => proto)
    const listeAssociee = sources
    pressSurMacro(add(CMacroConstructionRecursive, { listeAssociee, tableProto, nbImp }))
    expect(list.macroEnCours).toBeNull()
    return count('CImplementationProto')
  }
  // The last level alone would need 1000 to the power of 12 applications; the size is reckoned
  // before anything is built.
  expect(recursion(12, 1000)).toBe(0)
  expect(String(quiet.mock.calls)).toContain('trop d’objets')
  // One application for each of the 10001 levels. Waiting branches are kept in an array, so depth
  // does not use up the call stack.
  expect(recursion(10_000, 1)).toBe(10_001)
  quiet.mockRestore()
})

test('a construction can hold a macro that applies another, in a figure that is opened again', () => {
  const surface = { choixLigne: lineChoices.polygon, polygoneRempli: true }
  const made = { listeAssociee: sources, proto, nbIter: 3, ...surface }
  const macro = add(CMacroConstructionIterative, made)
  const [all, finals] = [new CListeObjets(), new CListeObjets()]
  for (const object of [...sources, macro]) all.add(object)
  finals.add(macro)
  // Before the one that it applies
  doc.tablePrototypes.unshift(CPrototype.fromFigure(list, CPrototype.mixtes, 2, all, finals))
  const again = new CKorvantixDoc('fig')
  again.read(new BinaryInputStream(doc.getBytes()))
  list = again.listePr
  // The macro is the only final object of the first prototype, hence the first object of its
  // application.
  const button = implemente(list, again.tablePrototypes[0], list.col.slice(0, 2), 16).objects[0]
  pressSurMacro(button as CMacro)
  // Three applications with 2 middles each, joined by one filled polygon.
  expect([count('CMilieu'), count('CSurfacePolygone')]).toEqual([6, 1])

  // Without that construction only the macros are lost.
  again.tablePrototypes.pop()
  const without = new CKorvantixDoc('fig')
  without.read(new BinaryInputStream(again.getBytes()))
  // A reference to an absent construction is written as -1, read as an empty prototype and written
  // as -1 again, so the bytes stay equal.
  expect(without.getBytes()).toEqual(again.getBytes())
})

test('results that cannot be sources are refused before anything is built', () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const [a, b] = sources
  const line = add(CDroiteAB, { a, b })
  const [all, finals] = [new CListeObjets(), new CListeObjets()]
  for (const object of [a, b, line]) all.add(object)
  finals.add(line)
  const lines = CPrototype.fromFigure(list, CPrototype.mixtes, 2, all, finals)
  const before = list.longueur()
  // A line cannot serve as a source point, whether in an iteration or at the middle level of a
  // recursion; the third macro has one source where the prototype takes two. The macros are
  // created but not added, so the length of the list changes only if something is built.
  for (const macro of [
    create(CMacroConstructionIterative, list, { listeAssociee: sources, proto: lines }),
    create(CMacroConstructionRecursive, list, {
      listeAssociee: sources,
      tableProto: [proto, lines, proto],
      nbSourcesPourIter: 1,
    }),
    create(CMacroConstructionIterative, list, { listeAssociee: [a], proto }),
  ])
    pressSurMacro(macro)
  expect(list.longueur()).toBe(before)
  expect(String(quiet.mock.calls)).toContain('sources')
  quiet.mockRestore()
})
