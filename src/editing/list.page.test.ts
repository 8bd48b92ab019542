/*
 * Builds one figure from a recipe, opens it in a page and applies a row of edits to the same
 * document, one on top of the other. After each edit the SVG that was updated in place is compared
 * with the SVG of a second document, read afresh from the bytes of the first. The edits run in a
 * fixed order, since later ones act on what earlier ones left behind.
 */
import { expect, test } from 'vitest'
import { CFonc } from '../calculation/objects/CCalcul'
import { CVariableBornee } from '../calculation/objects/CVariableBornee'
import { createSvgElement } from '../kernel/base/dom'
import { displayQueue } from '../kernel/base/queue'
import { BinaryInputStream } from '../kernel/base/stream'
import { setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import { CKorvantixDoc } from '../kernel/figure/CKorvantixDoc'
import { CPrototype } from '../kernel/figure/CPrototype'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CListeObjets } from '../kernel/model/CListeObjets'
import { create } from '../kernel/model/record'
import { implemente } from '../objects/constructions'
import { CCercleOA } from '../objects/geometry/circles'
import { CMilieu, CPointParAbscisse } from '../objects/geometry/derivedPoints'
import { CPointLieCercle } from '../objects/geometry/linkedPoints'
import { CLieuObjetParVariable } from '../objects/geometry/objectLoci'
import { CPointBase } from '../objects/geometry/points'
import { CCommentaire } from '../objects/texts/CCommentaire'
import { CEditeurFormule } from '../objects/texts/CEditeurFormule'
import { CLatex } from '../objects/texts/CLatex'
import { Recipe } from '../player/figures/Recipe'
import { attachSvg, displayFigure, startFigure } from '../player/figureView'
import en from '../texts/base/en'
import { fusionImpConst } from './fusion'
import * as order from './order'
import { detruitDependants } from './remove'
import { changeTailles } from './sizes'

/** A figure in the page, once it is drawn. */
async function shown(bytes: Uint8Array<ArrayBuffer>, id: string): Promise<CKorvantixDoc> {
  // The element gets the size that `attachSvg` is told and is in the page before anything is
  // drawn. Waiting for `displayFigure` below lets callers compare finished markup.
  const svg = createSvgElement('svg', { id, width: 600, height: 400 })
  document.body.append(svg)
  const doc = new CKorvantixDoc(id)
  doc.read(new BinaryInputStream(bytes))
  attachSvg(doc, svg, new WindowSize(600, 400))
  startFigure(doc)
  await displayFigure(doc)
  return doc
}

/** All that lies in the figure, whatever ids that has. */
const drawn = ({ svg }: CKorvantixDoc) =>
  [...(svg?.children ?? [])].map(child => child.outerHTML.replaceAll(/ (id|name)="[^"]*"/g, ''))

test('a changed figure looks as it will when it is opened again', async () => {
  setBaseTexts(en)
  const r = new Recipe()
  const [a, b] = [r.point(100, 100, { nom: 'A' }), r.point(300, 150, { nom: 'B' })]
  const middle = r.add(CMilieu, { point1: a, point2: b, nom: 'M' })
  const quarter = r.add(CMilieu, { point1: a, point2: middle, nom: 'N' })
  const [objects, results] = [new CListeObjets(), new CListeObjets()]
  for (const object of [a, b, middle, quarter]) objects.add(object)
  results.add(quarter)
  const proto = CPrototype.fromFigure(r.list, CPrototype.graph, 2, objects, results)
  // The sources are handed over as B, A, so the result built here lies at x = (300 + 200) / 2 =
  // 250, while N itself lies at 150.
  implemente(r.list, proto, [b, a], 16)
  const variables = ['u', 'v', 'w'].map(nomCalcul =>
    r.add(CVariableBornee, { nomCalcul, dialogueAssocie: true }),
  )
  const calculAssocie = r.calculation('k', 'u+v')
  r.add(CEditeurFormule, { calculAssocie })
  const calcul = r.formula('intgr(999*rand(0))/999', ['x'])
  // The drawings can be equal only if both documents throw the same numbers, even after one of the
  // two thrown points is deleted.
  r.add(CFonc, { nomCalcul: 'die', nomsVariables: 'x', calcul })
  // The second throw of two becomes the first.
  const [thrown] = [0, 1].map(() =>
    r.add(CPointParAbscisse, { origine: a, extremite: b, abscisse: r.value('die(1)') }),
  )
  const moving = r.add(CPointParAbscisse, { origine: a, extremite: b, abscisse: r.value('u') })
  // The text hangs on `moving`, whose abscissa is u, so a trace depends on u by way of two other
  // objects.
  r.add(CLieuObjetParVariable, {
    elementAssocie: r.add(CCommentaire, { chaineCommentaire: 'x', pointLie: moving }),
    variableGeneratrice: variables[0],
    nombreTraces: r.value('3'),
  })
  const free = r.point(200, 300, { nom: 'F' })
  r.add(CMilieu, { point1: a, point2: free })
  const circle = r.add(CCercleOA, { o: a, a: b })
  // The next text uses this macro without being built on this object. Deleting the definition must
  // still change how that text is drawn.
  const definition = r.add(CLatex, { chaineCommentaire: '\\def\\big{100}' })
  const text = r.add(CLatex, { chaineCommentaire: '\\big x', tag: 'old' })

  const doc = await shown(r.doc.getBytes(), 'fig')
  const { listePr: list } = doc
  // Finds the counterpart by its place, which works only while both lists have the same order, so
  // the objects are looked up before the first change.
  const now = <T extends CElementBase>(object: T) => list.col[r.list.indexOf(object)] as T
  const [cercleLie, F, u, w] = [now(circle), now(free), now(variables[0]), now(variables[2])]
  const [defining, tagged, first] = [now(definition), now(text), now(thrown)]
  const changes = [
    () => order.reclasseVersDebutAvecDependants(list, cercleLie),
    () => order.reclasseVersFinAvecDependants(list, u),
    () => order.reclasseVersFinAvecDependants(list, cercleLie),
    () => {
      const linked = create(CPointLieCercle, list, { cercleLie, nom: 'F' })
      order.remplaceObjet(list, F, linked)
      // An earlier change left the circle at the end of the list, and a point linked to it has to
      // stand behind it.
      order.reclasseVersFinApres(list, linked, cercleLie)
    },
    () => order.insereElement(list, create(CPointBase, list, { x: 50, y: 50, nom: 'P' }), 2),
    () => detruitDependants(list, w),
    () => detruitDependants(list, defining),
    () => detruitDependants(list, first),
    () => tagged.donneTag('new'),
    () => fusionImpConst(list),
    () => changeTailles(list, 1),
  ]
  for (const change of changes) {
    change()
    // Edits are drawn through the queue of this figure; without the wait the comparison could meet
    // markup that is not up to date.
    await displayQueue('fig').idle()
    const again = await shown(doc.getBytes(), 'again')
    expect(drawn(doc)).toEqual(drawn(again))
    // The next pass uses the id 'again' once more, so the page must not keep this element.
    again.svg?.remove()
  }
})
