/*
 * Builds a figure through the player's API, with a text that serves as a button to change what the
 * point N is tied to. N starts on the circle around M; the first click frees it and shows a second
 * button, whose click ties it to a point of the line (OM). The sequence runs once, and no button
 * is left at its end.
 */
import { kvxLoad } from '../src/player/kvxLoad'
import type { ScriptedPlayer } from '../src/player/scripting'

const size = { width: 900, height: 500, idSvg: 'kvxsvg' }
const app = (await kvxLoad('kvxdiv', size, {
  isEditable: false,
  loadApi: true,
  figRef: 'figRepOrthonorm',
  language: 'fr',
})) as ScriptedPlayer
app.setApiDoc('kvxsvg')

const button = { rep: 'rep', opaque: true, backgroundColor: 'yellow', border: '3D' }

/** The point N leaves its circle. */
function release(): void {
  app.removeEltListener('txt1', 'mousedown')
  app.removePointLink('N')
  // The second button takes the place of the first, at the same coordinates.
  app.addText({ text: 'Lier N à la droite (OM)', x: -7, y: 5.5, tag: 'txt2', ...button })
  app.addEltListener('txt2', 'mousedown', bind)
  app.deleteElt('txt1')
}

/** It follows a point of the line. */
function bind(): void {
  app.removeEltListener('txt2', 'mousedown')
  // S is created from the coordinates N has now, then N is linked to it.
  const { x, y } = app.getPointPosition('N')
  app.addLinkedPointLine({ d: 'lineOM', x, y, name: 'S', hiddenName: true })
  app.setLinkPointPoint('N', 'S')
  app.deleteElt('txt2')
}

app.addFreePoint(3, 2, 'M', 'maroon')
app.addText({ text: 'Retirer la liaison de N', x: -7, y: 5.5, tag: 'txt1', ...button })
app.addEltListener('txt1', 'mousedown', release)
app.addXMeasure({ a: 'M', nameCalc: 'xM', rep: 'rep' })
app.addYMeasure({ a: 'M', nameCalc: 'yM', rep: 'rep' })
// With M at (3, 2) this is 13, so the label below reads OM = √13.
app.addCalc('long2', 'xM^2+yM^2')
app.addLinkedLatex({
  latex: 'OM=\\sqrt{\\Val{long2,2}}',
  a: 'M',
  color: 'maroon',
  opaque: true,
  hAlign: 'center',
  vAlign: 'top',
  offsetY: -10,
})
app.addCircleOr({ o: 'M', r: 'sqrt(5)', tag: 'circ1' })
app.addLinkedPointCircle({ c: 'circ1', x: 9, y: 2, name: 'N' })
app.addFreePoint(7, 1, 'P', 'blue')
// This circle passes through N, so while N is on `circ1` the two circles meet there, and one of Q
// and R falls on N.
app.addCircleOA({ o: 'P', a: 'N', color: 'green', tag: 'circ2' })
app.addIntCircleCircle({ c: 'circ1', c2: 'circ2', name: 'Q', name2: 'R', color: 'red' })
// `bind` refers to this line by its tag, so it has to exist before the second click.
app.addLineAB({ a: 'O', b: 'M', color: 'red', lineStyle: '.', tag: 'lineOM' })
