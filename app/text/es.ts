/*
 * Gives getStr its Spanish answers, under the entry "es". It has the keys of the English table and
 * plain strings as values, so a lookup needs no fallback for a missing key as long as the types
 * hold.
 */
import type en from './en'

/**
 * Rename a key in the English table first and the compiler then points to this one. ErrSave,
 * ErrOpen and NoWindow keep a space after the colon, as in the other languages shown by the same
 * keys. KORVANTIX_BROWSER, DISPLAY and WAYLAND_DISPLAY are names of variables and stay
 * untranslated.
 */
const texts: typeof en = {
  ErrSave: 'Se produjo un error al guardar el archivo: ',
  ErrOpen: 'Se produjo un error al abrir el archivo: ',
  ExpHTML: 'Exportar la figura a un archivo HTML',
  KvxFiles: 'Archivos Korvantix',
  PNGFiles: 'Archivos PNG',
  JPGFiles: 'Archivos JPEG',
  SVGFiles: 'Archivos SVG',
  ODGFiles: 'Archivos ODG',
  HTMLFiles: 'Archivos HTML',
  AllFiles: 'Todos los archivos',
  AvertDirty: 'La figura no se ha guardado. ¿Salir sin guardar?',
  SaveFig: 'Guardar la figura',
  OpenFig: 'Abrir una figura kvf',
  Choice: 'Elija entre:',
  Save: 'Guardar',
  SaveAs: 'Guardar como',
  Discard: 'No guardar',
  Yes: 'Sí ',
  No: 'No ',
  SaveProto: 'Guardar la construcción ',
  KVCFiles: 'Archivos kvc',
  expImSVG: 'Guardar en un archivo de imagen SVG',
  expImPNG: 'Guardar en un archivo de imagen PNG',
  expImJPG: 'Guardar en un archivo de imagen JPEG',
  expImODG: 'Guardar en un archivo ODG (LibreOffice Draw)',
  Replace: 'Ya existe un archivo con ese nombre. ¿Reemplazarlo?',
  Changed: 'Entretanto, el archivo se ha modificado en otro lugar. ¿Reemplazarlo?',
  NoBrowser:
    'Korvantix necesita Chrome, Chromium o Edge. Instale uno de ellos, o indique un navegador de esta familia en KORVANTIX_BROWSER.',
  NoWindow: 'Este navegador no abre ninguna ventana. Se puede indicar otro en KORVANTIX_BROWSER: ',
  NoScreen: 'No hay pantalla: ni DISPLAY ni WAYLAND_DISPLAY están definidas.',
}

export default texts
