import { createSvgElement } from '../kernel/base/dom'
import { calculations } from './icons/calculations'
import { circles } from './icons/circles'
import { constructions } from './icons/constructions'
import { displays } from './icons/displays'
import { exporting } from './icons/exporting'
import { general } from './icons/general'
import { lines } from './icons/lines'
import { loci } from './icons/loci'
import { macros } from './icons/macros'
import { marks } from './icons/marks'
import { measures } from './icons/measures'
import { ordering } from './icons/ordering'
import { others } from './icons/others'
import { points } from './icons/points'
import { polygons } from './icons/polygons'
import { surfaces } from './icons/surfaces'
import { transformations } from './icons/transformations'

/**
 * What an icon shows, on a grid of 24. Strokes are given by their paths, a point by "•x y" or, when
 * it is new, "●x y", and by its radius where it has one of its own.
 */
interface Picture {
  /** Areas in a tint of the accent colour. */
  readonly tint?: string
  /** Thin lines that only lead the eye. */
  readonly dashed?: string
  /** What a tool starts from, in grey. */
  readonly given?: string
  /** What it makes, in the accent colour. */
  readonly made?: string
}

const pictures = {
  ...general,
  ...points,
  ...lines,
  ...circles,
  ...polygons,
  ...marks,
  ...loci,
  ...transformations,
  ...measures,
  ...displays,
  ...calculations,
  ...surfaces,
  ...others,
  ...macros,
  ...constructions,
  ...exporting,
  ...ordering,
} satisfies Record<string, Picture>

/** What has a picture: a name that none has does not compile. */
export type IconName = keyof typeof pictures

/** From the back to the front. */
const parts = ['tint', 'dashed', 'given', 'made'] as const
const dots = /([•●])([\d.]+) ([\d.]+)(?: ([\d.]+))?/g

export function icon(name: IconName): SVGSVGElement {
  const svg = createSvgElement('svg', {
    viewBox: '0 0 24 24',
    class: 'kvxIcon',
    'aria-hidden': 'true',
  })
  const picture: Picture = pictures[name]
  for (const part of parts) {
    const d = picture[part]?.replace(dots, '')
    if (d) svg.append(createSvgElement('path', { d, class: part }))
  }
  // Points lie on lines, so they come last.
  for (const part of parts)
    for (const [, kind, cx, cy, r] of picture[part]?.matchAll(dots) ?? [])
      svg.append(
        createSvgElement('circle', { cx, cy, r: r ?? (kind === '●' ? 3.2 : 2.4), class: part }),
      )
  svg.classList.toggle('directed', name === 'Annuler' || name === 'Refaire')
  return svg
}
