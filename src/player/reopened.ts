import { drawsOf, withDraws } from '../calculation/tree/randomDraws'
import { ObjectNatures } from '../kernel/base/kinds'
import { displayQueue } from '../kernel/base/queue'
import { BinaryInputStream } from '../kernel/base/stream'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import { COb } from '../kernel/model/COb'
import { CObjetDuplique } from '../objects/display/CObjetDuplique'
import type { CPt } from '../objects/geometry/points'
import type { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { attachSvg, displayFigure } from './figureView'

type Values = Record<string, unknown>

/**
 * By what the program knows an object, what it was made from, what its computing took, and for which
 * argument a function was asked last: nothing that a figure shows.
 */
const bookkeeping = /^(id|number|work|answered\w*|texteInitial|argument)$/

const isNumbers = (value: object) =>
  Array.isArray(value) || Object.values(value).every(part => typeof part === 'number')

/** The numbers, texts and flags of an object, those in its lists, points and complex numbers too. */
function valuesOf(object: object, path = '', found: Values = {}): Values {
  for (const [name, value] of Object.entries(object)) {
    if (bookkeeping.test(name)) continue
    if (typeof value !== 'object') found[path + name] = value
    // Other objects of the figure speak for themselves, and page elements by their looks.
    else if (value !== null && !(value instanceof COb || value instanceof Node) && isNumbers(value))
      valuesOf(value, `${path}${name}.`, found)
  }
  return found
}

/** Between two paths of one look: a long locus is shown in some of them and redrawn as one. */
const seam = /" (style="[^"]*")><path d="(?=[^"]*" \1>)/g

const isHidden = (element: Element) =>
  element.getAttribute('visibility') === 'hidden' ||
  (element as SVGElement).style.visibility === 'hidden'

/**
 * What the page shows of an element. Ids are those of the display; classes come and go with the pointer,
 * and what a page listens to with the page.
 */
function lookOf(element: Element | null | undefined): string {
  if (!element || isHidden(element)) return ''
  const { localName, childNodes, attributes } = element
  if (localName === 'g' && childNodes.length === 0) return ''
  const told = [...attributes]
    .filter(({ name }) => !/^(id|name|class|pointer-events)$/.test(name))
    // In which order they were given depends on how the drawing came about.
    .map(({ name, value }) => ` ${name}="${value.replace(/#[^")]*/g, '#')}"`)
    .sort()
  // Formulas have points, also where a pupil typed the comma of a number.
  if (element instanceof HTMLInputElement)
    told.push(` value="${element.value.replace(/^(-?\d+),(\d+)$/, '$1.$2')}"`)
  const inside = [...childNodes].map(node =>
    node instanceof Element ? lookOf(node) : node.textContent,
  )
  return `<${localName}${told.join('')}>${inside.join('').replace(seam, '')}`
}

/** What an object shows; what is only computed tells all that it knows. */
function stateOf(object: CElementBase): Values {
  // The heading of an applied construction is never asked.
  if (object instanceof CImplementationProto) return {}
  const { existe } = object
  if (!existe) return { existe }
  if (!object.estDeNature(ObjectNatures.NTtObj)) return valuesOf(object)
  const { x, y } = object as CPt
  return { existe, x, y }
}

/** What a figure shows and knows at present, object by object, and last what lies over what. */
function snapshot({ listePr: list, svg, gTraces }: CKorvantixDoc): Values[] {
  const owners = new Map<Element | null, string>()
  const objects = list.col.map((object, i) => {
    const { g, gname, foreignElt } = object as CEditeurFormule
    const looks = { drawing: lookOf(g), label: lookOf(gname), field: lookOf(foreignElt) }
    if (looks.drawing) owners.set(g, `${i}`)
    if (looks.label) owners.set(gname, `name of ${i}`)
    return { ...stateOf(object), ...looks }
  })
  const layers = [...(svg?.children ?? [])]
  const below = layers.slice(0, layers.indexOf(gTraces as Element))
  // The editor's frame of exports is there too, and has a class.
  const background = below.filter(layer => layer.classList.length === 0).map(lookOf)
  const order = layers.flatMap(element => owners.get(element) ?? [])
  return [...objects, { background: background.join(), order: order.join() }]
}

