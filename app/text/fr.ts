/*
 * Contains the French texts that getStr returns while the language is "fr". The language is asked
 * for anew at each call in the program, so these can replace another language's texts during a
 * run, without anything being loaded again.
 */
import type en from './en'

/**
 * The type demands the same keys as in English, no more and no fewer. Apostrophes are the curved
 * ’, which doesn't end a string in single quotes; a straight one would have to be escaped. French
 * puts a space before a colon or a question mark, so the one in "fichier : " is no slip.
 */
const texts: typeof en = {
  ErrSave: 'Une erreur s’est produite lors de l’enregistrement du fichier : ',
  ErrOpen: 'Une erreur s’est produite lors de l’ouverture du fichier : ',
  ExpHTML: 'Exporter la figure dans un fichier HTML',
  KvxFiles: 'Fichiers Korvantix',
  PNGFiles: 'Fichiers PNG',
  JPGFiles: 'Fichiers JPEG',
  SVGFiles: 'Fichiers SVG',
  ODGFiles: 'Fichiers ODG',
  HTMLFiles: 'Fichiers HTML',
  AllFiles: 'Tous les fichiers',
  AvertDirty: 'La figure n’a pas été enregistrée. Quitter sans enregistrer ?',
  SaveFig: 'Enregistrer la figure',
  OpenFig: 'Ouvrir une figure kvf',
  Choice: 'Choisissez entre :',
  Save: 'Enregistrer',
  SaveAs: 'Enregistrer sous',
  Discard: 'Ne pas enregistrer',
  Yes: 'Oui',
  No: 'Non',
  SaveProto: 'Enregistrement de la construction ',
  KVCFiles: 'Fichiers kvc',
  expImSVG: 'Enregistrer dans un fichier image SVG',
  expImPNG: 'Enregistrer dans un fichier image PNG',
  expImJPG: 'Enregistrer dans un fichier image JPEG',
  expImODG: 'Enregistrer dans un fichier ODG (LibreOffice Draw)',
  Replace: 'Un fichier de ce nom existe déjà. Le remplacer ?',
  Changed: 'Le fichier a été modifié ailleurs entre-temps. Le remplacer ?',
  NoBrowser:
    'Korvantix a besoin de Chrome, Chromium ou Edge. Installez l’un d’eux, ou indiquez un navigateur de cette famille dans KORVANTIX_BROWSER.',
  NoWindow:
    'Ce navigateur n’ouvre pas de fenêtre. Un autre peut être indiqué dans KORVANTIX_BROWSER : ',
  NoScreen: 'Il n’y a pas d’écran : ni DISPLAY ni WAYLAND_DISPLAY n’est défini.',
}

export default texts
