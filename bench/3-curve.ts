/*
 * Has compareInPage measure drawing a curve, and waits for it.
 */
import { compareInPage } from './inPage'

await compareInPage(
  'a curve of 5,000 samples / computed and written by hand',
  '/bench/page/curve.ts',
  3,
)
