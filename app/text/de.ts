/*
 * Supplies the German wording for the keys of ShellText; getStr reaches it through the entry "de"
 * of its tables. Nothing is computed here: a text goes out just as it is written, with its
 * punctuation and spaces.
 */
import type en from './en'

/**
 * The annotation ties the keys to the English table, so a new key there must be added here before
 * the types agree again. ErrSave, ErrOpen, SaveProto and NoWindow end in a colon and a space,
 * which belong to the text. NoBrowser addresses the user as "Sie".
 */
const texts: typeof en = {
  ErrSave: 'Fehler beim Speichern der Datei: ',
  ErrOpen: 'Fehler beim Öffnen der Datei: ',
  ExpHTML: 'Figur als HTML-Datei exportieren',
  KvxFiles: 'Korvantix-Dateien',
  PNGFiles: 'PNG-Dateien',
  JPGFiles: 'JPEG-Dateien',
  SVGFiles: 'SVG-Dateien',
  ODGFiles: 'ODG-Dateien',
  HTMLFiles: 'HTML-Dateien',
  AllFiles: 'Alle Dateien',
  AvertDirty: 'Die Figur ist nicht gespeichert. Ohne Speichern beenden?',
  SaveFig: 'Figur speichern',
  OpenFig: 'Eine kvf-Figur öffnen',
  Choice: 'Bitte wählen:',
  Save: 'Speichern',
  SaveAs: 'Speichern unter',
  Discard: 'Nicht speichern',
  Yes: 'Ja',
  No: 'Nein',
  SaveProto: 'Konstruktion speichern: ',
  KVCFiles: 'kvc-Dateien',
  expImSVG: 'Als SVG-Bilddatei speichern',
  expImPNG: 'Als PNG-Bilddatei speichern',
  expImJPG: 'Als JPEG-Bilddatei speichern',
  expImODG: 'Als ODG-Datei speichern (LibreOffice Draw)',
  Replace: 'Eine Datei mit diesem Namen gibt es schon. Ersetzen?',
  Changed: 'Die Datei wurde inzwischen anderswo geändert. Ersetzen?',
  NoBrowser:
    'Korvantix braucht Chrome, Chromium oder Edge. Installieren Sie einen davon, oder nennen Sie einen Browser dieser Familie in KORVANTIX_BROWSER.',
  NoWindow:
    'Dieser Browser öffnet kein Fenster. Ein anderer kann in KORVANTIX_BROWSER genannt werden: ',
  NoScreen: 'Es gibt keinen Bildschirm: Weder DISPLAY noch WAYLAND_DISPLAY ist gesetzt.',
}

export default texts
