import { CalcNatures, NatureMask, ObjectNatures } from '../base/kinds'
import type { CElementBase } from './CElementBase'
import type { CElementGraphique } from './CElementGraphique'
import type { CListeObjets } from './CListeObjets'
import { lookChanged } from './listDisplay'

const { NObjNommable, NTtPoint, NTtObjSaufDuplique, NComouLatex } = ObjectNatures

/** What the names of a list need of comments and LaTeX texts, which live on a higher floor. */
interface TextWithValues extends CElementGraphique {
  determineDependances(): void
}

// Look-up: what a construction keeps to itself has no name outside

export function pointeurObjetCalcul<T extends CElementBase>(
  list: CListeObjets,
  name: string,
  kind: NatureMask<T>,
  ignoreCase = false,
): T | null {
  const folded = ignoreCase ? name.toLowerCase() : name
  for (const object of list.col) {
    if (!object.estDeNatureCalcul(kind) || object.estElementIntermediaire()) continue
    const own = object.getNom()
    if ((ignoreCase ? own.toLowerCase() : own) === folded) return object
  }
  return null
}

export function pointeurParNatureCalcul<T extends CElementBase>(
  list: CListeObjets,
  kind: NatureMask<T>,
  name: string,
  last = -1,
): T | null {
  const found = pointeurObjetCalcul(list, name, kind)
  return found !== null && (last === -1 || list.indexOf(found) <= last) ? found : null
}

export function getPointByName(list: CListeObjets, name: string): CElementGraphique | null {
  if (!name) return null
  const found = list.col.find(
    object =>
      object.estDeNature(NTtPoint) && !object.estElementIntermediaire() && object.nom === name,
  )
  return (found as CElementGraphique) ?? null
}

export function hasElementOfTag(list: CListeObjets, tag: string, except: CElementBase): boolean {
  return list.col.some(
    object =>
      object !== except &&
      !object.estElementIntermediaire() &&
      (object as CElementGraphique).tag === tag,
  )
}

function bearsName(
  list: CListeObjets,
  kind: NatureMask,
  name: string,
  except: CElementBase | null,
  withIntermediates: boolean,
): boolean {
  return list.col.some(
    object =>
      object !== except &&
      object.estDeNature(kind) &&
      (withIntermediates || !object.estElementIntermediaire()) &&
      (object as CElementGraphique).nom === name,
  )
}

export function existePointOuDroiteMemeNom(
  list: CListeObjets,
  except: CElementBase | null,
  name: string,
  withIntermediates = false,
): boolean {
  return bearsName(list, NObjNommable, name, except, withIntermediates)
}

export function existeMemeNomNonIntermediaire(
  list: CListeObjets,
  except: CElementBase | null,
  name: string,
): boolean {
  return bearsName(list, NTtObjSaufDuplique, name, except, false)
}

const calculsNommes = NatureMask.or(CalcNatures.NTtCalcNomme, CalcNatures.NMesureAffixe)

/** Whether an object has a name of its own in formulas; measures of lengths have that of their points. */
export function estCalculNomme(object: CElementBase): boolean {
  return object.estDeNatureCalcul(calculsNommes)
}

export function existeCalculMemeNom(
  list: CListeObjets,
  except: CElementBase | null,
  name: string,
  withIntermediates = false,
): boolean {
  return list.col.some(
    object =>
      object !== except &&
      estCalculNomme(object) &&
      (withIntermediates || !object.estElementIntermediaire()) &&
      object.getNom() === name,
  )
}

// New names

/** base, base1, base2, … */
function* numbered(base: string, startAtOne = false) {
  if (!startAtOne) yield base
  for (let n = 1; ; n++) yield base + n
}

/** A to Z, A1 to Z1, A2, … */
function* pointNames() {
  for (let n = 0; ; n++)
    for (let letter = 65; letter <= 90; letter++)
      yield String.fromCharCode(letter) + (n === 0 ? '' : n)
}

function first(names: Generator<string>, accepts: (name: string) => boolean): string {
  for (const name of names) if (accepts(name)) return name
  return ''
}

/** The names in use, gathered once for a whole search. */
function namesOf(list: CListeObjets, withIntermediates: boolean, last = list.longueur() - 1) {
  const names = new Set<string>()
  for (let i = 0; i <= last; i++) {
    const object = list.col[i]
    // What an exercise asks for is to be called so by its pupil.
    if (
      object.estDeNature(NObjNommable) &&
      (withIntermediates || object.secret || !object.estElementIntermediaire())
    )
      names.add(object.nom)
  }
  names.delete('')
  return names
}

export function genereNomPourPoint(list: CListeObjets, withIntermediates = false): string {
  const used = namesOf(list, withIntermediates)
  return first(pointNames(), name => !used.has(name))
}

export function genereNomPourPointOuDroite(
  list: CListeObjets,
  base: string,
  startAtOne = false,
  withIntermediates = false,
): string {
  const used = namesOf(list, withIntermediates)
  return first(numbered(base, startAtOne), name => !used.has(name))
}

/** A letter from which numbered names can be made that meet none of the figure's. */
export function genereDebutNomPourPoint(list: CListeObjets, last: number): string {
  const used = [...namesOf(list, false, last)]
  return first(pointNames(), prefix => !used.some(name => name.startsWith(prefix)))
}

/** The first free name of a base; `taken` tells the names that something else has. */
export function genereNomNumerote(
  base: string,
  startAtOne: boolean,
  taken: (name: string) => boolean,
): string {
  return first(numbered(base, startAtOne), name => !taken(name))
}

/** The same for calculations; letters are added to a base that is taken. */
export function genereDebutNomPourCalcul(
  list: CListeObjets,
  base: string,
  last: number,
  excluded: readonly string[],
): string {
  const used = list.col
    .slice(0, last + 1)
    .filter(o => o.estDeNatureCalcul(CalcNatures.NTteValROuC) && !o.estElementIntermediaire())
    .map(object => object.getNom())
  function* candidates() {
    yield base
    let longer = base
    for (let n = 0; ; n++) {
      longer += 'acfjou'[n % 6]
      yield longer
    }
  }
  return first(
    candidates(),
    prefix =>
      prefix !== '' && !excluded.includes(prefix) && !used.some(name => name.startsWith(prefix)),
  )
}

/** Gives a point or line another name, unless that is taken. */
export function rename(list: CListeObjets, old: string, name: string, svg: SVGElement): void {
  if (!old || existePointOuDroiteMemeNom(list, null, name)) return
  const found = list.col.find(
    object => object.existe && object.estDeNature(NObjNommable) && object.nom === old,
  ) as CElementGraphique | undefined
  if (found === undefined) return
  found.donneNom(name)
  if (found.g) found.updateName(svg, true)
  nameChanged(found)
}

/** Has texts find again which values they show, after names or the order of objects have changed. */
export function determineDependancesCommentaires(list: CListeObjets): void {
  for (const object of list.col)
    if (object.estDeNature(NComouLatex)) (object as TextWithValues).determineDependances()
}

/**
 * To be called when an object has got another name: what is called by it or shows it follows. Names are
 * given by `rename`, and by `nomme` and `modifie` of the editor: what else follows has to follow in each.
 */
export function nameChanged(object: CElementBase): void {
  determineDependancesCommentaires(object.listeProprietaire)
  lookChanged(object)
}
