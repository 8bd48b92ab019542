import { CalcNatures, ObjectNatures } from '../../kernel/base/kinds'
import { KvxAppLecteur } from '../../player/KvxAppLecteur'
import { among, drag, type Habits, placeIn, type Step, use } from './acts'
import { runScript } from './scripts'

type Call = (player: KvxAppLecteur, id: string, r: number, more: number) => unknown

const number = (r: number) => Math.round(r * 600)

/** The number by which the page calls an object. */
function key(player: KvxAppLecteur, id: string, r: number): string {
  const drawn = player.getList(id).col.filter(object => object.estDeNature(ObjectNatures.NTtObj))
  return among(drawn, r)?.id.split('#')[1] ?? ''
}

function pointName(player: KvxAppLecteur, id: string, r: number): string {
  const points = player.getList(id).col.filter(object => object.estDeNature(ObjectNatures.NTtPoint))
  return among(points, r)?.nom ?? ''
}

/** The name of a calculation or function. */
function calcName(player: KvxAppLecteur, id: string, r: number): string {
  const { NCalcouFoncParFormule } = CalcNatures
  const { col } = player.getList(id)
  return (
    among(
      col.filter(object => object.estDeNatureCalcul(NCalcouFoncParFormule)),
      r,
    )?.getNom() ?? ''
  )
}

/** Operations of scripts stand in the place of some of these. */
const { prototype: own } = KvxAppLecteur

const formulas = ['2', '1/3', 'x^2', '-1', '2*pi', '2+', '0']

/** What a page calls, as its program would: after a formula or a computation it has the figure drawn. */
const calls: Readonly<Record<string, Call>> = {
  setPointPosition: (player, id, r, more) =>
    player.setPointPosition(id, pointName(player, id, r), number(more), number(1 - more)),
  translatePoint: (player, id, r, more) =>
    player.translatePoint(id, pointName(player, id, r), 40 * more, 5),
  setText: (player, id, r, more) =>
    player.setText(id, key(player, id, r), among(['Text', '$x^2$', '#Val(a)', ''], more) ?? ''),
  setVisible: (player, id, r, more) =>
    own.setVisible.call(player, id, key(player, id, r), more < 0.5),
  setColor: (player, id, r, more) =>
    own.setColor.call(player, id, key(player, id, r), 255 * more, 0, 99),
  setLineStyle: (player, id, r, more) =>
    own.setLineStyle.call(
      player,
      id,
      key(player, id, r),
      Math.floor(6 * more),
      Math.ceil(9 * more),
    ),
  rename: (player, id, r, more) =>
    player.rename(id, pointName(player, id, r), `${among([...'JKLMN'], more)}'`),
  zoom: (player, id, r, more) => player.zoom(id, number(r), number(more), 0.7 + 0.6 * more),
  translate: (player, id, r, more) => player.translate(id, 90 * r - 45, 90 * more - 45),
  calculate(player, id, r) {
    player.calculate(id, r < 0.5)
    player.updateFigure(id)
  },
  setActive: (player, id, r) => player.setActive(id, r < 0.7),
  giveFormula2(player, id, r, more) {
    player.giveFormula2(id, calcName(player, id, r), among(formulas, more) ?? '')
    player.updateFigure(id)
  },
  setEditorValue(player, id, r, more) {
    const field = calcName(player, id, r)
    const before = player.getFieldValue(id, field)
    player.setEditorValue(id, field, among(formulas, more) ?? '')
    // What is no formula would stay in the field, and is in no file.
    if (!player.fieldValidation(id, field)) player.setEditorValue(id, field, before)
    player.updateFigure(id)
  },
  setEditorsEmpty: (player, id) => player.setEditorsEmpty(id),
  executeMacro(player, id, r) {
    const macros = player.getList(id).col.filter(object => object.estDeNature(ObjectNatures.NMacro))
    player.executeMacro(id, among(macros, r)?.intitule ?? '')
  },
  setTag: (player, id, r, more) => player.setTag(id, `${id}#${key(player, id, r)}`, `tag${more}`),
  script: (player, id, r, more) => runScript(player, player.getList(id), r, more),
  /** Its user drags something, presses a button, or types. */
  drag(player, id, r, more) {
    const doc = player.getDoc(id)
    if (doc?.svg) drag(doc.svg, placeIn(doc, r, more, r), placeIn(doc, more, r, more))
  },
  press(player, id, r) {
    const doc = player.getDoc(id)
    const at = doc && placeIn(doc, r, r, r)
    if (at && doc.svg) drag(doc.svg, at, at)
  },
  type(player, id, r, more) {
    use([...(player.getDoc(id)?.svg?.querySelectorAll('input') ?? [])], r, more)
  },
}

/** There are more operations of scripts than of everything else. */
export const pageHabits: Habits = Object.keys(calls).map((name, _, { length }) => [
  name,
  name === 'script' ? 30 : 70 / (length - 1),
])

/** The page does one thing with its figure; tells what. */
export async function call(player: KvxAppLecteur, id: string, [deed, r, more]: Step) {
  const what = calls[deed](player, id, r, more)
  await new Promise(resolve => setTimeout(resolve))
  await player.ready()
  return typeof what === 'string' ? `${deed} ${what}` : deed
}
