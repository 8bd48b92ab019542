import { arrow } from './pen'

export const lines = {
  DtAB: { given: '•8 15•16 9', made: 'M2 19.5L22 4.5' },
  DtPar: { given: 'M2 12L18 2•15 14', made: 'M6 20.5L23 9.5' },
  DtPer: { given: 'M2 18H22', made: 'M10 2V22M10 11H17V18' },
  DtBis: { given: 'M3 20L20 20M3 20L15 5', made: 'M3 20L22 10' },
  DtMed: { given: 'M3 12H21M7 10V14M17 10V14', made: 'M12 2V22' },
  DtHor: { given: '•12 12', made: 'M2 12H22' },
  DtVer: { given: '•12 12', made: 'M12 2V22' },
  DtParCoef: { given: '•6 17M6 17H18M18 17V9', made: 'M2 19.7L22 6.3' },
  DtParEq: { given: 'M12 16H21M12 20H21', made: 'M2 17L20 3' },
  Tangente: { given: 'M2 4C5 16 15 16 22 6•10 12.6', made: 'M2 10.2L22 16.4' },
  DtReg: {
    given: '•4 14 1.7•7.5 19 1.7•9 9.5 1.7•13 15 1.7•15 6.5 1.7•19.5 11 1.7',
    made: 'M2 19.5L22 4.5',
  },
  Seg: { given: '•4 18•20 6', made: 'M4 18L20 6' },
  DemiDt: { given: '•4 19•12 13', made: 'M4 19L23 4.8' },
  Vect: { given: '•4 18', made: arrow(4, 18, 20, 6, 6.5) },
  SegmentParLong: {
    given: 'M2 14H22V21H2ZM7 14V17M12 14V18M17 14V17',
    made: '●4 7●20 7M4 7H20',
  },
}
