import { isRightToLeft } from '../../editing/sentence'
import { assetUrl } from '../../kernel/base/assets'
import { textFont } from '../../kernel/base/constants'
import { createSvgElement, dataUrl, getSvgAux, pageDocument } from '../../kernel/base/dom'
import { ObjectNatures } from '../../kernel/base/kinds'
import { addQueue } from '../../kernel/base/queue'
import { getText } from '../../kernel/base/texts'
import type { WindowSize } from '../../kernel/base/values'
import type { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { Drawing } from '../../kernel/model/Drawing'
import { isInPicture } from '../../kernel/model/listDisplay'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'

/** Older programs know no other links to pictures. */
const xlink = 'http://www.w3.org/1999/xlink'

/** Office programs look for the first font of a list alone: Arial is nearly as wide as Roboto. */
const common = 'Arial, Helvetica, sans-serif'
/** They pass over what stands in such braces, where browsers find the fonts within the picture. */
const ownFonts = `@media all{.kvxPicture{font-family:${textFont.replace('sans-serif', common)}}}`

/** A file as an address that holds it; "" for one that is not there. */
export async function dataOf(address: string): Promise<string> {
  const answer = await fetch(address)
  return answer.ok ? dataUrl(await answer.blob()) : ''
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
    [
      'Roboto',
      'roboto-latin-700-italic',
      'font-weight:700;font-style:italic;',
      /bold;[^"]*italic|italic;[^"]*bold/,
    ],
    ['Noto Sans Arabic', 'noto-sans-arabic-arabic-400-normal', '', /[\u0600-\u06ff]/],
  ] as const
  const used = more
    .filter(([, , , sign]) => sign.test(drawing))
    .map(([family, file, style]) =>
      dataOf(assetUrl(`fonts/${file}.woff2`)).then(
        data => data && face(family, style, data),
        () => '',
      ),
    )
  return [face('Roboto', '', regular), ...(await Promise.all(used)), ownFonts].join('')
}

/** A formula field with what stands in it: a picture has no page elements. */
function drawnField(field: CEditeurFormule): readonly SVGElement[] {
  const { foreignElt, taillePolice: size } = field
  if (foreignElt === null) return []
  const { x, y, width, height } = field.empriseChamp
  const box = { x: x + 0.5, y: y + 0.5, width: width - 1, height: height - 1, rx: 3 }
  const place = { x: x + 3, y: y + height / 2 + 0.35 * size }
  const text = createSvgElement('text', { ...place, style: `font-size:${size}px` })
  text.textContent = field.getValue()
  return [createSvgElement('rect', { ...box, fill: 'white', stroke: 'grey' }), text]
}

/** Letters side by side, without the blanks around them, which not all programs count. */
interface Run {
  readonly text: string
  readonly left: number
  readonly right: number
  readonly y: number
  /** It runs from left to right. */
  readonly isOnward: boolean
}

const arabic = /[\u0600-\u06ff]/

/**
 * A part of a line as it stands: where directions meet, others can stand between its words. Office
 * programs put no two kinds of letters in their order, and have boxes for some.
 */
function runsOf(part: SVGTSpanElement): readonly Run[] {
  const text = part.textContent
  const height = Number.parseFloat(getComputedStyle(part).fontSize)
  const runs: { from: number; to: number; boxes: SVGRect[] }[] = []
  let last: SVGRect | undefined
  for (let i = 0; i < text.length; i++) {
    // What is held together in the page is a run of its own.
    if (/[\u202A\u202C]/.test(text[i])) last = undefined
    if (/[\s\u200F\u202A\u202C]/.test(text[i])) continue
    const box = part.getExtentOfChar(i)
    const run = runs.at(-1)
    const isBeside =
      last !== undefined && Math.abs(box.x - last.x) < height + (box.x > last.x ? last : box).width
    last = box
    if (run && isBeside && arabic.test(text[i]) === arabic.test(text[run.from])) {
      run.to = i + 1
      run.boxes.push(box)
    } else runs.push({ from: i, to: i + 1, boxes: [box] })
  }
  return runs.map(({ from, to, boxes }) => ({
    text: text.slice(from, to),
    left: Math.min(...boxes.map(({ x }) => x)),
    right: Math.max(...boxes.map(({ x, width }) => x + width)),
    y: part.getStartPositionOfChar(from).y,
    isOnward: boxes[0].x < boxes[boxes.length - 1].x,
  }))
}

