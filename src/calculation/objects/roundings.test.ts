import { expect, test } from 'vitest'
import { WindowSize } from '../../kernel/base/values'
import { Recipe } from '../../player/figures/Recipe'
import { isLeftByRounding } from './roundings'

test('what rounding leaves of 0 is told from a small quantity, also through other values', () => {
  const r = new Recipe('degree')
  r.calculation('power', '230*16*cos(90)')
  r.calculation('photon', '6.626*10^(-34)*3*10^8/(121.6*10^(-9))')
  r.calculation('v0', '10^(-20)')
  for (let k = 1; k < 2000; k++) r.calculation(`v${k}`, `v${k - 1}*1.001`)
  const rests = ['230*16*cos(90)', '3600*power', '(0.1+0.2-0.3)*1.19', '19.99*1.2-23.988']
  const small = ['photon/2', '1.2*10^(-15)*56^(1/3)', '1-0.99999999', 'v1999']
  const values = [...rests, ...small].map((formula, i) => r.calculation(`value${i}`, formula))
  r.list.positionneFull(false, new WindowSize(900, 700))
  expect(values.map(isLeftByRounding)).toEqual([
    ...rests.map(() => true),
    ...small.map(() => false),
  ])
})
