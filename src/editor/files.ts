import { confirm, warn } from '../dialogs/Dialog'
import { ask, choice, text } from '../dialogs/form'
import { figureFileExtension, uniteDegre } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { base64Decode } from '../kernel/base/figureCode'
import { recentFigures, storeRecentFigure } from '../kernel/base/recentFigures'
import { getNatImage } from '../kernel/base/stream'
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

/** The kinds of new figure, by their text keys. */
const kinds: Partial<Record<TextKey, (unit: Unit) => Recipe>> = {
  newFig1: unit => orthonormal(unit, { grid: 'dots' }),
  newFig3: unit => orthonormal(unit, { grid: 'lines' }),
  newFig4: unit => withUnit(unit),
  newFig5: unit => empty(unit),
  newFig8: unit => free(unit, { grid: 'dots' }),
  newFig9: unit => free(unit, { vectors: true, grid: 'dots' }),
}
Object.values(basicFigures).forEach((recipe, n) => {
  kinds[`fig${n}` as TextKey] = recipe
})

/** Before a changed figure goes, the user is asked. */
async function mayReplace(app: KvxApp): Promise<boolean> {
  return !app.doc.isDirty || (await confirm(app, 'AvertDirty'))
}

/** Opens a figure; a changed one that it replaces stays among the recent figures. */
function replaceFigure(app: KvxApp, bytes: Uint8Array, name = ''): void {
  const replaced = app.doc.isDirty ? app.getBase64Code() : null
  app.ouvre(bytes)
  app.fileName = name
  storeRecentFigure(replaced)
}

export async function newFigure(app: KvxApp): Promise<void> {
  app.activeOutilCapt()
  if (!(await mayReplace(app))) return
  const unit: Unit = app.listePr.uniteAngle === uniteDegre ? 'degree' : 'radian'
  const recent = recentFigures()
  const shown = new Intl.DateTimeFormat(getUiLanguage(), { dateStyle: 'long', timeStyle: 'short' })
  const options = [
    ...(Object.keys(kinds) as TextKey[]).map(key => [key, getText(key)] as const),
    ...recent.map(
      ({ time }, n) => [`recent${n}`, `${getText('FigOf')} ${shown.format(time)}`] as const,
    ),
  ]
  const values = await ask(app, app.listePr, {
    title: 'NewFig',
    fields: {
      kind: choice('newFigKind', options),
      unit: choice<Unit>(
        'UniteAngFig',
        [
          ['degree', getText('Degre')],
          ['radian', getText('Radian')],
        ],
        unit,
      ),
    },
  })
  if (values === null) return
  const kept = /^recent(\d)$/.exec(values.kind)
  replaceFigure(
    app,
    kept === null
      ? (kinds[values.kind as TextKey] ?? empty)(values.unit).doc.getBytes()
      : base64Decode(recent[Number(kept[1])].code),
  )
}

/** Shows the figure of a file; one that cannot be read leaves the present figure as it is. */
export async function openFile(app: KvxApp, file: File): Promise<void> {
  try {
    replaceFigure(app, new Uint8Array(await file.arrayBuffer()), file.name.split('.')[0])
  } catch (error) {
    console.error(error)
    await warn(app, (error as Error).message === 'VersionErr' ? 'VersionErr' : 'FichierErr')
  }
}

export async function openFigure(app: KvxApp): Promise<void> {
  app.activeOutilCapt()
  if (!(await mayReplace(app))) return
  const input = createHtmlElement('input', { type: 'file', accept: `.${figureFileExtension}` })
  input.addEventListener('change', () => {
    const file = input.files?.[0]
    if (file) openFile(app, file)
  })
  input.click()
}

const fileName = /^[\w \-()]+$/

/**
 * The host page takes the figure where it wants to. Otherwise one that was opened from a file is
 * saved under its name, any other is given one.
 */
export async function saveFigure(app: KvxApp): Promise<void> {
  const { functionOnSave, avertOnSave } = app.options
  if (functionOnSave) {
    const result = app.getResult()
    if (avertOnSave) await warn(app, 'saved')
    functionOnSave(result)
    app.doc.setDirty(true, false)
    return
  }
  let name = app.fileName
  if (name === '') {
    const check = (typed: string) => (fileName.test(typed) ? null : 'NomFichierErr')
    const fields = { name: text('saveDlg1', { check }) }
    const values = await ask(app, app.listePr, { title: 'Save', fields })
    if (values === null) return
    name = values.name
  }
  app.abandonne()
  app.nameEditor.hide()
  app.doc.saveAs(name)
}

const pictureFile = /\.(png|jpe?g|gif)$/i

/** A dropped file: a figure is opened, a picture becomes part of the present one. */
export async function dropFile(app: KvxApp, file: File, at: Position): Promise<void> {
  app.activeOutilCapt()
  if (file.name.toLowerCase().endsWith(`.${figureFileExtension}`)) {
    if (app.options.open && (await mayReplace(app))) await openFile(app, file)
    return
  }
  if (!pictureFile.test(file.name)) return
  try {
    const { width, height } = await createImageBitmap(file)
    const picture = create(CImage, app.listePr, {
      ...{ xNom: at.x, yNom: at.y, width, height },
      couleur: app.styles.getCouleur(),
      image: new Uint8Array(await file.arrayBuffer()),
      natImage: getNatImage(file.name.split('.').pop() ?? ''),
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
