/** Whether fingers can be used on the page, alone or beside a mouse. */
export function isTouchDevice(): boolean {
  return (
    navigator.maxTouchPoints > 0 ||
    matchMedia('(any-pointer: coarse)').matches ||
    'ontouchstart' in window
  )
}
