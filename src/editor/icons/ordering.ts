import { arrow } from './pen'

const bar = 'M5 3H19'
const sheet = 'M2 5H11V19H2Z'

/** Choosing and moving a member of a list. */
export const ordering = {
  upArrow: { made: arrow(12, 20, 12, 4, 8) },
  upMaxArrow: { made: `${bar}${arrow(12, 21, 12, 7, 8)}` },
  downArrow: { made: arrow(12, 4, 12, 20, 8) },
  downMaxArrow: { made: `M5 21H19${arrow(12, 3, 12, 17, 8)}` },
  up: { given: sheet, made: arrow(17.5, 20, 17.5, 4, 6) },
  upMax: { given: sheet, made: `M13 3H22${arrow(17.5, 21, 17.5, 7, 6)}` },
  down: { given: sheet, made: arrow(17.5, 4, 17.5, 20, 6) },
  downMax: { given: sheet, made: `M13 21H22${arrow(17.5, 3, 17.5, 17, 6)}` },
  supEnd: {
    given: 'M14 16H22M14 20.5H22M14 11.5H22',
    made: 'M2 5.5H14M6 5.5V3H10V5.5M3.5 5.5L4.3 20H10.5',
  },
}
