import type { CValDyn } from '../../calculation/objects/CValDyn'
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CalcNatures, ObjectNatures } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { addTraces, redessine } from '../../kernel/model/listDisplay'
import { fields } from '../../kernel/model/record'
import { CMacro, TypesAnimation } from './CMacro'
import { clock } from './clock'

/** Longest time that a loop without pictures holds the page, in milliseconds. */
const slice = 50

/** The values of a variable from its least one, step by step; none when the step leads nowhere. */
export function valeursDe(variable: CVariableBornee, most = 1_000_000): number[] {
  const { valeurMini: min, valeurMaxi: max, valeurPas: step } = variable
  const steps = Math.floor((max - min) / step + 1e-9)
  if (!(step > 0) || !(steps >= 0) || steps >= most) return []
  return Array.from({ length: steps + 1 }, (_, k) => Math.min(min + k * step, max))
}

/** Base of the loops: a variable runs through its values, and a macro acts at each. */
abstract class MacroBoucle extends CMacro {
  /** Each value is shown, or else only the end. */
  animationVisible = true
  periode = 50
  variableAssociee!: CVariableBornee
  macroAvantBoucles: CMacro | null = null
  macroFinBoucle: CMacro | null = null
  /** The objects that leave traces. */
  listeAssociee: readonly CElementBase[] = []

  override typeAnimation(): number {
    return this.animationVisible && this.periode !== 0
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
    return list.col.filter(
      object =>
        !object.estDeNature(ObjectNatures.NMacro) &&
        changed.some(variable => object.depDe(variable)) &&
        !(
          object.estDeNatureCalcul(CalcNatures.NTteValRSaufConst) &&
          last.affecteValeurAVariable(object as CValDyn)
        ),
    )
  }

  override execute(): void {
    const { listeProprietaire: list, variableAssociee: variable, macroFinBoucle: last } = this
    if (this.macroAvantBoucles?.executionPossible()) this.macroAvantBoucles.executeSimple()
    const values = valeursDe(variable)
    const dependants = list.col.filter(
      object => object !== this && object.dependDePourBoucle(variable),
    )
    const afterLast = this.dependantsMacroFin()
    const all = [...new Set([...dependants, ...afterLast])]
    const pass = (value: number) => {
      variable.donneValeur(value)
      list.recalcule(dependants, true)
      addTraces(list, this.listeAssociee)
      if (last?.executionPossible()) last.executeSimple()
      list.recalcule(afterLast, false, true)
    }
    let k = 0
    this.repete(this.animationVisible ? Math.max(1, this.periode) : 0, () => {
      const pause = clock.now() + slice
      do {
        if (k < values.length) pass(values[k++])
      } while (!this.animationVisible && k < values.length && clock.now() < pause)
      const ended = k >= values.length
      if (this.animationVisible || ended) redessine(list, all)
      if (ended) this.termineAction()
    })
  }
}

/** Without pictures of the way there, unless they are wanted. */
export class CMacroBoucleAvecAnimation extends MacroBoucle {
  static override readonly className = 'CMacroBoucleAvecAnimation'
  static override readonly record = fields<CMacroBoucleAvecAnimation>(f => [
    f.bool('animationVisible'),
    f.int('periode'),
    f.ref('variableAssociee', 'CVariableBornee'),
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
    f.int('periode'),
    f.ref('variableAssociee', 'CVariableBornee'),
    f.optionalRef('macroAvantBoucles', 'CMacro'),
    f.optionalRef('macroFinBoucle', 'CMacro'),
  ])

  override execute(): void {
    this.initialiseTraces()
    super.execute()
  }
}
