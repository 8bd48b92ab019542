import { execFileSync } from 'node:child_process'
import { readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { installPackages, root } from './install.mjs'

installPackages()
const { build } = await import('vite')
await build({ root })

// The types of the loader, for host pages that are written in TypeScript.
const tsc = join(root, 'node_modules/typescript/bin/tsc')
execFileSync(process.execPath, [tsc, '-p', join(root, 'tools/types.json')], { stdio: 'inherit' })
const types = join(root, 'dist/types')
for (const name of readdirSync(types, { recursive: true })) {
  if (!name.endsWith('.d.ts')) continue
  // With their extension, addresses suit every way in which a host resolves modules.
  const text = readFileSync(join(types, name), 'utf8')
  const complete = text.replace(/(\bfrom |\bimport\()(['"])(\.[^'"]+)\2/g, '$1$2$3.js$2')
  writeFileSync(join(types, name), complete)
}
writeFileSync(join(root, 'dist/korvantix.d.ts'), "export * from './types/player/kvxLoad.js'\n")
