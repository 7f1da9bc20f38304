/*
 * Checks where the summer maps open and what moves them on, for a class with a plan and for a
 * pupil alone. `has_visited_summer_plan` is stored where the introduction would stand in the way,
 * and left out where it is the thing tested. The last test puts a finished game among the app's
 * unsent work and decides itself when the server gets it.
 */
import { expect, test } from './support/app'
import { STORE_GAME } from '../src/study/outbox/paths'

const CLASS_PLAN = 'pkgHomework/pages/summerPlanHomework/index?plan_id=8801&student_id=5001'
const CAMP = 'pkgHomework/pages/summerPlan/index'

test('the map of a class shows where both zones go on', async ({ app, page }) => {
  await page.setViewportSize({ width: 375, height: 812 })
  await app.open(CLASS_PLAN, { as: '班级学生', stored: { has_visited_summer_plan: true } })
  const middle = async (level: number) => {
    const box = (await app.screen.getByRole('button', { name: `第${level}关` }).boundingBox())!
    return box.y + box.height / 2
  }
  await expect(app.screen.getByText('第2关·复习岛')).toBeVisible()
  // 406 is half the window's height of 812, and a precision of -1 allows less than 5 pixels either
  // way. Polling gives the map time to scroll.
  await expect.poll(() => middle(2)).toBeCloseTo(406, -1)

  await app.button('第9关，未解锁').tap()
  await app.says('请先完成前方关卡吧～')
  await expect(app.screen.getByText('第7关·预习岛')).toBeInViewport({ ratio: 1 })
  await expect.poll(() => middle(7)).toBeCloseTo(406, -1)
  // y grows downwards, so a positive difference means that the higher level lies further up: 6 is
  // 180 pixels below 7, and 7 is 105 below 8.
  expect(Math.round(await middle(6) - await middle(7))).toBe(180)
  expect(Math.round(await middle(7) - await middle(8))).toBe(105)
})

test('a pupil alone is shown how the camp works, once, and then climbs', async ({ app }) => {
  await app.open(CAMP, { as: '无班学生' })
  await app.button('我知道了，出发！').tap()
  await expect(app.screen.getByText('第1关·复习岛')).toBeVisible()
  await expect(app.screen.getByText('排行榜')).toHaveCount(0)
})

test('a pupil whose class runs a plan is led to the class instead', async ({ app, page }) => {
  await app.open('pages/index/index', { as: '班级学生', stored: { has_visited_summer_plan: true } })
  await app.open(CAMP)
  await expect(app.screen.getByText('小岛闯关')).toBeVisible()
  await expect(page).toHaveURL(/classHomework\/index\?class_id=6001/)
})

test('the map moves on when a task arrives whose record came late', async ({ app }) => {
  const { userid, token } = await app.server.signIn('无班学生')
  const book_id = 139442
  const { data } = await app.server.call('/api/product/yw/summer/challenge/progress', { book_id }, token)
  // The task is taken from the server's own answer, so that the stored game and its errand name
  // one that the map really shows.
  const [task] = data.plans[0].list
  const game = { game_type: 'whack_a_mole', duration: 40, list: task.sections.map((id: number) => ({ id, error_count: 0 })) }
  // Must stand before `open`, because the app may send its unsent work as soon as it starts.
  const arrive = await app.holdBack(`**${STORE_GAME}`)
  await app.open(CAMP, { as: '无班学生', stored: {
    has_visited_summer_plan: true,
    summer_camp_book: { value: { book_id }, expireTime: Date.now() + 1e9 },
    unsent_work: [{ key: 'late', userid, path: STORE_GAME, body: game, errand: { task: `word-xxl:${task.id}` }, at: Date.now() }],
  } })
  // Seen before the record is let through, so the later 3% can't have been there from the
  // beginning.
  await expect(app.screen.getByText('0%')).toBeVisible()
  arrive()
  await expect(app.screen.getByText('3%')).toBeVisible()
})
