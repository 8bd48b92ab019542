import { base64Decode } from '../kernel/base/figureCode'
import { BinaryInputStream } from '../kernel/base/stream'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { Command, LevelOfUse, Tool } from '../tools/Tool'

type Offer = Pick<Tool | Command, 'id' | 'level' | 'at'>

/** A level of use by its number, or one that somebody has made: a figure that allows its tools. */
export type Level =
  | { readonly index: LevelOfUse; readonly doc?: undefined }
  | { readonly index?: undefined; readonly doc: CKorvantixDoc }

/** The level of that number, or of a figure made for it by its code; everything for any other. */
export function chooseLevel(level: number | string | undefined): Level {
  const index = Number.parseInt(String(level), 10)
  if (index >= 0 && index <= 3) return { index: index as LevelOfUse }
  const doc = new CKorvantixDoc('')
  try {
    if (typeof level === 'string') doc.read(new BinaryInputStream(base64Decode(level), level))
    return { doc }
  } catch {
    return { index: 3 }
  }
}

export const isInLevel = ({ id, level }: Offer, { doc, index }: Level): boolean =>
  doc === undefined ? level <= index : doc.toolDispo(id)

/** What the top bar has for changing the look of a figure and for looking at it. */
const topBar: ReadonlySet<number> = new Set([
  ...[35000, 32905, 32906, 32023, 32810, 32820, 32019, 33012, 33011],
  ...[32018, 32807, 32808, 32022, 34011, 32942, 32892, 33007, 32900],
])

/** The button of the floating bar, which has tools without numbers of their own. */
export const extraBar = { id: 32900, level: 1, at: ['top', 30] } as const

/** Whether a tool may be used: the figure and the level both allow it. */
export function isAllowed(offer: Offer, figure: CKorvantixDoc, level: Level): boolean {
  if (offer.id === -1 && offer.at[0] !== 'top') return isAllowed(extraBar, figure, level)
  const inFigure = figure.toolDispo(offer.id)
  if (!topBar.has(offer.id)) return inFigure && isInLevel(offer, level)
  // A figure that says nothing about the top bar leaves it to the level.
  const decides = !figure.itemsCochesInterdits || figure.listeIdMenus.some(each => topBar.has(each))
  return decides ? inFigure : isInLevel(offer, level)
}
