import { lookChanged } from '../kernel/model/listDisplay'
import { copyLooks, dress } from './dressing'
import { aDressable, anObject, aPoint } from './kinds'
import type { Tool } from './Tool'

/** Colours and styles of the panel go to each object that is pressed. */
export const palette: Tool = {
  name: 'Palette',
  id: 32810,
  at: ['top', 13],
  styles: ['point', 'line', 'surface', 'arrow', 'segmentMark', 'angleMark'],
  dresses: true,
  async run(run) {
    const object = await run.pick(aDressable, { hint: 'Palette' })
    // Where a locus repeats a point, that point has the looks.
    const { elementAssocie } = object as typeof object & { elementAssocie?: typeof object }
    const dressed = elementAssocie?.estDeNature(aPoint.mask) ? elementAssocie : object
    dress(dressed, run.styles)
    lookChanged(dressed)
    run.commit([])
  },
}

/** The looks of an object become those of the panel; the palette then gives them to others. */
export const copierStyle: Tool = {
  name: 'CopierStyle',
  id: 32820,
  at: ['top', 14],
  async run(run) {
    copyLooks(await run.pick(anObject, { hint: 'CopSty1' }), run.styles)
    run.app.selectTool('Palette')
  },
}
