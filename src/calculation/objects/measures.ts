/*
 * Computes numbers measured on a figure: lengths, areas, angles, coordinates, slopes and scalar
 * products. A measure names the objects it is built on in its record, and its positionne reads
 * their current state, sets existe and stores the result; when existe is false, the stored result
 * is left over from before and means nothing. Lengths, areas and products are divided by the pixel
 * length from unitPixels, so they also declare a dependency on the figure's unit, which has to be
 * positioned first. Angles share turn and inUnit. Lengths and geometric angles are found in
 * formulas by their points' names, while the measures based on MesureNommee carry a name of their
 * own.
 */
import { convRadianEnDegre, uniteRadian } from '../../kernel/base/constants'
import { CalcNatures } from '../../kernel/base/kinds'
import { distanceBetween, isNearZero11, isNearZero13, pointOnLine } from '../../kernel/base/numbers'
import type { BinaryInputStream } from '../../kernel/base/stream'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { fields } from '../../kernel/model/record'
import type { CRepere } from '../../objects/geometry/frame'
import type { CDroiteAncetre } from '../../objects/geometry/lines'
import type { CPt } from '../../objects/geometry/points'
import type { CLignePolygonaleAncetre, CPolygone } from '../../objects/geometry/polygons'
import type { CVecteur } from '../../objects/geometry/segments'
import type { ComplexNumber } from '../tree/ComplexNumber'
import { CCalculAncetre, CValDyn } from './CValDyn'

/** Pixels of the figure's unit length, null while there is none. */
function unitPixels(list: CListeObjets): number | null {
  // CLongueur.positionne clears existe on a unit whose ends coincide, so callers that only test
  // for null do not divide by zero. The flag dates from the unit's last positioning, while
  // rendLongueur reads the points as they are now.
  const unit = list.pointeurLongueurUnite
  return unit?.existe ? unit.rendLongueur() : null
}

/**
 * Lets any element of the list be asked for a name. One without a name gives undefined, which
 * equals no candidate.
 */
type Named = CElementBase & { readonly nomCalcul?: string }

/** Known by its points in either order, a measure has to be BA in formulas behind a calculation AB. */
function nomSansAmbiguite(measure: CValDyn): string {
  // Only an object placed before the measure takes a name away from it. With a calculation AB
  // earlier in the list, the length AB is written BA; with that calculation later, it stays AB.
  // Intermediate elements do not count. If both spellings are taken, the first is returned all the
  // same, so the result is not guaranteed to be unique.
  const col: readonly Named[] = measure.listeProprietaire.col
  const isFree = (name: string) => {
    const other = col.find(object => object.nomCalcul === name && !object.estElementIntermediaire())
    return other === undefined || other.index > measure.index
  }
  const names = measure.noms()
  return names.find(isFree) ?? names[0]
}

/** The length AB, known by the names of its points in either order. */
export class CLongueur extends CValDyn {
  static override readonly className = 'CLongueur'
  static override readonly record = fields<CLongueur>(f => [
    f.ref('point1', 'CPt'),
    f.ref('point2', 'CPt'),
    f.alsoDependsOn(length => {
      // The unit must not depend on itself. Any other length depends on it even when they share no
      // point.
      const unit = length.listeProprietaire.pointeurLongueurUnite
      return unit === length ? null : unit
    }),
  ])

  point1!: CPt
  point2!: CPt

  /**
   * A unit that is already set is kept, so among several lengths read while there is none, only
   * the first takes the place.
   */
  override read(stream: BinaryInputStream, list: CListeObjets): void {
    super.read(stream, list)
    // Lengths read before the figure says which is its unit need one to depend on.
    list.pointeurLongueurUnite ??= this
  }

  override getNatureCalcul() {
    return CalcNatures.NMesureLongueur
  }

  override getNom(): string {
    return this.point1.nom + this.point2.nom
  }

  private nomInverse(): string {
    return this.point2.nom + this.point1.nom
  }

