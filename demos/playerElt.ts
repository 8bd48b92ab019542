/*
 * Puts a player element on the page, its figure set beforehand as an attribute.
 */
import '../src/player/elements'
import { figures } from '../src/player/figures/figures'

const player = document.createElement('korvantix-player')
player.setAttribute('fig', figures.fig3)
document.getElementById('main')?.append(player)
