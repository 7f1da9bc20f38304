/*
 * Holds the state of a page with the new words of a lesson and opens the pages where they are
 * learnt. load must come first, because prepare and show work from the id it leaves in the state.
 * show fetches the lesson through the catalogue cache, and the sections follow from the content by
 * themselves. A word group without a lesson never gets that far: it is redirected to its
 * dictation.
 */
import { computed, shallowReactive } from 'vue'
import { ApiError, DeadEnd } from '@/core/api/errors'
import { openFeedback } from '@/core/feedback/openFeedback'
import { isNoAnswer } from '@/core/messageOf'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { showToast } from '@/platform/dialogs'
import { loadContent } from '@/reading/textbook/loadContent'
import { catalogCache } from '@/study/lessons'
import type { Catalog } from '@/study/lessons/catalog'
import type { CatalogCache } from '@/study/lessons/catalogCache'

const PAGE = '/pkgLiteracy/pages/wordList/index'
const FAILED = '请求失败'

interface Parts {
  mayReport(): boolean
  catalogs?: Pick<CatalogCache, 'get'>
}

/** The new words of a lesson, and the ways to learn them. */
export function createWordList({ mayReport, catalogs = catalogCache }: Parts) {
  const state = shallowReactive({
    id: 0,
    loading: false,
    content: null as Catalog | null,
    failure: '',
  })
  // A lesson is the same for everybody.
  const session = new PageSession(() => null)
  let wordGroup = ''

  // Does nothing while the page is hidden or the lesson isn't there, so a late tap can't open a
  // page over another one.
  const go = (page: string, params: QueryValues) => session.visible && state.content
    ? navigate('navigateTo', { url: `/pkgLiteracy/pages/${page}/index`, params: { catalog_id: state.id, ...params } })
    : undefined

  // Errors of the API and missing answers keep their own kind; whatever else goes wrong is
  // replaced by the general message.
  const lesson = () => catalogs.get(state.id).catch((error) => {
    throw error instanceof ApiError || isNoAnswer(error) ? error : new Error(FAILED)
  })

  return withSession(session, {
    state,
    sections: computed(() => state.content?.catalogs_arr.filter(entry => entry.type === 'new_words') ?? []),

    load(query: Record<string, string>): void {
      // A missing or unreadable id becomes 0, which show takes for no lesson; '600101' becomes
      // 600101.
      state.id = Number.parseInt(query.catalog_id ?? '', 10) || 0
      wordGroup = query.word_group_id ?? ''
    },

    /** The lesson waits on the device when the app has started. */
    prepare(): void {
      // A failure is dropped here, as show asks for the lesson again and reports its own.
      if (state.id) catalogs.get(state.id).catch(() => {})
    },

    async show(): Promise<void> {
      // Cards of dictations from the mistake book name words that stand in no lesson.
      if (!state.id && wordGroup) {
        const { status } = await navigate('redirectTo', { url: '/pkgLiteracy/pages/dictationOnline/index', params: { word_group_id: wordGroup } })
        // Only 'failed' counts as an error; any other status ends show quietly.
        if (status === 'failed') throw new Error('页面打开失败，请重试')
        return
      }
      if (state.id) await loadContent(state, session, lesson, FAILED)
      else noteFailure(state, new DeadEnd('参数错误'))
      // Also reached after a successful load, where the failure is empty and no toast appears.
      if (state.failure) showToast({ title: state.failure })
    },

    fallback: FAILED,

    learn: () => go('newWord', {}),
    dictation: () => go('wordSelect', { study_type: 'online_write' }),
    word: (word_id: number | string, level: number, word_value = '') => go('newWord', { word_id, level, word_value }),

    feedback(): void {
      if (session.visible && state.content && mayReport()) void openFeedback(state.content.book_id, state.content.title ?? '', '字词列表')
    },

    share: () => ({ title: `《${state.content?.title ?? ''}》生字词列表，点击一起学习吧～`, path: PAGE, params: { catalog_id: state.id } }),
  }) satisfies PageModel & Record<string, unknown>
}
