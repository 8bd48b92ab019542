/*
 * Turns the objects of a figure into TikZ commands. `tikz` picks what is registered for the class
 * of an object, and gives the empty string where nothing is. Each handler gets the object and the
 * `Paper`, which writes places, lengths and line widths; commands are then joined one to a line.
 * Coordinates are those of the figure, where y grows downwards, so angles have y turned round.
 * Open lines can be cut into pieces by the paper, while closed outlines must remain one path for
 * `--cycle`.
 */
import { StrokeStyle } from '../../kernel/base/colors'
import {
  ArrowStyles,
  FillStyles,
  MarkStyles,
  PointMotifs,
  SegmentMarkKinds,
} from '../../kernel/base/styles'
import { PlaneVector, type Position } from '../../kernel/base/values'
import { CMarqueAngleAncetre, CMarqueAngleOriente } from '../../objects/display/angleMarks'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CLieuDiscretDeBase } from '../../objects/display/discreteLoci'
import { CLieuDeBase } from '../../objects/display/loci'
import { CSurfaceDeuxLieux } from '../../objects/display/locusSurfaces'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../../objects/display/sequenceGraphs'
import {
  CSurface,
  type CSurfaceAncetre,
  CSurfaceArc,
  CSurfaceDisque,
  CSurfaceSecteurCirculaire,
} from '../../objects/display/surfaces'
import { CArcDeCercleAncetre } from '../../objects/geometry/arcs'
import { CCercle } from '../../objects/geometry/circles'
import { CRepere } from '../../objects/geometry/frame'
import { CDroiteAncetre, type CElementLigne } from '../../objects/geometry/lines'
import { CLieuObjetAncetre } from '../../objects/geometry/objectLoci'
import { CPt } from '../../objects/geometry/points'
import { CLigneBrisee, CPolygone } from '../../objects/geometry/polygons'
import { CMarqueSegment } from '../../objects/geometry/segmentMark'
import { CVecteur } from '../../objects/geometry/segments'
import { operation } from '../operation'
import { colorReference, type Paper } from './Paper'

/** The commands that draw an object; empty where there is nothing to draw. */
export const tikz = operation<[Paper], string>(() => '')

/**
 * Parts that are not to be drawn can be given as empty strings: they leave no blank line behind,
 * and nothing but such parts gives the empty string again.
 */
const lines = (commands: readonly string[]) => commands.filter(text => text !== '').join('\n')

/**
 * Each entry begins with a blank and ends with a comma, since `stroke` puts it between the colour
 * and the line width. A style without an entry gives a solid line.
 */
const dashes: Partial<Record<number, string>> = {
  [StrokeStyle.styleTraitPointille]: ' dotted,',
  [StrokeStyle.styleTraitTrait]: ' dashed,',
  [StrokeStyle.styleTraitPointPoint]: ' dash pattern=on 3pt off 1pt on 1pt off 1pt on 1pt off 1pt,',
  [StrokeStyle.styleTraitPointPointPoint]:
    ' dash pattern=on 3pt off 1pt on 1pt off 1pt on 1pt off 1pt on 1pt off 1pt,',
  [StrokeStyle.styleTraitTraitLongTrait]: ' dash pattern=on 3pt off 0.9pt on 1.5pt off 0.9pt,',
}

/** How a line is drawn. */
const stroke = (object: CElementLigne, paper: Paper, dash = dashes[object.style.style] ?? '') =>
  `[color=${colorReference(object.couleur)} ,${dash} line width = ${paper.line(object.style.strokeWidth, 2)}]`

// Points

const disc =
  (radius: number) =>
  ({ couleur, x, y }: Dot, paper: Paper) =>
    `\\fill[color=${colorReference(couleur)}] ${paper.at(x, y)} circle (${paper.length(radius)});`

