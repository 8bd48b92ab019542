import { assetUrl } from '../kernel/base/assets'
import type { Language } from '../kernel/base/texts'

interface Face {
  readonly family: string
  readonly file: string
  readonly options: FontFaceDescriptors
}

const latin: readonly Face[] = [
  { family: 'Roboto', file: 'roboto-latin-400-normal', options: {} },
  { family: 'Roboto', file: 'roboto-latin-700-normal', options: { weight: '700' } },
  { family: 'Roboto', file: 'roboto-latin-400-italic', options: { style: 'italic' } },
  {
    family: 'Roboto',
    file: 'roboto-latin-700-italic',
    options: { weight: '700', style: 'italic' },
  },
]
const arabic: readonly Face[] = [
  { family: 'Noto Sans Arabic', file: 'noto-sans-arabic-arabic-400-normal', options: {} },
]

const loads = new Map<Face, Promise<void>>()

async function load({ family, file, options }: Face): Promise<void> {
  const face = new FontFace(family, `url(${assetUrl(`fonts/${file}.woff2`)})`, options)
  document.fonts.add(face)
  await face.load()
}

/** Texts are measured with their font, so it must be there; without it, another one serves. */
export async function loadFonts(language: Language): Promise<void> {
  if (typeof document === 'undefined') return
  const faces = language === 'ar' ? [...latin, ...arabic] : latin
  await Promise.all(
    faces.map(face => {
      const loading = loads.get(face) ?? load(face).catch(console.error)
      loads.set(face, loading)
      return loading
    }),
  )
}
