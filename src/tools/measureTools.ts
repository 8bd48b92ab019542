/*
 * Makes the tools that measure lengths, angles, coordinates, slopes, scalar products, perimeters
 * and areas. For lengths of two points, angles and polygonal lines, a provisional measure first
 * shows whether the figure already displays the same value. Then, depending on the
 * `displayMeasures` option, either a value is written in the figure or the bare measure is added
 * and its worth told. Written values share one look and are moved clear of what they measure.
 * Notices about units or turned drawings follow the commit.
 */
import type { CValDyn } from '../calculation/objects/CValDyn'
import {
  CLongueur,
  CMesureAbscisse,
  CMesureAffixe,
  CMesureAire,
  CMesureAngleGeometrique,
  CMesureAngleOriente,
  CMesureCoefDir,
  CMesureLongueurLigne,
  CMesureX,
  CMesureY,
  CProduitScalaire,
} from '../calculation/objects/measures'
import { coordinateForm, measureForm, slopeMeasureForm } from '../dialogs/measureForms'
import type { Construction } from '../editing/constructions/construction'
import {
  affValOr,
  mesLongOr,
  mesureAngle,
  mesureAngleOriente,
  mesureLongueur,
} from '../editing/constructions/measures'
import { nomSommets, nomSommetsPolygone } from '../editing/describe/composedNames'
import { pointeurMesLong, select } from '../editing/queries'
import { spelt } from '../editing/sentence'
import { StrokeStyle } from '../kernel/base/colors'
import { uniteDegre } from '../kernel/base/constants'
import { pointOnLine } from '../kernel/base/numbers'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import type { Position } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import { create } from '../kernel/model/record'
import { centred } from '../objects/Builder'
import type { CMarqueAngleGeometrique } from '../objects/display/angleMarks'
import { CBarycentre, CMilieu, CNoeudPondere } from '../objects/geometry/derivedPoints'
import type { CPt } from '../objects/geometry/points'
import { type CLignePolygonaleAncetre, CPolygone } from '../objects/geometry/polygons'
import { asMade } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { aLine, aNamed, aNamedPoint, aPolygon, aPolygonalLine, aVector, type Kind } from './kinds'
import { tellDrawn, tellUnit } from './measureNotices'
import { aFrame, aUnitLength, shown } from './needs'
import { sequence } from './sequence'
import type { Tool, ToolRow } from './Tool'
import type { ToolRun } from './ToolRun'
import { besideLine, fitsInside, moveClear } from './textPlaces'

/** How the value of a measure looks in the figure. */
const displayLook = ({ app, styles }: ToolRun) => ({
  couleur: styles.getCouleur(),
  couleurFond: app.doc.couleurFond,
  effacementFond: true,
  taillePolice: app.options.dys ? 18 : 16,
})

/** Gives a measure's value its look, and a place of its own farther away from what is measured. */
function dress(run: ToolRun, display: CValeurAffichee, { x, y }: Position): void {
  run.change(display, displayLook(run))
  // The direction runs from what is measured to the text. With the measured place at (100, 100)
  // and the text at (110, 90) it is (10, -10), so the text moves on along the side where it
  // already stands.
  moveClear(run, display, { x: display.xNom - x, y: display.yNom - y })
}

const middle = (a: CPt, b: CPt): Position => ({ x: (a.x + b.x) / 2, y: (a.y + b.y) / 2 })

/** Whether a value of the same measure can be seen in the figure. */
function isSeen({ app, list }: ToolRun, measure: CElementBase): boolean {
  // Values are compared by the measure they refer to. The one just made may not be in the figure
  // yet, so an equal one that the figure already holds is looked for as well. Hidden values do not
  // count, and such a measure can be shown again.
  const same = [measure, app.objetDejaCree(measure)]
  return list.col.some(
    object =>
      object instanceof CValeurAffichee && !object.masque && same.includes(object.valeurAssociee),
  )
}

