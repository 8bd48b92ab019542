import { colorFromString, RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { UiConstants } from '../kernel/base/constants'
import { createHtmlElement, createSvgElement } from '../kernel/base/dom'
import { getText, type TextKey } from '../kernel/base/texts'
import { FrameStyle } from '../kernel/base/values'
import type { CAffLiePt } from '../objects/texts/CAffLiePt'
import {
  type Answer,
  angle,
  checkbox,
  choice,
  constant,
  type Entered,
  type Field,
  input,
  readPart,
  when,
} from './fields'

/** A text in its box, beside the point that it belongs to. */
function boxPicture(horizontal: number, vertical: number): SVGSVGElement {
  const [width, height, gap] = [10, 5, 2.6]
  const svg = createSvgElement('svg', { viewBox: '-15 -9 30 18', 'aria-hidden': 'true' })
  svg.append(
    createSvgElement('rect', {
      x: (-width * horizontal) / 2 + gap * (1 - horizontal),
      y: (-height * vertical) / 2 + gap * (1 - vertical),
      width,
      height,
      rx: 1,
    }),
    createSvgElement('circle', { r: 2 }),
  )
  return svg
}

/** On which side of its point a text lies that is aligned to the left, the centre or the right. */
const sides = ['Droit', 'Centre', 'Gauche'] as const
/** The same for one that is aligned at its top, in the middle or at the bottom. */
const levels = ['Dessous', 'Niveau', 'Dessus'] as const
const topLeftFirst = [2, 1, 0]

let groups = 0

/**
 * Where a text lies about its point or place: `alignementHorizontal`, with `alignementVertical`. A
 * text that goes to another side begins there without the offset that it was dragged by, unless the
 * offset belongs to a construction.
 */
export const anchor = ({ keepsOffset = false } = {}): Field<number> => ({
  label: 'Align',
  build({ object }, horizontal = 0) {
    const vertical = (object as CAffLiePt | null)?.alignementVertical ?? 0
    let chosen = [horizontal, vertical]
    const element = createHtmlElement('div', { class: 'kvxStyleGroup anchor', dir: 'ltr' })
    const name = `kvxAnchor${++groups}`
    for (const v of topLeftFirst)
      for (const h of topLeftFirst) {
        const radio = input('radio', { name })
        const place = [levels[v], sides[h]].map(key => getText(key)).join(', ')
        radio.title = place
        radio.setAttribute('aria-label', place)
        radio.checked = h === horizontal && v === vertical
        radio.addEventListener('change', () => {
          chosen = [h, v]
        })
        const cell = createHtmlElement('label')
        cell.append(radio, boxPicture(h, v))
        element.append(cell)
      }
    return {
      element,
      read() {
        const [value, alignementVertical] = chosen
        const moved = value !== horizontal || alignementVertical !== vertical
        const offset = moved && !keepsOffset ? { decX: 0, decY: 0 } : {}
        return { value, also: { alignementVertical, ...offset } }
      },
    }
  },
})

/** A colour; that of the figure's background to begin with, if no other. */
export const colour = (label: TextKey, start?: RgbaColor): Field<RgbaColor> => ({
  label,
  build({ list }, now = start ?? list.documentProprietaire?.couleurFond ?? RgbaColor.white) {
    const shown = now.hex()
    const element = input('color', { value: shown })
    const read = () => ({ value: element.value === shown ? now : colorFromString(element.value) })
    return { element, read }
  },
})

/** Lines as they look, by the codes of their patterns. */
const patterns = ['────────', '┈┈┈┈┈┈┈┈', '── ── ──', '── ∙ ∙ ──', '── ∙ ∙ ∙ ──', '── ─ ── ─']

/** The pattern of a line, and how thick it is. */
export const lineStyle: Field<StrokeStyle> = {
  label: 'ChoixStyleTrait',
  build(about, now = StrokeStyle.stfc(about.list)) {
    const pattern = choice<number>(
      'ChoixStyleTrait',
      UiConstants.tableStyleTrait.map(([code]) => [code, patterns[code]]),
    ).build(about, now.style)
    const width = constant('Epaisseur', { min: 1, max: 12 }).build(about, now.strokeWidth)
    const element = createHtmlElement('div', { class: 'kvxBeside' })
    width.element.setAttribute('aria-label', getText('Epaisseur'))
    for (const part of [pattern.element, width.element]) part.classList.add('half')
    element.append(pattern.element, width.element)
    const read = (above: Entered): Answer<StrokeStyle> => {
      const [style, strokeWidth] = [pattern.read(above), readPart(width, above)]
      if ('error' in style) return style
      if ('error' in strokeWidth) return strokeWidth
      return { value: new StrokeStyle(about.list, style.value, strokeWidth.value) }
    }
    return { element, read }
  },
}

export const fontSize = (start = 16) => constant('Taille', { min: 7, max: 80, start })

/** Whether a text hides what lies behind it, and its colour there. */
export const background = {
  effacementFond: checkbox('EffFond'),
  couleurFond: when(above => above.effacementFond === true, colour('CoulFond')),
}

/** The line around a text, and what is behind it. */
export const frameAndBackground = {
  encadrement: choice<number>('ModeAff', () => [
    [FrameStyle.Sans, getText('EncSans')],
    [FrameStyle.Simple, getText('EncSimple')],
    [FrameStyle.Effet3D, getText('Enc3D')],
  ]),
  ...background,
}

const turned = angle('Angle', { start: '0' })

/** By how much a text is turned; only the construction that made it can have it follow from itself. */
export const textAngle: typeof turned = {
  ...turned,
  build(about, now) {
    const { impProto = null } = about.object ?? {}
    const isGiven = (angle = now) => impProto !== null && angle?.depDe(impProto) === true
    const control = turned.build(about, now)
    return {
      ...control,
      applies: () => !isGiven(),
      read(above) {
        const answer = control.read(above)
        return 'value' in answer && isGiven(answer.value) ? { error: 'AvertAngInvalide' } : answer
      },
    }
  },
}
