import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { montreTout } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
import { CMacro, CMacroAvecListe, TypesAnimation } from './CMacro'
import { clock } from './clock'

/** Shows hidden objects, all at once or one more at each press. */
export class CMacroApparition extends CMacroAvecListe {
  static override readonly className = 'CMacroApparition'
  static override readonly record = fields<CMacroApparition>(f => [f.bool('clicPourObjetSuivant')])

  clicPourObjetSuivant = false

  /** Place of the object shown last, when they appear one by one. */
  private indice = -1

  protected override execute(): void {
    if (this.clicPourObjetSuivant) {
      this.indice = -1
      this.commence()
      this.clic()
      return
    }
    this.initialiseTraces()
    montreTout(this.listeAssociee, true)
    this.redessine(this.listeAssociee)
    this.termineAction()
  }

  override attendClic(): boolean {
    return this.executionEnCours
  }

  /** Shows the next object that is hidden; the press that reaches the end of the list is the last. */
  override clic(): void {
    this.initialiseTraces()
    const objects = this.listeAssociee as readonly CElementGraphique[]
    do this.indice++
    while (this.indice < objects.length && !objects[this.indice].masque)
    const object = objects[this.indice]
    if (object !== undefined) {
      object.montre()
      this.redessine([object])
    }
    if (this.indice >= objects.length - 1) this.termineAction()
  }
}

export class CMacroDisparition extends CMacroAvecListe {
  static override readonly className = 'CMacroDisparition'

  protected override execute(): void {
    this.initialiseTraces()
    montreTout(this.listeAssociee, false)
    this.redessine(this.listeAssociee)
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

  protected override execute(): void {
    const end = clock.now() + this.dureeAnimation * 100
    this.visibles = true
    this.repete(500, () => {
      this.montreOuCache(!this.visibles)
      if (this.dureeAnimation !== 0 && clock.now() > end) this.termineAction()
    })
  }

  private montreOuCache(visible: boolean): void {
    this.visibles = visible
    montreTout(this.listeAssociee, visible)
    this.redessine(this.listeAssociee)
  }

  /** In the end all can be seen. */
  protected override remet(): void {
    this.montreOuCache(true)
  }

  override suspend(): () => void {
    montreTout(this.listeAssociee, true)
    return () => montreTout(this.listeAssociee, this.visibles)
  }
}

/** Draws new random values. */
export class CMacroAffichantTout extends CMacro {
  static override readonly className = 'CMacroAffichantTout'

  protected override execute(): void {
    this.deleteTraces()
    this.rafraichit(undefined, true)
    this.termineAction()
  }
}

/** Base of the macros that switch the trace mode of the figure. */
abstract class MacroModeTrace extends CMacro {
  protected abstract readonly actif: boolean

  protected override execute(): void {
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
