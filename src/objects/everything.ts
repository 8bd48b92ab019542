import { CValeur } from '../calculation/objects/CValeur'
import { CConstante } from '../calculation/tree/leaves'
import { CElementGenerique } from '../kernel/figure/CElementGenerique'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import { CElementBase } from '../kernel/model/CElementBase'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { COb } from '../kernel/model/COb'
import { isOfClass, recordOf } from '../kernel/model/record'
import { classRegistry } from './registerAll'

/** What an object must hold to be one at all, where its fields don't tell. */
const special: Record<string, (list: CListeObjets) => object> = {
  CMatrice: list => ({ tabVal: [[new CValeur(list, 1)]] }),
  CMatriceAleat: list => ({ min: new CValeur(list, 5), max: new CValeur(list, 5) }),
  CMacroConstructionIterative: list => ({ proto: list.documentProprietaire?.tablePrototypes[0] }),
  CMacroConstructionRecursive: list => ({ tableProto: list.documentProprietaire?.tablePrototypes }),
}

/** For tests: one object of every class that figures can hold, each built on those before it. */
export function everything(): CKorvantixDoc {
  const doc = new CKorvantixDoc('fig')
  const { listePr: list } = doc
  doc.tablePrototypes.push(new CPrototype(list))
  const waiting = new Map<string, COb>()
  for (const [name, type] of classRegistry) {
    const object = new type(list)
    if (object instanceof CElementBase && !(object instanceof CElementGenerique))
      waiting.set(name, object)
  }
  const made = (className = '') => list.col.findLast(object => isOfClass(object, className))
  for (let before = 0; before !== waiting.size; ) {
    before = waiting.size
    for (const [name, object] of waiting) {
      const fields = recordOf(object).all
      if (!fields.every(field => !field.required || made(field.refersTo))) continue
      waiting.delete(name)
      const held = object as unknown as Record<string, unknown>
      for (const field of fields) {
        const { refersTo } = field
        if (refersTo)
          held[field.name] = Array.isArray(held[field.name]) ? [made(refersTo)] : made(refersTo)
        else if (/^(calcul|equation|fonction)$/.test(field.name))
          held[field.name] ??= new CConstante(list, 1)
      }
      if ('chaineCalcul' in object) object.chaineCalcul = '1'
      Object.assign(object, special[name]?.(list))
      object.filled()
      list.add(object as CElementBase)
    }
  }
  if (waiting.size > 0) throw new Error(`cannot make ${[...waiting.keys()]}`)
  list.recalcule(list.col, false)
  return doc
}
