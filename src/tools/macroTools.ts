/*
 * Tools that put buttons for actions into the figure, change the objects of existing buttons, or
 * run an animation at once. A row of the table goes through button, which asks for a place and a
 * form, sketches the button, lets the row's more function have objects designated, and then adds
 * the finished macro. The functions given as more return just the fields they collected, and those
 * given as available tell whether the figure has what the action needs. The pace in app is shared:
 * a form with animation settings stores it, and later forms and the direct animation start from
 * it.
 */
import type { CVariableBornee } from '../calculation/objects/CVariableBornee'
import type { Fields, Form } from '../dialogs/form'
import {
  hideSameForm,
  macroChoiceForm,
  type Pace,
  paceOf,
  pointAnimationForm,
  pointTraceForm,
  showSameForm,
  variableAnimationForm,
  variableTraceForm,
} from '../dialogs/macroForms'
import { modification } from '../dialogs/modification'
import { antecedentsOf } from '../editing/antecedents'
import { nommePourUnTemps } from '../editing/names'
import { select } from '../editing/queries'
import { listeMacrosAvecListeModif } from '../editing/roles'
import { whyUnsolvable } from '../editing/solution'
import type { KvxApp } from '../editor/KvxApp'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import type { TextKey } from '../kernel/base/texts'
import type { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { ClassOf } from '../kernel/model/COb'
import { create, type Definition } from '../kernel/model/record'
import type { CPointLie } from '../objects/geometry/linkedPoints'
import {
  CMacroAnimAvecTraceParVar,
  CMacroAnimationAvecTrace,
  CMacroAnimationParVar,
  CMacroAnimationPointLie,
} from '../objects/macros/animations'
import { CMacroTraceAuto, CMacroTraceAutoParVariable } from '../objects/macros/autoTraces'
import type { CMacro } from '../objects/macros/CMacro'
import {
  CMacroConstructionIterative,
  CMacroConstructionRecursive,
} from '../objects/macros/constructionMacros'
import { CMacroBoucleAvecAnimation, CMacroBoucleAvecTrace } from '../objects/macros/loops'
import { CMacroJouantSon, CMacroPause, CMacroSuiteMacros } from '../objects/macros/sequence'
import {
  CMacroAffichantTout,
  CMacroApparition,
  CMacroClignotement,
  CMacroDisparition,
  CMacroModeTraceActivation,
  CMacroModeTraceDesactivation,
} from '../objects/macros/showMacros'
import {
  CMacroAffectationPointLie,
  CMacroAffectationValeurVariable,
  CMacroDecrementationVariable,
  CMacroIncrementationVariable,
  CMacroModificationVariable,
} from '../objects/macros/valueMacros'
import { sourcesFor } from './constructionSources'
import { placeOf } from './displayTools'
import { aLinkedPoint, anObject, type Kind } from './kinds'
import type { ListOptions } from './ListChoice'
import { shown, values } from './needs'
import type { LevelOfUse, Tool, ToolName } from './Tool'
import type { ToolRun } from './ToolRun'

/**
 * Without a form, the dialog is derived from type; without more, the answers of the dialog
 * complete the definition.
 */
interface MacroRow<M extends CMacro> {
  readonly name: ToolName
  readonly id: number
  readonly level: LevelOfUse
  readonly type: ClassOf<M>
  /** Where it asks for something else than whoever changes the button is asked. */
  readonly form?: Form<Fields> | ((pace: Pace) => Form<Fields>)
  available?(app: KvxApp): boolean
  /** What is designated after the dialog. */
  more?(run: ToolRun, entered: Definition<M>): Promise<Definition<M>>
}

/** A button of the figure: its place, its form, and what it acts on. */
function button<M extends CMacro>(row: MacroRow<M>): Omit<Tool, 'at'> {
  // The place in the toolbar is missing from the result, as the signature says; macroTools adds it
  // from the order of the rows.
  const { name, id, level, type, form, available, more } = row
  return {
    name,
    id,
    level,
    available,
    once: true,
    styles: ['display'],
    async run(run) {
      const { app, list, styles } = run
      const place = await placeOf(run, false, 'indEndroitAff')
      // A form given as a function is called on each run, so it opens with the pace entered last
      // and not with the one from when the table was built.
      const fields = typeof form === 'function' ? form(app.pace) : form
      // Without a form of its own the row uses the modification dialog of a blank macro of its
      // class, so creating and changing ask for the same things.
      const asked = fields ?? (modification(new type(list)) as Form<Fields>)
      const entered = (await run.ask(asked)) as Definition<M>
      // The presence of animationCyclique marks a form that asks for a pace; answers without it
      // leave the stored pace alone.
      if ('animationCyclique' in entered) app.pace = paceOf(entered as Partial<M> & Pace)
      const label = { ...entered, couleur: styles.getCouleur(), ...place }
      // The sketch has the label and place of the button but a class that works without associated
      // objects, since the real macro may still lack what more is about to collect.
      run.sketch(create(CMacroAffichantTout, list, label))
      // What more returns wins over the label. For a row without it, undefined is spread, which
      // adds nothing.
      const definition = { ...label, ...(await more?.(run, entered)) }
      await run.addNew(create(type, list, definition))
      run.commit()
    },
  }
}

// What buttons act on

/** Any objects, hidden ones too: those are what a button is to show. */
const objects = (hint: TextKey) => async (run: ToolRun) => ({
  listeAssociee: await run.choose(anObject, { hint, evenMasked: true, accepts: run.isOwn }),
})

/** The same for a button that can ask for what it shows. */
async function objectsToShow(run: ToolRun, entered: Definition<CMacroApparition>) {
  // The macro does not exist yet, so the answers of the dialog stand in for it when whyUnsolvable
  // reads its fields.
  const button = entered as unknown as CMacroApparition
  const listeAssociee = await run.choose(anObject, {
    hint: 'indMacApp',
    evenMasked: true,
    accepts: run.isOwn,
    refuses: object => whyUnsolvable(button, object),
  })
  return { listeAssociee }
}

/** What can leave traces. */
const aTraceable: Kind<CElementGraphique> = { mask: ObjectNatures.NTtObjPourLieu }

/** What leaves traces when something moves. */
async function tracesOf(run: ToolRun, moving: CElementBase) {
  // Gathered once before the choice, so that each test in accepts is a mere lookup in the set.
  const followers = new Set(run.list.dependantsDe(moving))
  const accepts = (object: CElementBase) => followers.has(object)
  const options = { hint: 'indAnimTr', accepts, again: [moving] } as const
  return { listeAssociee: await run.choose(aTraceable, options) }
}

/**
 * The variable comes from the dialog, which has been answered before more is called; the cast
 * relies on that, as the type lets it be absent.
 */
const tracesOfVariable = (
  run: ToolRun,
  { variableAssociee }: { readonly variableAssociee?: CVariableBornee },
) => tracesOf(run, variableAssociee as CVariableBornee)

/**
 * With pinned false only points that can move are given; left out, fixed ones are included, as
 * taking over a place or sharing a carrier does not need them to run.
 */
const pointsOf = ({ listePr }: KvxApp, pinned?: boolean) =>
  select(listePr, { kind: aLinkedPoint.mask, shown: true, existing: true, pinned })

/** A linked point that can go along its object. */
export const movingPoint = (run: ToolRun, hint: TextKey) =>
  run.pick(aLinkedPoint, { hint, among: pointsOf(run.app, false) })

async function pointWithTraces(run: ToolRun, hint: TextKey) {
  // The point has to be known first, because only its dependants are offered for the traces.
  const pointLieAssocie = await movingPoint(run, hint)
  return { pointLieAssocie, ...(await tracesOf(run, pointLieAssocie)) }
}

/** The other points on the object of a linked point. */
function companions(app: KvxApp, point: CPointLie): readonly CPointLie[] {
  // The first antecedent of a linked point is taken for the object that carries it, and carriers
  // are compared by identity. With P and Q on one circle and R on a line, P has the single
  // companion Q.
  const [carrier] = antecedentsOf(point)
  return pointsOf(app).filter(other => other !== point && antecedentsOf(other)[0] === carrier)
}

/** A point, and another one on the same object whose place it is to take. */
async function twoOnOneObject(run: ToolRun): Promise<Definition<CMacroAffectationPointLie>> {
  // A fixed point is offered only if it is the user's own, since this is the point that will be
  // moved.
  const point = await run.pick(aLinkedPoint, {
    hint: 'indMacAffPtLie1',
    among: pointsOf(run.app).filter(each => !each.fixed || run.isOwn(each)),
  })
  const among = companions(run.app, point)
  // A point alone on its object has no place to take over. The user is warned, the mark is removed
  // and the choice starts again, so the tool does not end here.
  if (among.length === 0) {
    await run.warn('ErrMAfPtLie')
    run.unmark(point)
    return twoOnOneObject(run)
  }
  const pointLieAssocie = await run.pick(aLinkedPoint, { hint: 'indMacAffPtLie2', among })
  // The first pick is the point that moves, the second the one that gives the place; swapping them
  // would reverse the action.
  return { pointLieAPositionner: point, pointLieAssocie }
}

// What the figure must have

const aVariable = values(CalcNatures.NVariable)
const aMovingPoint = (app: KvxApp) => pointsOf(app, false).length > 0
/** Two linked points on one object. */
const companionship = (app: KvxApp) => {
  // If two points share a carrier, the set is smaller than the list: carriers A, A, B give 2 < 3,
  // so true, while A, B give 2 < 2, so false. No points at all give 0 < 0, also false.
  const carriers = pointsOf(app).map(point => antecedentsOf(point)[0])
  return new Set(carriers).size < carriers.length
}
const aConstruction = ({ doc }: KvxApp) => doc.tablePrototypes.length > 0
const aMacro = shown({ mask: ObjectNatures.NMacro })
/**
 * Curried so that a row can state how long the list of a macro must be: by default one object, and
 * two for taking objects away.
 */
const aMacroWithObjects =
  (least = 1) =>
  (app: KvxApp) =>
    listeMacrosAvecListeModif(app.listePr, least).some(macro => app.isOwn(macro))

/**
 * The order of the rows is their order in the toolbar, so a row put in the middle shifts all those
 * after it by one. Several rows can share a class and differ by form: MacApp has its objects
 * designated, MacAppParAut leaves that to showSameForm.
 */
const buttons = [
  button({ name: 'MacApp', id: 32944, level: 1, type: CMacroApparition, more: objectsToShow }),
  button({
    name: 'MacAppParAut',
    id: 33111,
    level: 2,
    type: CMacroApparition,
    form: showSameForm,
    available: aMacroWithObjects(),
  }),
  button({
    name: 'MacDisp',
    id: 32945,
    level: 1,
    type: CMacroDisparition,
    more: objects('indMacDisp'),
  }),
  button({
    name: 'MacDispParAut',
    id: 33110,
    level: 2,
    type: CMacroDisparition,
    form: hideSameForm,
    available: aMacroWithObjects(),
  }),
  button({
    name: 'MacAnim',
    id: 32946,
    level: 1,
    type: CMacroAnimationPointLie,
    available: aMovingPoint,
    form: pointAnimationForm,
    more: async run => ({ pointLieAssocie: await movingPoint(run, 'indAnim') }),
  }),
  button({
    name: 'MacAnimParVar',
    id: 32950,
    level: 1,
    type: CMacroAnimationParVar,
    available: aVariable,
    form: variableAnimationForm,
  }),
  button({
    name: 'MacAnimTr',
    id: 33108,
    level: 1,
    type: CMacroAnimationAvecTrace,
    available: aMovingPoint,
    form: pointTraceForm,
    more: run => pointWithTraces(run, 'indAnim'),
  }),
  button({
    name: 'MacAnimParVarTr',
    id: 32953,
    level: 1,
    type: CMacroAnimAvecTraceParVar,
    available: aVariable,
    form: variableTraceForm,
    more: tracesOfVariable,
  }),
  button({
    name: 'MacTraceAuto',
    id: 32951,
    level: 1,
    type: CMacroTraceAuto,
    available: aMovingPoint,
    more: run => pointWithTraces(run, 'indTrAuto'),
  }),
  button({
    name: 'MacTraceAutoVa',
    id: 32952,
    level: 1,
    type: CMacroTraceAutoParVariable,
    available: aVariable,
    more: tracesOfVariable,
  }),
  button({
    name: 'MacAffValVar',
    id: 32947,
    level: 1,
    type: CMacroAffectationValeurVariable,
    available: aVariable,
  }),
  button({
    name: 'MacClign',
    id: 33015,
    level: 1,
    type: CMacroClignotement,
    more: objects('indMacClign'),
  }),
  button({
    name: 'MacIncVar',
    id: 32948,
    level: 1,
    type: CMacroIncrementationVariable,
    available: aVariable,
  }),
  button({
    name: 'MacDecVar',
    id: 32949,
    level: 1,
    type: CMacroDecrementationVariable,
    available: aVariable,
  }),
  button({
    name: 'MacModifVar',
    id: 33030,
    level: 1,
    type: CMacroModificationVariable,
    available: aVariable,
  }),
  button({
    name: 'MacAffPtLie',
    id: 33055,
    level: 2,
    type: CMacroAffectationPointLie,
    available: companionship,
    more: twoOnOneObject,
  }),
  button({ name: 'MacReaff', id: 33026, level: 2, type: CMacroAffichantTout }),
  button({ name: 'MacActTr', id: 33166, level: 2, type: CMacroModeTraceActivation }),
  button({ name: 'MacDesactTr', id: 33167, level: 2, type: CMacroModeTraceDesactivation }),
  button({ name: 'MacPause', id: 33027, level: 2, type: CMacroPause }),
  button({ name: 'MacSuiteMac', id: 32995, level: 2, type: CMacroSuiteMacros, available: aMacro }),
  button({ name: 'MacJouantSon', id: 33014, level: 2, type: CMacroJouantSon }),
  button({
    name: 'MacBoucAnim',
    id: 33031,
    level: 2,
    type: CMacroBoucleAvecAnimation,
    available: aVariable,
  }),
  button({
    name: 'MacBoucTr',
    id: 33033,
    level: 2,
    type: CMacroBoucleAvecTrace,
    available: aVariable,
    // The choice is not narrowed to dependants of the variable, as tracesOf would do: anything
    // traceable is offered.
    more: async run => ({
      listeAssociee: await run.choose(aTraceable, { hint: 'indAnimTr' }),
    }),
  }),
  button({
    name: 'MacConsRec',
    id: 33065,
    level: 2,
    type: CMacroConstructionRecursive,
    available: aConstruction,
    // Only the first construction in the table decides which sources are asked for, so the table
    // must hold at least one.
    more: async (run, { tableProto }) => ({
      listeAssociee: await sourcesFor(run, (tableProto as CPrototype[])[0]),
    }),
  }),
  button({
    name: 'MacConsIter',
    id: 33064,
    level: 2,
    type: CMacroConstructionIterative,
    available: aConstruction,
    // Here the dialog gives a single construction instead of a table, and its sources are asked
    // for directly.
    more: async (run, { proto }) => ({ listeAssociee: await sourcesFor(run, proto as CPrototype) }),
  }),
]

/** In the order in which they are offered. */
export const macroTools: readonly Tool[] = buttons.map((tool, i) => ({
  ...tool,
  at: ['MacroAdd', i + 1],
}))

// Lists of buttons that are there already

/** The objects of a button, chosen anew. */
async function changeObjects(
  run: ToolRun,
  macro: CMacro,
  options: Omit<ListOptions<CElementGraphique>, 'start'>,
): Promise<void> {
  // The choice opens with the present objects, and its result replaces the whole list; an object
  // left untouched therefore stays in.
  const start = macro.listeAssociee as readonly CElementGraphique[]
  run.change(macro, { listeAssociee: await run.choose(anObject, { ...options, start }) })
  run.commit()
}

export const addObjMac: Tool = {
  name: 'AddObjMac',
  id: 32993,
  level: 2,
  at: ['Divers', 12],
  once: true,
  available: aMacroWithObjects(),
  async run(run) {
    run.until(nommePourUnTemps(run.list))
    // The minimum of 1 matches the default in available, so the dialog and the availability of the
    // tool go by the same limit.
    const { macro } = await run.ask(macroChoiceForm('AddObjMac', 1))
    await changeObjects(run, macro, {
      hint: 'indAdObj',
      evenMasked: true,
      // A button cannot be put in its own list.
      accepts: object => object !== macro && run.isOwn(object),
      // What stands behind it in the list may be built on it.
      refuses(object, list) {
        // For a button at index 10, an object at 12 is refused and one at 8 goes on to the next
        // test.
        if (object.index > macro.index) return 'AdImp'
        // Solvability matters only when an object is being added to a button that shows things;
        // one that is in the list already can be pressed without that test.
        const isShown = macro instanceof CMacroApparition && !list.includes(object)
        return isShown ? whyUnsolvable(macro, object) : null
      },
    })
  },
}

export const supObjMac: Tool = {
  name: 'SupObjMac',
  id: 32994,
  level: 2,
  at: ['Divers', 13],
  once: true,
  available: aMacroWithObjects(2),
  async run(run) {
    run.until(nommePourUnTemps(run.list))
    const { macro } = await run.ask(macroChoiceForm('SupObjMac', 2))
    // Taken from the macro before the choice begins, so an object that was just taken out can
    // still be pressed and put back.
    const members = new Set(macro.listeAssociee)
    await changeObjects(run, macro, {
      hint: 'indSupObj',
      accepts: object => members.has(object),
      // The last object has to stay: with only A left, pressing A gives SupImp, while with A and B
      // either can go.
      refuses: (object, list) => (list.length === 1 && list[0] === object ? 'SupImp' : null),
    })
  },
}

/** Moves a linked point until a press; the figure stays as it was. */
export const animation: Tool = {
  name: 'Animation',
  id: 32896,
  level: 1,
  at: ['Points', 21],
  available: aMovingPoint,
  async run(run) {
    const { app, list } = run
    // Only points that are not pinned are offered, as the animation has to move the point along
    // its object.
    const pointLieAssocie = await movingPoint(run, 'indAnim')
    run.unmark(pointLieAssocie)
    // This macro is never passed to addNew and no commit follows: it serves just to run the
    // animation, at the pace entered last.
    const macro = create(CMacroAnimationPointLie, list, { ...app.pace, pointLieAssocie })
    macro.lance()
    try {
      // The place itself is not used; waiting for the press is what keeps the animation going.
      await run.place('indArret')
    } finally {
      // In finally so that the animation also stops when the wait ends with an error instead of a
      // press; otherwise the point would go on moving after the tool is left.
      macro.arrete()
    }
  },
}