  /**
   * The stored order comes first, and nomSansAmbiguite prefers it when both are free.
   */
  override noms(): readonly string[] {
    return [this.getNom(), this.nomInverse()]
  }

  override nomDesPoints(): string {
    return this.getNom()
  }

  override nomDansFormules(): string {
    return nomSansAmbiguite(this)
  }

  /**
   * Gives the number of characters the name takes up at this position, or 0 if it is not there.
   * Both spellings join the same two names and so have the same length. In 'JO+IO' from position
   * 3, the length OI matches as IO and gives 2.
   */
  override longueurNomDans(text: string, from: number): number {
    const name = this.getNom()
    return text.startsWith(name, from) || text.startsWith(this.nomInverse(), from) ? name.length : 0
  }

  /**
   * A prefix may open either spelling: the length OJ answers to 'J' through JO.
   */
  override nomCommencePar(prefix: string): boolean {
    return this.getNom().startsWith(prefix) || this.nomInverse().startsWith(prefix)
  }

  /** In pixels. */
  rendLongueur(): number {
    // Existence is not tested here; callers go by existe.
    const { point1, point2 } = this
    return distanceBetween(point1.x, point1.y, point2.x, point2.y)
  }

  override positionne(): void {
    const list = this.listeProprietaire
    const isUnit = list.pointeurLongueurUnite === this
    // The unit is measured against itself, so a unit of zero length fails the test below and has
    // no value. Another length may well be zero: its value is then 0 and it exists.
    const unit = isUnit ? this.rendLongueur() : unitPixels(list)
    this.existe = this.point1.existe && this.point2.existe && unit !== null && unit !== 0
    // With OI = 50 pixels as the unit, OI gets 1 and a length of 100 pixels gets 100 / 50 = 2.
    if (this.existe) this.valeur = isUnit ? 1 : this.rendLongueur() / (unit as number)
  }

  /**
   * Compares the point objects, not their places: AB and BA are one length, but two lengths
   * between different points that happen to coincide are not.
   */
  override confonduAvec(other: CElementBase): boolean {
    if (!(other instanceof CLongueur)) return false
    const { point1: a, point2: b } = this
    return (a === other.point1 && b === other.point2) || (a === other.point2 && b === other.point1)
  }

  override nomIndispensable(element: CElementBase): boolean {
    return element === this.point1 || element === this.point2
  }
}

/** What the named measures share: names came with the second version of their records. */
abstract class MesureNommee extends CCalculAncetre {
  static override readonly leastVersion = 2

  /**
   * Has to agree with the version in which the name entered the record. An older record is read
   * without a name and gets one made from debutNom.
   */
  override get versionAvecNom(): number {
    return 2
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }
}

/** The place of a point on the line through two others: 0 at the first, 1 at the second. */
export class CMesureAbscisse extends MesureNommee {
  static override readonly className = 'CMesureAbscisse'
  static override readonly record = fields<CMesureAbscisse>(f => [
    f.ref('origine', 'CPt'),
    f.ref('extremite', 'CPt'),
    f.ref('pointMesure', 'CPt'),
  ])

  origine!: CPt
  extremite!: CPt
  pointMesure!: CPt

  override getNatureCalcul() {
    return CalcNatures.NMesureAbscisseSurDroite
  }

  override debutNom(): string {
    return 'abs'
  }

  override positionne(): void {
    const { origine: o, extremite: e, pointMesure: m } = this
    const u = { x: e.x - o.x, y: e.y - o.y }
    const w = { x: m.x - o.x, y: m.y - o.y }
    // Near equality of the two reference points already rules the measure out, since dividing by a
    // tiny step would magnify rounding. The measured point has to lie on the line but may be
    // outside the segment, giving values below 0 or above 1.
    this.existe =
      o.existe && e.existe && m.existe && !o.presqueEgal(e) && pointOnLine(m.x, m.y, o.x, o.y, u)
    // Dividing by the larger component avoids a zero divisor on horizontal and vertical lines. For
    // a step of (0, -100) and a point at (0, -50) from the origin, the y branch gives 0.5.
    if (this.existe) this.valeur = Math.abs(u.x) > Math.abs(u.y) ? w.x / u.x : w.y / u.y
  }

