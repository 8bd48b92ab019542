import {
  CAbscisseOrigineRep,
  CAbsMaxRep,
  CAbsMinRep,
  COrdonneeOrigineRep,
  CUnitexRep,
  CUniteyRep,
} from '../../calculation/objects/frameValues'
import { CLongueur } from '../../calculation/objects/measures'
import { RgbaColor } from '../../kernel/base/colors'
import type { CElementGraphique } from '../../kernel/model/CElementGraphique'
import { type Builder, centred } from '../../objects/Builder'
import { CDroiteDirectionFixe } from '../../objects/geometry/derivedLines'
import type { CRepere } from '../../objects/geometry/frame'
import type { CPt } from '../../objects/geometry/points'
import { CSegment } from '../../objects/geometry/segments'
import { CAffLiePt } from '../../objects/texts/CAffLiePt'
import { CLatex } from '../../objects/texts/CLatex'
import { CValeurAffichee } from '../../objects/texts/CValeurAffichee'
import { construction } from './construction'
import { type Axis, along, copies, frameAlong, scale } from './pieces'
import { aFrame, aNamedPoint, aNumber, numbers } from './sources'

/** The values along an axis, as formulas. */
interface Steps {
  readonly first: string
  readonly step: string
  readonly count: string
}

/** Outside the marks of an axis: below the first one, to the left of the second. */
const beside = {
  x: { ...centred, decY: 13 },
  y: { ...centred, alignementHorizontal: CAffLiePt.alignHorRight, decX: -7 },
}

/** The number at a mark, where the formula gives one. */
function written(b: Builder, pointLie: CPt, axis: Axis, formula: string): CElementGraphique {
  const valeurAssociee = b.calculation('w', formula)
  const look = { ...beside[axis], taillePolice: 12, nombreDecimales: 6 }
  return b.add(CValeurAffichee, { ...look, valeurAssociee, pointLie })
}

/** None where the axes meet, since it would lie on the other one. */
const decimal = (b: Builder, pointLie: CPt, axis: Axis, { step }: Steps) =>
  written(b, pointLie, axis, `v/(abs(v-${axis}0)>abs(${step})/1000)`)

const halfPi = '1.5707963267948966'

/** The same as a multiple of pi. */
function multipleOfPi(b: Builder, pointLie: CPt, axis: Axis): CElementGraphique {
  b.calculation('meet', `abs(v-${axis}0)<0.001`)
  b.calculation('zero', 'abs(v)<0.001')
  b.calculation('negative', 'v<0')
  b.calculation('halves', `intgr(abs(v)/${halfPi}+0.5)`)
  b.calculation('wholes', 'halves/2')
  b.calculation('even', 'mod(halves,2)=0')
  const size = '\\If{even}{\\Val{wholes,0,1}\\pi}{\\frac{\\Val{halves,0,1}\\pi}{2}}'
  const chaineCommentaire = `\\If{meet}{}{\\If{zero}{0}{\\If{negative}{-}{}${size}}}`
  const low = { alignementHorizontal: CAffLiePt.alignHorCent, decY: 5 }
  return b.add(CLatex, { ...low, taillePolice: 12, chaineCommentaire, pointLie })
}

/** Marks across an axis, each with its number. */
function ticks(b: Builder, rep: CRepere, axis: Axis, steps: Steps, number = decimal) {
  const [other, pixel] = axis === 'x' ? ['y0', 'ly'] : ['x0', 'lx']
  return copies(b, steps.count, () => {
    b.calculation('v', `${steps.first}+k*(${steps.step})`)
    const [point1, point2] = ['-', '+'].map(sign =>
      along(b, rep, axis, 'v', `${other}${sign}4/${pixel}`),
    )
    const mark = b.add(CSegment, { point1, point2 })
    return [mark, number(b, along(b, rep, axis, 'v', other), axis, steps)]
  })
}

function graduate(b: Builder, rep: CRepere, x: Steps, y: Steps, number = decimal) {
  scale(b, rep)
  const [marksX, numbersX] = ticks(b, rep, 'x', x, number)
  const [marksY, numbersY] = ticks(b, rep, 'y', y)
  return { marksX, numbersX, marksY, numbersY }
}

/** Multiples of a step, half of them to each side of where the axes meet. */
const around = (axis: Axis, step: string, number: string): Steps => ({
  first: `(${step})*(intgr(${axis}0/(${step})+0.5)-intgr(${number}/2))`,
  step,
  count: `2*intgr(${number}/2)+1`,
})

/** Every unit, likewise. They count from where the axes meet, as the lines of the grid do. */
function units(b: Builder, rep: CRepere, axis: Axis, number: string): Steps {
  const step = `u${axis}`
  b.add<CAbscisseOrigineRep>(axis === 'x' ? CUnitexRep : CUniteyRep, { rep, nomCalcul: step })
  return { ...around(axis, step, number), first: `${axis}0-${step}*intgr(${number}/2)` }
}

/** All steps from a value to another one, up or down. */
const between = (from: string, to: string, step: string): Steps => ({
  first: from,
  step: `abs(${step})`,
  count: `intgr(abs((${to}-(${from}))/(${step}))+0.5)+1`,
})

const [nx, ny] = [aNumber('nx'), aNumber('ny')]

export const graduationAxesRepere = construction(
  'GraduationAxesRepere',
  [aFrame, nx, ny],
  (b, rep) => graduate(b, rep, units(b, rep, 'x', 'nx'), units(b, rep, 'y', 'ny')),
)

