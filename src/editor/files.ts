import { CValeur } from '../calculation/objects/CValeur'
import { ask } from '../dialogs/ask'
import { confirm, warn } from '../dialogs/Dialog'
import { fileName } from '../dialogs/fields'
import { firstWidth, isPictureName, readPicture } from '../dialogs/pictureFile'
import { directed, spelt } from '../editing/sentence'
import { figureFileExtension } from '../kernel/base/constants'
import { chooseFile } from '../kernel/base/dom'
import { storeRecentFigure } from '../kernel/base/recentFigures'
import { getText, type TextKey } from '../kernel/base/texts'
import type { Position } from '../kernel/base/values'
import { create } from '../kernel/model/record'
import { CImage } from '../objects/texts/CImage'
import type { KvxApp } from './KvxApp'

/** Before a changed figure goes, the user is asked; an exercise stays where nothing else can be begun. */
export async function mayReplace(app: KvxApp): Promise<boolean> {
  if (app.exercise !== null && !app.lets('newFig')) return false
  return !app.doc.isDirty || (await confirm(app, 'AvertDirty'))
}

/**
 * Opens a figure; a changed one that it replaces stays among the recent figures. Bytes that are none
 * are found out before anything else happens.
 */
function replaceFigure(app: KvxApp, bytes: Uint8Array, name: string): void {
  app.lit(bytes).getBytes()
  if (app.doc.isDirty) {
    const code = app.getBase64Code()
    if (app.desktop) app.desktop.putAway(code)
    else storeRecentFigure(code)
  }
  app.ouvre(bytes)
  app.fileName = name
}

/** Shows the figure of a file; one that cannot be read leaves the present figure as it is. */
export async function openFile(app: KvxApp, file: File): Promise<boolean> {
  try {
    replaceFigure(app, new Uint8Array(await file.arrayBuffer()), file.name.replace(/\.kvf$/i, ''))
    return true
  } catch (error) {
    console.error(error)
    warn(app, (error as Error).message === 'VersionErr' ? 'VersionErr' : 'FichierErr')
    return false
  }
}

export async function openFigure(app: KvxApp): Promise<void> {
  app.activeOutilCapt()
  if (!(await mayReplace(app))) return
  if (app.desktop) {
    app.desktop.send('open')
    return
  }
  const file = await chooseFile(figureFileExtension)
  if (file !== null) await openFile(app, file)
}

const savedText = { 0: 'notres', 1: 'res', none: 'saved' } as const

const tellResult = (app: KvxApp, message: TextKey) => warn(app, message, 'Resultat')

/** Says what an exercise lacks before it can be judged; false where that is nothing. */
async function tellMissing(app: KvxApp): Promise<boolean> {
  // What has vanished from a right answer is there as soon as the figure is dragged back.
  if (app.exercise === null || app.validateAnswer()) return false
  const part = (key: TextKey, missing: readonly string[]) =>
    missing.length === 0 ? [] : [directed(spelt(`${getText(key)}${missing.join(', ')}`))]
  const missing = app.objectConstructed()
    ? [...part('aconst', app.getMissingTypes()), ...part('anom', app.getMissingNames())]
    : [getText('none')]
  if (missing.length === 0) return false
  await warn(app, missing.join('\n'))
  return true
}

/** Milliseconds that a save waits for the one before; a host page that does not answer by then never will. */
const longestSave = 15_000

/** The last save of each editor. */
const saves = new WeakMap<KvxApp, Promise<unknown>>()

/** Hands a figure to the host page after those that were saved before: a slow one would replace it. */
async function handOver(app: KvxApp, save: () => unknown): Promise<void> {
  const before = saves.get(app)
  const done = (async () => {
    const late = new Promise(resolve => setTimeout(resolve, longestSave))
    await Promise.race([before, late]).catch(() => {})
    const answer = (await save()) as Partial<Response> | null | undefined
    // What arrived at another site can have no answer that the page may read: its status is 0.
    if (answer?.ok === false && answer.status !== 0) throw answer
  })()
  saves.set(app, done)
  await done
}

/**
 * The host page takes the figure where it wants to. Otherwise one that was opened from a file is
 * saved under its name, any other is given one. What a tool has only begun is left out, and goes on.
 */
export async function saveFigure(app: KvxApp): Promise<void> {
  const { functionOnSave, avertOnSave } = app.options
  app.nameEditor.hide()
  app.gestionnaire.recordWaiting()
  try {
    if (app.options.preview && (await tellMissing(app))) return
    if (functionOnSave) {
      if (app.hasUnread && !(await confirm(app, 'ReplaceUnread'))) return
      app.hasUnread = false
      const saved = app.gestionnaire.etat
      const result = app.getResult()
      await handOver(app, () => functionOnSave(result))
      // The user may have gone on in the meantime.
      if (saved === app.gestionnaire.etat) app.doc.setDirty(true, false)
      if (avertOnSave) await tellResult(app, savedText[result.score ?? 'none'])
      return
    }
    if (app.options.preview && app.exercise !== null) {
      // Whoever tries an exercise by its address wants to know, and no file.
      if (avertOnSave) await tellResult(app, app.validateAnswer() ? 'solved' : 'notSolved')
      return
    }
    if (app.desktop) {
      app.desktop.send('saveForIcon')
      return
    }
    let name = app.fileName
    if (name === '') {
      const values = await ask(app, { title: 'Save', fields: { name: fileName(' -()') } })
      if (values === null) return
      name = values.name
    }
    app.doc.saveAs(name, app.gestionnaire.etat)
    const { score } = app.getResult()
    if (score !== undefined && avertOnSave) await tellResult(app, savedText[score])
  } catch (error) {
    console.error(error)
    // Host pages reject with what they like.
    const reason = (error as Error | undefined)?.message ?? ''
    await warn(app, `${getText('NotSaved')}\n${reason}`.trim())
  }
}

/** A dropped file: a figure is opened, a picture becomes part of the present one. */
export async function dropFile(app: KvxApp, file: File, at: Position): Promise<void> {
  if (app.isLocked) return
  app.activeOutilCapt()
  if (file.name.toLowerCase().endsWith(`.${figureFileExtension}`)) {
    if (app.options.open && (await mayReplace(app)) && (await openFile(app, file)))
      app.desktop?.send('setnewpath')
    return
  }
  if (!isPictureName(file.name)) return
  try {
    const read = await readPicture(file, app.dimf)
    const picture = create(CImage, app.listePr, {
      ...read,
      xNom: at.x,
      yNom: at.y,
      couleur: app.styles.getCouleur(),
      largeur: new CValeur(app.listePr, firstWidth(read, app.dimf)),
      alignementHorizontal: CImage.alignHorCent,
      alignementVertical: CImage.alignVerCent,
    })
    app.ajouteElement(picture)
    app.gestionnaire.recordBeside('Capt')
  } catch (error) {
    console.error(error)
    await warn(app, 'FichierErr')
  }
}
