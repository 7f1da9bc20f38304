/*
 * Drives the invite activity through its model, with a fake API and fake timers: draws, milestones
 * and the record lists. Before each test a page is built and shown for pupil 7, with six friends
 * and two draws left, so a test starts from loaded figures. Answers are queued on the mocks ahead
 * of the action that uses them, and the light moves only when a test advances the clock. The model
 * reads `user` through a closure, so that a test can change the pupil under a living model.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { dialogs } from '@/platform/dialogs'
import { createInviteActivity } from './inviteActivity'
import { InviteApi } from './inviteApi'
import { progressPercent } from './milestones'
import type { InviteHome, LotteryDraw } from './answers'

/**
 * One of each kind for six friends: claimed with a failed payout, ready to be claimed, and still
 * out of reach.
 */
const stages = [
  { threshold: 3, claimed: 1, can_claim: 0, status: 0 },
  { threshold: 5, claimed: 0, can_claim: 1, status: null },
  { threshold: 10, prize: { name: '3000 mirel' }, claimed: 0, can_claim: 0, status: null },
]
const homeWith = (draw_available: number): InviteHome => ({ valid_invite_count: 6, draw_available, stages, lottery_prizes: [{ code: 'vip-year', name: '年度会员' }] })

let user: { userid: number }
const api = { home: vi.fn(), stages: vi.fn(), draw: vi.fn(), isDrawUnanswered: vi.fn(), list: vi.fn(), claimPrize: vi.fn(), share: vi.fn() }
const refreshPoints = vi.fn()
let model: ReturnType<typeof createInviteActivity>
const told = () => dialogs.toast?.title

beforeEach(async () => {
  vi.useFakeTimers()
  dialogs.toast = null
  user = { userid: 7 }
  for (const call of Object.values(api)) call.mockReset().mockResolvedValue({})
  api.isDrawUnanswered.mockReturnValue(false)
  api.home.mockResolvedValue(homeWith(2))
  model = createInviteActivity({ user: () => user, api, refreshPoints })
  await model.show()
})

/** Lets the server answer the draw when the test wants it. */
function answerLater() {
  let answer = (_: LotteryDraw) => {}
  // The promise runs its callback at once, so `answer` is the real resolver before the draw is
  // asked for.
  api.draw.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  return async (prize: LotteryDraw) => {
    answer(prize)
    await vi.advanceTimersByTimeAsync(0)
  }
}

test('the light runs clockwise without a break, slows down, and stops on the prize that the server has drawn', async () => {
  const answer = answerLater()
  void model.lottery.draw()
  const seen = [model.lottery.state.activeIndex]
  for (let step = 0; step < 8; step++) {
    await vi.advanceTimersByTimeAsync(80)
    seen.push(model.lottery.state.activeIndex)
  }
  // Nine cells: the first lights up at the tap, then one follows every 80 ms. The eighth step is
  // back at cell 0.
  expect(seen).toEqual([0, 1, 2, 5, 8, 7, 6, 3, 0])

  const answered = Date.now()
  await answer({ prize_code: 'writing-year', prize_name: '练字年卡', prize_type: 2 })
  const steps = [{ cell: model.lottery.state.activeIndex, at: 0 }]
  while (model.lottery.state.drawing) {
    await vi.advanceTimersByTimeAsync(5)
    const cell = model.lottery.state.activeIndex
    // The -1 that the light shows when it goes out isn't a step.
    if (cell !== steps.at(-1)!.cell && cell >= 0) steps.push({ cell, at: Date.now() - answered })
  }
  // Two full rounds of 8 cells, plus the 7 places from cell 0 to cell 3, which comes last in the
  // clockwise order.
  expect([steps.length, steps.at(-1)!.cell]).toEqual([16 + 7, 3])
  // The first of the eight has no predecessor in the slice and gives 0. Each later pause is 25 ms
  // longer than the one before, starting from 80 + 25.
  expect(steps.slice(-8).map(({ at }, index, all) => at - (all[index - 1]?.at ?? at))).toEqual([0, 105, 130, 155, 180, 205, 230, 255])
  // 15 pauses of 80 ms, 1260 ms of slowing down and 500 ms of rest on the prize make 2960.
  expect(Date.now() - answered).toBeLessThan(3000)
  expect([model.state.modal, model.lottery.state.win]).toEqual(['win', expect.objectContaining({ name: '练字年卡', desc: expect.stringContaining('「我的奖品」') })])
  expect(refreshPoints).toHaveBeenCalledOnce()
})

test('a prize that was drawn while the pupil was away is named on return', async () => {
  const answer = answerLater()
  void model.lottery.draw()
  model.hide()
  expect(model.lottery.state.activeIndex).toBe(-1)
  await answer({ prize_code: 'unheard-of', prize_type: 1, status: 1 })
  expect([model.lottery.left.value, model.state.modal]).toEqual([1, ''])
  await model.show()
  expect([model.state.modal, model.lottery.state.win?.desc]).toEqual(['win', expect.stringContaining('实时到账')])
  // The waiting prize was cleared when it was named, so a second return shows nothing.
  model.hide()
  await model.show()
  expect(model.state.modal).toBe('')
})

