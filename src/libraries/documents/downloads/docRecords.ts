import { shallowReactive } from 'vue'
import type { PageModel } from '@/core/page/usePage'
import { type DocumentApi, documentApi, type DocumentDownloadRecord } from '../documentApi'
import { createRequestRunner } from '../requestRunner'

/** What the user has downloaded, the newest first. */
export function createDocRecords(api: Pick<DocumentApi, 'listDownloadRecords'> = documentApi) {
  const runner = createRequestRunner(true)
  const nothing = () => ({ records: [] as DocumentDownloadRecord[], ready: false, finished: false })
  const state = shallowReactive(nothing())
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
    state,
    runner,
    more,
    async show(): Promise<void> {
      runner.show()
      if (!state.ready) await more()
    },
    hide: runner.hide,
    dispose: runner.dispose,
    forget(): void {
      runner.cancel()
      lastPage = 0
      Object.assign(state, nothing())
    },
  } satisfies PageModel & Record<string, unknown>
}
