import { genereNomPourCalcul } from '../calculation/language/names'
import type { CFonc } from '../calculation/objects/CCalcul'
import type { CValDyn } from '../calculation/objects/CValDyn'
import { CValeur } from '../calculation/objects/CValeur'
import { CMatrice } from '../calculation/objects/matrices'
import { CMesureX, CMesureY } from '../calculation/objects/measures'
import { CResultatValeur } from '../calculation/tree/references'
import { ajouteCourbe, type CurveOptions } from '../editing/curves'
import { genereNomPourPointOuDroite } from '../kernel/model/listNames'
import { create } from '../kernel/model/record'
import type { CLieuDePoints } from '../objects/display/loci'
import type { CRepere } from '../objects/geometry/frame'
import type { CPt } from '../objects/geometry/points'
import type { ToolRun } from './ToolRun'

/** The colour and line of what a construction has made. */
export const stroke = ({ styles }: ToolRun) => ({
  couleur: styles.getCouleur(),
  style: styles.getStyleTrait(),
})

type Chosen = Omit<CurveOptions, 'noms' | 'couleur' | 'style' | 'tailleNom'>

/** The curve of a function, driven by a point of the axis. */
export function buildCurve(
  run: ToolRun,
  frame: CRepere,
  fonction: CFonc,
  chosen: Chosen,
): CLieuDePoints {
  const { list, styles } = run
  const noms = [
    genereNomPourPointOuDroite(list, 'x'),
    genereNomPourCalcul(list, 'x', true),
    genereNomPourCalcul(list, 'y', true),
  ] as const
  const options = { ...stroke(run), ...chosen, noms, tailleNom: styles.tailleNom }
  return run.build(b => ajouteCourbe(b, frame, fonction, options))
}

/** The same, if it can be seen or the user wants it all the same. */
export const drawCurve = (...given: Parameters<typeof buildCurve>): Promise<void> =>
  given[0].confirmUnseen(buildCurve(...given), 'Lieuhf')

/** A matrix whose terms are values of the figure. */
export function matrixOf(
  run: ToolRun,
  nomCalcul: string,
  rows: readonly (readonly CValDyn[])[],
): CMatrice {
  const { list } = run
  const term = (value: CValDyn) => new CValeur(list, new CResultatValeur(list, value))
  return run.add(create(CMatrice, list, { nomCalcul, tabVal: rows.map(row => row.map(term)) }))
}

const axes = [
  [CMesureX, 'mesx'],
  [CMesureY, 'mesy'],
] as const

/** A matrix that follows the coordinates of some points, one in each row. */
export function coordinates(
  run: ToolRun,
  repereAssocie: CRepere,
  points: readonly CPt[],
  name: string,
): CMatrice {
  const { list } = run
  const rows = points.map(pointMesure => {
    if (pointMesure.nom === '')
      run.change(pointMesure, { nom: genereNomPourPointOuDroite(list, 'M', true), nomMasque: true })
    return axes.map(([type, stem]) => {
      const nomCalcul = genereNomPourCalcul(list, stem, true)
      return run.add(create(type, list, { nomCalcul, repereAssocie, pointMesure }))
    })
  })
  return matrixOf(run, name, rows)
}
