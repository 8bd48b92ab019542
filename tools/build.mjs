import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join, resolve } from 'node:path'
import { installPackages, root } from './install.mjs'

// Another folder can be named: tests build one of their own.
const outDir = resolve(root, process.argv[2] ?? 'dist')

installPackages()
const { build } = await import('vite')
const program = join(root, 'tools/program.config.ts')
await build({ root, configFile: program, build: { outDir, emptyOutDir: true } })
await build({ root, build: { outDir } })
const desktop = join(root, 'tools/desktop.config.ts')
await build({
  root,
  configFile: desktop,
  build: { outDir: join(outDir, 'desktop'), emptyOutDir: true },
})

// The editor's page asks for its files one after another: the browser hears of them at once.
const part = file => readFileSync(join(outDir, 'parts', file), 'utf8')
const editor = readdirSync(join(outDir, 'parts')).find(name => /^KvxApp-.*\.js$/.test(name))
const needs = JSON.parse(/needs: (\[.*?\])/.exec(part(editor))[1])
const scripts = [editor, ...needs.filter(name => name !== 'korvantix.js')]
const preloads = [
  '<link rel="modulepreload" href="./korvantix.js" />',
  ...scripts.map(name => `<link rel="preload" as="script" href="./parts/${name}" />`),
]
const page = join(outDir, 'index.html')
const html = readFileSync(page, 'utf8')
writeFileSync(page, html.replace('</title>', ['</title>', ...preloads].join('\n    ')))

// The types of the loader, for host pages that are written in TypeScript.
const tsc = join(root, 'node_modules/typescript/bin/tsc')
const types = join(outDir, 'types')
const project = ['-p', join(root, 'tools/types.json'), '--outDir', types]
execFileSync(process.execPath, [tsc, ...project], { stdio: 'inherit' })
for (const name of readdirSync(types, { recursive: true })) {
  if (!name.endsWith('.d.ts')) continue
  // With their extension, addresses suit every way in which a host resolves modules.
  const text = readFileSync(join(types, name), 'utf8')
  const complete = text.replace(/(\bfrom |\bimport\()(['"])(\.[^'"]+)\2/g, '$1$2$3.js$2')
  writeFileSync(join(types, name), complete)
}
writeFileSync(join(outDir, 'korvantix.d.ts'), "export * from './types/player/kvxLoad.js'\n")
