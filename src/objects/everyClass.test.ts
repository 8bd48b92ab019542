/*
 * Puts the figure classes through saving, copying, undo, repositioning and use in a construction,
 * on a figure built by everything() or on one of two stored files. Objects are compared by the
 * text of their stored bytes, or by position and number where bytes would not tell. Several tests
 * gather failures into a list that must stay empty, so one run names each class at fault instead
 * of stopping at the first. The tests share one stub of Math.random and the bytes of one stored
 * file, so a test that changes the stub sets it back and the damage test works on copies.
 */
import { readFileSync } from 'node:fs'
import { beforeAll, expect, test, vi } from 'vitest'
import { CalcParser, ComplexCalcParser, MatrixCalcParser } from '../calculation/language/CalcParser'
import { CCalcul, CFonc } from '../calculation/objects/CCalcul'
import { CValDyn } from '../calculation/objects/CValDyn'
import { CValeur, CValeurComp } from '../calculation/objects/CValeur'
import { CDerivee } from '../calculation/objects/derivatives'
import { withDraws } from '../calculation/tree/randomDraws'
import type { KvxApp } from '../editor/KvxApp'
import { uniteDegre, uniteRadian } from '../kernel/base/constants'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { BinaryInputStream, BinaryOutputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import type { COb } from '../kernel/model/COb'
import { create, isOfClass } from '../kernel/model/record'
import fr from '../texts/base/fr'
import { Gestionnaire } from '../tools/Gestionnaire'
import { implementeUneFois } from './constructions'
import { construction, everything, points } from './everything'
import { CNoeudPondere } from './geometry/derivedPoints'
import { CPointBase } from './geometry/points'
import { CLigneBrisee, CPolygone } from './geometry/polygons'
import { CPointBaseEnt } from './geometry/regionPoints'
import { classRegistry, createByClassName } from './registerAll'

beforeAll(() => {
  // The texts must be there before a figure is built, and a fixed draw keeps objects that use
  // chance the same from one build or reading to the next, which the byte comparisons rely on.
  setBaseTexts(fr)
  vi.spyOn(Math, 'random').mockReturnValue(0.5)
})

const dimf = new WindowSize(600, 400)
const storedLongAgo = readFileSync(`${import.meta.dirname}/everyClass.kvf`)

/**
 * The class name goes in front so that a mismatch shows which object differs, and so that two
 * classes with the same field bytes do not pass for equal.
 */
function bytesOf(object: COb): string {
  const stream = new BinaryOutputStream()
  stream.writeObject(object)
  return `${object.className} ${stream.ba}`
}

function read(bytes: Uint8Array, known: readonly CElementBase[] = []): CKorvantixDoc {
  const doc = new CKorvantixDoc('fig')
  doc.dimf = dimf
  // The known objects must be in the list before reading starts, and they are taken out again so
  // that the figure does not hold on to them.
  doc.listePr.connus = known
  doc.read(new BinaryInputStream(bytes, 'damaged'))
  doc.listePr.connus = []
  return doc
}

/**
 * setCopy fills the list it is given, so the receiver is the source and the new list is read
 * afterwards.
 */
function copied(list: CListeObjets): readonly string[] {
  const copy = new CListeObjets()
  list.setCopy(copy)
  return copy.col.map(bytesOf)
}

/** What the history needs of the editor. */
function editor(doc: CKorvantixDoc) {
  const app = {
    doc,
    // A getter, because restaure puts another document in place: a list taken once would still be
    // that of the figure before the undo.
    get listePr() {
      return app.doc.listePr
    },
    refreshTools() {},
    restaure(bytes: Uint8Array, draws: readonly number[], objects: readonly CElementBase[]) {
      app.doc = read(bytes, objects)
      // The figure is positioned without a new draw and under the recorded draws, so that numbers
      // made by chance come back as they were.
      withDraws(draws, () => app.listePr.positionneFull(false, dimf))
    },
  }
  return app
}

test('a figure of every class stays the same to the byte: read, copied, undone and redone', () => {
  const doc = everything()
  const { listePr: list } = doc
  const stream = new BinaryOutputStream()
  doc.write(stream)
  // The stream collects the class names it writes. CNoeudPondere is held inside a barycentre and
  // is no entry of the list, so its name is added by hand.
  const stored = new Set([...stream.listeNomsClasse, 'CNoeudPondere'])
  expect([...classRegistry.values()].filter(type => !stored.has(type.className))).toEqual([])
  const written = list.col.map(bytesOf)
  expect(copied(list)).toEqual(written)
  const bytes = doc.getBytes()
  const again = read(bytes)
  expect(again.listePr.col.map(bytesOf)).toEqual(written)
  expect(again.getBytes()).toEqual(bytes)

  const app = editor(again)
  const history = new Gestionnaire(app as unknown as KvxApp)
  // The history needs this state before anything is added: it is the one that the first undo must
  // lead back to.
  history.initialise()
  // Two objects are added but only one step is recorded, so a single undo has to take both away.
  for (const type of [CLigneBrisee, CPolygone])
    app.listePr.add(create(type, app.listePr, { colPoints: points(app.listePr) }))
  history.enregistreFigureEnCours('Polygone')
  const changed = app.doc.getBytes()
  // The second round starts from a figure that was itself restored, which shows that undo and redo
  // lose nothing when repeated.
  for (let times = 0; times < 2; times++) {
    history.annuleAction()
    expect(app.doc.getBytes()).toEqual(bytes)
    history.refaitAction()
    expect(app.doc.getBytes()).toEqual(changed)
  }
})

test('of a new class there is an object that exists, or nothing is asked of it', () => {
  const { listePr: list } = everything()
  const there = new Set(list.col.filter(({ existe }) => existe).map(({ className }) => className))
  // A class counts as absent only if none of its objects exists. That can happen because
  // everything() keeps its thirtieth try even when it failed.
  const absent = new Set(list.col.map(({ className }) => className).filter(n => !there.has(n)))
  const bases =
    'CArcDeCercleAncetre CCercle CBipoint CDroiteAncetre CDroite CDemiDroite CPointLie CPt CPointAncetrePointsMobiles'
  const others =
    'CMatriceAleat CMesureAbscisse CSuiteRec3 CSuiteRecComplexe3 CSurfaceDeuxLieux CSurfaceLieuDroite CDroiteParEq'
  const known = `${bases} ${others}`.split(' ')
  const lacking = [...absent].filter(name => !known.includes(name))
  expect(lacking, '`special` of everything.ts says what they must hold').toEqual([])
})

// A field that copying forgets goes unnoticed while it holds its default, since a new object
// starts with the same value. Only a figure with other values shows the gap.
test('a copy has all that was chosen otherwise than it is at first', () => {
  // In this figure nothing is as it is at first.
  const { listePr: list } = read(readFileSync(`${import.meta.dirname}/storedFigure.kvf`))
  expect(copied(list)).toEqual(list.col.map(bytesOf))
})

test('what was built on a point is built on the one that takes its place', () => {
  const { listePr: list } = everything()
  // The points are gathered once, before the first replacement, while the list itself changes from
  // round to round. The replaced point is left out of the check below, as only what was built on
  // it matters.
  for (const point of points(list)) {
    list.remplacePoint(point, point.creeClone())
    const left = list.col.filter(object => object !== point && object.depDe(point))
    expect(left.map(String)).toEqual([])
  }
})

/** Where points are, and what numbers are worth. */
const worth = ({ col }: CListeObjets) =>
  col.map(object => {
    // Coordinates and values of an object that does not exist may be left from an earlier state,
    // so only its absence is compared.
    if (!object.existe) return `no ${object}`
    if (object.estDeNature(ObjectNatures.NTtPoint)) return [object.x, object.y]
    return object instanceof CValDyn ? [`${object}`, object.rendValeur()] : `${object}`
  })

test('in another angle unit a figure is what it is when it is opened in that', () => {
  const doc = everything()
  const { listePr: list } = doc
  const fonctionAssociee = create(CFonc, list, { nomCalcul: 'h', chaineCalcul: 'sin(x)' })
  for (const one of [
    fonctionAssociee,
    create(CDerivee, list, { nomCalcul: "h'", fonctionAssociee }),
  ])
    list.add(one)
  list.add(create(CCalcul, list, { nomCalcul: 'slope', chaineCalcul: "h'(1)" }))
  // Each number that an object takes from a formula is another one then.
  for (const [, value] of list.col.flatMap(valuesOf))
    if (value instanceof CValeur)
      value.calcul = CalcParser.parse(`${value.chaineInfo()}+sin(180)`, list)
  // The formulas were exchanged directly in the values, so the dependencies must be set up again
  // before positioning.
  list.initialiseDependances()
  // Going through degrees first leaves results in that unit behind. The list ends in radians, and
  // in that unit it is saved and read below for the comparison.
  for (const unit of [uniteDegre, uniteRadian] as const) {
    list.uniteAngle = unit
    list.positionneFull(false, dimf)
  }
  const again = read(doc.getBytes())
  again.listePr.positionneFull(false, dimf)
  expect(worth(list)).toEqual(worth(again.listePr))
})

test('undoing goes back step by step, a series at once, and says where each way leads', () => {
  const app = editor(new CKorvantixDoc('fig'))
  const history = new Gestionnaire(app as unknown as KvxApp)
  history.initialise()
  // The point is named after its step, so the joined names of the list spell out which steps are
  // in effect.
  const step = (label: string, series?: string) => {
    app.listePr.add(create(CPointBase, app.listePr, { nom: label }))
    history.enregistreFigureEnCours(label, series)
  }
  const names = () => app.listePr.col.map(point => (point as CPointBase).nom).join('')
  for (const label of 'abc') step(label)
  for (const label of 'de') step(label, 'zoom')
  step('f', 'move')
  const ways: string[] = []
  const note = () => ways.push(`${history.labels.undo}<${names()}>${history.labels.redo}`)
  // The undo stands in the update part of the loop, so it also runs after the last note: the first
  // loop ends at "ab", and the redo after it leads back to "abc".
  for (let times = 0; times < 3; times++, history.annuleAction()) note()
  history.refaitAction()
  note()
  step('g')
  for (let times = 0; times < 3; times++, history.annuleAction()) note()
  // Steps d and e share the series "zoom", so one undo goes from "abcde" to "abc" and the label is
  // that of the first, d. Recording g after an undo drops the way forward: the redo label is empty
  // at "abcg".
  expect(ways).toEqual([
    ...['f<abcdef>', 'd<abcde>f', 'c<abc>d'],
    ...['c<abc>d', 'g<abcg>', 'c<abc>g', 'b<ab>c'],
  ])

  // Fifty steps can be undone, the last ones.
  for (let n = 0; n < 52; n++) step('h')
  // The undo after the last note left "a". With 52 more points, 50 undos take away all but two of
  // them, which gives "ahh".
  while (history.annulationPossible()) history.annuleAction()
  expect(names()).toBe('ahh')
})

/**
 * The file stays as it is: users have such ones. When it can't be read any more, a class stores a new
 * field that wants its `classVersion`, one that no class built on it has reached yet, or fields in
 * another order.
 */
test('a figure stored long ago still opens, with all that it had', () => {
  const { listePr: list } = read(storedLongAgo)
  // Whether an object exists is decided by positioning, so this comes before the count of existing
  // ones.
  list.positionneFull(false, dimf)
  expect(list.longueur()).toBe(212)
  expect(list.col.filter(({ existe }) => existe).length).toBeGreaterThan(190)
})

test('every class can be part of a construction', () => {
  const { listePr: list } = everything()
  const canBeSource = (object: CElementBase) =>
    object.estDeNature(ObjectNatures.NObjGraphPourSourcesProto) ||
    object.estDeNatureCalcul(CalcNatures.NObjCalcPourSourcesProto)
  let tried = 0
  // The loop runs over a copy of the list, because implementing the construction works on the same
  // list.
  for (const object of [...list.col]) {
    // A walk that starts at the object itself stops there, so it gives the direct antecedents,
    // along with the object, which is filtered out next. The unit length belongs to the list and
    // is no source either.
    const direct = [...object.antecedentsDepuis(object)]
    const sources = direct.filter(one => one !== object && one !== list.pointeurLongueurUnite)
    if (!sources.every(canBeSource)) continue
    tried++
    // The construction is written and read back before use, so its stored form is tried as well.
    const stream = new BinaryOutputStream()
    construction(list, sources, object).write(stream)
    const proto = new CPrototype(list)
    proto.read(new BinaryInputStream(stream.ba), 23)
    const [result] = implementeUneFois(list, proto, sources).objects
    // These two fields tell that an object came out of a construction. They are set as in the
    // original so that the bytes compare the rest.
    result.impProto = null
    result.estElementFinal = object.estElementFinal
    expect(bytesOf(result)).toBe(bytesOf(object))
  }
  // Objects with an unsuitable source are skipped, so this keeps the test from passing with hardly
  // anything tried.
  expect(tried).toBeGreaterThan(150)
})

test('one walk back finds all that an object depends on', () => {
  const { listePr: list } = everything()
  for (const object of list.col) {
    // Starting from the first object, the walk covers the whole list, and must agree with asking
    // depDe about each object in turn.
    const found = object.antecedentsDepuis(list.col[0])
    expect(list.col.filter(one => found.has(one))).toEqual(
      list.col.filter(one => object.depDe(one)),
    )
  }
})

/** What a class can be there without. Buttons, and questions about an object, outlive it. */
const canLack: Record<string, RegExp> = {
  CMacro: /^(?!pointLie$)/,
  CTestEquivalence: /./,
  CTestEqNatOp: /./,
  CTestExistence: /./,
  CTestDependanceVariable: /./,
  CImplementationProto: /./,
  CCommentaire: /^listValDynUsed$/,
  CEditeurFormule: /^calculAssocie$/,
  CAutrePointIntersectionCercles: /^pointExclu$/,
  CAutrePointIntersectionDroiteCercle: /^pointExclu$/,
  CPointBaseEnt: /^(abs|ord)M(in|ax)$/,
  // These look further back.
  CPointLieBipoint: /^ptBipoint$/,
  CPointLieLieuAncetre: /^lieuAssocie$/,
  CSegmentClone: /^point[12]$/,
  CSomme: /^(indice|terme)$/,
}

/** The numbers that an object or one of its parts takes from formulas. */
function valuesOf(owner: COb): [string, CValeur | CValeurComp][] {
  return Object.entries(owner).flatMap(([name, held]) =>
    [held].flat(2).flatMap(one => {
      if (one instanceof CValeur || one instanceof CValeurComp) return [[name, one]]
      // Only weighted nodes are entered, as they are parts of their owner. Other held objects
      // stand in the list and are visited there.
      return one instanceof CNoeudPondere ? valuesOf(one) : []
    }),
  )
}

test('an object is there only while all that it is built on is, and each of its values', () => {
  const stored = read(readFileSync(`${import.meta.dirname}/storedFigure.kvf`))
  const lasting = new Set<string>()
  for (const { listePr: list } of [everything(), stored]) {
    list.positionneFull(false, dimf)
    const none = CalcParser.parse('1/0', list)
    for (const object of list.col.filter(({ existe }) => existe)) {
      const held = Object.entries(object)
      // An exception also holds for classes derived from the named one. For CMacro the pattern
      // matches each name but pointLie, so a macro may outlast anything except that.
      const lacks = Object.entries(canLack).filter(([type]) => isOfClass(object, type))
      const without = <T extends object>(
        name: string,
        one: T,
        lost: Partial<T>,
        back: Partial<T>,
      ) => {
        Object.assign(one, lost)
        // Only the object is positioned, not what was changed: positioning the source would work
        // out its existence anew and undo the loss.
        object.positionne(false, dimf)
        if (object.existe && !lacks.some(([, names]) => names.test(name)))
          lasting.add(`${object.className} without ${name}`)
        Object.assign(one, back)
        object.positionne(false, dimf)
        // Coming back is checked at once, since the next loss means something only if the object
        // exists before it.
        expect(object.existe, `${object} with ${name} again`).toBe(true)
      }
      for (const source of object.antecedentsDepuis(object)) {
        // A source that does not exist is skipped, because the way back sets existe to true and
        // would bring it to life.
        if (source === object || source instanceof CImplementationProto || !source.existe) continue
        const field = held.find(([, one]) => [one].flat().includes(source))
        without(field?.[0] ?? 'what a formula names', source, { existe: false }, { existe: true })
      }
      for (const [name, value] of valuesOf(object)) {
        // The value must count as not yet positioned both when its formula is taken away and when
        // it returns, or the result kept from before would be used.
        const [{ calcul }, dejaPositionne] = [value, false]
        without(name, value, { calcul: none, dejaPositionne }, { calcul, dejaPositionne })
      }
    }
  }
  expect([...lasting]).toEqual([])
})

test('a new draw gives each object other numbers, where chance decides them, and nothing else does', () => {
  const { listePr: list } = everything()
  const byChance = CalcParser.parse('rand(0)', list)
  const wrong = new Set<string>()
  for (const object of list.col) {
    if (object instanceof CPointBaseEnt)
      Object.assign(object, { absLibres: false, ordLibres: false })
    for (const [name, value] of valuesOf(object)) {
      const { calcul } = value
      value.calcul = byChance
      // The stub gives 0.125, 0.25 and 0.375 in turn, but the third pass asks for no new draw. So
      // 0.125, 0.25, 0.25 is right, and a third number of 0.375 would mean a draw that nobody
      // asked for.
      const drawn = [true, true, false].map((anew, i) => {
        vi.mocked(Math.random).mockReturnValue((i + 1) / 8)
        value.dejaPositionne = false
        object.positionne(anew, dimf)
        return value instanceof CValeur ? value.valeur : value.valeurComplexe.x
      })
      if (`${drawn}` !== '0.125,0.25,0.25') wrong.add(`${object.className}: ${name} ${drawn}`)
      Object.assign(value, { calcul, dejaPositionne: false })
      object.positionne(false, dimf)
    }
  }
  // beforeAll runs once, so the usual draw must be put back for the tests that follow.
  vi.mocked(Math.random).mockReturnValue(0.5)
  expect([...wrong]).toEqual([])
})

test('a damaged figure gives an error, or one that can be worked with, saved and opened again', () => {
  // Not of `everything()`: with each new class other bytes would be hit.
  const bytes = Uint8Array.from(storedLongAgo)
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  let seed = 7
  // The generator has its own seed, so each run makes the same thousand damages. The product stays
  // below 2^53 and is exact: the first is 7 * 48271 = 337897, which modulo 8 gives 1, so the first
  // figure is not cut short.
  const next = (n: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % n
  }
  const messages = new Set<string>()
  let opened = 0
  for (let i = 0; i < 1000; i++) {
    // On a Uint8Array slice makes a copy, while on a Buffer it would share the memory and the
    // damages would add up.
    const damaged = bytes.slice(0, next(8) === 0 ? next(bytes.length) : bytes.length)
    // The first 16 bytes are left as they are. If the cut leaves no more than these, the position
    // falls outside the array, the write does nothing, and the cut alone is the damage.
    const at = 16 + next(damaged.length - 16)
    // One byte, or four that make a number huge, negative or none at all
    if (next(3) > 0) damaged[at] = next(256)
    else damaged.fill(255 - next(2), at, at + 4)
    let doc: CKorvantixDoc
    try {
      doc = read(damaged)
    } catch (error) {
      messages.add((error as Error).message)
      continue
    }
    opened++
    const { listePr: list } = doc
    list.positionneFull(true, dimf)
    list.metAJourEtPositionne(true, dimf)
    list.dependantsDe(list.col[0])
    list.setCopy(new CListeObjets())
    const saved = doc.getBytes()
    // The saved bytes are compared with those of a second saving, not with the damaged input,
    // which reading may have changed into something valid.
    expect(Buffer.compare(read(saved).getBytes(), saved), `damage ${i} at ${at}`).toBe(0)
  }
  quiet.mockRestore()
  const known =
    /^(Base64Err|VersionErr|Erreur de flux|Erreur chargement objet|Un-expected encoding)/
  expect([...messages].filter(message => !known.test(message))).toEqual([])
  // If nearly every damaged file were refused, the checks above would hardly run, so a good part
  // must open.
  expect(opened).toBeGreaterThan(200)
})

test('formulas know every number by its name', () => {
  const { listePr: list } = everything()
  // Adding 1 makes the name stand as an operand, and it is enough that one of the three languages
  // accepts it. Functions and sequences are left out below, since their name alone is no number.
  const isKnown = (number: CValDyn) =>
    [CalcParser, ComplexCalcParser, MatrixCalcParser].some(
      language => language.read(list, `${number.nomDansFormules()}+1`) !== null,
    )
  const numbers = list.col.filter(object => object instanceof CValDyn)
  const unknown = numbers.filter(number => !number.estFonctionOuSuite() && !isKnown(number))
  expect(unknown.map(String)).toEqual([])
})

test('only classes of the model can be named', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const list = new CListeObjets()
  expect(createByClassName('CCalculBase', list)?.className).toBe('CCalcul')
  // The first three names are found on any plain object through its prototype, so a lookup that
  // followed it would return something other than a class.
  for (const name of ['constructor', '__proto__', 'toString', 'a.CSegment', ''])
    expect(createByClassName(name, list)).toBe(null)
  // The first call logged belongs to "constructor", the first name refused, so the lookup of
  // CCalculBase before it must log nothing.
  expect(String(log.mock.calls[0][0])).toContain('constructor n’est pas un objet connu')
  log.mockRestore()
})
