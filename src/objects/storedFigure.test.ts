/*
 * Reads a stored figure, describes it as lines of text and compares these with a known
 * description, then does the same with the bytes it saves. To know which fields the file filled,
 * the `read` of each record field is wrapped before anything is opened; the wrappers note names in
 * `filled` and `stored`, and `meaning` prints the values from there. The wrapping, the first
 * reading and the switch of `isSavedAgain` must therefore keep their order.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { CCalcul } from '../calculation/objects/CCalcul'
import { CValDyn } from '../calculation/objects/CValDyn'
import { CCb } from '../calculation/tree/CCb'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { CalcNatures, NatureMask, ObjectNatures } from '../kernel/base/kinds'
import { BinaryInputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CElementGenerique } from '../kernel/figure/CElementGenerique'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import { CElementBase } from '../kernel/model/CElementBase'
import { type ClassOf, COb } from '../kernel/model/COb'
import fr from '../texts/base/fr'
import { classRegistry } from './registerAll'

/**
 * These names are looked up with `Reflect.get`, so the compiler does not check them: one that no
 * longer exists would be printed as undefined.
 */
const figureFields = (
  'language couleurFond imageFondVisible modeTraceActive natImageFond imageFond widthImageFond ' +
  'heightImageFond itemsCochesInterdits listeIdMenus texteFigure dimMinFig affichagesFiges ' +
  'marquesAnglesFigees buttonValueAllowed buttonFunctionAllowed'
).split(' ')
const listFields = ['uniteAngle', 'pointeurLongueurUnite', 'macroParDefaut', 'macroDemarrage']
const constructionFields = ['nom', 'commentaire', 'nbObjSources', 'nbObjFinaux', 'natureSources']

/** What reading has put into objects, by the class whose record says so, in the order of the file. */
const filled = new Map<string, Map<COb, Set<string>>>()
/** All that the file holds. Saved again, the figure also has what its classes store since then. */
const stored = new Set<string>()
/**
 * While false, each field read is added to `stored`; once true, fields that are not in there are
 * left out of the description.
 */
let isSavedAgain = false

const watched = new Set<object>()

/**
 * Goes up to the base classes first and stops where a constructor has no `className`. A record
 * that is merely inherited is skipped, since its fields belong to the base. The wrapping takes
 * effect only if `record()` returns the same field objects at each call.
 */
function watchReading(type: ClassOf<COb>): void {
  const base = Object.getPrototypeOf(type)
  if (base.className) watchReading(base)
  // Bases are reached from many subclasses and some classes are registered twice; without this
  // check their fields would be wrapped again.
  if (watched.has(type) || !Object.hasOwn(type, 'record')) return
  watched.add(type)
  const { className } = type
  for (const field of type.record()) {
    const { read } = field
    field.read = (object, stream, list) => {
      const objects = filled.get(className) ?? new Map<COb, Set<string>>()
      filled.set(className, objects)
      const names = objects.get(object) ?? new Set()
      objects.set(object, names)
      const set = (_: COb, name: string, value: unknown) => {
        const key = `${className} ${name}`
        if (!isSavedAgain) stored.add(key)
        if (stored.has(key)) names.add(name)
        // Writes to the real object, not to the proxy, so what was read stays after the proxy is
        // gone.
        return Reflect.set(object, name, value)
      }
      read(new Proxy(object, { set } as ProxyHandler<COb>), stream, list)
    }
  }
}

/**
 * A kind that is zero gives an empty text, so that `shown` can join the graphic and the calculated
 * kind of an element; one that is set but has no name gives a question mark.
 */
function kindName(kind: NatureMask, kinds: object): string {
  const isIt = (one: unknown) => one instanceof NatureMask && one.equals(kind)
  const name = Object.entries(kinds).find(([, one]) => isIt(one))?.[0] ?? '?'
  return kind.isZero() ? '' : name
}

/**
 * The first test that fits decides, so the general `COb` comes after the special cases.
 */
