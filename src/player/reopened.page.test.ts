import { afterEach, expect, test } from 'vitest'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CElementGraphique } from '../kernel/model/CElementGraphique'
import { update } from '../kernel/model/listDisplay'
import { everything } from '../objects/everything'
import { figures } from './figures/figures'
import { Recipe } from './figures/Recipe'
import type { KvxAppLecteur } from './KvxAppLecteur'
import { kvxLoad } from './kvxLoad'
import { changesWhenReopened } from './reopened'

afterEach(() => document.body.replaceChildren())

async function show(fig: string): Promise<CKorvantixDoc> {
  document.body.replaceChildren(document.createElement('div'))
  const place = document.body.firstElementChild as HTMLElement
  const options = { fig, isEditable: false, language: 'fr' }
  const app: unknown = await kvxLoad(place, { width: 800, height: 500 }, options)
  return (app as KvxAppLecteur).docs[0]
}

test('what has just been opened looks and computes the same when it is opened anew', async () => {
  for (const fig of [everything().getBase64Code(), figures.loiBinfr, figures.cubefr])
    expect(await changesWhenReopened(await show(fig))).toEqual([])
})

test('what is hidden and shown again comes back whole, with its name', async () => {
  const doc = await show(everything().getBase64Code())
  const { listePr: list } = doc
  const seen = list.col.filter(
    object => object instanceof CElementGraphique && !object.masque,
  ) as CElementGraphique[]
  const named = seen.filter(({ nom }) => nom !== '')
  const states = [
    { masque: true },
    { masque: false },
    { nomMasque: true },
    { nomMasque: false },
    { masque: true, nomMasque: true },
    { masque: false, nomMasque: false },
  ]
  for (const state of states) {
    // Where it is to be chosen from, what was hidden is there already.
    doc.masquesVisibles = state.masque === false
    await update(list)
    for (const object of 'nomMasque' in state ? named : seen) Object.assign(object, state)
    await update(list)
    doc.masquesVisibles = false
    await update(list)
    expect(await changesWhenReopened(doc), JSON.stringify(state)).toEqual([])
  }
})

test('a drawing or a value that has not followed a change is told', async () => {
  const r = new Recipe()
  const a = r.add(CVariableBornee, { nomCalcul: 'a', valeur: 1 })
  r.calculation('b', 'a+1')
  r.point(100, 100, { nom: 'P' })
  const doc = await show(r.code())
  const [variable, , point] = doc.listePr.col.slice(a.index)
  Object.assign(variable, { valeur: 2 })
  Object.assign(point, { x: 120 })
  const changes = await changesWhenReopened(doc)
  expect(changes.map(change => change.split(':')[0])).toEqual([
    '2 CCalcul b, valeur',
    '3 CPointBase P, drawing',
    '3 CPointBase P, label',
  ])
})
