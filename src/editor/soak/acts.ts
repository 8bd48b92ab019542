import { ObjectNatures } from '../../kernel/base/kinds'
import type { Position } from '../../kernel/base/values'
import type { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CListeObjets } from '../../kernel/model/CListeObjets'

/** One thing that somebody does, and the numbers between 0 and 1 that say how. */
export type Step = readonly [deed: string, ...how: number[]]

/** How often each thing is done, in a hundred. */
export type Habits = readonly (readonly [deed: string, share: number])[]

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

export function randomSteps(seed: number, count: number, habits: Habits): readonly Step[] {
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

export const among = <T>(list: readonly T[], r: number): T | undefined =>
  list[Math.floor(r * list.length)]

/** What people type: sense and nonsense, for numbers, names and equations. */
const typed = ['2', '90', '1,5', '-3', 'pi/2', 'x', 'y=2*x+1', 'A', "B'1", '', '2+', '1/0', '12']

/** The same for texts and formulas to be shown. */
const written = ['Two\nlines', '#Val(b,1) #H(2)', '\\Val{t}', '\\frac{x}{2}', '$y=f(x)$', '#For(f)']

/** Objects that can be seen. */
export const shown = ({ col }: CListeObjets) =>
  col
    .filter(object => object.estDeNature(ObjectNatures.NTtObj))
    .filter(object => object.existe && !object.estElementIntermediaire() && !object.masque)

export function placeOn(object: CElementGraphique, x: number): Position | null {
  if (object.estDeNature(ObjectNatures.NTtPoint)) return object
  if (object.estDeNature(ObjectNatures.NTteDroite)) {
    const { xext1, yext1, xext2, yext2 } = object
    return { x: xext1 + x * (xext2 - xext1), y: yext1 + x * (yext2 - yext1) }
  }
  const { xNom, yNom } = object
  return xNom > 0 && yNom > 0 ? { x: xNom, y: yNom } : null
}

/** A place on an object, or anywhere. */
export function placeIn({ listePr, dimf }: CKorvantixDoc, r: number, x: number, y: number) {
  // A third of the presses go to an empty place.
  const object = r < 0.33 ? undefined : among(shown(listePr), (r - 0.33) / 0.67)
  const anywhere = { x: Math.round(x * dimf.x), y: Math.round(y * dimf.y) }
  return (object && placeOn(object, x)) ?? anywhere
}

export function point(svg: SVGElement, type: string, { x, y }: Position, device = 'mouse'): void {
  const { left, top } = svg.getBoundingClientRect()
  const at = { clientX: left + x, clientY: top + y, isPrimary: true, bubbles: true }
  svg.dispatchEvent(new PointerEvent(`pointer${type}`, { ...at, pointerType: device }))
}

export function drag(svg: SVGElement, from: Position, to: Position, device?: string): void {
  // Objects move with the pointer: their places are wanted as they are now.
  const [start, end] = [from, to].map(({ x, y }) => ({ x, y }))
  point(svg, 'move', start, device)
  point(svg, 'down', start, device)
  point(svg, 'move', end, device)
  point(svg, 'up', end, device)
}

export function fill(control: Element, r: number): void {
  if (control instanceof HTMLSelectElement)
    control.selectedIndex = Math.floor(r * control.options.length)
  else if (control instanceof HTMLInputElement && control.type === 'checkbox')
    control.checked = r < 0.5
  else if (control instanceof HTMLInputElement) control.value = among(typed, r) ?? ''
  else if (control instanceof HTMLTextAreaElement) control.value = among(written, r) ?? ''
  control.dispatchEvent(new Event('input', { bubbles: true }))
}

/** Types in one of some fields, or presses it when it is a button. */
export function use(fields: readonly HTMLInputElement[], which: number, r: number): void {
  const field = among(
    fields.filter(each => !each.hidden && !(each.readOnly && each.type !== 'button')),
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
}
