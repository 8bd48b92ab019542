import type { CVariableBornee } from '../calculation/objects/CVariableBornee'
import type { CAffLiePt } from '../objects/texts/CAffLiePt'
import type { CElementBase } from './model/CElementBase'
import type { CElementGraphique } from './model/CElementGraphique'
import type { CListeObjets } from './model/CListeObjets'
import type { COb } from './model/COb'

/**
 * What the kernel needs of the floors above it. Each of them fills its slots once, when it is
 * loaded; a slot still empty names the module that was forgotten.
 */
export interface Hooks {
  /** An empty object of a named class, ready for its `read`; null for a name no class bears. */
  createByClassName(className: string, list: CListeObjets): COb | null
  /**
   * Opens the editor's dialog for a variable, with which all follows that depends on it. False where
   * no editor shows the figure.
   */
  editVariable(variable: CVariableBornee): boolean
  /** A text can be seen now in a figure that is shown smaller than it was made. */
  textAppears(text: CAffLiePt): void
  /** Such a text has become wider. */
  textGrows(text: CAffLiePt): void
  /** Objects have been drawn anew in a figure that is shown smaller than it was made. */
  figureChanges(list: CListeObjets, objects: Iterable<CElementBase>): void
  /** Panels of variables are about to be placed anew: there may be more of them, or fewer. */
  panelsChange(list: CListeObjets): void
  /** A script calls a method of an object as it would the operation of that name: `a.setColor('red')`. */
  callOperation(name: string, object: CElementGraphique, ...given: unknown[]): void
}

function absent(module: string) {
  return (): never => {
    throw new Error(`${module} must be loaded before figures are used`)
  }
}

export const hooks: Hooks = {
  createByClassName: absent('objects/registerAll'),
  editVariable: () => false,
  textAppears: () => {},
  textGrows: () => {},
  figureChanges: () => {},
  panelsChange: () => {},
  callOperation: absent('api/install'),
}

export function installHooks(part: Partial<Hooks>): void {
  Object.assign(hooks, part)
}
