import { CValeur, CValeurAngle, CValeurComp } from '../calculation/objects/CValeur'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { uniteRadian } from '../kernel/base/constants'
import { WindowSize } from '../kernel/base/values'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import type { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { ClassOf } from '../kernel/model/COb'
import { recordOf } from '../kernel/model/record'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CPointLie } from '../objects/geometry/linkedPoints'
import { CPt } from '../objects/geometry/points'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { getNom } from './describe/composedNames'
import { infoHist } from './descriptions'
import { genereNoms } from './names'
import { copyOf } from './protocol'

type Values = Readonly<Record<string, string>>

interface Told {
  /** What it is called, also where the user sees no name. */
  readonly name: string
  readonly words: string
  /** What the words leave out, by the names of the stored fields. */
  readonly values: Values
}

/** A figure in words, object by object. */
export interface ToldFigure {
  readonly objects: ReadonlyMap<CElementBase, Told>
  /** Its own constructions, and what holds for all objects. */
  readonly facts: readonly string[]
}

/** Names are told by the words, formulas too; where names stand is for others to ask. */
const inWords = /^(nom|nomCalcul|chaine(Calcul|Valeur\w+)|abscisseNom|estElementFinal)$/

/** What a figure stores with a field, by the name of that. */
const storedWith: Readonly<Record<string, readonly string[]>> = {
  nom: ['nomMasque', 'tailleNom'],
  decX: ['decY'],
  xNom: ['yNom'],
  absMin: ['absMax', 'ordMin', 'ordMax'],
}

/** A plain value, a formula that is worth a number, or a look; other objects are told by the words. */
function written(value: unknown): string | null {
  if (typeof value === 'number') return String(Math.round(value * 1e6) / 1e6)
  if (typeof value === 'string') return JSON.stringify(value)
  if (typeof value === 'boolean') return value ? 'yes' : 'no'
  if (value instanceof RgbaColor) return value.rgb()
  if (value instanceof StrokeStyle) return `${value.getStrokeString()} ${value.strokeWidth}`
  const isFormula = [CValeur, CValeurAngle, CValeurComp].some(type => value instanceof type)
  return isFormula ? (value as CValeur).chaineInfo() : null
}

function valuesOf(object: CElementBase): Values {
  const held = object as unknown as Record<string, unknown>
  const fields = recordOf(object).all.flatMap(({ name }) => [name, ...(storedWith[name] ?? [])])
  const told = fields.filter(name => !inWords.test(name)).map(name => [name, written(held[name])])
  return Object.fromEntries(told.filter(([, value]) => value !== null))
}

/** For tests: all that an object says of itself. */
export const tellObject = (object: CElementBase): Told => ({
  name: getNom(object),
  words: infoHist(object).replaceAll('\n', '; '),
  values: valuesOf(object),
})

/** Where a hidden point of an axis drives a curve is left to chance. */
const isByChance = (object: CElementBase): object is CPointLie =>
  object instanceof CPointLie && object.masque

/** Where a text finds room depends on the letters of the machine. */
const isOfRoom = (object: CElementBase, name: string) =>
  object instanceof CAffLiePt && /^(dec[XY]|alignement\w+)$/.test(name)

/** What is not the same each time. */
function isUnsure(object: CElementBase, name: string): boolean {
  if (object instanceof CAffLiePt) return object.pointLie !== null && /^[xy]Nom$/.test(name)
  return isByChance(object) && name === 'abscisse'
}

const without = (values: Values, leftOut: (name: string) => boolean): Values =>
  Object.fromEntries(Object.entries(values).filter(([name]) => !leftOut(name)))

/** The size of the window for which all is told. */
const dimf = new WindowSize(1000, 600)
const shortened = (text: string) => (text.length > 500 ? `${text.slice(0, 500)}…` : text)

/** A free name after one that is taken: "circ2" after "circ1". */
function nextName(name: string, taken: ReadonlySet<string>): string {
  if (!taken.has(name)) return name
  const [stem, count] = [name.replace(/\d+$/, ''), Number(/\d+$/.exec(name) ?? 1)]
  return nextName(`${stem}${count + 1}`, taken)
}

/** The figure for a window of one size, where all have the names that they had `before`, or new ones. */
function namedCopy({ listePr: list }: CKorvantixDoc, before?: ToldFigure): readonly CElementBase[] {
  const copy = copyOf(list, dimf)
  const taken = new Set(
    [...(before?.objects.values() ?? [])].map(({ name }) => name).filter(Boolean),
  )
  for (const [i, object] of copy.col.entries()) {
    const { name } = before?.objects.get(list.col[i]) ?? {}
    if (name && getNom(object) === '') (object as CElementGraphique).donneNom(name)
    if (isByChance(object)) object.donneAbscisse(0.5)
  }
  for (const object of genereNoms(copy)) {
    const name = nextName(getNom(object), taken)
    if (name === '') continue
    ;(object as CElementGraphique).donneNom(name)
    taken.add(name)
  }
  copy.positionne(false, dimf)
  return copy.col
}

