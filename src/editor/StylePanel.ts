import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { UiConstants } from '../kernel/base/constants'
import { createHtmlElement, createSvgElement } from '../kernel/base/dom'
import { ArrowStyles, MarkStyles, PointMotifs, SegmentMarkKinds } from '../kernel/base/styles'
import { getText } from '../kernel/base/texts'
import { Drawing } from '../kernel/model/Drawing'
import { dessinePoint } from '../objects/geometry/points'
import type { StyleKind } from '../tools/Tool'
import { icon } from './icons'
import type { KvxApp } from './KvxApp'

const colors = [
  ...['#000000', '#0000ff', '#00a000', '#ff0000', '#008f8f', '#c000c0', '#e0a000', '#7f7f7f'],
  ...['#00007f', '#007f00', '#7f0000', '#007f7f', '#7f007f', '#7f7f00', '#666666', '#333333'],
]

const motifs = [
  ...[PointMotifs.croix, PointMotifs.multi, PointMotifs.losange, PointMotifs.petitRond],
  ...[PointMotifs.rond, PointMotifs.pave, PointMotifs.grandRond, PointMotifs.grandMult],
]

const { marqueSimple, marqueDouble, marqueTriple, marqueCroix } = SegmentMarkKinds

const color = (text: string) => {
  const at = (i: number) => Number.parseInt(text.slice(i, i + 2), 16)
  return new RgbaColor(at(1), at(3), at(5))
}

const hexadecimal = ({ red, green, blue }: RgbaColor) =>
  `#${[red, green, blue].map(part => part.toString(16).padStart(2, '0')).join('')}`

function picture(width: number, height: number, draw: (svg: SVGSVGElement) => void): SVGSVGElement {
  const svg = createSvgElement('svg', { width, height, 'aria-hidden': 'true' })
  draw(svg)
  return svg
}

const strokes = (d: string, dash = '') =>
  picture(22, 16, svg => {
    const path = createSvgElement('path', { d, fill: 'none', stroke: 'currentColor' })
    if (dash !== '') path.style.strokeDasharray = dash
    svg.append(path)
  })

/** The panel in which the user chooses the look of what the active tool makes. */
export class StylePanel {
  private readonly app: KvxApp
  private readonly element: HTMLElement
  private stop: (() => void) | null = null

  constructor(app: KvxApp, element: HTMLElement) {
    this.app = app
    this.element = element
  }

  /** Buttons of which one is chosen. */
  private group<T>(
    label: string,
    columns: number,
    values: readonly T[],
    isChosen: (value: T) => boolean,
    draw: (value: T, button: HTMLElement) => void,
    choose: (value: T) => void,
  ): HTMLElement {
    const group = createHtmlElement('div', {
      class: 'kvxStyleGroup',
      role: 'radiogroup',
      'aria-label': getText(label),
      style: `grid-template-columns: repeat(${columns}, 1fr)`,
    })
    const buttons = values.map(value => {
      const button = createHtmlElement('button', { type: 'button', role: 'radio' })
      draw(value, button)
      button.addEventListener('click', () => {
        choose(value)
        show()
      })
      return button
    })
    const show = () =>
      buttons.forEach((button, i) => {
        button.setAttribute('aria-checked', String(isChosen(values[i])))
      })
    show()
    group.append(...buttons)
    return group
  }

  private slider(
    label: string,
    [min, max, step]: readonly [number, number, number],
    value: number,
    choose: (value: number) => void,
  ): HTMLElement {
    const row = createHtmlElement('label')
    const caption = createHtmlElement('span')
    const input = createHtmlElement('input', { type: 'range', min, max, step, value })
    const show = () => {
      caption.textContent = `${getText(label)} : ${input.value}`
    }
    input.addEventListener('input', () => {
      choose(Number(input.value))
      show()
    })
    show()
    row.append(caption, input)
    return row
  }

