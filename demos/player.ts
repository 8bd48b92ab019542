import { kvxLoad } from '../src/player/kvxLoad'
import { loadTextes } from '../src/player/loadTextes'
import { showcase } from './showcase'

// The formulas of the figure are written in the language of the page.
await loadTextes()

const figRef = new URLSearchParams(location.search).get('fig') ?? undefined
const figure = figRef ? { figRef } : { fig: showcase() }
const size = { width: 860, height: 600 }
const options = { ...figure, isEditable: false, translatable: true } as const

kvxLoad('main', size, options, (error, app) => {
  if (error) alert(error)
  else console.log('chargement ok, app :', app)
})
