import { write } from './letters'
import { arc, circle } from './pen'

/** What lies on the figure or is done to all of it, and copies. */
export const others = {
  GraduationAxes: {
    given: 'M4 2V20H22',
    made: 'M9.5 17.5V22.5M15 17.5V22.5M1.5 14.5H6.5M1.5 9H6.5',
  },
  Quadrillage: {
    given: 'M4 2V20H22',
    made: 'M9.5 2V20M15 2V20M20.5 2V20M4 14.5H22M4 9H22M4 3.5H22',
  },
  LongUnit: { given: '•3.5 19•20.5 19M3.5 19H20.5', made: write('1', 12, 14, 11) },
  RapporteurVirt: { made: `${arc(12, 18, 10, 0, 180)}ZM12 18V15M12 8V11M5 11L7 13M19 11L17 13` },
  RapporteurCircVirt: {
    made: `${circle(12, 12, 9.7)}M2.3 12H21.7M12 2.5V5.5M12 18.5V21.5M5.2 5.2L7.2 7.2M18.8 5.2L16.8 7.2M5.2 18.8L7.2 16.8M18.8 18.8L16.8 16.8`,
  },
  EquerreVirt: { made: 'M3 2.5V21H21.5ZM7.5 11.5V16.5H12.5Z' },
  RegleVirt: { made: 'M1.5 8H22.5V16H1.5ZM5.5 8V11M9 8V12.5M12.5 8V11M16 8V12.5M19.5 8V11' },
  DepunaiserTout: {
    given: 'M2 21H4M9 21H15M20 21H22',
    made: 'M3 3H10M5 3V7L3 10H10L8 7V3M6.5 10V16M14 3H21M16 3V7L14 10H21L19 7V3M17.5 10V16',
  },
  ObjetDuplique: { given: circle(9, 9, 6.5), tint: circle(15, 15, 6.5), made: circle(15, 15, 6.5) },
  ObjetClone: { given: 'M2 19L5.5 6L8 19Z', made: 'M16 19L19.5 6L22 19ZM10 12H14M10 15.5H14' },
  NuagePt: { given: 'M4 2V20H22', made: '●8 15 1.8●10.5 9 1.8●14 13 1.8●16 6 1.8●20 10 1.8' },
}