  override nomIndispensable(element: CElementBase): boolean {
    return [this.origine, this.extremite, this.pointMesure].includes(element as CPt)
  }
}

/** Base of the coordinates of a point in a frame. */
abstract class MesureDansRepere extends MesureNommee {
  static override readonly record = fields<MesureDansRepere>(f => [
    f.ref('repereAssocie', 'CRepere'),
    f.ref('pointMesure', 'CPt'),
  ])

  repereAssocie!: CRepere
  pointMesure!: CPt

  /**
   * Adds the measured point and leaves the frame out.
   */
  override ajouteAntecedents(list: CListeObjets): void {
    list.add(this.pointMesure)
  }

  override nomIndispensable(element: CElementBase): boolean {
    return element === this.pointMesure
  }

  /**
   * Besides returning the coordinates, this sets existe, so positionne in a subclass has to go
   * through it. The conversion is left to the point, which lets a point defined by its coordinates
   * answer with those very numbers and not with ones worked back from pixels.
   */
  protected coordonnees(): { x: number; y: number } | null {
    const { repereAssocie, pointMesure: p } = this
    this.existe = repereAssocie.existe && p.existe
    return this.existe ? p.coordonneesDans(repereAssocie) : null
  }
}

/**
 * First coordinate of a point in a frame, in the numbers of that frame; the unit length plays no
 * part.
 */
export class CMesureX extends MesureDansRepere {
  /**
   * Typed as string because CMesureY overrides it; a readonly literal type would not accept
   * another name.
   */
  static override readonly className: string = 'CMesureX'

  override getNatureCalcul() {
    return CalcNatures.NMesureAbscisseRepere
  }

  override debutNom(): string {
    return 'xCoord'
  }

  override positionne(): void {
    // On null the previous number stays, and existe already says that it does not count.
    this.valeur = this.coordonnees()?.x ?? this.valeur
  }
}

/**
 * Inherits the record and fields of CMesureX, so an instanceof CMesureX test also accepts this
 * class.
 */
export class CMesureY extends CMesureX {
  static override readonly className = 'CMesureY'

  override getNatureCalcul() {
    return CalcNatures.NMesureOrdonneeRepere
  }

  override debutNom(): string {
    return 'yCoord'
  }

  override positionne(): void {
    this.valeur = this.coordonnees()?.y ?? this.valeur
  }
}

/** Both coordinates as one complex number. */
export class CMesureAffixe extends MesureDansRepere {
  static override readonly className = 'CMesureAffixe'

  /**
   * Holds the result in place of valeur, which has room for one number only.
   */
  private affixe = { x: 0, y: 0 }

  override getNatureCalcul() {
    return CalcNatures.NMesureAffixe
  }

  override debutNom(): string {
    return 'aff'
  }

  override positionne(): void {
    this.affixe = this.coordonnees() ?? this.affixe
  }

  override setClone(other: CMesureAffixe): void {
    super.setClone(other)
    // Both objects now share one pair. This works as long as the class replaces affixe as a whole,
    // as positionne does, and does not write into its x or y.
    this.affixe = other.affixe
  }

  override rendValeurComplexe(out: ComplexNumber): void {
    out.set(this.affixe.x, this.affixe.y)
  }

  override rendChaineValeurPourCommentaire(decimals: number): string {
    return this.rendChaineValeurComplexe(decimals)
  }
}

