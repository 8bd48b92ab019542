/*
 * Builds the dialog for the options of figure and editor and puts its answers into effect. Three
 * groups of fields, for the figure, the editor and exported pictures, are merged into one object
 * that ask shows, and ask gives back the values under the same names, or null. Links are
 * different: they open something of their own and act at once, whatever becomes of the dialog
 * around them. In an exercise the groups for figure and pictures are left out, so their values may
 * be used only where the figure is the user's own. Changes to a figure go through changeFigure,
 * which records them as a step.
 */
import { ask } from '../dialogs/ask'
import { characters } from '../dialogs/characters'
import { checkbox, choice, constant, type Field, input, when } from '../dialogs/fields'
import { paceFields } from '../dialogs/macroForms'
import { pictureField } from '../dialogs/pictureFields'
import { select } from '../editing/queries'
import { utilisablePourDemarrage } from '../editing/roles'
import { colorFromString, type RgbaColor } from '../kernel/base/colors'
import { type AngleUnit, uniteDegre, uniteRadian } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { ObjectNatures } from '../kernel/base/kinds'
import { mostTextBytes, nat_noImage, Utf8Codec } from '../kernel/base/stream'
import {
  getText,
  getTitle,
  getUiLanguage,
  type Language,
  supportedLanguages,
  type TextKey,
} from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { create } from '../kernel/model/record'
import type { CMacro } from '../objects/macros/CMacro'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CImage } from '../objects/texts/CImage'
import { showAbout, showShortcuts } from './about'
import { leastFrame } from './ExportFrame'
import { openPage, webSite } from './help'
import type { KvxApp } from './KvxApp'
import { keptSettings, type Settings, type StartFigure, startFigures } from './options'
import { chooseTools } from './toolChoice'

/** Something that is chosen in a dialog of its own, and then holds at once. */
const link = (label: TextKey, act: () => unknown): Field<undefined> => ({
  label,
  // The button carries only an ellipsis, so its aria-label has to say what it opens. It yields no
  // value, because act has done its work by the time the dialog is accepted.
  build() {
    const element = createHtmlElement('button', {
      type: 'button',
      class: 'link',
      'aria-label': getTitle(label),
    })
    element.textContent = '…'
    element.addEventListener('click', async () => {
      await act()
      // Other rows can depend on it.
      element.dispatchEvent(new Event('input', { bubbles: true }))
    })
    return { element, read: () => ({ value: undefined }) }
  },
})

/** Only to be read. */
const shown = (label: TextKey, words: string): Field<undefined> => ({
  label,
  // Gives a value of undefined, so that it can stand among the other fields without contributing
  // an answer.
  build() {
    const element = createHtmlElement('output', { dir: 'ltr' })
    element.textContent = words
    return { element, read: () => ({ value: undefined }) }
  },
})

const colour = (label: TextKey, start: RgbaColor): Field<RgbaColor> => ({
  label,
  // The colour read is a new object even if nobody changed it, so colours have to be compared by
  // hex() and not by identity.
  build() {
    const element = input('color', { value: start.hex() })
    return { element, read: () => ({ value: colorFromString(element.value) }) }
  },
})

const figureText = (start: string): Field<string> => ({
  label: 'TextFig',
  build() {
    const element = createHtmlElement('div', { class: 'kvxText' })
    const area = createHtmlElement('textarea', { rows: 12, wrap: 'off', dir: 'auto' })
    area.value = start
    element.append(
      area,
      characters(area, () => false),
    )
    return {
      element,
      // The limit counts UTF-8 bytes, not characters: an é takes two. A text of exactly
      // mostTextBytes passes; a longer one gives an error in place of a value.
      read: () =>
        Utf8Codec.encode(area.value).length <= mostTextBytes
          ? { value: area.value }
          : { error: 'TexteLong' },
    }
  },
})

/** Records a change of the figure's own options, and shows the figure with it. */
function changeFigure(app: KvxApp, label: TextKey, values: Partial<KvxApp['doc']>): void {
  // The values are set before the record is taken, so that the step contains them. Whatever else
  // belongs to the same step, such as changes in listePr, has to be made before this is called.
  Object.assign(app.doc, values)
  app.gestionnaire.recordBeside(label)
  app.gestionnaire.renouvelle()
}

