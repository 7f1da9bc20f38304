import { showToast } from '@/platform/dialogs'
import { DoneAlready, isDeadEnd } from '../api/errors'
import { messageOf } from '../messageOf'
import type { PageSession } from './pageSession'

/** What a page's state says of content that didn't come. */
export interface PageFailure {
  failure: string
  /** To ask again is of no use. */
  isDeadEnd?: boolean
  /** Because all is done: that is no bad news. */
  isDone?: boolean
}

/** Leaves on the page why its content didn't come: nothing else writes a `failure`, or it would lack the right button. */
export function noteFailure(state: PageFailure, error: unknown, fallback = '请求失败', wording: (error: unknown, text: string) => string = messageOf): void {
  // eslint-disable-next-line no-restricted-syntax
  Object.assign(state, { failure: wording(error, fallback), isDeadEnd: isDeadEnd(error), isDone: error instanceof DoneAlready })
}

/** The latest load of each state: how to end it, and how to begin it anew. */
const latest = new WeakMap<object, { end(): void, repeat(): unknown }>()

/** What is on its way to this state counts no longer, and another load may begin. */
export function dropLoad(state: object): void {
  latest.get(state)?.end()
  latest.delete(state)
}

/** Shows what the server has just answered to a tap. What was on its way then doesn't know it yet, and is asked for again. */
export function noteChange(state: PageFailure & { loading?: boolean }, change: () => void): void {
  const outdated = state.loading ? latest.get(state) : undefined
  dropLoad(state)
  change()
  outdated?.repeat()
}

/** Waits for all parts, so that what came is shown, also when something else didn't. */
export async function loadTogether(...parts: Promise<unknown>[]): Promise<void> {
  const results = await Promise.allSettled(parts)
  const failed = results.find(result => result.status === 'rejected')
  if (failed) throw failed.reason
}

type Load = [state: PageFailure & { loading?: boolean }, session: PageSession, load: (isWanted: () => boolean) => Promise<void>, fallback?: string]

/** Loads one thing at a time. Why it didn't come stays on the page until it is tried again; then the answer is false. `tell` may say it besides. */
export async function loadQuietly(...[state, session, load, fallback, tell]: [...Load, tell?: () => void]): Promise<boolean> {
  if (state.loading || !session.visible) return true
  const view = session.capture()
  const end = session.during(() => { state.loading = false })
  const isWanted = () => latest.get(state)?.end === end && session.valid(view)
  latest.set(state, { end, repeat: () => loadQuietly(state, session, load, fallback, tell) })
  Object.assign(state, { loading: true, failure: '' })
  try {
    await load(isWanted)
    return true
  }
  catch (error) {
    if (!isWanted()) return true
    noteFailure(state, error, fallback)
    tell?.()
    return false
  }
  finally {
    end()
  }
}

/** What a page loads first. Why it didn't come is told in a toast, too: before the page is drawn, which takes back a toast that says the same. */
export async function loadPage(...[state, session, load, fallback, icon]: [...Load, icon?: 'error']): Promise<void> {
  await loadQuietly(state, session, load, fallback, () => showToast({ title: state.failure, icon }))
}
