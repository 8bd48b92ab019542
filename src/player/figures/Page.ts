import { MatrixCalcParser } from '../../calculation/language/CalcParser'
import { CFonc, CFoncNVar } from '../../calculation/objects/CCalcul'
import type { CValDyn } from '../../calculation/objects/CValDyn'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CCalcMat, CMatrice, CMatriceParForm } from '../../calculation/objects/matrices'
import { CMesureX } from '../../calculation/objects/measures'
import { type RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { asWhole } from '../../kernel/base/numbers'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { centred, colours, type Definition, handle, hidden, type Look } from '../../objects/Builder'
import { CSurfacePolygone } from '../../objects/display/surfaces'
import { CPointDansRepere } from '../../objects/geometry/derivedPoints'
import { CRepere } from '../../objects/geometry/frame'
import { CLieuObjetParVariable } from '../../objects/geometry/objectLoci'
import type { CPointBase, CPt } from '../../objects/geometry/points'
import { CPolygone } from '../../objects/geometry/polygons'
import { CPointBaseEnt } from '../../objects/geometry/regionPoints'
import { CSegment } from '../../objects/geometry/segments'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { CValeurAffichee } from '../../objects/texts/CValeurAffichee'
import { pageSize, Recipe } from './Recipe'

export type TextLook = Definition<CAffLiePt>

/** Two numbers, as formulas. */
type Ends = readonly [string, string]

/** A figure with what stands around one in a school book: sliders, formulas to type, texts. */
export class Page extends Recipe {
  constructor(angles: 'degree' | 'radian') {
    super(angles)
    // In a smaller window some of it would be out of reach.
    this.doc.dimMinFig = pageSize
  }

  /** A place of the page. */
  pin(x: number, y: number): CPointBase {
    return this.point(x, y, { masque: true, fixed: true })
  }

  /** A frame with its origin at a place and its units in pixels. */
  plane(x: number, y: number, unitX: number, unitY = unitX): CRepere {
    const [o, i, j] = [this.pin(x, y), this.pin(x + unitX, y), this.pin(x, y - unitY)]
    return this.add(CRepere, { o, i, j, ...hidden })
  }

  /** A point of a frame; most are only there for what is built on them. */
  override at(rep: CRepere, abs: string, ord: string, look: Look = hidden): CPointDansRepere {
    const definition = { rep, abs: this.value(abs), ord: this.value(ord), nomMasque: true }
    return this.add(CPointDansRepere, { ...definition, ...look })
  }

  text(pointLie: CPt, chaineCommentaire: string, look: TextLook = {}): CCommentaire {
    return this.add(CCommentaire, {
      pointLie,
      chaineCommentaire,
      taillePolice: 15,
      couleur: colours.ink,
      ...look,
    })
  }

  /** A text at a place of the page, which is there while a formula is true. */
  textWhile(
    test: string,
    [x, y]: readonly [number, number],
    chaineCommentaire: string,
    look?: TextLook,
  ): void {
    this.text(this.at(this.plane(x, y, 1), `0/(${test})`, '0'), chaineCommentaire, look)
  }

  /** A filled polygon, with a border only where that has a colour. */
  filled(corners: readonly CPt[], couleur: RgbaColor, border?: RgbaColor): CSurfacePolygone {
    const bord = this.add(CPolygone, {
      colPoints: [...corners, corners[0]],
      masque: border === undefined,
      couleur: border ?? couleur,
    })
    return this.add(CSurfacePolygone, { bord, couleur })
  }

  /** The corners of a rectangle between two abscissae and two ordinates of a frame. */
  rectangle(rep: CRepere, [x1, x2]: Ends, [y1, y2]: Ends): readonly CPt[] {
    return [this.at(rep, x1, y1), this.at(rep, x2, y1), this.at(rep, x2, y2), this.at(rep, x1, y2)]
  }

  /** A sheet under sliders and formulas, so that they can be read whatever lies behind them. */
  panel(left: number, top: number, width: number, height: number): void {
    const corners = this.rectangle(this.plane(left, top, 1), ['0', `${width}`], ['0', `-${height}`])
    this.filled(corners, colours.paper, colours.faint)
  }

  line(point1: CPt, point2: CPt, couleur = colours.ink, dash = 0, width = 1): CSegment {
    const style = this.style(dash, width)
    return this.add(CSegment, { point1, point2, couleur, style, nomMasque: true })
  }

  fonction(nomCalcul: string, formula: string, ...names: string[]): CFonc | CFoncNVar {
    const calcul = this.formula(formula, names)
    return names.length === 1
      ? this.add(CFonc, { nomCalcul, calcul, nomsVariables: names[0] })
      : this.add(CFoncNVar, { nomCalcul, calcul, nomsVariables: names })
  }

  /** A whole number that runs between two others while loci are drawn. */
  running(nomCalcul: string, valeurMini: number, valeurMaxi: number): CVariableBornee {
    return this.add(CVariableBornee, {
      nomCalcul,
      valeur: valeurMini,
      valeurMini,
      valeurMaxi,
      valeurPas: 1,
      chaineValeurMini: String(valeurMini),
      chaineValeurMaxi: String(valeurMaxi),
      chaineValeurPas: '1',
    })
  }

  /**
   * Shows an object once for each value of a running number, or as many times as a formula says; the object
   * alone is hidden.
   */
  repeat<T extends CElementGraphique>(
    variableGeneratrice: CVariableBornee,
    elementAssocie: T,
    count?: string,
  ): CLieuObjetParVariable {
    elementAssocie.cache()
    const { valeurMini, valeurMaxi } = variableGeneratrice
    const nombreTraces = this.value(count ?? String(valeurMaxi - valeurMini + 1))
    const { couleur } = elementAssocie
    return this.add(CLieuObjetParVariable, {
      elementAssocie,
      variableGeneratrice,
      nombreTraces,
      couleur,
    })
  }

  /** A number and its place, shown for each value of a running one. */
  values(variable: CVariableBornee, valeurAssociee: CValDyn, pointLie: CPt, look: TextLook): void {
    const text = { ...centred, taillePolice: 13, couleur: colours.ink, nombreDecimales: 6, ...look }
    this.repeat(variable, this.add(CValeurAffichee, { valeurAssociee, pointLie, ...text }))
  }

  /**
   * A point that is dragged from step to step along the first axis of a frame, between two of them; gives
   * the formula of their number.
   */
  stepping(name: string, rep: CRepere, abs: number, [least, most]: Ends): string {
    const pointMesure = this.add(CPointBaseEnt, {
      rep,
      abs,
      absLibres: false,
      ordLibres: false,
      nomMasque: true,
      ...handle,
      absMin: this.value(least),
      absMax: this.value(most),
      ordMin: this.value('0'),
      ordMax: this.value('0'),
    })
    this.add(CMesureX, { repereAssocie: rep, pointMesure, nomCalcul: `${name}'` })
    return `intgr(${name}'+0.5)`
  }

  /** A number that is set by dragging a point from step to step. */
  slider(
    name: string,
    [from, to, step]: readonly [number, number, number],
    now: number,
    place: readonly [number, number, number?],
  ): void {
    const stepsTo = (value: number) => Math.round((value - from) / step)
    // Whole numbers up to the quotient, so that each value is the decimal number that it shows
    const value = (done: string) => `(${asWhole(from / step)}+${done})/${asWhole(1 / step)}`
    this.cursor(name, value, [stepsTo(now), stepsTo(to)], place)
  }

  /** The same between two numbers that can change. */
  track(
    name: string,
    [from, to]: Ends,
    [now, steps]: readonly [number, number],
    place: readonly [number, number, number?],
  ): void {
    const value = (done: string) => `(${from}*${steps}+(${to}-${from})*${done})/${steps}`
    this.cursor(name, value, [now, steps], place)
  }

  /** The track of both, whose steps a formula makes a number of. */
  private cursor(
    name: string,
    value: (done: string) => string,
    [now, steps]: readonly [number, number],
    [x, y, length = 120]: readonly [number, number, number?],
  ): void {
    const rep = this.plane(x, y, length / steps)
    const end = this.pin(x + length, y)
    this.line(rep.o, end, colours.faint, StrokeStyle.styleTraitContinu, 3)
    this.calculation(name, value(this.stepping(name, rep, now, ['0', `${steps}`])))
    const look = { alignementVertical: CAffLiePt.alignVerCent, decX: 12 }
    this.text(end, `#I${name}#N = #Val(${name},3)`, look)
  }

  /** The function or calculation of a name. */
  named(name: string): CFonc {
    return this.list.col.find(object => object.getNom() === name) as CElementBase as CFonc
  }

  /** A field in which the formula of a number or function is typed. */
  field(name: string, enTete: string, nbcol: number, x: number, y: number): CEditeurFormule {
    return this.fieldAt(this.pin(x, y), name, enTete, nbcol, 15)
  }

  private fieldAt(
    pointLie: CPt,
    name: string,
    enTete: string,
    nbcol: number,
    taillePolice: number,
  ): CEditeurFormule {
    return this.add(CEditeurFormule, {
      calculAssocie: this.named(name),
      enTete,
      nbcol,
      pointLie,
      taillePolice,
      couleur: colours.ink,
    })
  }

  /**
   * A table in which numbers are typed, `width` of them in a row, below some rows of another one; as many
   * are there as a formula says. The matrix of the name holds them all.
   */
  cells(
    name: string,
    values: readonly number[],
    count: string,
    [x, y, above = '0']: readonly [number, number, string?],
    width = 12,
  ): void {
    const rep = this.plane(x, y, 44, 25)
    const digits = width === 1 ? 8 : 3
    const terms = values.map((value, k) => {
      const cell = `${name}${k + 1}`
      this.calculation(cell, String(value))
      const row = `-(${Math.floor(k / width)}+${above})`
      this.fieldAt(this.at(rep, `${k % width}/(${k}<${count})`, row), cell, ' ', digits, 13)
      return this.value(cell)
    })
    this.add(CMatrice, { nomCalcul: name, tabVal: [terms] })
  }

  /** A matrix of formulas. */
  table(nomCalcul: string, rows: readonly (readonly string[])[]): void {
    const tabVal = rows.map(row => row.map(term => this.value(term)))
    this.add(CMatrice, { nomCalcul, tabVal })
  }

  /** A matrix of some rows and columns, its terms given by a formula in `i` and `j`. */
  grid(nomCalcul: string, formula: string, size: readonly (number | string)[]): void {
    const calcul = this.formula(formula, ['i', 'j'])
    const [nbrow, nbcol] = size.map(count => this.value(String(count)))
    this.add(CMatriceParForm, { nomCalcul, calcul, nbrow, nbcol })
  }

  /** One of a single row. */
  row(nomCalcul: string, formula: string, count: string): void {
    this.grid(nomCalcul, formula, [1, count])
  }

  /** The same in order, the least first. */
  sorted(name: string, formula: string, count: string): void {
    this.row(`${name}'`, formula, count)
    const calcul = this.formula(`sortbyrow(${name}',1)`, null, MatrixCalcParser)
    this.add(CCalcMat, { nomCalcul: name, calcul })
  }

  /** A square in the colour of what is written beside it, while a formula is true. */
  swatch(x: number, y: number, couleur: RgbaColor, shown = '1'): void {
    const corners = this.rectangle(this.plane(x, y, 5), [`-1/(${shown})`, '1'], ['-1', '1'])
    this.filled(corners, couleur)
  }
}
