/*
 * Gathers the constructions of the sibling modules into one flat list. Modules imported as
 * namespaces contribute every value they export, so a new construction there joins the list by
 * itself, while sliders, axis ends and smooth curves are spread in by name.
 */
import type { CElementBase } from '../../kernel/model/CElementBase'
import { axisEnds } from './axes'
import type { Construction, Results } from './construction'
import * as curves from './curves'
import * as equations from './equations'
import * as graduations from './graduations'
import {
  equerreTranslatable,
  rapporteurCirculaireTranslatable,
  rapporteurTranslatable,
  regleGraduee,
} from './instruments'
import * as measures from './measures'
import * as polygons from './polygons'
import * as polynomials from './polynomials'
import * as rings from './rings'
import { curseurs } from './sliders'
import { courbesAvecTgte } from './smoothCurves'

export type AnyConstruction = Construction<readonly CElementBase[], Results>

const instruments = {
  rapporteurTranslatable,
  rapporteurCirculaireTranslatable,
  equerreTranslatable,
  regle: regleGraduee(),
}
/**
 * A later spread replaces an earlier entry of the same name, so an export name used in two of
 * these modules would silently lose one construction.
 */
const families = { ...polygons, ...measures, ...graduations, ...instruments, ...curves }
const formulas = { ...polynomials, ...rings, ...equations }

/** For tests: all constructions that come with the program. */
export const constructions: readonly AnyConstruction[] = [
  ...Object.values(families),
  ...Object.values(formulas),
  ...Object.values(axisEnds.x),
  ...Object.values(axisEnds.y),
  ...curseurs,
  ...courbesAvecTgte,
]
