import { beforeAll, expect, test } from 'vitest'
import { addTexts, setBaseTexts } from '../kernel/base/texts'
import { WindowSize } from '../kernel/base/values'
import type { CElementBase } from '../kernel/model/CElementBase'
import { CCercleOA } from '../objects/geometry/circles'
import { CDroitePerpendiculaire, CMediatrice } from '../objects/geometry/derivedLines'
import { CMilieu } from '../objects/geometry/derivedPoints'
import { CIntDroiteDroite } from '../objects/geometry/intersections'
import { CDroiteAB, type CDroiteAncetre } from '../objects/geometry/lines'
import type { CPt } from '../objects/geometry/points'
import { CMacroApparition } from '../objects/macros/showMacros'
import { Recipe } from '../player/figures/Recipe'
import fr from '../texts/base/fr'
import editorTexts from '../texts/editor/fr'
import { isMobile, placeOf, validateAnswer } from './judging'
import { getMacroPourConst, getMissingNames, getMissingTypes } from './solution'

beforeAll(() => {
  setBaseTexts(fr)
  addTexts(editorTexts)
})

const dimf = new WindowSize(800, 600)

type Corners = readonly [a: CPt, b: CPt, c: CPt]
type Build = (r: Recipe, corners: Corners) => CElementBase

/** A triangle with a hidden solution, and what a pupil answers. */
function exercise(
  solution: (...given: Parameters<Build>) => CElementBase | readonly CElementBase[],
  answer: Build,
  intitule = '#Solution#',
) {
  const r = new Recipe()
  // Its longest side is the diameter of its circle, as long as nobody moves it.
  const corners = [
    r.point(200, 400, { nom: 'A' }),
    r.point(500, 400, { nom: 'B' }),
    r.point(200, 100, { nom: 'C' }),
  ] as const
  const listeAssociee = [solution(r, corners)].flat()
  for (const target of listeAssociee) Object.assign(target, { masque: true })
  r.add(CMacroApparition, { intitule, listeAssociee, masque: true })
  const first = r.list.longueur()
  const start = new Map(r.list.col.filter(isMobile).map(point => [point.index, placeOf(point)]))
  answer(r, corners)
  r.list.positionne(false, dimf)
  return { list: r.list, first, corners, judge: () => validateAnswer(r.list, dimf, first, start) }
}

const meet = (r: Recipe, droite1: CDroiteAncetre, droite2: CDroiteAncetre) =>
  r.add(CIntDroiteDroite, { droite1, droite2 })
const bisector = (r: Recipe, point1: CPt, point2: CPt) => r.add(CMediatrice, { point1, point2 })
const centre: Build = (r, [a, b, c]) => meet(r, bisector(r, a, b), bisector(r, a, c))

test.each<[string, boolean, Build]>([
  ['the same two bisectors', true, centre],
  ['two others', true, (r, [a, b, c]) => meet(r, bisector(r, b, c), bisector(r, c, a))],
  [
    'perpendiculars at midpoints',
    true,
    (r, [a, b, c]) => {
      const at = (point1: CPt, point2: CPt) => {
        const d = r.segment(point1, point2)
        return r.add(CDroitePerpendiculaire, { a: r.add(CMilieu, { point1, point2 }), d })
      }
      return meet(r, at(a, b), at(b, c))
    },
  ],
  ['a point by eye', false, r => r.point(350, 250)],
  [
    'the midpoint of the side that fits',
    false,
    (r, [, b, c]) => r.add(CMilieu, { point1: b, point2: c }),
  ],
])('the centre of a triangle by %s: %s', (_, right, answer) => {
  // Moves are random: many a figure has to agree.
  for (let n = 0; n < 40; n++) expect(exercise(centre, answer).judge()).toBe(right)
})

