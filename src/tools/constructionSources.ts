import { genereNomPourCalcul } from '../calculation/language/names'
import type { CCalculAncetre, CValDyn } from '../calculation/objects/CValDyn'
import type { CValeur } from '../calculation/objects/CValeur'
import { sourcesForm } from '../dialogs/sourcesForm'
import { chIndSource, getCalcForImpProto } from '../editing/applicable'
import { generalizePointNature } from '../kernel/base/kinds'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { slotsOf } from '../objects/constructions'
import { aPoint, type Kind } from './kinds'
import type { ToolRun } from './ToolRun'

/** A typed number as a source: the value that it names, or a calculation of its own. */
export const asSource = (run: ToolRun, value: CValeur, name: string): CValDyn =>
  getCalcForImpProto(value, name, calculation => run.add(calculation))

/** The numbers that a construction is given; formulas that were typed become calculations. */
async function numbersFor(run: ToolRun, proto: CPrototype): Promise<readonly CElementBase[]> {
  const { form, isOpen, only } = sourcesForm(proto, run.list)
  if (!isOpen) return only()
  const values = Object.values(await run.ask(form))
  return values.map((value, i) => {
    if (run.list.contains(value)) return value
    const calculation = value as CCalculAncetre
    calculation.donneNom(genereNomPourCalcul(run.list, slotsOf(proto)[i].nom))
    return run.add(calculation)
  })
}

/** Has the user say what a construction is to be applied to: numbers first, then what is drawn. */
export async function sourcesFor(
  run: ToolRun,
  proto: CPrototype,
): Promise<readonly CElementBase[]> {
  const sources = [...(await numbersFor(run, proto))]
  const slots = slotsOf(proto)
  while (sources.length < slots.length) {
    const { length } = sources
    const mask = generalizePointNature(slots[length].natureGraphique)
    const kind: Kind<never> = { mask, orNewPoint: mask.equals(aPoint.mask) }
    sources.push(await run.pick(kind, { hint: 'ClicOn', words: chIndSource(proto, length) }))
  }
  return sources
}
