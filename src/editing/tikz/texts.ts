import { ObjectNatures } from '../../kernel/base/kinds'
import { TextTools } from '../../kernel/base/symbols'
import { FrameStyle } from '../../kernel/base/values'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CAffLiePt, readable } from '../../objects/texts/CAffLiePt'
import type { CCommentaire } from '../../objects/texts/CCommentaire'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { CImage } from '../../objects/texts/CImage'
import { definitionsBefore } from '../../objects/texts/definitions'
import { parseMarkup, type Span } from '../../objects/texts/markup'
import { isRightToLeft } from '../sentence'
import { literal, mathematics } from './formulas'
import { colorName, colorReference, type Paper } from './Paper'
import { tikz } from './shapes'

const commands = ['\\textbf', '\\textit', '\\underline']

const words = (text: string) =>
  TextTools.remplaceUnicodeParLatex(literal(text.replace(/[\u200F\u202A\u202C]/g, '')))

const brackets = '[([][^\\u0600-\\u06ff()[\\]]*[)\\]]'
/**
 * What runs from left to right in a line that does not, as browsers have it: a number that is held together
 * with its sign, from a letter on to the last one, a pair of brackets, a number; and signs that Arabic
 * letters come without.
 */
const leftToRight = new RegExp(
  `(\u202A[^\u202C]*\u202C|${brackets}` +
    `|[A-Za-z](?:(?:[^\\u0600-\\u06ff()[\\]]|${brackets})*(?:[A-Za-z\\d²³°%]|${brackets}))?` +
    '|\\d+(?:[.,:/]\\d+)*|[=+*/"%°-])',
)

function written({ text, level, flags }: Span): string {
  let part = words(text)
  if (level !== 0) part = `\\text${level > 0 ? 'super' : 'sub'}script{${part}}`
  commands.forEach((command, bit) => {
    if (flags & (1 << bit)) part = `${command}{${part}}`
  })
  return part
}

const textOf = (spans: readonly Span[]) => spans.map(({ text }) => text).join('')

/** A line that runs from right to left; what does not can go on from one look to the next. */
function turned(spans: readonly Span[]): string {
  let end = 0
  const pieces = textOf(spans)
    .split(leftToRight)
    .map((piece, i) => {
      const start = end
      end += piece.length
      let passed = 0
      const parts = spans.map(span => {
        const text = span.text.slice(Math.max(0, start - passed), Math.max(0, end - passed))
        passed += span.text.length
        return text === '' ? '' : written({ ...span, text })
      })
      return i % 2 === 1 ? `\\textLR{${parts.join('')}}` : parts.join('')
    })
  return `\\textRL{${pieces.join('')}}`
}

/**
 * A plain text as LaTeX: its markup, its symbols, and what would mean something else there. A line
 * that begins with "[", as in [AB], would be read as an option of the line break before it.
 */
export function latexOfText(text: string): string {
  let flags = 0
  const lines = text.split('\n').map(line => {
    const parsed = parseMarkup(line, flags)
    flags = parsed.flags
    const { spans } = parsed
    const latex = isRightToLeft(textOf(spans)) ? turned(spans) : spans.map(written).join('')
    // LaTeX has one blank for several, and none at the beginning.
    return latex.replace(/^ | (?= )/g, '~')
  })
  return lines.join('\\\\{}')
}

/**
 * A name as mathematics: its digits stand below the line, a last parenthesis on it. A file can hold
 * names that nobody could type: none of their signs is a command.
 */
function tikzNom(name: string): string {
  const [, stem, digits, end] = /^(.\D*)(.*?)(\)?)$/s.exec(name) as RegExpExecArray
  const greek = TextTools.convertitLatex(stem[0])
  const index = digits === '' ? '' : `_{${literal(digits)}}`
  const written = greek === '' ? `\\text{${literal(stem)}}` : `${greek}${literal(stem.slice(1))}`
  return `$${written}${index}${digits === '' ? '' : end}$`
}

