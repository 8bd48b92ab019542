/*
 * Gives scripts their circles, arcs, polygons, surfaces, axes, loci and function curves, as one
 * table of operations keyed by the name a script calls. An entry mostly goes through op, which
 * reads the arguments named in its strings and hands them to a small maker; the maker creates the
 * object in list and spreads in the looks that styles holds for the call. Makers that differ by
 * class or argument name alone share a helper. Conditions on the arguments are tested before
 * anything is created, while addCurve must also judge the finished curve and takes its additions
 * back when it is of no use.
 */
import { genereNomPourCalcul } from '../../calculation/language/names'
import type { CFonc } from '../../calculation/objects/CCalcul'
import { ajouteCourbe } from '../../editing/curves'
import { retire } from '../../editing/remove'
import { RgbaColor } from '../../kernel/base/colors'
import { CalcNatures, ObjectNatures } from '../../kernel/base/kinds'
import { asWhole } from '../../kernel/base/numbers'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { ClassOf } from '../../kernel/model/COb'
import { getDimf } from '../../kernel/model/listDisplay'
import { genereNomPourPointOuDroite } from '../../kernel/model/listNames'
import { create } from '../../kernel/model/record'
import { isTooHeavy } from '../../kernel/model/work'
import { Builder } from '../../objects/Builder'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CLieuDePoints } from '../../objects/display/loci'
import {
  CArcDeCercle,
  CArcDeCercleDirect,
  CArcDeCercleIndirect,
  CGrandArcDeCercle,
} from '../../objects/geometry/arcs'
import { CCercleOR } from '../../objects/geometry/circles'
import { CRepere } from '../../objects/geometry/frame'
import type { CPointLie } from '../../objects/geometry/linkedPoints'
import { CLieuObjetParPtLie } from '../../objects/geometry/objectLoci'
import type { CPt } from '../../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../../objects/geometry/polygons'
import { cerOA } from '../../tools/circleTools'
import { inside } from '../../tools/surfaceTools'
import type { Amount } from '../amounts'
import { type Operation, op, stroke } from '../operation'

/**
 * The names are cut at each single space, so a doubled space would yield an empty option name.
 */
const fill = 'color fillStyle opacity'

/**
 * The class decides which arc is drawn through the same three points: o is the centre, a the
 * start, and b is stored as the end.
 */
const arcTo = (type: ClassOf<CArcDeCercle>) =>
  op('o a b', stroke, ({ list, styles }, { o, a, b }) =>
    create(type, list, { ...styles.line(), o, a, pointFinArc: b }),
  )
/**
 * Here the arc ends by an angle at the centre instead of a point, so it is x.angle that is stored,
 * not x.value as for a radius.
 */
const arcBy = (type: ClassOf<CArcDeCercle>) =>
  op('o a x', stroke, ({ list, styles }, { o, a, x }) =>
    create(type, list, { ...styles.line(), o, a, angleAuCentre: x.angle }),
  )

/** A list of points can come alone, beside looks, or among options. */
function throughPoints(type: ClassOf<CPolygone | CLigneBrisee>, closed: boolean): Operation {
  // A polygon stores its first point again at the end, so A, B, C becomes A, B, C, A; a broken
  // line keeps the list as given.
  const operation = op('points', stroke, ({ list, styles }, { points }) =>
    create(type, list, {
      ...styles.line(),
      colPoints: closed ? [...points, points[0]] : points,
    }),
  )
  // Only run is replaced: the argument names and the kind of result stay those of the inner
  // operation, which still does all the reading and creating.
  return {
    ...operation,
    // Brings every form of call to one options object. ('A', 'B', 'C') and (['A', 'B', 'C']) both
    // give points A, B, C without looks. (['A', 'B', 'C'], 'red') has an array in first place, so
    // the rest are read as color, lineStyle and thickness in that order. A lone value that is not
    // an array, even when wrapped in an array of one, goes on unchanged, as it may be the options
    // object itself.
    run(scene, given) {
      const asked = given.length === 1 ? given[0] : given
      if (!Array.isArray(asked)) return operation.run(scene, [asked])
      if (asked.length === 1 && !Array.isArray(asked[0])) return operation.run(scene, asked)
      const [points, color, lineStyle, thickness] = Array.isArray(asked[0]) ? asked : [asked]
      return operation.run(scene, [{ points, color, lineStyle, thickness }])
    },
  }
}

