/*
 * Holds colours and line styles in the forms that drawings, page fields and streams need.
 * RgbaColor checks its values once and builds its CSS text from them, so what colorFromString
 * parses passes the same checks as direct construction. StrokeStyle keeps a pattern code, a width
 * and the dash text derived from the code. Both of its stream readers end in one private setter,
 * which renews that text.
 */
import type { CListeObjets } from '../model/CListeObjets'
import type { BinaryInputStream, BinaryOutputStream } from './stream'

/**
 * Values out of range are not clamped: 300 gives 0, not 255. Fractions and non-numbers give 0 too.
 */
const component = (value: number) =>
  Number.isInteger(value) && value >= 0 && value <= 255 ? value : 0

/** A colour with its opacity; never changed once made. */
export class RgbaColor {
  readonly red: number
  readonly green: number
  readonly blue: number
  readonly opacity: number
  /** As CSS text: every drawing asks for it. */
  private readonly css: string

  constructor(red: number, green: number, blue: number, opacity = 1) {
    this.red = component(red)
    this.green = component(green)
    this.blue = component(blue)
    // The typeof test turns away numeric strings, which would pass the comparisons; NaN fails them
    // and also gives 1.
    this.opacity = typeof opacity === 'number' && opacity >= 0 && opacity <= 1 ? opacity : 1
    // Uses the checked fields, so it has to come after them.
    this.css = `rgba(${this.red},${this.green},${this.blue},${this.opacity})`
  }

  /**
   * These are made while the class is being defined, so `component` must stand above it.
   */
  static readonly black = new RgbaColor(0, 0, 0)
  static readonly blue = new RgbaColor(0, 0, 255)
  static readonly red = new RgbaColor(255, 0, 0)
  static readonly green = new RgbaColor(0, 128, 0)
  static readonly white = new RgbaColor(255, 255, 255)
  static readonly yellow = new RgbaColor(255, 255, 0)
  static readonly gray = new RgbaColor(128, 128, 128)
  static readonly maroon = new RgbaColor(128, 0, 0)
  static readonly purple = new RgbaColor(128, 0, 128)
  static readonly fuchsia = new RgbaColor(255, 0, 255)
  static readonly aqua = new RgbaColor(0, 255, 255)
  static readonly lime = new RgbaColor(0, 255, 0)
  static readonly silver = new RgbaColor(192, 192, 192)
  static readonly navy = new RgbaColor(0, 0, 128)
  static readonly olive = new RgbaColor(128, 128, 0)
  static readonly teal = new RgbaColor(0, 128, 128)

  /** CSS text, without blanks. */
  rgb(): string {
    return this.css
  }

  /**
   * colorFromString can read this text back, and then takes the opacity from its own argument.
   */
  rgbWithoutOpacity(): string {
    return `rgba(${this.red},${this.green},${this.blue})`
  }

  /** As colour fields of a page have it. */
  hex(): string {
    // Padding keeps two digits for each component: 1, 2, 255 gives #0102ff. The opacity is lost.
    const parts = [this.red, this.green, this.blue]
    return `#${parts.map(part => part.toString(16).padStart(2, '0')).join('')}`
  }

  isWhite(): boolean {
    return this.red === 255 && this.green === 255 && this.blue === 255
  }

  static colorWithOpacity(color: RgbaColor, opacity = 1): RgbaColor {
    return new RgbaColor(color.red, color.green, color.blue, opacity)
  }
}

const { black, white, blue, red, green, yellow, gray } = RgbaColor
const { maroon, purple, fuchsia, aqua, lime, navy, olive, teal } = RgbaColor
/**
 * A Map finds no inherited members for texts such as "constructor". Keys must be lower case, since
 * lookups use the lowered text.
 */
const named = new Map(
  Object.entries({
    black,
    white,
    blue,
    red,
    green,
    yellow,
    gray,
    grey: gray,
    maroon,
    purple,
    fuchsia,
    magenta: fuchsia,
    aqua,
    cyan: aqua,
    lime,
    navy,
    olive,
    teal,
  }),
)

/**
 * Second names count as well, so gray and grey are both listed.
 */
export const colorNames: readonly string[] = [...named.keys()]

