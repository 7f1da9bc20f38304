/*
 * Model of the page on which a pupil picks a level. load keeps the query, show fetches levels and
 * results, and the path is recomputed whenever either of them is replaced. open then lets the
 * pupil into a level if the computed path has it unlocked. The query must be loaded before the
 * page is shown, since the grade decides what is fetched.
 */
import { computed, shallowReactive } from 'vue'
import type { ApiClient } from '@/core/api/client'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import { api as sharedApi } from '@/core/services'
import { showToast } from '@/platform/dialogs'
import { layoutTypoLevelMap, type TypoLevelNode } from './levelMapLayout'
import type { TypoLevel, TypoStatusAnswer } from '../answers'

class TypoLevelClient {
  constructor(private client: Pick<ApiClient, 'request'> = sharedApi) {}

  async list(grade_id: string): Promise<TypoLevel[]> {
    return (await this.client.request('/api/product/yw/typo/level/list', { grade_id })).data?.list ?? []
  }

  async status(grade_id: string): Promise<TypoStatusAnswer> {
    return (await this.client.request('/api/product/yw/typo/level/status', { grade_id })).data ?? {}
  }
}

const NOT_OPEN = '当前年级暂未开放'

/** The levels of the typo hunt for the pupil's grade. */
export function createTypoLevelMap(api = new TypoLevelClient()) {
  const state = shallowReactive({
    loading: false,
    /** Null until they are known. */
    base: null as TypoLevel[] | null,
    records: {} as TypoStatusAnswer,
    failure: '',
  })
  const session = new PageSession()
  const path = computed(() => layoutTypoLevelMap(state.base ?? [], state.records))
  let query = { book_id: '', grade_id: '', term: '' }

  /** The levels are asked for once, the results at every showing. */
  async function refresh(): Promise<void> {
    // Without a grade nothing is requested; the empty list makes `empty` show its notice, which a
    // base of null would not.
    if (!query.grade_id) return void (state.base = [])
    await loadPage(state, session, async (isWanted) => {
      // Levels already known are reused, so a later showing asks just for the results. If either
      // request fails, neither value is stored.
      const [base, records] = await Promise.all([state.base ?? api.list(query.grade_id), api.status(query.grade_id)])
      // Both at once: the map then opens at the right place.
      if (isWanted()) Object.assign(state, { base, records })
    })
  }

  return withSession(session, {
    state,
    path,
    empty: computed(() => state.base && !state.base.length ? NOT_OPEN : ''),

    load({ book_id = '', grade_id = '', term = '' }: Record<string, string>): void {
      query = { book_id, grade_id, term }
    },

    show(): Promise<void> {
      return refresh()
    },

    forget(): void {
      // The levels stay. With no results left, the path has just its first level open until the
      // next showing.
      state.records = {}
    },

    open({ id }: TypoLevelNode): void {
      // A tap that arrives while the page is not visible is dropped.
      if (!session.visible) return
      // The state is looked up in the current path rather than taken from the node handed in,
      // which may be outdated. An id that is no longer there is refused like a locked level.
      if (path.value.levels.find(node => node.id === id)?.status !== 'unlocked') return showToast({ title: '请先通过上一关' })
      void navigate('navigateTo', { url: '/pkgLiteracy/pages/typoGame/index', params: { level_id: id, ...query } })
    },

    share: () => ({ title: '沉浸式快乐学习，让孩子主动爱上语文！', path: '/pkgLiteracy/pages/typoLevelList/index', params: { grade_id: query.grade_id } }),
  }) satisfies PageModel & Record<string, unknown>
}
