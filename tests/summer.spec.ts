import { expect, test } from './support/app'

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
  await expect.poll(() => middle(2)).toBeCloseTo(406, -1)

  await app.button('第9关，未解锁').tap()
  await expect(page.getByText('请先完成前方关卡吧～')).toBeVisible()
  await expect(app.screen.getByText('第7关·预习岛')).toBeInViewport({ ratio: 1 })
  await expect.poll(() => middle(7)).toBeCloseTo(406, -1)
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
  await expect(app.screen.getByText('暑假闯关营')).toBeVisible()
  await expect(page).toHaveURL(/classHomework\/index\?class_id=6001/)
})
