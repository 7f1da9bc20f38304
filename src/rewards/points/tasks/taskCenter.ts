import { shallowReactive, shallowRef, type ShallowRef } from 'vue'
import { readBookHistory } from '@/core/books/history'
import { ExternalOpener } from '@/core/external/opener'
import { messageOf } from '@/core/messageOf'
import { dropLoad, loadQuietly, noteChange } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { pointsService } from '@/core/points'
import { navigate, type PageMove } from '@/core/router/router'
import { expectedUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import type { PageShareSpec } from '@/core/share/builder'
import type { ShareDetail } from '@/core/share/answers'
import { showToast } from '@/platform/dialogs'
import { createPointsAccount } from '../shared/account'
import { PointsMallApi } from '../shared/api'
import { ACTIVITY_TASK_SLUGS, CAPPED, type Id, type PointsTask, TASK } from '../shared/records'
import { createTransfer } from '../shared/transfer'
import { createCappedTasks } from './cappedTasks'
import { studyPageOf } from './studyPages'

const HOME = '/pages/index/index'
/** Long enough to have left for the task, short enough to be done when the pupil comes back. */
const COMPLETION_DELAY = 800
/** An earlier version's task. */
const GONE = 'yw_publish_sticker_post'

const moves: Record<string, PageMove | undefined> = { navigate: 'navigateTo', switchTab: 'switchTab', redirect: 'redirectTo' }

interface Parts {
  /** Shows points flying from the place of a button into the box of the bar. */
  fly(before: number, gained: number, source?: DOMRect): void
  user?(): UserRecord | null
  api?: Pick<typeof PointsMallApi, 'info' | 'ads' | 'tasks' | 'receive' | 'share'>
  points?: Pick<typeof pointsService, 'completeTask'>
  go?: typeof navigate
  external?: Pick<typeof ExternalOpener, 'openMiniProgram'>
}

/** What can be done for points today, and the rewards that wait. */
export function createTaskCenter({ fly, user = expectedUser, api = PointsMallApi, points = pointsService, go = navigate, external = ExternalOpener }: Parts) {
  const session = new PageSession(user)
  const account = createPointsAccount(user, () => session.visible, api)
  const capped = createCappedTasks()
  const daily = shallowRef<PointsTask[]>([])
  const novice = shallowRef<PointsTask[]>([])
  const state = shallowReactive({
    /** The tasks have come. */
    ready: false,
    loading: false,
    failure: '',
    busy: false,
    /** The popup with what the last claim brought, and what of it was put aside. */
    received: false,
    receivePoint: 0,
    extraPoint: 0,
  })
  const transfer = createTransfer(session, state)
  // They fire while the pupil looks at the task's own page.
  const timers = new Set<ReturnType<typeof setTimeout>>()
  const completing = new Set<string>()
  let shareInfo: ShareDetail | null = null
  let isShareAsked = false

  function prepared(tasks: PointsTask[] = []): PointsTask[] {
    const without = capped.of(user()!)
    return tasks
      .filter(({ slug }) => slug !== GONE)
      .map(task => task.task_status === TASK.claimable && without.has(task.slug) ? { ...task, task_status: TASK.done } : task)
  }

  async function load(): Promise<void> {
    await loadQuietly(state, session, async (isWanted) => {
      const [{ daily_task_list, novice_task_list }] = await Promise.all([api.tasks(user()!), account.refresh()])
      if (!isWanted()) return
      daily.value = prepared(daily_task_list)
      novice.value = prepared(novice_task_list)
      state.ready = true
    }, '加载失败请重试')
  }

  /** A list that was asked for before a task was done, or its reward claimed, doesn't know that yet. */
  function reload(): void {
    dropLoad(state)
    void load()
  }

  function change(id: Id, change: Partial<PointsTask>): void {
    const changed = (list: ShallowRef<PointsTask[]>) => {
      list.value = list.value.map(task => task.id === id ? { ...task, ...change } : task)
    }
    changed(daily)
    changed(novice)
  }

  function askForShare(): void {
    if (isShareAsked) return
    isShareAsked = true
    const life = session.captureOperation()
    api.share().then((detail) => {
      if (session.validOperation(life)) shareInfo = detail
    }).catch(() => {})
  }

  function completeSoon(task: PointsTask): void {
    if (ACTIVITY_TASK_SLUGS.has(task.slug)) return
    const life = session.captureOperation()
    const timer = setTimeout(() => {
      timers.delete(timer)
      if (session.validOperation(life)) void center.immediate(task)
    }, COMPLETION_DELAY)
    timers.add(timer)
  }

  const center = withSession(session, {
    state,
    daily,
    novice,
    account,

    async show(): Promise<void> {
      transfer.show()
      if (!user()) return
      askForShare()
      await load()
    },

    hide(): void {
      account.cancel()
      state.received = false
    },

    forget(): void {
      session.reset()
      account.reset()
      transfer.forget()
      timers.forEach(clearTimeout)
      timers.clear()
      completing.clear()
      daily.value = novice.value = []
      shareInfo = null
      isShareAsked = false
      Object.assign(state, { ready: false, failure: '' })
    },

    dispose(): void {
      center.forget()
    },

    operate(task: PointsTask, source?: DOMRect): void {
      if (task.task_status === TASK.open) void center.go(task)
      if (task.task_status === TASK.claimable) void center.receive(task, source)
    },

    /** Leads to where the task is done. What the app can't see being done counts as done once the pupil has left for it. */
    async go(task: PointsTask): Promise<void> {
      if (!session.visible || !user()) return
      const life = session.captureOperation()
      const { slug, nav_type = '', nav_appid = '' } = task
      const url = task.nav_url || HOME
      if (nav_type === 'share') return completeSoon(task)
      if (nav_type === 'switchTab' && url === HOME) {
        const page = studyPageOf(slug, readBookHistory())
        return void await go(page ? 'navigateTo' : 'switchTab', page ?? { url: HOME })
      }
      if (nav_type === 'miniapp') {
        // The opener itself tells why it couldn't.
        const isOpen = await external.openMiniProgram({ appId: nav_appid, path: url }).then(() => true, () => false)
        if (isOpen && session.validOperation(life)) completeSoon(task)
        return
      }
      const move = moves[nav_type]
      const { status } = await go(move ?? 'switchTab', { url: move ? url : HOME })
      if (status === 'success' && nav_type === 'navigate' && task.is_immediate_complete === 1 && session.validOperation(life)) completeSoon(task)
    },

    async immediate({ id, slug }: PointsTask): Promise<void> {
      if (!user() || ACTIVITY_TASK_SLUGS.has(slug) || completing.has(slug)) return
      const life = session.captureOperation()
      completing.add(slug)
      const { is_complete, record_id } = await points.completeTask({ taskSlug: slug, isShowPopup: false })
      if (!session.validOperation(life)) return
      completing.delete(slug)
      if (is_complete) noteChange(state, () => change(id, { task_status: TASK.claimable, record_id }))
      else if (session.visible) showToast({ title: '完成失败' })
    },

    async receive(task: PointsTask, source?: DOMRect): Promise<void> {
      const pupil = user()
      if (!session.visible || !pupil || state.busy || task.task_status !== TASK.claimable || !task.record_id) return
      account.cancel()
      await transfer.run(true, api.receive(pupil, task.record_id), {
        done({ gain_status, gain_points, total_usable_point, un_gain_point }) {
          const gained = gain_status === CAPPED ? 0 : gain_points
          // What the answer calls pending is everything that waits, also from earlier days.
          Object.assign(state, { receivePoint: gained, extraPoint: Math.max(0, task.vip_point_num - gained), received: true })
          if (gain_status === CAPPED) {
            capped.add(pupil, task)
          }
          else {
            fly(total_usable_point - gained, gained, source)
            account.update(total_usable_point, un_gain_point)
          }
          change(task.id, { task_status: TASK.done })
          // It may have been an earlier day's reward, and today's task is still to be done.
          reload()
        },
        failed(error) {
          showToast({ title: messageOf(error, '领取失败') })
          // Perhaps it was claimed elsewhere.
          reload()
        },
      })
    },

    close(): void {
      state.received = false
    },

    share: (): PageShareSpec => ({
      title: shareInfo?.content || '学习打卡，领mirel！兑换趣味好礼，让学习更有动力！',
      imageUrl: shareInfo?.image_url,
      path: HOME,
    }),
  }) satisfies PageModel & Record<string, unknown>
  return center
}
