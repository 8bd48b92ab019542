import { base64Decode } from '../../kernel/base/figureCode'
import { ObjectNatures } from '../../kernel/base/kinds'
import { supportedLanguages } from '../../kernel/base/texts'
import { tools } from '../../tools/tools'
import { commandsOf } from '../commands'
import type { KvxApp } from '../KvxApp'
import {
  among,
  drag,
  fill,
  type Habits,
  placeIn,
  placeOn,
  point,
  type Step,
  shown,
  use,
} from './acts'
import { runScript } from './scripts'

/** A place in the figure, or at the corner of the export frame. */
function placeFor({ frame, doc }: KvxApp, r: number, x: number, y: number) {
  return frame.visible && r > 0.9 ? frame.size : placeIn(doc, r, x, y)
}

/** Where the tools stand that change what there is, or make something of it. */
const forChanges = /^(top|Divers|GestionConst|MacroAdd)$/

const stylePanel = (app: KvxApp) =>
  app.dialogs.parentElement?.querySelector('.styles') as HTMLElement

/** A place at which the active tool says that it wants what is there; else anywhere. */
function wantedPlace({ svg, doc }: KvxApp, r: number) {
  const objects = shown(doc.listePr)
  const start = Math.floor(r * objects.length)
  for (const object of [...objects.slice(start), ...objects.slice(0, start)]) {
    const at = placeOn(object, r)
    if (at === null) continue
    point(svg, 'move', at)
    if (svg.querySelector('.kvxHovered')) return at
  }
  return placeIn(doc, 0, r, 1 - r)
}

