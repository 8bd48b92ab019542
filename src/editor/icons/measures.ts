import { write } from './letters'
import { arc, arrow, turn } from './pen'

const angle = 'M3 21H21M3 21L14 4'
const axes = 'M4 2V20H22'

export const measures = {
  MesLong: {
    given: 'M2.5 5V19M21.5 5V19',
    made: `${arrow(12, 12, 5, 12)}${arrow(12, 12, 19, 12)}`,
  },
  MesLongOr: { given: '•4 20•20 10M4 20L20 10', made: write('3', 9, 11, 9) },
  MesAngNor: { given: `${angle}${arc(3, 21, 8, 0, 57)}`, made: write('°', 18.5, 21, 16) },
  MesAbsRep: { dashed: 'M16 18V8', given: `${axes}•16 7`, made: 'M4 20H16' },
  MesOrdRep: { dashed: 'M6 7H16', given: `${axes}•16 7`, made: 'M4 20V7' },
  MesAngOr: { given: angle, made: `${turn(3, 21, 12, 0, 57)}${write('°', 19.5, 18, 14)}` },
  MesAbs: { given: 'M2 18H22M4 15.5V20.5M10 15.5V20.5•18 18', made: arrow(4, 10, 18, 10) },
  MesCoefDir: { given: 'M2 19L18 2', made: `M7 13.7H16.5V3.6${write('m', 17.5, 22, 9)}` },
  MesLongLigne: {
    given: '•3 13•9 4•15 12•21 4M3 13L9 4L15 12L21 4',
    made: `${arrow(12, 19, 3, 19)}${arrow(12, 19, 21, 19)}`,
  },
  MesAire: { tint: 'M3 6L21 3V21H6Z', given: 'M3 6L21 3V21H6Z', made: 'M4.5 12H21M12 4.5V21' },
  MesProSca: { given: `${arrow(3, 20, 10, 4)}${arrow(3, 20, 21, 16)}`, made: '●14 10' },
  MesAffRep: { given: `${axes}•10 14`, made: write('z', 17, 12, 10) },
}
