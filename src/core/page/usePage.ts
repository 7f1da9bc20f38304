import { onScopeDispose, watch } from 'vue'
import { showToast } from '@/platform/dialogs'
import { usePageEvents } from '@/platform/usePage'
import { ensureBootstrap } from '../app/bootstrap'
import { decodeQuery } from '../router/url'
import { useMembershipStore, useSessionStore } from '../session/stores'

export interface PageModel {
  /** Receives the page's query, decoded. */
  load?(query: Record<string, string>): unknown
  /** Begins to fetch what needs only a signed-in pupil, without waiting for the start of the app. */
  prepare?(): unknown
  ready?(): unknown
  /** Runs on every showing, once the app has started. */
  show?(): unknown
  /** The start of the app or `show` failed while the page is in view. Without it a toast says so. */
  fail?(): void
  hide?(): void
  dispose?(): void
  /** Another pupil signed in, or nobody is signed in any more. */
  identityChanged?(): unknown
}

/** Creates the model of a screen and ties it to the life of its page. */
export function usePage<Model extends PageModel>(create: () => Model): Model {
  const model = create()
  const membership = useMembershipStore()
  let showing = 0

  usePageEvents({
    load(query) {
      model.load?.(decodeQuery(query))
      if (useSessionStore().userInfo) void model.prepare?.()
    },
    ready: () => model.ready?.(),
    async show() {
      const current = ++showing
      try {
        await ensureBootstrap()
        if (current === showing) await model.show?.()
      }
      catch {
        if (current === showing) fail(model)
      }
    },
    hide() {
      showing++
      model.hide?.()
    },
  })

  watch(() => membership.serverUser?.userid, () => model.identityChanged?.(), { flush: 'sync' })
  onScopeDispose(() => {
    showing++
    model.dispose?.()
  })
  return model
}

/** For the button under a page that couldn't begin. */
export async function beginAgain(model: PageModel): Promise<void> {
  try {
    await ensureBootstrap()
    await model.show?.()
  }
  catch {
    fail(model)
  }
}

function fail(model: PageModel): void {
  if (model.fail) model.fail()
  else showToast({ title: '加载失败，请重试' })
}
