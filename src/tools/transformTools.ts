/*
 * Declares the tools that map objects by a transformation. Most are descriptions handed to
 * `images`: what is picked first, which form asks for values, how these become a transformation
 * object, and a `guide` that draws how an image comes about. The guides share the small helpers at
 * the top, which create auxiliary objects between the pointer and its image. Only `trans` runs its
 * own picks, as it starts from a vector or from two points, and then hands its transformation to
 * `makeImages`.
 */
import {
  dilationForm,
  inversionForm,
  rotationForm,
  similarityForm,
  vectorForm,
} from '../dialogs/geometryForms'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { ArrowStyles, MarkStyles } from '../kernel/base/styles'
import { create } from '../kernel/model/record'
import { CMarqueAngleDroit, CMarqueAngleOriente } from '../objects/display/angleMarks'
import { CPointImage } from '../objects/display/images'
import {
  CHomothetie,
  CInversion,
  CRotation,
  CSimilitude,
  CSymetrieAxiale,
  CSymetrieCentrale,
  CTranslation,
  CTranslationParCoord,
  CTransParVect,
} from '../objects/display/transformations'
import { CDroitePerpendiculaire } from '../objects/geometry/derivedLines'
import { CMilieu } from '../objects/geometry/derivedPoints'
import type { CPt } from '../objects/geometry/points'
import { CMarqueSegment } from '../objects/geometry/segmentMark'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { type Guide, images, makeImages } from './images'
import { aLine, aPoint, aVector, either } from './kinds'
import { aFrame, aUnitLength } from './needs'
import type { Workshop } from './sequence'
import type { Tool } from './Tool'

// What a preview shows of how an image comes about

const stroke = ({ list }: Workshop, kind: number, width = 1) => ({
  style: new StrokeStyle(list, kind, width),
})
const dotted = (w: Workshop) => ({
  ...stroke(w, StrokeStyle.styleTraitPointille),
  nomMasque: true,
})

const way = (w: Workshop, point1: CPt, point2: CPt) =>
  create(CSegment, w.list, { ...dotted(w), point1, point2 })

/**
 * Black is for the way from the pointer to its image; callers pass another colour for what that
 * way is made up of.
 */
const arrow = (w: Workshop, point1: CPt, point2: CPt, couleur = RgbaColor.black) => {
  const motifFleche = ArrowStyles.FlecheCourtePleine
  return create(CVecteur, w.list, { ...dotted(w), point1, point2, couleur, motifFleche })
}

/** The angle that leads from the pointer to its image. */
function turning(w: Workshop, { centre }: CRotation, from: CPt, to: CPt) {
  // Just `centre` is read from the transformation, so a similarity is served here as well as a
  // rotation.
  const mark = create(CMarqueAngleOriente, w.list, {
    ...stroke(w, StrokeStyle.styleTraitContinu),
    a: from,
    o: centre,
    b: to,
    rayon: 18,
    styleMarque: MarkStyles.marqueSimple,
  })
  return [way(w, centre, from), way(w, centre, to), mark]
}

/** Two equal ways, which meet half way between the pointer and its image. */
function halfway(w: Workshop, from: CPt, to: CPt, look = {}) {
  // `look` is spread last and so wins over what stands before it.
  const middle = create(CMilieu, w.list, { point1: from, point2: to, nomMasque: true, ...look })
  const halves = [way(w, from, middle), way(w, middle, to)]
  const marks = halves.map(segmentAssocie =>
    create(CMarqueSegment, w.list, {
      ...stroke(w, StrokeStyle.styleTraitContinu, 2),
      segmentAssocie,
    }),
  )
  // What is built on comes before what builds on it: the middle, the halves, then their marks.
  return [middle, ...halves, ...marks]
}

/**
 * Under a dilation or an inversion the centre, the pointer and its image lie on one line, so these
 * two ways overlap or lead in opposite directions.
 */
const stretched = (w: Workshop, { centre }: CHomothetie, from: CPt, to: CPt) => [
  way(w, centre, from),
  way(w, centre, to),
]

export const rot = images({
  name: 'Rot',
  id: 32803,
  level: 1,
  at: ['Transf', 4],
  define: [[aPoint, 'indCentRot']],
  form: rotationForm,
  // The form's values are spread in as fields, so their keys have to be field names of the class.
  make: ({ list }, centre, values) => create(CRotation, list, { centre, ...values }),
  guide: turning,
})

export const hom = images({
  name: 'Hom',
  id: 32801,
  level: 1,
  at: ['Transf', 5],
  define: [[aPoint, 'indCentHom']],
  form: dilationForm,
  make: ({ list }, centre, values) => create(CHomothetie, list, { centre, ...values }),
  guide: stretched,
})

