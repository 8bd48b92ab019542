/*
 * Runs the real loading path with a script whose start promise stays pending, so the loader's
 * `failed` hook has to end the wait.
 */
import { expect, test, vi } from 'vitest'
import { setTypesetterBase, typeset } from './typesetter'

test('a typesetter that begins to load and then lacks a file is told, not waited for', async () => {
  // The next try would come after the test.
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  const quiet = vi.spyOn(console, 'error').mockImplementation(() => {})
  const script =
    'kvxTypesetter.startup = { promise: new Promise(() => {}) }; kvxTypesetter.loader.failed(Error("core"))'
  // The trailing `//` turns the `/startup.js` appended to this base into a script comment.
  setTypesetterBase(`data:text/javascript,${encodeURIComponent(`${script} //`)}`)
  await expect(typeset('x', 16)).rejects.toMatchObject({ userFriendly: true })
  expect(quiet).toHaveBeenCalledWith(Error('core'))
  quiet.mockRestore()
})
