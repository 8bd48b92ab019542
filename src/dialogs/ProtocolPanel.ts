import { antecedentDirect, antecedentsOf } from '../editing/antecedents'
import { absence, info, infoHist } from '../editing/descriptions'
import { listePourHist } from '../editing/protocol'
import { spelt } from '../editing/sentence'
import { UiConstants } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { ObjectNatures } from '../kernel/base/kinds'
import { addQueue } from '../kernel/base/queue'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { setReady4Typesetting } from '../kernel/model/listDisplay'
import { dragBy } from './moving'
import { RowList } from './RowList'

const isDrawn = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(ObjectNatures.NTtObj)

/** All that is to be known of an object, a fact a line. */
function story(object: CElementBase): string {
  const lines = infoHist(object).split('\n')
  if (isDrawn(object) && object.tag !== '')
    lines.push(`${spelt(`${getText('tag')} :`)} ${object.tag}`)
  // A frame says so itself.
  if (isDrawn(object) && !object.existe && lines.at(-1) !== absence(object))
    lines.push(absence(object))
  if (isDrawn(object) && object.masque) lines.push(getText('ObjMas'))
  if (object.estElementFinal) lines.push(`${getText('ObjFin')} ${object.impProto?.titre}`)
  else if (object.impProto !== null) lines.push(getText('ObjInter'))
  lines.push(getText('numHtml', { n: object.index }))
  return lines.join('\n')
}

/** A button that does something to the selected object. */
export interface PanelAction {
  readonly button: HTMLButtonElement
  can(object: CElementBase): boolean
}

/**
 * The construction of a figure, object by object. The figure shows what there was up to the selected
 * one. Only marks on its drawings tell which those are: nothing of the figure itself changes.
 */
export class ProtocolPanel {
  readonly element = createHtmlElement('aside', { class: 'kvxPanel protocol' })
  private readonly list: CListeObjets
  /** Where the listed objects begin. */
  private readonly first: number
  private readonly actions: readonly PanelAction[]
  private readonly heading = createHtmlElement('h2', { class: 'title' })
  private readonly count = createHtmlElement('p', { class: 'count' })
  private readonly rows: RowList
  private readonly words = createHtmlElement('p', { class: 'words' })
  private readonly steps = this.check('ObjInterm', false)
  private readonly hidden = this.check('ObjMasVis', true)
  private objects: readonly CElementBase[] = []
  /** Steps of applied constructions that are drawn now. */
  private drawn: readonly CElementGraphique[] = []

  /** Where all of the figure is listed, the first action is also that of a row that is pressed twice. */
  constructor(
    list: CListeObjets,
    first: number,
    actions: readonly PanelAction[],
    close: HTMLButtonElement,
  ) {
    this.list = list
    this.first = first
    this.actions = actions
    dragBy(this.heading, this.element)
    this.rows = new RowList(`${list.id}-protocol`, {
      changed: () => this.show(),
      entered: () => {
        if (first === 0) actions[0]?.button.click()
      },
    })
    const to = (sign: string, key: TextKey, row: () => number) =>
      panelButton(sign, key, () => this.rows.select(row()))
    const moves = createHtmlElement('div', { class: 'moves' })
    moves.append(
      to('⇤', 'ProtoFirst', () => 0),
      to('←', 'ProtoPrevious', () => this.rows.selected[0] - 1),
      to('→', 'ProtoNext', () => this.rows.selected[0] + 1),
      to('⇥', 'ProtoLast', () => this.objects.length - 1),
    )
    const acts = createHtmlElement('div', { class: 'acts' })
    acts.append(...actions.map(({ button }) => button))
    const checks = createHtmlElement('div', { class: 'checks' })
    // Pupils see the whole of their own work, but nothing of what their tools are made of.
    const boxes = first === 0 ? [this.steps, this.hidden] : [this.hidden]
    checks.append(...boxes.map(({ parentElement }) => parentElement as Element))
    this.count.hidden = first > 0
    this.element.append(
      ...[this.heading, close, this.count, this.rows.element, moves, this.words, checks, acts],
    )
  }

  private get last(): number {
    return Math.min(this.list.longueur(), UiConstants.nbObjMaxProto) - 1
  }

  /** One object, or two in their order. */
  get selected(): readonly CElementBase[] {
    return this.rows.selected.map(row => this.objects[row])
  }

