import type { Recipe } from './Recipe'

/** Names with the figures that they stand for. */
export type Recipes = Readonly<Record<string, () => Recipe>>

/** Figure codes by name, which nobody can change. Each figure is built when it is first asked for. */
export function codesOf(recipes: Recipes): Readonly<Record<string, string>> {
  const built = new Map<() => Recipe, string>()
  const build = (recipe: () => Recipe) => {
    const figure = recipe()
    // It is the same figure whatever the language of the page.
    figure.doc.language = 'fr'
    const code = figure.code()
    built.set(recipe, code)
    return code
  }
  const codes: Record<string, string> = Object.create(null)
  for (const [name, recipe] of Object.entries(recipes))
    Object.defineProperty(codes, name, {
      enumerable: true,
      get: () => built.get(recipe) ?? build(recipe),
    })
  return Object.freeze(codes)
}
