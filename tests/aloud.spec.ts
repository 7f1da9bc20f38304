/*
 * Drives reading aloud from the first tap to what the pupil sees afterwards, with a microphone
 * from the test support and scores that are ordered in advance. The two recording tests place
 * their orders before they call `read`, because that helper only makes a recording and leaves it
 * to the page to show what the score leads to. One follows two words to a report, the other is
 * held back by a score below the mark. The third test records nothing: it replaces the playing of
 * clips with a list of their names and compares that list with what was tapped and swiped.
 */
import { type App, expect, pressUntil, restingBox, test } from './support/app'
import { microphone } from './support/microphone'

// Motion would take half of a busy machine's time.
test.use({ ...microphone, contextOptions: { reducedMotion: 'reduce' } })

const LESSON = 'pkgLiteracy/pages/wordSelect/index?catalog_id=600101&study_type=read'

/** Reads the word that stands there. */
async function read(app: App, start = '点击跟读'): Promise<void> {
  const { page, screen } = app
  const own = screen.getByRole('button', { name: '我的跟读' })
  // Begun before the tap and awaited after it, so the clock can't pass the wanted seconds unseen.
  // The pattern takes 00:02 to 00:09; a recording that has only reached 00:01 goes on.
  const hasRead = app.glimpse(() => document.querySelector('.recording')?.textContent.match(/00:0[2-9]/))
  await page.getByRole('button', { name: start }).tap()
  await hasRead
  // After ten seconds the recording ends by itself.
  await pressUntil(() => own.isVisible(), screen.getByRole('button', { name: '读完了' }))
}

test('words of a lesson are read aloud, and the report names the weakest', async ({ app, page }) => {
  await app.open(LESSON, { as: '无班学生' })
  const { screen } = app
  for (const table of ['写字表', '识字表']) await screen.getByRole('checkbox', { name: `全选${table}`, exact: true }).tap()
  for (const word of ['思', '前']) await screen.getByRole('checkbox', { name: word, exact: true }).first().tap()
  await screen.getByRole('button', { name: /跟读/ }).tap()

  // One score for each word, in the order of reading: 思 gets 85 and 前 gets 60.
  await app.order({ overall: 85 }, { overall: 60 })
  await expect(screen.getByText('1/2')).toBeVisible()
  await read(app)
  await screen.getByRole('button', { name: '下一字词' }).tap()
  await read(app)
  // The answer gets lost: the record is there all the same, once.
  await app.server.lose('/api/product/yw/word/read/record/store')
  await screen.getByRole('button', { name: '生成报告' }).tap()

  // The mean of both words: (85 + 60) / 2 = 72.5.
  await expect(screen.getByText('72.5分')).toBeVisible()
  await expect(screen.getByLabel('4 颗星')).toBeVisible()
  for (const text of ['本次跟读 2 个生字，已达标 1 个！', '达标生字：思（85分）', '重点巩固：“前”（60分），听听示范再试试。']) await expect(screen.getByText(text)).toBeVisible()
  // Only the weak word is stored as a mistake, so two words read make one call.
  const mistakes = await app.server.calls('/api/product/yw/word/mistake/store')
  expect(mistakes).toHaveLength(1)

  await screen.getByRole('button', { name: '再测一次' }).tap()
  await expect(screen.getByText('1/2')).toBeVisible()
  await expect(page).toHaveURL(/wordRead\/index/)
})

test('homework lets nobody on who hasn\'t read the word well enough, and goes on there after a reload', async ({ app }) => {
  await app.open('pkgHomework/pages/wordWinterRead/index?homework_id=8111&memberid=7001&submit_score=80', { as: '班级学生' })
  const { screen } = app
  // Both sides of the mark of 80 from the address: 79 is turned away, and 80 itself is enough.
  await app.order({ overall: 79 }, { overall: 80 })
  await read(app)
  await screen.getByRole('button', { name: '下一字词' }).tap()
  const dialog = app.page.getByRole('dialog')
  await expect(dialog).toContainText('得分79分')
  await expect(dialog).toContainText('跟读分数要达到80分，方可进入下一词或提交。')
  // The second recording starts from the dialog, whose button has another name than the one on the
  // page.
  await read(app, '重新朗读')
  await screen.getByRole('button', { name: '下一字词' }).tap()
  await expect(screen.getByText('2/5')).toBeVisible()
  await app.page.reload()
  await expect(screen.getByText('2/5')).toBeVisible()
})

test('a letter\'s words are spelled one after the other, and each sounds once', async ({ app, page }) => {
  // An init script runs before the page's own scripts, also after a reload, so no clip can start
  // before `play` is replaced.
  await page.addInitScript(() => {
    const sounds: string[] = Object.assign(window, { sounds: [] }).sounds
    HTMLMediaElement.prototype.play = function () {
      // Keeps the file's name without its ending, so a source that ends in hua1.mp3 is noted as
      // hua1. A source without .mp3 would throw here.
      sounds.push(/\w+(?=\.mp3)/.exec(this.src)![0])
      // Every clip is over at once.
      setTimeout(() => this.dispatchEvent(new Event('ended')))
      return Promise.resolve()
    }
  })
  const sounds = () => page.evaluate(() => (window as unknown as { sounds: string[] }).sounds)

  await app.open('pkgPinyin/pages/index/index?index=1', { as: '无班学生' })
  await app.screen.getByRole('button', { name: 'a', exact: true }).tap()
  await app.screen.getByRole('button', { name: 'kuā', exact: true }).tap()
  await app.screen.getByRole('button', { name: '下一个词' }).tap()

  const cards = app.screen.locator('.slide')
  await expect(cards.locator('.current')).toHaveAccessibleName('听“huā”')
  await expect(cards).toHaveCount(23)
  // Hidden buttons are counted too: 23 slides stand in the strip, but only three buttons are in
  // them.
  await expect(cards.getByRole('button', { includeHidden: true })).toHaveCount(3)
  // The grid behind the panel turns, too.
  for (const place of [0, 1]) await expect(app.screen.locator('.sheets').nth(place).locator('.sheet:not([inert]) button').first()).toHaveAttribute('aria-label', 'huā')

  const box = await restingBox(cards.locator('.current'))
  // A swipe to the left, from 80% to 20% of the card's width. The steps between make it a movement
  // rather than a jump.
  await page.mouse.move(box.x + box.width * .8, box.y + 40)
  await page.mouse.down()
  await page.mouse.move(box.x + box.width * .2, box.y + 40, { steps: 8 })
  await page.mouse.up()
  await expect(cards.locator('.current')).toHaveAccessibleName('听“huà”')
  // Long enough for the strip to come to rest, which must not sound again.
  await page.waitForTimeout(800)
  // Four clips for each word, in order: three parts and then the whole, for kuā, huā and huà. The
  // comparison is exact, so a clip that sounds twice or comes late from the resting strip fails
  // the test.
  expect(await sounds()).toEqual(['ke1', 'wu1', 'a1', 'kua1', 'he1', 'wu1', 'a1', 'hua1', 'he1', 'wu1', 'a4', 'hua4'])
})
