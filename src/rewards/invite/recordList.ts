import { shallowReactive } from 'vue'
import { dropLoad, loadPage, noteChange } from '@/core/page/loadPage'
import type { PageSession } from '@/core/page/pageSession'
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
    /** Until then nobody knows that there are none. */
    loaded: false,
    failure: '',
  })
  let page = 1

  async function more(): Promise<void> {
    const { kind } = state
    if (!kind || page > 1 && state.rows.length >= state.total) return
    await loadPage(state, session, async (isWanted) => {
      const answer = await api.list(kind, page)
      if (!isWanted()) return
      const all = merge([...state.rows, ...(answer?.list ?? []).map(normalizeInviteRow)])
      Object.assign(state, { rows: all, total: Number(answer?.total) || all.length, loaded: true })
      page++
    }, failures[kind])
  }

  function reset(kind: RecordKind | null): void {
    dropLoad(state)
    page = 1
    Object.assign(state, { kind, rows: [], total: 0, loaded: false, failure: '' })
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
      dropLoad(state)
      state.kind = null
    },
    forget: () => reset(null),
    /** What a claim has answered about a row. */
    update(id: InviteRecord['id'], change: object): void {
      noteChange(state, () => {
        state.rows = state.rows.map(row => row.id === id ? normalizeInviteRow({ ...row, ...change }) : row)
      })
    },
  }
}
