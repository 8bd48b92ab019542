/** Programs that draw figures, each in both languages, and the figures they begin with. */
export const programs = {
  arbre: ['Un arbre', 'figVide'],
  spirale: ['Une spirale de carrés', 'figVide'],
  des: ['Deux dés et leur histogramme', 'figVide'],
  horloge: ['Une horloge', 'figVide'],
  allumettes: ['Un jeu : la dernière allumette', 'figVide'],
  tangente: ['Une tangente', 'figRepOrthonorm'],
  triangles: ['Des triangles emboîtés', 'figVide'],
  euler: ['Les centres d’un triangle', 'figVide'],
  tables: ['Les tables sur un cercle', 'figVide'],
  hasard: ['Pi par le hasard', 'figVide'],
} as const

/**
 * Follows the table's keys: a new entry needs a `.js` and a `.py` file of the same name.
 */
export type ProgramName = keyof typeof programs

/**
 * Maps each path to a function that loads the file; `?raw` gives its text instead of running it.
 */
const codes = import.meta.glob<string>('./programs/*', { query: '?raw', import: 'default' })

/**
 * `codeOf('des', 'py')` calls the loader of `./programs/des.py`.
 */
export const codeOf = (name: ProgramName, extension: 'js' | 'py'): Promise<string> =>
  codes[`./programs/${name}.${extension}`]()
