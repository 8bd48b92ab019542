/*
 * Builds the forms asking for the settings of loci, sequence graphs and a driving variable. Most
 * are fixed descriptions made once on loading, whose field builders get the figure later. The one
 * for a repeated text is made per object, because its fields depend on that text and on how the
 * locus came about.
 */
import { CalcNatures } from '../kernel/base/kinds'
import type { CLieuObjetAncetre } from '../objects/geometry/objectLoci'
import { anchor, fontSize, frameAndBackground, textAngle } from './anchorFields'
import { between, checkbox, constant, formula } from './fields'
import { type Fields, form } from './form'
import { frame } from './geometryForms'
import { pick } from './pickers'

/**
 * Shared by both point loci. Whole by default, from 4 to 5000 inclusive; an expression such as
 * 2*100 is stored as 200, and names are refused.
 */
const nombreDePoints = constant('NbPts', { min: 4, max: 5000, start: 200 })

export const locusForm = form({
  title: 'LieuPt',
  fields: {
    nombreDePoints,
    fermeOuNon: checkbox('LieuFerme'),
    gestionDiscontinuite: checkbox('courbeDlg9', true),
  },
})

export const discreteLocusForm = form({ title: 'LieuPtDis', fields: { nombreDePoints } })

/**
 * Unlike the number of points, this is a formula, so it can name earlier calculations of the
 * figure.
 */
export const objectLocusForm = form({
  title: 'LieuObj',
  fields: {
    nombreTraces: formula('lieuObjetDlg1', {
      start: '40',
      check: between(2, 100_000),
    }),
  },
})

/** The same for one that repeats a text, with how the text stands; a construction gives their number. */
export const textLocusForm = ({ estElementFinal, elementAssocie }: CLieuObjetAncetre) => {
  const { impProto } = elementAssocie
  const setting = {
    alignementHorizontal: anchor({ keepsOffset: impProto !== null }),
    taillePolice: fontSize(),
    ...frameAndBackground,
    angText: textAngle,
  }
  // These values belong to the repeated text, not to the locus, so each field names the property
  // that leads there.
  const ofText = Object.entries(setting).map(([name, field]) => [
    name,
    { ...field, of: 'elementAssocie' },
  ])
  return form<Fields>({
    title: 'LieuObj',
    fields: { ...(estElementFinal ? {} : objectLocusForm.fields), ...Object.fromEntries(ofText) },
  })
}

export const sequenceGraphForm = form({
  title: 'GrapheSuiteRec',
  fields: {
    suiteAssociee: pick('graphesrDlg3', CalcNatures.NSuiteRecurrenteReelle),
    repereAssocie: frame,
    traitsDeRappelSurAbscisses: checkbox('graphesrDlg1', true),
  },
})

export const complexSequenceGraphForm = form({
  title: 'GrapheSuiteRecComp',
  fields: {
    suiteAssociee: pick('graphesrDlg3', CalcNatures.NSuiteRecurrenteComplexe),
    repereAssocie: frame,
    pointsRelies: checkbox('graphesrDlg2', true),
  },
})

/** The variable that drives a locus. */
export const variableForm = form({
  title: 'ChoixValeur',
  fields: {
    variableGeneratrice: pick('Variable', CalcNatures.NVariable),
  },
})