/**
 * Only browsers find out by themselves which lines run from right to left, and office programs align each
 * part of a line by itself. So each part of such lines becomes a text of its own about its middle, which
 * is the same place for all. The layer must be in the page, which measures it.
 */
function partLines(layer: SVGElement): void {
  for (const line of layer.querySelectorAll('text')) {
    const parts = [...line.querySelectorAll('tspan')].filter(part => part.textContent.trim() !== '')
    const isMixed = arabic.test(line.textContent)
    const isAligned = parts.length > 1 && line.getAttribute('text-anchor') !== 'start'
    if (parts.length === 0 || !(isMixed || isAligned)) continue
    const texts = parts.flatMap(part =>
      runsOf(part).map(({ text: words, left, right, y, isOnward }) => {
        const text = line.cloneNode() as SVGTextElement
        text.setAttribute('x', `${(left + right) / 2}`)
        text.setAttribute('y', `${y}`)
        text.setAttribute('text-anchor', 'middle')
        if (isRightToLeft(line.textContent)) text.setAttribute('direction', 'rtl')
        const piece = part.cloneNode() as SVGTSpanElement
        piece.removeAttribute('dy')
        // Office programs know these signs alone.
        piece.textContent = isMixed ? `${isOnward ? '\u202A' : '\u202B'}${words}\u202C` : words
        text.append(piece)
        return text
      }),
    )
    line.replaceWith(...texts)
  }
}

/**
 * Gives texts the width that they have in the page, whatever letters a program has for them. Those that
 * are joined can't move together.
 */
function keepWidths(layer: SVGElement): void {
  for (const part of layer.querySelectorAll<SVGTextContentElement>('text, tspan'))
    if (
      part.childElementCount === 0 &&
      part.textContent.trim() !== '' &&
      !arabic.test(part.textContent)
    )
      part.setAttribute('textLength', `${part.getComputedTextLength()}`)
}

/**
 * Arabic letters of other fonts, and bold ones above all, would take the blanks around their words. They
 * become as narrow as those of the page; usual ones, twice and a little apart, stand for bold ones.
 */
function narrowArabic(layer: SVGElement): void {
  const parts = [...layer.querySelectorAll('tspan')].filter(part => arabic.test(part.textContent))
  const widths = parts.map(part => part.getComputedTextLength())
  layer.style.fontFamily = common
  parts.forEach((part, i) => {
    const isBold = part.style.fontWeight === 'bold'
    part.style.fontWeight = ''
    const ratio = widths[i] / part.getComputedTextLength() || 1
    const text = part.closest('text') as SVGTextElement
    const x = Number(text.getAttribute('x')) / ratio
    text.setAttribute('transform', `scale(${ratio} 1)`)
    text.setAttribute('x', `${x}`)
    if (!isBold) return
    const again = text.cloneNode(true) as SVGTextElement
    again.setAttribute('x', `${x + Number.parseFloat(part.style.fontSize) / 20}`)
    text.after(again)
  })
}

/** Everything that the figure shows, anew, in front of a copy of its background and traces. */
function draw(doc: CKorvantixDoc, scale: number): SVGElement {
  const { svg: live, listePr: list, couleurFond } = doc
  const { coefMult } = list
  list.coefMult = 1
  const layer = createSvgElement('g', { transform: `scale(${scale})` })
  for (const under of live?.children ?? []) {
    if (!under.classList.contains('kvxExportFrame')) layer.append(under.cloneNode(true))
    if (under === doc.gTraces) break
  }
  for (const object of list.col) {
    if (!isInPicture(object)) continue
    layer.append(object.createg(live as SVGSVGElement, couleurFond))
    if (object.nom === '' || object.nomMasque || !object.estDeNature(ObjectNatures.NObjNommable))
      continue
    const name = new Drawing()
    object.dessineNom(name)
    layer.append(name.root as SVGElement)
  }
  // As in the page, fields lie over all drawings.
  for (const object of list.col)
    if (object instanceof CEditeurFormule && isInPicture(object))
      layer.append(...drawnField(object))
  list.coefMult = coefMult
  return layer
}

