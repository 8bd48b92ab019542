/*
 * Rows of copied texts act as the numbers of an axis, and each test reads from `numbers` which of
 * them stay. `numbersAlong` lays a row out in pixels and positions the figure once; the later
 * tests then change a value or a name in that same figure and read `numbers` again.
 */
import { expect, test } from 'vitest'
import { copies, pixels, running } from '../../editing/constructions/pieces'
import { WindowSize } from '../../kernel/base/values'
import { Recipe } from '../../player/figures/Recipe'
import { centred } from '../Builder'
import { CValeurAffichee } from '../texts/CValeurAffichee'
import { CPointBase } from './points'

/** A formula's values for `k` from 0 on, so many pixels apart in a figure that is shown smaller. */
function numbersAlong(r: Recipe, formula: string, apart: number, coefMult: number, place = {}) {
  // Copy `k` stands at x = 60 + k * apart in a window 600 wide. At 60 apart, k = 8 is at 540 and k
  // = 9 on the edge at 600, so that row ends at 3.
  const frame = pixels(r, r.point(60, 200))
  const [locus] = copies(r, '11', () => {
    const pointLie = r.at(frame, `k*${apart}`, '0')
    const valeurAssociee = r.calculation('v', formula)
    return [r.add(CValeurAffichee, { ...centred, decY: 13, ...place, valeurAssociee, pointLie })]
  })
  r.doc.dimf = new WindowSize(600, 400)
  r.list.coefMult = coefMult
  r.list.positionne(false, r.doc.dimf)
  return locus
}

// For k/4 the step is 0.25, so thinning goes on with every 4th number: 0, 1 and 2 stay, 80 pixels
// apart. The three null rows have uneven steps, texts on their marks, and texts set off
// diagonally.
test('of the numbers of an axis round ones stay where not all have room', () => {
  // What 11 texts say, pixels from one to the next, how many times as large they are to be, and how far
  // below and to the right.
  const rows: [string, number, number, string | null, number?, number?][] = [
    ['k-5', 50, 1, '-5 -4 -3 -2 -1 0 1 2 3 4 5'],
    ['k-5', 60, 1, '-5 -4 -3 -2 -1 0 1 2 3'],
    ['k-5', 40, 2, '-4 -2 0 2 4'],
    ['k-5', 20, 2, '-5 0 5'],
    ['k+95', 30, 2, '95 100 105'],
    ['k/2-2', 40, 2, '-2 -1 0 1 2 3'],
    ['k/4', 20, 2, '0 1 2'],
    ['k*k', 40, 2, null],
    ['k+1', 20, 2, null, 0],
    ['k+1', 20, 2, null, 16, 16],
  ]
  const found = rows.map(([formula, apart, coefMult, , decY = 13, decX = 0]) => {
    const locus = numbersAlong(new Recipe(), formula, apart, coefMult, { decX, decY })
    const shown = [...(locus.numbers?.keys() ?? [])] as CValeurAffichee[]
    return locus.numbers && shown.map(text => text.chaineAAfficher.replace(' ', '')).join(' ')
  })
  expect(found).toEqual(rows.map(row => row[3]))
})

test('numbers whose steps become uneven have one size again', () => {
  const r = new Recipe()
  const bend = running(r, 'bend', 1)
  const locus = numbersAlong(r, 'k+bend*k^2', 40, 2)
  // Both values use one locus, so a `fit` left over from the even steps would show up in the
  // second result.
  const sizes = [0, 1].map(value => {
    bend.donneValeur(value)
    r.list.positionne(false, r.doc.dimf)
    const isScale = locus.numbers !== null
    return [isScale, ...new Set((locus.copies as CValeurAffichee[]).map(({ fit }) => fit?.scale))]
  })
  expect(sizes).toEqual([
    [true, 2, undefined],
    [false, undefined],
  ])
})

test('no number of an axis stands on the name of a point of its own', () => {
  const r = new Recipe()
  const other = r.point(60, 200)
  const locus = numbersAlong(r, 'k-5', 40, 2)
  const own = r.list.col.find(object => object instanceof CPointBase && object !== other)
  // Both would have their names where the 0 is.
  const name = { nom: 'O', decX: 100, decY: 13 }
  // Each point has its name hidden, then shown. No `positionne` follows the change, so `numbers`
  // has to take account of the name when it is read.
  const shown = [other, own as CPointBase].flatMap(point =>
    [true, false].map(nomMasque => {
      Object.assign(point, name, { nomMasque })
      return [...(locus.numbers ?? [])].map(text => text.chaineAAfficher.replace(' ', '')).join(' ')
    }),
  )
  const all = '-4 -2 0 2 4'
  expect(shown).toEqual([all, all, all, '-4 -2 2 4'])
})
