/*
 * Runs the new word page's model against mocked requests and a fake clock. Each test calls
 * setup(), which loads a query but shows nothing, and then drives the page as its host would, with
 * show, hide and forget. Time moves only through pass(), so the limits of the study credit, the
 * card turning and the empty page can be tried to the millisecond.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { goBack } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import type { NewWordLessonAnswer } from './answers'
import { createNewWordStudy } from './newWordStudy'

// Only goBack is replaced; the rest of the router stays real.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), goBack: vi.fn() }))

const word = (id: number, value: string) => ({ id, value, py: '' })
/**
 * Level two is left out on purpose of the shape: level one has three cards, level three just one.
 */
const lesson: NewWordLessonAnswer = {
  title: '静夜思',
  book_id: 3002380,
  new_words: { level_one: [word(1, '思'), word(2, '床'), word(3, '光')], level_three: [word(4, '明月')] },
}

/**
 * The user is read through account at each call, so a test can change pupils while the page lives
 * on.
 */
function setup(query: Record<string, string> = { catalog_id: '600101' }) {
  const account = { user: { userid: 7 } as { userid: number } | null }
  const api = {
    lesson: vi.fn(async () => lesson),
    group: vi.fn(async (_id: number) => ({ list: [word(1, '思'), word(2, '床'), word(4, '明月')] })),
    createGroup: vi.fn(async (_ids: readonly (number | string)[]): Promise<number | undefined> => 31),
    detail: vi.fn(async (value: string) => word(9, value)),
    study: vi.fn(async () => ({ code: 200, msg: '', data: null })),
    shareInfo: vi.fn(async () => ({ image_url: 'card.png' })),
  }
  const parts = {
    api,
    user: () => account.user,
    feedbackAllowed: () => true,
    completeVacation: vi.fn(async () => true),
    submitDefault: vi.fn(async () => {}),
    submitHomework: vi.fn(async () => {}),
    stop: vi.fn(),
  }
  const page = createNewWordStudy(parts)
  page.load(query)
  return { page, api, parts, account, state: page.state }
}

