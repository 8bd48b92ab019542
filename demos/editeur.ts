import { kvxLoad } from '../src/player/kvxLoad'
import { loadTextes } from '../src/player/loadTextes'
import { showResult } from './result'
import { showcase } from './showcase'

// The formulas of the figure are written in the language of the page.
await loadTextes()

kvxLoad('main', { width: 1100, height: 680 }, { fig: showcase() }, showResult)
