import { expect, test, vi } from 'vitest'
import { CCalcul } from '../../calculation/objects/CCalcul'
import { CLongueur, CMesureAngleGeometrique } from '../../calculation/objects/measures'
import { CMilieu } from '../../objects/geometry/derivedPoints'
import { CPointBase } from '../../objects/geometry/points'
import '../../objects/registerAll'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import en from '../../texts/base/en'
import { uniteDegre } from '../base/constants'
import { CalcNatures, ObjectNatures } from '../base/kinds'
import { WindowSize } from '../base/values'
import { CImplementationProto } from '../figure/CImplementationProto'
import { CListeObjets } from './CListeObjets'
import { procheDe, procheDePourCapture } from './hitTest'
import {
  genereDebutNomPourCalcul,
  genereDebutNomPourPoint,
  genereNomPourPoint,
  genereNomPourPointOuDroite,
  getPointByName,
  hasElementOfTag,
  pointeurObjetCalcul,
  rename,
} from './listNames'
import { ProximityInfo } from './ProximityInfo'
import { create } from './record'

const dimf = new WindowSize(600, 400)
const point = (list: CListeObjets, x: number, y: number, nom = '') =>
  create(CPointBase, list, { x, y, nom })

/** A chain in which each point lies half-way between the two before it. */
function chain(length: number): CListeObjets {
  const list = new CListeObjets('degree', 'fig')
  for (let i = 0; i < length; i++) {
    const [point1, point2] = list.col.slice(-2) as CPointBase[]
    list.add(i < 2 ? point(list, 100 * i, 50) : create(CMilieu, list, { point1, point2 }))
  }
  return list
}

test('what depends on an element is recomputed in order, however long the chain', () => {
  const list = chain(20_000)
  const [a, b] = list.col as CPointBase[]
  list.positionne(false, dimf)
  const last = list.col.at(-1) as CMilieu
  expect(last.x).toBeCloseTo(200 / 3)
  b.x = 400
  list.positionneDependantsDe(false, dimf, b)
  expect(last.x).toBeCloseTo(800 / 3)
  expect(list.dependantsDe(b)).toBe(list.dependantsDe(b))
  expect(list.dependantsDe(a)).toHaveLength(19_999)
  expect(list.dependDePourBoucle(a) && last.dependDePourBoucle(b)).toBe(true)
})

test('new references are followed at once', () => {
  const list = chain(3)
  const [a, b, middle] = list.col as [CPointBase, CPointBase, CMilieu]
  const c = point(list, 0, 300)
  expect([middle.depDe(b), middle.depDe(c)]).toEqual([true, false])
  middle.remplacePoint(b, c)
  expect([middle.depDe(b), middle.depDe(c), middle.depDe(a)]).toEqual([false, true, true])
})

test('an application of a construction goes with its header; loops do not see the header', () => {
  const list = new CListeObjets()
  const source = point(list, 0, 0)
  const header = create(CImplementationProto, list, { listeSources: [source] })
  const step = point(list, 1, 1)
  const result = create(CPointBase, list, { x: 2, y: 2, estElementFinal: true })
  for (const object of [step, result]) object.impProto = header
  for (const object of [source, header, step, result]) list.add(object)
  expect(header.depDe(source)).toBe(true)
  expect(list.dependantsDe(header).map(({ index }) => index)).toEqual([1, 2, 3])
  expect([step.depDe(header), step.dependDePourBoucle(header)]).toEqual([true, false])
  expect([step, result].map(object => object.estElementIntermediaire())).toEqual([true, false])
})

test('the steps of a construction answer to no name and no tag', () => {
  const list = new CListeObjets()
  const header = create(CImplementationProto, list, { listeSources: [] })
  const both = () => [
    create(CPointBase, list, { nom: 'A', tag: 'mark' }),
    create(CCalcul, list, { nomCalcul: 'k', chaineCalcul: '2' }),
  ]
  const steps = both()
  for (const object of steps) object.impProto = header
  const own = both()
  const found = () => [
    getPointByName(list, 'A'),
    pointeurObjetCalcul(list, 'k', CalcNatures.NTteValR),
    hasElementOfTag(list, 'mark', header),
  ]
  for (const object of [header, ...steps]) list.add(object)
  expect(found()).toEqual([null, null, false])
  for (const object of own) list.add(object)
  expect(found()).toEqual([...own, true])
})

