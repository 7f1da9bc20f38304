/*
 * Checks what follows a reading: its report, the shared report that others see, the reward and the
 * leaderboard. Apart from the first test, which reads aloud, readings are put on the server
 * directly by storeReading, and the number it returns is the scoreid with which a report is
 * opened. Several tests delay or lose an answer on purpose, to see that a late one disturbs
 * nothing and that a repeated request counts once. What the page shows is then compared with the
 * calls that the server noted.
 */
import { type App, expect, lockPhone, restingBox, test, untilTapsCount } from './support/app'
import { microphone, readFor } from './support/microphone'

test.use(microphone)

const MISTAKES = '/api/product/yw/word/mistake/store'
const LIKE = '/api/product/yw/like/store'
const RANK = '/api/product/yw/read/rank'
const CLAIM = '/api/product/user/point/convert/usable'
const POEM = 500101
const pupil = '班级学生'

/** Stores a reading of 静夜思 in which 霜 was read badly. */
async function storeReading(app: App, score: number, more = {}): Promise<number> {
  const { token, userid } = await app.server.signIn(pupil)
  // The server first makes a recording for this pupil, whose address the record then has to carry.
  const tmp_audio_url = await app.server.control('hear', { userid, score })
  // The fields in more come last and so replace the ones above them, as when another chapter_id is
  // given. With 55 against 95 for the rest, 霜 is the one character left to practise.
  const { data } = await app.server.call('/api/product/yw/read/record/store', {
    record_id: '', sentence_index: 0, isend: 1, level: 2, duration: 9, chapter_id: POEM, chapter_name: '静夜思', group: 'primary-textbook',
    scoreinfo: { SuggestedScore: score, PronAccuracy: 90, PronFluency: 0.85, PronCompletion: 1, tmp_audio_url },
    wordscore: [...'床前明月光疑是地上霜'].map(Word => ({ Word, SuggestedScore: Word === '霜' ? 55 : 95 })),
    ...more,
  }, token)
  return data.record_id
}

test('a reading ends in its report, which greets and keeps the weak characters only once', async ({ app, page }) => {
  // Six scores for single characters, of which only the last is weak, hence the one character that
  // the report offers for practice.
  await app.order({ overall: 88, items: [95, 95, 95, 95, 95, 40] })
  await app.open(`pkgReading/pages/newRead/index?id=${POEM}&group=textbook`, { as: pupil })
  await app.button('开始朗读').tap()
  await expect(page.getByText(readFor(3))).toBeVisible()
  await app.button(/读完了$/).tap()

  await expect(page.getByText('超越了')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: '关闭' }).tap()
  await expect(page.getByText('超越了')).toBeHidden()
  await expect(app.screen.getByText('88分').first()).toBeVisible()
  await expect(app.button('去练习这 1 个生字 ›')).toBeVisible()
  const address = page.url()
  // Leaves the app first, because an address that differs only behind the hash would not load the
  // page anew.
  await page.goto('about:blank')
  // Turns the address of a fresh result into that of an old record. The report must then still
  // offer the character, but not greet again.
  await page.goto(address.replace('newRead', 'record').replace('assessment_done=1', ''))
  await expect(app.button('去练习这 1 个生字 ›')).toBeVisible()
  await expect(page.getByText('超越了')).toBeHidden()
  // Both visits together may store the weak character only once.
  expect(await app.server.calls(MISTAKES)).toMatchObject([{ code: 200, params: { error_type: 1 } }])
})

for (const [name, page, person] of [['own', 'score', pupil], ['shared', 'scoreShare', '无班学生']]) {
  test(`the ${name} report stays in place when its request fails, and comes with another`, async ({ app }) => {
    const id = await storeReading(app, 92)
    // Only the first request fails, so the button for loading again finds a server that answers.
    await app.server.answer('/api/product/yw/read/record/query', 500)
    await app.open(`pkgReading/pages/${page}/index?scoreid=${id}&from=record`, { as: person })
    await expect(app.screen.getByText('请求失败')).toBeVisible()
    await app.screen.getByRole('button', { name: '重新加载' }).tap()
    await expect(app.screen.getByRole('heading', { name: '静夜思' })).toBeVisible()
  })
}

test('the report compares with the last reading and names what to practise', async ({ app, page }) => {
  await storeReading(app, 80)
  const findNextStep = await app.holdBack('**/api/product/yw/article/catalog/get/v2')
  // The second reading is stored while the address is being put together, so after the one with 80
  // points. The difference shown below is 92 - 80 = 12.
  await app.open(`pkgReading/pages/score/index?scoreid=${await storeReading(app, 92)}&from=record`, { as: pupil })
  // On a slow line the next step is found later, and mustn't take the place of another one under a finger.
  const foot = app.screen.locator('footer')
  await foot.waitFor()
  // Looked at once and without retrying, because it is about the moment before the next step is
  // known.
  expect(await foot.textContent()).not.toContain('试着背诵')
  findNextStep()
  await expect(app.button('去练习这 1 个生字 ›')).toBeVisible()
  await expect(app.screen.getByText('上次 80分 ➔ 本次 92分')).toBeVisible()
  await expect(app.screen.getByText('(+12分)')).toBeVisible()
  await expect(app.screen.getByText('你真棒！朗读之星非你莫属！')).toBeVisible()
  await app.button('去练习这 1 个生字 ›').tap()
  // The pinyin in the address is shuāng with its first tone, the sound of 霜, which storeReading
  // marked as weak.
  await expect(page).toHaveURL(/pkgLiteracy\/pages\/wordRead\/index\?catalog_id=\d+&word_ids=\d+&target_pinyin=shu%C4%81ng&target_tone=1/)
})

