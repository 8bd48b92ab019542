/*
 * Starts kvxLoad on "main" with Python loading, zooming by the wheel and four figure choices, and
 * lets showResult tell how the load ended.
 */
import { kvxLoad } from '../src/player/kvxLoad'
import { showResult } from './result'

const commandsFigs = [
  { name: 'Repère orthonormé (degré)', figRef: 'figRepOrthonorm' },
  { name: 'Figure sans repère avec longueur unité', figRef: 'figVideUnite' },
  { name: 'Figure sans repère et sans longueur unité', figRef: 'figVide' },
  { name: 'Repère modifiable (radian)', figRef: 'figRepModif' },
]
const options = { loadPython: true, language: 'fr', local: true, zoomOnWheel: true, commandsFigs }
kvxLoad('main', {}, options, showResult)