function shown(value: unknown): string {
  if (Array.isArray(value)) return `[${value.map(shown).join(' ')}]`
  if (value instanceof CElementGenerique)
    return kindName(value.natureGraphique, ObjectNatures) + kindName(value.natCal, CalcNatures)
  if (value instanceof CElementBase) return value.toString().replace(/^\w+ /, '')
  if (value instanceof CPrototype) return value.nom
  if (value instanceof CCb) return value.chaineTapee(['x', 'y'])
  if (value instanceof RgbaColor) return value.rgb()
  if (value instanceof StrokeStyle) return `${value.style} ${value.strokeWidth}`
  if (value instanceof WindowSize) return `${value.x} ${value.y}`
  if (value instanceof Uint8Array) return `${value}`
  const { chaineInfo } = (value ?? {}) as { chaineInfo?(): string }
  // `chaineInfo` was taken off its object, so `call` has to give it back its `this`.
  if (value instanceof COb) return chaineInfo?.call(value) ?? value.className
  return JSON.stringify(value)
}

const fields = (object: object, names: Iterable<string>) =>
  [...names].map(name => `${name} ${shown(Reflect.get(object, name))}`).join(', ')

/**
 * A matrix with the rows 1 2 and 3 4 becomes [[1 2] [3 4]].
 */
function worth(value: CValDyn): string {
  if (!value.existe) return 'none'
  const matrix = value.rendValeurMat()
  return typeof matrix === 'number'
    ? value.rendChaineValeurPourCommentaire(6)
    : shown(matrix.to2DArray())
}

function opened(bytes: Uint8Array): CKorvantixDoc {
  const doc = new CKorvantixDoc('fig')
  doc.dimf = new WindowSize(600, 400)
  doc.read(new BinaryInputStream(bytes))
  return doc
}

function meaning(doc: CKorvantixDoc): string[] {
  const { listePr: list } = doc
  const lines = [`figure: ${fields(doc, figureFields)}`, `objects: ${fields(list, listFields)}`]
  for (const proto of doc.tablePrototypes)
    lines.push(`construction: ${fields(proto, constructionFields)}`, `  ${shown(proto.col)}`)
  for (const [className, objects] of filled) {
    const seen = new Set<string>()
    for (const [object, names] of objects) {
      const held = fields(object, names)
      // `filled` still holds the objects of the first figure when the second is described;
      // comparing the lists keeps them out.
      const isOther = object.listeProprietaire !== list || object instanceof CCb
      // At most three different descriptions for each class; repeated ones do not count towards
      // the three.
      if (isOther || held === '' || seen.has(held) || seen.size === 3) continue
      seen.add(held)
      // Tells when a field from the record of a base class was filled in an object of a subclass.
      const whose = object.className === className ? '' : ` of ${object.className}`
      lines.push(`${className}${whose}: ${held}`)
    }
  }
  // Existence and values are read after this call, while the field lines above were made before
  // it.
  list.positionneFull(false, doc.dimf)
  lines.push(`not there: ${list.col.filter(({ existe }) => !existe).join(', ')}`)
  for (const object of list.col)
    if (object instanceof CValDyn) {
      const formula = object instanceof CCalcul ? `: ${object.chaineCalcul}` : ''
      lines.push(`${object}${formula}${object.estFonctionOuSuite() ? '' : ` = ${worth(object)}`}`)
    }
  return lines
}

test('a stored figure still means the same, also when it is saved again', () => {
  setBaseTexts(fr)
  for (const type of classRegistry.values()) watchReading(type as unknown as ClassOf<COb>)
  const file = `${import.meta.dirname}/storedFigure`
  const known = readFileSync(`${file}.txt`, 'utf8').trimEnd().split('\n')
  // Lines that start with # are notes for the reader and are not compared.
  const meant = known.filter(line => !line.startsWith('#'))
  const doc = opened(Uint8Array.from(readFileSync(`${file}.kvf`)))
  // Taken before `meaning`, which positions the objects of the figure.
  const saved = doc.getBytes()
  expect(meaning(doc)).toEqual(meant)
  // Has to be set before the second `opened`, whose wrappers look at it while reading.
  isSavedAgain = true
  expect(meaning(opened(saved))).toEqual(meant)
})
