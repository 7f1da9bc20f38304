/*
 * Holds the state of one textbook chapter and the actions that lead on from it. `load` reads the
 * link, `show` fetches the lesson through the catalogue cache, and `complete` then fills in what
 * the link left out. The session knows whether the page is visible, which decides whether a late
 * answer is kept and whether an action may navigate. Article, title and stage are computed from
 * the content, so they follow once it arrives.
 */
import { computed, shallowReactive } from 'vue'
import { type BannerTarget, openBookBanner } from '@/core/adverts/targets'
import { DeadEnd } from '@/core/api/errors'
import { textbookCatalog } from '@/core/books'
import { readBookHistory } from '@/core/books/history'
import { sameId } from '@/core/books/textbook'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { analytics } from '@/core/services'
import { catalogCache } from '@/study/lessons'
import type { TextbookArticle } from '@/study/lessons/article'
import { articleOf, type ChapterCatalog } from '@/study/lessons/catalog'
import type { CatalogCache } from '@/study/lessons/catalogCache'
import { type ChapterAction, studyPages } from './actions'
import { loadContent } from './loadContent'

const PAGE = '/pkgReading/pages/textbook/index'
/**
 * A study type from the link that isn't listed here is replaced by `read`.
 */
const studyTypes = ['listen', 'read', 'recite', 'word']
const LAST_GRADE_WITH_PINYIN = 3

/** Older pupils read without pinyin. */
export function needsPinyin({ text_py, grade_id }: TextbookArticle): boolean {
  // A missing grade becomes NaN, which fails both comparisons, so no pinyin is shown.
  const grade = Number(grade_id)
  return !!text_py?.length && grade >= 1 && grade <= LAST_GRADE_WITH_PINYIN
}

/** One chapter of a textbook: its text, its new words, and the ways to study them. */
export function createTextbookChapter(catalogs: Pick<CatalogCache, 'chapter'> = catalogCache) {
  // Shallow: replacing `content` updates the view, but a change inside the lesson would go
  // unnoticed.
  const state = shallowReactive({
    chapterId: 0,
    /** What the pupil came to do. */
    studyType: 'read',
    bookName: '',
    content: null as ChapterCatalog | null,
    failure: '',
    loading: false,
    /** The advice on learning by heart is open. */
    memory: false,
    /** The app has started, so it is known who is looking. */
    isReady: false,
  })
  // The text is the same for everybody, so it may arrive before it is known who is signed in.
  const session = new PageSession(() => null)

  const article = computed(() => articleOf(state.content?.catalogs))
  const book = computed(() => textbookCatalog.findBook(state.content?.book_id))

  function storedBookName(): string | undefined {
    const stored = readBookHistory()
    // The history speaks for the book read last, so its name counts only if the ids match.
    return stored && sameId(stored.book_id, state.content?.book_id) ? stored.book_name : undefined
  }

  /** The lesson knows better than the link that led here. */
  function complete(): void {
    const { content } = state
    // After a failed or dropped request there is no content, and the values from the link stay.
    if (!content) return
    state.chapterId = content.chapter_id || state.chapterId
    if (state.studyType === 'word' && !content.catalogs.some(({ type }) => type === 'new_words')) state.studyType = 'read'
    // A name from the link is kept. Otherwise the catalogue comes before the article and the
    // history: book 132948 gives 二年级上册 even if its article says 课外书.
    state.bookName ||= book.value?.book_name || article.value?.book_name || storedBookName() || ''
  }

  async function prepare(): Promise<void> {
    // The session must be shown first, or the answer would count as unwanted and be dropped.
    session.show()
    // A chapter id of 0 means that the link had no usable number; the failure is noted without a
    // request.
    if (!state.chapterId) return noteFailure(state, new DeadEnd('课文链接无效'))
    await loadContent(state, session, () => catalogs.chapter(state.chapterId), '加载失败')
    complete()
  }

  // Actions of a hidden page or of one without a lesson do nothing and return undefined.
  const go = (url: string, params: QueryValues) => session.visible && state.content ? navigate('navigateTo', { url, params }) : undefined

  return withSession(session, {
    state,
    article,
    /** Some lessons have no text, only words. */
    title: computed(() => article.value?.title || state.content?.catalogs[0]?.name || ''),
    stage: computed(() => book.value?.stage_id ?? 0),

    load(query: Record<string, string>): void {
      // `load` must run before `show`, which takes the chapter id from here. `12ab` gives 12; text
      // without leading digits gives NaN and so 0.
      Object.assign(state, {
        chapterId: Number.parseInt(query.chapter_id ?? '', 10) || 0,
        studyType: studyTypes.includes(query.study_type ?? '') ? query.study_type : 'read',
        bookName: query.book_name ?? '',
      })
    },
    prepare,

    show(): Promise<void> {
      state.isReady = true
      return prepare()
    },

    hide(): void {
      state.memory = false
    },

    /** `type` names a part of the text that the next page begins with. */
    open(action: ChapterAction, type?: string) {
      // The id is read at the time of the call, so it is the one that `complete` may have
      // corrected.
      const { chapterId: id, content } = state
      const book_id = content?.book_id
      // The next page gets either `type` or `entrance`, not both.
      const text = { id, group: 'textbook', ...(type ? { type } : { entrance: 'textbook' }) }
      if (action === 'recite' && session.visible) analytics.report('recite', { page_name: 'yuanwen' })
      // The pages of the text go by chapter id, while exercises and e-book go by book id.
      const params = { listen: { ...text, book_id }, read: text, recite: text, practice: { book_id, type: 1 }, ebook: { book_id } }
      return go(studyPages[action], params[action])
    },

    word: (level?: number, word_id?: number, word_value?: string) =>
      go('/pkgLiteracy/pages/newWord/index', { level: level ?? '', catalog_id: state.content?.catalog_id ?? '', word_id: word_id ?? '', word_value: word_value ?? '' }),

    // A lesson without an article has no feedback page to open; the general 课文 stands in for a
    // book name that neither source knows.
    feedback: () => article.value && go('/pkgStudy/pages/feedback/index', {
      book_name: book.value?.book_name || article.value.book_name || '课文',
      article_title: article.value.title,
    }),

    banner({ data }: { data: BannerTarget }): void {
      if (session.visible) void openBookBanner(state.content?.book_id ?? 0, data)
    },

    // Shares the study type in use after `complete`, so a link that asked for missing words is
    // passed on as `read`.
    share() {
      const { chapterId, studyType, bookName } = state
      const text = `${bookName}《${article.value?.title ?? ''}》`
      return {
        title: studyType === 'listen' ? `我在听${text}课文朗读，六档语速，定时播放。` : `我在学习${text}听说读练背，高效学语文。`,
        path: PAGE,
        params: { chapter_id: chapterId, study_type: studyType, book_name: bookName },
      }
    },
  }) satisfies PageModel & Record<string, unknown>
}
