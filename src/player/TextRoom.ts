import { ObjectNatures } from '../kernel/base/kinds'
import type { Position, WindowSize } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { CRepere } from '../objects/geometry/frame'
import { CLieuObjetAncetre } from '../objects/geometry/objectLoci'
import type { CPt } from '../objects/geometry/points'
import { asMade, CAffLiePt, type Fit } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CImage } from '../objects/texts/CImage'
import { type Box, boxOf, LineAmongTexts, marksOf, middleOf, overlap } from './obstacles'

/** The part of the figure that a text takes when it is shown in some way. */
export function boxWith(text: CAffLiePt, fit: Fit): Box {
  const { fit: own } = text
  text.fit = fit
  const box = boxOf(text.emprise)
  text.fit = own
  return box
}

export const boxAsMade = (text: CAffLiePt): Box => boxWith(text, asMade)

/** A text of this width stays in one line, but for the edge of the window. */
export const narrow = 200

/** Letters that would be smaller than this part of full size can't be read: these may cover a line. */
export const least = 0.75

/** How far from its place a text is still read as one about the same. */
const farthest = ({ taillePolice: size, listeProprietaire: list }: CAffLiePt) =>
  4 * size * list.coefMult

const distance = ({ left, top, right, bottom }: Box, { x, y }: Position) =>
  Math.hypot(Math.max(left - x, 0, x - right), Math.max(top - y, 0, y - bottom))

const grownBy = ({ left, top, right, bottom }: Box, x: number, y = x): Box => ({
  left: left - x,
  top: top - y,
  right: right + x,
  bottom: bottom + y,
})

/** The part of a text that the lines which end at it leave free: there is room above and below letters. */
function lettersIn(box: Box, isArrow: boolean): Box {
  const height = box.bottom - box.top
  return grownBy(box, -height / 8, -height / (isArrow ? 6 : 3))
}

const isAbove = (a: Box, b: Box) => a.bottom <= b.top && a.left < b.right && b.left < a.right

/** Where a text can be shown: its lines take no more room below one another than side by side. */
function reachOf(text: CAffLiePt): Box {
  const box = boxWith(text, { ...asMade, scale: text.listeProprietaire.coefMult })
  return grownBy(box, farthest(text) + box.right - box.left)
}

const directions = Array.from({ length: 16 }, (_, k) => (k * Math.PI) / 8)

/** The texts of a figure that is shown smaller than it was made, and what larger letters could cover. */
export class TextRoom {
  readonly window: WindowSize
  /** Points, names and the numbers of axes where they were made, and as they are shown. */
  readonly marks: readonly { readonly made: Box; readonly now: Box }[]
  readonly lines: readonly LineAmongTexts[]
  readonly points: readonly Position[]
  readonly texts: readonly TextAmongOthers[]

  constructor(seen: readonly CElementGraphique[], window: WindowSize) {
    this.window = window
    const marks = seen.flatMap(object => {
      const made = marksOf(object, true)
      return marksOf(object).map((now, i) => ({ made: made[i], now }))
    })
    const numbers = seen
      .filter(object => object instanceof CLieuObjetAncetre && object.hasg(true))
      .flatMap(locus => [...((locus as CLieuObjetAncetre).numbers ?? [])])
    this.marks = [
      ...marks,
      ...numbers.map(text => ({ made: boxAsMade(text), now: boxOf(text.emprise) })),
    ]
    const ofFrames = seen.flatMap(object =>
      object instanceof CRepere ? [object.o, object.i, object.j] : [],
    )
    this.points = (seen as readonly CPt[]).filter(
      object => object.estDeNature(ObjectNatures.NTtPoint) && !ofFrames.includes(object),
    )
    const ground = seen[0]?.listeProprietaire.documentProprietaire?.couleurFond
    this.lines = seen
      .filter(object => object.estDeNature(ObjectNatures.NObjLigne))
      // Gaps between the parts of a whole are drawn in the colour of the ground.
      .filter(({ couleur }) => couleur.hex() !== ground?.hex())
      .map(line => new LineAmongTexts(line))
    this.texts = seen
      .filter(
        (object): object is CAffLiePt => object instanceof CAffLiePt && !(object instanceof CImage),
      )
      .map(text => new TextAmongOthers(text, this))
  }
}

/** A text that gets larger letters as far as there is room for them. */
export class TextAmongOthers {
  readonly text: CAffLiePt
  private readonly room: TextRoom
  /** The part of the figure that it takes as it was made, and as it is shown. */
  private readonly made: Box
  private now: Box
  /** The lines that end about it, as the bonds of an atom or an interval at its bracket. */
  private readonly joined: readonly LineAmongTexts[]

