/*
 * Holds the two groups of books for the shelf and opens the page of the one that is picked. `load`
 * notes the vacation plan of the address, `show` fetches the books through the given loader, and
 * `open` hands the plan on to the book's page.
 */
import { shallowReactive } from 'vue'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import type { ExtraBook, ExtraBookList } from './answers'

/** The shelf of books for reading outside school. */
export function createExtraShelf({ loader, go = navigate }: { loader: { load(): Promise<ExtraBookList> }, go?: typeof navigate }) {
  const session = new PageSession()
  const state = shallowReactive({
    must_read: [] as ExtraBook[],
    classical: [] as ExtraBook[],
    loaded: false,
    loading: false,
    failure: '',
  })
  let vacationPlan = ''

  return withSession(session, {
    state,
    load({ vacation_plan = '' }: Record<string, string>): void {
      vacationPlan = vacation_plan
    },
    async show(): Promise<void> {
      // Coming back keeps the books. After a failure `loaded` is still false, so the next show
      // tries again.
      if (state.loaded) return
      await loadPage(state, session, async (isWanted) => {
        const { must_read, classical } = await loader.load()
        // An answer that is no longer wanted changes nothing, not even `loaded`.
        if (isWanted()) Object.assign(state, { must_read, classical, loaded: true })
      }, '加载失败，请重试')
    },
    open: ({ book_id }: ExtraBook) => go('navigateTo', { url: '/pkgStudy/pages/extraList/index', params: { book_id, vacation_plan: vacationPlan } }),
  })
}
