import { antecedentDirect, imagesPar } from '../editing/antecedents'
import {
  reclasseVersDebutAvant,
  reclasseVersDebutAvecDependants,
  reclasseVersFinApres,
  reclasseVersFinAvecDependants,
} from '../editing/order'
import type { CElementBase } from '../kernel/model/CElementBase'
import { anObject } from './kinds'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/** As far to the start of the list as what it is built on goes along, or just before another one. */
export async function toTheStart(
  run: ToolRun,
  object: CElementBase,
  target?: CElementBase,
): Promise<void> {
  const moved =
    target === undefined
      ? reclasseVersDebutAvecDependants(run.list, object)
      : reclasseVersDebutAvant(run.list, object, target)
  if (!moved) return run.warn('AvertRecImp')
  run.tell('AvertRecDeb')
  run.commit([])
}

/**
 * As far to the end as what is built on it goes along, where an only image takes its transformation,
 * or just behind another one.
 */
export async function toTheEnd(
  run: ToolRun,
  object: CElementBase,
  target?: CElementBase,
): Promise<void> {
  const direct = antecedentDirect(object)
  const moved =
    target === undefined
      ? reclasseVersFinAvecDependants(run.list, imagesPar(direct).length === 1 ? direct : object)
      : reclasseVersFinApres(run.list, object, target)
  if (!moved) return run.warn('AvertRecImp')
  run.tell('AvertRecFin')
  run.commit([])
}

export const reclassDebObjGra: Tool = {
  name: 'ReclassDebObjGra',
  id: 33020,
  level: 2,
  at: ['Divers', 22],
  run: async run => toTheStart(run, await run.pick(anObject, { hint: 'indRecDeb' })),
}

export const reclassFinObjGra: Tool = {
  name: 'ReclassFinObjGra',
  id: 33018,
  level: 2,
  at: ['Divers', 23],
  run: async run => toTheEnd(run, await run.pick(anObject, { hint: 'indRecFin' })),
}
