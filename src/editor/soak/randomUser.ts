import { ObjectNatures } from '../../kernel/base/kinds'
import type { Position } from '../../kernel/base/values'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CDroiteAncetre } from '../../objects/geometry/lines'
import type { CPt } from '../../objects/geometry/points'
import { tools } from '../../tools/tools'
import { commandsOf } from '../commands'
import type { KvxApp } from '../KvxApp'

/** One thing that somebody does, and the numbers between 0 and 1 that say how. */
export type Step = readonly [deed: keyof typeof deeds, ...how: number[]]

/** Numbers that a seed gives, the same ones each time. */
export function randomFrom(seed: number): () => number {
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

/** A place on an object, or anywhere. */
function placeFor({ listePr: list, dimf }: KvxApp, r: number, x: number, y: number): Position {
  const anywhere = { x: Math.round(x * dimf.x), y: Math.round(y * dimf.y) }
  const shown = list.col.filter(
    object =>
      object.existe &&
      object.estDeNature(ObjectNatures.NTtObj) &&
      !object.estElementIntermediaire() &&
      !(object as CElementGraphique).masque,
  )
  // A third of the presses go to an empty place.
  const object = r < 0.33 ? undefined : among(shown, (r - 0.33) / 0.67)
  if (object === undefined) return anywhere
  if (object.estDeNature(ObjectNatures.NTtPoint)) return object as CPt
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

/** Files are not the business of a random user, nor are other figures than this one. */
const withFiles = /^(New|Open|Save|AddConst|SaveConst)$/

/** What a user can do. Whatever the editor's own tables offer joins by itself. */
const deeds = {
  tool(app: KvxApp, r: number) {
    const name = among(
      tools.filter(tool => app.isAvailable(tool) && !withFiles.test(tool.name)),
      r,
    )?.name
    if (name !== undefined) app.selectTool(name)
  },
  /** A button that acts at once. */
  command(app: KvxApp, r: number) {
    const commands = commandsOf(app).filter(
      each => app.isAvailable(each) && !withFiles.test(each.name),
    )
    among(commands, r)?.act(app)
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
    const buttons = dialog.querySelectorAll<HTMLElement>('.buttons button')
    buttons[button < 0.7 ? 0 : buttons.length - 1].click()
  },
  undo: (app: KvxApp) => app.annule(),
  redo: (app: KvxApp) => app.refait(),
  wheel(app: KvxApp, up: number, x: number, y: number) {
    const { left, top, width, height } = app.svg.getBoundingClientRect()
    const at = { clientX: left + x * width, clientY: top + y * height }
    const turn = { deltaY: up < 0.5 ? -100 : 100, cancelable: true, bubbles: true }
    app.svg.dispatchEvent(new WheelEvent('wheel', { ...at, ...turn }))
  },
  /** Something in the style panel, the stop button included. */
  look(app: KvxApp, r: number) {
    const panel = app.dialogs.parentElement?.querySelector('.styles')
    const parts = [
      ...(panel?.querySelectorAll<HTMLElement>('input:not([type=color]), button') ?? []),
    ]
    const part = among(
      parts.filter(each => !each.hidden),
      r,
    )
    if (part instanceof HTMLInputElement && part.type === 'range') fill(part, r)
    else part?.click()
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
  ['command', 2],
  ['click', 48],
  ['drag', 8],
  ['answer', 14],
  ['undo', 5],
  ['redo', 3],
  ['wheel', 2],
  ['look', 3],
  ['type', 3],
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

/** Does one thing. While a dialog is open nothing else can be reached. */
export async function perform(app: KvxApp, [deed, ...how]: Step): Promise<void> {
  const done = app.dlg.length > 0 ? 'answer' : deed
  const act = deeds[done] as (app: KvxApp, ...how: number[]) => void
  act(app, ...how)
  await settled(app)
}
