import type { TextKey } from '../kernel/base/texts'
import { capt, captNom } from './capture'
import { arcs, cerOA, cerOAB, cerOR } from './circleTools'
import { gomme, nommer, rideau, sup } from './editTools'
import {
  demiDt,
  dtAB,
  dtBis,
  dtHor,
  dtMed,
  dtPar,
  dtParCoef,
  dtParEq,
  dtPer,
  dtVer,
  seg,
  vect,
} from './lineTools'
import { centreCercle, centreGrav, milieu, ptLib, ptLie } from './pointTools'
import { ligneBrisee, polygone } from './polygonTools'
import type { Tool } from './Tool'

/** The groups of the tool bar, in order; each shows the tool used last. */
export const bars: readonly { readonly name: TextKey; readonly tools: readonly Tool[] }[] = [
  { name: 'Points', tools: [ptLib, ptLie, milieu, centreGrav, centreCercle] },
  { name: 'Droites', tools: [dtAB, dtPar, dtPer, dtBis, dtMed, dtHor, dtVer, dtParCoef, dtParEq] },
  { name: 'Segments', tools: [seg, demiDt, vect] },
  { name: 'Cercles', tools: [cerOA, cerOR, cerOAB, ...arcs] },
  { name: 'Polys', tools: [polygone, ligneBrisee] },
]

/** The tools that are always at hand. */
export const topTools: readonly Tool[] = [capt, captNom, nommer, gomme, rideau, sup]

const all = [...topTools, ...bars.flatMap(bar => bar.tools)]

export const toolByName: ReadonlyMap<string, Tool> = new Map(all.map(tool => [tool.name, tool]))
