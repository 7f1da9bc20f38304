/*
 * Collects the likes page by page into one growing list. show fetches the first page only if none
 * has come yet, more fetches the next, and forget starts over for another pupil.
 */
import { shallowReactive } from 'vue'
import { loadQuietly } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { currentUser } from '@/core/session/currentUser'
import type { ReadingApi } from '../report/readingApi'
import type { LikeRecord } from '../report/records'
import { readingApi } from '../report/tools'

const FULL_PAGE = 10

/**
 * Cuts a time down to its date: '2026-03-01 08:00:00' gives '2026-03-01'. Text that doesn't begin
 * with a date stays whole.
 */
const dateOf = (time = ''): string => /^\d{4}-\d\d-\d\d/.exec(time)?.[0] ?? time

/** The likes that the pupil's readings received, page by page. */
export function createLikeRecords(
  user = currentUser,
  readings: Pick<ReadingApi, 'likes'> = readingApi,
) {
  const state = shallowReactive({
    records: [] as LikeRecord[],
    /** There are no more. */
    finished: false,
    /** Why the last page that was asked for didn't come. */
    failure: '',
    loading: false,
  })
  const session = new PageSession(user)
  let pages = 0

  async function more(): Promise<void> {
    const id = user()?.userid
    if (!id || state.finished) return
    await loadQuietly(state, session, async (isWanted) => {
      const records = await readings.likes(id, pages + 1)
      if (!isWanted()) return
      // Counted only after the answer came and is still wanted, so a failed or dropped page is
      // requested again.
      pages++
      state.records = [...state.records, ...records.map(record => ({ ...record, created_at: dateOf(record.created_at) }))]
      // With exactly 20 likes, page 2 is full and only the empty page 3 ends the list.
      state.finished = records.length < FULL_PAGE
    }, '加载失败')
  }

  return withSession(session, {
    state,
    more,

    async show(): Promise<void> {
      if (!pages) await more()
    },

    forget(): void {
      pages = 0
      Object.assign(state, { records: [], finished: false, failure: '' })
    },
  }) satisfies PageModel & Record<string, unknown>
}
