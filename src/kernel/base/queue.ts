/** An error whose message is meant for the user of the page. */
export interface UserFriendlyError extends Error {
  userFriendly?: boolean
}

export function userError(message: string): UserFriendlyError {
  return Object.assign(new Error(message), { userFriendly: true })
}

const abandoned = () => userError('Abandon du chargement ou de l’affichage')

export interface TaskOptions {
  /** The caller handles a failure; otherwise it goes to the console. */
  doNotCatch?: boolean
  /** After a failure, what waits behind the task is given up. */
  stopOnError?: boolean
}

export type Task<T> = (() => T | Promise<T>) | Promise<T>

function ignore(): undefined {
  return undefined
}

/**
 * Runs tasks strictly one after another, each when the one before has ended, failed or not. A task
 * must not return the result of another that it adds: it would wait for what waits for it.
 */
export class Queue {
  private last: Promise<unknown> = Promise.resolve()
  private aborted = false
  private giveUp = () => {}
  private readonly givenUp = new Promise<void>(resolve => {
    this.giveUp = resolve
  })

  add<T>(task: Task<T>, options: TaskOptions | boolean = {}): Promise<T | undefined> {
    const { doNotCatch = false, stopOnError = false } =
      typeof options === 'boolean' ? { doNotCatch: options } : (options ?? {})
    const run = task instanceof Promise ? () => task : task
    if (typeof run !== 'function')
      throw new TypeError('Queue ne gère que des fonctions ou des Promise')
    if (this.aborted) throw abandoned()
    const done = this.last.then(() => {
      if (this.aborted) throw abandoned()
      return run()
    })
    const settled = done.catch(error => {
      // What fails in a figure that has been given up is of no interest.
      if (!doNotCatch && !this.aborted) console.error(error)
      if (stopOnError) this.aborted = true
      return undefined
    })
    this.last = settled
    return doNotCatch ? done : settled
  }

  abort(): void {
    this.aborted = true
    this.giveUp()
  }

  isAborted(): boolean {
    return this.aborted
  }

  /** Completes when all that has been added so far is done or given up. */
  idle(): Promise<void> {
    return Promise.race([this.last, this.givenUp]).then(ignore, ignore)
  }
}

/** Longest time that display work should hold the page at a stretch, in milliseconds. */
export const longestHold = 200

/** Lets the page answer its user; nobody waits for a page in the background. */
export async function letPageAnswer(): Promise<void> {
  if (!document.hidden) await new Promise(resolve => setTimeout(resolve))
}

/**
 * The display and typesetting work of the page. Each figure has a queue of its own, known by the
 * page id of its SVG, so that a figure that is given up, or whose typesetting fails, holds up no
 * other.
 */
const queues = new Map<string, Queue>()

export function displayQueue(figure = ''): Queue {
  let queue = queues.get(figure)
  if (queue === undefined) {
    queue = new Queue()
    queues.set(figure, queue)
  }
  return queue
}

/** Whether a host page gives a function to be queued; it is told when it doesn't. */
export function isTask(given: unknown): boolean {
  if (typeof given === 'function') return true
  console.warn('Appel de addQueue avec un paramètre qui n’est pas une fonction')
  return false
}

/** Appends display work of a figure. */
export function addQueue<T>(
  task: () => T | Promise<T>,
  figure = '',
  options?: TaskOptions,
): Promise<T | undefined> {
  if (typeof task !== 'function') throw new TypeError('il faut passer une fonction')
  return displayQueue(figure).add(task, options)
}

/** Gives up the waiting work of a figure; later work goes to a new queue. */
export function abortQueue(figure = ''): void {
  queues.get(figure)?.abort()
  queues.delete(figure)
}
