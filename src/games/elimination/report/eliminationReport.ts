/*
 * Builds the model of a page that shows one stored game: it loads the record, then either the
 * homework's score and word group or a diploma, and answers the taps. `load` only copies the
 * address into `query`; the requests begin with `show`. Steps that can fail in front of the pupil
 * run through `attempt`, which allows one run for each flag and hands over a view token. After
 * waiting, a step checks that token before it writes to the shared `state`. `hide` closes what is
 * open but keeps the record, which later showings reuse until `forget` drops it.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { messageOf } from '@/core/messageOf'
import { noteFailure } from '@/core/page/loadPage'
import { PageSession, type ViewToken, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { reportLinkCopier } from '@/core/share/instances'
import type { ShareDetail } from '@/core/share/answers'
import type { ShareEvent } from '@/core/share/usePageShare'
import { currentUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { WordItem } from '@/literacy/words/wordItem'
import { showToast } from '@/platform/dialogs'
import { isFromPlan } from '@/study/plans/summerPlan'
import { defaultAwardCopywriter } from '../../shared/award/awardCopywriter'
import type { StarAward } from '../../shared/award/awardPicture'
import { clockText } from '../../shared/clockText'
import { eliminationSharePicture } from '../eliminationApi'
import { EliminationReportClient } from './eliminationReportClient'
import type { EliminationRecordDetail } from '../answers'

/** A character that was paired wrongly. */
export interface EliminationErrorWord extends WordItem {
  /** Its row in the table of all words, from 1. */
  errIndex: number
}

interface Parts {
  /**
   * Asked anew at each use, so a change of account shows without building the model again.
   */
  user?: () => Pick<UserRecord, 'userid'> | null
  api?: Pick<EliminationReportClient, 'record' | 'analysis' | 'homework' | 'group'>
  /** What shared cards say and show. */
  shareInfo(): Promise<ShareDetail>
  awards?: Pick<typeof defaultAwardCopywriter, 'shouldShow' | 'award' | 'mark'>
  /** Silences the explained character. */
  stop(): void
  event(name: string, data: Record<string, unknown>): void
}

const FAILURE = '请求失败，请重试'
const AWARD_KEY = 'word_xxl'
const REPORT = '/pkgLiteracy/pages/wordXxlScore/index'
const HOMEWORK_REPORT = '/pkgHomework/pages/wordXxlHomeworkScore/index'

/**
 * A function, so that each reset gets its own empty list and objects.
 */
const nothingLoaded = () => ({
  record: null as EliminationRecordDetail | null,
  failure: '',
  share: {} as ShareDetail,
  /** Per cent; null until it is known. */
  homeworkScore: null as number | null,
  errors: [] as EliminationErrorWord[],
  errorTab: 0,
  award: null as StarAward | null,
  awardText: '',
  awardImage: '',
})

/**
 * `hide` must reset the flags too: a step whose view has ended leaves its flag set, and that would
 * block the next run.
 */
const nothingOpen = () => ({ loading: false, errorLoading: false, errorOpen: false, awardOpen: false, copying: false, challengeLoading: false })

