/*
 * Checks that reading an address drops unlisted names, and also a listed one with an unusable
 * value, dys=1.
 */
import { expect, test } from 'vitest'
import { readAddress } from './address'

test('an address can set what the editor writes into one, and nothing else', () => {
  const strange = 'typesetterBase=http://other&pythonCode=x&isEditable=false&__proto__=1&dys=1'
  expect(readAddress(`#${strange}&useLens=true&level=2&fig=S29y#b+c`)).toEqual({
    useLens: true,
    level: '2',
    fig: 'S29y#b+c',
  })
})
