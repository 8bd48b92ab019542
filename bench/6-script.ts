/*
 * Compares 5,000 points in one figure with ten figures of 500; a ratio above 2 is marked.
 */
import { compareInPage } from './inPage'

await compareInPage(
  'a program makes 5,000 points in one figure / in ten figures',
  '/bench/page/script.ts',
  2,
)
