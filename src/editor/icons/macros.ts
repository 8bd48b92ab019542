import { write } from './letters'
import { arrow, circle, key, turn } from './pen'

const eye = (x: number, y: number, half: number, point = '●') =>
  `M${x - half} ${y}Q${x} ${y - 8} ${x + half} ${y}Q${x} ${y + 8} ${x - half} ${y}Z${point}${x} ${y} 1.8`
/** A key that presses another. */
const keys =
  'M5 6.5H16Q19 6.5 19 9.5V18.5Q19 21.5 16 21.5H5Q2 21.5 2 18.5V9.5Q2 6.5 5 6.5M7 2.5H18.5Q22.5 2.5 22.5 6.5V17'
/** A key with room for a sign at its upper right. */
const changed = 'M12 5H6Q2 5 2 9V18Q2 22 6 22H15Q19 22 19 18V12M7.5 9.5V17.5L14 13.5Z'
/** An object that leaves a trace. */
const before = circle(9.5, 14, 3.8)
const after = circle(14.5, 10, 3.8)
/** The trace as a whole. */
const arch = '●6 12.5 1.2●8 8.6 1.2●12 7 1.2●16 8.6 1.2●18 12.5 1.2'

export const macros = {
  MacroAdd: { given: 'M3 5V21L16 13Z', made: 'M19 2V10M15 6H23' },
  MacApp: { given: key, made: eye(12, 12, 7) },
  MacAppParAut: { given: keys, made: eye(10.5, 14, 5.5) },
  MacDisp: { given: key + eye(12, 12, 7, '•'), made: 'M6 18L18 6' },
  MacDispParAut: { given: keys + eye(10.5, 14, 5.5, '•'), made: 'M5.5 19L15.5 9' },
  MacAnim: { given: key, made: '●14.5 12 3.4M5.5 9.5H9M5.5 14.5H9' },
  MacAnimParVar: { given: key, made: write('x', 12, 13, 10) + arrow(6, 17, 17.5, 17, 4) },
  MacAnimTr: { given: key, made: '●16 12 3●10.6 12 1.4●6.4 12 1.4' },
  MacAnimParVarTr: { given: key, made: `${write('x', 12, 13, 10)}●7 17 1.3●12 17 1.3●17 17 1.3` },
  MacTraceAuto: { given: `${key}M6 17.5H18`, made: `${arch}●12 17.5 2.2` },
  MacTraceAutoVa: { given: key, made: arch + write('x', 12, 18.5, 8) },
  MacAffValVar: { given: key, made: write('x=', 12, 16, 10) },
  MacClign: {
    given: key,
    made: '●12 12 2.4M12 5.5V7M12 17V18.5M5.5 12H7M17 12H18.5M7.4 7.4L8.5 8.5M15.5 15.5L16.6 16.6M7.4 16.6L8.5 15.5M15.5 8.5L16.6 7.4',
  },
  MacIncVar: { given: key, made: write('x', 8.5, 16, 10) + arrow(15.8, 17.5, 15.8, 6.5, 4.5) },
  MacDecVar: { given: key, made: write('x', 8.5, 16, 10) + arrow(15.8, 6.5, 15.8, 17.5, 4.5) },
  MacModifVar: {
    given: key,
    made: `${write('x', 9, 16, 10)}M14 9.5L16 7L18 9.5M14 14.5L16 17L18 14.5`,
  },
  MacAffPtLie: {
    given: `${key}M5 16H19•8 16 2`,
    made: '●16 16 2.6M8 11Q12 5 15.5 10.5M15.8 7.5V11H12.3',
  },
  MacReaff: { given: key, made: turn(12, 12, 5.5, 20, 170, 4) + turn(12, 12, 5.5, 200, 350, 4) },
  MacActTr: { given: key + before, made: after },
  MacDesactTr: { given: key + before + after, made: 'M6 6L18 18' },
  MacPause: { given: key, made: 'M9.5 7.5V16.5M14.5 7.5V16.5' },
  MacSuiteMac: { given: key, made: 'M6.5 8V16L12 12ZM12.5 8V16L18 12Z' },
  MacJouantSon: {
    given: key,
    made: 'M5.5 9.8V14.2H8.3L12 17.5V6.5L8.3 9.8ZM15 9.5Q16.5 12 15 14.5M17.5 7.5Q20 12 17.5 16.5',
  },
  MacBoucAnim: { given: key, made: `${circle(11.5, 12, 5.5)}●17 12 2.8` },
  MacBoucTr: {
    given: key,
    made: '●15.4 8.1 1.2●11.5 6.5 1.2●7.6 8.1 1.2●6 12 1.2●7.6 15.9 1.2●11.5 17.5 1.2●15.4 15.9 1.2●17 12 2.8',
  },
  MacConsRec: { given: key, made: 'M6 17H18L12 6.5ZM9 11.8H15L12 17Z' },
  MacConsIter: { given: key, made: 'M5 16L8.2 8L11.4 16ZM12.6 16L15.8 8L19 16Z' },
  AddObjMac: { given: changed, made: 'M19.5 1.5V9M15.7 5.2H23' },
  SupObjMac: { given: changed, made: 'M15.7 5.2H23' },
}
