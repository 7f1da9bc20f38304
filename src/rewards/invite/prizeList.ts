/*
 * Keeps the reactive list of won prizes for a page and redeems them one at a time. claim checks
 * that a prize may be redeemed and hands it to redeem, which writes the answered status into the
 * matching row. show waits for the last claim before it loads, so the rows it asks for are not
 * older than that claim's outcome. forget empties the state and drops the claim.
 */
import { shallowReactive } from 'vue'
import { messageOf } from '@/core/messageOf'
import { loadPage, noteChange } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { inviteApi, type InviteApi } from './inviteApi'
import { PAID } from './records'
import type { InvitePrizeRow } from './answers'

interface Parts {
  user?(): Pick<UserRecord, 'userid'> | null
  api?: Pick<InviteApi, 'prizes' | 'claimPrize'>
}

type Prize = Omit<InvitePrizeRow, 'status'> & { status: number }

const FAILED = '获取奖品失败'

/** The memberships and other rights that a pupil has won, each to be redeemed once. */
export function createPrizeList({ user = currentUser, api = inviteApi }: Parts = {}) {
  const session = new PageSession(user)
  const state = shallowReactive({
    ready: false,
    loading: false,
    failure: '',
    list: [] as Prize[],
    total: 0,
    claiming: null as Prize['id'] | null,
  })
  /** Whoever comes back during a claim wants to see its outcome. */
  let claimed: Promise<unknown> | null = null

  async function load(isWanted: () => boolean): Promise<void> {
    const answer = await api.prizes()
    if (!isWanted()) return
    // claim compares the status strictly with PAID, so a row that comes with '1' must become 1
    // here or it could be redeemed again. A total that is missing, 0 or not a number falls back to
    // the count of rows.
    const list = (answer?.list ?? []).map(row => ({ ...row, status: Number(row.status) }))
    Object.assign(state, { list, total: Number(answer?.total) || list.length, ready: true })
  }

  async function redeem(id: Prize['id'], userid: UserRecord['userid']): Promise<void> {
    const operation = session.captureOperation()
    try {
      const answer = await api.claimPrize(id, userid)
      if (!session.validOperation(operation)) return
      // An answer without a status counts as paid; a status of '0' becomes 0 and is told as a
      // failure.
      const status = Number(answer?.status ?? PAID)
      noteChange(state, () => {
        state.list = state.list.map(prize => prize.id === id ? { ...prize, status } : prize)
      })
      if (session.visible) showToast(status === PAID ? { title: '兑换成功', icon: 'success' } : { title: '兑换失败，请稍后重试' })
    }
    catch (error) {
      if (session.validOperation(operation) && session.visible) showToast({ title: messageOf(error, '兑换失败') })
    }
    finally {
      // An outdated operation leaves claiming alone, because by then it may belong to a later
      // claim.
      if (session.validOperation(operation)) state.claiming = null
    }
  }

  return withSession(session, {
    state,

    async claim(id: Prize['id']): Promise<void> {
      const pupil = user()
      const prize = state.list.find(known => known.id === id)
      // One slot serves the whole list: while any prize is being claimed, a tap on another is
      // dropped too.
      if (!session.visible || !pupil || !prize || prize.status === PAID || state.claiming !== null) return
      state.claiming = id
      // The promise is stored before it is awaited, so that a show in the meantime can wait for
      // it.
      await (claimed = redeem(id, pupil.userid))
    },

    async show(): Promise<void> {
      const view = session.capture()
      await claimed
      if (session.valid(view) && user()) await loadPage(state, session, load, FAILED)
    },
    fallback: FAILED,
    forget(): void {
      session.reset()
      claimed = null
      Object.assign(state, { ready: false, failure: '', list: [], total: 0, claiming: null })
    },
  }) satisfies PageModel & Record<string, unknown>
}