  constructor(text: CAffLiePt, room: TextRoom) {
    this.text = text
    this.room = room
    this.made = boxAsMade(text)
    this.now = boxOf(text.emprise)
    this.joined = this.linesEndingAbout()
  }

  private linesEndingAbout(): readonly LineAmongTexts[] {
    const { text, made } = this
    const size = text.taillePolice
    const middle = middleOf(made)
    const isNear = (end: Position) => distance(made, end) < size
    // What runs beside a text, as the lines of a table, leads elsewhere.
    const isBeside = (line: LineAmongTexts) =>
      line.distance(made) > size / 4 && line.distance(made) < Number.POSITIVE_INFINITY
    const lines = this.room.lines.filter(line => line.ends.some(isNear) && !isBeside(line))
    const ends = lines.flatMap(line => line.ends.filter(isNear))
    const isAbout = (['x', 'y'] as const).every(axis => {
      const places = ends.map(end => end[axis] - middle[axis])
      return Math.min(...places) < size / 4 && Math.max(...places) > -size / 4
    })
    if (!isAbout) return []
    // Where letters that can be read would hide them, others may go elsewhere.
    const more = (least * text.listeProprietaire.coefMult - 1) / 2
    const [width, height] = [made.right - made.left, made.bottom - made.top]
    const box = grownBy(made, more * width, more * height)
    // Words across the end of an axis may make room for a point. A bracket or an atom means this very place.
    const hidesMark = !text.effacementFond && width > height && this.hidesMarks()(box)
    const isThrough = (line: LineAmongTexts) => line.crosses(made, -height / 3)
    const isLost = (line: LineAmongTexts) =>
      isThrough(line) ? hidesMark : line.crosses(lettersIn(box, line.isArrow), 0)
    return lines.some(isLost) ? [] : lines
  }

  give(fit: Fit | null): void {
    this.text.fit = fit
    this.now = boxOf(this.text.emprise)
  }

  /** Whether it can go on as it is shown: it covers no other, no point and no name that was free. */
  isStill(): boolean {
    const { fit } = this.text
    return fit !== null && this.isApart()(fit) && !this.hidesMarks()(this.now)
  }

  /**
   * Whether the text shown in some way is in the window, covers no other that was free, and has not changed
   * its order with those above and below.
   */
  private isApart(): (fit: Fit) => boolean {
    const { text, made, joined, room } = this
    const { left, top, right, bottom } = this.edges()
    const reach = reachOf(text)
    const free = room.texts.filter(
      other => other !== this && !overlap(made, other.made) && overlap(reach, other.now),
    )
    return fit => {
      const box = boxWith(text, fit)
      const isInside =
        box.left >= left && box.top >= top && box.right <= right + 1 && box.bottom <= bottom + 1
      const disturbs = (other: TextAmongOthers) => {
        const { made: was, now } = other
        // Words that stay in their place grow towards each other: a blank is left between them.
        const blank = joined.length > 0 && other.joined.length > 0 ? text.taillePolice / 4 : 0
        return (
          overlap(box, now) ||
          (overlap(grownBy(box, blank, 0), now) && !overlap(grownBy(made, blank, 0), was)) ||
          (isAbove(was, made) && isAbove(box, now)) ||
          (isAbove(made, was) && isAbove(now, box))
        )
      }
      return isInside && !free.some(disturbs)
    }
  }

  /** Whether the text in some place hides a point, a name or a number of an axis that was free. */
  private hidesMarks(): (box: Box) => boolean {
    const { text, made: own, room } = this
    // What only comes near leaves what is read alone.
    const read = grownBy(own, (own.top - own.bottom) / 3)
    const reach = reachOf(text)
    const free = room.marks.filter(({ made, now }) => overlap(reach, now) && !overlap(read, made))
    return box => free.some(({ now }) => overlap(box, now))
  }

