/*
 * Lists tongue twisters for one level at a time and leads from an item to reading it, its report
 * or its ranking. show and select both end in load, which fetches for the current pupil and level
 * and fills the shared state. Changing level first drops the running load and empties the list, so
 * items of two levels don't mix.
 */
import { shallowReactive } from 'vue'
import type { ApiClient } from '@/core/api/client'
import { dropLoad, loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { api, storage } from '@/core/services'
import { useMembershipStore } from '@/core/session/stores'
import { askUnlessAway } from '@/core/storage/remember'
import type { TongueTwisterItem } from './answers'

/**
 * The ids don't follow the order shown: 4 comes first and is also the level that the page starts
 * with.
 */
export const TongueTwisterLevels = [{ id: 4, label: '新年专区' }, { id: 1, label: '普通' }, { id: 2, label: '进阶' }, { id: 3, label: '贯口' }] as const

/**
 * The answer holds the pupil's own best scores, so it is kept per pupil and level, under a key
 * such as twisters:7:4. An answer without data counts as an empty list.
 */
const fetchTongueTwisters = (userid: number | string, level: number, client: Pick<ApiClient, 'request'> = api): Promise<TongueTwisterItem[]> =>
  askUnlessAway(storage, `twisters:${userid}:${level}`, async () =>
    (await client.request('/api/product/yw/material/list', { userid, from: 'TongueTwister', level })).data ?? [])

/** Tongue twisters, level by level. */
export function createTongueTwisters() {
  const session = new PageSession()
  const userid = () => useMembershipStore().serverUser?.userid
  const state = shallowReactive({ level: 4, loading: false, failure: '', loaded: false, articles: [] as TongueTwisterItem[] })
  let planTask = ''

  const load = () => loadPage(state, session, async (isWanted) => {
    const id = userid()
    // Without a pupil nothing is fetched and loaded stays as it was, so an empty list isn't taken
    // for an answer.
    if (!id) return
    const articles = await fetchTongueTwisters(id, state.level)
    if (isWanted()) Object.assign(state, { articles, loaded: true })
  }, '获取失败')

  function restart(): void {
    // What is still on its way belongs to another level.
    dropLoad(state)
    // Emptied before the new request, or the old level's items would stand under the new level
    // until it answers.
    Object.assign(state, { articles: [], loaded: false })
    void load()
  }

  function open(url: string, params: QueryValues): void {
    if (session.visible && userid()) void navigate('navigateTo', { url, params })
  }

  return withSession(session, {
    state,
    // Kept for challenge, which passes it on; it is an empty string when the address names no
    // plan.
    load(query: Record<string, string>): void {
      planTask = query.vacation_plan ?? ''
    },
    async show(): Promise<void> {
      await load()
    },
    // The chosen level survives; only what was fetched for the pupil goes.
    forget(): void {
      Object.assign(state, { articles: [], loaded: false, failure: '' })
    },
    fallback: '获取失败',

    select(level: number): void {
      // Choosing the current level again doesn't reload, and an id outside the list, such as 9, is
      // ignored.
      if (!session.visible || level === state.level || !TongueTwisterLevels.some(({ id }) => id === level)) return
      state.level = level
      restart()
    },
    challenge: ({ id }: TongueTwisterItem) => open('/pkgLiteracy/pages/reading/index', { id, isRap: 1, vacation_plan: planTask, type: 'TongueTwister' }),
    // Without a record of the pupil's own there is no report to open, so nothing happens.
    score: ({ user_record_id }: TongueTwisterItem) => user_record_id ? open('/pkgLiteracy/pages/score/index', { scoreid: user_record_id, from: 'rap' }) : undefined,
    rank: ({ id, title }: TongueTwisterItem) => open('/pkgReading/pages/rank/index', { id, group: 'material', chapter_name: title, article_id: id, from: 'rapRank' }),
    share: () => ({ title: '绕口令大挑战，你敢来战吗？ - Voxbell', path: '/pkgLiteracy/pages/rapRank/index' }),
  }) satisfies PageModel & Record<string, unknown>
}
