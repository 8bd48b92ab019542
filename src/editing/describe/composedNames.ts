import { ObjectNatures } from '../../kernel/base/kinds'
import { getText, type TextKey } from '../../kernel/base/texts'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { CMarqueAngleAncetre } from '../../objects/display/angleMarks'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CLieuDeBase } from '../../objects/display/loci'
import { CArcDeCercleAncetre } from '../../objects/geometry/arcs'
import { CCercle } from '../../objects/geometry/circles'
import { CSegmentClone } from '../../objects/geometry/clones'
import { CRepere } from '../../objects/geometry/frame'
import { CDemiDroite, CDroite, CDroiteAB } from '../../objects/geometry/lines'
import { CPt } from '../../objects/geometry/points'
import {
  CLigneBrisee,
  type CLignePolygonaleAncetre,
  CPolygone,
} from '../../objects/geometry/polygons'
import { CSegment, CVecteur } from '../../objects/geometry/segments'
import { type ModelClass, operation } from '../operation'
import { getName, say, T } from '../sentence'

/**
 * The name by which lists and descriptions call an object. What has no name of its own is called by
 * its points; other drawn objects have none until somebody names them.
 */
export const getNom = operation<[], string>(object =>
  object.estDeNature(ObjectNatures.NTtObj) ? object.nom : object.getNom(),
)

/** The way from vertex to vertex; around a polygon it ends where it began. */
export const nomSommets = (line: CLignePolygonaleAncetre): string =>
  line.sommets().map(getName).join('')

export const nomSommetsPolygone = (polygon: CPolygone): string =>
  polygon.sommets().slice(0, -1).map(getName).join('')

/** The two ends, as in "vector AB". */
export const extremites = ({ point1, point2 }: CSegment): string => say`${point1}${point2}`

getNom.for(CDroiteAB, ({ a, b }) => say`(${a}${b})`)
getNom.for(CSegment, segment => `[${extremites(segment)}]`)
getNom.for(CSegmentClone, segment => segment.nom)
getNom.for(CVecteur, vector => say`${T.Vect} ${extremites(vector)}`)
getNom.for(CRepere, ({ o, i, j }) => say`(${o},${i},${j})`)
getNom.for(CLigneBrisee, line => say`${T.LigneBrisee} ${nomSommets(line)}`)
getNom.for(CPolygone, polygon => say`${T.Polygone} ${nomSommetsPolygone(polygon)}`)
getNom.for(CObjetDuplique, o => say`${T.chinfo233} ${designe(o.elementDuplique)}`)

export const listeNoms = (objects: readonly CElementBase[]): string =>
  objects.map(object => getNom(object)).join(', ')

/** What an object is, as a sentence goes on with it: "circle", in French "le cercle". */
export const getTypeName = operation<[], string>(() => '')

const kinds: readonly (readonly [ModelClass<CElementBase>, TextKey])[] = [
  [CPt, 'Point'],
  [CDroite, 'laDroite'],
  [CDemiDroite, 'laDemiDroite'],
  [CSegment, 'leSegment'],
  [CVecteur, 'leVecteur'],
  [CCercle, 'leCercle'],
  [CArcDeCercleAncetre, 'lArc'],
  [CLieuDeBase, 'leLieu'],
  [CLigneBrisee, 'laLigneBrisee'],
  [CPolygone, 'lePolygone'],
]
for (const [type, key] of kinds) getTypeName.for(type, () => getText(key))
// A mark is drawn as a circle is, but is none.
getTypeName.for(CMarqueAngleAncetre, () => '')

/** What `getNom` calls by its kind, "vector AB", has its points for a name. */
const nomSansType = operation<[], string>(getNom)
nomSansType.for(CVecteur, extremites)
nomSansType.for(CLigneBrisee, nomSommets)
nomSansType.for(CPolygone, nomSommetsPolygone)

/** An object after its kind, where a sentence goes on with it: "segment [AB]". */
export const avecType = (object: CElementGraphique): string =>
  say`${getTypeName(object)} ${nomSansType(object)}`

/** An object where a sentence goes on with it: "[AB]", but "vector AB". */
export const designe = operation<[], string>(getNom)
designe.for([CVecteur, CLigneBrisee, CPolygone], avecType)
