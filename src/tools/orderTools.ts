import { antecedentDirect, imagesPar } from '../editing/antecedents'
import { reclasseVersDebutAvecDependants, reclasseVersFinAvecDependants } from '../editing/order'
import { anObject } from './kinds'
import type { Tool } from './Tool'

/** As far to the start of the list as what it is built on goes along. */
export const reclassDebObjGra: Tool = {
  name: 'ReclassDebObjGra',
  id: 33020,
  at: ['Divers', 22],
  async run(run) {
    const object = await run.pick(anObject, { hint: 'indRecDeb' })
    if (!reclasseVersDebutAvecDependants(run.list, object)) return run.warn('AvertRecImp')
    run.tell('AvertRecDeb')
    run.commit([])
  },
}

/** As far to the end as what is built on it goes along; an only image takes its transformation. */
export const reclassFinObjGra: Tool = {
  name: 'ReclassFinObjGra',
  id: 33018,
  at: ['Divers', 23],
  async run(run) {
    const object = await run.pick(anObject, { hint: 'indRecFin' })
    const direct = antecedentDirect(object)
    const moved = imagesPar(direct).length === 1 ? direct : object
    if (!reclasseVersFinAvecDependants(run.list, moved)) return run.warn('AvertRecImp')
    run.tell('AvertRecFin')
    run.commit([])
  },
}
