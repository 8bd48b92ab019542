import { CCalcul, CFonc } from '../../calculation/objects/CCalcul'
import type { CValDyn } from '../../calculation/objects/CValDyn'
import { CMatrice } from '../../calculation/objects/matrices'
import { CLongueur } from '../../calculation/objects/measures'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { create } from '../../kernel/model/record'
import { type CLieuDeBase, CLieuDePoints } from '../../objects/display/loci'
import { type CCercle, CCercleOA } from '../../objects/geometry/circles'
import { CRepere } from '../../objects/geometry/frame'
import { CDroite, type CDroiteAncetre } from '../../objects/geometry/lines'
import { CPt } from '../../objects/geometry/points'
import { CPolygone } from '../../objects/geometry/polygons'

/**
 * What a construction asks for, as a sample of it. The formulas of the construction call a source by
 * the name of its sample.
 */
export type Source<T extends CElementBase = CElementBase> = (list: CListeObjets) => T

export const aPoint: Source<CPt> = list => new CPt(list)

/** A point that gets a name if it has none, since a measure is called by it. */
export const aNamedPoint =
  (nom: string): Source<CPt> =>
  list =>
    create(CPt, list, { nom })

export const aFrame: Source<CRepere> = list => new CRepere(list)
export const aLine: Source<CDroiteAncetre> = list => new CDroite(list)
export const aCircle: Source<CCercle> = list => new CCercleOA(list)
export const aPolygon: Source<CPolygone> = list => new CPolygone(list)
export const aLocus: Source<CLieuDeBase> = list => new CLieuDePoints(list)

export const aLength: Source<CLongueur> = list =>
  create(CLongueur, list, { point1: new CPt(list), point2: new CPt(list) })

export const aNumber =
  (nomCalcul: string): Source<CValDyn> =>
  list =>
    create(CCalcul, list, { nomCalcul })

export const numbers = (names: string): readonly Source<CValDyn>[] => names.split(' ').map(aNumber)

export const aFunction =
  (nomCalcul: string): Source<CFonc> =>
  list =>
    create(CFonc, list, { nomCalcul })

export const aMatrix =
  (nomCalcul: string): Source<CValDyn> =>
  list =>
    create(CMatrice, list, { nomCalcul })
