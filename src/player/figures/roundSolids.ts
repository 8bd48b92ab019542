import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { type RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { centred, colours, flatAngle, rightAngle } from '../../objects/Builder'
import { CLieuParVariable } from '../../objects/display/loci'
import {
  CSurfaceDeuxLieux,
  CSurfaceLieu,
  CSurfaceLieuDeuxPoints,
} from '../../objects/display/locusSurfaces'
import { dot, glass, Space } from './Space'

interface Arc {
  /** Height and radius. */
  readonly z: string
  readonly r: string
  /** How far it can be seen to both sides of what is nearest to the reader. */
  readonly half?: string
}

/** A round solid about a vertical axis: its radius and height can be changed. */
class Round extends Space {
  private readonly t: CVariableBornee

  constructor() {
    super()
    this.slider('r', [0.5, 3, 0.1], 2.2, [24, 30, 100])
    this.slider('h', [0.5, 5, 0.1], 4, [24, 58, 100])
    this.t = this.running('t', -100, 100)
  }

  /** The part of a circle that can be seen. */
  arc({ z, r, half = flatAngle }: Arc, couleur = colours.ink): CLieuParVariable {
    return this.run({ z, r, half }, '', this.style(StrokeStyle.styleTraitContinu, 2), couleur)
  }

  /** The other part of it. */
  hiddenArc({ z, r, half = flatAngle }: Arc, couleur = colours.ink): void {
    const rest = { z, r, half: `(${flatAngle}-${half})/(${half}<${flatAngle})` }
    this.run(rest, `${flatAngle}+`, this.style(StrokeStyle.styleTraitPointille), couleur)
  }

  /** Angles count from what is nearest to the reader, whichever way the solid is turned. */
  private run(
    { z, r, half }: Arc,
    middle: string,
    style: StrokeStyle,
    couleur: RgbaColor,
  ): CLieuParVariable {
    const angle = `${middle}t*(${half})/100`
    const height = `${z}*cφ-${r}*cos(${angle})*sφ`
    const pointATracer = this.at(this.rep, `${r}*sin(${angle})`, height)
    return this.add(CLieuParVariable, {
      pointATracer,
      variableGeneratrice: this.t,
      nombreDePoints: 101,
      couleur,
      style,
    })
  }

  /** The fill of a circle. */
  disc(arc: Arc, couleur: RgbaColor): void {
    const bord = this.arc(arc)
    bord.cache()
    this.add(CSurfaceLieu, { bord, couleur })
  }

  volume(shown: string, formula: string): void {
    this.calculation('V', formula)
    this.text(this.pin(24, 80), `#IV#N = ${shown} ≈ #Val(V,2)`)
  }

  /** The axis from its top to its bottom: heights, and names for the points there. */
  axis(ends: readonly (readonly [string, string])[]): void {
    const points = ends.map(([nom, z], k) => {
      const point = this.project(['0', '0', z], { nom, ...dot })
      // Seen from the side, circles are lines: there it stands beyond them. From above, the points
      // come together: there each has a side.
      const beyond = `0.4*(r*abs(sin(φ))<0.3)*((${z}>0)-(${z}<0))`
      const distance = z === '0' ? 0.5 : 0.34
      const [across, down] = [
        [distance, 0],
        [-0.34, 0],
        [0, 0.42],
      ][k]
      const isClose = `(h*cos(φ)<${0.45 * (ends.length - 1)})`
      const place = [`si(${isClose},${across},${distance})`, `${beyond}-${down}*${isClose}`]
      this.text(this.at(this.rep, place[0], `v(0,0,${z})+${place[1]}`), nom, centred)
      return point
    })
    this.dashed(points[0], points[points.length - 1], colours.first)
  }

  /**
   * A cone with its apex and its base at two heights. Its outline touches the base where the direction
   * `c` says, and there is none while the reader looks at the apex from within; something else may hide a
   * part of the base then.
   */
  cone(apex: string, base: string, name: string, within = flatAngle): void {
    const [c, d, e] = [...'cde'].map(letter => letter + name)
    const isBase = `φ*(${apex}-(${base}))<0`
    this.calculation(c, `r*tan(φ)/(${apex}-(${base}))`)
    this.calculation(d, `arccos(-${c})`)
    this.calculation(e, `si(${isBase},${flatAngle},si(${c}>=1,${within},${d}))`)
    const circle = { z: base, r: 'r' }
    this.hiddenArc({ ...circle, half: e })
    this.disc({ ...circle, half: `${flatAngle}/(${isBase}|${c}>=1)` }, glass[0])
    const bord = this.arc({ ...circle, half: d })
    bord.cache()
    const tip = this.project(['0', '0', apex])
    this.add(CSurfaceLieuDeuxPoints, { bord, point1: tip, point2: tip, couleur: glass[1] })
    this.arc({ ...circle, half: e })
    for (const sign of ['+', '-']) {
      const angle = `θ${sign}${d}`
      const foot = this.project([`r*cos(${angle})`, `r*sin(${angle})`, base])
      this.line(tip, foot, colours.ink, 0, 2)
    }
  }
}

export const roundSolids = {
  cyl() {
    const s = new Round()
    s.volume('π#Ir#N²#Ih#N', 'pi*r^2*h')
    s.axis([
      ["O'", 'h/2'],
      ['O', '-h/2'],
    ])
    // The lid or the bottom can be seen, and the near half of the other one.
    s.calculation('z1', 'si(φ>=0,h/2,-h/2)')
    const [lid, bottom] = [
      { z: 'z1', r: 'r' },
      { z: '-z1', r: 'r', half: rightAngle },
    ]
    s.hiddenArc(bottom)
    s.disc(lid, glass[0])
    s.arc(lid)
    const bord = s.arc(bottom)
    const deuxiemeLieu = s.arc({ ...lid, half: rightAngle })
    deuxiemeLieu.cache()
    s.add(CSurfaceDeuxLieux, { bord, deuxiemeLieu, couleur: glass[1] })
    for (const sign of ['+', '-']) {
      const [low, high] = ['-h/2', 'h/2'].map(z =>
        s.project([`r*cos(θ${sign}${rightAngle})`, `r*sin(θ${sign}${rightAngle})`, z]),
      )
      s.line(low, high, colours.ink, 0, 2)
    }
    return s
  },

  coneSimp() {
    const s = new Round()
    s.volume('π#Ir#N²#Ih#N/3', 'pi*r^2*h/3')
    s.axis([
      ['S', 'h/2'],
      ['O', '-h/2'],
    ])
    s.cone('h/2', '-h/2', '1')
    return s
  },

  coneDb() {
    const s = new Round()
    s.slider('z', [-2.5, 2.5, 0.1], 1.2, [24, 86, 100])
    s.axis([
      ["O'", 'h/2'],
      ['S', '0'],
      ['O', '-h/2'],
    ])
    // Seen steeply, the near cone covers a part of every circle of the other one, `q` times as large.
    s.calculation('c', '2*r*tan(abs(φ))/h')
    s.fonction('far', 'arccos(max(-1,min(1,((1-q)*c^2-q-1)/(2*q*c))))', 'q')
    s.cone('0', '-h/2', '1', 'far(1)')
    s.cone('0', 'h/2', '2', 'far(1)')
    // A level plane cuts the cones in a circle, as far as they go.
    s.calculation('q', '2*abs(z)/h/(abs(z)<=h/2)')
    s.calculation('e', 'si(z*φ>0,si(c<1,arccos(c),0),si(c<1,arccos(-c),far(q)))')
    const cut = { z: 'z', r: 'q*r' }
    s.disc(cut, glass[2])
    s.hiddenArc({ ...cut, half: 'e' }, colours.second)
    s.arc({ ...cut, half: 'e/(e>0)' }, colours.second)
    return s
  },
}
