import { ajouteConstantePi } from '../../calculation/objects/CCalcul'
import { uniteDegre, uniteRadian } from '../../kernel/base/constants'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import '../../objects/registerAll'
import { Builder } from './Builder'

/** Builds a figure of its own. */
export class Recipe extends Builder {
  readonly doc: CKorvantixDoc

  constructor(angles: 'degree' | 'radian' = 'degree') {
    const doc = new CKorvantixDoc('')
    super(doc.listePr)
    this.doc = doc
    this.list.uniteAngle = angles === 'degree' ? uniteDegre : uniteRadian
    ajouteConstantePi(this.list)
  }

  code(): string {
    return this.doc.getBase64Code()
  }
}