/**
 * The async variant also lets pending promises settle, which is why pass(0) is enough to flush
 * them.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

// The goBack mock and the toast are shared by the whole module, so calls from one test would
// otherwise count in the next.
beforeEach(() => {
  setActivePinia(createPinia())
  vi.useFakeTimers()
  vi.mocked(goBack).mockClear()
  dialogs.toast = null
})
afterEach(() => vi.useRealTimers())

// 179,000 ms before hiding plus 999 and 1 after it make 180,000; the 60,000 ms while hidden don't
// count.
test('three minutes in view credit the lesson once, over several visits', async () => {
  const { page, api } = setup()
  await page.show()
  await pass(179_000)
  page.hide()
  await pass(60_000)
  await page.show()
  await pass(999)
  expect(api.study).not.toHaveBeenCalled()
  await pass(1)
  expect(api.study).toHaveBeenCalledExactlyOnceWith(7, 600101)
  page.hide()
  await page.show()
  await pass(180_000)
  expect(api.study).toHaveBeenCalledTimes(1)
})

// The three minutes are already full when the page comes back, so the second attempt needs no
// further waiting.
test('a credit that didn\'t arrive is sent again on the next visit', async () => {
  const { page, api } = setup()
  api.study.mockRejectedValueOnce(new Error('offline'))
  await page.show()
  await pass(180_000)
  page.hide()
  await page.show()
  await pass(0)
  expect(api.study).toHaveBeenCalledTimes(2)
})

// The first pupil's 100,000 ms are dropped by forget(), so the second needs the whole 180,000. The
// words stay loaded, hence the single lesson request.
test('another pupil needs three minutes of their own', async () => {
  const { page, api, account } = setup()
  await page.show()
  await pass(100_000)
  account.user = { userid: 8 }
  page.hide()
  page.forget()
  void page.show()
  await pass(179_999)
  expect(api.study).not.toHaveBeenCalled()
  await pass(1)
  expect(api.study).toHaveBeenCalledWith(8, 600101)
  expect(api.lesson).toHaveBeenCalledTimes(1)
})

// The second tap comes 0 ms after the first, below the 400 ms between cards, and is refused.
// Passing 400 ms also outlasts the 300 ms slide. At the end select(1) is refused for another
// reason: level three has no second card.
test('two quick taps turn one card, and a change of the level doesn\'t slide', async () => {
  const { page, state } = setup()
  await page.show()
  page.select(1)
  page.select(2)
  expect(state).toMatchObject({ index: 1, moving: true })
  await pass(400)
  expect(state.moving).toBe(false)
  page.select(2)
  await pass(400)
  page.select(0, 3)
  expect(state).toMatchObject({ level: 3, index: 0, moving: false })
  await pass(400)
  page.select(1)
  expect(state.index).toBe(0)
})

// The first level has two cards, so index 1 is its last. The first report fails and reopens the
// plan, the way back to card 0 sends nothing, and the second arrival succeeds. Showing the page
// again then adds no third call.
test('a class\'s summer task is done at the last card, and sent again when that failed', async () => {
  const { page, api, parts } = setup({ from: 'summer_plan_homework', plan_id: '5', student_id: '9', summer_plan_sections: '[1,2,4]' })
  parts.submitHomework.mockRejectedValueOnce(new Error('offline'))
  await page.show()
  expect(api.createGroup).toHaveBeenCalledWith([1, 2, 4])
  expect(api.group).toHaveBeenCalledWith(31)
  expect(parts.submitHomework).not.toHaveBeenCalled()
  page.select(1)
  await pass(400)
  page.select(0)
  await pass(400)
  page.select(1)
  await pass(400)
  page.hide()
  await page.show()
  expect(parts.submitHomework.mock.calls).toEqual([[{ task_id: 5, student_id: 9, error_items: [1, 2, 4] }], [{ task_id: 5, student_id: 9, error_items: [1, 2, 4] }]])
})

// Without sections no group is asked for, and a refusal counts as no group; both end in a DeadEnd.
// The network error is thrown on as it is, so it may still pass.
test.each([
  ['without words', '', '加载生字失败', true],
  ['whose words nobody knows', '[7]', '加载生字失败', true],
  ['that a missing network keeps back', '[1]', '网络不太好，请稍后再试', false],
])('a summer task %s says so and loads no lesson', async (_, summer_plan_sections, failure, isDeadEnd) => {
  const { page, api, state } = setup({ from: 'summer_plan_default', plan_id: '5', summer_plan_sections })
  api.createGroup.mockRejectedValue(isDeadEnd ? new ApiError('请先选择字词', 400) : { errMsg: 'request:fail' })
  await page.show()
  expect(state).toMatchObject({ failure, isDeadEnd })
  expect(api.lesson).not.toHaveBeenCalled()
})

// The page waits 1,500 ms with its message before it goes back.
test('a lesson without words is left by itself', async () => {
  const { page, api, state } = setup()
  api.lesson.mockResolvedValue({ title: '口语交际' })
  await page.show()
  expect(state.empty).toBe('暂无生字数据')
  await pass(1500)
  expect(goBack).toHaveBeenCalledOnce()
})

// The level stays 0 after a failure, and that makes the next show() load again instead of just
// resuming.
test('after a failure the words can be asked for again', async () => {
  const { page, api, state } = setup()
  api.lesson.mockRejectedValueOnce(new Error('没有找到这一课的生字'))
  await page.show()
  expect(state).toMatchObject({ failure: '没有找到这一课的生字', level: 0, loading: false })
  page.hide()
  await page.show()
  expect(state).toMatchObject({ failure: '', level: 1 })
})

test('only the explanation that was asked for last opens, and the same one isn\'t fetched twice', async () => {
  const { page, api, state } = setup()
  await page.show()
  // Keeps the first request's resolver, so that its answer can be made to arrive after the second
  // one.
  let answerFirst = (_: ReturnType<typeof word>) => {}
  api.detail.mockReturnValueOnce(new Promise((resolve) => { answerFirst = resolve }))
  void page.showDetail('思念')
  // Opening another sheet closes the pending explanation, which clears detailLoading; otherwise
  // the next showDetail would return at once.
  page.openRead()
  await page.showDetail('思想')
  answerFirst(word(8, '思念'))
  await pass(0)
  expect(state).toMatchObject({ modal: 'detail', detail: { value: '思想' } })
  page.close()
  // The detail in the state still has this value, so the sheet opens without a third request.
  await page.showDetail('思想')
  expect(state.modal).toBe('detail')
  expect(api.detail).toHaveBeenCalledTimes(2)
})

// The card at index 1 has id 2, which goes into the link as word_id. The picture comes from
// shareInfo, asked for during show().
test('a card shares its lesson, a group says what it is for', async () => {
  const { page } = setup()
  await page.show()
  page.select(1)
  expect(page.share()).toEqual({
    title: '我在学一年级下册《静夜思》的生字词 - Voxbell',
    path: '/pkgLiteracy/pages/newWord/index',
    params: { catalog_id: 600101, word_id: 2, level: 1, word_group_id: 0 },
    imageUrl: 'card.png',
  })
  const group = setup({ word_group_id: '31' })
  await group.page.show()
  expect(group.page.share().title).toBe('我用Voxbell听写生字，太好用了！')
})
