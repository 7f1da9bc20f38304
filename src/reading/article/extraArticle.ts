/*
 * Shows a unit's further reading and opens its texts, new words and feedback. load takes the ids
 * from the address, show fetches the content by the unit's id, and the actions build their
 * parameters from the state those two leave behind. Navigation goes through go, which does nothing
 * unless the page is visible.
 */
import { shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { textbookCatalog } from '@/core/books'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { catalogCache } from '@/study/lessons'
import type { Catalog } from '@/study/lessons/catalog'
import type { CatalogCache } from '@/study/lessons/catalogCache'
import { studyPages } from '../textbook/actions'
import { loadContent } from '../textbook/loadContent'

/** A unit's further reading: texts that are no chapters, and their new words. */
export function createExtraArticle(catalogs: Pick<CatalogCache, 'get'> = catalogCache) {
  const state = shallowReactive({
    id: 0,
    bookId: 0,
    content: null as Catalog | null,
    failure: '',
    loading: false,
    /** The text on whose learning by heart the pupil reads advice. */
    reciteId: null as number | null,
  })
  // No pupil is tied to this page, so it can be shown without one.
  const session = new PageSession(() => null)

  const go = (url: string, params: QueryValues) => session.visible ? navigate('navigateTo', { url, params }) : undefined

  return withSession(session, {
    state,

    load(query: Record<string, string>): void {
      // A missing or unreadable id becomes 0, which show treats as a broken link.
      state.id = Number.parseInt(query.id ?? '', 10) || 0
      state.bookId = Number(query.book_id) || 0
    },

    async show(): Promise<void> {
      if (!state.id) return noteFailure(state, new DeadEnd('课文链接无效'))
      await loadContent(state, session, () => catalogs.get(state.id))
      // The content's own book takes precedence. If the load failed or it names none, the
      // address's book stays.
      state.bookId = state.content?.book_id || state.bookId
    },

    hide(): void {
      state.reciteId = null
    },

    // The ids are those of the texts, not of the unit, and group 'extra' goes with them. Only
    // listening gets the book.
    open: (action: 'listen' | 'read' | 'recite', articleId?: number | null) =>
      go(studyPages[action], { id: articleId, group: 'extra', book_id: action === 'listen' ? state.bookId : undefined }),

    // Words are looked up by the unit's id, unlike the texts.
    word: (level: number, word_id: number, word_value = '') =>
      go('/pkgLiteracy/pages/newWord/index', { catalog_id: state.id, level, word_id, word_value }),

    // Needs a loaded title. The book's name falls back to a general one when the catalog doesn't
    // know the book.
    feedback: () => state.content?.title && go('/pkgStudy/pages/feedback/index', {
      book_name: textbookCatalog.findBook(state.bookId)?.book_name || '课文',
      article_title: state.content.title,
    }),

    share: () => ({ title: `《${state.content?.title ?? ''}》学习 - Voxbell`, path: '/pkgReading/pages/article/index', params: { id: state.id } }),
  }) satisfies PageModel & Record<string, unknown>
}
