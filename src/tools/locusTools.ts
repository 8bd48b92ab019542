/*
 * Tools that add loci and graphs of recurrent sequences to the figure. What is repeated is
 * described by a Traced record, and byPoint and byVariable turn such a record, with a class and a
 * toolbar row, into a tool. Both collect the traced object, what drives it and the answers of a
 * form, merge these with the current styles and add the new object before they commit. They differ
 * in order: byPoint asks for the object first and then for a point that drives it, while
 * byVariable settles the variable first and then offers what depends on it.
 */
import {
  complexSequenceGraphForm,
  discreteLocusForm,
  locusForm,
  objectLocusForm,
  sequenceGraphForm,
  variableForm,
} from '../dialogs/curveForms'
import type { Fields, Form } from '../dialogs/form'
import { select } from '../editing/queries'
import { peutGenererLieuObjet } from '../editing/roles'
import { RgbaColor } from '../kernel/base/colors'
import { defaultFillOpacity } from '../kernel/base/constants'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import { CLieuDiscretParPointLie, CLieuDiscretParVariable } from '../objects/display/discreteLoci'
import { CLieuDePoints, CLieuParVariable } from '../objects/display/loci'
import { CGrapheSuiteRec, CGrapheSuiteRecComplexe } from '../objects/display/sequenceGraphs'
import { CLieuObjetParPtLie, CLieuObjetParVariable } from '../objects/geometry/objectLoci'
import { aLinkedPoint, aPoint, aTraceable, type Kind } from './kinds'
import { aFrame, values } from './needs'
import { sequence, type Workshop } from './sequence'
import type { Tool, ToolRow } from './Tool'

const { NPointLie, NSurface } = ObjectNatures
const { NVariable } = CalcNatures

/** What a locus repeats, and the form with the rest. */
interface Traced {
  /**
   * Its mask also selects the candidates in dependants, so it has to cover what may be picked.
   */
  readonly kind: Kind<CElementGraphique>
  readonly hint: TextKey
  /** The field of the locus that holds it. */
  readonly field: string
  readonly form: Form<Fields>
  /**
   * Gets the traced object as well, since the look of a copy can depend on what is copied.
   */
  look(workshop: Workshop, traced: CElementGraphique): object
}

const aCurve: Traced = {
  kind: aPoint,
  hint: 'indLieu1',
  field: 'pointATracer',
  form: locusForm,
  look: ({ styles }) => styles.line(),
}
const dots: Traced = {
  kind: aPoint,
  hint: 'indLieu1',
  field: 'pointATracer',
  form: discreteLocusForm,
  look: ({ styles }) => styles.point(),
}
const copies: Traced = {
  kind: aTraceable,
  hint: 'indLieuObj1',
  field: 'elementAssocie',
  form: objectLocusForm,
  look({ styles }, traced) {
    const couleur = styles.getCouleur()
    // The current colour already carries the chosen opacity; for a surface that is replaced by
    // defaultFillOpacity, while other objects keep it.
    const light = RgbaColor.colorWithOpacity(couleur, defaultFillOpacity)
    return { couleur: traced.estDeNature(NSurface) ? light : couleur }
  },
}

/**
 * Objects that are no surfaces pass at once; a surface needs the consent of peutGenererLieuObjet.
 */
const canBeTraced = (object: CElementGraphique) =>
  !object.estDeNature(NSurface) || peutGenererLieuObjet(object)

/** A locus of what an object passes while a point that it depends on runs along its line. */
function byPoint(row: ToolRow, type: ClassOf<CElementGraphique>, traced: Traced): Tool {
  // Linked points that can drive the object. The search ends at the object's own index, since what
  // it depends on stands before it: for an object at 5, a point at 9 is not looked at.
  const driversOf = (object: CElementGraphique) =>
    select(object.listeProprietaire, {
      kind: NPointLie,
      shown: true,
      upTo: object.index,
    }).filter(point => object.depDe(point))
  return {
    ...row,
    styles: ['point', 'line'],
    once: true,
    async run(run) {
      // An object without a driver is turned down here, so the second pick has at least one point
      // to offer.
      const accepts = (each: CElementGraphique) => canBeTraced(each) && driversOf(each).length > 0
      const object = await run.pick(traced.kind, { hint: traced.hint, accepts })
      const among = driversOf(object)
      const pointLieGenerateur = await run.pick(aLinkedPoint, {
        hint: 'indLieu2',
        among,
        again: [object],
      })
      const entered = await run.ask(traced.form)
      // The computed key puts the object in the field that the class of the locus expects, such as
      // elementAssocie for copies and pointATracer for the others.
      const definition = { ...traced.look(run, object), [traced.field]: object, pointLieGenerateur }
      // The answers of the form are spread last, so they win over a style of the same name.
      await run.addNew(create(type, run.list, { ...definition, ...entered } as object))
      run.commit()
    },
  }
}

