import { write } from './letters'
import { arc, arrow, circle, key, turn } from './pen'

const pencil = 'M11.5 21L12.6 16.8L19 10.4L22.2 13.6L15.8 20Z'
const lens = `${circle(10, 10, 7.5)}M15.6 15.6L21.5 21.5`

/** What stands above the figure, and commands. */
export const general = {
  Capt: { made: 'M6 3L19 12L13 13.5L10 20Z' },
  LastInd: { made: `${circle(12, 12, 9)}M12 11V16.5M12 7.2V7.6` },
  New: { made: 'M6 3H14L19 8V21H6ZM14 3V8H19' },
  Open: { made: 'M3 19V6H9L11 8.5H19V11M3 19L6.5 11H22L18.5 19Z' },
  Save: { made: 'M12 3V15M7 10.5L12 15.5L17 10.5M4 17V21H20V17' },
  Annuler: { made: 'M4 9H14A6 6 0 0 1 14 21H8M8 4.5L3.5 9L8 13.5' },
  Refaire: { made: 'M20 9H10A6 6 0 0 0 10 21H16M16 4.5L20.5 9L16 13.5' },
  Sup: { made: 'M4 6.5H20M9 6.5V3.5H15V6.5M6 6.5L7 21H17L18 6.5M10 10.5V17M14 10.5V17' },
  ModifObjGraph: { given: arc(9.5, 9.5, 7, -60, 250), made: pencil },
  ZoomPlus: { made: `${lens}M6.5 10H13.5M10 6.5V13.5` },
  ZoomMoins: { made: `${lens}M6.5 10H13.5` },
  TranslationFigure: {
    made:
      arrow(12, 12, 12, 2.5) +
      arrow(12, 12, 21.5, 12) +
      arrow(12, 12, 12, 21.5) +
      arrow(12, 12, 2.5, 12),
  },
  ModifObjNum: { given: write('123', 10, 10.5, 8.5), made: pencil },
  Palette: {
    given: '•7.5 11.5 1.6•10.5 7.2 1.6•15.5 7.4 1.6',
    made: 'M12 3C6.5 3 2.5 7 2.5 12C2.5 17 6.5 21 11.5 21C13.5 21 14.2 19.6 13.4 18C12.4 15.8 13.6 14.5 15.8 14.5H18.5C20.6 14.5 21.5 13.2 21.5 11.5C21.5 6.6 17.4 3 12 3Z',
  },
  CopierStyle: {
    made: 'M13 7.5L4.5 16L3.5 20.5L8 19.5L16.5 11M11 5.5L18.5 13M14.5 9L17.6 4.4Q19 2.8 20.4 3.6Q21.6 5 19.6 6.4L15 9.5',
  },
  Nommer: { given: '•6 18', made: 'M10 15L15 3L20 15M12 11H18' },
  CaptNom: { given: write('A', 7, 13, 10), made: 'M11.5 9L21.5 15.8L17 17L14.8 21.5Z' },
  ModeTrace: { dashed: circle(8, 16, 5.5), given: circle(12, 12, 5.5), made: circle(16, 8, 5.5) },
  ModePointsAuto: { given: 'M10 9L21 15.8L16.2 17.2L13.6 21.5Z', made: '●6 5.5' },
  Recalculer: { given: '•12 12 1.3M8.5 8.5H15.5V15.5H8.5Z', made: turn(12, 12, 9, 50, 345) },
  UseLens: { given: '•14 10 4', made: `${circle(14, 10, 7.5)}M8.4 15.6L2.5 21.5` },
  Gomme: {
    given: 'M4.5 20L19.5 4',
    made: 'M2.5 12C5.3 7.6 10 6 14.2 7M18.6 9C19.8 9.9 20.7 10.9 21.5 12C18.7 16.4 14 18 9.8 17M5.4 15C4.2 14.1 3.3 13.1 2.5 12',
  },
  Rideau: { made: `M2.5 12C7 5 17 5 21.5 12C17 19 7 19 2.5 12Z${circle(12, 12, 3)}` },
  ModeAutoComplete: {
    given: '•3.5 20•20.5 20M3.5 20H20.5',
    made: 'M10.5 17V23M13.5 17V23M12 2L13.4 6.1L17.5 7.5L13.4 8.9L12 13L10.6 8.9L6.5 7.5L10.6 6.1Z',
  },
  ExecutionMacro: { given: key, made: 'M9 7.5V16.5L16.5 12Z' },
  ModeSelectRect: {
    given: 'M10.5 4H13.5M10.5 20H13.5M3 10.5V13.5M21 10.5V13.5',
    made: 'M3 8V4H7M17 4H21V8M21 16V20H17M7 20H3V16',
  },
  Export: { given: 'M11 5H4V20H19V13', made: arrow(10, 14, 21, 3, 6.5) },
  Protocole: {
    given: 'M10 6.5H22M10 17.5H22',
    made: write('1', 4, 10.5, 8) + write('2', 4, 21.5, 8),
  },
  OptionsFig: {
    made: `${circle(12, 12, 3.2)}${circle(12, 12, 6.8)}M12 5.2V2.2M12 18.8V21.8M5.2 12H2.2M18.8 12H21.8M7.2 7.2L5.1 5.1M16.8 16.8L18.9 18.9M7.2 16.8L5.1 18.9M16.8 7.2L18.9 5.1`,
  },
  Help: { made: `${circle(12, 12, 9.5)}${write('?', 12, 17, 10)}` },
  ToggleToolsAdd: { given: 'M2 7H22V17H2Z', made: '●7 12 1.7●12 12 1.7●17 12 1.7' },
  Add: { given: key, made: 'M12 7.5V16.5M7.5 12H16.5' },
  Stop: { made: 'M7 7H17V17H7Z' },
  TaillePlus: { given: write('A', 8, 20, 14), made: 'M18.5 4V12M14.5 8H22.5' },
  TailleMoins: { given: write('A', 8, 20, 14), made: 'M14.5 8H22.5' },
  ReclassDebObjGra: {
    given: 'M2 8L9 4.5L16 8L9 11.5Z',
    made: `M2 17L9 13.5L16 17L9 20.5Z${arrow(20, 5, 20, 18)}`,
  },
  ReclassFinObjGra: {
    given: 'M2 17L9 13.5L16 17L9 20.5Z',
    made: `M2 8L9 4.5L16 8L9 11.5Z${arrow(20, 19, 20, 6)}`,
  },
}
