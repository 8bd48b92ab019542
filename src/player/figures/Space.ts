import { CMesureX } from '../../calculation/objects/measures'
import { RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import {
  centred,
  colours,
  flatAngle,
  handle,
  hidden,
  type Look,
  rightAngle,
} from '../../objects/Builder'
import { CArcDeCercleDirect } from '../../objects/geometry/arcs'
import { CDroiteDirectionFixe } from '../../objects/geometry/derivedLines'
import { CRepere } from '../../objects/geometry/frame'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import type { CPt } from '../../objects/geometry/points'
import { Page } from './Page'

/** Coordinates as formulas. */
export type Place = readonly string[]

const middle = [385, 190] as const
const dial = 188
const unit = 36

/** The dials around a solid: where each lies, in degrees, and how far its handle is at first. */
const dials = {
  θ: { from: -142, to: -38, at: 0.5 },
  φ: { from: -25, to: 25, at: 0.61 },
}

/** A point of a solid, no larger than its edges. */
export const dot = { couleur: colours.ink, motif: PointMotifs.petitRond }

/** Fills of neighbouring faces. */
export const glass = [0.06, 0.11, 0.17, 0.23].map(tone =>
  RgbaColor.colorWithOpacity(colours.first, tone),
)

/**
 * A page with a solid in parallel projection. Handles on two dials around it turn it and tilt it; the
 * functions `u` and `v` give the place on the page of any point of space.
 */
export class Space extends Page {
  readonly rep: CRepere

  /** It is seen at first from an angle to the first axis, in degrees. */
  constructor(turn = -65, angles: 'degree' | 'radian' = 'degree') {
    super(angles)
    // Zooming changes how large the solid is between its dials.
    const o = this.pin(...middle)
    const level = { a: o, droiteHorizontale: true, longueurVecteur: unit, ...hidden }
    const i = this.onLine(this.add(CDroiteDirectionFixe, level), 1, hidden)
    this.rep = this.add(CRepere, { o, i, j: this.turned(i, o, rightAngle, hidden), ...hidden })
    this.dial('θ')
    this.calculation('θ', `${turn}*${flatAngle}/180-3.4*arctan(xθ/(-yθ))`)
    this.dial('φ')
    // Seen from the front and from above it is so exactly, not nearly.
    this.calculation("φ'", '3.6*arctan(yφ/xφ)/(2*arctan(1))')
    this.calculation('φ', "2*arctan(1)*si(abs(φ')<0.025|abs(φ')>0.94,intgr(φ'+0.5),φ')")
    // The first coordinate of the unit vector along another one.
    this.fonction('part', 'x/(sqrt(x^2+y^2)+0.000001)', 'x', 'y')
    // Loci ask for hundreds of places while it is turned: what they share is worked out once.
    for (const angle of 'θφ')
      for (const ratio of ['cos', 'sin']) this.calculation(ratio[0] + angle, `${ratio}(${angle})`)
    this.fonction('u', 'y*cθ-x*sθ', 'x', 'y')
    this.fonction('v', 'z*cφ-(x*cθ+y*sθ)*sφ', 'x', 'y', 'z')
  }

  private dial(name: keyof typeof dials): void {
    const { from, to, at: abscisse } = dials[name]
    const around = (degrees: number, distance = dial) => {
      const angle = (degrees * Math.PI) / 180
      return this.pin(
        middle[0] + distance * Math.cos(angle),
        middle[1] - distance * Math.sin(angle),
      )
    }
    const [a, pointFinArc] = [from, to].map(degrees => around(degrees))
    // Arrow heads tell that there is something to turn.
    for (const [end, on] of [
      [from, -1],
      [to, 1],
    ])
      this.filled(
        [around(end + 4 * on), around(end, dial - 6), around(end, dial + 6)],
        colours.faint,
      )
    const cercleLie = this.add(CArcDeCercleDirect, {
      o: this.rep.o,
      a,
      pointFinArc,
      couleur: colours.faint,
      style: this.style(StrokeStyle.styleTraitContinu, 3),
    })
    const handled = this.add(CPointLieCercle, {
      cercleLie,
      abscisse,
      nomMasque: true,
      ...handle,
    })
    this.coordinates(this.rep, handled, `x${name}`, `y${name}`)
  }

  /** The picture of a point of space. */
  project([x, y, z]: Place, look: Look = hidden): CPt {
    return this.at(this.rep, `u(${x},${y})`, `v(${x},${y},${z})`, look)
  }

  /** The same for a point to be named: formulas call its place on the page `uA` and `vA`. */
  corner(nom: string, at: Place, look: Look = hidden): CPt {
    const [x, y, z] = at
    this.calculation(`u${nom}`, `u(${x},${y})`)
    this.calculation(`v${nom}`, `v(${x},${y},${z})`)
    return this.at(this.rep, `u${nom}`, `v${nom}`, look)
  }

  dashed(point1: CPt, point2: CPt, couleur = colours.ink): void {
    this.line(point1, point2, couleur, StrokeStyle.styleTraitPointille)
  }
}

/** The ways in which a name can stand from its point. */
const ways = 20

/** Names corners, each where lines between corners leave it the most room; small letters are of axes. */
export function nameAll(
  s: Space,
  colourOf: Readonly<Record<string, RgbaColor>>,
  lines: readonly string[],
): void {
  const names = Object.keys(colourOf)
  // How far from its corner the middle of a name stands, however large the solid is.
  const pointMesure = s.pin(middle[0] + 16, middle[1])
  s.add(CMesureX, { repereAssocie: s.rep, pointMesure, nomCalcul: 'away' })
  s.table(
    'points',
    names.map(nom => [`u${nom}`, `v${nom}`]),
  )
  s.table(
    'lines',
    lines.map(([a, b]) => {
      const [along, up] = [`u${b}-u${a}`, `v${b}-v${a}`]
      return [`u${a}`, `v${a}`, along, up, `(${along})^2+(${up})^2+0.000001`]
    }),
  )
  const [x, y, along, up] = ['x-lines(m,1)', 'y-lines(m,2)', 'lines(m,3)', 'lines(m,4)']
  // What the square of the distance from the start of a line is longer than that from the line itself.
  s.fonction('beside', 'max(0,x)^2-max(0,x-1)^2', 'x')
  const part = `((${x})*${along}+(${y})*${up})/lines(m,5)`
  const distance = `(${x})^2+(${y})^2-lines(m,5)*beside(${part})`
  s.fonction('crowd', `somme(1/(0.01+${distance}),m,1,${lines.length},1)`, 'x', 'y')
  // The less crowded a place is, the more its way counts; of equal ones, that away from the others.
  for (const axis of 'uv')
    s.calculation(`${axis}'`, `(${names.map(nom => axis + nom).join('+')})/${names.length}`)
  const turn = (k: string) => `(${k}*8*arctan(1)/${ways})`
  const [outX, outY] = ["points(i,1)-u'", "points(i,2)-v'"]
  const outwards = `cos${turn('j')}*part(${outX},${outY})+sin${turn('j')}*part(${outY},${outX})`
  const [toX, toY] = [`points(i,1)+away*cos${turn('j')}`, `points(i,2)+away*sin${turn('j')}`]
  const room = `(300/(10+crowd(${toX},${toY})))^80*exp(${outwards})`
  s.grid('room', room, [names.length, ways])
  const sum = (ratio: string) => `somme(room(i,m)*${ratio}${turn('m')},m,1,${ways},1)`
  const way = `si(j=1,${sum('cos')},${sum('sin')})`
  s.grid('way', way, [names.length, 2])
  // Names that would lie on each other make way, to the sides if they are at the same place.
  const aside = '0.0001*i*(2*j-3)*part(way(i,3-j),way(i,j))'
  const near = `points(i,j)+away*part(way(i,j),way(i,3-j))+${aside}`
  s.grid('near', near, [names.length, 2])
  s.fonction('push', 'part(x,y)*max(0,0.95*away-sqrt(x^2+y^2))/2', 'x', 'y')
  const apart = 'push(near(i,j)-near(m,j),near(i,3-j)-near(m,3-j))'
  s.fonction('place', `near(i,j)+somme(${apart},m,1,${names.length},1)`, 'i', 'j')
  names.forEach((nom, k) => {
    const place = s.at(s.rep, `place(${k + 1},1)`, `place(${k + 1},2)`)
    s.text(place, /[a-z]/.test(nom) ? `#I${nom}` : nom, { ...centred, couleur: colourOf[nom] })
  })
}
