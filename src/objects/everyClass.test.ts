import { beforeAll, expect, test, vi } from 'vitest'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { BinaryInputStream, BinaryOutputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import type { COb } from '../kernel/model/COb'
import { referencedObjects } from '../kernel/model/record'
import fr from '../texts/base/fr'
import { implementeUneFois } from './constructions'
import { everything } from './everything'
import { createByClassName } from './registerAll'

beforeAll(() => setBaseTexts(fr))

function bytesOf(object: COb): string {
  const stream = new BinaryOutputStream()
  stream.writeObject(object)
  return `${object.className} ${stream.ba}`
}

test('every class is read and copied as it was written', () => {
  const doc = everything()
  const { listePr: list } = doc
  const written = list.col.map(bytesOf)
  const copy = new CListeObjets()
  list.setCopy(copy)
  expect(copy.col.map(bytesOf)).toEqual(written)
  const again = new CKorvantixDoc('fig')
  again.read(new BinaryInputStream(doc.getBytes()))
  expect(again.listePr.col.map(bytesOf)).toEqual(written)
})

test('every class can be part of a construction', () => {
  const { listePr: list } = everything()
  const canBeSource = (object: CElementBase) =>
    object.estDeNature(ObjectNatures.NObjGraphPourSourcesProto) ||
    object.estDeNatureCalcul(CalcNatures.NObjCalcPourSourcesProto)
  let tried = 0
  for (const object of [...list.col]) {
    const sources = [...new Set(referencedObjects(object))]
    // Construction macros know constructions by their place in a document.
    if (!sources.every(canBeSource) || /^CMacroConstruction/.test(object.className)) continue
    tried++
    const [objects, finals] = [new CListeObjets(), new CListeObjets()]
    for (const one of [...sources, object]) objects.add(one)
    finals.add(object)
    const made = CPrototype.fromFigure(list, CPrototype.mixtes, sources.length, objects, finals)
    const stream = new BinaryOutputStream()
    made.write(stream)
    const proto = new CPrototype(list)
    proto.read(new BinaryInputStream(stream.ba), 23)
    const [result] = implementeUneFois(list, proto, sources).objects
    result.impProto = null
    result.estElementFinal = object.estElementFinal
    expect(bytesOf(result)).toBe(bytesOf(object))
  }
  expect(tried).toBeGreaterThan(150)
})

test('a damaged figure gives an error, or one that can be worked with', () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const bytes = everything().getBytes()
  let seed = 7
  const next = (n: number) => {
    seed = (seed * 48271) % 2147483647
    return seed % n
  }
  const messages = new Set<string>()
  for (let i = 0; i < 400; i++) {
    const damaged = bytes.slice(0, next(8) === 0 ? next(bytes.length) : bytes.length)
    damaged[16 + next(damaged.length - 16)] = next(256)
    const doc = new CKorvantixDoc('fig')
    const { listePr: list } = doc
    try {
      doc.read(new BinaryInputStream(damaged))
      list.positionneFull(true, doc.dimf)
      list.metAJourEtPositionne(true, doc.dimf)
      list.dependantsDe(list.col[0])
      list.setCopy(new CListeObjets())
      doc.getBytes()
    } catch (error) {
      messages.add((error as Error).message)
    }
  }
  quiet.mockRestore()
  const known = /^(Base64Err|VersionErr|Erreur de flux|Erreur chargement objet|C\w+ .*: encode)/
  expect([...messages].filter(message => !known.test(message))).toEqual([])
  expect(messages).toContain('Base64Err')
})

test('only classes of the model can be named', () => {
  const log = vi.spyOn(console, 'error').mockImplementation(() => {})
  const list = new CListeObjets()
  expect(createByClassName('CCalculBase', list)?.className).toBe('CCalcul')
  for (const name of ['constructor', '__proto__', 'toString', 'a.CSegment', ''])
    expect(createByClassName(name, list)).toBe(null)
  expect(String(log.mock.calls[0][0])).toContain('constructor n’est pas un objet connu')
  log.mockRestore()
})
