import { afterEach, expect, test, vi } from 'vitest'
import { CVariableBornee } from '../../calculation/objects/CVariableBornee'
import { CPrototype } from '../../kernel/figure/CPrototype'
import { CListeObjets } from '../../kernel/model/CListeObjets'
import { Recipe } from '../../player/figures/Recipe'
import type { KvxAppLecteur } from '../../player/KvxAppLecteur'
import { kvxLoad } from '../../player/kvxLoad'
import { CMilieu } from '../geometry/derivedPoints'
import { CCommentaire } from '../texts/CCommentaire'
import { CLatex } from '../texts/CLatex'
import { CMacroAnimAvecTraceParVar, CMacroAnimationParVar } from './animations'
import type { CMacro } from './CMacro'
import { CMacroConstructionIterative } from './constructionMacros'
import { CMacroBoucleAvecAnimation } from './loops'
import { CMacroJouantSon, CMacroSuiteMacros } from './sequence'
import { CMacroApparition, CMacroClignotement } from './showMacros'
import { TestClock } from './testClock'
import { CMacroIncrementationVariable } from './valueMacros'

afterEach(() => document.body.replaceChildren())

async function show(recipe: Recipe) {
  const clock = new TestClock()
  const box = document.createElement('div')
  document.body.append(box)
  const size = { width: 600, height: 400, idSvg: 'fig' }
  const options = { isEditable: false, fig: recipe.code(), language: 'en' } as const
  const player = (await kvxLoad(box, size, options)) as KvxAppLecteur
  const list = player.getList('fig')
  const svg = document.getElementById('fig') as unknown as SVGSVGElement
  const press = async (clientX: number, clientY: number) => {
    const event = { clientX, clientY, isPrimary: true, bubbles: true, pointerType: 'mouse' }
    for (const type of ['pointerdown', 'pointerup'])
      svg.dispatchEvent(new PointerEvent(type, event))
    await player.ready()
  }
  const button = (label: string) => {
    const macro = list.col.find(object => (object as CMacro).intitule === label) as CMacro
    const box = (macro.g as SVGElement).getBoundingClientRect()
    return press(box.x + box.width / 2, box.y + box.height / 2)
  }
  const ticks = async (milliseconds: number) => {
    clock.advance(milliseconds)
    await player.ready()
  }
  return { clock, player, list, svg, press, button, ticks }
}

const at = (yNom: number, intitule: string) => ({ xNom: 10, yNom, intitule })

test('buttons are pressed where they are seen, and the figure shows what they do', async () => {
  const recipe = new Recipe()
  const [a, b] = [200, 300].map(x => recipe.point(x, 200))
  const n = recipe.add(CVariableBornee, { nomCalcul: 'n', dialogueAssocie: true })
  const turned = recipe.turned(b, a, '9*n')
  recipe.add(CMacroIncrementationVariable, { ...at(10, '$\\frac{n+1}{1}$'), variableAssociee: n })
  const shown = { listeAssociee: [a, b], clicPourObjetSuivant: true }
  recipe.add(CMacroApparition, { ...at(80, 'show'), ...shown })
  recipe.add(CMacroClignotement, { ...at(120, 'blink'), listeAssociee: [turned] })
  recipe.add(CMacroJouantSon, { ...at(160, 'sound'), wavePath: 'a.b/bell.wav' })
  const settings = { variableAssociee: n, nombrePointsPourAnimation: 3, effacementFinCycle: true }
  recipe.add(CMacroAnimAvecTraceParVar, {
    ...at(200, 'trace'),
    ...settings,
    listeAssociee: [turned],
  })
  for (const point of [a, b]) point.masque = true
  const { clock, player, list, svg, press, button, ticks } = await show(recipe)
  const drawn = () => svg.querySelectorAll(':scope > circle, :scope > g > circle').length
  const panel = () => svg.querySelector<HTMLInputElement>('foreignObject input')?.value

  await button('$\\frac{n+1}{1}$')
  expect([panel(), drawn()]).toEqual(['n = 1', 1])
  await button('show')
  expect(drawn()).toBe(2)
  await press(500, 300)
  expect(drawn()).toBe(3)
  await button('blink')
  await ticks(500)
  expect(drawn()).toBe(2)
  await button('blink')
  expect([drawn(), clock.running]).toEqual([3, 0])

  await button('trace')
  await ticks(150)
  expect([list.nbTraces, panel()]).toEqual([3, 'n = 10'])
  await ticks(50)
  expect([list.nbTraces, panel()]).toEqual([1, 'n = 10'])
  player.removeDoc('fig')
  expect(clock.running).toBe(0)
})

