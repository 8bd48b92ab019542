import type { IconName } from '../editor/icons'
import type { KvxApp } from '../editor/KvxApp'
import type { TextKey } from '../kernel/base/texts'
import type { Looks } from './looks'
import type { ToolRun } from './ToolRun'

interface WithTextAndIcon extends Record<TextKey & IconName, unknown> {}
/** What has a text in every language and an icon: a button without them does not compile. */
export type ToolName = keyof WithTextAndIcon

/** The groups of tools beside the figure, in order; each shows the tool used last. */
export const barNames = [
  'Points',
  'Droites',
  'Segments',
  'Cercles',
  'Polys',
  'Marques',
  'Lieux',
  'Transf',
  'Mes',
  'Disp',
  'Calculs',
  'Surfaces',
  'Divers',
  'MacroAdd',
  'GestionConst',
] as const

/** Tools for which a bar has no room stand in a list, behind one button at its end. */
export type GroupName = 'AddCalcul'

/** Where something is offered: above the figure, beside it, or in a group. */
export type Place = 'top' | 'side' | (typeof barNames)[number] | GroupName

/** What the style panel offers while a tool is active. */
export type StyleKind =
  'display' | 'point' | 'line' | 'arrow' | 'surface' | 'segmentMark' | 'angleMark'

/** Levels of use: elementary, middle, advanced, and with complex numbers. */
export type LevelOfUse = 0 | 1 | 2 | 3

/** Something that the editor offers on its bars. */
interface Offer {
  /** Key of its text, of its icon and of the steps it records. */
  readonly name: ToolName
  /**
   * Number by which figures and levels of use forbid or allow it, -1 for what is always there. Figures store
   * it: a new one is above all others here and in `src/editor`.
   */
  readonly id: number
  /** The first level of use that has it. */
  readonly level: LevelOfUse
  /** Users know their places: a new one stands last. */
  readonly at: readonly [place: Place, order: number]
  /** There whatever a figure or a level of use allows. */
  readonly always?: boolean
  /** Whether this editor has a use for it; otherwise nobody sees it. */
  wanted?(app: KvxApp): boolean
  /** Whether the figure has what it needs. */
  available?(app: KvxApp): boolean
}

/**
 * A tool tells its story in `run`: it waits for what the user designates, builds and commits. It can
 * be left at any step; what was not committed then goes as if it had never been. After its end the
 * story begins again.
 */
export interface Tool extends Offer {
  readonly styles?: readonly StyleKind[]
  /** The same for what it adds where figures are completed automatically. */
  readonly completeStyles?: readonly StyleKind[]
  /** Looks that are chosen while the tool is active; afterwards those from before come back. */
  readonly starts?: Partial<Pick<Looks, 'lineStyle' | 'thickness' | 'styleRemplissage'>>
  /** Text key of the steps that it records, where that is not its own name. */
  readonly label?: TextKey
  /** It gives the looks of the panel to what is there, fully opaque but for copied ones. */
  readonly dresses?: boolean
  /** The capture tool follows, instead of the same one again. */
  readonly once?: boolean
  run(run: ToolRun): Promise<void>
}

/** What each of several similar tools says of itself. */
export type ToolRow = Pick<Tool, 'name' | 'id' | 'level' | 'at'>

/** A button that acts at once and leaves the active tool in its place. */
export interface Command extends Offer {
  act(app: KvxApp): void | Promise<void>
  /** Whether what it switches is on. */
  isOn?(app: KvxApp): boolean
}
