import { antecedentDirect, imagesPar } from '../editing/antecedents'
import { reclasseVersDebutAvecDependants, reclasseVersFinAvecDependants } from '../editing/order'
import type { CElementBase } from '../kernel/model/CElementBase'
import { anObject } from './kinds'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/** As far to the start of the list as what it is built on goes along. */
export async function toTheStart(run: ToolRun, object: CElementBase): Promise<void> {
  if (!reclasseVersDebutAvecDependants(run.list, object)) return run.warn('AvertRecImp')
  run.tell('AvertRecDeb')
  run.commit([])
}

/** As far to the end as what is built on it goes along; an only image takes its transformation. */
export async function toTheEnd(run: ToolRun, object: CElementBase): Promise<void> {
  const direct = antecedentDirect(object)
  const moved = imagesPar(direct).length === 1 ? direct : object
  if (!reclasseVersFinAvecDependants(run.list, moved)) return run.warn('AvertRecImp')
  run.tell('AvertRecFin')
  run.commit([])
}

export const reclassDebObjGra: Tool = {
  ...{ name: 'ReclassDebObjGra', id: 33020, at: ['Divers', 22] },
  run: async run => toTheStart(run, await run.pick(anObject, { hint: 'indRecDeb' })),
}

export const reclassFinObjGra: Tool = {
  ...{ name: 'ReclassFinObjGra', id: 33018, at: ['Divers', 23] },
  run: async run => toTheEnd(run, await run.pick(anObject, { hint: 'indRecFin' })),
}
