import { computed, shallowReactive } from 'vue'
import { PageSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { messageOf } from '@/core/messageOf'
import { goBack, navigate, type NavigationResult } from '@/core/router/router'
import type { UserRecord } from '@/core/session/user'
import { showModal, showToast } from '@/platform/dialogs'
import type { TeachApi } from '@/study/classes/teachApi'
import type { HomeworkItem } from '@/study/classes/teachRecords'
import type { HomeworkGroupHandoff, HomeworkGroupStore } from '../tasks/groupStore'
import { homeworkPracticeRoute, homeworkScoreRoute, type PracticeTask } from '../tasks/taskKinds'

interface Parts {
  teach: Pick<TeachApi, 'queryHomeworks'>
  groups: Pick<HomeworkGroupStore, 'load'>
  user(): UserRecord | null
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
export function createHomeworkDetail({ teach, groups, user }: Parts) {
  const session = new PageSession(user)
  const state = shallowReactive({
    visible: false,
    group: null as HomeworkGroupHandoff | null,
    items: [] as HomeworkDetailItem[],
    loading: false,
    error: '',
    button: 'none' as GroupButton,
    submitting: false,
  })
  let owner: UserRecord['userid'] | undefined

  async function fetch(): Promise<void> {
    const { group } = state
    if (!session.visible || state.loading || !group) return
    const view = session.capture()
    Object.assign(state, { loading: true, error: '' })
    try {
      const wanted = { student_id: group.studentId, classroom_id: group.classroomId, homework_ids: group.homeworkIds }
      const items = group.homeworkIds?.length ? ((await teach.queryHomeworks(wanted))?.list ?? []).map(toDetailItem) : []
      if (!session.valid(view)) return
      if (!items.length) throw new Error('作业过期或已删除')
      const isComplete = items.every(item => item.isDone)
      // Work that was complete already needs no confirmation.
      const button: GroupButton = !isComplete ? 'locked' : state.button === 'none' ? 'done' : 'ready'
      Object.assign(state, { items, button, group: isComplete ? { ...group, group_status: '已完成' } : group })
    }
    catch (error) {
      if (!session.valid(view)) return
      state.error = messageOf(error, '加载失败，请重试')
      showToast({ title: state.error })
    }
    finally {
      if (session.valid(view)) state.loading = false
    }
  }

  async function move(start: () => Promise<NavigationResult>): Promise<void> {
    const view = session.capture()
    const { status } = await start()
    if (status === 'failed' && session.valid(view)) showToast({ title: '页面打开失败，请重试' })
  }

  function identityChanged(): void {
    const now = user()?.userid
    if (owner !== undefined && now !== owner) {
      session.reset()
      Object.assign(state, { group: null, items: [], button: 'none', loading: false, submitting: false, error: '身份已变化，请返回列表重新进入' })
    }
    owner = now
  }

  const memberid = () => state.group!.studentMemberId
  const isOpenable = (item: HomeworkDetailItem) => session.visible && !state.loading && !!state.group && state.items.includes(item)

  return {
    state,
    completed: computed(() => state.items.filter(item => item.isDone).length),

    load(): void {
      state.group = groups.load()
      if (!state.group) state.error = '班级练习已过期，请返回列表重新进入'
    },
    async show(): Promise<void> {
      session.show()
      state.visible = true
      identityChanged()
      if (state.button === 'none' || state.button === 'locked') await fetch()
    },
    hide(): void {
      session.hide()
      Object.assign(state, { visible: false, loading: false, submitting: false })
    },
    dispose: () => session.dispose(),
    identityChanged,
    fetch,

    async open(item: HomeworkDetailItem): Promise<void> {
      if (!isOpenable(item)) return
      const route = homeworkPracticeRoute(item, memberid())
      if (route === 'expired') await showModal({ content: '班级练习提交时间已截止，无法提交！', showCancel: false })
      else if (route) await move(() => navigate('navigateTo', route))
    },

    async openScore(item: HomeworkDetailItem): Promise<void> {
      const route = isOpenable(item) && homeworkScoreRoute(item.behavior, item.id, item.recordId, item.homeworkRecordId, memberid())
      if (route) await move(() => navigate('navigateTo', route))
    },

    async openRank(item: HomeworkDetailItem): Promise<void> {
      if (isOpenable(item)) await move(() => navigate('navigateTo', { url: '/pkgHomework/pages/classRank/index', params: { homework_id: item.id, memberid: memberid() } }))
    },

    /** The practices have handed in their results themselves; this only says so. */
    submit(): void {
      if (!session.visible || state.loading || state.submitting || state.button !== 'ready') return
      state.submitting = true
      showToast({ title: '提交成功', icon: 'success' })
      session.later(() => void move(goBack).then(() => { state.submitting = false }), 1000)
    },
  } satisfies PageModel & Record<string, unknown>
}
