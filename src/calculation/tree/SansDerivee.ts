import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { CCb } from './CCb'
import { Operators } from './codes'
import { CConstante } from './leaves'
import { COperation } from './operators'

/**
 * Stands where a formula has no derivative: 1/0, which never has a value. It counts as depending on
 * every variable, so that no further derivative leaves it out as a constant.
 */
export class SansDerivee extends COperation {
  constructor(list: CListeObjets) {
    super(list, Operators.Divi, new CConstante(list, 1), new CConstante(list, 0))
  }

  override avecOperandes(): CCb {
    return this
  }

  override dependDeVariable(): boolean {
    return true
  }
}
