/*
 * Describes what is shown as text: comments, LaTeX, displayed values, formula editors and images.
 * Long forms extend the short one with the point the text hangs from and, for some, its angle.
 */
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import type { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { CImage } from '../../objects/texts/CImage'
import { CLatex } from '../../objects/texts/CLatex'
import { CValeurAffichee } from '../../objects/texts/CValeurAffichee'
import { say, T } from '../sentence'
import { getNom } from './composedNames'
import { info, infoHist, lines } from './infoHist'

/** Goes on with the point at which a text hangs, where there is one. */
const attache = ({ pointLie }: CAffLiePt) => (pointLie === null ? '' : say` ${T.liea} ${pointLie}`)

/** The angle by which a text is turned. */
const infoAngle = ({ angText }: CAffLiePt) => say`${T.Angle} : ${angText}`

info.for(CCommentaire, o => say`${o} : ${T.Commentaire}`)
info.for(CLatex, o => say`${o} : ${T.chinfo167}`)
// `attache` is empty or starts with a space, so it is added to the first line with `+`; given to
// `lines` it would become a line of its own.
infoHist.for(CCommentaire, o => lines(info(o) + attache(o), infoAngle(o)))
info.for(CValeurAffichee, o => say`${getNom(o)} : ${T.AffichageValeur} ${T.of} ${o.valeurAssociee}`)
// Quotes show where the text before and after the value begins and ends, spaces included.
infoHist.for(CValeurAffichee, o =>
  lines(
    info(o) + attache(o),
    say`${T.EnTete} "${o.enTete}"`,
    say`${T.SuiviDe} "${o.postChaine}"`,
    infoAngle(o),
  ),
)
info.for(CEditeurFormule, o => say`${T.EditeurFormule} ${T.of} ${o.calculAssocie}`)
info.for(CImage, o => say`${getNom(o)} : ${T.Image}`)
infoHist.for([CEditeurFormule, CImage], o => info(o) + attache(o))
infoHist.for(CObjetDuplique, o => getNom(o))
