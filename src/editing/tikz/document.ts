import { RgbaColor } from '../../kernel/base/colors'
import type { WindowSize } from '../../kernel/base/values'
import type { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { CListeFigure } from '../../kernel/figure/CListeFigure'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { isInPicture } from '../../kernel/model/listDisplay'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CLieuObjetAncetre } from '../../objects/geometry/objectLoci'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { infoHist } from '../descriptions'
import { nommePourUnTemps } from '../names'
import { embedded } from '../sentence'
import { colorName, colorReference, Paper } from './Paper'
import { tikz } from './shapes'
import { knownSigns } from './signs'
import { tikzLabel } from './texts'

export interface TikzOptions {
  /** Centimetres for the unit length, or for the whole width. */
  readonly useFigUnity: boolean
  readonly infoLength: number
  /** What each object is stands before it. */
  readonly withComments: boolean
}

/** The colours that an object is drawn in, but for black, which has a name already. */
function colorsOf(object: CElementGraphique): RgbaColor[] {
  if (object instanceof CObjetDuplique) return colorsOf(object.elementDuplique)
  const own = colorReference(object.couleur) === 'black' ? [] : [object.couleur]
  if (object instanceof CAffLiePt && object.effacementFond) return [...own, object.couleurFond]
  if (object instanceof CLieuObjetAncetre && object.copies.length > 0)
    return [...own, ...colorsOf(object.copies[0])]
  return own
}

/** What the objects are; those without a name get one to refer to. */
function commentsOn(list: CListeObjets, objects: readonly CElementBase[]): readonly string[] {
  const forget = nommePourUnTemps(list)
  const comments = objects.map(object => `% ${embedded(infoHist(object).replace(/\s+/g, ' '))}`)
  forget()
  return comments
}

/**
 * Switches of fonts that many document classes refuse or lack: what each is in a text, and in a formula,
 * which has no other. A picture that uses them brings them with it.
 */
const fontSwitches = [
  ['rm', '\\normalfont\\rmfamily', '\\mathrm'],
  ['sf', '\\normalfont\\sffamily', '\\mathsf'],
  ['tt', '\\normalfont\\ttfamily', '\\mathtt'],
  ['bf', '\\normalfont\\bfseries', '\\mathbf'],
  ['it', '\\normalfont\\itshape', '\\mathit'],
  ['cal', '', '\\mathcal'],
  ['mit', '', '\\mathnormal'],
] as const

const switchesIn = (picture: string): readonly string[] =>
  fontSwitches
    .filter(([name]) => new RegExp(`\\\\${name}(?![A-Za-z])`).test(picture))
    .map(
      ([name, inText, inFormula]) =>
        `\\DeclareRobustCommand{\\${name}}{\\csname @fontswitch\\endcsname{${inText}}{${inFormula}}}`,
    )

/**
 * Languages make commands of signs: in Spanish documents "~", "<" or the prime of A' stops LaTeX where a text
 * ends. In the picture they mean the same in every language. Other signs stay: Spanish has a decimal comma.
 */
const plainSignsIn = (texts: string): readonly string[] =>
  [...`~<>"'`]
    .filter(sign => texts.includes(sign))
    .map(
      sign =>
        `\\expandafter\\let\\csname language@active\\string${sign}\\expandafter\\endcsname` +
        `\\csname system@active\\string${sign}\\endcsname`,
    )

/** A figure as a TikZ picture; `window` is what of it is to be seen. */
export function getTikzCodeOnly(
  doc: CKorvantixDoc,
  { useFigUnity, infoLength, withComments }: TikzOptions,
  window: WindowSize = doc.dimf,
): string {
  const { listePr: list } = doc
  const copy = new CListeFigure(list.uniteAngle, doc.idDoc, list.decimalDot)
  copy.documentProprietaire = doc
  list.sansPassagers(() => list.setCopy(copy))
  copy.positionneFull(false, window)
  const unit = copy.pointeurLongueurUnite?.rendLongueur() ?? window.x
  const scale = infoLength / (useFigUnity ? unit : window.x)
  const paper = new Paper(window, scale)

  const shown = copy.col.filter(isInPicture)
  // White is the paper's own.
  const background = doc.couleurFond.hex() === RgbaColor.white.hex() ? [] : [doc.couleurFond]
  const colors = new Map(
    [...background, ...shown.flatMap(colorsOf)].map(color => [colorName(color), color]),
  )
  const part = (value: number) => paper.number(value / 255, 2)
  const all = `(${paper.length(window.x, 2)},0) rectangle (0,${paper.length(window.y, 2)})`
  const text = [
    '\\begin{tikzpicture}',
    ...[...colors].map(
      ([name, { red, green, blue }]) =>
        `\\definecolor{${name}}{rgb}{${part(red)},${part(green)},${part(blue)}}`,
    ),
    `\\clip ${all};`,
    ...background.map(color => `\\fill[color=${colorName(color)}] ${all};`),
  ]
  // Where a command lacks what should follow it, LaTeX ends a paragraph: that would end the formula too,
  // and what stands behind would be read as TikZ commands, which can write files. What is hidden can have
  // copies that are not. As it is written, equations can hold the picture: they refuse the command itself.
  if (copy.col.some(object => object instanceof CAffLiePt && object.isLatex))
    text.push('\\expandafter\\let\\csname par\\endcsname\\relax')
  const comments = withComments ? commentsOn(copy, shown) : []
  for (const [i, object] of shown.entries()) {
    const commands = [tikz(object, paper), tikzLabel(object, paper)].filter(part => part !== '')
    if (commands.length === 0) continue
    if (withComments) text.push(comments[i])
    text.push(...commands.map(knownSigns))
  }
  text.push('\\end{tikzpicture}', '')
  const texts = text.filter(line => line.includes('\\node')).join('')
  text.splice(1, 0, ...plainSignsIn(texts), ...switchesIn(text.join('\n')))
  // Where a document is not in French, LaTeX has no such command.
  if (text.some(line => line.includes('°')))
    text.splice(1, 0, '\\providecommand{\\degres}{\\ensuremath{{}^\\circ}}')
  // Alone, the command for degrees would swallow a letter behind it. LaTeX has none for a capital chi.
  return text
    .join('\n')
    .replaceAll('°', '\\degres{}')
    .replace(/\\Chi(?![A-Za-z])/g, '\\mathrm{X}')
}

