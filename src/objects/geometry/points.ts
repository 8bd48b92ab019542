import { ObjectNatures } from '../../kernel/base/kinds'
import { inShortRange, isNearZero, pointOnLine } from '../../kernel/base/numbers'
import { PointMotifs } from '../../kernel/base/styles'
import type { Position, WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { Drawing } from '../../kernel/model/Drawing'
import { fields } from '../../kernel/model/record'
import type { CRepere } from './frame'
import type { CDroiteAncetre } from './lines'

/** Half the size of the motifs drawn as one filled circle. */
const discRadius: Partial<Record<number, number>> = {
  [PointMotifs.rond]: 2.5,
  [PointMotifs.petitRond]: 1.5,
  [PointMotifs.pixel]: 0.5,
  [PointMotifs.grandRond]: 3.5,
  [PointMotifs.quadrillage]: 0.5,
}

/** Ends of the two strokes of the motifs drawn as a cross. */
const crosses: Partial<Record<number, readonly [number, number, number, number][]>> = {
  [PointMotifs.croix]: [
    [-4, 0, 4, 0],
    [0, -4, 0, 4],
  ],
  [PointMotifs.multi]: [
    [-3, -3, 3, 3],
    [3, -3, -3, 3],
  ],
  [PointMotifs.grandMult]: [
    [-5, -5, 5, 5],
    [5, -5, -5, 5],
  ],
}

/** Draws a point of any motif; `h` is the scale of an export. */
export function dessinePoint(
  d: Drawing,
  x: number,
  y: number,
  motif: number,
  color: string,
  opacity: number,
  h: number,
): void {
  const stroke = `stroke:${color};opacity:${opacity};`
  const strokes = crosses[motif]
  if (strokes !== undefined) {
    const style = `${stroke}stroke-width:1.5;`
    d.open('g')
    for (const [x1, y1, x2, y2] of strokes) {
      d.open('line')
        .set('x1', x + x1 * h)
        .set('y1', y + y1 * h)
        .set('x2', x + x2 * h)
        .set('y2', y + y2 * h)
        .set('style', style)
        .close()
    }
    d.close()
    return
  }
  const style = `${stroke}stroke-width:1;fill:${color};`
  const radius = discRadius[motif]
  if (radius !== undefined)
    d.open('circle')
      .set('cx', x)
      .set('cy', y)
      .set('r', radius * h)
  else if (motif === PointMotifs.losange) {
    const [top, left, bottom, right] = [y - 3 * h, x - 3 * h, y + 3 * h, x + 3 * h]
    d.open('polygon').set('points', `${x} ${top},${left} ${y},${x} ${bottom},${right} ${y}`)
  } else {
    const half = 2 * h
    d.open('rect')
      .set('x', x - half)
      .set('y', y - half)
      .set('width', 2 * half)
      .set('height', 2 * half)
  }
  d.set('style', style).close()
}

/** Base of every point: a position, however it is found, and the way it is drawn. */
export class CPt extends CElementGraphique {
  static override readonly className: string = 'CPt'
  static override readonly record = fields<CPt>(f => [
    f.byte('motif'),
    f.bool('marquePourTrace', { since: 8 }),
  ])

  x = 0
  y = 0
  motif: number = PointMotifs.rond
  /** Leaves copies of itself while the figure's trace mode is on. */
  marquePourTrace = false
  dansFenetre = false
  /** Too far away for the page to draw. */
  horsEcran = false

  override setClone(other: CPt): void {
    super.setClone(other)
    this.x = other.x
    this.y = other.y
    this.horsEcran = other.horsEcran
    this.dansFenetre = other.dansFenetre
    this.marquePourTrace = other.marquePourTrace
  }

  override hasName(): boolean {
    return true
  }

  override getNature() {
    return ObjectNatures.NPoint
  }

  testToile(): boolean {
    return inShortRange(this.x, this.y)
  }

  testFenetre(dimf: WindowSize, x: number, y: number): boolean {
    return dimf.dansFenetre(x, y)
  }

  override dansFen(): boolean {
    return this.dansFenetre
  }

  override hasg(hideMasked: boolean, force = false): boolean {
    return super.hasg(hideMasked, force) && this.dansFenetre
  }

  override dessine(d: Drawing): void {
    const { x, y, motif, color, couleur } = this
    dessinePoint(d, x, y, motif, color, couleur.opacity, this.listeProprietaire.coefMult)
  }

  override leavesTrace(): boolean {
    const { documentProprietaire: doc } = this.listeProprietaire
    return this.marquePourTrace && doc?.modeTraceActive === true
  }

  /** Where it is seen, null if nowhere. While a program's steps play, it stands where they end already. */
  private seenAt(excludeMasked: boolean): Position | null {
    const { g, listeProprietaire: list } = this
    if (list.coming.size === 0 || this.masque) return this.hasg(excludeMasked) ? this : null
    if (!this.hasgElement || !(g instanceof SVGGraphicsElement)) return null
    const { x, y, width, height } = g.getBBox()
    return { x: x + width / 2, y: y + height / 2 }
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    const at = this.seenAt(excludeMasked)
    return at === null ? -1 : Math.hypot(x - at.x, y - at.y)
  }

  override afficheNom(svg: SVGElement): void {
    if (this.existe && !this.horsEcran) super.afficheNom(svg)
  }

  positionneNom(): void {
    this.placeNom(this.x, this.y)
  }

  /** To be called by each kind of point once it has found its `x` and `y`. */
  override positionne(_infoRandom: boolean, dimf: WindowSize): void {
    this.horsEcran = !this.testToile()
    this.dansFenetre = this.testFenetre(dimf, this.x, this.y)
    this.positionneNom()
  }

  donneMotif(motif: number): void {
    this.motif = motif
  }

  placeEn(x: number, y: number): void {
    this.existe = true
    this.x = x
    this.y = y
    this.placeNom(x, y)
  }

  /** For points found by a computation: there where it has a result, else absent. */
  protected placeOuAbsent(at: Position | null, infoRandom: boolean, dimf: WindowSize): void {
    this.existe = at !== null
    if (at === null) return
    this.x = at.x
    this.y = at.y
    CPt.prototype.positionne.call(this, infoRandom, dimf)
  }

  /** Follows the pointer to a place as far as the kind of point lets it; false when it cannot move. */
  deplaceVers(_dimf: WindowSize, _x: number, _y: number): boolean {
    return false
  }

  surDroite(droite: CDroiteAncetre): boolean {
    const { existe, x, y } = this
    const { point_x, point_y, vect } = droite
    return existe && pointOnLine(x, y, point_x, point_y, vect) && droite.appartientA(x, y)
  }

  /** As its place says; a point that knows its coordinates better has its own way. */
  coordonneesDans(rep: CRepere): Position {
    return rep.coordonnees(this.x, this.y)
  }

  presqueEgal(other: Position): boolean {
    return isNearZero(this.x - other.x) && isNearZero(this.y - other.y)
  }

  estPointImage(): boolean {
    return false
  }

  /** Free points have their place before the figure is computed. */
  aUnePlace(): boolean {
    return this.existe || this.estDeNature(ObjectNatures.NPointBase)
  }

  /** The given angle of the rotation about a centre that makes this point of another; else 0. */
  tourneDepuis(_point: CPt, _centre: CPt): number {
    return 0
  }
}

/** Base of the points that the user can drag, unless they are pinned. */
export class CPointAncetrePointsMobiles extends CPt {
  static override readonly className: string = 'CPointAncetrePointsMobiles'
  static override readonly record = fields<CPointAncetrePointsMobiles>(f => [
    f.custom({
      name: 'fixed',
      read(point, stream) {
        point.fixed = !stream.readBoolean()
      },
      write: (point, stream) => stream.writeBoolean(!point.fixed),
    }),
  ])

  override estLibre(): boolean {
    return !this.fixed
  }
}

/** A free point, defined by its position alone. */
export class CPointBase extends CPointAncetrePointsMobiles {
  static override readonly className: string = 'CPointBase'
  static override readonly record = fields<CPointBase>(f => [f.double('x'), f.double('y')])

  override dansFenetre = true

  override getNature() {
    return ObjectNatures.NPointBase
  }

  override translateDe(dx: number, dy: number): void {
    this.x += dx
    this.y += dy
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    super.positionne(infoRandom, dimf)
    this.existe = true
  }

  override deplaceVers(dimf: WindowSize, x: number, y: number): boolean {
    if (!dimf.dansFenetre(x, y)) return false
    this.placeEn(x, y)
    return true
  }

  override confonduAvec(other: CElementBase): boolean {
    return (
      other instanceof CPointBase && other.className === this.className && this.presqueEgal(other)
    )
  }

  override zoom(ratio: number, cx: number, cy: number): void {
    this.x = cx + ratio * (this.x - cx)
    this.y = cy + ratio * (this.y - cy)
  }
}