/** What can be seen and depends on a variable. */
const dependants = (list: CListeObjets, variable: CElementBase, { kind }: Traced) =>
  select(list, { kind: kind.mask, shown: true }).filter(
    object => canBeTraced(object) && object.depDe(variable),
  )

/** The same while a variable runs from its least to its largest value. */
function byVariable(row: ToolRow, type: ClassOf<CElementGraphique>, traced: Traced): Tool {
  return {
    ...row,
    styles: ['point', 'line'],
    once: true,
    available: values(NVariable),
    async run(run) {
      const { list } = run
      const variables = select(list, { calculation: NVariable })
      // The question is asked only if there is a choice. With one variable chosen stays null and
      // variables[0] is taken; this needs a figure with at least one, which is what available asks
      // for.
      const chosen = variables.length > 1 ? await run.ask(variableForm) : null
      const variableGeneratrice = chosen?.variableGeneratrice ?? variables[0]
      // Computed after the variable is settled, because another variable can have other
      // dependants.
      const among = dependants(list, variableGeneratrice, traced)
      const object = await run.pick(traced.kind, { hint: traced.hint, among })
      const entered = await run.ask(traced.form)
      const definition = {
        ...traced.look(run, object),
        [traced.field]: object,
        variableGeneratrice,
      }
      await run.addNew(create(type, list, { ...definition, ...entered } as object))
      run.commit()
    },
  }
}

/**
 * Each Traced record serves twice, once per driver, so a change to one reaches both of its tools.
 */
export const loci: readonly Tool[] = [
  byPoint({ name: 'LieuParPtLie', id: 32819, level: 1, at: ['Lieux', 1] }, CLieuDePoints, aCurve),
  byVariable(
    { name: 'LieuParVariable', id: 32886, level: 1, at: ['Lieux', 2] },
    CLieuParVariable,
    aCurve,
  ),
  byPoint(
    { name: 'LieuDiscretParPtLie', id: 33004, level: 2, at: ['Lieux', 3] },
    CLieuDiscretParPointLie,
    dots,
  ),
  byVariable(
    { name: 'LieuDiscretParVariable', id: 33005, level: 2, at: ['Lieux', 4] },
    CLieuDiscretParVariable,
    dots,
  ),
  byPoint(
    { name: 'LieuObjetParPtLie', id: 33122, level: 1, at: ['Lieux', 12] },
    CLieuObjetParPtLie,
    copies,
  ),
  byVariable(
    { name: 'LieuObjetParVariable', id: 33124, level: 1, at: ['Lieux', 13] },
    CLieuObjetParVariable,
    copies,
  ),
]

export const grapheSuiteRec = sequence({
  name: 'GrapheSuiteRec',
  id: 32882,
  level: 2,
  at: ['Lieux', 10],
  styles: ['line'],
  once: true,
  // Both conditions have to hold: a frame to draw in and a real recurrent sequence to draw.
  available: app => aFrame(app) && values(CalcNatures.NSuiteRecurrenteReelle)(app),
  pick: [],
  form: sequenceGraphForm,
  make: ({ list, styles }, entered) =>
    create(CGrapheSuiteRec, list, { ...styles.line(), ...entered } as object),
})

export const grapheSuiteRecComp = sequence({
  name: 'GrapheSuiteRecComp',
  id: 33145,
  level: 3,
  at: ['Lieux', 11],
  once: true,
  styles: ['point', 'line'],
  available: app => aFrame(app) && values(CalcNatures.NSuiteRecurrenteComplexe)(app),
  pick: [],
  form: complexSequenceGraphForm,
  make({ list, styles }, entered) {
    // styles.line() brings colour, stroke and name settings but no motif, so the point style is
    // added under that name. The form comes last and can override either.
    const { stylePoint: motif } = styles
    return create(CGrapheSuiteRecComplexe, list, { ...styles.line(), motif, ...entered } as object)
  },
})
