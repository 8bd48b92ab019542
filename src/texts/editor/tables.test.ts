import { expect, test } from 'vitest'
import { CalcParser } from '../../calculation/language/CalcParser'
import { setBaseTexts, supportedLanguages } from '../../kernel/base/texts'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { editorTables } from '../../player/parts'
import { baseTables } from '../baseTables'
import french from './fr'
import tools from './fr/tools'

type Key = keyof typeof french
const keys = Object.keys(french) as Key[]

/** Texts that are drawn in the figure, where "#" begins a code. */
const drawn = keys.filter(key => key in tools || key.startsWith('des'))

/** Labels that only English and Spanish break. */
const onOneLine: readonly Key[] = ['RempVal', 'SupMul1']

/** What a text has in common with the English one, whatever its language. */
function form(key: Key, text: string) {
  return {
    blanks: [/^ /.test(text), / $/.test(text), /\S {2}| \n|\n /.test(text)],
    comma: /^[,،]/.test(text),
    lines: onOneLine.includes(key) || text.split('\n').length,
    product: text.split('Korvantix').length,
    // Bounds of what is asked for stand in parentheses.
    bounds: text.match(/\(.*\d.*\)/)?.[0].match(/\d+/g),
    markup: /<\/?\w|&#?\w+;/.test(text),
  }
}

test('no key stands in two files, and three are also keys of the base table', async () => {
  const files = import.meta.glob<{ default: object }>('./fr/*.ts', { eager: true })
  const all = Object.values(files).flatMap(file => Object.keys(file.default))
  expect(all.toSorted()).toEqual(keys.toSorted())
  const base = baseTables.fr
  // Where a new one is in both, one of them needs another key.
  expect(keys.filter(key => key in base)).toEqual(['et', 'step', 'transp'])
})

test.each(supportedLanguages)(
  '%s: texts have the form that their places ask for',
  async language => {
    const { default: english } = await editorTables.en()
    const { default: texts } = await editorTables[language]()
    for (const key of keys) {
      expect(texts[key], key).not.toBe('')
      expect(form(key, texts[key]), key).toEqual(form(key, english[key]))
    }
    expect(drawn.filter(key => texts[key].includes('#'))).toEqual([])
  },
)

test.each(supportedLanguages)(
  '%s: formulas and calls are those of the language',
  async language => {
    const base = baseTables[language]
    const { default: texts } = await editorTables[language]()
    setBaseTexts(base)
    const list = new CListeObjets('words')
    expect(CalcParser.verifieSyntaxe(list, texts.formMat, undefined, undefined, ['i', 'j'])).toBe(
      true,
    )
    for (const key of keys.filter(key => key.startsWith('info'))) {
      const name = key.slice('info'.length)
      const call = base[(name.charAt(0).toLowerCase() + name.slice(1)) as keyof typeof base]
      expect(texts[key].startsWith(`${call}(`), key).toBe(true)
    }
  },
)
