const corners = '•12 3.5•21 10•17.5 20.5•6.5 20.5•3 10'

export const polygons = {
  Polygone: { given: corners, made: 'M12 3.5L21 10L17.5 20.5H6.5L3 10Z' },
  LigneBrisee: { given: '•3 18•9 7•15 16•21 5', made: 'M3 18L9 7L15 16L21 5' },
  Carre: { given: 'M4 15H9V20M12 2V6M18 12H22', made: 'M4 4H20V20H4Z' },
  TriangleEq: { given: 'M12 18V22M5.6 11L9 13M18.4 11L15 13', made: 'M2.5 20H21.5L12 3.5Z' },
  Rectangle: { given: 'M2.5 14H6.5V18', made: 'M2.5 6H21.5V18H2.5Z' },
  Parallelog: {
    given: 'M8 17V21M11 17V21M13.5 3V7M16.5 3V7M3 12H7M17 12H21',
    made: 'M2 19H16L22 5H8Z',
  },
  Losange: {
    given: 'M6 6L9.5 8.5M18 6L14.5 8.5M6 18L9.5 15.5M18 18L14.5 15.5',
    made: 'M12 2L20 12L12 22L4 12Z',
  },
  PolygoneReg: {
    given: '•12 12M21.5 12H12L16.75 3.8',
    made: 'M21.5 12L16.75 3.8H7.25L2.5 12L7.25 20.2H16.75Z',
  },
}
