import { ask } from '../dialogs/ask'
import { choice, type Field, when } from '../dialogs/fields'
import { axeGradueHor } from '../editing/constructions/graduations'
import { uniteDegre } from '../kernel/base/constants'
import { createHtmlElement } from '../kernel/base/dom'
import { base64Decode } from '../kernel/base/figureCode'
import { recentFigures } from '../kernel/base/recentFigures'
import { PointMotifs } from '../kernel/base/styles'
import { getText, getUiLanguage, type TextKey } from '../kernel/base/texts'
import { implemente } from '../objects/constructions'
import { frameFigures } from '../player/figures/frames'
import { Recipe } from '../player/figures/Recipe'
import { parts } from '../player/parts'
import { centre, centrePage } from './centre'
import { mayReplace, openFile } from './files'
import { askFrame } from './frameFigure'
import type { KvxApp } from './KvxApp'

type Unit = 'degree' | 'radian'
type Bytes = Uint8Array<ArrayBuffer>

/** A kind of new figure: its bytes, or null when the user thinks better of it. */
interface Kind {
  /** It takes the angle unit that is chosen; others have their own. */
  readonly inUnit?: boolean
  /** Of which figures of the library one is chosen. */
  readonly names?: readonly string[]
  /** Not for the middle level. */
  readonly advanced?: boolean
  /** It was put away, and is in no file. */
  readonly isUnsaved?: boolean
  make(app: KvxApp, unit: Unit): Promise<Bytes | null> | Bytes
}

const inMiddle = (app: KvxApp, { doc }: Recipe): Bytes => centre(doc, app.view.place).getBytes()

const withFrame = (paper: boolean): Kind => ({
  inUnit: true,
  async make(app, unit) {
    const r = new Recipe(unit)
    r.doc.dimf = app.view.place
    r.list.decimalDot = app.options.decimalDot
    // Formulas can name what has a value.
    r.list.positionneFull(false, app.view.place)
    return (await askFrame(app, r, paper)) ? r.doc.getBytes() : null
  },
})

const ready = (make: (unit: Unit) => Recipe, advanced = false): Kind => ({
  inUnit: true,
  advanced,
  make: (app, unit) => inMiddle(app, make(unit)),
})

/** The figures that come with the program, once somebody wants a new one. */
let figures: Readonly<Record<string, string>> = {}

/** The figures of the library that have texts, in the language of the editor where it has several. */
function inLibrary(name: string): string | undefined {
  const language = getUiLanguage()
  const written = { de: 'en', ar: 'fr' }[language as string] ?? language
  return [name, name + written].find(each => each in figures)
}

/** Some figures of the library, to be chosen from by name. */
const library = (words: string, advanced = false): Kind => {
  const names = words.split(' ')
  return {
    advanced,
    names,
    async make(app) {
      const offered = names.filter(name => inLibrary(name) !== undefined)
      const options = offered.map(name => [name, getText(name as TextKey)] as const)
      const values = await ask(app, {
        title: 'NewFigWith',
        fields: { name: choice('newFigKind', options) },
      })
      if (values === null) return null
      const doc = app.lit(base64Decode(figures[inLibrary(values.name) as string]))
      return centrePage(doc, app.view.place).getBytes()
    },
  }
}

const axis: Kind = {
  inUnit: true,
  make(app, unit) {
    const r = new Recipe(unit)
    const { x, y } = app.view.place
    const o = r.point(x / 2, y / 2, { nom: 'O', nomMasque: true, decX: -12 })
    o.motif = PointMotifs.croix
    r.list.positionneFull(false, app.view.place)
    const { header } = implemente(r.list, axeGradueHor.prototype(r.list), [o], 16)
    header.nomProto = 'axeHor'
    return r.doc.getBytes()
  },
}

/** The code of a figure; one that cannot be read is refused where it stands. */
const code = (app: KvxApp): Field<Bytes> => ({
  label: 'FigParCode',
  build() {
    const element = createHtmlElement('textarea', { rows: 10, dir: 'ltr', spellcheck: 'false' })
    return {
      element,
      read() {
        try {
          const value = base64Decode(element.value.trim())
          app.lit(value)
          return { value }
        } catch (error) {
          return { error: (error as Error).message === 'VersionErr' ? 'VersionErr' : 'Base64Err' }
        }
      },
    }
  },
})