/** Texts that hide what is behind them do so in the colour of the paper: they take the new one. */
function recolour({ listePr, doc }: KvxApp, paper: RgbaColor): void {
  // Read from the document, so this must run while it still has the old paper. From #ffffff to
  // #ffeecc, a white text that hides its background follows, and a yellow one stays yellow.
  const before = doc.couleurFond.hex()
  // The prototypes have lists of objects of their own, whose texts follow the paper too.
  for (const { col } of [listePr, ...doc.tablePrototypes])
    for (const text of col)
      if (text instanceof CAffLiePt && text.effacementFond && text.couleurFond.hex() === before)
        text.couleurFond = paper
}

async function chooseText(app: KvxApp): Promise<void> {
  // The field is named like the property of the document, so the answers can be assigned to it as
  // they are.
  const fields = { texteFigure: figureText(app.doc.texteFigure) }
  const values = await ask(app, { title: 'TextFig', fields })
  if (values) changeFigure(app, 'TextFig', values)
}

async function choosePicture(app: KvxApp): Promise<void> {
  // Serves only to carry the answer: the dialog is asked about this image, and its data then go to
  // the document's background.
  const picture = create(CImage, app.listePr, {})
  const values = await ask(app, { title: 'ChoixImFond', fields: { image: pictureField } }, picture)
  if (values === null) return
  // The one field answers image; natImage, width and height come from the image object that the
  // dialog was about.
  const { image, natImage, width, height } = { ...picture, ...values }
  changeFigure(app, 'ChoixImFond', {
    imageFond: image,
    natImageFond: natImage,
    imageFondVisible: true,
    widthImageFond: width,
    heightImageFond: height,
  })
}

/** Whether the background picture is shown. One that is chosen anew is, whatever the last one was. */
function pictureShown(app: KvxApp): Field<boolean> {
  const field = checkbox('ImFondVis', app.doc.imageFondVisible)
  return {
    ...field,
    build(about, now) {
      const control = field.build(about, now)
      const element = control.element as HTMLInputElement
      return {
        ...control,
        // Without a picture the row is out of the dialog and its box is ticked again. Hide one
        // picture, delete it and choose another: the box is ticked when the row returns, so
        // accepting shows the new one.
        applies() {
          const isThere = app.doc.imageFond !== null
          if (!isThere) element.checked = true
          return isThere
        },
      }
    },
  }
}

async function choosePace(app: KvxApp): Promise<void> {
  const values = await ask(app, { title: 'OptionsAnim', fields: paceFields(app.pace) })
  // The pace belongs to the app and not to the figure, so no step is recorded.
  if (values) app.pace = values
}

/** What is saved with the figure. */
function figureFields(app: KvxApp) {
  const { doc, listePr: list } = app
  // The present minimum also stretches the limits below: with a stored width of 6000 the field
  // takes up to 6000, else up to 5000.
  const { dimMinFig: least } = doc
  // Asked anew each time, since the links for choosing and deleting change the answer while the
  // dialog is open.
  const hasPicture = () => app.doc.imageFond !== null
  const now = list.macroDemarrage as CMacro | null
  const buttons = select(list, { kind: ObjectNatures.NMacro })
  // A new array, so adding the present macro to it leaves the found buttons as they are.
  const starts = buttons.filter(macro => utilisablePourDemarrage(macro))
  // What a figure starts with already stays allowed.
  if (now && !starts.includes(now)) starts.push(now)
  return {
    uniteAngle: {
      ...choice(
        'unAng',
        [
          [uniteDegre, getText('Degre')],
          [uniteRadian, getText('Radian')],
        ],
        () => list.uniteAngle,
      ),
      begins: 'OptFig',
    } as Field<AngleUnit>,
    couleurFond: colour('CouFond', doc.couleurFond),
    picture: when(
      () => !hasPicture(),
      link('ChoixImFond', () => choosePicture(app)),
    ),
    imageFondVisible: pictureShown(app),
    noPicture: when(
      hasPicture,
      link('DelImFond', () =>
        changeFigure(app, 'DelImFond', {
          imageFond: null,
          natImageFond: nat_noImage,
          imageFondVisible: true,
        }),
      ),
    ),
    affichagesFiges: checkbox('affFiges', doc.affichagesFiges),
    marquesAnglesFigees: checkbox('marAngFigees', doc.marquesAnglesFigees),
    macroDemarrage: choice<CMacro | null>(
      'ChoixMacDem',
      [[null, getText('NoMac')], ...starts.map(macro => [macro, macro.intitule] as const)],
      () => now,
    ),
    size: shown('DimAct', `${Math.round(doc.dimf.x)} × ${Math.round(doc.dimf.y)}`),
    // What a figure has already stays allowed.
    leastWidth: constant('LargMin', { min: 0, max: Math.max(5000, least.x), start: least.x }),
    leastHeight: constant('HautMin', { min: 0, max: Math.max(3000, least.y), start: least.y }),
    tools: link('ChoixOutils', () => chooseTools(app)),
    text: link('TextFig', () => chooseText(app)),
  }
}

