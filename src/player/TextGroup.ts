import { asMade, type CAffLiePt, type Fit } from '../objects/texts/CAffLiePt'
import { least, type TextAmongOthers } from './TextRoom'

/** From one size of letters to the next one that is tried. */
export const step = 1.06

/** Where texts stand as long as nothing is dragged there. */
const homes = new WeakMap<CAffLiePt, Fit | null>()

const scaleOf = ({ text }: TextAmongOthers) => text.fit?.scale ?? 1

/** Lines of a column and cells of a row, which are read as one. */
export function areAlike(a: CAffLiePt, b: CAffLiePt): boolean {
  const { taillePolice: size } = a
  const across = Math.abs(a.xNom + a.decX - b.xNom - b.decX)
  const down = Math.abs(a.yNom + a.decY - b.yNom - b.decY)
  if (size !== b.taillePolice) return false
  return (across < 2 && down < 2.5 * size) || (down < size / 2 && across < 10 * size)
}

/** Parts of a whole, each with all that are like it, and like those. */
export function groupsOf<T>(
  parts: readonly T[],
  belong: (a: T, b: T) => boolean,
): readonly (readonly T[])[] {
  const left = new Set(parts)
  const groups: T[][] = []
  for (const part of parts) {
    if (!left.delete(part)) continue
    const group = [part]
    for (const member of group)
      for (const other of left)
        if (belong(member, other)) {
          left.delete(other)
          group.push(other)
        }
    groups.push(group)
  }
  return groups
}

/** Texts that are read as one: what one of them does, all do, or none. */
export class TextGroup {
  private readonly texts: readonly TextAmongOthers[]
  /** With smaller letters it can't be read. */
  private readonly readable: number
  /** Its letters get no larger than those of others that are like it. */
  private readonly largest: number

  constructor(texts: readonly TextAmongOthers[], others: readonly TextAmongOthers[]) {
    this.texts = texts
    this.readable = least * texts[0].text.listeProprietaire.coefMult
    const alike = others.filter(other => texts.some(({ text }) => areAlike(text, other.text)))
    this.largest = Math.min(...alike.map(scaleOf))
  }

  private get fits(): readonly (Fit | null)[] {
    return this.texts.map(({ text }) => text.fit)
  }

  private give(fits: readonly (Fit | null)[]): void {
    for (const [i, text] of this.texts.entries()) text.give(fits[i])
  }

  private together(does: (text: TextAmongOthers) => boolean): boolean {
    const { fits } = this
    const done = this.texts.every(does)
    if (!done) this.give(fits)
    return done
  }

  /** Whether it goes with no point, and can be read: small letters may have got more room. */
  isAtRest(): boolean {
    return this.texts.every(one => one.text.pointLie === null && scaleOf(one) >= this.readable)
  }

  /** Whether it can stay; what has been pushed aside comes back when it can. */
  stays(): boolean {
    const { fits } = this
    const home = this.texts.map(({ text }) => homes.get(text) ?? null)
    return [home, fits].some(some => {
      this.give(some)
      return this.texts.every(text => text.isStill())
    })
  }

  /** From now on it comes back to where it is. */
  settles(): void {
    for (const { text } of this.texts) homes.set(text, text.fit)
  }

  startsAnew(): void {
    for (const text of this.texts) text.give(asMade)
  }

  grows(scale: number): boolean {
    return scale <= this.largest && this.together(text => text.grows(scale))
  }

  /** Finds a place for its letters, or for smaller ones. What could not be read without may hide lines. */
  findsPlace(): void {
    let scale = scaleOf(this.texts[0])
    const readable = Math.min(scale, this.readable)
    const stands = (mayHideLines: boolean) =>
      this.together(text => text.stands(scale, mayHideLines))
    while (scale > readable && (!stands(false) || this.isScattered()))
      scale = Math.max(readable, scale / step)
    if (scale > readable || stands(false)) return
    while (!stands(true) && scale > 1) scale = Math.max(1, scale / step)
  }

  /** Rather all of a row or column have smaller letters than one is far from it. */
  private isScattered(): boolean {
    const [first, ...others] = this.fits as readonly Fit[]
    const farthest = 2 * first.scale * this.texts[0].text.taillePolice
    return others.some(({ dx, dy }) => Math.hypot(dx - first.dx, dy - first.dy) > farthest)
  }
}
