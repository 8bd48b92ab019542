/*
 * Lets a teacher tick the tools of a figure in a dialog. The result is a flag and a list of tool
 * ids: with `itemsCochesInterdits` true the listed tools are forbidden, otherwise they are the
 * ones allowed. `chooseTools` asks, `restriction` builds the controls from the figure's present
 * choice and reads them back, and the answer is written into the document before the tools are
 * refreshed.
 */
import { ask } from '../dialogs/ask'
import { warn } from '../dialogs/Dialog'
import { checkbox, type Field, input, when } from '../dialogs/fields'
import { figureFileExtension } from '../kernel/base/constants'
import { chooseFile, createHtmlElement } from '../kernel/base/dom'
import { BinaryInputStream } from '../kernel/base/stream'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { barNames, type Command, type Place, type Tool } from '../tools/Tool'
import { tools } from '../tools/tools'
import { commandsOf } from './commands'
import { icon } from './icons'
import type { KvxApp } from './KvxApp'
import { isInLevel } from './levels'

/** The tools that a figure forbids, or the only ones that it allows. */
type Restriction = Pick<CKorvantixDoc, 'itemsCochesInterdits' | 'listeIdMenus'>

/**
 * Forbidding nothing is the neutral state. An empty list with the flag off still counts as a
 * choice, as it allows none of the tools on offer.
 */
const hasOwnTools = ({ itemsCochesInterdits, listeIdMenus }: Restriction): boolean =>
  !itemsCochesInterdits || listeIdMenus.length > 0

const places: readonly (readonly [Place, TextKey])[] = [
  ['top', 'ToolsBarHor'],
  ['side', 'Outils'],
  ...barNames.map(name => [name, name] as const),
]

type Choosable = Pick<Tool | Command, 'name' | 'id' | 'at'>

/** A group of tools to be ticked one by one, or all at once by its own box. */
function toolGroup(
  title: TextKey,
  offers: readonly Choosable[],
  boxes: Map<number, HTMLInputElement>,
) {
  const group = createHtmlElement('details')
  const summary = createHtmlElement('summary')
  const all = input('checkbox', { 'aria-label': getTitle(title) })
  const count = createHtmlElement('output')
  summary.append(all, getTitle(title), count)
  group.append(summary)
  // Each box is also filed under its tool's id in the map that all groups share, through which
  // `restriction` sets and reads the ticks.
  const own = offers.map(({ name, id }) => {
    const row = createHtmlElement('label')
    const box = input('checkbox')
    row.append(box, icon(name), getTitle(name))
    group.append(row)
    boxes.set(id, box)
    return box
  })
  // With 2 of 5 ticked, the group's own box is indeterminate and the count reads 2/5. An empty
  // group would show as ticked, since 0 equals 0, but `build` makes none.
  const show = () => {
    const ticked = own.filter(({ checked }) => checked).length
    all.checked = ticked === own.length
    all.indeterminate = ticked > 0 && !all.checked
    count.textContent = ticked > 0 ? `${ticked}/${own.length}` : ''
  }
  // This runs before the event bubbles to the group's listener, so the rows already agree with the
  // group's box when they are counted.
  all.addEventListener('change', () => {
    for (const box of own) box.checked = all.checked
    show()
  })
  group.addEventListener('change', show)
  return { group, show }
}

/** All tools that the level of use has, to be ticked; the choice can be taken from another figure. */
const restriction = (app: KvxApp): Field<Restriction> => ({
  label: 'ChoixOutDlg1',
  build() {
    const element = createHtmlElement('div', { class: 'kvxToolChoice' })
    const mode = createHtmlElement('select', { 'aria-label': getTitle('ChoixOutDlg1') })
    mode.append(...(['ChoixOutDlg2', 'ChoixOutDlg3'] as const).map(key => new Option(getText(key))))
    const boxes = new Map<number, HTMLInputElement>()
    const offers = [...commandsOf(app), ...tools].filter(({ id, always }) => id !== -1 && !always)
    const inLevel = offers.filter(offer => offer.at[0] === 'top' || isInLevel(offer, app.level))
    // `at` holds the place and then the rank within it. A place without offers yields an empty
    // array and so gets no group.
    const groups = places.flatMap(([place, title]) => {
      const here = inLevel.filter(({ at }) => at[0] === place).sort((a, b) => a.at[1] - b.at[1])
      return here.length > 0 ? [toolGroup(title, here, boxes)] : []
    })
    // Ids without a box are passed over. The groups must be told to count again, because setting
    // `checked` from code fires no change event.
    const show = (from: Restriction) => {
      mode.selectedIndex = from.itemsCochesInterdits ? 1 : 0
      for (const [id, box] of boxes) box.checked = from.listeIdMenus.includes(id)
      for (const group of groups) group.show()
    }
    const take = createHtmlElement('button', { type: 'button' })
    take.textContent = getText('ChoixOutilsFig')
    take.addEventListener('click', async () => {
      const file = await chooseFile(figureFileExtension)
      if (file === null) return
      try {
        // The file goes into a scratch document, so only its restriction reaches the controls and
        // the open figure stays as it is.
        const doc = new CKorvantixDoc('')
        doc.read(new BinaryInputStream(new Uint8Array(await file.arrayBuffer())))
        show(doc)
      } catch (error) {
        console.error(error)
        await warn(app, (error as Error).message === 'VersionErr' ? 'VersionErr' : 'FichierErr')
      }
    })
    const tree = createHtmlElement('div', { class: 'tree' })
    tree.append(...groups.map(({ group }) => group))
    element.append(mode, tree, take)
    show(app.doc)
    return {
      element,
      read() {
        const itemsCochesInterdits = mode.selectedIndex === 1
        const ticked = [...boxes].filter(([, { checked }]) => checked).map(([id]) => id)
        // A figure made for a level must not show more at a higher one.
        const beyond = itemsCochesInterdits
          ? offers.filter(offer => !inLevel.includes(offer)).map(({ id }) => id)
          : []
        // With 12 and 15 ticked and 40 beyond the level, forbidding gives [12, 15, 40], allowing
        // gives [12, 15].
        return { value: { itemsCochesInterdits, listeIdMenus: [...ticked, ...beyond] } }
      },
    }
  },
})

/** Has a teacher choose the tools of a figure, which can also become a level of use. */
export async function chooseTools(app: KvxApp): Promise<void> {
  const isOwn = ({ own }: { readonly own?: unknown }) => own === true
  const values = await ask(app, {
    title: 'ChoixOutils',
    fields: {
      own: checkbox('OutilsPer', hasOwnTools(app.doc)),
      tools: when(isOwn, restriction(app)),
      kept: when(above => app.isKept && isOwn(above), checkbox('ToolsDem')),
    },
  })
  if (values === null) return
  const { own, tools: chosen, kept } = values
  // Without tools of its own, the figure goes back to forbidding nothing, whatever it held before.
  const none: Restriction = { itemsCochesInterdits: true, listeIdMenus: [] }
  Object.assign(app.doc, own ? chosen : none)
  app.gestionnaire.recordBeside('ChoixOutils')
  app.refreshTools()
  // A level is kept as the code of a new document that carries just the choice, nothing of the
  // figure's objects.
  if (kept) app.keep('level', Object.assign(new CKorvantixDoc(''), chosen).getBase64Code())
}
