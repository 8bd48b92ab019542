import { CValeur } from '../../calculation/objects/CValeur'
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { RgbaColor } from '../../kernel/base/colors'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import type { BinaryInputStream } from '../../kernel/base/stream'
import { Rect, type WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import type { Drawing } from '../../kernel/model/Drawing'
import { JoinedDrawing } from '../../kernel/model/JoinedDrawing'
import { fields } from '../../kernel/model/record'
import { copyWork, spendWork } from '../../kernel/model/work'
import type { CAffLiePt } from '../texts/CAffLiePt'
import { Chain, type Driver, parcourtSepares, pointDriver, variableDriver } from './generatorRun'
import type { CPointLie } from './linkedPoints'
import { readable } from './scaleNumbers'

/** Most drawn copies, those of loci within loci included. */
const nombreMaxiPourLieuObjet = 250_000

/** The construction of the graph paper, whose lines are near every press: none is about them. */
const graphPaper = new Set<string | undefined>(['PapierMilli', 'PapMilli'])

/** Drawn copies that are shown at a stretch when a figure is displayed for the first time. */
const copiesAtOnce = 1000

/** Base of the loci that show an object in many of its states at once. */
export abstract class CLieuObjetAncetre extends CElementGraphique {
  static override readonly className: string = 'CLieuObjetAncetre'
  static override readonly record = fields<CLieuObjetAncetre>(f => [
    f.ref('elementAssocie', 'CElementGraphique'),
    f.value('nombreTraces', CValeur),
  ])

  elementAssocie!: CElementGraphique
  nombreTraces = new CValeur(this.listeProprietaire, 20)
  /** One copy a state; they belong to no list and only ever take over states. */
  copies: CElementGraphique[] = []
  protected readonly chain = new Chain()
  /** During a first display: where the next copies begin, and in which element. */
  private reste = 0
  private affichage: SVGElement | null = null
  /** Only these copies are being drawn, behind those before them. */
  private partie: readonly [number, number] | null = null

  override read(stream: BinaryInputStream, list: CListeObjets): void {
    super.read(stream, list)
    if (list.numeroVersion >= 20) return
    // Without an opacity of its own the locus has that of what it shows.
    const { opacity } = this.getEffectiveGraphicObject().couleur
    this.donneCouleur(RgbaColor.colorWithOpacity(this.couleur, opacity))
  }

  /** What moves the element. */
  protected abstract generateur(): Driver

  override getNature(): NatureMask {
    return ObjectNatures.NLieuObjet
  }

  /** The object that is drawn in the end, through loci of loci. */
  getEffectiveGraphicObject(): CElementGraphique {
    const { elementAssocie } = this
    return elementAssocie instanceof CLieuObjetAncetre
      ? elementAssocie.getEffectiveGraphicObject()
      : elementAssocie
  }

  override donneCouleur(couleur: RgbaColor): void {
    super.donneCouleur(couleur)
    for (const copy of this.copies) copy.donneCouleur(couleur)
  }

  override nombreObjetsPourLieuObjet(): number {
    if (!this.nombreTraces.existe) return Number.POSITIVE_INFINITY
    return (
      Math.round(this.nombreTraces.rendValeur()) * this.elementAssocie.nombreObjetsPourLieuObjet()
    )
  }

  /** Copies are made again when the object's definition has changed. */
  override metAJour(): void {
    this.copies = []
  }

  recreeListeCopieObjets(): void {
    this.copies = []
  }

  /** Makes the first copies, as far as they are missing. */
  private prepare(count: number): void {
    const { elementAssocie } = this
    while (this.copies.length < count) {
      const copy = elementAssocie.creeClone()
      copy.impProto = null
      copy.metAJour()
      copy.donneCouleur(this.couleur)
      this.copies.push(copy)
    }
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    const { nombreTraces, elementAssocie: element } = this
    nombreTraces.positionne(infoRandom)
    const driver = this.generateur()
    const count = Math.round(nombreTraces.rendValeur())
    this.existe =
      nombreTraces.existe &&
      driver.range() !== null &&
      count >= 2 &&
      this.nombreObjetsPourLieuObjet() <= nombreMaxiPourLieuObjet &&
      spendWork(count * copyWork)
    if (!this.existe) return
    this.copies.length = Math.min(this.copies.length, count)
    const { masque } = element
    const chain = this.chain.of(driver, element)
    // A locus that moves has counted its own copies.
    const isCounted = element instanceof CLieuObjetAncetre && chain.includes(element)
    const isOpaque = this.couleur.opacity === 1
    this.existe = false
    element.montre()
    try {
      parcourtSepares(driver, chain, count, dimf, k => {
        this.existe ||= element.existe
        if (!isCounted && !spendWork(element.travailCopie(isOpaque))) return
        this.prepare(k + 1)
        this.copies[k].setClone(element)
      })
    } finally {
      element.masque = masque
    }
  }

  override travailCopie(opaque: boolean): number {
    return this.copies.reduce((sum, copy) => sum + copy.travailCopie(opaque), 0)
  }

  override setClone(other: CLieuObjetAncetre): void {
    super.setClone(other)
    this.copies.length = Math.min(this.copies.length, other.copies.length)
    this.prepare(other.copies.length)
    other.copies.forEach((copy, k) => {
      this.copies[k].setClone(copy)
    })
  }

  /** Only texts can be dragged all at once. */
  override estCapturableSouris(): boolean {
    return this.elementAssocie.estDeNature(ObjectNatures.NComOuLatexOuAffVal)
  }

  /** About where the names of the points stand on which it is built. */
  private noms(): readonly Rect[] {
    const { col, coefMult } = this.listeProprietaire
    return col.flatMap(object => {
      if (!object.estDeNature(ObjectNatures.NTtPoint) || !object.hasg(true)) return []
      const { nom, nomMasque, tailleNom, xNom, yNom, decX, decY } = object as CElementGraphique
      if (nom === '' || nomMasque || !this.depDe(object)) return []
      const size = coefMult * tailleNom
      return [
        new Rect(xNom + coefMult * decX, yNom + coefMult * decY, 0.7 * size * nom.length, size),
      ]
    })
  }

  /** The numbers of an axis that are shown; null if it shows something else. */
  get numbers(): ReadonlySet<CAffLiePt> | null {
    const { elementAssocie, copies, listeProprietaire: list } = this
    const window = list.documentProprietaire?.dimf
    if (!window || !elementAssocie.estDeNature(ObjectNatures.NComOuLatexOuAffVal)) return null
    // They are asked for with each stretch.
    if (copies.length > copiesAtOnce) return null
    return readable(copies as unknown as CAffLiePt[], window, list.coefMult, () => this.noms())
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean, tolerance: number): number {
    if (!this.hasg(excludeMasked) || graphPaper.has(this.impProto?.nomProto)) return -1
    for (const copy of this.copies) {
      const distance = copy.distancePoint(x, y, false, tolerance)
      if (distance !== -1 && distance < tolerance) return distance
    }
    return -1
  }

  override dessine(d: Drawing, svg: SVGElement, couleurFond: RgbaColor): void {
    const [start, end] = this.partie ?? [0, this.copies.length]
    d.open('g')
    if (start > 0) d.keepChildren()
    const joined = new JoinedDrawing(d, this.couleur.opacity === 1)
    const { numbers } = this
    for (const copy of this.copies.slice(start, end))
      if (copy.hasg(false) && (numbers?.has(copy as CAffLiePt) ?? true))
        copy.dessine(joined, svg, couleurFond)
    joined.finish()
    d.close()
  }

  /** Draws the next copies only. */
  private dessinePartie(draw: () => void): void {
    const each = this.elementAssocie.nombreObjetsPourLieuObjet()
    const size = Math.max(1, Math.floor(copiesAtOnce / each))
    this.partie = [this.reste, this.reste + size]
    try {
      draw()
    } finally {
      this.partie = null
    }
    this.reste += size
  }

  override commenceAffichage(svg: SVGElement, hideMasked: boolean, couleurFond: RgbaColor): void {
    this.reste = 0
    this.dessinePartie(() => this.creeAffichage(svg, hideMasked, couleurFond))
    this.affichage = this.hasgElement ? this.g : null
  }

  override poursuitAffichage(svg: SVGElement, couleurFond: RgbaColor): boolean {
    const { affichage, g, reste, copies } = this
    // Whoever has drawn it anew in the meantime has drawn it all.
    if (affichage === null || affichage !== g || reste >= copies.length) {
      this.affichage = null
      return false
    }
    this.dessinePartie(() => this.update(svg, couleurFond))
    return true
  }

  override setReady4Typesetting(evenMasked = false): void {
    // Going through all copies takes a while, even where there is nothing to typeset.
    const { setReady4Typesetting } = this.getEffectiveGraphicObject()
    if (setReady4Typesetting === CElementGraphique.prototype.setReady4Typesetting) return
    for (const copy of this.copies) copy.setReady4Typesetting(evenMasked)
  }

  override setReady4TypesettingUpdate(): boolean {
    let queued = false
    for (const copy of this.copies) queued = copy.setReady4TypesettingUpdate() || queued
    return queued
  }
}

export class CLieuObjetParPtLie extends CLieuObjetAncetre {
  static override readonly className = 'CLieuObjetParPtLie'
  static override readonly record = fields<CLieuObjetParPtLie>(f => [
    f.ref('pointLieGenerateur', 'CPointLie'),
    f.derivedRefs(locus => locus.chain.of(locus.generateur(), locus.elementAssocie), {
      classVersion: 2,
    }),
  ])

  pointLieGenerateur!: CPointLie

  protected override generateur(): Driver {
    return pointDriver(this.pointLieGenerateur)
  }

  /** The copies stay where they are while the generating point itself is dragged. */
  override dependDePourCapture(element: CElementBase): boolean {
    return element !== this.pointLieGenerateur && this.depDe(element)
  }
}

export class CLieuObjetParVariable extends CLieuObjetAncetre {
  static override readonly className = 'CLieuObjetParVariable'
  static override readonly record = fields<CLieuObjetParVariable>(f => [
    f.ref('variableGeneratrice', 'CVariableBornee'),
    f.derivedRefs(locus => locus.chain.of(locus.generateur(), locus.elementAssocie), {
      classVersion: 2,
    }),
  ])

  variableGeneratrice!: CVariableBornee

  protected override generateur(): Driver {
    return variableDriver(this.variableGeneratrice)
  }
}
