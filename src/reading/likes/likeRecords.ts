import { shallowReactive } from 'vue'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { currentUser } from '@/core/session/currentUser'
import { useLoadingToast } from '@/core/ui/useLoadingToast'
import type { ReadingApi } from '../report/readingApi'
import { readingApi } from '../report/tools'

/** Somebody liked a reading of the pupil. */
export interface LikeRecord {
  _id?: string
  record_id: number | string
  avatar?: string
  nickname?: string
  /** What was liked. */
  action_cn?: string
  title?: string
  created_at?: string
}

const FULL_PAGE = 10

const dateOf = (time = ''): string => /^\d{4}-\d\d-\d\d/.exec(time)?.[0] ?? time

/** The likes that the pupil's readings received, page by page. */
export function createLikeRecords(
  user = currentUser,
  readings: Pick<ReadingApi, 'likes'> = readingApi,
) {
  const state = shallowReactive({
    records: [] as LikeRecord[],
    /** A first page has been answered or has failed. */
    loaded: false,
    /** There are no more. */
    finished: false,
    /** Why the last page that was asked for didn't come. */
    failure: '',
    busy: false,
  })
  const session = new PageSession(user)
  const loading = useLoadingToast()
  let pages = 0

  async function more(): Promise<void> {
    const id = user()?.userid
    if (!session.visible || !id || state.busy || state.finished) return
    const view = session.capture()
    state.busy = true
    loading.show('加载中', false)
    try {
      const records = await readings.likes(id, pages + 1)
      if (!session.valid(view)) return
      pages++
      state.records = [...state.records, ...records.map(record => ({ ...record, created_at: dateOf(record.created_at) }))]
      Object.assign(state, { finished: records.length < FULL_PAGE, failure: '' })
    }
    catch (error) {
      if (session.valid(view)) noteFailure(state, error, '加载失败')
    }
    finally {
      if (session.valid(view)) {
        Object.assign(state, { busy: false, loaded: true })
        loading.clear()
      }
    }
  }

  return withSession(session, {
    state,
    more,

    async show(): Promise<void> {
      if (!pages) await more()
    },

    hide(): void {
      state.busy = false
      loading.clear()
    },

    forget(): void {
      pages = 0
      Object.assign(state, { records: [], loaded: false, finished: false, failure: '' })
    },
  }) satisfies PageModel & Record<string, unknown>
}
