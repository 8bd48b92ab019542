import {
  ComplexCalcParser,
  giveFormula2,
  syntaxValidation,
} from '../calculation/language/CalcParser'
import { addImplicitMult } from '../calculation/language/implicitProducts'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { ObjectNatures } from '../kernel/base/kinds'
import { addQueue } from '../kernel/base/queue'
import type { Position } from '../kernel/base/values'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import {
  getFormula,
  getLatexCode,
  getLatexFormula,
  getSimplifiedLatexFormula,
  setFormula4Prosca,
  valeurDe,
} from '../kernel/figure/listValues'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { lookChanged, redessine, refresh, updateDependants } from '../kernel/model/listDisplay'
import * as fields from '../kernel/model/listFields'
import { getPointByName, rename } from '../kernel/model/listNames'
import type { CElementLigne } from '../objects/geometry/lines'
import type { CPointBase, CPt } from '../objects/geometry/points'
import { executeMacro } from '../objects/macros/press'
import type { CCommentaire } from '../objects/texts/CCommentaire'
import type { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { setFigureActive } from './figureView'
import {
  type FigureListener,
  ignoreFigure,
  ignoreObject,
  listenToFigure,
  listenToObject,
} from './listeners'
import { expectName, expectOne } from './misnamed'
import { PlayerDocuments } from './PlayerDocuments'

const { NPointBase, NTtPoint, NTtObj, NComouLatex, NObjLigne, NLatex } = ObjectNatures

/** Position in the list, or a tag written "#tag". */
export type ObjectKey = number | string

export type { FigureListener }

const allFinite = (...numbers: unknown[]) => numbers.every(n => Number.isFinite(n))
const isFunction = (value: unknown) => typeof value === 'function'

/**
 * The figures of a page and what the page's scripts can do with them. Operations that are asked for
 * something impossible say so in their result and leave the figure as it was.
 */
export class KvxAppLecteur extends PlayerDocuments {
  /** Whoever names a figure or an object that is not there is told which there are. */
  private figure(idDoc: string): CKorvantixDoc | null {
    const doc = this.getDoc(idDoc)
    if (doc === null) expectOne('Aucune figure d’idSvg', idDoc, () => this.getDocsIds())
    return doc
  }

  private object(idDoc: string, key: ObjectKey): CElementBase | null {
    const list = this.figure(idDoc)?.listePr
    const found = list?.getById(key) ?? null
    if (list && found === null) expectName(list, 'Aucun objet', `${key}`)
    return found
  }

  private drawn(idDoc: string, key: ObjectKey): CElementGraphique | null {
    const object = this.object(idDoc, key)
    return object?.estDeNature(NTtObj) ? object : null
  }

  /** A point by its name, or as any object. */
  private point(idDoc: string, key: ObjectKey): CPt | null {
    const doc = this.figure(idDoc)
    if (doc === null) return null
    const byName = typeof key === 'string' && !key.startsWith('#')
    const found = byName ? getPointByName(doc.listePr, key) : this.drawn(idDoc, key)
    if (byName && found === null) expectName(doc.listePr, 'Aucun point', key)
    return found?.estDeNature(NTtPoint) ? found : null
  }

  private freePoint(idDoc: string, key: ObjectKey): CPointBase | null {
    const point = this.point(idDoc, key)
    return point?.estDeNature(NPointBase) ? point : null
  }

  /** Tells the author of a page that updates what it has not displayed. */
  private expectDisplay(doc: CKorvantixDoc): void {
    addQueue(() => {
      if (!doc.isDisplayed) throw new Error('Il faut appeler display avant update')
    }, doc.idDoc)
  }

  // Points

  /** Moves a free point; with `update` the result completes when the figure has followed. */
  setPointPosition(
    idDoc: string,
    point: ObjectKey,
    x: number,
    y: number,
    update = true,
  ): boolean | Promise<unknown> {
    if (!allFinite(x, y)) {
      console.error(Error(`${allFinite(x) ? 'y' : 'x'} doit être un nombre`))
      return false
    }
    const found = this.freePoint(idDoc, point)
    if (found === null) return false
    found.placeEn(x, y)
    if (!update) return true
    const list = found.listeProprietaire
    list.recalcule(list.dependantsDe(found), false)
    return updateDependants(list, found)
  }

  translatePoint(idDoc: string, point: ObjectKey, dx: number, dy: number, update = true): boolean {
    const found = this.freePoint(idDoc, point)
    if (found === null || !allFinite(dx, dy)) return false
    this.setPointPosition(idDoc, point, found.x + dx, found.y + dy, update)
    return true
  }

  /** Both coordinates are NaN while the point does not exist. */
  getPointPosition(idDoc: string, point: ObjectKey): Position | null {
    const found = this.point(idDoc, point)
    if (found === null) return null
    return found.aUnePlace() ? { x: found.x, y: found.y } : { x: Number.NaN, y: Number.NaN }
  }

  // Appearance and texts

  setText(idDoc: string, id: ObjectKey, text: string | number, update = true): boolean {
    const object = this.drawn(idDoc, id) as CCommentaire | null
    if (typeof text !== 'string' && typeof text !== 'number') {
      console.error(Error('Appel de setText avec un 3ème argument non string'))
      return false
    }
    if (!object?.estDeNature(NComouLatex)) return false
    object.donneChaine(String(text))
    lookChanged(object, update)
    return true
  }

  setVisible(idDoc: string, id: ObjectKey, visible: boolean, update = true): boolean {
    const object = this.drawn(idDoc, id)
    if (!object?.existe) return false
    if (visible) object.montre()
    else object.cache()
    if (update) redessine(object.listeProprietaire, [object])
    return true
  }

  setColor(
    idDoc: string,
    id: ObjectKey,
    red: number,
    green: number,
    blue: number,
    update = true,
    opacity = 1,
  ): boolean {
    const object = this.drawn(idDoc, id)
    if (!object?.existe || !allFinite(red, green, blue, opacity)) return false
    object.donneCouleur(new RgbaColor(red, green, blue, opacity))
    lookChanged(object, update)
    return true
  }

  /** `null` or "" keeps the dash pattern, or the width, as it is. */
  setLineStyle(
    idDoc: string,
    id: ObjectKey,
    style: number | string | null,
    width: number | string | null = null,
    update = true,
  ): boolean {
    const object = this.drawn(idDoc, id) as CElementLigne | null
    if (!object?.existe || !object.estDeNature(NObjLigne)) return false
    const kept = (value: number | string | null, now: number) =>
      value === null || value === '' ? now : Number.parseInt(String(value), 10)
    const dash = kept(style, object.style.style)
    const strokeWidth = kept(width, object.style.strokeWidth)
    if (!(dash >= 0 && dash <= 5) || !(strokeWidth > 0 && strokeWidth <= 12)) return false
    object.setLineStyle(new StrokeStyle(object.listeProprietaire, dash, strokeWidth), update)
    return true
  }

  getSVGElement(idDoc: string, id: ObjectKey): SVGElement | null {
    return this.drawn(idDoc, id)?.g ?? null
  }

  setTag(idDoc: string, id: string, tag: string): CElementBase | null {
    const list = this.figure(idDoc)?.listePr
    if (list === undefined) return null
    expectName(list, 'Aucun objet d’id', id)
    return list.setTag(id, String(tag))
  }

  rename(idDoc: string, oldName: string, newName: string): void {
    const doc = this.figure(idDoc)
    if (!doc?.svg || typeof newName !== 'string') return
    expectName(doc.listePr, 'Aucun nom', oldName)
    rename(doc.listePr, oldName, newName, doc.svg)
  }

  // The figure as a whole

  zoom(idDoc: string, x: number, y: number, ratio: number, update = true): boolean {
    const doc = this.figure(idDoc)
    if (doc === null || !allFinite(x, y, ratio) || ratio <= 0) return false
    doc.listePr.zoom(x, y, ratio)
    if (update) refresh(doc.listePr)
    return true
  }

  translate(idDoc: string, dx: number, dy: number, update = true): boolean {
    const doc = this.figure(idDoc)
    if (doc === null || !allFinite(dx, dy)) return false
    if (doc.listePr.translateDe(dx, dy) && update) refresh(doc.listePr)
    return true
  }

  updateFigure(idDoc: string): true | undefined {
    const doc = this.figure(idDoc)
    if (doc === null) {
      console.error(Error(`Aucun document d’id ${idDoc}`))
      return undefined
    }
    this.expectDisplay(doc)
    refresh(doc.listePr)
    return true
  }

  updateDisplay(idDoc: string): void {
    const doc = this.figure(idDoc)
    if (doc === null) {
      console.error(Error(`Aucun document d’id ${idDoc}`))
      return
    }
    this.expectDisplay(doc)
    redessine(doc.listePr, doc.listePr.col)
  }

  calculate(idDoc: string, random = false): void {
    const doc = this.figure(idDoc)
    if (doc?.svg) doc.listePr.positionneFull(random === true, doc.dimf)
  }

  /** Lets the user act on a figure, or only look at it. */
  setActive(idDoc: string, active: boolean): void {
    const doc = this.figure(idDoc)
    if (doc !== null) setFigureActive(doc, active)
  }

  // Listeners

  addEventListener(
    idDoc: string,
    id: ObjectKey,
    eventName: string,
    callback: FigureListener,
  ): boolean {
    const object = this.drawn(idDoc, id)
    if (object === null || !isFunction(callback)) return false
    listenToObject(object, eventName, callback)
    return true
  }

  removeEventListener(idDoc: string, id: ObjectKey, eventName: string): boolean {
    const object = this.drawn(idDoc, id)
    return object !== null && ignoreObject(object, eventName)
  }

  /** Tells the page of an event anywhere in a figure that can be acted on. */
  addCallBackToSVGListener(idDoc: string, eventName: string, callback: FigureListener): boolean {
    const doc = this.figure(idDoc)
    if (!doc?.svg || !isFunction(callback)) return false
    listenToFigure(doc, eventName, callback)
    return true
  }

  removeCallBackToSVGListener(idDoc: string, eventName: string): boolean {
    const doc = this.figure(idDoc)
    return doc !== null && ignoreFigure(doc, eventName)
  }

  // Calculations and formulas

  /** Answers a question to a figure; `unknown` when there is none, or when a text of it is no text. */
  private ask<T>(
    idDoc: string,
    unknown: T,
    question: (list: CListeObjets) => T,
    ...texts: readonly unknown[]
  ): T {
    const list = this.figure(idDoc)?.listePr
    const isAsked = list !== undefined && texts.every(text => typeof text === 'string')
    return isAsked ? question(list) : unknown
  }

  /** The same about a calculation or function. */
  private calculation<T>(
    idDoc: string,
    unknown: T,
    name: string,
    question: (list: CListeObjets) => T,
    ignoreCase = false,
  ): T {
    const answer = (list: CListeObjets) => {
      const found = question(list)
      if ((found ?? unknown) === unknown) expectName(list, 'Aucun calcul', name, ignoreCase)
      return found
    }
    return this.ask(idDoc, unknown, answer, name)
  }

  /** -1 also where there is no value: a test of existence in the figure tells the two apart. */
  override valueOf(idDoc?: string, name = '', ignoreCase = false): number {
    // The language asks objects for their value, too.
    if (idDoc === undefined) return -1
    const value = (list: CListeObjets) => valeurDe(list, name, ignoreCase)
    return this.calculation(idDoc, -1, name, value, ignoreCase)
  }

  getFormula(idDoc: string, name: string, ignoreCase = false): string | null {
    const formula = (list: CListeObjets) => getFormula(list, name, ignoreCase)
    return this.calculation<string | null>(idDoc, '', name, formula, ignoreCase)
  }

  giveFormula2(idDoc: string, name: string, formula: string | number): boolean {
    if (typeof formula !== 'string' && typeof formula !== 'number') return false
    return this.calculation(idDoc, false, name, list => giveFormula2(list, name, formula))
  }

  setFormula4Prosca(idDoc: string, name: string, vectors: readonly string[]): void {
    this.calculation(idDoc, false, name, list => setFormula4Prosca(list, name, vectors))
  }

  getLatexFormula(idDoc: string, name: string): string {
    return this.calculation(idDoc, '', name, list => getLatexFormula(list, name))
  }

  getSimplifiedLatexFormula(idDoc: string, name: string): string {
    return this.calculation(idDoc, '', name, list => getSimplifiedLatexFormula(list, name))
  }

  getLatexCode(idDoc: string, which: ObjectKey): string {
    if (typeof which === 'string' && this.object(idDoc, which) === null) return ''
    return this.ask(idDoc, '', list => getLatexCode(list, which))
  }

  /** The rest of the first LaTeX text that begins with `prefix`. */
  getLatex(idDoc: string, prefix: string): string {
    return this.ask(
      idDoc,
      '',
      list => {
        const found = list.col.find(
          object =>
            object.estDeNature(NLatex) &&
            (object as CCommentaire).chaineCommentaire.startsWith(prefix),
        )
        return (found as CCommentaire | undefined)?.chaineCommentaire.slice(prefix.length) ?? ''
      },
      prefix,
    )
  }

  syntaxValidation(idDoc: string, name: string, formula: string, implicitMult = true): boolean {
    if (typeof formula !== 'string') return false
    const validation = (list: CListeObjets) => syntaxValidation(list, name, formula, implicitMult)
    return this.calculation(idDoc, false, name, validation)
  }

  addImplicitMult(idDoc: string, formula: string): string {
    return this.ask(idDoc, formula, list => addImplicitMult(list, formula), formula)
  }

  calcVectOK(idDoc: string, formula: string, vectorNames: readonly string[]) {
    const list = this.figure(idDoc)?.listePr
    if (list === undefined) return false
    const tree = typeof formula === 'string' ? ComplexCalcParser.read(list, formula) : null
    if (tree === null) return { syntaxOK: false, syntaxVecOK: false, isVec: false }
    return {
      syntaxOK: true,
      syntaxVecOK: tree.isCalcOK4Vect(vectorNames),
      isVec: tree.isCalcVect(vectorNames),
    }
  }

  // Formula fields, named after the calculation that is typed in them

  fieldsValidation(idDoc: string): boolean {
    return this.ask(idDoc, false, fields.fieldsValidation)
  }

  private field<T>(
    idDoc: string,
    unknown: T,
    name: string,
    question: (list: CListeObjets) => T,
  ): T {
    return this.ask(idDoc, unknown, list => {
      expectName(list, 'Aucun champ', name)
      return question(list)
    })
  }

  fieldValidation(idDoc: string, name: string): boolean {
    return this.field(idDoc, false, name, list => fields.fieldValidation(list, name))
  }

  getFieldValue(idDoc: string, name: string): string {
    return this.field(idDoc, 'error', name, list => fields.getFieldValue(list, name))
  }

  activateField(idDoc: string, name: string): void {
    this.field(idDoc, undefined, name, list => fields.activateField(list, name))
  }

  activateFirstEmptyField(idDoc: string): void {
    this.ask(idDoc, undefined, fields.activateFirstEmptyField)
  }

  activateFirstInvalidField(idDoc: string): void {
    this.ask(idDoc, undefined, fields.activateFirstInvalidField)
  }

  activateFirstInvalidOrEmptyField(idDoc: string): void {
    this.ask(idDoc, undefined, fields.activateFirstInvalidOrEmptyField)
  }

  setEditorsEmpty(idDoc: string): void {
    this.ask(idDoc, undefined, fields.setEditorsEmpty)
  }

  setEditorValue(idDoc: string, name: string, value: string | number): void {
    this.field(idDoc, undefined, name, list => fields.setEditorValue(list, name, `${value ?? ''}`))
  }

  setEditorCharset(idDoc: string, name: string, charset: string): void {
    const field = this.field(idDoc, undefined, name, list => fields.getField(list, name))
    if (field) (field as CElementBase as CEditeurFormule).charset = charset
  }

  setEditorCallBackOK(idDoc: string, name: string, callback: () => void): void {
    this.field(idDoc, undefined, name, list => fields.setEditorCallBackOK(list, name, callback))
  }

  setEditorsSize(idDoc: string, size: number): void {
    if (!allFinite(size) || size <= 0) return
    this.ask(idDoc, undefined, list => {
      const editors = list.col.filter(o => o.estDeNature(ObjectNatures.NEditeurFormule))
      addQueue(() => {
        for (const editor of editors) (editor as CEditeurFormule).setEditorSize(size)
      }, idDoc)
      redessine(list, editors)
    })
  }

  // Macros

  executeMacro(idDoc: string, title: string): void {
    this.ask(idDoc, false, list => {
      expectName(list, 'Aucune macro', title)
      return executeMacro(list, title)
    })
  }
}