/** Two strokes that cross, as long as twice `arm` from side to side. */
const cross =
  (arm: number, ends: readonly (readonly [number, number])[]) =>
  ({ couleur, x, y }: Dot, paper: Paper) =>
    lines(
      ends
        .map(([dx, dy]) => [arm * dx, arm * dy])
        .map(
          ([dx, dy]) =>
            `\\draw [line width = ${paper.length(1)}cm, color = ${colorReference(couleur)}] ${paper.at(x - dx, y - dy)}--${paper.at(x + dx, y + dy)};`,
        ),
    )

/**
 * Directions from the middle of a cross; each stroke runs as far the other way. With an arm of 3,
 * the first goes from x - 3 to x + 3.
 */
const upright = [
  [1, 0],
  [0, 1],
] as const
/**
 * Not of length one: with an arm of 3, a stroke goes from (x - 3, y - 3) to (x + 3, y + 3), so it
 * is 6 wide but about 8.5 long.
 */
const oblique = [
  [1, 1],
  [1, -1],
] as const

/**
 * As little of a point as its drawing needs, so that places of loci, sequences and grids can be
 * drawn without a `CPt`.
 */
type Dot = Pick<CPt, 'couleur' | 'motif'> & Position

/**
 * By the motif of a point; one that is not in here draws nothing, by way of `dot`.
 */
const motifs: Partial<Record<number, (dot: Dot, paper: Paper) => string>> = {
  [PointMotifs.pave]({ couleur, x, y }, paper) {
    const corners = `${paper.at(x - 2, y - 2)} rectangle ${paper.at(x + 2, y + 2)}`
    return `\\fill[color=${colorReference(couleur)}] ${corners};`
  },
  [PointMotifs.rond]: disc(3),
  [PointMotifs.petitRond]: disc(2),
  [PointMotifs.pixel]: disc(1),
  [PointMotifs.grandRond]: disc(4),
  [PointMotifs.croix]: cross(3, upright),
  [PointMotifs.multi]: cross(3, oblique),
  [PointMotifs.grandMult]: cross(5, oblique),
  // Left, top, right and bottom corner, each 3 from the middle; `--cycle` adds the fourth side.
  [PointMotifs.losange]({ couleur, x, y }, paper) {
    const corners = paper.path([x - 3, y, x, y - 3, x + 3, y, x, y + 3])
    return `\\fill [color = ${colorReference(couleur)}] ${corners}--cycle;`
  },
}

/**
 * Does not ask whether the place is in the window: callers must do that first.
 */
const dot = (place: Dot, paper: Paper) => motifs[place.motif]?.(place, paper) ?? ''

tikz.for(CPt, (point, paper) => (point.dansFenetre ? dot(point, paper) : ''))

// Lines

const straight = (object: CElementLigne, paper: Paper, ends: readonly number[], dash?: string) =>
  `\\draw ${stroke(object, paper, dash)}${paper.path(ends)};`

tikz.for(CDroiteAncetre, (line, paper) => {
  const { horsFenetre, xext1, yext1, xext2, yext2 } = line
  return horsFenetre ? '' : straight(line, paper, [xext1, yext1, xext2, yext2])
})

/**
 * These heads become closed, filled triangles; the others are two open strokes that meet at the
 * tip.
 */
const isFull = (motif: number) =>
  motif === ArrowStyles.FlecheLonguePleine || motif === ArrowStyles.FlecheCourtePleine

/** The head of an arrow: its tip, and the way back along the shaft. */
function head(
  object: CElementLigne & { motifFleche: number },
  paper: Paper,
  tip: Position,
  back: PlaneVector,
  dash?: string,
): string {
  // `back` turned by 30 degrees to either side, so the head opens by 60 degrees and its sides are
  // as long as `back`. The result goes to `side`, because `back` is needed unchanged for the
  // second corner.
  const corner = (tilt: number) => {
    const side = new PlaneVector()
    back.tourne(tilt, side)
    return [tip.x + side.x, tip.y + side.y]
  }
  // The tip stands between the corners: without `--cycle`, the path has to be a V and not a
  // triangle.
  const way = paper.path([...corner(Math.PI / 6), tip.x, tip.y, ...corner(-Math.PI / 6)])
  const color = colorReference(object.couleur)
  // Without `dash`, an open head has the dashes of its object; an empty string makes it solid, as
  // `stroke` takes its default for undefined alone.
  if (!isFull(object.motifFleche)) return `\\draw ${stroke(object, paper, dash)}${way};`
  const dashed = dashes[object.style.style] ?? ''
  return `\\filldraw [draw=${color} , fill=${color},${dashed}line width = ${paper.line(object.style.strokeWidth, 3)}]${way}--cycle;`
}

