import { shallowReactive } from 'vue'
import type { PageModel } from '@/core/page/usePage'
import { type DocumentApi, documentApi } from '../documentApi'
import type { DocumentDownloadRecord } from '../answers'
import { createRequestRunner, loadedOnce } from '../requestRunner'

/** The same document may have been downloaded several times. */
const isSame = (one: DocumentDownloadRecord) => (other: DocumentDownloadRecord) => one.document_id === other.document_id && one.created_at === other.created_at

/** What the user has downloaded, the newest first. */
export function createDocRecords(api: Pick<DocumentApi, 'listDownloadRecords'> = documentApi) {
  const nothing = () => ({ records: [] as DocumentDownloadRecord[], ready: false, finished: false, failure: '' })
  const state = shallowReactive(nothing())
  const runner = createRequestRunner(state)
  let lastPage = 0

  async function more(): Promise<void> {
    if (state.finished) return
    const page = lastPage + 1
    await runner.run(() => api.listDownloadRecords(page), ({ data }) => {
      const rows = data ?? []
      lastPage = page
      // A download since then has moved the last rows of the page before to this one.
      const news = rows.filter(row => !state.records.some(isSame(row)))
      Object.assign(state, { records: [...state.records, ...news], finished: !rows.length, ready: true })
    }, { isQuiet: state.ready })
  }

  return {
    ...loadedOnce(runner, async () => {
      if (!state.ready) await more()
    }),
    state,
    runner,
    more,
    forget(): void {
      runner.cancel()
      lastPage = 0
      Object.assign(state, nothing())
    },
  } satisfies PageModel & Record<string, unknown>
}
