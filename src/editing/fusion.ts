/*
 * Turns what applied constructions have added into ordinary objects of the figure. Both exported
 * functions go through `fusionne` and differ only in the headers they choose. It collects members
 * and steps first, then cuts their ties and renames, and only then removes the headers, shows the
 * steps and puts the list in order. Names are checked one by one against the list, or in large
 * figures given from counters.
 */
import { genereNomPourCalcul } from '../calculation/language/names'
import type { CCalculAncetre } from '../calculation/objects/CValDyn'
import { ObjectNatures } from '../kernel/base/kinds'
import { TextTools } from '../kernel/base/symbols'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { displayElts } from '../kernel/model/listDisplay'
import {
  existeCalculMemeNom,
  existePointOuDroiteMemeNom,
  genereDebutNomPourCalcul,
  genereDebutNomPourPoint,
  genereNomPourPointOuDroite,
} from '../kernel/model/listNames'
import { isCalculation, isNameable, nomVoisin } from '../objects/constructions'
import { resteAFaire } from '../objects/macros/press'
import { suitOrdre } from './order'
import { retire } from './remove'

/** In larger figures steps are named by number, whatever they were called. */
const mostNamedOneByOne = 5000

type Named = CElementGraphique | CCalculAncetre

/**
 * A step without a name gives '' and is left without one.
 */
const isNamed = (object: CElementBase): object is Named => nameOf(object) !== ''
const nameOf = (object: CElementBase): string => {
  if (isNameable(object)) return object.nom
  return isCalculation(object) ? object.getNom() : ''
}

/** A step keeps its name unless the figure has it already. */
function renameWhereTaken(step: Named): void {
  const { listeProprietaire: list } = step
  const name = nameOf(step)
  if (isNameable(step)) {
    if (existePointOuDroiteMemeNom(list, step, name)) step.donneNom(nomVoisin(list, name))
  } else if (existeCalculMemeNom(list, step, name, true))
    step.donneNom(genereNomPourCalcul(list, TextTools.premiersCaracteresNonChiffres(name)))
}

/**
 * Reads all names once instead of searching the list for each step. Every step gets a new name,
 * even if its own was free. With A1 and A2 taken, the stem A gives A3 and then A4, since a counter
 * never goes back.
 */
function renameByNumber(list: CListeObjets): (step: Named) => void {
  const last = list.longueur() - 1
  const taken = new Set(list.col.map(nameOf))
  const names = (stem: string) => {
    let n = 0
    return () => {
      do n++
      while (taken.has(stem + n))
      return stem + n
    }
  }
  const point = names(genereDebutNomPourPoint(list, last))
  const line = names(genereNomPourPointOuDroite(list, 'd'))
  const value = names(genereDebutNomPourCalcul(list, 'calc', last, []))
  return step => {
    if (!isNameable(step)) step.donneNom(value())
    else step.donneNom(step.estDeNature(ObjectNatures.NTtPoint) ? point() : line())
  }
}

/**
 * Makes ordinary objects of what applied constructions have added. Their steps show now, where they
 * are not hidden, and get other names where theirs are taken.
 */
function fusionne(list: CListeObjets, chosen: (header: CImplementationProto) => boolean): void {
  const headers = new Set<CElementBase>(
    list.col.filter(object => object instanceof CImplementationProto && chosen(object)),
  )
  // Collected before the loop below, which sets `impProto` to null and so would leave nothing to
  // find.
  const members = list.col.filter(({ impProto }) => impProto !== null && headers.has(impProto))
  const steps = new Set(members.filter(member => member.estElementIntermediaire()))
  // Compared with the count after the merge: only a rise drops the start macro, so one with work
  // left from before is kept.
  const atStart = resteAFaire(list).length
  const rename = list.longueur() > mostNamedOneByOne ? renameByNumber(list) : renameWhereTaken
  for (const member of members) {
    member.impProto = null
    member.estElementFinal = false
    if (steps.has(member) && isNamed(member)) rename(member)
  }
  // By now no member refers to a header any more.
  retire(list, [...headers])
  // A start macro would build again what has become the figure's own.
  if (resteAFaire(list).length > atStart) list.macroDemarrage = null
  displayElts(list, [...steps])
  suitOrdre(list)
}

export function fusionImpConst(list: CListeObjets): void {
  fusionne(list, () => true)
}

/**
 * Takes in each application of that name, as several headers can share it.
 */
export function fusionImpConstByName(list: CListeObjets, name: string): void {
  fusionne(list, ({ nomProto }) => nomProto === name)
}
