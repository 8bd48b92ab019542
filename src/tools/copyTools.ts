/*
 * Two tools add an object that stands for one the user picks. One is described to sequence, which
 * gets the pick and passes it to make; the other runs its own steps, finding the clone class by
 * the kind of the original. In both cases the new object holds its original in a field, so it
 * stays tied to it.
 */
import type { NatureMask } from '../kernel/base/kinds'
import { ObjectNatures } from '../kernel/base/kinds'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import { CObjetDuplique } from '../objects/display/CObjetDuplique'
import {
  CArcClone,
  CCercleClone,
  CDemiDroiteClone,
  CDroiteClone,
  CPointClone,
  CSegmentClone,
} from '../objects/geometry/clones'
import { CSegment } from '../objects/geometry/segments'
import { aCloneable, aDuplicable } from './kinds'
import { sequence, type Workshop } from './sequence'
import type { Tool } from './Tool'

export const objetDuplique = sequence({
  name: 'ObjetDuplique',
  id: 32943,
  level: 2,
  at: ['Divers', 9],
  styles: [],
  pick: [[aDuplicable, 'indDup']],
  make({ list }, elementDuplique) {
    const { couleur, nom, nomMasque, decX, decY, tailleNom } = elementDuplique
    const name = { nom, nomMasque, decX, decY, tailleNom }
    return create(CObjetDuplique, list, { ...name, couleur, elementDuplique })
  },
})

const O = ObjectNatures

/** By kind: the class of its clones, and the field that holds the original. */
const clones: readonly (readonly [NatureMask, ClassOf<CElementGraphique>, string])[] = [
  [O.NTtPoint, CPointClone, 'point'],
  [O.NDroite, CDroiteClone, 'droite'],
  [O.NSegment, CSegmentClone, 'segment'],
  [O.NDemiDroite, CDemiDroiteClone, 'demidroite'],
  [O.NCercle, CCercleClone, 'cercle'],
  [O.NArc, CArcClone, 'arc'],
]

/**
 * The first row whose kind fits wins. The rows have to cover whatever aCloneable lets through,
 * since an original that fits none would throw at this destructuring.
 */
function cloneOf({ list, styles }: Workshop, original: CElementGraphique): CElementGraphique {
  const [kind, type, field] = clones.find(([kind]) =>
    original.estDeNature(kind),
  ) as (typeof clones)[0]
  const look = kind === O.NTtPoint ? styles.point() : { ...styles.line(), abscisseNom: 0.9 }
  // A segment's clone is one between the same points.
  const ends = original instanceof CSegment && { point1: original.point1, point2: original.point2 }
  // For anything but a segment, ends is false, and spreading false adds no field. A circle thus
  // gets its look and cercle, while a segment gets its look, point1, point2 and segment.
  return create(type, list, { ...look, ...ends, [field]: original } as object)
}

/** A copy of its own that stands where the original does, and can be made again and again. */
export const objetClone: Tool = {
  name: 'ObjetClone',
  id: 33068,
  level: 2,
  at: ['Divers', 10],
  styles: ['point', 'line'],
  once: true,
  async run(run) {
    run.add(cloneOf(run, await run.pick(aCloneable, { hint: 'indClone' })))
    run.tell('cloneCree')
    run.commit([])
  },
}
