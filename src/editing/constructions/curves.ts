import { CDerivee } from '../../calculation/objects/derivatives'
import { COrdonneeOrigineRep, CUnitexRep } from '../../calculation/objects/frameValues'
import { CMesureAbscisse, CMesureX } from '../../calculation/objects/measures'
import type { Builder } from '../../objects/Builder'
import { CLieuDePoints, CLieuParVariable } from '../../objects/display/loci'
import { CArcDeCercle } from '../../objects/geometry/arcs'
import { CDroiteOm, CMediatrice } from '../../objects/geometry/derivedLines'
import { CBarycentre, CNoeudPondere } from '../../objects/geometry/derivedPoints'
import type { CRepere } from '../../objects/geometry/frame'
import { CDroiteAB } from '../../objects/geometry/lines'
import type { CPt } from '../../objects/geometry/points'
import { construction } from './construction'
import { pixels, running } from './pieces'
import { aFrame, aFunction, aMatrix, aNumber, aPoint } from './sources'

/** A parabola from A to B, which a point on their perpendicular bisector bends. */
export const segmentCurviligne = construction('SegmentCurviligne', [aPoint, aPoint], (b, A, B) => {
  const C = b.onLine(b.add(CMediatrice, { point1: A, point2: B }), 0.2)
  const pointLieGenerateur = b.onLine(b.segment(A, B), 0.5)
  const ends = { origine: A, extremite: B }
  b.add(CMesureAbscisse, { ...ends, pointMesure: pointLieGenerateur, nomCalcul: 't' })
  b.calculation('w', '4*t*(1-t)')
  const weights = [
    [A, '(1-t)*(1-2*t)'],
    [C, 'w'],
    [B, 't*(2*t-1)'],
  ] as const
  const col = weights.map(([point, poids]) => new CNoeudPondere(b.list, point, b.value(poids)))
  const pointATracer = b.add(CBarycentre, { col })
  const curve = b.add(CLieuDePoints, {
    pointATracer,
    pointLieGenerateur,
    nombreDePoints: 100,
    gestionDiscontinuite: false,
  })
  return { C, curve }
})

export const tangente = construction(
  'Tangente',
  [aFunction('f'), aNumber('a'), aFrame],
  (b, fonctionAssociee, _a, rep) => {
    b.add(CDerivee, { nomCalcul: 'd', fonctionAssociee })
    const point = b.at(rep, 'a', 'f(a)')
    const slope = b.calculation('m', 'd(a)')
    return { point, slope, line: b.add(CDroiteOm, { rep, o: point, m: b.value('m') }) }
  },
)

// Curves of functions on an interval. Where an end does not belong to it a small arc of radius r, open
// away from the curve, ends it; where it does, a point.

/**
 * So much before its ends a curve stops, beside the numbers there: at an end itself the function may leap to
 * another value. Where the curve is steep, more would tell it from one that is drawn to the end.
 */
const margin = '10^(-15)'

/** Ends a curve at one end of its interval; `inside` is somewhere else in it. */
function stop(b: Builder, rep: CRepere, end: string, inside: string): CArcDeCercle {
  // From just inside: at the end itself the function may have another value, or none.
  const near = (name: string, part: string) => {
    b.calculation(name, `${end}+(${inside}-(${end}))*${part}`)
    return b.at(rep, name, `f(${name})`)
  }
  const o = pixels(b, near('u', '0.000001'))
  b.coordinates(o, near('v', '0.001'), 'dx', 'dy')
  b.calculation('l', 'sqrt(dx^2+dy^2)')
  b.calculation('cx', '-r*dx/l')
  b.calculation('cy', '-r*dy/l')
  // 140 degrees: a half circle would have no short side.
  return b.add(CArcDeCercle, {
    o: b.at(o, 'cx', 'cy'),
    a: b.at(o, '0.658*cx+0.94*cy', '0.658*cy-0.94*cx'),
    pointFinArc: b.at(o, '0.658*cx-0.94*cy', '0.658*cy+0.94*cx'),
  })
}

const reached = (b: Builder, rep: CRepere, end: string): CPt => b.at(rep, end, `f(${end})`)

function onInterval(b: Builder, rep: CRepere): CLieuParVariable {
  const variableGeneratrice = running(b, 't', 1)
  b.calculation('m', `${margin}*(abs(a)+abs(b))/abs(b-a)`)
  b.calculation('x', 'a+min(max(t,m),1-m)*(b-a)')
  const pointATracer = b.at(rep, 'x', 'f(x)')
  return b.add(CLieuParVariable, { pointATracer, variableGeneratrice, nombreDePoints: 500 })
}

const interval = [aFrame, aFunction('f'), aNumber('a'), aNumber('b'), aNumber('r')] as const

export const courbeSurabCrochetab = construction('CourbeSurabCrochetab', interval, (b, rep) => ({
  curve: onInterval(b, rep),
  start: stop(b, rep, 'a', 'b'),
  end: stop(b, rep, 'b', 'a'),
}))

export const courbeSurabCrochetb = construction('CourbeSurabCrochetb', interval, (b, rep) => ({
  curve: onInterval(b, rep),
  start: reached(b, rep, 'a'),
  end: stop(b, rep, 'b', 'a'),
}))

export const courbeSurabCrocheta = construction('CourbeSurabCrocheta', interval, (b, rep) => ({
  curve: onInterval(b, rep),
  start: stop(b, rep, 'a', 'b'),
  end: reached(b, rep, 'b'),
}))

const ray = [aFrame, aFunction('f'), aNumber('a'), aNumber('r')] as const

/** The curve to one side of a; a point on the whole axis draws it, wherever the window is. */
function beyond(name: string, limited: string, inside: string) {
  return construction(name, ray, (b, rep) => {
    b.add(CUnitexRep, { rep, nomCalcul: 'unit' })
    b.add(COrdonneeOrigineRep, { rep, nomCalcul: 'y0' })
    const axis = b.add(CDroiteAB, { a: b.at(rep, '0', 'y0'), b: b.at(rep, 'unit', 'y0') })
    const pointLieGenerateur = b.onLine(axis, 0)
    b.add(CMesureX, { repereAssocie: rep, pointMesure: pointLieGenerateur, nomCalcul: 'z' })
    b.calculation('m', `${margin}*(abs(a)+unit)`)
    b.calculation('x', limited)
    const pointATracer = b.at(rep, 'x', 'f(x)')
    const curve = b.add(CLieuDePoints, { pointATracer, pointLieGenerateur, nombreDePoints: 500 })
    return { curve, end: stop(b, rep, 'a', inside) }
  })
}

export const courbeSuraInfCrocheta = beyond('CourbeSuraInfCrocheta', 'max(a+m,z)', 'a+unit')
export const courbeSurInfaCrocheta = beyond('CourbeSurInfaCrocheta', 'min(a-m,z)', 'a-unit')

/** The regression line of y in x through the rows of a matrix. */
export const dteReg = construction('DteReg', [aFrame, aMatrix('M')], (b, rep) => {
  const sum = (term: string) => `somme(${term},k,1,n,1)`
  b.calculation('n', 'nbrow(M)')
  b.calculation('p', `${sum('M(k,1)')}/n`)
  b.calculation('q', `${sum('M(k,2)')}/n`)
  b.calculation('slope', `${sum('(M(k,1)-p)*(M(k,2)-q)')}/${sum('(M(k,1)-p)^2')}`)
  return { line: b.add(CDroiteOm, { rep, o: b.at(rep, 'p', 'q'), m: b.value('slope') }) }
})
