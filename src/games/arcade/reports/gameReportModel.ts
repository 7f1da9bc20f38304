/*
 * Loads one stored game, turns it into a card and offers what the page does with it: a diploma,
 * sharing and the way to the next game. load has to set the query before show, which fetches the
 * report once and then tries for a diploma without holding up the page. The session tells whether
 * an answer that comes late still counts. The same model serves the page after a game and the
 * shared card; the first hands in awards, and several choices below depend on that.
 */
import { shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { sharedPictures, urlBases } from '@/core/config/settings'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { ShareEvent } from '@/core/share/usePageShare'
import { pageStack } from '@/platform/pages'
import { isFromPlan } from '@/study/plans/summerPlan'
import type { AwardCopywriter } from '../../shared/award/awardCopywriter'
import type { StarAward } from '../../shared/award/awardPicture'
import { GAME_HALL, hallBook } from '../../shared/hall'
import { gameByType, type LessonGame } from '../lessonGames'
import { gamePage } from '../pages'
import { gameReportApi } from './gameReportApi'
import { buildReportCard, type ReportCard } from './reportCard'

interface Parts {
  user?(): UserRecord | null
  api?: Pick<typeof gameReportApi, 'report'>
  /** Only the page that follows a game gives diplomas. */
  awards?: Pick<AwardCopywriter, 'shouldShow' | 'award' | 'mark'>
}

const LESSONS = gamePage('chapterSelect')

/**
 * Built anew for each use, so that models share no object and forget can reset everything shown.
 * The loading flag is left out and survives a reset.
 */
const nothingLoaded = () => ({
  data: null as ReportCard | null,
  failure: '',
  award: null as StarAward | null,
  awardVisible: false,
  shareImage: '',
})

/** One stored arcade game, on the page that follows it or behind a shared card. */
export function createGameReportModel(game: LessonGame, { user = currentUser, api = gameReportApi, awards }: Parts = {}) {
  const state = shallowReactive({ ...nothingLoaded(), loading: false })
  const session = new PageSession(user)
  const query = { id: '', from: '', bookId: '' }

  // Both ids are compared as text, since the card holds strings and the session may hold a number.
  // A report without a player belongs to nobody.
  const isOwn = () => !!state.data?.userId && state.data.userId === String(user()?.userid)

  async function fetchReport(isWanted: () => boolean): Promise<void> {
    if (!query.id) throw new DeadEnd('报告参数缺失')
    const detail = await api.report(query.id)
    if (!isWanted()) return
    // A report that names no game type passes as one of this game.
    const isAnother = !!detail.game_type && detail.game_type !== game.gameType
    if (game.countsQuestions && isAnother) throw new DeadEnd(`当前报告不是${game.name}报告`)
    // The stored type decides how rows are counted, not the page. This page's game is only the
    // fallback for a type that is missing or unknown.
    state.data = buildReportCard(detail, !!(gameByType(detail.game_type) ?? game).countsQuestions, user())
  }

  /** The diploma of the day. Without its texts there is none, and nobody misses it. */
  async function giveAward(): Promise<void> {
    // Captured before the wait for the texts, to be compared with afterwards.
    const view = session.capture()
    const { data } = state
    const userid = user()?.userid
    if (!awards || !data) return
    // show comes here each time, so a diploma already given must end the attempt.
    if (state.award || !awards.shouldShow(userid, game.awardKey, data.userId)) return
    // A game with a diploma of its own gives it only to its player, and only if some word was
    // asked.
    if (game.diploma && (!isOwn() || !data.rows.length)) return
    // No stars count as one, and below no rows count as one, which keeps the divisions finite.
    // With 2 errors in 2 rows and 125 seconds, the error rate is 1 and the average time 62.5.
    const star = data.stars || 1
    const count = data.rows.length || 1
    const copy = await awards.award(star, { errorRate: data.errorCount / count, avgTime: data.duration / count, exerciseType: game.exerciseType }).catch(() => null)
    if (!copy || !session.valid(view)) return
    Object.assign(state, { award: { ...copy, star }, awardVisible: true })
    // Marked last: an attempt that failed or came too late leaves no mark, and the next show may
    // try again.
    awards.mark(userid, game.awardKey, data.userId)
  }

  function shareTitle(data: ReportCard, isDiploma: boolean): string {
    if (isDiploma && state.award) return state.award.shareText
    return awards || game.diploma ? game.boast(data) : `我刚玩了${game.name}，获得了${data.stars}星好评，快来挑战我吧！`
  }

  function sharePicture(isDiploma: boolean): string {
    // The drawn picture shows the diploma, so an ordinary share of the report must not use it.
    if (isDiploma && state.shareImage) return state.shareImage
    if (game.diploma) return `${urlBases.static}/${game.diploma.reportPicture}`
    return awards ? `${sharedPictures}game/${game.sharePicture}.png` : ''
  }

  return withSession(session, {
    state,
    query,
    /** The pupil looks at a game of their own. */
    isOwn,
    isFromPlan: () => isFromPlan(query.from),

    load({ id = '', from = '', book_id = '' }: Record<string, string>): void {
      Object.assign(query, { id, from, bookId: book_id })
    },

    async show(): Promise<void> {
      if (!user()) return
      await loadPage(state, session, async (isWanted) => {
        // On a return to the page the card is kept; only the diploma is tried again.
        if (!state.data) await fetchReport(isWanted)
        if (isWanted()) void giveAward()
      }, '加载失败，请重试')
    },

    forget: () => void Object.assign(state, nothingLoaded()),

    home: () => navigate('switchTab', { url: '/pages/index/index' }),
    /** Back to the plan that the game belongs to. */
    continueChallenge: () => goBack(),

    /** To another game: where the pupil came from, if that lies below. */
    challenge(): void {
      const below = pageStack.value.at(-2)
      // A game that leads to lessons goes back only if the lessons lie directly below. Others go
      // back to whatever lies below, provided this page gives diplomas. The slash is added because
      // the stack's routes are compared with a path that begins with one.
      if (game.leadsToLessons ? `/${below?.route}` === LESSONS : awards && below) return void goBack()
      const book_id = state.data?.bookId || query.bookId
      void navigate('reLaunch', game.leadsToLessons ? { url: LESSONS, params: { game: game.game, book_id } } : { url: GAME_HALL, params: hallBook({ book_id }) })
    },

    closeAward: () => void (state.awardVisible = false),
    imageReady(path: string): void {
      // A picture finished after the diploma was closed or the page hidden is dropped.
      if (session.visible && state.awardVisible) state.shareImage = path
    },

    share(shared?: ShareEvent) {
      // Games without a diploma of their own share the award's text and picture whenever there are
      // any. The others do so only from the diploma's button.
      const isDiploma = !game.diploma || shared?.target?.id === 'awardShareBtn'
      return {
        title: state.data ? shareTitle(state.data, isDiploma) : game.name,
        path: gamePage(game.landing),
        params: { id: query.id, from: query.from },
        imageUrl: sharePicture(isDiploma),
      }
    },
  }) satisfies PageModel & Record<string, unknown>
}
