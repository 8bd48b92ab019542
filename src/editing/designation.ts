/*
 * Chooses the few words that name what the pointer is about to designate. The operation answers
 * with the key of a text, not the text itself, so its caller still has to look that up in the
 * current language. An object for which no class is registered gets `desAPreciser`.
 */
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CMarqueAngleAncetre } from '../objects/display/angleMarks'
import { CObjetDuplique } from '../objects/display/CObjetDuplique'
import { CLieuDiscretDeBase } from '../objects/display/discreteLoci'
import { CLieuDeBase } from '../objects/display/loci'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../objects/display/sequenceGraphs'
import { CDemiPlan, CSurface } from '../objects/display/surfaces'
import { CArcDeCercleAncetre } from '../objects/geometry/arcs'
import { CCercle } from '../objects/geometry/circles'
import { CDemiDroite, CDroiteAncetre } from '../objects/geometry/lines'
import { CLieuObjetAncetre } from '../objects/geometry/objectLoci'
import { CPt } from '../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../objects/geometry/polygons'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { CMacro } from '../objects/macros/CMacro'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { CImage } from '../objects/texts/CImage'
import { CLatex } from '../objects/texts/CLatex'
import { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { type ModelClass, operation } from './operation'

/** What the pointer would designate, in a few words: "this circle". */
export const chaineDesignation = operation<[], TextKey>(() => 'desAPreciser')

/**
 * Pairs a class with the key for its objects. The declared type makes the compiler refuse a key
 * that the texts don't have. Some rows name a common ancestor, such as `CDroiteAncetre` or
 * `CArcDeCercleAncetre`, so that a family shares one wording, and two keys serve two classes each:
 * `desLieuPoint` and `desGrapheSuiteRec`.
 */
const words: readonly (readonly [ModelClass<CElementBase>, TextKey])[] = [
  [CPt, 'desPoint'],
  [CDroiteAncetre, 'desDroite'],
  [CDemiDroite, 'desDemiDroite'],
  [CSegment, 'desSegment'],
  [CVecteur, 'desVecteur'],
  [CCercle, 'desCercle'],
  [CArcDeCercleAncetre, 'desArc'],
  [CPolygone, 'desPolygone'],
  [CLigneBrisee, 'desLigneBrisee'],
  [CSurface, 'desSurface'],
  [CDemiPlan, 'desDemiPlan'],
  [CMarqueAngleAncetre, 'desMarqueAngle'],
  [CMarqueSegment, 'desMarqueSegment'],
  [CLieuDeBase, 'desLieuPoint'],
  [CLieuDiscretDeBase, 'desLieuPoint'],
  [CLieuObjetAncetre, 'desLieuObjet'],
  [CGrapheSuiteRec, 'desGrapheSuiteRec'],
  [CGrapheSuiteRecComplexe, 'desGrapheSuiteRec'],
  [CObjetDuplique, 'desObjetDuplique'],
  [CCommentaire, 'desCommentaire'],
  [CLatex, 'desLatex'],
  [CValeurAffichee, 'desAffichageValeur'],
  [CEditeurFormule, 'desEditeur'],
  [CImage, 'desImage'],
  [CMacro, 'desMacro'],
]
// The object plays no part in the answer, only its class; each turn of the loop has a `key` of its
// own for the function to keep.
for (const [type, key] of words) chaineDesignation.for(type, () => key)
