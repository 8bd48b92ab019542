/** What every object tells about itself. Each file has the rows of a family of classes. */
import './describe/calculations'
import './describe/circles'
import './describe/functions'
import './describe/lines'
import './describe/loci'
import './describe/macros'
import './describe/marks'
import './describe/matrices'
import './describe/measures'
import './describe/points'
import './describe/surfaces'
import './describe/tests'
import './describe/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { infoHist as longInfo, info as shortInfo } from './describe/infoHist'
import { directed, spelt } from './sentence'

export { compHist } from './describe/details'
export { absence } from './describe/infoHist'

/** All that an object tells of itself, as the user's language writes it. */
export const infoHist = (object: CElementBase): string => directed(spelt(longInfo(object)))

/** The same in short, for lists of objects. */
export const info = (object: CElementBase): string => directed(spelt(shortInfo(object)))
