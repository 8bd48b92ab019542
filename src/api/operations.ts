import { curveOperations } from './operations/curves'
import { eventOperations } from './operations/events'
import { figureOperations } from './operations/figure'
import { lineOperations } from './operations/lines'
import { lookOperations } from './operations/looks'
import { numberOperations } from './operations/numbers'
import { pointOperations } from './operations/points'
import { textOperations } from './operations/texts'
import { transformationOperations } from './operations/transformations'

/**
 * All that scripts can do with a figure that is there. Names have effects: `get…` records no step of undo,
 * and the tool in use leaves what it has begun before `delete…` and `reclass…`.
 */
export const operations = {
  ...figureOperations,
  ...pointOperations,
  ...lineOperations,
  ...curveOperations,
  ...transformationOperations,
  ...textOperations,
  ...numberOperations,
  ...lookOperations,
  ...eventOperations,
}
