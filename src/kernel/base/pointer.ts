/** Whether fingers can be used on the page, alone or beside a mouse. */
export function isTouchDevice(): boolean {
  return (
    navigator.maxTouchPoints > 0 ||
    matchMedia('(any-pointer: coarse)').matches ||
    'ontouchstart' in window
  )
}

/** Whether there is nothing else: a desktop seen from afar can report no pointer at all. */
export function hasOnlyFingers(): boolean {
  return matchMedia('(any-pointer: coarse) and (not (any-pointer: fine))').matches
}
