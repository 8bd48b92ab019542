/*
 * Builds the controls for the look of lines, points, marks, fills and colours, and writes what the
 * user picks straight into the app's styles. An update rebuilds the whole panel from the kinds of
 * looks that the tool names, and reads the current styles to mark the chosen pictures. Colour and
 * opacity changes only redraw the fill preview, while another way of filling rebuilds the panel,
 * as it also changes the opacity and whether its slider shows. The pictures are small SVG
 * drawings; points, arrows and fills go through the drawing code of the figure's own objects.
 */
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { defaultFillOpacity, UiConstants, uniteDegre } from '../kernel/base/constants'
import { createHtmlElement, createSvgElement } from '../kernel/base/dom'
import {
  ArrowStyles,
  FillStyles,
  MarkStyles,
  PointMotifs,
  SegmentMarkKinds,
} from '../kernel/base/styles'
import { getText, type TextKey } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { Drawing } from '../kernel/model/Drawing'
import { create } from '../kernel/model/record'
import { CSurfacePolygone } from '../objects/display/surfaces'
import { CPointBase, dessinePoint } from '../objects/geometry/points'
import { CPolygone } from '../objects/geometry/polygons'
import type { Tool } from '../tools/Tool'
import { icon } from './icons'
import type { KvxApp } from './KvxApp'
import type { Styles } from './Styles'

/**
 * These are compared as strings with the styles' current colour, so an entry must be spelled just
 * as that getter writes it, or its patch is never shown as chosen.
 */
const colors = [
  ...['#000000', '#0000ff', '#00ff00', '#ff0000', '#00ffff', '#ff00ff', '#ffff00', '#7f7f7f'],
  ...['#00007f', '#007f00', '#7f0000', '#007f7f', '#7f007f', '#7f7f00', '#666666', '#333333'],
]

const motifs = [
  ...[PointMotifs.croix, PointMotifs.multi, PointMotifs.losange, PointMotifs.petitRond],
  ...[PointMotifs.rond, PointMotifs.pave, PointMotifs.grandRond, PointMotifs.grandMult],
]

/**
 * Each path is appended to the line M2 8H20, so it must begin with its own absolute M. The ticks
 * are centred on x = 11, the middle of that line.
 */
const segmentMarks: readonly (readonly [mark: number, path: string])[] = [
  [SegmentMarkKinds.marqueSimple, 'M11 4V12'],
  [SegmentMarkKinds.marqueDouble, 'M9.5 4V12M12.5 4V12'],
  [SegmentMarkKinds.marqueTriple, 'M8 4V12M11 4V12M14 4V12'],
  [SegmentMarkKinds.marqueCroix, 'M8 5L14 11M14 5L8 11'],
]

/** Ticks across the arc of an angle mark; empty and filled marks have the same. */
const angleTicks: readonly (readonly [empty: number, filled: number, path: string])[] = [
  [MarkStyles.marqueSimple, MarkStyles.marquePleine, ''],
  [MarkStyles.marqueSimple1Trait, MarkStyles.marquePleine1Trait, 'M9 10L13 7.5'],
  [MarkStyles.marqueSimple2Traits, MarkStyles.marquePleine2Traits, 'M8.5 9L12 6M10 11.2L14 9.2'],
  [
    MarkStyles.marqueSimple3Traits,
    MarkStyles.marquePleine3Traits,
    'M7.5 8.2L10.5 4.8M9 10L13 7.5M10 12L14.4 10.8',
  ],
  [MarkStyles.marqueSimpleCroix, MarkStyles.marquePleineCroix, 'M8.8 7L13.2 10.4M12.6 6.4L9.4 11'],
]

/** Host pages can have rules for lines and shapes: what is set here comes before those. */
const drawn = 'fill:none;stroke:currentColor;stroke-width:1'

/**
 * A string is taken as path data and stroked with the dash; an element goes in as it is, and the
 * dash is ignored. Screen readers skip the picture, since the radio button beside it carries the
 * label.
 */
