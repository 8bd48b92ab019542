import { afterEach, expect, test, vi } from 'vitest'
import {
  addTexts,
  detectUiLanguage,
  getText,
  getTitle,
  getTitleAlone,
  setUiLanguage,
  textOr,
} from './texts'

afterEach(() => vi.unstubAllGlobals())

test('names between # signs are replaced; a missing text is empty and told', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  addTexts({ somme: '#n# + #n# = #m#' })
  expect(getText('somme', { n: '$&' })).toBe('$& + $& = #m#')
  expect([textOr('none'), warn.mock.calls.length]).toEqual(['none', 0])
  expect([getText('produit'), warn.mock.calls.length]).toEqual(['', 1])
  warn.mockRestore()
})

test('a text that stands by itself has a capital and no colon', () => {
  addTexts({ Seg: 'segment', Unitex: 'x-Einheit: ', ClicOn: 'élément ' })
  const titles = (['Seg', 'Unitex', 'ClicOn'] as const).map(getTitle)
  expect(titles).toEqual(['Segment', 'x-Einheit', 'Élément'])
  addTexts({ Save: 'speichern (Strg+S)', Help: 'aide (F1)', TransParCoord: 'vecteur (a ; b)' })
  const alone = (['Save', 'Help', 'TransParCoord'] as const).map(getTitleAlone)
  expect(alone).toEqual(['Speichern', 'Aide', 'Vecteur (a ; b)'])
})

test('the address decides the language, then the browser; unknown names count for nothing', () => {
  const rows: [string, string[], string][] = [
    ['?lang=deu', ['fr'], 'de'],
    ['?language=es&lang=deu', ['fr'], 'es'],
    ['', ['it', 'en-GB', 'fr'], 'en'],
    ['?lang=constructor', ['ar'], 'ar'],
    ['?lang=it', ['it'], 'fr'],
  ]
  for (const [search, languages, expected] of rows) {
    vi.stubGlobal('document', {})
    vi.stubGlobal('location', { search })
    vi.stubGlobal('navigator', { languages })
    expect(detectUiLanguage()).toBe(expected)
    expect(setUiLanguage('toString')).toBe(expected)
  }
  const named = ['fra', 'eng', 'deu', 'spa', 'ara'].map(setUiLanguage)
  expect(named).toEqual(['fr', 'en', 'de', 'es', 'ar'])
})
