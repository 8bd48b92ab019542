import { CCalcul } from '../../calculation/objects/CCalcul'
import { CMesureCoefDir, CMesureX, CMesureY } from '../../calculation/objects/measures'
import { CCercle } from '../../objects/geometry/circles'
import {
  CCentreCercle,
  CPointDansRepere,
  CPointProjete,
} from '../../objects/geometry/derivedPoints'
import { CRepere } from '../../objects/geometry/frame'
import { CDroite } from '../../objects/geometry/lines'
import { CPointLieCercle } from '../../objects/geometry/linkedPoints'
import { CPt } from '../../objects/geometry/points'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CLatex } from '../../objects/texts/CLatex'
import type { Builder } from '../../player/figures/Builder'
import { construction } from './construction'

/** The coordinates of a point in a frame, under two names. */
function coordinates(b: Builder, repereAssocie: CRepere, pointMesure: CPt, x: string, y: string) {
  b.add(CMesureX, { repereAssocie, pointMesure, nomCalcul: x })
  b.add(CMesureY, { repereAssocie, pointMesure, nomCalcul: y })
}

/** Calculations rounded to a number of decimals, which the figure holds. */
function rounded(b: Builder, digits: CCalcul, formulas: Readonly<Record<string, string>>): void {
  // Only the stand-in for it has no name.
  if (digits.nomCalcul === '') digits.nomCalcul = 'd'
  b.calculation('n', `10^intgr(${digits.nomCalcul})`)
  for (const [name, formula] of Object.entries(formulas))
    b.calculation(name, `intgr((${formula})*n+0.5)/n`)
}

const { raw } = String

/** The equation of a line: of a vertical one where `m` has no value. */
export const eqDte = construction('EqDte', [CRepere, CCalcul, CDroite], (b, rep, digits, line) => {
  b.add(CMesureCoefDir, { rep, d: line, nomCalcul: 'm' })
  const foot = b.add(CPointProjete, { a: b.add(CPointDansRepere, { rep }), d: line })
  coordinates(b, rep, foot, 'h', 'k')
  rounded(b, digits, { a: 'm', b: 'k-m*h', c: 'h' })
  b.calculation('s', '1+0*m')
  b.calculation('z', 'a=0')
  const slanting = raw`\If{z}{y=\Val{b,12}}{y=\Val{a,12,1}x\Val{b,12,+0}}`
  const chaineCommentaire = raw`\If{s}{${slanting}}{x=\Val{c,12}}`
  return { text: b.add(CLatex, { chaineCommentaire }) }
})

/**
 * The equation of a circle. Two perpendicular radii, as the frame sees them, give its coefficients
 * whatever the axes are.
 */
export const eqCerc = construction(
  'EqCerc',
  [CRepere, CCalcul, CCercle],
  (b, rep, digits, circle) => {
    coordinates(b, rep, b.add(CCentreCercle, { cercleAssocie: circle }), 'h', 'k')
    const radius = (abscisse: number, x: string, y: string) =>
      coordinates(b, rep, b.add(CPointLieCercle, { cercleLie: circle, abscisse }), x, y)
    radius(0, 's', 't')
    radius(Math.PI / 2, 'v', 'w')
    b.calculation('l', '(t-k)^2+(w-k)^2')
    rounded(b, digits, {
      ...{ a: '-h', b: '-k', q: '((s-h)^2+(v-h)^2)/l' },
      p: '-2*((s-h)*(t-k)+(v-h)*(w-k))/l',
      r: '((s-h)*(w-k)-(v-h)*(t-k))^2/l',
    })
    for (const name of ['a', 'b', 'p']) b.calculation(`z${name}`, `${name}=0`)
    const x = raw`\If{za}{x}{(x\Val{a,12,+0})}`
    const y = raw`\If{zb}{y}{(y\Val{b,12,+0})}`
    const mixed = raw`\If{zp}{}{\Val{p,12,+1}${x}${y}}`
    const chaineCommentaire = raw`${x}^2\Val{q,12,+1}${y}^2${mixed}=\Val{r,12}`
    return { text: b.add(CLatex, { chaineCommentaire }) }
  },
)

/** The coordinates of a point, each with two decimals. */
const shownCoordinates = (name: string, separator: string) =>
  construction(name, [CRepere, CPt], (b, rep, point) => {
    coordinates(b, rep, point, 'x', 'y')
    const chaineCommentaire = `(#Val(x,2)${separator} #Val(y,2))`
    return { text: b.add(CCommentaire, { chaineCommentaire }) }
  })

export const coord = shownCoordinates('Coord', ',')
/** Where numbers have a decimal comma. */
export const coordSepVirg = shownCoordinates('CoordSepVirg', ' ;')
