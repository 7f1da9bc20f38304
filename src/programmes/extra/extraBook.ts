/*
 * Keeps the state of one book's page: its texts, the pupil's stars and the text studied last.
 * `load` takes the values of the address and has to come before `show`, which asks for texts and
 * progress side by side. The filtered list, the last text and the next one are derived from that
 * state. Texts are kept once they have come, whereas progress is asked for anew with each load of
 * the page.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import type { ChapterItem } from '@/core/learning/chapterItem'
import type { LearningService } from '@/core/learning/service'
import type { ArticleStars } from '@/core/learning/stars'
import { loadPage, loadTogether } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import { navigate } from '@/core/router/router'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { PageShareSpec } from '@/core/share/builder'
import { showToast } from '@/platform/dialogs'

interface Parts {
  user?: () => Pick<UserRecord, 'userid'> | null
  learning: Pick<LearningService, 'book' | 'learning'>
  go?: typeof navigate
}

export const StarKinds = [
  { name: '听', kind: 'listen', rule: '完整听完课文时点亮' },
  { name: '读', kind: 'read', rule: 'AI评测大于等于90分时点亮' },
  { name: '背', kind: 'recite', rule: 'AI评测大于等于90分时点亮' },
] as const

/**
 * Lets `record` return an object even for a text without stars, so that the filter can read it
 * unchecked.
 */
const NO_STARS: ArticleStars[string] = { listen: false, read: false, recite: false }
const FAILURE = '加载失败，请重试'

/** One book for reading outside school, and how far the pupil has come in it. */
export function createExtraBook({ user = currentUser, learning, go = navigate }: Parts) {
  const session = new PageSession(user as () => UserRecord | null)
  // Shallow: only replacing a field is noticed, so lists and stars are replaced whole, not changed
  // in place.
  const state = shallowReactive({
    bookId: 0,
    name: '',
    count: 0,
    all: [] as ChapterItem[],
    /** Null while nobody knows them: dark stars look as if all were gone. */
    stars: null as ArticleStars | null,
    latestId: null as number | string | null,
    /** 0 all, 1 not read yet, 2 not recited yet. */
    tab: 0,
    rule: false,
    loading: false,
    loaded: false,
    failure: '',
  })
  let vacationPlan = ''

  // Stars may be filed under the aid or the id, and the aid goes first. With stars under both 20
  // and 2, a text with id 2 and aid 20 gets those of 20.
  const record = ({ id, aid }: ChapterItem) => (aid && state.stars?.[aid]) || state.stars?.[id] || NO_STARS
  const articles = computed(() => {
    if (!state.tab) return state.all
    const star = state.tab === 1 ? 'read' : 'recite'
    // While the stars are unknown each text counts as undone, so either filter shows the whole
    // book.
    return state.all.filter(article => !record(article)[star])
  })
  // An index into the whole book, not the filtered list. Ids are compared as strings, since the
  // latest one may be either a number or a string. No match gives -1, which is raised to 0, the
  // first text.
  const latestPlace = computed(() => {
    const latest = String(state.latestId)
    return Math.max(0, state.all.findIndex(({ id, aid }) => String(id) === latest || String(aid) === latest))
  })
  const last = computed(() => state.all.at(latestPlace.value))

  async function refresh(): Promise<void> {
    await loadPage(state, session, async (isWanted) => {
      // 0 means that the address named no usable book, so nothing is requested.
      if (!state.bookId) throw new DeadEnd('没有找到这本书')
      await loadTogether(loadContent(isWanted), loadProgress(isWanted))
    }, FAILURE)
  }

  async function loadContent(isWanted: () => boolean): Promise<void> {
    if (state.loaded) return
    const { chapter, book_name, audio_num } = await learning.book(state.bookId)
    // `loaded` is set along with the texts, not the progress: if only progress fails, the book
    // stays on view.
    if (isWanted()) Object.assign(state, { all: chapter, name: book_name ?? '', count: audio_num ?? 0, loaded: true })
  }

  async function loadProgress(isWanted: () => boolean): Promise<void> {
    const userid = user()?.userid
    // Without a user the stars are known to be none, hence an empty object and not null.
    if (!userid) return void (state.stars = {})
    const { stars, latestArticleId } = await learning.learning(userid, state.bookId)
    if (isWanted()) Object.assign(state, { stars, latestId: latestArticleId })
  }

  const open = ({ id }: ChapterItem) =>
    go('navigateTo', { url: '/pkgReading/pages/newDetail/index', params: { id, book_id: state.bookId, group: 'extra', vacation_plan: vacationPlan } })

  return withSession(session, {
    state,
    record,
    open,
    // A getter, so that each read gets the current value. A plain property would hold the one from
    // creation.
    get articles() { return articles.value },
    /** The text studied last, or the first one. */
    get last() { return last.value },

    load({ book_id = '', vacation_plan = '' }: Record<string, string>): void {
      // Digits only: "5" gives 5, while "5a" or an empty text gives 0, which `refresh` refuses.
      state.bookId = /^\d+$/.test(book_id) ? Number(book_id) : 0
      vacationPlan = vacation_plan
    },
    show(): Promise<void> {
      return refresh()
    },
    // Drops what belongs to the pupil. The texts may stay, as they were asked for without a user.
    forget(): void {
      Object.assign(state, { stars: null, latestId: null })
    },
    /** Follows the whole book, whatever the filter shows. */
    next(): void {
      // Undefined only when the book has no texts, for instance before they have come.
      if (!last.value) return
      const following = state.all[latestPlace.value + 1]
      if (following) void open(following)
      else showToast({ title: '已是最后一篇' })
    },
    share: (): PageShareSpec => ({ title: `${state.name} - Voxbell`, path: '/pkgStudy/pages/extraList/index', params: { book_id: state.bookId } }),
  })
}
