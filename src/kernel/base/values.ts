import { distanceBetween, isNearZero } from './numbers'

export interface Position {
  x: number
  y: number
}

/** A vector of the plane, in pixels: y points down, angles turn counterclockwise on the screen. */
export class PlaneVector {
  x = 0
  y = 0

  /** Null, or from one place to another: two points or four coordinates. */
  constructor()
  constructor(from: Position, to: Position)
  constructor(x1: number, y1: number, x2: number, y2: number)
  constructor(a?: number | Position, b?: number | Position, c?: number, d?: number) {
    if (a !== undefined) this.setVecteur(a as number, b as number, c as number, d as number)
  }

  /**
   * Null between two places that only rounding tells apart, as those of a point constructed in two ways:
   * it would give them a direction of its own at each move.
   */
  setVecteur(from: Position, to: Position): void
  setVecteur(x1: number, y1: number, x2: number, y2: number): void
  setVecteur(a: number | Position, b: number | Position, c?: number, d?: number): void {
    if (typeof a === 'number') {
      this.x = (c as number) - a
      this.y = (d as number) - (b as number)
    } else {
      this.x = (b as Position).x - a.x
      this.y = (b as Position).y - a.y
      if (this.presqueNul()) this.x = this.y = 0
    }
  }

  setCopy(out: Position): void {
    out.x = this.x
    out.y = this.y
  }

  norme(): number {
    return Math.sqrt(this.x * this.x + this.y * this.y)
  }

  nul(): boolean {
    return this.x === 0 && this.y === 0
  }

  presqueNul(): boolean {
    return isNearZero(this.x) && isNearZero(this.y)
  }

  getOrthogonal(out: Position): void {
    const { x, y } = this
    out.x = -y
    out.y = x
  }

  /** The vector of the same direction and a given length; the null vector has none. */
  vecteurColineaire(length: number, out: Position): void {
    const { x, y } = this
    const norme = this.norme()
    // Divided first: along an axis the length then comes out exactly.
    out.x = (x / norme) * length
    out.y = (y / norme) * length
  }

  /** Polar angle in [0, 2π). */
  angleRad(): number {
    if (this.nul()) return 0
    const angle = Math.atan2(-this.y, this.x)
    return angle < 0 ? angle + 2 * Math.PI : angle + 0
  }

  /** Oriented angle from w to this vector in (-π, π], clockwise on the screen. */
  mesureAngleVecteurs(w: Position): number {
    const dot = w.x * this.x + w.y * this.y
    const cross = w.x * this.y - w.y * this.x
    if (dot === 0) return cross > 0 ? Math.PI / 2 : -Math.PI / 2
    if (dot > 0) return Math.atan(cross / dot)
    return cross >= 0 ? Math.atan(cross / dot) + Math.PI : Math.atan(cross / dot) - Math.PI
  }

  /** This vector turned counterclockwise on the screen. */
  tourne(angle: number, out: Position): void {
    const { x, y } = this
    const cos = Math.cos(angle)
    const sin = Math.sin(angle)
    out.x = cos * x + sin * y
    out.y = cos * y - sin * x
  }
}

/** Drawing size of a figure. */
export class WindowSize {
  x: number
  y: number
  /** Where it begins, if not in the corner of the figure. */
  readonly left: number
  readonly top: number

  constructor(svg: Element)
  constructor(width: number, height: number, left?: number, top?: number)
  constructor(width: number | Element, height = 0, left = 0, top = 0) {
    this.left = left
    this.top = top
    if (typeof width === 'number') {
      this.x = width
      this.y = height
    } else {
      this.x = Number.parseInt(width.getAttribute('width') ?? '0', 10)
      this.y = Number.parseInt(width.getAttribute('height') ?? '0', 10)
    }
  }

  dansFenetre(x: number, y: number): boolean {
    return x >= this.left && x <= this.x && y >= this.top && y <= this.y
  }

  /** Whether part of a circle line can lie in the window. */
  testCercleDansFen(cx: number, cy: number, r: number): boolean {
    const { x: w, y: h } = this
    const dx = cx < 0 ? -cx : cx > w ? cx - w : 0
    const dy = cy < 0 ? -cy : cy > h ? cy - h : 0
    const farthest = distanceBetween(0, 0, Math.max(cx, w - cx), Math.max(cy, h - cy))
    return r < farthest && r >= distanceBetween(0, 0, dx, dy)
  }
}

export class Rect {
  x: number
  y: number
  width: number
  height: number

  constructor(x: number, y: number, width: number, height: number) {
    this.x = x
    this.y = y
    this.width = width
    this.height = height
  }

  setClone(other: Rect): void {
    this.x = other.x
    this.y = other.y
    this.width = other.width
    this.height = other.height
  }

  contains(px: number, py: number): boolean {
    return px >= this.x && px <= this.x + this.width && py >= this.y && py <= this.y + this.height
  }
}

/** Takes a second result of an operation. */
export class ValueRef<T> {
  pointeur: T | undefined

  constructor(value?: T) {
    this.pointeur = value
  }

  setValue(value: T): void {
    this.pointeur = value
  }

  getValue(): T | undefined {
    return this.pointeur
  }
}

/** Frame of a text box, stored as a byte. */
export const FrameStyle = { Sans: 0, Simple: 1, Effet3D: 2 } as const
