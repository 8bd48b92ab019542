import { kvxLoad } from '../src/player/kvxLoad'
import { loadTextes } from '../src/player/loadTextes'
import { showcase } from './showcase'

// The formulas of the figure are written in the language of the page.
await loadTextes()

const app = await kvxLoad('main', { width: 1100, height: 680 }, { fig: showcase() })
console.log('chargement ok, app :', app)
