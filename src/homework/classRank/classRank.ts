/*
 * Shows how a class ranks in one task or in a summer plan, and opens the reports behind its rows.
 * load has to run before show, as it keeps the query and decides which of the two requests is
 * sent. The answer becomes rows in the state, from which open and share later build their routes
 * together with the query. The session tells whether an answer is still wanted and whether a tap
 * may navigate.
 */
import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import { loadPage } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { avatarOrDefault } from '@/core/profile/avatar'
import { navigate } from '@/core/router/router'
import type { QueryValues } from '@/core/router/url'
import { showToast } from '@/platform/dialogs'
import type { RankedPupil } from '@/reading/rank/rows'
import { judgedIn } from '@/study/classes/homeworkKinds'
import type { TeachApi } from '@/study/classes/teachApi'
import type { RankRow } from '@/study/classes/teachRecords'
import { formatClock } from '@/study/text/timing'
import { sharedReportRoute } from '../tasks/taskKinds'

interface Parts {
  teach: Pick<TeachApi, 'getHomeworkRank' | 'getLevelRank'>
}

export interface ClassRankRow extends Omit<RankedPupil, 'score'> {
  /**
   * In a summer plan this is the number of completed levels. A missing or unreadable value becomes
   * 0.
   */
  score: number
  duration: string
  isPrivate: boolean
  /** Words without an error. */
  correct: number
}

const PAGE = '/pkgHomework/pages/classRank/index'

/** The rank of a class in one task, or in the levels of its summer plan. */
export function createClassRank({ teach }: Parts) {
  const session = new PageSession()
  const state = shallowReactive({
    loading: false,
    loaded: false,
    failure: '',
    rows: [] as ClassRankRow[],
    self: null as ClassRankRow | null,
    chapterName: '',
    chapterId: 0,
    notice: '',
    behavior: '',
    behaviorLabel: '',
    /** Levels are counted, not scores. */
    isSummer: false,
  })
  // Not part of the state: it is set by load and read when asking, opening and sharing.
  let query: Record<string, string> = {}

  // The answer names the behavior once for the whole list, so it is given first and the result is
  // passed to map. The derived fields follow the spread and replace raw ones of the same name. 10
  // sections with 3 errors give 7 correct, and more errors than sections give 0.
  const toRow = (behavior: string) => (row: RankRow): ClassRankRow => ({
    ...row,
    behavior,
    avatar: avatarOrDefault(row.avatar),
    score: Number(state.isSummer ? row.completed_levels : row.score) || 0,
    duration: formatClock(row.duration),
    isPrivate: Number(row.is_privacy) === 1,
    correct: Math.max(0, (row.sections?.length ?? 0) - (Number(row.error_words_count) || 0)),
  })

  function ask() {
    // Missing or unreadable ids become NaN in parseInt and are sent as 0.
    if (state.isSummer) return teach.getLevelRank({ plan_id: Number.parseInt(query.plan_id ?? '') || 0, student_id: Number.parseInt(query.student_id ?? '') || 0 })
    // Thrown inside the callback of loadPage, before any request is made.
    if (!query.homework_id) throw new DeadEnd('参数缺失')
    return teach.getHomeworkRank({ homework_id: query.homework_id, memberid: query.memberid ?? '' })
  }

  const refresh = () => loadPage(state, session, async (isWanted) => {
    const answer = await ask()
    // The page may have moved on during the request; a late answer must neither fill the rows nor
    // report a failure.
    if (!isWanted()) return
    if (!answer) throw new Error('排行榜数据缺失')
    const { behavior = '' } = answer
    // The pupil's own record may come under either name; oneself_record wins if both are there.
    const own = answer.oneself_record ?? answer.my_rank
    Object.assign(state, {
      rows: (answer.list ?? []).map(toRow(behavior)),
      self: own ? toRow(behavior)(own) : null,
      chapterName: answer.chapter_title || answer.title || '',
      chapterId: answer.chapter_id ?? 0,
      notice: answer.notice ?? '',
      behavior,
      behaviorLabel: answer.behavior_cn ?? '',
      loaded: true,
    })
  }, '加载失败，请重试')

  function open(url: string, params?: QueryValues): void {
    if (session.visible) void navigate('navigateTo', { url, params })
  }

  return withSession(session, {
    state,
    isGame: computed(() => judgedIn(state.behavior) === 'game'),
    unit: computed(() => state.isSummer ? '关' : '分'),

    load(values: Record<string, string>): void {
      query = values
      // Must be set before the request, since both the choice of query and the meaning of score
      // depend on it.
      state.isSummer = values.from === 'summer_plan'
    },
    async show(): Promise<void> {
      await refresh()
    },
    forget(): void {
      // The query and isSummer stay, so the next show can ask for the same rank again.
      Object.assign(state, { rows: [], self: null, loaded: false, failure: '' })
    },

    /** Only a pupil's own row opens work that is kept private. */
    open(row: ClassRankRow | null | undefined, isOwn = false): void {
      if (!row || state.isSummer || !session.visible) return
      if (row.isPrivate && !isOwn) return showToast({ title: '该同学开启了练习隐私，朗读报告仅本人和老师可见哦' })
      // Comes after the privacy check, so a private row of someone else explains itself even when
      // it has no record.
      if (!row.record_id) return
      const work = { recordId: row.record_id, taskId: query.homework_id, memberid: query.memberid, chapterId: state.chapterId, level: row.level }
      const report = sharedReportRoute(state.behavior, work)
      // Without a route for this behavior the tap has no effect.
      if (report) open(report.url, report.params)
    },
    avatar: () => open('/pkgStudy/pages/avatar/index'),
    mall: () => open('/pkgRewards/pages/mirelMall/index'),

    share() {
      const { self, notice, chapterName, behaviorLabel } = state
      if (state.isSummer) {
        // The link must carry from: without it, load would take the page for a task, and ask would
        // fail for want of a homework_id.
        const { from, plan_id, student_id } = query
        const boast = `暑假练习闯关我已经成功通关了${self?.score}个关卡，稳居班级第${self?.rank}名！`
        // Without a rank, or with rank 0, the general invitation is used instead of the boast.
        return { title: self?.rank ? boast : '快来看看暑假练习闯关的班级排行榜！', path: PAGE, params: { from, plan_id, student_id } }
      }
      return { title: `${notice}《${chapterName}》${behaviorLabel}排行榜`, path: PAGE, params: { homework_id: query.homework_id, memberid: query.memberid } }
    },
  }) satisfies PageModel & Record<string, unknown>
}