  /** Shows what the active tool makes use of. */
  update(kinds: readonly StyleKind[] = []): void {
    const { styles } = this.app
    const parts: HTMLElement[] = []
    const has = (kind: StyleKind) => kinds.includes(kind)
    if (has('line'))
      parts.push(
        this.group(
          'ChoixStyleTrait',
          2,
          UiConstants.tableStyleTrait.map(([code]) => code),
          code => code === styles.lineStyle,
          (code, button) => {
            const { stroke } = new StrokeStyle(this.app.listePr, code, 1)
            const dash = stroke.replace(/\d+/g, n => String(Math.ceil(Number(n) / 2)))
            button.append(strokes('M0 8.5H22', dash))
          },
          code => {
            styles.lineStyle = code
          },
        ),
      )
    if (has('point'))
      parts.push(
        this.group(
          'ChoixStylePoint',
          4,
          motifs,
          motif => motif === styles.stylePoint,
          (motif, button) => {
            const d = new Drawing()
            dessinePoint(d, 8, 8, motif, 'currentColor', 1, 1)
            button.append(picture(16, 16, svg => svg.append(d.root as SVGElement)))
          },
          motif => {
            styles.stylePoint = motif
          },
        ),
      )
    if (has('arrow'))
      parts.push(
        this.group(
          'ChoixStyleFleche',
          2,
          [0, 1, 2, 3],
          arrow => arrow === styles.styleFleche,
          (arrow, button) => {
            const d = new Drawing()
            const list = this.app.listePr
            ArrowStyles.dessineFleche(
              d,
              2,
              8,
              20,
              8,
              arrow,
              list,
              'currentColor',
              'stroke:currentColor;',
            )
            const shape = strokes('M2 8H20')
            shape.append(d.root as SVGElement)
            button.append(shape)
          },
          arrow => {
            styles.styleFleche = arrow
          },
        ),
      )
    const { autoComplete } = this.app.options
    if (has('segmentMark') && autoComplete)
      parts.push(
        this.group(
          'ChoixMarqueSeg',
          4,
          [marqueSimple, marqueDouble, marqueTriple, marqueCroix],
          mark => mark === styles.styleMarqueSegment,
          (mark, button) => {
            const ticks = [
              'M11 4V12',
              'M9 4V12M13 4V12',
              'M8 4V12M11 4V12M14 4V12',
              'M8 5L14 11M14 5L8 11',
            ]
            button.append(strokes(`M2 8H20${ticks[mark]}`))
          },
          mark => {
            styles.styleMarqueSegment = mark
          },
        ),
      )
    if (has('angleMark') && autoComplete)
      parts.push(
        this.group(
          'ChoixMarqueAng',
          2,
          [MarkStyles.marqueSimple, MarkStyles.marquePleine],
          mark => mark === styles.styleMarqueAngle,
          (mark, button) => {
            const shape = strokes('M4 14H20M4 14L16 2M13 14A9 9 0 0 0 10.4 7.6')
            if (mark === MarkStyles.marquePleine) shape.style.fill = '#9ccfd2'
            button.append(shape)
          },
          mark => {
            styles.styleMarqueAngle = mark
          },
        ),
      )
    if (has('line'))
      parts.push(
        this.slider('ChoixEpaisseur', [1, 12, 1], styles.thickness, value => {
          styles.thickness = value
        }),
      )
    if (kinds.length > 0) parts.push(...this.colorParts())
    if (this.stop !== null) parts.push(this.stopButton(this.stop))
    this.element.replaceChildren(...parts)
  }

  private colorParts(): HTMLElement[] {
    const { styles } = this.app
    const own = createHtmlElement('input', {
      type: 'color',
      value: hexadecimal(styles.couleurActive),
      'aria-label': getText('CouleurPerso'),
    })
    const palette = this.group(
      'ChoixCouleur',
      4,
      colors,
      text => text === hexadecimal(styles.couleurActive),
      (text, button) => {
        button.style.background = text
        button.setAttribute('aria-label', text)
      },
      text => {
        styles.couleurActive = color(text)
        own.value = text
      },
    )
    palette.classList.add('colors')
    own.addEventListener('input', () => {
      styles.couleurActive = color(own.value)
    })
    const opacity = Math.round(styles.opacity * 100)
    const slider = this.slider('ChoixOpacite', [5, 100, 5], opacity, value => {
      styles.opacity = value / 100
    })
    return [palette, own, slider]
  }

  private stopButton(act: () => void): HTMLElement {
    const button = createHtmlElement('button', { type: 'button', class: 'kvxStop' })
    button.textContent = getText('Stop')
    button.prepend(icon('Stop'))
    button.addEventListener('click', act)
    return button
  }

  showStopButton(act: (() => void) | null, kinds: readonly StyleKind[] = []): void {
    this.stop = act
    this.update(kinds)
  }
}