export const sim = images({
  name: 'Sim',
  id: 32967,
  level: 2,
  at: ['Transf', 6],
  define: [[aPoint, 'indCentSim']],
  form: similarityForm,
  make: ({ list }, centre, values) => create(CSimilitude, list, { centre, ...values }),
  guide: turning,
})

/** Lines become circles by it, so that only points are mapped. */
export const imageInv = images({
  name: 'ImageInv',
  id: 33028,
  level: 2,
  at: ['Transf', 9],
  available: aUnitLength,
  define: [[aPoint, 'indCentre']],
  form: inversionForm,
  make: ({ list }, centre, values) => create(CInversion, list, { centre, ...values }),
  guide: stretched,
  maps: aPoint,
})

export const symCentrale = images({
  name: 'SymCentrale',
  id: 32802,
  level: 0,
  at: ['Transf', 3],
  define: [[aPoint, 'indCentSym']],
  // The centre alone fixes the map, so there is no form and no third parameter.
  make: ({ list }, centre) => create(CSymetrieCentrale, list, { centre }),
  // The middle falls on the centre itself, which the figure already has, so it is hidden here.
  guide: (w, _symmetry, from, to) => halfway(w, from, to, { masque: true }),
})

export const symAxiale = images({
  name: 'SymAxiale',
  id: 32799,
  level: 0,
  at: ['Transf', 2],
  define: [[aLine, 'indAxeSym']],
  make: ({ list }, axe) => create(CSymetrieAxiale, list, { axe }),
  guide(w, { axe }: CSymetrieAxiale, from, to) {
    // The image lies on this perpendicular, as far behind the axis as the pointer is before it. So
    // the middle from `halfway` falls on the axis, where the right angle is marked.
    const perp = create(CDroitePerpendiculaire, w.list, { a: from, d: axe, masque: true })
    const corner = { ...stroke(w, StrokeStyle.styleTraitContinu), perp, rayon: 12 }
    const styleMarque = MarkStyles.marqueSimple
    return [
      ...halfway(w, from, to),
      perp,
      create(CMarqueAngleDroit, w.list, { ...corner, styleMarque }),
    ]
  },
})

/**
 * The translation goes unused: it holds the place that a guide's second parameter has.
 */
const shifted = (w: Workshop, _translation: object, from: CPt, to: CPt) => [arrow(w, from, to)]

export const transParCoord = images({
  name: 'TransParCoord',
  id: 33035,
  level: 2,
  at: ['Transf', 8],
  available: aFrame,
  define: [],
  form: vectorForm,
  // As `define` is empty, the form's values follow the workshop directly.
  make: ({ list }, values) => create(CTranslationParCoord, list, values),
  /** The way along each axis, and both together. */
  guide(w, { rep, x }: CTranslationParCoord, from, to) {
    // This second translation takes over just the part along the first axis. For a shift by (3, 2)
    // the blue arrow covers the 3, the green one the 2 and the black one the whole.
    const transformation = create(CTranslationParCoord, w.list, { rep, x })
    const corner = create(CPointImage, w.list, { antecedent: from, transformation, masque: true })
    return [
      ...[transformation, corner, arrow(w, from, corner, RgbaColor.blue)],
      ...[arrow(w, corner, to, RgbaColor.green), arrow(w, from, to)],
    ]
  },
})

/** By a vector of the figure, or from one point to another. */
export const trans: Tool = {
  name: 'Trans',
  id: 32845,
  level: 0,
  at: ['Transf', 1],
  styles: ['point', 'line'],
  async run(run) {
    const { list } = run
    const or = await run.pick(either(aVector, aPoint), { hint: 'indTrans1', slides: true })
    // A vector settles the translation with one pick, so the second point is asked for only if a
    // point was given.
    if (or instanceof CVecteur) {
      await makeImages(run, create(CTransParVect, list, { vecteurTrans: or }), shifted)
      return
    }
    run.release(or)
    // Hides the module's `way` in here. It previews the arrow while its end is sought, and the
    // guide below draws the same arrow again beside that of the image.
    const way = (end: CPt) => [arrow(run, or, end, RgbaColor.blue)]
    const ex = await run.pick(aPoint, { hint: 'indTrans2', preview: way })
    // The ends of the arrow can be moved as well.
    run.release(ex)
    const guide: Guide<CTranslation> = (...given) => [...way(ex), ...shifted(...given)]
    await makeImages(run, create(CTranslation, list, { or, ex }), guide)
  },
}
