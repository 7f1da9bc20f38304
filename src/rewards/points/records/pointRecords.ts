import { shallowReactive, shallowRef } from 'vue'
import { exchangeClaimArticle } from '@/core/config/settings'
import { ExternalOpener } from '@/core/external/opener'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { pointsService } from '@/core/points'
import { expectedUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { PointsMallApi } from '../shared/api'
import type { PointsRecord } from '../shared/records'

interface Parts {
  user?(): UserRecord | null
  api?: Pick<typeof PointsMallApi, 'records'>
  points?: Pick<typeof pointsService, 'updatePoints'>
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
    points: 0,
    rule: false,
    failure: '',
  })

  async function more(): Promise<void> {
    const pupil = user()
    if (!session.visible || !pupil || state.loading || state.end) return
    const view = session.capture()
    const page = state.page + 1
    Object.assign(state, { loading: true, failure: '' })
    try {
      const { list = [], summary } = await api.records(pupil, page)
      if (!session.valid(view)) return
      records.value = [...records.value, ...list]
      Object.assign(state, { page, end: !list.length, points: summary?.total_usable_point ?? 0 })
      points.updatePoints(state.points)
    }
    catch (error) {
      if (session.valid(view)) noteFailure(state, error, '加载失败')
    }
    if (session.valid(view)) state.loading = false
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
      Object.assign(state, { loading: false, rule: false })
    },

    forget(): void {
      session.reset()
      records.value = []
      Object.assign(state, { loading: false, page: 0, end: false, points: 0, failure: '' })
    },

    claim: () => void ExternalOpener.openWebview(exchangeClaimArticle),
  }) satisfies PageModel & Record<string, unknown>
}
