import { pageDocument } from '../kernel/base/dom'

function getCodeFromDom(id: string, option: string): string | null {
  const element = pageDocument.getElementById(id)
  if (element === null) console.error(new Error(`Aucun élément #${id} => option ${option} ignorée`))
  return element?.textContent ?? null
}

/** The program that a page gives: the text of an element, or the text itself; null for none. */
export const givenCode = (code: string | undefined, id: string | undefined, option: string) =>
  id ? getCodeFromDom(id, option) : code || null
