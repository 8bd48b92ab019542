import { boxPlots } from './boxPlots'
import { charts } from './charts'
import { codesOf } from './codes'
import { versionsOf } from './families'
import { graphs } from './graphs'
import { laws } from './laws'
import { pies } from './pies'
import { roundSolids } from './roundSolids'
import { solids } from './solids'
import { spaceGraphs } from './spaceGraphs'
import { startRecipes } from './starts'

/** All figures that come with the program, as figure codes. */
export const figures = codesOf({
  ...startRecipes,
  ...versionsOf({
    ...graphs,
    ...laws,
    ...spaceGraphs,
    ...solids,
    ...roundSolids,
    ...charts,
    ...pies,
    ...boxPlots,
  }),
})
