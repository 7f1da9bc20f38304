/*
 * Checks the texts and numbers of both kinds of class report, and what the page keeps from one
 * showing to the next. Most tests compare what toReportView makes of an answer; the last one
 * controls the order in which requests are answered.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { createClassReportModel } from './classReport'
import { type ClassReportData, toReportView } from './reportView'

beforeEach(() => void setActivePinia(createPinia()))

test('words come as texts or objects, and whatever is neither is left out', () => {
  // The empty word and the 7 are dropped, which leaves two words. There is no list for 50%, yet
  // its band is still shown, without words.
  const word_analyses = { '80%': ['碎', { word: '落' }, { word: '' }, 7] } as unknown as ClassReportData['word_analyses']
  const { groups, period } = toReportView('weekly', { week_start: '2026-07-01 00:00', week_end: '2026-07-07', word_analyses })
  // A weekly report has only the two upper bands, so none for 20% is expected.
  expect([period, ...groups.map(({ label, threshold, words }) => [label, threshold, words])])
    .toEqual(['07.01 - 07.07', ['高频易错', '易错人数≧80%', ['碎', '落']], ['中频易错', '易错人数≧50%', []]])
})

test.each([
  ['read', ['朗读课文', '读错读漏生字', '平均分数', '易读错读漏生字', '低频读错读漏', '读错人数≧20%'], '易读错读漏生字'],
  ['new-word-read', ['生字跟读', '读错读漏生字', '平均分数', '易读错读漏生字', '低频读错读漏', '读错人数≧20%'], '易读错读漏生字'],
  ['custom-recite', ['背诵课文', '背错背漏生字', '平均分数', '易背错背漏生字', '低频背错背漏', '背错人数≧20%'], '易背错背漏生字'],
  ['new-word-xxl', ['消消乐', '易选错生字', '平均选错生字', '易选错生字', '低频易选错生字', '选错人数≧20%'], '易读错读漏生字'],
])('the texts about a task of the kind %s', async (behavior, texts, shared) => {
  // Both averages are cut to 86, so one expectation serves the game, which shows the wrong words,
  // and the other kinds, which show the score. The missing submit_count becomes 0.
  const analyse = { avg_score: 86.9, avg_error_words_count: 86.2 } as ClassReportData['analyse']
  const page = createClassReportModel('analysis', async () => ({ title: '《咏鹅》', behavior, analyse }))
  page.load({ homework_id: '8151' })
  await page.show()
  const { task, heading, metrics: [submitted, average, slips], groups } = page.view.value
  expect([task, heading, average!.label, slips!.label, groups[2]!.label, groups[2]!.threshold]).toEqual(texts)
  expect([submitted!.value, average!.value]).toEqual([0, 86])
  // The shared title knows only reading and reciting, so the game is shared with the words for
  // reading.
  expect(page.share().title).toBe(`请同学们查看《咏鹅》班级练习的${shared}`)
})

test('of photos and files a class report says only how many came; of an arcade game what went wrong in it', () => {
  // Both reports get the same numbers, but the upload shows submit_count alone.
  const analyse = { submit_count: 5, avg_error_words_count: 2, error_count: 1 } as ClassReportData['analyse']
  const upload = toReportView('analysis', { behavior: 'yw-custom', behavior_cn: '自定义练习', analyse })
  expect([upload.task, upload.metrics, upload.groups]).toEqual(['自定义练习', [{ label: '提交人数', value: 5 }], []])
  const game = toReportView('analysis', { behavior: 'yw-game-mole', behavior_cn: '打地鼠', analyse })
  expect([game.task, ...game.metrics.map(({ label }) => label)]).toEqual(['打地鼠', '提交人数', '平均选错生字', '易选错生字'])
})

test('a report stays in place while it is read again, and when that fails; another family begins anew', async () => {
  const query = vi.fn(async (): Promise<ClassReportData | null> => ({ class_name: '二（3）班' }))
  const page = createClassReportModel('weekly', query)
  page.load({ id: '6001' })
  await page.show()

  page.hide()
  // An empty object counts as a failure although the request succeeded, and the class name of the
  // first answer stays.
  query.mockResolvedValueOnce({})
  await page.show()
  expect([page.state.failure, page.view.value.className]).toEqual(['暂无报告数据，请稍后重试', '二（3）班'])

  let answer = (_: ClassReportData) => {}
  // This request stays open until answer is called below.
  query.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  void page.show()
  // Queued behind the open request, so the showing after forget receives it.
  query.mockRejectedValueOnce(new Error('没有权限'))
  page.hide()
  page.forget()
  void page.show()
  // The old request is answered after the family has changed. If it were still wanted, data would
  // hold the class again instead of null.
  answer({ class_name: '二（3）班' })
  await vi.waitFor(() => expect(page.state).toMatchObject({ data: null, failure: '没有权限', loading: false }))
})