const packages = [
  '\\documentclass[10pt,a4paper]{article}',
  // Lines as long as the widest picture that is proposed: printers leave out the edge of a sheet.
  '\\usepackage[margin=2.5cm]{geometry}',
  '\\usepackage{tikz}',
  '\\usetikzlibrary{patterns}',
  '\\usepackage{amsfonts}',
  '\\usepackage{amsmath}',
  '\\usepackage{amssymb}',
  '\\usepackage{fix-cm}',
  '\\usepackage[utf8]{inputenc}',
  '\\usepackage[T1]{fontenc}',
  // Where these letters are missing, others of that encoding come in certain sizes only, and no PDF at all.
  '\\IfFileExists{lmodern.sty}{\\usepackage{lmodern}}{\\usepackage[OT1]{fontenc}}',
  // Newer programs have the signs by their own numbers.
  '\\ifdefined\\Umathchar\\usepackage[TU]{fontenc}\\fi',
  // Parentheses, sums and roots are else as large as in a text of ten points, whatever stands there.
  '\\usepackage{exscale}',
  '\\DeclareFontShape{OMX}{cmex}{m}{n}{<->cmex10}{}',
  // Texts have the blanks that were typed, in any language.
  '\\IfFileExists{french.ldf}' +
    '{\\usepackage[french]{babel}\\frenchsetup{AutoSpacePunctuation=false}}' +
    '{\\usepackage[english]{babel}}',
  '\\usepackage{textcomp}',
]

/** Arabic is a language of older programs; newer ones lack nothing but letters and directions. */
const arabic = [
  '\\ifdefined\\Umathchar',
  '\\usepackage[no-math]{fontspec}',
  '\\newfontfamily\\arabicfont' +
    '[Script=Arabic,Scale=1.15,Extension=.ttf,UprightFont=*-Regular,BoldFont=*-Bold]{Amiri}',
  '\\ifdefined\\XeTeXversion',
  '\\TeXXeTstate=1',
  '\\newcommand{\\textRL}[1]{{\\beginR#1\\endR}}',
  '\\newcommand{\\textLR}[1]{{\\beginL#1\\endL}}',
  '\\else',
  '\\newcommand{\\textRL}[1]{{\\textdir TRT#1}}',
  '\\newcommand{\\textLR}[1]{{\\textdir TLT#1}}',
  '\\fi',
  '\\newcommand{\\AR}[1]{\\textRL{\\arabicfont#1}}',
  '\\else',
  // The letters that Arabic has by itself are bold everywhere but where they should be.
  '\\DeclareFontFamily{LAE}{lmss}{}',
  '\\DeclareFontShape{LAE}{lmss}{m}{n}{<->s*[1.1]aefurat}{}',
  '\\DeclareFontShape{LAE}{lmss}{bx}{n}{<->s*[1.25]aealmohanadb}{}',
  // Two of its fonts have taken the names of these signs.
  '\\mathchardef\\times="2202',
  '\\mathchardef\\omega="0121',
  '\\fi',
]

/** For commands that few texts use; what follows one can be a digit, as in \cancel2. */
const rarePackages = [
  [/\\ce(?![A-Za-z])/, '\\usepackage[version=4]{mhchem}'],
  [/\\[bx]?cancel(to)?(?![A-Za-z])/, '\\usepackage{cancel}'],
  // For columns that begin or end with something of their own, or have a width.
  [/\\begin\{array\}(?:\[\w\])?\{(?:[^{}]|\{[^{}]*\})*[<>!mbwW]\{/, '\\usepackage{array}'],
  [/\\mathscr(?![A-Za-z])/, '\\usepackage{mathrsfs}'],
  [/\\([Bb]ra(ket)?|[Kk]et|[Ss]et)(?![A-Za-z])/, '\\usepackage{braket}'],
  [/\\(cell|column|row)color(?![A-Za-z])/, '\\usepackage{colortbl}'],
  [/\\hdashline(?![A-Za-z])/, '\\usepackage{arydshln}'],
  [/\\AR\{/, arabic.join('\n')],
] as const

/** The same as a whole LaTeX document. */
export function getTikz(doc: CKorvantixDoc, options: TikzOptions, window?: WindowSize): string {
  const picture = getTikzCodeOnly(doc, options, window)
  const more = rarePackages.filter(([command]) => command.test(picture)).map(([, line]) => line)
  // Besides the language of the document, which comes after it.
  const before = picture.includes('\\AR{')
    ? '\\ifdefined\\Umathchar\\else\\PassOptionsToPackage{arabic}{babel}\\fi\n'
    : ''
  const head = [...packages, ...more, '\\begin{document}', '\\noindent'].join('\n')
  return `${before}${head}\n${picture}\\end{document}\n`
}
