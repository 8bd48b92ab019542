/*
 * Runs an editor in a browser, changes its figure in ways that need no drawing tool, and watches
 * what the undo history makes of them. A table links a description of each way to an act; the
 * first test adds the commands and the buttons of the variable's panel, then sends all of them
 * through one cycle of acting, undoing and redoing. They share one editor and one figure, so an
 * act may count on finding the figure as `open` built it, and the cycle has to end with an undo.
 * The second test follows the naming of a point by keyboard.
 */
import { afterEach, expect, test } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { addApi } from '../api/install'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { getTitleAlone } from '../kernel/base/texts'
import { CMacroApparition } from '../objects/macros/showMacros'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { frameFigures } from '../player/figures/frames'
import { kvxLoad } from '../player/kvxLoad'
import { commandsOf } from './commands'
import type { KvxApp } from './KvxApp'
import { type Place, userOf } from './toolUses'

let app: KvxApp
/**
 * `app` has no value yet when this line runs, so the helpers get a function and look the editor up
 * at the time of use.
 */
const { settled, drag, click, choose, dialog, answer } = userOf(() => app)

afterEach(() => document.body.replaceChildren())

const [a, b, nowhere]: readonly Place[] = [
  [300, 200],
  [500, 200],
  [700, 400],
]

/** A figure that can be changed without any tool. */
async function open(): Promise<void> {
  // Replaces whatever an earlier editor left in the page, so that lookups by selector cannot meet
  // two of them.
  const container = document.createElement('div')
  document.body.replaceChildren(container)
  await page.viewport(1200, 700)
  const r = frameFigures.withUnit()
  const point1 = r.point(...a, { nom: 'A' })
  r.segment(point1, r.point(...b, { nom: 'B', fixed: true }))
  // The button needs something hidden to show: with an empty list, pressing it would leave the
  // figure as it was and the test would fail.
  const listeAssociee = [r.point(600, 300, { masque: true })]
  r.add(CMacroApparition, { intitule: 'Show', xNom: 300, yNom: 500, listeAssociee })
  r.add(CCommentaire, { chaineCommentaire: 'text', xNom: 500, yNom: 500 })
  r.add(CVariableBornee, { nomCalcul: 'v', valeur: 1, valeurMaxi: 9, dialogueAssocie: true })
  r.add(CEditeurFormule, { calculAssocie: r.calculation('f', 'rand(0)'), xNom: 50, yNom: 300 })
  // Stands after `f` in the list, so `last` has room to move up and `f` has room to move down.
  r.calculation('last', '1')
  const options = { language: 'en', zoomOnWheel: true, fig: r.code() }
  app = (await kvxLoad(container, { width: 1200, height: 640 }, options)) as KvxApp
  // One point is made by a tool before any test acts, so the history already has a step and its
  // label can be compared. `Capt` is taken last because the drags need it.
  await choose('PtLib')
  await click(nowhere)
  await choose('Capt')
}

/**
 * The cast hides a null: a selector that matches nothing shows up as an error at the first use of
 * the result.
 */
const find = (selector: string) => app.root.querySelector(selector) as HTMLInputElement

/** Does something with a number of the list, and closes that. */
const withNumber =
  (name: string, deed: string, command = 'ModifObjNum') =>
  async () => {
    app.press(command)
    await settled()
    // A name that is not in the list gives the index -1, which leaves nothing selected. Setting
    // the index by script fires no event, hence the one sent by hand below.
    const list = find('.kvxNumbers select') as unknown as HTMLSelectElement
    list.selectedIndex = [...list.options].findIndex(({ text }) => text === name)
    list.dispatchEvent(new Event('input'))
    // This field is there when the command is about renaming; with the other one the query gives
    // null and the step is skipped.
    const field = app.root.querySelector<HTMLInputElement>('.kvxNumbers .rename input')
    if (field) field.value = 'other'
    const deeds = [...app.root.querySelectorAll<HTMLElement>('.deed')]
    deeds.find(({ textContent }) => textContent === deed)?.click()
    await settled()
    // The list itself is the first dialog, so a second one means that the deed asks for more. Its
    // last field gets the new value: modifying `last` turns 1 into 7.
    const form = [...app.dialogs.querySelectorAll('dialog')][1]
    if (form) {
      const fields = form.querySelectorAll<HTMLInputElement>('input, textarea')
      fields[fields.length - 1].value = '7'
      form.querySelector<HTMLElement>('.primary')?.click()
      await settled()
    }
    await answer('last')
  }

