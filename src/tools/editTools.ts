import { namingForm } from '../dialogs/naming'
import type { KvxApp } from '../editor/KvxApp'
import { ObjectNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { redessine } from '../kernel/model/listDisplay'
import { CPointLieBipoint } from '../objects/geometry/intersections'
import { aNameable, anObject } from './kinds'
import type { Tool } from './Tool'

const { NTtObj } = ObjectNatures

export const nommer: Tool = {
  name: 'Nommer',
  id: -1,
  at: ['top', 15],
  always: true,
  async run(run) {
    const object = await run.pick(aNameable, { hint: 'indPtOuDte' })
    const values = await run.ask(namingForm, object)
    run.change(object, values)
    run.styles.tailleNom = values.tailleNom
    run.commit()
  },
}

/** What exists only for an object, and goes with it: the transformation of an image, for one. */
function antecedentDirect(app: KvxApp, object: CElementGraphique): CElementBase {
  if (object instanceof CPointLieBipoint) return object.ptBipoint
  const { transformation } = object as CElementGraphique & { transformation?: CElementBase }
  if (transformation === undefined) return object
  const images = app.listePr.dependantsDe(transformation).filter(other => !other.depDe(object))
  return images.length > 1 ? object : transformation
}

/** Removes an object with all that is built on it. */
export const sup: Tool = {
  name: 'Sup',
  id: 32811,
  at: ['top', 7],
  always: true,
  async run(run) {
    const { app, list } = run
    const object = await run.pick(anObject, { hint: 'indSup' })
    const target = antecedentDirect(app, object)
    const dependants = list.dependantsDe(target).filter(other => !other.estElementIntermediaire())
    const pair = dependants.filter(
      other => other instanceof CPointLieBipoint && other.ptBipoint === target,
    )
    // The object itself and what exists only for it need no question.
    const expected = target === object ? 1 : 1 + Math.max(1, pair.length)
    for (const other of dependants)
      if (other.estDeNature(NTtObj)) run.mark(other as CElementGraphique)
    if (pair.length > 1 && !(await run.confirm('ch38'))) return
    if (dependants.length > expected && !(await run.confirm('ch37'))) return
    app.detruitDependants(target)
    run.commit()
  },
}

export const gomme: Tool = {
  name: 'Gomme',
  id: 32807,
  at: ['top', 21],
  async run(run) {
    const object = await run.pick(anObject, { hint: 'Gom' })
    run.change(object, { masque: true })
    run.commit()
  },
}

/** Shows what is hidden, faintly, so that it can be chosen to stay. */
export const rideau: Tool = {
  name: 'Rideau',
  id: 32808,
  at: ['top', 22],
  available: app => app.listePr.col.some(isHidden),
  async run(run) {
    const { app, list } = run
    const hidden = list.col.filter(isHidden)
    const faint = (on: boolean) => {
      for (const object of hidden) object.g?.classList.toggle('kvxHidden', on && object.masque)
    }
    app.doc.masquesVisibles = true
    await redessine(list, hidden)
    faint(true)
    try {
      const accepts = (object: CElementGraphique) => object.masque
      const object = await run.pick(anObject, { hint: 'Rid', accepts, evenMasked: true })
      object.montre()
    } finally {
      app.doc.masquesVisibles = false
      faint(false)
      redessine(list, hidden)
    }
    run.commit()
  },
}

function isHidden(object: CElementBase): object is CElementGraphique {
  return (
    object.estDeNature(NTtObj) &&
    !object.estElementIntermediaire() &&
    (object as CElementGraphique).masque
  )
}
