/*
 * Holds the state of a page that lists the chapters of the audio book. show() loads the book
 * through the injected service and stores it if the answer is still wanted; open() leads to the
 * listening page.
 */
import { shallowReactive } from 'vue'
import { loadQuietly } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import type { ReferenceBook } from './answers'

/** The chapters of the audio book. */
export function createReferenceList({ service }: { service: { book(): Promise<ReferenceBook> } }) {
  const session = new PageSession()
  const state = shallowReactive({ book: null as ReferenceBook | null, loading: false, failure: '' })

  return withSession(session, {
    state,
    async show(): Promise<void> {
      await loadQuietly(state, session, async (isWanted) => {
        const book = await service.book()
        if (isWanted()) state.book = book
      }, '加载失败')
    },
    // The address counts pages from one, so index 0 becomes page 1; the listening page subtracts
    // it again.
    open: (index: number) => navigate('navigateTo', { url: '/pkgReferenceBook/pages/qvlrListen/index', params: { book_id: 1, page: index + 1 } }),
  })
}
