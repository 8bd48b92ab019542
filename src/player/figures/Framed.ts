import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CMesureX } from '../../calculation/objects/measures'
import { StrokeStyle } from '../../kernel/base/colors'
import { colours, handle, hidden } from '../../objects/Builder'
import { CLieuParVariable } from '../../objects/display/loci'
import type { CRepere } from '../../objects/geometry/frame'
import { CDroiteAB } from '../../objects/geometry/lines'
import type { CPt } from '../../objects/geometry/points'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { Page } from './Page'

/** Where the numbers of each axis stand. */
const beside = {
  x: { decY: 13 },
  y: { alignementHorizontal: CAffLiePt.alignHorRight, decX: -8 },
}

export type Axis = keyof typeof beside

/**
 * Base of the pages with a frame whose axes are numbered from `xmin` to `xmax` and from `ymin` to
 * `ymax`, in steps that leave the numbers room.
 */
export abstract class Framed extends Page {
  abstract readonly rep: CRepere
  /** Runs from mark to mark of each axis. */
  protected mark!: CVariableBornee
  private sample!: CVariableBornee
  /** Samples of a curve after its first one. */
  protected readonly samples: number

  constructor(samples: number) {
    super('radian')
    this.samples = samples
  }

  /**
   * The formula of a round number, 1, 2 or 5 with zeros, that is no less than another one. Its steps are
   * named after what it is for: functions would be offered wherever one is chosen.
   */
  nice(name: string, least: string): string {
    const [x, power] = [`${name}'`, `${name}"`]
    this.calculation(x, least)
    this.calculation(power, `10^intgr(ln(${x})/ln(10)+0.000001)`)
    const upTo = (times: number) => `${x}<=${times}*${power}`
    return `${power}*si(${upTo(1.001)},1,si(${upTo(2)},2,si(${upTo(5)},5,10)))`
  }

  /** To be called when the frame and the ends of the axes are there. */
  protected prepare(parts: Readonly<Record<Axis, number>>): void {
    // Far from the origin the numbers are long: each digit that all of them share takes room.
    const shared = 'max(1,ln(max(abs(xmin),abs(xmax))/(xmax-xmin))/ln(10))'
    this.calculation('dx', this.nice('dx', `(xmax-xmin)/${parts.x}*${shared}`))
    this.calculation('dy', this.nice('dy', `(ymax-ymin)/${parts.y}`))
    // Rounded up, the steps are no more than the parts.
    this.mark = this.running('mark', 0, Math.max(parts.x, parts.y))
  }

  /** A number that runs between two others along each curve that is drawn with `run`. */
  span(name: string, from: string, to: string): void {
    this.sample = this.running('sample', 0, this.samples)
    this.calculation(name, `${from}+(${to}-${from})*sample/${this.samples}`)
  }

  /** The point at a coordinate along an axis. */
  protected along(axis: Axis, value: string, across = '0'): CPt {
    const { rep } = this
    return axis === 'x' ? this.at(rep, value, across) : this.at(rep, across, value)
  }

  /** Numbers along an axis where a test of `xmark` or `ymark` lets them; gives the place of each. */
  protected numbers(axis: Axis, test: string, across = '0'): CPt {
    const [least, step, value] = [`${axis}min`, `d${axis}`, `${axis}mark`]
    const number = this.calculation(value, `(mark-intgr(-${least}/${step}+0.000001))*${step}`)
    const place = this.along(axis, `${value}/(${test})`, across)
    this.values(this.mark, number, place, beside[axis])
    return place
  }

  /** The curve of a function from one side of the frame to the other. */
  curve(name: string, couleur = colours.first, width = 2): void {
    this.run('xs', `${name}(xs)`, couleur, width)
  }

  /** What a point draws while the number of `span` runs. */
  run(x: string, y: string, couleur = colours.first, width = 2): CLieuParVariable {
    return this.add(CLieuParVariable, {
      pointATracer: this.at(this.rep, x, y),
      variableGeneratrice: this.sample,
      couleur,
      nombreDePoints: this.samples + 1,
      style: this.style(StrokeStyle.styleTraitContinu, width),
    })
  }

  /**
   * A point to be dragged along the first axis; `name` becomes its abscissa, which stays when the frame
   * is stretched.
   */
  onAxis(name: string, abscisse: number): CPt {
    const [a, b] = ['0', '1'].map(x => this.along('x', x))
    const pointMesure = this.onLine(this.add(CDroiteAB, { a, b, ...hidden }), abscisse, handle)
    this.add(CMesureX, { repereAssocie: this.rep, pointMesure, nomCalcul: name })
    return pointMesure
  }

  /** Dashed lines from a point of the frame to its axes. */
  drop(x: string, y: string, couleur = colours.soft): CPt {
    const point = this.at(this.rep, x, y, { couleur })
    for (const foot of [this.along('x', x), this.along('y', y)])
      this.line(foot, point, couleur, StrokeStyle.styleTraitPointille)
    return point
  }
}
