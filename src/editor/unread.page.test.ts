/*
 * Runs the editor in a browser page and checks how it treats figures it cannot read. In the first
 * test a save over an unreadable stored figure must pass a question before functionOnSave is
 * called. In the second, bytes marked with a later version must raise the same message from the
 * load options and from an opened file.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { page, userEvent } from 'vitest/browser'
import { base64Encode } from '../kernel/base/figureCode'
import { frameFigures } from '../player/figures/frames'
import { type KvxApp, kvxLoad } from '../player/kvxLoad'
import { openFile } from './files'

afterEach(() => {
  // Queries search the whole page, so buttons left from one test would answer in the next.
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
  // With exact, "No" does not also match longer names that contain it.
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
  // One call follows the "Yes", the other the save after it; a second question would leave the
  // count at 1.
  await expect.poll(() => functionOnSave).toHaveBeenCalledTimes(2)
})

test('whoever has a figure from a later version is told to get that, wherever the figure comes from', async () => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const bytes = frameFigures.empty('degree').doc.getBytes()
  // The number of its version stands behind the signature.
  bytes.set([1, 1, 1, 1], 'KorvantixFile1.0'.length)
  const container = document.createElement('div')
  document.body.append(container)
  const size = { width: 900, height: 600 }
  const app = (await kvxLoad(container, size, {
    fig: base64Encode(bytes),
    language: 'en',
  })) as KvxApp
  // The first entry does nothing, because loading the figure has already raised the message.
  for (const give of [() => {}, () => openFile(app, new File([bytes], 'later.kvf'))]) {
    await give()
    expect(app.dialogs.querySelector('dialog')?.textContent).toContain('newer version')
    app.dialogs.querySelector<HTMLElement>('.primary')?.click()
    // The next round must not find this dialog still open.
    await expect.poll(() => app.dlg).toEqual([])
  }
})
