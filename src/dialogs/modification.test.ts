import { expect, test } from 'vitest'
import { answers } from '../editing/answers'
import { recordOf } from '../kernel/model/record'
import { modification } from './modification'

test('whatever has a value of its own has a form that changes it', () => {
  const forms = answers(modification, object => recordOf(object).values.length > 0)
  expect(forms.default ?? []).toEqual([])
})