/** One stored elimination game, as its player, a classmate or a teacher sees it. */
export function createEliminationReport({ user = currentUser, api = new EliminationReportClient(), shareInfo, awards = defaultAwardCopywriter, stop, event }: Parts) {
  // Only replacing a property is noticed, not a change inside the record or the list of errors, so
  // these are assigned whole.
  const state = shallowReactive({ ...nothingLoaded(), ...nothingOpen() })
  const session = new PageSession(user)
  const query = { id: '', from: '', homework: false, shared: false, homeworkRecord: '', groupId: '' }
  let wasAwarded = false
  // The request for a word group that is under way, if there is one.
  let grouping: Promise<string> | undefined

  /** Runs a step of this showing; what goes wrong is told only while the pupil still waits for it. */
  async function attempt(flag: 'loading' | 'errorLoading' | 'copying' | 'challengeLoading', step: (view: ViewToken) => Promise<void>): Promise<void> {
    // Each step has its own flag, so a second tap on the same button does nothing, while a
    // challenge can start during loading.
    if (!session.visible || !user()?.userid || state[flag]) return
    const view = session.capture()
    state[flag] = true
    try {
      await step(view)
    }
    catch (error) {
      if (!session.valid(view)) return
      // With a record on the page the failure stays out of the state, so the report remains and
      // only a toast tells of it.
      if (!state.record) noteFailure(state, error, FAILURE)
      showToast({ title: messageOf(error, FAILURE) })
    }
    finally {
      // An ended view must not clear the flag, because a newer showing may have set it for its own
      // run.
      if (session.valid(view)) state[flag] = false
    }
  }

  const allIds = () => state.record!.word_detail.map(({ id }) => id)

  /** The words as classmates get them. The page asks for that by itself, and a tap may come meanwhile: both wait for one answer. */
  async function groupId(): Promise<string> {
    if (query.groupId) return query.groupId
    // The promise is stored before anything is awaited, so a second caller finds it. It is cleared
    // on failure as well, which lets a later tap try again; a success is kept in `query.groupId`.
    grouping ??= api.group(allIds()).finally(() => { grouping = undefined })
    return query.groupId = await grouping
  }

  // The report doesn't depend on this: if it fails, `share` falls back to its own title and
  // picture.
  async function loadShare(view: ViewToken): Promise<void> {
    const share = await shareInfo().catch(() => null)
    if (share && session.valid(view)) state.share = share
  }

  /** The class sees the accuracy, and its cards carry the words. */
  async function loadHomework(view: ViewToken): Promise<void> {
    // A score that is already known, even 0, isn't asked for again at the next showing.
    if (query.homeworkRecord && state.homeworkScore === null) {
      const score = await api.homework(query.homeworkRecord)
      if (session.valid(view)) state.homeworkScore = score
    }
    // An empty game is passed over because the client refuses to make a group of no words.
    if (!query.groupId && state.record!.word_detail.length && session.valid(view)) await groupId()
  }

  async function giveAward(view: ViewToken): Promise<void> {
    const userid = user()?.userid
    const { user_id, stars: star = 1, word_err_count = 0, word_count, duration } = state.record!
    if (query.shared || wasAwarded || !awards.shouldShow(userid, AWARD_KEY, user_id)) return
    // With a count of 0 the divisor becomes 1, so no NaN arises. Three wrong words of 12 in 90
    // seconds give an error rate of 0.25 and 7.5 seconds a word.
    const copy = await awards.award(star, { errorRate: word_err_count / (word_count || 1), avgTime: duration / (word_count || 1), exerciseType: '生字练习' })
    if (!session.valid(view)) return
    // Noted only once the diploma can be seen. If the page is left while the award is on its way,
    // nothing is marked and the next showing asks again.
    wasAwarded = true
    Object.assign(state, { award: { ...copy, star }, awardOpen: true })
    awards.mark(userid, AWARD_KEY, user_id)
  }

  async function load(view: ViewToken): Promise<void> {
    if (!query.id) throw new DeadEnd('报告不存在')
    state.failure = ''
    // Not awaited, so a slow answer doesn't hold up the report. It is asked for at each showing
    // until a text has come.
    if (!state.share.content) void loadShare(view)
    const record = state.record ?? await api.record(query.id)
    if (!session.valid(view)) return
    // Must be set before the next step, since `loadHomework` and `giveAward` both read the record
    // from the state.
    state.record = record
    await (query.homework ? loadHomework(view) : giveAward(view))
  }

  const play = (params: QueryValues) => navigate('redirectTo', { url: '/pkgLiteracy/pages/wordXxl/index', params })

  const page = withSession(session, {
    query,
    state,
    own: computed(() => !!state.record && String(state.record.user_id) === String(user()?.userid)),
    duration: computed(() => clockText(state.record?.duration ?? 0)),
    current: computed(() => state.errors[state.errorTab]),
    /** The pupil came from a plan. */
    continuing: () => isFromPlan(query.from),

    // The two ways of telling a shared report match what `share` puts into its params: `from:
    // 'share'` for homework, `is_share` otherwise. A `group_id` from the card saves a classmate
    // the request for a group.
    load(values: Record<string, string>): void {
      const homework = values.report_context === 'homework'
      Object.assign(query, {
        id: values.record_id ?? '',
        from: values.from ?? '',
        homework,
        shared: homework ? values.from === 'share' : !!values.is_share,
        homeworkRecord: values.hw_record_id ?? '',
        groupId: values.group_id ?? '',
      })
    },

    async show(): Promise<void> {
      await attempt('loading', load)
    },

    hide(): void {
      stop()
      Object.assign(state, nothingOpen())
    },

    // The query stays, so the next `show` fetches the same report again.
    forget(): void {
      wasAwarded = false
      Object.assign(state, nothingLoaded())
    },

    /** Opens the explanations of the characters that were paired wrongly. */
    async showErrors(): Promise<void> {
      if (!state.record?.word_err_count) return
      if (state.errors.length) return void Object.assign(state, { errorTab: 0, errorOpen: true })
      await attempt('errorLoading', async (view) => {
        // Rows are numbered before the right words are filtered out: if words 2 and 4 were wrong,
        // they keep 2 and 4 instead of becoming 1 and 2.
        const wrong = state.record!.word_detail.map((word, index) => ({ ...word, errIndex: index + 1 })).filter(word => word.err_count > 0)
        // All of them tell the server the lesson, and with it the readings that were played.
        const explained = await api.analysis(allIds())
        if (!session.valid(view)) return
        // Keeps the order of the record, whatever order the answer has. A wrong word without an
        // explanation drops out.
        const errors = wrong.flatMap(({ id, errIndex }) => explained.filter(word => String(word.id) === String(id)).map(word => ({ ...word, errIndex })))
        // Thrown before anything is stored, so `attempt` tells the pupil and the next tap loads
        // again.
        if (!errors.length) throw new Error('错字解析暂不可用')
        Object.assign(state, { errors, errorTab: 0, errorOpen: true })
      })
    },

    closeErrors(): void {
      state.errorOpen = false
      stop()
    },

    tab(index: number): void {
      // Tapping the tab that is already open returns before `stop`, so its character is still read
      // to the end.
      if (!state.errorOpen || index === state.errorTab || !state.errors[index]) return
      stop()
      state.errorTab = index
    },

    again(): void {
      const { catalog_id, word_group_id } = state.record ?? {}
      // This doesn't pass through `attempt`, so it checks by itself that the page is shown.
      if (!session.visible || !state.record) return
      page.closeErrors()
      void play({ catalog_id, ...word_group_id && { word_group_id } })
    },

    back: () => void goBack(),

    home(): void {
      if (query.homework) event('sharepage_click', { sharepage_key: 'others' })
      void navigate('switchTab', { url: '/pages/index/index' })
    },

    /** A classmate takes up the challenge: the same words, handed to nobody. */
    async challenge(): Promise<void> {
      if (!state.record) return
      await attempt('challengeLoading', async (view) => {
        const word_group_id = await groupId()
        if (!session.valid(view)) return
        page.closeErrors()
        // Counted after the group exists, so a failed attempt isn't reported as a click.
        event('sharepage_click', { sharepage_key: 'pk' })
        // Awaited so that the flag stays set, and further taps do nothing, until the navigation
        // settles.
        await play({ from: 'xxl_challenge', word_group_id })
      })
    },

    /** For pupils whose class lives in a chat. */
    async copy(): Promise<void> {
      // Copies only the pupil's own homework report, opened with `from` set to "twk"; otherwise it
      // does nothing.
      if (!query.homework || query.from !== 'twk' || !page.own.value) return
      await attempt('copying', async (view) => {
        await reportLinkCopier.copyStudentReportLink({
          path: HOMEWORK_REPORT,
          params: { record_id: query.id },
          title: '',
          behaviorLabel: '汉字消消乐',
          isActive: () => session.valid(view),
        })
      })
    },

    // Answers at once from what is loaded, without a request. The button's id tells the diploma's
    // card from the ordinary one, and a missing picture is replaced by the game's own in both
    // cases.
    share(shared?: ShareEvent) {
      const { duration = 0, word_count = 0 } = state.record ?? {}
      const isAward = shared?.target?.id === 'awardShareBtn'
      const target = query.homework
        ? { path: HOMEWORK_REPORT, params: { from: 'share', record_id: query.id, group_id: query.groupId } }
        : { path: REPORT, params: { record_id: query.id, is_share: 1 } }
      return {
        ...target,
        title: isAward ? state.awardText : state.share.content || `一个记汉字的PK战场，我${duration}秒消除了${word_count}个汉字！邀请你来挑战`,
        imageUrl: (isAward ? state.awardImage : state.share.image_url) || eliminationSharePicture,
      }
    },
  }) satisfies PageModel & Record<string, unknown>
  return page
}

export type EliminationReport = ReturnType<typeof createEliminationReport>