/** A measure by itself; what it is worth is only told. */
async function addBare(run: ToolRun, measure: CValDyn): Promise<void> {
  // The measure is added, and that is awaited, before its value is read for the message.
  await run.addNew(measure)
  run.tell(run.tool.name, measure.rendChaineValeur(2))
}

/** The length to the pointer, with the looks that it will have. */
const lengthFrom = (run: ToolRun, start: CPt) => (end: CPt) => {
  const { objects, results } = mesureLongueur.preview(run.list, start, end)
  // The display is one of the returned objects and is changed in place, so the sketch has the same
  // colours and letter size as the value that will be written.
  Object.assign(results.display, displayLook(run))
  return objects
}

export const mesLong: Tool = {
  name: 'MesLong',
  id: 32813,
  level: 0,
  at: ['Mes', 1],
  styles: ['display'],
  available: aUnitLength,
  async run(run) {
    const { list, app } = run
    const point1 = await run.pick(aNamedPoint, { hint: 'ind2Pt1', slides: true })
    const preview = lengthFrom(run, point1)
    const point2 = await run.pick(aNamedPoint, { hint: 'ind2Pt2', preview })
    // This measure is not in the figure yet. It serves to look for an equal one, and is itself
    // added only if values are not displayed; otherwise the construction makes its own.
    const length = create(CLongueur, list, { point1, point2 })
    if (isSeen(run, length)) return run.warn('DejaCree')
    if (app.options.displayMeasures)
      dress(run, run.apply(mesureLongueur, point1, point2).display, middle(point1, point2))
    else await addBare(run, length)
    run.commit([])
    tellUnit(run, [point1, point2])
  },
}

/** The length of a segment, written along it. */
export const mesLongAlong: Tool = {
  name: 'MesLongOr',
  id: 33100,
  level: 1,
  at: ['Mes', 2],
  styles: ['display'],
  available: aUnitLength,
  async run(run) {
    const { list } = run
    const a = await run.pick(aNamedPoint, { hint: 'ind2Pt1', slides: true })
    const b = await run.pick(aNamedPoint, { hint: 'ind2Pt2', preview: lengthFrom(run, a) })
    // A length that the figure already has for these two points is reused and only gets a new
    // value beside it; otherwise the construction makes both. Unlike `mesLong`, this tool does not
    // refuse when a value can already be seen.
    const length = pointeurMesLong(list, a, b)
    const { display } = length ? run.apply(affValOr, length, a, b) : run.apply(mesLongOr, a, b)
    dress(run, display, middle(a, b))
    run.commit([])
    tellUnit(run, [a, b])
  },
}

/**
 * Both angle constructions must take their points in the order side, vertex, side, and name their
 * results like this, since the code below picks them out by name.
 */
type AngleConstruction = Construction<
  [CPt, CPt, CPt],
  { angle: CValDyn; mark: CMarqueAngleGeometrique; display: CValeurAffichee }
>

const angleMark = ({ styles }: ToolRun) => ({
  ...styles.angleMark(styles.thickness),
  style: styles.getStyleTrait(),
})

/** An angle on its way. Where its value will not stand in the figure, that is left open. */
function sketched(
  run: ToolRun,
  { objects, results: { mark, display } }: ReturnType<AngleConstruction['preview']>,
): readonly CElementBase[] {
  // `Object.assign` returns the display itself, so the colour read here is the one just given to
  // it, and the question mark below gets the same.
  const { couleur } = Object.assign(display, displayLook(run))
  Object.assign(mark, angleMark(run))
  if (run.list.uniteAngle === uniteDegre) return objects
  const question = { ...centred, pointLie: display.pointLie, couleur, chaineCommentaire: '?' }
  // The value gives way to a question mark tied to the same point; the other sketched objects stay
  // as they are and in their order.
  return [...objects.filter(object => object !== display), create(CCommentaire, run.list, question)]
}

