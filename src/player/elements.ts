import { kvxLoad } from './kvxLoad'

/** What an element's attributes say of the figure: its code or its name, and its size. */
function attributesOf(element: HTMLElement) {
  const attribute = (name: string) => element.getAttribute(name) ?? undefined
  return {
    size: { width: attribute('width'), height: attribute('height') },
    figure: {
      fig: attribute('fig'),
      figRef: attribute('fig-ref'),
      language: attribute('language'),
      pythonCodeId: attribute('python-code-id'),
      hideCommands: attribute('hide-commands') === 'true',
    },
  }
}

/** A figure that is moved within the page goes on as it is; one that has ended begins again. */
const hasFigure = (element: HTMLElement) => element.querySelector('svg *') !== null

/** What fails is told by the loader. */
const told = () => {}

/** `<korvantix-player fig="…" width="400" height="300">`: a figure that can be acted on. */
class PlayerElement extends HTMLElement {
  connectedCallback(): void {
    if (hasFigure(this)) return
    const { size, figure } = attributesOf(this)
    this.style.display ||= 'block'
    kvxLoad(this, size, { ...figure, isEditable: false }).catch(told)
  }
}

/** `<korvantix-editor fig="…">`: a figure with the editor around it. */
class EditorElement extends HTMLElement {
  connectedCallback(): void {
    if (hasFigure(this)) return
    const { size, figure } = attributesOf(this)
    kvxLoad(this, size, figure).catch(told)
  }
}

customElements.define('korvantix-player', PlayerElement)
customElements.define('korvantix-editor', EditorElement)
