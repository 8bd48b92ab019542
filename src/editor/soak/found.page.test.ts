/*
 * Loads one small figure into the editor, does a fixed list of acts to it in turn, and after each
 * act expects no difference between the figure as shown and the same figure opened anew. The acts
 * share one app and nothing is reset between them, so each starts from what the earlier ones left
 * behind. Order therefore matters: some acts need an object or a state that an earlier one has
 * made.
 */
import { afterEach, expect, test } from 'vitest'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { RgbaColor } from '../../kernel/base/colors'
import { redessine } from '../../kernel/model/listDisplay'
import { CObjetDuplique } from '../../objects/display/CObjetDuplique'
import { CPointLieDroite } from '../../objects/geometry/linkedPoints'
import { CLieuObjetParVariable } from '../../objects/geometry/objectLoci'
import type { CPt } from '../../objects/geometry/points'
import { CEditeurFormule } from '../../objects/texts/CEditeurFormule'
import { Recipe } from '../../player/figures/Recipe'
import { kvxLoad } from '../../player/kvxLoad'
import { changesWhenReopened } from '../../player/reopened'
import type { KvxApp } from '../KvxApp'
import { drag } from './acts'
import { settled } from './randomUser'

afterEach(() => document.body.replaceChildren())

/** What random users have found: acts after which a figure showed what was not so. */
const acts: readonly [string, (app: KvxApp, point: CPt) => unknown][] = [
  ['a name gets a number', (app, point) => app.modifie(point, { nom: 'N1' })],
  ['and loses it', (app, point) => app.modifie(point, { nom: 'N' })],
  [
    'a program moves the name',
    ({ listePr }, point) => {
      point.decaleNom(20, 20)
      redessine(listePr, [point])
    },
  ],
  ['texts become larger, fields with them', app => app.press('TaillePlus')],
  [
    'a long locus is drawn anew, now in one go',
    app => {
      const locus = app.listePr.col.find(object => object instanceof CLieuObjetParVariable)
      app.modifie(locus as CLieuObjetParVariable, { couleur: RgbaColor.green })
    },
  ],
  ['the page tags an object', ({ listePr }, point) => listePr.setTag(point.id, 'first')],
  [
    'a coloured point is put on a line',
    async (app, point) => {
      app.modifie(point, { couleur: RgbaColor.green })
      app.selectTool('CreationLiaison')
      // A drag that ends where it began is a click. The second place lies on the segment from
      // (200, 200) to (400, 200).
      for (const at of [point, { x: 300, y: 200 }]) {
        drag(app.svg, at, at)
        await settled(app)
      }
      // Binding puts another object in the place of the point, so the old reference is dead from
      // here on.
      expect(app.listePr.contains(point)).toBe(false)
    },
  ],
  [
    'the protocol has named this point for a time, and its copy was drawn then',
    async app => {
      // Looks for the point that the act before has bound to the segment, so that act must come
      // first.
      const linked = app.listePr.col.find(object => object instanceof CPointLieDroite) as CPt
      app.modifie(linked, { nom: '' })
      app.selectTool('Protocole')
      await settled(app)
      // The colour has to change while the protocol is still open, as this draws the point anew
      // under its passing name.
      app.modifie(linked, { couleur: RgbaColor.blue })
      await settled(app)
      app.activeOutilCapt()
    },
  ],
  // The page has thrown another editor away, whose figure had the same id.
  ['the editor speaks another language', app => app.setLanguage('de')],
  [
    'a locked figure gets a new panel and field',
    app => {
      // The figure stays locked afterwards, so an act added below this one would meet a locked
      // figure.
      app.setActive(false)
      for (const object of app.listePr.col) if (object.hasComponent()) app.modifie(object, {})
    },
  ],
]

test('a figure looks as when it is opened anew, whatever was done', async () => {
  const r = new Recipe()
  const elementDuplique = r.point(100, 100, { nom: 'A' })
  const { index } = elementDuplique
  r.segment(r.point(200, 200), r.point(400, 200))
  r.add(CEditeurFormule, { calculAssocie: r.calculation('a', '1'), xNom: 60, yNom: 80 })
  r.add(CObjetDuplique, { elementDuplique })
  const b = r.add(CVariableBornee, { nomCalcul: 'b', dialogueAssocie: true })
  const centre = r.point(600, 400)
  const elementAssocie = r.segment(centre, r.turned(r.point(700, 400), centre, '9*b/(b>1)'))
  // So many traces make this the long locus that is recoloured above.
  const nombreTraces = r.value('1200')
  r.add(CLieuObjetParVariable, { elementAssocie, variableGeneratrice: b, nombreTraces })
  const open = () => {
    document.body.replaceChildren(document.createElement('div'))
    const size = { width: 900, height: 600, idSvg: 'found' }
    const options = { fig: r.code(), language: 'en' }
    return kvxLoad(document.body.firstElementChild as HTMLElement, size, options)
  }
  // Not a needless repeat: the next call throws this editor away and loads the same id again,
  // which the language act depends on.
  await open()
  const app = (await open()) as KvxApp
  for (const [what, act] of acts) {
    // Fetched by index each time, since an act may have replaced the object.
    await act(app, app.listePr.col[index] as CPt)
    // A soft expectation lets the remaining acts run, but a later failure may stem from an earlier
    // act.
    expect.soft(await changesWhenReopened(app.doc), what).toEqual([])
  }
})
