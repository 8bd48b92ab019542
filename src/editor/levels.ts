import { base64Decode } from '../kernel/base/figureCode'
import { BinaryInputStream } from '../kernel/base/stream'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'

/** Tools by the numbers that figures know them by, those of later versions included. */
const lists: readonly {
  readonly allowed?: readonly number[]
  readonly forbidden?: readonly number[]
}[] = [
  // Elementary
  {
    allowed: [
      32018, 32019, 32022, 32023, 32040, 32779, 32781, 32782, 32783, 32784, 32786, 32787, 32790,
      32791, 32794, 32797, 32799, 32800, 32802, 32805, 32807, 32808, 32810, 32813, 32815, 32816,
      32821, 32840, 32841, 32845, 32857, 32860, 32862, 32863, 32864, 32866, 32873, 32879, 32892,
      32905, 32906, 32942, 32990, 32991, 32992, 32998, 33001, 33002, 33007, 33034, 33036, 33037,
      33056, 33085, 33091, 33097, 33099, 33104, 33105, 33113, 34011, 35000,
    ],
  },
  // Middle
  {
    allowed: [
      32010, 32011, 32017, 32018, 32019, 32021, 32022, 32023, 32029, 32030, 32035, 32040, 32779,
      32780, 32781, 32782, 32783, 32784, 32786, 32787, 32790, 32791, 32794, 32797, 32799, 32800,
      32801, 32802, 32803, 32805, 32807, 32808, 32810, 32813, 32815, 32816, 32817, 32819, 32820,
      32821, 32840, 32841, 32845, 32857, 32860, 32862, 32863, 32864, 32866, 32867, 32871, 32872,
      32873, 32874, 32877, 32879, 32880, 32884, 32886, 32889, 32892, 32896, 32900, 32905, 32906,
      32942, 32944, 32945, 32946, 32947, 32948, 32949, 32950, 32951, 32952, 32953, 32955, 32956,
      32957, 32958, 32961, 32984, 32990, 32991, 32992, 32998, 33000, 33001, 33002, 33007, 33009,
      33011, 33012, 33015, 33030, 33034, 33036, 33037, 33038, 33039, 33040, 33041, 33042, 33043,
      33056, 33066, 33067, 33085, 33091, 33097, 33099, 33100, 33104, 33105, 33108, 33113, 33122,
      33124, 33127, 33129, 33158, 34011, 35000,
    ],
  },
  // Advanced, without complex numbers
  {
    forbidden: [
      32042, 32044, 32046, 32047, 32048, 32049, 32050, 32051, 32052, 32055, 32997, 33006, 33133,
      33134, 33135, 33136, 33137, 33138, 33141, 33143, 33144, 33145,
    ],
  },
  // Everything
  { forbidden: [] },
]

function builtIn(index: number): CKorvantixDoc {
  const { allowed, forbidden } = lists[index]
  const doc = new CKorvantixDoc('')
  doc.itemsCochesInterdits = allowed === undefined
  doc.listeIdMenus = [...(allowed ?? forbidden ?? [])]
  return doc
}

/** A level of use: which tools there are. */
export interface Level {
  readonly doc: CKorvantixDoc
  /** Its number, 0 to 3; not for a level that somebody has made. */
  readonly index?: number
}

/** The level of that number, or of a figure made for it by its code; everything for any other. */
export function chooseLevel(level: number | string | undefined): Level {
  const index = Number.parseInt(String(level), 10)
  if (index in lists) return { doc: builtIn(index), index }
  const doc = new CKorvantixDoc('')
  try {
    if (typeof level === 'string') doc.read(new BinaryInputStream(base64Decode(level), level))
    return { doc }
  } catch {
    return { doc: builtIn(3), index: 3 }
  }
}

/** What the top bar has for changing the look of a figure and for looking at it. */
const topBar: ReadonlySet<number> = new Set([
  ...[35000, 32905, 32906, 32023, 32810, 32820, 32019, 33012, 33011],
  ...[32018, 32807, 32808, 32022, 34011, 32942, 32892, 33007, 32900],
])

/** Whether a tool may be used: the figure and the level both allow it. */
export function isAllowed(id: number, figure: CKorvantixDoc, level: CKorvantixDoc): boolean {
  if (!topBar.has(id)) return figure.toolDispo(id) && level.toolDispo(id)
  // A figure that says nothing about the top bar leaves it to the level.
  const decides = !figure.itemsCochesInterdits || figure.listeIdMenus.some(each => topBar.has(each))
  return (decides ? figure : level).toolDispo(id)
}
