/*
 * Drives the flow that surrounds an arcade game with a stubbed word service and a spied router, so
 * what is sent and where the pupil ends up can be read from the mock calls. Most tests load the
 * words through `open`, finish a game with `flow.report`, and then check `flow.state`, the
 * arguments of `service.create` and the navigation. The stub settles, fails or hangs as each case
 * needs. One test asks a real `GameWordService` for a task's words instead.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, it, type MockInstance, vi } from 'vitest'
import { shallowRef } from 'vue'
import { ApiError } from '@/core/api/errors'
import * as router from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import type { Delivery } from '@/study/outbox/outbox'
import { createGameRuntime, type GameRuntime } from '../runtime/gameRuntime'
import type { GameReport } from '../reports/gameReport'
import { GameWordService } from '../words/gameWordService'
import { parseGameQuery } from '../words/launchQuery'
import { type ArcadeGameFlow, createArcadeGameFlow } from './arcadeGameFlow'

const WORDS = [{ id: 7, word: '苹果', pinyin: 'píng guǒ', phonetic: '' }, { id: 8, word: '月亮', pinyin: 'yuè liang', phonetic: '' }]
const HOMEWORK = { from: 'homework', homework_id: '31', student_id: '5', book_id: '132' }

const service = {
  questions: vi.fn(),
  create: vi.fn(),
}
let runtime: GameRuntime
let flow: ArcadeGameFlow
let navigate: MockInstance<typeof router.navigate>

beforeEach(async () => {
  setActivePinia(createPinia())
  dialogs.toast = null
  // `mockReset` also drops one-time answers that an earlier test queued and didn't use up.
  service.questions.mockReset().mockResolvedValue({ words: WORDS, title: '班级练习', bookId: '' })
  service.create.mockReset().mockResolvedValue({ id: 900 })
  navigate = vi.spyOn(router, 'navigate').mockResolvedValue({ status: 'success', url: '' })
  runtime = createGameRuntime('wordNinja', { channels: ['music'] })
  flow = createArcadeGameFlow('wordNinja', runtime, { service, user: () => ({ userid: 1 }) })
})
// In the case 'is left' this is the second `dispose`, so disposing must bear being repeated.
afterEach(() => flow.dispose())

/**
 * `load` has to come first: `show` fetches the words with the query that `load` has parsed, and
 * without words `report` returns at once.
 */
async function open(query: Record<string, string>) {
  flow.load(query)
  await flow.show()
}
/**
 * A timer fires only after the promise callbacks already queued, so steps that were started
 * without `await` have run by then.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))
/** What the outbox takes to the class or plan as soon as the game is stored. */
const handedIn = () => (service.create.mock.lastCall![1] as Delivery).handIns

it('stores a game once, however often that is refused, and opens its report', async () => {
  await open(HOMEWORK)
  service.create.mockRejectedValueOnce(new ApiError('稍后再试', 400))
  await flow.report(42, 50, { 月亮: 2 })
  expect(flow.state).toMatchObject({ reportError: true, saving: false, reason: '稍后再试' })
  expect(dialogs.toast?.title).toBe('报告提交失败，请重试')
  expect(navigate).not.toHaveBeenCalled()

  // The first call goes on with the failed delivery and the second gets the same promise, so
  // `create` is called once more, not twice. The new score and empty errors are ignored.
  await Promise.all([flow.report(42, 3, {}), flow.report(42, 3, {})])
  expect(service.create).toHaveBeenCalledTimes(2)
  // One of two words was known, which gives one star although the score was 50.
  expect(service.create.mock.calls[0]![0]).toEqual({
    game_type: 'ninja', book_id: '132', duration: 42, stars: 1, list: [{ id: 7, error_count: 0 }, { id: 8, error_count: 2 }],
  } satisfies GameReport)
  expect(handedIn()).toEqual([{ path: '/api/teach/homework/submit/yw', body: { homework_id: '31', memberid: '5', sections: [], duration: 42 }, fromRecord: { record_id: 'id' } }])
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgGame/pages/ninjaReport/index', params: { id: 900, from: 'homework' } })
})