/** A polygon comes back to its first vertex, which is named once. */
function nomDesSommets({ colPoints }: CLignePolygonaleAncetre): string {
  // The closing vertex is recognised as the same point object, not by its name or place. A polygon
  // O, I, J, O and an open line O, I, J both give OIJ.
  const names = colPoints.map(({ nom }) => nom)
  return (colPoints[0] === colPoints.at(-1) ? names.slice(0, -1) : names).join('')
}

export class CMesureAire extends CCalculAncetre {
  static override readonly className = 'CMesureAire'
  static override readonly record = fields<CMesureAire>(f => [
    f.ref('polygoneAssocie', 'CPolygone'),
    f.alsoDependsOn(area => area.listeProprietaire.pointeurLongueurUnite),
  ])

  polygoneAssocie!: CPolygone

  override nomDesPoints(): string {
    return nomDesSommets(this.polygoneAssocie)
  }

  override getNatureCalcul() {
    return CalcNatures.NMesureAirePolygone
  }

  override positionne(): void {
    const unit = unitPixels(this.listeProprietaire)
    this.existe = this.polygoneAssocie.existe && unit !== null
    // The null test repeats what existe already implies; it is there so that the compiler knows
    // unit is a number below.
    if (!this.existe || unit === null) return
    const vertices = this.polygoneAssocie.sommets()
    // Sums the cross products of successive vertices, which gives twice the signed area. No
    // closing edge is added, so the vertices must end with the first one again. For (100, 200),
    // (150, 200), (100, 100) and back, the terms are -10000, -5000 and 10000, together -5000.
    let double = 0
    for (let k = 1; k < vertices.length; k++)
      double += vertices[k - 1].x * vertices[k].y - vertices[k - 1].y * vertices[k].x
    // The sign only tells which way round the vertices run, so it is dropped. An area scales with
    // the square of the unit, hence two divisions: 5000 / 2 / 50 / 50 = 1.
    this.valeur = Math.abs(double) / 2 / unit / unit
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }

  override nomIndispensable(element: CElementBase): boolean {
    return this.polygoneAssocie.sommets().includes(element as CPt)
  }
}

/** Length of a broken line, or perimeter of a polygon. */
export class CMesureLongueurLigne extends CCalculAncetre {
  static override readonly className = 'CMesureLongueurLigne'
  static override readonly record = fields<CMesureLongueurLigne>(f => [
    f.ref('ligneAssociee', 'CLignePolygonaleAncetre'),
    f.alsoDependsOn(length => length.listeProprietaire.pointeurLongueurUnite),
  ])

  ligneAssociee!: CLignePolygonaleAncetre

  override nomDesPoints(): string {
    return nomDesSommets(this.ligneAssociee)
  }

  override getNatureCalcul() {
    return CalcNatures.NMesureLongueurLigne
  }

  override positionne(): void {
    const unit = unitPixels(this.listeProprietaire)
    this.existe = this.ligneAssociee.existe && unit !== null
    if (!this.existe || unit === null) return
    const vertices = this.ligneAssociee.sommets()
    let length = 0
    // Starts at 1 because it measures back to the previous vertex. A polygon's last side is
    // included through its repeated first vertex, while an open line just ends. Sides of 50 and
    // 111.803 pixels with a unit of 50 give 3.236.
    for (let k = 1; k < vertices.length; k++)
      length += distanceBetween(vertices[k - 1].x, vertices[k - 1].y, vertices[k].x, vertices[k].y)
    this.valeur = length / unit
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }

  override nomIndispensable(element: CElementBase): boolean {
    return this.ligneAssociee.sommets().includes(element as CPt)
  }
}

/**
 * Any setting other than uniteRadian yields degrees: π / 2 becomes 90.
 */
const inUnit = (list: CListeObjets, radians: number) =>
  list.uniteAngle === uniteRadian ? radians : radians * convRadianEnDegre

/**
 * The turn from OA to OB in (-π, π], counterclockwise on the screen; null without an angle. Of a side
 * without length, rounding would make any angle.
 */
