/*
 * Presses Cmd keys in a loaded editor and checks which commands reach its stubbed press method, so
 * none is carried out.
 */
import { expect, test, vi } from 'vitest'
import { kvxLoad } from '../player/kvxLoad'
import type { KvxApp } from './KvxApp'

// Vitest hoists this above the imports, so the editor's modules see the Mac flag when they load.
vi.mock('../kernel/base/dom', async original => ({
  ...(await original<object>()),
  isMacPlatform: true,
}))

test('on a Mac a key is known whatever Option makes of it, wherever the keyboard is', async () => {
  const container = document.createElement('div')
  document.body.append(container)
  const app = (await kvxLoad(container, { width: 900, height: 700 }, { language: 'en' })) as KvxApp
  const chosen = vi.spyOn(app, 'press').mockReturnValue(undefined as never)
  const pressed: [key: string, code: string, altKey: boolean][] = [
    // Of two layouts: in the first an accent waits for its letter.
    ['Dead', 'KeyN', true],
    ['}', 'KeyN', true],
    ['z', 'KeyZ', false],
  ]
  for (const [key, code, altKey] of pressed) {
    const keys = { key, code, altKey, metaKey: true, bubbles: true }
    app.root.dispatchEvent(new KeyboardEvent('keydown', keys))
  }
  // With Option held, neither Dead nor } is a plain letter, so KeyN gives cmd+alt+n; z counts as
  // typed.
  expect(chosen.mock.calls).toEqual([['New'], ['New'], ['Annuler']])
  container.remove()
})