/** An angle of three points. Its value stands in the figure where that counts in degrees. */
function angle(
  row: ToolRow,
  type: typeof CMesureAngleGeometrique | typeof CMesureAngleOriente,
  construction: AngleConstruction,
  named?: readonly [title: TextKey, stem: string],
): Tool {
  return {
    ...row,
    styles: ['angleMark', 'line'],
    starts: { lineStyle: StrokeStyle.styleTraitContinu },
    async run(run) {
      const { list, app } = run
      const a = await run.pick(aNamedPoint, { hint: 'ind2Pt1' })
      const o = await run.pick(aNamedPoint, { hint: 'indSommet' })
      const preview = (end: CPt) => sketched(run, construction.preview(list, a, o, end))
      const b = await run.pick(aNamedPoint, { hint: 'ind3Pt3', preview })
      // The provisional measure has two uses: it is compared with what the figure shows, and it is
      // the object that gets added when no value is written.
      const measure = create<CValDyn>(type, list, { a, o, b } as object)
      if (isSeen(run, measure)) return run.warn('DejaCree')
      // For points A, O and B picked in that order this reads (OA,OB), which tells the user in the
      // form which angle is to be named.
      const sides = `(${o.nom}${a.nom},${o.nom}${b.nom})`
      // Without `named` nothing is asked, and the empty object changes no field wherever it is
      // applied below.
      const entered = named ? await run.ask(measureForm(...named, sides)) : {}
      // Both conditions are needed: in another unit than degrees the angle is added bare even if
      // measures are displayed.
      if (app.options.displayMeasures && list.uniteAngle === uniteDegre) {
        const found = run.apply(construction, a, o, b)
        // The construction has made its own measure, so the answers of the form must go to that
        // one and not to `measure`, which is dropped in this branch.
        run.change(found.angle, entered)
        // The value is pushed away from the vertex, as the mark is drawn around it.
        dress(run, found.display, o)
        run.change(found.mark, angleMark(run))
      } else await addBare(run, Object.assign(measure, entered))
      run.commit([])
      tellDrawn(run, a, o, b)
    },
  }
}

export const angles: readonly Tool[] = [
  angle(
    { name: 'MesAngNor', id: 32816, level: 0, at: ['Mes', 3] },
    CMesureAngleGeometrique,
    mesureAngle,
  ),
  angle(
    { name: 'MesAngOr', id: 32814, level: 2, at: ['Mes', 6] },
    CMesureAngleOriente,
    mesureAngleOriente,
    ['chinfo30', 'ang'],
  ),
]

export const mesAbs: Tool = {
  name: 'MesAbs',
  id: 32817,
  level: 1,
  at: ['Mes', 7],
  once: true,
  async run(run) {
    const { list } = run
    const origine = await run.pick(aNamedPoint, { hint: 'intPtParAbs1' })
    const extremite = await run.pick(aNamedPoint, { hint: 'intPtParAbs2' })
    const points = select(list, { kind: aNamedPoint.mask, shown: true, existing: true })
    const { x: ox, y: oy } = origine
    const direction = { x: extremite.x - ox, y: extremite.y - oy }
    // Only points on the line through the first two can be picked. With the origin at (0, 0) and
    // the other point at (10, 0), a point at (25, 0) is offered and one at (25, 40) is not. The
    // distance from the origin does not matter, so points beyond either end count too.
    const among = points.filter(({ x, y }) => pointOnLine(x, y, ox, oy, direction))
    const pointMesure = await run.pick(aNamedPoint, { hint: 'indMesAbs3', among })
    const frame = `${getText('repDeDroite')} (${origine.nom},${extremite.nom})`
    const words = `${pointMesure.nom} ${frame}`
    const { nomCalcul } = await run.ask(measureForm('absSurDroite', 'x', words))
    const places = { origine, extremite, pointMesure }
    // The measure is created after the form is answered, so that it carries its name from the
    // start.
    await run.addNew(create(CMesureAbscisse, list, { ...places, nomCalcul }))
    run.commit([])
  },
}

