import { computed, shallowReactive } from 'vue'
import { DeadEnd } from '@/core/api/errors'
import type { RequestBody } from '@/core/api/sign'
import { loadPage, noteFailure } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { goBack, navigate } from '@/core/router/router'
import { showModal, showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import type { HomeworkItem } from '@/study/classes/teachRecords'
import { homeworkHandIn } from '@/study/outbox/homeworkHandIn'
import { unscoredHomework } from '@/study/readings/waiting'
import type { HomeworkGroupHandoff, HomeworkGroupStore } from '../tasks/groupStore'
import { homeworkPracticeRoute, homeworkScoreRoute, type PracticeTask } from '../tasks/taskKinds'

interface Parts {
  teach: Pick<TeachApi, 'queryHomeworks'>
  groups: Pick<HomeworkGroupStore, 'load'>
}

export interface HomeworkDetailItem extends PracticeTask {
  title: string
  description: string
  behaviorLabel: string
  recordScore: number
  recordRank: number
}

const isSet = (flag: unknown) => Number(flag) === 1

const toDetailItem = (item: HomeworkItem): HomeworkDetailItem => ({
  id: item.id,
  title: item.title || '',
  description: item.desc || '',
  behavior: item.behavior || '',
  behaviorLabel: item.behavior_cn || '',
  group: item.group || '',
  chapterId: item.chapter_id || '',
  isEnded: !isSet(item.is_late_submit) && Number(item.time_status_id) === 2,
  submitScore: item.submit_score || 0,
  isDone: isSet(item.is_done),
  recordId: item.done_record?.record_id || '',
  recordScore: item.done_record?.score || 0,
  recordRank: item.done_record?.rank || 0,
  homeworkRecordId: item.done_record?.id || 0,
})

/** What the button at the foot says of the whole group. */
export type GroupButton = 'none' | 'locked' | 'ready' | 'done'

/** The tasks that a teacher published together, for one child. */
export function createHomeworkDetail({ teach, groups }: Parts) {
  const session = new PageSession()
  const state = shallowReactive({
    group: null as HomeworkGroupHandoff | null,
    items: [] as HomeworkDetailItem[],
    loading: false,
    failure: '',
    button: 'none' as GroupButton,
    submitting: false,
    /** What was read for the class, and follows as soon as it has its score. */
    unscored: [] as RequestBody[],
    /** A tap waits for what is true of its task now. */
    opening: false,
  })
  let tapped = () => {}

  async function fetch(): Promise<void> {
    const { group } = state
    if (!group) return
    await loadPage(state, session, async (isWanted) => {
      const counts_from = await homeworkHandIn.dates(group.studentMemberId)
      const wanted = { student_id: group.studentId, classroom_id: group.classroomId, homework_ids: group.homeworkIds, counts_from }
      const items = group.homeworkIds?.length ? ((await teach.queryHomeworks(wanted))?.list ?? []).map(toDetailItem) : []
      if (!isWanted()) return
      if (!items.length) throw new DeadEnd('作业过期或已删除')
      const isComplete = items.every(item => item.isDone)
      // Work that was complete already needs no confirmation.
      const button: GroupButton = !isComplete ? 'locked' : state.button === 'none' ? 'done' : 'ready'
      Object.assign(state, { items, button, group: isComplete ? { ...group, group_status: '已完成' } : group })
      if (state.opening) tapped()
    }, '加载失败，请重试')
    // Another showing may be loading by now, with a tap of its own.
    if (!state.loading) state.opening = false
  }

  const memberid = () => state.group!.studentMemberId

  /** While the page is still being renewed, a row may say "未完成" of work that was just handed in. */
  function whenFresh({ id }: HomeworkDetailItem, act: (item: HomeworkDetailItem) => void): void {
    if (!session.visible || !state.group) return
    tapped = () => {
      const item = state.items.find(other => other.id === id)
      if (item) act(item)
    }
    if (state.loading) state.opening = true
    else tapped()
  }

  /** Handed in, though the server doesn't know it yet. */
  const isSent = ({ id, isDone }: HomeworkDetailItem) => !isDone && (
    homeworkHandIn.standing(String(id), String(memberid())) === 'sent'
    || state.unscored.some(work => String(work.homework_id) === String(id) && String(work.memberid) === String(memberid())))

  async function lookForReadings(): Promise<void> {
    state.unscored = await unscoredHomework()
  }

  function openTask(item: HomeworkDetailItem): void {
    // The server knows better than this device what is still to be done.
    if (!item.isDone && !state.failure) homeworkHandIn.reopen(String(item.id), String(memberid()))
    // What is on its way counts from when it was done.
    const route = homeworkPracticeRoute({ ...item, isEnded: item.isEnded && !isSent(item) }, memberid())
    if (route === 'expired') void showModal({ content: '班级练习提交时间已截止，无法提交！', showCancel: false })
    else if (route) void navigate('navigateTo', route)
  }

  function openScore(item: HomeworkDetailItem): void {
    const route = homeworkScoreRoute(item, memberid())
    if (route) void navigate('navigateTo', route)
  }

  const openRank = ({ id }: HomeworkDetailItem) =>
    void navigate('navigateTo', { url: '/pkgHomework/pages/classRank/index', params: { homework_id: id, memberid: memberid() } })

  return withSession(session, {
    state,
    isSent,
    completed: computed(() => state.items.filter(item => item.isDone).length),

    load(): void {
      state.group = groups.load()
      if (!state.group) noteFailure(state, new DeadEnd('班级练习已过期，请返回列表重新进入'))
    },
    async show(): Promise<void> {
      void lookForReadings()
      if (state.button === 'none' || state.button === 'locked') await fetch()
    },
    hide(): void {
      Object.assign(state, { submitting: false, opening: false })
    },
    outlivesSession: 'restorable',
    forget(): void {
      Object.assign(state, { group: null, items: [], button: 'none' })
      noteFailure(state, new DeadEnd('身份已变化，请返回列表重新进入'))
    },
    fetch,
    lookForReadings,

    open: (item: HomeworkDetailItem) => whenFresh(item, openTask),
    openScore: (item: HomeworkDetailItem) => whenFresh(item, openScore),
    openRank: (item: HomeworkDetailItem) => whenFresh(item, openRank),

    /** The practices have handed in their results themselves; this only says so. */
    submit(): void {
      if (!session.visible || state.loading || state.submitting || state.button !== 'ready') return
      state.submitting = true
      showToast({ title: '提交成功', icon: 'success' })
      session.later(() => void goBack().then(() => { state.submitting = false }), 1000)
    },
  }) satisfies PageModel & Record<string, unknown>
}
