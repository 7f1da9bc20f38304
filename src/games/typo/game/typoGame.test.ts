/*
 * Plays the typo hunt through its public methods, with a fake service, faked routing and fake
 * time. Most tests call `open`, which loads a five-character text and leaves the game in its
 * countdown; 3000 ms later taps and hints count. Taps are given by place in the article and
 * translated to grid cells, and results are read from the game's state and the recorded calls.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { exchangeOf, payOnce } from '@/core/api/payOnce'
import { goBack, navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import type { TypoRecordBody } from './typoGameClient'
import { createTypoGame } from './typoGame'
import { buildTypoGrid } from './typoGrid'
import type { TypoArticle } from '../answers'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))

beforeEach(() => {
  vi.useFakeTimers()
  // The mocks and the toast are shared by the whole module, so calls or answers left from one test
  // would leak into the next.
  vi.mocked(navigate).mockReset().mockResolvedValue({ status: 'success', url: '' })
  vi.mocked(goBack).mockReset()
  dialogs.toast = null
})

/**
 * The async form also lets promises settle, so `pass(0)` waits for a save or a navigation without
 * moving the clock.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

/** Sections of text; the typos stand at the given places of the whole. */
function articleOf(sections: [type: string, text: string][], typos: number[], more: Partial<TypoArticle> = {}): TypoArticle {
  // Counts on across sections, as places refer to the whole article and not to one section.
  let index = 0
  return {
    id: 9,
    detail: sections.map(([type, text]) => ({ type, chars: [...text].map(text => ({ index: index++, text })) })),
    typo_chars: typos.map(index => ({ index, typo: '错', correct: '对', analysis: '因为' })),
    ...more,
  }
}
/**
 * Joins the cells and cuts them into rows of ten, so blanks in the expected strings are empty
 * cells.
 */
const drawn = (article: TypoArticle) => buildTypoGrid(article).map(({ char }) => char).join('').match(/.{10}/g)

test('a title stands in the middle of its row, and a paragraph goes on where the last one ended', () => {
  expect(drawn(articleOf([['title', '春天来了'], ['body', '一二三四五六七八']], [4]))).toEqual(['   春天来了   ', '  错二三四五六七八'])
  // The note isn't drawn, yet its character uses up place 2. The second paragraph is indented by
  // two cells in the same row and runs over into the next.
  expect(drawn(articleOf([['body', '一二'], ['note', '不'], ['body', '三四五六七']], [0]))).toEqual(['  错二  三四五六', '七         '])
  expect(drawn(articleOf([['title', '一二三四五六七八九十甲乙丙丁戊']], [0]))![1]).toBe('  甲乙丙丁戊   ')
})

test.each([[{ id: 0 }], [{ detail: [] }], [{ typo_chars: [] }], [{ typo_chars: [{ index: 99 }] }]])('an article with %j can\'t be played', (fault) => {
  expect(() => buildTypoGrid({ ...articleOf([['body', '一']], [0]), ...fault })).toThrow('关卡数据异常')
})

/**
 * A null `balance` means unknown, so only undefined falls back to 50. All other options override
 * fields of the article, whose typo at 99 lies outside the text.
 */
async function open({ balance = 50 as number | null, ...article }: Partial<TypoArticle> & { balance?: number | null } = {}) {
  const user = { current: { userid: 5 } }
  const api = {
    article: vi.fn(async () => articleOf([['body', '天上，白云']], [0, 2, 99], { mirel_goods: { id: 101, user_point_num: 10 }, ...article })),
    save: vi.fn(async (_: TypoRecordBody) => 501),
    exchange: vi.fn(async () => {}),
  }
  const [paid, askBalance] = [vi.fn(), vi.fn()]
  const game = createTypoGame({ api, user: () => user.current, isPartner: () => false, balance: () => balance, paid, askBalance })
  game.load({ level_id: '301', grade_id: '3' })
  await game.show()
  // Indents and blanks shift the cells, so a place in the article isn't its index in the grid.
  const at = (index: number) => game.cells.value.findIndex(({ globalIndex }) => globalIndex === index)
  return { game, state: game.state, api, paid, askBalance, user, tap: (index: number) => game.tap(at(index)), cell: (index: number) => game.cells.value[at(index)]! }
}

