/*
 * Has compareInPage measure dragging, and waits until it has finished.
 */
import { compareInPage } from './inPage'

await compareInPage(
  '1,000 objects follow a point / attributes written by hand',
  '/bench/page/drag.ts',
  1.5,
)