tikz.for(CVecteur, (vector, paper) => {
  const { horsFenetre, x1, y1, x2, y2, motifFleche, listeProprietaire: list } = vector
  // Without a length there is no direction for the head.
  if (horsFenetre || (x1 === x2 && y1 === y2)) return ''
  const back = new PlaneVector(x2, y2, x1, y1)
  // From the tip towards the origin, shortened to the length of the head. From (0, 0) to (100, 0)
  // with a head of 10, `back` goes from (-100, 0) to (-10, 0), and the corners are at about x =
  // 91.3, 5 above and below the shaft.
  back.vecteurColineaire(ArrowStyles.longueurFlechePourVecteur(motifFleche, list), back)
  const shaft = tikz.above(CVecteur, vector, paper)
  return lines([shaft, head(vector, paper, { x: x2, y: y2 }, back, '')])
})

// Circles and arcs

tikz.for(CCercle, (circle, paper) => {
  const { horsFenetre, centreX: x, centreY: y, rayon } = circle
  return horsFenetre ? '' : `\\draw ${stroke(circle, paper)}${paper.circle({ x, y }, rayon)};`
})

/** The direction of a place from another, counterclockwise from the right. */
const direction = (from: Position, to: Position) => Math.atan2(from.y - to.y, to.x - from.x)

/** An arc from one of its ends. */
function bow(paper: Paper, centre: Position, start: Position, sweep: number, radius: number) {
  // With the centre at (100, 100), a start at (100, 50) is above it on the page and gives 90
  // degrees.
  const angle = direction(centre, start)
  // From 0 to a full turn: a start right below the centre has -90 degrees, which become 270. The
  // end may lie beyond 360 or below 0, as the sign of `sweep` tells TikZ which way to go.
  const from = angle < 0 ? angle + 2 * Math.PI : angle
  if (!paper.isTooLong(radius))
    return `${paper.at(start.x, start.y)} arc (${paper.degrees(from)} : ${paper.degrees(from + sweep)} : ${paper.length(radius)})`
  // An arc whose radius is too long for `arc` becomes 200 short strokes, hence 201 places with
  // both ends. A quarter turn has one every 0.45 degrees.
  const way = Array.from({ length: 201 }, (_, k) => {
    const at = from + (sweep * k) / 200
    return [centre.x + radius * Math.cos(at), centre.y - radius * Math.sin(at)]
  })
  // Callers put `--cycle` or a semicolon behind, so this must be a single path: the first piece,
  // or the start alone where there is none.
  return paper.path(paper.pieces(way.flat())[0] ?? [start.x, start.y])
}

/**
 * The path alone, without a command, so that the line of an arc and the surfaces it bounds can
 * share it.
 */
function bowOf(arc: CArcDeCercleAncetre, paper: Paper): string {
  const { centreX, centreY, origine_x, origine_y, rayon } = arc
  const centre = { x: centreX, y: centreY }
  return bow(paper, centre, { x: origine_x, y: origine_y }, arc.balayage(), rayon)
}

tikz.for(CArcDeCercleAncetre, (arc, paper) => `\\draw ${stroke(arc, paper)}${bowOf(arc, paper)};`)

// Polygons

/** The corners of a polygon or broken line, x and y in turn. */
const corners = ({ absPoints, ordPoints, nombrePoints }: CPolygone | CLigneBrisee) =>
  Array.from({ length: nombrePoints }, (_, k) => [absPoints[k], ordPoints[k]]).flat()

