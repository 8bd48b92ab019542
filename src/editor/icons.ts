import { createSvgElement } from '../kernel/base/dom'

/**
 * The icons, drawn on a grid of 24. What a tool starts from is grey, what it makes has the accent
 * colour. A stroke is given by its path, a point by "•x y" or, when it is new, "●x y".
 */
const drawings = {
  Capt: { made: 'M6 3L19 12L13 13.5L10 20Z' },
  CaptNom: {
    given: 'M4 17L8 6L12 17M5.5 13.5H10.5',
    made: 'M18 6V18M15 9L18 6L21 9M15 15L18 18L21 15',
  },
  PtLib: { made: '●12 12' },
  PtLie: { given: 'M3 18L21 6', made: '●12 12' },
  Milieu: { given: '•4 17•20 7M6 15.8L10 13.2M14 10.8L18 8.2', made: '●12 12' },
  CentreGrav: { given: 'M4 19L20 19L13 4Z', made: '●12.3 14' },
  CentreCercle: { given: 'M12 3A9 9 0 1 0 12 21A9 9 0 1 0 12 3', made: '●12 12' },
  DtAB: { given: '•8 15•16 9', made: 'M2 19.5L22 4.5' },
  DtPar: { given: 'M2 12L18 2•15 14', made: 'M6 20.5L23 9.5' },
  DtPer: { given: 'M3 17L21 17', made: 'M12 2V22M12 13H16V17' },
  DtBis: { given: 'M3 20L20 20M3 20L15 5', made: 'M3 20L22 10' },
  DtMed: { given: 'M3 12H21M7 10V14M17 10V14', made: 'M12 2V22' },
  DtHor: { given: '•12 12', made: 'M2 12H22' },
  DtVer: { given: '•12 12', made: 'M12 2V22' },
  DtParCoef: { given: '•6 17M6 17H18M18 17V9', made: 'M2 19.7L22 6.3' },
  DtParEq: { given: 'M8 17.5H17M8 21.5H17', made: 'M2 15L22 3' },
  Seg: { given: '•4 18•20 6', made: 'M4 18L20 6' },
  DemiDt: { given: '•4 19•12 13', made: 'M4 19L23 4.8' },
  Vect: { given: '•4 18', made: 'M4 18L19 7M19.6 6.5L13.5 7.6M19.6 6.5L17 12' },
  CerOA: { given: '•12 12•20.5 12', made: 'M12 3.5A8.5 8.5 0 1 0 12 20.5A8.5 8.5 0 1 0 12 3.5' },
  CerOR: {
    given: '•12 12M12 12L18 6',
    made: 'M12 3.5A8.5 8.5 0 1 0 12 20.5A8.5 8.5 0 1 0 12 3.5',
  },
  CerOAB: {
    given: 'M11 3L5 18.5M11 3L16.5 17.5M8 10.5H13.8',
    made: 'M10 21.5Q18 20.5 22 13',
  },
  ArcPetit: { given: '•5 19M5 19H20M5 19V4', made: 'M20 19A15 15 0 0 0 5 4' },
  ArcGrand: { given: '•11 13M11 13L20 13M11 13V4', made: 'M20 13A9 9 0 1 1 11 4' },
  ArcDirect: { given: '•5 19M5 19H20', made: 'M20 19A15 15 0 0 0 5 4M5 4L10 2M5 4L9 7.5' },
  ArcIndirect: { given: '•5 19M5 19V4', made: 'M5 4A15 15 0 0 1 20 19M20 19L16.5 15M20 19L22 14' },
  Polygone: { given: '', made: 'M12 3L21 10L17.5 20.5H6.5L3 10Z' },
  Carre: { given: '•5 19•19 19', made: 'M5 5H19V19H5Z' },
  LigneBrisee: { given: '', made: 'M3 18L9 7L14 15L21 5' },
  Rot: {
    given: '•5 19M5 19H17M5 19L12.5 8.5',
    made: '●12.5 8.5M19 13A14 14 0 0 0 16.5 9M16 13L16.2 8.6L20.4 9.6',
  },
  Int: { given: 'M3 19L21 5M3 6L21 18', made: '●12 12' },
  Proj: { given: 'M3 19H21•12 5M12 6.5V15', made: '●12 19' },
  PtParCoord: { given: 'M4 20V4M4 20H20M4 9H14M14 20V9', made: '●14 9' },
  PtParAff: { given: 'M4 20V4M4 20H20M4 20L14.5 9.5', made: '●15 9M18.5 15.5V19.5M18.5 13.2V13.4' },
  PtParAbs: { given: 'M2 18L22 8•6 16•14 12', made: '●20 9' },
  PtParMultVec: {
    given: 'M3 10L9 7M9.4 6.8L6.2 7M9.4 6.8L7.6 9.4•4 20M5 19.5L16.5 13.8',
    made: '●18 13',
  },
  PtParSommeVec: {
    given:
      '•3.5 19M3.5 19L8 9M8 9L17.5 6M8.2 8.6L5.6 10.4M8.2 8.6L8.6 11.6M17.5 6L14.7 5.2M17.5 6L15.6 8.4',
    made: '●19.5 5.4',
  },
  PtBaseEnt: { given: 'M4 5H20M4 12H20M4 19H20M5 4V20M12 4V20M19 4V20', made: '●12 12' },
  PtInterieur: { given: 'M12 3L21.5 10L18 20.5H6L2.5 10Z', made: '●11 13' },
  Barycentre: { given: '•4 18•20 18•14 4M4 18L14 4L20 18Z', made: '●13.6 12.5' },
  MarqueSeg: { given: '•3 17•21 7M3 17L21 7', made: 'M10.6 8.4L13.4 15.6' },
  MarqueAng: { given: 'M3 20H21M3 20L15 4', made: 'M14 20A11 11 0 0 0 9.6 11.2' },
  MarqueAngOr: {
    given: 'M3 20H21M3 20L15 4',
    made: 'M14 20A11 11 0 0 0 9.6 11.2M9 10.8L13 11M9 10.8L10.2 14.8',
  },
  MarqueAngOrSD: {
    given: 'M3 20H13M3 20L10 10.6',
    made: 'M19.5 9A8 8 0 1 0 19 15.5M19.8 4.6V9.4H15',
  },
  MarqueAngOrSI: {
    given: 'M11 20H21M21 20L14 10.6',
    made: 'M4.5 9A8 8 0 1 1 5 15.5M4.2 4.6V9.4H9',
  },
  Trans: {
    given: 'M2.5 20.5H8.5L5.5 14.5ZM6 9L15 5.5M15.4 5.3L12 5.2M15.4 5.3L13.4 8',
    made: 'M13.5 17.5H19.5L16.5 11.5Z',
  },
  SymAxiale: { given: 'M12 2V22M3 17.5L9 17.5L9 8.5Z', made: 'M21 17.5L15 17.5L15 8.5Z' },
  SymCentrale: { given: '•12 12M2.5 20.5H9.5L2.5 14.5Z', made: 'M21.5 3.5H14.5L21.5 9.5Z' },
  Hom: { given: '•3 12M3 12L21 3.5M3 12L21 20.5M8 9.7V14.3', made: 'M17.5 5.2V18.8' },
  Sim: { given: '•4 20M4 20H12M8.5 20V16.5H12V20', made: 'M9 4.5L14.5 10L20 4.5L14.5 -0.8Z' },
  TransParCoord: {
    given: 'M3 20H13M13 20V9M11.6 20H13V18.6',
    made: 'M3 20L12 10M13 9L8.8 10.2M13 9L12.2 13.2',
  },
  ImageInv: { given: 'M9 4A8 8 0 1 0 9 20A8 8 0 1 0 9 4•9 12•13 12M9 12H20', made: '●21 12' },
  Rectangle: { given: '•3 18•21 18', made: 'M3 18V7H21V18Z' },
  Losange: { given: '•2.5 12•21.5 12', made: 'M2.5 12L12 5L21.5 12L12 19Z' },
  TriangleEq: { given: '•3 19.5•21 19.5', made: 'M3 19.5H21L12 4Z' },
  Parallelog: { given: '•2.5 18.5•16 18.5•21.5 6', made: 'M2.5 18.5H16L21.5 6H8Z' },
  PolygoneReg: { given: '•12 12•20.5 12', made: 'M20.5 12L16.2 4.7H7.8L3.5 12L7.8 19.3H16.2Z' },
  ArcPetitParAng: { given: '•5 19M5 19H20M5 19L13 6.5', made: 'M20 19A15 15 0 0 0 13.2 6.3' },
  ArcGrandParAng: { given: '•11 13M11 13L20 13M11 13L15.5 5', made: 'M20 13A9 9 0 1 1 15.6 5.2' },
  ArcDirectParAng: {
    given: '•5 19M5 19H20M9.5 19A4.5 4.5 0 0 0 7.4 15.2',
    made: 'M20 19A15 15 0 0 0 13.2 6.3M13 6.2L17.6 7M13 6.2L15 10.4',
  },
  ArcIndirectParAng: {
    given: '•5 19M5 19L13 6.5M9.5 19A4.5 4.5 0 0 0 7.4 15.2',
    made: 'M13.2 6.3A15 15 0 0 1 20 19M20 19L16.4 16M20 19L21.8 14.6',
  },
  ModifObjGraph: { given: 'M3 18L13 5', made: 'M11 20L12 16L19.5 8.5L22.5 11.5L15 19L11 20' },
  New: { made: 'M6 3H14L19 8V21H6ZM14 3V8H19' },
  Open: { made: 'M3 19V6H9L11 8.5H19V11M3 19L6.5 11H22L18.5 19Z' },
  Save: { made: 'M12 3V15M7 10.5L12 15.5L17 10.5M4 17V21H20V17' },
  Annuler: { made: 'M4 9H14A6 6 0 0 1 14 21H8M8 4.5L3.5 9L8 13.5' },
  Refaire: { made: 'M20 9H10A6 6 0 0 0 10 21H16M16 4.5L20.5 9L16 13.5' },
  Nommer: { given: '•6 18', made: 'M10 15L15 3L20 15M12 11H18' },
  Gomme: {
    given: 'M4.5 20L19.5 4',
    made: 'M2.5 12C5.3 7.6 10 6 14.2 7M18.6 9C19.8 9.9 20.7 10.9 21.5 12C18.7 16.4 14 18 9.8 17M5.4 15C4.2 14.1 3.3 13.1 2.5 12',
  },
  Rideau: {
    made: 'M2.5 12C7 5 17 5 21.5 12C17 19 7 19 2.5 12ZM12 9A3 3 0 1 0 12 15A3 3 0 1 0 12 9',
  },
  Sup: { made: 'M4 6.5H20M9 6.5V3.5H15V6.5M6 6.5L7 21H17L18 6.5M10 10.5V17M14 10.5V17' },
  LastInd: { given: '', made: 'M12 21A9 9 0 1 1 12 3A9 9 0 1 1 12 21M12 11V16.5M12 7.2V7.6' },
  Stop: { made: 'M7 7H17V17H7Z' },
} satisfies Record<string, { readonly given?: string; readonly made?: string }>

/** What has a picture: a name that none has does not compile. */
export type IconName = keyof typeof drawings

const points = /([•●])([\d.]+) ([\d.]+)/g

export function icon(name: IconName): SVGSVGElement {
  const svg = createSvgElement('svg', {
    viewBox: '0 0 24 24',
    class: 'kvxIcon',
    'aria-hidden': 'true',
  })
  const parts = Object.entries<string>(drawings[name])
  for (const [part, drawing] of parts) {
    const d = drawing.replace(points, '')
    if (d !== '') svg.append(createSvgElement('path', { d, class: part }))
  }
  // Points lie on lines, so they come last.
  for (const [part, drawing] of parts)
    for (const [, kind, cx, cy] of drawing.matchAll(points))
      svg.append(createSvgElement('circle', { cx, cy, r: kind === '●' ? 3.2 : 2.4, class: part }))
  svg.classList.toggle('directed', name === 'Annuler' || name === 'Refaire')
  return svg
}
