/*
 * Reads textbooks as a pupil does, by touch on a tablet and with mouse and keys on a laptop. What
 * is heard is judged by the sound files the page requests, and where the pupil is by the page
 * number, such as "3/90". Several steps use bare coordinates instead of a button, so they measure
 * a resting box first and wait until taps count.
 */
import { expect, pressUntil, restingBox, test, untilTapsCount } from './support/app'

const READER = 'pkgReading/pages/textbook_reading/index?book_id'
const pupil = '班级学生'

test('a tapped line is heard, with its outline and without, also once the tablet was turned', async ({ app, page }) => {
  const clips: string[] = []
  // Keeps just the path of each sound file in order of request, so `clips.at(-1)` is the latest
  // one. The listener has to be there before the book opens.
  page.on('request', request => /\.mp3/.test(request.url()) && clips.push(new URL(request.url()).pathname))
  await app.open(`${READER}=132948`, { as: pupil })
  await app.button('目录').tap()
  await app.button('第一单元 月亮和我').tap()

  await app.button('设置').tap()
  await page.getByRole('switch', { name: '显示可点击区域' }).tap()
  await page.keyboard.press('Escape')
  const line = page.getByRole('button', { name: '举头望明月，' })
  const sheet = page.locator('.sheet', { has: line }).getByRole('img')
  await expect(sheet).toBeInViewport()
  // Width and height of the window, then the width the sheet should have in it. The sheet fills
  // the two upright windows, but stays at 840 in the one that is 1180 wide.
  for (const [width, height, shown] of [[390, 844, 390], [1180, 820, 840], [820, 1180, 820]] as const) {
    await page.setViewportSize({ width, height })
    await expect.poll(async () => (await sheet.boundingBox())!.width).toBe(shown)
    // The line is printed there, however large the page is shown.
    await expect.poll(async () => {
      // Both boxes are measured anew at each try. With a picture from 100 on, 1000 high, an
      // outline at 550 gives 45, the line's place in percent of the height.
      const [outline, picture] = [await line.boundingBox(), await sheet.boundingBox()]
      return Math.round((outline!.y - picture!.y) / picture!.height * 100)
    }).toBe(45)
  }
  await line.tap()
  await expect.poll(() => clips.at(-1)).toMatch(/jing-ye-si\/2-\w+\.mp3$/)

  await app.button('设置').tap()
  // Measured while the outlines are still shown. The tap further down goes to this spot by
  // coordinates, so it does not depend on a button that can be seen there.
  const place = await restingBox(page.getByRole('button', { name: '低头思故乡。' }))
  await page.getByRole('switch', { name: '显示可点击区域' }).tap()
  await page.keyboard.press('Escape')
  await untilTapsCount(page)
  await page.touchscreen.tap(place.x + place.width / 2, place.y + place.height / 2)
  // The clip is number 3 now, so the one heard before, number 2, cannot pass for it.
  await expect.poll(() => clips.at(-1)).toMatch(/jing-ye-si\/3-\w+\.mp3$/)
})

test('a book opens where it was left, and every book as fast as the pupil likes it', async ({ app, page }) => {
  await app.open('pkgReading/pages/books/index?stage_id=1', { as: pupil })
  const book = (name: string) => page.getByRole('button', { name, exact: true })
  const number = app.screen.getByText(/^\d+\/\d+$/)
  await book('二年级上册').tap()
  await app.button('目录').tap()
  await app.button('展开').tap()
  await app.button(/月亮跟我走/).tap()
  // Waits until the book has left its first page. Otherwise coming back to the remembered page
  // could not be told from starting over.
  await expect(number).not.toHaveText(/^1\//)
  const left = await number.innerText()
  await app.button('1.0倍速').tap()
  await app.button('1.5').tap()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.goBack()

  // Who taps the same book again at once is taken to have tapped twice.
  await pressUntil(() => number.isVisible(), book('二年级上册'))
  await expect(number).toHaveText(left)
  await page.goBack()
  await book('三年级上册').tap()
  // The page belongs to the single book, so this one begins at 1, while the speed chosen in the
  // other one holds here too.
  await expect(number).toHaveText(/^1\//)
  await expect(app.button('1.5倍速')).toBeVisible()
})

test('on a laptop a slip of the hand opens the book all the same, and keys or a touchpad turn its pages', async ({ app, page }) => {
  await app.open('pkgReading/pages/books/index?stage_id=1', { as: pupil })
  const { x, y } = await restingBox(page.getByRole('button', { name: '二年级上册', exact: true }))
  await untilTapsCount(page)
  // A press that wanders 6 pixels right and 4 down before it is let go, in three moves, and must
  // still count as a tap.
  await page.mouse.move(x + 40, y + 40)
  await page.mouse.down()
  await page.mouse.move(x + 46, y + 44, { steps: 3 })
  await page.mouse.up()

  const number = app.screen.getByText(/^\d+\/\d+$/)
  await expect(number).toHaveText(/^1\//)
  await untilTapsCount(page)
  await page.keyboard.press('ArrowRight')
  await expect(number).toHaveText(/^2\//)
  await page.mouse.wheel(120, 0)
  await expect(number).toHaveText(/^3\//)
  await app.button('设置').click()
  await expect(page.getByRole('dialog')).toBeFocused()
  // With the dialog open this key must turn nothing. The proof comes at the end: from page 3,
  // ArrowLeft leads to 2, whereas a page turned behind the dialog would leave it at 3.
  await page.keyboard.press('ArrowRight')
  await page.keyboard.press('Escape')
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.keyboard.press('ArrowLeft')
  await expect(number).toHaveText(/^2\//)
})
