import { paragraph, text } from '../../dialogs/fields'
import { form, type Values } from '../../dialogs/form'
import { assetUrl } from '../../kernel/base/assets'
import { getText, getUiLanguage, uiDirection } from '../../kernel/base/texts'
import { typesetterFiles } from '../../kernel/base/typesetter'

export const pageForm = form({
  title: 'ExportHTML',
  fields: {
    title: text('Title'),
    author: text('Aut'),
    above: paragraph('TextHtm1'),
    below: paragraph('TextHtm2'),
  },
})

interface Page extends Values<(typeof pageForm)['fields']> {
  readonly width: number
  readonly height: number
  readonly useLatex: boolean
}

async function read(address: string): Promise<Response> {
  const answer = await fetch(address)
  const isScript = answer.headers.get('Content-Type')?.includes('html') !== true
  if (!answer.ok || !isScript) throw new Error(`Impossible de charger ${address}`)
  return answer
}

/** Scripts cannot hold what would end them. */
const inScript = (code: string) => code.replace(/<(?=\/script|script|!--)/gi, '\\x3C')

/** The files of the typesetter that this figure has used, each as an address that holds it. */
async function formulaFiles(): Promise<Record<string, string>> {
  const files = await Promise.all(
    typesetterFiles().map(async ([path, address]) => {
      const code = await (await read(address)).text()
      return [path, `data:text/javascript;charset=utf-8,${encodeURIComponent(code)}`] as const
    }),
  )
  return Object.fromEntries(files)
}

/**
 * A page that shows the figure, alive, without anything but itself. What the user typed is markup: the
 * page is theirs.
 */
export async function getPage(fig: string, page: Page): Promise<string> {
  const { title, author, above, below, width, height, useLatex } = page
  const program = await (await read(assetUrl('../korvantix.classic.js'))).text()
  const files = useLatex ? await formulaFiles() : {}
  const language = getUiLanguage()
  const options = JSON.stringify({ fig, isEditable: false, language })
  return `<!doctype html>
<html lang="${language}" dir="${uiDirection()}">
<head>
<meta charset="utf-8">
<meta name="viewport" content="width=device-width">
<meta name="generator" content="Korvantix">
<title>${getText('HTML')} ${title}</title>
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
<script>kvxFiles = ${inScript(JSON.stringify(files))}</script>
<script>${inScript(program)}</script>
<script>
kvxLoad('kvx', { idSvg: 'kvxsvg', width: ${width}, height: ${height} }, ${inScript(options)}).catch(console.error)
</script>
</body>
</html>
`
}
