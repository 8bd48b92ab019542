import { inPage } from './inPage'
import { ratio } from './measure'

const times = await inPage<{ figure: number; hand: number }>('/bench/page/drag.ts')
if (times !== null)
  ratio('1,000 objects follow a point / attributes written by hand', times.figure, times.hand, 1.5)