test('a wanted point can be chosen, and the rest is judged by that choice', () => {
  type Choice = (r: Recipe, corners: Corners) => readonly CElementBase[]
  const through = (r: Recipe, [a, b]: Corners, p: CPt): CElementBase =>
    r.add(CDroitePerpendiculaire, { a: p, d: r.segment(a, b) })
  const byEye: typeof through = (r, _, p) => r.add(CDroiteAB, { a: p, b: r.point(p.x, p.y + 90) })
  const free =
    (x: number, y: number, drawn = through): Choice =>
    (r, corners) => {
      const p = r.point(x, y, { nom: 'P' })
      return [p, drawn(r, corners, p)]
    }
  const held =
    (abscisse: number): Choice =>
    (r, corners) => {
      const p = r.onLine(r.segment(corners[0], corners[2]), abscisse, { nom: 'P' })
      return [p, through(r, corners, p)]
    }
  const judge = (solution: Choice, answer: Choice) =>
    exercise(solution, (r, corners) => answer(r, corners)[0]).judge()
  expect(judge(free(300, 300), free(420, 210))).toBe(true)
  expect(judge(free(300, 300), free(420, 210, byEye))).toBe(false)
  expect(judge(held(0.3), held(0.7))).toBe(true)
  expect(judge(held(0.3), free(420, 210))).toBe(false)
})

test('a figure dragged flat is judged where it stood at first', () => {
  const { list, corners, judge } = exercise(centre, centre)
  corners[2].placeEn(300, 400)
  list.positionne(false, dimf)
  expect(judge()).toBe(true)
})

test('a name that is asked for counts, and what is missing is told once', () => {
  const named: Build = (r, corners) => Object.assign(centre(r, corners), { nom: 'O' })
  const { list, first, judge } = exercise(named, centre)
  expect(judge()).toBe(false)
  expect(getMissingNames(list, first)).toEqual(['O'])
  expect(getMissingTypes(list, list.longueur())).toEqual(['point'])
  expect(exercise(named, named).judge()).toBe(true)
})

test('a triangle of given lengths is right wherever it lies, also drawn by its sides', () => {
  /** A point K, from which the others are as far as those of the given triangle are from each other. */
  const triangle = (r: Recipe, [a, b, c]: Corners, x: number, byEye = false) => {
    const k = r.point(x, 300, { nom: 'K' })
    const moved = (to: CPt, nom: string) => r.moved(k, a, to, { nom })
    const at = { x: k.x, y: k.y - 300 }
    return [k, moved(b, 'L'), byEye ? r.point(at.x, at.y, { nom: 'M' }) : moved(c, 'M')] as const
  }
  const given: Build = (r, corners) => {
    const points = triangle(r, corners, 100)
    for (const point of points) point.masque = true
    return r.polygon(...points)
  }
  const judge = (answer: Build) => exercise(given, answer, '#SolutionIso#').judge()
  const sides = (r: Recipe, [k, l, m]: Corners) => {
    for (const [from, to] of [
      [k, l],
      [l, m],
      [m, k],
    ])
      r.segment(from, to)
    return k
  }
  expect(judge((r, corners) => r.polygon(...triangle(r, corners, 400)))).toBe(true)
  expect(judge((r, corners) => sides(r, triangle(r, corners, 400)))).toBe(true)
  expect(judge((r, corners) => triangle(r, corners, 400)[0])).toBe(false)
  expect(judge((r, corners) => r.polygon(...triangle(r, corners, 400, true)))).toBe(false)
})

test('a solution that shows nothing, or cannot be recognised, makes no exercise', () => {
  const r = new Recipe()
  const point = r.point(10, 10)
  r.add(CMacroApparition, { intitule: '#Solution#' })
  r.add(CMacroApparition, { intitule: '#SolutionIso#', listeAssociee: [point] })
  expect(getMacroPourConst(r.list)).toBeNull()
  const circle = r.add(CCercleOA, { o: r.point(0, 0, { nom: 'O' }), a: point })
  const button = r.add(CMacroApparition, { intitule: '#SolutionIso#', listeAssociee: [circle] })
  expect(getMacroPourConst(r.list)).toBe(button)
})
