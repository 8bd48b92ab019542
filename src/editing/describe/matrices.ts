/*
 * Tells of matrices: short texts give the kind, long ones add size, origin and the values row by
 * row. The long text starts from the short one through `info(o)`, so a change of wording there
 * shows in both.
 */
import type { Matrix } from 'ml-matrix'
import {
  CCalcMat,
  CMatrice,
  CMatriceAleat,
  CMatriceDecomp,
  CMatriceParForm,
} from '../../calculation/objects/matrices'
import { say, T } from '../sentence'
import { formule } from './calculations'
import { decimal, ifExists, info, infoHist, lines } from './infoHist'

/**
 * Three spaces part the columns: [['1', '2'], ['3', '4']] gives "1   2" and "3   4".
 */
const rows = (cells: readonly (readonly string[])[]) => lines(...cells.map(row => row.join('   ')))

/** The values row by row. */
const values = (matrix: Matrix, format: (x: number) => string = String) =>
  rows(matrix.to2DArray().map(row => row.map(format)))

// The number of columns is that of the first row, so `tabVal` must have one.
info.for(CMatrice, o => say`${o} : ${T.Matrice} ${o.tabVal.length}x${o.tabVal[0].length}`)
// `ifExists` gets its text ready made, so `tabVal` and `mat` are read before it decides anything.
infoHist.for(CMatrice, o =>
  lines(
    info(o),
    ifExists(
      o,
      lines(
        rows(o.tabVal.map(row => row.map(term => term.chaineInfo()))),
        say`${T.Valeur} :`,
        values(o.mat, decimal),
      ),
    ),
  ),
)
info.for(CMatriceAleat, o => say`${o} : ${T.MatriceAleat}`)
infoHist.for(CMatriceAleat, o =>
  lines(
    say`${info(o)} ${o.lignes}x${o.colonnes}`,
    say`${T.MatAleatComp} ${o.min} ${T.et} ${o.max}`,
    ifExists(o, values(o.mat)),
  ),
)
info.for(CMatriceDecomp, o => say`${o} : ${T.MatDecomp}`)
infoHist.for(CMatriceDecomp, o =>
  lines(say`${info(o)} ${T.of} ${o.nb}`, ifExists(o, values(o.mat))),
)
info.for(CMatriceParForm, o => say`${o} : ${T.MatriceParForm}`)
infoHist.for(CMatriceParForm, o =>
  lines(
    say`${info(o)} ${o.nbrow}x${o.nbcol}`,
    say`${T.Formule} : ${formule(o)}`,
    ifExists(o, values(o.mat, decimal)),
  ),
)

/** Signs stand in a column of their own. */
const aligned = (x: number) => (x < 0 ? '' : '  ') + decimal(x)

// A result that is a plain number is told as a 1x1 matrix.
infoHist.for(CCalcMat, o => {
  const { resultat } = o
  const result =
    typeof resultat === 'number'
      ? lines(say`${T.Matrice} 1x1`, decimal(resultat))
      : lines(say`${T.Matrice} ${resultat.rows}x${resultat.columns}`, values(resultat, aligned))
  return lines(info(o), T.CalculMat, ifExists(o, result))
})
