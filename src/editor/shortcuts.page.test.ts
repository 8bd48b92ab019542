import { expect, test, vi } from 'vitest'
import { kvxLoad } from '../player/kvxLoad'
import type { KvxApp } from './KvxApp'

vi.mock('../kernel/base/dom', async original => ({
  ...(await original<object>()),
  isMacPlatform: true,
}))

test('on a Mac a key is known whatever Option makes of it', async () => {
  const container = document.createElement('div')
  document.body.append(container)
  const app = (await kvxLoad(container, { width: 900, height: 700 }, { language: 'en' })) as KvxApp
  const chosen = vi.spyOn(app, 'press').mockReturnValue(undefined as never)
  // Of two layouts: in the first an accent waits for its letter.
  for (const key of ['Dead', '}']) {
    const held = { metaKey: true, altKey: true, bubbles: true }
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, code: 'KeyN', ...held }))
  }
  expect(chosen.mock.calls).toEqual([['New'], ['New']])
  container.remove()
})
