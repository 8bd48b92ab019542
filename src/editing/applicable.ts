import { genereNomPourCalcul } from '../calculation/language/names'
import { CCalcul } from '../calculation/objects/CCalcul'
import type { CValDyn } from '../calculation/objects/CValDyn'
import type { CValeur } from '../calculation/objects/CValeur'
import {
  CLongueur,
  CMesureAire,
  CMesureLongueurLigne,
  CProduitScalaire,
} from '../calculation/objects/measures'
import { CResultatValeur } from '../calculation/tree/references'
import { calcKindText, objectKindText } from '../kernel/base/kindNames'
import {
  CalcNatures,
  generalizeCalcNature,
  generalizePointNature,
  NatureMask,
  ObjectNatures,
} from '../kernel/base/kinds'
import type { CElementGenerique } from '../kernel/figure/CElementGenerique'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { convient, enchainable, slotsOf } from '../objects/constructions'
import { CInversion } from '../objects/display/transformations'
import { CCercleOR } from '../objects/geometry/circles'
import {
  CMacroConstructionIterative,
  CMacroConstructionRecursive,
} from '../objects/macros/constructionMacros'
import { CImage } from '../objects/texts/CImage'
import { operation } from './operation'
import { select } from './queries'

const { NObjCalcPourSourcesProto, NCalcRouC, NTteMatrice, NMesureLongueur } = CalcNatures

// What a construction asks for

/** A frame is both drawn and computed: what is computed is chosen from a list, never clicked. */
const isNumeric = ({ natCal }: CElementGenerique) => natCal.isOfNature(NObjCalcPourSourcesProto)

/** How many sources are numbers, functions or frames; they come first. */
export const nbSrcCal = (proto: CPrototype): number => slotsOf(proto).filter(isNumeric).length

const kindText = (slot: CElementGenerique): string =>
  isNumeric(slot) ? calcKindText(slot.natCal) : objectKindText(slot.natureGraphique)

const longestPrompt = 80

/** The words that the author has put into the comment for a source, as "#1:first side#2:second side". */
export function ownPrompt(proto: CPrototype, i: number): string {
  const [, prompt = ''] = proto.commentaire.split(`#${i + 1}:`)
  const [words] = prompt.split(/[#\n]/)
  return words.slice(0, longestPrompt)
}

/** What to ask for a source, counted from 0: in the words of the author, or else by its kind. */
export const chIndSource = (proto: CPrototype, i: number): string =>
  ownPrompt(proto, i) || kindText(slotsOf(proto)[i])

/** What a figure can offer for a source. */
export function candidates(slot: CElementGenerique, list: CListeObjets): readonly CElementBase[] {
  const found = isNumeric(slot)
    ? select(list, { calculation: generalizeCalcNature(slot.natCal) })
    : select(list, {
        kind: generalizePointNature(slot.natureGraphique),
        shown: true,
        existing: true,
      })
  return found.filter(object => convient(slot, object))
}

/** A point that can be put anywhere will do for a source. */
export const takesNewPoint = ({ natureGraphique }: CElementGenerique): boolean =>
  generalizePointNature(natureGraphique).equals(ObjectNatures.NTtPoint)

/**
 * The kinds of sources that a figure lacks, "" when the construction can be applied. Some users' tools
 * make the points that are missing.
 */
export function implementPossible(
  proto: CPrototype,
  list: CListeObjets,
  makesPoints = false,
): string {
  // In the place of a number or a matrix a formula can be typed.
  const typed = NatureMask.or(NCalcRouC, NTteMatrice)
  const isThere = (slot: CElementGenerique) =>
    (isNumeric(slot) ? slot.natCal.isOfNature(typed) : makesPoints && takesNewPoint(slot)) ||
    candidates(slot, list).length > 0
  return slotsOf(proto)
    .filter(slot => !isThere(slot))
    .map(kindText)
    .join(',')
}

// Results that are sources again

const finalsOf = (proto: CPrototype) => proto.col.filter(object => object.estElementFinal)

/** Whether results of a construction, from one on, can be given to another one from slot `k` on. */
function feeds(proto: CPrototype, first: number, next: CPrototype, k: number): boolean {
  const slots = next.nbObjSources - k
  const results = finalsOf(proto).length - first
  return slots > 0 && slots <= results && enchainable(proto, first, next, k)
}

/** Whether a construction can be applied to its own results, given from slot `k` on. */
export const estIterable = (proto: CPrototype, k: number): boolean => feeds(proto, 0, proto, k)

/**
 * Whether each application can feed `nbImp` others, which take its results from every `pasRec`th on.
 * The next level can have a construction of its own.
 */
export function estRecursible(
  proto: CPrototype,
  k: number,
  nbImp: number,
  pasRec: number,
  next = proto,
): boolean {
  return Array.from({ length: nbImp }, (_, s) => feeds(proto, s * pasRec, next, k)).every(Boolean)
}

/** How many objects an application adds until it has made the result with a number, from 0. */
export function nombreObjetsJusqueFinal(proto: CPrototype, t: number): number {
  const last = finalsOf(proto)[t]
  return (last === undefined ? proto.longueur() : proto.col.indexOf(last) + 1) - proto.nbObjSources
}

// The unit length

/** Whether the object is measured in unit lengths: without one in the figure it does not exist. */
export const utiliseLongueurUnite = operation<[], boolean>(() => false)
utiliseLongueurUnite.for(
  [CLongueur, CMesureLongueurLigne, CMesureAire, CProduitScalaire, CInversion],
  () => true,
)
utiliseLongueurUnite.for(CCercleOR, circle => !circle.inPixels)
utiliseLongueurUnite.for(CImage, ({ largeur }) => {
  largeur.positionne(false)
  return !largeur.estConstant() || largeur.rendValeur() > 0
})

/** The result that becomes the unit of a figure that has none; null where it would come too late. */
export function premiereLongueur(proto: CPrototype): CElementBase | null {
  const isLength = (object: CElementBase) => object.estDeNatureCalcul(NMesureLongueur)
  const first = proto.col.find(object =>
    isLength(object) ? object.estElementFinal : utiliseLongueurUnite(object),
  )
  return first !== undefined && isLength(first) ? first : null
}

// Between a figure and its constructions

/** Whether the object can do nothing without a construction. */
export const depDeProto = operation<[CPrototype], boolean>(() => false)
depDeProto.for(CMacroConstructionIterative, (macro, proto) => macro.proto === proto)
depDeProto.for(CMacroConstructionRecursive, (macro, proto) => macro.tableProto.includes(proto))

/**
 * A typed number as the source of a construction: the value that it names, or else a new calculation
 * with its formula, which `add` puts into the figure.
 */
export function getCalcForImpProto(
  value: CValeur,
  base: string,
  add: (calculation: CCalcul) => void,
): CValDyn {
  const { calcul, listeProprietaire: list } = value
  if (calcul instanceof CResultatValeur) return calcul.valeurAssociee
  const nomCalcul = genereNomPourCalcul(list, base, true)
  const calculation = create(CCalcul, list, { nomCalcul, calcul })
  add(calculation)
  return calculation
}
