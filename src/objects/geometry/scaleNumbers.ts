import { Rect, type WindowSize } from '../../kernel/base/values'
import type { CAffLiePt } from '../texts/CAffLiePt'

/** What a text says as a number, of a multiple of pi the factor; NaN if it is none. */
function numberIn({ isLatex, chaineLatex, chaineAAfficher }: CAffLiePt): number {
  const text = (isLatex ? chaineLatex : chaineAAfficher).replace(/\s/g, '').replace(/{,}|,/, '.')
  const parts = /^(-?)(?:\\d?frac\{)?([\d.]*)(\\pi)?(?:\}\{(\d+)\})?$/.exec(text)
  if (parts === null) return Number.NaN
  const [, sign, count, pi, below = 1] = parts
  return Number(sign + (count || (pi && 1))) / Number(below)
}

/** Texts that show numbers in equal steps along a line, and the step; null for others. */
function asScale(texts: readonly CAffLiePt[]) {
  const numbers = texts
    .map((text, k) => ({ text, k, value: numberIn(text), x: text.xNom, y: text.yNom }))
    .filter(({ text }) => text.existe && text.chaineAAfficher !== '')
  if (numbers.length < 2) return null
  const [first, last] = [numbers[0], numbers[numbers.length - 1]]
  const [dx, dy] = [last.x - first.x, last.y - first.y]
  const step = (last.value - first.value) / (last.k - first.k)
  const follows = ({ k, value, x, y }: typeof first) =>
    Math.abs(value - first.value - (k - first.k) * step) < Math.abs(step) / 100 &&
    Math.abs(dx * (y - first.y) - dy * (x - first.x)) <= Math.hypot(dx, dy)
  return numbers.every(follows) ? { numbers, step } : null
}

const overlap = (a: Rect, b: Rect, apart = 0) =>
  a.x < b.x + b.width + apart &&
  b.x < a.x + a.width + apart &&
  a.y < b.y + b.height + apart &&
  b.y < a.y + a.height + apart

/** The edge of a box is empty. */
const isWithin = ({ x, y, width, height }: Rect, { left, top, x: right, y: bottom }: WindowSize) =>
  Math.min(x - left, y - top, right - x - width, bottom - y - height) > -2

/** An axis has its numbers above, below or level with its marks, but not on them. */
function isBesideMark({ xNom, yNom, emprise: { x, y, width, height } }: CAffLiePt): boolean {
  const isLevel = yNom >= y && yNom <= y + height
  const isPlumb = xNom >= x && xNom <= x + width
  return isLevel !== isPlumb
}

/** What a number takes that is so many times as large, and as much farther from its mark, as names are. */
function boxOf({ xNom, yNom, emprise }: CAffLiePt, scale: number): Rect {
  const { x, y, width, height } = emprise
  const [left, top] = [xNom + scale * (x - xNom), yNom + scale * (y - yNom)]
  return new Rect(left, top, scale * width, scale * height)
}

/** Every 2nd, 5th or 10th and so on; of halves and quarters first whole numbers. */
function partsOf(step: number): readonly number[] {
  const one = [1, 2, 4].find(each => Number.isInteger(each * step)) ?? 1
  return [1, ...[1, 2, 5, 10, 20, 50, 100, 200, 500, 1000].map(each => one * each)]
}

/**
 * Of texts that are the numbers of an axis, those that can be read; null for others. No side of the window
 * cuts one. In a figure that is shown smaller than it was made they are larger. Where not all have room then,
 * only some stay, as they are counted from 0, and none stands on what is `taken`.
 */
export function readable(
  texts: readonly CAffLiePt[],
  window: WindowSize,
  coefMult: number,
  taken: () => readonly Rect[],
): ReadonlySet<CAffLiePt> | null {
  for (const text of texts) text.fit = null
  const scale = asScale(texts)
  if (scale === null) return null
  const { numbers, step } = scale
  // Where they name places, such as houses, each one counts.
  if (!numbers.every(({ text }) => isBesideMark(text))) return null
  const whole = numbers.filter(({ text }) => text.hasg(false) && isWithin(text.emprise, window))
  const digit = (coefMult * texts[0].taillePolice) / 2
  for (let k = coefMult; k > 1; k /= 1.1)
    for (const each of partsOf(step)) {
      const some = whole
        .filter(({ value }) => Math.floor(value / step + 0.01) % each === 0)
        .map(({ text }) => ({ text, box: boxOf(text, k) }))
      const inside = some.filter(({ box }) => isWithin(box, window))
      const areApart = inside.every(
        ({ box }, i) => i === 0 || !overlap(box, inside[i - 1].box, digit),
      )
      // The first and the last one can be too near to the end of the axis.
      if (inside.length < Math.max(2, some.length - 2) || !areApart) continue
      const names = taken()
      const free = inside.filter(({ box }) => !names.some(name => overlap(box, name)))
      for (const { text } of free) {
        const [dx, dy] = [(k - 1) * text.decX, (k - 1) * text.decY]
        text.fit = { scale: k, width: Number.POSITIVE_INFINITY, dx, dy }
      }
      return new Set(free.map(({ text }) => text))
    }
  return new Set(whole.map(({ text }) => text))
}