function picture(width: number, content: SVGElement | string, dash = 'none'): SVGSVGElement {
  const svg = createSvgElement('svg', { width, height: 16, 'aria-hidden': 'true' })
  if (typeof content !== 'string') svg.append(content)
  else {
    const style = `${drawn};stroke-dasharray:${dash}`
    svg.append(createSvgElement('path', { d: content, style }))
  }
  return svg
}

function linePicture(code: number, app: KvxApp): SVGSVGElement {
  // At y = 8.5 a stroke one pixel wide covers exactly the row from 8 to 9, so it stays sharp.
  return picture(48, 'M0 8.5H48', new StrokeStyle(app.listePr, code, 1).stroke)
}

function pointPicture(motif: number): SVGSVGElement {
  const d = new Drawing()
  dessinePoint(d, 8, 8, motif, 'currentColor', 1, 1)
  return picture(16, d.root as SVGElement)
}

function arrowPicture(arrow: number, app: KvxApp): SVGSVGElement {
  const d = new Drawing()
  const stroke = 'stroke:currentColor;'
  ArrowStyles.dessineFleche(d, 2, 8, 20, 8, arrow, app.listePr, 'currentColor', stroke)
  const shape = picture(22, 'M2 8H20')
  shape.append(d.root as SVGElement)
  return shape
}

function anglePicture(ticks: string, filled: boolean): SVGSVGElement {
  // The corner is at 1, 14.5 and the arc runs around it with radius 11, from 12, 14.5 to 6.5, 5,
  // about 60 degrees. The ticks in angleTicks are placed on this arc: move one and the other must
  // follow.
  const shape = picture(16, `M1 14.5H15.5M1 14.5L8.5 1.5M12 14.5A11 11 0 0 0 6.5 5${ticks}`)
  // The sector repeats the arc above and is put first, so that the lines are painted over it.
  if (filled)
    shape.prepend(
      createSvgElement('path', {
        d: 'M1 14.5H12A11 11 0 0 0 6.5 5Z',
        style: 'fill:currentColor;fill-opacity:0.35;stroke:none',
      }),
    )
  return shape
}

const fills = [
  ...[FillStyles.transp, FillStyles.plein, FillStyles.bas45],
  ...[FillStyles.haut45, FillStyles.horizontal, FillStyles.vertical],
]

/**
 * Counts up for every preview and is never reset, so a redrawn one can't share an id with another
 * still on the page.
 */
let pictures = 0

/** A rectangle filled as a surface of the figure would be. */
function fillPicture(
  width: number,
  height: number,
  styleRemplissage: number,
  couleur = RgbaColor.colorWithOpacity(RgbaColor.black, defaultFillOpacity),
): SVGSVGElement {
  // Hatchings are found by their ids in the whole page.
  const list = new CListeObjets(uniteDegre, `kvxFill${++pictures}`)
  // The first corner comes again at the end to close the outline. A picture of 30 by 16 gives 1,1
  // then 29,1 then 29,15 then 1,15 and 1,1 again.
  const colPoints = [
    [1, 1],
    [width - 1, 1],
    [width - 1, height - 1],
    [1, height - 1],
    [1, 1],
  ].map(([x, y]) => create(CPointBase, list, { x, y }))
  const bord = create(CPolygone, list, { colPoints })
  const surface = create(CSurfacePolygone, list, { bord, styleRemplissage, couleur })
  // The outline is made from the points and the surface from the outline, so they are positioned
  // in that order, and before anything is drawn.
  for (const object of [...colPoints, bord, surface])
    object.positionne(false, new WindowSize(width, height))
  const d = new Drawing()
  surface.dessine(d)
  const svg = createSvgElement('svg', { width, height, 'aria-hidden': 'true' })
  const frame = { x: 0.5, y: 0.5, width: width - 1, height: height - 1 }
  // The later stroke overrides the one in the shared style.
  const style = `${drawn};stroke:#8a94a1`
  svg.append(d.root as SVGElement, createSvgElement('rect', { ...frame, style }))
  return svg
}

/** The panel in which the user chooses the look of what the active tool makes. */
export class StylePanel {
  private readonly app: KvxApp
  private readonly element: HTMLElement
  /**
   * Made once and put back by every update, so its action and whether it is hidden outlast a
   * rebuild of the panel.
   */
  private readonly stop = createHtmlElement('button', {
    type: 'button',
    class: 'kvxStop',
    hidden: '',
  })