// The outline must stay in one piece, because `--cycle` goes back to where the path began; a
// broken line can be cut instead, with a command for each piece.
tikz.for(
  CPolygone,
  (polygon, paper) =>
    `\\draw ${stroke(polygon, paper)}${paper.path(paper.near(corners(polygon)))}--cycle;`,
)
tikz.for(CLigneBrisee, (line, paper) =>
  lines(paper.pieces(corners(line)).map(piece => straight(line, paper, piece))),
)

// Marks

tikz.for(CMarqueSegment, (mark, paper) =>
  lines(mark.traits(1).map(tick => straight(mark, paper, tick))),
)

/** Ticks across the middle of an angle mark. */
function ticks(mark: CMarqueAngleAncetre, paper: Paper): string[] {
  const { centreX, centreY, rayon, u, styleMarque } = mark
  const middle = mark.angle() / 2
  // A vector of length 1, at `angle` from the first side of the mark. It is a new one each time,
  // so `u` keeps its value.
  const unit = (angle: number) => {
    const found = new PlaneVector()
    u.vecteurColineaire(1, found)
    found.tourne(angle, found)
    return found
  }
  // `at` tells where on the arc the tick has its middle, `along` which way it runs, 5 to each
  // side.
  const tick = (at: PlaneVector, along: PlaneVector) => {
    const [x, y] = [centreX + rayon * at.x, centreY + rayon * at.y]
    const [dx, dy] = [5 * along.x, 5 * along.y]
    return straight(mark, paper, [x - dx, y - dy, x + dx, y + dy])
  }
  const axis = unit(middle)
  const kind = MarkStyles.styleMarqueSegment(styleMarque)
  // Both strokes cross at the middle of the arc, 45 degrees to either side of the axis.
  if (kind === SegmentMarkKinds.marqueCroix)
    return [Math.PI / 4, -Math.PI / 4].map(tilt => tick(axis, unit(middle + tilt)))
  // The angle that puts a tick 3 or 5 beside the axis. With a radius of 30, two ticks are turned
  // by about 5.7 degrees each, the outer two of three by about 9.5.
  const apart = Math.atan((kind === SegmentMarkKinds.marqueDouble ? 3 : 5) / rayon)
  // These run parallel to the axis and not towards the centre, so all ticks of a mark are
  // parallel.
  const beside = [apart, -apart].map(turn => tick(unit(middle + turn), axis))
  const between = kind === SegmentMarkKinds.marqueDouble ? [] : [tick(axis, axis)]
  return kind === SegmentMarkKinds.marqueSimple ? between : [...between, ...beside]
}

tikz.for(CMarqueAngleAncetre, (mark, paper) => {
  const { centreX: x, centreY: y, rayon, u, v, styleMarque, couleur } = mark
  const [p, q] = [new PlaneVector(), new PlaneVector()]
  u.vecteurColineaire(rayon, p)
  v.vecteurColineaire(rayon, q)
  // Either border begins with a place and leaves out the centre: the filling can start from the
  // centre with `--`, while the line shows no sides of the angle. In a square, the corner between
  // the two ends is the sum of `p` and `q`.
  const border = mark.enCarre()
    ? paper.path([x + q.x, y + q.y, x + p.x + q.x, y + p.y + q.y, x + p.x, y + p.y])
    : bow(paper, { x, y }, { x: x + p.x, y: y + p.y }, mark.angle(), rayon)
  const opacity = paper.number(couleur.opacity, 2)
  const fill = `\\fill[color = ${colorReference(couleur)}, opacity = ${opacity}]${paper.at(x, y)}--${border};`
  // The filling comes first, or it would cover the inner half of the line. Ticks belong to arcs
  // alone.
  return lines([
    styleMarque & MarkStyles.marqueRemplie ? fill : '',
    `\\draw ${stroke(mark, paper)}${border};`,
    ...(styleMarque & MarkStyles.marqueAvecTrait && !mark.enCarre() ? ticks(mark, paper) : []),
  ])
})

