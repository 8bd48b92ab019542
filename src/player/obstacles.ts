import { ObjectNatures } from '../kernel/base/kinds'
import type { Position, Rect } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CPt } from '../objects/geometry/points'
import { CSegment, CVecteur } from '../objects/geometry/segments'

export interface Box {
  readonly left: number
  readonly top: number
  readonly right: number
  readonly bottom: number
}

export const boxOf = ({ x, y, width, height }: Rect): Box => ({
  left: x,
  top: y,
  right: x + width,
  bottom: y + height,
})

export const middleOf = ({ left, top, right, bottom }: Box): Position => ({
  x: (left + right) / 2,
  y: (top + bottom) / 2,
})

/** What is empty covers nothing and can be covered. */
export const overlap = (a: Box, b: Box) =>
  b.left < b.right &&
  b.top < b.bottom &&
  a.left < b.right &&
  b.left < a.right &&
  a.top < b.bottom &&
  b.top < a.bottom

/** A point and a name, which stay in sight; also as they were made, where they are shown larger. */
export function marksOf(object: CElementGraphique, isAsMade = false): readonly Box[] {
  const { x, y, xNom, yNom, empriseNom, listeProprietaire: list } = object as CPt
  const scale = isAsMade ? 1 / list.coefMult : 1
  const about = (x: number, y: number, box: Box): Box => ({
    left: x + scale * (box.left - x),
    top: y + scale * (box.top - y),
    right: x + scale * (box.right - x),
    bottom: y + scale * (box.bottom - y),
  })
  const names = empriseNom === null ? [] : [about(xNom, yNom, boxOf(empriseNom))]
  if (!object.estDeNature(ObjectNatures.NTtPoint)) return names
  const half = 4 * list.coefMult
  const point = { left: x - half, top: y - half, right: x + half, bottom: y + half }
  return [about(x, y, point), ...names]
}

/** Pixels from one place to the next at which a line is looked for, and how many a side of a block has. */
const grain = 4
const blockSide = 8

const keyOf = (i: number, j: number) => 100_000 * i + j

function remember(known: Map<number, boolean>, key: number, ask: () => boolean): boolean {
  const answer = known.get(key) ?? ask()
  known.set(key, answer)
  return answer
}

/** A line where there are texts. It is asked for the same places again and again. */
export class LineAmongTexts {
  readonly ends: readonly Position[]
  readonly isArrow: boolean
  private readonly line: CElementGraphique
  private readonly known = new Map<number, boolean>()
  private readonly blocks = new Map<number, boolean>()

  constructor(line: CElementGraphique) {
    this.line = line
    this.isArrow = line instanceof CVecteur
    this.ends = line instanceof CSegment ? [line.point1, line.point2] : []
  }

  private isWithin(x: number, y: number, reach: number): boolean {
    const distance = this.line.distancePoint(x, y, true, reach)
    return distance !== -1 && distance < reach
  }

  /** Whether no part of it is as near as that. What is beside no place of it, but beyond its end, can't tell. */
  private isFarther(x: number, y: number, reach: number): boolean {
    return this.line.distancePoint(x, y, true, reach) >= reach
  }

  /** How far it is from the middle of a box. */
  distance({ left, top, right, bottom }: Box): number {
    const reach = Number.POSITIVE_INFINITY
    const distance = this.line.distancePoint((left + right) / 2, (top + bottom) / 2, true, reach)
    return distance === -1 ? reach : distance
  }

  private passes(i: number, j: number): boolean {
    const ask = () => !this.isFar(i, j) && this.isWithin(grain * i, grain * j, grain)
    return remember(this.known, keyOf(i, j), ask)
  }

  /** Whether it is far from all places of a block: a curve takes long to say so for each. */
  private isFar(i: number, j: number): boolean {
    const [column, row] = [i, j].map(at => Math.floor(at / blockSide))
    return remember(this.blocks, keyOf(column, row), () => {
      const [x, y] = [column, row].map(at => grain * blockSide * (at + 0.5))
      return this.isFarther(x, y, grain * (blockSide * Math.SQRT1_2 + 1))
    })
  }

  /** Whether it runs between two places. */
  parts(from: Position, to: Position): boolean {
    const steps = 1 + Math.floor(Math.hypot(to.x - from.x, to.y - from.y) / grain)
    const at = (a: number, b: number, k: number) => Math.round((a + (k / steps) * (b - a)) / grain)
    for (let k = 0; k <= steps; k++)
      if (this.passes(at(from.x, to.x, k), at(from.y, to.y, k))) return true
    return false
  }

  /** Whether it comes as near to a box as that. */
  isNear({ left, top, right, bottom }: Box, reach: number): boolean {
    const radius = Math.hypot(right - left, bottom - top) / 2
    return !this.isFarther((left + right) / 2, (top + bottom) / 2, radius + reach)
  }

  /** Whether it passes the middle of a box. */
  halves({ left, top, right, bottom }: Box): boolean {
    const [i, j] = [left + right, top + bottom].map(sum => Math.round(sum / 2 / grain))
    return this.passes(i, j)
  }

  /** Whether it runs through a box with some room around it: there it passes a place of its outline. */
  crosses({ left, top, right, bottom }: Box, around: number): boolean {
    const [x0, y0] = [left, top].map(at => Math.round((at - around) / grain))
    const [x1, y1] = [right, bottom].map(at => Math.round((at + around) / grain))
    for (let i = x0; i <= x1; i++) if (this.passes(i, y0) || this.passes(i, y1)) return true
    for (let j = y0; j <= y1; j++) if (this.passes(x0, j) || this.passes(x1, j)) return true
    return false
  }
}
