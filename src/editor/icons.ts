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
