/*
 * Describes the dialogs that deal with the constructions of a figure, from choosing or applying
 * one to naming it, saving it and merging those already applied. Choosing and applying share a
 * field and a preview, and applying adds a check that rests on the obstacle found for the chosen
 * construction. The forms gather and check values only; acting on the answer is left to their
 * callers.
 */
import { implementPossible, premiereLongueur, utiliseLongueurUnite } from '../editing/applicable'
import { spelt } from '../editing/sentence'
import { createHtmlElement } from '../kernel/base/dom'
import type { TextKey } from '../kernel/base/texts'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import {
  type About,
  choice,
  type Field,
  fileName,
  input,
  paragraph,
  type Subject,
  text,
} from './fields'
import { form } from './form'
import { named, words } from './macroForms'

/** The constructions of a figure, by their names. */
export const ofFigure = (list: CListeObjets) =>
  list.constructions.map(proto => [proto, proto.nom] as const)

/** What the author says about a construction as a whole. */
export const described = ({ commentaire }: CPrototype) => commentaire.split('#')[0].trim()

/** Why a construction cannot be applied to a figure; null where it can. */
export function obstacle(
  proto: CPrototype,
  { list, makesPoints }: About,
): readonly [error: TextKey, more?: string] | null {
  const missing = implementPossible(proto, list, makesPoints)
  // A kind that is missing several times is named once: "a,b,a" becomes "a, b".
  const kinds = [...new Set(missing.split(','))]
  if (missing !== '') return ['ImpImposs', spelt(kinds.join(', '))]
  // The unit of length is looked at only when nothing else is missing, so a caller that gets
  // ErrLong knows it is the sole obstacle.
  return list.pointeurLongueurUnite === null &&
    proto.col.some(object => utiliseLongueurUnite(object))
    ? ['ErrLong']
    : null
}

const chosen = () => ({
  fields: {
    proto: named(choice('ConstFig', ({ list }: Subject) => ofFigure(list))),
  },
  // The preview also runs on unfinished entries, where proto is absent while its field has an
  // error; the description is then empty.
  preview: () =>
    words<{ proto: Field<CPrototype> }>(({ proto }) => (proto ? described(proto) : '')),
})

export const choiceForm = (title: TextKey) => form({ title, ...chosen() })

export const applyForm = form({
  title: 'ImpConstFig',
  ...chosen(),
  verify({ proto }, about) {
    // Null, for no obstacle, becomes an empty array here, which leaves error undefined.
    const [error, more] = obstacle(proto, about) ?? []
    // One that measures a length gives the figure its unit.
    const bringsUnit = error === 'ErrLong' && premiereLongueur(proto) !== null
    // The second item names the field beside which the message appears, so it has to match a key
    // of fields.
    return error === undefined || bringsUnit ? null : [error, 'proto', more]
  },
})

/** The name of a construction, which no other one of the figure has, and its description. */
export const describeForm = ({ nom, commentaire, listeProprietaire }: CPrototype) =>
  form({
    title: 'infConst',
    fields: {
      nom: text('NomConst', {
        start: nom,
        check(typed) {
          if (typed === '') return 'Vide'
          // The search meets this construction too, under its present name. That name is therefore
          // let through below; otherwise a user could not change the description alone.
          const taken = listeProprietaire.constructions.some(other => other.nom === typed)
          return taken && typed !== nom ? 'ExisteMemeNom' : null
        },
      }),
      commentaire: paragraph('Info', commentaire),
    },
  })

export const fileForm = form({ title: 'SaveConst', fields: { name: fileName() } })

/** The constructions that have been applied, by their names; one at least. */
const appliedNames: Field<readonly string[]> = {
  label: 'FusionConstDlg1',
  build({ list }) {
    const headers = list.col.filter(object => object instanceof CImplementationProto)
    // A construction applied several times under one name gets a single box, in the place of its
    // first header but with the title of its last.
    const titles = new Map(headers.map(({ nomProto, titre }) => [nomProto, titre]))
    const element = createHtmlElement('div', { class: 'kvxChecks' })
    const boxes = Array.from(titles.values(), title => {
      const box = input('checkbox', { class: 'check' })
      const row = createHtmlElement('label', { class: 'option', dir: 'auto' })
      row.append(box, title)
      element.append(row)
      return box
    })
    return {
      element,
      read() {
        // The boxes were made in the order of the map, so the box at i belongs to the name at i.
        // The user sees titles, but the answer holds the names.
        const value = [...titles.keys()].filter((_, i) => boxes[i].checked)
        return value.length === 0 ? { error: 'ErrSelect' } : { value }
      },
    }
  },
}

export const mergeForm = form({ title: 'FusionImpByName', fields: { names: appliedNames } })