/** For tests: what a figure is made of. */
export function tellFigure(doc: CKorvantixDoc, before?: ToldFigure): ToldFigure {
  const { listePr: list } = doc
  const told = namedCopy(doc, before).map((object, i) => {
    const words = shortened(infoHist(object).replaceAll('\n', '; '))
    const values = without(valuesOf(list.col[i]), name => isUnsure(list.col[i], name))
    return [list.col[i], { name: getNom(object), words, values }] as const
  })
  const facts = doc.tablePrototypes.map(({ nom, nbObjSources, col }) => {
    const results = col.filter(({ estElementFinal }) => estElementFinal)
    return `construction ${nom}: ${results.map(({ className }) => className)} from ${nbObjSources}`
  })
  if (doc.modeTraceActive) facts.push('points leave traces')
  if (list.uniteAngle === uniteRadian) facts.push('angles in radians')
  return { objects: new Map(told), facts }
}

const listed = (values: readonly string[]) => (values.length > 0 ? ` { ${values.join(', ')} }` : '')

/** A new object, with what its words leave out and others of its class don't have, too. */
function tellNew(object: CElementBase, { words, values }: Told, looks: Values): string {
  const fresh = new (object.constructor as ClassOf<CElementBase>)(object.listeProprietaire)
  // The name of a point stands a little lower.
  const usual: Values = {
    ...valuesOf(fresh),
    ...(object instanceof CPt && { decY: '3' }),
    ...looks,
  }
  const formulas = new Set(recordOf(object).values.map(({ name }) => name))
  const own = Object.entries(values).filter(
    ([name, value]) => value !== usual[name] && !(formulas.has(name) && words.includes(value)),
  )
  return words + listed(own.map(([name, value]) => `${name} ${value}`))
}

/** Where two texts differ, after the two words before: "of center A → B". */
function difference(old: string, now: string): string {
  const [a, b] = [old, now].map(text => text.replace(/- (?=\d)/g, '-').split(' '))
  const least = Math.min(a.length, b.length)
  let start = 0
  while (start < least && a[start] === b[start]) start++
  let end = 0
  while (end < least - start && a.at(-1 - end) === b.at(-1 - end)) end++
  // One word more is easier to read than one that is missing.
  if (end === 1) end = 0
  const [from, to] = [a, b].map(words => words.slice(start, words.length - end))
  if (from.length === 0 || to.length === 0) return `${old} → ${now}`
  return [...a.slice(Math.max(0, start - 2), start), ...from, '→', ...to].join(' ')
}

/** For tests: what has become of an object; nothing where it is as it was. */
export function tellChange(old: Told, { name, words, values }: Told): string[] {
  const parts = old.words.split('; ')
  const now = words.split('; ')
  const differences = now.flatMap((part, i) =>
    part === parts[i] ? [] : [difference(parts[i] ?? '', part)],
  )
  for (const [field, value] of Object.entries(values)) {
    const before = old.values[field]
    const isInWords = words !== old.words && words.includes(value) && old.words.includes(before)
    if (value !== before && !isInWords) differences.push(`${field} ${before} → ${value}`)
  }
  return differences.length > 0 ? [(name || now[0]) + listed(differences)] : []
}

/** Who comes to stand after whom. */
function tellOrder(before: ToldFigure, after: ToldFigure): string[] {
  const old = [...before.objects.keys()].filter(object => after.objects.has(object))
  const now = [...after.objects.keys()].filter(object => before.objects.has(object))
  const nameOf = (object: CElementBase) => {
    const { name = '', words = 'nothing' } = after.objects.get(object) ?? {}
    return name || words
  }
  return now.flatMap((object, i) =>
    old[old.indexOf(object) - 1] === now[i - 1]
      ? []
      : [`${nameOf(object)} after ${nameOf(now[i - 1])}`],
  )
}

/** Steps of constructions, and the middle of the side beside which a text has found room. */
const isUntold = (object: CElementBase, exact: boolean) =>
  object instanceof CImplementationProto ||
  object.estElementIntermediaire() ||
  (object instanceof CMilieu && object.masque && !exact)

interface Telling {
  /** Looks that new objects were to have: those that have them don't say so. */
  readonly looks?: Values
  /** Texts were put where they are, and did not look for room. */
  readonly exact?: boolean
}

/** For tests: what has become of a figure, a line for each object that is new, gone or another one. */
export function tellChanges(
  before: ToldFigure,
  after: ToldFigure,
  { looks = {}, exact = false }: Telling = {},
): string[] {
  const gone = [...before.objects].filter(([object]) => !after.objects.has(object))
  const lines = gone.map(([, { words }]) => `no more ${words}`)
  for (const [object, now] of after.objects) {
    const old = before.objects.get(object)
    const values = without(now.values, name => !exact && isOfRoom(object, name))
    if (old) lines.push(...tellChange(old, { ...now, values }))
    else if (!isUntold(object, exact)) lines.push(tellNew(object, { ...now, values }, looks))
  }
  lines.push(...tellOrder(before, after))
  lines.push(
    ...before.facts.filter(fact => !after.facts.includes(fact)).map(fact => `no more ${fact}`),
    ...after.facts.filter(fact => !before.facts.includes(fact)),
  )
  return lines.length > 16 ? [...lines.slice(0, 8), `and ${lines.length - 8} more`] : lines
}
