import { genereNomPourCalcul } from '../calculation/language/names'
import type { CCalculAncetre, CValDyn } from '../calculation/objects/CValDyn'
import type { CValeur } from '../calculation/objects/CValeur'
import { sourcesForm } from '../dialogs/sourcesForm'
import {
  chIndSource,
  getCalcForImpProto,
  nbSrcCal,
  ownPrompt,
  takesNewPoint,
} from '../editing/applicable'
import { generalizePointNature, type NatureMask } from '../kernel/base/kinds'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { convient, slotsOf } from '../objects/constructions'
import { aCircle, aFullLine, anArc, aPoint, aPolygon, aSegment, aVector, type Kind } from './kinds'
import type { Step } from './sequence'
import type { PickOptions, ToolRun } from './ToolRun'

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

/** Common sources are asked for in a sentence of their own. */
const questions: readonly Step[] = [
  [aPoint, 'indPt'],
  [aFullLine, 'indDte'],
  [aSegment, 'indSeg'],
  [aVector, 'indVect'],
  [aCircle, 'indCer'],
  [anArc, 'indSurfArc'],
  [aPolygon, 'indPoly'],
]

/** Several sources are counted: they are often of one kind. */
function question(
  proto: CPrototype,
  i: number,
  mask: NatureMask,
): Pick<PickOptions<never>, 'hint' | 'words'> {
  const [before, all] = [nbSrcCal(proto), slotsOf(proto).length]
  const count = all - before > 1 ? ` (${i - before + 1}/${all - before})` : ''
  const known = questions.find(([kind]) => mask.equals(kind.mask))
  if (known && !ownPrompt(proto, i)) return { hint: known[1], words: count }
  return { hint: 'ClicOn', words: chIndSource(proto, i) + count }
}

/** Has the user say what a construction is to be applied to: numbers first, then what is drawn. */
export async function sourcesFor(
  run: ToolRun,
  proto: CPrototype,
): Promise<readonly CElementBase[]> {
  const sources = [...(await numbersFor(run, proto))]
  const slots = slotsOf(proto)
  await run.collect(sources, async () => {
    const { length } = sources
    if (length === slots.length) return null
    const mask = generalizePointNature(slots[length].natureGraphique)
    const kind: Kind<never> = { mask, orNewPoint: takesNewPoint(slots[length]) }
    const accepts = (object: CElementBase) => convient(slots[length], object)
    return run.pick(kind, { ...question(proto, length, mask), accepts })
  })
  return sources
}
