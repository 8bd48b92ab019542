/*
 * Sets up a real and a complex sequence of three terms, draws each with and without its extra
 * lines, and checks the distance from chosen places to each of the four pictures. A second round
 * swaps in formulas whose third term falls far off the page. The list is positioned again after
 * the swap, since the distances are worked out from the recomputed terms.
 */
import { expect, test } from 'vitest'
import { giveFormula2Calc } from '../../calculation/language/CalcParser'
import { CFonc, CFoncComplexe } from '../../calculation/objects/CCalcul'
import { CSuiteRec, CSuiteRecComplexe } from '../../calculation/objects/sequences'
import { WindowSize } from '../../kernel/base/values'
import { Recipe } from '../../player/figures/Recipe'
import { CRepere } from '../geometry/frame'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from './sequenceGraphs'

test('a graph of a sequence is found along each of its lines', () => {
  const r = new Recipe()
  // One unit is 100 pixels and ordinates go up the page: the pair (x, y) falls on (100 + 100x, 300
  // - 100y).
  const [o, i, j] = [r.point(100, 300), r.point(200, 300), r.point(100, 200)]
  const repereAssocie = r.add(CRepere, { o, i, j })
  const f = r.add(CFonc, { nomCalcul: 'f', chaineCalcul: 'x+1' })
  const g = r.add(CFoncComplexe, { nomCalcul: 'g', chaineCalcul: 'z+1+i', nomsVariables: 'z' })
  const nombreTermes = r.value('3')
  const u = r.add(CSuiteRec, { nomCalcul: 'u', fonctionAssociee: f, nombreTermes })
  const w = r.add(CSuiteRecComplexe, { nomCalcul: 'w', fonctionAssociee: g, nombreTermes })
  // The order fixes how the expected arrays read: bare steps, loose points, steps with lines to
  // the axis, joined points.
  const graphs = [false, true].flatMap(isJoined => [
    r.add(CGrapheSuiteRec, {
      suiteAssociee: u,
      repereAssocie,
      traitsDeRappelSurAbscisses: isJoined,
    }),
    r.add(CGrapheSuiteRecComplexe, { suiteAssociee: w, repereAssocie, pointsRelies: isJoined }),
  ])
  r.list.positionneFull(false, new WindowSize(600, 400))
  const distances = (x: number, y: number) => graphs.map(graph => graph.distancePoint(x, y, true))
  // Below the first step, between the first two terms
  expect(distances(200, 250)).toEqual([50, 50, 0, expect.closeTo(35.36)])
  // Halfway from (100, 300) to (200, 200), the first two complex terms: on their line, but 50 *
  // sqrt(2) from either point.
  expect(distances(150, 250)).toEqual([50, expect.closeTo(70.71), 50, 0])
  // The third term is too far away for the page: no line goes there.
  giveFormula2Calc(r.list, f, '1000*x+1')
  giveFormula2Calc(r.list, g, '1000*z+1+i')
  r.list.positionneFull(false, new WindowSize(600, 400))
  // A line up to the third term would pass through (200, 100) and give 0; the nearest place kept
  // is (200, 200).
  expect(distances(200, 100)).toEqual([100, 100, 100, 100])
})
