/*
 * Compares a drag in the editor with bare DOM writes; a ratio above 8 is marked.
 */
import { compareInPage } from './inPage'

await compareInPage(
  'a figure is dragged in the editor, until it can be painted / the same shapes moved by hand',
  '/bench/page/editorDrag.ts',
  8,
)
