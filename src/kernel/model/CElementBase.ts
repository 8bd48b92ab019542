import { forgetDependencies, stampFor } from '../base/dependencyStamp'
import { CalcNatures, type NatureMask, ObjectNatures, type OfKind } from '../base/kinds'
import type { WindowSize } from '../base/values'
import type { CElementGenerique } from '../figure/CElementGenerique'
import type { CImplementationProto } from '../figure/CImplementationProto'
import type { CListeObjets } from './CListeObjets'
import { COb } from './COb'
import {
  copyRecord,
  dependsThroughRecord,
  drawAnew,
  fields,
  forgetValues,
  loopDependsThroughRecord,
  readReference,
  referencedObjects,
  replaceInRecord,
  sameRecord,
  writeReference,
} from './record'

/** While an object is asked what it is built on: those whom the question has reached. */
let reached: CElementBase[] | null = null

/** Objects whose dependencies are being asked for one another. */
let nesting = 0
const deepestNesting = 20

/**
 * Base of every figure object, drawn or not. The list recomputes its objects in construction order
 * with `positionne`; an object whose antecedents or formulas fail says so in `existe`, and what is
 * built on it follows.
 */
export class CElementBase extends COb {
  static override readonly className: string = 'CElementBase'
  static override readonly record = fields<CElementBase>(f => [
    f.bool('estElementFinal'),
    f.custom({
      name: 'impProto',
      read(object, stream, list) {
        object.impProto = readReference(
          stream,
          list,
          'CImplementationProto',
        ) as CImplementationProto | null
      },
      write: (object, stream, list) => writeReference(stream, list, object.impProto),
      copy(from, to, source, target) {
        to.impProto = target.get(source.indexOf(from.impProto)) as CImplementationProto | null
      },
    }),
  ])

  /** Header of the implemented construction to which the object belongs. */
  impProto: CImplementationProto | null = null
  /** Within a construction: one of its results, not a step on the way. */
  estElementFinal = false
  /** Position in the owning list, -1 outside. */
  index = -1
  /** The source slot for which the object stands while a construction is read or applied. */
  elementGeneriqueAssocie: CElementGenerique | null = null
  existe = false
  /** What its last recomputation took, see `computeInTurn`; infinite for one that is too heavy. */
  work = 0
  /** Last answers of `depDe` and `dependDePourBoucle`, see `stampFor`. */
  private answered = 0
  private answeredForLoop = 0

  /** Graphic kind. */
  getNature(): NatureMask {
    return ObjectNatures.NAucunObjet
  }

  /** Calculation kind. */
  getNatureCalcul(): NatureMask {
    return CalcNatures.NAucunCalcul
  }

  estDeNature<T extends CElementBase>(mask: NatureMask<T>): this is OfKind<this & T> {
    return this.getNature().isOfNature(mask)
  }

  estDeNatureCalcul<T extends CElementBase>(mask: NatureMask<T>): this is OfKind<this & T> {
    return this.getNatureCalcul().isOfNature(mask)
  }

  /** The name by which the object is looked up. */
  getNom(): string {
    return ''
  }

  /** How consoles and errors name it. */
  override toString(): string {
    const { nom = '' } = this as { nom?: string }
    return `${this.className} ${this.getNom() || nom}`.trim()
  }

  /** Rebuilds what the object derives from its definition, before the next `positionne`. */
  metAJour(): void {}

  /** Adds the objects this one is built from, which blink with it in the protocol. */
  ajouteAntecedents(list: CListeObjets, _app?: unknown): void {
    for (const object of referencedObjects(this)) list.add(object)
  }

  /** A copy for another list, built on the objects that stand there at the same places. */
  getClone(source: CListeObjets, target: CListeObjets): this {
    return copyRecord(this, source, target)
  }

  /** Takes the computed state, not the definition, of an object of the same class. */
  setClone(other: CElementBase): void {
    this.existe = other.existe
  }

  /** Recomputes the object from what it is built on. Must leave `existe` false, never throw. */
  positionne(_infoRandom: boolean, _dimf: WindowSize): void {
    this.existe = true
  }

