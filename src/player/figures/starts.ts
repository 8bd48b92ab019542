/*
 * Gathers the frames and basic figures under the names by which they are asked for, some under
 * two, and turns their recipes into codes.
 */
import { basicFigures } from './basic'
import { codesOf, type Recipes } from './codes'
import { frameFigures } from './frames'

const { empty, withUnit, orthonormal, free } = frameFigures

const frames = {
  figVide: () => empty(),
  figVideUnite: () => withUnit(),
  figRepOrthonorm: () => orthonormal('degree', { vectors: true }),
  figRepModif: () => free('radian', { grid: 'dots' }),
  figRepModifVect: () => free('radian', { vectors: true, grid: 'dots' }),
  repQuad: () => orthonormal('degree', { grid: 'lines' }),
}

/**
 * Basic figures are numbered from `fig0` by their position in `basicFigures`: one put in between
 * would rename all that follow it.
 */
export const startRecipes: Recipes = {
  ...frames,
  ...Object.fromEntries(Object.values(basicFigures).map((recipe, n) => [`fig${n}`, recipe])),
  // Other names
  empty: frames.figVide,
  unity: frames.figVideUnite,
  orthoDeg: frames.figRepOrthonorm,
  orthoRad: frames.figRepModif,
  orthoVect: frames.figRepModifVect,
}

/** Frames and basic figures: they come with the player, while all others are fetched. */
export const starts = codesOf(startRecipes)