  /** Whether the text is still nearest to the point and to the line that it was put beside: it names no other. */
  private namesTheSame(): (box: Box) => boolean {
    const { text, made, room } = this
    const size = text.taillePolice
    const keeps = <T>(
      all: readonly T[],
      near: number,
      distanceTo: (one: T, box: Box) => number,
    ) => {
      const [named, ...others] = all
        .map(one => ({ one, distance: distanceTo(one, made) }))
        .filter(({ distance }) => distance < near + farthest(text))
        .sort((a, b) => a.distance - b.distance)
      if (!named || named.distance > near) return () => true
      return (box: Box) => {
        const reach = distanceTo(named.one, box)
        return !others.some(({ one }) => 1.5 * distanceTo(one, box) < reach)
      }
    }
    // The value of an angle is farther from its corner than a length from its side.
    const atPoint = keeps(room.points, 3 * size, (point, box) => distance(box, point))
    const atLine = keeps(room.lines, 1.5 * size, (line, box) => line.distance(box))
    return box => atPoint(box) && atLine(box)
  }

  /** In a part of the figure a text can be wider than the window. */
  private edges(): Box {
    const { left: x0, top: y0, x, y } = this.room.window
    const { left, top, right, bottom } = this.made
    return {
      left: Math.min(left, x0) - 1,
      top: Math.min(top, y0) - 1,
      right: this.text instanceof CCommentaire ? x : Math.max(right, x),
      bottom: Math.max(bottom, y),
    }
  }

  /** The ways to show the text in its place, so many times as large, in which it is apart from others. */
  private fitsFor(scale: number, mayBreak = false): readonly Fit[] {
    const { text, made } = this
    const { left, right } = made
    const fits = [{ ...asMade, scale }]
    if (this.joined.length > 0) {
      const [from, to] = [boxWith(text, fits[0]), made].map(middleOf)
      fits[0] = { ...fits[0], dx: to.x - from.x, dy: to.y - from.y }
    } else if (text instanceof CCommentaire) {
      // What has no room at the right edge goes to the left, or on in another line.
      const width = (this.edges().right - left) / scale
      if (width < right - left) fits.push({ ...asMade, scale, width })
      if (mayBreak && right - left > narrow)
        fits.push({ ...asMade, scale, width: 0.6 * (right - left) })
    }
    return fits.filter(this.isApart())
  }

  /** Gives the text letters so many times as large, if there is room among the others. */
  grows(scale: number): boolean {
    const [fit] = this.fitsFor(scale)
    if (fit) this.give(fit)
    return fit !== undefined
  }

  /**
   * Puts the text so many times as large where it hides no point and no name that was free, and no line unless
   * it may, if there is such a place: its own one, where a long text can take two lines, or the nearest beside
   * that. There it has crossed no line.
   */
  stands(scale: number, mayHideLines: boolean): boolean {
    const { text, made, joined, room } = this
    const around = boxWith(text, { ...asMade, scale })
    const lines = mayHideLines
      ? []
      : room.lines
          .filter(line => line.isNear(around, farthest(text)))
          // What only runs close by leaves what is read alone.
          .filter(line => !line.crosses(made, (made.top - made.bottom) / 3))
    const hidesMarks = this.hidesMarks()
    const namesTheSame = this.namesTheSame()
    const hidesNothing = (fit: Fit) => {
      const box = boxWith(text, fit)
      const isHidden = (line: LineAmongTexts) =>
        joined.includes(line) ? line.crosses(lettersIn(box, line.isArrow), 0) : line.crosses(box, 3)
      return !hidesMarks(box) && !lines.some(isHidden) && namesTheSame(box)
    }
    const fits = this.fitsFor(scale, true)
    const found =
      fits.find(hidesNothing) ??
      (joined.length > 0 ? undefined : this.aside(fits, lines, hidesNothing))
    if (found) this.give(found)
    return found !== undefined
  }

  private aside(
    fits: readonly Fit[],
    lines: readonly LineAmongTexts[],
    hidesNothing: (fit: Fit) => boolean,
  ): Fit | undefined {
    const { text, made } = this
    const isApart = this.isApart()
    const from = middleOf(made)
    for (const fit of fits) {
      const open = new Set(directions)
      const middle = middleOf(boxWith(text, fit))
      // Larger letters can begin beyond a line, and what they are about stays on this side of it.
      const isBeyond = lines.some(line => line.parts(from, middle))
      const [x, y] = isBeyond ? [from.x - middle.x, from.y - middle.y] : [0, 0]
      for (let way = 4; way <= farthest(text); way += 4)
        for (const angle of open) {
          const moved = { ...fit, dx: x + way * Math.cos(angle), dy: y + way * Math.sin(angle) }
          const box = boxWith(text, moved)
          if (lines.some(line => line.halves(box))) open.delete(angle)
          else if (isApart(moved) && hidesNothing(moved)) return moved
        }
    }
    return undefined
  }
}
