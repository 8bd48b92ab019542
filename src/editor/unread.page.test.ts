import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { kvxLoad } from '../player/kvxLoad'

afterEach(() => {
  document.body.replaceChildren()
  vi.restoreAllMocks()
})

test('a stored figure that cannot be read is not replaced without a question', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const container = document.createElement('div')
  document.body.append(container)
  const functionOnSave = vi.fn()
  const options = { fig: 'S29ydmFuZGFtYWdlZA==', language: 'en', functionOnSave } as const
  await kvxLoad(container, { width: 900, height: 600 }, { ...options, avertOnSave: false })
  const press = (name: string) => userEvent.click(page.getByRole('button', { name, exact: true }))
  const save = () => userEvent.keyboard('{Control>}s{/Control}')
  const question = page.getByText('could not be read')

  await press('Close')
  await save()
  await expect.element(question).toBeVisible()
  await press('No')
  expect(functionOnSave).not.toHaveBeenCalled()
  await save()
  await press('Yes')
  await save()
  await expect.poll(() => functionOnSave).toHaveBeenCalledTimes(2)
})
