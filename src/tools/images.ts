import type { Fields, Form } from '../dialogs/form'
import { appartientParDefinition } from '../editing/incidence'
import { ObjectNatures } from '../kernel/base/kinds'
import { PointMotifs } from '../kernel/base/styles'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { create } from '../kernel/model/record'
import {
  CArcDeCercleImage,
  CCercleImage,
  CDemiDroiteImage,
  CDroiteImage,
  CPointImage,
} from '../objects/display/images'
import type { CLieuDeBase } from '../objects/display/loci'
import { CSymetrieAxiale, type CTransformation } from '../objects/display/transformations'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../objects/geometry/polygons'
import { CSegment } from '../objects/geometry/segments'
import { anImageable, type Kind } from './kinds'
import type { Given, Step, Workshop } from './sequence'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/** Where objects are built that need others, which may be there already. */
export interface Site extends Workshop {
  addMissing<T extends CElementBase>(object: T): T
}

const {
  NTtPoint,
  NDroite,
  NDemiDroite,
  NCercle,
  NArc,
  NSegment,
  NPolygone,
  NLigneOuPoly,
  NLieuDiscret,
} = ObjectNatures

/** Whether a point is its own image: the centre, and all that stays on the axis. */
function isFixed(point: CPt, transformation: CTransformation): boolean {
  if (transformation instanceof CSymetrieAxiale)
    return appartientParDefinition(point, transformation.axe)
  return (transformation as { readonly centre?: CPt }).centre === point
}

/**
 * The image of an object, yet to be added. Segments and polygons join the images of their corners, a
 * locus is drawn by the image of its point; these are added where they are missing.
 */
export function imageOf(
  site: Site,
  object: CElementGraphique,
  transformation: CTransformation,
): CElementGraphique {
  const { list, styles } = site
  const line = styles.line()
  const pointImage = (antecedent: CPt, look = {}) =>
    create(CPointImage, list, { ...styles.point(), ...look, antecedent, transformation })
  const corner = (point: CPt) =>
    isFixed(point, transformation) ? point : site.addMissing(pointImage(point))

  if (object.estDeNature(NTtPoint)) return pointImage(object)
  if (object.estDeNature(NSegment)) {
    const { point1, point2 } = object
    return create(CSegment, list, { ...line, point1: corner(point1), point2: corner(point2) })
  }
  if (object.estDeNature(NDroite)) {
    const antecedent = object
    return create(CDroiteImage, list, { ...line, abscisseNom: 0.9, antecedent, transformation })
  }
  if (object.estDeNature(NDemiDroite))
    return create(CDemiDroiteImage, list, { ...line, antecedent: object, transformation })
  if (object.estDeNature(NCercle))
    return create(CCercleImage, list, { ...line, antecedent: object, transformation })
  if (object.estDeNature(NArc))
    return create(CArcDeCercleImage, list, { ...line, antecedent: object, transformation })
  if (object.estDeNature(NLigneOuPoly)) {
    const type = object.estDeNature(NPolygone) ? CPolygone : CLigneBrisee
    const colPoints = object.colPoints.map(corner)
    return create(type, list, { ...line, colPoints })
  }
  const locus = (object as CLieuDeBase).creeClone()
  const hidden = { masque: true, motif: PointMotifs.petitRond }
  const pointATracer = site.addMissing(pointImage(locus.pointATracer, hidden))
  const own = { impProto: null, estElementFinal: false, tag: '' }
  const { couleur, style } = line
  const look = object.estDeNature(NLieuDiscret) ? { motif: styles.stylePoint } : { style }
  return Object.assign(locus, { couleur, ...look, pointATracer, ...own })
}

export interface ImagesRow<
  D extends readonly Step[],
  F extends Fields | undefined,
  T extends CTransformation,
> extends Omit<Tool, 'run' | 'styles'> {
  /** What the transformation is made from, designated one after another. */
  readonly define: D
  /** What is asked for then. */
  readonly form?: F extends Fields ? Form<F> : undefined
  make(workshop: Workshop, ...given: Given<D, F>): T
  /** What shows how the pointer's image comes about. */
  readonly guide: Guide<T>
  /** What can be mapped, where that is not everything. */
  readonly maps?: Kind<CElementGraphique>
}

export type Guide<T extends CTransformation> = (
  workshop: Workshop,
  transformation: T,
  mousePoint: CPt,
  image: CPt,
) => readonly CElementBase[]

/** Makes images by a transformation, one after another, each a step of its own. */
export function makeImages<T extends CTransformation>(
  run: ToolRun,
  made: T,
  guide: Guide<T>,
  maps: Kind<CElementGraphique> = { ...anImageable, mask: run.app.natPourImages() },
): Promise<void> {
  // An equal transformation that the figure has is used again.
  const transformation = run.addMissing(made)
  const preview = (antecedent: CPt) => {
    const look = { motif: PointMotifs.petitRond, nomMasque: true }
    const image = create(CPointImage, run.list, { ...look, antecedent, transformation })
    return [image, ...guide(run, transformation, antecedent, image)]
  }
  return run.stage(async () => {
    const object = await run.pick(maps, { hint: 'indImTrans', preview })
    const before = run.list.longueur()
    const isOwnImage = object.estDeNature(NTtPoint) && isFixed(object, transformation)
    const image = isOwnImage ? object : imageOf(run, object, transformation)
    // Where corners are new as well, something of it can be seen.
    await run.addNew(image, { asksOutside: run.list.longueur() === before })
    run.commit()
  })
}

/** A tool that makes a transformation, and then images by it. */
export function images<
  const D extends readonly Step[],
  T extends CTransformation,
  F extends Fields | undefined = undefined,
>(row: ImagesRow<D, F, T>): ImagesRow<D, F, T> & Tool {
  const { define, form, make, guide, maps } = row
  return {
    ...row,
    styles: ['point', 'line'],
    async run(run) {
      const given: unknown[] = []
      for (const [kind, hint] of define) given.push(await run.pick(kind, { hint }))
      if (form) given.push(await run.ask(form as Form<Fields>))
      await makeImages(run, make(run, ...(given as Given<D, F>)), guide, maps)
    },
  }
}
