import { epoch } from '../../kernel/base/dependencyStamp'
import { CalcNatures, type NatureMask } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import { fields } from '../../kernel/model/record'
import { estEquivalentA, estFactorisePar } from '../language/equivalence'
import { calculNormalise } from '../language/normalForm'
import type { CCb } from '../tree/CCb'
import { Operators } from '../tree/codes'
import { CFonction } from '../tree/functions1'
import { COperation } from '../tree/operators'
import { CMoinsUnaire } from '../tree/power'
import type { CCalcul } from './CCalcul'
import { CCalculAncetre, type CValDyn } from './CValDyn'
import { CValeur } from './CValeur'

/** Whether two formulas are the same one written in two ways: 1, else 0. */
export class CTestEquivalence extends CCalculAncetre {
  static override readonly className: string = 'CTestEquivalence'
  static override readonly record = fields<CTestEquivalence>(f => [
    f.ref('calcul1', 'CCalculAncetre'),
    f.ref('calcul2', 'CCalculAncetre'),
    f.bool('remplacementValeurs1'),
    f.bool('remplacementValeurs2'),
    f.value('test', CValeur, { classVersion: 2 }),
    f.bool('equivalenceDecimalFracIrr', { classVersion: 3 }),
    f.bool('eliminMultUn1', { classVersion: 4 }),
    f.bool('eliminMultUn2', { classVersion: 4 }),
  ])

  calcul1!: CCalcul
  calcul2!: CCalcul
  /** Values take the place of names before the formulas are compared. */
  remplacementValeurs1 = false
  remplacementValeurs2 = false
  /** The test runs only while this is 1. */
  test = new CValeur(this.listeProprietaire, 1)
  /** 0.5 is the same as 1/2. */
  equivalenceDecimalFracIrr = false
  /** 1x is the same as x. */
  eliminMultUn1 = true
  eliminMultUn2 = true
  /** Normal forms of both formulas, what they were made from, and with which functions. */
  private forms: {
    readonly epoch: number
    readonly from: readonly (CCb | null)[]
    readonly normal: readonly CCb[]
  } | null = null

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NTestEquivalence
  }

  protected compare(a: CCb, b: CCb): boolean {
    return estEquivalentA(a, b)
  }

  private normale(calcul: CCb, replace: boolean, dropOnes: boolean): CCb {
    const tree = replace ? calcul.calculAvecValeursRemplacees(false) : calcul
    const fractions = this.equivalenceDecimalFracIrr
    return calculNormalise(tree, { replace, split: true, fractions, dropOnes })
  }

  private formes(): readonly CCb[] {
    const { calcul1, calcul2, forms } = this
    const from = [calcul1.calcul, calcul2.calcul]
    // Values can have changed since: they also tell which part of a choice is compared.
    const hasValues =
      this.remplacementValeurs1 ||
      this.remplacementValeurs2 ||
      from.some(tree => tree?.besoinsVariables())
    if (!hasValues && forms?.epoch === epoch && forms.from.every((tree, k) => tree === from[k]))
      return forms.normal
    const normal = [
      this.normale(from[0] as CCb, this.remplacementValeurs1, this.eliminMultUn1),
      this.normale(from[1] as CCb, this.remplacementValeurs2, this.eliminMultUn2),
    ]
    this.forms = { epoch, from, normal }
    return normal
  }

  override positionne(infoRandom: boolean): void {
    const { test, calcul1, calcul2 } = this
    test.positionne(infoRandom)
    this.existe = true
    this.valeur = 0
    if (!test.existe || test.rendValeur() !== 1 || !calcul1.existe || !calcul2.existe) return
    if (calcul1.calcul === null || calcul2.calcul === null) return
    try {
      const [a, b] = this.formes()
      this.valeur = this.compare(a, b) ? 1 : 0
    } catch {
      // No normal form now, perhaps later.
      this.forms = null
    }
  }
}

/** Whether a formula is written as a product that has another among its factors. */
export class CTestFact extends CTestEquivalence {
  static override readonly className = 'CTestFact'

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NTestFact
  }

  protected override compare(a: CCb, b: CCb): boolean {
    return estFactorisePar(a, b)
  }
}

/** A formula without the built-in functions that only show part of one. */
function sansEnveloppe(node: CCb): CCb {
  if (!(node instanceof CFonction)) return node
  const inside = sansEnveloppe(node.operande)
  switch (node.opef) {
    case 'left':
      return inside.membreGauche() ?? node
    case 'right':
      return inside.membreDroit() ?? node
    case 'core':
      return inside
    default:
      return node
  }
}

const { Mult, Divi, Inf, Sup, InfOuEgal, SupOuEgal } = Operators

/** Comparisons the other way round are of one kind. */
const kindOf = (ope: number): number => {
  if (ope === Sup) return Inf
  return ope === SupOuEgal ? InfOuEgal : ope
}

/** Whether the last operation of two formulas is the same: two sums, two products, … */
export class CTestEqNatOp extends CCalculAncetre {
  static override readonly className = 'CTestEqNatOp'
  static override readonly record = fields<CTestEqNatOp>(f => [
    f.ref('calcul1', 'CCalculAncetre'),
    f.ref('calcul2', 'CCalculAncetre'),
  ])

  calcul1!: CCalcul
  calcul2!: CCalcul

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NTestNatureOperateur
  }

  override positionne(): void {
    this.existe = true
    try {
      this.valeur = this.memeOperation() ? 1 : 0
    } catch {
      this.valeur = 0
    }
  }

  private memeOperation(): boolean {
    if (this.calcul1.calcul === null || this.calcul2.calcul === null) return false
    const a = sansEnveloppe(this.calcul1.calcul)
    const b = sansEnveloppe(this.calcul2.calcul)
    const unsigned = (node: CCb) => (node instanceof CMoinsUnaire ? node.operande : node)
    const [u, v] = [unsigned(a), unsigned(b)]
    if (u instanceof COperation && v instanceof COperation && u.ope === v.ope)
      if (u.ope === Mult || u.ope === Divi) return true
    if (a instanceof COperation && b instanceof COperation) return kindOf(a.ope) === kindOf(b.ope)
    return a.constructor === b.constructor
  }
}

/** 1 while a value exists, else 0. */
export class CTestExistence extends CCalculAncetre {
  static override readonly className = 'CTestExistence'
  static override readonly record = fields<CTestExistence>(f => [
    f.ref('valeurAssociee', 'CValDyn'),
  ])

  valeurAssociee!: CValDyn

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NTestExistence
  }

  override rendValeur(): number {
    return this.valeurAssociee.existe ? 1 : 0
  }
}

/** 1 when the formula of a function uses one of its variables. */
export class CTestDependanceVariable extends CCalculAncetre {
  static override readonly className = 'CTestDependanceVariable'
  static override readonly record = fields<CTestDependanceVariable>(f => [
    f.ref('fonctionAssociee', 'CCalculAncetre'),
    f.int('indiceVariable', { defines: true }),
  ])

  fonctionAssociee!: CCalcul
  indiceVariable = 0

  override getNatureCalcul(): NatureMask {
    return CalcNatures.NTestDependanceVariable
  }

  override positionne(): void {
    this.existe = true
    this.valeur = this.fonctionAssociee.calcul?.dependDeVariable(this.indiceVariable) ? 1 : 0
  }

  override confonduAvec(other: CElementBase): boolean {
    return this.memeDefinition(other)
  }
}
