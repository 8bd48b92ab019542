/*
 * Computes with complex numbers for the evaluation of formulas, and writes them as text. Sine,
 * cosine, tangent and the hyperbolic functions are all put together from `exponential`, whose
 * results go through two numbers shared by the whole module. General powers go through the
 * logarithm, whole ones through repeated squaring. The angle unit concerns the imaginary part of
 * an exponent and of a logarithm.
 */
import { uniteDegre } from '../../kernel/base/constants'
import { complexDivide, formatNumber, isNearZero13 } from '../../kernel/base/numbers'
import { cosinus, sinus } from './trigonometry'

interface Complex {
  readonly x: number
  readonly y: number
}

interface Target {
  x: number
  y: number
}

/**
 * The value of complex evaluations. Results are written into a number that the caller owns, which
 * may be one of the operands, so that evaluating a formula creates no objects.
 */
export class ComplexNumber {
  x: number
  y: number

  constructor(x = 0, y = 0) {
    this.x = x
    this.y = y
  }

  set(x: number, y: number): void {
    this.x = x
    this.y = y
  }

  isNanOrInfinite(): boolean {
    return !Number.isFinite(this.x) || !Number.isFinite(this.y)
  }

  module(): number {
    return Math.sqrt(this.moduleCarre())
  }

  moduleCarre(): number {
    return this.x * this.x + this.y * this.y
  }

  /** In (-π, π], or the same in degrees; that of 0 is -π/2. */
  argument(unit: number): number {
    const { x, y } = this
    let angle: number
    // The imaginary axis is taken apart, as 0/0 would make the angle of 0 NaN.
    if (x === 0) angle = y > 0 ? Math.PI / 2 : -Math.PI / 2
    else if (x > 0) angle = Math.atan(y / x)
    else angle = y >= 0 ? Math.atan(y / x) + Math.PI : Math.atan(y / x) - Math.PI
    // Without this, a rounding error in `y` would make the angle of a negative number jump from π
    // to -π.
    if (isNearZero13(angle + Math.PI)) angle = Math.PI
    return unit === uniteDegre ? (angle * 180) / Math.PI : angle
  }

  sommeComp(b: Complex, out: Target): void {
    out.x = this.x + b.x
    out.y = this.y + b.y
  }

  differenceComp(b: Complex, out: Target): void {
    out.x = this.x - b.x
    out.y = this.y - b.y
  }

  produitComp(b: Complex, out: Target): void {
    // Held back until `out.y` is known, since `out` may be this number or `b`.
    const x = this.x * b.x - this.y * b.y
    out.y = this.x * b.y + b.x * this.y
    out.x = x
  }

  inverseComp(out: Target): void {
    const m = this.moduleCarre()
    const { x, y } = this
    out.x = m === 0 ? Number.NaN : x / m
    out.y = m === 0 ? Number.NaN : -y / m
  }

  expComp(unit: number, out: Target): void {
    exponential(this.x, this.y, unit, out)
  }

  lnComp(unit: number, out: Target): void {
    // Has to be read before `out.x` is written, which may be this number's own `x`.
    const angle = this.argument(unit)
    out.x = Math.log(this.module())
    out.y = angle
  }

  sinComp(unit: number, out: Target): void {
    const { x, y } = this
    // With z this number, `one` is e^(iz) and `two` is e^(-iz). Their difference is divided by 2i,
    // which swaps the parts and changes one sign.
    exponential(-y, x, unit, one)
    exponential(y, -x, unit, two)
    out.x = (one.y - two.y) / 2
    out.y = -(one.x - two.x) / 2
  }

  cosComp(unit: number, out: Target): void {
    const { x, y } = this
    exponential(-y, x, unit, one)
    exponential(y, -x, unit, two)
    out.x = (one.x + two.x) / 2
    out.y = (one.y + two.y) / 2
  }

  tanComp(unit: number, out: Target): void {
    // Here `one` is e^(2iz), and the tangent is (one - 1) / (i (one + 1)); the division by i comes
    // last.
    exponential(-2 * this.y, 2 * this.x, unit, one)
    complexDivide({ x: one.x - 1, y: one.y }, { x: one.x + 1, y: one.y }, two)
    out.x = two.y
    out.y = -two.x
  }

  shComp(unit: number, out: Target): void {
    this.hyperbolic(unit)
    out.x = (one.x - two.x) / 2
    out.y = (one.y - two.y) / 2
  }

  chComp(unit: number, out: Target): void {
    this.hyperbolic(unit)
    out.x = (one.x + two.x) / 2
    out.y = (one.y + two.y) / 2
  }

  thComp(unit: number, out: Target): void {
    this.hyperbolic(unit)
    const difference = { x: one.x - two.x, y: one.y - two.y }
    complexDivide(difference, { x: one.x + two.x, y: one.y + two.y }, out)
  }

  /** The exponentials of this number and of its opposite. */
  private hyperbolic(unit: number): void {
    exponential(this.x, this.y, unit, one)
    exponential(-this.x, -this.y, unit, two)
  }

  /** The number to any power, in radians whatever the figure's unit. */
  puisComp(power: Complex, out: Target): void {
    const ln = new ComplexNumber()
    this.lnComp(0, ln)
    // z^p is e^(p ln z): for i² the logarithm iπ/2 becomes iπ, which gives -1.
    ln.produitComp(power, ln)
    ln.expComp(0, out)
  }

  /** The number to a whole power from 1 to 255, by repeated squaring. */
  puisCompExpEnt(n: number, out: Target): void {
    let { x: bx, y: by } = this
    let x = 1
    let y = 0
    // The result times the base to the power `left` stays the number to the power n. For n = 13,
    // binary 1101, the powers 1, 4 and 8 are multiplied.
    for (let left = n; left > 0; left >>= 1) {
      if (left & 1) [x, y] = [x * bx - y * by, x * by + y * bx]
      ;[bx, by] = [bx * bx - by * by, 2 * bx * by]
    }
    out.x = x
    out.y = y
  }

  /** All digits, without blanks: 3-2i. */
  toString(): string {
    const { x, y } = this
    return y === 0 ? `${x}` : `${x}${y > 0 ? '+' : ''}${y}i`
  }

  /** For the user, with at most `decimals` decimals: 3 - 2 i. */
  chaineValeurComplexe(decimals: number): string {
    const x = formatNumber(this.x, decimals)
    const y = formatNumber(this.y, decimals)
    // The formatted texts are compared, not the numbers, so that a part that rounds to 0
    // disappears.
    if (y === '0') return x
    if (x === '0') {
      if (y === '- 1') return '- i'
      return y === '1' ? ' i' : `${y} i`
    }
    const [sign, digits] = y.startsWith('- ') ? ['-', y.slice(2)] : ['+', y]
    return `${x} ${sign} ${digits === '1' ? 'i' : `${digits} i`}`
  }
}

/**
 * Each function fills these before it reads them, and nothing may be kept in them from one call to
 * the next.
 */
const one = { x: 0, y: 0 }
const two = { x: 0, y: 0 }

function exponential(x: number, y: number, unit: number, out: Target): void {
  const angle = unit === uniteDegre ? (y * Math.PI) / 180 : y
  const modulus = Math.exp(x)
  out.x = modulus * cosinus(angle)
  out.y = modulus * sinus(angle)
}
