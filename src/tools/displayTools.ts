import { genereNomPourCalcul } from '../calculation/language/names'
import { CCalcul } from '../calculation/objects/CCalcul'
import type { CValDyn } from '../calculation/objects/CValDyn'
import { CConstante } from '../calculation/tree/leaves'
import type { Form } from '../dialogs/form'
import { firstFrame } from '../dialogs/geometryForms'
import {
  commentForm,
  displayedValueForm,
  formulaFieldForm,
  latexForm,
  measuredForm,
  pictureForm,
} from '../dialogs/textForms'
import { coord, coordSepVirg, eqCerc, eqDte } from '../editing/constructions/equations'
import { select } from '../editing/queries'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import { getText, getUiLanguage, type TextKey } from '../kernel/base/texts'
import type { CElementGraphique } from '../kernel/model/CElementGraphique'
import type { ClassOf } from '../kernel/model/COb'
import { create } from '../kernel/model/record'
import type { Definition } from '../objects/Builder'
import type { CCercle } from '../objects/geometry/circles'
import type { CRepere } from '../objects/geometry/frame'
import { CDroite } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import { CAffLiePt, widthOfWords } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { CImage } from '../objects/texts/CImage'
import { CLatex } from '../objects/texts/CLatex'
import { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { aCircle, aFullLine, aPoint, either, type Kind } from './kinds'
import { aFrame, values } from './needs'
import type { LevelOfUse, Tool, ToolName } from './Tool'
import type { ToolRun } from './ToolRun'

const { NTteValROuC, NCalculOuFonctionParFormule } = CalcNatures
const { alignHorLeft, alignHorCent, alignHorRight, alignVerCent, alignVerLow } = CAffLiePt

type Place = Partial<Pick<CAffLiePt, 'xNom' | 'yNom' | 'pointLie'>>

/** Stands for a text to come. */
const here = ({ list }: ToolRun, place: Place) =>
  create(CCommentaire, list, { ...place, chaineCommentaire: getText('AffIci') })

/** The place of a text: a free one, or a point with which it goes. */
export async function placeOf(run: ToolRun, atPoint: boolean, hint: TextKey): Promise<Place> {
  if (atPoint) return { pointLie: await run.pick(aPoint, { hint }) }
  const { x: xNom, y: yNom } = await run.place(hint, pointLie => [here(run, { pointLie })])
  return { xNom, yNom }
}

/** Where the name of a point stands in the way of a text, the text goes on after it. */
export function afterName({ pointLie }: Place, gap = 6): Partial<Pick<CAffLiePt, 'decX' | 'decY'>> {
  const name = pointLie?.empriseNom
  if (!pointLie || !name) return {}
  const { x, y, width, height } = name
  const [right, below] = [x + width - pointLie.x, y + height - pointLie.y]
  return right > 0 && below > 0 && below < 2 * height
    ? { decX: right + gap, decY: y - pointLie.y }
    : {}
}

interface Row<T extends CAffLiePt> extends Pick<Tool, 'available'> {
  readonly name: ToolName
  readonly id: number
  readonly level: LevelOfUse
  readonly order: number
  readonly hint: TextKey
  readonly atPoint?: boolean
  readonly type: ClassOf<T>
  // biome-ignore lint/suspicious/noExplicitAny: each form has fields of its own
  readonly form: Form<any>
  /** What its form begins with. */
  start?(run: ToolRun): Partial<T>
  /** Where it can be whole, now that its words are known. */
  settle?(run: ToolRun, text: T): void
}

/** A tool that asks for a place and then for what is to stand there. */
function display<T extends CAffLiePt>(row: Row<T>): Tool {
  const { name, id, level, order, available, hint, atPoint = false, type, form } = row
  return {
    name,
    id,
    level,
    at: ['Disp', order],
    styles: ['display'],
    once: true,
    available,
    async run(run) {
      const { app, list, styles } = run
      const place = await placeOf(run, atPoint, hint)
      const definition = {
        couleur: styles.getCouleur(),
        couleurFond: app.doc.couleurFond,
        taillePolice: app.options.dys ? 18 : 16,
        ...afterName(place),
        ...row.start?.(run),
        ...place,
      }
      const text = create(type, list, definition as Definition<T>)
      Object.assign(text, await run.ask(form, text)).filled()
      row.settle?.(run, text)
      await run.addNew(text)
      run.commit()
    },
  }
}

/** The same tool for a free place and for a point. */
const both = <T extends CAffLiePt>(
  row: Omit<Row<T>, 'name' | 'id' | 'level' | 'order' | 'hint'>,
  free: Pick<Row<T>, 'name' | 'id' | 'level' | 'order'>,
  linked: Pick<Row<T>, 'name' | 'id' | 'level' | 'order'>,
): readonly Tool[] => [
  display({ ...row, ...free, hint: 'indEndroitAff' }),
  display({ ...row, ...linked, hint: 'indAffLie', atPoint: true }),
]

/** The first object of some kinds that can be shown. */
const first = <T extends CValDyn>({ list }: ToolRun, calculation: NatureMask) =>
  select(list, { calculation })[0] as T

export const displayedValues = both(
  {
    type: CValeurAffichee,
    form: displayedValueForm,
    available: values(NTteValROuC),
    start: run => ({ valeurAssociee: first<CValDyn>(run, NTteValROuC) }),
  },
  { name: 'AffichageValeur', id: 32815, level: 0, order: 1 },
  { name: 'AffichageValeurLiePt', id: 32821, level: 0, order: 2 },
)

export const comments = both(
  {
    type: CCommentaire,
    form: commentForm,
    start: () => ({ align: getUiLanguage() === 'ar' ? alignHorRight : alignHorLeft }),
  },
  { name: 'Commentaire', id: 32857, level: 0, order: 3 },
  { name: 'CommentaireLiePt', id: 32860, level: 0, order: 4 },
)

export const latexTexts = both(
  { type: CLatex, form: latexForm },
  { name: 'Latex', id: 32010, level: 1, order: 5 },
  { name: 'LatexLiePt', id: 32011, level: 1, order: 6 },
)

const picture = { type: CImage, form: pictureForm }

export const imageLibre = display({
  ...picture,
  name: 'ImageLibre',
  id: 33097,
  level: 0,
  order: 7,
  hint: 'indImage',
  start: () => ({ alignementHorizontal: alignHorCent, alignementVertical: alignVerCent }),
})

/** It stands over its point. */
export const imageLiee = display({
  ...picture,
  name: 'ImageLiee',
  id: 33099,
  level: 0,
  order: 8,
  hint: 'indPt',
  atPoint: true,
  start: () => ({
    alignementHorizontal: alignHorCent,
    alignementVertical: alignVerLow,
    decX: 0,
    decY: 0,
  }),
})

export const editeurFormule = display({
  name: 'EditeurFormule',
  id: 32036,
  level: 2,
  order: 13,
  hint: 'indEndroitAff',
  type: CEditeurFormule,
  form: formulaFieldForm,
  available: values(NCalculOuFonctionParFormule),
  start: run => ({
    calculAssocie: first<CCalcul>(run, NCalculOuFonctionParFormule),
    taillePolice: 14,
    nbcol: 12,
    preCodeLaTeX: '=',
    affichageTempsReel: true,
  }),
  // Its label ends there: near the edge of the window it would begin outside.
  settle({ app }, field) {
    const label = widthOfWords(field.rendChaineAffichage(), field.taillePolice)
    field.xNom = Math.max(field.xNom, app.dimf.left + label + 6)
  },
})

interface Measure<T extends CElementGraphique> {
  /** What is measured. */
  readonly kind: Kind<T>
  readonly hint: TextKey
  /** How many are proposed. */
  decimals(run: ToolRun, object: T): number
  /** How far behind the name of its point it begins, if not like any text. */
  readonly gap?: number
  /** Applies the construction that says it; gives the text. */
  apply(run: ToolRun, object: T, rep: CRepere, decimals: number): CCommentaire
}

type MeasuredRow = Pick<Row<CAffLiePt>, 'name' | 'id' | 'level' | 'order' | 'atPoint'>

/** A tool that writes a measure in a frame at a place or a point. */
function measured<T extends CElementGraphique>(
  { name, id, level, order, atPoint = false }: MeasuredRow,
  { kind, hint, decimals: proposed, gap, apply }: Measure<T>,
): Tool {
  return {
    name,
    id,
    level,
    at: ['Disp', order],
    styles: ['display'],
    once: true,
    available: aFrame,
    async run(run) {
      const place = await placeOf(run, atPoint, atPoint ? 'indAffLie' : 'indEndroitAff')
      const preview = atPoint ? undefined : () => [here(run, place)]
      // A point can tell its own coordinates.
      const again = place.pointLie ? [place.pointLie] : []
      const object = await run.pick(kind, { hint, preview, again })
      const { rep, decimals, ...look } = await run.ask(measuredForm(name, proposed(run, object)))
      const couleur = run.styles.getCouleur()
      const all = { ...place, ...afterName(place, gap), ...look, couleur }
      run.change(apply(run, object, rep, decimals), all)
      run.commit([])
    },
  }
}

/** The larger x can be, the more a slope needs: one for each zero of 100, 1000… */
function decimalsOfLine({ app, list }: ToolRun): number {
  const { left, top, x, y } = app.dimf
  const rep = firstFrame({ list, object: null })
  const ends = [rep.coordonnees(left, top), rep.coordonnees(x, y)]
  const largest = Math.max(...ends.map(({ x }) => Math.abs(x)))
  return largest > 100 ? Math.min(2 + Math.floor(Math.log10(largest)), 12) : 2
}

/** The number of decimals is a value of the figure: who changes it changes the equation. */
const equation: Measure<CDroite | CCercle> = {
  kind: either(aFullLine, aCircle),
  hint: 'indEq',
  decimals: (run, object) => (object instanceof CDroite ? decimalsOfLine(run) : 2),
  apply(run, object, rep, decimals) {
    const { list } = run
    const calcul = new CConstante(list, decimals)
    const nomCalcul = genereNomPourCalcul(list, getText('nbdec'))
    const digits = run.add(create(CCalcul, list, { nomCalcul, calcul }))
    return object instanceof CDroite
      ? run.apply(eqDte, rep, digits, object).text
      : run.apply(eqCerc, rep, digits, object).text
  },
}

const coordinates: Measure<CPt> = {
  kind: aPoint,
  hint: 'indCoord',
  decimals: () => 1,
  // A(2, 1)
  gap: 1,
  apply(run, point, rep, decimals) {
    const { text } = run.apply(run.list.decimalDot ? coord : coordSepVirg, rep, point)
    const chaineCommentaire = text.chaineCommentaire.replaceAll(',2', `,${decimals}`)
    run.change(text, { chaineCommentaire })
    return text
  },
}

export const measures: readonly Tool[] = [
  measured({ name: 'AffichageEq', id: 32014, level: 2, order: 9 }, equation),
  measured({ name: 'AffichageEqLie', id: 32015, level: 2, order: 10, atPoint: true }, equation),
  measured({ name: 'AffichageCoord', id: 32017, level: 1, order: 11 }, coordinates),
  measured(
    { name: 'AffichageCoordLie', id: 32021, level: 1, order: 12, atPoint: true },
    coordinates,
  ),
]
