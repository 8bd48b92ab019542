/*
 * Holds the pictures for calculations, functions, matrices, tests and values of a frame as plain
 * strings on the grid of 24. Each entry sorts its strokes by role, and `icon` takes the points out
 * of a string before the rest becomes a path. Letters and arrows are turned into path text by
 * `write` and `arrow` once, when the module loads, and joined to the strokes written by hand. The
 * strings that several icons share stand first, so that related icons keep the same ground and
 * differ only in their sign.
 */
import { write } from './letters'
import { arrow } from './pen'

/**
 * Two brackets, each beginning with its own `M`, so other strokes can be joined before or after
 * without a line between them. With half a stroke added they reach from 2.125 to 21.875, inside
 * the grid.
 */
const matrix = 'M6 3H3V21H6M18 3H21V21H18'
/**
 * Points only: `●8.5 8.5 1.6` becomes a circle at 8.5, 8.5 with radius 1.6. Nothing is left for a
 * path once the points are taken out, so `icon` adds none.
 */
const cells = '●8.5 8.5 1.6●15.5 8.5 1.6●8.5 15.5 1.6●15.5 15.5 1.6'
/** A matrix with room for a sign at its lower right. */
const small = { given: 'M5 3H2.5V14H5M13 3H15.5V14H13•7 6.5 1.2•11 6.5 1.2•7 10.5 1.2•11 10.5 1.2' }
/** A sequence by the name of its terms. */
const term = (letter: string, y: number) => write(letter, 9, y, 15) + write('n', 17.5, y + 3, 7)
/** Axes of a frame, seen in the window. */
const cross = 'M2 12H22M12 2V22'
/** Complex numbers have a plane, not a line. */
const plane = 'M2 2V22H22'

/**
 * The keys are the names that `icon` accepts, and they share one object with the other families: a
 * key used again in a family spread later would replace the picture here. Where a point has no
 * radius, a letter has to follow it, not a number. In `SolutionEq` the point `●8 9` is followed by
 * the path of "=0" and gets the usual 3.2; a third number there would be read as its radius.
 */
export const calculations = {
  Curseur: { given: 'M2 12H22M2 8V16M22 8V16', made: '●9 12 4.5' },
  Calcul: { made: write('2+3', 12, 17, 10) },
  Fonc: { made: write('f(x)', 12, 17, 10) },
  Variable: {
    given: 'M8.5 6L12 2.5L15.5 6M8.5 18L12 21.5L15.5 18',
    made: write('x', 12, 15.5, 10.5),
  },
  Repere: { made: arrow(7, 22, 7, 2) + arrow(2, 17, 22, 17) },
  SolutionEq: { given: 'M2 9H22M2.5 20C4 12 8 6 18 2', made: `●8 9${write('=0', 15.5, 21.5, 9)}` },
  Max: { given: 'M3 21C6 2 18 2 21 21', made: '●12 6.8' },
  Min: { given: 'M3 3C6 22 18 22 21 3', made: '●12 17.2' },
  Derivee: { made: write('f′', 12, 19, 14) },
  SuiteRec: { made: term('u', 17) },
  CalculComp: { made: write('a+i', 12, 17, 10) },
  FoncComp: { given: plane, made: write('f(z)', 13.2, 15, 8) },
  SuiteRecComplexe: { made: term('z', 17) },
  RenommerCalcul: {
    given: write('a', 4, 17, 10),
    made: `${write('b', 20, 17, 10)}${arrow(9, 13.5, 15.5, 13.5, 4)}`,
  },
  TestExistence: { given: write('?', 18, 19, 13), made: write('∃', 7, 19, 13) },
  Fonc2Var: { made: write('f', 12, 11, 9) + write('(x,y)', 12, 21, 7) },
  Fonc3Var: { made: write('f', 12, 11, 9) + write('(x...)', 12, 21, 7) },
  FoncComp2Var: { given: plane, made: write('f', 13, 10, 8.5) + write('z,t', 13.5, 18.5, 8) },
  FoncComp3Var: { given: plane, made: write('f', 13, 10, 8.5) + write('z...', 13.5, 18.5, 8) },
  SuiteRec2: { given: write('2', 18, 19, 13), made: write('u', 7, 19, 15) },
  SuiteRec3: { given: write('3', 18, 19, 13), made: write('u', 7, 19, 15) },
  SuiteRecComplexe2: { given: write('2', 18, 19, 13), made: write('z', 7, 19, 15) },
  SuiteRecComplexe3: { given: write('3', 18, 19, 13), made: write('z', 7, 19, 15) },
  PartieReelle: { made: write('Re', 12, 17, 11) },
  PartieImaginaire: { made: write('Im', 12, 17, 11) },
  Module: { given: 'M4 3V21M20 3V21', made: write('z', 12, 18, 14) },
  Argument: { made: write('arg', 12, 16, 10) },
  DeriveePart: { given: 'M4 12H20', made: write('∂f', 12, 9, 7) + write('∂x', 12, 22, 7) },
  Matrice: { given: matrix, made: cells },
  CalculMat: { ...small, made: 'M18 13.5V22M13.7 17.8H22.2' },
  MatriceAleat: { ...small, made: 'M13 13H22V22H13Z●17.5 17.5 1.6' },
  MatriceParForm: { ...small, made: write('f', 19, 22, 12) },
  MatriceParTxt: { ...small, made: 'M10 17.5H22M10 21.5H18' },
  MatriceCoord: { ...small, made: write('xy', 17, 20, 7) },
  MatDecomp: { given: matrix, made: write('2', 9.5, 18, 11) + write('3', 15.5, 11, 5) },
  Det: { given: 'M4 3V21M20 3V21', made: cells },
  Integ: {
    tint: 'M9.5 20V9C13 3 17 12 21.5 7V20Z',
    given: 'M9.5 9C13 3 17 12 21.5 7',
    made: write('∫', 4.5, 18, 15),
  },
  TestEq: { given: write('?', 18.5, 19, 13), made: write('=', 7, 19, 14) },
  TestFact: { given: write('?', 18.5, 19, 13), made: write('()', 6.5, 19, 13) },
  TestEqNatOp: {
    given: write('?', 18.5, 19, 13),
    made: write('+', 6, 14, 11) + write('×', 6, 23, 11),
  },
  TestDepVar: { given: write('?', 18.5, 19, 13), made: write('x', 6.5, 19, 14) },
  SomInd: { given: write('i', 18, 20, 7), made: write('Σ', 9, 20, 16) },
  ProdInd: { given: write('i', 20, 20, 7), made: write('Π', 9, 20, 16) },
  AbsOrRep: { given: 'M7 2V22', made: `M2 17H22●7 17${write('x', 16.5, 12, 13)}` },
  OrdOrRep: { given: 'M2 17H22', made: `M7 2V22●7 17${write('y', 16.5, 11, 12)}` },
  UnitexRep: { given: 'M5 2V22M2 18H22', made: `M5 18H18M18 14.5V21.5${write('1', 12, 13, 10)}` },
  UniteyRep: { given: 'M6 2V22M2 19H22', made: `M6 19V6M2.5 6H9.5${write('1', 15.5, 16, 10)}` },
  AbsMinRep: { given: cross, made: `M2.5 5V19${arrow(12, 12, 4, 12)}` },
  AbsMaxRep: { given: cross, made: `M21.5 5V19${arrow(12, 12, 20, 12)}` },
  OrdMinRep: { given: cross, made: `M5 21.5H19${arrow(12, 12, 12, 20)}` },
  OrdMaxRep: { given: cross, made: `M5 2.5H19${arrow(12, 12, 12, 4)}` },
}
