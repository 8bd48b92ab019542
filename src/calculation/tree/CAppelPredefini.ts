import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import { CCb } from './CCb'
import type { FunctionName } from './functionTable'

/** Stored places of the functions of complex formulas count from here. */
const firstComplexCode = 64

/** The call of a built-in function. */
export abstract class CAppelPredefini<F extends FunctionName = FunctionName> extends CCb {
  static override readonly record = fields<CAppelPredefini>(f => [
    f.custom({
      name: 'opef',
      read(node, stream) {
        const code = node.codeActuel(stream.readByte())
        const { real, complex } = node.functions
        node.complexe = code >= firstComplexCode
        const name = node.complexe ? complex[code - firstComplexCode] : real[code]
        // A figure is a stranger's: one byte of it must not name what is no function.
        if (name === undefined) throw new Error(`no function ${code}`)
        node.opef = name
      },
      write({ opef, complexe, functions }, stream) {
        const code = complexe
          ? firstComplexCode + functions.complex.indexOf(opef)
          : functions.real.indexOf(opef)
        stream.writeByte(code)
      },
      copy(from, to) {
        to.opef = from.opef
        to.complexe = from.complexe
      },
    }),
  ])

  opef: F
  /** As complex formulas know it. */
  complexe: boolean

  constructor(list: CListeObjets, opef: F, complexe: boolean) {
    super(list)
    this.opef = opef
    this.complexe = complexe
  }

  /** All of its kind. */
  protected abstract get functions(): Record<'real' | 'complex', readonly F[]>

  /** What a stored code has come to be. */
  protected codeActuel(code: number): number {
    return code
  }

  protected get nomFonction(): string {
    return this.listeProprietaire.texts[this.opef] ?? ''
  }
}
