import { installPackages, root } from './install.mjs'

installPackages()
const { build } = await import('vite')
await build({ root })
