/*
 * Loads one figure with kvxLoad and alters the stored fields of its visible objects one at a time,
 * to find what the SVG shows but the TikZ commands miss. For each field, looks() gives drawing and
 * commands before and after the change, and the old value is then put back. Names gathered in
 * missing are compared with the one accepted exception at the end.
 */
import { expect, test } from 'vitest'
import { CValeur } from '../../calculation/objects/CValeur'
import { RgbaColor } from '../../kernel/base/colors'
import { createHtmlElement } from '../../kernel/base/dom'
import type { CKorvantixDoc } from '../../kernel/figure/CKorvantixDoc'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import type { CListeObjets } from '../../kernel/model/CListeObjets'
import { isInPicture } from '../../kernel/model/listDisplay'
import { recordOf } from '../../kernel/model/record'
import { everything } from '../../objects/everything'
import { CImage } from '../../objects/texts/CImage'
import type { KvxAppLecteur } from '../../player/KvxAppLecteur'
import { kvxLoad } from '../../player/kvxLoad'
import { loadTextes } from '../../player/loadTextes'
import { Paper } from './Paper'
import { tikz } from './shapes'
import { tikzLabel } from './texts'

/** Something else of the same kind; null for what an object is built on. */
function other(value: unknown, list: CListeObjets): unknown {
  // 0 becomes 1 and 5 becomes 0, so a number never stays as it was.
  if (typeof value === 'number') return value === 0 ? 1 : 0
  if (typeof value === 'boolean') return !value
  if (typeof value === 'string') return `${value}A`
  if (value instanceof RgbaColor) return new RgbaColor(1, 2, 3)
  // The replacement keeps the class of the old value, so what is specific to a subclass still
  // works on it.
  return value instanceof CValeur ? new (value.constructor as typeof CValeur)(list, 1) : null
}

test('what is stored of an object and can be seen is in its commands', async () => {
  const place = createHtmlElement('div')
  document.body.append(place)
  await loadTextes('fr')
  const fig = everything().getBase64Code()
  const size = { width: 600, height: 400, idSvg: 'all' }
  const player = (await kvxLoad(place, size, { fig, isEditable: false })) as KvxAppLecteur
  await player.ready()
  const { listePr: list, svg, couleurFond, dimf } = player.getDoc('all') as CKorvantixDoc
  const paper = new Paper(dimf, 0.02)
  const missing = new Set<string>()
  for (const object of list.col as CElementGraphique[]) {
    // LaTeX gets no images.
    if (!isInPicture(object) || object instanceof CImage) continue
    // Positions are worked out anew before drawing, since a changed field may act only through
    // them. An object that the change hides gives two empty strings.
    const looks = () => {
      object.positionne(false, dimf)
      if (!isInPicture(object)) return ['', '']
      const drawn = object.createg(svg as SVGElement, couleurFond).outerHTML
      return [drawn, tikz(object, paper) + tikzLabel(object, paper)]
    }
    const held = object as unknown as Record<string, unknown>
    for (const { name } of recordOf(object).all) {
      const [drawn, commands] = looks()
      const before = held[name]
      const changed = other(before, list)
      if (changed === null || name === 'masque') continue
      held[name] = changed
      const [drawnNow, commandsNow] = looks()
      held[name] = before
      // The reverse case, commands that change while the drawing doesn't, is not counted. Objects
      // of one class share an entry.
      if (drawn !== drawnNow && commands === commandsNow) missing.add(`${object.className}.${name}`)
    }
    // Putting a field back does not undo what was computed from it; this last call does, before
    // objects built on this one are looked at.
    looks()
  }
  place.remove()
  // A field stands on the right of its place, whatever a file says.
  expect([...missing]).toEqual(['CEditeurFormule.alignementHorizontal'])
})
