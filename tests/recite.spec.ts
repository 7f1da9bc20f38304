/*
 * Lets a pupil recite texts from memory and checks which hints are left on the page, how sections
 * become one record and what reaches the class. Where the wording matters, teach replaces the
 * lesson that the server would send, and so has to come before the page is opened. Scores are
 * ordered in the sequence in which the sections will be recited. The helper recite ends a section
 * that is already under way: it waits for a clock, which counts up or down depending on the text,
 * and taps the finishing button.
 */
import { type App, expect, test } from './support/app'
import { microphone, readFor, stopAtOnce } from './support/microphone'

test.use(microphone)

const STORE = '/api/product/yw/recite/record/store'
const SUBMIT = '/api/teach/homework/submit/yw'
const LESSON = '/api/product/yw/article/catalog/get'
const PAGE = 'pkgReading/pages/recite/index?group=textbook'
const pupil = '班级学生'

/** Lessons have these paragraphs from now on. */
const teach = (app: App, full_text: string[]) => app.server.control('plan', {
  path: LESSON,
  times: 9,
  outcome: { kind: 'answer', code: 200, msg: '', data: { catalogs: [{ type: 'articles', data: { id: 500104, title: '新课文', full_text } }] } },
})

/** Recites the section under way for some seconds. */
async function recite(app: App, clock: RegExp): Promise<void> {
  await expect(app.page.getByText(clock)).toBeVisible()
  await app.button('背完了').tap()
}

test('a poem is recited with a hint, scored from its sound and reported', async ({ app, page }) => {
  await app.open(`${PAGE}&id=500101`, { as: pupil })
  await app.button('背诵模式 不看课文').tap()
  await page.getByRole('radio', { name: '只看首字' }).tap()
  await app.button('关闭').tap()
  await app.button('开始背诵').tap()
  await expect(page.getByText('静夜思【唐】 李白床，疑。举，低。')).toBeVisible()
  // Looks at the markup and not just at what is visible, so the hidden characters may not be there
  // in any form. 思 is in the poem too, but is left out of the pattern because the title shows it.
  expect(await app.screen.innerHTML()).not.toMatch(/[前明月光是地上霜望头故乡]/)
  // This clock runs down: 113 fits neither branch, so the tap comes when 112 seconds or fewer are
  // left.
  await recite(app, /倒计时 (11[0-2]|\d\d) 秒/)

  await expect(page).toHaveURL(/reciteScore\/index\?assessment_done=1&scoreid=\d+&from=recite/)
  await expect(app.screen.getByText('AI教研老师点评：')).toBeVisible()
  const [call] = await app.server.calls(STORE)
  expect(call!.params).toMatchObject({ type: 'reciteV2', chapter_name: '静夜思', isend: 1, is_fulltext: 1 })
  expect((call!.params.scoreinfo as { SuggestedScore: number }).SuggestedScore).toBeGreaterThan(60)
})

// From 你好吗？我很好。 the first hint keeps the first character of each sentence, the second one every
// other sentence whole. The punctuation stays in both.
for (const [hint, shown] of [['只看首字', '你？我。'], ['隔句背诵', '你好吗？。']] as const) {
  test(`"${hint}" leaves ${shown} of the text`, async ({ app, page }) => {
    await teach(app, ['你好吗？我很好。'])
    await app.open(`${PAGE}&id=500104`, { as: pupil })
    await app.button('背诵模式').tap()
    await page.getByRole('radio', { name: hint }).tap()
    await app.button('关闭').tap()
    await app.button('开始背诵').tap()
    await expect(app.screen.locator('.paragraph')).toHaveText(shown)
  })
}

