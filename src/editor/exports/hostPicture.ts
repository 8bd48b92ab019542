import { dataUrl } from '../../kernel/base/dom'
import type { KvxApp } from '../KvxApp'
import { getOdg } from './odg'
import { pictureSvg, raster } from './picture'

export type PictureType = 'png' | 'jpeg' | 'svg' | 'odg'

export interface PictureOptions {
  /** Scale of the drawing, lines and texts with it. */
  readonly coefMult?: number
  /** Scale of the finished picture. */
  readonly coef?: number
  /** What a host page gets of a PNG or JPEG: its data alone, an address that holds it, or a file. */
  readonly format?: 'base64' | 'dataUrl' | 'blob'
}

/** The figure as a host page wants it, as far as the frame of exports shows it. */
export async function hostPicture(
  { doc, frame }: KvxApp,
  type: PictureType,
  { coefMult = 1, coef = 1, format = 'base64' }: PictureOptions,
): Promise<Blob | string> {
  const { x, y } = frame.size
  const svg = await pictureSvg(doc, { x, y }, coefMult, { withFonts: type !== 'odg', coef })
  if (type === 'odg') return getOdg(svg, x * coefMult, y * coefMult)
  if (type === 'svg') return format === 'blob' ? new Blob([svg], { type: 'image/svg+xml' }) : svg
  const file = await raster(svg, `image/${type}`)
  if (format === 'blob') return file
  const address = await dataUrl(file)
  return format === 'dataUrl' ? address : address.replace(/^.*?,/, '')
}