export const graduationAxesRepereAvecPas = construction(
  'GraduationAxesRepereAvecPas',
  [aFrame, aNumber('ux'), nx, aNumber('uy'), ny],
  (b, rep) => graduate(b, rep, around('x', 'ux', 'nx'), around('y', 'uy', 'ny')),
)

export const graduationReperePourTrigo = construction(
  'GraduationReperePourTrigo',
  [aFrame, nx, ny],
  (b, rep) => graduate(b, rep, around('x', halfPi, 'nx'), units(b, rep, 'y', 'ny'), multipleOfPi),
)

export const graduationReperePourTrigoAvecPas = construction(
  'GraduationReperePourTrigoAvecPas',
  [aFrame, nx, aNumber('uy'), ny],
  (b, rep) => graduate(b, rep, around('x', halfPi, 'nx'), around('y', 'uy', 'ny'), multipleOfPi),
)

const ranges = numbers('xa xb px ya yb py')

export const graduationRepereAvecPas = construction(
  'GraduationRepereAvecPas',
  [aFrame, ...ranges],
  (b, rep) => graduate(b, rep, between('xa', 'xb', 'px'), between('ya', 'yb', 'py')),
)

/** Copies of a line across an axis, from one side of a rectangle to the other. */
function lines(b: Builder, rep: CRepere, axis: Axis, { first, step, count }: Steps) {
  const [from, to] = axis === 'x' ? ['ya', 'yb'] : ['xa', 'xb']
  const [copied] = copies(b, count, () => {
    const [point1, point2] = [from, to].map(end => along(b, rep, axis, `${first}+k*(${step})`, end))
    return [b.add(CSegment, { point1, point2 })]
  })
  copied.donneCouleur(RgbaColor.silver)
  return copied
}

/** A grid; the lines take their style from the segments that the loci copy. */
export const quadrillageDansRepereAvecPas = construction(
  'QuadrillageDansRepereAvecPas',
  [...ranges, aFrame],
  (b, ...sources) => {
    const rep = sources[6] as CRepere
    const acrossX = lines(b, rep, 'x', between('xa', 'xb', 'px'))
    return { acrossX, acrossY: lines(b, rep, 'y', between('ya', 'yb', 'py')) }
  },
)

/** Graph paper in its usual colour: tenths, halves and wholes, the strongest on top. */
const rulings = [
  ['Tenths', '10', new RgbaColor(250, 214, 178)],
  ['Halves', '2', new RgbaColor(243, 172, 112)],
  ['Wholes', '1', new RgbaColor(222, 122, 48)],
] as const

export const papierMillimetre = construction(
  'PapierMillimetre',
  [aFrame, ...numbers('xa xb ya yb')],
  (b, rep) => {
    b.add(CUnitexRep, { rep, nomCalcul: 'ux' })
    b.add(CUniteyRep, { rep, nomCalcul: 'uy' })
    b.add(CAbscisseOrigineRep, { rep, nomCalcul: 'x0' })
    b.add(COrdonneeOrigineRep, { rep, nomCalcul: 'y0' })
    const ruled = rulings.flatMap(([name, parts, colour]) =>
      (['x', 'y'] as const).map(axis => {
        const [start, end, origin, unit] = [`${axis}a`, `${axis}b`, `${axis}0`, `u${axis}`]
        // Whole units from where the axes meet, as the scale marks, also when the frame gets another origin.
        const first = `${origin}+${unit}*intgr((${start}-${origin})/${unit}+0.5)`
        const locus = lines(b, rep, axis, between(first, end, `${unit}/${parts}`))
        locus.donneCouleur(colour)
        return [axis + name, locus] as const
      }),
    )
    return Object.fromEntries(ruled)
  },
)

/** A level axis as far as the window shows, with a unit to drag. */
export const axeGradueHor = construction('AxeGradueHor', [aNamedPoint('O')], (b, O) => {
  const axis = b.add(CDroiteDirectionFixe, { a: O, droiteHorizontale: true, longueurVecteur: 50 })
  const I = b.onLine(axis, 1, { nom: 'I', decX: -4, decY: -24 })
  const rep = frameAlong(b, O, I)
  // It becomes the unit of a figure that has none.
  const length = b.add(CLongueur, { point1: O, point2: I })
  scale(b, rep)
  b.add(CAbsMinRep, { rep, nomCalcul: 'least' })
  b.add(CAbsMaxRep, { rep, nomCalcul: 'most' })
  // Every unit, or 2, 5, 10, 20 … of them, so that the numbers don't run into one another.
  b.calculation('units', '32/lx')
  b.calculation('power', '10^intgr(ln(units)/ln(10))')
  b.calculation('rest', 'units/power')
  b.calculation('each', 'max(1,power*si(rest<=1,1,si(rest<=2,2,si(rest<=5,5,10))))')
  const first = '(-intgr(-least/each)*each)'
  const steps = { first, step: 'each', count: `intgr((most-${first})/each)+1` }
  // An axis that stands alone has its 0 as well, to the left of the name of O.
  const number = (b: Builder) =>
    written(b, along(b, rep, 'x', 'v-si(abs(v)<0.001,8/lx,0)', 'y0'), 'x', 'v')
  const [marks, numbers] = ticks(b, rep, 'x', steps, number)
  return { axis, I, length, marks, numbers }
})
