/*
 * Checks how constructions are matched with the figures they are applied to: what they ask for,
 * what a figure can offer, whether results can be fed back in, and what depends on a unit length.
 * Tests start from the small figure of `figure`, let `construction` turn some of its objects into
 * a prototype, and put questions to that. Only the search for objects that vanish without a unit
 * length runs on the figure of `everything`.
 */
import { beforeAll, expect, test } from 'vitest'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CLongueur } from '../calculation/objects/measures'
import { CTestEquivalence } from '../calculation/objects/tests'
import { addTexts, getText, setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { create, referencedObjects } from '../kernel/model/record'
import { implemente, slotsOf } from '../objects/constructions'
import { CTransParVect } from '../objects/display/transformations'
import { everything } from '../objects/everything'
import { CCercleOR } from '../objects/geometry/circles'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CVecteur } from '../objects/geometry/segments'
import { CMacroConstructionIterative } from '../objects/macros/constructionMacros'
import { CImage } from '../objects/texts/CImage'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'
import editorTexts from '../texts/editor/fr'
import { answers } from './answers'
import {
  candidates,
  chIndSource,
  depDeProto,
  estIterable,
  estRecursible,
  getCalcForImpProto,
  implementPossible,
  nbSrcCal,
  nombreObjetsJusqueFinal,
  premiereLongueur,
  utiliseLongueurUnite,
} from './applicable'

// The expected words come from `getText`, so the texts must be installed before any test runs.
beforeAll(() => {
  setBaseTexts(fr)
  addTexts(editorTexts)
})

/** A construction on some objects of a figure, with steps of which some are results. */
function construction(
  { list }: Recipe,
  sources: readonly CElementBase[],
  steps: readonly CElementBase[],
  results = steps,
): CPrototype {
  const [objects, finals] = [new CListeObjets(), new CListeObjets()]
  // Sources go in before steps: `sources.length` is all that tells where the one ends and the
  // other begins.
  for (const object of [...sources, ...steps]) objects.add(object)
  for (const object of results) finals.add(object)
  return CPrototype.fromFigure(list, CPrototype.mixtes, sources.length, objects, finals)
}

/** What constructions take: a variable, a number, two points and a linked one. */
function figure() {
  const r = new Recipe()
  const t = r.add(CVariableBornee, { nomCalcul: 't' })
  const k = r.calculation('k', '2')
  const [a, b] = [r.point(0, 0), r.point(100, 0)]
  const linked = r.onLine(r.segment(a, b), 0.5)
  // A function, so that each call adds another midpoint and a construction can have several
  // distinct results.
  const middle = () => r.add(CMilieu, { point1: a, point2: b })
  // `candidates` takes only drawn objects that exist, so the figure is computed before it is
  // questioned.
  r.list.positionne(false, r.doc.dimf)
  return { r, t, k, a, b, linked, middle }
}

test('a construction asks for its sources, in the words of its author or by their kinds', () => {
  const { r, t, k, a, linked, middle } = figure()
  const proto = construction(r, [t, k, a, linked], [middle()])
  // The second source has no prompt and falls back to its kind: "#10:" does not count as "#1:",
  // since the colon is part of what is searched for. The third is one letter over the limit of 80,
  // and the fourth ends at the line break.
  proto.commentaire = `Two halves#1:the step#10:no#3:${'x'.repeat(81)}#4:a point\nof the side`
  expect([0, 1, 2, 3].map(i => chIndSource(proto, i))).toEqual([
    'the step',
    getText('ValR'),
    'x'.repeat(80),
    'a point',
  ])
  expect(nbSrcCal(proto)).toBe(2)
  // For a free point any other will do.
  expect(candidates(slotsOf(proto)[2], r.list)).toContain(linked)
  proto.commentaire = ''
  expect(implementPossible(proto, r.list)).toBe('')
  // A number can be typed.
  const missing = [getText('Variable'), getText('Point'), getText('PointLie')]
  expect(implementPossible(proto, new CListeObjets())).toBe(missing.join())
  // Where tools make points, none must be there.
  expect(implementPossible(proto, new CListeObjets(), true)).toBe(missing.toSpliced(1, 1).join())
  // Being hidden and not existing must each rule the point out alone, so the second state shows it
  // again. The free point's slot can still be filled.
  for (const state of [{ masque: true }, { masque: false, existe: false }]) {
    Object.assign(linked, state)
    expect(implementPossible(proto, r.list)).toBe(getText('PointLie'))
  }
  const vector = r.add(CVecteur, { point1: a, point2: linked })
  const moved = construction(r, [vector], [r.add(CTransParVect, { vecteurTrans: vector })])
  expect(implementPossible(moved, new CListeObjets())).toBe(getText('Vect'))
})

