import type { KvxApp } from '../../src/editor/KvxApp'
import { ObjectNatures } from '../../src/kernel/base/kinds'
import type { CPt } from '../../src/objects/geometry/points'
import { kvxLoad } from '../../src/player/kvxLoad'
import { inTurns } from './inTurns'

type Write = readonly [element: Element | Text, name: string, value: string | null]

/** The pointer goes round and round: what is written on one round is written on the next. */
const steps = 40
const around = (move: number) => (2 * Math.PI * (move % steps)) / steps

/** What was written at each step of a round. */
const written: Write[][] = Array.from({ length: steps }, () => [])
let svg: SVGSVGElement

/** Styles and layout as the browser needs them for the next frame. */
const settle = (drawn: SVGSVGElement) => drawn.lastElementChild?.getBoundingClientRect()

/** A probability law with its columns, whose bounds are dragged. */
async function figure(): Promise<(move: number) => Promise<unknown>> {
  const place = document.createElement('div')
  document.body.append(place)
  const size = { width: 1200, height: 700 }
  const app = (await kvxLoad(place, size, { figRef: 'loiBinfr', language: 'fr' })) as KvxApp
  await app.ready()
  svg = app.svg
  const { listePr: list } = app
  const points = (list.col as CPt[]).filter(
    object =>
      object.estDeNature(ObjectNatures.NPointMobile) &&
      !object.masque &&
      object.estCapturableSouris(),
  )
  const weight = (point: CPt) => list.dependantsDe(point).length
  const { x, y } = points.reduce((a, b) => (weight(b) > weight(a) ? b : a))
  const { left, top } = svg.getBoundingClientRect()
  const point = (type: string, dx = 0, dy = 0) =>
    svg.dispatchEvent(
      new PointerEvent(`pointer${type}`, {
        clientX: left + x + dx,
        clientY: top + y + dy,
        isPrimary: true,
        bubbles: true,
        pointerType: 'mouse',
      }),
    )
  point('move')
  point('down')
  const go = async (move: number) => {
    point('move', 30 * Math.sin(around(move)), 20 * Math.cos(around(move)))
    await app.ready()
    settle(svg)
  }
  for (let move = 0; move < steps; move++) await go(move)
  let current: Write[] = []
  const observer = new MutationObserver(records => {
    for (const { target, attributeName: name } of records)
      if (name === null) current.push([target as Text, '', (target as Text).data])
      else current.push([target as Element, name, (target as Element).getAttribute(name)])
  })
  observer.observe(svg, { attributes: true, characterData: true, subtree: true })
  for (let move = 0; move < steps; move++) {
    current = written[move]
    await go(move)
    // The observer is told behind all that waits now.
    await new Promise(resolve => setTimeout(resolve))
  }
  observer.disconnect()
  return go
}

/** A copy of the picture beside the editor, with the same things written to it. */
function byHand(): (move: number) => Promise<unknown> {
  const copy = svg.cloneNode(true) as SVGSVGElement
  const [originals, copies] = [svg, copy].map(root => {
    const walker = document.createTreeWalker(root, NodeFilter.SHOW_ELEMENT | NodeFilter.SHOW_TEXT)
    const nodes: Node[] = []
    for (let node: Node | null = root; node !== null; node = walker.nextNode()) nodes.push(node)
    return nodes
  })
  const twins = new Map(originals.map((node, i) => [node, copies[i]]))
  const rounds = written.map(writes =>
    writes.flatMap(([target, name, value]) => {
      const twin = twins.get(target)
      return twin ? [[twin, name, value] as const] : []
    }),
  )
  document.body.append(copy)
  return async move => {
    for (const [target, name, value] of rounds[move % steps])
      if (name === '') (target as Text).data = value ?? ''
      else (target as Element).setAttribute(name, value ?? '')
    settle(copy)
  }
}

export default () => inTurns(figure, byHand)
