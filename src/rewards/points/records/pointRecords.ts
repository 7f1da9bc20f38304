import { shallowReactive, shallowRef } from 'vue'
import { exchangeClaimArticle } from '@/core/config/settings'
import { ExternalOpener } from '@/core/external/opener'
import { loadQuietly } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { pointsService } from '@/core/points'
import { usePointsStore } from '@/core/points/store'
import { expectedUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { PointsMallApi } from '../shared/api'
import type { PointsRecord } from '../shared/records'

interface Parts {
  user?(): UserRecord | null
  api?: Pick<typeof PointsMallApi, 'records'>
  points?: Pick<typeof pointsService, 'ask'>
}

/** Where a pupil's points came from, and where they went. */
export function createPointRecords({ user = expectedUser, api = PointsMallApi, points = pointsService }: Parts = {}) {
  const session = new PageSession(user)
  const records = shallowRef<PointsRecord[]>([])
  const state = shallowReactive({
    loading: false,
    /** The last one that came; 0 before any. */
    page: 0,
    /** Only an empty page says that there are no more. */
    end: false,
    /** The page before this one may still be claiming some. */
    get points(): number {
      return usePointsStore().points
    },
    rule: false,
    failure: '',
  })

  async function more(): Promise<void> {
    const pupil = user()
    if (!pupil || state.end) return
    await loadQuietly(state, session, async (isWanted) => {
      const page = state.page + 1
      const take = points.ask()
      const { list = [], summary } = await api.records(pupil, page)
      if (!isWanted()) return
      records.value = [...records.value, ...list]
      Object.assign(state, { page, end: !list.length })
      take(summary?.total_usable_point)
    }, '加载失败')
  }

  return withSession(session, {
    state,
    records,
    more,

    async show(): Promise<void> {
      // An empty list sends the pupil to where points are earned.
      if (!records.value.length) Object.assign(state, { page: 0, end: false })
      if (!state.page) await more()
    },

    hide(): void {
      state.rule = false
    },

    forget(): void {
      session.reset()
      records.value = []
      Object.assign(state, { page: 0, end: false, failure: '' })
    },

    claim: () => void ExternalOpener.openWebview(exchangeClaimArticle),
  }) satisfies PageModel & Record<string, unknown>
}
