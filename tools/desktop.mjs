import { execFileSync, spawnSync } from 'node:child_process'
import { join } from 'node:path'
import { installPackages, root } from './install.mjs'

installPackages()
console.log('Building the program …')
execFileSync(process.execPath, [join(root, 'tools/build.mjs')], {
  stdio: ['ignore', 'ignore', 'inherit'],
})
console.log('Opening its window …')
const program = join(root, 'dist/desktop/korvantix.mjs')
// Files are named from the folder where npm was started, which has gone to the project's since.
const cwd = process.env.INIT_CWD ?? root
const { status } = spawnSync(process.execPath, [program, ...process.argv.slice(2)], {
  stdio: 'inherit',
  cwd,
})
process.exit(status ?? 1)
