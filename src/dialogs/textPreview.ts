import { RgbaColor } from '../kernel/base/colors'
import { createHtmlElement, createSvgElement, setupFigureSvg } from '../kernel/base/dom'
import { addQueue } from '../kernel/base/queue'
import { getTitle } from '../kernel/base/texts'
import type { WindowSize } from '../kernel/base/values'
import type { ClassOf } from '../kernel/model/COb'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import type { About, Entered } from './fields'

const margin = 8
/** Milliseconds that drawing can take without being felt in the typing. */
const frame = 16

/**
 * Shows a text as the figure will, while a form about it is filled in. `main` is the field without
 * which there is nothing to see. One object serves as long as the dialog is open: typesetting that has
 * been overtaken by typing is left out, and what was entered last is always shown in the end.
 */
export function textPreview<T extends CAffLiePt>(type: ClassOf<T>, main: keyof T & string) {
  return ({ list, object }: About) => {
    const original = object as T | null
    const doc = list.documentProprietaire
    const background = doc?.couleurFond ?? RgbaColor.white
    // Figures run from left to right in every language.
    const described = { class: 'preview', dir: 'ltr', 'aria-label': getTitle('Apercu') }
    const element = createHtmlElement('div', described)
    const svg = createSvgElement('svg')
    element.append(svg)
    element.style.backgroundColor = background.rgb()
    const text = new type(list)
    if (original !== null) {
      const { couleur, impProto } = original
      Object.assign(text, { original, impProto })
      text.donneCouleur(couleur)
    }
    const { alignHorLeft: alignementHorizontal, alignVerTop: alignementVertical } = CAffLiePt
    const place = { alignementHorizontal, alignementVertical, decX: 0, decY: 0 }

    let wanted: Entered | null = null
    let busy = false
    /** Milliseconds that the last drawing took. */
    let cost = 0

    const draw = () => {
      // Soon there will be something newer to see.
      if (wanted !== null) return
      // Letters are measured at the size at which they are shown.
      svg.removeAttribute('viewBox')
      svg.replaceChildren(text.createg(svg, background))
      const { x, y, width, height } = svg.getBBox()
      const size = { width: Math.ceil(width + 2 * margin), height: Math.ceil(height + 2 * margin) }
      setupFigureSvg({ ...size, svg })
      svg.setAttribute('viewBox', `${x - margin} ${y - margin} ${size.width} ${size.height}`)
    }
    const update = async (entered: Entered) => {
      Object.assign(text, entered, place)
      text.metAJour()
      text.existe = entered[main] !== undefined
      if (text.existe) text.positionne(false, doc?.dimf as WindowSize)
      if (!text.existe) {
        svg.replaceChildren()
        return
      }
      text.setReady4Typesetting(true)
      await addQueue(draw, list.id)
    }
    /** Completes with the next frame, or when there has been no typing for as long as drawing takes. */
    const pause = async () => {
      let seen: Entered | null
      do {
        seen = wanted
        await new Promise(done => {
          if (cost < frame) requestAnimationFrame(done)
          else setTimeout(done, cost)
        })
      } while (cost >= frame && seen !== wanted)
    }
    const show = async (entered: Entered) => {
      wanted = entered
      if (busy) return
      busy = true
      try {
        while (wanted !== null) {
          await pause()
          const latest: Entered = wanted
          wanted = null
          const start = performance.now()
          await update(latest)
          cost = performance.now() - start
        }
      } finally {
        busy = false
      }
    }
    return { element, show }
  }
}