test('two long paragraphs become one record, and the report plays both', async ({ app, page }) => {
  // Each paragraph repeats a single character, so the reftext of a record shows at once which
  // section it belongs to.
  await teach(app, ['春'.repeat(200), '秋'.repeat(100)])
  await app.order({ overall: 85 }, { overall: 95 })
  await app.open(`${PAGE}&id=500104`, { as: pupil })
  await app.button('开始背诵').tap()
  await recite(app, readFor(3))
  await expect(page.getByLabel('4 颗星')).toBeVisible()
  await app.button('背诵下一段').tap()
  await recite(app, readFor(3))
  // The recordings of both sections are played one after the other: the last three seconds belong to the second.
  const isSecondHeard = app.glimpse(() => {
    // Takes the part after the colon, so the numbers are right for recordings of less than a
    // minute.
    const [played, whole] = [...document.querySelectorAll('.page:not(.page-covered) time')].map(({ textContent }) => Number(textContent.split(':')[1]))
    // Each section lasts at least three seconds, so a whole of more than 5 stands for both
    // together. With a whole of 7 the played time must pass 4, which lies in the second recording.
    return whole! > 5 && played! > whole! - 3
  })
  await app.button('生成背诵报告').tap()
  // The watching began before the tap that opens the report, so the moment can't go by before
  // anyone looks.
  await isSecondHeard
  const [first, second] = (await app.server.calls(STORE)).map(({ params }) => params)
  expect(first).toMatchObject({ record_id: '', sentence_index: 0, isend: '', reftext: ['春'.repeat(200)] })
  expect(second).toMatchObject({ sentence_index: 1, isend: 1, reftext: ['秋'.repeat(100)] })
  // The ampersand ends the number, or a record 12 would also be found in the address of a record
  // 123.
  await expect(page).toHaveURL(new RegExp(`scoreid=${second!.record_id}&`))
})

test('whoever stops at once recites on', async ({ app, page }) => {
  await app.open(`${PAGE}&id=500101`, { as: pupil })
  await app.button('开始背诵').tap()
  await stopAtOnce(page, '背完了')
  await app.says('好像背得太快了呢，背完再点哦~')
  // The clock has gone on to 116 or less after the early tap, so the recording was not ended.
  await expect(page.getByText(/倒计时 (11[0-6]|\d\d) 秒/)).toBeVisible()
  expect(await app.server.calls(STORE)).toEqual([])
})

test('paragraphs to be known by heart cannot be left out', async ({ app, page }) => {
  await app.open(`${PAGE}&id=500104`, { as: pupil })
  await page.getByRole('checkbox', { name: '第2自然段' }).tap()
  await app.button('开始背诵').tap()
  await app.says('有必背段落未选择')
})

test('homework has its own hints, and below the pass mark it is recited again', async ({ app, page }) => {
  await app.order({ overall: 75 }, { overall: 85 })
  await app.open(`${PAGE}&id=500104&homework_id=8102&memberid=7001&submit_score=80`, { as: pupil })
  await expect(app.button('开始背诵')).toBeVisible()
  await expect(app.button('背诵模式')).toBeHidden()
  await app.button('开始背诵').tap()
  await recite(app, readFor(3))
  await expect(page.getByText('练习分数要达到80分，方可提交~')).toBeVisible()
  await page.getByRole('dialog').getByRole('button', { name: '重新背诵' }).tap()
  // Back from the dialog the app asks once more, and the next recitation is under way only after
  // this.
  await app.button('确定').tap()

  await recite(app, readFor(3))
  await app.button('提交练习').dblclick()
  await expect(page).toHaveURL(/reciteScore\/index\?.*homework_id=8102/)
  // The sections are those that were recited, and there is one call despite the double tap and the
  // attempt with 75 points.
  expect(await app.server.calls(SUBMIT)).toMatchObject([{ code: 200, params: { homework_id: '8102', score: 85, memberid: '7001', sections: [2, 3] } }])
})

test('a challenge begins by itself, and after a refusal with a tap', async ({ app, page }) => {
  await page.addInitScript(() => {
    navigator.mediaDevices.getUserMedia = () => Promise.reject(new DOMException('', 'NotAllowedError'))
  })
  await app.open(`${PAGE}&id=500104&pkMode=1&pk_sections=2,3&targetRecordId=1&pkRecordType=article-recite`, { as: pupil })
  // The dialog about the microphone is there without any tap on the start button, which shows that
  // the challenge has begun by itself.
  await app.button('取消').tap()
  await expect(app.button('开始背诵')).toBeVisible()
})
