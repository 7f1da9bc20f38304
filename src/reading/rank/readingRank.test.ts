/*
 * Runs the leaderboard model from createReadingRank against a faked rank call, so that each test
 * decides what is answered and when. The user getter reads the variable userid at every call,
 * which lets a test change the pupil while a request is under way. openRank calls load before
 * show, because show asks for whatever load has put into the state. Navigation is faked too and
 * judged by the addresses it was given.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { goBack, navigate } from '@/core/router/router'
import * as dialogs from '@/platform/dialogs'
import { createReadingRank } from './readingRank'
import { hasCustomAvatar } from './rows'

// Only these two functions are replaced; the other exports of the router stay real for the modules
// that import them.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(), goBack: vi.fn() }))

const rank = vi.fn()
let userid = 7
const board = (nickname: string) => ({ list: [{ record_id: 1, nickname, avatar: '' }], oneself_record: null, chapter_name: '' })

beforeEach(() => {
  userid = 7
  rank.mockReset().mockResolvedValue(board('小满'))
  vi.mocked(navigate).mockReset()
})

async function openRank(query: Record<string, string> = {}) {
  const page = createReadingRank(() => ({ userid }), { rank })
  page.load({ id: '70', article_id: '5', group: 'textbook', from: 'newRead', chapter_name: '静夜思', ...query })
  await page.show()
  return page
}

/** An answer that the test gives when it likes. */
function late() {
  // Holds back just the next rank call; the ones after it get the default answer from beforeEach
  // again.
  let give = (_: unknown) => {}
  rank.mockReturnValueOnce(new Promise((resolve) => { give = resolve }))
  // Waiting for setImmediate lets the promise callbacks behind the answer run before the test
  // looks at the state.
  return async (answer: unknown) => { give(answer); await new Promise(setImmediate) }
}

// '0' and '4' are numbers outside 1 to 3 and 'x' becomes NaN, so all of them fall back to level 3.
// The link says newRead, which is sent as 'textbook'.
test.each([['2', 2], ['', 3], ['0', 3], ['4', 3], ['x', 3]])('the level "%s" of a link opens board %i', async (levelIndex, level) => {
  const { state } = await openRank({ levelIndex })
  expect(state).toMatchObject({ level, chapterName: '静夜思', loaded: true })
  expect(rank).toHaveBeenCalledExactlyOnceWith({ article_id: 5, level, userid: 7, from: 'textbook' })
  expect(state.rows[0]!.avatar).toBe('/static/home/default_user_logo.png')
})

test('only the board that was chosen last is shown', async () => {
  const page = await openRank()
  // Call 1 opened the board, call 2 for level 2 hangs, and call 3 for level 1 brings 朵朵. When 阿禾
  // comes in for level 2, that board is no longer wanted. Choosing level 1 once more sends
  // nothing, so the count stays at 3.
  const giveGold = late()
  page.changeLevel(2)
  expect(page.state).toMatchObject({ rows: [{ nickname: '小满' }], changing: true })
  rank.mockResolvedValueOnce(board('朵朵'))
  page.changeLevel(1)
  await giveGold(board('阿禾'))
  expect(page.state.rows.map(({ nickname }) => nickname)).toEqual(['朵朵'])
  expect(page.state.changing).toBe(false)
  page.changeLevel(1)
  expect(rank).toHaveBeenCalledTimes(3)
})

test('another pupil never sees the own row of the last one', async () => {
  // The request leaves for pupil 7, and its answer with record 2 arrives when 8 is the user, so
  // that own row must be dropped. After forget, show has to ask again for 8.
  const give = late()
  const opening = openRank()
  userid = 8
  await give({ ...board('小满'), oneself_record: { record_id: 2 } })
  const page = await opening
  expect(page.state.self).toBeNull()
  page.hide()
  page.forget()
  await page.show()
  expect(rank).toHaveBeenLastCalledWith(expect.objectContaining({ userid: 8 }))
  expect(page.state.loaded).toBe(true)
})

test('rows of the board before don\'t stand for one that can\'t be loaded', async () => {
  const page = await openRank()
  rank.mockRejectedValueOnce(new Error('网络异常'))
  page.changeLevel(1)
  await new Promise(setImmediate)
  expect(page.state).toMatchObject({ rows: [], failure: '网络异常', changing: false })
})

test('rows stay when refreshing them fails', async () => {
  const toast = vi.spyOn(dialogs, 'showToast')
  const page = await openRank()
  rank.mockRejectedValueOnce(new Error('网络异常'))
  // Refreshing the same board leaves changing false, unlike a change of level, so the old rows are
  // still right and the error becomes a toast.
  await page.show()
  expect(page.state.rows).toHaveLength(1)
  expect(toast).toHaveBeenCalledWith({ title: '网络异常' })
})

test.each([
  ['textbook', 'newRead', '/pkgReading/pages/scoreShare/index', '/pkgReading/pages/newRead/index'],
  ['material', 'sync_reading', '/pkgLiteracy/pages/scoreShare/index', '/pkgLiteracy/pages/reading/index'],
  ['sync', 'sync_reading', '/pkgSyncRead/pages/scoreShare/index', '/pkgSyncRead/pages/reading/index'],
])('from a text of the group %s (%s) lead the report and the challenge of its own', async (group, from, report, practice) => {
  const page = await openRank({ group, from })
  // Without a row there is no record to open, so this call must add no address to the two
  // expected.
  page.open(undefined)
  page.open({ record_id: 9 })
  page.challenge()
  expect(vi.mocked(navigate).mock.calls.map(([, { url }]) => url)).toEqual([report, practice])
})

test('the challenge opens before anybody is known', () => {
  const page = createReadingRank(() => null, { rank })
  page.load({ id: '70', article_id: '5' })
  // prepare makes the session visible without asking for a ranking, and that is all challenge
  // needs.
  page.prepare()
  page.challenge()
  expect(vi.mocked(navigate)).toHaveBeenCalledOnce()
})

test('a link without a text leads back, unless the page was left before', async () => {
  vi.useFakeTimers()
  const page = createReadingRank(() => ({ userid }), { rank })
  page.load({ article_id: 'x' })
  // Hiding calls off the pending return. The second load is not hidden, so its timer runs and
  // goBack is called once.
  page.hide()
  vi.runAllTimers()
  expect(goBack).not.toHaveBeenCalled()
  page.load({ article_id: 'x' })
  vi.runAllTimers()
  expect(goBack).toHaveBeenCalledOnce()
  vi.useRealTimers()
})

test('a picture that nobody chose doesn\'t count', () => {
  const pictures = ['', '/static/home/default_user_logo.png', 'https://cos.example/default_user_logo.png', 'https://faces.example/1.png']
  expect(pictures.map(picture => hasCustomAvatar(picture))).toEqual([false, false, false, true])
})
