/**
 * The memo behind every `depDe`. Asking all objects of a figure whether they depend on one element
 * asks the same sub-questions again and again, so each asked thing keeps one number: the stamp of
 * the last question it answered, plus one for "yes". A new question, or a changed figure, takes a
 * fresh stamp, which makes all older answers void without visiting anything.
 */
let asked: unknown = null
let stamp = 2

/** The stamp of the question "do you depend on this element?". */
export function stampFor(element: unknown): number {
  if (element !== asked) {
    asked = element
    stamp += 2
  }
  return stamp
}

/** To be called whenever an object refers to something else than before. */
export function forgetDependencies(): void {
  asked = null
  stamp += 2
  epoch++
}

/** Grows with each `forgetDependencies`: what was worked out from dependencies is kept under it. */
export let epoch = 0