function turn(a: CPt, o: CPt, b: CPt): number | null {
  if (!a.existe || !o.existe || !b.existe || o.presqueEgal(a) || o.presqueEgal(b)) return null
  const [px, py, qx, qy] = [a.x - o.x, a.y - o.y, b.x - o.x, b.y - o.y]
  // Cross product over dot product gives the signed angle without normalising the sides. The cross
  // product is b by a, not a by b, because screen y points down. With a at (50, 0) and b at (0,
  // -100) from o, it is 5000 and the dot product 0, so the result is +π / 2.
  const angle = Math.atan2(qx * py - qy * px, qx * px + qy * py)
  // A half turn may come out as -π or π, depending on rounding or on the sign of a zero. With a at
  // (50, 0) and b at (-80, 0) the cross product is -0 and atan2 gives -π. Folding that onto π
  // keeps the value from jumping between the two.
  return isNearZero13(angle + Math.PI) ? Math.PI : angle
}

/** The angle AOB between 0 and a half turn, known by the names of its points. */
export class CMesureAngleGeometrique extends CValDyn {
  static override readonly className = 'CMesureAngleGeometrique'
  static override readonly record = fields<CMesureAngleGeometrique>(f => [
    f.ref('a', 'CPt'),
    f.ref('o', 'CPt'),
    f.ref('b', 'CPt'),
  ])

  a!: CPt
  o!: CPt
  b!: CPt

  override getNatureCalcul() {
    return CalcNatures.NMesureAngleNonOriente
  }

  override getNom(): string {
    return this.a.nom + this.o.nom + this.b.nom
  }

  private nomInverse(): string {
    return this.b.nom + this.o.nom + this.a.nom
  }

  override noms(): readonly string[] {
    return [this.getNom(), this.nomInverse()]
  }

  override nomDesPoints(): string {
    return this.getNom()
  }

  override nomDansFormules(): string {
    return nomSansAmbiguite(this)
  }

  override longueurNomDans(text: string, from: number): number {
    const name = this.getNom()
    return text.startsWith(name, from) || text.startsWith(this.nomInverse(), from) ? name.length : 0
  }

  /**
   * Dropping the sign makes the order of the sides irrelevant, which is why both names can stand
   * for the same value.
   */
  override positionne(): void {
    const angle = turn(this.a, this.o, this.b)
    this.existe = angle !== null
    if (angle !== null) this.valeur = inUnit(this.listeProprietaire, Math.abs(angle))
  }

  /**
   * The vertex has to be the same point; only the two sides may be exchanged.
   */
  override confonduAvec(other: CElementBase): boolean {
    if (!(other instanceof CMesureAngleGeometrique) || this.o !== other.o) return false
    return (this.a === other.a && this.b === other.b) || (this.a === other.b && this.b === other.a)
  }

  override nomIndispensable(element: CElementBase): boolean {
    return [this.a, this.o, this.b].includes(element as CPt)
  }
}

/**
 * The signed angle from OA to OB. Exchanging the sides changes the sign, except at a half turn, so
 * it goes by a name of its own and not by its points in either order.
 */
export class CMesureAngleOriente extends MesureNommee {
  static override readonly className = 'CMesureAngleOriente'
  static override readonly record = fields<CMesureAngleOriente>(f => [
    f.ref('a', 'CPt'),
    f.ref('o', 'CPt'),
    f.ref('b', 'CPt'),
  ])

  a!: CPt
  o!: CPt
  b!: CPt

  override getNatureCalcul() {
    return CalcNatures.NMesureAngleOriente
  }

  override debutNom(): string {
    return 'ang'
  }

  override positionne(): void {
    const angle = turn(this.a, this.o, this.b)
    this.existe = angle !== null
    if (angle !== null) this.valeur = inUnit(this.listeProprietaire, angle)
  }

  override nomIndispensable(element: CElementBase): boolean {
    return [this.a, this.o, this.b].includes(element as CPt)
  }
}

