/*
 * Holds what a page shows of one contest: the text of a grade and day, its best readers and the
 * pupil's own place. load sets grade and day and has to come before show, which brings the dates
 * up to date and fetches. A fetch first asks for the contest's id, since text, ranks and own place
 * hang on it. `shownKey` tells whom and what the state belongs to, so a refresh can keep old rows
 * while a change empties them.
 */
import { computed, shallowReactive } from 'vue'
import { readBookHistory } from '@/core/books/history'
import { urlBases } from '@/core/config/settings'
import { plainMessageOf } from '@/core/messageOf'
import { dropLoad, loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { currentUser } from '@/core/session/currentUser'
import { fetchShareDetail } from '@/core/share/details'
import type { ShareDetail } from '@/core/share/answers'
import { showToast } from '@/platform/dialogs'
import { hasCustomAvatar } from '@/reading/rank/rows'
import { articleService } from '@/study/lessons'
import type { TextbookArticle } from '@/study/lessons/article'
import { contestDateWindow, isContestDate } from './contestDates'
import { dailyChallengeApi } from './dailyChallengeApi'
import type { DailyRankEntry, DailyRankRow } from './answers'

/** Kind of the share texts. */
const CONTEST = 5

/** What a card about the contest says and shows. */
export const contestCard = (details: ShareDetail | null) => ({
  title: details?.content || '今日语文谁称王？每日朗读挑战赛，邀你来战！',
  path: '/pkgActivity/pages/dailyReadScoreShare/index',
  imageUrl: details?.image_url || `${urlBases.static}/assets/vxbl/images/daily-cn-share-img1.png`,
})

/**
 * The result page uses this loader as well, so both cards carry the same texts.
 */
export const loadContestCard = () => fetchShareDetail(CONTEST)

/**
 * Its array is handed to the state as it is, so ranks have to be replaced and not pushed to.
 */
const nothing = { article: null, ranks: [], mine: null }

/** The text that all pupils of a grade read on one day, and who read it best. */
export function createDailyRanking({
  user = currentUser,
  api = dailyChallengeApi as Pick<typeof dailyChallengeApi, 'challenge' | 'ranks' | 'mine'>,
  loadArticle = (id: number): Promise<TextbookArticle> => articleService.article(id, 'extra'),
  loadShareTexts = loadContestCard,
  book = readBookHistory,
  now = () => new Date(),
} = {}) {
  // Only the replacing of a field is noticed, not a change within the article or a row.
  const state = shallowReactive({
    loading: false,
    /** Why there is no ranking to be seen. */
    failure: '',
    grade: 1 as number | string,
    date: '',
    ...contestDateWindow(now()),
    /** Task of a study plan that sent the pupil here. */
    vacation: '',
    article: null as TextbookArticle | null,
    ranks: [] as DailyRankRow[],
    mine: null as DailyRankEntry | null,
    /** The rules are open, */
    rule: false,
    /** or the choice of another day. */
    calendar: false,
    shareInfo: null as ShareDetail | null,
  })
  const session = new PageSession(user)
  /** Whose ranking of which grade and day is shown, or coming. */
  let shownKey = ''

  const isToday = computed(() => state.date === state.today)
  // Turns `2026-03-04` into `2026.3.4`.
  const dateLabel = computed(() => state.date.split('-').map(Number).join('.'))
  /** The pupil hasn't chosen a picture yet. */
  const needsAvatar = computed(() => !!state.mine && 'avatar' in state.mine && !hasCustomAvatar(state.mine.avatar))

  // Fetches for the grade and day that stand in the state at the call. Both are copied first,
  // because the pupil may choose another day while the answers are on their way.
  async function reload(): Promise<void> {
    const userid = user()?.userid
    const { grade, date } = state
    if (!userid) return
    const key = JSON.stringify([userid, grade, date])
    // For another pupil, grade or day the running load is dropped and the old rows go before the
    // new ones are asked for. With the same key they stay visible during the refresh.
    if (key !== shownKey) {
      dropLoad(state)
      Object.assign(state, nothing)
    }
    shownKey = key
    await loadPage(state, session, async (isWanted) => {
      const id = await api.challenge(grade, date)
      // Checked after both waits, since by then the state may belong to another day.
      if (!isWanted()) return
      if (!id) {
        Object.assign(state, nothing)
        return showToast({ title: '暂无挑战' })
      }
      // Without the text the whole load fails. Ranks and own place are settled separately, so that
      // one can fail without costing the other.
      const [article, [ranks, mine]] = await Promise.all([loadArticle(id), Promise.allSettled([api.ranks(id, userid, date), api.mine(id, date)])])
      if (!isWanted()) return
      // What didn't come leaves what stands there, if that is about the same text.
      const shown = state.article?.id === article.id ? state : nothing
      // A null for the own place is an answer too and replaces what stood there; only a failed
      // request falls back.
      Object.assign(state, {
        article,
        ranks: ranks.status === 'fulfilled' ? ranks.value : shown.ranks,
        mine: mine.status === 'fulfilled' ? mine.value : shown.mine,
      })
      // A failure of the own place alone isn't told.
      if (ranks.status === 'rejected') noteFailure(state, ranks.reason, '排行榜加载失败', plainMessageOf)
    }, '加载失败，请重试')
  }

  async function loadShareInfo(): Promise<void> {
    const view = session.captureOperation()
    const details = await loadShareTexts().catch(() => null)
    if (session.validOperation(view)) state.shareInfo = details
  }

  // On 5 March the window begins with 14 February. If the page is shown again on the 6th, that day
  // has dropped out and the ranking goes to today; so does an empty or malformed date from the
  // address.
  function updateWindow(): void {
    // Yesterday's contest can't be entered any more: whoever looked at today's is led on.
    const wasToday = isToday.value
    // `wasToday` has to be read before this, because isToday compares with the `today` that is
    // replaced here.
    Object.assign(state, contestDateWindow(now()))
    if (wasToday || !isContestDate(state.date, state)) state.date = state.today
  }

  async function show(): Promise<void> {
    session.show()
    // The day may have turned meanwhile.
    updateWindow()
    // Not waited for, so slow share texts don't hold up the ranking. After a failure the field is
    // still null and the next show tries again.
    if (!state.shareInfo) void loadShareInfo()
    await reload()
  }

  // The rows stay for the next show, but an open panel doesn't.
  function hide(): void {
    session.hide()
    Object.assign(state, { rule: false, calendar: false })
  }

  const go = (url: string, params?: QueryValues) => session.visible ? navigate('navigateTo', { url, params }) : undefined

  return {
    state,
    isToday,
    dateLabel,
    needsAvatar,
    show,
    reload,
    hide,
    dispose: () => session.dispose(),

    // The grade comes from the address, else from the pupil's book, else it is 1.
    load({ grade_id, date = '', vacation_plan = '' }: Record<string, string>): void {
      Object.assign(state, { grade: grade_id || (book()?.grade_id ?? 1), date, vacation: vacation_plan })
      updateWindow()
    },

    // Grade and day stay. With an empty key the next reload counts as a change and drops a load
    // that may still run.
    forget(): void {
      shownKey = ''
      Object.assign(state, nothing, { failure: '', shareInfo: null })
    },

    // The day that is already shown, or one outside the window, changes nothing, and the calendar
    // stays open.
    async chooseDate(date: string): Promise<void> {
      if (date === state.date || !isContestDate(date, state)) return
      Object.assign(state, { calendar: false, date })
      await reload()
    },

    challenge() {
      if (!session.visible) return
      if (!state.article) return showToast({ title: '暂无挑战' })
      const { article, grade, date, vacation } = state
      // The day goes along because the reading page would otherwise take its own today.
      return go('/pkgActivity/pages/dailyReading/index', { id: article.id, group: 'extra', grade_id: grade, day: date, ...(vacation && { vacation_plan: vacation }) })
    },

    report: (recordId?: number | string) => recordId ? go('/pkgActivity/pages/dailyReadingResult/index', { scoreid: recordId, grade_id: state.grade, day: state.date }) : undefined,
    historyRank: (userid: number | string) => go('/pkgStudy/pages/historyRank/index', { userid, grade_id: state.grade }),
    avatar: () => go('/pkgStudy/pages/avatar/index'),
    mall: () => go('/pkgRewards/pages/mirelMall/index'),

    share: () => ({ ...contestCard(state.shareInfo), params: { grade_id: state.grade, date: state.date } }),
  } satisfies PageModel & Record<string, unknown>
}
