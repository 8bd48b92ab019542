/*
 * Operations that add geometric transformations and the images of objects under them. The builders
 * at the top turn options into a transformation that is not yet in the figure, so that two
 * families can share them: one adds the transformation and returns it, the other adds it and then
 * draws the image of a point. The remaining operations take a transformation made before and apply
 * it to a point, line, ray or circle through `image`.
 */
import { ObjectNatures } from '../../kernel/base/kinds'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { create } from '../../kernel/model/record'
import {
  CHomothetie,
  CRotation,
  CSimilitude,
  CSymetrieAxiale,
  CSymetrieCentrale,
  type CTransformation,
  CTranslation,
  CTranslationParCoord,
} from '../../objects/display/transformations'
import { imageOf } from '../../tools/images'
import { does, line, type Operation, op, point, type Site, stroke } from '../operation'
import type { OptionName, Options } from '../options'
import type { Scene } from '../Scene'

/**
 * A builder takes the scene alone, so it serves `does`, which passes a scene, as well as `op`,
 * whose site holds one as `scene`. Whoever calls it has to add the result.
 */
type Make<M extends OptionName> = (scene: Scene, options: Options<M>) => CTransformation

const needed = { frame: 'needed' } as const

const translation: Make<'a' | 'b'> = ({ list }, { a, b }) =>
  create(CTranslation, list, { or: a, ex: b })
const byCoordinates: Make<'x' | 'y'> = ({ list }, { x, y, rep }) => {
  // Reached when the call gives no frame and the figure has none to stand in for it.
  if (!rep) throw new Error('The figure has no frame')
  return create(CTranslationParCoord, list, { rep, x: x.value, y: y.value })
}
/**
 * The same option `x` is read in two ways: as an angle here, as a plain number for the ratio of
 * `dilation`.
 */
const rotation: Make<'o' | 'x'> = ({ list }, { o: centre, x }) =>
  create(CRotation, list, { centre, angle: x.angle })
const dilation: Make<'o' | 'x'> = ({ list }, { o: centre, x }) =>
  create(CHomothetie, list, { centre, rapport: x.value })
const aboutPoint: Make<'o'> = ({ list }, { o: centre }) =>
  create(CSymetrieCentrale, list, { centre })
const aboutLine: Make<'d'> = ({ list }, { d: axe }) => create(CSymetrieAxiale, list, { axe })

const value = { gives: 'value' } as const

/** The image of an object, to be drawn. */
function image(site: Site, object: CElementGraphique, transformation: CTransformation) {
  // `imageOf` gets the site together with a way to add objects, so whatever it has to build for
  // the image can enter the figure too.
  const addMissing = site.add
  return imageOf({ ...site, addMissing }, object, transformation)
}

const { NDroite, NDemiDroite } = ObjectNatures

/**
 * In the entries with an image, the transformation is added before `image` runs, since the image
 * depends on it and has to come later in the list. For the translation by two points the moved
 * point is `o`, because `a` and `b` already give the vector; elsewhere it is `a`. In
 * `addSimilitude`, `x` is the angle and `y` the ratio.
 */
export const transformationOperations = {
  addTranslation: does(
    'a b',
    '',
    (scene, options) => scene.add(translation(scene, options)),
    value,
  ),
  addTranslationxy: does(
    'x y',
    'rep',
    (scene, options) => scene.add(byCoordinates(scene, options)),
    {
      ...needed,
      ...value,
    },
  ),
  addRotation: does('o x', '', (scene, options) => scene.add(rotation(scene, options)), value),
  addDilation: does('o x', '', (scene, options) => scene.add(dilation(scene, options)), value),
  addSymCent: does('o', '', (scene, options) => scene.add(aboutPoint(scene, options)), value),
  addSymAx: does('d', '', (scene, options) => scene.add(aboutLine(scene, options)), value),
  addSimilitude: does(
    'o x y',
    '',
    (scene, { o: centre, x, y }) =>
      scene.add(create(CSimilitude, scene.list, { centre, angle: x.angle, rapport: y.value })),
    value,
  ),
  addImPointTranslation: op('o a b', point, (site, options) =>
    image(site, options.o, site.add(translation(site.scene, options))),
  ),
  addImPointTranslationxy: op(
    'a x y',
    `${point} rep`,
    (site, options) => image(site, options.a, site.add(byCoordinates(site.scene, options))),
    needed,
  ),
  addImPointRotation: op('a o x', point, (site, options) =>
    image(site, options.a, site.add(rotation(site.scene, options))),
  ),
  addImPointDilation: op('a o x', point, (site, options) =>
    image(site, options.a, site.add(dilation(site.scene, options))),
  ),
  addImPointSymCent: op('a o', point, (site, options) =>
    image(site, options.a, site.add(aboutPoint(site.scene, options))),
  ),
  addImPointSymAx: op('a d', point, (site, options) =>
    image(site, options.a, site.add(aboutLine(site.scene, options))),
  ),
  addPointIm: op('a transf', point, (site, { a, transf }) => image(site, a, transf)),
  addLineIm: op(
    'd transf',
    line,
    (site, { d, transf, offsetX: decX = 0, offsetY: decY = 3 }) => {
      // The reader of `d` accepts everything that is like a line, rays and segments included, so
      // the exact kind is tested here.
      if (!d.estDeNature(NDroite))
        throw new Error('The argument of addLineIm must be a line, not a ray, segment or vector')
      // The offset of the name is set on the finished image; without options it is 0 across and 3
      // down the other axis.
      return Object.assign(image(site, d, transf), { decX, decY })
    },
    { nameForLine: true },
  ),
  addRayIm: op('d transf', stroke, (site, { d, transf }) => {
    // The counterpart of the test in `addLineIm`: of all that the reader of `d` accepts, only rays
    // go on.
    if (!d.estDeNature(NDemiDroite))
      throw new Error('The argument of addRayIm must be a ray, not a line, segment or vector')
    return image(site, d, transf)
  }),
  addCircleIm: op('c transf', stroke, (site, { c, transf }) => image(site, c, transf)),
} satisfies Record<string, Operation>
