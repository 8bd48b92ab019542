import { rotationForm } from '../dialogs/geometryForms'
import { StrokeStyle } from '../kernel/base/colors'
import { MarkStyles } from '../kernel/base/styles'
import { create } from '../kernel/model/record'
import { CMarqueAngleOriente } from '../objects/display/angleMarks'
import { CRotation } from '../objects/display/transformations'
import type { CPt } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { images } from './images'
import { aPoint } from './kinds'
import type { Workshop } from './sequence'

const stroke = ({ list }: Workshop, kind: number) => ({ style: new StrokeStyle(list, kind, 1) })

/** The angle that leads from the pointer to its image. */
function turning(w: Workshop, { centre }: CRotation, from: CPt, to: CPt) {
  const dotted = stroke(w, StrokeStyle.styleTraitPointille)
  const sides = [from, to].map(end =>
    create(CSegment, w.list, { ...dotted, point1: centre, point2: end, nomMasque: true }),
  )
  const mark = create(CMarqueAngleOriente, w.list, {
    ...stroke(w, StrokeStyle.styleTraitContinu),
    ...{ a: from, o: centre, b: to, rayon: 18, styleMarque: MarkStyles.marqueSimple },
  })
  return [...sides, mark]
}

export const rot = images({
  name: 'Rot',
  id: 32803,
  at: ['Transf', 4],
  define: [[aPoint, 'indCentRot']],
  form: rotationForm,
  make: ({ list }, centre, { angle }) => create(CRotation, list, { centre, angle }),
  guide: turning,
})
