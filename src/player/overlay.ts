/*
 * Lays a translucent layer with a turning wheel and a translated sentence over a container, and
 * hands back the function that ends both. The key and the language choose the sentence, and
 * layOver puts the layer in place and supplies its own undo. Nothing here takes the layer away by
 * itself, so the caller has to call the result after a failure as well as after a success.
 */
import { createHtmlElement, createSvgElement, layOver } from '../kernel/base/dom'
import type { Language } from '../kernel/base/texts'

const loaderTexts = {
  loading: {
    fr: 'Chargement en cours',
    de: 'Wird geladen',
    en: 'Loading in progress',
    es: 'Carga en curso',
    ar: 'جاري التحميل',
  },
  loadingPython: {
    fr: 'Chargement du langage Python en cours',
    de: 'Python-Sprache wird geladen',
    en: 'Loading Python language in progress',
    es: 'Carga del lenguaje Python en curso',
    ar: 'جاري تحميل لغة Python',
  },
  loadingJavascript: {
    fr: 'Chargement des commandes Javascript en cours',
    de: 'JavaScript-Befehle werden geladen',
    en: 'Loading Javascript commands in progress',
    es: 'Carga de comandos Javascript en curso',
    ar: 'جاري تحميل أوامر Javascript',
  },
} satisfies Record<string, Record<Language, string>>

const turn = [{ transform: 'rotate(0turn)' }, { transform: 'rotate(1turn)' }]

/** Covers a container while its figure is loading; the result uncovers it. */
export function showLoadingOverlay(
  container: Element,
  language: Language,
  what: keyof typeof loaderTexts = 'loading',
): () => void {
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
      style: 'fill:none;stroke:#2a7ab8;stroke-width:2;stroke-linecap:round',
    }),
  )
  // Without an end it would keep in memory what the page throws away meanwhile.
  const turning = wheel.animate?.(turn, { duration: 900, iterations: 100 })
  const text = createHtmlElement('span')
  text.textContent = loaderTexts[what][language]
  overlay.append(wheel, text)
  const uncover = layOver(container, overlay)
  return () => {
    // After 100 turns of 900 ms, 90 seconds in all, the wheel stands still while the layer stays.
    // Browsers without animate show a wheel that does not turn, hence the optional call.
    turning?.cancel()
    uncover()
  }
}
