/*
 * Builds the technical details of an object as one string, gathered along its class hierarchy.
 * `adds` registers a fragment for a class, and `compHist` puts it after whatever the classes above
 * contribute. Because fragments are simply joined, those meant to follow others open with their
 * own separator: a comma, a space or a line break. Changing a fragment for a base class therefore
 * changes the text of its subclasses too.
 */
import type { CValeur } from '../../calculation/objects/CValeur'
import { ObjectNatures } from '../../kernel/base/kinds'
import { ArrowStyles, FillStyles, MarkStyles, PointMotifs } from '../../kernel/base/styles'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { CMarqueAngleAncetre, CMarqueAngleOriente } from '../../objects/display/angleMarks'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../../objects/display/sequenceGraphs'
import { CSurfaceAncetre } from '../../objects/display/surfaces'
import { CDroite, CElementLigne } from '../../objects/geometry/lines'
import { CPointLie } from '../../objects/geometry/linkedPoints'
import { CPointAncetrePointsMobiles, CPointBase, CPt } from '../../objects/geometry/points'
import { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import { CVecteur } from '../../objects/geometry/segments'
import {
  CMacroAnimAvecTraceParVar,
  CMacroAnimationAvecTrace,
  CMacroAnimationParVar,
  CMacroAnimationPointLie,
} from '../../objects/macros/animations'
import { CMacro } from '../../objects/macros/CMacro'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CLatex } from '../../objects/texts/CLatex'
import { type ModelClass, operation } from '../operation'
import { say } from '../sentence'

/** Technical details, in English everywhere; only the full protocol has them. */
export const compHist = operation<[], string>(() => '')

/** What a class adds to the details of its base. */
function adds<C extends ModelClass<CElementBase>>(
  types: C | readonly C[],
  details: (object: C['prototype']) => string,
): void {
  // Wrapping and then flattening lets a single class and a list take the same path; the cast
  // restores the element type. `above` is asked with the class being registered, not with the
  // class of the object, so each level adds its fragment once and hands on upwards.
  for (const type of [types].flat() as C[])
    compHist.for(type, object => compHist.above(type, object) + details(object))
}

const yesNo = (flag: boolean) => (flag ? 'yes' : 'no')

// This text has no separator in front, unlike the later fragments. An object that cannot bear a
// name stops after its colour. For a named one that is no line, with size 16 and offsets 3 and -2,
// the colour is followed by ", font size: 16, name offset: (3, -2)".
adds(CElementGraphique, o => {
  const color = `Color: ${o.couleur.rgb()}`
  if (!o.estDeNature(ObjectNatures.NObjNommable)) return color
  const hidden = o.nomMasque ? ' (name hidden)' : ''
  // Tested here and not registered for `CDroite`, because the position belongs between the hidden
  // flag and the offset; a separate fragment would come after both.
  const along = o instanceof CDroite ? `, name position: ${o.abscisseNom}` : ''
  return `${color}, font size: ${o.tailleNom}${hidden}${along}, name offset: (${o.decX}, ${o.decY})`
})

// Points

adds(CPt, o => `, point style: "${PointMotifs.infoCompHist(o.motif)}"`)
adds(CPointAncetrePointsMobiles, o => (o.fixed ? ' (pinned down)' : ' (free)'))
adds(CPointBase, o => `\nPosition in pixels: (${o.x}, ${o.y})`)
// Each axis is judged by its own flag, and its bounds are written only when it is not free. With x
// free and y bounded by 0 and 5 the lines are "x: free" and "y: from 0 to 5".
adds(CPointBaseEnt, o => {
  const range = (free: boolean, min: CValeur, max: CValeur) =>
    free ? 'free' : say`from ${min} to ${max}`
  return `\nx: ${range(o.absLibres, o.absMin, o.absMax)}\ny: ${range(o.ordLibres, o.ordMin, o.ordMax)}`
})
adds(CPointLie, o => `, abscissa: ${o.abscisse}`)

// Lines, surfaces and marks

adds(
  CElementLigne,
  ({ style }) => `\nThickness: ${style.strokeWidth}, line style: "${style.getStrokeString()}"`,
)
adds(
  [CVecteur, CMarqueAngleOriente],
  o => `\nArrow style: ${ArrowStyles.infoCompHist(o.motifFleche)}`,
)

