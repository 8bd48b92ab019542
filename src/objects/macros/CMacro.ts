import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { notify } from '../../kernel/base/dom'
import { type NatureMask, ObjectNatures } from '../../kernel/base/kinds'
import { mergeLatexAccents } from '../../kernel/base/legacyTexts'
import { FrameStyle } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { deleteTraces, initialiseTraces } from '../../kernel/model/listDisplay'
import { answer } from '../../kernel/model/pauses'
import { fields } from '../../kernel/model/record'
import { CAffLiePt } from '../texts/CAffLiePt'
import { clock } from './clock'

const latexLabel = /^\$(.*)\$$/s

/** Longest time that a macro holds the page at a stretch, in milliseconds. */
export const slice = 50

/** How a macro acts: at once, step by step on a timer, or all steps in one go. */
export const TypesAnimation = {
  sansAnimation: 0,
  animationParTimer: 1,
  animationParThread: 2,
} as const

/**
 * Base of the buttons of a figure. `lance` starts one on its own; one that ends, at once or when
 * its timer has run, calls `termineAction`, which hands over to the sequence that launched it.
 */
export abstract class CMacro extends CAffLiePt {
  static override readonly className: string = 'CMacro'
  static override readonly record = fields<CMacro>(f => [
    f.utf('intitule'),
    f.utf('commentaireMacro'),
  ])

  /** The label, by which scripts call the macro. */
  intitule = ''
  commentaireMacro = ''
  override encadrement: number = FrameStyle.Effet3D
  /** The objects on which the macro acts, or that leave traces. */
  listeAssociee: readonly CElementBase[] = []
  /** The sequence that has started this macro. */
  macroLanceuse: CMacro | null = null
  executionEnCours = false
  private minuterie: (() => void) | null = null

  override getNature(): NatureMask {
    return ObjectNatures.NMacro
  }

  override filled(): void {
    super.filled()
    this.intitule = mergeLatexAccents(this.intitule)
    if (latexLabel.test(this.intitule)) this.listeProprietaire.useLatex = true
    this.listeAssociee = this.listeAssociee.filter(object => object !== null)
  }

  override rendChaineAffichage(): string {
    const latex = latexLabel.exec(this.intitule)
    return latex === null ? `⇒${this.intitule}` : `$\\Rightarrow ${latex[1]}$`
  }

  // What a subclass does

  /** Does the whole action and ends, or starts a timer; `dessine` is false before the first display. */
  protected abstract execute(dessine: boolean): void

  /** Puts back what a run has changed, at its end. */
  protected remet(): void {}

  /** Puts the figure back to rest without a redraw, to save it; the result returns to the run. */
  suspend(): () => void {
    return () => {}
  }

  anime(_element: CElementBase): boolean {
    return false
  }

  /** Changes values within a loop, where `follow` recomputes what depends on a variable. */
  executeSimple(_follow: (variable: CVariableBornee) => void): void {}

  executionPossible(): boolean {
    return true
  }

  /** As a start-up macro it has something to do. */
  resteAuDemarrage(): boolean {
    return true
  }

  /** A press elsewhere in the figure stops the macro. */
  arretParClic(): boolean {
    return false
  }

  /** The macro goes on with the next press, wherever it is: see `clic`. */
  attendClic(): boolean {
    return false
  }

  clic(): void {}

  typeAnimation(): number {
    return TypesAnimation.sansAnimation
  }

  // Running

  /** The macro that acts now: for a sequence, one of its own. */
  macroEnCours(): CMacro {
    return this
  }

  /** Starts the macro on its own; what ran before stops. */
  lance(): void {
    this.listeProprietaire.arreteMacros()
    this.initialiseTraces()
    this.demarre(null)
  }

  /** Begins to act, for a sequence or for nobody. */
  demarre(lanceuse: CMacro | null, dessine = true): void {
    this.macroLanceuse = lanceuse
    if (lanceuse === null) this.listeProprietaire.macroEnCours = this
    this.essaie(() => this.execute(dessine))
  }

  /** A step that fails ends the macro. */
  private essaie(step: () => void): void {
    try {
      step()
    } catch (error) {
      notify(error, { onlyOnce: true })
      this.termineAction()
    }
  }

  /** From now on the macro runs until `termineAction`. */
  protected commence(): void {
    this.executionEnCours = true
    this.listeProprietaire.macrosActives.add(this)
  }

  /** Calls `tick` every so often until the macro ends. */
  protected repete(milliseconds: number, tick: () => void): void {
    this.commence()
    this.minuterie?.()
    this.minuterie = clock.every(milliseconds, () => {
      const list = this.listeProprietaire
      // A host page may throw the figure away without a word.
      if (list.documentProprietaire?.svg?.isConnected === false) list.arreteMacros()
      else this.essaie(tick)
    })
  }

  /**
   * Takes one step after another, until `step` answers that there are no more. What would hold the
   * page for too long goes on a little later.
   */
  protected enchaine(step: () => boolean): void {
    const go = () => {
      const pause = clock.now() + slice
      while (step()) if (clock.now() > pause) return
      this.termineAction()
    }
    this.repete(0, go)
    go()
  }

  /** Ends the calls that `repete` has begun. */
  protected cesse(): void {
    this.minuterie?.()
    this.minuterie = null
    this.listeProprietaire.macrosActives.delete(this)
  }

  termineAction(): void {
    this.cesse()
    this.executionEnCours = false
    this.remet()
    this.passageMacroSuiv()
  }

  /** Stops the macro for good, see `arreteMacros`. */
  arrete(): void {
    if (this.executionEnCours) this.termineAction()
  }

  passageMacroSuiv(): void {
    const list = this.listeProprietaire
    if (list.terminerMacros) return
    if (this.macroLanceuse !== null) this.macroLanceuse.passageMacroSuiv()
    else if (list.macroEnCours === this) list.macroFinie()
  }

  // Tools for the subclasses

  /** Traces go when a macro begins, unless the figure keeps them. */
  protected initialiseTraces(): void {
    initialiseTraces(this.listeProprietaire)
  }

  protected deleteTraces(): void {
    deleteTraces(this.listeProprietaire)
  }

  /** Recomputes and redraws objects, or the whole figure. */
  protected rafraichit(
    objects: readonly CElementBase[] = this.listeProprietaire.col,
    infoRandom = false,
    full = false,
  ): void {
    this.listeProprietaire.recalcule(objects, infoRandom, full)
    this.redessine(objects)
  }

  /** Redraws objects, and the panels of variables. */
  protected redessine(objects: readonly CElementBase[]): void {
    answer(this.listeProprietaire, objects)
    for (const object of objects) if (object instanceof CVariableBornee) object.updateDisplay()
  }

  protected dependantsDe(element: CElementBase): readonly CElementBase[] {
    return this.listeProprietaire.dependantsPourCapture(element)
  }
}

/** Base of the macros that act on chosen objects. */
export abstract class CMacroAvecListe extends CMacro {
  static override readonly className: string = 'CMacroAvecListe'
  static override readonly record = fields<CMacroAvecListe>(f => [
    f.refs('listeAssociee', 'CElementBase'),
  ])

  override executionPossible(): boolean {
    return this.listeAssociee.some(object => object.existe)
  }
}
