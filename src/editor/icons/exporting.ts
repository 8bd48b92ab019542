import { write } from './letters'

/** A sheet that stands behind the name of what is written on it. */
const sheet = 'M4 9V2H14L20 8V9M14 2V8H20'
const ruler = 'M2 2.5H22V9H2ZM6 2.5V5.5M10 2.5V5.5M14 2.5V5.5M18 2.5V5.5'
const written = (word: string) => write(word, 12, 21.5, 8.5)

/** What leaves the editor. */
export const exporting = {
  Copy: { given: 'M16 7V3H3V16H7', made: 'M8 8H21V21H8Z' },
  CopyWithUnity: { given: ruler, made: 'M4 19V12.5H15M8.5 16H21V22.5H8.5Z' },
  SavePNG: { given: sheet, made: written('PNG') },
  SaveJPG: { given: sheet, made: written('JPG') },
  SaveSVG: { given: sheet, made: written('SVG') },
  SaveODG: { given: sheet, made: written('ODG') },
  SavePNGWithUnity: { given: ruler, made: written('PNG') },
  CodeTikz: { given: sheet, made: write('TikZ', 12, 21.5, 7.2) },
  CodeBase64: { given: sheet, made: written('64') },
  GetProtocol: { given: sheet, made: 'M4 13H20M4 17H20M4 21H14' },
  ExportHTML: { given: sheet, made: written('</>') },
  PermanentUrl: {
    made: 'M10 14L14 10M8 10.5L4.5 14A3.9 3.9 0 0 0 10 19.5L13.5 16M16 13.5L19.5 10A3.9 3.9 0 0 0 14 4.5L10.5 8',
  },
}