test('the hunt ends when every typo that stands in the text is found, one on a comma, too', async () => {
  const { game, state, api, tap, cell } = await open()
  tap(0)
  expect([state.phase, cell(0).isFound, game.total.value]).toEqual(['ready', false, 2])
  await pass(4000)
  // Three seconds of countdown and one of play have passed. The first wrong tap costs ten more,
  // the second meets a cell that still shakes, and grid cell 0 is only indent: 240 - 1 - 10 = 229.
  tap(1)
  tap(1)
  game.tap(0)
  expect([state.errors, state.left, game.warning.value, state.floats.length]).toEqual([1, 229, true, 1])
  await pass(1000)
  expect([game.warning.value, state.floats.length]).toEqual([false, 0])
  tap(2)
  tap(0)
  await pass(0)
  // Two seconds played plus ten for the error make 12. Found typos are listed in the order of the
  // taps, by their place in `typo_chars`.
  expect(api.save.mock.calls[0]![0]).toEqual({ level_id: 301, article_id: 9, duration: 12, found_indexes: [1, 0], error_count: 1 })
  expect(navigate).toHaveBeenCalledWith('redirectTo', { url: '/pkgLiteracy/pages/typoReport/index', params: { record_id: 501, book_id: '', grade_id: '3', term: '' } })
})

test('the time runs out by the clock and by wrong taps, but not while the page is hidden', async () => {
  const { game, state, api, tap } = await open({ limit_duration: '15' })
  await pass(5000)
  game.hide()
  await pass(60_000)
  void game.show()
  expect([state.phase, state.left]).toEqual(['playing', 13])
  tap(1)
  await pass(2000)
  expect(state.phase).toBe('playing')
  // 13 - 10 - 2 leaves one second, which this second error uses up. The duration counts penalties
  // in full, 4 + 2 * 10 = 24, so it may exceed the limit of 15.
  tap(3)
  await pass(0)
  expect([state.phase, api.save.mock.calls[0]![0].duration]).toEqual(['finished', 24])
})

test('a report that doesn\'t open is tried again without another record', async () => {
  const { game, api, tap } = await open()
  await pass(3000)
  vi.mocked(navigate).mockResolvedValueOnce({ status: 'failed', url: '' })
  tap(0)
  tap(2)
  await pass(0)
  expect([game.delivery.failed, dialogs.toast?.title]).toEqual([true, '报告打开失败，请重试'])
  await game.submitAgain()
  // The id from the first save is kept, so the repeat only navigates.
  expect([api.save.mock.calls.length, vi.mocked(navigate).mock.calls.length]).toEqual([1, 2])
})

test('a hint marks the next typo and explains it, and the pupil still has to tap it', async () => {
  const { game, state, paid, tap, cell } = await open()
  await pass(3000)
  game.hint()
  await game.confirmHint()
  game.close()
  // `close` does nothing while `hintBusy` is set, so the explanation that is still due 500 ms
  // later can't be lost.
  expect([cell(0).isHinted, state.hintBusy, state.modal, paid.mock.calls]).toEqual([true, true, '', [[10]]])
  game.hide()
  void game.show()
  await pass(500)
  expect([state.modal, state.analysis?.explanation, state.found]).toEqual(['analysis', '因为', []])
  game.close()
  tap(0)
  expect(state.found).toEqual([0])
})