// The head gets no `dash`, so an open one follows the line style of the mark.
tikz.for(CMarqueAngleOriente, (mark, paper) => {
  const { tip, back } = mark.pointe(mark.motifFleche)
  return lines([tikz.above(CMarqueAngleOriente, mark, paper), head(mark, paper, tip, back)])
})

tikz.for(CObjetDuplique, ({ elementDuplique }, paper) => tikz(elementDuplique, paper))

// Surfaces

const hatchings: Partial<Record<number, string>> = {
  [FillStyles.horizontal]: 'horizontal',
  [FillStyles.vertical]: 'vertical',
  [FillStyles.bas45]: 'north west',
  [FillStyles.haut45]: 'north east',
}

/**
 * Only the command and its options: the caller adds the path and the semicolon.
 */
function fill(surface: CSurfaceAncetre, paper: Paper): string {
  const { styleRemplissage, couleur } = surface
  const hatching = hatchings[styleRemplissage]
  const [color, opacity] = [colorReference(couleur), paper.number(couleur.opacity, 2)]
  // A ring keeps its hole.
  const rule = surface instanceof CSurfaceDeuxLieux ? ', even odd rule' : ''
  // Names such as "north west lines" come from the TikZ library `patterns`, which the document has
  // to load.
  if (hatching !== undefined)
    return `\\fill [pattern = ${hatching} lines, pattern color=${color}, opacity = ${opacity}${rule}]`
  // A full surface is opaque, whatever the opacity of its colour.
  return `\\fill [color = ${color}, opacity = ${styleRemplissage === FillStyles.plein ? '1' : opacity}${rule}]`
}

tikz.for(CSurface, (surface, paper) => {
  const region = paper.near(surface.contour)
  // Fewer than six numbers are fewer than three corners, which enclose nothing.
  return region.length < 6 ? '' : `${fill(surface, paper)}${paper.path(region)}--cycle;`
})
tikz.for(CSurfaceDisque, (disc, paper) => {
  const { centreX: x, centreY: y, rayon } = disc.bord
  return `${fill(disc, paper)}${paper.circle({ x, y }, rayon)};`
})
// `--cycle` draws the chord from the end of the arc to its start.
tikz.for(
  CSurfaceArc,
  (surface, paper) => `${fill(surface, paper)}${bowOf(surface.bord, paper)}--cycle;`,
)
// Starting at the centre gives both straight sides: one to the start of the arc, the other by
// `--cycle`.
tikz.for(CSurfaceSecteurCirculaire, (surface, paper) => {
  const { bord } = surface
  const centre = paper.at(bord.centreX, bord.centreY)
  return `${fill(surface, paper)}${centre}--${bowOf(bord, paper)}--cycle;`
})

// What is sampled

tikz.for(CLieuDeBase, (locus, paper) => {
  const { infoLignes, absPoints, ordPoints, fermeOuNon, couleur } = locus
  // All pieces share the two arrays: one that begins at 5 and has 3 samples takes those at 5, 6
  // and 7.
  const pieces = infoLignes.map(({ indicePremierPoint: first, nombrePoints }) =>
    Array.from({ length: nombrePoints }, (_, k) => [absPoints[first + k], ordPoints[first + k]]),
  )
  // Only what is closed as a whole ends where it began, with the same sample once more.
  const isClosed = fermeOuNon && pieces.length === 1
  return lines(
    pieces.flatMap(piece => {
      // Each piece needs at least one sample, or there is no first one to take apart.
      const [[x, y]] = piece
      // A single sample has nothing to be joined to and would be invisible as a line, so it
      // becomes a small circle.
      if (piece.length === 1)
        return paper.window.dansFenetre(x, y)
          ? [`\\draw [${colorReference(couleur)}]${paper.at(x, y)}circle(${paper.length(2)});`]
          : []
      const [xn, yn] = piece[piece.length - 1]
      // The last sample goes where it repeats the first, since `--cycle` already leads there; the
      // tolerance allows for rounding.
      const repeats = isClosed && Math.hypot(xn - x, yn - y) < 1e-6
      const way = (repeats ? piece.slice(0, -1) : piece).flat()
      if (!isClosed) return paper.pieces(way).map(part => straight(locus, paper, part))
      return [`\\draw ${stroke(locus, paper)}${paper.path(paper.near(way))}--cycle;`]
    }),
  )
})

