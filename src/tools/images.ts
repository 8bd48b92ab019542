import type { Fields, Form, Values } from '../dialogs/form'
import { ObjectNatures } from '../kernel/base/kinds'
import { PointMotifs } from '../kernel/base/styles'
import type { TextKey } from '../kernel/base/texts'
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
import type { CTransformation } from '../objects/display/transformations'
import type { CArcDeCercleAncetre } from '../objects/geometry/arcs'
import type { CCercle } from '../objects/geometry/circles'
import type { CDemiDroite, CDroite } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import { CLigneBrisee, type CLignePolygonaleAncetre, CPolygone } from '../objects/geometry/polygons'
import { CSegment } from '../objects/geometry/segments'
import { anImageable, type Kind } from './kinds'
import type { Workshop } from './sequence'
import type { Tool } from './Tool'

/** Where objects are built that need others, which may be there already. */
export interface Site extends Workshop {
  addMissing<T extends CElementBase>(object: T): T
}

const { NTtPoint, NDroite, NDemiDroite, NCercle, NArc, NSegment, NPolygone, NLigneOuPoly } =
  ObjectNatures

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
  const corner = (point: CPt) => site.addMissing(pointImage(point))

  if (object.estDeNature(NTtPoint)) return pointImage(object as CPt)
  if (object.estDeNature(NSegment)) {
    const { point1, point2 } = object as CSegment
    return create(CSegment, list, { ...line, point1: corner(point1), point2: corner(point2) })
  }
  if (object.estDeNature(NDroite)) {
    const antecedent = object as CDroite
    return create(CDroiteImage, list, { ...line, abscisseNom: 0.9, antecedent, transformation })
  }
  if (object.estDeNature(NDemiDroite)) {
    const antecedent = object as CDemiDroite
    return create(CDemiDroiteImage, list, { ...line, antecedent, transformation })
  }
  if (object.estDeNature(NCercle))
    return create(CCercleImage, list, { ...line, antecedent: object as CCercle, transformation })
  if (object.estDeNature(NArc)) {
    const antecedent = object as CArcDeCercleAncetre
    return create(CArcDeCercleImage, list, { ...line, antecedent, transformation })
  }
  if (object.estDeNature(NLigneOuPoly)) {
    const type = object.estDeNature(NPolygone) ? CPolygone : CLigneBrisee
    const colPoints = (object as CLignePolygonaleAncetre).colPoints.map(corner)
    return create(type, list, { ...line, colPoints })
  }
  const locus = (object as CLieuDeBase).creeClone()
  const hidden = { masque: true, motif: PointMotifs.petitRond }
  const pointATracer = site.addMissing(pointImage(locus.pointATracer, hidden))
  const own = { impProto: null, estElementFinal: false, tag: '' }
  return Object.assign(locus, { couleur: line.couleur, style: line.style, pointATracer, ...own })
}

type Define = readonly (readonly [kind: Kind<CElementGraphique>, hint: TextKey])[]

type Defined<D extends Define> = {
  -readonly [I in keyof D]: D[I] extends readonly [Kind<infer T>, TextKey] ? T : never
}

interface ImagesRow<D extends Define, F extends Fields, T extends CTransformation>
  extends Omit<Tool, 'run' | 'styles'> {
  /** What the transformation is made from, designated one after another. */
  readonly define: D
  readonly form: Form<F>
  make(workshop: Workshop, ...given: [...Defined<D>, Values<F>]): T
  /** What shows how the pointer's image comes about. */
  guide(
    workshop: Workshop,
    transformation: T,
    mousePoint: CPt,
    image: CPt,
  ): readonly CElementGraphique[]
}

/**
 * A tool that makes a transformation and then images by it, one after another, each a step of its own.
 * An equal transformation that the figure has is used again.
 */
export function images<const D extends Define, F extends Fields, T extends CTransformation>(
  row: ImagesRow<D, F, T>,
): ImagesRow<D, F, T> & Tool {
  const { define, form, make, guide } = row
  return {
    ...row,
    styles: ['point', 'line'],
    async run(run) {
      const given: unknown[] = []
      for (const [kind, hint] of define) given.push(await run.pick(kind, { hint }))
      given.push(await run.ask(form))
      const made = make(run, ...(given as [...Defined<D>, Values<F>]))
      const transformation = run.addMissing(made)
      const preview = (antecedent: CPt) => {
        const look = { motif: PointMotifs.petitRond, nomMasque: true }
        const image = create(CPointImage, run.list, { ...look, antecedent, transformation })
        return [image, ...guide(run, transformation, antecedent, image)]
      }
      await run.stage(async () => {
        const object = await run.pick(anImageable, { hint: 'indImTrans', preview })
        const before = run.list.longueur()
        const image = imageOf(run, object, transformation)
        // Where corners are new as well, something of it can be seen.
        await run.addNew(image, { asksOutside: run.list.longueur() === before })
        run.commit()
      })
    },
  }
}
