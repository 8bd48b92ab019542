/*
 * Packs an SVG into an OpenDocument drawing, a zip held in memory with one page that the picture
 * fills. The XML parts are strings built from nested calls, inner elements first. Content and
 * styles are written anew for each call from the same two lengths, so frame and page stay equal,
 * while the manifest depends on no size and is built once, at load.
 */
import { strToU8, type Zippable, zip } from 'fflate'

/**
 * Goes into the mimetype entry, the manifest's root entry and the Blob, which have to agree.
 */
const type = 'application/vnd.oasis.opendocument.graphics'

const spaces = {
  office: 'urn:oasis:names:tc:opendocument:xmlns:office:1.0',
  style: 'urn:oasis:names:tc:opendocument:xmlns:style:1.0',
  text: 'urn:oasis:names:tc:opendocument:xmlns:text:1.0',
  draw: 'urn:oasis:names:tc:opendocument:xmlns:drawing:1.0',
  fo: 'urn:oasis:names:tc:opendocument:xmlns:xsl-fo-compatible:1.0',
  xlink: 'http://www.w3.org/1999/xlink',
  dc: 'http://purl.org/dc/elements/1.1/',
  svg: 'urn:oasis:names:tc:opendocument:xmlns:svg-compatible:1.0',
}

type Attributes = Readonly<Record<string, string>>

/** An element of a document; names hold no sign that would need another form. */
function xml(name: string, attributes: Attributes = {}, ...content: readonly string[]): string {
  // Values go in unescaped, so they must hold no double quote, ampersand or less-than sign.
  const written = Object.entries(attributes).map(([key, value]) => ` ${key}="${value}"`)
  const start = `<${name}${written.join('')}`
  // Content is markup already and is joined as it is. An empty string still counts as content and
  // gives a start and an end tag.
  return content.length === 0 ? `${start}/>` : `${start}>${content.join('')}</${name}>`
}

/**
 * A part must declare each prefix that it uses on its root, or XML parsers reject it.
 */
const namespaces = (...names: readonly (keyof typeof spaces)[]): Attributes =>
  Object.fromEntries(names.map(name => [`xmlns:${name}`, spaces[name]]))

const document = (root: string) => strToU8(`<?xml version="1.0" encoding="UTF-8"?>\n${root}`)

/**
 * The style and master page named here are defined in the styles part, and the link must equal the
 * picture's key in the zip.
 */
const content = (width: string, height: string) =>
  xml(
    'office:document-content',
    {
      ...namespaces('office', 'style', 'text', 'draw', 'fo', 'xlink', 'dc', 'svg'),
      'office:version': '1.2',
    },
    xml(
      'office:body',
      {},
      xml(
        'office:drawing',
        {},
        xml(
          'draw:page',
          {
            'draw:name': 'page1',
            'draw:style-name': 'dp1',
            'draw:master-page-name': 'Default',
          },
          xml(
            'draw:frame',
            {
              'draw:name': 'KorvantixFigure',
              'svg:x': '0cm',
              'svg:y': '0cm',
              'svg:width': width,
              'svg:height': height,
              'draw:z-index': '0',
            },
            xml('draw:image', {
              'xlink:href': 'Pictures/figure.svg',
              'xlink:type': 'simple',
              'xlink:show': 'embed',
              'xlink:actuate': 'onLoad',
            }),
          ),
        ),
      ),
    ),
  )

/**
 * The page gets its size through a chain of names: Default points to pl1, which holds width and
 * height. Without margins, the frame at 0cm covers the whole sheet.
 */
const styles = (width: string, height: string) =>
  xml(
    'office:document-styles',
    { ...namespaces('office', 'style', 'fo'), 'office:version': '1.2' },
    xml(
      'office:automatic-styles',
      {},
      xml(
        'style:page-layout',
        { 'style:name': 'pl1' },
        xml('style:page-layout-properties', {
          'fo:page-width': width,
          'fo:page-height': height,
          'fo:margin-top': '0cm',
          'fo:margin-bottom': '0cm',
          'fo:margin-left': '0cm',
          'fo:margin-right': '0cm',
        }),
      ),
    ),
    xml(
      'office:styles',
      {},
      xml('style:style', { 'style:name': 'dp1', 'style:family': 'drawing-page' }),
    ),
    xml(
      'office:master-styles',
      {},
      xml('style:master-page', { 'style:name': 'Default', 'style:page-layout-name': 'pl1' }),
    ),
  )

/**
 * Paths must match the keys zipped in getOdg; "/" stands for the whole package.
 */
const entries = [
  ['/', type],
  ['content.xml', 'text/xml'],
  ['styles.xml', 'text/xml'],
  ['Pictures/', ''],
  ['Pictures/figure.svg', 'image/svg+xml'],
]

const manifest = xml(
  'manifest:manifest',
  {
    'xmlns:manifest': 'urn:oasis:names:tc:opendocument:xmlns:manifest:1.0',
    'manifest:version': '1.2',
  },
  ...entries.map(([path, media]) =>
    xml('manifest:file-entry', { 'manifest:full-path': path, 'manifest:media-type': media }),
  ),
)

/** An SVG of some pixels as a drawing of the same size on paper. */
export function getOdg(svg: string, width: number, height: number): Promise<Blob> {
  // CSS counts 96 pixels to an inch of 2.54 cm, so 800 pixels become 21.1667cm.
  const [w, h] = [width, height].map(pixels => `${((pixels * 2.54) / 96).toFixed(4)}cm`)
  // Entries are written in the order of these keys.
  const files: Zippable = {
    // First and as it is: by this text programs know the file.
    mimetype: [strToU8(type), { level: 0 }],
    'content.xml': document(content(w, h)),
    'styles.xml': document(styles(w, h)),
    'META-INF/manifest.xml': document(manifest),
    'Pictures/figure.svg': strToU8(svg),
  }
  // The callback of zip becomes a promise, so a failed compression rejects it. The cast changes
  // only the type, not the bytes.
  return new Promise((resolve, reject) =>
    zip(files, (error, bytes) =>
      error ? reject(error) : resolve(new Blob([bytes as Uint8Array<ArrayBuffer>], { type })),
    ),
  )
}
