import { shallowReactive } from 'vue'
import { noteFailure } from '@/core/page/loadPage'
import type { PageSession } from '@/core/page/pageSession'
import { showToast } from '@/platform/dialogs'
import type { InviteApi } from './inviteApi'
import { type InviteRecord, normalizeInviteRow, type RecordKind } from './records'

const failures: Record<RecordKind, string> = { invite: '邀请记录加载失败', reward: 'mirel奖励加载失败', prize: '奖品记录加载失败' }

/** Repeated rows keep their first place and their latest content. */
const merge = (rows: InviteRecord[]) => [...new Map(rows.map(row => [row.id, row])).values()]

/** The friends, points or prizes that the open panel lists, a page at a time. */
export function createRecordList(session: PageSession, api: Pick<InviteApi, 'list'>) {
  const state = shallowReactive({
    kind: null as RecordKind | null,
    rows: [] as InviteRecord[],
    total: 0,
    loading: false,
    failure: '',
  })
  let page = 1
  /** Also drops what was asked for before. */
  const begin = session.latest()

  async function more(): Promise<void> {
    const { kind, loading, rows, total } = state
    if (!kind || loading || page > 1 && rows.length >= total) return
    const isWanted = begin()
    Object.assign(state, { loading: true, failure: '' })
    try {
      const answer = await api.list(kind, page)
      if (!isWanted()) return
      const all = merge([...rows, ...(answer?.list ?? []).map(normalizeInviteRow)])
      Object.assign(state, { rows: all, total: Number(answer?.total) || all.length })
      page++
    }
    catch (error) {
      if (!isWanted()) return
      noteFailure(state, error, failures[kind])
      showToast({ title: state.failure })
    }
    finally {
      if (isWanted()) state.loading = false
    }
  }

  function reset(kind: RecordKind | null): void {
    begin()
    page = 1
    Object.assign(state, { kind, rows: [], total: 0, loading: false, failure: '' })
  }

  return {
    state,
    more,
    open(kind: RecordKind): void {
      reset(kind)
      void more()
    },
    /** The rows stay to be seen until the panel is gone, but nothing is added to them. */
    close(): void {
      begin()
    },
    forget: () => reset(null),
    /** What a claim has answered about a row. */
    update(id: InviteRecord['id'], change: object): void {
      begin()
      state.loading = false
      state.rows = state.rows.map(row => row.id === id ? normalizeInviteRow({ ...row, ...change }) : row)
    },
  }
}
