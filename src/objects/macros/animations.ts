import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { addTraces } from '../../kernel/model/listDisplay'
import { type Field, type FieldMaker, fields } from '../../kernel/model/record'
import { type Driver, pointDriver, variableDriver } from '../geometry/generatorRun'
import type { CPointLie } from '../geometry/linkedPoints'
import { CMacro, TypesAnimation } from './CMacro'
import { clock } from './clock'
import { lend, rangeOf, Sweep } from './sweep'

/**
 * Base of the animations: a timer puts a point or a variable through its range, and what depends on
 * it follows, leaving traces or not.
 */
abstract class MacroAnimation extends CMacro {
  animationCyclique = false
  /** Time between two steps in milliseconds. */
  frequenceAnimationMacro = 50
  nombrePointsPourAnimation = 50
  /** In tenths of a second, 0 until it is stopped. */
  dureeAnimation = 0
  inverserSens = false
  /** At the end all goes back to where it was. */
  retourDepart = true
  unCycle = false
  /** Traces go when a new pass begins. */
  effacementFinCycle = false

  private goBack = () => {}
  private arrivee = 0

  protected abstract moteur(): Driver

  /** Where a run begins; from the end of the range if nothing else is said. */
  protected premierePosition(): number | undefined {
    return this.unCycle ? undefined : this.moteur().read()
  }

  override anime(element: CElementBase): boolean {
    return this.moteur().element === element
  }

  override executionPossible(): boolean {
    return this.moteur().element.existe
  }

  override typeAnimation(): number {
    return TypesAnimation.animationParTimer
  }

  override arretParClic(): boolean {
    return this.dureeAnimation === 0
  }

  protected override execute(): void {
    const driver = this.moteur()
    const sweep = new Sweep(rangeOf(driver), this, this.premierePosition())
    this.goBack = driver.hold()
    this.arrivee = sweep.farEnd
    const objects = this.dependantsDe(driver.element)
    const end = clock.now() + this.dureeAnimation * 100
    let isLast = false
    this.repete(this.frequenceAnimationMacro, () => {
      if (isLast) return this.termineAction()
      const { value, turned, done } = sweep.next()
      if (turned && this.effacementFinCycle) this.deleteTraces()
      driver.give(value)
      this.rafraichit(objects)
      addTraces(this.listeProprietaire, this.listeAssociee)
      const late = !this.unCycle && this.dureeAnimation !== 0 && clock.now() > end
      // Before all goes back the last position is seen as long as the others.
      isLast = done && this.retourDepart
      if (late || (done && !isLast)) this.termineAction()
    })
  }

  protected override remet(): void {
    const driver = this.moteur()
    if (this.retourDepart) this.goBack()
    else driver.give(this.arrivee)
    this.rafraichit(this.dependantsDe(driver.element))
  }

  override suspend(): () => void {
    return lend(this.moteur(), this.goBack)
  }
}

const settings = { classVersion: 2 }

/** How something is animated, and what. */
const course = (
  f: Pick<FieldMaker<MacroAnimation>, 'bool' | 'int'>,
  driven: Field,
): readonly Field[] => [
  f.bool('animationCyclique'),
  f.int('frequenceAnimationMacro'),
  f.int('nombrePointsPourAnimation'),
  f.int('dureeAnimation'),
  driven,
]

export class CMacroAnimationPointLie extends MacroAnimation {
  static override readonly className = 'CMacroAnimationPointLie'
  static override readonly record = fields<CMacroAnimationPointLie>(f => [
    ...course(f, f.ref('pointLieAssocie', 'CPointLie')),
    f.bool('inverserSens', settings),
    f.bool('retourDepart', settings),
    f.bool('unCycle', settings),
  ])

  pointLieAssocie!: CPointLie

  protected override moteur(): Driver {
    return pointDriver(this.pointLieAssocie)
  }
}

export class CMacroAnimationParVar extends MacroAnimation {
  static override readonly className = 'CMacroAnimationParVar'
  static override readonly record = fields<CMacroAnimationParVar>(f => [
    ...course(f, f.ref('variableAssociee', 'CVariableBornee')),
    f.bool('inverserSens', settings),
    f.bool('retourDepart', settings),
    f.bool('unCycle', settings),
  ])

  variableAssociee!: CVariableBornee

  protected override moteur(): Driver {
    return variableDriver(this.variableAssociee)
  }
}

/** Base of the animations with traces, whose runs all begin at an end of the range. */
abstract class MacroAnimationAvecTrace extends MacroAnimation {
  override arretParClic(): boolean {
    return this.dureeAnimation === 0 || this.unCycle
  }

  protected override premierePosition(): undefined {}

  protected override execute(): void {
    this.initialiseTraces()
    super.execute()
  }
}

export class CMacroAnimationAvecTrace extends MacroAnimationAvecTrace {
  static override readonly className = 'CMacroAnimationAvecTrace'
  static override readonly record = fields<CMacroAnimationAvecTrace>(f => [
    f.refs('listeAssociee', 'CElementBase'),
    f.bool('unCycle'),
    f.bool('effacementFinCycle'),
    ...course(f, f.ref('pointLieAssocie', 'CPointLie')),
    f.bool('retourDepart', settings),
    f.bool('inverserSens', settings),
  ])

  pointLieAssocie!: CPointLie

  protected override moteur(): Driver {
    return pointDriver(this.pointLieAssocie)
  }
}

export class CMacroAnimAvecTraceParVar extends MacroAnimationAvecTrace {
  static override readonly className = 'CMacroAnimAvecTraceParVar'
  static override readonly record = fields<CMacroAnimAvecTraceParVar>(f => [
    f.refs('listeAssociee', 'CElementBase'),
    f.bool('unCycle'),
    f.bool('effacementFinCycle'),
    ...course(f, f.ref('variableAssociee', 'CVariableBornee')),
    f.bool('retourDepart'),
    f.bool('inverserSens'),
  ])

  variableAssociee!: CVariableBornee

  protected override moteur(): Driver {
    return variableDriver(this.variableAssociee)
  }
}
