import type { TaskCompletion } from '../../src/core/points/answers.ts'
import { EXCHANGE, type PointsConversion, type PointsInfo, type PointsRecord, type PointsRecordPage, type PointsTask as ShownTask, type PointsTaskItem, type PointsTaskList, TASK } from '../../src/rewards/points/shared/records.ts'
import { asDateTime } from '../accounts.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { pupilsOf } from '../homework/classes.ts'
import { amount, onePage } from '../params.ts'
import { LONGEST_AWAY, LONGEST_WAIT, madeAt } from '../workDates.ts'
import { firstRecordOf } from '../reading/store.ts'
import { countFor } from '../speech/keptRecordings.ts'
import type { World } from '../world.ts'
import { evidence } from './evidence.ts'
import { allowance, claim, complete, completeWith, expiryOf, isDone, pending, type PointsAccount, unclaimed, usable } from './ledger.ts'
import { wishOf } from './mall.ts'
import { accountOf, givePoints, keepAccount, movementsOf, usablePoints } from './pointsAccounts.ts'
import { type PointsTask, tasks } from './tasks.ts'

const ALREADY_DONE = 667
/** Of all that asks for no proof, only this can be done without a network. */
const LISTENING = 'yw_listen_book'
const PAGE = 20
const LAST_PAGE = 10_000

function taskOf(slug: unknown): PointsTask {
  const task = tasks.find(known => known.slug === slug)
  if (!task) throw new Refusal(404, '没有这个任务')
  return task
}

function balance({ user, world }: Call): Whole<PointsInfo> {
  const account = accountOf(world, user.userid)
  return {
    info: { total_usable_point: usable(account, Date.now()), total_un_gain_point: pending(account) },
    wish_goods: wishOf(account, world) ?? {},
  }
}

/**
 * Completing earns the reward; usable it becomes when the pupil claims it.
 * A reading's report and the app's outbox may both ask what it has earned. They name the reading, and hear the same, even if that is nothing.
 * Otherwise it is the newest reading that has earned nothing yet.
 */
function completeTask({ params, user, world }: Call): Whole<Omit<TaskCompletion, 'vip_extra_point' | 'will_exchange_goods'>, 'record_id' | 'gift_goods'> {
  const now = Date.now()
  const account = accountOf(world, user.userid)
  const task = taskOf(params.task_slug)
  const at = madeAt(params, task.slug in evidence || task.slug === LISTENING ? LONGEST_AWAY : LONGEST_WAIT)
  // Who has read a part once more, and worse, has another record of the same reading. The first one may be too old to earn anything.
  const works = evidence[task.slug]?.(world, user.userid, at)
    .filter(({ id }) => !params.record_id || id === Number(params.record_id))
    .map(work => ({ ...work, id: firstRecordOf(world, work.id) }))
  const done = works ? completeWith(account, task, works, ({ id, sounds }) => countFor(world, 'reward', id, sounds())) : complete(account, task, at)
  if (!done && !params.record_id) throw works?.length === 0 ? new Refusal(400, '还没有完成这个任务') : new Refusal(ALREADY_DONE, '这个任务已经完成了')
  keepAccount(world, user.userid, account)
  return {
    record_id: done?.id,
    // The app offers to claim what the day allows; there is nothing to offer of what was claimed before.
    can_gain_point: !done || done.claimed ? 0 : allowance(account, now),
    un_gain_point: (done ?? task).reward,
    total_usable_point: usable(account, now),
    total_gain_point: account.earned,
    gift_goods: wishOf(account, world),
  }
}

function claimReward({ params, user, world }: Call): PointsConversion {
  const account = accountOf(world, user.userid)
  const result = claim(account, params.record_id ? Number(params.record_id) : undefined, Date.now())
  if (!result) throw new Refusal(404, '这份奖励已经领取过了')
  keepAccount(world, user.userid, account)
  return {
    gain_status: Number(result.capped),
    gain_points: result.gained,
    total_usable_point: usable(account, Date.now()),
    un_gain_point: pending(account),
  }
}

function statusOf(account: PointsAccount, task: PointsTask): number {
  if (unclaimed(account, task.slug).length) return TASK.claimable
  return isDone(account, task, Date.now()) ? TASK.done : TASK.open
}

const pageOf = (address: string, { origin }: World): string =>
  address.startsWith('/web/') ? `/pkgCommon/pages/webview/index?pageUrl=${encodeURIComponent(origin + address)}` : address

/** Whoever has left a class can still claim what was earned there. */
function taskList({ user, world }: Call): Whole<PointsTaskList> {
  const account = accountOf(world, user.userid)
  const hasClass = pupilsOf(world, user).some(({ classes }) => classes.length)
  const rows = (freq: PointsTask['freq']) => tasks.filter(task => task.freq === freq).map((task, index): Whole<Omit<ShownTask, 'nav_appid'>, 'record_id'> => {
    const { reward, nav_url, ...about } = task
    return { id: `${freq}-${index + 1}`, ...about, nav_url: pageOf(nav_url, world), vip_point_num: reward, task_status: statusOf(account, task), record_id: unclaimed(account, task.slug)[0]?.id }
  }).filter(({ slug, task_status }) => hasClass || task_status !== TASK.open || !slug.startsWith('teach_'))
  return { daily_task_list: rows('daily'), novice_task_list: rows('once') }
}

function taskItem({ params, user, world }: Call): PointsTaskItem {
  const account = accountOf(world, user.userid)
  const task = taskOf(params.task_slug)
  return {
    detail: { slug: task.slug, times: 1, vip_point_num: task.reward, is_expired: false },
    status: {
      usable_point: usable(account, Date.now()),
      un_receive_ids: unclaimed(account, task.slug).map(({ id }) => id),
      done_status: statusOf(account, task),
      done_times: Number(isDone(account, task, Date.now())),
    },
  }
}

function records({ params, user, world }: Call): Whole<PointsRecordPage> {
  const pages = Math.ceil(amount(params.page, LAST_PAGE)) || 1
  const list = onePage(movementsOf(world, user.userid, pages * PAGE), pages, PAGE).map(({ id, kind, title, at, points, held }): Whole<PointsRecord> => ({
    id,
    title,
    type: kind === 'exchange' ? EXCHANGE : 1,
    is_add: points > 0,
    gain_point: Math.max(0, points),
    deduct_point: Math.max(0, -points),
    un_gain_point: held,
    valid_at: asDateTime(at),
    expired_at: asDateTime(expiryOf(at)).slice(0, 10),
  }))
  return { list, summary: { total_usable_point: usablePoints(world, user.userid) } }
}

/** Mirel, the points: earned with tasks, claimed up to a daily limit, saved up for a gift. */
export const family = defineFamily({
  signedIn: {
    '/api/product/user/point/info': balance,
    '/api/product/user/point/task/complete': completeTask,
    '/api/product/user/point/convert/usable': claimReward,
    '/api/product/user/point/task/list': taskList,
    '/api/product/user/point/task/item': taskItem,
    '/api/product/user/point/record/list': records,
  },
  controls: {
    'give-points': ({ userid, points }, world) => givePoints(world, Number(userid), Number(points), points < 0 ? '使用 mirel' : undefined),
  },
})
