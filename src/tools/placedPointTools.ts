/*
 * Makes the tools that place a point by a projection, coordinates, vectors, a lattice, the inside
 * of a region or weights. Where the inputs come in a simple order, a tool is a row for sequence or
 * pointAndLine, which do the asking and call make. The others write out run: they gather the
 * inputs, create the point, add it and commit. What is created for a preview is handed to the pick
 * and not added by the tool. Choices that hold for several points are made before run.stage, so
 * that the repeated part asks just for the next point.
 */
import {
  abscissaForm,
  affixForm,
  coordinatesForm,
  firstFrame,
  latticeForm,
  multipleForm,
  weightForm,
} from '../dialogs/geometryForms'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { CalcNatures } from '../kernel/base/kinds'
import { ArrowStyles } from '../kernel/base/styles'
import type { CElementBase } from '../kernel/model/CElementBase'
import { create } from '../kernel/model/record'
import { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CPointImage } from '../objects/display/images'
import { CSurfaceDisque, CSurfacePolygone } from '../objects/display/surfaces'
import { CTransParVect } from '../objects/display/transformations'
import {
  CBarycentre,
  CNoeudPondere,
  CPointDansRepere,
  CPointParAbscisse,
  CPointParAffixe,
  CPointParMultVect,
  CPointParSommeVect,
  CPointProjete,
} from '../objects/geometry/derivedPoints'
import { CPointBase, type CPt } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import {
  CPointBaseEnt,
  CPointInterieurCercle,
  CPointInterieurPolygone,
} from '../objects/geometry/regionPoints'
import { CSegment, CVecteur } from '../objects/geometry/segments'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { aCircle, aNamedPoint, aPoint, aPolygon, aVector, either } from './kinds'
import { aFrame, shown } from './needs'
import { pointAndLine } from './pointAndLine'
import { thin } from './pointTools'
import { sequence, type Workshop } from './sequence'
import type { Tool } from './Tool'

export const proj = pointAndLine({
  name: 'Proj',
  id: 32780,
  level: 1,
  at: ['Points', 7],
  styles: ['point'],
  hints: ['indProj1', 'indProj1', 'indProj2'],
  // Serves the preview and the final object alike. Whichever of the two the user picked first, the
  // point arrives as a and the line as d.
  make: ({ list, styles }, a, d) => create(CPointProjete, list, { ...styles.point(), a, d }),
  /** The way to the line, at a right angle to it. */
  guide(w, foot) {
    // The foot carries its own definition, so the point and the line are read back from it.
    const { a, d } = foot
    // The angle mark is built on points, while the line offers coordinates. This hidden point,
    // taken from the line, gives the mark its arm along the line.
    const start = create(CPointBase, w.list, { x: d.point_x, y: d.point_y, masque: true })
    // The angle runs from start over the foot to the point, with its vertex o at the foot.
    const corner = { a: start, o: foot, b: a, rayon: 12 }
    // The hidden point comes before the mark that is built on it.
    return [
      create(CSegment, w.list, { ...thin(w), point1: a, point2: foot, nomMasque: true }),
      start,
      create(CMarqueAngleGeometrique, w.list, corner),
    ]
  },
})

export const ptParCoord = sequence({
  name: 'PtParCoord',
  id: 32782,
  level: 0,
  at: ['Points', 5],
  styles: ['point'],
  once: true,
  available: aFrame,
  pick: [],
  form: coordinatesForm,
  // The answers are spread after the style, so a field present in both would take the value that
  // was entered.
  make: ({ list, styles }, values) =>
    create(CPointDansRepere, list, { ...styles.point(), ...values }),
})

export const ptParAff = sequence({
  name: 'PtParAff',
  id: 33137,
  level: 3,
  at: ['Points', 14],
  styles: ['point'],
  once: true,
  available: aFrame,
  pick: [],
  form: affixForm,
  make: ({ list, styles }, values) =>
    create(CPointParAffixe, list, { ...styles.point(), ...values }),
})

export const ptParAbs = sequence({
  name: 'PtParAbs',
  id: 32889,
  level: 1,
  at: ['Points', 10],
  styles: ['point'],
  pick: [
    [aNamedPoint, 'intPtParAbs1'],
    [aNamedPoint, 'intPtParAbs2'],
  ],
  form: abscissaForm,
  // The arguments follow the order of pick, and the answers of the form come last. Swapping the
  // two points would exchange origine and extremite.
  make: ({ list, styles }, origine, extremite, values) =>
    create(CPointParAbscisse, list, { ...styles.point(), origine, extremite, ...values }),
})

