import { ObjectNatures } from '../../kernel/base/kinds'
import { TextTools } from '../../kernel/base/symbols'
import { FrameStyle } from '../../kernel/base/values'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { CImage } from '../../objects/texts/CImage'
import { definitionsBefore } from '../../objects/texts/definitions'
import { parseMarkup } from '../../objects/texts/markup'
import { literal, mathematics } from './formulas'
import { colorName, colorReference, type Paper } from './Paper'
import { tikz } from './shapes'

const commands = ['\\textbf', '\\textit', '\\underline']

/**
 * A plain text as LaTeX: its markup, its symbols, and what would mean something else there. A line
 * that begins with "[", as in [AB], would be read as an option of the line break before it.
 */
export function latexOfText(text: string): string {
  let flags = 0
  const lines = text.split('\n').map(line => {
    const parsed = parseMarkup(line, flags)
    flags = parsed.flags
    return parsed.spans
      .map(span => {
        let part = TextTools.remplaceUnicodeParLatex(literal(span.text))
        if (span.level !== 0) part = `\\text${span.level > 0 ? 'super' : 'sub'}script{${part}}`
        commands.forEach((command, bit) => {
          if (span.flags & (1 << bit)) part = `${command}{${part}}`
        })
        return part
      })
      .join('')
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
  const { nom, nomMasque, xNom, yNom, decX, decY, tailleNom, couleur } = object
  if (nom === '' || nomMasque || !object.estDeNature(ObjectNatures.NObjNommable)) return ''
  const at = `(${paper.x(xNom + decX - 7)}, ${paper.y(yNom + decY + 4)})`
  const place = 'align=left,inner sep = 0pt, outer sep = 0pt,below right'
  const font = `font= \\sf ${paper.font(tailleNom)}`
  return `\\node at ${at} [${place},${colorReference(couleur)},${font}] {${tikzNom(nom)}};`
}

const across = ['right ', '', 'left ']
const upright = ['below ', '', 'above ']
const aside = [-2, 0, 2]

/** A text in its place; `content` is LaTeX. */
function node(text: CAffLiePt, paper: Paper, content: string, align = 'align=left,'): string {
  const { xNom, yNom, decX, decY, couleur, couleurFond, taillePolice } = text
  const { alignementHorizontal: h, alignementVertical: v } = text
  const color = colorReference(couleur)
  const at = `(${paper.x(xNom + decX + aside[h])}, ${paper.y(yNom + decY + aside[v])})`
  const angle = (text.angText.rendValeurRadian() * 180) / Math.PI
  const options = [
    angle === 0 ? '' : `rotate=${angle},`,
    align,
    `${upright[v]}${across[h]},${color},`,
    text.encadrement === FrameStyle.Sans ? '' : `draw=${color},`,
    `inner xsep =${paper.length(2, 2)}cm,inner ysep =${paper.length(4, 2)}cm,`,
    text.effacementFond ? `fill=${colorName(couleurFond)},` : '',
    `font= \\sf ${paper.font(taillePolice)}`,
  ]
  return `\\node at ${at} [${options.join('')}] {${content}};`
}

tikz.for(CAffLiePt, (text, paper) =>
  text.isLatex
    ? node(text, paper, mathematics(text.chaineLatex, definitionsBefore(text)), '')
    : node(text, paper, latexOfText(text.chaineAAfficher)),
)

/** The formula stands where the page has a field for it. */
tikz.for(CEditeurFormule, (field, paper) => {
  const { calculAssocie, affichageFormule, isLatex, chaineLatex, chaineAAfficher } = field
  const names = calculAssocie.variableFormelle()
  const label = isLatex
    ? mathematics(chaineLatex, definitionsBefore(field))
    : latexOfText(chaineAAfficher)
  const { calcul } = calculAssocie
  const formula = affichageFormule
    ? mathematics(calcul?.chaineLatexSansPar(names) ?? '')
    : latexOfText(calcul?.chaineCalcul(names) ?? '')
  return node(field, paper, label + formula)
})

tikz.for(CImage, () => '')
