// A random user at the editor: `npm run soak` for ten minutes, `npm run soak 3m`, `npm run soak 17` for a seed.
import { spawnSync } from 'node:child_process'
import { installPackages, unfitForTests } from './install.mjs'

installPackages(unfitForTests)
const [asked = '10m'] = process.argv.slice(2)
const { status } = spawnSync(
  process.execPath,
  ['node_modules/vitest/vitest.mjs', 'run', 'src/editor/soak'],
  { stdio: 'inherit', env: { ...process.env, VITE_SOAK: asked } },
)
process.exit(status ?? 1)
