import { creeDerivee } from '../../calculation/language/derivative'
import { CValeur } from '../../calculation/objects/CValeur'
import type { CCb } from '../../calculation/tree/CCb'
import { Operators } from '../../calculation/tree/codes'
import { COperation } from '../../calculation/tree/operators'
import { isNearZero5 } from '../../kernel/base/numbers'
import { PlaneVector, type WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import type { CRepere } from './frame'
import { CDroite, type CDroiteAncetre, samePair } from './lines'
import type { CPt } from './points'

/** Base of the lines that a point and a direction give. */
abstract class DroiteDerivee extends CDroite {
  /** Finds `point_x`, `point_y` and `vect`; false when there is no such line. */
  protected abstract determine(infoRandom: boolean): boolean

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.existe = this.determine(infoRandom)
    if (this.existe) super.positionne(infoRandom, dimf)
  }

  protected passePar(x: number, y: number, dx: number, dy: number): true {
    this.point_x = x
    this.point_y = y
    this.vect.x = dx
    this.vect.y = dy
    return true
  }
}

export class CDroiteParallele extends DroiteDerivee {
  static override readonly className = 'CDroiteParallele'
  static override readonly record = fields<CDroiteParallele>(f => [
    f.ref('a', 'CPt'),
    f.ref('d', 'CDroiteAncetre'),
  ])

  a!: CPt
  d!: CDroiteAncetre

  protected override determine(): boolean {
    const { a, d } = this
    this.longueurInvariable = d.longueurInvariable
    return a.existe && d.existe && this.passePar(a.x, a.y, d.vect.x, d.vect.y)
  }
}

export class CDroitePerpendiculaire extends DroiteDerivee {
  static override readonly className = 'CDroitePerpendiculaire'
  static override readonly record = fields<CDroitePerpendiculaire>(f => [
    f.ref('a', 'CPt'),
    f.ref('d', 'CDroiteAncetre'),
  ])

  a!: CPt
  d!: CDroiteAncetre

  protected override determine(): boolean {
    const { a, d } = this
    this.longueurInvariable = d.longueurInvariable
    return a.existe && d.existe && this.passePar(a.x, a.y, -d.vect.y, d.vect.x)
  }
}

/** The perpendicular bisector of two points. */
export class CMediatrice extends DroiteDerivee {
  static override readonly className = 'CMediatrice'
  static override readonly record = fields<CMediatrice>(f => [
    f.ref('point1', 'CPt'),
    f.ref('point2', 'CPt'),
  ])

  point1!: CPt
  point2!: CPt

  protected override determine(): boolean {
    const { point1: a, point2: b } = this
    if (!a.existe || !b.existe) return false
    const { x: dx, y: dy } = new PlaneVector(a, b)
    return this.passePar((a.x + b.x) / 2, (a.y + b.y) / 2, -dy, dx)
  }

  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CMediatrice && samePair(this.point1, this.point2, other.point1, other.point2)
    )
  }
}

/** Length of the direction of a bisector, which scales the abscissae of points on it. */
const longueurVecteurDirecteur = 0.1

/** The bisector of the angle b a c. */
export class CBissectrice extends DroiteDerivee {
  static override readonly className = 'CBissectrice'
  static override readonly record = fields<CBissectrice>(f => [
    f.ref('b', 'CPt'),
    f.ref('a', 'CPt'),
    f.ref('c', 'CPt'),
  ])

  b!: CPt
  a!: CPt
  c!: CPt
  override longueurInvariable = true

  protected override determine(): boolean {
    const { a, b, c } = this
    if (!a.existe || !b.existe || !c.existe) return false
    const p = new PlaneVector(a, b)
    const q = new PlaneVector(a, c)
    if (p.nul() || q.nul()) return false
    const between = Math.atan2(p.x * q.y - p.y * q.x, p.x * q.x + p.y * q.y)
    const direction = new PlaneVector()
    if (isNearZero5(Math.abs(between) - Math.PI)) p.tourne(Math.PI / 2, direction)
    else {
      direction.x = p.x / p.norme() + q.x / q.norme()
      direction.y = p.y / p.norme() + q.y / q.norme()
    }
    direction.vecteurColineaire(longueurVecteurDirecteur, direction)
    return this.passePar(a.x, a.y, direction.x, direction.y)
  }

  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CBissectrice &&
      this.a === other.a &&
      samePair(this.b, this.c, other.b, other.c)
    )
  }
}

