/*
 * Runs `openHelp` once for each supported language with a stubbed `window.open` and reads the
 * language folder out of the addresses it was given.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { setUiLanguage, supportedLanguages } from '../kernel/base/texts'

afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
})

test('help opens in a language that it is written in', async () => {
  const open = vi.fn()
  vi.stubGlobal('window', { open })
  vi.stubEnv('VITE_HELP_PAGES', 'https://help.example/')
  // The address is read from the environment when the module loads, so the import must follow
  // `stubEnv`.
  const { openHelp } = await import('./help')
  for (const language of supportedLanguages) {
    setUiLanguage(language)
    openHelp()
  }
  const folders = open.mock.calls.map(([address]) => address.split('/').at(-2))
  expect(folders).toEqual(['fr', 'en', 'en', 'es', 'en'])
  expect(open).toHaveBeenCalledWith(
    'https://help.example/fr/KorvantixHelp.htm',
    '_blank',
    'noopener',
  )
})