/** What a user can do, and with what. Whatever the editor's own tables offer joins by itself. */
const deeds = {
  tool(app: KvxApp, r: number, changes: number) {
    const offered = tools.filter(tool => app.isAvailable(tool))
    const some = changes < 0.4 ? offered.filter(({ at }) => forChanges.test(at[0])) : offered
    const name = among(some, r)?.name ?? ''
    app.selectTool(name)
    return name
  },
  /** A tool from its beginning to its end, as far as what it wants can be seen. */
  async work(app: KvxApp, which: number, r: number) {
    const name = among(
      tools.filter(tool => app.isAvailable(tool)),
      which,
    )?.name
    const before = app.gestionnaire.etat
    app.selectTool(name ?? '')
    for (let i = 1; i < 10 && app.gestionnaire.etat === before; i++) {
      await settled(app)
      const random = (r * (7 * i + 13)) % 1
      const stop = stylePanel(app).querySelector<HTMLElement>('.kvxStop:not([hidden])')
      if (app.dlg.length > 0) deeds.answer(app, random, 0.5)
      else if (stop !== null && random < 0.3) stop.click()
      else {
        const at = wantedPlace(app, random)
        drag(app.svg, at, at)
      }
    }
    return name
  },
  /** A button that acts at once. */
  command(app: KvxApp, r: number) {
    const command = among(
      commandsOf(app).filter(each => app.isAvailable(each)),
      r,
    )
    command?.act(app)
    return command?.name
  },
  click(app: KvxApp, r: number, x: number, y: number, finger: number) {
    const at = placeFor(app, r, x, y)
    const told = `${Math.round(at.x)} ${Math.round(at.y)}`
    drag(app.svg, at, at, finger < 0.2 ? 'touch' : 'mouse')
    return told
  },
  drag(app: KvxApp, r: number, x: number, y: number, finger: number) {
    const to = placeFor(app, y, 1 - x, 1 - y)
    drag(app.svg, placeFor(app, r, x, y), to, finger < 0.2 ? 'touch' : 'mouse')
  },
  /** Fills in a dialog and presses one of its buttons, mostly the first; or chooses in a menu. */
  answer(app: KvxApp, r: number, button: number) {
    const items = [...app.dialogs.querySelectorAll<HTMLElement>('.kvxMenu [role=menuitem]')]
    if (items.length > 0) among(items, r)?.click()
    const dialog = [...app.dialogs.querySelectorAll('dialog')].at(-1)
    if (dialog === undefined) return ''
    const controls = dialog.querySelectorAll('.field input, .field select, .field textarea')
    controls.forEach((control, i) => {
      const random = (r * (7 * i + 13)) % 1
      const { value } = control as HTMLInputElement
      const problem = control.closest('.field')?.querySelector('.problem')?.textContent
      // What a form proposes is mostly left as it is.
      if (value === '' || problem || random < 0.3) fill(control, random)
    })
    const inside = dialog.querySelectorAll<HTMLElement>('.field button')
    const [first, ...others] = dialog.querySelectorAll<HTMLElement>('.buttons button')
    const chosen = button < 0.8 ? first : (others.at(-1) ?? first)
    const pressed = button < 0.2 && inside.length > 0 ? among([...inside], r) : chosen
    pressed?.click()
    return pressed?.textContent
  },
  /** Another name for a point or line, or for a number. */
  async rename(app: KvxApp, which: number, r: number) {
    const { NObjNommable } = ObjectNatures
    const object = among(
      app.listePr.col.filter(each => each.estDeNature(NObjNommable)),
      which,
    )
    const at = object && placeOn(object, 0.5)
    if (r < 0.3) app.press('RenommerCalcul')
    else if (at) {
      app.selectTool('Nommer')
      drag(app.svg, at, at)
    }
    await settled(app)
    const dialog = app.dialogs.querySelector('dialog')
    const field = dialog?.querySelector<HTMLInputElement>('.rename input, .field input')
    if (!dialog || !field) return ''
    field.value = `${among([...'JKLMNPQRST'], r)}${field.value.length}`
    dialog.querySelector<HTMLElement>('.buttons button')?.click()
    return field.value
  },
  undo: (app: KvxApp) => app.annule(),
  redo: (app: KvxApp) => app.refait(),
  wheel(app: KvxApp, up: number, x: number, y: number) {
    const { left, top, width, height } = app.svg.getBoundingClientRect()
    const at = { clientX: left + x * width, clientY: top + y * height }
    const turn = { deltaY: up < 0.5 ? -100 : 100, cancelable: true, bubbles: true }
    app.svg.dispatchEvent(new WheelEvent('wheel', { ...at, ...turn }))
  },
  /** Something in the style panel, often the stop button. */
  look(app: KvxApp, r: number, stops: number) {
    const panel = stylePanel(app)
    const stop = panel.querySelector<HTMLElement>('.kvxStop:not([hidden])')
    const parts = panel.querySelectorAll<HTMLElement>('input:not([type=color])')
    const part = stop !== null && stops < 0.6 ? stop : among([...parts], r)
    if (part instanceof HTMLInputElement && part.type === 'range') fill(part, r)
    else part?.click()
    return part?.ariaLabel
  },
  /** Something in the panel of the protocol, or in that of a new construction. */
  panel(app: KvxApp, r: number, how: number) {
    const parts = app.dialogs.querySelectorAll<HTMLElement>(
      '.kvxPanel :is(select, input, button:enabled)',
    )
    const part = among([...parts], r)
    if (part instanceof HTMLSelectElement) {
      fill(part, how)
      part.dispatchEvent(new Event('change'))
    } else part?.click()
    return part?.ariaLabel ?? part?.textContent
  },
  key(_: KvxApp, r: number, shift: number, alt: number) {
    const key = among([...'bdefghjklmpuz', 'Delete', 'F2', 'F3', 'F4', 'F6', 'F7', 'F8', 'F9'], r)
    const held = { ctrlKey: !/^F\d/.test(key ?? ''), shiftKey: shift < 0.3, altKey: alt < 0.2 }
    const target = document.activeElement ?? document.body
    target.dispatchEvent(new KeyboardEvent('keydown', { key, ...held, bubbles: true }))
    return key
  },
  /** The page gives the editor another size. */
  resize: (app: KvxApp, x: number, y: number) => app.resize(500 + 500 * x, 300 + 400 * y),
  async language(app: KvxApp, r: number) {
    const language = among(supportedLanguages, r) ?? 'en'
    await app.setLanguage(language)
    return language
  },
  /** A program of the page changes the figure; it leaves pupils alone. */
  script(app: KvxApp, which: number, r: number) {
    if (app.exercise !== null) return ''
    return runScript(app, app.listePr, which, r)
  },
  /** The page presses a button of the figure, or locks the figure and opens it again. */
  host(app: KvxApp, r: number, how: number) {
    const macros = app.listePr.col.filter(object => object.estDeNature(ObjectNatures.NMacro))
    const { intitule = '' } = among(macros, r) ?? {}
    if (intitule) app.executeMacro(intitule)
    else app.setActive(how < 0.5)
    return intitule || `setActive ${how < 0.5}`
  },
  /** The page takes the figure, and shows it again later; a pupil finds the answer again. */
  reopen(app: KvxApp) {
    const result = app.getResult()
    app.options.resultatContenu = app.exercise && result
    app.ouvre(base64Decode(result.fig), { given: true })
  },
  /** The small field for names, and the panels and formula fields of the figure. */
  type(app: KvxApp, which: number, r: number) {
    const fields = app.dialogs.parentElement?.querySelectorAll<HTMLInputElement>('.figure input')
    use([...(fields ?? [])], which, r)
  },
}

export const habits: Habits = [
  ['tool', 8],
  ['work', 14],
  ['command', 3],
  ['click', 26],
  ['drag', 7],
  ['answer', 9],
  ['rename', 2],
  ['undo', 5],
  ['redo', 3],
  ['wheel', 2],
  ['look', 6],
  ['type', 3],
  ['panel', 4],
  ['key', 2],
  ['resize', 1],
  ['language', 0.5],
  ['script', 3],
  ['host', 0.5],
  ['reopen', 1],
]

/** Waits until what was begun is done and drawn. */
export async function settled(app: KvxApp): Promise<void> {
  await new Promise(resolve => setTimeout(resolve))
  await app.ready()
}

/** Does one thing, and tells what. While a dialog is open nothing else can be reached. */
export async function perform(app: KvxApp, [deed, ...how]: Step): Promise<string> {
  const done = app.dlg.length > 0 ? 'answer' : deed
  const act = deeds[done as keyof typeof deeds] as (app: KvxApp, ...how: number[]) => unknown
  const what = await act(app, ...how)
  await settled(app)
  return `${done} ${what ?? ''}`.trim()
}
