import { WindowSize } from '../base/values'

/** The markers of a JPEG file behind which its size stands. */
const isFrame = (marker: number) =>
  marker >= 0xc0 && marker <= 0xcf && ![0xc4, 0xc8, 0xcc].includes(marker)

/** The size in pixels that a PNG, GIF or JPEG file gives its picture; 0 by 0 for other bytes. */
export function pictureSize(bytes: Uint8Array): WindowSize {
  const view = new DataView(bytes.buffer, bytes.byteOffset, bytes.byteLength)
  const size = (width: number, height: number) => new WindowSize(width, height)
  try {
    if (view.getUint32(0) === 0x89504e47) return size(view.getUint32(16), view.getUint32(20))
    if (view.getUint32(0) === 0x47494638)
      return size(view.getUint16(6, true), view.getUint16(8, true))
    if (view.getUint16(0) !== 0xffd8) return size(0, 0)
    let at = 2
    while (!isFrame(view.getUint8(at + 1))) at += 2 + view.getUint16(at + 2)
    return size(view.getUint16(at + 7), view.getUint16(at + 5))
  } catch {
    return size(0, 0)
  }
}
