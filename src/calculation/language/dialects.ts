import {
  CProduitDansFormule,
  CProduitMatDansForm,
  CSommeDansFormule,
  CSommeMatDansForm,
} from '../tree/bound'
import {
  CAppelFonction,
  CAppelFonctionComplexe,
  CAppelFonctionComplexeNVar,
  CAppelFonctionNVar,
} from '../tree/calls'
import { CResultatValeur, CResultatValeurComplexe } from '../tree/references'
import { complexNames, type NameRules, realNames } from './names'

/** What differs between the kinds of formulas. */
export interface Dialect {
  readonly names: NameRules
  readonly reference: typeof CResultatValeur
  readonly call: typeof CAppelFonction
  readonly callNVar: typeof CAppelFonctionNVar
  readonly sum: typeof CSommeDansFormule
  readonly product: typeof CProduitDansFormule
  /** A matrix may stand for itself, not only for one of its terms. */
  readonly matrices: boolean
}

export const realDialect: Dialect = {
  names: realNames,
  reference: CResultatValeur,
  call: CAppelFonction,
  callNVar: CAppelFonctionNVar,
  sum: CSommeDansFormule,
  product: CProduitDansFormule,
  matrices: false,
}

export const complexDialect: Dialect = {
  ...realDialect,
  names: complexNames,
  reference: CResultatValeurComplexe,
  call: CAppelFonctionComplexe,
  callNVar: CAppelFonctionComplexeNVar,
}

export const matrixDialect: Dialect = {
  ...realDialect,
  sum: CSommeMatDansForm,
  product: CProduitMatDansForm,
  matrices: true,
}

/** How a part of a formula is read: checker and parser ask the same rules for it. */
export interface Scope {
  readonly dialect: Dialect
  /** Names of the variables, the innermost last. */
  readonly names: readonly string[] | null
}

/** Integrals have four arguments, sums and products five. */
const realWithin = ({ dialect }: Scope, arity: number) => arity === 4 && dialect.names.complex

/** Of the first argument of an integral or a sum, which may use the variable named second. */
export function bodyScope(scope: Scope, arity: number, variable: string): Scope {
  // An integral in a complex formula is that of a real formula in its variable alone.
  if (realWithin(scope, arity)) return { dialect: realDialect, names: [variable] }
  return { ...scope, names: [...(scope.names ?? []), variable] }
}

/** Of the arguments after the variable. */
export function boundsScope(scope: Scope, arity: number): Scope {
  return realWithin(scope, arity) ? { ...scope, names: null } : scope
}

/** Of the row and the column of a term of a matrix: real numbers even in complex formulas. */
export function indexScope(scope: Scope): Scope {
  return scope.dialect.names.complex ? { dialect: realDialect, names: null } : scope
}
