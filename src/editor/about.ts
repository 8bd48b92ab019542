/*
 * Builds the contents of two dialogs, one with the version and the licences of the libraries, the
 * other with a table of keyboard shortcuts. Both pass through the same helper, which adds a single
 * closing button and returns the promise of the dialog.
 */
import { version } from '../../package.json'
import { openDialog } from '../dialogs/Dialog'
import { createHtmlElement } from '../kernel/base/dom'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import type { KvxApp } from './KvxApp'
import { listShortcuts } from './shortcuts'

/**
 * Pairs of a name and its licence, shown one pair to a row.
 */
const libraries = [
  ['MathJax', 'Apache 2.0'],
  ['ml-matrix', 'MIT'],
  ['fflate', 'MIT'],
  ['Roboto', 'OFL 1.1'],
  ['Noto Sans Arabic', 'OFL 1.1'],
] as const

const element = (tag: 'p' | 'td' | 'kbd', text: string) => {
  const made = createHtmlElement(tag)
  made.textContent = text
  return made
}

const tell = (app: KvxApp, title: TextKey, content: readonly Node[]) =>
  openDialog(app, getTitle(title), content, [
    { label: getText('Fermer'), primary: true, act: () => true },
  ])

export const showAbout = (app: KvxApp): Promise<void> =>
  tell(app, 'About', [
    element('p', `Korvantix ${version}`),
    element('p', getText('AboutText')),
    element('p', getText('AboutLib')),
    element('p', libraries.map(([name, licence]) => `${name} (${licence})`).join('\n')),
  ])

export function showShortcuts(app: KvxApp): Promise<void> {
  const table = createHtmlElement('table', { class: 'kvxShortcuts' })
  for (const { key, modifiers, desc } of listShortcuts()) {
    // Modifiers and key keep their order from left to right, even where the language runs the
    // other way.
    const keys = createHtmlElement('td', { dir: 'ltr' })
    keys.append(...[...modifiers, key].map(name => element('kbd', name)))
    table.insertRow().append(keys, element('td', desc))
  }
  return tell(app, 'Shortcuts', [table])
}
