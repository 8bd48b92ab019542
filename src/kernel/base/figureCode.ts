const standardAlphabet = 'ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/'

/** Every figure code begins with these characters, the start of the signature. */
export const figureCodeStart = 'S29ydmFu'

/** Whole groups of three bytes, and no more than a call can take. */
const chunk = 3 * 8192

/** Base64; figure codes have "#" in the place of "/". A figure can hold large pictures. */
export function base64Encode(bytes: ArrayLike<number>, standard = false): string {
  const all = bytes instanceof Uint8Array ? bytes : Uint8Array.from(bytes)
  let code = ''
  for (let i = 0; i < all.length; i += chunk)
    code += btoa(String.fromCharCode(...all.subarray(i, i + chunk)))
  return standard ? code : code.replaceAll('/', '#')
}

const sixBits = new Uint8Array(128)
for (let i = 0; i < 64; i++) sixBits[standardAlphabet.charCodeAt(i)] = i
sixBits['#'.charCodeAt(0)] = 63

/**
 * The bytes of a base64 text in either alphabet. Blanks and line breaks, which pages and letters put
 * in, are left out; a damaged text gives bytes that fail to read.
 */
export function base64Decode(written: string): Uint8Array<ArrayBuffer> {
  const text = written.replace(/\s+/g, '')
  const end = text.indexOf('=')
  const length = end === -1 ? text.length : end
  const bytes = new Uint8Array(Math.floor((length * 3) / 4))
  let at = 0
  for (let i = 0; i < length; i += 4) {
    let group = 0
    for (let j = 0; j < 4; j++)
      group = (group << 6) | (i + j < length ? (sixBits[text.charCodeAt(i + j)] ?? 0) : 0)
    // Bytes past the end fall off the array.
    bytes[at++] = group >> 16
    bytes[at++] = (group >> 8) & 255
    bytes[at++] = group & 255
  }
  return bytes
}
