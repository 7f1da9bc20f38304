// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

const ACTIVITY = '/api/product/invite/activity/'
/**
 * One server serves all tests here and keeps what they did, so each test signs in pupils of its
 * own.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

async function signIn(name: string) {
  const account = await server.signIn(name)
  // A short name is a call of the invite activity, a path with a leading slash is sent as it
  // stands. Activity 6 goes along each time, because friends of other activities bring no points
  // or draws.
  const call = async (path: string, params = {}) => await server.call(path.startsWith('/') ? path : ACTIVITY + path, { invite_activity: 6, ...params }, account.token)
  return { ...account, call, points: async () => (await call('/api/product/user/point/info')).data.info.total_usable_point }
}

test('a friend who opens the card brings points and one draw, and a draw that is asked for twice is one', async () => {
  const [inviter, friend] = [await signIn('无班学生'), await signIn('两天新生')]
  const home = async () => (await inviter.call('home')).data
  expect(await home()).toMatchObject({ valid_invite_count: 0, draw_available: 0, point_reward_total: 0 })
  expect((await inviter.call('draw')).code).toBe(400)

  // Reported twice, the friend is kept once, under the key of activity and userid. Otherwise the
  // total below would be 1000 instead of 500.
  for (const _ of [1, 2]) await friend.call('/api/product/invite/report', { inviter_unionid: inviter.unionid })
  expect(await home()).toMatchObject({ valid_invite_count: 1, draw_available: 1, point_reward_total: 500 })
  expect((await inviter.call('/api/product/user/invitations/list', { page: 1 })).data).toMatchObject({ total: 1, list: [{ userid: friend.userid, nickname: '两天新生' }] })

  // Without a planned prize the outcome would be left to chance. One with points is chosen so that
  // the draw shows in the balance.
  await server.control('lottery-prize', { userid: inviter.userid, code: 'points-1000' })
  // There is a single draw to use. If the second call weren't recognised by its key, it would be
  // refused with 400 instead of repeating the first answer.
  const draws = [await inviter.call('draw', { repeat_key: 'a' }), await inviter.call('draw', { repeat_key: 'a' })]
  expect(draws.map(({ data }) => data)).toEqual(Array(2).fill(expect.objectContaining({ prize_code: 'points-1000', prize_type: 1, status: 1 })))
  // 500 for the friend and 1000 from the one draw.
  expect([(await home()).draw_available, await inviter.points()]).toEqual([0, 1500])
  expect((await friend.call('home')).data.recent_winners).toEqual([{ nickname: '无班学生', prize_name: '1000 mirel' }])
})

test('who has used the app before is no new friend, but one of whom we hear late is', async () => {
  const inviter = await signIn('渠道会员')
  await signIn('五天新生')
  // Only Date is faked, so real timers keep running. A day after the first sign-in is far beyond
  // the ten minutes in which somebody counts as a newcomer.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 24 * 60 * 60 * 1000 })
  const friend = await signIn('五天新生')
  const report = (params = {}) => friend.call('/api/product/invite/report', { inviter_unionid: inviter.unionid, ...params })
  await report()
  expect((await inviter.call('home')).data).toMatchObject({ valid_invite_count: 0, draw_available: 0, point_reward_total: 0 })
  const invited = async () => (await inviter.call('/api/product/welfare/item', { id: 1 })).data.invite_count
  expect(await invited()).toBe(0)

  vi.setSystemTime(Date.now() + 20 * 24 * 60 * 60 * 1000)
  // The clock was set back to the day of the first sign-in.
  await report({ made_at: Math.floor(Date.now() / 1000) - 21 * 24 * 60 * 60 })
  // The report names the very moment of the first sign-in, but that is 21 days ago by now, and it
  // must not count.
  expect(await invited()).toBe(0)

  // Back to one day after the first sign-in: the same moment, reported one day late, is accepted.
  vi.setSystemTime(Date.now() - 20 * 24 * 60 * 60 * 1000)
  await report({ made_at: Math.floor(Date.now() / 1000) - 24 * 60 * 60 })
  // The clock is set right even if this call fails, or the next test would run with a frozen Date.
  expect(await invited().finally(() => vi.useRealTimers())).toBe(1)
})

test('milestones and unpaid rewards are paid once, and rights wait to be redeemed', async () => {
  const pupil = await signIn('内部用户')
  const before = await pupil.points()
  const state = async () => (await pupil.call('home')).data.stages.map(({ claimed, can_claim, status }: Record<string, unknown>) => [claimed, can_claim, status])
  // The rows are the milestones 3, 5, 10 and 20. The second is claimed but still unpaid, the last
  // is reached but not claimed, hence null.
  expect(await state()).toEqual([[1, 0, 1], [1, 0, 0], [1, 0, 1], [0, 1, null]])
  for (const _ of [1, 2]) expect((await pupil.call('stage/claim', { threshold: 20 })).data).toEqual({ status: 1 })
  expect(await pupil.points() - before).toBe(20_000)

  const rewards = (await pupil.call('point/reward/list', { page: 1 })).data
  // Has to be on the first page, as no other is fetched.
  const unpaid = rewards.list.find(({ status }: { status: number }) => status === 0)
  for (const _ of [1, 2]) expect((await pupil.call('prize/claim', { prize_id: unpaid.id })).data).toEqual({ status: 1 })
  expect(await pupil.points() - before).toBe(20_000 + unpaid.point_amount)
  // 20 is the size of a page, 26 counts the rewards on all pages.
  expect([rewards.list.length, rewards.total]).toEqual([20, 26])

  const rights = async () => (await pupil.call('prize/list', { prize_type: 2 })).data.list.map(({ status }: { status: number }) => status)
  // The latest comes first: the newer right still waits to be redeemed.
  expect(await rights()).toEqual([0, 1])
  expect((await pupil.call('prize/claim', { prize_id: 999 })).code).toBe(404)
})

test('every prize of the lottery and every milestone has its picture', async () => {
  const { lottery_prizes, stages } = (await (await signIn('班级学生')).call('home')).data
  for (const { image_url } of [...lottery_prizes, ...stages.map(({ prize }: { prize: object }) => prize)]) {
    // The type is checked and not just the answer, as an error page wouldn't be a PNG.
    expect((await fetch(image_url.replace('localhost', '127.0.0.1'))).headers.get('content-type')).toBe('image/png')
  }
})
