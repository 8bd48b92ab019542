import type { KvxApp } from '../editor/KvxApp'

/**
 * The editors of the page, the one that was made or pressed last in front. Only weakly: a page can throw
 * an editor away without ending it, and must be rid of it then.
 */
let known: readonly WeakRef<KvxApp>[] = []

export const editors = (): readonly KvxApp[] =>
  known.map(each => each.deref()).filter(app => app !== undefined)

/** Forgets an editor that has ended. */
export function forget(ended: KvxApp): void {
  known = editors()
    .filter(app => app !== ended)
    .map(app => new WeakRef(app))
}

export function putInFront(app: KvxApp): void {
  forget(app)
  known = [new WeakRef(app), ...known]
}
