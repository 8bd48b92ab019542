/*
 * Operations that add texts, LaTeX displays and marks on angles and segments. Texts and LaTeX
 * displays differ only in their class and in the option that holds the content, so `texts` builds
 * the free and the linked operation for both. Marks take their look from the styles of the call.
 */
import { ObjectNatures } from '../../kernel/base/kinds'
import type { ClassOf } from '../../kernel/model/COb'
import { create } from '../../kernel/model/record'
import { CMarqueAngleGeometrique } from '../../objects/display/angleMarks'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CLatex } from '../../objects/texts/CLatex'
import { marqueSeg } from '../../tools/markTools'
import { type Operation, op } from '../operation'
import { checkNumber } from '../options'
import { placeOf } from '../places'

const orFigure = { frame: 'orFigure' } as const

/** A text at a place, and one that goes with a point. */
function texts(type: ClassOf<CCommentaire>, content: 'text' | 'latex') {
  // `content` is known only at run time, hence the cast; the option is mandatory in both
  // operations and was read as a string.
  const written = (options: object) => (options as Record<string, string>)[content]
  return [
    op(
      `${content} x y`,
      'color',
      ({ list, styles }, options) => {
        // Coordinates in a frame become a place of the figure once, at creation. The linked
        // variant stores the point instead.
        const { x: xNom, y: yNom } = placeOf(options)
        const chaineCommentaire = written(options)
        return create(type, list, { ...styles.text(), chaineCommentaire, xNom, yNom })
      },
      orFigure,
    ),
    op(`${content} a`, 'color', ({ list, styles }, options) =>
      create(type, list, {
        ...styles.text(),
        chaineCommentaire: written(options),
        pointLie: options.a,
      }),
    ),
  ] as const
}

/**
 * The order of the pair counts: the text at a place first, then the one linked to a point.
 */
const [addText, addLinkedText] = texts(CCommentaire, 'text')
const [addLatex, addLinkedLatex] = texts(CLatex, 'latex')

export const textOperations = {
  addText,
  addLatex,
  addLinkedText,
  addLinkedLatex,
  addAngleMark: op(
    'o a b r',
    'color angleMarkStyle thickness',
    ({ list, styles }, { o, a, b, r }) =>
      create(CMarqueAngleGeometrique, list, {
        ...styles.line(),
        o,
        a,
        b,
        rayon: checkNumber(r.given, 'r', { min: 0 }),
        styleMarque: styles.styleMarqueAngle,
      }),
  ),
  addSegmentMark: op('elt', 'color segmentMarkStyle thickness', (site, { elt }) => {
    if (!elt.estDeNature(ObjectNatures.NSegment))
      throw new Error('The object given to addSegmentMark is not a segment')
    // The tool makes the mark, then the looks that the call itself gave are laid over it.
    return Object.assign(marqueSeg.make(site, elt), site.styles.own)
  }),
} satisfies Record<string, Operation>
