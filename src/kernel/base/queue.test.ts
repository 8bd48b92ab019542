/*
 * Checks the order, the failures and the giving up of queued tasks, first on queues of their own,
 * then on those kept by figure name. The latter live in a map of the module, so names used here
 * remain known to later tests in this file.
 */
import { expect, test, vi } from 'vitest'
import { abortQueue, addQueue, Queue } from './queue'

const abandoned = 'Abandon du chargement ou de l’affichage'
const pause = (time: number) => new Promise(resolve => setTimeout(resolve, time))

test('tasks run one after another, whatever fails before them', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {})
  const queue = new Queue()
  const seen: string[] = []
  queue.add(async () => {
    await pause(20)
    seen.push('slow')
  })
  const failed = queue.add(() => {
    seen.push('failed')
    throw new Error('one')
  })
  const told = queue.add(() => Promise.reject(new Error('two')), true)
  const last = queue.add(() => seen.push('last'))
  // Even on an empty queue a task starts in a `then` callback, never during `add`.
  expect(seen).toEqual([])
  await expect(told).rejects.toThrow('two')
  // 3 is what `push` returns, the new length; a logged failure resolves to undefined.
  expect([await failed, await last, seen]).toEqual([undefined, 3, ['slow', 'failed', 'last']])
  expect(logged.mock.calls).toEqual([[new Error('one')]])
  logged.mockRestore()
})

test('a failure that stops the queue gives up what waits and what would follow', async () => {
  const queue = new Queue()
  const options = { doNotCatch: true, stopOnError: true }
  const results = await Promise.allSettled([
    queue.add(() => Promise.reject(new Error('load')), options),
    queue.add(() => 'never', true),
  ])
  expect(results.map(result => result.status === 'rejected' && result.reason.message)).toEqual([
    'load',
    abandoned,
  ])
  // Once the queue has stopped, `add` throws at once instead of returning a rejected promise.
  expect(() => queue.add(() => {})).toThrow(abandoned)
})

test('a figure that hangs or is given up holds up neither others nor its successor', async () => {
  const never = vi.fn()
  addQueue(() => new Promise<void>(() => {}), 'a')
  addQueue(never, 'a')
  expect(await addQueue(() => 'drawn', 'b')).toBe('drawn')
  // The hanging promise never settles; 'a' works again only because its queue is dropped from the
  // map.
  abortQueue('a')
  expect(await addQueue(() => 'new', 'a')).toBe('new')
  expect(never).not.toHaveBeenCalled()
})
