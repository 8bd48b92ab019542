import { assetUrl } from '../kernel/base/assets'
import { readSettings, type Settings } from './options'

/** What the user has chosen, as it travels in an address. */
export interface CurrentOptions {
  readonly autoComplete: boolean
  readonly decimalDot: boolean
  readonly displayMeasures: boolean
  readonly dys: boolean
  readonly language: string
  readonly level: string
  readonly useLens: boolean
  readonly zoomOnWheel: boolean
}

/** The page that opens such addresses: the one beside the program, unless the build names another. */
const named: string | undefined = import.meta.env.VITE_EDITOR_PAGE
const editorPage = (): string => named ?? new URL(assetUrl('../index.html')).href

/** The desktop program's own page is nowhere else. */
export const hasAddress = (isDesktop: boolean): boolean => named !== undefined || !isDesktop

/** An address that opens a figure in the editor as it is used now. */
export function permanentUrl(options: CurrentOptions, fig: string): string {
  const query = new URLSearchParams(
    Object.entries(options).map(([name, value]) => [name, `${value}`]),
  )
  return `${editorPage()}#${query}&fig=${fig}`
}

/** Anyone can write an address: of what it says, only these settings count. */
const names = [
  'autoComplete',
  'decimalDot',
  'displayMeasures',
  'dys',
  'language',
  'level',
  'useLens',
  'zoomOnWheel',
] as const satisfies readonly (keyof CurrentOptions)[]

/** The options and the figure of an address that was made for the editor. */
export function readAddress(hash: string): Partial<Settings> & { readonly fig: string } {
  // A figure code stands as it is, last, with signs that mean something else in a query.
  const [, query = '', fig = ''] = /^#?(.*?)(?:&?fig=(.*))?$/s.exec(hash) ?? []
  const given = new URLSearchParams(query)
  return { ...readSettings(names, name => given.get(name)), fig }
}
