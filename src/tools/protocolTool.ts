import { isModifiable } from '../dialogs/modification'
import { ProtocolPanel, panelButton } from '../dialogs/ProtocolPanel'
import { tagForm } from '../dialogs/tagForm'
import { nommePourUnTemps } from '../editing/names'
import { reclassDownOneStep, reclassUpOneStep } from '../editing/order'
import { replaceLatexTagUse } from '../editing/queries'
import { UiConstants } from '../kernel/base/constants'
import { ObjectNatures } from '../kernel/base/kinds'
import { addQueue } from '../kernel/base/queue'
import type { TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { supprime } from './editTools'
import { aDressable, anObject } from './kinds'
import { toTheEnd, toTheStart } from './orderTools'
import { PickMode } from './PickMode'
import { palette, restyle } from './styleTools'
import type { Tool } from './Tool'

const isDrawn = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(ObjectNatures.NTtObj)

type Act = (object: CElementBase) => Promise<void> | void

/** Goes through the construction of the figure, where each object can be changed as elsewhere. */
export const protocole: Tool = {
  name: 'Protocole',
  id: 32892,
  at: ['top', 27],
  styles: palette.styles,
  dresses: true,
  available: app => app.listePr.col.some(object => app.isOwn(object)),
  async run(run) {
    const { app, list } = run
    const first = app.exercise?.nbObjInit ?? 0
    await run.uncover()
    run.until(nommePourUnTemps(list, list.col.slice(first, UiConstants.nbObjMaxProto)))
    let ask = (_: Act) => {}
    const action = (sign: string, key: TextKey, act: Act) => panelButton(sign, key, () => ask(act))
    const move = (way: typeof reclassUpOneStep) => async (object: CElementBase) => {
      if (!way(list, object)) return run.warn('AvertRecImp')
      run.commit([])
    }
    // What was given stays as it is, and in its order.
    const changes = [
      action('✎', 'ModifObj', async object => {
        if (isModifiable(object)) await run.modify(object)
      }),
      action('#', 'changeTag', async object => {
        if (!isDrawn(object)) return
        const { tag } = await run.ask(tagForm, object)
        if (object.tag !== '') replaceLatexTagUse(list, object.tag, tag)
        run.change(object, { tag })
        run.commit([])
      }),
      action('▨', 'Palette', object => {
        if (object.estDeNature(aDressable.mask)) restyle(run, object as CElementGraphique)
      }),
      action('×', 'Ret', object => supprime(run, object)),
    ]
    const order = [
      action('⤒', 'ReclassDebObjGra', object => toTheStart(run, object)),
      action('↑', 'Monter', move(reclassUpOneStep)),
      action('↓', 'Descendre', move(reclassDownOneStep)),
      action('⤓', 'ReclassFinObjGra', object => toTheEnd(run, object)),
    ]
    const panel = new ProtocolPanel(list, first, [
      ...(app.exercise === null ? changes : []),
      action('◐', 'MasqueMontre', object => {
        if (!isDrawn(object)) return
        run.change(object, { masque: !object.masque })
        object.g?.classList.toggle('kvxHidden', object.masque)
        run.commit([])
      }),
      ...(app.exercise === null ? order : []),
      panelButton('✓', 'Fermer', () => app.activeOutilCapt()),
    ])
    run.panel(panel.element)
    run.until(() => panel.close())
    await run.stage(async () => {
      // Behind whatever is still being drawn.
      addQueue(() => panel.refresh(), list.id)
      const act = await run.wait<Act>(done => {
        ask = done
        return new PickMode(app, anObject.mask, {
          ...{ preview: null, newPoint: () => null, slides: false, evenMasked: true },
          ...{ excluded: new Set(), accepts: run.isOwn },
          done: object => panel.select(object),
        })
      })
      const { selected } = panel
      if (selected !== undefined && !selected.estElementIntermediaire()) await act(selected)
    })
  },
}
