/*
 * Tools that work on objects already in the figure: they name, remove, modify, hide or show them.
 * Each picks its object through a filter, so the steps after the pick need not test it again.
 * Removal can stop at a question before anything is touched. Hiding and showing share the flag
 * masque: one tool sets it, and the last one goes through the objects that carry it.
 */
import { isModifiable } from '../dialogs/modification'
import { freeName, namingForm } from '../dialogs/naming'
import { imagesPar } from '../editing/antecedents'
import { select } from '../editing/queries'
import { detruitDependants, eltASupprimer, lostWith } from '../editing/remove'
import { ObjectNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { answer } from '../kernel/model/pauses'
import { CBipoint } from '../objects/geometry/intersections'
import { aNameable, anObject } from './kinds'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

const { NTtObj, NAffLieAPoint, NBarycentre } = ObjectNatures

export const nommer: Tool = {
  name: 'Nommer',
  id: -1,
  level: 0,
  at: ['top', 15],
  always: true,
  async run(run) {
    const object = await run.pick(aNameable, { hint: 'indPtOuDte', accepts: run.isOwn })
    const values = await run.ask(namingForm, object)
    freeName(run.list, object, values.nom)
    run.change(object, values)
    // The size is kept in the run's styles too, not just on the object.
    run.styles.tailleNom = values.tailleNom
    run.commit()
  },
}

/** Removes an object with all that is built on it, once the user agrees. */
export async function supprime(run: ToolRun, object: CElementBase): Promise<void> {
  const { list } = run
  const direct = eltASupprimer(object)
  // What eltASupprimer gives replaces the object only if isOwn accepts it; otherwise the picked
  // object itself is removed.
  const target = run.isOwn(direct) ? direct : object
  const gone = lostWith(list, target)
  for (const other of gone) if (other.estDeNature(NTtObj)) run.mark(other)
  // The object itself and what exists only for it need no question.
  const expected = new Set([object, target])
  // Removing a pair of intersections takes all its points, so the user is asked when there are
  // several. Once agreed to, they count as expected and do not raise the next question by
  // themselves.
  if (target instanceof CBipoint) {
    const points = imagesPar(target)
    if (points.length > 1 && !(await run.confirm('ch38'))) return
    for (const point of points) expected.add(point)
  }
  // A refusal returns before detruitDependants, so the list stays whole. If a segment is built on
  // one of two intersection points, both questions are asked in turn.
  if (gone.some(other => !expected.has(other)) && !(await run.confirm('ch37'))) return
  detruitDependants(list, target)
  run.commit()
}

export const sup: Tool = {
  name: 'Sup',
  id: 32811,
  level: 2,
  at: ['top', 7],
  always: true,
  run: async run => supprime(run, await run.pick(anObject, { hint: 'indSup', accepts: run.isOwn })),
}

/** Changes an object by the form that it was made with; an image, by its transformation. */
export const modifObjGraph: Tool = {
  name: 'ModifObjGraph',
  id: 35000,
  level: 0,
  at: ['top', 8],
  label: 'ModifObj',
  async run(run) {
    const accepts = (object: CElementGraphique) =>
      run.isOwn(object) &&
      isModifiable(object) &&
      // Its weights are changed in the protocol, which names its points.
      !object.estDeNature(NBarycentre) &&
      !(object.fixed && object.estDeNature(NAffLieAPoint))
    await run.modify(await run.pick(anObject, { hint: 'indModif', accepts }))
  },
}

export const gomme: Tool = {
  name: 'Gomme',
  id: 32807,
  level: 0,
  at: ['top', 21],
  async run(run) {
    const object = await run.pick(anObject, { hint: 'Gom', accepts: run.isOwn })
    run.change(object, { masque: true })
    run.commit()
  },
}

/** Shows what is hidden, faintly, so that it can be chosen to stay. */
export const rideau: Tool = {
  name: 'Rideau',
  id: 32808,
  level: 0,
  at: ['top', 22],
  available: ({ listePr }) => select(listePr, { kind: NTtObj, shown: false }).length > 0,
  async run(run) {
    const hidden = await run.uncover()
    const show = async () => {
      const accepts = (object: CElementGraphique) => object.masque
      const object = await run.pick(anObject, { hint: 'Rid', accepts, evenMasked: true })
      object.montre()
      object.g?.classList.remove('kvxHidden')
      answer(run.list, [object])
      run.commit([])
    }
    // The list of hidden objects is taken once, but masque is read afresh each time, so the rounds
    // end when all of them are shown: three hidden objects take three picks.
    await run.stage(show, () => hidden.some(object => object.masque))
  },
}
