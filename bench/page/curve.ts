/*
 * Times the redrawing of a 5,000-point curve when its factor changes, against a polyline written
 * by hand. Each side builds its picture once and hands back a function that does one move.
 * `inTurns` calls these in turn with the same move numbers, and both take the factor and the
 * number of samples from the constants below, so they are compared on equal work.
 */
import { CFonc } from '../../src/calculation/objects/CCalcul'
import { CVariableBornee } from '../../src/calculation/objects/CVariableBornee'
import { CMesureX } from '../../src/calculation/objects/measures'
import { createSvgElement } from '../../src/kernel/base/dom'
import { setBaseTexts } from '../../src/kernel/base/texts'
import { WindowSize } from '../../src/kernel/base/values'
import { afficheTout, updateDependants } from '../../src/kernel/model/listDisplay'
import { CLieuDePoints } from '../../src/objects/display/loci'
import { CPointDansRepere } from '../../src/objects/geometry/derivedPoints'
import type { CRepere } from '../../src/objects/geometry/frame'
import { CDroiteAB } from '../../src/objects/geometry/lines'
import { frameFigures } from '../../src/player/figures/frames'
import fr from '../../src/texts/base/fr'
import { inTurns } from './inTurns'

const samples = 5000
/**
 * Runs from 1 to 1.96 in steps of 0.01 and starts again: move 96 gives 1.96, move 97 gives 1. Two
 * moves in a row thus never share a factor, and it stays within the variable's bounds of 0 and 3.
 */
const factor = (move: number) => 1 + (move % 97) / 100

/** The curve of a function with a factor that changes. */
async function figure(): Promise<(move: number) => Promise<unknown>> {
  setBaseTexts(fr)
  const r = frameFigures.orthonormal('radian', {})
  const repereAssocie = r.list.getByTag('rep') as CRepere
  const axis = r.list.col.find(object => object instanceof CDroiteAB) as CDroiteAB
  const bounds = { valeur: 1, valeurMini: 0, valeurMaxi: 3, valeurPas: 0.01 }
  const a = r.add(CVariableBornee, { ...bounds, nomCalcul: 'a' })
  // The formula uses `a` by name, and `f(x1)` below uses both `f` and `x1`, so each is added
  // before what refers to it.
  r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'a*sin(x)+x/3' })
  const x = r.onLine(axis, 2)
  r.add(CMesureX, { nomCalcul: 'x1', pointMesure: x, repereAssocie })
  const pointATracer = r.add(CPointDansRepere, {
    rep: repereAssocie,
    abs: r.value('x1'),
    ord: r.value('f(x1)'),
  })
  r.add(CLieuDePoints, { pointATracer, pointLieGenerateur: x, nombreDePoints: samples })

  const svg = createSvgElement('svg', { id: 'fig', width: 900, height: 600 })
  document.body.append(svg)
  Object.assign(r.doc, { svg, idDoc: 'fig', dimf: new WindowSize(900, 600) })
  r.list.positionne(false, r.doc.dimf)
  // Awaited here so that the first display is not counted in the timed moves.
  await afficheTout(r.list)
  return move => {
    a.donneValeur(factor(move))
    // Positions first, display second: `updateDependants` shows what was just computed. Its
    // promise is returned so that the timing includes it.
    r.list.positionneDependantsDe(false, r.doc.dimf, a)
    return updateDependants(r.list, a)
  }
}

/** The same places, computed and written by the shortest code that does it. */
function byHand(): (move: number) => Promise<unknown> {
  const svg = createSvgElement('svg', { width: 900, height: 600 })
  const curve = createSvgElement('polyline', { fill: 'none', stroke: 'black' })
  svg.append(curve)
  document.body.append(svg)
  return async move => {
    const a = factor(move)
    const points: string[] = []
    for (let k = 0; k < samples; k++) {
      // Dividing by `samples - 1` puts the last point exactly at 900.
      const x = (900 * k) / (samples - 1)
      // The origin is at (300, 250) and a unit is 40 pixels, so x = 900 is abscissa 15. The
      // ordinate is subtracted because y grows downwards in SVG.
      const abscissa = (x - 300) / 40
      const y = 250 - 40 * (a * Math.sin(abscissa) + abscissa / 3)
      points.push(`${x.toFixed(3)},${y.toFixed(3)}`)
    }
    curve.setAttribute('points', points.join(' '))
  }
}

export default () => inTurns(figure, byHand)