/** How a figure is changed beside the tools; its panels and the buttons above it come by themselves. */
const besides: Record<string, () => unknown> = {
  'drag a point': () => drag(a, [300, 250]),
  'drag a text': () => drag([505, 495], [600, 400]),
  'drag the background': () => drag([900, 100], [950, 150]),
  'turn the wheel': () =>
    app.svg.dispatchEvent(new WheelEvent('wheel', { deltaY: -100, cancelable: true })),
  'press "Show"': () => click([310, 505]),
  'have the page press it': () => app.executeMacro('Show'),
  'type another formula': () => {
    // Assigning a value fires no event. Focus and blur frame it as a user would who enters the
    // field, types and leaves it.
    const field = find('foreignObject input[id]')
    field.focus()
    field.value = '2+3'
    field.blur()
  },
  'change a number': withNumber('last', 'Modify'),
  'delete it': withNumber('last', 'Delete'),
  'move it up': withNumber('last', 'Move toward the beginning of the list'),
  'move it down': withNumber('f', 'Move toward the end of the list'),
  'rename it': withNumber('last', 'Rename', 'RenommerCalcul'),
  'choose its tools': async () => {
    // Two dialogs lie on one another here. The number of open ones is awaited after each press, as
    // the next query would otherwise run too early. The options stay open at the end, and the loop
    // of the test answers them.
    app.press('OptionsFig')
    await expect.poll(() => app.dlg).toHaveLength(1)
    const rows = [...app.dialogs.querySelectorAll('.field')]
    const row = rows.find(each => each.firstElementChild?.textContent === 'Choice of tools')
    row?.querySelector('button')?.click()
    await expect.poll(() => app.dlg).toHaveLength(2)
    const [, choice] = app.dialogs.querySelectorAll('dialog')
    const boxes = choice.querySelectorAll<HTMLElement>('[type=checkbox]')
    for (const i of [0, 1]) boxes[i].click()
    choice.querySelector<HTMLElement>('.primary')?.click()
    await expect.poll(() => app.dlg).toHaveLength(1)
  },
  'run a script': async () => {
    addApi(app).addFreePoint(800, 300)
    // The script's change reaches the history with a delay; comparing states before the waiting is
    // over would miss the step.
    await expect.poll(() => app.gestionnaire.isWaiting).toBe(false)
  },
}

test('whatever changes the figure is a step of its own, under its own name', async () => {
  await open()
  // A copy, because `way in besides` must later tell the acts written by hand from those added
  // here.
  const ways = { ...besides }
  // These only ask, or lead to another figure or state.
  const asking = /^(Annuler|Refaire|New|Open|Save|Export|OptionsFig|ModifObjNum|RenommerCalcul)$/
  for (const { name } of commandsOf(app))
    if (!asking.test(name)) ways[getTitleAlone(name)] = () => app.press(name)
  // The buttons found now just supply their signs. The act looks its button up again, so it still
  // works if the panel was rebuilt by an undo in between.
  for (const { value } of app.root.querySelectorAll<HTMLInputElement>('.kvxVariable [type=button]'))
    ways[`press ${value} of a variable`] = async () => {
      find(`.kvxVariable [value="${value}"]`).click()
      await settled()
      if (dialog()) await answer('first', 'v', '0', '9', '1', '3')
    }
  const undo = [...app.root.querySelectorAll<HTMLElement>('.top button')].find(({ title }) =>
    title.startsWith('Undo'),
  )
  const lines: string[] = []
  // The saved code tells whether the figure changed, the label whether the history did. Both are
  // needed to notice a step without a change, or a change without a step.
  const state = () => [app.getBase64Code(), app.gestionnaire.labels.undo]
  for (const [way, act] of Object.entries(ways)) {
    const before = state()
    await act()
    await settled()
    if (dialog()) await answer('last')
    const [after, label] = state()
    // A command may have nothing to do in this figure, but then it must not add a step either. An
    // act from `besides` has to change something, or it would be tested in vain.
    if (after === before[0]) {
      expect(label, way).toBe(before[1])
      expect(way in besides, `${way} changes something`).toBe(false)
      continue
    }
    // Read before the undo, while the title of the button still names this step.
    lines.push(`${way}: ${undo?.title}`)
    app.annule()
    await settled()
    expect(state(), `${way}, undone`).toEqual(before)
    app.refait()
    await settled()
    expect(state(), `${way}, done again`).toEqual([after, label])
    // The redo was the last thing checked, so the figure is changed again; this brings it back for
    // the next way.
    app.annule()
    await settled()
  }
  // The lines follow the order in which the ways were added: table, commands, panel. A command
  // that comes to change this figure adds a line here.
  expect(`\n${lines.join('\n')}\n`).toMatchInlineSnapshot(`
    "
    drag a point: Undo Drag
    drag a text: Undo Drag
    drag the background: Undo Drag
    turn the wheel: Undo Zoom
    press "Show": Undo Run a macro
    have the page press it: Undo Run a macro
    type another formula: Undo Formula field
    change a number: Undo Modify object
    delete it: Undo Delete
    move it up: Undo Move toward the beginning of the list
    move it down: Undo Move toward the end of the list
    rename it: Undo Rename a calculation
    choose its tools: Undo Choice of tools
    run a script: Undo Execute
    Zoom in: Undo Zoom
    Zoom out: Undo Zoom
    Trace mode: Undo Trace mode
    Recalculate the figure and erase the traces: Undo Recalculate the figure and erase the traces
    Unpin all objects: Undo Unpin all objects
    Make texts larger: Undo Make texts larger
    Make texts smaller: Undo Make texts smaller
    press + of a variable: Undo Variable
    press - of a variable: Undo Variable
    press = of a variable: Undo Modify object
    "
  `)
})

test('the name of a new point is a step after the point', async () => {
  await open()
  await choose('PtLib')
  await click([800, 300])
  // Taken between the click and the key, this is the figure that a single undo has to restore.
  const before = app.getBase64Code()
  await userEvent.keyboard('Q')
  // Leaving for another tool ends the typing of the name, so that it is in the history before the
  // label is read.
  await choose('Capt')
  expect(app.gestionnaire.labels.undo).toBe('Nommer')
  app.annule()
  expect([app.getBase64Code(), app.gestionnaire.labels.undo]).toEqual([before, 'PtLib'])
})
