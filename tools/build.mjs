import { execFileSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { installPackages, root } from './install.mjs'

installPackages()
const { build } = await import('vite')
await build({ root })

// The types of the loader, for host pages that are written in TypeScript.
const tsc = join(root, 'node_modules/typescript/bin/tsc')
const types = ['--declaration', '--emitDeclarationOnly', '--noEmit', 'false']
execFileSync(process.execPath, [tsc, '-p', root, ...types, '--outDir', join(root, 'dist/types')], {
  stdio: 'inherit',
})
writeFileSync(join(root, 'dist/korvantix.d.ts'), "export * from './types/src/player/kvxLoad'\n")
