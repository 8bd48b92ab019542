/*
 * Makes the tools that add matrices to a figure, and those that use one for a determinant, a
 * fitted line or a cloud of points. The plain tools are rows for `number` or `sequence`, where a
 * form gives the fields of the new object. The others steer the run themselves: two of them
 * collect points into a coordinate matrix through a shared helper, and they commit once, after
 * everything has been added.
 */
import { genereNomPourCalcul } from '../calculation/language/names'
import { CCalcul } from '../calculation/objects/CCalcul'
import { CValeur } from '../calculation/objects/CValeur'
import {
  CCalcMat,
  CMatrice,
  CMatriceAleat,
  CMatriceDecomp,
  CMatriceParForm,
} from '../calculation/objects/matrices'
import { CConstante } from '../calculation/tree/leaves'
import { CFonctionMat, CTermMat } from '../calculation/tree/matrixNodes'
import { CResultatValeur } from '../calculation/tree/references'
import { firstFrame } from '../dialogs/geometryForms'
import {
  cloudForm,
  coordinateMatrixForm,
  determinantForm,
  formulaMatrixForm,
  matrixForm,
  pastedMatrixForm,
  randomMatrixForm,
  tabMat2Col,
} from '../dialogs/matrixForms'
import { factorsForm, matrixCalculationForm } from '../dialogs/numberForms'
import { dteReg } from '../editing/constructions/curves'
import { CalcNatures } from '../kernel/base/kinds'
import { create } from '../kernel/model/record'
import { CPointDansRepere } from '../objects/geometry/derivedPoints'
import type { CRepere } from '../objects/geometry/frame'
import type { CPt } from '../objects/geometry/points'
import { coordinates } from './builtCurves'
import { aPoint } from './kinds'
import { aFrame, answers } from './needs'
import { number } from './numberTools'
import { sequence } from './sequence'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/**
 * The numbers passed below skip 16, 21 and 23, which `matrice`, `matriceCoord` and `det` take in
 * their own `at`.
 */
const further = number('AddCalcul')

export const computedMatrices: readonly Tool[] = [
  further(17, 'CalculMat', 32047, 3, CCalcMat, matrixCalculationForm),
  further(18, 'MatriceAleat', 32048, 3, CMatriceAleat, randomMatrixForm),
  further(19, 'MatriceParForm', 32049, 3, CMatriceParForm, formulaMatrixForm),
  further(20, 'MatriceParTxt', 32051, 3, CMatrice, pastedMatrixForm),
  further(22, 'MatDecomp', 32055, 3, CMatriceDecomp, factorsForm),
]

export const matrice = sequence({
  name: 'Matrice',
  id: 32046,
  level: 3,
  at: ['AddCalcul', 16],
  styles: [],
  once: true,
  pick: [],
  form: matrixForm,
  make: ({ list }, { nomCalcul, tabVal }) => create(CMatrice, list, { nomCalcul, tabVal }),
})

export const det = sequence({
  name: 'Det',
  id: 32050,
  level: 3,
  at: ['AddCalcul', 23],
  styles: [],
  once: true,
  available: answers(determinantForm),
  pick: [],
  form: determinantForm,
  // The determinant is kept as a formula and not as a number: a reference to the matrix, wrapped
  // in the function 'deter', becomes the tree of an ordinary calculation.
  make({ list }, { nomCalcul, matrice }) {
    const of = new CResultatValeur(list, matrice)
    const calcul = new CFonctionMat(list, 'deter', of)
    return create(CCalcul, list, { nomCalcul, calcul })
  },
})

/** Has the user point at some points, and makes a matrix that follows their coordinates. */
async function pickedCoordinates(run: ToolRun, rep: CRepere, nomCalcul: string): Promise<CMatrice> {
  const points: CPt[] = []
  // The arrow runs anew for each pick, so its last argument is false while none or one point is
  // collected and true from two on.
  await run.collect(points, () => run.pickOrStop(aPoint, { hint: 'ClicPts' }, points.length > 1))
  return coordinates(run, rep, points, nomCalcul)
}

export const matriceCoord: Tool = {
  name: 'MatriceCoord',
  id: 32052,
  level: 3,
  at: ['AddCalcul', 21],
  once: true,
  available: aFrame,
  async run(run) {
    const { rep, nomCalcul } = await run.ask(coordinateMatrixForm('MatriceCoord'))
    await pickedCoordinates(run, rep, nomCalcul)
    run.commit([])
  },
}

/** The line that fits some points best; with one frame there is nothing to ask. */
export const dtReg: Tool = {
  name: 'DtReg',
  id: 32054,
  level: 2,
  at: ['Droites', 11],
  styles: ['line'],
  once: true,
  available: aFrame,
  async run(run) {
    const { app, list, styles } = run
    // `available` has already made sure of one frame. With exactly one, it is taken without a
    // question and the matrix gets a generated name with the stem 'mat'; with two or more, the
    // form gives both.
    const { rep, nomCalcul } =
      app.holdings.values(CalcNatures.NRepere) > 1
        ? await run.ask(coordinateMatrixForm('DtReg'))
        : { rep: firstFrame({ list, object: null }), nomCalcul: genereNomPourCalcul(list, 'mat') }
    const matrix = await pickedCoordinates(run, rep, nomCalcul)
    const { line } = run.apply(dteReg, rep, matrix)
    run.change(line, styles.line())
    run.tellAbsent(line)
    run.commit([])
  },
}

/** A point for each row of a matrix; it moves when the matrix changes. */
export const nuagePt: Tool = {
  name: 'NuagePt',
  id: 32053,
  level: 2,
  at: ['Divers', 11],
  styles: ['point'],
  once: true,
  // Columns 1 and 2 are read below, so a frame alone is not enough: `tabMat2Col` must find a
  // matrix too.
  available: app => aFrame(app) && tabMat2Col(app.listePr).length > 0,
  async run(run) {
    const { list, styles } = run
    const { matrice, rep } = await run.ask(cloudForm)
    // Rows and columns count from 1. For example, `term(3, 2)` is a value that refers to row 3,
    // column 2 of the matrix, and serves as the ordinate of the third point.
    const term = (row: number, column: number) => {
      const [i, j] = [row, column].map(n => new CConstante(list, n))
      return new CValeur(list, new CTermMat(list, i, j, matrice))
    }
    const worth = matrice.rendValeurMat()
    // The cast takes for granted that the chosen matrix has a value that is not a bare number.
    // Only the row count is read from it, so the number of points is settled here, while their
    // coordinates stay tied to the matrix.
    const { rows } = worth as Exclude<typeof worth, number>
    for (let row = 1; row <= rows; row++)
      run.add(
        create(CPointDansRepere, list, {
          ...styles.point(),
          rep,
          abs: term(row, 1),
          ord: term(row, 2),
        }),
      )
    run.commit([])
  },
}