/** A dotted arrow in the colour of what it stands for. */
function arrow({ list }: Workshop, point1: CPt, point2: CPt, couleur = RgbaColor.black): CVecteur {
  // Width and dots are those of thin in the point tools. The arrow differs in having a colour of
  // its own, so that it can be matched to a vector.
  const style = new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1)
  const motifFleche = ArrowStyles.FlecheCourtePleine
  return create(CVecteur, list, { point1, point2, style, couleur, motifFleche, nomMasque: true })
}

/** A factor, a vector, and then one point after another. */
export const ptParMultVec: Tool = {
  name: 'PtParMultVec',
  id: 32891,
  level: 2,
  at: ['Points', 11],
  styles: ['point'],
  available: shown(aVector),
  async run(run) {
    const { list, styles } = run
    // Factor and vector are settled once, outside the stage below. Both are held by from and apply
    // to each point that follows.
    const values = await run.ask(multipleForm)
    const vect = await run.pick(aVector, { hint: 'indVect' })
    // One factory for the preview and the final point, so that what is shown under the pointer is
    // what a press creates.
    const from = (antecedent: CPt) =>
      create(CPointParMultVect, list, { ...styles.point(), antecedent, vect, ...values })
    const preview = (mousePoint: CPt) => {
      // The image comes before the arrow that ends at it.
      const point = from(mousePoint)
      return [point, arrow(run, mousePoint, point)]
    }
    // Each round adds one point and commits it, so a round that is left unfinished takes nothing
    // from the points already placed.
    await run.stage(async () => {
      await run.addNew(from(await run.pick(aPoint, { hint: 'indPt', preview })))
      run.commit()
    })
  },
}

/** Two vectors, and then one point after another. */
export const ptParSommeVec: Tool = {
  name: 'PtParSommeVec',
  id: 32890,
  level: 2,
  at: ['Points', 12],
  styles: ['point'],
  available: shown(aVector, 2),
  async run(run) {
    const { list, styles } = run
    const vecteur1 = await run.pick(aVector, { hint: 'indVect1' })
    const vecteur2 = await run.pick(aVector, { hint: 'indVect2' })
    const from = (antecedent: CPt) =>
      create(CPointParSommeVect, list, { ...styles.point(), antecedent, vecteur1, vecteur2 })
    const preview = (antecedent: CPt) => {
      // The preview shows the sum as two steps: the corner is the point moved by the first vector,
      // and the second arrow leads from there to the result. With vectors (3, 0) and (1, 2), a
      // point at (0, 0) gives the corner (3, 0) and the result (4, 2).
      const transformation = create(CTransParVect, list, { vecteurTrans: vecteur1 })
      const corner = create(CPointImage, list, { antecedent, transformation, masque: true })
      const point = from(antecedent)
      const way = [
        arrow(run, antecedent, corner, vecteur1.couleur),
        arrow(run, corner, point, vecteur2.couleur),
      ]
      // Ordered so that each object follows those it is built on: the corner needs the
      // transformation, and the arrows need the corner and the point.
      return [transformation, corner, point, ...way]
    }
    await run.stage(async () => {
      await run.addNew(from(await run.pick(aPoint, { hint: 'indPt', preview })))
      run.commit()
    })
  },
}

/** One point of a lattice after another; where there are several frames the user chooses one. */
export const ptBaseEnt: Tool = {
  name: 'PtBaseEnt',
  id: 33113,
  level: 0,
  at: ['Points', 6],
  styles: ['point'],
  available: aFrame,
  async run(run) {
    const { list, styles, app } = run
    const several = app.holdings.values(CalcNatures.NRepere) > 1
    // With a single frame the question would have one answer, so it is skipped. Both branches
    // yield an object with rep, which can be spread into the point in the same way.
    const values = several
      ? await run.ask(latticeForm)
      : { rep: firstFrame({ list, object: null }) }
    await run.stage(async () => {
      const { x, y } = await run.place('indPtBaseEnt')
      const point = create(CPointBaseEnt, list, { ...styles.point(), ...values })
      // The new point knows its frame but not yet the press. It is moved there before addNew, so
      // that it enters the figure at its place.
      point.deplaceVers(app.dimf, x, y)
      await run.addNew(point)
      run.commit()
    })
  },
}

