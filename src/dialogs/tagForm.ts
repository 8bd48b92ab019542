/*
 * Asks for the tag of an object in a form of one field, which refuses a tag that `hasElementOfTag`
 * finds in the list already.
 */
import type { CElementBase } from '../kernel/model/CElementBase'
import { hasElementOfTag } from '../kernel/model/listNames'
import { type Field, input } from './fields'
import { form } from './form'

const freeTag: Field<string> = {
  label: 'tag',
  build({ list, object }, now = '') {
    const element = input('text', { value: now, dir: 'auto' })
    // The empty tag never counts as taken, so many objects can go without one.
    const isTaken = (tag: string) =>
      tag !== '' && hasElementOfTag(list, tag, object as CElementBase)
    const read = () =>
      isTaken(element.value) ? { error: 'tagErr' as const } : { value: element.value }
    return { element, read }
  },
}

/** The name by which host pages and LaTeX texts know an object. */
export const tagForm = form({ title: 'tag', fields: { tag: freeTag } })
