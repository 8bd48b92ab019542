import type { CListeObjets } from '../model/CListeObjets'
import type { Drawing } from '../model/Drawing'

/** How a point is drawn. The values of all styles in this file are stored in figures. */
export const PointMotifs = {
  pave: 0,
  rond: 1,
  croix: 2,
  multi: 3,
  encadre: 4,
  petitRond: 5,
  losange: 6,
  pixel: 7,
  grandRond: 8,
  grandMult: 9,
  quadrillage: 10,
  /** Short text of the protocol. */
  infoCompHist: (motif: number): string =>
    ['box', 'O', '+', 'x', '', 'o', '<>', 'pixel', 'Big O', 'X', ''][motif] ?? '',
} as const

/** Fill of a surface: four hatchings, full, transparent. */
export const FillStyles = {
  vertical: 0,
  horizontal: 1,
  haut45: 2,
  bas45: 3,
  plein: 4,
  transp: 5,
} as const

const cos30 = Math.cos(Math.PI / 6)

/** Head of a vector or an arc. */
export const ArrowStyles = {
  FlecheLonguePleine: 0,
  FlecheCourtePleine: 1,
  FlecheLongueSimple: 2,
  FlecheCourteSimple: 3,

  infoCompHist: (arrow: number): string =>
    ['BigFull', 'LittleFull>', 'BigEmpty', 'LittleEmpty'][arrow] ?? '',

  longueurFlechePourVecteur: (arrow: number, list: CListeObjets): number =>
    (arrow === 0 || arrow === 2 ? 8 : 6) * list.coefMult,

  longeurFlechePourArc: (arrow: number, list: CListeObjets): number =>
    (arrow === 0 || arrow === 2 ? 8 : 5) * list.coefMult,

  /** Describes the head of an arrow from (x1, y1) to (x2, y2); `stroke` is the CSS of its line. */
  dessineFleche(
    d: Drawing,
    x1: number,
    y1: number,
    x2: number,
    y2: number,
    arrow: number,
    list: CListeObjets,
    color: string,
    stroke: string,
  ): void {
    const ratio = ArrowStyles.longueurFlechePourVecteur(arrow, list) / Math.hypot(x1 - x2, y1 - y2)
    const ux = (x1 - x2) * ratio
    const uy = (y1 - y2) * ratio
    const one = `${x2 + ux * cos30 - uy / 2} ${y2 + ux / 2 + uy * cos30}`
    const other = `${x2 + ux * cos30 + uy / 2} ${y2 - ux / 2 + uy * cos30}`
    const filled = arrow === 0 || arrow === 1
    d.open(filled ? 'polygon' : 'polyline')
      .set('points', `${one},${x2} ${y2},${other}`)
      .set('style', `${stroke}fill:${filled ? color : 'none'}`)
      .close()
  },
} as const

/** Style of an angle mark, one bit each: a plain arc or a filled sector, with or without ticks. */
export const MarkStyles = {
  marqueSimple: 1,
  marqueSimple1Trait: 2,
  marqueSimple2Traits: 4,
  marqueSimple3Traits: 8,
  marqueSimpleCroix: 16,
  marquePleine: 32,
  marquePleine1Trait: 64,
  marquePleine2Traits: 128,
  marquePleine3Traits: 256,
  marquePleineCroix: 512,
  marqueRemplie: 992,
  marqueAvecTrait: 990,

  /** The tick of a segment mark that goes with an angle mark. */
  styleMarqueSegment(mark: number): number {
    if (mark & (4 | 128)) return SegmentMarkKinds.marqueDouble
    if (mark & (8 | 256)) return SegmentMarkKinds.marqueTriple
    if (mark & (16 | 512)) return SegmentMarkKinds.marqueCroix
    return SegmentMarkKinds.marqueSimple
  },
} as const

export const SegmentMarkKinds = {
  marqueSimple: 0,
  marqueDouble: 1,
  marqueTriple: 2,
  marqueCroix: 3,
} as const