/** A coordinate of a point in a frame. */
function coordinate(
  row: ToolRow & { readonly name: 'MesAbsRep' | 'MesOrdRep' | 'MesAffRep' },
  stem: string,
  type: typeof CMesureX | typeof CMesureY | typeof CMesureAffixe,
): Tool {
  return sequence({
    ...row,
    styles: [],
    available: aFrame,
    pick: [[aNamedPoint, 'indPt']],
    form: coordinateForm(row.name, stem),
    // The answers are spread into the new object, so the field names of the form must be those of
    // the class.
    make: ({ list }, pointMesure, entered) =>
      create<CMesureX | CMesureAffixe>(type, list, { ...entered, pointMesure }),
  })
}

export const coordinates: readonly Tool[] = [
  coordinate({ name: 'MesAbsRep', id: 33066, level: 1, at: ['Mes', 4] }, 'x', CMesureX),
  coordinate({ name: 'MesOrdRep', id: 33067, level: 1, at: ['Mes', 5] }, 'y', CMesureY),
  coordinate({ name: 'MesAffRep', id: 33141, level: 3, at: ['Mes', 12] }, 'z', CMesureAffixe),
]

export const mesCoefDir = sequence({
  name: 'MesCoefDir',
  id: 33010,
  level: 2,
  at: ['Mes', 8],
  styles: [],
  available: aFrame,
  pick: [[aNamed(aLine), 'indDte']],
  form: slopeMeasureForm,
  make: ({ list }, d, entered) => create(CMesureCoefDir, list, { ...entered, d }),
})

export const mesProSca = sequence({
  name: 'MesProSca',
  id: 33189,
  level: 2,
  at: ['Mes', 11],
  styles: [],
  again: true,
  // One visible vector is enough to offer the tool, since the count of `shown` is 1 unless given.
  available: app => aUnitLength(app) && shown(aVector)(app),
  pick: [
    [aNamed(aVector), 'indVect1'],
    [aNamed(aVector), 'indVect2'],
  ],
  form: measureForm('MesProSca', 'p'),
  make: ({ list }, vect1, vect2, entered) =>
    create(CProduitScalaire, list, { ...entered, vect1, vect2 }),
  // Each vector is a way of its own for `tellUnit`, which stays silent as soon as one of them is
  // level with the first axis.
  tell: (run, { vect1, vect2 }) =>
    tellUnit(run, ...[vect1, vect2].map(({ point1, point2 }) => [point1, point2])),
})

/** A text in the middle of a polygon, if it has room there. */
function inPolygon(
  run: ToolRun,
  polygon: CPolygone,
  textAt: (point: CPt) => CValeurAffichee,
): CValeurAffichee | null {
  const { list } = run
  // The last entry of `colPoints` is left out, so that a corner which closes the outline is not
  // weighed twice.
  const col = polygon.colPoints.slice(0, -1).map(vertex => new CNoeudPondere(list, vertex))
  const text = textAt(create(CBarycentre, list, { col, masque: true }))
  // Nothing has been added so far: null sends the caller to a place beside a side, and the
  // rejected text and its hidden centre leave no trace in the figure.
  return fitsInside(run, text, polygon) ? text : null
}

/** More corners than can be listed before a value: they get no names for it. */
const hasManyCorners = (line: CLignePolygonaleAncetre) => new Set(line.sommets()).size > 12

