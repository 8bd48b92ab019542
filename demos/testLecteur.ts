import { loadScript } from '../src/kernel/base/dom'
import type { kvxLoad as Loader } from '../src/player/kvxLoad'
import { showError } from './result'
import { small } from './small'

declare const kvxLoad: typeof Loader

// The script of `npm run build`, which gives the page its loader.
loadScript(new URL('../dist/korvantix.classic.js', location.href).href)
  .then(() =>
    kvxLoad('kvxPlayer', { width: 400, height: 300 }, { isEditable: false, fig: small() }),
  )
  .catch(showError)
