/*
 * Checks which objects a set of sources defines, and that the answers hold in practice. One test
 * builds a construction for each object of a figure that has everything, writes it, reads it back
 * and applies it. The others use a small figure with a random number, which is neither constant
 * nor variable and so is missed unless it is given as a source.
 */
import { beforeAll, expect, test } from 'vitest'
import { CCalcul, CFonc } from '../calculation/objects/CCalcul'
import { CValeur, CValeurComp } from '../calculation/objects/CValeur'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CIntegrale } from '../calculation/objects/searches'
import { CTestEquivalence } from '../calculation/objects/tests'
import { CResultatValeur } from '../calculation/tree/references'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { BinaryInputStream, BinaryOutputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import type { COb } from '../kernel/model/COb'
import { create, recordOf, referencedObjects } from '../kernel/model/record'
import { implementeUneFois } from '../objects/constructions'
import { everything } from '../objects/everything'
import { CCercleOR } from '../objects/geometry/circles'
import { CSegmentClone } from '../objects/geometry/clones'
import { CDroiteParEq } from '../objects/geometry/derivedLines'
import { CRepere } from '../objects/geometry/frame'
import { CDroiteAB } from '../objects/geometry/lines'
import { CPointBase } from '../objects/geometry/points'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CMacroAffectationValeurVariable } from '../objects/macros/valueMacros'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'
import { answers } from './answers'
import {
  estDefiniParObjDs,
  listeIntermediaires,
  listObjFinDisp,
  objetsDefinis,
  sourcesEtendues,
} from './definition'

beforeAll(() => setBaseTexts(fr))

test('each class is defined by what its record holds, or says what else it needs', () => {
  expect(answers(estDefiniParObjDs)).toMatchSnapshot()
})

const { NAucunCalcul, NObjCalcPourSourcesProto } = CalcNatures
const isNumber = (object: CElementBase) => !object.estDeNatureCalcul(NAucunCalcul)

const canBeSource = (object: CElementBase) =>
  object.estDeNature(ObjectNatures.NObjGraphPourSourcesProto) ||
  object.estDeNatureCalcul(NObjCalcPourSourcesProto)

/** The nearest objects beneath another one that can be sources of a construction. */
function sourcesOf(object: CElementBase): CElementBase[] {
  // The search goes down each branch only as far as the first usable object, and never yields the
  // object it starts from. The same source can come up twice by different branches; the caller
  // removes duplicates.
  return referencedObjects(object).flatMap(one => (canBeSource(one) ? one : sourcesOf(one)))
}

/** A construction from some sources to one result, as its file gives it back. */
function constructionOf(
  doc: CKorvantixDoc,
  sources: readonly CElementBase[],
  result: CElementBase,
): CPrototype {
  const finals = new Set([result])
  const objects = new CListeObjets()
  const results = new CListeObjets()
  const { listePr: list } = doc
  // Sources come first because the prototype is told only how many there are. The result comes
  // last, after the steps it is built on.
  for (const one of [...sources, ...listeIntermediaires(list, new Set(sources), finals), result])
    objects.add(one)
  results.add(result)
  const stream = new BinaryOutputStream()
  CPrototype.fromFigure(list, CPrototype.mixtes, sources.length, objects, results).write(stream)
  return doc.addPrototype(new BinaryInputStream(stream.ba))
}

/** Gives all numbers that a record holds by the same formula. */
function setValues(part: COb, formula: CResultatValeur): void {
  // Values stand in the antecedent fields, alone or in arrays, hence the flattening. Weighted
  // nodes hold theirs one level further down, so they are gone through in turn.
  for (const field of recordOf(part).antecedents)
    for (const found of [field.antecedents?.(part) ?? []].flat() as unknown as COb[])
      if (found instanceof CValeur || found instanceof CValeurComp) found.calcul = formula
      else if (found.className === 'CNoeudPondere') setValues(found, formula)
  // Formulas held directly are replaced too, but only where the record has such a field, so that
  // no object gets a property it does not know.
  for (const name of ['calcul', 'equation'])
    if (recordOf(part).all.some(field => field.name === name))
      Object.assign(part, { [name]: formula })
}

test('whatever counts as defined can be written, read and applied', () => {
  const doc = everything()
  const { listePr: list } = doc
  // A random number is not constant. Once all formulas refer to k, giving k as a source is enough
  // to have the calculations count as built on the sources.
  const k = create(CCalcul, list, { nomCalcul: 'k', chaineCalcul: 'rand(0)' })
  // This has to come before k joins the list, or k would get a formula that refers to itself.
  for (const object of list.col) setValues(object, new CResultatValeur(list, k))
  // k goes to the front, since the objects that now refer to it must come after it.
  list.col.unshift(k)
  list.updateIndexes()
  const points = [k, ...list.col.filter(object => object instanceof CPointBase)]
  const never = new Set<string>()
  const built: { proto: CPrototype; sources: readonly CElementBase[]; className: string }[] = []
  for (const object of list.col) {
    const nearest = [...new Set([k, ...sourcesOf(object)])]
    const ordered = [...nearest.filter(isNumber), ...nearest.filter(one => !isNumber(one))]
    // The nearest sources are tried first, then k with all the free points, for objects that need
    // more of the figure built in its turn.
    const sources = [ordered, points].find(some => objetsDefinis(list, new Set(some)).has(object))
    if (sources === undefined) {
      never.add(object.className)
      continue
    }
    // A free point is defined only by a set that holds it, so it is found through `points` and
    // ends here: a source cannot be its own result.
    if (sources.includes(object)) continue
    const proto = constructionOf(doc, sources, object)
    built.push({ proto, sources, className: object.className })
  }
  // An implementation of a construction is refused whatever the set. Any other class that turns up
  // here has an object that neither choice of sources defines.
  expect(never).toEqual(new Set(['CImplementationProto']))
  // Applying waits until the walk through the list is over, because it is handed that same list.
  for (const { proto, sources, className } of built) {
    const { objects } = implementeUneFois(list, proto, sources)
    expect(objects.at(-1)?.className).toBe(className)
  }
  // After all this the document as a whole must still be readable from its own bytes.
  new CKorvantixDoc('again').read(new BinaryInputStream(doc.getBytes()))
})