  constructor(app: KvxApp, element: HTMLElement) {
    this.app = app
    this.element = element
  }

  /** Pictures of which one is chosen; `of` names the style that it sets. */
  private group<K extends keyof Styles>(
    label: TextKey,
    columns: number,
    of: K,
    options: readonly (readonly [value: Styles[K], picture: Element])[],
  ): HTMLElement {
    const { styles } = this.app
    const group = createHtmlElement('div', {
      class: 'kvxStyleGroup',
      role: 'radiogroup',
      'aria-label': getText(label),
      title: getText(label),
      style: `--columns: ${columns}`,
    })
    options.forEach(([value, shown], i) => {
      const option = createHtmlElement('label')
      // The shared name makes the browser keep one choice per group; the app's id in it keeps the
      // groups of several editors on a page apart.
      const input = createHtmlElement('input', {
        type: 'radio',
        name: `${this.app.id}${label}`,
        'aria-label': `${getText(label)} ${i + 1}`,
      })
      // No option is checked when the current value is not among those offered, such as a colour
      // of the user's own.
      input.checked = styles[of] === value
      // The event bubbles on to the group, so a listener that a caller adds there finds the style
      // already set.
      input.addEventListener('change', () => {
        styles[of] = value
      })
      option.append(input, shown)
      group.append(option)
    })
    return group
  }

  private slider(
    label: TextKey,
    unit: string,
    [min, max, step]: readonly [number, number, number],
    value: number,
    choose: (value: number) => void,
  ): HTMLElement {
    const row = createHtmlElement('label', { class: 'kvxSlider' })
    const caption = createHtmlElement('span')
    const shown = createHtmlElement('output')
    const input = createHtmlElement('input', { type: 'range', min, max, step, value })
    // Reads the field rather than the argument, so the text shows what the browser made of the
    // value: 33 with a range of 5 to 100 in steps of 5 reads 35, while the style keeps its own
    // value until the slider moves.
    const show = () => {
      shown.textContent = `${input.value}${unit}`
    }
    input.addEventListener('input', () => {
      choose(Number(input.value))
      show()
    })
    caption.textContent = getText(label)
    show()
    row.append(caption, shown, input)
    return row
  }

  /** Shows what a tool makes use of. */
  update(tool: Tool): void {
    const { app } = this
    const { styles: always = [], completeStyles = [] } = tool
    const { styles, options } = app
    // The extra kinds count only while the option for completing figures is on; the set keeps a
    // kind named twice from mattering.
    const kinds = new Set(options.autoComplete ? [...always, ...completeStyles] : always)
    const parts: HTMLElement[] = []
    if (kinds.has('line')) {
      const lines = UiConstants.tableStyleTrait.map(
        ([code]) => [code, linePicture(code, app)] as const,
      )
      parts.push(this.group('ChoixStyleTrait', 2, 'lineStyle', lines))
    }
    if (kinds.has('point')) {
      const offered = kinds.has('line') ? motifs : [...motifs, PointMotifs.pixel]
      const points = offered.map(motif => [motif, pointPicture(motif)] as const)
      // Eight motifs fill two rows of four; with the pixel there are nine, in rows of five and
      // four.
      parts.push(this.group('ChoixStylePoint', offered.length > 8 ? 5 : 4, 'stylePoint', points))
    }
    if (kinds.has('line') || kinds.has('segmentMark'))
      parts.push(
        this.slider('ChoixEpaisseur', '', [1, 12, 1], styles.thickness, value => {
          styles.thickness = value
        }),
      )
    if (kinds.has('segmentMark')) {
      const marks = segmentMarks.map(
        ([mark, ticks]) => [mark, picture(22, `M2 8H20${ticks}`)] as const,
      )
      parts.push(this.group('ChoixMarqueSeg', 4, 'styleMarqueSegment', marks))
    }
    if (kinds.has('arrow')) {
      const arrows = [0, 1, 2, 3].map(arrow => [arrow, arrowPicture(arrow, app)] as const)
      parts.push(this.group('ChoixStyleFleche', 4, 'styleFleche', arrows))
    }
    if (kinds.has('angleMark')) {
      // Five empty marks come first, then the five filled ones, so with five columns each filled
      // mark stands under its empty counterpart.
      const marks = [
        ...angleTicks.map(([mark, , ticks]) => [mark, anglePicture(ticks, false)] as const),
        ...angleTicks.map(([, mark, ticks]) => [mark, anglePicture(ticks, true)] as const),
      ]
      parts.push(this.group('ChoixMarqueAng', 5, 'styleMarqueAngle', marks))
    }
    // The preview must stay the last of these parts, because colorParts is handed the last one to
    // draw in. Without surfaces it gets undefined.
    const filled = kinds.has('surface') ? this.fillParts(tool) : []
    parts.push(...filled)
    if (kinds.size > 0) parts.push(...this.colorParts(filled.at(-1)))
    this.element.replaceChildren(...parts, this.stop)
  }

