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
import { AwardCopywriter, defaultAwardCopywriter, fetchAwardCopyFile } from '../../shared/award/awardCopywriter'
import type { StarAward } from '../../shared/award/awardPicture'
import { type GameReportKind, gameTable } from '../lessonGames'
import { GAME_HALL, gamePage } from '../pages'
import { gameReportApi } from './gameReportApi'
import { buildReportCard, type ReportCard } from './reportCard'

interface Parts {
  user?(): UserRecord | null
  api?: Pick<typeof gameReportApi, 'report'>
  /** Only the page that follows a game gives diplomas. */
  awards?: Pick<AwardCopywriter, 'shouldShow' | 'award' | 'mark'>
}

const LESSONS = gamePage('chapterSelect')
/** Whoever came from a plan goes back to it. */
const PLANS = ['vacation', 'vacation_default', 'summer_plan_homework', 'summer_plan_default']

const OWN_TITLES: Record<Exclude<GameReportKind, 'defense'>, (count: number) => string> = {
  ninja: count => `精准斩杀${count}个词语，我语文又进步了🔥，你敢来挑战吗？`,
  mole: count => `敲晕${count}只地鼠，我是拼音+词语克星！你来又能敲几只？`,
  balloon: count => `打爆${count}个汉字气球，一打一个准！你要来比比吗？🔥`,
}

function defenseTitle({ rows, duration }: ReportCard): string {
  const known = rows.flatMap(({ accuracy }) => accuracy ?? [])
  if (!known.length) return '考验生字熟练度与反应力，你能顺利过关吗？'
  return `我在${duration}秒内拼写出${rows.length}个生字，正确率高达${Math.max(...known)}%，你行吗？`
}

const defenseAwardCopywriter = new AwardCopywriter({ fetchFile: () => fetchAwardCopyFile('assets/vxbl/json/game_copywriting_defense_yw.json') })

/** Who writes a game's diplomas. */
export const awardsOf = (kind: GameReportKind): AwardCopywriter => kind === 'defense' ? defenseAwardCopywriter : defaultAwardCopywriter

const nothingLoaded = () => ({
  data: null as ReportCard | null,
  failure: '',
  award: null as StarAward | null,
  awardVisible: false,
  shareImage: '',
})

/** One stored arcade game, on the page that follows it or behind a shared card. */
export function createGameReportModel(kind: GameReportKind, { user = currentUser, api = gameReportApi, awards }: Parts = {}) {
  const game = gameTable[kind]
  const isDefense = kind === 'defense'
  const state = shallowReactive({ ...nothingLoaded(), loading: false })
  const session = new PageSession(user)
  const query = { id: '', from: '', bookId: '' }

  async function fetchReport(isWanted: () => boolean): Promise<void> {
    if (!query.id) throw new DeadEnd('报告参数缺失')
    const detail = await api.report(query.id)
    if (!isWanted()) return
    if (isDefense && detail.game_type && detail.game_type !== 'defense') throw new Error('当前报告不是生字防守战报告')
    state.data = buildReportCard(detail, isDefense || detail.game_type === 'defense', user())
  }

  /** The diploma of the day. Without its texts there is none, and nobody misses it. */
  async function giveAward(): Promise<void> {
    const view = session.capture()
    const { data } = state
    const userid = user()?.userid
    if (!awards || !data) return
    const isOwn = data.userId === String(userid)
    // A classmate's diploma doesn't take away the pupil's own.
    const key = isOwn ? game.awardKey : `${game.awardKey}_classmate`
    if (state.award || !awards.shouldShow(userid, key)) return
    if (isDefense && (!isOwn || !data.rows.length)) return
    const star = data.stars || 1
    const count = data.rows.length || 1
    const copy = await awards.award(star, { errorRate: data.errorCount / count, avgTime: data.duration / count, exerciseType: game.exerciseType }).catch(() => null)
    if (!copy || !session.valid(view)) return
    Object.assign(state, { award: { ...copy, star }, awardVisible: true })
    awards.mark(userid, key)
  }

  function shareTitle(data: ReportCard, isDiploma: boolean): string {
    if (kind === 'defense') return isDiploma && state.award ? state.award.shareText : defenseTitle(data)
    if (!awards) return `我刚玩了${game.name}，获得了${data.stars}星好评，快来挑战我吧！`
    return state.award?.shareText ?? OWN_TITLES[kind](data.rows.length)
  }

  function sharePicture(isDiploma: boolean): string {
    if (isDefense) return isDiploma && state.shareImage || `${urlBases.static}/assets/orvl/images/game/${game.sharePicture}.png`
    return awards ? state.shareImage || `${sharedPictures}game/${game.sharePicture}.png` : ''
  }

  return withSession(session, {
    state,
    query,
    /** The pupil looks at a game of their own. */
    isOwn: () => !!state.data?.userId && state.data.userId === String(user()?.userid),
    isFromPlan: () => PLANS.includes(query.from),

    load({ id = '', from = '', book_id = '' }: Record<string, string>): void {
      Object.assign(query, { id, from, bookId: book_id })
    },

    async show(): Promise<void> {
      if (!user()) return
      await loadPage(state, session, async (isWanted) => {
        if (!state.data) await fetchReport(isWanted)
        if (isWanted()) void giveAward()
      }, '加载失败，请重试')
    },

    hide(): void {
      state.loading = false
    },
    forget: () => void Object.assign(state, nothingLoaded()),

    home: () => navigate('switchTab', { url: '/pages/index/index' }),
    /** Back to the plan that the game belongs to. */
    continueChallenge: () => goBack(),

    /** To another game: where the pupil came from, if that lies below. */
    challenge(): void {
      const below = pageStack.value.at(-2)
      if (isDefense ? `/${below?.route}` === LESSONS : awards && below) return void goBack()
      const lessons = { url: LESSONS, params: { game: game.game, book_id: state.data?.bookId || query.bookId } }
      void navigate('reLaunch', isDefense ? lessons : { url: GAME_HALL })
    },

    closeAward: () => void (state.awardVisible = false),
    imageReady(path: string): void {
      if (session.visible && state.awardVisible) state.shareImage = path
    },

    share(shared?: ShareEvent) {
      const isDiploma = shared?.target?.id === 'awardShareBtn'
      return {
        title: state.data ? shareTitle(state.data, isDiploma) : game.name,
        path: gamePage(game.landing),
        params: { id: query.id, from: query.from },
        imageUrl: sharePicture(isDiploma),
      }
    },
  }) satisfies PageModel & Record<string, unknown>
}
