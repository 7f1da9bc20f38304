/*
 * Takes dictations from the choice of words to the report, both on the screen and on paper. On the
 * screen, strokes are drawn into the box and the status line gives the verdict that the test waits
 * for; on paper, the page's clock is stopped and moved on by hand so that a word's time can be
 * checked. Other tests break into a dictation with Back, a lost connection, a double tap or a
 * locked phone, and check that the position and the strokes survive.
 */
import { type App, expect, restingBox, tapTwice, test } from './support/app'
import { passUntil, stopClock } from './support/clock'
import { scribble, writeCharacter } from './support/pen'

const pupil = '班级学生'
const LESSON = 'pkgLiteracy/pages/wordSelect/index?catalog_id=600101&study_type=online_write'

/** Ticks only these words of the lesson. */
async function choose({ screen }: App, ...words: string[]): Promise<void> {
  const tick = (name: string) => screen.getByRole('checkbox', { name, exact: true }).tap()
  // One tap on each table's box has to clear it, which presumes that the lesson opens with
  // everything ticked. Were it otherwise, the count at the end of this function wouldn't fit.
  for (const table of ['写字表', '识字表', '词语表']) await tick(`全选${table}`)
  for (const word of words) await tick(word)
  await expect(screen.getByText(`已选择 ${words.length} 个字词`)).toBeVisible()
}

test('words are written with the mouse, and the report marks what was skipped', async ({ app, page }) => {
  await app.open(LESSON, { as: pupil })
  await choose(app, '思', '明月')
  await app.screen.getByRole('button', { name: '在线听写' }).tap()
  await app.screen.getByRole('button', { name: '准备好了，开始听写' }).tap()

  const box = app.screen.getByLabel('写字格')
  const says = app.screen.getByRole('status')
  const next = app.screen.getByRole('button', { name: '下一个' })
  // The engine needs a moment to lay out the next character.
  const write = async (character: string) => expect(async () => {
    // Drawing and verdict are repeated together: if the praise doesn't come within two seconds,
    // the whole character is drawn again.
    await writeCharacter(page, box, character)
    await expect(says).toHaveText('“写对了，你真棒！”', { timeout: 2000 })
  }).toPass()

  await expect(async () => {
    // The bad strokes go into the same box as 思, which is written properly afterwards. They must
    // leave no trace in the report: 思 gets its 对, and the list of mistakes has one entry, for
    // another word.
    await scribble(page, box)
    await expect(says).toHaveText('“注意笔顺，仔细书写～”', { timeout: 2000 })
  }).toPass()
  await write('思')
  // The first tap leaves 思, the second passes over 明 without a stroke, so only 月 is written of the
  // second word. That is why 明月 carries one 错 and one 对 in the report.
  await next.tap()
  await next.tap()
  await write('月')
  // Has to be set before 完成 is tapped, as the record is stored on the way to the report. The
  // report must be reached all the same, with a record_id in its address.
  await app.server.drop('/api/product/yw/word/write/record/store')
  await app.screen.getByRole('button', { name: '完成' }).tap()

  await expect(page).toHaveURL(/dictationOnlineReport\/index\?record_id=\d+&from=dictationOnline/)
  await expect(app.screen.getByText('2个字词听写')).toBeVisible()
  await expect(app.screen.getByRole('button', { name: '思' }).getByLabel('对')).toBeVisible()
  const word = app.screen.getByRole('button', { name: '明月' })
  await expect(word.getByLabel('错')).toHaveCount(1)
  await expect(word.getByLabel('对')).toHaveCount(1)
  const mistakes = await app.server.calls('/api/product/yw/word/mistake/store')
  expect(mistakes.map(({ params }) => params)).toEqual([expect.objectContaining({ word_id: 24605, error_type: 2 })])

  await app.screen.getByRole('button', { name: '再练一次' }).tap()
  await expect(app.screen.getByText('1/2')).toBeVisible()
})

test('a dictation under way is only left by who says so, whichever Back was pressed', async ({ app, page }) => {
  await app.open(LESSON, { as: pupil })
  await choose(app, '思', '明月')
  await app.screen.getByRole('button', { name: '在线听写' }).tap()
  await app.screen.getByRole('button', { name: '准备好了，开始听写' }).tap()
  await app.screen.getByRole('button', { name: '下一个' }).tap()

  // The page's own button is answered with staying, the browser's Back with leaving. 2/2 shows
  // that the first question didn't cost the position, and both words are still ticked after the
  // second.
  await app.screen.getByRole('button', { name: '返回' }).tap()
  await app.button('继续学习').tap()
  await expect(app.screen.getByText('2/2')).toBeVisible()
  await page.goBack()
  await app.button('退出练习').tap()
  await expect(app.screen.getByText('已选择 2 个字词')).toBeVisible()
})

test('a character that a bad line keeps back is waited for, and counts as no mistake', async ({ app, page }) => {
  // Blocked before the page is opened, so that no character can have been loaded earlier.
  await page.route('**/fontdata/**', route => route.abort())
  await app.open(LESSON, { as: pupil })
  await choose(app, '思')
  await app.screen.getByRole('button', { name: '在线听写' }).tap()
  await app.screen.getByRole('button', { name: '准备好了，开始听写' }).tap()
  await expect(app.screen.getByText('网络不太好，请稍后再试')).toBeVisible()
  await expect(app.screen.getByRole('button', { name: '完成' })).toBeDisabled()
  // Nothing is tapped or reloaded after this, so the page itself has to ask for the character
  // again and then enable the button.
  await page.unroute('**/fontdata/**')
  await expect(app.screen.getByRole('button', { name: '完成' })).toBeEnabled()
  await expect(app.screen.getByText('网络不太好，请稍后再试')).toBeHidden()
})

