import type { Operation } from '../api/operation'
import { operations } from '../api/operations'
import { appendNewElement } from '../kernel/base/dom'
import { apiMethodNames } from './names'

/** What operations are given that take one argument as it is. */
const plainArguments: Partial<Record<string, string>> = {
  setApiDoc: 'idDoc',
  updateDependantDisplay: 'obj',
  recalculate: 'bRandom',
  sleep: 'sec',
  setAngleUnity: 'unity',
  getPointByName: 'name',
  activateTraceMode: 'bActivate',
  deleteObj: 'obj',
  getMatValue: 'mat',
  getCalcName: 'calc',
}

/** The arguments of an operation in their order; those that can be left out have a question mark. */
function argumentsOf(name: string): string {
  const plain = plainArguments[name]
  if (plain !== undefined) return plain
  const { mandatory = [], optional = [] } = (operations as Record<string, Operation>)[name] ?? {}
  const all = [...mandatory, ...optional.map(option => `${option}?`)].join(', ')
  // A mouse and a finger have a place in the figure.
  return all.replace('callBack', `callBack(${name.endsWith('Listener') ? 'event, x?, y?' : ''})`)
}

/** Lists all operations with their arguments, behind a remark that opens the list. */
export function addReference(place: HTMLElement, remark: string): void {
  const details = appendNewElement(place, 'details')
  appendNewElement(details, 'summary', {}, remark)
  const list = appendNewElement(details, 'div', { class: 'kvxReference' })
  for (const name of apiMethodNames) {
    const line = appendNewElement(list, 'code')
    appendNewElement(line, 'b', {}, name)
    line.append(`(${argumentsOf(name)})`)
  }
}
