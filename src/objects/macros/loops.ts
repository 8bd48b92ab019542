import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { addTraces } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
import { asOneRecomputation } from '../../kernel/model/work'
import { CMacro, TypesAnimation } from './CMacro'
import { stepsOver, valeursDe } from './sweep'

/** Base of the loops: a variable runs through its values, and a macro acts at each. */
abstract class MacroBoucle extends CMacro {
  /** Each value is shown, or else only the end. */
  animationVisible = true
  /** Time between two values in milliseconds. */
  frequenceAnimation = 50
  /** None in some old figures, whose variable has been deleted. */
  variableAssociee: CVariableBornee | null = null
  macroAvantBoucles: CMacro | null = null
  macroFinBoucle: CMacro | null = null
  /** What the run has changed so far. */
  private changes: () => readonly CElementBase[] = () => []

  override typeAnimation(): number {
    return this.animationVisible && this.frequenceAnimation !== 0
      ? TypesAnimation.animationParTimer
      : TypesAnimation.animationParThread
  }

  protected override execute(): void {
    const { listeProprietaire: list, variableAssociee: variable, macroFinBoucle: last } = this
    // What follows the variables that the macros set, looked for once
    const following = new Map<CVariableBornee, readonly CElementBase[]>()
    const act = (macro: CMacro | null) => {
      if (!macro?.executionPossible()) return
      const follow = (changed: CVariableBornee) => {
        const objects = following.get(changed) ?? list.dependantsDe(changed)
        following.set(changed, objects)
        list.recalcule(objects, false, true)
      }
      // A sequence can have thousands of steps, and the page answers only after the last.
      asOneRecomputation(() => macro.executeSimple(follow))
    }
    act(this.macroAvantBoucles)
    const dependants = list.col.filter(
      object => variable !== null && object.dependDePourBoucle(variable),
    )
    this.changes = () => [...new Set([dependants, ...following.values()].flat())]
    if (variable === null) {
      this.termineAction()
      return
    }
    const step = stepsOver(valeursDe(variable), value => {
      variable.donneValeur(value)
      list.recalcule(dependants, true)
      addTraces(list, this.listeAssociee)
      act(last)
    })
    const next = () => {
      const more = step()
      // Without an end macro only traces show the loop, until it is over.
      if (last !== null && this.animationVisible) this.redessine(this.changes())
      return more
    }
    if (!this.animationVisible) this.enchaine(next)
    else
      this.repete(Math.max(1, this.frequenceAnimation), () => {
        if (!next()) this.termineAction()
      })
  }

  protected override remet(): void {
    this.redessine(this.changes())
  }
}

/** Without pictures of the way there, unless they are wanted. */
export class CMacroBoucleAvecAnimation extends MacroBoucle {
  static override readonly className = 'CMacroBoucleAvecAnimation'
  static override readonly record = fields<CMacroBoucleAvecAnimation>(f => [
    f.bool('animationVisible'),
    f.int('frequenceAnimation'),
    f.optionalRef('variableAssociee', 'CVariableBornee'),
    f.optionalRef('macroAvantBoucles', 'CMacro'),
    f.optionalRef('macroFinBoucle', 'CMacro'),
  ])
}

/** With traces of chosen objects at each value. */
export class CMacroBoucleAvecTrace extends MacroBoucle {
  static override readonly className = 'CMacroBoucleAvecTrace'
  static override readonly record = fields<CMacroBoucleAvecTrace>(f => [
    f.refs('listeAssociee', 'CElementBase'),
    f.bool('animationVisible'),
    f.int('frequenceAnimation'),
    f.optionalRef('variableAssociee', 'CVariableBornee'),
    f.optionalRef('macroAvantBoucles', 'CMacro'),
    f.optionalRef('macroFinBoucle', 'CMacro'),
  ])

  protected override execute(): void {
    this.initialiseTraces()
    super.execute()
  }
}
