/** How long it is until the next look, in milliseconds. */
const pause = 200
/** Who looks at what is said. */
const observers = new WeakMap<Element, IntersectionObserver>()

/**
 * Keeps what is said over a place where that can be seen, whatever the page scrolls, hides or scales, until
 * nothing is said there.
 */
export function keepInSight(said: HTMLElement, place: HTMLElement): void {
  // What is said anew has its place at once.
  observers.get(said)?.disconnect()
  let last = ''
  const observer = new IntersectionObserver(([entry]) => {
    const { boundingClientRect: all, intersectionRect: seen, isIntersecting } = entry
    const [x, y] = [place.offsetWidth / all.width, place.offsetHeight / all.height]
    const [top, right] = [y * (seen.top - all.top), x * (all.right - seen.right)]
    const [bottom, left] = [y * (all.bottom - seen.bottom), x * (seen.left - all.left)]
    const gaps = [top, right, bottom, left].map(gap => `${Math.round(gap)}px`)
    const margin = isIntersecting ? gaps.join(' ') : ''
    // It goes along while the page is scrolled, and comes back when that rests.
    // Some pages take all margins away.
    if (last === '' || last === margin) said.style.setProperty('margin', margin, 'important')
    last = margin
    observer.disconnect()
    setTimeout(() => {
      if (observers.get(said) === observer && !said.matches('.gone, :empty'))
        observer.observe(place)
    }, pause)
  })
  observers.set(said, observer)
  observer.observe(place)
}
