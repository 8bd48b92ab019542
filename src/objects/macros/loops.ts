import type { CValDyn } from '../../calculation/objects/CValDyn'
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CalcNatures, ObjectNatures } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { addTraces } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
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

  override typeAnimation(): number {
    return this.animationVisible && this.frequenceAnimation !== 0
      ? TypesAnimation.animationParTimer
      : TypesAnimation.animationParThread
  }

  override agitSurVariable(variable: CVariableBornee): boolean {
    return (
      (this.macroAvantBoucles?.agitSurVariable(variable) ||
        this.macroFinBoucle?.agitSurVariable(variable)) ??
      false
    )
  }

  /** What changes with the variables that the end macro sets, but for what it sets them from. */
  private dependantsMacroFin(): readonly CElementBase[] {
    const { listeProprietaire: list, macroFinBoucle: last, variableAssociee } = this
    if (last === null) return []
    const changed = list.col.filter(
      object =>
        object.estDeNatureCalcul(CalcNatures.NVariable) &&
        object !== variableAssociee &&
        last.agitSurVariable(object as CVariableBornee),
    )
    const following = new Set(changed.flatMap(variable => list.dependantsDe(variable)))
    return list.col.filter(
      object =>
        following.has(object) &&
        !object.estDeNature(ObjectNatures.NMacro) &&
        !(
          object.estDeNatureCalcul(CalcNatures.NTteValRSaufConst) &&
          last.affecteValeurAVariable(object as CValDyn)
        ),
    )
  }

  protected override execute(): void {
    const { listeProprietaire: list, variableAssociee: variable, macroFinBoucle: last } = this
    if (this.macroAvantBoucles?.executionPossible()) this.macroAvantBoucles.executeSimple()
    if (variable === null) {
      this.termineAction()
      return
    }
    const dependants = list.col.filter(object => object.dependDePourBoucle(variable))
    const afterLast = this.dependantsMacroFin()
    // Without an end macro the figure stays as it is drawn, and only traces show the loop.
    const shown = last === null ? [] : [...new Set([...dependants, ...afterLast])]
    const step = stepsOver(valeursDe(variable), value => {
      variable.donneValeur(value)
      list.recalcule(dependants, true)
      addTraces(list, this.listeAssociee)
      if (last?.executionPossible()) last.executeSimple()
      list.recalcule(afterLast, false, true)
    })
    const next = () => {
      const more = step()
      if (this.animationVisible || !more) this.redessine(shown)
      return more
    }
    if (!this.animationVisible) this.enchaine(next)
    else
      this.repete(Math.max(1, this.frequenceAnimation), () => {
        if (!next()) this.termineAction()
      })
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
