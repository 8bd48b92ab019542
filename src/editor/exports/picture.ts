import { assetUrl } from '../../kernel/base/assets'
import { createSvgElement } from '../../kernel/base/dom'
import { ObjectNatures } from '../../kernel/base/kinds'
import type { WindowSize } from '../../kernel/base/values'
import type { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { Drawing } from '../../kernel/model/Drawing'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'

/** Drawing programs ignore fonts inside a picture: Arial is nearly as wide as Roboto. */
const fonts = 'Roboto, "Noto Sans Arabic", Arial, Helvetica, sans-serif'

async function dataOf(address: string): Promise<string> {
  const file = await (await fetch(address)).blob()
  return new Promise((resolve, reject) => {
    const reader = new FileReader()
    reader.onload = () => resolve(reader.result as string)
    reader.onerror = () => reject(reader.error)
    reader.readAsDataURL(file)
  })
}

/**
 * The faces that a drawing uses, within it: a picture cannot ask for anything outside. Of those that the
 * page may not read, as one from a disk, browsers make their own from the first.
 */
async function faces(drawing: string): Promise<string> {
  const { default: regular } = await import(
    '@fontsource/roboto/files/roboto-latin-400-normal.woff2?inline'
  )
  const face = (family: string, style: string, data: string) =>
    `@font-face{font-family:"${family}";${style}src:url(${data})}`
  const more = [
    ['Roboto', 'roboto-latin-700-normal', 'font-weight:700;', /font-weight: ?bold/],
    ['Roboto', 'roboto-latin-400-italic', 'font-style:italic;', /font-style: ?italic/],
    ['Noto Sans Arabic', 'noto-sans-arabic-arabic-400-normal', '', /[\u0600-\u06ff]/],
  ] as const
  const used = more
    .filter(([, , , sign]) => sign.test(drawing))
    .map(([family, file, style]) =>
      dataOf(assetUrl(`fonts/${file}.woff2`)).then(
        data => face(family, style, data),
        () => '',
      ),
    )
  return [face('Roboto', '', regular), ...(await Promise.all(used))].join('')
}

const isShown = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(ObjectNatures.NTtObj) &&
  !object.estElementIntermediaire() &&
  (object as CElementGraphique).hasg(true)

/** What stands in a formula field: a picture has no page elements. */
function typedFormula(field: CEditeurFormule): SVGElement {
  const { xNom, yNom, decX, decY, taillePolice, calculAssocie, couleur } = field
  const text = createSvgElement('text', {
    ...{ x: xNom + decX + 4, y: yNom + decY + taillePolice, fill: couleur.rgb() },
    'font-size': taillePolice,
  })
  text.textContent = calculAssocie.calcul?.chaineCalcul(calculAssocie.variableFormelle()) ?? ''
  return text
}

/** Everything that the figure shows, anew, in front of a copy of its background and traces. */
function draw(doc: CKorvantixDoc, scale: number): SVGElement {
  const { svg: live, listePr: list, couleurFond } = doc
  const layer = createSvgElement('g', { transform: `scale(${scale})` })
  for (const under of live?.children ?? []) {
    if (!under.classList.contains('kvxExportFrame')) layer.append(under.cloneNode(true))
    if (under === doc.gTraces) break
  }
  for (const object of list.col) {
    if (!isShown(object)) continue
    layer.append(object.createg(live as SVGSVGElement, couleurFond))
    if (object instanceof CEditeurFormule) layer.append(typedFormula(object))
    if (object.nom === '' || object.nomMasque || !object.estDeNature(ObjectNatures.NObjNommable))
      continue
    const name = new Drawing()
    object.dessineNom(name)
    layer.append(name.root as SVGElement)
  }
  return layer
}

/** What texts can hold, from a clipboard or a file, but no XML can: one makes all of it unreadable. */
const notInXml = /[^\t\n\r\x20-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu

/** The figure as an SVG that stands alone, as large as `size` at a scale. */
export async function pictureSvg(
  doc: CKorvantixDoc,
  size: Pick<WindowSize, 'x' | 'y'>,
  scale = 1,
): Promise<string> {
  const [width, height] = [size.x * scale, size.y * scale]
  const svg = createSvgElement('svg', { width, height, viewBox: `0 0 ${width} ${height}` })
  svg.style.fontFamily = fonts
  // Older programs know no other way to keep the blanks of texts.
  svg.setAttribute('xml:space', 'preserve')
  const layer = draw(doc, scale)
  const style = createSvgElement('style')
  style.textContent = await faces(layer.outerHTML)
  svg.append(style, layer)
  return (
    new XMLSerializer()
      .serializeToString(svg)
      .replace(notInXml, '')
      .replace(/\s+pointer-events\s*=\s*(["'])none\1/g, '')
      // No other page has a say here, and not every program knows the word.
      .replace(/[\w-]+: inherit; ?/g, '')
      // Colours with an opacity are black or nothing in other programs.
      .replace(
        /(fill|stroke)="rgba\((\d+, ?\d+, ?\d+), ?([\d.]+)\)"/g,
        '$1="rgb($2)" $1-opacity="$3"',
      )
      .replace(/(fill|stroke): ?rgba\((\d+, ?\d+, ?\d+), ?([\d.]+)\)/g, '$1:rgb($2);$1-opacity:$3')
  )
}

/** An SVG in pixels. Rejects when there is no picture, as for one larger than a canvas can be. */
export async function raster(svg: string, type: string, scale = 1): Promise<Blob> {
  const address = URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml;charset=utf-8' }))
  try {
    const image = new Image()
    image.src = address
    await image.decode()
    // The smallest scale can leave less than a pixel.
    const [width, height] = [image.width, image.height].map(pixels =>
      Math.max(1, Math.round(pixels * scale)),
    )
    const canvas = new OffscreenCanvas(width, height)
    canvas.getContext('2d')?.drawImage(image, 0, 0, width, height)
    return await canvas.convertToBlob({ type })
  } finally {
    URL.revokeObjectURL(address)
  }
}
