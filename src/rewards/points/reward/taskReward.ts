/*
 * Loads one task by its slug and turns taps into claimed points. A tap goes through `receive`,
 * which drops a running load and hands `claim` to the transfer; `claim` takes the first waiting id
 * or has one made by `complete`. On success the item's status, the page's balance and the app's
 * points change together, on failure the task is asked for again. The slug must be set from the
 * query before `show` asks for the task.
 */
import { computed, shallowReactive, shallowRef } from 'vue'
import { messageOf } from '@/core/messageOf'
import { dropLoad, loadQuietly } from '@/core/page/loadPage'
import { PageSession, withSession } from '@/core/page/pageSession'
import type { PageModel } from '@/core/page/usePage'
import { pointsService } from '@/core/points'
import { navigate } from '@/core/router/router'
import { expectedUser } from '@/core/session/currentUser'
import type { UserRecord } from '@/core/session/user'
import { showToast } from '@/platform/dialogs'
import { PointsMallApi } from '../shared/api'
import { rewardsPage } from '../shared/openRewards'
import { ACTIVITY_TASK_SLUGS, CAPPED, type Id, type PointsTaskItem, TASK } from '../shared/records'
import { createTransfer } from '../shared/transfer'

interface Parts {
  user?(): UserRecord | null
  api?: Pick<typeof PointsMallApi, 'taskItem' | 'complete' | 'receive'>
  points?: Pick<typeof pointsService, 'updatePoints'>
}

/** The reward of one task, for whoever came by its card. */
export function createTaskReward({ user = expectedUser, api = PointsMallApi, points = pointsService }: Parts = {}) {
  const session = new PageSession(user)
  const item = shallowRef<PointsTaskItem | null>(null)
  const state = shallowReactive({
    slug: '',
    loading: false,
    busy: false,
    /** The balance as the page began, from which it rolls to the new one. */
    origin: 0,
    points: 0,
    failure: '',
  })

  const transfer = createTransfer(session, state)
  const waiting = () => item.value?.status.un_receive_ids ?? []

  // Replaces the whole item, since a shallowRef doesn't notice a change inside it. An item must
  // have loaded: without one, reading its status throws.
  function changeStatus(change: Partial<PointsTaskItem['status']>): void {
    item.value = { ...item.value!, status: { ...item.value!.status, ...change } }
  }

  async function load(): Promise<void> {
    await loadQuietly(state, session, async (isWanted) => {
      const answer = await api.taskItem(state.slug)
      // An answer that `receive` has dropped must not bring back an id that is being claimed.
      if (!isWanted()) return
      item.value = answer
      // Both start equal; a claim later changes `points` alone, which leaves a difference to roll
      // over.
      state.origin = state.points = answer.status.usable_point
    }, '加载失败请重试')
  }

  /** What was gained here stays, also if claiming it fails: the next tap only claims it. */
  async function complete(pupil: UserRecord): Promise<Id> {
    // Captured before the request and checked after it: `forget` may have emptied the item
    // meanwhile, and `changeStatus` can't work without one.
    const life = session.captureOperation()
    const { record_id } = await api.complete(pupil, state.slug)
    if (!record_id) throw new Error('完成失败')
    if (session.validOperation(life)) changeStatus({ un_receive_ids: [record_id] })
    // Returned even where the status wasn't touched, so the claim still goes ahead.
    return record_id
  }

  // Takes one reward per call. With [4, 5] waiting it claims 4; with none it first completes the
  // task and claims the new id.
  async function claim(pupil: UserRecord): Promise<{ id: Id, balance: number }> {
    const id = waiting()[0] ?? await complete(pupil)
    const { gain_status, total_usable_point = 0 } = await api.receive(pupil, id, false)
    // The limit comes as an ordinary answer. Thrown, it goes the way of a failed request, so the
    // id stays in the list for a later tap.
    if (gain_status === CAPPED) throw new Error('今日mirel领取额度已达上限')
    return { id, balance: total_usable_point }
  }

  return withSession(session, {
    state,
    item,
    reward: computed(() => item.value?.detail.vip_point_num ?? 0),
    isUsedUp: computed(() => item.value?.status.done_status === TASK.done),

    load(query: Record<string, string>): void {
      state.slug = query.slug ?? ''
    },

    async show(): Promise<void> {
      transfer.show()
      if (user()) await load()
    },

    forget(): void {
      session.reset()
      transfer.forget()
      item.value = null
      Object.assign(state, { origin: 0, points: 0, failure: '' })
    },

    async receive(): Promise<void> {
      const pupil = user()
      if (!session.visible || !pupil || !item.value || state.busy || item.value.status.done_status === TASK.done) return
      if (item.value.detail.is_expired) return showToast({ title: '活动已过期' })
      // A task of this set can't be completed from here, but one with a reward already waiting
      // passes, since that only has to be claimed.
      if (!waiting().length && ACTIVITY_TASK_SLUGS.has(state.slug)) return showToast({ title: '请先完成测评' })
      // A claim knows better than the answer to an earlier question.
      dropLoad(state)
      await transfer.run(true, claim(pupil), {
        done({ id, balance }) {
          // Goes by the claimed id, not by its position. [4, 5] without 4 leaves [5], still
          // claimable; [5] without 5 leaves nothing, and the task is done.
          const left = waiting().filter(other => other !== id)
          changeStatus({ un_receive_ids: left, done_status: left.length ? TASK.claimable : TASK.done })
          state.points = balance
          points.updatePoints(balance)
          showToast({ title: '领取成功' })
        },
        failed(error) {
          showToast({ title: messageOf(error, '领取失败') })
          // Perhaps it was claimed elsewhere.
          void load()
        },
      })
    },

    more: () => void navigate('redirectTo', { url: rewardsPage('mirelTasks') }),

    share: () => ({ title: '领mirel', path: '/pkgRewards/pages/reward/index', params: { slug: state.slug } }),
  }) satisfies PageModel & Record<string, unknown>
}
