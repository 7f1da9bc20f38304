/*
 * Goes through a lesson of new characters: hearing one, watching its strokes, reading it aloud,
 * and finding the buttons in low windows. In the first test the browser's `play` is replaced by a
 * log of file names and times, and the checks of sound read that log. The reading test orders two
 * scores beforehand and uses them up one after the other.
 */
import { expect, pressUntil, test } from './support/app'
import { microphone } from './support/microphone'

test.use(microphone)

const LESSON = 'pkgLiteracy/pages/newWord/index?catalog_id=600101'
const pupil = '班级学生'

test('a character is read out and written stroke by stroke until the sheet closes', async ({ app, page }) => {
  // Everything that sounds, with its time.
  await page.addInitScript(() => {
    const played: { file: string, at: number }[] = []
    Object.assign(window, { played })
    // Nothing is really played: the call notes the file and resolves at once. Names are
    // percent-encoded in the address, so they are decoded to compare with `竖.mp3`.
    HTMLMediaElement.prototype.play = async function () { played.push({ file: decodeURIComponent(this.src.split('/').at(-1)!), at: performance.now() }) }
  })
  const played = () => page.evaluate(() => (window as unknown as { played: { file: string, at: number }[] }).played)

  await app.server.answer('/api/product/yw/new/words/get', 500, '服务器忙')
  await app.open(LESSON, { as: pupil })
  await app.button('重新加载').tap()
  await app.button('光').tap()
  await expect(app.screen.getByRole('article', { name: '光' })).toBeVisible()
  await expect.poll(async () => (await played()).at(-1)?.file).toMatch(/guang/)

  // Marks the end of the log, so that sounds from before the sheet opened don't count.
  let before = (await played()).length
  /** What was heard since then, from the first stroke on: a busy machine may look away for a while. */
  const heardSince = async () => (await played()).slice(before)
  await app.button('学笔顺').tap()
  const strokes = page.getByRole('dialog').getByRole('listitem')
  await expect(strokes).toHaveText(['第1笔', '第2笔', '第3笔', '第4笔', '第5笔', '第6笔'])
  // Adds up the colour and opacity values of all pixels of a canvas, as a rough measure of how
  // much is drawn on it.
  const ink = await strokes.locator('canvas').evaluateAll(canvases => (canvases as HTMLCanvasElement[]).map(canvas =>
    canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data.reduce((sum, value) => sum + value, 0)))
  // The sums must already be in rising order, as each picture shows more of the character than the
  // one before. `sort` works in place, hence the copy.
  expect(ink).toEqual([...ink].sort((one, other) => one - other))
  // Equal neighbours would pass the comparison above; six different sums rule them out.
  expect(new Set(ink).size).toBe(6)

  await expect.poll(async () => (await heardSince()).slice(0, 2).map(({ file }) => file)).toEqual(['竖.mp3', '点.mp3'])
  const [first, second] = await heardSince()
  expect(second!.at - first!.at).toBeGreaterThan(1450)
  // Moved on before the tap, or the `竖.mp3` of the first round would satisfy the check for the
  // second.
  before = (await played()).length
  await app.button('再看一遍').tap()
  await expect.poll(async () => (await heardSince()).some(({ file }) => file === '竖.mp3')).toBe(true)
  await app.button('关闭').tap()
  const heard = (await played()).length
  // Longer than the 1450 ms asked for between two strokes, so strokes that ran on behind the
  // closed sheet would show up in the log.
  await page.waitForTimeout(1700)
  expect(await played()).toHaveLength(heard)
})

test('the pupil reads a character and learns what to mend', async ({ app, page }) => {
  // The first reading gets 72, the second 85.6, which the sheet shows rounded as 86.
  await app.order({ overall: 72 }, { overall: 85.6 })
  await app.open(`${LESSON}&word_id=24605`, { as: pupil })
  await app.button('读一读').tap()
  const sheet = page.getByRole('dialog')
  const read = async (score: string) => {
    await app.button('点击录音').tap()
    // After ten seconds the recording ends by itself.
    await pressUntil(() => sheet.getByText(score).isVisible(), app.button('读完了'))
  }

  await read('72分')
  await expect(sheet.getByRole('listitem')).toHaveText(['【声母 s】发音偏弱 ⚠', '【韵母 i】稍欠饱满 ⚠', '【声调 一声】一声要平高 ✕'])
  await expect(sheet.getByText('一声平：声音高而平尾音不掉')).toBeVisible()

  // Set up before the second reading, because the upload may be through before the remark on the
  // sheet is seen.
  const kept = page.waitForResponse(answer => answer.request().method() === 'POST' && /\/cos\/$/.test(answer.url()))
  await read('86分')
  await expect(sheet.getByText('发音干脆饱满，非常标准！')).toBeVisible()
  // The recording is fetched from the server next, so it must have been stored there.
  await kept
  const [recording] = await Promise.all([page.waitForResponse(/\.mp3$/), app.button('我的录音').tap()])
  // 24605 is the `word_id` the lesson was opened with.
  expect(recording.url()).toMatch(/\/cos\/read\/new_words\/\d+\/24605\/\d+\.mp3$/)
  expect(recording.ok()).toBe(true)
})

test('a character stands above all that is done with it, also in low windows', async ({ app, page }) => {
  await app.open(`${LESSON}&word_id=24605`, { as: pupil })
  for (const [width, height] of [[1024, 768], [1366, 650]] as const) {
    await page.setViewportSize({ width, height })
    // A ratio of 1 asks for the whole button; by default a visible sliver would do.
    await expect(app.button('读一读')).toBeInViewport({ ratio: 1 })
    await app.button('读一读').tap()
    await expect(app.button('点击录音')).toBeInViewport({ ratio: 1 })
    await app.button('关闭').tap()
  }
})
