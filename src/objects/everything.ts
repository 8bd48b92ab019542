import {
  ajouteConstantePi,
  CCalcul,
  CCalculComplexe,
  CFonc,
  CFoncComplexe,
  CFoncComplexeNVar,
  CFoncNVar,
} from '../calculation/objects/CCalcul'
import { CValeur } from '../calculation/objects/CValeur'
import { CCalcMat, CMatrice } from '../calculation/objects/matrices'
import { CLongueur } from '../calculation/objects/measures'
import { CConstante } from '../calculation/tree/leaves'
import { joined } from '../calculation/tree/randomDraws'
import { WindowSize } from '../kernel/base/values'
import { CElementGenerique } from '../kernel/figure/CElementGenerique'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import type { ClassOf, COb } from '../kernel/model/COb'
import { create, isOfClass, recordOf } from '../kernel/model/record'
import { CNoeudPondere } from './geometry/derivedPoints'
import { CPointBase } from './geometry/points'
import { CLigneBrisee, CPolygone } from './geometry/polygons'
import { CMacroConstructionIterative } from './macros/constructionMacros'
import { classRegistry } from './registerAll'

const dimf = new WindowSize(600, 400)
const matrix = (list: CListeObjets) => ({ tabVal: [[new CValeur(list, 1)]] })

/** A number for a text, letter by letter. */
const lot = (before: number, letter: string) => joined(before, letter.charCodeAt(0))

/** What an object must hold to be one at all, where its fields don't tell. */
const special: Record<string, (list: CListeObjets) => object> = {
  CMatrice: matrix,
  CMatriceAleat: list => ({ min: new CValeur(list, 5), max: new CValeur(list, 5) }),
  CBarycentre: list => ({ col: points(list).map(point => new CNoeudPondere(list, point)) }),
  CMacroConstructionIterative: list => ({ proto: list.constructions[1] }),
  CMacroConstructionRecursive: list => ({ tableProto: list.constructions }),
}

/** What bounds a surface; their fields take any drawing. */
const edges: Record<string, string> = {
  CDemiPlan: 'CDroiteAncetre',
  CSurfaceArc: 'CArcDeCercleAncetre',
  CSurfaceDisque: 'CCercle',
  CSurfaceLieu: 'CLieuDeBase',
  CSurfacePolygone: 'CPolygone',
  CSurfaceSecteurCirculaire: 'CArcDeCercleAncetre',
}

/** Formulas that hold every kind of node between them. */
const formulas: [ClassOf<CElementBase>, string, string][] = [
  [CCalcul, 'a', '-2^3+rand(0)'],
  [CFonc, 'f', 'a*x+primitive(t,t,0,x)+sin(x)'],
  [CFoncNVar, 'g', 'max(x,y)-si(x<y,1,2)'],
  [CCalcul, 'b', 'f(a)+g(1,2)+integrale(x,x,0,1)+somme(k,k,1,3,1)+produit(k,k,1,3,1)'],
  [CCalculComplexe, 'z', 'a+2*i'],
  [CFoncComplexe, 'F', 'z+x'],
  [CFoncComplexeNVar, 'G', 'x+y'],
  [CCalculComplexe, 'w', 'F(z)+G(z,1)'],
  [CMatrice, 'M', ''],
  [CCalcul, 'd', 'deter(M)'],
  [CCalcul, 'unfinished', '1+'],
  [CCalcMat, 'N', 'transp(M)+M(1,1)*M+somme(M*k,k,1,3,1)+produit(M*k,k,1,3,1)'],
]

export const points = (list: CListeObjets) =>
  list.col.filter(object => object instanceof CPointBase)

/** A construction from a piece of a figure: its sources, then what is built on them. */
export function construction(
  list: CListeObjets,
  sources: readonly CElementBase[],
  ...steps: readonly CElementBase[]
): CPrototype {
  const [objects, finals] = [new CListeObjets(), new CListeObjets()]
  for (const one of [...sources, ...steps]) objects.add(one)
  for (const one of steps) finals.add(one)
  return CPrototype.fromFigure(list, CPrototype.mixtes, sources.length, objects, finals)
}

