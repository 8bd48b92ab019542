import { CalcParser } from '../calculation/language/CalcParser'
import { CCalcul } from '../calculation/objects/CCalcul'
import { CValeur, CValeurAngle } from '../calculation/objects/CValeur'
import { CLongueur, CMesureX, CMesureY } from '../calculation/objects/measures'
import type { CCb, Names } from '../calculation/tree/CCb'
import { withFunctionKeys } from '../calculation/tree/functionTable'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { PointMotifs } from '../kernel/base/styles'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import { CPointImage } from './display/images'
import { CRotation, CSymetrieAxiale, CTranslation } from './display/transformations'
import { CPointDansRepere } from './geometry/derivedPoints'
import type { CRepere } from './geometry/frame'
import type { CDroite } from './geometry/lines'
import { CPointLieDroite } from './geometry/linkedPoints'
import { CPointBase, type CPt } from './geometry/points'
import { CPolygone } from './geometry/polygons'
import { CSegment } from './geometry/segments'
import { CAffLiePt } from './texts/CAffLiePt'
import './registerAll'

/** What `create` takes for a class. */
export type Definition<T extends CElementBase> = Parameters<typeof create<T>>[2]

/** How a point shows: its name, where that lies, or nothing at all. */
export type Look = Partial<
  Pick<
    CPt,
    'nom' | 'masque' | 'nomMasque' | 'decX' | 'decY' | 'tag' | 'fixed' | 'couleur' | 'motif'
  >
>

/** The colours of all worked figures; whatever can be dragged has one of its own. */
export const colours = {
  ink: new RgbaColor(38, 50, 56),
  soft: new RgbaColor(120, 134, 145),
  faint: new RgbaColor(208, 216, 222),
  paper: new RgbaColor(255, 255, 255, 0.9),
  handle: new RgbaColor(211, 47, 47),
  first: new RgbaColor(25, 103, 178),
  second: new RgbaColor(239, 124, 0),
  third: new RgbaColor(46, 140, 87),
}

export const hidden = { masque: true, nomMasque: true }

/** How a point to be dragged shows. */
export const handle = { couleur: colours.handle, motif: PointMotifs.grandRond }

/** A text about its place. */
export const centred = {
  alignementHorizontal: CAffLiePt.alignHorCent,
  alignementVertical: CAffLiePt.alignVerCent,
}

// Angles as formulas: "90" would mean another one in a figure that counts in radians, as any does once
// its user has chosen so.

export const rightAngle = 'arccos(0)'
export const flatAngle = 'arccos(-1)'

/** Builds objects on one another through the object model, as a user does with the tools. */
export class Builder {
  readonly list: CListeObjets
  private readonly keep: (object: CElementBase) => void
  /** What was built, the latest first: that is what its name means in the next formula. */
  private readonly built: CElementBase[] = []

  /** New objects go to the end of the list, unless somebody else takes them. */
  constructor(list: CListeObjets, keep = (object: CElementBase): void => list.add(object)) {
    this.list = list
    this.keep = keep
  }

  add<T extends CElementBase>(type: ClassOf<T>, definition: Definition<T>): T {
    const object = create(type, this.list, definition)
    this.keep(object)
    this.built.unshift(object)
    return object
  }

  /** A formula, in other variables or another language where it is not one of a number. */
  formula(text: string, variables: Names = null, language = CalcParser): CCb {
    const named = new CListeObjets()
    named.col = [...this.built, ...this.list.col]
    return withFunctionKeys(() => {
      if (!language.verifieSyntaxe(named, text, undefined, undefined, variables))
        throw new SyntaxError(text)
      return language.parse(text, this.list, variables, named)
    })
  }

  /** A number given by a formula. */
  value(formula: string): CValeur {
    return new CValeur(this.list, this.formula(formula))
  }

  angle(formula: string): CValeurAngle {
    return new CValeurAngle(this.list, this.formula(formula))
  }

  calculation(nomCalcul: string, formula: string): CCalcul {
    return this.add(CCalcul, { nomCalcul, calcul: this.formula(formula) })
  }

  point(x: number, y: number, look: Look = {}): CPointBase {
    return this.add(CPointBase, { x, y, nomMasque: look.nom === undefined, ...look })
  }

  /** A point at coordinates given by formulas. */
  at(rep: CRepere, abs: string, ord: string): CPointDansRepere {
    return this.add(CPointDansRepere, { rep, abs: this.value(abs), ord: this.value(ord) })
  }

  /** Gives names to the coordinates of a point. */
  coordinates(repereAssocie: CRepere, pointMesure: CPt, x: string, y: string): void {
    this.add(CMesureX, { repereAssocie, pointMesure, nomCalcul: x })
    this.add(CMesureY, { repereAssocie, pointMesure, nomCalcul: y })
  }

  /** A point that the user slides along a line. */
  onLine(droiteLiee: CDroite, abscisse: number, look: Look = {}): CPointLieDroite {
    return this.add(CPointLieDroite, {
      droiteLiee,
      abscisse,
      nomMasque: look.nom === undefined,
      ...look,
    })
  }

  /** A point turned about another, counterclockwise. */
  turned(antecedent: CPt, centre: CPt, angle: string, look: Look = {}): CPointImage {
    const transformation = this.add(CRotation, { centre, angle: this.angle(angle) })
    return this.add(CPointImage, { antecedent, transformation, ...look })
  }

  /** A point moved like `from` to `to`. */
  moved(antecedent: CPt, from: CPt, to: CPt, look: Look = {}): CPointImage {
    const transformation = this.add(CTranslation, { or: from, ex: to })
    return this.add(CPointImage, { antecedent, transformation, ...look })
  }

  reflected(antecedent: CPt, axe: CDroite, look: Look = {}): CPointImage {
    const transformation = this.add(CSymetrieAxiale, { axe })
    return this.add(CPointImage, { antecedent, transformation, ...look })
  }

  segment(point1: CPt, point2: CPt): CSegment {
    return this.add(CSegment, { point1, point2, nomMasque: true })
  }

  polygon(...vertices: CPt[]): CPolygone {
    const bord = this.add(CPolygone, { colPoints: [...vertices, vertices[0]] })
    bord.donneCouleur(RgbaColor.blue)
    return bord
  }

  /** Makes the distance of two points the unit of the figure. */
  unit(point1: CPt, point2: CPt): void {
    const length = create(CLongueur, this.list, { point1, point2 })
    this.list.pointeurLongueurUnite = length
    this.keep(length)
  }

  style(dash: number, width = 1): StrokeStyle {
    return new StrokeStyle(this.list, dash, width)
  }
}