test('on paper the words come by themselves, and so does the report', async ({ app, page }) => {
  // The clock must be in place before the page sets its first timers, or those would run on real
  // time and couldn't be stopped.
  await page.clock.install()
  await app.open(LESSON, { as: pupil })
  await choose(app, '思')
  await app.screen.getByRole('button', { name: '纸笔听写' }).tap()
  await expect(app.screen.getByRole('button', { name: '准备好了，开始听写' })).toBeVisible()
  await stopClock(page)
  await app.screen.getByRole('button', { name: '准备好了，开始听写' }).tap()
  /** So many of the word's ten seconds are over. Sounds take their own time, and that of a word runs from when it is heard. */
  const used = (seconds: number) => app.screen.getByRole('progressbar', { name: '这个词的时间' }).locator(`[style*="0.${seconds}"]`)
  // From 0.1 of the ten seconds, two more lead to 0.3. The five seconds during the pause must add
  // nothing, so the bar still has to show 0.3 after them.
  await passUntil(used(1))
  await page.clock.runFor(2000)
  await app.screen.getByRole('button', { name: '暂停' }).tap()
  await page.clock.runFor(5000)
  await expect(used(3)).toBeVisible()
  await app.screen.getByRole('button', { name: '播放' }).tap()
  await passUntil(used(6))
  // Time flows by itself again. The rest of the word's time runs out and the report opens without
  // another tap.
  await page.clock.resume()
  await expect(page).toHaveURL(/dictationOfflineReport\/index/)
  await expect(app.screen.getByText(/用时：(1[6-9]|2\d)秒/)).toBeVisible()
})

/**
 * Each key completes a test's title, and each function ends with the tap that starts the
 * dictation. The lesson keeps the selection it opens with, because a second tap that counted would
 * need a third word to move to.
 */
const beginnings = {
  async 'of a lesson'(app: App) {
    await app.open(LESSON, { as: pupil })
    await app.screen.getByRole('button', { name: '纸笔听写' }).tap()
    await app.screen.getByRole('button', { name: '准备好了，开始听写' }).tap()
  },
  async 'for a class'(app: App) {
    await app.open('pkgHomework/pages/dictationPaper/index?homework_id=8117&memberid=7001', { as: pupil })
    await app.screen.getByRole('button', { name: '准备好了' }).tap()
  },
}
for (const [kind, begin] of Object.entries(beginnings)) {
  // The handler for the sounds neither answers nor aborts, so their requests stay pending and no
  // word is heard. That keeps the automatic step out of the test, and only the two taps can move
  // it on.
  test(`a double tap in a dictation ${kind} moves on by one word only`, async ({ app, page }) => {
    // The time of a word runs from when it is heard, and then the next one comes by itself.
    await page.route(/\.mp3/, () => {})
    await begin(app)
    const next = app.screen.getByRole('button', { name: '下一个' })
    // Until then the panel with the button above is still fading away over it.
    await next.tap({ trial: true })
    const { x, y } = await restingBox(next)
    await tapTwice(page, x + 40, y + 40)
    await expect(app.screen.getByText(/^2\/\d+$/)).toBeVisible()
  })
}

test('a quick stroke takes no tap away, and a phone that locks no strokes', async ({ app, page, context }) => {
  await app.open(LESSON, { as: pupil })
  await choose(app, '思', '明月')
  await app.screen.getByRole('button', { name: '在线听写' }).tap()
  await app.screen.getByRole('button', { name: '准备好了，开始听写' }).tap()
  const box = app.screen.getByLabel('写字格')
  const says = app.screen.getByRole('status')
  await expect(async () => {
    // Draws only the first stroke, from 0 up to 1. The rest follows from stroke 1 on after the
    // page was hidden and shown, so the first must have been kept for 思 to become whole.
    await writeCharacter(page, box, '思', 0, 1)
    await expect(says).toHaveText('“写对了，你真棒！”', { timeout: 2000 })
  }).toPass()
  await page.evaluate(() => {
    for (const state of ['hidden', 'visible']) {
      // The property has to be configurable, or the second round of the loop couldn't define it
      // again. It is set before the event is sent, because listeners read it when they are called.
      Object.defineProperty(document, 'visibilityState', { configurable: true, get: () => state })
      document.dispatchEvent(new Event('visibilitychange'))
    }
  })
  await writeCharacter(page, box, '思', 1)
  await expect(says).toHaveText('“写对了，你真棒！”')

  const paper = await restingBox(box)
  const next = await restingBox(app.screen.getByRole('button', { name: '下一个' }))
  // Raw touch events let the next touch follow a swipe directly, without the checks and waiting
  // that tap() brings.
  const touches = await context.newCDPSession(page)
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', ...touchPoints: { x: number, y: number }[]) => touches.send('Input.dispatchTouchEvent', { type, touchPoints })
  // The finger starts a quarter of the way across, 40 pixels above the lower edge, and moves up in
  // steps of 40 until it is 200 above it.
  const [x, y] = [paper.x + paper.width / 4, paper.y + paper.height]
  await touch('touchStart', { x, y: y - 40 })
  for (const way of [80, 120, 160, 200]) await touch('touchMove', { x, y: y - way })
  await touch('touchEnd')
  // This tap comes straight after the stroke and must still count, which 2/2 shows.
  await touch('touchStart', { x: next.x + 20, y: next.y + 20 })
  await touch('touchEnd')
  await expect(app.screen.getByText('2/2')).toBeVisible()
  expect(await app.server.calls('/api/product/yw/word/mistake/store')).toEqual([])
})
