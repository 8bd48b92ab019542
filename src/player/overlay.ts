import { createHtmlElement, createSvgElement } from '../kernel/base/dom'
import type { Language } from '../kernel/base/texts'

const loaderTexts: Record<Language, string> = {
  fr: 'Chargement en cours',
  de: 'Wird geladen',
  en: 'Loading in progress',
  es: 'Carga en curso',
  ar: 'جاري التحميل',
}

const turn = [{ transform: 'rotate(0turn)' }, { transform: 'rotate(1turn)' }]

/** Covers a container while its figure is loading; the result uncovers it. */
export function showLoadingOverlay(container: Element, language: Language): () => void {
  if (container instanceof HTMLElement && getComputedStyle(container).position === 'static')
    container.style.position = 'relative'
  const overlay = createHtmlElement('div', {
    role: 'status',
    style:
      'position:absolute;inset:0;display:flex;align-items:center;justify-content:center;' +
      'background:hsla(0 0% 100% / 85%);color:#444;font:14px sans-serif;z-index:1',
  })
  const wheel = createSvgElement('svg', { viewBox: '0 0 16 16', width: 16, height: 16 })
  wheel.style.margin = '10px'
  wheel.append(
    createSvgElement('path', {
      d: 'M8 2a6 6 0 1 1-6 6',
      fill: 'none',
      stroke: '#2a7ab8',
      'stroke-width': 2,
      'stroke-linecap': 'round',
    }),
  )
  const turning = wheel.animate?.(turn, { duration: 900, iterations: Number.POSITIVE_INFINITY })
  const text = createHtmlElement('span')
  text.textContent = loaderTexts[language]
  overlay.append(wheel, text)
  container.append(overlay)
  return () => {
    // An animation without end would keep the overlay in memory.
    turning?.cancel()
    overlay.remove()
  }
}
