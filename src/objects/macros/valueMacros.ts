/*
 * Sets a variable, its bounds or the place of a linked point in one go, without a timer. The
 * variable macros share a base that computes the formulas from `valeurs`, calls `affecte` if they
 * all have a value, redraws the dependants and ends the action. Whether the new values fit is
 * tested apart from that, in `executionPossible`, which no method here calls: whoever starts a
 * macro has to ask first.
 */
import { CValeur } from '../../calculation/objects/CValeur'
import type { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { asWritten, atMost, formatNumber } from '../../kernel/base/numbers'
import type { WindowSize } from '../../kernel/base/values'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import type { CPointLie } from '../geometry/linkedPoints'
import { CMacro } from './CMacro'

/** Base of the macros that change a variable. */
abstract class MacroDeVariable extends CMacro {
  abstract variableAssociee: CVariableBornee
  /** The step draws new random values. */
  protected readonly tirage: boolean = false

  /** The formulas whose values the macro gives. */
  protected valeurs(): readonly CValeur[] {
    // With no formula, `every` in `change` is true of the empty list, so a macro such as the
    // increment goes straight to `affecte`.
    return []
  }

  /**
   * The `&&` can turn `existe` off but not on again, so one formula without a value is enough,
   * whatever the later ones give.
   */
  override positionne(infoRandom: boolean, dimf: WindowSize): void {
    super.positionne(infoRandom, dimf)
    for (const value of this.valeurs()) {
      value.positionne(infoRandom)
      this.existe = this.existe && value.existe
    }
  }

  /**
   * The order matters: the refresh needs the new value, and the action ends last because that
   * tells a running sequence to move on.
   */
  protected override execute(): void {
    this.change(false)
    const dependants = this.dependantsDe(this.variableAssociee)
    this.rafraichit(dependants, this.tirage)
    if (this.tirage) this.suitTirage(dependants)
    this.termineAction()
  }

  /** A function that has drawn for some objects has done so for all others that it serves. */
  private suitTirage(drawn: readonly CElementBase[]): void {
    // Say the first refresh served A and B, while A, B and C depend on the variable here: C is not
    // in the set, so all three are refreshed, this time without asking for new random values. If
    // only A and B are found, nothing more happens.
    const known = new Set(drawn)
    const byChance = this.listeProprietaire.col.filter(object =>
      object.dependDePourBoucle(this.variableAssociee),
    )
    if (byChance.some(object => !known.has(object))) this.rafraichit(byChance)
  }

  /**
   * Neither redraws nor ends an action: the caller learns through `follow` which variable is
   * concerned and has to see to its dependants. `follow` is called even where a formula had no
   * value and the variable stayed as it was.
   */
  override executeSimple(follow: (variable: CVariableBornee) => void): void {
    this.change(true)
    follow(this.variableAssociee)
  }

  /**
   * All formulas are computed before any is looked at. If one has no value, the variable is left
   * untouched rather than changed in part.
   */
  private change(infoRandom: boolean): void {
    for (const value of this.valeurs()) value.positionne(infoRandom)
    if (this.valeurs().every(value => value.existe)) this.affecte()
  }

  /** Changes the variable, whatever its bounds; all formulas have a value. */
  protected abstract affecte(): void
}

/** Gives a variable the value of a formula. */
export class CMacroAffectationValeurVariable extends MacroDeVariable {
  static override readonly className = 'CMacroAffectationValeurVariable'
  static override readonly record = fields<CMacroAffectationValeurVariable>(f => [
    f.value('valeurAssociee', CValeur),
    f.ref('variableAssociee', 'CVariableBornee'),
  ])

  valeurAssociee = new CValeur(this.listeProprietaire, 0)
  variableAssociee!: CVariableBornee

  protected override valeurs(): readonly CValeur[] {
    return [this.valeurAssociee]
  }

  /**
   * Both bounds are included: from 0 to 10, a value of 10 passes and 12 does not. The formula is
   * not positioned here, so this relies on an earlier `positionne`.
   */
  override executionPossible(): boolean {
    const { valeurAssociee: value, variableAssociee: variable } = this
    const x = value.rendValeur()
    const fits = atMost(variable.valeurMini, x) && atMost(x, variable.valeurMaxi)
    return value.existe && variable.existe && fits
  }

  protected override affecte(): void {
    const { variableAssociee: variable, valeurAssociee: value } = this
    variable.donneValeur(asWritten(value.rendValeur(), variable.valeurPas))
  }
}

/** Brings a linked point to the abscissa of another. */
export class CMacroAffectationPointLie extends CMacro {
  static override readonly className = 'CMacroAffectationPointLie'
  static override readonly record = fields<CMacroAffectationPointLie>(f => [
    f.ref('pointLieAPositionner', 'CPointLie'),
    f.ref('pointLieAssocie', 'CPointLie'),
  ])

  pointLieAPositionner!: CPointLie
  pointLieAssocie!: CPointLie

  override executionPossible(): boolean {
    return this.pointLieAPositionner.existe && this.pointLieAssocie.existe
  }

  /**
   * Only the number is handed over, once: the two points are not tied together afterwards.
   */
  protected override execute(): void {
    this.pointLieAPositionner.donneAbscisse(this.pointLieAssocie.abscisse)
    this.rafraichit()
    this.termineAction()
  }
}

/** Adds its step to a variable. */
export class CMacroIncrementationVariable extends MacroDeVariable {
  /**
   * Typed as `string` because the subclass has another name; the literal type inferred otherwise
   * would not allow that.
   */
  static override readonly className: string = 'CMacroIncrementationVariable'
  static override readonly record = fields<CMacroIncrementationVariable>(f => [
    f.ref('variableAssociee', 'CVariableBornee'),
  ])

  variableAssociee!: CVariableBornee
  /**
   * Makes `execute` ask for new random values and then call `suitTirage`; the decrement inherits
   * this.
   */
  protected override readonly tirage = true

  override executionPossible(): boolean {
    return this.variableAssociee.peutAvancer(1)
  }

  protected override affecte(): void {
    this.variableAssociee.incremente()
  }
}

/**
 * The test and the change are overridden together: with only one of them, a step would be checked
 * in one direction and taken in the other.
 */
export class CMacroDecrementationVariable extends CMacroIncrementationVariable {
  static override readonly className = 'CMacroDecrementationVariable'

  override executionPossible(): boolean {
    return this.variableAssociee.peutAvancer(-1)
  }

  protected override affecte(): void {
    this.variableAssociee.decremente()
  }
}

/** Gives a variable new bounds, a new step and a new value. */
export class CMacroModificationVariable extends MacroDeVariable {
  static override readonly className = 'CMacroModificationVariable'
  static override readonly record = fields<CMacroModificationVariable>(f => [
    f.value('valMin', CValeur),
    f.value('valMax', CValeur),
    f.value('valPas', CValeur),
    f.value('valAct', CValeur),
    f.ref('variableAssociee', 'CVariableBornee'),
  ])

  valMin = new CValeur(this.listeProprietaire, 0)
  valMax = new CValeur(this.listeProprietaire, 10)
  valPas = new CValeur(this.listeProprietaire, 1)
  valAct = new CValeur(this.listeProprietaire, 0)
  variableAssociee!: CVariableBornee

  /**
   * `executionPossible` unpacks these by position, so the order minimum, maximum, step, value must
   * stay.
   */
  protected override valeurs(): readonly CValeur[] {
    return [this.valMin, this.valMax, this.valPas, this.valAct]
  }

  /**
   * The starting values 0, 10, 1 and 0 pass: 0 < 10, the step 1 fits into the width 10, and the
   * value 0 lies on the lower bound. Equal bounds do not pass, nor does a step of 12 over that
   * width.
   */
  override executionPossible(): boolean {
    const [min, max, step, value] = this.valeurs().map(one => one.rendValeur())
    return (
      this.variableAssociee.existe &&
      this.valeurs().every(one => one.existe) &&
      min < max &&
      atMost(step, max - min) &&
      atMost(min, value) &&
      atMost(value, max)
    )
  }

  protected override affecte(): void {
    const { variableAssociee: variable, valMin, valMax, valPas } = this
    const text = (value: CValeur) =>
      value.estConstant() ? value.chaineInfo() : formatNumber(value.rendValeur(), 12)
    // The step comes first because `near` reads it from the variable: set later, the bounds and
    // the value would be worked out with the old step.
    variable.valeurPas = asWritten(valPas.rendValeur())
    variable.chaineValeurPas = text(valPas)
    const near = (value: CValeur) => asWritten(value.rendValeur(), variable.valeurPas)
    variable.valeurMini = near(valMin)
    variable.chaineValeurMini = text(valMin)
    variable.valeurMaxi = near(valMax)
    variable.chaineValeurMaxi = text(valMax)
    // Given last, when the variable already has its new step and bounds.
    variable.donneValeur(near(this.valAct))
  }
}