/**
 * `Partial` makes a lookup possibly undefined, so a style without an entry has to be caught where
 * the table is read; it then shows as empty quotes.
 */
const fills: Partial<Record<number, string>> = {
  [FillStyles.horizontal]: '-',
  [FillStyles.vertical]: '|',
  [FillStyles.bas45]: '\\',
  [FillStyles.haut45]: '/',
  [FillStyles.plein]: 'opaque',
  [FillStyles.transp]: 'transparent',
}
adds(CSurfaceAncetre, o => `, fill style: "${fills[o.styleRemplissage] ?? ''}"`)

/**
 * Each dash in a word stands for one stroke, so three strokes on a simple mark give "simple---",
 * and a final x stands for the cross.
 */
const marks: Partial<Record<number, string>> = {
  [MarkStyles.marqueSimple]: 'simple',
  [MarkStyles.marqueSimple1Trait]: 'simple-',
  [MarkStyles.marqueSimple2Traits]: 'simple--',
  [MarkStyles.marqueSimple3Traits]: 'simple---',
  [MarkStyles.marqueSimpleCroix]: 'simplex',
  [MarkStyles.marquePleine]: 'full',
  [MarkStyles.marquePleine1Trait]: 'full-',
  [MarkStyles.marquePleine2Traits]: 'full--',
  [MarkStyles.marquePleine3Traits]: 'full---',
  [MarkStyles.marquePleineCroix]: 'fullx',
}
adds(CMarqueAngleAncetre, o => `\nMark style: ${marks[o.styleMarque] ?? ''}`)

adds(CGrapheSuiteRec, o => `\nLines to the x-axis: ${yesNo(o.traitsDeRappelSurAbscisses)}`)
adds(
  CGrapheSuiteRecComplexe,
  o =>
    `\nPoint style: ${PointMotifs.infoCompHist(o.motif)}, points joined: ${yesNo(o.pointsRelies)}`,
)

// Texts, pictures and buttons

adds(CAffLiePt, o =>
  [
    o.pointLie === null ? `\nAbsolute position: (${o.xNom}, ${o.yNom})` : '',
    `\nFont size: ${o.taillePolice}`,
    // The words say on which side of its place the text lies.
    `, horizontal alignment: ${['right', 'center', 'left'][o.alignementHorizontal]}`,
    `, vertical alignment: ${['bottom', 'middle', 'top'][o.alignementVertical]}`,
    o.effacementFond ? `\nBackground color: ${o.couleurFond.rgb()}` : '',
    o instanceof CMacro ? '' : `\nBorder: ${['none', 'simple', 'raised'][o.encadrement]}`,
    `\nOffset: (${o.decX}, ${o.decY})`,
  ].join(''),
)

// The indices run left, center, right, while the horizontal alignment in the fragment for
// `CAffLiePt` runs right, center, left: 0 means "left" here and "right" there, so the two arrays
// cannot be shared. The content closes the fragment, as it may run over several lines.
adds(CCommentaire, o => {
  const align =
    o instanceof CLatex ? '' : `\nText alignment: ${['left', 'center', 'right'][o.align]}`
  return `${align}\nContent:\n${o.chaineCommentaire}`
})

type WithTraces = CMacroAnimationAvecTrace | CMacroAnimAvecTraceParVar

/** How a point or a variable is animated. */
const compInfoAnim = (o: CMacroAnimationPointLie | CMacroAnimationParVar | WithTraces) => `
Cyclic animation: ${yesNo(o.animationCyclique)}
Animation frequency: ${o.frequenceAnimationMacro}
Number of points for animation: ${o.nombrePointsPourAnimation}
Animation duration: ${o.dureeAnimation}
Direction reversed: ${yesNo(o.inverserSens)}
Return to the start at the end: ${yesNo(o.retourDepart)}
One cycle only: ${yesNo(o.unCycle)}`

// The template of `compInfoAnim` begins with a line break, which sets these details off from what
// precedes them. Its lines stand at the left margin because any indentation would become part of
// the text.
adds([CMacroAnimationPointLie, CMacroAnimationParVar], compInfoAnim)
adds(
  [CMacroAnimationAvecTrace, CMacroAnimAvecTraceParVar],
  o => `${compInfoAnim(o)}\nTraces erased after each cycle: ${yesNo(o.effacementFinCycle)}`,
)