tikz.for(CLieuDiscretDeBase, ({ positions, couleur, motif }, paper) =>
  lines(
    positions.flatMap((x, k) => {
      // x and y stand in turn, so a place begins at each even index: [3, 4, 7, 8] gives (3, 4) and
      // (7, 8).
      const y = positions[k + 1]
      return k % 2 === 0 && paper.window.dansFenetre(x, y)
        ? [dot({ x, y, couleur, motif }, paper)]
        : []
    }),
  ),
)

tikz.for(CLieuObjetAncetre, ({ copies }, paper) =>
  lines(copies.filter(({ existe }) => existe).map(copy => tikz(copy, paper))),
)

tikz.for(CGrapheSuiteRec, (graph, paper) => {
  const { repereAssocie: rep, traitsDeRappelSurAbscisses: withFeet } = graph
  const { valeurs: u, indiceDernierTermeExistant: last } = graph.suiteAssociee
  const segment = (x1: number, y1: number, x2: number, y2: number) => {
    const [a, b] = [rep.getAbsCoord(x1, y1), rep.getAbsCoord(x2, y2)]
    // One end too far away drops this segment alone, and the other steps remain.
    const outside = paper.isTooLong(Math.max(...[a.x, a.y, b.x, b.y].map(Math.abs)))
    return outside ? '' : straight(graph, paper, [a.x, a.y, b.x, b.y])
  }
  const steps: string[] = []
  // Values 1, 2, 3 give (1, 2) to (2, 2), then (2, 2) to (2, 3) and (2, 3) to (3, 3): up or down
  // to the next value, then across to the diagonal. The first step has no vertical part. Where
  // `last` is 0, nothing is drawn.
  for (let c = 1; c <= last; c++) {
    if (c === 1) {
      steps.push(segment(u[0], u[1], u[1], u[1]))
      if (withFeet) steps.push(segment(u[0], 0, u[0], u[1]))
    } else
      steps.push(segment(u[c - 1], u[c - 1], u[c - 1], u[c]), segment(u[c - 1], u[c], u[c], u[c]))
    if (withFeet) steps.push(segment(u[c], 0, u[c], u[c]))
  }
  return lines(steps)
})

tikz.for(CGrapheSuiteRecComplexe, (graph, paper) => {
  const { repereAssocie: rep, suiteAssociee, pointsRelies, couleur, motif } = graph
  const places = suiteAssociee.valeurs.map(term => rep.getAbsCoord(term.x, term.y))
  // The line may go through places outside the window, as long as the paper can hold them; dots
  // are for those inside.
  const near = places.filter(({ x, y }) => !paper.isTooLong(x) && !paper.isTooLong(y))
  const shown = near.filter(({ x, y }) => paper.window.dansFenetre(x, y))
  const way = near.flatMap(({ x, y }) => [x, y])
  return lines([
    pointsRelies && near.length > 1 ? straight(graph, paper, way) : '',
    ...shown.map(({ x, y }) => dot({ x, y, couleur, motif }, paper)),
  ])
})

tikz.for(CRepere, (frame, paper) => {
  const { lignes, points } = frame.grille()
  const { couleur } = frame
  // Grid points call `disc` directly, so their motif is there only because `Dot` requires one.
  return lines([
    ...lignes.map(ends => straight(frame, paper, ends)),
    ...points
      .filter(({ x, y }) => paper.window.dansFenetre(x, y))
      .map(({ x, y }) => disc(1)({ x, y, couleur, motif: PointMotifs.pixel }, paper)),
  ])
})
