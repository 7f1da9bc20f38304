/*
 * Runs the word list page against a catalogue held in memory and reads from the mocked router
 * where each tap leads. open loads the query and shows the page as one step, so a test starts
 * where loading has ended, well or badly. The calls of the mocks are cleared before each test,
 * since opened lists whatever navigate has recorded.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { dialogs } from '@/platform/dialogs'
import type { CatalogEntry } from '@/study/lessons/catalog'
import { createWordList } from './wordList'

// Only navigate is replaced; the rest of the router stays real.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn(async () => ({ status: 'success', url: '' })) }))
beforeEach(() => vi.clearAllMocks())

const text: CatalogEntry = { type: 'articles', data: { id: 1, title: '静夜思', full_text: [] } }
const words: CatalogEntry = { type: 'new_words', data: { level_one: [] } }
const get = vi.fn(async () => ({ title: '静夜思', book_id: 132948, catalogs_arr: [text, words] }))

async function open(query: Record<string, string>) {
  const page = createWordList({ mayReport: () => true, catalogs: { get } })
  page.load(query)
  await page.show()
  return page
}

/**
 * The name of a page is the last part but one of its address: '/pkgLiteracy/pages/newWord/index'
 * gives 'newWord'.
 */
const opened = () => vi.mocked(navigate).mock.calls.map(([type, { url, params }]) => [type, url.split('/').at(-2), params])

// The second learn comes after hide and must open nothing, hence four calls for five taps.
test('the ways to learn a lesson\'s words', async () => {
  const page = await open({ catalog_id: '600101' })
  expect(page.sections.value).toEqual([words])
  page.learn()
  page.dictation()
  page.word(24605, 1)
  page.word(5, 3, '明月')
  page.hide()
  page.learn()
  expect(opened()).toEqual([
    ['navigateTo', 'newWord', { catalog_id: 600101 }],
    ['navigateTo', 'wordSelect', { catalog_id: 600101, study_type: 'online_write' }],
    ['navigateTo', 'newWord', { catalog_id: 600101, word_id: 24605, level: 1, word_value: '' }],
    ['navigateTo', 'newWord', { catalog_id: 600101, word_id: 5, level: 3, word_value: '明月' }],
  ])
})

test('a card of words from no lesson leads to their dictation', async () => {
  await open({ catalog_id: '0', word_group_id: '12' })
  expect(opened()).toEqual([['redirectTo', 'dictationOnline', { word_group_id: '12' }]])
})

// The rejection holds for one call, so the second show finds the lesson and has to clear the
// failure.
test('without a lesson, or without an answer, it says so', async () => {
  const lost = await open({})
  expect([lost.state.failure, dialogs.toast?.title]).toEqual(['参数错误', '参数错误'])
  get.mockRejectedValueOnce(new Error('课文内容加载失败'))
  const page = await open({ catalog_id: '600101' })
  expect(page.state.failure).toBe('请求失败')
  await page.show()
  expect(page.state).toMatchObject({ failure: '', content: { title: '静夜思' } })
})
