import { CValeurAngle } from '../../calculation/objects/CValeur'
import { RgbaColor } from '../../kernel/base/colors'
import {
  createHtmlElement,
  createSvgElement,
  layOver,
  nearestHtmlAncestor,
} from '../../kernel/base/dom'
import { addQueue, type UserFriendlyError } from '../../kernel/base/queue'
import {
  type Typeset,
  typeset,
  typesetterEpoch,
  typesetterReturns,
} from '../../kernel/base/typesetter'
import {
  FrameStyle,
  PlaneVector,
  type Position,
  Rect,
  type WindowSize,
} from '../../kernel/base/values'
import type { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import { hooks } from '../../kernel/hooks'
import type { CElementBase } from '../../kernel/model/CElementBase'
import {
  CElementGraphique,
  type Description,
  readFontSize,
} from '../../kernel/model/CElementGraphique'
import type { Drawing } from '../../kernel/model/Drawing'
import { update } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
import { spendWork } from '../../kernel/model/work'
import type { CPt } from '../geometry/points'
import { definitionsBefore, noteDefinitions } from './definitions'
import { dessineSpans, fontEpoch, type Layout, layOut, parseMarkup, widthOf } from './markup'

/** How a text is shown otherwise than it was made. */
export interface Fit {
  /** How many times as large. */
  readonly scale: number
  /** Longer lines are broken. */
  readonly width: number
  /** How far it has moved out of the way of what larger letters would cover. */
  readonly dx: number
  readonly dy: number
}

export const asMade: Fit = { scale: 1, width: Number.POSITIVE_INFINITY, dx: 0, dy: 0 }

/**
 * Longest formula that is typeset, which holds the page for a second. A table of 20 × 20 fractions
 * has a third of it.
 */
const mostLatex = 20_000
/** Counted for each formula that a locus shows, for it takes a millisecond to typeset. */
const latexWork = 5000
/** Counted for each letter of a formula: a page shows hundreds of thousands in a second. */
const glyphWork = 50
/**
 * Counted for each line of a text, or part of one with a look of its own, and for each letter; twice
 * for what a locus shows. Nearest to the limit comes a table of a hundred by a hundred numbers.
 */
const lineWork = 700
const letterWork = 20

const anchors = ['start', 'middle', 'end'] as const

/** Where the frame around a box runs. */
const cadre = ({ x, y, width, height }: Rect, margin = 3) =>
  new Rect(x - margin, y - margin, width + (7 / 3) * margin, height + 2 * margin)

function withFrame(box: Rect, style: number): Rect {
  if (style === FrameStyle.Sans) return box
  const { x, y, width, height } = cadre(box)
  // A raised frame has a second line at the right and below.
  const line = style === FrameStyle.Effet3D ? 1 : 0.5
  return new Rect(x, y, width + line, height + line)
}

/** A single fraction would be too small: it gets its large form. */
export const readable = (latex: string) =>
  latex.split('\\frac{').length === 2 ? `\\displaystyle ${latex}` : latex

/** Between dollars a text is LaTeX as a whole. */
export const estLatex = (text: string) => /^\$.*\$$/s.test(text)

/** How wide words will be; an estimate for LaTeX, which is typeset only later. */
export const widthOfWords = (words: string, size: number): number =>
  estLatex(words)
    ? (size / 2) * words.replace(/\\[a-z]+|[\\${}]/gi, '').length
    : widthOf(parseMarkup(words).spans, size)

/**
 * Base of the texts of a figure, free or attached to a point. A subclass says in
 * `rendChaineAffichage` what is to be read; between dollars it is LaTeX.
 */
export abstract class CAffLiePt extends CElementGraphique {
  static readonly alignHorLeft = 0
  static readonly alignHorCent = 1
  static readonly alignHorRight = 2
  static readonly alignVerTop = 0
  static readonly alignVerCent = 1
  static readonly alignVerLow = 2

  static override readonly className: string = 'CAffLiePt'
  static override readonly record = fields<CAffLiePt>(f => [
    f.optionalRef('pointLie', 'CPt'),
    f.custom({
      name: 'taillePolice',
      read(text, stream, list) {
        text.taillePolice = readFontSize(stream, list)
      },
      write: (text, stream) => stream.writeByte(text.taillePolice),
    }),
    f.custom({
      name: 'xNom',
      read(text, stream, list) {
        if (text.pointLie !== null && list.numeroVersion >= 11) return
        text.xNom = stream.readDouble()
        text.yNom = stream.readDouble()
      },
      write(text, stream) {
        if (text.pointLie !== null) return
        stream.writeDouble(text.xNom)
        stream.writeDouble(text.yNom)
      },
      copy(from, to) {
        to.xNom = from.xNom
        to.yNom = from.yNom
      },
    }),
    f.byte('encadrement'),
    f.bool('effacementFond'),
    f.custom({
      name: 'couleurFond',
      read(text, stream) {
        if (!text.effacementFond) return
        const [red, green, blue] = [stream.readByte(), stream.readByte(), stream.readByte()]
        text.couleurFond = new RgbaColor(red, green, blue)
      },
      write({ effacementFond, couleurFond }, stream) {
        if (!effacementFond) return
        stream.writeByte(couleurFond.red)
        stream.writeByte(couleurFond.green)
        stream.writeByte(couleurFond.blue)
      },
    }),
    f.int('alignementHorizontal', { since: 9 }),
    f.int('alignementVertical', { since: 9 }),
    f.value('angText', CValeurAngle, { since: 18 }),
    f.bool('fixed', { since: 21 }),
  ])

  pointLie: CPt | null = null
  taillePolice = 16
  encadrement: number = FrameStyle.Sans
  /** The box has a background. */
  effacementFond = false
  couleurFond = RgbaColor.white
  /** Where the box lies about the place of the text. */
  alignementHorizontal = CAffLiePt.alignHorLeft
  alignementVertical = CAffLiePt.alignVerTop
  angText = new CValeurAngle(this.listeProprietaire, 0)
  /** How it can be read in a figure that is shown smaller than it was made; null until it was seen there. */
  fit: Fit | null = null
  /** How wide it has been with its present letters, in letters as they were made. */
  private ajuste: { readonly fit: Fit | null; readonly width: number } = { fit: null, width: 0 }
  /** The point of the text was in the window when the text was last placed. */
  private pointVisible = true
  /** The text of the figure of which this one is a preview: it sees what that one sees. */
  original: CAffLiePt | null = null

  chaineAAfficher = ''
  isLatex = false
  private latexAffiche = ''
  private formule: Typeset | null = null
  /** What was typeset last, and what is or will be. */
  private compose = ''
  private attendu = ''
  /** The formula could not be typeset: the text shows as it was typed. */
  private brut = false

  /** The LaTeX to show, without the dollars around it. */
  get chaineLatex(): string {
    return this.latexAffiche
  }

  set chaineLatex(latex: string) {
    this.latexAffiche = latex
    noteDefinitions(this, latex)
  }

  /** The text to show at this recomputation. */
  abstract rendChaineAffichage(): string

  override filled(): void {
    super.filled()
    this.fit = null
  }

  /** Texts and buttons may well say the same thing twice. */
  override confonduAvec(other: CElementBase): boolean {
    return this === other
  }

  override hasDec(): boolean {
    return true
  }

  override setClone(other: CAffLiePt): void {
    super.setClone(other)
    this.chaineAAfficher = other.chaineAAfficher
    this.isLatex = other.isLatex
    this.chaineLatex = other.chaineLatex
    this.angText.valeur = other.angText.valeur
    this.pointVisible = other.pointVisible
  }

  override travailCopie(): number {
    const { isLatex, chaineAAfficher: text } = this
    return isLatex ? latexWork : text.split(/[#\n]/).length * lineWork + text.length * letterWork
  }

  override estLibre(): boolean {
    return !this.fixed
  }

  override translateDe(dx: number, dy: number): void {
    this.xNom += dx
    this.yNom += dy
  }

  /** Places the text; subclasses that work out their text differently begin with it. */
  protected positionnePourIm(infoRandom: boolean, _dimf: WindowSize): void {
    const { angText, pointLie } = this
    angText.positionne(infoRandom)
    this.existe = angText.existe && (pointLie === null || (pointLie.existe && !pointLie.horsEcran))
    if (this.existe && pointLie !== null) this.placeNom(pointLie.x, pointLie.y)
    this.pointVisible = pointLie?.dansFenetre ?? true
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    this.positionnePourIm(infoRandom, dimf)
    this.chaineAAfficher = this.rendChaineAffichage()
    this.isLatex = estLatex(this.chaineAAfficher)
    this.donneLatex(this.isLatex ? this.chaineAAfficher.slice(1, -1) : '')
  }

  /** Texts that show one another or whole matrices can grow beyond what can be typeset. */
  protected donneLatex(latex: string): void {
    const fits = latex.length <= mostLatex
    this.existe &&= fits
    spendWork(this.isLatex ? (latex.length + 10) * glyphWork : this.travailCopie())
    this.chaineLatex = fits ? latex : ''
  }

  /** A text goes with its point out of the window; each copy in a locus with the point of its moment. */
  override hasg(hideMasked: boolean, force = false): boolean {
    return super.hasg(hideMasked, force) && this.pointVisible
  }

  // Typesetting

  override setReady4Typesetting(_evenMasked = false): void {
    if (this.isLatex) this.typeset()
  }

  override setReady4TypesettingUpdate(): boolean {
    if (!this.isLatex || this.aComposer() === this.attendu) return false
    this.typeset()
    return true
  }

  /** The LaTeX as the typesetter gets it: after what the figure has defined so far. */
  private latexComplet(): string {
    return definitionsBefore(this) + readable(this.chaineLatex)
  }

  /** Tells one typesetting from another. */
  private aComposer(): string {
    return `${typesetterEpoch} ${this.taillePolice} ${this.latexComplet()}`
  }

  /**
   * Queues the typesetting, so that what is drawn after it has its formula. If the LaTeX changes
   * again before, only what it is then gets typeset.
   */
  protected typeset(): void {
    this.attendu = this.aComposer()
    const figure = this.listeProprietaire.id
    addQueue(async () => {
      const formula = this.aComposer()
      if (formula === this.compose) return
      try {
        this.formule = await typeset(this.latexComplet(), this.taillePolice)
        this.brut = false
      } catch (error) {
        console.error(error)
        this.brut = true
        if ((error as UserFriendlyError).userFriendly) this.annonce((error as Error).message)
      }
      this.compose = formula
    }, figure)
  }

  /** Tells on the figure why its formulas look as they do, for as long as they do; all else goes on. */
  private annonce(message: string): void {
    const list = this.listeProprietaire
    const svg = list.documentProprietaire?.svg ?? null
    const container = nearestHtmlAncestor(svg)
    if (container === null || container.querySelector('p.error')) return
    const style =
      'position:absolute;inset:auto 0 0;width:fit-content;margin:0;padding:4px;background:#fff;' +
      'color:#a00'
    const note = createHtmlElement('p', { class: 'error', dir: 'auto', style })
    note.textContent = message
    const takeAway = layOver(container, note)
    typesetterReturns().then(() => {
      takeAway()
      update(list)
    })
  }

  // Drawing

  /** The lines of a plain text. */
  protected lignes(): readonly string[] {
    return [this.chaineAAfficher]
  }

  /** Where each line lies in the box. */
  protected alignementLignes(): number {
    return CAffLiePt.alignHorLeft
  }

  /** The lines as they were laid out last, and what of. */
  private disposition: (Layout & { readonly of: readonly unknown[] }) | null = null

  /** Most texts that are drawn again have only moved: they are not measured anew. */
  private layout(): Layout {
    const { taillePolice: size, alignementHorizontal: across, alignementVertical: down } = this
    const { width } = this.shown
    const of = [this.chaineAAfficher, size, across, down, width, fontEpoch]
    if (!this.disposition?.of.every((part, i) => part === of[i]))
      this.disposition = { ...layOut(this.lignes(), size, width, across, down), of }
    return this.disposition
  }

  /** The box of the text relative to its place, before it is turned. */
  protected boite(): Rect {
    if (!this.isLatex || this.brut) return this.layout().box
    const { width, height } = this.formule ?? { width: 0, height: 0 }
    const margin = 3 + 0.03 * height
    const top = [margin, -height / 2, -height - margin][this.alignementVertical]
    return new Rect((-width * this.alignementHorizontal) / 2, top, width, height)
  }

  /** Pictures of the figure have it as it was made, in the lines for which there is room. */
  protected get shown(): Fit {
    const { fit, listeProprietaire: list } = this
    if (fit === null) return asMade
    return list.coefMult === 1 ? { ...asMade, width: fit.scale * fit.width } : fit
  }

  /** Larger letters stay in the window as far as those of the figure's maker did. */
  protected get place(): Position {
    const { xNom, yNom, decX, decY, shown, listeProprietaire: list } = this
    const { scale, dx, dy } = shown
    const [left, top] = [xNom + decX + dx, yNom + decY + dy]
    if (scale === 1) return { x: left, y: top }
    const { x, y, width, height } = this.etendue()
    const inside = (at: number, low: number, high: number, start: number, end: number) =>
      Math.max(
        Math.min(at, Math.max(end, at + high) - scale * high),
        Math.min(start, at + low) - scale * low,
      )
    const { dimf } = list.documentProprietaire as CKorvantixDoc
    return {
      x: inside(left, x, x + width, dimf.left, dimf.x),
      y: inside(top, y, y + height, dimf.top, dimf.y),
    }
  }

  /** All that it shows, relative to its place, before it is turned. */
  protected contenu(): Rect {
    return this.boite()
  }

  /** The room that it takes about its place with its frame, in letters as they were made. */
  private etendue(): Rect {
    const { x, y, width, height } = withFrame(this.contenu(), this.encadrement)
    const angle = this.angText.rendValeurRadian()
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
    const middle = new PlaneVector(0, 0, x + width / 2, y + height / 2)
    middle.tourne(angle, middle)
    const wide = Math.abs(width * cos) + Math.abs(height * sin)
    const high = Math.abs(width * sin) + Math.abs(height * cos)
    return new Rect(middle.x - wide / 2, middle.y - high / 2, wide, high)
  }

  /** The part of the figure that it takes. */
  get emprise(): Rect {
    const { place, shown } = this
    const { scale } = shown
    const { x, y, width, height } = this.etendue()
    return new Rect(place.x + scale * x, place.y + scale * y, scale * width, scale * height)
  }

  protected transformation(): string {
    const { place, shown } = this
    const { scale } = shown
    const angle = this.angText.rendValeurRadian()
    const turned = angle === 0 ? '' : ` rotate(${(-angle * 180) / Math.PI})`
    const grown = scale === 1 ? '' : ` scale(${scale})`
    return `translate(${place.x},${place.y})${turned}${grown}`
  }

  override dessine(d: Drawing): void {
    d.open('g').set('transform', this.transformation())
    if (this.isLatex && !this.brut) this.dessineFormule(d)
    else if (this.chaineAAfficher !== '') this.dessineLignes(d)
    d.close()
  }

  /**
   * Where the LaTeX still waits for the typesetter: a copy that will show that of this moment, when all
   * is drawn that has been queued so far.
   */
  private copyToTypeset(): this | null {
    if (!this.isLatex || this.compose === this.aComposer()) return null
    const angText = new CValeurAngle(this.listeProprietaire, this.angText.rendValeur())
    const copy: this = Object.assign(Object.create(Object.getPrototypeOf(this)), this, { angText })
    copy.typeset()
    return copy
  }

  override createg(svg: SVGElement, couleurFond: RgbaColor): SVGElement {
    const copy = this.copyToTypeset()
    if (copy === null) return super.createg(svg, couleurFond)
    const holder = createSvgElement('g')
    addQueue(() => holder.append(copy.createg(svg, couleurFond)), this.listeProprietaire.id)
    return holder
  }

  override description(svg: SVGElement, couleurFond: RgbaColor): Description {
    const copy = this.copyToTypeset()
    return copy === null ? super.description(svg, couleurFond) : d => copy.dessine(d)
  }

  private dessineFormule(d: Drawing): void {
    const formula = this.formule
    if (formula === null) return
    const box = this.boite()
    this.dessineCadre(d, box)
    d.open('g')
      .set('transform', `translate(${box.x},${box.y})`)
      .set('style', `color:${this.color}`)
      .put(formula.svg)
      .close()
  }

  private dessineLignes(d: Drawing): void {
    const { taillePolice: size, color } = this
    const { lines, box } = this.layout()
    this.dessineCadre(d, box)
    const align = this.alignementLignes()
    // Each line runs in the direction of its first letter.
    const style = `white-space:pre;fill:${color};font-size:${size}px;unicode-bidi:plaintext`
    for (const { spans, baseline } of lines) {
      d.open('text')
        .set('x', box.x + (box.width * align) / 2)
        .set('y', baseline)
        .set('text-anchor', anchors[align])
        .set('style', style)
      dessineSpans(d, spans, size)
      d.close()
    }
  }

  override creeAffichage(svg: SVGElement, hideMasked: boolean, couleurFond: RgbaColor): void {
    super.creeAffichage(svg, hideMasked, couleurFond)
    this.chercheTaille()
  }

  override updategElt(svg: SVGElement, couleurFond: RgbaColor, hideMasked: boolean): void {
    super.updategElt(svg, couleurFond, hideMasked)
    this.chercheTaille()
  }

  /** Whatever brings a text into a figure that is shown smaller than it was made, it can be read there. */
  private chercheTaille(): void {
    const { fit, hasgElement, listeProprietaire: list } = this
    if (!hasgElement || list.coefMult === 1) return
    if (fit === null) {
      hooks.textAppears(this)
      return
    }
    const { width } = this.contenu()
    const isNew = this.ajuste.fit !== fit
    if (!isNew && width <= this.ajuste.width + 1) return
    this.ajuste = { fit, width }
    // Letters that had room for a short number would cover what is beside a long one.
    if (!isNew && fit.scale > 1) hooks.textGrows(this)
  }

  protected dessineCadre(d: Drawing, box: Rect): void {
    const { encadrement, effacementFond, color, couleurFond, couleur } = this
    // Where a page listens, a press between the strokes of a formula is one on the formula.
    const isHeard = this.pointerevents !== 'none'
    if (encadrement === FrameStyle.Sans && !effacementFond && !isHeard) return
    // Without a frame, larger letters would rub out more than their surroundings.
    const margin = encadrement === FrameStyle.Sans ? 3 / this.shown.scale : 3
    const { x, y, width, height } = cadre(box, margin)
    const fill = effacementFond
      ? `fill:${couleurFond.rgb()};fill-opacity:${couleur.opacity}`
      : 'fill:none'
    const stroke = encadrement === FrameStyle.Sans ? 'none' : color
    d.open('rect')
      .set('x', x)
      .set('y', y)
      .set('width', width)
      .set('height', height)
      .set('style', `stroke-width:0.5px;stroke:${stroke};${fill}`)
      .close()
    if (encadrement !== FrameStyle.Effet3D) return
    const [right, bottom] = [x + width, y + height]
    d.open('path')
      .set('d', `M${x + 1} ${bottom + 0.5}H${right + 0.5}V${y + 1}`)
      .set('style', `fill:none;stroke-width:1px;stroke:${color}`)
      .close()
  }

  override distancePoint(x: number, y: number, excludeMasked: boolean): number {
    if (!this.hasg(excludeMasked)) return -1
    const { place, shown } = this
    const { scale } = shown
    const at = new PlaneVector(place.x, place.y, x, y)
    at.tourne(-this.angText.rendValeurRadian(), at)
    return this.boite().contains(at.x / scale, at.y / scale) ? 0 : -1
  }
}
