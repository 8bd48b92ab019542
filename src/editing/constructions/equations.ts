import { CUnitexRep, CUniteyRep } from '../../calculation/objects/frameValues'
import { CMesureCoefDir } from '../../calculation/objects/measures'
import type { Builder } from '../../objects/Builder'
import { CCentreCercle } from '../../objects/geometry/derivedPoints'
import { CPointLieCercle, CPointLieDroite } from '../../objects/geometry/linkedPoints'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import { CLatex } from '../../objects/texts/CLatex'
import { construction } from './construction'
import { aCircle, aFrame, aLine, aNumber, aPoint } from './sources'

/** Calculations rounded to d decimals, which the figure holds. */
function rounded(b: Builder, formulas: Readonly<Record<string, string>>): void {
  b.calculation('n', '10^intgr(d)')
  for (const [name, formula] of Object.entries(formulas))
    b.calculation(name, `intgr((${formula})*n+0.5)/n`)
}

const { raw } = String

/** The equation of a line: of a vertical one where `m` has no value, or is no more than rounding. */
export const eqDte = construction(
  'EqDte',
  [aFrame, aNumber('d'), aLine],
  (b, rep, _digits, line) => {
    b.add(CMesureCoefDir, { rep, d: line, nomCalcul: 'm' })
    b.coordinates(rep, b.add(CPointLieDroite, { droiteLiee: line }), 'h', 'k')
    rounded(b, { a: 'm', b: 'k-m*h', c: 'h' })
    b.add(CUnitexRep, { rep, nomCalcul: 'ux' })
    b.add(CUniteyRep, { rep, nomCalcul: 'uy' })
    b.calculation('s', 'abs(m*ux/uy)<10^9')
    b.calculation('z', 'a=0')
    const slanting = raw`\If{z}{y=\Val{b,12}}{y=\Val{a,12,1}x\Val{b,12,+0}}`
    const chaineCommentaire = raw`\If{s}{${slanting}}{x=\Val{c,12}}`
    return { text: b.add(CLatex, { chaineCommentaire }) }
  },
)

/**
 * The equation of a circle. Two perpendicular radii, as the frame sees them, give its coefficients
 * whatever the axes are.
 */
export const eqCerc = construction(
  'EqCerc',
  [aFrame, aNumber('d'), aCircle],
  (b, rep, _digits, circle) => {
    b.coordinates(rep, b.add(CCentreCercle, { cercleAssocie: circle }), 'h', 'k')
    const radius = (abscisse: number, x: string, y: string) =>
      b.coordinates(rep, b.add(CPointLieCercle, { cercleLie: circle, abscisse }), x, y)
    radius(0, 's', 't')
    radius(Math.PI / 2, 'v', 'w')
    b.calculation('l', '(t-k)^2+(w-k)^2')
    rounded(b, {
      a: '-h',
      b: '-k',
      q: '((s-h)^2+(v-h)^2)/l',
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
  construction(name, [aFrame, aPoint], (b, rep, point) => {
    b.coordinates(rep, point, 'x', 'y')
    const chaineCommentaire = `(#Val(x,2)${separator} #Val(y,2))`
    return { text: b.add(CCommentaire, { chaineCommentaire }) }
  })

export const coord = shownCoordinates('Coord', ',')
/** Where numbers have a decimal comma. */
export const coordSepVirg = shownCoordinates('CoordSepVirg', ' ;')