test('one failing object does not keep the others from being computed', () => {
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const list = chain(4)
  list.col[2].positionne = () => {
    throw new Error('broken')
  }
  list.positionne(false, dimf)
  quiet.mockRestore()
  expect(list.col.map(object => object.existe)).toEqual([true, true, false, false])
})

test('page ids stay with their objects and are never given twice', () => {
  const list = chain(4)
  const [a, b, c, d] = list.col as CPointBase[]
  expect(list.getById(3)).toBe(d)
  list.remove(1)
  list.updateIndexes()
  const added = point(list, 5, 5)
  list.add(added)
  expect([a, c, d, added].map(({ id }) => id)).toEqual(['fig#0', 'fig#2', 'fig#3', 'fig#4'])
  expect([list.getById('1'), list.getById(2), b.id]).toEqual([null, c, 'fig#1'])

  const copy = new CListeObjets()
  list.setCopy(copy)
  copy.add(point(copy, 6, 6))
  expect((copy.col as CPointBase[]).map(({ id }) => id).slice(2)).toEqual([
    'fig#3',
    'fig#4',
    'fig#5',
  ])
  expect(list.setTag('fig#4', 'Mark')).toBe(added)
  expect(list.setTag('fig#4', 'other')).toBe(null)
  expect([list.getById('#Mark'), list.getByTag('MARK', true)]).toEqual([added, added])
})

test('a copy has its own unit length and macros; what is removed is neither any more', () => {
  const list = chain(2)
  const [point1, point2] = list.col as CPointBase[]
  const unit = create(CLongueur, list, { point1, point2 })
  list.add(unit)
  list.pointeurLongueurUnite = unit
  list.macroDemarrage = point1
  list.macroParDefaut = point2
  const chosen = (of: CListeObjets) => [
    of.pointeurLongueurUnite,
    of.macroDemarrage,
    of.macroParDefaut,
  ]
  list.ownTexts = en
  const copy = new CListeObjets('radian', '', false)
  list.setCopy(copy)
  expect(chosen(copy)).toEqual([copy.col[2], copy.col[0], copy.col[1]])
  expect([copy.uniteAngle, copy.decimalDot, copy.texts.somme]).toEqual([uniteDegre, true, 'sum'])
  for (const i of [2, 1, 0]) list.remove(i)
  expect(chosen(list)).toEqual([null, null, null])
})

test('zooming and moving take what is free to go, the start of the unit as well', () => {
  const list = chain(3)
  const [a, b, middle] = list.col as CPointBase[]
  list.pointeurLongueurUnite = create(CLongueur, list, { point1: a, point2: b })
  const pinned = create(CPointBase, list, { x: 10, y: 10, fixed: true })
  const text = create(CCommentaire, list, { chaineCommentaire: 'text', xNom: 20, yNom: 30 })
  for (const object of [pinned, text]) list.add(object)
  list.zoom(0, 0, 2)
  expect([a, b, pinned].map(({ x, y }) => [x, y])).toEqual([
    [0, 100],
    [200, 100],
    [10, 10],
  ])
  expect(list.translateDe(5, 0)).toBe(true)
  expect([a.x, b.x, pinned.x, middle.x, text.xNom]).toEqual([5, 205, 10, 0, 25])
  for (const object of [a, b, text]) object.fixed = true
  expect(list.translateDe(5, 0)).toBe(false)
})