/** A horizontal or vertical line. */
export class CDroiteDirectionFixe extends DroiteDerivee {
  static override readonly className = 'CDroiteDirectionFixe'
  static override readonly record = fields<CDroiteDirectionFixe>(f => [
    f.ref('a', 'CPt'),
    f.bool('droiteHorizontale', { defines: true }),
    f.double('longueurVecteur'),
  ])

  a!: CPt
  droiteHorizontale = true
  longueurVecteur = 1

  protected override determine(): boolean {
    const { a, droiteHorizontale, longueurVecteur: length } = this
    if (!a.existe) return false
    return droiteHorizontale
      ? this.passePar(a.x, a.y, length, 0)
      : this.passePar(a.x, a.y, 0, length)
  }

  /** Points linked to the line keep their place in a figure that is zoomed. */
  override zoom(ratio: number): void {
    this.longueurVecteur *= ratio
  }
}

/** The line through a point with a slope in a frame. */
export class CDroiteOm extends DroiteDerivee {
  static override readonly className = 'CDroiteOm'
  static override readonly record = fields<CDroiteOm>(f => [
    f.ref('rep', 'CRepere'),
    f.ref('o', 'CPt'),
    f.value('m', CValeur),
  ])

  rep!: CRepere
  o!: CPt
  m = new CValeur(this.listeProprietaire, 1)

  protected override determine(infoRandom: boolean): boolean {
    const { rep, o, m } = this
    m.positionne(infoRandom)
    if (!rep.existe || !o.existe || !m.existe) return false
    const { u, v, unitex, unitey } = rep
    const rise = m.rendValeur() / unitey
    return this.passePar(o.x, o.y, u.x / unitex + v.x * rise, u.y / unitex + v.y * rise)
  }
}

/** Past this many steps a line meets an axis too far away to be drawn from there. */
const farthestMeet = 100_000

/** The line with an equation of the first degree in the x and y of a frame. */
export class CDroiteParEq extends DroiteDerivee {
  static override readonly className = 'CDroiteParEq'
  static override readonly leastVersion = 2
  static override readonly record = fields<CDroiteParEq>(f => [
    f.ref('rep', 'CRepere'),
    f.framed('equation'),
    f.framed('fonction'),
  ])

  rep!: CRepere
  equation!: CCb
  /** The left side of the equation less its right side. */
  fonction!: CCb

  /** Files have both formulas: calls of random functions in them must be the same ones. */
  override filled(): void {
    super.filled()
    const { equation, listeProprietaire: list } = this
    if (equation instanceof COperation && equation.ope === Operators.Egalite)
      this.fonction = new COperation(list, Operators.Moin, equation.operande1, equation.operande2)
  }

  private coefficients(): readonly CCb[] {
    return [creeDerivee(this.fonction, 0), creeDerivee(this.fonction, 1)]
  }

  /** Names of the variables that the equation is written in. */
  variableFormelle(): readonly string[] {
    return ['x', 'y']
  }

  /** Whether the equation is of the first degree. */
  equationValide(): boolean {
    const [x, y] = this.coefficients()
    return this.fonction.dependDeVariable(-1) && !x.dependDeVariable(-1) && !y.dependDeVariable(-1)
  }

  protected override determine(infoRandom: boolean): boolean {
    const { rep, fonction } = this
    if (!rep.existe || !fonction.existePourFonc() || !this.equationValide()) return false
    this.listeProprietaire.initialiseNombreIterations()
    let [a, b, c] = [0, 0, 0]
    try {
      const [x, y] = this.coefficients()
      a = x.resultatFonction(infoRandom, [1, 0])
      b = y.resultatFonction(infoRandom, [0, 1])
      c = fonction.resultatFonction(infoRandom, [0, 0])
    } catch {
      return false
    }
    const length = Math.hypot(a, b)
    if (length === 0 || !Number.isFinite(length) || !Number.isFinite(c)) return false
    const { u, v, unitex, unitey, origine } = rep
    const run = -b / length / unitex
    const rise = a / length / unitey
    const dx = u.x * run + v.x * rise
    const dy = u.y * run + v.y * rise
    const onV = -c / b / unitey
    if (b !== 0 && (Math.abs(onV) <= farthestMeet || a === 0))
      return this.passePar(origine.x + onV * v.x, origine.y + onV * v.y, dx, dy)
    const onU = -c / a / unitex
    return this.passePar(origine.x + onU * u.x, origine.y + onU * u.y, dx, dy)
  }
}