/** How many samples a curve has. */
function samples({ given }: Amount): number {
  // A count that is not a plain number, such as a formula, becomes NaN, which isInteger refuses. A
  // count above 5000 ends in the same error as one below 4.
  const count = typeof given === 'number' ? asWhole(given) : Number.NaN
  if (Number.isInteger(count) && count >= 4 && count <= 5000) return count
  throw new Error('Point locus error: x must be a constant integer, at least 4')
}

/**
 * Besides testing the nature, this narrows the type, so that the point can be passed on as
 * pointLieGenerateur without a cast.
 */
const isLinked = (point: CPt): point is CPointLie => point.estDeNature(ObjectNatures.NPointLie)

/**
 * The three surface operations differ only in the name under which the script gives the edge. The
 * cast has no effect at run time: the tool receives whatever was read under that name.
 */
const surface = (name: 'c' | 'poly' | 'edge') =>
  op(name, fill, (site, options) =>
    inside.make(site, (options as Record<string, unknown>)[name] as CPolygone),
  )

/**
 * With satisfies each entry is checked as an Operation while the exact keys stay known to the
 * compiler. The keys must also differ from those of the other tables, since in the merged object a
 * later table silently replaces an equal key.
 */
export const curveOperations = {
  addCircleOA: op('o a', stroke, (w, { o, a }) => cerOA.make(w, o, a)),
  addCircleOr: {
    ...op('o r', stroke, ({ list, styles }, { o, r }) =>
      create(CCercleOR, list, { ...styles.line(), o, r: r.value }),
    ),
    // Without a unit length the radius r cannot be turned into a size on the figure, whatever its
    // value, so this condition belongs to the figure and not to the arguments.
    needs(list: CListeObjets) {
      if (list.pointeurLongueurUnite === null)
        throw new Error('A circle given by its radius needs a unit length in the figure')
    },
  },
  addArcOAB: arcTo(CArcDeCercle),
  addArcOAx: arcBy(CArcDeCercle),
  addArcMajorOAB: arcTo(CGrandArcDeCercle),
  addArcMajorOAx: arcBy(CGrandArcDeCercle),
  addArcDirectOAB: arcTo(CArcDeCercleDirect),
  addArcIndirectOAB: arcTo(CArcDeCercleIndirect),
  addPolygon: throughPoints(CPolygone, true),
  addBrokenLine: throughPoints(CLigneBrisee, false),
  addSurfaceCircle: surface('c'),
  addSurfacePoly: surface('poly'),
  addSurface: surface('edge'),
  addDuplicatedObject: op('elt', '', ({ list, styles }, { elt: elementDuplique }) => {
    // The nature mask decides which kinds can be duplicated; it is tested first so that a refused
    // object adds nothing to the list.
    if (!elementDuplique.estDeNature(ObjectNatures.NTtObjPourDup))
      throw new Error('An object of this type cannot be duplicated')
    // The operation offers no colour option, so the duplicate takes couleur from its source, and
    // only masque and tag from the looks of the call. Either of these may be undefined.
    const { masque, tag } = styles.line() as { masque?: boolean; tag?: string }
    const { couleur } = elementDuplique
    return create(CObjetDuplique, list, { couleur, masque, tag, elementDuplique })
  }),
  addSystemOfAxis: op(
    'o a b',
    'verticalGrid horizontalGrid hidden',
    ({ list, styles }, { o, a: i, b: j, verticalGrid, horizontalGrid, dottedGrid }) =>
      create(CRepere, list, {
        ...styles.line(),
        o,
        i,
        j,
        pointilles: dottedGrid ?? false,
        // Lines that stand upright follow one another along the horizontal axis.
        quadrillageHorizontal: verticalGrid ?? false,
        quadrillageVertical: horizontalGrid ?? false,
      }),
    { usualColor: new RgbaColor(230, 230, 230) },
  ),
  addPointLocus: op('a b x', stroke, ({ list, styles }, { a, b, x, closed = false }) => {
    if (!isLinked(b))
      throw new Error(`Point locus error: ${b.nom}, given as b, is not a linked point`)
    // A point that does not depend on b would not move with it and would trace nothing. The roles
    // cannot be swapped: a is traced, b drives it.
    if (!a.depDe(b))
      throw new Error(`Point locus error: ${a.nom}, given as a, does not depend on point ${b.nom}`)
    const own = { pointATracer: a, pointLieGenerateur: b, nombreDePoints: samples(x) }
    const look = { ...styles.line(), fermeOuNon: closed, gestionDiscontinuite: true }
    return create(CLieuDePoints, list, { ...look, ...own })
  }),
  addObjectLocus: op('elt a x', 'color', ({ list, styles }, { elt, a, x }) => {
    if (!isLinked(a))
      throw new Error(`Object locus error: ${a.nom}, given as a, is not a linked point`)
    if (!elt.depDe(a))
      throw new Error(
        'Object locus error: the object given as elt does not depend on the linked point a',
      )
    // The number of traces is passed on as x.value and does not go through samples, so no constant
    // is demanded here.
    const own = { elementAssocie: elt, pointLieGenerateur: a, nombreTraces: x.value }
    return create(CLieuObjetParPtLie, list, { ...styles.line(), ...own })
  }),
  addCurve: op(
    'calc x',
    `${stroke} rep`,
    ({ list, styles, scene }, { calc, x, rep, tag = '', hidden: masque = false }) => {
      if (!calc.estDeNatureCalcul(CalcNatures.NFoncR1Var))
        throw new Error('Error in addCurve: argument must be a real function')
      // Both this check and the one for the frame come before the list grows, so their errors need
      // no clean-up.
      const nombreDePoints = samples(x)
      if (!rep) throw new Error('The figure has no frame')
      // Marks where the new objects will begin. With 12 objects in the list, start is 12 and
      // slice(12) later gives exactly what ajouteCourbe appended, helpers included.
      const start = list.longueur()
      const names = [
        genereNomPourPointOuDroite(list, 'x'),
        genereNomPourCalcul(list, 'x'),
        genereNomPourCalcul(list, 'y'),
      ] as const
      const look = { couleur: styles.getCouleur(), style: styles.getStyleTrait(), tailleNom: 15 }
      const hidden = { pointLieMasque: true, pointATracerMasque: true, gestionDiscontinuite: true }
      const curve = ajouteCourbe(new Builder(list), rep, calc as CFonc, {
        ...look,
        ...hidden,
        noms: names,
        nombreDePoints,
      })
      // Existence and position can be tested only once the new objects have been computed.
      const added = list.col.slice(start)
      list.recalcule(added, false)
      if (!curve.existe || !curve.dansFen(getDimf(list))) {
        const reason = added.some(isTooHeavy)
          ? 'takes too long to compute'
          : 'lies outside the figure'
        // The whole batch goes, not the curve alone; otherwise its hidden helper objects would
        // stay in the figure after the error.
        retire(list, added)
        throw new Error(`Error in addCurve: the curve ${reason}`)
      }
      // Set before the objects are shown, so that a curve asked for as hidden is already masked
      // when it is first drawn.
      Object.assign(curve, { tag, masque })
      scene.show(added)
      return curve
    },
    { frame: 'needed' },
  ),
} satisfies Record<string, Operation>
