import {
  type CAbscisseOrigineRep,
  CAbsMaxRep,
  CAbsMinRep,
  COrdMaxRep,
  COrdMinRep,
} from '../../calculation/objects/frameValues'
import { CMesureAbscisse } from '../../calculation/objects/measures'
import { type RgbaColor, StrokeStyle } from '../../kernel/base/colors'
import { PointMotifs } from '../../kernel/base/styles'
import { colours, flatAngle, handle, hidden, type Look, rightAngle } from '../../objects/Builder'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CLieuDiscretParVariable } from '../../objects/display/discreteLoci'
import { CLieuDePoints } from '../../objects/display/loci'
import { CCercleOA } from '../../objects/geometry/circles'
import { CDroiteDirectionFixe } from '../../objects/geometry/derivedLines'
import { CRepere } from '../../objects/geometry/frame'
import { CDemiDroiteOA, CDroiteAB } from '../../objects/geometry/lines'
import { CPointLieDroite } from '../../objects/geometry/linkedPoints'
import { CPointBase, type CPt } from '../../objects/geometry/points'
import { CVecteur } from '../../objects/geometry/segments'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { type Axis, Framed } from './Framed'

/** The names of the axes grow from their ends into the window. */
const names = {
  x: {
    alignementHorizontal: CAffLiePt.alignHorRight,
    alignementVertical: CAffLiePt.alignVerLow,
    decY: -5,
  },
  y: { decX: 10, decY: -4 },
}

/** What the window shows of the axes. */
const ends = { xmin: CAbsMinRep, xmax: CAbsMaxRep, ymin: COrdMinRep, ymax: COrdMaxRep }

/**
 * A page with a frame as far as the window goes. Its origin is dragged to move it, its unit points to
 * stretch it.
 */
export class Graph extends Framed {
  readonly rep: CRepere
  private runner: CPointLieDroite | null = null

  constructor(
    [x, y]: readonly [number, number],
    units: readonly [number, number],
    grid: 'squares' | 'circles' = 'squares',
  ) {
    super(500)
    const small = { ...handle, motif: PointMotifs.rond, nomMasque: true }
    const o = this.add(CPointBase, { x, y, nom: 'O', ...small })
    const unit = (nom: string, length: number) => this.unitPoint(o, length, { nom, ...small })
    const i = unit('I', units[0])
    // Circles are to stay round.
    const j = grid === 'circles' ? this.turned(i, o, rightAngle, hidden) : unit('J', -units[1])
    this.rep = this.add(CRepere, { o, i, j, ...hidden })
    this.measureWindow(this.pin(x, y))
    this.prepare({ x: 16, y: 12 })
    if (grid === 'squares') this.squares(o)
    else this.circles(o)
    this.graduate('x', i)
    this.graduate('y', j)
    for (const elementDuplique of [o, i, j])
      if (!elementDuplique.masque) this.add(CObjetDuplique, { elementDuplique })
  }

  /**
   * A point dragged along an axis, level or downwards, but never on the origin or beyond it: there is no
   * frame without units, and a school book has none that is turned round.
   */
  private unitPoint(a: CPt, length: number, look: Look): CPt {
    const level = { a, droiteHorizontale: length > 0, longueurVecteur: length, ...hidden }
    const axis = this.add(CDroiteDirectionFixe, level)
    const [nearest, start] = [0.1, 1].map(abscisse => this.onLine(axis, abscisse, hidden))
    const droiteLiee = this.add(CDemiDroiteOA, { o: nearest, a: start, ...hidden })
    return this.add(CPointLieDroite, { droiteLiee, abscisse: 1, ...look })
  }

