import { throwsAnew } from '../calculation/tree/randomCalls'
import { antecedentsOf } from '../editing/antecedents'
import { insereElement, reclasseVersFinApres } from '../editing/order'
import { keepOpen } from '../editing/reserved'
import { getEnonce } from '../editing/solution'
import { Kept } from '../kernel/base/Kept'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { addQueue } from '../kernel/base/queue'
import type { WindowSize } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { creePaneVariables, removePaneVariables } from '../kernel/model/listFields'
import {
  determineDependancesCommentaires,
  genereNomPourPoint,
  nameChanged,
} from '../kernel/model/listNames'
import { answer } from '../kernel/model/pauses'
import type { Exercise } from './Exercise'

/** The figure on the page, to which tools add objects and from which they take them. */
export class EditedFigure extends Kept {
  readonly svg: SVGSVGElement
  doc: CKorvantixDoc
  /** The figure is an exercise, which the user solves. */
  exercise: Exercise | null = null

  constructor(svg: SVGSVGElement, doc: CKorvantixDoc) {
    super()
    this.svg = svg
    this.doc = doc
  }

  get listePr(): CListeObjets {
    return this.doc.listePr
  }

  get dimf(): WindowSize {
    return this.doc.dimf
  }

  ajouteElement(object: CElementBase): void {
    const { listePr: list } = this
    // As far in front as it can be: what the user made before it can use it too.
    if (object.estDeNatureCalcul(CalcNatures.NVariable)) {
      insereElement(list, object, this.exercise?.nbObjInit ?? 1)
      return
    }
    list.add(object)
    object.metAJour()
    list.recalcule([object], false)
    this.affiche([object])
  }

  /** Draws objects that the figure has just got. */
  affiche(objects: readonly CElementBase[]): void {
    const { doc } = this
    const { svg } = doc
    if (!svg) return
    for (const object of objects)
      if (object.estDeNature(ObjectNatures.NTtObj) && !object.estElementIntermediaire())
        object.creeAffichage(svg, !doc.masquesVisibles, doc.couleurFond)
    answer(doc.listePr, objects)
    this.raiseStatement()
  }

  /** What an exercise asks for lies over whatever the pupil draws. */
  protected raiseStatement(): void {
    const { exercise, listePr: list } = this
    const statement = exercise && getEnonce(list, exercise.nbObjInit)
    if (statement) addQueue(() => statement.g?.parentNode?.append(statement.g), list.id)
  }

  /**
   * Gives an object other values; what is built on it follows. It goes behind what it is now built on:
   * a picture whose width counts in units behind the unit length. Values of an object that it refers to
   * stand under that property.
   */
  modifie<T extends CElementBase>(object: T, values: Partial<T>): void {
    const { listePr: list } = this
    const isVariable = object.estDeNatureCalcul(CalcNatures.NVariable)
    if (isVariable) removePaneVariables(list)
    const name = object.getNom()
    const own: Record<string, unknown> = { ...values }
    for (const [name, value] of Object.entries(own)) {
      const other = object[name as keyof T]
      if (!(other instanceof CElementBase) || value?.constructor !== Object) continue
      this.modifie(other, value)
      delete own[name]
    }
    Object.assign(object, own).filled()
    if ('nomCalcul' in own) keepOpen(object, name)
    const [last] = [...antecedentsOf(object)].sort((a, b) => b.index - a.index)
    if (last?.index > object.index) reclasseVersFinApres(list, object, last)
    if (isVariable) creePaneVariables(list)
    // The object can have another name.
    determineDependancesCommentaires(list)
    list.initialiseDependances()
    const followers = throwsAnew(list) ? list.col : list.dependantsDe(object)
    for (const follower of followers) follower.metAJour()
    list.recalcule(followers, false, true)
    answer(list, followers)
  }

  /** Whether the user may change an object; in an exercise, those that were given stay as they are. */
  isOwn(object: CElementBase): boolean {
    return object.index >= (this.exercise?.nbObjInit ?? 0)
  }

  /** An object with the same definition, if the user has made one; rather one that can be seen. */
  objetDejaCree(object: CElementBase): CElementBase | null {
    const same = (other: CElementBase) =>
      other !== object &&
      this.isOwn(other) &&
      other.className === object.className &&
      !other.estElementIntermediaire() &&
      other.confonduAvec(object)
    const found = this.listePr.col.filter(same)
    return found.find(other => !(other as CElementGraphique).masque) ?? found[0] ?? null
  }

  genereNomPourPoint(): string {
    return genereNomPourPoint(this.listePr)
  }

  nomme(object: CElementGraphique, name: string, hidden = false): void {
    object.donneNom(name)
    object.nomMasque = hidden
    if (object.g !== null) object.updateName(this.svg, true)
    nameChanged(object)
  }
}
