/*
 * Opens the dialogs for a figure's numbers: one list for changing, deleting and reordering them,
 * another for renaming. Both hand a title, a mask of kinds and their deeds to the same list
 * dialog, which refills itself after a deed that did something. A deed first alters the figure and
 * then records the step with the app's gestionnaire. Apart from that, a hook installed on import
 * opens a variable's form from the figure itself, finding the editor through a map from SVG
 * element to app.
 */
import { canTakeName } from '../calculation/language/renaming'
import type { CCalculAncetre } from '../calculation/objects/CValDyn'
import { ask } from '../dialogs/ask'
import { confirm, openDialog, warn } from '../dialogs/Dialog'
import { input, straightened } from '../dialogs/fields'
import { isModifiable, modification } from '../dialogs/modification'
import { variableValueForm } from '../dialogs/numberForms'
import { showToast, tellAbsent } from '../dialogs/toast'
import { getNom } from '../editing/describe/composedNames'
import { infoHist } from '../editing/descriptions'
import { reclasseVersDebutAvecDependants, reclasseVersFinAvecDependants } from '../editing/order'
import { select } from '../editing/queries'
import { detruitDependants, lostWith } from '../editing/remove'
import { createHtmlElement, isComposing } from '../kernel/base/dom'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import { getText, getTitle, type TextKey } from '../kernel/base/texts'
import { installHooks } from '../kernel/hooks'
import type { CElementBase } from '../kernel/model/CElementBase'
import { withoutReserved } from '../kernel/model/reserved'
import type { KvxApp } from './KvxApp'

/** Has the user change an object by the form that it was made with; false if nothing was changed. */
async function change(
  app: KvxApp,
  object: CElementBase,
  form = modification(object),
): Promise<boolean> {
  // Without a form for the object, entered is falsy and the result is false, just as when ask
  // gives nothing back.
  const entered = form && (await ask(app, form, object))
  if (!entered) return false
  app.modifie(object, entered as Partial<CElementBase>)
  tellAbsent(app, object)
  app.gestionnaire.recordBeside('ModifObj')
  return true
}

/**
 * Keyed weakly by the SVG element, so an entry can go away with its figure and nothing has to
 * unregister an editor.
 */
const editors = new WeakMap<SVGElement, KvxApp>()

/** The "=" of a variable's panel opens its form where an editor shows the figure. */
export function editVariablesOf(app: KvxApp): void {
  editors.set(app.svg, app)
}

installHooks({
  editVariable(variable) {
    const svg = variable.listeProprietaire.documentProprietaire?.svg
    const app = svg && editors.get(svg)
    if (!app) return false
    // For a free variable the form stays undefined, so the default parameter of change takes the
    // one from modification. A variable that isn't the user's own, or a locked editor, gets
    // variableValueForm.
    const isFree = app.isOwn(variable) && !app.isLocked
    const form = isFree ? undefined : variableValueForm
    // False is kept for a figure without an editor. Here the request was taken, but an open dialog
    // keeps a second one from opening, and the animations run on.
    if (app.dlg.length > 0) return true
    // An animation gives back the value that it began with when it ends.
    app.listePr.arreteMacros()
    change(app, variable, form)
    return true
  },
})

/** Something that can be done with the number that is chosen in a list. */
interface Deed {
  readonly label: TextKey
  /**
   * A deed without this counts as possible for whatever is chosen, since the result is compared
   * with false.
   */
  possible?(object: CElementBase): boolean
  /** Gives the object to be chosen then; null when nothing was done. */
  act(object: CElementBase): Promise<CElementBase | null> | CElementBase | null
}

interface NumberList {
  readonly title: TextKey
  readonly kinds: NatureMask
  /** The first one answers the Enter key and a double click. */
  readonly deeds: readonly Deed[]
  /** What stands beside the list, and is told of each choice. */
  readonly more?: { readonly element: HTMLElement; show(object: CElementBase): void }
}

