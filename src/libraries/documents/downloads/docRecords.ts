import { shallowReactive } from 'vue'
import type { PageModel } from '@/core/page/usePage'
import { type DocumentApi, documentApi } from '../documentApi'
import type { DocumentDownloadRecord } from '../answers'
import { createRequestRunner, loadedOnce } from '../requestRunner'

/** What the user has downloaded, the newest first. */
export function createDocRecords(api: Pick<DocumentApi, 'listDownloadRecords'> = documentApi) {
  const nothing = () => ({ records: [] as DocumentDownloadRecord[], ready: false, finished: false, failure: '' })
  const state = shallowReactive(nothing())
  const runner = createRequestRunner(state, true)
  let lastPage = 0

  async function more(): Promise<void> {
    if (state.finished) return
    const page = lastPage + 1
    await runner.run(() => api.listDownloadRecords(page), ({ data }) => {
      const rows = data ?? []
      lastPage = page
      Object.assign(state, { records: [...state.records, ...rows], finished: !rows.length, ready: true })
    })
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
