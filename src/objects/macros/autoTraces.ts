/*
 * Puts a point or a variable through its range and leaves a trace of the associated objects at
 * each value. Subclasses supply the driver and a lazy series of values; the base turns that series
 * into a step function, run either in a chain or once per timer tick. A run holds the driver first
 * and gives the values after, so that at its end the driver can be put back and its dependants
 * refreshed.
 */
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { addTraces } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
import { type Driver, pointDriver, variableDriver } from '../geometry/generatorRun'
import type { CPointLie } from '../geometry/linkedPoints'
import { CMacroAvecListe, TypesAnimation } from './CMacro'
import { lend, rangeOf, stepsOver, valeursDe } from './sweep'

/** Base of the macros that leave traces of objects over a whole range. */
abstract class MacroTraceAuto extends CMacroAvecListe {
  /** Time between two traces in milliseconds; 0 for all at once. */
  frequenceAnimationMacro = 0
  /**
   * Does nothing until a run replaces it with the result of hold.
   */
  private goBack = () => {}

  protected abstract moteur(): Driver
  protected abstract valeurs(): Iterator<number, void>

  /** On a timer the last trace is at the end of the range, whatever the steps before. */
  protected get parTimer(): boolean {
    return this.frequenceAnimationMacro !== 0
  }

  override executionPossible(): boolean {
    return this.moteur().element.existe
  }

  override typeAnimation(): number {
    return this.parTimer ? TypesAnimation.animationParTimer : TypesAnimation.sansAnimation
  }

  protected override execute(): void {
    this.initialiseTraces()
    const driver = this.moteur()
    const list = this.listeProprietaire
    const objects = this.dependantsDe(driver.element)
    // Must come before the first value is given, since goBack has to lead to the state from before
    // the run.
    this.goBack = driver.hold()
    const step = stepsOver(this.valeurs(), value => {
      driver.give(value)
      list.recalcule(objects, false)
      addTraces(list, this.listeAssociee)
    })
    if (!this.parTimer) this.enchaine(step)
    else
      this.repete(this.frequenceAnimationMacro, () => {
        if (step()) this.redessine(objects)
        else this.termineAction()
      })
  }

  protected override remet(): void {
    this.goBack()
    this.rafraichit(this.dependantsDe(this.moteur().element))
  }

  override suspend(): () => void {
    return lend(this.moteur(), this.goBack)
  }
}

export class CMacroTraceAuto extends MacroTraceAuto {
  static override readonly className = 'CMacroTraceAuto'
  static override readonly record = fields<CMacroTraceAuto>(f => [
    f.int('nombrePointsPourTrace'),
    f.int('frequenceAnimationMacro'),
    f.ref('pointLieAssocie', 'CPointLie'),
  ])

  nombrePointsPourTrace = 50
  pointLieAssocie!: CPointLie

  protected override moteur(): Driver {
    return pointDriver(this.pointLieAssocie)
  }

  protected override *valeurs(): Generator<number, void> {
    const driver = this.moteur()
    const [min, max] = rangeOf(driver)
    // At least 2, so that an open range has both its ends. From 0 to 10 with 5 points, an open
    // line gives 0, 2.5, 5, 7.5 and 10; a closed one divides by 5 and gives 0, 2, 4, 6 and 8.
    const count = Math.max(2, this.nombrePointsPourTrace)
    // Around a closed line the end is the beginning again.
    const last = driver.closed() ? count : count - 1
    // On an open line the last value is max itself, not a sum that rounding could put beside it.
    for (let k = 0; k < count; k++) yield k === last ? max : min + (k * (max - min)) / last
  }
}

export class CMacroTraceAutoParVariable extends MacroTraceAuto {
  static override readonly className = 'CMacroTraceAutoParVariable'
  static override readonly record = fields<CMacroTraceAutoParVariable>(f => [
    f.int('frequenceAnimationMacro'),
    f.ref('variableAssociee', 'CVariableBornee'),
  ])

  variableAssociee!: CVariableBornee

  protected override moteur(): Driver {
    return variableDriver(this.variableAssociee)
  }

  protected override *valeurs(): Generator<number, void> {
    const { valeurMaxi } = this.variableAssociee
    // Lower than any value, so that on a timer the maximum is given even if the series is empty.
    let last = Number.NEGATIVE_INFINITY
    for (const value of valeursDe(this.variableAssociee)) {
      yield value
      last = value
    }
    // With values 0, 4 and 8 and a maximum of 10, a timer run adds 10, while a run all at once
    // ends at 8.
    if (this.parTimer && last < valeurMaxi) yield valeurMaxi
  }
}
