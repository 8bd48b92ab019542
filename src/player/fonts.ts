import regular from '@fontsource/roboto/files/roboto-latin-400-normal.woff2?inline'
import { assetUrl } from '../kernel/base/assets'
import { pageDocument } from '../kernel/base/dom'
import type { Language } from '../kernel/base/texts'

/** Milliseconds that a figure waits for a font; what it says can be read in another one. */
const mostWait = 3000

const file = (family: string, name: string, descriptors: FontFaceDescriptors) => {
  const address = assetUrl(`fonts/${name}.woff2`)
  return new FontFace(family, `url("${address}")`, { display: 'swap', ...descriptors })
}

type Faces = ReturnType<typeof addFaces>
let known: Faces | undefined

/** Nearly every figure uses the first font, so it is in the program; browsers fetch the others at need. */
function addFaces() {
  const data = atob(regular.split(',')[1])
  const bytes = new Uint8Array(data.length)
  for (let i = 0; i < data.length; i++) bytes[i] = data.charCodeAt(i)
  const faces = {
    regular: new FontFace('Roboto', bytes),
    bold: file('Roboto', 'roboto-latin-700-normal', { weight: '700' }),
    italic: file('Roboto', 'roboto-latin-400-italic', { style: 'italic' }),
    boldItalic: file('Roboto', 'roboto-latin-700-italic', { weight: '700', style: 'italic' }),
    arabic: file('Noto Sans Arabic', 'noto-sans-arabic-arabic-400-normal', {
      unicodeRange: 'U+0600-06FF,U+0750-077F,U+08A0-08FF,U+FB50-FDFF,U+FE70-FEFC',
    }),
  }
  for (const face of Object.values(faces)) pageDocument.fonts.add(face)
  return faces
}

/** Texts are measured with their font, so those that a language and a text use must be there. */
export async function loadFonts(language: Language, text = ''): Promise<void> {
  if (typeof document === 'undefined') return
  known ??= addFaces()
  const { regular, bold, italic, boldItalic, arabic } = known
  const [isBold, isItalic] = [text.includes('#G'), text.includes('#I')]
  const faces = [regular]
  if (language === 'ar') faces.push(arabic)
  if (isBold) faces.push(bold)
  if (isItalic) faces.push(italic)
  if (isBold && isItalic) faces.push(boldItalic)
  const late = new Promise(resolve => setTimeout(resolve, mostWait))
  const all = Promise.all(faces.map(face => face.load().catch(console.error)))
  await Promise.race([all, late])
}
