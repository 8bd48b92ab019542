/*
 * Checks that random results in a figure change when the user recalculates and at no other time.
 * byChance writes a figure full of them, the editor opens it, and shown turns what was drawn into
 * strings, in the order of the list. The strings before and after Recalculer, first and second,
 * are then compared with what a chain of edits, undos and reopenings leaves.
 */
import { expect, test } from 'vitest'
import { ComplexCalcParser } from '../calculation/language/CalcParser'
import { CCalcul, CFonc, CFoncComplexe } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { CSuiteRec, CSuiteRecComplexe } from '../calculation/objects/sequences'
import { detruitDependants } from '../editing/remove'
import { create } from '../kernel/model/record'
import { CLieuDiscretParVariable } from '../objects/display/discreteLoci'
import { CPointDansRepere } from '../objects/geometry/derivedPoints'
import type { CRepere } from '../objects/geometry/frame'
import { CPointBase } from '../objects/geometry/points'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad } from '../player/kvxLoad'
import { changesWhenReopened } from '../player/reopened'
import { commandsOf } from './commands'
import type { KvxApp } from './KvxApp'

/**
 * A random number, 50 throws of a die, what two values and three points make of a random function, and
 * random walks along a line and in the plane.
 */
function byChance(): string {
  const r = frameFigures.orthonormal('radian', {})
  r.calculation('n', 'rand(0)')
  r.add(CFonc, { nomCalcul: 'h', calcul: r.formula('5*rand(0)', ['x']) })
  r.calculation('a', 'h(0)')
  // Two calls of the same function in one formula, beside the single call in a.
  r.calculation('b', 'h(0)+h(0)')
  for (const name of ['P', 'Q', 'R'])
    r.at(r.list.getByTag('rep') as CRepere, 'h(0)', 'h(0)').donneNom(name)
  const k = r.add(CVariableBornee, { nomCalcul: 'k', valeurMini: 1, valeurMaxi: 50 })
  // A throw of the die for k from 1 to 50: with rand(0) at 0.5, intgr(6*0.5+1) gives 4, drawn at x
  // = k/10.
  const pointATracer = r.at(r.list.getByTag('rep') as CRepere, 'k/10', 'intgr(6*rand(0)+1)')
  r.add(CLieuDiscretParVariable, { pointATracer, variableGeneratrice: k, nombreDePoints: 50 })
  const start = { nombreTermes: r.value('30') }
  // A step of one to either side: 0.3 gives intgr(0.6) = 0 and so x-1, while 0.7 gives intgr(1.4)
  // = 1 and so x+1.
  const calcul = r.formula('x+2*intgr(2*rand(0))-1', ['x'])
  const fonctionAssociee = r.add(CFonc, { nomCalcul: 'f', calcul })
  r.add(CSuiteRec, { nomCalcul: 'u', fonctionAssociee, ...start })
  // A step of length one in a random direction: 0.25 turns it by a quarter, which adds i to z.
  const inPlane = r.formula('z+exp(2*pi*i*rand(0))', ['z'], ComplexCalcParser)
  const g = r.add(CFoncComplexe, { nomCalcul: 'g', calcul: inPlane, nomsVariables: 'z' })
  r.add(CSuiteRecComplexe, { nomCalcul: 'w', fonctionAssociee: g, ...start })
  return r.code()
}

test('what was drawn by chance stays until the user draws it anew', async () => {
  const place = document.createElement('div')
  document.body.append(place)
  const options = { language: 'en', fig: byChance() } as const
  const app = (await kvxLoad(place, { width: 800, height: 600 }, options)) as KvxApp
  const shown = () =>
    app.listePr.col.flatMap(object => {
      if (object instanceof CLieuDiscretParVariable) return [String(object.positions)]
      if (object instanceof CSuiteRec) return [String(object.valeurs)]
      if (object instanceof CSuiteRecComplexe) return [JSON.stringify(object.valeurs)]
      // P, Q and R have names. The point that the locus moves has none and is left out; the locus
      // answers for it with its positions.
      if (object instanceof CPointDansRepere && object.nom !== '')
        return [`${object.x} ${object.y}`]
      const isValue = object instanceof CCalcul && 'nab'.includes(object.nomCalcul)
      return isValue ? [String(object.valeur)] : []
    })
  const recalculate = () =>
    commandsOf(app)
      .find(({ name }) => name === 'Recalculer')
      ?.act(app)
  const first = shown()
  recalculate()
  const second = shown()
  // Nothing may survive the recalculation, and no two results may agree, though several of them
  // call the same h.
  expect(second.filter(one => first.includes(one))).toEqual([])
  expect(new Set(second).size).toBe(second.length)
  const deleteFirst = () => {
    const a = app.listePr.col.find(object => object.getNom() === 'a') as CCalcul
    detruitDependants(app.listePr, a)
    app.gestionnaire.recordBeside('Gomme')
  }
  const addPoint = () => {
    app.ajouteElement(create(CPointBase, app.listePr, { x: 9, y: 9 }))
    app.gestionnaire.recordBeside('PtLib')
  }
  // The rows build on each other. The first undo takes back the new point, the second one the
  // recalculation itself, which is why first comes back there; redoing it must bring the same
  // draws as before, not new ones. In the last row index 1 is a, since n, a and b stand in the
  // list in that order.
  const acts: [string, () => unknown, readonly string[]][] = [
    ['a new point', addPoint, second],
    ['undone', () => app.annule(), second],
    ['another language', () => app.setLanguage('de'), second],
    ['undone', () => app.annule(), first],
    ['redone', () => app.refait(), second],
    ['without the first to call a function', deleteFirst, second.filter((_, k) => k !== 1)],
  ]
  for (const [label, act, drawn] of acts) {
    await act()
    await app.ready()
    expect(shown(), label).toEqual(drawn)
    // The document is also written and opened again, which must not draw anything anew.
    expect(await changesWhenReopened(app.doc), label).toEqual([])
  }
  place.remove()
})
