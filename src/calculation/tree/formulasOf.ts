import { CElementBase } from '../../kernel/model/CElementBase'
import { COb } from '../../kernel/model/COb'
import { recordOf } from '../../kernel/model/record'
import { CCb } from './CCb'

/** The formulas that an object holds: its own, and those that its numbers are given by. */
export function* formulasOf(holder: COb): Generator<CCb> {
  for (const field of recordOf(holder).antecedents)
    for (const part of [field.antecedents?.(holder) ?? []].flat())
      if (part instanceof CCb) yield part
      else if (part instanceof COb && !(part instanceof CElementBase)) yield* formulasOf(part)
}
