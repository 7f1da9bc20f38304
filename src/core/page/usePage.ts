import { onScopeDispose, shallowReactive, shallowRef, watch } from 'vue'
import { showToast } from '@/platform/dialogs'
import { usePageEvents } from '@/platform/usePage'
import { ensureBootstrap } from '../app/bootstrap'
import { useAppStore } from '../appStore'
import { decodeQuery } from '../router/url'
import { useMembershipStore, useSessionStore } from '../session/stores'
import { noteFailure, type PageFailure } from './loadPage'

export interface PageModel {
  /** Its `failure`, `isDeadEnd` and `isDone`, if it has them, are the page's. */
  state?: object
  /** Receives the page's query, decoded. */
  load?(query: Record<string, string>): unknown
  /**
   * Begins to fetch what needs only a signed-in pupil, without waiting for the start of the app.
   * Until that is over it runs on each showing, and may open the page's session: what stands there by then answers taps.
   */
  prepare?(): unknown
  ready?(): unknown
  /** Runs on every showing, once the app has started. */
  show?(): unknown
  /** The start of the app or `show` failed while the page is in view. Without it a toast says why. */
  fail?(error: unknown): void
  /** What is said of such a failure when it has no words of its own. */
  fallback?: string
  hide?(): void
  dispose?(): void
  /** Drops what belongs to the pupil whose session has ended. A page in view is hidden before, and shown again afterwards. */
  forget?(): void
  /**
   * The page holds what a pupil should find again after signing in again: `forget` waits until somebody else has signed in.
   * An outdated app doesn't start anew meanwhile, for work would be lost, unless it is 'restorable': chosen quickly, or stored.
   */
  outlivesSession?: boolean | 'restorable'
  /** Takes the place of `forget` where work outlives its session: another pupil signed in, or nobody is signed in any more. */
  identityChanged?(): unknown
}

export interface PageStart {
  /** The page is in view, though the app may still be starting. */
  readonly inView: boolean
  /** The page is in view, and the app has started. */
  readonly visible: boolean
  /** Why the page couldn't begin, or its content didn't come; empty when all is well. */
  readonly failure: string
  /** To ask again is of no use. */
  readonly isDeadEnd: boolean
  /** Because all is done. */
  readonly isDone: boolean
  /** Begins again, for the button under a page that couldn't, or whose content didn't come. */
  retry(): Promise<void>
}

const FAILURE = '加载失败，请重试'

/** Creates the model of a screen and ties it to the life of its page, whose `retry` would take the place of the model's own. */
export function usePage<Model extends PageModel & { retry?: never }>(create: () => Model): Model & PageStart {
  const model = create()
  const membership = useMembershipStore()
  const content = () => (model.state ?? {}) as Partial<PageFailure>
  /** Why the page couldn't begin. */
  const start = shallowReactive<PageFailure>({ failure: '' })
  const failed = () => start.failure ? start : content()
  const inView = shallowRef(false)
  const visible = shallowRef(false)
  let isPrepared = false
  let showing = 0
  let owner = membership.serverUser?.userid

  /** Once for each showing. */
  function prepare(): void {
    if (isPrepared || !useSessionStore().userInfo) return
    isPrepared = true
    void model.prepare?.()
  }

  async function begin(): Promise<void> {
    const current = ++showing
    start.failure = ''
    if (useAppStore().bootstrapStatus !== 'ready') prepare()
    try {
      await ensureBootstrap()
      if (current !== showing) return
      visible.value = true
      await model.show?.()
    }
    catch (error) {
      if (current !== showing) return
      noteFailure(start, error, model.fallback ?? FAILURE)
      if (model.fail) model.fail(error)
      else showToast({ title: start.failure })
    }
  }

  function hide(): void {
    showing++
    isPrepared = false
    model.hide?.()
  }

  function changePupil(userid: typeof owner): void {
    if (model.identityChanged) return void model.identityChanged()
    if (model.outlivesSession && (!userid || userid === owner)) return
    const before = owner
    owner = userid
    if (visible.value) hide()
    // While the app starts, its stored pupil becomes known: what was fetched ahead is theirs.
    if (before !== undefined) model.forget?.()
    if (visible.value) void begin()
  }

  const page = usePageEvents({
    load(query) {
      model.load?.(decodeQuery(query))
      prepare()
    },
    ready: () => model.ready?.(),
    show() {
      inView.value = true
      void begin()
    },
    hide() {
      inView.value = visible.value = false
      hide()
    },
  })

  page.holdsWork = () => model.outlivesSession === true

  watch(() => membership.serverUser?.userid, changePupil, { flush: 'sync' })
  onScopeDispose(() => {
    showing++
    model.dispose?.()
  })

  return Object.defineProperties(model, {
    inView: { get: () => inView.value },
    visible: { get: () => visible.value },
    failure: { get: () => failed().failure ?? '' },
    isDeadEnd: { get: () => !!failed().isDeadEnd },
    isDone: { get: () => !!failed().isDone },
    retry: {
      value() {
        // To a model that is in view already, another showing means nothing.
        hide()
        return begin()
      },
    },
  }) as Model & PageStart
}
