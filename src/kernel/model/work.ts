import type { CElementBase } from './CElementBase'

/**
 * A few lines of figure can ask for more than any page gets through: a curve of sums of sums, a
 * locus that moves a locus. So a recomputation has so much work to share out, which takes between one
 * and two seconds. It is counted, not timed, for a figure must look the same on every machine: one unit
 * is a function such as the sine, in some 30 ns, and what takes longer counts in proportion.
 *
 * Half of it is there for one object; `heavyFigures.test.ts` shows how near honest ones come to that.
 */
export const mostWork = 40_000_000
/** What it takes to compute an object, beside its formulas. */
const objectWork = 10
/**
 * What it takes to show one of the copies of an object. One locus can have as many copies of a point
 * as there may be, which takes longer than anything else that a figure can ask for; two such loci
 * cannot.
 */
export const copyWork = 40

let running = false
let recomputations = 0
let sharing = false
let done = 0
let allowed = mostWork / 2
/** What every object may do, however much those before it have done. */
let least = 0
/** What may still be done to make results better, and what the present object leaves of it. */
let spare = mostWork / 8
let spareAfter = spare / 2
let improving = false
/** What has been led through other states for an object that was then given up. */
const disturbed = new Set<CElementBase>()

/** Tells recomputations apart; 0 beside them. */
export const presentRecomputation = () => (running ? recomputations : 0)

/** To be called before work is done; false when it would be too much for the present object. */
export function spendWork(amount: number): boolean {
  done += amount
  if (done <= allowed) return true
  // What fails beside a recomputation must not make the next thing fail.
  beginEvaluation()
  return false
}

/** The next object may do half of what is left: one that is too heavy leaves enough for the others. */
function allowNext(): void {
  allowed = done + Math.max(least, (mostWork - done) / 2)
  spareAfter = spare / 2
}

/** Whoever evaluates a formula beside a recomputation may do as much as one object in it. */
export function beginEvaluation(): void {
  if (running || improving) return
  if (!sharing) {
    done = 0
    spare = mostWork / 8
  }
  allowNext()
}

/** Runs what only makes a result better. It has work of its own: what has to be done loses none. */
export function improve<T>(run: () => T): T {
  if (improving) return run()
  const [before, most] = [done, allowed]
  allowed = done + spare - spareAfter
  improving = true
  try {
    return run()
  } finally {
    improving = false
    spare -= done - before
    done = before
    allowed = most
  }
}

/**
 * Computes objects one after another; what is too heavy does not exist. Within an object that needs
 * others in many states, they are part of its work.
 */
export function computeInTurn(
  objects: readonly CElementBase[],
  compute: (object: CElementBase) => void,
): void {
  if (running) {
    for (const object of objects) compute(object)
    return
  }
  beginEvaluation()
  // A quarter goes round. A step that applies constructions can add any number of objects.
  least = sharing ? 0 : mostWork / 4 / objects.length
  running = true
  recomputations++
  try {
    for (const object of objects) {
      const before = done
      allowNext()
      compute(object)
      object.work = done - before
      if (!(done <= allowed)) giveUp(object, compute)
    }
  } finally {
    running = false
    least = 0
    beginEvaluation()
  }
}

function giveUp(object: CElementBase, compute: (object: CElementBase) => void): void {
  const spent = allowed
  object.existe = false
  object.work = Number.POSITIVE_INFINITY
  const again = [...disturbed].sort((a, b) => a.index - b.index)
  disturbed.clear()
  // They have all been computed in this state before.
  done = 0
  allowed = mostWork
  for (const one of again) compute(one)
  done = spent
}

/** Whether an object is missing because it would have taken too long. */
export const isTooHeavy = ({ existe, work }: Pick<CElementBase, 'existe' | 'work'>): boolean =>
  !existe && work === Number.POSITIVE_INFINITY

/** Has all recomputations of a step that needs many share the work of one. */
export function asOneRecomputation<T>(run: () => T): T {
  if (running || sharing) return run()
  beginEvaluation()
  sharing = true
  try {
    return run()
  } finally {
    sharing = false
    beginEvaluation()
  }
}

// Objects that are led through other states to see what comes out

/**
 * Whether that can be done: what it takes to compute them again afterwards is set aside. Nothing can
 * be seen through an object that is too heavy itself.
 */
export function canDisturb(objects: readonly CElementBase[]): boolean {
  let work = 0
  for (const object of objects) work += object.work
  return spendWork(work)
}

/** To be called before each state; false when it would be one too many. */
export function spendStep(objects: readonly CElementBase[]): boolean {
  return spendWork(objects.length * objectWork)
}

/** Computes them in the state that the figure is in, at the latest when the work is given up. */
export function computeAgain(
  objects: readonly CElementBase[],
  compute: (object: CElementBase) => void,
): void {
  for (const object of objects) compute(object)
  if (!spendWork(0)) for (const object of objects) disturbed.add(object)
}
