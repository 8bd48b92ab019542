/*
 * French is held back until German has been loaded; arriving late, it must leave the German texts
 * alone. Asked for once more, it must replace them, which shows that only the outdated call was
 * without effect.
 */
import { expect, test, vi } from 'vitest'
import { TextDictionary } from '../kernel/base/texts'
import { loadTextes } from './loadTextes'
import { editorTables } from './parts'

test('of two languages the one asked for last stays, however slow the other is', async () => {
  let arrive = () => {}
  const late = new Promise<void>(resolve => {
    arrive = resolve
  })
  const french = editorTables.fr
  vi.spyOn(editorTables, 'fr').mockImplementation(async () => {
    await late
    return french()
  })
  const first = loadTextes('fr', true)
  await loadTextes('de')
  const german = { ...TextDictionary }
  arrive()
  await first
  expect(TextDictionary).toEqual(german)
  await loadTextes('fr')
  expect(TextDictionary).not.toEqual(german)
})
