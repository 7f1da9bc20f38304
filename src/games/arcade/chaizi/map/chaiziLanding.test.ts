/*
 * Checks how the map of levels is built and how the landing model reacts to loading, leaving,
 * coming back and a change of pupil. The tests drive the model by hand in the order of a page's
 * life: load within create(), then show, taps and hide. Navigation and the level list are mocked,
 * while storage is used for real and emptied of its two keys after each test.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { dialogs } from '@/platform/dialogs'
import type { ChaiziLevelList, ChaiziLevelRow } from '../answers'
import { chaiziLevelCache, LAST_LEVEL, TUTORIAL_DONE } from '../progress'
import { createChaiziLandingModel } from './chaiziLanding'
import { buildChaiziChapters, chaiziChapterName } from './chapters'

// Just navigate is replaced, so the rest of the router module keeps working for the code under
// test.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

/**
 * The word's id is the level's plus 100, so an expectation such as 102 can't be mistaken for a
 * level id.
 */
const level = (id: number, is_done: boolean | number = 0): ChaiziLevelRow => ({ id, is_done, word: { id: id + 100, word: '大' } })

let user: { userid: number } | null
beforeEach(() => {
  user = { userid: 7 }
  vi.mocked(navigate).mockImplementation(async (_, { url }) => ({ status: 'success', url }))
})
afterEach(() => {
  vi.clearAllMocks()
  for (const key of [TUTORIAL_DONE, LAST_LEVEL]) storage.remove(key)
})

/**
 * The model asks for the user through a closure, so a test can change the pupil later by assigning
 * user.
 */
function create(answer: ChaiziLevelList | Error, query = {}) {
  const api = { list: vi.fn(async () => { if (answer instanceof Error) throw answer; return answer }) }
  const landing = createChaiziLandingModel({ api, user: () => user })
  landing.load(query)
  return { landing, api }
}

// The empty chapter takes no number: the third one given becomes 第二章 and, having no id,
// chaizi_chapter_group_2. Levels 1 and 2 are done, so 3 is active and 4 locked. Links run across
// the chapter border, from 2 to 3, and the last level has empty ones.
it('numbers the levels across chapters, leaves empty ones out, and links each level to the next', () => {
  const chapters = buildChaiziChapters([{ id: 4, levels: [level(1, 1), level(2, true)] }, { id: 5, levels: [] }, { levels: [level(3), level(4)] }])
  expect(chapters.map(({ id, name, levelFrom, levelTo, doneCount }) => [id, name, levelFrom, levelTo, doneCount]))
    .toEqual([['chaizi_chapter_4', '第一章', 1, 2, 2], ['chaizi_chapter_group_2', '第二章', 3, 4, 0]])
  const levels = chapters.flatMap(chapter => chapter.levels)
  expect(levels.map(({ status }) => status)).toEqual(['cleared', 'cleared', 'active', 'locked'])
  expect(levels.map(({ nextLevelNum, nextLevelId, nextWordId }) => [nextLevelNum, nextLevelId, nextWordId])).toEqual([[2, 2, 102], [3, 3, 103], [4, 4, 104], ['', '', '']])
  expect([10, 15, 20, 21, 99, 100].map(chaiziChapterName)).toEqual(['第十章', '第十五章', '第二十章', '第二十一章', '第九十九章', '第100章'])
})

// Each row gives the done marks of three levels, the stored last level and the expected number.
// Every level has a chapter with its own id, so one number checks both the open chapter and the
// element. With [1, 0, 0] level 2 is active; a stored level 3 wins only if it belongs to pupil 7.
it.each([
  ['the level to play', [1, 0, 0], undefined, 2],
  ['a level played later than that', [1, 0, 0], { level: 3, userId: '7' }, 3],
  ['no level of another pupil', [1, 0, 0], { level: 3, userId: '8' }, 2],
  ['the last one when all are passed', [1, 1, 1], undefined, 3],
  ['the one played last when all are passed', [1, 1, 1], { level: 2, userId: '7' }, 2],
])('brings %s into view', async (_, done, stored, expected) => {
  if (stored) storage.setRaw(LAST_LEVEL, stored)
  const { landing } = create({ list: done.map((isDone, i) => ({ id: i + 1, levels: [level(i + 1, isDone)] })) }, { show_map: '1' })
  await landing.show()
  // show() doesn't wait for the scroll id, which is first emptied and then set one tick later.
  await nextTick()
  expect(landing.state).toMatchObject({ expanded: `chaizi_chapter_${expected}`, scroll: `chaizi-level-${expected}` })
  expect(chaiziLevelCache.get('7')).toHaveLength(3)
})

