import { createHtmlElement } from '../kernel/base/dom'
import { getNatImage } from '../kernel/base/stream'
import type { WindowSize } from '../kernel/base/values'
import type { CImage } from '../objects/texts/CImage'

/** How the files of each kind begin. */
const kinds = {
  png: [0x89, 0x50, 0x4e, 0x47],
  gif: [0x47, 0x49, 0x46, 0x38],
  jpeg: [0xff, 0xd8, 0xff],
}

export const isPictureName = (name: string): boolean => /\.(png|jpe?g|gif)$/i.test(name)

export type PictureData = Pick<CImage, 'image' | 'natImage' | 'width' | 'height'>

/** A picture drawn anew, in its own kind of file. */
async function resized(source: ImageBitmap, width: number, height: number, type: string) {
  const canvas = createHtmlElement('canvas', { width, height })
  const context = canvas.getContext('2d') as CanvasRenderingContext2D
  context.imageSmoothingQuality = 'high'
  context.drawImage(source, 0, 0, width, height)
  const blob = await new Promise<Blob | null>(done => canvas.toBlob(done, type, 0.9))
  if (blob === null) throw new Error(`No picture of ${width}×${height}`)
  return blob.arrayBuffer()
}

/**
 * Reads what a figure stores of a picture; fails for a file that is none, whatever its name says. A
 * photograph has many more pixels than the figure ever shows, and each step of the history would hold
 * them all: it is stored with twice those of the window.
 */
export async function readPicture(file: File, window: WindowSize): Promise<PictureData> {
  const image = new Uint8Array(await file.arrayBuffer())
  const begins = ([, start]: readonly [string, number[]]) => start.every((x, i) => image[i] === x)
  const [kind] = Object.entries(kinds).find(begins) ?? []
  if (kind === undefined || !isPictureName(file.name)) throw new Error(`${file.name} is no picture`)
  const natImage = getNatImage(kind)
  const type = `image/${kind}`
  const bitmap = await createImageBitmap(new Blob([image], { type }))
  const scale = Math.min(1, (2 * window.x) / bitmap.width, (2 * window.y) / bitmap.height)
  // A redrawn GIF would no longer move.
  if (scale === 1 || kind === 'gif')
    return { image, natImage, width: bitmap.width, height: bitmap.height }
  const [width, height] = [bitmap.width, bitmap.height].map(size => Math.ceil(scale * size))
  const smaller = new Uint8Array(await resized(bitmap, width, height, type))
  return { image: smaller, natImage, width, height }
}

/** The `largeur` that a new picture begins with: its own, or what leaves half of the window free. */
export function firstWidth(
  { width, height }: Pick<CImage, 'width' | 'height'>,
  window: WindowSize,
): number {
  const most = Math.round(Math.min(window.x / 2, (window.y * 0.75 * width) / height))
  return width > most ? -most : 0
}
