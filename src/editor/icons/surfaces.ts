import { circle } from './pen'

const wave = 'M3 9C6 2 10 2 13 6S19 9 21 5'

export const surfaces = {
  Surface: { tint: circle(12, 12, 9.5), given: circle(12, 12, 9.5) },
  SurfaceArc: {
    tint: 'M3 15A9.5 9.5 0 1 1 19 18Z',
    given: 'M3 15A9.5 9.5 0 1 1 19 18',
    made: 'M3 15L19 18',
  },
  SurfaceLieuDroite: {
    tint: `${wave}V14.4L3 20.6Z`,
    given: `${wave}M2 21L22 14`,
    made: 'M3 9V20.6M21 5V14.4',
  },
  Surface2Lieux: {
    tint: `${wave}V20C18 12 15 12 12 16S6 22 3 18Z`,
    given: `${wave}M21 20C18 12 15 12 12 16S6 22 3 18`,
    made: 'M3 9V18M21 5V20',
  },
  SurfaceLieu2Pts: {
    tint: `${wave}L16 20H6Z`,
    given: `${wave}•6 20•16 20`,
    made: 'M3 9L6 20H16L21 5',
  },
  Couronne: {
    tint: circle(12, 12, 9.5) + circle(12, 12, 5),
    given: circle(12, 12, 9.5) + circle(12, 12, 5),
  },
  DemiPlan: { tint: 'M2 14L22 4V22H2Z', given: 'M2 14L22 4' },
}
