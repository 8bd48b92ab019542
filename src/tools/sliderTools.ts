/*
 * Makes a slider from one place in the figure and the entries of a dialog. The entries become
 * sources for a construction, and what this yields is then named, coloured and, if asked for,
 * pinned before everything is committed at once.
 */
import { sliderForm } from '../dialogs/sliderForm'
import { curseur } from '../editing/constructions/sliders'
import { ObjectNatures } from '../kernel/base/kinds'
import { PointMotifs } from '../kernel/base/styles'
import { getText } from '../kernel/base/texts'
import { asSource } from './constructionSources'
import { aPlace } from './kinds'
import type { Tool } from './Tool'

export const slider: Tool = {
  name: 'Curseur',
  id: 33000,
  level: 1,
  at: ['Calculs', 1],
  styles: ['point', 'line'],
  once: true,
  async run(run) {
    const { app, styles } = run
    const point = await run.pick(aPlace, { hint: 'indCurseur1' })
    const entered = await run.ask(sliderForm)
    const { stepped: discret, graduated: gradue, vertical, pinned: fixed, nomCalcul } = entered
    // The order matters: least, most, then step and graduation if chosen, and the point last. The
    // same two flags go to `curseur`, so that it expects as many sources as it gets.
    const sources = [
      asSource(run, entered.least, 'mini'),
      asSource(run, entered.most, 'maxi'),
      ...(discret ? [asSource(run, entered.step, getText('step'))] : []),
      ...(gradue ? [asSource(run, entered.graduation, getText('stepGrid'))] : []),
    ]
    const { enTete, postChaine, nombreDecimales } = entered
    const { E, track, cursor, value, display } = run.apply(
      curseur({ discret, gradue, vertical, nombreDecimales }),
      ...sources,
      point,
    )
    value.donneNom(nomCalcul)
    const couleur = styles.getCouleur()
    run.change(display, {
      enTete,
      postChaine,
      couleur,
      couleurFond: app.doc.couleurFond,
      effacementFond: true,
      taillePolice: 15,
    })
    run.change(track, { couleur, style: styles.getStyleTrait() })
    run.change(cursor, { couleur, motif: PointMotifs.rond })
    // A large slider has twice the abscissa that the construction gave to `E`.
    const abscisse = E.abscisse * (entered.large ? 2 : 1)
    run.change(E, { couleur, fixed, abscisse })
    // A point that is not the user's own, or not a freely movable one, stays as it was.
    if (fixed && run.isOwn(point) && point.estDeNature(ObjectNatures.NPointMobile))
      run.change(point, { fixed })
    run.commit([])
  },
}