  /** `positionne` that also evaluates constant formulas again. */
  positionneFull(infoRandom: boolean, dimf: WindowSize): void {
    forgetValues(this)
    this.positionne(infoRandom, dimf)
  }

  /** Draws new random values, which the next `positionne` shows. */
  nouveauTirage(): void {
    drawAnew(this)
  }

  initialisePourDependance(): void {
    forgetDependencies()
  }

  /** Whether the object must be recomputed when `element` changes; the last answer is kept. */
  depDe(element: COb): boolean {
    const stamp = stampFor(element)
    if (this.answered >= stamp) return this.answered !== stamp
    if (reached !== null) {
      reached.push(this)
      this.answered = stamp
      return false
    }
    const answer =
      element === this ||
      element === this.impProto ||
      this.afterOthers(
        object => object.depDe(element),
        () => this.dependsOn(element),
      )
    this.answered = answer ? stamp + 1 : stamp
    return answer
  }

  /**
   * Asks a question that the object passes on to what it is built on. Thousands of objects built on
   * one another would exhaust the stack: then those before this one are asked first, in their order.
   */
  private afterOthers(ask: (object: CElementBase) => void, answer: () => boolean): boolean {
    const asked = nesting
    if (asked >= deepestNesting) {
      nesting = 0
      for (const object of this.listeProprietaire.col) {
        if (object === this) break
        ask(object)
      }
    }
    nesting = asked + 1
    try {
      return answer()
    } finally {
      nesting = asked
    }
  }

  /** Whether something the object is built on depends on `element`. */
  protected dependsOn(element: COb): boolean {
    return dependsThroughRecord(this, element)
  }

  /**
   * What the object is built on, as far back as `first`, itself and headers of constructions
   * included: all that it `depDe`, found in one walk.
   */
  antecedentsDepuis(first: CElementBase): ReadonlySet<CElementBase> {
    const nobody = new COb(this.listeProprietaire)
    const walk: CElementBase[] = []
    reached = walk
    try {
      this.depDe(nobody)
      for (const object of walk) if (object.index >= first.index) object.dependsOn(nobody)
    } finally {
      reached = null
    }
    return new Set([...walk, ...walk.flatMap(object => object.impProto ?? [])])
  }

  /** `depDe` as loop macros ask it: construction headers don't count. */
  dependDePourBoucle(element: COb): boolean {
    const stamp = stampFor(element)
    if (this.answeredForLoop >= stamp) return this.answeredForLoop !== stamp
    const answer =
      element === this ||
      this.afterOthers(
        object => object.dependDePourBoucle(element),
        () => loopDependsThroughRecord(this, element),
      )
    this.answeredForLoop = answer ? stamp + 1 : stamp
    return answer
  }

  /** `depDe` as asked while `element` is being dragged. */
  dependDePourCapture(element: COb): boolean {
    return this.depDe(element)
  }

  /** Whether both have the same definition, so that the editor can refuse a duplicate. */
  confonduAvec(other: CElementBase): boolean {
    return this === other
  }

  /** For `confonduAvec`: the same class, built on the same objects and equal values. */
  protected memeDefinition(other: CElementBase): boolean {
    return sameRecord(this, other)
  }

  remplacePoint(old: CElementBase, replacement: CElementBase): void {
    replaceInRecord(this, old, replacement)
  }

  /** A step of an implemented construction: neither drawn nor designated. */
  estElementIntermediaire(): boolean {
    return !this.estElementFinal && this.impProto !== null
  }

  /** Whether the object needs the name of `element`. */
  nomIndispensable(_element: CElementBase): boolean {
    return false
  }

  estCapturableSouris(): boolean {
    return true
  }

  /** Whether the object owns a page element beside its drawing. */
  hasComponent(): boolean {
    return false
  }

  showComponent(_visible: boolean): void {}

  deleteComponent(): void {}

  /** Queues the typesetting of the LaTeX that the object shows. */
  setReady4Typesetting(_evenMasked = false): void {}

  /** The same after a recomputation, where the LaTeX has changed; true when something was queued. */
  setReady4TypesettingUpdate(): boolean {
    return false
  }
}