test('after a lost answer the last draw can be asked for again, also when none is left and the app was closed', async () => {
  const request = vi.fn().mockResolvedValue({ data: {} }).mockRejectedValueOnce(new TypeError('request:fail'))
  const { draw, isDrawUnanswered } = new InviteApi({ request })
  api.draw.mockImplementation(draw)
  api.isDrawUnanswered.mockImplementation(isDrawUnanswered)
  api.home.mockResolvedValue(homeWith(0))
  await model.lottery.draw()
  await vi.advanceTimersByTimeAsync(0)
  expect([told(), model.lottery.left.value, model.lottery.state.drawing]).toEqual(['网络不太好，请稍后再试', 0, false])

  // The new model holds nothing of the lost draw; that memory lies behind `isDrawUnanswered`.
  model = createInviteActivity({ user: () => user, api, refreshPoints })
  await model.show()
  await model.lottery.draw()
  await vi.advanceTimersByTimeAsync(4000)
  expect([model.state.modal, api.draw.mock.calls.length]).toEqual(['win', 2])

  await model.lottery.draw()
  expect([told(), api.draw.mock.calls.length]).toEqual(['暂无抽奖机会，快去邀请好友吧~', 2])
})

test('another pupil neither gets the prize nor sees the figures', async () => {
  const answer = answerLater()
  void model.lottery.draw()
  model.hide()
  user = { userid: 8 }
  model.forget()
  api.home.mockRejectedValueOnce(new ApiError('稍后再来', 500))
  await model.show()
  // This answer belongs to pupil 7, whose operation ended with `forget`.
  await answer({ prize_code: 'vip-year' })
  expect([model.state.home, model.state.failure, model.state.modal, model.lottery.state.drawing]).toEqual([null, '稍后再来', '', false])
})

test('milestones are claimed once, and one whose payout failed leads to the rewards', async () => {
  expect(model.milestones.value.map(({ btnClass, btnText }) => [btnClass, btnText])).toEqual([['can-get', '去重试'], ['can-get', '领取'], ['locked', '领取']])
  expect(model.next.value).toEqual({ diff: 4, name: '3000 mirel' })
  api.stages.mockResolvedValueOnce({ status: 0 })
  // The new figures never come.
  api.home.mockReturnValue(new Promise(() => {}))
  // Only the first claim gets through: the second 5 is already being claimed, and 10 can't be
  // claimed yet.
  const claims = [5, 5, 10].map(target => model.stage(target))
  expect(model.milestones.value[1]!.btnText).toBe('领取中')
  await Promise.all(claims)
  expect([api.stages.mock.calls, told()]).toEqual([[[5, 7]], '发放失败，请在mirel奖励中重试'])
  expect(model.milestones.value[1]!.btnText).toBe('去重试')
  await model.stage(3)
  expect(model.state.modal).toBe('reward')
})

test('a list grows page by page, keeps repeated rows in place, and takes in what a claim has changed', async () => {
  const row = (id: number, status = 1) => ({ id, reward_title: `第${id}份`, status })
  // Page one, a page that never arrives, and page two asked for anew, in which row 1 turns up
  // again.
  api.list.mockResolvedValueOnce({ list: [row(1), row(2, 0)], total: 3 }).mockReturnValueOnce(new Promise(() => {})).mockResolvedValueOnce({ list: [row(1), row(3)], total: 3 })
  model.open('reward')
  await vi.advanceTimersByTimeAsync(0)
  const { state } = model.records
  api.claimPrize.mockResolvedValueOnce({ status: 1 })
  // The next page is on its way, and doesn't know of the claim yet.
  void model.records.more()
  // One request, for row 2: the second tap finds a claim under way, and row 1 is paid already.
  await Promise.all([model.claim(state.rows[1]!), model.claim(state.rows[1]!), model.claim(state.rows[0]!)])
  expect([api.claimPrize.mock.calls, state.rows[1]!.status, told()]).toEqual([[[2, 7]], 1, '领取成功'])
  await vi.advanceTimersByTimeAsync(0)
  await model.records.more()
  // Page 2 is asked for twice, since the claim made the list give up the pending request.
  expect([state.rows.map(({ id, status }) => [id, status]), api.list.mock.calls]).toEqual([[[1, 1], [2, 1], [3, 1]], [['reward', 1], ['reward', 2], ['reward', 2]]])

  api.list.mockRejectedValueOnce(new TypeError('request:fail'))
  model.open('prize')
  await vi.advanceTimersByTimeAsync(0)
  expect(model.records.state).toMatchObject({ rows: [], failure: '网络不太好，请稍后再试', loading: false })
})

// 4 friends are halfway from 3 to 5: 1 / 2 * 33.33 = 16.665.
test.each([[3, '0%'], [4, '16.665%'], [5, '33.33%'], [20, '100%']])('with %i friends %s of the line are coloured', (friends, percent) => {
  expect(progressPercent(friends)).toBe(percent)
})
