/*
 * Times a parsed formula against the same expression written in TypeScript, over equal numbers of
 * calls.
 */
import { CalcParser } from '../src/calculation/language/CalcParser'
import { setBaseTexts } from '../src/kernel/base/texts'
import { CListeObjets } from '../src/kernel/model/CListeObjets'
import fr from '../src/texts/base/fr'
import { ratio, timeOf } from './measure'

setBaseTexts(fr)
const text = 'x^2*sin(x)+3*x-1/(x+2)'
const formula = CalcParser.parse(text, new CListeObjets('radian'), ['x']).evaluateur
const byHand = (x: number) => x ** 2 * Math.sin(x) + 3 * x - 1 / (x + 2)

let x = 0
let sum = 0
const values = [0]
const calls = 200_000
const handTime = timeOf(() => {
  // x stays from 0 to below 10, so x + 2 is never zero.
  x = (x + 0.01) % 10
  sum += byHand(x)
}, calls)
const formulaTime = timeOf(() => {
  x = (x + 0.01) % 10
  values[0] = x
  sum += formula(false, values)
}, calls)
// Using the sum also keeps the engine from dropping the calculations as unneeded.
if (Number.isNaN(sum)) throw new Error('the bench computed nothing')
ratio(`formula ${text} / written by hand`, formulaTime, handTime, 3)
