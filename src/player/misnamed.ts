import { CalcNatures, NatureMask, ObjectNatures } from '../kernel/base/kinds'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { isShown } from '../kernel/model/listDisplay'

const { NTtPoint, NObjNommable, NEditeurFormule, NMacro } = ObjectNatures
const calculations = NatureMask.or(CalcNatures.NTtCalcNommeSaufConst, CalcNatures.NTteFoncRouC)

/** The names that a figure has for what scripts of a page ask for. */
const namesOf = {
  'Aucun objet': list =>
    list.col.filter(isShown).map(({ id, nom, tag }) => {
      if (tag !== '') return `#${tag}`
      const number = id.slice(id.lastIndexOf('#') + 1)
      return nom === '' ? number : `${number} (${nom})`
    }),
  'Aucun objet d’id': list => list.col.filter(isShown).map(({ id }) => id),
  'Aucun point': list =>
    list.col
      .filter(isShown)
      .filter(object => object.estDeNature(NTtPoint))
      .flatMap(({ nom, tag }) => [nom, tag && `#${tag}`]),
  'Aucun nom': list => list.col.filter(o => o.estDeNature(NObjNommable)).map(({ nom }) => nom),
  'Aucun calcul': list =>
    list.col
      .filter(o => o.estDeNatureCalcul(calculations) && !o.estElementIntermediaire())
      .map(o => o.getNom()),
  'Aucun champ': list =>
    list.col.filter(o => o.estDeNature(NEditeurFormule)).map(o => o.calculAssocie.nomCalcul),
  'Aucune macro': list => list.col.filter(o => o.estDeNature(NMacro)).map(o => o.intitule),
} satisfies Record<string, (list: CListeObjets) => readonly string[]>

type Missing = keyof typeof namesOf

/** So many of them are told at most. */
const most = 40

const told = new Set<string>()

/**
 * Tells the author of a page, once, that something is not there, and what is. Pages that ask for it before
 * they make it are right.
 */
export function expectOne(
  missing: string,
  name: unknown,
  known: () => readonly string[],
  ignoreCase = false,
): void {
  const folded = (text: string) => (ignoreCase ? text.toLowerCase() : text)
  const isThere = () => known().some(each => folded(each) === folded(`${name}`))
  const text = `${missing} « ${name} »`
  if (told.has(text) || isThere()) return
  told.add(text)
  setTimeout(() => {
    if (isThere()) return
    const names = known().filter(Boolean)
    const shown = names.slice(0, most).join(', ') + (names.length > most ? '…' : '')
    console.warn(`${text}. Il y a : ${shown || 'rien'}`)
  })
}

/** The same where a figure has nothing of that name. */
export function expectName(
  list: CListeObjets,
  missing: Missing,
  name: string,
  ignoreCase = false,
): void {
  expectOne(`${list.id} : ${missing}`, name, () => namesOf[missing](list), ignoreCase)
}
