import { write } from './letters'
import { arrow, circle } from './pen'

const pinIn = { given: 'M3 21H21', made: 'M8 3H16M9.5 3V8.5L7 12H17L14.5 8.5V3M12 12V20' }
const pinOut = {
  given: 'M3 21H8M14 21H21',
  made: 'M13 2L21 10M14.2 3.2L10.8 7.6L6.6 8L15 16.4L15.4 12.2L19.8 8.8M10.8 12.2L6.5 16.5',
}
const trail = '•11.5 11.5 1.3•8.2 15 1.3•5.4 18.4 1.3•3 22 1.3'

export const points = {
  PtLib: { made: '●12 12' },
  Int: { given: 'M3 19L21 5M3 6L21 18', made: '●12 12.1' },
  PtLie: { given: 'M3 18L21 6', made: '●12 12' },
  Milieu: { given: '•4 17•20 7M6 15.8L10 13.2M14 10.8L18 8.2', made: '●12 12' },
  PtParCoord: { dashed: 'M16 20V8H4', given: 'M4 2V20H22', made: '●16 8' },
  PtBaseEnt: { given: 'M2 5H22M2 12H22M2 19H22M5 2V22M12 2V22M19 2V22', made: '●12 12' },
  Proj: { dashed: 'M10 5V18', given: 'M3 19H21M10 14.5H14.5V19•10 4', made: '●10 19' },
  PtInterieur: { tint: circle(12, 12, 9.5), given: circle(12, 12, 9.5), made: '●14 10' },
  CentreGrav: {
    dashed: 'M3 20L17.5 11.5M21 20L8.5 11.5M14 3L12 20',
    given: 'M3 20H21L14 3Z',
    made: '●12.7 14.3',
  },
  PtParAbs: { given: 'M2 17H22M4 14.5V19.5M11 14.5V19.5', made: `●18 17${write('x', 18, 11, 9)}` },
  PtParMultVec: { given: `${arrow(4, 11, 11, 4)}•3.5 21M3.5 21L17 7.5`, made: '●18.5 6' },
  PtParSommeVec: {
    dashed: 'M3 21L19 14',
    given: arrow(3, 21, 8, 4.5, 4.5) + arrow(8, 4.5, 17.5, 11.5, 4.5),
    made: '●20 13.3',
  },
  Barycentre: { given: 'M5.5 8H21•5.5 8 4•21 8 1.8', made: '●12.5 8 2.8M12.5 13.5L8.5 21.5H16.5Z' },
  PtParAff: { given: 'M4 2V20H22', made: `●10 14${write('z', 17, 12, 10)}` },
  CentreCercle: { given: circle(12, 12, 9), made: '●12 12' },
  CreationLiaison: { given: 'M2 20H22', made: `●8 20${arrow(16, 3, 16, 15, 6)}` },
  SuppressionLiaison: { given: 'M2 20H22', made: `●8 6${arrow(16, 16, 16, 4, 6)}` },
  Punaiser: pinIn,
  PunaiserAff: pinIn,
  PunaiserMarqueAng: pinIn,
  Depunaiser: pinOut,
  DepunaiserAff: pinOut,
  DepunaiserMarqueAng: pinOut,
  MarquerPt: { made: `●17.5 6 4${trail.replaceAll('•', '●')}` },
  DemarquerPt: { given: trail, made: '●17.5 6 4M2.5 10L14.5 22' },
  Animation: { given: 'M2 19H22', made: '●17.5 15 4M3 12.5H10M5.5 8H12.5' },
}