/** What texts can hold, from a clipboard or a file, but no XML can: one makes all of it unreadable. */
const notInXml = /[^\t\n\r\x20-\uD7FF\uE000-\uFFFD\u{10000}-\u{10FFFF}]/gu

/**
 * The figure as an SVG that stands alone, as large as `size` at a scale, and then `coef` times that. One
 * for office programs alone needs no fonts.
 */
export async function pictureSvg(
  doc: CKorvantixDoc,
  size: Pick<WindowSize, 'x' | 'y'>,
  scale = 1,
  { withFonts = true, coef = 1 } = {},
): Promise<string> {
  const [width, height] = [size.x * scale, size.y * scale]
  const viewBox = `0 0 ${width} ${height}`
  const svg = createSvgElement('svg', { width: width * coef, height: height * coef, viewBox })
  // Older programs know no other way to keep the blanks of texts.
  svg.setAttribute('xml:space', 'preserve')
  // Texts are measured as they will be seen; a page can wait in vain for fonts of its own.
  const { fonts } = pageDocument
  if (fonts.status === 'loading')
    await Promise.race([fonts.ready, new Promise(resolve => setTimeout(resolve, 3000))])
  const layer = doc.listePr.sansPassagers(() => draw(doc, scale))
  // In the page the paper is as large as its element, which would be scaled once more here. An editor that
  // has been removed has none.
  const paper = layer.querySelector('rect[width="100%"]')
  paper?.setAttribute('width', `${size.x}`)
  paper?.setAttribute('height', `${size.y}`)
  layer.style.fontFamily = textFont
  getSvgAux().append(layer)
  // A formula that has just changed is still to be typeset.
  await addQueue(() => {
    partLines(layer)
    keepWidths(layer)
    if (!withFonts) narrowArabic(layer)
  }, doc.idDoc)
  layer.removeAttribute('style')
  layer.setAttribute('font-family', common)
  for (const image of layer.querySelectorAll('image')) {
    image.setAttributeNS(xlink, 'xlink:href', image.getAttribute('href') ?? '')
    image.removeAttribute('href')
  }
  if (withFonts) {
    layer.setAttribute('class', 'kvxPicture')
    const style = createSvgElement('style')
    style.textContent = await faces(layer.outerHTML)
    svg.append(style)
  }
  svg.append(layer)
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
      // Formulas take theirs from around them.
      .replace(/(["; ])color: ?rgba\((\d+, ?\d+, ?\d+), ?([\d.]+)\)/g, '$1color:rgb($2);opacity:$3')
  )
}

/**
 * Browsers draw a picture without waiting for the fonts within it, and its texts are missing. Those that
 * the page has read are there at once.
 */
async function readFonts(svg: string): Promise<void> {
  const fonts = [...svg.matchAll(/src:url\((data:[^)]*)\)/g)]
  const read = fonts.map(([, data]) => new FontFace('picture', `url(${data})`).load())
  // A page can forbid that to itself, but not to the picture: that has its fonts a moment later.
  await Promise.all(read).catch(() => new Promise(resolve => setTimeout(resolve, 200)))
}

/** An SVG in pixels. Rejects when there is no picture, as for one larger than a canvas can be. */
export async function raster(svg: string, type: string, scale = 1): Promise<Blob> {
  const address = URL.createObjectURL(new Blob([svg], { type: 'image/svg+xml;charset=utf-8' }))
  try {
    const image = new Image()
    image.src = address
    await image.decode()
    await readFonts(svg)
    // The smallest scale can leave less than a pixel.
    const [width, height] = [image.width, image.height].map(pixels =>
      Math.max(1, Math.round(pixels * scale)),
    )
    const canvas = new OffscreenCanvas(width, height)
    canvas.getContext('2d')?.drawImage(image, 0, 0, width, height)
    return await canvas.convertToBlob({ type }).catch(cause => {
      throw new Error(getText('PictureTooLarge'), { cause })
    })
  } finally {
    URL.revokeObjectURL(address)
  }
}
