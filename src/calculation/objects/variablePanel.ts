import { textFont, UiConstants } from '../../kernel/base/constants'
import { adoptStyles, createHtmlElement, createSvgElement, keepKeys } from '../../kernel/base/dom'
import { hooks } from '../../kernel/hooks'
import { getDimf } from '../../kernel/model/listDisplay'
import { answer } from '../../kernel/model/pauses'
import type { CVariableBornee } from './CVariableBornee'

/** Room kept to the right and below, where a figure larger than its window has its scroll bars. */
const rightMargin = 24
const bottomMargin = 15

/** Height of a letter in a panel, and of a panel in such letters, in pixels of the screen. */
const letter = 12
const rowFor = { mouse: 2.35, finger: 3.2 }

/** The room that panels take above one another, however small the figure is shown. */
export const heightOfPanels = (count: number): number =>
  count * letter * rowFor[matchMedia('(pointer: coarse)').matches ? 'finger' : 'mouse']

const { buttonFrameColor, buttonBackGroundColor, buttonActivatedBackGroundColor } = UiConstants

/**
 * Host pages have rules for inputs of their own, so everything is set here, and firmly: what is
 * important in a layer comes before all that a page says.
 */
const styles = `@layer kvxVariable {
  .kvxCorner {
    all: unset;
    --row: ${rowFor.mouse}em;
    display: flex;
    align-items: flex-end;
    justify-content: flex-end;
    box-sizing: border-box;
    height: 100%;
    padding-bottom: calc(var(--place) * var(--row));
    font: calc(${letter}px * var(--kvxReduced, 1)) ${textFont};
  }
  .kvxVariable {
    all: unset;
    display: flex;
    min-width: 0;
    padding-bottom: 0.35em;
    direction: ltr;
    pointer-events: auto;
  }
  .kvxVariable input {
    all: unset;
    box-sizing: border-box;
    height: 2em;
    border: 1px solid ${buttonFrameColor};
    color: #222;
    background: ${buttonBackGroundColor};
  }
  .kvxVariable input[type="text"] {
    flex-shrink: 1;
    width: 12em;
    min-width: 5.5em;
    padding: 0 0.5em;
    border-radius: 0.35em 0 0 0.35em;
    background: #fff;
    text-overflow: ellipsis;
  }
  .kvxVariable input[type="button"] {
    flex: none;
    width: 2.2em;
    margin-left: -1px;
    text-align: center;
    cursor: pointer;
    user-select: none;
    touch-action: manipulation;
  }
  .kvxVariable input[type="button"]:last-child { border-radius: 0 0.35em 0.35em 0; }
  .kvxVariable input[type="button"]:hover { background: #fff; }
  .kvxVariable input[type="button"]:active { background: ${buttonActivatedBackGroundColor}; }
  .kvxVariable input:disabled { color: #999; cursor: default; }
  .kvxVariable input:focus-visible { outline: 2px solid #2a7ab8; outline-offset: -3px; }
  @media (pointer: coarse) {
    .kvxCorner { --row: ${rowFor.finger}em; }
    .kvxVariable input { height: 2.85em; }
    .kvxVariable input[type="button"] { width: 3.35em; }
  }
}`.replaceAll(';', ' !important;')

/** Recomputes and redraws what depends on a variable that has taken a step. */
function follow(variable: CVariableBornee): void {
  const { listeProprietaire: list } = variable
  list.positionneDependantsDe(false, getDimf(list), variable)
  answer(list, list.dependantsDe(variable))
  variable.updateDisplay()
}

/** The same after any other change, which can also alter how many objects a locus holds. */
function followAll(variable: CVariableBornee): void {
  const { listeProprietaire: list } = variable
  const dimf = getDimf(list)
  list.initialiseDependances()
  list.positionneDependantsDe(false, dimf, variable)
  list.metAJourObjetsDependantDe(variable)
  list.positionneDependantsDe(false, dimf, variable, true)
  answer(list, list.dependantsDe(variable))
  variable.updateDisplay()
}

function askValue(variable: CVariableBornee): void {
  const { nomCalcul, valeur, valeurMini, valeurMaxi } = variable
  const { var1, var2, et, invalidEntry } = variable.listeProprietaire.texts
  const question = `${var1}${nomCalcul}\n${var2}${valeurMini}${et}${valeurMaxi}`
  const answer = prompt(question, String(valeur))
  if (answer === null) return
  const value = Number.parseFloat(answer.replace(',', '.'))
  if (value >= valeurMini && value <= valeurMaxi) {
    variable.donneValeur(value)
    followAll(variable)
  } else alert(invalidEntry)
}

function button(variable: CVariableBornee, sign: string, act: () => void): HTMLInputElement {
  const element = createHtmlElement('input', {
    type: 'button',
    value: sign,
    'aria-label': `${variable.nomCalcul} ${sign}`,
  })
  // A figure that is locked can get new panels.
  element.disabled = variable.listeProprietaire.documentProprietaire?.isActive === false
  element.addEventListener('click', () => {
    variable.listeProprietaire.arreteAnimationDe(variable)
    act()
  })
  return element
}

/**
 * Shows the panel of a variable in the bottom right-hand corner of its figure, above `k` others:
 * the value, a step up, a step down, and a value of the user's choice.
 */
export function createPanel(variable: CVariableBornee, k: number): void {
  const { listeProprietaire: list, nomCalcul } = variable
  const doc = list.documentProprietaire
  const svg = doc?.svg
  if (!svg) return
  adoptStyles(styles, svg)
  const field = createHtmlElement('input', {
    type: 'text',
    name: list.id + nomCalcul,
    // A form of the page around the figure would send it.
    form: '',
    readonly: '',
    'aria-label': nomCalcul,
  })
  const panel = createHtmlElement('div', { class: 'kvxVariable' })
  keepKeys(panel)
  panel.append(
    field,
    button(variable, '+', () => {
      variable.incremente()
      follow(variable)
    }),
    button(variable, '-', () => {
      variable.decremente()
      follow(variable)
    }),
    button(variable, '=', () => {
      if (!hooks.editVariable(variable)) askValue(variable)
    }),
  )
  const { x, y } = doc.dimWork ?? doc.dimf
  const { x: left, y: top, width, height } = svg.viewBox.baseVal
  const reduced = width > 0 ? width / svg.width.baseVal.value : 1
  const below = width > 0 ? height - (doc.dimf.y - doc.dimf.top) : 0
  // As large as the figure and what the page shows below it for panels, so that nothing has to be
  // measured: the page may not show it yet.
  const holder = createSvgElement('foreignObject', {
    x: left,
    y: top,
    width: Math.max(Math.floor(x) - rightMargin, 0) * reduced,
    height: Math.max(Math.floor(y) - bottomMargin, 0) * reduced + below,
    style: 'overflow:visible;pointer-events:none',
  })
  // What lies under the panel must not be dragged by it.
  for (const type of ['pointerdown', 'mousedown', 'touchstart'])
    holder.addEventListener(type, event => event.stopPropagation(), { passive: true })
  const corner = createHtmlElement('div', { class: 'kvxCorner', style: `--place:${k}` })
  corner.append(panel)
  holder.append(corner)
  svg.append(holder)
  variable.foreignElt = holder
  variable.editeur = field
  variable.updateDisplay()
}