/** Slope of a line in a frame. */
export class CMesureCoefDir extends CCalculAncetre {
  static override readonly className = 'CMesureCoefDir'
  static override readonly record = fields<CMesureCoefDir>(f => [
    f.ref('rep', 'CRepere'),
    f.ref('d', 'CDroiteAncetre'),
  ])

  rep!: CRepere
  d!: CDroiteAncetre

  override getNatureCalcul() {
    return CalcNatures.NMesureCoefDir
  }

  override positionne(): void {
    const { rep, d } = this
    this.existe = rep.existe && d.existe
    if (!this.existe) return
    const { x: dx, y: dy } = d.vect
    const { u, v, unitex, unitey } = rep
    // Proportional to the line's component along the first axis; the numerator of the slope is the
    // matching component along the second, and the factor they share cancels. A segment without
    // length gives exactly 0, which is tested before the division by its length, as 0 / 0 would be
    // NaN. The scaled value is the sine of the angle between the line and the second axis, so the
    // tolerance does not depend on pixel sizes.
    const run = v.y * dx - v.x * dy
    // Of a line along the second axis rounding leaves a trace, which would give a slope of 10^16. A
    // segment can have no length.
    this.existe = run !== 0 && !isNearZero11(run / Math.hypot(dx, dy) / v.norme())
    // The last two factors turn steps along the axes into the frame's numbers. For u = (50, 0), v
    // = (0, -100), units 1 and 4 and a direction (60, -70), run is -6000 and the numerator -3500,
    // so the slope is 0.58333 * 4 = 2.333.
    if (this.existe) this.valeur = ((u.x * dy - u.y * dx) / run / unitex) * unitey
  }

  override ajouteAntecedents(list: CListeObjets): void {
    list.add(this.d)
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }

  override nomIndispensable(element: CElementBase): boolean {
    return element === this.d
  }
}

/**
 * Scalar product of two vectors, measured in squares of the unit length.
 */
export class CProduitScalaire extends CCalculAncetre {
  static override readonly className = 'CProduitScalaire'
  static override readonly record = fields<CProduitScalaire>(f => [
    f.ref('vect1', 'CVecteur'),
    f.ref('vect2', 'CVecteur'),
    f.alsoDependsOn(product => product.listeProprietaire.pointeurLongueurUnite),
  ])

  vect1!: CVecteur
  vect2!: CVecteur

  override getNatureCalcul() {
    return CalcNatures.NMesureProduitScalaire
  }

  override positionne(): void {
    const { vect1, vect2 } = this
    const unit = unitPixels(this.listeProprietaire)
    this.existe = vect1.existe && vect2.existe && unit !== null
    if (!this.existe || unit === null) return
    const [u, v] = [vect1.vect, vect2.vect]
    // Two lengths are multiplied, so the unit divides twice: (50, 0) and (-50, -100) give -2500 /
    // 50 / 50 = -1. A vector of zero length gives 0 as long as it exists.
    this.valeur = (u.x * v.x + u.y * v.y) / unit / unit
  }

  /**
   * The product is the same in either order, so exchanged vectors count as the same measure.
   */
  override confonduAvec(other: CElementBase): boolean {
    if (!(other instanceof CProduitScalaire)) return false
    const { vect1: a, vect2: b } = this
    return (a === other.vect1 && b === other.vect2) || (a === other.vect2 && b === other.vect1)
  }

  /**
   * The ends of a vector go in before the vector that is built on them.
   */
  override ajouteAntecedents(list: CListeObjets): void {
    for (const vector of [this.vect1, this.vect2])
      for (const object of [vector.point1, vector.point2, vector]) list.add(object)
  }

  /**
   * It is the names of the vectors' end points that matter here, not the vectors themselves.
   */
  override nomIndispensable(element: CElementBase): boolean {
    const ends = [this.vect1, this.vect2].flatMap(({ point1, point2 }) => [point1, point2])
    return ends.includes(element as CPt)
  }
}