/** A colour from its name or CSS text; black, with a warning, for what is none. */
export function colorFromString(text: string, opacity = 1): RgbaColor {
  // No warning here, and `opacity` is not applied: the shared black is returned.
  if (typeof text !== 'string' || text === '') return black
  const lowered = text.toLowerCase()
  // Stays at opacity 0 whatever the caller passes.
  if (lowered === 'transparent') return RgbaColor.colorWithOpacity(white, 0)
  const known = named.get(lowered)
  if (known !== undefined) return RgbaColor.colorWithOpacity(known, opacity)
  // Opacity digits are accepted but not captured, so the argument decides. Group 1 holds six
  // digits, or group 2 holds three.
  const hex = /^#(?:([\da-f]{6})(?:[\da-f]{2})?|([\da-f]{3})[\da-f]?)$/.exec(lowered)
  if (hex !== null) {
    // Short forms double each digit: #0f8 becomes 00ff88, which is 0, 255, 136.
    const digits = hex[1] ?? hex[2].replace(/./g, '$&$&')
    const at = (i: number) => Number.parseInt(digits.slice(i, i + 2), 16)
    return new RgbaColor(at(0), at(2), at(4), opacity)
  }
  // A fourth value prevails over the argument. One like 1.2.3 matches but converts to NaN, which
  // the constructor turns into 1. Percentages and fractional components don't match and end in
  // black.
  const rgb = /^rgba?\( *(\d+) *, *(\d+) *, *(\d+) *(?:, *([\d.]+) *)?\)$/.exec(lowered)
  if (rgb !== null)
    return new RgbaColor(+rgb[1], +rgb[2], +rgb[3], rgb[4] === undefined ? opacity : +rgb[4])
  console.warn(`Couleur "${lowered}" inconnue => black`)
  return black
}

/** Dash arrays and protocol texts by pattern code. */
const patterns: readonly { readonly dash: readonly number[]; readonly text: string }[] = [
  { dash: [], text: '-' },
  { dash: [3, 3], text: '.' },
  { dash: [10, 10], text: '--' },
  { dash: [10, 3, 3, 3, 3, 3], text: '-..' },
  { dash: [10, 3, 3, 3, 3, 3, 3, 3], text: '-...' },
  { dash: [10, 3, 5, 3], text: '-- -' },
]

/** Pattern and width of the single codes that streams held before version 15. */
const legacyStyles: readonly (readonly [number, number])[] = [
  [0, 1],
  [1, 1],
  [0, 2],
  [2, 1],
  [3, 1],
  [0, 3],
  [1, 2],
]

/** Dash pattern and width of a line; never changed once its owner is drawn. */
export class StrokeStyle {
  /**
   * These codes are indices into `patterns` and are written to streams, so a code in use must keep
   * its number.
   */
  static readonly styleTraitContinu = 0
  static readonly styleTraitPointille = 1
  static readonly styleTraitTrait = 2
  static readonly styleTraitPointPoint = 3
  static readonly styleTraitPointPointPoint = 4
  static readonly styleTraitTraitLongTrait = 5

  liste: CListeObjets
  /**
   * Assigning this alone leaves `stroke` with the old pattern.
   */
  style: number
  strokeWidth: number
  /** The pattern as a dash array of the page. */
  stroke = ''

  constructor(list: CListeObjets, style = 0, width = 1) {
    this.liste = list
    this.style = style
    this.strokeWidth = width
    this.stroke = this.getStroke()
  }

  static stfp(list: CListeObjets): StrokeStyle {
    return new StrokeStyle(list, StrokeStyle.styleTraitPointille, 1)
  }

  static stfc(list: CListeObjets): StrokeStyle {
    return new StrokeStyle(list, StrokeStyle.styleTraitContinu, 1)
  }

  static stfc2(list: CListeObjets): StrokeStyle {
    return new StrokeStyle(list, StrokeStyle.styleTraitContinu, 2)
  }

  getStroke(): string {
    return this.getStrokeByCoef(1)
  }

  /** The dash array of a drawing that is `scale` times larger. */
  getStrokeByCoef(scale: number): string {
    // An unknown code gives an empty text, as a continuous line does. Code 1 at scale 2 gives "6
    // 6".
    return (patterns[this.style]?.dash ?? []).map(length => length * scale).join(' ')
  }

  getStrokeString(): string {
    return patterns[this.style]?.text ?? ''
  }

  getClone(list = this.liste): StrokeStyle {
    return new StrokeStyle(list, this.style, this.strokeWidth)
  }

  /**
   * The dash text is worked out from `style`, so it is renewed after the assignment.
   */
  private set(style: number, width: number): void {
    this.style = style
    this.strokeWidth = width
    this.stroke = this.getStroke()
  }

  read(stream: BinaryInputStream, list: CListeObjets): void {
    this.liste = list
    // Pattern first, then width, as `write` puts them.
    const style = stream.readByte()
    // A stored width of 0 is taken as 1.
    this.set(style, stream.readByte() || 1)
  }

  write(stream: BinaryOutputStream): void {
    stream.writeByte(this.style)
    stream.writeByte(this.strokeWidth)
  }

  /** The one code of streams before version 15, a byte in lines and an int in macros. */
  readOld(stream: BinaryInputStream, list: CListeObjets, asByte: boolean): void {
    this.liste = list
    // The caller must know the size: a wrong one would shift all later reads of the stream.
    const code = asByte ? stream.readByte() : stream.readInt()
    // Old codes are not pattern codes: 2 means a continuous line of width 2, and 6 means pattern 1
    // with width 2. Codes without an entry become a continuous line of width 1.
    this.set(...(legacyStyles[code] ?? legacyStyles[0]))
  }
}
