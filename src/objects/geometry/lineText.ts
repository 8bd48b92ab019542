import { formatFixed3 } from '../../kernel/base/numbers'

/** Nobody can see that a line passes a place by so little, in pixels. */
const unseen = 0.05

/**
 * Places joined by a line, as the page reads them. Those that lie on the way from one to another are
 * left out: that is the greater part of most curves, and a browser takes its time over each.
 */
export function lineText(
  xs: ArrayLike<number>,
  ys: ArrayLike<number>,
  first = 0,
  count = xs.length,
): string {
  const place = (k: number) => `${formatFixed3(xs[k])},${formatFixed3(ys[k])} `
  const last = first + count - 1
  let text = count > 0 ? place(first) : ''
  // The place written last. All after it can be seen from there between two directions.
  let from = first
  let [leftX, leftY, rightX, rightY] = [0, 0, 0, 0]
  let reached = 0
  for (let k = first + 1; k <= last; k++) {
    const x = xs[k] - xs[from]
    const y = ys[k] - ys[from]
    const distance = Math.sqrt(x * x + y * y)
    const isBetween = distance >= reached && leftX * y >= leftY * x && x * rightY >= y * rightX
    if (reached > 0 && !isBetween) {
      from = --k
      text += place(from)
      reached = 0
    } else if (distance > unseen) {
      const part = unseen / distance
      if (reached === 0 || leftX * (y - x * part) > leftY * (x + y * part)) {
        leftX = x + y * part
        leftY = y - x * part
      }
      if (reached === 0 || (x - y * part) * rightY > (y + x * part) * rightX) {
        rightX = x - y * part
        rightY = y + x * part
      }
      reached = distance
    }
  }
  return count > 1 ? text + place(last) : text
}