test('new names', () => {
  const named = (...names: string[]) => {
    const list = new CListeObjets()
    for (const nom of names) list.add(point(list, 0, 0, nom))
    return list
  }
  const values = (...names: string[]) => {
    const list = new CListeObjets()
    for (const nomCalcul of names) list.add(create(CCalcul, list, { nomCalcul, chaineCalcul: '1' }))
    return list
  }
  const alphabet = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']
  expect([
    genereNomPourPoint(named()),
    genereNomPourPoint(named(...alphabet)),
    genereNomPourPointOuDroite(named('d', 'd2'), 'd'),
    genereNomPourPointOuDroite(named('d'), 'd', true),
    genereDebutNomPourPoint(named('A3', 'B'), 1),
    genereDebutNomPourPoint(named('A3', 'B'), 0),
    genereDebutNomPourCalcul(values('xa1'), 'x', 0, []),
    genereDebutNomPourCalcul(values('x', 'y'), 'x', 1, []),
    genereDebutNomPourCalcul(values(), 'x', -1, ['x', 'xa', 'xac', 'xacf', 'xacfj', 'xacfjo']),
  ]).toEqual(['A', 'A1', 'd1', 'd1', 'C', 'B', 'xac', 'xa', 'xacfjou'])

  const list = named('A', 'B')
  list.positionne(false, dimf)
  rename(list, 'A', 'B', null as never)
  rename(list, 'B', 'C', null as never)
  expect((list.col as CPointBase[]).map(({ nom }) => nom)).toEqual(['A', 'C'])
})

test('a text shows the value that has got the name it asks for', () => {
  const list = new CListeObjets()
  const [a, o, b] = [point(list, 50, 0, 'A'), point(list, 0, 0, 'O'), point(list, 0, 50, 'B')]
  const angle = create(CMesureAngleGeometrique, list, { a, o, b })
  const text = create(CCommentaire, list, { chaineCommentaire: '#Val(COB)' })
  for (const object of [a, o, b, angle, text]) list.add(object)
  list.metAJourEtPositionne(false, dimf)
  const shown = () => text.chaineAAfficher
  expect(shown()).toBe('#Val(COB)')
  rename(list, 'A', 'C', null as never)
  expect(shown()).toBe('90')
})

test('a hit test finds what is near, the points first where asked', () => {
  const list = new CListeObjets()
  const [a, far, text, near, masked, step] = [
    point(list, 100, 100),
    point(list, 200, 100),
    create(CCommentaire, list, { xNom: 95, yNom: 95, chaineCommentaire: 'text' }),
    point(list, 104, 100),
    create(CPointBase, list, { x: 100, y: 100, masque: true }),
    create(CPointBase, list, { x: 100, y: 100, impProto: new CImplementationProto(list) }),
  ]
  for (const object of [a, far, text, near, masked, step]) list.add(object)
  list.positionne(false, dimf)
  const info = new ProximityInfo()
  const all = ObjectNatures.NTtObj
  const at = (x: number, options: Parameters<typeof procheDe>[4] = {}) =>
    procheDe(list, all, { x, y: 100 }, info, options)
  const same = (...found: (object | null)[]) =>
    found.map(object => list.col.indexOf(object as never))

  expect(at(100)).toBe(3)
  expect(same(info.premierPointVoisin, info.dernierPointVoisin)).toEqual([0, 3])
  expect(same(info.premierVoisin(), info.dernierVoisin())).toEqual([0, 2])
  expect(info.nombreTypesProches).toBe(2)
  expect(at(100, { pointsFirst: true })).toBe(2)
  expect([info.nombreTypesProches, ...same(info.dernierVoisin())]).toEqual([1, 3])
  expect(at(100, { evenMasked: true })).toBe(4)
  const excluded = new CListeObjets()
  excluded.add(a)
  expect(at(100, { excluded })).toBe(2)
  expect([at(210), at(209.9), at(210, { reach: 20 })]).toEqual([0, 1, 1])
  expect(same(info.dernierVoisin())).toEqual([1])
  const captured = (pointsFirst = false) =>
    procheDePourCapture(list, all, { x: 100, y: 100 }, info, { pointsFirst })
  expect([captured(), captured(true)]).toEqual([3, 2])
  near.fixed = true
  expect([captured(), captured(true)]).toEqual([2, 1])
  expect(procheDe(new CListeObjets(), all, { x: 0, y: 0 }, info)).toBe(0)
  expect(info.premierPointVoisin).toBe(null)
})
