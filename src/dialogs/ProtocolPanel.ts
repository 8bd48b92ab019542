import { antecedentsOf } from '../editing/antecedents'
import { infoHist } from '../editing/descriptions'
import { listePourHist } from '../editing/protocol'
import { UiConstants } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { ObjectNatures } from '../kernel/base/kinds'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import type { CElementBase } from '../kernel/model/CElementBase'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { CListeObjets } from '../kernel/model/CListeObjets'
import { dragBy } from './moving'

const isDrawn = (object: CElementBase): object is CElementGraphique =>
  object.estDeNature(ObjectNatures.NTtObj)

/** All that is to be known of an object, a fact a line. */
function story(object: CElementBase): string {
  const lines = infoHist(object).split('\n')
  // A frame says so itself.
  if (isDrawn(object) && !object.existe && lines.at(-1) !== getText('ch18'))
    lines.push(getText('ch18'))
  if (isDrawn(object) && object.masque) lines.push(getText('ObjMas'))
  if (object.estElementFinal) lines.push(`${getText('ObjFin')} ${object.impProto?.getNom() ?? ''}`)
  else if (object.impProto !== null) lines.push(getText('ObjInter'))
  lines.push(`N°html : ${object.index}`)
  return lines.join('\n')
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
  private readonly rows = createHtmlElement('select', { size: '10' })
  private readonly words = createHtmlElement('p', { class: 'words' })
  private readonly steps = this.check('ObjInterm', false)
  private readonly hidden = this.check('ObjMasVis', true)
  private objects: readonly CElementBase[] = []

  constructor(list: CListeObjets, first: number, actions: readonly HTMLElement[]) {
    this.list = list
    this.first = first
    const heading = createHtmlElement('h2', { class: 'title' })
    heading.textContent = getText(this.last < list.longueur() - 1 ? 'ProtoNbMax' : 'ProtoFig')
    dragBy(heading, this.element)
    this.rows.setAttribute('aria-label', heading.textContent)
    this.rows.addEventListener('change', () => this.show())
    const to = (sign: string, key: TextKey, row: () => number) =>
      panelButton(sign, key, () => this.go(row()))
    const moves = createHtmlElement('div', { class: 'moves' })
    moves.append(
      to('⇤', 'ProtoFirst', () => 0),
      to('←', 'ProtoPrevious', () => this.rows.selectedIndex - 1),
      to('→', 'ProtoNext', () => this.rows.selectedIndex + 1),
      to('⇥', 'ProtoLast', () => this.objects.length - 1),
    )
    const acts = createHtmlElement('div', { class: 'acts' })
    acts.append(...actions)
    const checks = [this.steps, this.hidden].map(({ parentElement }) => parentElement as Element)
    this.element.append(heading, this.rows, moves, this.words, ...checks, acts)
  }

  private get last(): number {
    return Math.min(this.list.longueur(), UiConstants.nbObjMaxProto) - 1
  }

  get selected(): CElementBase | undefined {
    return this.objects[this.rows.selectedIndex]
  }

  private check(key: TextKey, on: boolean): HTMLInputElement {
    const label = createHtmlElement('label')
    const box = createHtmlElement('input', { type: 'checkbox' })
    box.checked = on
    box.addEventListener('change', () => this.refresh())
    label.append(box, getText(key))
    return box
  }

  private go(row: number): void {
    this.rows.selectedIndex = Math.min(Math.max(row, 0), this.objects.length - 1)
    this.show()
  }

  select(object: CElementBase): void {
    const row = this.objects.indexOf(object)
    if (row !== -1) this.go(row)
  }

  /** Lists the objects anew; the selected one stays, or the next one takes its place. */
  refresh(): void {
    const { selected, rows } = this
    const row = rows.selectedIndex
    const { pointeurs, noms } = listePourHist(this.list, this.first, this.steps.checked, this.last)
    this.objects = pointeurs
    rows.replaceChildren(
      ...noms.map((text, k) => {
        const option = createHtmlElement('option')
        option.textContent = pointeurs[k].estElementIntermediaire() ? `* ${text}` : text
        return option
      }),
    )
    const now = selected === undefined ? -1 : pointeurs.indexOf(selected)
    this.go(now !== -1 ? now : row === -1 ? pointeurs.length : row)
  }

  /** Lets the figure be seen as it was when the selected object was made. */
  private show(): void {
    const { selected, hidden } = this
    this.words.textContent = selected === undefined ? '' : story(selected)
    const end = selected?.index ?? this.list.longueur()
    const sources = new Set(selected === undefined ? [] : antecedentsOf(selected))
    this.mark(object => ({
      kvxLater: object.index > end || (object.masque && !hidden.checked),
      kvxChosen: object === selected,
      kvxOffered: sources.has(object),
    }))
  }

  /** Leaves the figure as it is without a protocol. */
  close(): void {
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

/** A small button with a sign, which its text explains. */
export function panelButton(sign: string, key: TextKey, act: () => void): HTMLButtonElement {
  const label = getTitle(key)
  const button = createHtmlElement('button', {
    ...{ type: 'button', class: 'sign', title: label, 'aria-label': label },
  })
  button.textContent = sign
  button.addEventListener('click', act)
  return button
}
