import { write } from './letters'
import { circle } from './pen'

const oval =
  'M12 2C18.5 2 21.5 4.5 21.5 7.5C21.5 11 17 11.5 12 12.8C7 14 2.5 12 2.5 8C2.5 4.5 7 2 12 2Z'
const driven = 'M2 20.5H22•8 20.5'
const dots =
  '●12 2 1.5●17.3 2.9 1.5●21 6.4 1.5●18.6 10.4 1.5●13.6 12.4 1.5●8 13.2 1.5●3.8 10.6 1.5●3.4 6 1.5●6.9 2.9 1.5'
const fan = `${circle(3.6, 8, 1.8)}${circle(9.2, 8, 3.2)}${circle(17.4, 8, 4.8)}`
const varying = write('n', 12, 22.5, 8.5)

export const loci = {
  LieuParPtLie: { given: driven, made: oval },
  LieuParVariable: { given: varying, made: oval },
  LieuDiscretParPtLie: { given: driven, made: dots },
  LieuDiscretParVariable: { given: varying, made: dots },
  SegCur: { given: '•4 19•20 5', made: 'M4 19C22 19 2 5 20 5' },
  CourbeFonc: { given: 'M3 12H21M12 3V21', made: 'M3 19C6 2 11 2 13.5 11C15.5 18.5 19 18 21 7' },
  CourbeFoncCr: { given: 'M2 18H22', made: 'M8 14H5V22H8M16 14H19V22H16M5 10C8 -1 15 14 19 3' },
  CourbeAvecTan: {
    given: '•3 19.5•12 5•21 19.5M2.5 5H21.5',
    made: 'M3 19.5C5 11 8 5 12 5C16 5 19 11 21 19.5',
  },
  CourbePoly: {
    given: '•3 17•9 7•15 16•21 5',
    made: 'M3 17C5 9 7 6 9 7C11.5 8 12.5 16 15 16C18 16 20 12 21 5',
  },
  GrapheSuiteRec: {
    given: 'M2 22L22 2M2.5 21C3.5 11 9 3 22 2.5',
    made: 'M4.5 19.5V13H11V6.2H17.8V3',
  },
  GrapheSuiteRecComp: {
    given: 'M21 9.5L12.5 3.5L4.5 9L7.5 19L17 18L15.5 11.5',
    made: '●21 9.5 2●12.5 3.5 2●4.5 9 2●7.5 19 2●17 18 2●15.5 11.5 2',
  },
  LieuObjetParPtLie: { given: driven, made: fan },
  LieuObjetParVariable: { given: varying, made: fan },
}