// A teacher's member id is expected as undefined, although the query carries `ty_memberid`.
it.each([
  ['a child', { from: 'homework', memberid: '5' }, '5'],
  ['a child without a name', { entrance: 'homework' }, ''],
  ['a teacher, who hands nothing in', { from: 'homework', from_teacher: '1', ty_memberid: '9' }, undefined],
])('fetches the words of a task for %s', async (_, query, memberid) => {
  const request = vi.fn(async () => ({ data: { sections: [] } }))
  await new GameWordService({ request } as never).questions('wordNinja', parseGameQuery({ homework_id: '31', ...query }))
  expect(request).toHaveBeenCalledExactlyOnceWith('/api/teach/homework/sections', { homework_id: '31', memberid })
})

it('sends a game while its settings are open or the phone is put away, and opens its report when it is in view again', async () => {
  await open({ from: 'summer_plan_homework', plan_id: '12', summer_plan_sections: '[7,8]' })
  runtime.open()
  void flow.report(42, 3, { 月亮: 2 })
  // Read right after `report`, without waiting: `create` must have been called before the page is
  // hidden. Only word 8 had mistakes, so `[8]` is handed in.
  expect(handedIn()).toEqual([{ path: '/api/teach/student/level/task/submit', body: { task_id: 12, student_id: 0, error_items: [8] }, fromRecord: { record_id: 'id' } }])
  flow.hide()
  runtime.close()
  await settled()
  expect(navigate).not.toHaveBeenCalled()
  await flow.show()
  await settled()
  expect(navigate).toHaveBeenCalledOnce()
})

it.each(['is left', 'is being left', 'plays another game'])('leaves the game to the outbox when the page %s before it has arrived', async (way) => {
  await open(HOMEWORK)
  // A promise that never settles keeps the game under way while the page goes.
  service.create.mockReturnValue(new Promise(() => {}))
  void flow.report(42, 3, {})
  const { page }: Delivery = service.create.mock.calls[0]![1]
  expect(page!.isPageGone()).toBe(false)
  if (way === 'is left') flow.dispose()
  else if (way === 'is being left') flow.exit()
  else flow.begin()
  expect([page!.isPageGone(), flow.state.saving]).toEqual([true, false])
})

it('offers another attempt while the outbox is still trying', async () => {
  await open({})
  // The stub reports itself as held and resolves only when the retry it passed is called. The
  // second `report` therefore finishes the same `create` call.
  service.create.mockImplementation((_, { page }) => new Promise(resolve => page.held(() => resolve({ id: 901 }))))
  await flow.report(42, 3, {})
  expect([flow.state.reportError, flow.state.held]).toEqual([true, true])
  await flow.report(42, 3, {})
  await settled()
  expect(service.create).toHaveBeenCalledOnce()
  expect(navigate).toHaveBeenCalledOnce()
})

it('sends a game while its last scene is on, and tells what came of it afterwards', async () => {
  await open({})
  const scene = shallowRef(true)
  service.create.mockRejectedValueOnce(new ApiError('稍后再试', 400))
  void flow.report(42, 3, {}, () => scene.value)
  await settled()
  expect(service.create).toHaveBeenCalledOnce()
  // The refusal has already come, but it is kept back until the scene ends.
  expect([flow.state.saving, flow.state.ending, flow.state.reportError, dialogs.toast]).toEqual([true, true, false, null])
  scene.value = false
  await settled()
  expect([flow.state.saving, flow.state.ending, flow.state.reportError]).toEqual([false, false, true])
  await flow.report(42, 3, {})
  expect(navigate).toHaveBeenCalledOnce()
})

it('tells words that could not be fetched from words that do not exist', async () => {
  // The refusals are used up in order: `open` meets the 403, whose own message is shown, and the
  // first `reload` the 500, which gets the general sentence.
  service.questions.mockRejectedValueOnce(new ApiError('设备时间不正确，请校准后重试', 403)).mockRejectedValueOnce(new ApiError('服务器繁忙', 500))
  await open({})
  expect([flow.state.loadFailure, flow.state.loaded, dialogs.toast?.title]).toEqual(['设备时间不正确，请校准后重试', false, '设备时间不正确，请校准后重试'])
  await flow.reload()
  expect(flow.state.loadFailure).toBe('题库加载失败，请重试')
  // An empty list is an answer, not a failure: the state becomes loaded.
  service.questions.mockResolvedValueOnce({ words: [], title: '', bookId: '5' })
  await flow.reload()
  expect(flow.state).toMatchObject({ loadFailure: '', loaded: true, bookId: '5' })
})
