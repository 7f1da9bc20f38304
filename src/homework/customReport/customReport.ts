/*
 * Loads one record of a teacher's own text, turns it into what the page shows and offers it for
 * sharing. The query comes first through load; show then asks for the points of a practice that
 * has just ended and fetches the record beside it. The reward's promise is kept, so it can be
 * shown once the report is there. The share mode uses the same model but earns nothing. A reset of
 * the session keeps late answers out of the state.
 */
import { computed, shallowReactive } from 'vue'
import type { AnswerOf } from '@/core/api/client'
import { DeadEnd } from '@/core/api/errors'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import type { PointsService, TaskCompletionResult } from '@/core/points/service'
import { useMembershipStore } from '@/core/session/stores'
import type { ReportLinkCopier } from '@/core/share/links'
import { whileBusy } from '@/core/ui/whileBusy'
import { soundAddress } from '@/study/audio/soundAddress'
import type { TeachApi } from '@/study/classes/teachApi'
import type { AssessedWord } from '@/study/speech/result'
import { renderAssessedText } from '@/study/text/assessedText'
import { customPointsTask } from '../customText/customText'

export type ReportMode = 'read' | 'recite' | 'share'

interface Parts {
  mode: ReportMode
  teach: Pick<TeachApi, 'getHomeworkRecord'>
  points: Pick<PointsService, 'completeTask'>
  links: Pick<ReportLinkCopier, 'copyStudentReportLink'>
}

type HomeworkRecord = AnswerOf<'/api/teach/homework/record/item'>

const SHARED = '/pkgHomework/pages/customHomeworkScoreShare/index'
/** Ids of an earlier kind of record, which can't be read any more. */
const OLD_ID_LENGTH = 32

/**
 * The server's own label wins. Without it, 'recite' in the behavior or 背诵 in the title makes it a
 * recital, and anything else counts as reading.
 */
function actionOf({ behavior, behavior_cn, title }: HomeworkRecord): string {
  return behavior_cn || (behavior?.includes('recite') || title?.includes('背诵') ? '背诵' : '朗读')
}

/**
 * Missing fields become empty values, and a score that is no number becomes 0. The score is
 * rounded up before the stars are counted: 79.2 becomes 80, and 80 / 20 + 1 gives five, while 19
 * gives none. The cap is needed because 100 would give six. If the record has no sound of its own,
 * that of the first section is taken.
 */
function toView(record: HomeworkRecord) {
  const sections = Array.isArray(record.sections) ? record.sections : []
  const words = sections.flatMap(({ wordscore }) => Array.isArray(wordscore) ? wordscore as AssessedWord[] : [])
  const score = Math.ceil(Number(record.score) || 0)
  return {
    title: record.title ?? '',
    owner: { nickname: record.nickname ?? '', avatar: record.avatar ?? '' },
    score,
    /** Five, four, three, two or none. */
    stars: score >= 20 ? Math.min(5, Math.floor(score / 20) + 1) : 0,
    action: actionOf(record),
    audioUrl: soundAddress(record.audio_url || sections[0]?.audio_url),
    analysis: renderAssessedText({ full_text: record.full_text }, { words, mode: 'recite' }),
  }
}

/** How a teacher's own text was read or recited. */
export function createCustomReport({ mode, teach, points, links }: Parts) {
  const session = new PageSession()
  const isShared = mode === 'share'
  const state = shallowReactive({
    recordId: '',
    from: '',
    loading: false,
    failure: '',
    view: null as ReturnType<typeof toView> | null,
    copying: false,
    reward: null as TaskCompletionResult | null,
  })
  /** The practice has just ended: it may earn points, once. */
  let earnsPoints = false
  // Kept outside the state, so that a second fetch after a failed one awaits the same request
  // instead of making another.
  let reward: Promise<TaskCompletionResult> | undefined

  const isValidId = () => !!state.recordId && state.recordId.length !== OLD_ID_LENGTH

  /** Asked for at once: whoever leaves before the report is there has earned the points all the same. */
  function askForReward(): void {
    // The flag falls right after the request is made, so another show after a failed load doesn't
    // ask again.
    if (earnsPoints) reward = points.completeTask({ taskSlug: customPointsTask(mode), recordId: state.recordId })
    earnsPoints = false
  }

  async function showReward(): Promise<void> {
    // Captured before the wait, so a reward that comes after forget isn't shown.
    const operation = session.captureOperation()
    const result = await reward
    if (result && session.validOperation(operation)) state.reward = result
  }

  // A bad id is refused before any request goes out. A record without a list in full_text is an
  // error, and no view is made of it. The reward is shown after the view is set and isn't waited
  // for, so slow points don't hold up the report.
  const fetch = () => loadPage(state, session, async (isWanted) => {
    if (!isValidId()) throw new DeadEnd('记录已失效')
    const record = await teach.getHomeworkRecord({ record_id: state.recordId })
    if (!isWanted()) return
    if (!Array.isArray(record?.full_text)) throw new Error('报告内容加载失败，请重试')
    state.view = toView(record)
    void showReward()
  }, '报告加载失败')

  return withSession(session, {
    state,
    isShared,
    isReciting: mode === 'recite',
    /** The teacher app opened the page to pass it on. */
    isForTeacher: computed(() => isShared && state.from === 'twk'),

    load(query: Record<string, string>): void {
      Object.assign(state, { recordId: query.record_id ?? '', from: query.from ?? '' })
      // isValidId reads the state, so the id has to be stored first. With record_id=51 and
      // assessment_done=1, reading and reciting earn points, a shared page doesn't.
      earnsPoints = !isShared && query.assessment_done === '1' && isValidId()
    },
    async show(): Promise<void> {
      // A report that is already there isn't fetched again when the page comes back.
      if (!useMembershipStore().serverUser || state.view) return
      // Must come before fetch, whose end looks for the promise made here.
      askForReward()
      await fetch()
    },
    // recordId and from stay, so a later show can load the same record, but without earning points
    // again.
    forget(): void {
      session.reset()
      earnsPoints = false
      reward = undefined
      Object.assign(state, { view: null, reward: null, failure: '' })
    },

    async copy(): Promise<void> {
      const { view } = state
      if (!view) return
      await whileBusy(state, 'copying', session, isActive => links.copyStudentReportLink({
        path: SHARED,
        params: { record_id: state.recordId },
        behaviorLabel: view.action,
        title: view.title,
        isActive,
      }), '复制失败，请重试')
    },

    // Reading 春天 with 90 points gives 我朗读了春天，得分90，欢迎围观！ Until the report is there a plain title
    // stands in, and the link still carries the record's id.
    share: () => ({
      title: state.view ? `我${state.view.action}了${state.view.title}，得分${state.view.score}，欢迎围观！` : 'Voxbell',
      path: SHARED,
      params: { record_id: state.recordId },
    }),
  }) satisfies PageModel & Record<string, unknown>
}
