import { basicFigures } from './basic'
import { frameFigures } from './frames'
import type { Recipe } from './Recipe'

const { empty, withUnit, orthonormal, free } = frameFigures

const recipes: Record<string, () => Recipe> = {
  figVide: () => empty(),
  figVideUnite: () => withUnit(),
  figRepOrthonorm: () => orthonormal('degree', { vectors: true }),
  figRepModif: () => free('radian', { grid: 'dots' }),
  figRepModifVect: () => free('radian', { vectors: true, grid: 'dots' }),
  repQuad: () => orthonormal('degree', { grid: 'lines' }),
}
Object.values(basicFigures).forEach((recipe, n) => {
  recipes[`fig${n}`] = recipe
})

const otherNames = {
  empty: 'figVide',
  unity: 'figVideUnite',
  orthoDeg: 'figRepOrthonorm',
  orthoRad: 'figRepModif',
  orthoVect: 'figRepModifVect',
}

/** The figures that come with the program, as figure codes; each is built when first asked for. */
export const figures: Readonly<Record<string, string>> = (() => {
  const codes: Record<string, string> = Object.create(null)
  const define = (name: string, recipe: () => Recipe) => {
    let code: string | undefined
    Object.defineProperty(codes, name, {
      enumerable: true,
      get() {
        if (code === undefined) {
          const figure = recipe()
          // It is the same figure whatever the language of the page.
          figure.doc.language = 'fr'
          code = figure.code()
        }
        return code
      },
    })
  }
  for (const [name, recipe] of Object.entries(recipes)) define(name, recipe)
  for (const [name, other] of Object.entries(otherNames)) define(name, recipes[other])
  return Object.freeze(codes)
})()
