/*
 * Registers with `infoHist` one sentence for each kind of circle and arc, built from the objects
 * that define it. Short descriptions need nothing here, because `info` falls back to `infoHist`.
 * Images end with the words of `complementInfo` for their transformation.
 */
import type { CValeurAngle } from '../../calculation/objects/CValeur'
import { CArcDeCercleImage, CCercleImage } from '../../objects/display/images'
import {
  CArcDeCercle,
  CArcDeCercleDirect,
  CArcDeCercleIndirect,
  CGrandArcDeCercle,
} from '../../objects/geometry/arcs'
import { CCercleOA, CCercleOAB, CCercleOR } from '../../objects/geometry/circles'
import { CArcClone, CCercleClone } from '../../objects/geometry/clones'
import { say, T } from '../sentence'
import { getNom } from './composedNames'
import { infoHist } from './infoHist'
import { complementInfo } from './transformations'

infoHist.for(CCercleOA, o => say`${o} : ${T.chinfo195} ${o.o} ${T.chinfo196} ${o.a}`)
// The two points stand side by side with no space, so points A and B read as AB.
infoHist.for(CCercleOAB, o => say`${o} : ${T.chinfo195} ${o.o} ${T.chinfo197} ${o.a}${o.b}`)
infoHist.for(CCercleOR, o => say`${o} : ${T.chinfo195} ${o.o} ${T.chinfo197} ${o.r}`)
infoHist.for(CCercleClone, o => say`${o} : ${T.CercClone} ${T.of} ${o.cercle}`)
infoHist.for(
  CCercleImage,
  o =>
    say`${o} : ${T.chinfo35} ${getNom(o.antecedent)} ${T.parTrans} ${complementInfo(o.transformation)}`,
)

/** Where an arc ends: at a point, or after an angle, whose words begin with a comma. */
const finArc = ({ pointFinArc: end, angleAuCentre: angle }: CArcDeCercle) =>
  end === null ? say`${T.chinfo205} ${angle as CValeurAngle}` : say` ${T.chinfo204} ${end}`

const arcs = [
  [CArcDeCercle, 'ArcPetit'],
  [CGrandArcDeCercle, 'ArcGrand'],
  [CArcDeCercleDirect, 'ArcDirect'],
  [CArcDeCercleIndirect, 'ArcIndirect'],
] as const
// No space stands before `finArc`, which brings its own separator: a space before an end point, or
// the comma that opens the words for an angle. One added here would be doubled before a point.
for (const [type, key] of arcs)
  infoHist.for(
    type,
    o => say`${o} : ${T[key]} ${T.chinfo202} ${o.o} ${T.chinfo203} ${o.a}${finArc(o)}`,
  )
infoHist.for(CArcClone, o => say`${o} : ${T.ArcClone} ${T.of} ${o.arc}`)
infoHist.for(
  CArcDeCercleImage,
  o => say`${o} : ${T.chinfo37} ${o.antecedent} ${T.parTrans} ${complementInfo(o.transformation)}`,
)
