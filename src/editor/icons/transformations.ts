import { arc, arrow, circle, turn } from './pen'

export const transformations = {
  Trans: { given: `M2.5 21H9.5L2.5 13Z${arrow(3, 9.5, 10.8, 3.5)}`, made: 'M14.5 11H21.5L14.5 3Z' },
  SymAxiale: { dashed: 'M12 2V22', given: 'M2 19H9V6Z', made: 'M22 19H15V6Z' },
  SymCentrale: {
    dashed: 'M6 18L18 6',
    given: '•12 12M2.5 21.5V12.5L9 21.5Z',
    made: 'M21.5 2.5V11.5L15 2.5Z',
  },
  Rot: {
    given: `•8.5 20.5M13.5 20.5H21.5L13.5 14Z${turn(8.5, 20.5, 13.5, 30, 76, 4)}`,
    made: 'M8.5 15.5V7.5L2 15.5Z',
  },
  Hom: { dashed: 'M2 20.5L22 6.5', given: '•2.4 20.5M5.8 20.5H10V15Z', made: 'M12 20.5H21.5V7Z' },
  Sim: { given: '•12 12 1.4M8 8H16V16H8Z', made: 'M15.6 2L2 8.4L8.4 22L22 15.6Z' },
  Rapporteur: { given: `${arc(12, 20, 9.5, 0, 180)}Z`, made: '●19 5M12 20L19 5' },
  TransParCoord: {
    given: `M2.5 21H9.5L2.5 13ZM12 21H18${arrow(18, 21, 18, 14)}`,
    made: 'M14.5 11H21.5L14.5 3Z',
  },
  ImageInv: { dashed: 'M8.5 12H18', given: `${circle(8.5, 12, 6.5)}•11.5 12`, made: '●20.3 12' },
}
