import type { Operation } from '../../api/operation'
import { base64Decode } from '../../kernel/base/figureCode'
import { ObjectNatures } from '../../kernel/base/kinds'
import type { Position } from '../../kernel/base/values'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { CDroiteAncetre } from '../../objects/geometry/lines'
import { tools } from '../../tools/tools'
import { commandsOf } from '../commands'
import type { KvxApp } from '../KvxApp'

/** One thing that somebody does, and the numbers between 0 and 1 that say how. */
export type Step = readonly [deed: keyof typeof deeds, ...how: number[]]

/** Numbers that a seed gives, the same ones each time. */
function randomFrom(seed: number): () => number {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let t = Math.imul(state ^ (state >>> 15), 1 | state)
    t = (t + Math.imul(t ^ (t >>> 7), 61 | t)) ^ t
    return ((t ^ (t >>> 14)) >>> 0) / 2 ** 32
  }
}

const among = <T>(list: readonly T[], r: number): T | undefined => list[Math.floor(r * list.length)]

/** What people type: sense and nonsense, for numbers, names and equations. */
const typed = ['2', '90', '1,5', '-3', 'pi/2', 'x', 'y=2*x+1', 'A', "B'1", '', '2+', '1/0', '12']

/** A place on an object, at the corner of the export frame, or anywhere. */
function placeFor(app: KvxApp, r: number, x: number, y: number): Position {
  const { listePr: list, dimf, frame } = app
  if (frame.visible && r > 0.9) return frame.size
  const anywhere = { x: Math.round(x * dimf.x), y: Math.round(y * dimf.y) }
  const shown = list.col.filter(
    object =>
      object.existe &&
      object.estDeNature(ObjectNatures.NTtObj) &&
      !object.estElementIntermediaire() &&
      !object.masque,
  )
  // A third of the presses go to an empty place.
  const object = r < 0.33 ? undefined : among(shown, (r - 0.33) / 0.67)
  if (object === undefined) return anywhere
  if (object.estDeNature(ObjectNatures.NTtPoint)) return object
  if (object.estDeNature(ObjectNatures.NTteDroite)) {
    const { xext1, yext1, xext2, yext2 } = object as CDroiteAncetre
    return { x: xext1 + x * (xext2 - xext1), y: yext1 + x * (yext2 - yext1) }
  }
  const { xNom, yNom } = object as CElementGraphique
  return xNom > 0 && yNom > 0 ? { x: xNom, y: yNom } : anywhere
}

function send(app: KvxApp, type: string, { x, y }: Position, pointerType = 'mouse'): void {
  const { left, top } = app.svg.getBoundingClientRect()
  const at = { clientX: left + x, clientY: top + y, isPrimary: true, bubbles: true, pointerType }
  app.svg.dispatchEvent(new PointerEvent(`pointer${type}`, at))
}

function drag(app: KvxApp, from: Position, to: Position, device?: string): void {
  // Objects move with the pointer: their places are wanted as they are now.
  const [start, end] = [from, to].map(({ x, y }) => ({ x, y }))
  send(app, 'move', start, device)
  send(app, 'down', start, device)
  send(app, 'move', end, device)
  send(app, 'up', end, device)
}

