import { createSvgElement } from '../base/dom'

/** A page element with the attributes last written to it. */
class Drawn {
  readonly element: SVGElement
  readonly tag: string
  readonly names: string[] = []
  // Apart, since an array of numbers alone takes a new one without allocating it.
  readonly texts: string[] = []
  readonly numbers: number[] = []
  readonly children: Drawn[] = []
  /** Attributes and children described so far in the present pass. */
  attributes = 0
  described = 0
  content = ''
  /** What the element is a copy of, where `put` made it. */
  source: SVGElement | null = null

  constructor(element: SVGElement) {
    this.element = element
    this.tag = element.localName
  }
}

/**
 * The page elements of one figure object. A class describes its whole drawing each time, from the
 * outermost element inwards; elements that are already there are kept, and only attributes whose
 * value has changed are written. So one description serves the first display, every redraw, trace
 * copies and exports.
 *
 *     d.open('circle').set('cx', this.x).set('cy', this.y).set('r', 5).close()
 *
 * An element must be given the same attributes in the same order each time: one that differs from
 * its last description in more than values is built anew.
 */
export class Drawing {
  private static count = 0
  /** For the ids of elements that refer to one another: no other drawing has this number. */
  readonly number: number
  /** The outermost element; it changes when its tag does. */
  root: SVGElement | null = null
  /** What was last written about the pointer, and to which element. */
  private pointer: readonly [SVGElement, string] | null = null
  private top: Drawn | null = null
  private readonly parents: Drawn[] = []
  private current: Drawn | null = null

  constructor(number = ++Drawing.count) {
    this.number = number
  }

  open(tag: string): this {
    const parent = this.current
    const known = parent === null ? this.top : parent.children[parent.described]
    let drawn = known ?? null
    if (drawn === null || drawn.source !== null || drawn.tag !== tag) {
      drawn = this.place(new Drawn(createSvgElement(tag)), known ?? null)
    }
    if (parent !== null) parent.described++
    drawn.attributes = 0
    drawn.described = 0
    if (parent !== null) this.parents.push(parent)
    this.current = drawn
    return this
  }

  set(name: string, value: string | number): this {
    const drawn = this.current as Drawn
    const i = drawn.attributes++
    const isNumber = typeof value === 'number'
    if (drawn.names[i] === name) {
      if (isNumber ? drawn.numbers[i] === value : drawn.texts[i] === value) return this
    } else {
      // Described otherwise than before: what is left of the old description must go.
      if (i < drawn.names.length)
        for (const old of drawn.names.splice(i)) drawn.element.removeAttribute(old)
      drawn.names[i] = name
    }
    drawn.texts[i] = isNumber ? '' : value
    drawn.numbers[i] = isNumber ? value : Number.NaN
    // Host pages may forbid style attributes, but not the style object.
    if (name === 'style') drawn.element.style.cssText = value as string
    else drawn.element.setAttribute(name, value as string)
    return this
  }

  /** Leaves the children of the open element as they are; what is described next follows them. */
  keepChildren(): this {
    const drawn = this.current as Drawn
    drawn.described = drawn.children.length
    return this
  }

  /** Gives the open element a text. */
  text(content: string): this {
    const drawn = this.current as Drawn
    if (drawn.content !== content) {
      // A text that only changes costs the browser less than a new one.
      const { firstChild } = drawn.element
      if (firstChild instanceof Text && drawn.content !== '') firstChild.data = content
      else drawn.element.textContent = content
      drawn.content = content
    }
    return this
  }

  /** Puts a copy of an element made elsewhere, such as a typeset formula, as the next child. */
  put(source: SVGElement): this {
    const parent = this.current as Drawn
    const known = parent.children[parent.described] ?? null
    if (known?.source !== source) {
      const drawn = new Drawn(source.cloneNode(true) as SVGElement)
      drawn.source = source
      this.place(drawn, known)
    }
    parent.described++
    return this
  }

  close(): this {
    const drawn = this.current as Drawn
    if (drawn.names.length > drawn.attributes)
      for (const old of drawn.names.splice(drawn.attributes)) drawn.element.removeAttribute(old)
    if (drawn.children.length > drawn.described)
      for (const old of drawn.children.splice(drawn.described)) old.element.remove()
    this.current = this.parents.pop() ?? null
    return this
  }

  /** Says whether the whole drawing answers to the pointer. */
  setPointerEvents(value: string): void {
    const root = this.root as SVGElement
    if (this.pointer?.[0] === root && this.pointer[1] === value) return
    root.setAttribute('pointer-events', value)
    this.pointer = [root, value]
  }

  private place(drawn: Drawn, known: Drawn | null): Drawn {
    const parent = this.current
    if (parent === null) {
      this.top = drawn
      this.root = drawn.element
    } else {
      // A text goes when its element comes to hold others.
      if (parent.content !== '') parent.element.textContent = parent.content = ''
      parent.children[parent.described] = drawn
      if (known === null) parent.element.append(drawn.element)
      else known.element.replaceWith(drawn.element)
    }
    return drawn
  }
}

/** Keeps a description, to be given to other drawings later. */
export class KeptDrawing extends Drawing {
  private readonly calls: ((d: Drawing) => unknown)[] = []

  override open(tag: string): this {
    this.calls.push(d => d.open(tag))
    return this
  }

  override set(name: string, value: string | number): this {
    this.calls.push(d => d.set(name, value))
    return this
  }

  override text(content: string): this {
    this.calls.push(d => d.text(content))
    return this
  }

  override put(source: SVGElement): this {
    this.calls.push(d => d.put(source))
    return this
  }

  override close(): this {
    this.calls.push(d => d.close())
    return this
  }

  readonly give = (d: Drawing): void => {
    for (const call of this.calls) call(d)
  }
}