  /** How surfaces are filled, and what that looks like; marks of angles have one way only. */
  private fillParts(tool: Tool): HTMLElement[] {
    const { styles } = this.app
    const shown = createHtmlElement('div', { class: 'kvxFill' })
    const { styles: kinds = [] } = tool
    if (kinds.includes('angleMark') && !kinds.includes('point')) return [shown]
    // Hatchings are thin: only opaque ones can be told apart at this size.
    const options = fills.map(fill => {
      // Undefined lets fillPicture use its default, black at the usual opacity of a light fill.
      const colour = fill === FillStyles.transp ? undefined : RgbaColor.black
      return [fill, fillPicture(30, 16, fill, colour)] as const
    })
    const group = this.group('ChoixStyleRemp', 3, 'styleRemplissage', options)
    // The radio's own listener has set the fill by now. Choosing another fill replaces any opacity
    // set before, and the rebuild brings the slider and the preview in line with it.
    group.addEventListener('change', () => {
      styles.opacity = styles.styleRemplissage === FillStyles.transp ? defaultFillOpacity : 1
      this.update(tool)
    })
    return [group, shown]
  }

  private colorParts(filled?: HTMLElement): HTMLElement[] {
    const { styles } = this.app
    const showFill = () =>
      filled?.replaceChildren(fillPicture(96, 28, styles.styleRemplissage, styles.getCouleur()))
    showFill()
    const own = createHtmlElement('input', {
      type: 'color',
      title: getText('CouleurPerso'),
      'aria-label': getText('CouleurPerso'),
    })
    const patches = colors.map(text => {
      const patch = createHtmlElement('span', { style: `background:${text}` })
      return [text, patch] as const
    })
    const palette = this.group('ChoixCouleur', 4, 'couleur', patches)
    palette.classList.add('colors')
    own.value = styles.couleur
    // Setting the field from here fires no input event, so the two controls don't call each other
    // in a loop.
    palette.addEventListener('change', () => {
      own.value = styles.couleur
      showFill()
    })
    own.addEventListener('input', () => {
      styles.couleur = own.value
      showFill()
      // The patches lose their mark while the user picks freely; at the next rebuild a patch of
      // exactly that colour is marked again.
      for (const input of palette.querySelectorAll('input')) input.checked = false
    })
    // Rounding removes what floating point leaves over: 0.55 * 100 is slightly more than 55.
    const opacity = Math.round(styles.opacity * 100)
    const slider = this.slider('ChoixOpacite', ' %', [5, 100, 5], opacity, value => {
      styles.opacity = value / 100
      showFill()
    })
    // A full fill is opaque by its nature.
    slider.hidden = filled !== undefined && styles.styleRemplissage === FillStyles.plein
    return [palette, own, slider]
  }

  /** Offers to end what the tool collects; null when there is nothing to end. */
  showStopButton(act: (() => void) | null): void {
    this.stop.replaceChildren(icon('Stop'), getText('Stop'))
    this.stop.hidden = act === null
    // Assigning the property replaces the action of an earlier tool, where an added listener would
    // pile up; null removes it.
    this.stop.onclick = act
  }
}