  /** The axes can be out of sight: a frame at a place of the page tells which part of them would be seen. */
  private measureWindow(o: CPt): void {
    const [x, y] = ["xmin'", "ymin'"]
    this.coordinates(this.rep, o, x, y)
    const [abscisseOrigine, ordonneeOrigine] = [this.value(x), this.value(y)]
    const [i, j] = [this.at(this.rep, `${x}+1`, y), this.at(this.rep, x, `${y}+1`)]
    const rep = this.add(CRepere, { o, i, j, abscisseOrigine, ordonneeOrigine, ...hidden })
    for (const [nomCalcul, type] of Object.entries(ends))
      this.add<CAbscisseOrigineRep>(type, { rep, nomCalcul })
  }

  /** A point that runs from side to side of the window; `xs` is its abscissa. */
  private addRunner(): CPointLieDroite {
    // Its places are a 499th of the window apart, so that one of them can be zero, where many functions of a
    // school book begin or jump.
    const zero = 'xmin-intgr(499*xmin/(xmax-xmin))*(xmax-xmin)/500'
    const [a, b] = [zero, `${zero}+499/500`].map(x => this.along('x', x))
    const pointMesure = this.onLine(this.add(CDroiteAB, { a, b, ...hidden }), 1, hidden)
    this.add(CMesureAbscisse, { origine: a, extremite: b, pointMesure, nomCalcul: "xs'" })
    // Rounding must not part it from zero.
    this.calculation('xs', "xs'*(abs(xs')>dx/10^9)")
    return pointMesure
  }

  /**
   * The curve of a function over `x`, a formula in `xs`. A point draws it, so that what is put on it keeps
   * its abscissa in every window.
   */
  override curve(name: string, couleur = colours.first, width = 2, x = 'xs'): void {
    this.runner ??= this.addRunner()
    this.add(CLieuDePoints, {
      pointATracer: this.at(this.rep, x, `${name}(${x})`),
      pointLieGenerateur: this.runner,
      couleur,
      nombreDePoints: this.samples + 1,
      style: this.style(StrokeStyle.styleTraitContinu, width),
    })
  }

  /** A text with the value of a number, while it has one. */
  result(name: string, place: readonly [number, number], text: string, couleur: RgbaColor): void {
    this.textWhile(`${name}=${name}`, place, text, { couleur })
  }

  private squares(o: CPt): void {
    const [i, j] = [this.along('x', 'dx'), this.along('y', 'dy')]
    this.add(CRepere, {
      o,
      i,
      j,
      couleur: colours.faint,
      nomMasque: true,
      quadrillageHorizontal: true,
      quadrillageVertical: true,
    })
  }

  /** Circles about the origin, and rays from it every 15 degrees. */
  private circles(o: CPt): void {
    const ring = this.running('ring', 1, 24)
    const a = this.along('x', 'ring*dx')
    this.repeat(ring, this.add(CCercleOA, { o, a, couleur: colours.faint }))
    const angle = `ring*${flatAngle}/12`
    const far = this.at(this.rep, `24*dx*cos(${angle})`, `24*dx*sin(${angle})`)
    this.repeat(ring, this.line(o, far, colours.faint))
  }

  /** An axis with an arrow, its name, and marks with their numbers; a handle is the mark of 1. */
  private graduate(axis: Axis, unit: CPt): void {
    const [least, most] = [`${axis}min`, `${axis}max`]
    const [point1, point2] = [least, `${most}-0.004*(${most}-${least})`].map(end =>
      this.along(axis, end),
    )
    this.add(CVecteur, { point1, point2, couleur: colours.ink, nomMasque: true })
    this.text(point2, `#I${axis}`, names[axis])
    const [value, step] = [`${axis}mark`, `d${axis}`]
    const border = `0.03*(${most}-${least})`
    const apart = `abs(${value})>${step}/2&${value}>${least}+${border}&${value}<${most}-${border}`
    this.numbers(axis, apart)
    const beside = unit.masque ? '' : `&abs(${value}-1)>${step}/2`
    this.add(CLieuDiscretParVariable, {
      pointATracer: this.along(axis, `${value}/(${apart}${beside})`),
      variableGeneratrice: this.mark,
      nombreDePoints: this.mark.valeurMaxi + 1,
      couleur: colours.ink,
      motif: PointMotifs.croix,
    })
  }
}
