import type { CElementBase } from '../../kernel/model/CElementBase'
import { axisEnds } from './axes'
import type { Construction, Results } from './construction'
import * as curves from './curves'
import * as equations from './equations'
import * as graduations from './graduations'
import * as instruments from './instruments'
import * as measures from './measures'
import * as polygons from './polygons'
import * as polynomials from './polynomials'
import * as rings from './rings'
import { curseurs } from './sliders'
import { courbesAvecTgte } from './smoothCurves'

export type AnyConstruction = Construction<readonly CElementBase[], Results>

const families = { ...polygons, ...measures, ...graduations, ...instruments, ...curves }
const formulas = { ...polynomials, ...rings, ...equations }

/** All constructions that come with the program. */
export const constructions: readonly AnyConstruction[] = [
  ...Object.values(families),
  ...Object.values(formulas),
  ...Object.values(axisEnds.x),
  ...Object.values(axisEnds.y),
  ...curseurs,
  ...courbesAvecTgte,
]

const byName = new Map(constructions.map(one => [one.name, one]))
// They have a second name for new figures.
for (const { label, both } of [axisEnds.x, axisEnds.y])
  for (const one of [label, both]) byName.set(`${one.name}0`, one)

/** The construction that stored names, scripts and dialogs call so; null for a name that none has. */
export const constructionByName = (name: string): AnyConstruction | null => byName.get(name) ?? null
