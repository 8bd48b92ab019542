/*
 * Lets scripts listen to events on an object or on the whole figure, and puts pressable texts into
 * the figure for zooming, running a timer or calling back. Listeners are registered under an event
 * name and removed by that name, without the function. The ready-made buttons share one path:
 * placeOr settles the position, then button creates the text, shows it and ties the press to an
 * action. The timer is held on app, so timer buttons of the same app share a single one.
 */
import { colorFromString } from '../../kernel/base/colors'
import { FrameStyle } from '../../kernel/base/values'
import { follow } from '../../kernel/model/pauses'
import { create } from '../../kernel/model/record'
import { CCommentaire } from '../../objects/texts/CCommentaire'
import {
  docOf,
  type FigureListener,
  ignoreFigure,
  ignoreObject,
  listenToFigure,
  listenToObject,
} from '../../player/listeners'
import type { Amount } from '../amounts'
import { does, type Operation } from '../operation'
import { checkNumber } from '../options'
import type { Scene } from '../Scene'

/** A text that is pressed like a button. */
function button(
  scene: Scene,
  chaineCommentaire: string,
  { x, y }: { readonly x: number; readonly y: number },
  press: (pressed: CCommentaire) => void,
  tag = '',
): CCommentaire {
  const look = { couleurFond: colorFromString('yellow'), effacementFond: true, taillePolice: 16 }
  const place = { xNom: x, yNom: y, decY: 3, encadrement: FrameStyle.Effet3D, tag }
  const text = create(CCommentaire, scene.list, { chaineCommentaire, ...look, ...place })
  scene.show([text])
  // The pointer that presses can be a finger, too.
  listenToObject(text, 'pointerdown', () => press(text))
  return text
}

/** Where a button stands; a place without one of its numbers is none. */
function placeOr(
  { x, y }: { readonly x?: Amount; readonly y?: Amount },
  usual: { readonly x: number; readonly y: number },
) {
  // Both coordinates are needed: a call with x alone gets the usual place, not a mixture of the
  // two.
  if (!x?.given || !y?.given) return usual
  return { x: checkNumber(x.given, 'x'), y: checkNumber(y.given, 'y') }
}

/** Scripts are told where a mouse or a finger is, and of all else the event alone. */
const heard = (eventName: string, callBack: FigureListener): FigureListener =>
  /^(mouse|touch(?!end|cancel))/i.test(eventName) ? callBack : event => callBack(event)

/**
 * Through heard, a callback for 'mousemove' or 'touchstart' is registered as it is and receives
 * every argument, while one for 'click', 'touchend' or 'touchcancel' is wrapped and receives the
 * event only. Case does not matter.
 */
export const eventOperations = {
  addEltListener: does('elt eventName callBack', '', (_, { elt, eventName, callBack }) =>
    listenToObject(elt, eventName, heard(eventName, callBack)),
  ),
  removeEltListener: does('elt eventName', '', (_, { elt, eventName }) => {
    // A null cbmap means nothing was ever registered on the object, which is told apart from a
    // removal that fails for this event name.
    if (elt.cbmap === null)
      throw new Error(`removeEltListener was called on ${elt}, which has no listener`)
    if (!ignoreObject(elt, eventName)) throw new Error('removeEltListener failed')
  }),
  addSvgListener: does('eventName callBack', '', ({ doc }, { eventName, callBack }) =>
    listenToFigure(doc, eventName, heard(eventName, callBack)),
  ),
  removeSvgListener: does('eventName', '', ({ doc }, { eventName }) => {
    ignoreFigure(doc, eventName)
  }),
  addZoomButtons: does('k', 'x y', (scene, { k, ...place }) => {
    if (k <= 0) throw new Error('Option k invalid, the zoom factor must be positive')
    // In a figure 600 wide the usual place is x = 530, y = 10, and the second button stands 30
    // lower, at y = 40.
    const at = placeOr(place, { x: scene.doc.dimf.x - 70, y: 10 })
    // The document is looked up from the pressed text at each press, and the zoom keeps the middle
    // of the figure in place. The two ratios are inverse, for example 1.25 and 0.8, so one press
    // of each restores the scale.
    const zoom = (ratio: number) => (pressed: CCommentaire) => {
      const { listePr: list, dimf } = docOf(pressed)
      list.zoom(dimf.x / 2, dimf.y / 2, ratio)
      follow(list)
    }
    button(scene, 'Zoom +', at, zoom(k))
    button(scene, 'Zoom -', { x: at.x, y: at.y + 30 }, zoom(1 / k))
  }),
  addTimerButton: does(
    'callBack k',
    'x y',
    (scene, { callBack, k, ...place }) => {
      // Written as a negation so that NaN, for which both comparisons are false, is refused too.
      if (!(k >= 0.001 && k <= 120))
        throw new Error('Option k of addTimerButton invalid, not between 0.001 and 120 seconds')
      const { app } = scene
      // Null marks that no timer runs, and the press handler relies on it to choose between
      // stopping and starting.
      const stop = () => {
        clearInterval(app.timerKvxApi ?? undefined)
        app.timerKvxApi = null
      }
      // Adding a timer button ends a timer that an earlier one left running in this app.
      stop()
      // A press stops whatever timer runs, even one started by another button, and starts one only
      // when there is none. With k = 0.5 the callback runs every 500 ms, first after one full
      // interval.
      return button(scene, 'Start - Stop', placeOr(place, { x: 10, y: 10 }), pressed => {
        if (app.timerKvxApi !== null) stop()
        else
          app.timerKvxApi = window.setInterval(() => {
            // It ends with its figure.
            if (docOf(pressed).svg?.isConnected) callBack()
            else stop()
          }, k * 1000)
      })
    },
    { gives: 'drawn' },
  ),
  addActionButton: does(
    'text callBack',
    'x y tag',
    (scene, { text, callBack, tag, ...place }) =>
      button(scene, text, placeOr(place, { x: 10, y: 50 }), () => callBack(), tag),
    { gives: 'drawn' },
  ),
} satisfies Record<string, Operation>
