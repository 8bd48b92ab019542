import { beforeAll, expect, test } from 'vitest'
import { CValeur } from '../calculation/objects/CValeur'
import { setBaseTexts } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import { copyRecord, isOfClass, recordOf } from '../kernel/model/record'
import { everything } from '../objects/everything'
import fr from '../texts/base/fr'

beforeAll(() => setBaseTexts(fr))

type Held = CElementBase & Record<string, unknown>

/** Which other objects pass for one that the figure has; null where it can have the very same twice. */
function passesFor(object: Held): string | null {
  const { listeProprietaire: list } = object
  const isSame = (change: object) => {
    const twin = Object.assign(copyRecord(object, list, list), change)
    return object.confonduAvec(twin) || twin.confonduAvec(object)
  }
  if (!isSame({})) return null
  const fields = recordOf(object).antecedents.filter(({ name }) => object[name])
  const used = [object, ...Object.values(object)].flat()
  const others = fields.filter(({ name, refersTo = '', value }) => {
    const now = object[name]
    if (value && now instanceof CValeur) return isSame({ [name]: new CValeur(list, 0.123) })
    const other = list.col.find(one => isOfClass(one, refersTo) && !used.includes(one))
    return other && isSame({ [name]: Array.isArray(now) ? now.with(1, other) : other })
  })
  const exchanged = fields.flatMap(({ name: a, refersTo }, k) => {
    const now = object[a]
    const pairs = fields.slice(k + 1).filter(other => refersTo && other.refersTo === refersTo)
    return [
      ...(Array.isArray(now) && isSame({ [a]: now.toReversed() }) ? [a] : []),
      ...pairs.flatMap(({ name: b }) =>
        isSame({ [a]: object[b], [b]: now }) ? [`${a} and ${b}`] : [],
      ),
    ]
  })
  return [
    ...others.map(({ name }) => `whatever its ${name}`),
    ...exchanged.map(names => `with ${names} in another order`),
  ].join(', ')
}

test('what a figure has already is not made again, and nothing else passes for it', () => {
  const found: Record<string, string[]> = {}
  for (const object of everything().listePr.col) {
    const answer = passesFor(object as Held)
    if (answer === null) continue
    const group = answer || 'nothing else'
    const classes = found[group] ?? []
    if (!classes.includes(object.className)) found[group] = [...classes, object.className]
  }
  expect(found).toMatchSnapshot()
})
