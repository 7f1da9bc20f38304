/*
 * Takes the distributor id from the query of a page link and tries to bind the current pupil to it
 * whenever the page is shown, until that has succeeded. `load` has to run before `show`, as it
 * stores the id that `bind` checks and sends. `forget` clears the outcome but keeps the id, so the
 * same link serves whoever comes next.
 */
import { shallowReactive } from 'vue'
import { DistributorApi } from '@/core/entry/distributorApi'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'

interface Parts {
  distributors?: Pick<typeof DistributorApi, 'bind'>
  user?(): UserRecord | null
}

export const NO_DISTRIBUTOR = '绑定失败，缺少分销商ID'

/** Binds whoever opens the link of a distributor to that distributor. */
export function createDistributorBind({ distributors = DistributorApi, user = currentUser }: Parts = {}) {
  const session = new PageSession(user)
  const state = shallowReactive({ distributorId: '', success: false, loading: false, failure: '' })

  // An id of '0' counts as missing: it leads to the toast, not to a request.
  const isLinkBroken = () => !state.distributorId || state.distributorId === '0'

  async function bind(): Promise<void> {
    const pupil = user()
    if (state.success || !session.visible) return
    // Checked before the pupil, so a broken link is reported even when there is no user.
    if (isLinkBroken()) return showToast({ title: NO_DISTRIBUTOR })
    if (!pupil) return
    await loadPage(state, session, async (isWanted) => {
      await distributors.bind(state.distributorId, pupil)
      if (isWanted()) state.success = true
    }, '加载失败，请稍后重试')
  }

  return withSession(session, {
    state,
    isLinkBroken,
    load(query: Record<string, string>): void {
      state.distributorId = query.distributor_id ?? ''
    },
    show(): Promise<void> {
      return bind()
    },
    forget(): void {
      Object.assign(state, { success: false, failure: '' })
    },
  }) satisfies PageModel & Record<string, unknown>
}
