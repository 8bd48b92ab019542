import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { montreTout, redessine } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
import { CMacro, CMacroAvecListe, TypesAnimation } from './CMacro'
import { clock } from './clock'

/** Shows hidden objects, all at once or one more at each press. */
export class CMacroApparition extends CMacroAvecListe {
  static override readonly className = 'CMacroApparition'
  static override readonly record = fields<CMacroApparition>(f => [f.bool('clicPourObjetSuivant')])

  clicPourObjetSuivant = false

  /** The next object to appear, when they do one by one. */
  private suivant(): CElementGraphique | null {
    const hidden = this.listeAssociee.find(object => (object as CElementGraphique).masque)
    return (hidden as CElementGraphique | undefined) ?? null
  }

  override execute(): void {
    this.initialiseTraces()
    if (this.clicPourObjetSuivant) {
      this.executionEnCours = true
      this.clic()
      return
    }
    montreTout(this.listeAssociee, true)
    redessine(this.listeProprietaire, this.listeAssociee)
    this.termineAction()
  }

  override attendClic(): boolean {
    return this.clicPourObjetSuivant && this.executionEnCours
  }

  override clic(): void {
    const object = this.suivant()
    if (object !== null) {
      object.montre()
      redessine(this.listeProprietaire, [object])
    }
    if (this.suivant() === null) this.termineAction()
  }
}

export class CMacroDisparition extends CMacroAvecListe {
  static override readonly className = 'CMacroDisparition'

  override execute(): void {
    this.initialiseTraces()
    montreTout(this.listeAssociee, false)
    redessine(this.listeProprietaire, this.listeAssociee)
    this.termineAction()
  }
}

export class CMacroClignotement extends CMacroAvecListe {
  static override readonly className = 'CMacroClignotement'
  static override readonly record = fields<CMacroClignotement>(f => [f.int('dureeAnimation')])

  /** In tenths of a second, 0 until it is stopped. */
  dureeAnimation = 0
  private visibles = true

  override typeAnimation(): number {
    return TypesAnimation.animationParTimer
  }

  override arretParClic(): boolean {
    return this.dureeAnimation === 0
  }

  override execute(): void {
    const end = clock.now() + this.dureeAnimation * 100
    this.visibles = true
    this.repete(500, () => {
      this.montre1(!this.visibles)
      if (this.dureeAnimation !== 0 && clock.now() > end) this.termineAction()
    })
  }

  private montre1(visible: boolean): void {
    this.visibles = visible
    montreTout(this.listeAssociee, visible)
    redessine(this.listeProprietaire, this.listeAssociee)
  }

  /** In the end all can be seen. */
  protected override remet(): void {
    this.montre1(true)
  }
}

/** Draws new random values. */
export class CMacroAffichantTout extends CMacro {
  static override readonly className = 'CMacroAffichantTout'

  override execute(): void {
    this.deleteTraces()
    this.rafraichit(undefined, true)
    this.termineAction()
  }
}

/** Base of the macros that switch the trace mode of the figure. */
abstract class MacroModeTrace extends CMacro {
  protected abstract readonly actif: boolean

  override execute(): void {
    this.deleteTraces()
    const doc = this.listeProprietaire.documentProprietaire
    if (doc !== null) doc.modeTraceActive = this.actif
    this.rafraichit(undefined, true)
    this.termineAction()
  }
}

export class CMacroModeTraceActivation extends MacroModeTrace {
  static override readonly className = 'CMacroModeTraceActivation'
  protected override readonly actif = true
}

export class CMacroModeTraceDesactivation extends MacroModeTrace {
  static override readonly className = 'CMacroModeTraceDesactivation'
  protected override readonly actif = false
}
