import type { Operation } from '../../api/operation'
import { CalcNatures, ObjectNatures } from '../../kernel/base/kinds'
import type { CElementBase } from '../../kernel/model/CElementBase'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { among } from './acts'

/** What programs of a page can call; whoever sets the user going says it. */
export const scriptable: (readonly [name: string, operation: Operation])[] = []

const { NTtPoint, NTteDroite, NTtCercle, NPolygone, NTtObj } = ObjectNatures
const drawnAs = {
  a: NTtPoint,
  b: NTtPoint,
  o: NTtPoint,
  d: NTteDroite,
  c: NTtCercle,
  edge: NPolygone,
  poly: NPolygone,
  elt: NTtObj,
}

/** An argument as programs give it: objects of the right kind, sensible numbers, a word. */
function argument(list: CListeObjets, name: string, r: number): unknown {
  const own = (has: (object: CElementBase) => boolean) =>
    among(
      list.col.filter(object => has(object) && !object.estElementIntermediaire()),
      r,
    )
  const kind = drawnAs[name.replace('2', '') as keyof typeof drawnAs]
  if (kind) return own(object => object.estDeNature(kind))
  if (name === 'calc')
    return own(object => object.estDeNatureCalcul(CalcNatures.NCalcouFoncParFormule))
  if (/^(x|y|r|k|val|min|max|step)$/.test(name)) return Math.round(r * 400) / 100
  if (name === 'points') return [0, 0.3, 0.7].map(more => argument(list, 'a', (r + more) % 1))
  if (name === 'thickness') return 1 + Math.floor(r * 12)
  if (name === 'formula') return among(['2', 'x^2', '2*pi', '1/0'], r)
  return among(['red', 'x^2', 'Q', '-'], r)
}

/** What operations take that have no options. */
const plainly: Readonly<Record<string, readonly unknown[]>> = {
  setAngleUnity: ['degree', 'radian'],
  activateTraceMode: [true, false],
  // New random numbers are not drawn before the program asks for that.
  recalculate: [false],
}

/** Does what a program of the page would: it is told its mistakes, and only our own are troubles. */
function asProgram(act: () => unknown): void {
  const { error, warn } = console
  const slip = (...said: unknown[]) => {
    if (/undefined|null|not a function/.test(String(said[0]))) error(...said)
  }
  Object.assign(console, { error: slip, warn: slip })
  try {
    act()
  } catch (error) {
    slip(error)
  } finally {
    Object.assign(console, { error, warn })
  }
}

/** One operation of scripts on a figure; tells which. */
export function runScript(app: object, list: CListeObjets, which: number, r: number): string {
  const [name, { mandatory }] = among(scriptable, which) as (typeof scriptable)[number]
  const given = plainly[name]
    ? [among(plainly[name], r)]
    : mandatory.map((option, i) => argument(list, option, (r * (7 * i + 13)) % 1))
  if (given.includes(undefined)) return ''
  const scripted = app as Record<string, (...given: unknown[]) => unknown>
  asProgram(() => scripted[name](...given))
  return `${name}(${given})`
}
