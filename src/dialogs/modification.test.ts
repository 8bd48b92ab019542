import { expect, test, vi } from 'vitest'
import { answers } from '../editing/answers'
import { axisEnds } from '../editing/constructions/axes'
import { coord } from '../editing/constructions/equations'
import { recordOf } from '../kernel/model/record'
import { implemente } from '../objects/constructions'
import { CRepere } from '../objects/geometry/frame'
import { Recipe } from '../player/figures/Recipe'
import { modification } from './modification'

// The typesetter works in pages only.
vi.mock('../kernel/base/typesetter')

test('whatever has a value of its own has a form that changes it', () => {
  const forms = answers(modification, object => recordOf(object).values.length > 0)
  expect(forms.default ?? []).toEqual([])
})

test('a text of a construction keeps its words where they show values of it, not those of the user', () => {
  const r = new Recipe()
  r.calculation('a', '2')
  const [o, i, j] = [r.point(300, 200), r.point(340, 200), r.point(300, 160)]
  const rep = r.add(CRepere, { o, i, j })
  const named = implemente(r.list, axisEnds.x.label.prototype(r.list), [rep], 16)
  const { label } = axisEnds.x.label.resultsOf(named)
  label.chaineCommentaire = 'time in #Val(a) s'
  label.metAJour()
  const { text } = coord.resultsOf(implemente(r.list, coord.prototype(r.list), [rep, i], 16))
  const haveWords = [label, text].map(
    each => 'chaineCommentaire' in (modification(each)?.fields ?? {}),
  )
  expect(haveWords).toEqual([true, false])
})
