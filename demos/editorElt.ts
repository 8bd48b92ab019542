/*
 * Puts an editor element on the page, its figure set beforehand as an attribute.
 */
import '../src/player/elements'
import { figures } from '../src/player/figures/figures'

const editor = document.createElement('korvantix-editor')
editor.setAttribute('fig', figures.fig3)
document.getElementById('main')?.append(editor)