/**
 * The position of a name is the number of its level, so the order matters.
 */
const levels = ['niv0', 'niv1', 'niv2', 'niv3'] as const
/**
 * The position after the four names, standing for a level that is given by the code of a figure
 * and has no index.
 */
const ownLevel = 4

/** What counts from the next start on. */
function nextStart({ options }: KvxApp): Pick<Settings, 'dys' | 'startFig'> {
  // A kept setting goes before the option this window was opened with, so the dialog shows what
  // will count next time, not what holds now.
  const { dys = options.dys, startFig = 'frameGrid' } = keptSettings()
  return { dys, startFig }
}

/** What the user has chosen for every figure. */
function editorFields(app: KvxApp) {
  const { options, level } = app
  const isKept = () => app.isKept
  // A level has tools that an exercise may not be meant to have.
  const mayChangeFigure = () => app.exercise === null
  const { dys, startFig } = nextStart(app)
  // The fifth name is offered only while such a level is in use: with index 2 there are four names
  // and the third is selected, with no index there are five and the last is.
  const names: readonly TextKey[] = level.index === undefined ? [...levels, 'niv4'] : levels
  // The order of these keys picks the words further down: frameGrid is start0, frameDotted start1
  // and unity start2. A new kind needs a text with the matching number.
  const figures = Object.keys(startFigures) as StartFigure[]
  return {
    language: {
      ...choice(
        'ChoixLang',
        supportedLanguages.map(code => [code, getText(code)]),
        getUiLanguage,
      ),
      begins: 'OptEditor',
    } as Field<Language>,
    level: when(
      mayChangeFigure,
      choice(
        'Niveaux',
        names.map((name, i) => [i, getText(name)]),
        () => level.index ?? ownLevel,
      ),
    ),
    keepsLevel: when(
      above => mayChangeFigure() && isKept() && above.level !== ownLevel,
      checkbox('NivDem'),
    ),
    decimalDot: checkbox('decimalDot', options.decimalDot),
    displayMeasures: checkbox('DispMeas', options.displayMeasures),
    zoomOnWheel: checkbox('ZoomOnWheel', options.zoomOnWheel),
    dys: when(isKept, checkbox('DysDem', dys)),
    startFig: when(
      isKept,
      choice(
        'start',
        figures.map((figure, i) => [figure, getText(`start${i}` as TextKey)]),
        () => startFig,
      ),
    ),
    pace: link('OptionsAnim', () => choosePace(app)),
    shortcuts: when(
      () => !options.noShortcuts,
      link('Shortcuts', () => showShortcuts(app)),
    ),
    about: link('About', () => showAbout(app)),
    web: when(
      () => webSite !== '',
      link('Web', () => openPage(webSite)),
    ),
  }
}

