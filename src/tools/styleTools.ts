import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import { lookChanged } from '../kernel/model/listDisplay'
import { copyLooks, dress } from './dressing'
import { aDressable, anObject, aPoint } from './kinds'
import type { Tool } from './Tool'
import type { ToolRun } from './ToolRun'

/** What bears the looks of an object: where a locus repeats a point, that point. */
function dressedWith(object: CElementGraphique): CElementGraphique {
  const { elementAssocie } = object as typeof object & { elementAssocie?: CElementGraphique }
  return elementAssocie?.estDeNature(aPoint.mask) ? elementAssocie : object
}

/** Gives an object the colours and styles of the panel. */
export function restyle(run: ToolRun, object: CElementGraphique): void {
  const dressed = dressedWith(object)
  dress(dressed, run.styles)
  lookChanged(dressed)
  run.commit([])
}

/** Colours and styles of the panel go to each object that is pressed. */
export const palette: Tool = {
  name: 'Palette',
  id: 32810,
  level: 0,
  at: ['top', 13],
  styles: ['point', 'line', 'surface', 'arrow', 'segmentMark', 'angleMark'],
  dresses: true,
  async run(run) {
    const accepts = (object: CElementGraphique) => run.isOwn(dressedWith(object))
    restyle(run, await run.pick(aDressable, { hint: 'indStyle', accepts }))
  },
}

/** The looks of an object become those of the panel; the palette then gives them to others. */
export const copierStyle: Tool = {
  name: 'CopierStyle',
  id: 32820,
  level: 1,
  at: ['top', 14],
  async run(run) {
    copyLooks(await run.pick(anObject, { hint: 'CopSty1' }), run.styles)
    run.app.selectTool('Palette')
  },
}
