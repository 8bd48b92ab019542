import { kvxLoad } from '../src/player/kvxLoad'
import { loadTextes } from '../src/player/loadTextes'
import { showResult } from './result'
import { showcase } from './showcase'

// The formulas of the figure are written in the language of the page.
await loadTextes()

const figRef = new URLSearchParams(location.search).get('fig') ?? undefined
const figure = figRef ? { figRef } : { fig: showcase() }
const options = { ...figure, isEditable: false, translatable: true }
kvxLoad('main', { width: 860, height: 600 }, options, showResult)
