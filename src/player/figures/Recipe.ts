import { ajouteConstantePi } from '../../calculation/objects/CCalcul'
import { uniteDegre, uniteRadian } from '../../kernel/base/constants'
import { WindowSize } from '../../kernel/base/values'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import '../../objects/registerAll'
import { Builder } from '../../objects/Builder'

/** What the figures that come with the program are made for. */
export const pageSize = new WindowSize(600, 400)

/** Builds a figure of its own. Nothing in it has a place before `list.positionne`, or a page, computes it. */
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
