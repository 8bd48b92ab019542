import { languageOf } from '../../calculation/language/CalcParser'
import { addImplicitMult } from '../../calculation/language/implicitProducts'
import type { CCalcul } from '../../calculation/objects/CCalcul'
import type { CCb } from '../../calculation/tree/CCb'
import { ComplexNumber } from '../../calculation/tree/ComplexNumber'
import type { RgbaColor } from '../../kernel/base/colors'
import { textFont } from '../../kernel/base/constants'
import { createHtmlElement, createSvgElement, isComposing, rootOf } from '../../kernel/base/dom'
import { CalcNatures, type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { mergeLatexAccents } from '../../kernel/base/legacyTexts'
import { mostLetters } from '../../kernel/base/stream'
import { Rect, ValueRef, type WindowSize } from '../../kernel/base/values'
import type { Drawing } from '../../kernel/model/Drawing'
import { redessine } from '../../kernel/model/listDisplay'
import { answer } from '../../kernel/model/pauses'
import { create, fields } from '../../kernel/model/record'
import { withoutUntold } from '../../kernel/model/reserved'
import { spendWork } from '../../kernel/model/work'
import { asMade, CAffLiePt, estLatex } from './CAffLiePt'
import { CLatex } from './CLatex'
import { parseMarkup } from './markup'

/** A page needs longer for an input than for anything else: more than ten thousand are too many. */
const fieldWork = 2000

const wrong = '#FF9999'
const right = '#FFFFFF'

/** A number whose comma could not divide thousands: 12,5 and 0,125, not 1,250. */
const withDecimalComma = /^\s*[-+]?(?![1-9]\d?\d?,\d{3}\s*$)\d+,\d+\s*$/

/** A field in which the user types the formula of a calculation or function. */
export class CEditeurFormule extends CAffLiePt {
  static override readonly className = 'CEditeurFormule'
  static override readonly record = fields<CEditeurFormule>(f => [
    f.ref('calculAssocie', 'CCalcul'),
    f.utf('enTete'),
    f.int('nbcol'),
    f.bool('variables1Car', { classVersion: 2 }),
    f.bool('affichageFormule', { classVersion: 3 }),
    f.utf('preCodeLaTeX', { classVersion: 3 }),
    f.bool('affLaTeXPremierAffichage', { classVersion: 4 }),
    f.bool('affichageTempsReel', { classVersion: 4 }),
  ])

  calculAssocie!: CCalcul
  /** The label; "" for the name of the calculation. */
  enTete = ''
  /** Width in characters. */
  nbcol = 20
  /** Names have one letter, so that xy is a product. */
  variables1Car = false
  /** The formula is shown typeset beside the field, after this LaTeX. */
  affichageFormule = false
  preCodeLaTeX = ''
  /** From the start, or only once something has been typed. */
  affLaTeXPremierAffichage = true
  /** At every key. */
  affichageTempsReel = false

  /** Called when an entry has been accepted with Enter. */
  callBackOK: (() => void) | null = null
  /** The characters that can be typed, "" for all. */
  charset = ''
  /** Where the typed text stopped being a formula. */
  readonly indErr = new ValueRef(0)
  /** The HTML input, in its SVG holder. */
  editeur: HTMLInputElement | null = null
  foreignElt: SVGForeignObjectElement | null = null
  /** Where the input has been put, and the size of its letters. */
  private situe = ''
  /** The formula beside the field. */
  latex: CLatex | null = null
  private latexMontre = false
  /** What that is while something else than the formula of the calculation is to be seen there. */
  private apercu: { readonly calcul: CCb | null } | null = null
  /** The formula of the calculation as the field knows it, and what stands for it in the input. */
  private calculConnu: CCb | null = null
  private formuleConnue = ''
  private saisieConnue = ''
  /** What the user has typed since; null for nothing. */
  private texteTape: string | null = null
  /** The page has written into the field: it wants an answer there, and none is one, too. */
  private estReponse = false
  /** Formulas that came back into the emptied field, where the browser believes it empty. */
  private readonly rendues: string[] = []
  /** Put into the field before it has its input. */
  private texteDonne: string | null = null
  /** A font size of its own, that a page gives the input. */
  private tailleDonnee = 0

  override getNature(): NatureMask {
    return ObjectNatures.NEditeurFormule
  }

  override filled(): void {
    super.filled()
    this.enTete = mergeLatexAccents(this.enTete)
    this.alignementHorizontal = CAffLiePt.alignHorRight
    this.alignementVertical = CAffLiePt.alignVerTop
    // A changed field is built anew: its width, its label and the formula beside it follow from these.
    this.deleteComponent()
    this.tailleDonnee = 0
    this.latex = null
    this.latexMontre = this.affLaTeXPremierAffichage
    this.connait()
    if (estLatex(this.rendChaineAffichage()) || this.affichageFormule)
      this.listeProprietaire.useLatex = true
  }

  override rendChaineAffichage(): string {
    if (this.enTete !== '') return this.enTete
    const { nomCalcul } = this.calculAssocie
    const variables = this.calculAssocie.variableFormelle()
    return `$${nomCalcul}${variables?.length ? `(${variables.join(',')})` : ''} = $`
  }

  // The typeset formula

  private montreLatex(): void {
    if (!this.affichageFormule) return
    const { calculAssocie, apercu, listeProprietaire: list } = this
    this.latex ??= create(CLatex, list, { alignementVertical: CAffLiePt.alignVerCent })
    const formula = apercu === null ? calculAssocie.calcul : apercu.calcul
    const names = calculAssocie.variableFormelle()
    const { latex, taillePolice: size, effacementFond, couleurFond, couleur } = this
    Object.assign(latex, { taillePolice: size, effacementFond, couleurFond })
    latex.donneCouleur(couleur)
    latex.chaineLatex = `${this.preCodeLaTeX} ${formula?.chaineLatexSansPar(names) ?? ''}`
    latex.existe = true
  }

  private placeLatex(): void {
    const { latex, place, taillePolice: size, champ, shown } = this
    if (latex === null) return
    const { scale } = shown
    latex.fit = { ...asMade, scale }
    latex.placeNom(place.x + scale * (champ.width + 9), place.y + scale * (size / 2 + 4))
  }

  /**
   * The input relative to the place of the label: just right of it, level with it, with the room that so
   * many characters take: worked out, not measured, since the page may not show it yet.
   */
  private get champ(): Rect {
    const { nbcol, taillePolice, tailleDonnee } = this
    const size = tailleDonnee || taillePolice
    const border = 6
    const width = border + Math.round(size * (0.525 * nbcol + 0.9))
    const height = border + Math.round(1.17 * size)
    return new Rect(2, (taillePolice - height) / 2 + 2, width, height)
  }

  /** The part of the figure that the input takes. */
  get empriseChamp(): Rect {
    const { place, champ, shown } = this
    const { scale } = shown
    const [x, y] = [place.x + scale * champ.x, place.y + scale * champ.y]
    return new Rect(x, y, scale * champ.width, scale * champ.height)
  }

  override setReady4Typesetting(evenMasked = false): void {
    super.setReady4Typesetting(evenMasked)
    if (this.latexMontre) this.latex?.setReady4Typesetting(evenMasked)
  }

  override setReady4TypesettingUpdate(): boolean {
    const label = super.setReady4TypesettingUpdate()
    return ((this.latexMontre && this.latex?.setReady4TypesettingUpdate()) || label) ?? false
  }

  // Drawing: the label and the formula as a picture, the input as a page element above it

  /** A typeset label, whatever its height, is level with the input. */
  protected override boite(): Rect {
    const { x, y, width, height } = super.boite()
    return new Rect(x, this.isLatex ? (this.taillePolice - height) / 2 + 2 : y, width, height)
  }

  protected override contenu(): Rect {
    const { champ } = this
    const { x, y, height } = this.boite()
    const top = Math.min(y, champ.y)
    const bottom = Math.max(y + height, champ.y + champ.height)
    return new Rect(x, top, champ.x + champ.width - x, bottom - top)
  }

  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    super.positionne(infoRandom, dimf)
    spendWork(fieldWork)
    this.suitCalcul()
    this.montreLatex()
  }

  override dessine(d: Drawing): void {
    d.open('g')
    super.dessine(d)
    if (this.latexMontre && this.latex !== null) this.latex.dessine(d)
    d.close()
  }

  override trace(svg: SVGElement, couleurFond: RgbaColor): void {
    this.placeEditeur(svg)
    super.trace(svg, couleurFond)
  }

  override replaceg(svg: SVGElement, couleurFond: RgbaColor): void {
    this.placeEditeur(svg)
    super.replaceg(svg, couleurFond)
  }

  override update(svg: SVGElement, couleurFond: RgbaColor): void {
    this.placeEditeur(svg)
    super.update(svg, couleurFond)
  }

  private creeEditeur(svg: SVGElement): SVGForeignObjectElement {
    const input = createHtmlElement('input', {
      type: 'text',
      size: this.nbcol,
      // A form of the page around the figure would reset it.
      form: '',
      autocomplete: 'off',
      autocapitalize: 'off',
      spellcheck: 'false',
      maxlength: mostLetters,
      // Host pages have rules for inputs of their own.
      style:
        'display:block;box-sizing:border-box;width:100%;height:100%;min-width:0;max-width:none;' +
        'min-height:0;margin:0;padding:2px;border:1px solid grey;border-radius:3px;color:#000;' +
        `background:#fff;box-shadow:none;font-family:${textFont};line-height:normal;text-align:start;` +
        // Its colour says what is wrong.
        'forced-color-adjust:none',
    })
    input.readOnly = this.listeProprietaire.documentProprietaire?.isActive === false
    input.addEventListener('blur', () => this.onblur())
    input.addEventListener('keydown', event => this.onkeydown(event))
    input.addEventListener('beforeinput', event => this.onbeforeinput(event))
    input.addEventListener('compositionend', event => this.oncompositionend(event))
    input.addEventListener('input', ({ isTrusted }) => this.oninput(isTrusted))
    const holder = createSvgElement('foreignObject', {
      style: 'overflow:visible;pointer-events:all',
    })
    holder.append(input)
    svg.append(holder)
    this.editeur = input
    this.foreignElt = holder
    this.situe = ''
    this.rendues.length = 0
    input.value = this.texteDonne ?? this.saisieConnue
    return holder
  }

  /** Pages and those who hear the page know the input by the name of the calculation. */
  private nommeEditeur(): void {
    const { editeur, enTete, calculAssocie, listeProprietaire } = this
    const id = listeProprietaire.id + calculAssocie.nomCalcul
    if (editeur === null || editeur.id === id) return
    // A typeset label cannot be read aloud.
    const words = enTete.startsWith('$') ? [] : parseMarkup(enTete).spans.map(({ text }) => text)
    const label = words.join('').replace(/\s*=?\s*$/, '')
    editeur.id = id
    editeur.setAttribute('aria-label', label || calculAssocie.nomCalcul)
  }

  /** From now on a text of the input stands for the formula of the calculation. */
  private connait(typed = this.calculAssocie.chaineCalcul): void {
    const { calcul, chaineCalcul } = this.calculAssocie
    this.remarquePage()
    this.calculConnu = calcul
    this.formuleConnue = chaineCalcul
    this.saisieConnue = typed
    this.texteTape = null
    this.texteDonne = null
    this.apercu = null
  }

  /** What is typed goes to the field, now or once its window has the keyboard again. */
  private get estActif(): boolean {
    return this.editeur !== null && rootOf(this.editeur).activeElement === this.editeur
  }

  /**
   * Follows a formula that has changed elsewhere, but not under the user's hands. One that has only got
   * other names does not take the place of what was typed meanwhile.
   */
  private suitCalcul(): void {
    const { editeur, calculAssocie, calculConnu, formuleConnue, saisieConnue } = this
    if (calculAssocie.chaineCalcul === formuleConnue) return
    if (this.estActif) return
    if (calculAssocie.calcul === calculConnu && this.getValue() !== saisieConnue) return
    this.connait()
    if (editeur !== null) editeur.value = this.saisieConnue
    this.demarquePourErreur()
  }

  private placeEditeur(svg: SVGElement): void {
    const holder = this.foreignElt ?? this.creeEditeur(svg)
    if (holder.parentNode !== svg) svg.append(holder)
    this.situeEditeur()
    this.showComponent(!this.masque)
    this.placeLatex()
    this.nommeEditeur()
  }

  /** Written anew, even the same place has the browser lay out and paint the field again. */
  private situeEditeur(): void {
    const { editeur, foreignElt, empriseChamp, tailleDonnee, taillePolice, shown } = this
    if (editeur === null || foreignElt === null) return
    const { x, y, width, height } = empriseChamp
    const size = shown.scale * (tailleDonnee || taillePolice)
    const situe = [x, y, width, height, size].join(' ')
    if (situe === this.situe) return
    this.situe = situe
    for (const [name, value] of Object.entries({ x, y, width, height }))
      foreignElt.setAttribute(name, String(value))
    editeur.style.fontSize = `${size}px`
  }

  /** Gives the input another font size. */
  setEditorSize(size: number): void {
    this.tailleDonnee = size
    this.situeEditeur()
  }

  override hasComponent(): boolean {
    return true
  }

  override showComponent(visible: boolean): void {
    if (this.foreignElt) this.foreignElt.style.visibility = visible ? 'visible' : 'hidden'
  }

  override deleteComponent(): void {
    this.foreignElt?.remove()
    this.foreignElt = null
    this.editeur = null
  }

  override montre(): void {
    super.montre()
    this.showComponent(true)
  }

  override cache(): void {
    super.cache()
    this.showComponent(false)
  }

  // Typing

  getValue(): string {
    return this.editeur?.value ?? this.texteDonne ?? this.saisieConnue
  }

  /** Puts a text into the field; the calculation waits for its validation. */
  setEditorValue(text: string): void {
    this.estReponse = true
    if (this.editeur) this.editeur.value = text
    else this.texteDonne = text
    this.montreFormule(text)
  }

  /** The formula that a text stands for. */
  private formuleTapee(typed: string): string {
    const { listeProprietaire: list } = this
    const marked = withDecimalComma.test(typed) ? typed.replace(',', '.') : typed
    const text = this.variables1Car ? addImplicitMult(list, marked) : marked
    return languageOf(this.calculAssocie).written(list, text)
  }

  private montreFormule(text: string): void {
    if (!this.affichageFormule) return
    const { calculAssocie: target, listeProprietaire: list } = this
    const names = target.variableFormelle()
    const calcul =
      text === '' ? null : languageOf(target).parse(this.formuleTapee(text), list, names)
    this.apercu = { calcul }
    this.montreLatex()
    this.latexMontre = true
    redessine(list, [this])
  }

  /** Whether a text could be the formula; `indErr` tells where not. */
  private verifie(text: string): boolean {
    const { calculAssocie: target, listeProprietaire: list, indErr } = this
    const formula = this.formuleTapee(text)
    const last = list.indexOf(target) - 1
    const names = target.variableFormelle()
    const known = withoutUntold(list)
    if (languageOf(target).verifieSyntaxe(known, formula, indErr, last, names)) return true
    indErr.setValue(positionTypedAt(text, formula, indErr.getValue() ?? 0))
    return false
  }

  /** Gives the calculation the typed formula; false when it is none. */
  validation(redraw: boolean): boolean {
    const text = this.getValue()
    if (text === '') return true
    if (!this.verifie(text)) return false
    const { calculAssocie: target, listeProprietaire: list } = this
    const names = target.variableFormelle()
    const tree = languageOf(target).parse(this.formuleTapee(text), list, names)
    if (!names?.length && !hasValue(tree, target)) {
      this.indErr.setValue(text.length)
      return false
    }
    this.apercu = null
    // Who only looks at a formula does not draw new random numbers.
    const isNew = text !== this.saisieConnue
    if (isNew) {
      target.calcul = tree
      this.connait(text)
      list.initialiseDependances()
      list.metAJourObjetsDependantDeSaufEditeursFormule(target)
    }
    const doc = list.documentProprietaire
    // What would only be computed is drawn by parts, at the next drag.
    if (!(redraw || isNew) || doc === null) return true
    list.positionneDependantsDe(false, doc.dimf, target, true)
    this.latexMontre = true
    answer(list, list.dependantsDe(target))
    return true
  }

  marquePourErreur(): void {
    const { editeur, indErr } = this
    if (editeur === null) return
    editeur.style.backgroundColor = wrong
    const position = indErr.getValue() ?? 0
    editeur.setSelectionRange(position, position)
  }

  demarquePourErreur(): void {
    if (this.editeur) this.editeur.style.backgroundColor = right
  }

  private valideEtMarque(): boolean {
    const accepted = this.validation(true)
    if (accepted) this.demarquePourErreur()
    else this.marquePourErreur()
    return accepted
  }

  /** Pages also write into the input itself. */
  private remarquePage(): void {
    const { editeur, texteTape, saisieConnue } = this
    if (editeur !== null && editeur.value !== (texteTape ?? saisieConnue)) this.estReponse = true
  }

  private onblur(): void {
    const { editeur } = this
    this.remarquePage()
    if (editeur?.value === '' && !this.estReponse && !this.estActif) {
      // The figure goes on with its formula: that is seen again.
      editeur.value = this.saisieConnue
      this.rendues.push(editeur.value)
      this.oninput()
      // Saving gives the keyboard back: what is typed then takes the place of the formula.
      editeur.setSelectionRange(0, editeur.value.length)
    }
    if (this.getValue() === this.saisieConnue) this.suitCalcul()
    if (!this.hasgElement || editeur === null) return
    const { selectionStart, selectionEnd } = editeur
    this.valideEtMarque()
    // Whoever only looks into another window goes on typing where they were.
    if (this.estActif) editeur.setSelectionRange(selectionStart, selectionEnd)
  }

  private onkeydown(event: KeyboardEvent): void {
    // What is typed here is no shortcut of the figure. Commands go on to the page, as from its own fields.
    if (!event.ctrlKey && !event.metaKey) event.stopPropagation()
    if (event.key !== 'Enter' || isComposing(event)) return
    event.preventDefault()
    if (this.valideEtMarque() && this.getValue() !== '') this.callBackOK?.()
    if (!this.listeProprietaire.documentProprietaire?.hasMouse) this.editeur?.blur()
  }

  private onbeforeinput(event: InputEvent): void {
    this.remarquePage()
    const { charset, editeur, rendues } = this
    // The browser undoes what it has seen.
    if (editeur && event.inputType === 'historyUndo' && editeur.value === rendues.at(-1)) {
      rendues.pop()
      editeur.value = ''
    }
    const typed = event.data ?? ''
    if (charset !== '' && [...typed].some(c => !charset.includes(c))) event.preventDefault()
    else if (editeur !== null && (typed === '(' || typed === ')')) this.parenthese(typed, event)
  }

  /** Keyboards that compose words can't be held back while they do. */
  private oncompositionend({ data, target }: CompositionEvent): void {
    const editeur = target as HTMLInputElement
    const { charset } = this
    const allowed = [...data].filter(c => charset === '' || charset.includes(c)).join('')
    if (allowed === data) return
    const end = editeur.selectionEnd ?? editeur.value.length
    editeur.setRangeText(allowed, end - data.length, end, 'end')
    this.oninput()
  }

  /** An opening parenthesis brings its closing one; who types that too only goes past it. */
  private parenthese(typed: string, event: InputEvent): void {
    const editeur = event.target as HTMLInputElement
    const { value } = editeur
    const [start, end] = [editeur.selectionStart ?? value.length, editeur.selectionEnd ?? 0]
    const rest = value.slice(Math.max(start, end))
    const balanced = value.split('(').length === value.split(')').length
    if (!balanced || !/^\)*$/.test(rest)) return
    if (typed === ')' && (start !== end || rest === '')) return
    event.preventDefault()
    if (typed === '(') editeur.setRangeText('()', start, end)
    editeur.setSelectionRange(start + 1, start + 1)
    if (typed === '(') this.oninput()
  }

  private oninput(isTyped = true): void {
    const text = this.getValue()
    if (isTyped) this.texteTape = text
    if (!this.affichageTempsReel) return
    if (this.verifie(text)) this.demarquePourErreur()
    this.montreFormule(text)
  }

  setCallBackOK(callBack: () => void): void {
    this.callBackOK = callBack
  }
}

/** The place in a typed text of a place in the same text with its products written out. */
function positionTypedAt(typed: string, formula: string, position: number): number {
  let at = 0
  for (let i = 0; i < position && at < typed.length; i++)
    if (formula[i] === typed[at] || formula[i] !== '*') at++
  return at
}

/** Whether a formula can be evaluated now. */
function hasValue(tree: CCb, target: CCalcul): boolean {
  target.listeProprietaire.initialiseNombreIterations()
  try {
    if (target.estDeNatureCalcul(CalcNatures.NCalculComplexe))
      tree.resultatComplexe(false, new ComplexNumber())
    else tree.resultat(false)
    return true
  } catch {
    return false
  }
}
