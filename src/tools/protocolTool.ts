/*
 * Shows the construction of the figure as a list in a panel and applies the pressed button to the
 * selected object. A round of the tool refreshes the panel and then waits for a button, while
 * presses in the figure merely change the selection. The button resolves the wait with its action,
 * which is carried out on the selected object. What an action needs is described in one table, and
 * the state of the app decides which part of it is offered.
 */
import { isModifiable } from '../dialogs/modification'
import { ProtocolPanel, panelButton } from '../dialogs/ProtocolPanel'
import { tagForm } from '../dialogs/tagForm'
import { antecedentDirect } from '../editing/antecedents'
import { nommePourUnTemps } from '../editing/names'
import { reclassDownOneStep, reclassUpOneStep } from '../editing/order'
import { detruitDepuis } from '../editing/remove'
import type { IconName } from '../editor/icons'
import type { KvxApp } from '../editor/KvxApp'
import { UiConstants } from '../kernel/base/constants'
import { CalcNatures, ObjectNatures } from '../kernel/base/kinds'
import { addQueue } from '../kernel/base/queue'
import type { TextKey } from '../kernel/base/texts'
import { CImplementationProto } from '../kernel/figure/CImplementationProto'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { supprime } from './editTools'
import { aDressable, anObject } from './kinds'
import { toTheEnd, toTheStart } from './orderTools'
import { PickMode } from './PickMode'
import { palette, restyle } from './styleTools'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/**
 * Also serves as the condition of the tag and hide actions, which is why these may cast their
 * object to a drawn one.
 */
const isDrawn = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(ObjectNatures.NTtObj)

/**
 * One button of the panel. can decides for a single object whether the action applies, and act
 * carries it out, with target as the second selected object if there is one.
 */
interface Action {
  readonly sign: IconName | '#'
  readonly label: TextKey
  can(object: CElementBase): boolean
  act(run: ToolRun, object: CElementBase, target?: CElementBase): Promise<void> | void
  /** Where two objects are selected, which one is moved to the other: the first or the last. */
  readonly moved?: 0 | -1
}

const canMove = (object: CElementBase) => !(object instanceof CImplementationProto)
const isNotFirst = ({ index }: CElementBase) => index > 0
/**
 * Going up needs something before the object, so index 0 is ruled out along with the objects that
 * cannot be moved.
 */
const canStep = (object: CElementBase) => isNotFirst(object) && canMove(object)

const oneStep = (way: typeof reclassUpOneStep) => async (run: ToolRun, object: CElementBase) => {
  // When the step is refused, the user is warned and nothing is committed.
  if (!way(run.list, object)) return run.warn('AvertRecImp')
  run.commit([])
}

async function changeTag(run: ToolRun, object: CElementBase): Promise<void> {
  const drawn = object as CElementGraphique
  run.change(drawn, await run.ask(tagForm, drawn))
  run.commit([])
}

function hideOrShow(run: ToolRun, object: CElementBase): void {
  const drawn = object as CElementGraphique
  run.change(drawn, { masque: !drawn.masque })
  // masque is read after the change, and the second argument of toggle sets the class to match it
  // instead of flipping it. g is optional, as the object may have no element at the moment.
  drawn.g?.classList.toggle('kvxHidden', drawn.masque)
  run.commit([])
}

function deleteToTheEnd(run: ToolRun, object: CElementBase): void {
  detruitDepuis(run.list, object)
  run.commit([])
}

/**
 * Kept apart from the table because it is also the sole action while an exercise is being worked
 * on.
 */
const hiding: Action = { sign: 'Gomme', label: 'MasqueMontre', can: isDrawn, act: hideOrShow }

const all: readonly Action[] = [
  {
    sign: 'ModifObjGraph',
    label: 'ModifObj',
    can: isModifiable,
    act: (run, object) => run.modify(object),
  },
  { sign: '#', label: 'changeTag', can: isDrawn, act: changeTag },
  {
    sign: 'Palette',
    label: 'Palette',
    can: object => object.estDeNature(aDressable.mask),
    act: (run, object) => restyle(run, object as CElementGraphique),
  },
  hiding,
  {
    sign: 'Sup',
    label: 'Ret',
    can: object => !object.estDeNatureCalcul(CalcNatures.NCalculReelConstant),
    act: (run, object) => supprime(run, object),
  },
  { sign: 'upMax', label: 'ReclassDebObjGra', can: canStep, act: toTheStart, moved: -1 },
  { sign: 'up', label: 'Monter', can: canStep, act: oneStep(reclassUpOneStep) },
  { sign: 'down', label: 'Descendre', can: canStep, act: oneStep(reclassDownOneStep) },
  { sign: 'downMax', label: 'ReclassFinObjGra', can: canMove, act: toTheEnd, moved: 0 },
  {
    sign: 'supEnd',
    label: 'supEnd',
    // Leaves out the first object, from which the whole list would go, and objects whose direct
    // antecedent is another one.
    can: object => isNotFirst(object) && antecedentDirect(object) === object,
    act: deleteToTheEnd,
  },
]

