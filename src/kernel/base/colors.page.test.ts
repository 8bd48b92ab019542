/*
 * Compares, for each entry of colorNames, what the browser computes for the name with what it
 * computes for the text from colorFromString.
 */
import { expect, test } from 'vitest'
import { colorFromString, colorNames } from './colors'

test('the names of colours mean what they mean in pages', () => {
  const { style } = document.body
  const shown = (css: string) => {
    style.color = css
    return getComputedStyle(document.body).color
  }
  const meant = colorNames.map(name => `${name} ${shown(name)}`)
  expect(colorNames.map(name => `${name} ${shown(colorFromString(name).rgb())}`)).toEqual(meant)
  style.color = ''
})