/**
 * For tests: objects of every class that figures can hold, each built on others so that it exists if
 * it can. What takes several of them takes some twice, as a line does that passes a point again.
 */
export function everything(): CKorvantixDoc {
  const { error } = console
  // What an object is first built on can be of no use to it.
  console.error = () => {}
  const doc = new CKorvantixDoc('fig')
  doc.dimf = dimf
  const { listePr: list } = doc
  const add = (object: CElementBase) => {
    list.add(object)
    list.recalcule([object], false)
  }
  ajouteConstantePi(list)
  for (const [nom, x, y] of [
    ['A', 100, 100],
    ['B', 300, 120],
    ['C', 200, 300],
  ] as const)
    add(create(CPointBase, list, { nom, x, y }))
  const [a, b, c] = points(list)
  const unit = create(CLongueur, list, { point1: a, point2: b })
  list.pointeurLongueurUnite = unit
  add(unit)
  for (const [type, nomCalcul, chaineCalcul] of formulas)
    add(
      create(type, list, {
        nomCalcul,
        ...(chaineCalcul ? { chaineCalcul } : matrix(list)),
      } as object),
    )

  // The macro in the first construction applies the second one; in lists as short as these, what
  // passes its points again refers to more objects than there are.
  const path = create(CLigneBrisee, list, { colPoints: [a, b, c, a, b] })
  const triangle = create(CPolygone, list, { colPoints: [a, b, c, a] })
  const proto = construction(list, [a, b, c], path, triangle)
  const macro = create(CMacroConstructionIterative, list, { proto, listeAssociee: [a, b, c, a] })
  doc.tablePrototypes.push(construction(list, [a, b, c], macro), proto)

  /**
   * What an object can be built on, in an order drawn by lot. Each lot depends on the two alone: so a new
   * class changes what is built on itself, and nothing else.
   */
  const candidates = (className = '', drawer = '') => {
    const all = list.col.filter(object => isOfClass(object, className))
    const isHeading = (object: CElementBase) => object instanceof CImplementationProto
    const there = all.filter(object => object.existe && object !== unit && !isHeading(object))
    const lots = there.map(object => [...`${drawer} ${object}`].reduce(lot, 0))
    const order = [...there.keys()].sort((i, j) => lots[i] - lots[j])
    return there.length > 0 ? order.map(i => there[i]) : all
  }
  const build = (name: string, type: ClassOf<COb>, tries: number): CElementBase => {
    const object = new type(list) as CElementBase
    const held = object as unknown as Record<string, unknown>
    for (const { name: field, refersTo: least } of recordOf(object).all) {
      const refersTo = (field === 'bord' && edges[name]) || least
      const found = refersTo ? candidates(refersTo, `${name} ${field} ${tries}`) : []
      if (refersTo && Array.isArray(held[field])) {
        const [p, q = p, r = q] = found
        held[field] = [p, q, r, p, q]
      } else if (refersTo)
        held[field] = found.find(one => !Object.values(held).includes(one)) ?? found[0]
      else if (/^(calcul|equation|fonction)$/.test(field)) held[field] ??= new CConstante(list, 1)
    }
    if ('chaineCalcul' in object) object.chaineCalcul = '1'
    Object.assign(object, special[name]?.(list))
    object.filled()
    return object
  }
  const waiting = new Map<string, ClassOf<COb>>(
    [...classRegistry].filter(([, type]) => {
      const object = new type(list)
      return object instanceof CElementBase && !(object instanceof CElementGenerique)
    }) as [string, ClassOf<COb>][],
  )
  for (let before = 0; before !== waiting.size; ) {
    before = waiting.size
    for (const [name, type] of waiting) {
      const needed = recordOf(new type(list)).all.filter(field => field.required)
      if (!needed.every(field => candidates(field.refersTo).length > 0)) continue
      waiting.delete(name)
      for (let tries = 0; tries < 30; tries++) {
        add(build(name, type, tries))
        if (list.col.at(-1)?.existe) break
        if (tries < 29) list.remove(list.longueur() - 1)
      }
    }
  }
  console.error = error
  if (waiting.size > 0) throw new Error(`cannot make ${[...waiting.keys()]}`)
  return doc
}
