/*
 * Draws a protractor and its reading out of ordinary figure objects, added one after another
 * through a Builder. Both exported functions use onDial to turn a direction into a point on the
 * outer circle, then place the rest from that point by scaling about the centre. An object is
 * defined by those added before it, so the order of the calls matters.
 */
import { CMesureAngleGeometrique } from '../calculation/objects/measures'
import { RgbaColor, StrokeStyle } from '../kernel/base/colors'
import { PointMotifs } from '../kernel/base/styles'
import { type Builder, centred } from '../objects/Builder'
import { CPointImage } from '../objects/display/images'
import { CHomothetie, CRotation } from '../objects/display/transformations'
import { CCercleOR } from '../objects/geometry/circles'
import { CIntDroiteCercle, CPointLieBipoint } from '../objects/geometry/intersections'
import { CDemiDroiteOA } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import { CSegment } from '../objects/geometry/segments'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CValeurAffichee } from '../objects/texts/CValeurAffichee'

const { black, blue, red } = RgbaColor
const { styleTraitContinu: full, styleTraitPointille: dotted } = StrokeStyle

/** Radii of the dial, in pixels. */
const [outer, inner] = ['80', '40']

/** Where the dial's outer circle has the direction of a point. */
function onDial(b: Builder, centre: CPt, toward: CPt): CPt {
  const look = { masque: true }
  const c = b.add(CCercleOR, { o: centre, r: b.value(outer), inPixels: true, ...look })
  const d = b.add(CDemiDroiteOA, { o: centre, a: toward, ...look })
  // The ray starts at the centre and so crosses the circle just once. The pair of intersections
  // has to be added first, because the point is then taken out of it by its index.
  const ptBipoint = b.add(CIntDroiteCercle, { d, c })
  const motif = PointMotifs.petitRond
  return b.add(CPointLieBipoint, { ptBipoint, indiceDansBipoint: 1, nomMasque: true, motif })
}

/** The dial of a protractor, for previews: its zero lies in the direction of a point. */
export function dial(b: Builder, centre: CPt, toward: CPt): void {
  // Gives a hidden point on the same ray: a mark 80 pixels from the centre, scaled by 0.85, lands
  // at 68.
  const scale = (point: CPt, ratio: string): CPt => {
    const transformation = b.add(CHomothetie, { centre, rapport: b.value(ratio) })
    return b.add(CPointImage, { antecedent: point, transformation, masque: true })
  }
  for (const r of [outer, inner])
    b.add(CCercleOR, { o: centre, r: b.value(r), inPixels: true, style: b.style(full) })
  const zero = onDial(b, centre, toward)
  const transformation = b.add(CRotation, { centre, angle: b.angle('10') })
  let mark = zero
  // Each mark is the image of the one before under the same turn of 10 degrees, so one rotation
  // serves all 36 ticks.
  for (let degrees = 0; degrees < 360; degrees += 10) {
    const isQuarter = degrees % 90 === 0
    const [couleur, width] = isQuarter ? [red, 2] : [blue, 1]
    const end = scale(mark, '0.85')
    b.add(CSegment, { point1: end, point2: mark, couleur, style: b.style(full, width) })
    // Half of 80 is 40, so the dotted line ends on the inner circle.
    if (isQuarter)
      b.add(CSegment, { point1: centre, point2: scale(mark, '0.5'), style: b.style(dotted) })
    if (isQuarter || degrees === 10 || degrees === 350) {
      // The numbers grow both ways from zero up to 180: at 270 the label is 360 - 270 = 90, and at
      // 350 it is 10.
      const chaineCommentaire = `${Math.min(degrees, 360 - degrees)}°`
      const pointLie = scale(mark, isQuarter ? '0.62' : '0.74')
      b.add(CCommentaire, { ...centred, chaineCommentaire, pointLie, couleur, taillePolice: 10 })
    }
    mark = b.add(CPointImage, { antecedent: mark, transformation, masque: true })
  }
}

/** What the dial shows in the direction of a point. */
export function reading(b: Builder, start: CPt, centre: CPt, toward: CPt): void {
  const hand = onDial(b, centre, toward)
  b.add(CSegment, { point1: centre, point2: hand, couleur: black, style: b.style(dotted) })
  const valeurAssociee = b.add(CMesureAngleGeometrique, { a: start, o: centre, b: toward })
  // The hand ends 80 pixels from the centre, so 1.25 puts the value at 100, outside the circle.
  const transformation = b.add(CHomothetie, { centre, rapport: b.value('1.25') })
  const pointLie = b.add(CPointImage, { antecedent: hand, transformation, masque: true })
  const look = { couleur: blue, taillePolice: 16, postChaine: '°', nombreDecimales: 0 }
  b.add(CValeurAffichee, { ...centred, ...look, valeurAssociee, pointLie })
}
