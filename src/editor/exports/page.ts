import { paragraph, text } from '../../dialogs/fields'
import { form } from '../../dialogs/form'
import { assetUrl } from '../../kernel/base/assets'
import { base64Decode } from '../../kernel/base/figureCode'
import { getText, getUiLanguage, uiDirection } from '../../kernel/base/texts'
import { typesetterFiles } from '../../kernel/base/typesetter'
import { dataOf } from './picture'

/** What the user gives for a page; `typed` is there to begin with. */
export const pageForm = (typed?: Texts) =>
  form({
    title: 'ExportHTML',
    fields: {
      title: text('Title', { start: typed?.title }),
      author: text('Aut', { start: typed?.author }),
      above: paragraph('TextHtm1', typed?.above),
      below: paragraph('TextHtm2', typed?.below),
    },
  })

type Texts = Readonly<Record<'title' | 'author' | 'above' | 'below', string>>

interface Page extends Texts {
  readonly width: number
  readonly height: number
  readonly useLatex: boolean
}

/** Scripts cannot hold what would end them. */
const inScript = (code: string) => code.replace(/<(?=\/script|script|!--)/gi, '\\x3C')

/** The fonts that the program asks for beside itself, and what in a figure needs them. */
const fonts = [
  ['roboto-latin-700-normal', /#G/],
  ['roboto-latin-400-italic', /#I/],
  ['roboto-latin-700-italic', /#G.*#I|#I.*#G/s],
  ['noto-sans-arabic-arabic-400-normal', /[\u0600-\u06ff]/],
] as const

/** All that the figure needs beside the program, as addresses that hold it. */
async function filesFor(fig: string, useLatex: boolean): Promise<Record<string, string>> {
  const content = new TextDecoder().decode(base64Decode(fig))
  const files = fonts
    .filter(([, sign]) => sign.test(content + getText('CrWith')))
    .map(([name]) => `fonts/${name}.woff2`)
    .map((path): readonly [string, string] => [path, assetUrl(path)])
  if (useLatex) files.push(...(await typesetterFiles()))
  const held = files.map(async ([path, address]) => [path, await dataOf(address)] as const)
  // What a formula has asked for in vain is missing there too.
  return Object.fromEntries((await Promise.all(held)).filter(([, data]) => data !== ''))
}

/** Attributes that can do without a value. */
const flags = [
  ...['allowfullscreen', 'alt', 'autofocus', 'autoplay', 'border', 'checked', 'compact'],
  ...['contenteditable', 'controls', 'crossorigin', 'default', 'disabled', 'download'],
  ...['formnovalidate', 'hidden', 'inert', 'ismap', 'itemscope', 'loop', 'multiple', 'muted'],
  ...['noshade', 'novalidate', 'nowrap', 'open', 'playsinline', 'popover', 'preload', 'readonly'],
  ...['required', 'reversed', 'sandbox', 'selected'],
].join('|')
/** What can follow the name of a tag: all that has a value in quotes, but not the words of "a<b and c>d". */
const attributes = [
  `(?=[^<>"']*=\\s*["'])(?:"[^"]*"|'[^']*'|[^<>"'])*`,
  `(?:[\\s/]|[\\w:-]+\\s*=\\s*[^\\s<>"']+(?=[\\s>])|(?:${flags})(?=[\\s/>]))*`,
].join('|')
/** A whole tag, the sign of none, or the end of a line. */
const pieces = new RegExp(
  `</?[a-z][\\w-]*(?:[\\s/](?:${attributes}))?>|<!--.*?-->|<!doctype[^<>]*>|<|\n`,
  'gis',
)
const literal = /<(script|style|textarea)\b/i
const block =
  /<(br|p|div|[uod]l|table|h\d|hr|pre|svg|center|blockquote|section|article|figure|details|form)\b/i

/** What was typed is markup, but a<b begins no tag. Lines end as they were typed, if no tag says where. */
function asMarkup(typed: string): string {
  if (literal.test(typed)) return typed
  const hasBlocks = typed.match(pieces)?.some(piece => block.test(piece))
  const end = hasBlocks ? '\n' : '<br>\n'
  return typed.replace(pieces, piece => ({ '<': '&lt;', '\n': end })[piece] ?? piece)
}

/** What markup says, without its marks. */
export const wordsOf = (typed: string): string =>
  new DOMParser().parseFromString(asMarkup(typed), 'text/html').body.textContent

/**
 * A page that shows the figure, alive, without anything but itself. What the user typed is markup: the
 * page is theirs.
 */
export async function getPage(fig: string, page: Page): Promise<string> {
  const { width, height, useLatex } = page
  const [title, author, above, below] = [page.title, page.author, page.above, page.below].map(
    asMarkup,
  )
  const program = await fetch(assetUrl('../korvantix.classic.js'))
  if (!program.ok) throw new Error(`Impossible de charger ${program.url}`)
  const files = await filesFor(fig, useLatex)
  const language = getUiLanguage()
  const options = JSON.stringify({ fig, isEditable: false, language })
  // Browsers show no markup on their tabs.
  const tab = wordsOf(page.title).replaceAll('&', '&amp;').replaceAll('<', '&lt;')
  return `<!doctype html>
<html lang="${language}" dir="${uiDirection()}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta name="generator" content="Korvantix">
<title>${getText('HTML')} ${tab}</title>
<style>
body { max-width: 60rem; margin: 2rem auto; padding: 0 1rem; font-family: sans-serif; line-height: 1.5 }
h2 { text-align: center }
</style>
</head>
<body>
<h2>${title}</h2>
<p>${above}</p>
<div id="kvx"></div>
<p>${below}</p>
<p><small>${author ? `${author}, ` : ''}${getText('CrWith')} Korvantix</small></p>
<script>kvxFiles = Object.assign(globalThis.kvxFiles || {}, ${inScript(JSON.stringify(files))})</script>
<script>${inScript(await program.text())}</script>
<script>
{
  // Another such page can stand above this one.
  const figures = document.querySelectorAll('#kvx')
  const idSvg = 'kvxsvg' + (figures.length > 1 ? figures.length : '')
  kvxLoad(figures[figures.length - 1], { idSvg, width: ${width}, height: ${height} }, ${inScript(options)}).catch(console.error)
}
</script>
</body>
</html>
`
}