/** A measure of a polygon or a broken line, with its value in the polygon or at one of the sides. */
function measured<T extends CLignePolygonaleAncetre>(
  row: ToolRow & { readonly name: 'MesLongLigne' | 'MesAire' },
  [kind, hint]: readonly [Kind<T>, TextKey],
  stem: string,
  make: (run: ToolRun, line: T, nomCalcul: string) => CValDyn,
  describe: (line: T) => string,
  side: number,
): Tool {
  return {
    ...row,
    styles: ['display'],
    available: app => aUnitLength(app) && shown(kind)(app),
    async run(run) {
      const { list, app } = run
      const line = await run.pick(kind, { hint })
      if (!hasManyCorners(line)) run.name(line)
      const shows = app.options.displayMeasures
      // This measure is made only for the lookup, before any name is asked for. `there` is the
      // equal one in the figure, or null.
      const there = app.objetDejaCree(make(run, line, '')) as CValDyn | null
      // An existing measure ends the run if values are not displayed or if its value can be seen.
      // If its value is missing or hidden, the run goes on and writes a value for the existing
      // measure.
      if (there !== null && (!shows || isSeen(run, there))) return run.warn('DejaCree')
      const named = async () => (await run.ask(measureForm(row.name, stem))).nomCalcul
      // The name is asked for only when the figure has no such measure; `??` skips the question
      // and the adding otherwise.
      const valeurAssociee = there ?? (await run.addNew(make(run, line, await named())))
      if (shows) {
        const enTete = spelt(`${describe(line)} : `)
        const look = { ...displayLook(run), ...centred, enTete, valeurAssociee }
        // Makes a candidate text at a point without adding either, so that several places can be
        // tried.
        const textAt = (pointLie: CPt) => {
          const text = create(CValeurAffichee, list, { ...look, pointLie })
          // In a figure that is shown smaller than it was made it needs room for larger letters.
          text.fit = { ...asMade, scale: list.coefMult }
          // The point comes first, because the text takes its place from the point it is tied to.
          for (const object of [pointLie, text]) object.positionne(false, app.dimf)
          return text
        }
        // Only an area looks for room inside the polygon. A perimeter or the length of a broken
        // line goes straight to one of the sides.
        const isArea = row.name === 'MesAire' && line instanceof CPolygone
        const text =
          (isArea ? inPolygon(run, line, textAt) : null) ??
          besideLine(run, line, side, ([point1, point2]) =>
            textAt(create(CMilieu, list, { point1, point2, masque: true })),
          )
        // The arguments are worked out before `run.add`, so the anchor point is in the figure
        // before the text that hangs on it. The text is then tied to the point that `addMissing`
        // returns, and `fit`, needed only while trying places, is cleared.
        run.add(Object.assign(text, { pointLie: run.addMissing(text.pointLie as CPt), fit: null }))
      }
      run.commit([])
      tellUnit(run, line.sommets())
    },
  }
}

/**
 * Up to 12 different corners the heading names them; from 13 on it is the title alone.
 */
const of = (what: TextKey, line: CLignePolygonaleAncetre, names: string) =>
  getTitle(what) + (hasManyCorners(line) ? '' : ` ${getText('of')} ${names}`)

/**
 * One tool serves both closed and open lines, and the class of the picked line decides whether the
 * heading says perimeter or length.
 */
export const lineMeasures: readonly Tool[] = [
  measured(
    { name: 'MesLongLigne', id: 33129, level: 1, at: ['Mes', 9] },
    [aPolygonalLine, 'indPolOuLig'],
    'l',
    ({ list }, ligneAssociee, nomCalcul) =>
      create(CMesureLongueurLigne, list, { ligneAssociee, nomCalcul }),
    line =>
      line instanceof CPolygone
        ? of('perimetre', line, nomSommetsPolygone(line))
        : of('chinfo73', line, nomSommets(line)),
    1,
  ),
  measured(
    { name: 'MesAire', id: 33127, level: 1, at: ['Mes', 10] },
    [aPolygon, 'indPoly'],
    'S',
    ({ list }, polygoneAssocie, nomCalcul) =>
      create(CMesureAire, list, { polygoneAssocie, nomCalcul }),
    polygon => of('chinfo71', polygon, nomSommetsPolygone(polygon)),
    0,
  ),
]