const number = /-?\d+(?:\.\d+)?(?:e[-+]\d+)?/g

/** Whether two values are the same but for the last digits of their numbers. */
function areAlike(a: unknown, b: unknown): boolean {
  if (Object.is(a, b)) return true
  if (typeof a === 'number' && typeof b === 'number')
    return Math.abs(a - b) <= 1e-7 * Math.max(1, Math.abs(a), Math.abs(b))
  if (typeof a !== 'string' || typeof b !== 'string') return false
  if (a.replace(number, '0') !== b.replace(number, '0')) return false
  const others = b.match(number) ?? []
  return (a.match(number) ?? []).every((digits, i) => areAlike(+digits, +others[i]))
}

/** Both from a little before the first place where they differ. */
function contrast(a: unknown, b: unknown): string {
  const [one, other] = [String(a), String(b)]
  let at = 0
  while (at < one.length && one[at] === other[at]) at++
  const from = Math.max(0, at - 60)
  return [one, other].map(text => text.slice(from, at + 100)).join(' → ')
}

/** The same figure read from its file, with what is there only for as long as it is open. */
function reopen(doc: CKorvantixDoc): CKorvantixDoc {
  const { listePr: list } = doc
  const again = new CKorvantixDoc(`${doc.idDoc}Again`, true, doc.isActive, list.decimalDot)
  again.listePr.ownTexts = list.ownTexts
  again.read(new BinaryInputStream(doc.getBytes()))
  for (const [i, object] of list.col.entries()) {
    if (!object.estDeNature(ObjectNatures.NTtObj)) continue
    // What an exercise keeps from its pupil, and what the page listens to.
    const { secret, pointerevents } = object
    Object.assign(again.listePr.col[i], { secret, pointerevents })
  }
  return again
}

/** The user or the page has left a text in the field that is not the formula: no file has it. */
function holdsOtherText(object: CElementBase): boolean {
  if (object instanceof CObjetDuplique) return holdsOtherText(object.elementDuplique)
  if (!object.estDeNature(ObjectNatures.NEditeurFormule) || object.editeur === null) return false
  const { value, style } = object.editeur
  return value === '' || style.backgroundColor !== 'rgb(255, 255, 255)'
}

/**
 * For tests, in a line: `expect(await changesWhenReopened(app.doc)).toEqual([])`. Saves a figure that
 * is shown, opens it anew beside itself, and tells what then looks or computes otherwise.
 */
export async function changesWhenReopened(doc: CKorvantixDoc): Promise<readonly string[]> {
  const { listePr: list, svg, idDoc } = doc
  if (svg === null) throw new Error('The figure is not shown.')
  await displayQueue(idDoc).idle()
  const before = snapshot(doc)
  const again = reopen(doc)
  const place = svg.cloneNode() as SVGSVGElement
  place.id = again.idDoc
  place.style.position = 'absolute'
  svg.after(place)
  try {
    const room = doc.dimWork ?? doc.dimf
    // Pupils and phones are shown a part of the figure, as large as there is room.
    const isAsLarge = svg.width.baseVal.value === room.x && svg.height.baseVal.value === room.y
    attachSvg(again, place, room, isAsLarge && doc.dimf !== room ? doc.dimf : null)
    const draws = drawsOf(() => list.recalcule(list.col, false))
    withDraws(draws, () => again.listePr.positionneFull(false, again.dimf))
    await displayFigure(again)
    await displayQueue(again.idDoc).idle()
    return snapshot(again).flatMap((now, i) => {
      if (list.col[i] && holdsOtherText(list.col[i])) return []
      const [old, name] = [before[i], String(list.col[i] ?? 'figure')]
      const all = Object.keys({ ...old, ...now })
      const changed = all.filter(value => !areAlike(old[value], now[value]))
      return changed.map(value => `${i} ${name}, ${value}: ${contrast(old[value], now[value])}`)
    })
  } finally {
    place.remove()
  }
}