/** A free point O, a random number r that is no source, and some constants and variables. */
function figure() {
  const r = new Recipe()
  const { list } = r
  const [o, a, b] = ['O', 'A', 'B'].map((nom, i) => r.point(100 * i, 50, { nom }))
  r.unit(a, b)
  const random = r.calculation('r', 'rand(0)')
  // Constant although it is computed: 1+2+3+4+5 = 15.
  r.calculation('s', 'somme(i,i,1,5,1)')
  r.add(CVariableBornee, { nomCalcul: 't' })
  const circle = (formula: string) => r.add(CCercleOR, { o, r: r.value(formula) })
  return { r, list, o, a, b, random, circle }
}

test('results can use constants and variables, and nothing else that is no source', () => {
  const { r, list, o, a, b, circle } = figure()
  // All have the centre O, so s and t are used together with O and are taken along as sources. The
  // random r is not, and AB hangs on two points that are not given.
  const circles = ['3', 'pi', 's', 't', '2*t+s', 'r', 'AB'].map(circle)
  const line = r.add(CDroiteAB, { a, b })
  // A button counts only if what it shows is defined: O is a source, the first circle follows from
  // it, and the line needs A and B.
  const show = [o, circles[0], line].map(object =>
    r.add(CMacroApparition, { listeAssociee: [object] }),
  )
  const named = (objects: readonly CElementBase[]) => objects.map(object => object.getNom())
  const defined = objetsDefinis(list, sourcesEtendues(list, [o]))
  expect(circles.map(one => defined.has(one))).toEqual([true, true, true, true, true, false, false])
  expect(show.map(one => defined.has(one))).toEqual([true, true, false])
  const stepsTo = (...results: CElementBase[]) =>
    named(listeIntermediaires(list, new Set([o]), new Set(results)))
  expect(stepsTo(circles[4])).toEqual(['s', 't'])
  // One result can be a step to another one.
  expect(stepsTo(circles[4], ...list.col.filter(one => one.getNom() === 's'))).toEqual(['t'])
  // Of these, u follows from the variable t and can be a result, while v needs r. The constant s
  // is left out because it has become a source, but a variable is listed for that very reason.
  r.calculation('u', 't+1')
  r.calculation('v', 'r+1')
  expect(named(listObjFinDisp(list, [o]))).toEqual(['t', 'u'])
})

test('a part that is no source is missed even where the rest is there', () => {
  const { r, list, o, a, b, random } = figure()
  const axes = { o, i: a, j: b }
  const segment = r.segment(a, b)
  const c = r.calculation('c', '2')
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x' })
  // A formula that just refers to c, so that the line below lacks nothing but what its frame
  // lacks.
  const { calcul: equation } = r.value('c')
  const rep = r.add(CRepere, { ...axes, uniteX: r.value('r') })
  // Each of these needs r: the line through its frame, the others directly.
  const objects = [
    rep,
    r.add(CDroiteParEq, { rep, equation, fonction: equation }),
    r.add(CIntegrale, { fonctionAssociee: f, n: r.value('r') }),
    r.add(CTestEquivalence, { calcul1: c, calcul2: c, test: r.value('r') }),
    r.add(CMacroAffectationValeurVariable, {
      variableAssociee: r.add(CVariableBornee, { nomCalcul: 'v' }),
      valeurAssociee: r.value('r'),
    }),
  ]
  const clone = r.add(CSegmentClone, { segment, point1: a, point2: b })
  // What a button shows must be built in its turn, even a source.
  const button = r.add(CMacroApparition, { listeAssociee: [segment] })
  const definedBy = (...sources: CElementBase[]) => {
    const defined = objetsDefinis(list, sourcesEtendues(list, sources))
    return [...objects, clone, button].filter(one => defined.has(one))
  }
  // Everything is there but r, so only the two that do without it are defined.
  expect(definedBy(o, a, b, c, f)).toEqual([clone, button])
  // Without the points, the frame, its line and the clone fall away. So does the button, since the
  // segment is given but cannot be built. The variable v needs no mention: it is used together
  // with r and is taken along.
  expect(definedBy(segment, c, f, random)).toEqual(objects.slice(2))
  expect(definedBy(o, a, b, c, f, random)).toEqual([...objects, clone, button])
})