test('a value is offered only where the construction can use it: the figure could not be read again', () => {
  const { r, t, k, a, b } = figure()
  const length = r.add(CLongueur, { point1: a, point2: b })
  const test = r.add(CTestEquivalence, { nomCalcul: 'e', calcul1: k, calcul2: k })
  const proto = construction(r, [k], [test])
  const offered = candidates(slotsOf(proto)[0], r.list)
  expect([k, t, length].map(value => offered.includes(value))).toEqual([true, false, false])
  // The length that `candidates` leaves out is refused here too, with its class named in the
  // error.
  expect(() => implemente(r.list, proto, [length], 16)).toThrow('CLongueur')
})

test('results can be sources again where their kinds fit', () => {
  const { r, t, a, b, linked, middle } = figure()
  const middles = [0, 1, 2, 3].map(middle)
  const proto = construction(r, [t, a, a, b], middles)
  // Four results face 4 - k slots. From 0 the variable would have to take a midpoint; from 4 no
  // slot is left to feed.
  expect([0, 1, 2, 4].map(k => estIterable(proto, k))).toEqual([false, true, true, false])
  // Two slots are fed twice, the second time from result `pasRec` on: steps of 1 and 2 leave 3 and
  // 2 results, a step of 3 leaves only one.
  expect([1, 2, 3].map(pasRec => estRecursible(proto, 2, 2, pasRec))).toEqual([true, true, false])
  const onLine = construction(r, [linked], [middle()])
  // The numbers would do here, but a midpoint cannot stand in for a linked point.
  expect([estIterable(onLine, 0), estRecursible(proto, 0, 1, 1, onLine)]).toEqual([false, false])
  const last = construction(r, [a, b], middles, [middles[1], middles[3]])
  // The finals are the second and fourth steps, hence 2 and 4 objects; a number past the last
  // final counts all four steps.
  expect([0, 1, 2].map(final => nombreObjetsJusqueFinal(last, final))).toEqual([2, 4, 4])
})

test('a construction tells whether it needs a unit length, or gives one', () => {
  expect(answers(utiliseLongueurUnite)).toMatchSnapshot()
  const { r, t, a, b, middle } = figure()
  const circle = (inPixels: boolean) => r.add(CCercleOR, { o: a, r: r.value('2'), inPixels })
  const picture = (width: string) => r.add(CImage, { largeur: r.value(width) })
  const length = r.add(CLongueur, { point1: a, point2: b })
  const objects = [
    circle(true),
    picture('0'),
    picture('-50'),
    circle(false),
    picture('2'),
    picture('t'),
  ]
  // Leaves out the two sources, `t` and `a`.
  const inProto = construction(r, [t, a], objects).col.slice(2)
  // A constant width counts in units only above 0; one that depends on `t` does so whatever its
  // value.
  expect(inProto.map(object => utiliseLongueurUnite(object))).toEqual([
    ...[false, false, false],
    ...[true, true, true],
  ])
  const first = (steps: CElementBase[], results = steps) =>
    premiereLongueur(construction(r, [a, b], steps, results))?.className
  // The length serves when it is a result and nothing before it needs a unit. In the second case
  // the circle comes too early, in the third the length is a mere intermediate step.
  expect([
    first([middle(), length, objects[3]]),
    first([objects[3], length]),
    first([length, middle()], [middle()]),
  ]).toEqual(['CLongueur', undefined, undefined])
})

test('what is gone without a unit length is known to need one', () => {
  const { listePr: list } = everything()
  const there = list.col.filter(({ existe }) => existe)
  list.pointeurLongueurUnite = null
  list.positionneFull(false, new WindowSize(600, 400))
  // An object that went because something it refers to went says nothing about its own need, so it
  // is left out.
  const gone = there.filter(
    object => !object.existe && referencedObjects(object).every(o => o.existe),
  )
  // Without this, the check below would pass on an empty list.
  expect(gone.length).toBeGreaterThan(0)
  const unknown = gone.filter(object => !utiliseLongueurUnite(object)).map(String)
  expect(unknown, 'without a row in utiliseLongueurUnite').toEqual([])
})

test('a typed number is a source: the value that it names, or a new calculation', () => {
  const { r, k } = figure()
  const { list } = r
  const add = (object: CElementBase) => list.add(object)
  expect(getCalcForImpProto(r.value('k'), 'mini', add)).toBe(k)
  // The first calculation is in the list before the second is named, which is why the names
  // differ.
  const made = [0, 1].map(() => getCalcForImpProto(r.value('(k+1)/2'), 'mini', add))
  r.list.positionne(false, r.doc.dimf)
  expect(made.map(value => [value.getNom(), value.rendValeur()])).toEqual([
    ['mini1', 1.5],
    ['mini2', 1.5],
  ])
})

// The two constructions are built alike, so only identity can tell them apart.
test('buttons that apply a construction go with it', () => {
  const { r, a, b, middle } = figure()
  const [proto, other] = [0, 1].map(() => construction(r, [a, b], [middle()]))
  const macro = create(CMacroConstructionIterative, r.list, { proto })
  expect([proto, other].map(one => depDeProto(macro, one))).toEqual([true, false])
})
