/*
 * Checks the coder against Node's Buffer as an independent reference, and the decoder by bringing
 * the same bytes back from both alphabets.
 */
import { expect, test } from 'vitest'
import { base64Decode, base64Encode } from './figureCode'

test('bytes of any number become text and come back, in both alphabets', () => {
  const bytes = Uint8Array.from({ length: 60_000 }, (_, i) => (i * 151) ^ (i >> 3))
  // Lengths 0 to 3 meet every padding; 60,000 needs three chunks of 24,576 bytes.
  for (const length of [0, 1, 2, 3, 60_000]) {
    const some = bytes.subarray(0, length)
    const standard = Buffer.from(some).toString('base64')
    expect(base64Encode(some, true)).toBe(standard)
    expect(base64Encode(some)).toBe(standard.replaceAll('/', '#'))
    for (const text of [standard, base64Encode(some)]) expect(base64Decode(text)).toEqual(some)
  }
  expect(base64Encode([0xfb, 0xff])).toBe('+#8=')
  expect(base64Decode('\n +#\r\n8=\n')).toEqual(Uint8Array.of(0xfb, 0xff))
})