/**
 * The low opacity of 0.2 leaves what lies under the region visible while the user chooses a place.
 */
const yellow = new RgbaColor(255, 255, 0, 0.2)

/** A circle or polygon, and then a place inside. */
export const ptInterieur: Tool = {
  name: 'PtInterieur',
  id: 33009,
  level: 1,
  at: ['Points', 8],
  styles: ['point'],
  once: true,
  available: shown(either(aCircle, aPolygon)),
  async run(run) {
    const { list, styles, app } = run
    const region = await run.pick(either(aCircle, aPolygon), { hint: 'indPtInt1' })
    // Kept in a constant, the test still lets TypeScript narrow region in both conditionals below.
    const isPolygon = region instanceof CPolygone
    const filled = { couleur: yellow }
    const area = isPolygon
      ? create(CSurfacePolygone, list, { ...filled, bord: region })
      : create(CSurfaceDisque, list, { ...filled, bord: region })
    // The filled area is a hint for this one press: it is shown through the callback and not added
    // to the figure.
    const { x, y } = await run.place('indPtInt2', () => [area])
    const point = isPolygon
      ? create(CPointInterieurPolygone, list, { ...styles.point(), polygoneAssocie: region })
      : create(CPointInterieurCercle, list, {
          ...styles.point(),
          cercleAssocie: region,
        })
    // The point is tried at the pressed place before it is added. When deplaceVers answers false,
    // the user is warned and the figure stays as it was.
    if (!point.deplaceVers(app.dimf, x, y)) {
      await run.warn('PtIntDlg1')
      return
    }
    run.add(point)
    run.commit()
  },
}

const paper = new RgbaColor(230, 230, 246)

/** Points with a weight each, until the stop button. */
export const barycentre: Tool = {
  name: 'Barycentre',
  id: 32804,
  level: 2,
  at: ['Points', 13],
  styles: ['point'],
  async run(run) {
    const { list, styles } = run
    // Filled by run.collect with the nodes its callback returns. The preview reads it anew on each
    // call and so shows the weights given so far.
    const col: CNoeudPondere[] = []
    // The array is copied, so that the point does not share the one used for collecting.
    const centre = () => create(CBarycentre, list, { ...styles.point(), col: [...col] })
    /** Each weight stands below its point until the centre is there. */
    const preview = (): readonly CElementBase[] =>
      col.map(({ pointAssocie: pointLie, poids }) =>
        create(CCommentaire, list, {
          chaineCommentaire: poids.chaineInfo(),
          pointLie,
          decY: 10,
          couleur: RgbaColor.blue,
          couleurFond: paper,
          encadrement: 1,
          alignementHorizontal: CCommentaire.alignHorCent,
        }),
      )
    await run.collect(col, async () => {
      // Loops because a weight can be declined: the user is then asked for a point again, and the
      // weights already given are kept. Returning null would end the whole collection.
      for (;;) {
        // The last argument turns true at two weighted points, so the collection cannot be stopped
        // with fewer.
        const point = await run.pickOrStop(aPoint, { hint: 'indBar1', preview }, col.length > 1)
        if (point === null) return null
        const values = await run.askIf(weightForm)
        if (values !== null) return new CNoeudPondere(list, point, values.poids)
        // The point was picked but gets no weight, so its mark is taken back before the next pick.
        run.unmark(point)
      }
    })
    const weights = col.map(({ poids }) => poids.rendValeur())
    const sum = weights.reduce((total, weight) => total + weight, 0)
    // The bound grows with the weights, so small ones are not mistaken for zero. For 0.1, 0.2 and
    // -0.3 the sum is about 5.6e-17 and the bound 6e-13, which counts as zero. If all weights are
    // 0, both sides are 0, and the comparison has to be <= to catch it.
    const size = weights.reduce((total, weight) => total + Math.abs(weight), 0)
    // 0.1, 0.2 and -0.3 leave something of rounding.
    if (Math.abs(sum) <= 1e-12 * size) {
      await run.warn('ErrBar')
      return
    }
    // The centre is created here, after the check, because weights that sum to zero define no
    // barycentre.
    await run.addNew(centre(), { asksOutside: true })
    run.commit()
  },
}