/** What can be done to the listed objects. */
function actionsIn({ exercise, doc, isLocked }: KvxApp): readonly Action[] {
  // What was given stays as it is, and in its order; who corrects an answer may look behind things.
  if (exercise !== null && doc.isActive) return [hiding]
  // The exercise is tested first, so hiding stays available there even when the figure is locked.
  // Otherwise a locked figure shows its construction without any button.
  return isLocked ? [] : all
}

/** The last panel of each editor: after undo the next one takes its place. */
const panels = new WeakMap<object, ProtocolPanel>()

/** Goes through the construction of the figure, where each object can be changed as elsewhere. */
export const protocole: Tool = {
  name: 'Protocole',
  id: 32892,
  level: 0,
  at: ['top', 27],
  label: 'Modifier',
  styles: palette.styles,
  dresses: true,
  available: app => app.listePr.col.some(object => app.isOwn(object)),
  async run(run) {
    const { app, list } = run
    // In an exercise this is the number of objects given at the start, otherwise 0.
    const first = app.exercise?.nbObjInit ?? 0
    await run.uncover()
    const seen = (list.col as CElementGraphique[]).filter(({ secret }) => !secret)
    // Secret objects get no temporary name, and at most nbObjMaxProto others do. The result is
    // passed to run.until, which ties the names to the life of this run.
    run.until(nommePourUnTemps(list, seen.slice(0, UiConstants.nbObjMaxProto)))
    // Does nothing until the first wait replaces it. The buttons call it through the variable and
    // so reach the wait of the current round, although they are created once.
    let ask = (_: Action) => {}
    const actions = actionsIn(app).map(action => {
      const { sign, label, can } = action
      const picture = sign === '#' ? sign : app.icon(sign)
      return {
        button: panelButton(picture, label, () => ask(action)),
        // Objects that are intermediate elements are refused for each button, before the condition
        // of the action itself is asked.
        can: (object: CElementBase) => !object.estElementIntermediaire() && can(object),
      }
    })
    const close = panelButton('×', 'Fermer', () => app.activeOutilCapt())
    const panel = new ProtocolPanel(list, first, actions, close)
    run.panel(panel.element)
    run.until(() => panel.close())
    // The earlier panel has to be read before this one takes its place in the map.
    const before = panels.get(app)
    panels.set(app, panel)
    if (run.first === undefined) panel.focus()
    else if (before !== undefined) panel.follow(before)
    // A function, so that the selection is read when it is asked for. With nothing selected it
    // falls back on the object the run started from.
    run.reached = () => panel.selected[0] ?? run.first
    let start = run.first && [run.first]
    await run.stage(async () => {
      // Behind whatever is still being drawn.
      addQueue(() => {
        // The starting object is selected by the first refresh alone. Clearing it keeps later
        // rounds from going back to it.
        panel.refresh(start)
        start = undefined
      }, list.id)
      const { act, moved } = await run.wait<Action>(done => {
        ask = done
        return new PickMode(app, anObject.mask, {
          preview: null,
          evenMasked: true,
          excluded: new Set(),
          secondPress: 'none',
          accepts: run.isOwn,
          // A press in the figure selects the row and leaves the wait open. This done belongs to
          // the pick mode; the outer one is called by the buttons.
          done: object => panel.select(object),
        })
      })
      const { selected } = panel
      // Only the two actions with moved accept several objects.
      if (selected.length > 1 && moved === undefined) return run.warn('AvertRecSelMul')
      // With A and B selected, moving to the start takes B, the last, and puts it just before A.
      // Moving to the end takes A, the first, and puts it just behind B. With one object selected
      // both indexes give the same, and there is no target.
      const object = selected.at(moved ?? 0)
      if (object === undefined) return
      panel.select(object)
      await act(
        run,
        object,
        selected.find(other => other !== object),
      )
    })
  },
}
