/*
 * Presses a variable's animation on the page's own clock, under fake timers, and checks its pace,
 * its end and that no timer is left running.
 */
import { expect, test, vi } from 'vitest'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { create } from '../../kernel/model/record'
import { CMacroAnimationParVar } from './animations'
import { pressSurMacro } from './press'

// Other tests of buttons have a clock of their own.
test('by the clock of a page, an animation is as fast and as long as its author wants', () => {
  vi.useFakeTimers()
  const { listePr: list, dimf } = new CKorvantixDoc('fig')
  const variableAssociee = create(CVariableBornee, list, { nomCalcul: 'n', valeurMaxi: 100 })
  // From 0 to 100 by 1, a step every 200 milliseconds, and back after two seconds
  const settings = { nombrePointsPourAnimation: 101, frequenceAnimationMacro: 200 }
  const animation = { ...settings, variableAssociee, dureeAnimation: 20 }
  const button = create(CMacroAnimationParVar, list, animation)
  for (const object of [variableAssociee, button]) list.add(object)
  list.positionne(false, dimf)
  pressSurMacro(button)
  // The first tick gives 0, so the 2 ticks within 500 ms lead to 1, the 5 within 1000 to 4 and the
  // 9 within 1900 to 8. The tick at 2200 is the first one past 2000 and puts 0 back.
  const values = [500, 500, 900, 400].map(milliseconds => {
    vi.advanceTimersByTime(milliseconds)
    return variableAssociee.valeur
  })
  expect([values, vi.getTimerCount()]).toEqual([[1, 4, 8, 0], 0])
  vi.useRealTimers()
})
