import { ConstructionPanel, type Part } from '../dialogs/ConstructionPanel'
import { describeForm } from '../dialogs/constructionForms'
import { nommePourUnTemps } from '../editing/names'
import {
  construit,
  dansLOrdreDesSources,
  finauxPossibles,
  peutEtreSource,
  sourcesInutiles,
} from '../editing/userConstructions'
import { CalcNatures } from '../kernel/base/kinds'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { anObject } from './kinds'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

type Lists = Record<Part, readonly CElementBase[]>

/** A frame is one too, though it can be drawn. */
const isNumber = (object: CElementBase) => object.estDeNatureCalcul(CalcNatures.NTtObjNum)

/** Has the user choose one of the two lists; gives what is to be done next. */
async function chooseList(
  run: ToolRun,
  panel: ConstructionPanel,
  lists: Lists,
  part: Part,
): Promise<Part | 'finish'> {
  const other = part === 'sources' ? 'results' : 'sources'
  const possible = part === 'results' ? finauxPossibles(run.list, lists.sources) : null
  const fits = (object: CElementBase, chosen: readonly CElementBase[]) =>
    possible?.has(object) ?? peutEtreSource(object, chosen)
  let next: Part | 'finish' = part === 'sources' ? 'results' : 'finish'
  let chosen: readonly CElementBase[] = []
  run.light(lists[other], part === 'results' ? 'kvxGiven' : 'kvxMade')
  chosen = await run.choose<CElementGraphique>(anObject, {
    hint: part === 'sources' ? 'indSrcGr' : 'indFinGr',
    // Other sources can have made some results impossible.
    start: lists[part].filter(object => possible?.has(object) ?? true) as CElementGraphique[],
    accepts: object => fits(object, chosen),
    shows(now, become, stop) {
      chosen = now
      // A construction has its results in the order of the figure.
      const list =
        part === 'sources' ? dansLOrdreDesSources(now) : [...now].sort((a, b) => a.index - b.index)
      panel.show({
        part,
        list,
        become: become as (list: readonly CElementBase[]) => void,
        values: run.list.col.filter(
          object => isNumber(object) && !chosen.includes(object) && fits(object, now),
        ),
        turn(to) {
          next = to
          stop()
        },
      })
    },
  })
  lists[part] = chosen
  return next
}

/** Free points and variables that are results too are made anew each time, if the user wants that. */
async function settle(run: ToolRun, lists: Lists): Promise<boolean> {
  const { sources, results } = lists
  if (sourcesInutiles(sources, results).length > 0) {
    await run.warn('ErrConst')
    return false
  }
  const both = sources.filter(source => results.includes(source))
  const isVariable = (object: CElementBase) => object.estDeNatureCalcul(CalcNatures.NVariable)
  if (both.some(object => !isVariable(object)) && !(await run.confirm('ch150'))) return false
  if (both.some(isVariable)) await run.warn('AvConst1')
  return true
}

/** Turns a part of the figure into a construction: what it starts from, and what it gives. */
export const creationConst: Tool = {
  name: 'CreationConst',
  id: -1,
  level: 0,
  at: ['GestionConst', 1],
  once: true,
  async run(run) {
    const { app, list } = run
    const panel = new ConstructionPanel()
    const lists: Lists = { sources: [], results: [] }
    let next: Part | 'finish' = 'sources'
    let isDone = false
    // Most points have no name to be told apart by in the lists.
    run.until(nommePourUnTemps(list))
    run.panel(panel.element)
    await run.stage(
      async () => {
        const part = next === 'finish' ? 'results' : next
        // Who takes back the choice of the results goes on with the sources.
        next = 'sources'
        next = await chooseList(run, panel, lists, part)
        if (next !== 'finish' || !(await settle(run, lists))) return
        const proto = list.auRepos(() => construit(list, lists.sources, lists.results))
        const values = await run.askIf(describeForm(proto))
        if (values === null) return
        Object.assign(proto, values)
        app.doc.tablePrototypes.push(proto)
        run.commit()
        isDone = true
      },
      () => !isDone,
    )
  },
}