/** The name beside a point or line. */
export function tikzLabel(object: CElementGraphique, paper: Paper): string {
  if (object instanceof CObjetDuplique) return tikzLabel(object.elementDuplique, paper)
  const { nom, nomMasque, xNom, yNom, decX, decY, tailleNom, couleur } = object
  if (nom === '' || nomMasque || !object.estDeNature(ObjectNatures.NObjNommable)) return ''
  const at = `(${paper.x(xNom + decX - 7)}, ${paper.y(yNom + decY + 4)})`
  const place = 'align=left,inner sep = 0pt, outer sep = 0pt,below right'
  // Its blank makes up for a part of the offset.
  const font = `font= \\sf ${paper.font(tailleNom, ' ')}`
  return `\\node at ${at} [${place},${colorReference(couleur)},${font}] {${tikzNom(nom)}};`
}

const across = ['right ', '', 'left ']
const upright = ['below ', '', 'above ']
const aside = [-2, 0, 2]

/** Where a text stands about its own position. */
type Place = Pick<CAffLiePt, 'decX' | 'decY' | 'alignementHorizontal' | 'alignementVertical'>

/** Columns and lines of formulas are else as far apart as in a text of ten points. */
const spacing = '\\arraycolsep.5em\\jot.3em'

/** A text in its place, or in another one; `content` is LaTeX. */
function node(
  text: CAffLiePt,
  paper: Paper,
  content: string,
  { align = 0, place = text }: { align?: number | null; place?: Place } = {},
): string {
  const { xNom, yNom, couleur, couleurFond, taillePolice } = text
  const { decX, decY, alignementHorizontal: h, alignementVertical: v } = place
  const color = colorReference(couleur)
  const at = `(${paper.x(xNom + decX + aside[h])}, ${paper.y(yNom + decY + aside[v])})`
  const angle = (text.angText.rendValeurRadian() * 180) / Math.PI
  const options = [
    angle === 0 ? '' : `rotate=${angle},`,
    align === null ? '' : `align=${['left', 'center', 'right'][align]},`,
    `${upright[v]}${across[h]},${color},`,
    text.encadrement === FrameStyle.Sans ? '' : `draw=${color},`,
    `inner xsep =${paper.length(2, 2)}cm,inner ysep =${paper.length(4, 2)}cm,`,
    text.effacementFond ? `fill=${colorName(couleurFond)},` : '',
    `font= \\sf ${paper.font(taillePolice)}${content.includes('\\begin{') ? spacing : ''}`,
  ]
  return `\\node at ${at} [${options.join('')}] {${content}};`
}

const formulaOf = (text: CAffLiePt) =>
  mathematics(readable(text.chaineLatex), definitionsBefore(text))

tikz.for(CAffLiePt, (text, paper) =>
  text.isLatex
    ? node(text, paper, formulaOf(text), { align: null })
    : node(text, paper, latexOfText(text.chaineAAfficher), { align: (text as CCommentaire).align }),
)

/** The formula stands where the page has a field for it, level with the label. */
tikz.for(CEditeurFormule, (field, paper) => {
  const { calculAssocie, affichageFormule, isLatex, chaineAAfficher, decX, taillePolice } = field
  const { calcul, chaineCalcul } = calculAssocie
  const names = calculAssocie.variableFormelle()
  const formula = affichageFormule
    ? mathematics(readable(calcul?.chaineLatexSansPar(names) ?? ''))
    : latexOfText(chaineCalcul)
  const decY = field.decY + taillePolice / 2 + 2
  const level = { decY, alignementVertical: CAffLiePt.alignVerCent }
  const [left, right] = [CAffLiePt.alignHorLeft, CAffLiePt.alignHorRight]
  const label = isLatex ? formulaOf(field) : latexOfText(chaineAAfficher)
  return [
    node(field, paper, label, { place: { ...level, decX, alignementHorizontal: right } }),
    node(field, paper, formula, {
      place: { ...level, decX: decX + 4, alignementHorizontal: left },
    }),
  ].join('\n')
})

tikz.for(CImage, () => '')
