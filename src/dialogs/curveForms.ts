import { getNom } from '../editing/describe/composedNames'
import { select } from '../editing/queries'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import { type About, checkbox, choice, constant, type Field, formula, lastBefore } from './fields'
import { form } from './form'
import { frame } from './geometryForms'

const nombreDePoints = constant('NbPts', { min: 4, max: 5000, start: 200 })

export const locusForm = form({
  title: 'LieuPt',
  fields: {
    nombreDePoints,
    fermeOuNon: checkbox('LieuFerme'),
    gestionDiscontinuite: checkbox('courbeDlg9'),
  },
})

export const discreteLocusForm = form({ title: 'LieuPtDis', fields: { nombreDePoints } })

export const objectLocusForm = form({
  title: 'LieuObj',
  fields: {
    nombreTraces: formula('lieuObjetDlg1', {
      start: '40',
      check: n => (Number.isInteger(n) && n >= 2 && n <= 100_000 ? null : 'Incorrect'),
    }),
  },
})

const before = (about: About, calculation: NatureMask) =>
  select(about.list, { calculation, upTo: lastBefore(about) }).map(
    (each: CElementBase) => [each, getNom(each)] as const,
  )

const suiteAssociee = (kind: NatureMask): Field<CElementBase> =>
  choice('graphesrDlg3', about => before(about, kind))

export const sequenceGraphForm = form({
  title: 'GrapheSuiteRec',
  fields: {
    suiteAssociee: suiteAssociee(CalcNatures.NSuiteRecurrenteReelle),
    repereAssocie: frame,
    traitsDeRappelSurAbscisses: checkbox('graphesrDlg1', true),
  },
})

export const complexSequenceGraphForm = form({
  title: 'GrapheSuiteRecComp',
  fields: {
    suiteAssociee: suiteAssociee(CalcNatures.NSuiteRecurrenteComplexe),
    repereAssocie: frame,
    pointsRelies: checkbox('graphesrDlg2', true),
  },
})

/** The variable that drives a locus. */
export const variableForm = form({
  title: 'ChoixValeur',
  fields: {
    variableGeneratrice: choice('Variable', about => before(about, CalcNatures.NVariable)),
  },
})