test('another pupil likes the shared report once and takes up the challenge', async ({ app, page }) => {
  const id = await storeReading(app, 92, { chapter_id: 500112, chapter_name: '长文', read_sections: [2, 3] })
  await app.open(`pkgReading/pages/scoreShare/index?scoreid=${id}`, { as: '无班学生', stored: { 'book-history': { book_id: 160080 } } })
  await expect(app.screen.getByText('每一天都在进步哦～')).toBeVisible()
  await expect(app.screen.getByText(/朗读剖析|需要提高|邀请家长来PK/)).toHaveCount(0)
  await app.button('点赞 0').dblclick()
  await expect(app.button('点赞 1')).toBeVisible()
  // Counted at the server as well, since the page could show 1 and still have sent the second tap.
  expect(await app.server.calls(LIKE)).toHaveLength(1)

  await app.button('我来挑战').tap()
  await expect(page).toHaveURL(/newRead\/index\?id=500112&group=textbook/)
  await expect(app.screen.getByText('黄金')).toBeVisible()
  await expect(app.screen.locator('[aria-checked=true], [aria-pressed=true]')).toHaveCount(2)
})

test('below somebody else\'s report, the viewer\'s own figures are called so', async ({ app }) => {
  const id = await storeReading(app, 92)
  await app.open('', { as: '无班学生' })
  for (const page of ['pkgActivity/pages/dailyReadingResult', 'pkgSyncRead/pages/score']) {
    await app.goTo(`${page}/index?scoreid=${id}`)
    await expect(app.screen.getByRole('heading', { name: '我的学习记录' })).toBeVisible()
  }
})

test('a reward brings the wished gift nearer, once, also if the phone is locked meanwhile, and nothing covers the report', async ({ app, page }) => {
  const id = await storeReading(app, 88)
  const { token } = await app.server.signIn(pupil)
  await app.server.call('/api/product/user/point/set/wish', { goods_id: 2 }, token)
  await app.open(`pkgReading/pages/score/index?scoreid=${id}&from=newRead&entrance=textbook&assessment_done=1`, { as: pupil })
  const wish = app.screen.getByText(/\d+\/1500/)
  // Noted before the claim, as the reward is measured against what the pupil had already saved.
  const saved = Number.parseInt((await wish.textContent())!.match(/(\d+)\/1500/)![1]!)
  await expect(page.getByRole('dialog')).toBeHidden()
  const claim = app.screen.locator('.gift').getByRole('button', { name: '领取' })
  // The browser makes up for a lost answer itself; this one it hears of as lost.
  await page.route(`**${CLAIM}`, async (route) => {
    // The server carries out the claim, but the page only hears of a failure, and so the pupil has
    // to tap again for a reward that is already booked.
    await route.fetch()
    await route.abort()
  }, { times: 1 })
  await claim.tap()
  await app.says('网络不太好，请稍后再试')
  await page.route(`**${CLAIM}`, async (route) => {
    // Locks the phone while the second claim is on its way, before the request goes on to the
    // server.
    await page.evaluate(lockPhone)
    await route.continue()
  }, { times: 1 })
  await claim.tap()
  // Two claims, one reward: from 300 the sum must become 400 and not 500. The word boundary keeps
  // 1400 from passing for 400.
  await expect(wish).toHaveText(new RegExp(`\\b${saved + 100}/1500`))
  await app.button('再赚一些').tap()
  await expect(page).toHaveURL(/mirelTasks/)
  expect((await app.server.calls(CLAIM)).map(({ code }) => code)).toEqual([200, 200])
})

test('the leaderboard keeps the rows of the open tab, however late another one answers, and each opens its report', async ({ app, page }) => {
  await storeReading(app, 98)
  const answer = await app.holdBack(`**${RANK}`, 1)
  // Waits for the answer for level 2, with which the page opens and which is held back while the
  // pupil changes to another tab.
  const late = page.waitForResponse(response => response.url().includes(RANK) && response.request().postDataJSON().level === 2)
  await app.open(`pkgReading/pages/rank/index?id=${POEM}&article_id=${POEM}&group=textbook&from=newRead&levelIndex=2`, { as: pupil })
  await page.getByRole('tab', { name: '青铜榜' }).tap()
  await expect(app.screen.getByText('小满')).toBeVisible()
  answer()
  await (await late).finished()
  // Gives the page time to draw the late rows, if it were to do so. Without the pause the checks
  // below could pass before anything had happened.
  await page.evaluate(() => new Promise(done => setTimeout(done, 100)))
  await expect(app.screen.getByText(/未参赛/)).toBeVisible()
  // This pupil's reading is of level 2, so the name would be a sign that rows of the other tab had
  // got in.
  await expect(app.screen.getByText(pupil)).toBeHidden()

  await page.getByRole('tab', { name: '黄金榜' }).tap()
  await expect(app.screen.getByText(pupil).first()).toBeVisible()
  await app.screen.getByRole('button', { name: /第2名/ }).tap()
  await expect(page).toHaveURL(/scoreShare\/index\?scoreid=\d+&chapter_id=500101&level=2/)
  await expect(app.screen.getByText('每一天都在进步哦～')).toBeVisible()

  // The own picture belongs to its row, as far as 切换头像 below it.
  await page.goBack()
  const { x, y, width, height } = await restingBox(app.screen.locator('.picture').last())
  await untilTapsCount(page)
  // Aims at the lower part of the picture: with a height of 50 the finger comes down 40 below its
  // top, and must still open the report of the row.
  await page.touchscreen.tap(x + width / 2, y + height * 0.8)
  await expect(page).toHaveURL(/scoreShare/)
})