it('leaves the chapter open that the pupil looks at when a level arrives late', async () => {
  const levels = (done: number) => ({ list: [0, 1, 2].map(i => ({ id: i, levels: [level(i + 1, i < done)] })) })
  const { landing, api } = create(levels(0), { show_map: '1' })
  await landing.show()
  landing.toggle('chaizi_chapter_2')
  // With level 1 done, level 2 becomes the target. The view would move to its chapter, but the
  // toggle before has put it on hold.
  api.list.mockResolvedValue(levels(1))
  await landing.show()
  expect(landing.state.expanded).toBe('chaizi_chapter_2')
  // Leaving the page ends the hold, so the next new target may choose the chapter again.
  landing.hide()
  api.list.mockResolvedValue(levels(2))
  await landing.show()
  expect(landing.state.expanded).toBe(landing.chapters.value[2]!.id)
})

it('takes a newcomer to the tutorial, and everybody else to the map', async () => {
  const { landing } = create({ list: [{ levels: [level(1)] }], tutorial: { id: 9 } })
  await landing.show()
  await landing.start()
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgGame/pages/chaiziGame/index', params: { word_id: 9, tutorial: 1 } })
  expect(landing.state.started).toBe(false)

  // Coming back with the tutorial marked as done opens the map without another tap, because the
  // launch before had succeeded.
  landing.hide()
  storage.setRaw(TUTORIAL_DONE, '1')
  await landing.show()
  expect(landing.state.started).toBe(true)
})

it('says why the game doesn\'t start, and starts with the next tap', async () => {
  const { landing, api } = create({ list: [{ levels: [level(1)] }] })
  // Two failures are needed: show() uses up the first, and start() loads again and meets the
  // second. The next tap gets the normal answer.
  api.list.mockRejectedValueOnce(new Error('x')).mockRejectedValueOnce(new Error('x'))
  await landing.show()
  await landing.start()
  expect(landing.state).toMatchObject({ started: false, loading: false, failure: '关卡加载失败，请重试' })
  await landing.start()
  expect(landing.state).toMatchObject({ started: true, failure: '' })
})

it('opens a level with the one that follows it, but no locked or broken one', async () => {
  // The third level is done and so not locked, but has no word; it gets past the first check and
  // stops at the second.
  const { landing } = create({ list: [{ levels: [level(1), level(2), { id: 3, is_done: 1 }] }] })
  await landing.show()
  const [first, second, third] = landing.chapters.value[0]!.levels
  landing.open(second!)
  expect(dialogs.toast?.title).toBe('请先通过上一关解锁')
  landing.open(third!)
  expect(dialogs.toast?.title).toBe('关卡数据不完整')
  expect(navigate).not.toHaveBeenCalled()
  landing.open(first!)
  expect(vi.mocked(navigate).mock.lastCall?.[1].params).toEqual({ level: 1, level_id: 1, word_id: 101, next_level: 2, next_level_id: 2, next_word_id: 102 })
})

it('applies no levels of a pupil who has left', async () => {
  const { landing, api } = create({ list: [{ levels: [level(1)] }] })
  // Not awaited, so that the pupil changes while the list is still on its way.
  const showing = landing.show()
  landing.hide()
  user = { userid: 8 }
  landing.forget()
  await showing
  expect(landing.chapters.value).toEqual([])
  await landing.show()
  expect([landing.chapters.value.length, api.list.mock.calls.length]).toEqual([1, 2])
})
