import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { addTraces } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
import { type Driver, pointDriver, sampleValue, variableDriver } from '../geometry/generatorRun'
import type { CPointLie } from '../geometry/linkedPoints'
import { CMacroAvecListe, TypesAnimation } from './CMacro'
import { valeursDe } from './loops'

/** Base of the macros that leave traces of objects over a whole range. */
abstract class MacroTraceAuto extends CMacroAvecListe {
  /** Time between two traces in milliseconds; 0 for all at once. */
  frequenceAnimationMacro = 0
  private depart: number | null = null

  protected abstract moteur(): Driver
  protected abstract valeurs(): readonly number[]

  override executionPossible(): boolean {
    return this.moteur().range() !== null
  }

  override typeAnimation(): number {
    return this.frequenceAnimationMacro === 0
      ? TypesAnimation.sansAnimation
      : TypesAnimation.animationParTimer
  }

  override execute(): void {
    this.initialiseTraces()
    const driver = this.moteur()
    const values = this.valeurs()
    const list = this.listeProprietaire
    const objects = this.dependantsDe(driver.element)
    this.depart = driver.read()
    const trace = (value: number) => {
      driver.give(value)
      list.recalcule(objects, false)
      addTraces(list, this.listeAssociee)
    }
    if (this.frequenceAnimationMacro === 0 || values.length === 0) {
      values.forEach(trace)
      this.termineAction()
      return
    }
    let k = 0
    this.repete(this.frequenceAnimationMacro, () => {
      trace(values[k++])
      if (k === values.length) this.termineAction()
      else this.rafraichit(objects)
    })
  }

  protected override remet(): void {
    const driver = this.moteur()
    if (this.depart !== null) driver.give(this.depart)
    this.depart = null
    this.rafraichit(this.dependantsDe(driver.element))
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

  protected override valeurs(): readonly number[] {
    const count = Math.min(this.nombrePointsPourTrace, 10_000)
    if (count < 2) return []
    const driver = this.moteur()
    return Array.from({ length: count }, (_, k) => sampleValue(driver, count, k))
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

  /** On a timer the greatest value comes last, whatever the step. */
  protected override valeurs(): readonly number[] {
    const values = valeursDe(this.variableAssociee, 10_000)
    const { valeurMaxi } = this.variableAssociee
    if (this.frequenceAnimationMacro !== 0 && (values.at(-1) ?? valeurMaxi) < valeurMaxi)
      values.push(valeurMaxi)
    return values
  }
}
