import { afterEach, expect, test } from 'vitest'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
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
