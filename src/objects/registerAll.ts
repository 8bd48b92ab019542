/*
 * Gathers the classes of all parts of the program into one table by name and, as a side effect of
 * being imported, hands the kernel a function that creates objects from it. The kernel so needs no
 * import of these classes.
 */
import { calculationClasses } from '../calculation/classes'
import { CElementGenerique } from '../kernel/figure/CElementGenerique'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { installHooks } from '../kernel/hooks'
import { CElementBase } from '../kernel/model/CElementBase'
import { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { COb } from '../kernel/model/COb'
import { displayClasses } from './display/classes'
import { geometryClasses } from './geometry/classes'
import { macroClasses } from './macros/classes'
import { textClasses } from './texts/classes'

interface ObjectClass {
  new (list: CListeObjets): COb
  readonly className: string
}

const classes: readonly ObjectClass[] = [
  CElementBase,
  CElementGraphique,
  CElementGenerique,
  CImplementationProto,
  ...calculationClasses,
  ...geometryClasses,
  ...displayClasses,
  ...textClasses,
  ...macroClasses,
]

/** Names that some streams have for classes of another name. */
const secondNames: Record<string, string> = {
  CAppelFonctionBase: 'CAppelFonction',
  CAppelFonctionComplexeBase: 'CAppelFonctionComplexe',
  CCalculBase: 'CCalcul',
  CConstanteBase: 'CConstante',
  COperationBase: 'COperation',
  // Stand-ins for what a construction is to be given
  CLieuDeBase: 'CLieuDePoints',
  CTransformation: 'CSymetrieCentrale',
}

/** The classes of the object model by the names that streams have for them. */
export const classRegistry: ReadonlyMap<string, ObjectClass> = (() => {
  // Two classes with the same `className` would not both fit: the later one in the list replaces
  // the earlier.
  const byName = new Map(classes.map(type => [type.className, type]))
  // A class with a second name comes up twice in `values()`, so whoever goes through the registry
  // meets `CCalcul` again under `CCalculBase`.
  for (const [name, className] of Object.entries(secondNames))
    byName.set(name, byName.get(className) as ObjectClass)
  return byName
})()

/**
 * An unknown name is logged and answered with null, not thrown, so the caller has to handle null.
 */
export function createByClassName(className: string, list: CListeObjets): COb | null {
  const type = classRegistry.get(className)
  if (type !== undefined) return new type(list)
  console.error(new Error(`${className} n’est pas un objet connu dans korvantix`))
  return null
}

installHooks({ createByClassName })
