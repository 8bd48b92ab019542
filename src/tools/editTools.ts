import { confirm } from '../dialogs/Dialog'
import { checkbox, text } from '../dialogs/form'
import type { KvxApp } from '../editor/KvxApp'
import { ObjectNatures } from '../kernel/base/kinds'
import { TextTools } from '../kernel/base/symbols'
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { redessine } from '../kernel/model/listDisplay'
import { existePointOuDroiteMemeNom } from '../kernel/model/listNames'
import { CPointLieBipoint } from '../objects/geometry/intersections'
import type { Tool } from './Tool'

const { NObjNommable, NTtPoint, NTtObj } = ObjectNatures

/** What is wrong with a name for a point or line: a text key, or null. */
export function nameError(app: KvxApp, object: CElementGraphique, name: string): TextKey | null {
  if (name === '') {
    const needed = app.listePr.col.some(other => other.nomIndispensable(object))
    return needed ? 'ErrNomInd' : null
  }
  const valid = object.estDeNature(NTtPoint)
    ? TextTools.validationNomPoint(name)
    : TextTools.validationNomDroite(name)
  if (!valid) return 'NomInvalide'
  return existePointOuDroiteMemeNom(app.listePr, object, name) ? 'ExisteMemeNom' : null
}

/** Keyboards and texts bring curved apostrophes where names have straight ones. */
export const straightened = (name: string) => name.trim().replaceAll('’', "'")

export const nommer: Tool = {
  name: 'Nommer',
  id: -1,
  always: true,
  async run(run) {
    const { app, list } = run
    const object = await run.pick(NObjNommable, { hint: 'indPtOuDte' })
    const check = (name: string) => nameError(app, object, straightened(name))
    const now = String(object.tailleNom)
    const size = (typed: string) =>
      typed === now || (/^\d+$/.test(typed) && +typed >= 10 && +typed <= 80) ? null : 'Incorrect'
    const { nom, nomMasque, taille } = await run.ask({
      title: 'EntreeNom',
      fields: {
        nom: text('Nom', { start: object.nom, check }),
        nomMasque: checkbox('NomMasque', object.nomMasque),
        taille: text('TailleNom', { start: now, check: size }),
      },
    })
    object.tailleNom = Number(taille)
    app.styles.tailleNom = object.tailleNom
    app.nomme(object, straightened(nom), nomMasque)
    redessine(list, list.dependantsDe(object))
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
  always: true,
  async run(run) {
    const { app, list } = run
    const object = await run.pick(NTtObj, { hint: 'indSup' })
    const target = antecedentDirect(app, object)
    const dependants = list.dependantsDe(target).filter(other => !other.estElementIntermediaire())
    const pair = dependants.filter(
      other => other instanceof CPointLieBipoint && other.ptBipoint === target,
    )
    // The object itself and what exists only for it need no question.
    const expected = target === object ? 1 : 1 + Math.max(1, pair.length)
    for (const other of dependants)
      if (other.estDeNature(NTtObj)) run.mark(other as CElementGraphique)
    if (pair.length > 1 && !(await confirm(app, 'ch38'))) return
    if (dependants.length > expected && !(await confirm(app, 'ch37'))) return
    app.detruitDependants(target)
    run.commit()
  },
}

export const gomme: Tool = {
  name: 'Gomme',
  id: 32807,
  async run(run) {
    const object = await run.pick(NTtObj, { hint: 'Gom' })
    object.cache()
    redessine(run.list, [object])
    run.commit()
  },
}

/** Shows what is hidden, faintly, so that it can be chosen to stay. */
export const rideau: Tool = {
  name: 'Rideau',
  id: 32808,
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
      const object = await run.pick(NTtObj, { hint: 'Rid', accepts, evenMasked: true })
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
