/** Codes that tell node kinds apart, one bit each, so that printers test unions of them. */
export const NodeCodes = {
  natAppelFonction: 1,
  natAppelFonctionInterne: 2,
  natAppelFonctionInterneNVar: 4,
  natAppelFonctionNVar: 8,
  natConstante: 16,
  natConstantei: 32,
  natFonction: 64,
  natFonction2Var: 128,
  natFonction3Var: 256,
  natIntegraleDansFormule: 512,
  natMoinsUnaire: 1024,
  natOperation: 2048,
  natPuissance: 8192,
  natResultatValeur: 16384,
  natResultatValeurComplexe: 32768,
  natSommeDansFormule: 2 ** 16,
  natProduitDansFormule: 2 ** 17,
  natVariableFormelle: 2 ** 18,
  natTermMat: 2 ** 21,
} as const

/** Most work that one evaluation may do, see `initialiseNombreIterations` of the list. */
export const nombreMaxiIterations = 200_000
/** Most objects that buttons and scripts can bring a figure to. */
export const nombreMaxObj = 250_000
export const nombreSubdivisionsPourSimpson = 200
export const nombreMaxParentheses = 64

/** Codes of the operators of two operands, stored in figures. */
export const Operators = {
  Plus: 0,
  Moin: 1,
  Mult: 2,
  Divi: 3,
  Inf: 4,
  Sup: 5,
  InfOuEgal: 6,
  SupOuEgal: 7,
  Egalite: 8,
  Diff: 9,
  And: 10,
  Or: 11,
} as const

const texts = ['+', '-', '*', '/', '<', '>', '<=', '>=', '=', '<>', '&', '|']
const latex = [
  ...['+', '-', '*', '/', '<', '>'],
  ...['\\le ', '\\ge ', '=', '\\ne ', '\\,\\&', '\\,|'],
]

/** Comparisons and the logical operators. */
export const estTest = (code: number): boolean => code >= Operators.Inf && code <= Operators.Or
export const chaineOperateur = (code: number): string => texts[code] ?? ''
export const chaineOperateurLatex = (code: number): string => latex[code] ?? ''
