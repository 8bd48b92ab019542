import { execFileSync } from 'node:child_process'
import { writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { installPackages, root } from './install.mjs'

installPackages()
const { build } = await import('vite')
await build({ root })

// The types of the loader, for host pages that are written in TypeScript.
const tsc = join(root, 'node_modules/typescript/bin/tsc')
execFileSync(process.execPath, [tsc, '-p', join(root, 'tools/types.json')], { stdio: 'inherit' })
writeFileSync(join(root, 'dist/korvantix.d.ts'), "export * from './types/player/kvxLoad'\n")