  private check(key: TextKey, on: boolean): HTMLInputElement {
    const label = createHtmlElement('label')
    const box = createHtmlElement('input', { type: 'checkbox' })
    box.checked = on
    box.addEventListener('change', () => {
      // Formulas among the steps have never been typeset.
      setReady4Typesetting(this.list, true, this.steps.checked)
      addQueue(() => this.refresh(), this.list.id)
    })
    label.append(box, getText(key))
    return box
  }

  select(object: CElementBase): void {
    const row = this.objects.indexOf(object)
    if (row !== -1) this.rows.select(row)
  }

  /** Lists the objects anew; what is selected stays, or the next one takes its place. */
  refresh([object, other] = this.selected): void {
    const { rows, list, heading } = this
    // The tool can have been left while the figure was being drawn.
    if (!this.element.isConnected) return
    const [row = Number.POSITIVE_INFINITY] = rows.selected
    const size = list.longueur()
    heading.textContent = getText(this.last < size - 1 ? 'ProtoNbMax' : 'ProtoFig')
    rows.element.setAttribute('aria-label', heading.textContent)
    this.count.textContent = spelt(`${getTitle('objets')}\u00a0: ${size}`)
    const { pointeurs, noms } = listePourHist(list, this.first, this.steps.checked, this.last)
    this.objects = pointeurs
    rows.show(noms.map((text, k) => (pointeurs[k].estElementIntermediaire() ? `* ${text}` : text)))
    const now = pointeurs.indexOf(object)
    rows.select(now === -1 ? row : now, pointeurs.indexOf(other))
    // A dialog has been closed.
    if (!(this.element.getRootNode() as ParentNode).querySelector(':focus')) this.focus()
  }

  /** Stands where another one stood, with the same choices. */
  follow({ element, steps, hidden }: ProtocolPanel): void {
    this.element.style.cssText = element.style.cssText
    this.steps.checked = steps.checked
    this.hidden.checked = hidden.checked
    setReady4Typesetting(this.list, true, steps.checked)
  }

  focus(): void {
    this.rows.element.focus({ preventScroll: true })
  }

  /** Draws the listed steps of applied constructions, which are seen nowhere else. */
  private drawSteps(): void {
    const doc = this.list.documentProprietaire
    if (!doc?.svg) return
    for (const step of this.drawn) step.removegElement(doc.svg)
    this.drawn = this.objects.filter(isDrawn).filter(object => object.estElementIntermediaire())
    for (const step of this.drawn) step.creeAffichage(doc.svg, false, doc.couleurFond)
  }

  /** Lets the figure be seen as it was when the last of the selected objects was made. */
  private show(): void {
    const { selected, hidden, actions } = this
    this.drawSteps()
    const isAlone = selected.length === 1
    this.words.textContent = selected.map(isAlone ? story : info).join('\n')
    const end = selected.at(-1)?.index ?? this.list.longueur()
    // An image shows what makes it, too: the centre, the axis, the vector.
    const made = isAlone ? [selected[0], antecedentDirect(selected[0])] : []
    const sources = new Set(made.flatMap(antecedentsOf))
    this.mark(object => ({
      kvxLater: object.index > end || (object.masque && !hidden.checked),
      kvxChosen: selected.includes(object),
      kvxOffered: sources.has(object),
    }))
    for (const { button, can } of actions) button.disabled = !selected.every(can)
    // Keys would go nowhere.
    if (this.element.querySelector(':disabled:focus')) this.focus()
  }

  /** Leaves the figure as it is without a protocol. */
  close(): void {
    this.objects = []
    this.drawSteps()
    this.mark(() => ({ kvxLater: false, kvxChosen: false, kvxOffered: false }))
  }

  private mark(marks: (object: CElementGraphique) => Readonly<Record<string, boolean>>): void {
    for (const object of this.list.col) {
      if (!isDrawn(object) || object.index < this.first) continue
      for (const [name, on] of Object.entries(marks(object)))
        for (const drawn of [object.g, object.gname]) drawn?.classList.toggle(name, on)
    }
  }
}

/** A small button with a sign or a picture, which its text explains. */
export function panelButton(
  sign: string | Element,
  key: TextKey,
  act: () => void,
): HTMLButtonElement {
  const label = getTitle(key)
  const button = createHtmlElement('button', {
    type: 'button',
    class: 'sign',
    title: label,
    'aria-label': label,
  })
  button.append(sign)
  button.addEventListener('click', act)
  return button
}
