import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { StrokeStyle } from '../../kernel/base/colors'
import { CLieuParVariable } from '../../objects/display/loci'
import {
  CSurfaceDeuxLieux,
  CSurfaceLieu,
  CSurfaceLieuDeuxPoints,
} from '../../objects/display/locusSurfaces'
import { centred } from './Builder'
import { colours } from './Page'
import { dot, glass, Space } from './Space'

interface Arc {
  /** Height and radius. */
  readonly z: string
  readonly r: string
  /** How far it goes to both sides of what is nearest to the reader, in degrees. */
  readonly half?: string
  readonly dashed?: boolean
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

  arc({ z, r, half = '180', dashed = false }: Arc, couleur = colours.ink): CLieuParVariable {
    const angle = `θ+t*(${half})/100`
    const pointATracer = this.project([`${r}*cos(${angle})`, `${r}*sin(${angle})`, z])
    const { styleTraitPointille, styleTraitContinu } = StrokeStyle
    return this.add(CLieuParVariable, {
      ...{ pointATracer, variableGeneratrice: this.t, nombreDePoints: 101, couleur },
      style: dashed ? this.style(styleTraitPointille) : this.style(styleTraitContinu, 2),
    })
  }

  volume(shown: string, formula: string): void {
    this.calculation('V', formula)
    this.text(this.pin(24, 80), `#IV#N = ${shown} ≈ #Val(V,2)`)
  }

  /** The axis between two heights, with names for its ends. */
  axis(ends: readonly (readonly [string, string])[]): void {
    const points = ends.map(([nom, z]) => {
      const point = this.project(['0', '0', z], { nom, ...dot })
      this.text(point, nom, { ...centred, decX: 12 })
      return point
    })
    this.dashed(points[0], points[points.length - 1], colours.first)
  }

  /**
   * A cone with its apex and its base at two heights. Its outline touches the base where the direction
   * `c` says, and there is none while the reader looks at the apex from within.
   */
  cone(apex: string, base: string, name: string): void {
    const [c, d, e] = [...'cde'].map(letter => letter + name)
    this.calculation(c, `r*tan(φ)/(${apex}-(${base}))`)
    this.calculation(d, `arccos(-${c})`)
    this.calculation(e, `si(φ*(${apex}-(${base}))<0|${c}>=1,180,${d})`)
    const arc = { z: base, r: 'r' }
    this.arc({ ...arc, dashed: true })
    const [disc, side] = [`180/(${e}=180)`, d].map(half => this.arc({ ...arc, half }))
    this.add(CSurfaceLieu, { bord: disc, couleur: glass[0] })
    const tip = this.project(['0', '0', apex])
    const ends = { point1: tip, point2: tip }
    this.add(CSurfaceLieuDeuxPoints, { bord: side, ...ends, couleur: glass[1] })
    side.cache()
    this.arc({ ...arc, half: e })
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
    s.arc({ z: '-z1', r: 'r', dashed: true })
    s.add(CSurfaceLieu, { bord: s.arc({ z: 'z1', r: 'r' }), couleur: glass[0] })
    const bord = s.arc({ z: '-z1', r: 'r', half: '90' })
    const deuxiemeLieu = s.arc({ z: 'z1', r: 'r', half: '90' })
    s.add(CSurfaceDeuxLieux, { bord, deuxiemeLieu, couleur: glass[1] })
    for (const sign of ['+', '-']) {
      const [low, high] = ['-h/2', 'h/2'].map(z =>
        s.project([`r*cos(θ${sign}90)`, `r*sin(θ${sign}90)`, z]),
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
    s.cone('0', '-h/2', '1')
    s.cone('0', 'h/2', '2')
    // A level plane cuts the cones in a circle, as far as they go.
    const bord = s.arc({ z: 'z/(abs(z)<=h/2)', r: '2*r*abs(z)/h' }, colours.second)
    s.add(CSurfaceLieu, { bord, couleur: glass[2] })
    return s
  },
}
