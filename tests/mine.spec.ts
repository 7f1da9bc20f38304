/*
 * Opens the pupil's own page under several accounts and checks what it shows and what its buttons
 * lead to. What must have happened beforehand is done straight on the server through `app.server`,
 * with the token of the account concerned. Answers that are to fail or to come late are prepared
 * before the page opens, because opening it sends the requests.
 */
import { expect, test } from './support/app'

const mine = 'pages/user/index'

test('the counters rise with what the pupil does', async ({ app, page }) => {
  const pupil = await app.server.signIn('班级学生')
  const classmate = await app.server.signIn('无班学生')
  await app.open(mine, { as: '班级学生' })
  await expect(app.button('0次 朗读课文')).toBeVisible()

  // The address returned here goes into the record below, and the score of 95 stands in both
  // places.
  const tmp_audio_url = await app.server.control('hear', { userid: pupil.userid, score: 95 })
  const { data } = await app.server.call('/api/product/yw/read/record/store', {
    record_id: '', sentence_index: 0, chapter_id: 500101, chapter_name: '静夜思', isend: 1, duration: 12, scoreinfo: { SuggestedScore: 95, tmp_audio_url },
  }, pupil.token)
  await app.server.call('/api/product/user/statistic', { read_count: 1 }, pupil.token)
  // The like needs the `record_id` from the stored reading and comes from the other account, so
  // these calls can't change places.
  await app.server.call('/api/product/yw/like/store', { record_id: data.record_id }, classmate.token)
  await app.server.control('give-points', { userid: pupil.userid, points: 12345 })

  // The page was opened before those calls and still says 0. Going away and coming back is what
  // has to bring the new numbers.
  await app.button('0 获赞数').tap()
  await expect(app.screen.getByText('静夜思')).toBeVisible()
  await page.goBack()
  await expect(app.button('1次 朗读课文')).toBeVisible()
  await expect(app.button('1 获赞数')).toBeVisible()
  await expect(app.screen.getByText('累计学习1天')).toBeVisible()
  await expect(app.screen.getByText('1小红花')).toBeVisible()
  // 12345 points were given above; the other 60 are not handed out by this test.
  await expect(app.screen.getByText('我的mirel：12405')).toBeVisible()
})

test('a pupil copies the id, and signs out', async ({ app, page, context }) => {
  await context.grantPermissions(['clipboard-read', 'clipboard-write'])
  await app.open(mine, { as: '班级学生' })
  await app.button(/ID: 100001/).tap()
  await app.says('复制成功')
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe('100001')

  await app.button('退出登录').tap()
  await page.getByRole('dialog').getByRole('button', { name: '确定' }).tap()
  await expect(app.screen.getByText('登录查看学习进度')).toBeVisible()
  expect(await app.stored('token')).toBeNull()
})

test('one of our own people shares under a chosen name', async ({ app, page }) => {
  await app.open(mine, { as: '内部用户' })
  // The spaces around the name are there to be cut off: after the reload the field holds
  // `teacher-li` without them.
  await page.getByLabel('分享puid').fill(' teacher-li ')
  await app.button('保存').tap()
  await app.says('保存成功')
  await page.reload()
  await expect(page.getByLabel('分享puid')).toHaveValue('teacher-li')
})

test('those for whom a partner pays see no offers, before and after that is known', async ({ app, page }) => {
  const answer = await app.holdBack('**/api/product/user/assoc/distributor')
  // Listening starts before the page opens, since a response that has already passed can't be
  // waited for.
  const answered = page.waitForResponse(/assoc\/distributor/)
  await app.open(mine, { as: '渠道会员' })
  // A count of 0 is also true of an empty page, so first make sure that the page is there.
  await expect(app.button('投诉与建议')).toBeVisible()
  const offers = page.getByText(/福利中心|我的mirel|小红花/)
  await expect(offers).toHaveCount(0)
  answer()
  // The second check means something once the whole answer has arrived; until then it would repeat
  // the first.
  await (await answered).finished()
  await expect(offers).toHaveCount(0)
})

test('a lost profile is loaded again with one tap', async ({ app }) => {
  // The start of the app asks, too.
  await app.server.answer('/api/product/user/info/get', 500, '', 2)
  await app.open(mine, { as: '无班学生' })
  await app.button('信息加载失败，点击重试').tap()
  await expect(app.button('信息加载失败，点击重试')).toHaveCount(0)
  await expect(app.button('0次 朗读课文')).toBeVisible()
})

test('the helper waits until it covers nothing, and then leads to the help', async ({ app, page }) => {
  await app.open(mine, { as: '班级学生' })
  await expect(app.button('积分换礼物')).toBeVisible()
  await expect(app.button('联系客服')).toBeHidden()
  // The button is hidden until the page is scrolled down to the version number.
  await app.screen.getByText('版本号').scrollIntoViewIfNeeded()
  await app.button('联系客服').tap()
  await expect(page).toHaveURL(/webview|customer/i)
})
