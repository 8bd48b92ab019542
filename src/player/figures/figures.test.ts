import { expect, test } from 'vitest'
import { base64Decode } from '../../kernel/base/figureCode'
import { ObjectNatures } from '../../kernel/base/kinds'
import { BinaryInputStream } from '../../kernel/base/stream'
import { WindowSize } from '../../kernel/base/values'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CPt } from '../../objects/geometry/points'
import { figures } from './figures'

test.each(Object.keys(figures))('%s is complete and can be seen in a small window', name => {
  const doc = new CKorvantixDoc('')
  doc.read(new BinaryInputStream(base64Decode(figures[name])))
  const { listePr: list } = doc
  list.positionneFull(false, new WindowSize(600, 400))
  const outside = list.col.filter(
    object =>
      !object.existe ||
      (object.estDeNature(ObjectNatures.NTtPoint) && !(object as CPt).dansFenetre),
  )
  expect(outside.map(({ className }) => className)).toEqual([])
})