// Columns: balance, the service's error, the modal and toast that follow, and how often the
// service was asked. Only a known balance that is too low stops the purchase beforehand.
test.each([
  ['too few points', 5, null, 'lack', undefined, 0],
  ['points that the server misses', null, new ApiError('mirel不足', 400), 'lack', undefined, 1],
  ['a lost connection', null, { errMsg: 'request:fail' }, '', '网络不太好，请稍后再试', 1],
  ['another refusal', 50, new ApiError('这件商品已经下架了', 404), '', '这件商品已经下架了', 1],
])('a hint with %s', async (_, balance, error, modal, toast, asked) => {
  const { game, state, api, paid, cell } = await open({ balance })
  await pass(3000)
  if (error) api.exchange.mockRejectedValueOnce(error)
  game.hint()
  await game.confirmHint()
  expect([state.modal, dialogs.toast?.title, api.exchange.mock.calls.length]).toEqual([modal, toast, asked])
  expect([state.hintBusy, cell(0).isHinted, paid.mock.calls.length]).toEqual([false, false, 0])
})

test('a hint that may have been paid for already is had however little is left, and not taken off twice', async () => {
  const { game, api, paid, askBalance } = await open({ balance: 5, mirel_goods: { id: 102, user_point_num: 10 } })
  await pass(3000)
  // Leaves an exchange for the same pupil and goods without an answer. The game then skips its own
  // balance check, and asks for the balance instead of subtracting the price again. Goods 102 keep
  // this apart from the 101 of other tests.
  await payOnce(exchangeOf(5, 102), () => Promise.reject(new TypeError('request:fail'))).catch(() => {})
  game.hint()
  await game.confirmHint()
  expect([api.exchange, paid, askBalance].map(({ mock }) => mock.calls.length)).toEqual([1, 0, 1])
})

test('whoever has paid for a hint or found a typo has something to lose until the hunt is over, and a question about it takes no time', async () => {
  const { game, state, tap } = await open()
  await pass(3000)
  tap(1)
  expect(game.hasFinds.value).toBe(false)
  game.hint()
  await game.confirmHint()
  expect(game.hasFinds.value).toBe(true)
  game.hold(true)
  await pass(60_000)
  // The wrong tap took ten seconds from 240. Held, the clock also keeps back the explanation,
  // which comes after the release.
  expect([state.left, state.modal]).toEqual([230, ''])
  game.hold(false)
  await pass(1000)
  expect([state.left, state.modal]).toEqual([229, 'analysis'])
  tap(0)
  expect(game.hasFinds.value).toBe(true)
  tap(2)
  expect(game.hasFinds.value).toBe(false)
})

test('a game in which a hint finds the session ended goes on after the login', async () => {
  const { game, state, api, user } = await open()
  const pupil = user.current
  await pass(3000)
  api.exchange.mockImplementationOnce(async () => {
    // The user is gone before the refusal arrives, as when a session ends during the request. The
    // purchase must still let go of `hintBusy`, or no further hint could be asked for.
    user.current = null as never
    throw new ApiError('请先登录', 401)
  })
  game.hint()
  await game.confirmHint()
  game.hide()
  user.current = pupil
  await game.show()
  game.hint()
  expect([game.outlivesSession, state.phase, state.modal, state.hintBusy]).toEqual([true, 'playing', 'confirm', false])
})

test('a hint that is paid for when the game is gone still costs', async () => {
  const { game, api, paid } = await open()
  await pass(3000)
  let sell = () => {}
  api.exchange.mockImplementationOnce(() => new Promise((resolve) => { sell = resolve }))
  game.hint()
  void game.confirmHint()
  game.dispose()
  // The payment succeeds only after `dispose`. The same pupil is still signed in, so the price is
  // taken off although no hint is shown.
  sell()
  await pass(0)
  expect(paid).toHaveBeenCalledWith(10)
})

test('a level that can\'t be loaded leads back, unless it is asked for again', async () => {
  const { game, state, api } = await open({ detail: [] })
  expect([state.phase, dialogs.toast?.title]).toEqual(['error', '加载失败'])
  game.hide()
  await game.show()
  await pass(1500)
  // Showing a failed level loads it again. Both loads fail, but the way back planned by the first
  // doesn't outlast `hide`, so `goBack` runs once.
  expect([api.article.mock.calls.length, vi.mocked(goBack).mock.calls.length]).toEqual([2, 1])
})