/** What of the figure pictures show, and how large. */
function pictureFields({ frame, dimf }: KvxApp) {
  // The present size of the window is the upper limit, so a picture can show a part of the figure
  // or all of it, but not more.
  const { x, y } = frame.bounds
  return {
    frameWidth: {
      ...constant('Larg', { min: leastFrame, max: dimf.x, start: x }),
      begins: 'AffCad' as const,
    },
    frameHeight: constant('Haut', { min: leastFrame, max: dimf.y, start: y }),
    scale: constant('coefMult', { min: 0.25, max: 4, whole: false, start: frame.scale }),
  }
}

/** The options of the figure, which are one step of its history, and those of the editor. */
export async function chooseOptions(app: KvxApp): Promise<void> {
  // The first press may still have been waiting for this part of the program.
  if (app.dlg.length > 0) return
  app.activeOutilCapt()
  // What an exercise gives stays as it is, and in the editor.
  const isOwn = app.exercise === null
  // The cast hides that in an exercise this is empty. The values of these fields are then
  // undefined, which is why they are used below only under isOwn.
  const figure = (isOwn ? figureFields(app) : {}) as ReturnType<typeof figureFields>
  const pictures = (isOwn ? pictureFields(app) : {}) as ReturnType<typeof pictureFields>
  const fields = { ...figure, ...editorFields(app), ...pictures }
  const values = await ask(app, { title: 'OptionsFig', fields })
  // Cancelling leaves all that follows undone, but not what a link has already changed; that has
  // been recorded as a step of its own.
  if (values === null) return
  const { options, frame } = app
  const { uniteAngle, macroDemarrage, leastWidth, leastHeight, level, frameWidth, frameHeight } =
    values

  // Compared before the loop below sets these options, and needed at the end for an exercise.
  const showsOther =
    values.decimalDot !== options.decimalDot || values.zoomOnWheel !== options.zoomOnWheel
  // Only what differs is set. Where the page keeps settings, one that nobody touched therefore
  // gets no entry.
  for (const name of ['decimalDot', 'displayMeasures', 'zoomOnWheel'] as const)
    if (values[name] !== options[name]) app.set(name, values[name])
  // What nobody has changed stays open to what an address or a later version says.
  const next = nextStart(app)
  // A row that did not apply has no value and falls back to the present one, so it counts as
  // unchanged and nothing is kept.
  if ((values.dys ?? next.dys) !== next.dys) app.keep('dys', values.dys)
  if ((values.startFig ?? next.startFig) !== next.startFig) app.keep('startFig', values.startFig)
  // ownLevel is only a place in the list, no level to switch to. Leaving it selected keeps the
  // level that the code gave.
  if (isOwn && level !== ownLevel) app.setLevel(level)
  if (values.keepsLevel) app.keep('level', level)
  const { couleurFond, affichagesFiges, marquesAnglesFigees, language } = values
  if (isOwn) {
    frame.scale = values.scale
    // Bounds that nobody changed are not assigned again.
    if (frameWidth !== frame.bounds.x || frameHeight !== frame.bounds.y)
      frame.bounds = new WindowSize(frameWidth, frameHeight)
    // These belong to the list and not to the document, so changeFigure doesn't set them. They
    // come before it to be part of the same step.
    Object.assign(app.listePr, { uniteAngle, macroDemarrage })
    // Has to precede changeFigure, which overwrites the old paper colour that the texts are
    // compared with.
    recolour(app, couleurFond)
    // One record for all the figure's fields, so a single undo takes them back together.
    changeFigure(app, 'OptionsFig', {
      couleurFond,
      affichagesFiges,
      marquesAnglesFigees,
      dimMinFig: new WindowSize(leastWidth, leastHeight),
      imageFondVisible: values.imageFondVisible ?? app.doc.imageFondVisible,
    })
  }
  // Compared with the language of the interface, not with the one stored in the figure.
  const speaksOther = language !== getUiLanguage()
  // It is saved with the figure, but no step of its history.
  if (speaksOther) app.doc.language = language
  // An exercise has not been shown anew yet, with other numbers or for the wheel.
  if (speaksOther || (!isOwn && showsOther)) app.gestionnaire.renouvelle()
  app.activeOutilCapt()
  // Comes last and is awaited, so once the interface speaks the new language all other options are
  // in place.
  if (speaksOther) await app.setLanguage(language)
}
