/*
 * Defines the dialogs for what is written or pictured in a figure: comments, LaTeX, displayed
 * values, formula fields and pictures, along with what can be set for the texts of constructions.
 * Each form is a record of fields, and fields further down can depend on the answers above them,
 * which makes their order part of the behaviour. Position, size, frame and angle come from shared
 * fields that are spread into the forms. Where the text is about a number, `shown` decides which
 * ones are offered.
 */
import type { CCalcul } from '../calculation/objects/CCalcul'
import type { CValDyn } from '../calculation/objects/CValDyn'
import { getNom } from '../editing/describe/composedNames'
import { select } from '../editing/queries'
import { CalcNatures, type NatureMask } from '../kernel/base/kinds'
import { getText, type TextKey } from '../kernel/base/texts'
import { CAffLiePt } from '../objects/texts/CAffLiePt'
import { CCommentaire } from '../objects/texts/CCommentaire'
import type { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { CLatex } from '../objects/texts/CLatex'
import { CValeurAffichee } from '../objects/texts/CValeurAffichee'
import { anchor, fontSize, frameAndBackground, textAngle } from './anchorFields'
import { withCharacters } from './characters'
import { checkbox, choice, constant, type Field, lastBefore, text, when } from './fields'
import { form } from './form'
import { frame } from './geometryForms'
import { described } from './pickers'
import { pictureField, widthField } from './pictureFields'
import { textArea } from './textArea'
import { textPreview } from './textPreview'

/** Where and how a text stands in the figure. */
const setting = {
  alignementHorizontal: anchor(),
  taillePolice: fontSize(),
  ...frameAndBackground,
  angText: textAngle,
}

const { alignHorLeft, alignHorCent, alignHorRight } = CAffLiePt

/**
 * The preview is given the name of the field that holds the text, so the two have to stay the
 * same.
 */
export const commentForm = form({
  title: 'Commentaire',
  fields: {
    chaineCommentaire: textArea('TexteAAff', false),
    align: choice<number>('Alignement', () => [
      [alignHorLeft, getText('Gauche')],
      [alignHorCent, getText('Centre')],
      [alignHorRight, getText('Droit')],
    ]),
    ...setting,
  },
  preview: textPreview(CCommentaire, 'chaineCommentaire'),
})

export const latexForm = form({
  title: 'AffLatex',
  fields: { chaineCommentaire: textArea('CodeLatex', true), ...setting },
  preview: textPreview(CLatex, 'chaineCommentaire'),
})

/**
 * The number that a text is about, `now` at present: a text that a construction has made, or that
 * shows one of its steps, keeps it.
 */
const shown = <T extends CValDyn>(
  label: TextKey,
  calculation: NatureMask,
  name: 'valeurAssociee' | 'calculAssocie',
): Field<T> =>
  choice(label, about => {
    // The object is null while a new text is being made; `now` is then undefined, and the whole
    // list is offered.
    const text = about.object as (CAffLiePt & Record<typeof name, T>) | null
    const now = text?.[name]
    // The number is fixed if the text itself is a result of a construction or if the number is an
    // intermediate step of one.
    const stays = now && (text.estElementFinal || now.estElementIntermediaire())
    const upTo = lastBefore(about)
    // Bounding the list by `lastBefore` keeps the offer to numbers that `select` finds up to that
    // object.
    const all = select(about.list, { calculation, upTo }) as unknown as T[]
    // In a formula field anything could be typed.
    const offered = stays
      ? [now]
      : all.filter(each => name !== 'calculAssocie' || about.isOwn?.(each) !== false)
    return offered.map(value => [value, getNom(value)] as const)
  })

/**
 * The third argument of `shown` names the property that holds the present number, and it matches
 * the key of the field.
 */
export const displayedValueForm = form({
  title: 'AffVal',
  fields: {
    valeurAssociee: shown<CValDyn>('Valeur', CalcNatures.NTteValROuC, 'valeurAssociee'),
    nombreDecimales: constant('Decimales', { min: 0, max: 16, start: 2 }),
    enTete: withCharacters(text('EnTete')),
    postChaine: withCharacters(text('SuiviDe')),
    ...setting,
  },
  preview: textPreview(CValeurAffichee, 'valeurAssociee'),
})

/**
 * A box that is not ticked, or not answered yet, gives no true here, and the fields that depend on
 * it are left out.
 */
const showsLatex = (above: Partial<CEditeurFormule>) => above.affichageFormule === true

/**
 * The box `affichageFormule` has to stand above the three fields that ask `showsLatex` about it.
 * The help is added by spreading the finished field, which keeps everything else that
 * `withCharacters` gave it.
 */
export const formulaFieldForm = form({
  title: 'EditeurFormule',
  fields: {
    calculAssocie: described(
      shown<CCalcul>('EditForDlg1', CalcNatures.NCalculOuFonctionParFormule, 'calculAssocie'),
    ),
    nbcol: constant('Colonnes', { min: 1, max: 50 }),
    enTete: { ...withCharacters(text('EnTete')), help: ['EditForDlg2'] },
    variables1Car: checkbox('EditForDlg3'),
    affichageFormule: checkbox('EditForDlg4'),
    preCodeLaTeX: when(showsLatex, text('EditForDlg5')),
    affLaTeXPremierAffichage: when(showsLatex, checkbox('EditForDlg6')),
    affichageTempsReel: when(showsLatex, checkbox('EditForDlg7')),
    taillePolice: fontSize(14),
    ...frameAndBackground,
  },
})

/**
 * The picture comes before its width because `widthField` takes the size of a new file from the
 * answers above. For a picture that the figure has already, the first field does not apply, and
 * the width is left as it is.
 */
export const pictureForm = form({
  title: 'Image',
  fields: {
    image: pictureField,
    largeur: widthField,
    alignementHorizontal: anchor(),
    ...frameAndBackground,
    angText: textAngle,
  },
})

/** What can still be chosen for a text whose words a construction gives. */
export const settingForm = form({
  title: 'Commentaire',
  fields: {
    alignementHorizontal: anchor({ keepsOffset: true }),
    taillePolice: fontSize(),
    ...frameAndBackground,
  },
})

/** What a construction says about an object in a frame, and how that stands in the figure. */
export const measuredForm = (title: TextKey, decimals: number) =>
  form({
    title,
    fields: {
      rep: frame,
      decimals: constant('Decimales', { min: 0, max: 16, start: decimals }),
      alignementHorizontal: anchor(),
      taillePolice: fontSize(),
      ...frameAndBackground,
    },
  })