const { empty, withUnit, free } = frameFigures

const kinds: readonly (readonly [TextKey, Kind])[] = [
  ['newFig1', withFrame(false)],
  ['newFig2', withFrame(true)],
  ['newFig3', ready(unit => frameFigures.orthonormal(unit, { grid: 'lines' }))],
  ['newFig4', ready(withUnit)],
  ['newFig5', ready(empty)],
  ['newFig6', axis],
  ['newFig7', library('fig0 fig1 fig2 fig3 fig4 fig5 fig6 fig7 fig8 fig9 fig10 fig11 fig12 fig13')],
  ['newFig8', ready(unit => free(unit, { grid: 'dots' }), true)],
  ['newFig9', ready(unit => free(unit, { vectors: true, grid: 'dots' }), true)],
  ['newFig10', library('cour courParam courPol graSuiteunfn graSuitRecPrPt graSuitRecPrTer', true)],
  ['newFig11', library('loiBin loiBinIntConf loiBinApp loiExp loiNorm loiNormeualpha loiNormInv')],
  [
    'newFig12',
    library(
      'reporthog reporthon cube boite cyl coneSimp coneDb tetra tetrareg pyrcarre ' +
        'pyrregbasecar pyrrect prismtriang prismtrap surf',
    ),
  ],
  [
    'newFig13',
    library(
      'histogParam histogDoubleParam histogEmpileParam histogSimpleMensuel histogDoubleMensuel ' +
        'histogDoubleMensuelEmpile diagrammeCir diagrammeSemiCir boiteMoustaches ' +
        'boiteMoustachesAvecDec boiteMoustachesDouble boiteMoustachesDoubleAvecDec',
    ),
  ],
  [
    'newFig14',
    {
      advanced: true,
      async make(app) {
        const values = await ask(app, { title: 'Base64', fields: { bytes: code(app) } })
        return values?.bytes ?? null
      },
    },
  ],
]

/** Figures that were replaced unsaved. */
function lastUsed({ desktop }: KvxApp): readonly (readonly [Kind, string])[] {
  const time = new Intl.DateTimeFormat(getUiLanguage(), { dateStyle: 'full', timeStyle: 'short' })
  return (desktop?.recentFigures ?? recentFigures()).map(({ code, time: at }) => [
    { make: () => base64Decode(code), isUnsaved: true },
    `${getText('FigOf')} ${at === 0 ? '???' : time.format(at)}`,
  ])
}

interface Chosen extends Pick<Kind, 'isUnsaved'> {
  readonly bytes: Bytes
}

async function chooseFigure(app: KvxApp): Promise<Chosen | null> {
  figures = (await parts.figures()).figures
  const isMiddle = app.level.index === 1
  const present = ({ names }: Kind) =>
    names === undefined || names.some(name => inLibrary(name) !== undefined)
  const offered = kinds.filter(([, kind]) => present(kind) && !(isMiddle && kind.advanced))
  const options = [...offered.map(([key, kind]) => [kind, getText(key)] as const), ...lastUsed(app)]
  const units = [
    ['degree', getText('Degre')],
    ['radian', getText('Radian')],
  ] as const
  const now: Unit = app.listePr.uniteAngle === uniteDegre ? 'degree' : 'radian'
  const values = await ask(app, {
    title: 'NewFig',
    fields: {
      kind: choice<Kind>('newFigKind', options),
      unit: when(
        ({ kind }) => !isMiddle && (kind as Kind).inUnit === true,
        choice<Unit>('UniteAngFig', units, () => now),
      ),
    },
  })
  const bytes = values && (await values.kind.make(app, values.unit ?? 'degree'))
  return bytes && { bytes, isUnsaved: values.kind.isUnsaved }
}

/** Puts a new figure in the place of the present one, which stays among the figures used last. */
export async function newFigure(app: KvxApp): Promise<void> {
  app.activeOutilCapt()
  const { isDirty } = app.doc
  if (!(await mayReplace(app))) return
  // Beginners are not asked what they want.
  const isSimple = isDirty && app.level.index === 0
  const chosen = isSimple ? { bytes: inMiddle(app, withUnit('degree')) } : await chooseFigure(app)
  if (chosen === null || !(await openFile(app, new File([chosen.bytes], '')))) return
  app.desktop?.send('resetdoc')
  if (chosen.isUnsaved) app.doc.setDirty(true, true)
}
