/*
 * Gives the marks of right angles, angles and segments their long description when the module is
 * imported.
 */
import {
  CMarqueAngleDroit,
  CMarqueAngleGeometrique,
  CMarqueAngleOriente,
  CMarqueAngleOrienteDirecte,
  CMarqueAngleOrienteIndirecte,
} from '../../objects/display/angleMarks'
import { CMarqueSegment } from '../../objects/geometry/segmentMark'
import { say, T } from '../sentence'
import { extremites, getNom } from './composedNames'
import { infoHist } from './infoHist'

infoHist.for(
  CMarqueAngleDroit,
  o => say`${o} : ${T.chinfo165} ${T.of} ${getNom(o.perp)} ${T.et} ${getNom(o.perp.d)}`,
)

/**
 * `as const` keeps class and key apart in the types; otherwise a row would be a loose array of
 * both, and `T[key]` would lose its check.
 */
const angles = [
  [CMarqueAngleGeometrique, 'chinfo66'],
  [CMarqueAngleOriente, 'chinfo67'],
  [CMarqueAngleOrienteDirecte, 'chinfo68'],
  [CMarqueAngleOrienteIndirecte, 'chinfo69'],
] as const
for (const [type, key] of angles)
  infoHist.for(type, o => say`${o} : ${T[key]} ${T.of} ${o.a}${o.o}${o.b}`)

infoHist.for(CMarqueSegment, o => say`${o} : ${T.MarqueSeg} ${extremites(o.segmentAssocie)}`)
