/*
 * Plays a whole idiom contest against a clock that the test moves by hand. The questions are
 * fetched from the server beforehand, so the loop knows which words are right and can miss two on
 * purpose. Those misses then decide the score and the explanations in the report, and the record
 * id in the report's address opens the shared page. Hiding the page is tried during matching and
 * while a dialog is open.
 */
import { type App, expect, test } from './support/app'
import { passUntil, stopClock } from './support/clock'

const pupil = '无班学生'

interface Question { question: string, options: { word: string, is_correct: number }[] }

/** What this pupil is going to be asked. */
async function questionsFor(app: App, grade_id: number): Promise<Question[]> {
  // Uses its own login for the same pupil. This works as long as the contest later deals the same
  // questions in the same order, which the headings in the loop confirm.
  const { token } = await app.server.signIn(pupil)
  return (await app.server.call('/api/product/yw/idiom/pk/loading', { grade_id }, token)).data.questions
}

async function look(app: App, state: 'hidden' | 'visible'): Promise<void> {
  await app.page.evaluate((state) => {
    // Defined on the document itself, this hides the browser's own value. It must be configurable,
    // or the second call couldn't redefine it, and the event has to be sent by hand.
    Object.defineProperty(document, 'visibilityState', { value: state, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))
  }, state)
}

test('a pupil wins a contest with idioms, reads what went wrong, and the shared report invites to another one', async ({ app, page }) => {
  // A question waits for 15 seconds, and a busy machine may need longer for its answer.
  await page.clock.install()
  await app.open('', { as: pupil, stored: { 'book-history': { book_id: 132948, grade_id: 3, term: 1, stage: 1 } } })
  const questions = await questionsFor(app, 3)
  await expect(app.button(/^成语PK/)).toBeVisible()
  await stopClock(page)
  await app.button(/^成语PK/).tap()
  await passUntil(app.screen.getByText('正在匹配中…'))
  await look(app, 'hidden')
  // Ten seconds pass while the page is hidden, and matching must not have moved on when it
  // returns.
  await page.clock.runFor(10_000)
  await look(app, 'visible')
  await expect(app.screen.getByText('正在匹配中…')).toBeVisible()
  await passUntil(app.screen.getByRole('heading', { name: questions[0]!.question }), 1000)

  for (const [place, { question, options }] of questions.entries()) {
    await expect(app.screen.getByRole('heading', { name: question })).toBeVisible()
    // Places count from 0, so 1 and 4 become 第2词 and 第5词 in the report.
    const isWrong = place === 1 || place === 4
    if (place === 2) {
      await app.button('返回').tap()
      await expect(page.getByText('确定放弃这场PK吗？')).toBeVisible()
      await look(app, 'hidden')
      await look(app, 'visible')
      // The dialog fades away.
      await page.clock.runFor(500)
      await expect(page.getByText('确定放弃这场PK吗？')).toBeHidden()
    }
    // For a right answer isWrong is false and the find stops at is_correct 1; for a wrong one it
    // stops at the first option with 0.
    await app.button(options.find(({ is_correct }) => !!is_correct !== isWrong)!.word).tap()
    await page.clock.runFor(8200)
  }

  await page.clock.resume()
  await expect(app.screen.getByRole('heading', { name: '胜利' })).toBeVisible()
  await expect(app.screen.getByText('分数：71')).toBeVisible()
  await app.button('查看错词解析').tap()
  await expect(app.screen.getByText('第2词')).toBeVisible()
  await expect(app.screen.getByRole('heading', { name: '滥竽充数' })).toBeVisible()
  await app.screen.getByRole('tab', { name: '错误2' }).tap()
  await expect(app.screen.getByText('第5词')).toBeVisible()
  await expect(app.screen.getByRole('heading', { name: '摇头晃脑' })).toBeVisible()

  // The match keeps the name with the number, so it can serve as the query below unchanged.
  const record = /record_id=\d+/.exec(page.url())![0]
  await app.goTo(`pkgLiteracy/pages/wordIdiomPkScoreShare/index?${record}`)
  await app.button('我也来PK').tap()
  await expect(app.screen.getByText('正在匹配中…')).toBeVisible()
})
