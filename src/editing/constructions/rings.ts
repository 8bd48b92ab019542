/*
 * Fills the area between two closed borders. Each kind of border pairs the source to ask for with
 * a way to get a closed curve from it: a circle or a polygon gets a bound point and the locus of
 * that point, while a locus is taken as it stands. A ring asks for both sources, turns them into
 * curves and spans one surface between these.
 */
import { RgbaColor } from '../../kernel/base/colors'
import { defaultFillOpacity } from '../../kernel/base/constants'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { Builder } from '../../objects/Builder'
import { type CLieuDeBase, CLieuDePoints } from '../../objects/display/loci'
import { CSurfaceDeuxLieux } from '../../objects/display/locusSurfaces'
import type { CCercle } from '../../objects/geometry/circles'
import {
  type CPointLie,
  CPointLieCercle,
  CPointLieLigne,
} from '../../objects/geometry/linkedPoints'
import type { CPolygone } from '../../objects/geometry/polygons'
import { construction } from './construction'
import { aCircle, aLocus, aPolygon, type Source } from './sources'

/** A kind of border, and the closed curve along it. */
interface Border<T extends CElementBase> {
  readonly source: Source<T>
  curve(b: Builder, object: T): CLieuDeBase
}

/**
 * The same point generates and traces, so the locus runs along the very line that the point is
 * bound to. It turns a circle or a polygon into the kind of object that the surface takes as a
 * border.
 */
const closed = (b: Builder, pointATracer: CPointLie) =>
  b.add(CLieuDePoints, {
    pointATracer,
    pointLieGenerateur: pointATracer,
    nombreDePoints: 1000,
    fermeOuNon: true,
    gestionDiscontinuite: false,
  })

const circle: Border<CCercle> = {
  source: aCircle,
  curve: (b, cercleLie) => closed(b, b.add(CPointLieCercle, { cercleLie })),
}
const polygon: Border<CPolygone> = {
  source: aPolygon,
  curve: (b, ligneLiee) => closed(b, b.add(CPointLieLigne, { ligneLiee })),
}
/**
 * Adds nothing to the figure, since the object given is already a locus.
 */
const locus: Border<CLieuDeBase> = { source: aLocus, curve: (_b, object) => object }

const couleur = RgbaColor.colorWithOpacity(RgbaColor.black, defaultFillOpacity)

/** What lies between two closed curves. */
function ring<A extends CElementBase, B extends CElementBase>(
  name: string,
  one: Border<A>,
  other: Border<B>,
) {
  // The order of the borders is the order of the sources: `couronneCerclePoly` takes the circle
  // first, then the polygon.
  return construction(name, [one.source, other.source], (b, first, second) => {
    const [bord, deuxiemeLieu] = [one.curve(b, first), other.curve(b, second)]
    return { ring: b.add(CSurfaceDeuxLieux, { couleur, bord, deuxiemeLieu }) }
  })
}

export const couronne = ring('Couronne', circle, circle)
export const couronneCerclePoly = ring('CouronneCerclePoly', circle, polygon)
export const couronnePolys = ring('CouronnePolys', polygon, polygon)
export const couronneCercleLieu = ring('CouronneCercleLieu', circle, locus)
export const couronnePolyLieu = ring('CouronnePolyLieu', polygon, locus)
