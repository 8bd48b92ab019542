import { CValeur } from '../calculation/objects/CValeur'
import { ask } from '../dialogs/ask'
import { confirm, warn } from '../dialogs/Dialog'
import { choice, text } from '../dialogs/fields'
import { firstWidth, isPictureName, readPicture } from '../dialogs/pictureFile'
import { figureFileExtension, uniteDegre } from '../kernel/base/constants'
import { chooseFile } from '../kernel/base/dom'
import { base64Decode } from '../kernel/base/figureCode'
import { recentFigures, storeRecentFigure } from '../kernel/base/recentFigures'
import { getText, getUiLanguage, type TextKey } from '../kernel/base/texts'
import type { Position } from '../kernel/base/values'
import { create } from '../kernel/model/record'
import { CImage } from '../objects/texts/CImage'
import { basicFigures } from '../player/figures/basic'
import { frameFigures } from '../player/figures/frames'
import type { Recipe } from '../player/figures/Recipe'
import type { KvxApp } from './KvxApp'

const { empty, withUnit, orthonormal, free } = frameFigures
type Unit = 'degree' | 'radian'
/** A figure for an angle unit; one that was kept has its own. */
type NewFigure = (unit: Unit) => Uint8Array<ArrayBuffer>

const made = (key: TextKey, recipe: (unit: Unit) => Recipe): readonly [NewFigure, TextKey] => [
  unit => recipe(unit).doc.getBytes(),
  key,
]

/** The kinds of new figure. */
const kinds = [
  made('newFig1', unit => orthonormal(unit, { grid: 'dots' })),
  made('newFig3', unit => orthonormal(unit, { grid: 'lines' })),
  made('newFig4', unit => withUnit(unit)),
  made('newFig5', unit => empty(unit)),
  made('newFig8', unit => free(unit, { grid: 'dots' })),
  made('newFig9', unit => free(unit, { vectors: true, grid: 'dots' })),
  ...Object.values(basicFigures).map((recipe, n) => made(`fig${n}` as TextKey, recipe)),
]

/** Before a changed figure goes, the user is asked. */
async function mayReplace(app: KvxApp): Promise<boolean> {
  return !app.doc.isDirty || (await confirm(app, 'AvertDirty'))
}

/**
 * Opens a figure; a changed one that it replaces stays among the recent figures. Bytes that are none
 * are found out before anything else happens.
 */
function replaceFigure(app: KvxApp, bytes: Uint8Array, name = '', centred = false): void {
  app.lit(bytes).getBytes()
  if (app.doc.isDirty) storeRecentFigure(app.getBase64Code())
  app.ouvre(bytes, false, centred)
  app.fileName = name
}

export async function newFigure(app: KvxApp): Promise<void> {
  app.activeOutilCapt()
  if (!(await mayReplace(app))) return
  const now: Unit = app.listePr.uniteAngle === uniteDegre ? 'degree' : 'radian'
  const shown = new Intl.DateTimeFormat(getUiLanguage(), { dateStyle: 'long', timeStyle: 'short' })
  const recent = recentFigures().map(
    ({ code, time }) =>
      [() => base64Decode(code), `${getText('FigOf')} ${shown.format(time)}`] as const,
  )
  const options: readonly (readonly [NewFigure, string])[] = [
    ...kinds.map(([figure, key]) => [figure, getText(key)] as const),
    ...recent,
  ]
  const units: readonly (readonly [Unit, string])[] = [
    ['degree', getText('Degre')],
    ['radian', getText('Radian')],
  ]
  const values = await ask(app, {
    title: 'NewFig',
    fields: {
      figure: choice('newFigKind', options),
      unit: choice('UniteAngFig', units, () => now),
    },
  })
  if (values === null) return
  const { figure, unit } = values
  replaceFigure(
    app,
    figure(unit),
    '',
    kinds.some(([kind]) => kind === figure),
  )
  app.desktop?.send('resetdoc')
}

/** Shows the figure of a file; one that cannot be read leaves the present figure as it is. */
export async function openFile(app: KvxApp, file: File): Promise<boolean> {
  try {
    replaceFigure(app, new Uint8Array(await file.arrayBuffer()), file.name.split('.')[0])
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

const fileName = /^[\w \-()]+$/

/**
 * The host page takes the figure where it wants to. Otherwise one that was opened from a file is
 * saved under its name, any other is given one. What a tool has only begun is left out, and goes on.
 */
export async function saveFigure(app: KvxApp): Promise<void> {
  const { functionOnSave, avertOnSave } = app.options
  app.nameEditor.hide()
  try {
    if (functionOnSave) {
      if (app.hasUnread && !(await confirm(app, 'ReplaceUnread'))) return
      app.hasUnread = false
      const saved = app.gestionnaire.etat
      await functionOnSave(app.getResult())
      // The user may have gone on in the meantime.
      if (saved === app.gestionnaire.etat) app.doc.setDirty(true, false)
      if (avertOnSave) await warn(app, 'saved')
      return
    }
    if (app.desktop) {
      app.desktop.send('saveForIcon')
      return
    }
    let name = app.fileName
    if (name === '') {
      const check = (typed: string) => (fileName.test(typed) ? null : 'NomFichierErr')
      const fields = { name: text('saveDlg1', { check }) }
      const values = await ask(app, { title: 'Save', fields })
      if (values === null) return
      name = values.name
    }
    app.doc.saveAs(name, app.gestionnaire.etat)
  } catch (error) {
    console.error(error)
    await warn(app, (error as Error).message)
  }
}

/** A dropped file: a figure is opened, a picture becomes part of the present one. */
export async function dropFile(app: KvxApp, file: File, at: Position): Promise<void> {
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
      ...{ xNom: at.x, yNom: at.y, couleur: app.styles.getCouleur() },
      largeur: new CValeur(app.listePr, firstWidth(read, app.dimf)),
      alignementHorizontal: CImage.alignHorCent,
      alignementVertical: CImage.alignVerCent,
    })
    app.ajouteElement(picture)
    app.gestionnaire.enregistreFigureEnCours('Capt')
  } catch (error) {
    console.error(error)
    await warn(app, 'FichierErr')
  }
}