test('a loop without an end macro shows at its end, or where it is stopped, what has become', async () => {
  const recipe = new Recipe()
  const n = recipe.add(CVariableBornee, { nomCalcul: 'n', dialogueAssocie: true })
  recipe.add(CCommentaire, { xNom: 300, chaineCommentaire: 'n is #Val(n)' })
  for (const animationVisible of [true, false])
    recipe.add(CMacroBoucleAvecAnimation, {
      ...at(animationVisible ? 40 : 80, `${animationVisible}`),
      animationVisible,
      variableAssociee: n,
    })
  const { svg, button, ticks } = await show(recipe)
  const seen = () => [svg.textContent, svg.querySelector<HTMLInputElement>('input')?.value]
  const shows = (value: number) => [expect.stringContaining(`n is ${value}`), `n = ${value}`]
  await button('true')
  await ticks(150)
  expect(seen()).toEqual(shows(0))
  await button('true')
  expect(seen()).toEqual(shows(2))
  await button('false')
  expect(seen()).toEqual(shows(10))
})

test('a trace of a typeset value shows the value of its own step', async () => {
  const recipe = new Recipe()
  const n = recipe.add(CVariableBornee, { nomCalcul: 'n' })
  const shown = recipe.add(CLatex, { xNom: 300, chaineCommentaire: '\\text{\\Val{n};}' })
  const settings = { variableAssociee: n, nombrePointsPourAnimation: 3, unCycle: true }
  recipe.add(CMacroAnimAvecTraceParVar, { ...at(40, 'go'), ...settings, listeAssociee: [shown] })
  const { list, button, ticks } = await show(recipe)
  await button('go')
  await ticks(500)
  expect(list.documentProprietaire?.gTraces?.textContent).toBe('0;5;10;')
})

test('sounds are files of the page’s own site, asked for when their button is pressed', async () => {
  const asked: string[] = []
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(function (
    this: HTMLMediaElement,
  ) {
    asked.push(`${this.preload} ${this.src}`)
    return Promise.resolve()
  })
  const recipe = new Recipe()
  const paths = [
    '/a.b/bell.wav',
    '/logout?now=1#',
    '//elsewhere.test/bell.wav',
    'data:audio/mp3,a',
    '',
  ]
  const sounds = paths.map((wavePath, i) =>
    recipe.add(CMacroJouantSon, { ...at(40 * i, `${i}`), wavePath }),
  )
  recipe.add(CMacroSuiteMacros, { ...at(200, 'all'), listeAssociee: sounds.toReversed() })
  const { button } = await show(recipe)
  for (const i of paths.keys()) await button(`${i}`)
  await button('all')
  const [bell, other] = ['/a.b/bell.mp3', '/logout%3Fnow=1%23.mp3'].map(
    path => `none ${location.origin}${path}`,
  )
  expect(asked).toEqual([bell, other, other, bell])
  play.mockRestore()
})

test('a variable keeps the step that its user takes while it moves, and another goes on moving', async () => {
  const recipe = new Recipe()
  const [moving, other] = ['a', 'k'].map(nomCalcul =>
    recipe.add(CVariableBornee, { nomCalcul, dialogueAssocie: true }),
  )
  recipe.add(CMacroAnimationParVar, { ...at(20, 'move'), variableAssociee: moving })
  const { clock, player, svg, button, ticks } = await show(recipe)
  const step = (name: string) => svg.querySelector<HTMLElement>(`[aria-label="${name} +"]`)?.click()
  await button('move')
  await ticks(500)
  step(other.nomCalcul)
  expect([player.valueOf('fig', 'k'), clock.running]).toEqual([1, 1])
  step(moving.nomCalcul)
  await ticks(500)
  expect([player.valueOf('fig', 'a'), clock.running]).toEqual([1, 0])
})

test('a page that throws a running figure away leaves no timer behind', async () => {
  const recipe = new Recipe()
  const point = recipe.point(200, 200)
  recipe.add(CMacroClignotement, { ...at(120, 'blink'), listeAssociee: [point] })
  const { clock, svg, button, ticks } = await show(recipe)
  await button('blink')
  expect(clock.running).toBe(1)
  svg.remove()
  await ticks(1000)
  expect(clock.running).toBe(0)
})

test('what a figure builds at its start is drawn once, and is there once when it is read again', async () => {
  const recipe = new Recipe()
  const { list, doc } = recipe
  const [a, b] = [200, 300].map(x => recipe.point(x, 200))
  const middle = recipe.add(CMilieu, { point1: a, point2: b })
  const [all, finals] = [new CListeObjets(), new CListeObjets()]
  for (const object of [a, b, middle]) all.add(object)
  finals.add(middle)
  doc.tablePrototypes.push(CPrototype.fromFigure(list, CPrototype.mixtes, 2, all, finals))
  const build = { proto: doc.tablePrototypes[0], listeAssociee: [a, b], nbSourcesPourIter: 1 }
  list.macroDemarrage = recipe.add(CMacroConstructionIterative, { ...build, nbIter: 4 })
  const first = await show(recipe)
  const ids = [...first.svg.querySelectorAll('[id^="fig#"]')].map(element => element.id)
  expect(new Set(ids).size).toBe(ids.length)
  expect(first.list.longueur()).toBe(list.longueur() + 8)
  const code = first.list.documentProprietaire?.getBase64Code() as string
  const again = await show({ code: () => code } as Recipe)
  expect(again.list.longueur()).toBe(first.list.longueur())
})
