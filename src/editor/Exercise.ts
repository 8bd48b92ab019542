import { type Beginning, beginningOf } from '../editing/beginning'
import { validateAnswer } from '../editing/judging'
import { reserveNumbers, toldNumbers } from '../editing/reserved'
import { getMacroPourConst } from '../editing/solution'
import type { WindowSize } from '../kernel/base/values'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import type { Command, Tool } from '../tools/Tool'

/** What has no place while somebody solves an exercise, whatever its figure allows. */
const withheld: ReadonlySet<string> = new Set([
  ...['Open', 'Export', 'ModeSelectRect', 'ReclassDebObjGra', 'ReclassFinObjGra'],
  ...['TaillePlus', 'TailleMoins', 'ToggleToolsAdd', 'Help'],
  // Each pupil has numbers of their own, and draws every point.
  ...['Recalculer', 'ModeTrace', 'ModePointsAuto', 'ModeAutoComplete'],
  ...['MacReaff', 'MacActTr', 'MacDesactTr'],
])

/** A figure that a pupil completes. */
export class Exercise {
  private readonly beginning: Beginning
  /** What pupils can read though it is kept from them: see `toldNumbers`. */
  private readonly told: ReadonlySet<number>

  private constructor(beginning: Beginning, told: ReadonlySet<number>) {
    this.beginning = beginning
    this.told = told
  }

  /** How many objects were given; the pupil's follow them. */
  get nbObjInit(): number {
    return this.beginning.count
  }

  /** The exercise that a figure is, null for any other; of a stored answer, only the first objects were given. */
  static of(list: CListeObjets, nbObjInit: number): Exercise | null {
    const solution = getMacroPourConst(list)
    if (solution === null) return null
    // An answer can be that to another exercise. What is wanted was given, and is no answer.
    const given = Math.max(solution.index + 1, Math.min(nbObjInit, list.longueur()))
    return new Exercise(beginningOf(list, given), toldNumbers(list.col.slice(0, given)))
  }

  /** Constructions are the teacher's: merging or deleting them would change what was given. */
  offers({ name, at }: Tool | Command): boolean {
    return !withheld.has(name) && at[0] !== 'GestionConst'
  }

  /** Keeps from the pupil what the teacher has hidden or not offered, and the button that would show it. */
  cover(list: CListeObjets): void {
    const solution = getMacroPourConst(list)
    if (solution !== null) solution.masque = true
    const given = list.col.slice(0, this.nbObjInit)
    reserveNumbers(given, solution?.commentaireMacro ?? '', this.told)
    for (const index of this.beginning.hidden) {
      const object = list.col[index] as CElementGraphique
      object.secret = object.masque
    }
  }

  /** In a pupil's answer the button is hidden, and its teacher wants to press it. */
  static uncover(list: CListeObjets): void {
    const solution = getMacroPourConst(list)
    // What a pupil draws stands behind it. Where nothing does, the teacher has hidden it on purpose.
    if (solution !== list.col.at(-1)) solution?.montre()
  }

  /** Judges a copy of the figure, which is moved about. */
  validateAnswer(copy: CListeObjets, dimf: WindowSize): boolean {
    return validateAnswer(copy, dimf, this.beginning)
  }
}
