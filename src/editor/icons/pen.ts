/** Enough for a grid of 24. */
export const round = (value: number) => Math.round(value * 100) / 100

const polar = (cx: number, cy: number, radius: number, degrees: number) => {
  const angle = (degrees * Math.PI) / 180
  return `${round(cx + radius * Math.cos(angle))} ${round(cy - radius * Math.sin(angle))}`
}

/** Angles are those of a figure: in degrees, anticlockwise from the right. */
export function arc(cx: number, cy: number, radius: number, from: number, to: number): string {
  const flags = `${Math.abs(to - from) > 180 ? 1 : 0} ${to > from ? 0 : 1}`
  const [start, end] = [from, to].map(degrees => polar(cx, cy, radius, degrees))
  return `M${start}A${radius} ${radius} 0 ${flags} ${end}`
}

export const circle = (cx: number, cy: number, radius: number) =>
  `${arc(cx, cy, radius, 0, 180)}A${radius} ${radius} 0 0 0 ${polar(cx, cy, radius, 0)}Z`

/** The head of an arrow that points to a place, in a direction. */
export const head = (x: number, y: number, degrees: number, size = 5) =>
  `M${polar(x, y, size, degrees + 143)}L${x} ${y}L${polar(x, y, size, degrees - 143)}`

export const arrow = (x1: number, y1: number, x2: number, y2: number, size?: number) =>
  `M${x1} ${y1}L${x2} ${y2}${head(x2, y2, (Math.atan2(y1 - y2, x2 - x1) * 180) / Math.PI, size)}`

/** An arrow round a centre. */
export function turn(
  cx: number,
  cy: number,
  radius: number,
  from: number,
  to: number,
  size?: number,
): string {
  const [x, y] = polar(cx, cy, radius, to).split(' ').map(Number)
  // The head follows the arc, which bends away from its last direction.
  const bend = (to > from ? 1 : -1) * (90 - 100 / radius)
  return arc(cx, cy, radius, from, to) + head(x, y, to + bend, size)
}

/** A key to be pressed, as wide as an icon. */
export const key = 'M6 2.5H18Q22 2.5 22 6.5V17.5Q22 21.5 18 21.5H6Q2 21.5 2 17.5V6.5Q2 2.5 6 2.5'