function fill(control: Element, r: number): void {
  if (control instanceof HTMLSelectElement)
    control.selectedIndex = Math.floor(r * control.options.length)
  else if (control instanceof HTMLInputElement && control.type === 'checkbox')
    control.checked = r < 0.5
  else if (control instanceof HTMLInputElement || control instanceof HTMLTextAreaElement)
    control.value = among(typed, r) ?? ''
  control.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Where the tools stand that change what there is, or make something of it. */
const forChanges = /^(top|Divers|GestionConst|MacroAdd)$/

/** What programs of a page can call; whoever sets the user going says it. */
export const scriptable: (readonly [name: string, operation: Operation])[] = []

/** An argument as programs give it: objects of the right kind, sensible numbers, a word. */
function argument(list: CListeObjets, name: string, r: number): unknown {
  const { NTtPoint, NTteDroite, NTtCercle, NTtObj } = ObjectNatures
  const kinds = { a: NTtPoint, b: NTtPoint, o: NTtPoint, d: NTteDroite, c: NTtCercle, elt: NTtObj }
  const kind = kinds[name.replace('2', '') as keyof typeof kinds]
  if (kind)
    return among(
      list.col.filter(each => each.estDeNature(kind) && !each.estElementIntermediaire()),
      r,
    )
  if (/^(x|y|r|k|val|min|max|step)$/.test(name)) return Math.round(r * 400) / 100
  if (name === 'points') return [0, 0.3, 0.7].map(more => argument(list, 'a', (r + more) % 1))
  if (name === 'thickness') return 1 + Math.floor(r * 12)
  return among(['red', 'x^2', 'Q', '-'], r)
}

/** What a user can do. Whatever the editor's own tables offer joins by itself. */
const deeds = {
  tool(app: KvxApp, r: number, changes: number) {
    const offered = tools.filter(tool => app.isAvailable(tool))
    const some = changes < 0.4 ? offered.filter(({ at }) => forChanges.test(at[0])) : offered
    const name = among(some, r)?.name
    if (name !== undefined) app.selectTool(name)
  },
  /** A button that acts at once. */
  command(app: KvxApp, r: number) {
    among(
      commandsOf(app).filter(each => app.isAvailable(each)),
      r,
    )?.act(app)
  },
  click(app: KvxApp, r: number, x: number, y: number, finger: number) {
    const at = placeFor(app, r, x, y)
    drag(app, at, at, finger < 0.2 ? 'touch' : 'mouse')
  },
  drag(app: KvxApp, r: number, x: number, y: number, finger: number) {
    const to = placeFor(app, y, 1 - x, 1 - y)
    drag(app, placeFor(app, r, x, y), to, finger < 0.2 ? 'touch' : 'mouse')
  },
  /** Fills in a dialog and presses one of its buttons, mostly the first; or chooses in a menu. */
  answer(app: KvxApp, r: number, button: number) {
    const items = [...app.dialogs.querySelectorAll<HTMLElement>('.kvxMenu [role=menuitem]')]
    if (items.length > 0) among(items, r)?.click()
    const dialog = [...app.dialogs.querySelectorAll('dialog')].at(-1)
    if (dialog === undefined) return
    const controls = dialog.querySelectorAll('.field input, .field select, .field textarea')
    controls.forEach((control, i) => {
      const random = (r * (7 * i + 13)) % 1
      // What a form proposes is mostly left as it is.
      if ((control as HTMLInputElement).value === '' || random < 0.3) fill(control, random)
    })
    const inside = dialog.querySelectorAll<HTMLElement>('.field button')
    const [first, ...others] = dialog.querySelectorAll<HTMLElement>('.buttons button')
    if (button < 0.2 && inside.length > 0) among([...inside], r)?.click()
    else (button < 0.8 ? first : (others.at(-1) ?? first)).click()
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
    const panel = app.dialogs.parentElement?.querySelector('.styles') as HTMLElement
    const stop = panel.querySelector<HTMLElement>('.kvxStop:not([hidden])')
    const parts = panel.querySelectorAll<HTMLElement>('input:not([type=color])')
    const part = stop !== null && stops < 0.6 ? stop : among([...parts], r)
    if (part instanceof HTMLInputElement && part.type === 'range') fill(part, r)
    else part?.click()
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
  },
  key(_: KvxApp, r: number, shift: number, alt: number) {
    const key = among([...'bdefghjklmpuz', 'Delete', 'F2', 'F3', 'F4', 'F6', 'F7', 'F8', 'F9'], r)
    const held = { ctrlKey: !/^F\d/.test(key ?? ''), shiftKey: shift < 0.3, altKey: alt < 0.2 }
    const target = document.activeElement ?? document.body
    target.dispatchEvent(new KeyboardEvent('keydown', { key, ...held, bubbles: true }))
  },
  /** The page gives the editor another size. */
  resize: (app: KvxApp, x: number, y: number) => app.resize(500 + 500 * x, 300 + 400 * y),
  /** A program of the page changes the figure; it leaves pupils alone. */
  script(app: KvxApp, which: number, r: number) {
    if (app.exercise !== null) return
    const [name, { mandatory }] = among(scriptable, which) as (typeof scriptable)[number]
    const given = mandatory.map((option, i) =>
      argument(app.listePr, option, (r * (7 * i + 13)) % 1),
    )
    if (given.includes(undefined)) return
    // Programs are told what they do wrong; only slips of our own are troubles.
    const { error, warn } = console
    const slip = (...said: unknown[]) => {
      if (/undefined|null|not a function/.test(String(said[0]))) error(...said)
    }
    Object.assign(console, { error: slip, warn: slip })
    try {
      const scripted = app as unknown as Record<string, (...given: unknown[]) => unknown>
      scripted[name](...given)
    } catch (error) {
      slip(error)
    } finally {
      Object.assign(console, { error, warn })
    }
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
    const field = among(
      [...(fields ?? [])].filter(each => !each.hidden),
      which,
    )
    if (field === undefined) return
    if (field.type === 'button') {
      field.click()
      return
    }
    field.focus()
    fill(field, r)
    field.dispatchEvent(new KeyboardEvent('keydown', { key: 'Enter', bubbles: true }))
    field.blur()
  },
}

/** How often each is done, in a hundred. */
const habits: readonly (readonly [Step[0], number])[] = [
  ['tool', 12],
  ['command', 3],
  ['click', 39],
  ['drag', 7],
  ['answer', 9],
  ['undo', 5],
  ['redo', 3],
  ['wheel', 2],
  ['look', 6],
  ['type', 3],
  ['panel', 4],
  ['key', 2],
  ['resize', 1],
  ['script', 3],
  ['reopen', 1],
]

export function randomSteps(seed: number, count: number): readonly Step[] {
  const random = randomFrom(seed)
  return Array.from({ length: count }, () => {
    let left = random() * 100
    const [deed] = habits.find(([, share]) => {
      left -= share
      return left < 0
    }) ?? ['click']
    return [deed, random(), random(), random(), random()] as const
  })
}

/** Waits until what was begun is done and drawn. */
export async function settled(app: KvxApp): Promise<void> {
  await new Promise(resolve => setTimeout(resolve))
  await app.ready()
}

/** Does one thing, and tells what. While a dialog is open nothing else can be reached. */
export async function perform(app: KvxApp, [deed, ...how]: Step): Promise<Step[0]> {
  const done = app.dlg.length > 0 ? 'answer' : deed
  const act = deeds[done] as (app: KvxApp, ...how: number[]) => void
  act(app, ...how)
  await settled(app)
  return done
}