/** A list of numbers that stays open while one after another is dealt with. */
async function openList(app: KvxApp, { title, kinds, deeds, more }: NumberList): Promise<void> {
  const list = createHtmlElement('select', { size: '12', 'aria-label': getTitle(title) })
  const info = createHtmlElement('output', { 'aria-label': getText('ChoixValeurDlg3') })
  let objects: readonly CElementBase[] = []
  const chosen = (): CElementBase | undefined => objects[list.selectedIndex]

  // Reads buttons, which is declared further down, so it must not run before that; the first call
  // comes from the fill near the end.
  const show = () => {
    const object = chosen()
    info.textContent = object ? infoHist(object) : ''
    buttons.forEach((button, i) => {
      button.disabled = !object || deeds[i].possible?.(object) === false
    })
    if (object) more?.show(object)
  }
  // Queries the figure again, since a deed may have renamed, moved or removed objects. When wanted
  // is gone, the old position is clamped to the end: after deleting index 4 of 5, min(4, 3)
  // chooses 3. With no objects left it is -1 and the buttons are disabled. Setting selectedIndex
  // from code fires no input event, hence the call of show.
  const fill = (wanted: CElementBase | null, position: number) => {
    objects = select(app.listePr, { calculation: kinds }).filter(object => app.isOwn(object))
    list.replaceChildren(...objects.map(object => new Option(getNom(object))))
    const at = wanted ? objects.indexOf(wanted) : -1
    list.selectedIndex = at === -1 ? Math.min(position, objects.length - 1) : at
    show()
  }
  // Checks possible again because Enter and a double click get here without passing a button that
  // may be disabled. A deed that gives null leaves the list unfilled and the choice as it was.
  const perform = async (deed: Deed) => {
    const object = chosen()
    if (!object || deed.possible?.(object) === false) return
    const position = list.selectedIndex
    const next = await deed.act(object)
    if (next) fill(next, position)
    // What was refused is mended where it was typed.
    if (next || !content.contains(document.activeElement)) list.focus()
  }
  const buttons = deeds.map(deed => {
    const button = createHtmlElement('button', { type: 'button', class: 'deed' })
    button.textContent = getTitle(deed.label)
    button.addEventListener('click', () => perform(deed))
    return button
  })
  list.addEventListener('input', show)
  list.addEventListener('dblclick', () => perform(deeds[0]))
  const content = createHtmlElement('div', { class: 'kvxNumbers' })
  const beside = createHtmlElement('div', { class: 'beside' })
  if (more) beside.append(more.element)
  beside.append(...buttons, info)
  content.append(list, beside)
  content.addEventListener('keydown', event => {
    // Enter on a button is left to that button's own click; otherwise the first deed would run
    // whichever button has the focus. During composition the key belongs to the input method.
    const isPress = event.target instanceof HTMLButtonElement
    if (event.key !== 'Enter' || isPress || isComposing(event)) return
    event.preventDefault()
    event.stopPropagation()
    perform(deeds[0])
  })
  fill(null, 0)
  const close = { label: getText('Fermer'), act: () => true }
  await openDialog(app, getTitle(title), [content], [close], { beside: true })
}

/** All numbers of the figure, to be changed, deleted and put into another order. */
export async function listNumbers(app: KvxApp): Promise<void> {
  app.activeOutilCapt()
  const kinds = CalcNatures.NTtObjNum
  // isOwn is passed detached from its object, so app goes along as the this value.
  if (app.exercise !== null && !select(app.listePr, { calculation: kinds }).some(app.isOwn, app)) {
    await warn(app, 'NoObjNum')
    return
  }
  const reclass = (
    label: 'ReclassDebObjGra' | 'ReclassFinObjGra',
    move: typeof reclasseVersDebutAvecDependants,
    done: TextKey,
  ): Deed => ({
    label,
    // What an exercise gives is known by its place.
    possible: object =>
      app.exercise === null && object.estDeNatureCalcul(CalcNatures.NTtObjNumSaufConst),
    act(object) {
      const moved = move(app.listePr, object)
      showToast(app, { title: moved ? done : 'AvertRecImp', type: moved ? 'success' : 'warning' })
      if (moved) app.gestionnaire.recordBeside(label)
      return moved ? object : null
    },
  })
  await openList(app, {
    title: 'ObjNum',
    kinds,
    deeds: [
      {
        label: 'Modifier',
        possible: isModifiable,
        act: async object => ((await change(app, object)) ? object : null),
      },
      {
        label: 'Supprimer',
        possible: object => !object.estDeNatureCalcul(CalcNatures.NCalculReelConstant),
        // Gives back the object although it has just been removed: null would leave the old list
        // standing, whereas fill doesn't find this one and chooses what now stands at its
        // position.
        async act(object) {
          const { listePr: list } = app
          if (lostWith(list, object).length > 1 && !(await confirm(app, 'ch37'))) return null
          detruitDependants(list, object)
          app.gestionnaire.recordBeside('Supprimer')
          return object
        },
      },
      reclass('ReclassDebObjGra', reclasseVersDebutAvecDependants, 'AvertRecDeb'),
      reclass('ReclassFinObjGra', reclasseVersFinAvecDependants, 'AvertRecFin'),
    ],
  })
}

/** Gives numbers other names, one after another; whatever uses or shows them follows. */
export function renameNumbers(app: KvxApp): Promise<void> {
  app.activeOutilCapt()
  const field = input('text', { dir: 'auto', 'aria-label': getText('RenCalcDlg') })
  const problem = createHtmlElement('span', { class: 'problem', role: 'alert' })
  const element = createHtmlElement('label', { class: 'rename' })
  element.append(field, problem)
  const tell = (error: TextKey | null) => {
    field.classList.toggle('wrong', error !== null)
    problem.textContent = error === null ? '' : getText(error)
  }
  field.addEventListener('input', () => tell(null))
  return openList(app, {
    title: 'RenommerCalcul',
    kinds: CalcNatures.NTtCalcNommeSaufConst,
    more: {
      element,
      // Runs at a new choice and after a refill, so the field starts from the current name and an
      // old error goes away.
      show(object) {
        field.value = object.getNom()
        tell(null)
      },
    },
    deeds: [
      {
        label: 'Renommer',
        act(object) {
          const value = object as CCalculAncetre
          const nomCalcul = straightened(field.value)
          if (!canTakeName(withoutReserved(app.listePr), value, nomCalcul)) {
            tell('NomInvalide')
            // The focus stays here after a refusal, because perform then moves it to the list only
            // if it is outside the dialog's content.
            field.focus()
            return null
          }
          app.modifie(value, { nomCalcul })
          app.gestionnaire.recordBeside('RenommerCalcul')
          return value
        },
      },
    ],
  })
}
