/*
 * Tests what the app keeps of a pupil's learning: the list of records, the poster made from it, a
 * classmate's shared report and past contest results. Practice is not played through in the app
 * but sent to the server before the page opens, so each test knows which records there are. What
 * is deleted is checked again after a reload, when the list comes anew from the server.
 */
import { type App, expect, restingBox, test } from './support/app'

// The days of the records are those of the server's clock.
test.use({ timezoneId: Intl.DateTimeFormat().resolvedOptions().timeZone, deviceScaleFactor: 2 })

const RECORDS = 'pkgStudy/pages/learningRecords/index'
const pupil = '班级学生'
const [QUIET_NIGHT, SPRING_MORNING] = [500_101, 500_102]

/**
 * Makes two calls for one practice: the first stores the record, the second reports it to the
 * statistic. `kind` shapes both, so read goes to yw/read/record/store and sends read_count: 1.
 */
async function practise(app: App, kind: 'read' | 'recite', chapter_id: number): Promise<void> {
  const { token } = await app.server.signIn(pupil)
  await app.server.call(`/api/product/yw/${kind}/record/store`, {
    record_id: '', sentence_index: 0, isend: 1, level: 2, duration: 9, chapter_id, scoreinfo: { SuggestedScore: 88 },
  }, token)
  await app.server.call('/api/product/user/statistic', { [`${kind}_count`]: 1 }, token)
}

test('a held record can be deleted and stays away', async ({ app, page }) => {
  await practise(app, 'read', QUIET_NIGHT)
  await practise(app, 'recite', SPRING_MORNING)
  await page.setViewportSize({ width: 360, height: 640 })
  await app.open(RECORDS, { as: pupil })
  const record = app.button(/春晓/)
  await page.getByRole('tab', { name: '背诵' }).tap()

  // Uses the bare mouse, since a tap would let go at once. The button stays down until the app has
  // answered, however long it takes a hold to be, and the place is measured anew each time because
  // the list may have scrolled.
  const hold = async () => {
    await record.scrollIntoViewIfNeeded()
    const { x, y } = await restingBox(record)
    await page.mouse.move(x + 80, y + 30)
    await page.mouse.down()
    await expect(app.button('删除记录')).toBeVisible()
    await page.mouse.up()
  }
  await hold()
  // The pointer still rests on the record, so the wheel turns the list under it. Scrolling has to
  // withdraw the offer without deleting anything.
  await page.mouse.wheel(0, -200)
  await expect(app.button('删除记录')).toBeHidden()
  await hold()
  await app.button('删除记录').tap()
  // 背诵 was chosen before; after the deletion the page stands on 朗读.
  await expect(page.getByRole('tab', { name: '朗读' })).toHaveAttribute('aria-selected', 'true')

  await page.reload()
  // Waits for a record that must be there. Before the list has loaded, the deleted one would be
  // hidden in any case.
  await expect(app.button(/静夜思/)).toBeVisible()
  await expect(record).toBeHidden()
})

test('what was learned becomes a poster to keep', async ({ app, page }) => {
  await practise(app, 'read', QUIET_NIGHT)
  await app.open(RECORDS, { as: pupil })
  await app.button('分享我的成果').tap()
  await app.button('生成海报').tap()
  const poster = page.getByRole('img', { name: '学习海报' })
  // The natural size is 0 until the picture has loaded, so it is asked for repeatedly.
  await expect.poll(() => poster.evaluate(({ naturalWidth, naturalHeight }: HTMLImageElement) => [naturalWidth, naturalHeight])).toEqual([500, 818])
  // The wait for the download stands first in the array and so begins before the tap.
  const [file] = await Promise.all([page.waitForEvent('download'), app.button('保存图片').tap()])
  expect(file.suggestedFilename()).toMatch(/\.png$/)
  await app.says('保存成功')
  await expect(poster).toBeHidden()
})

test('from a shared daily report the way leads to the same pupil and day, and back to the own records', async ({ app }) => {
  // On no Sunday does the classmate rest on the day before.
  const day = new Date(Date.now() - (new Date().getDay() === 1 ? 2 : 1) * 86_400_000).toLocaleDateString('sv')
  // `day` is yesterday, but on a Monday it is Saturday, two days back. The sv locale writes it as
  // year-month-day, the form used in this address.
  const report = `pkgStudy/pages/studyReport/index?userid=200001&date=${day}`
  await app.open(report, { as: pupil })
  await expect(app.screen.getByText(/没有分享给你/)).toBeVisible()
  // No account is named, as the pupil is still signed in from the first `open`. Only the share key
  // is new, and with it the refused report opens.
  await app.open(`${report}&share_key=${await app.server.control('share-key', { userid: 200001 })}`)
  await app.button('查看更多听课文记录').tap()
  await expect(app.screen.getByRole('heading', { name: '小满' })).toBeVisible()
  await expect(app.screen.getByText(day, { exact: true })).toBeVisible()
  await expect(app.screen.getByRole('tab', { name: '听课文' })).toHaveAttribute('aria-selected', 'true')
  await app.button('我的学习记录').tap()
  await expect(app.screen.getByRole('heading', { name: pupil })).toBeVisible()
  await app.button('学情报告').tap()
  await expect(app.screen.getByRole('tab', { name: '学习数据' })).toHaveAttribute('aria-selected', 'true')
})

test('older contest results come also where the first ones fill no screen', async ({ app, page }) => {
  await page.setViewportSize({ width: 820, height: 1800 })
  await app.open('pkgStudy/pages/historyRank/index?userid=200001&grade_id=2', { as: pupil })
  // `nth` counts from 0, so a twelfth entry with a time must appear, although nothing has been
  // scrolled in this tall window.
  await expect(app.screen.getByRole('listitem').filter({ has: page.getByRole('time') }).nth(11)).toBeVisible()
  await app.button('参赛日历').tap()
  await expect(page.getByText('打卡日历')).toBeVisible()
})
