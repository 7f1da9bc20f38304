/*
 * Checks the elimination game's lesson road through its page model, with the chapter, completion
 * and book sources replaced by mocks. Each test opens a page by loading a query and showing it,
 * then reads the state; hiding and showing again stands for a pupil who leaves and returns.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { dialogs } from '@/platform/dialogs'
import { createEliminationChapterCatalog } from './eliminationChapterCatalog'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

// A lesson remembered by one test would move the scroll target of the next, and a toast left over
// would pass for a new one.
beforeEach(() => {
  localStorage.clear()
  vi.mocked(navigate).mockReset()
  dialogs.toast = null
})

const chapters = [{ id: 1, name: '第一单元', children: [{ id: 7, name: '静夜思' }, { id: 8, name: '咏鹅' }] }]

async function open(query: Record<string, string> = { book_id: '12' }) {
  const api = { chapters: vi.fn(async () => ({ word_chapter: chapters })), completed: vi.fn(async () => [] as number[]), shareInfo: async () => ({}) }
  const source = { book: vi.fn(async (id: number) => ({ book_id: id, chapter: [] })) }
  const page = createEliminationChapterCatalog({ user: () => ({ userid: 5 }), api, books: source as never })
  page.load(query)
  await page.show()
  return { page, state: page.state, api }
}

test('who comes back from a game finds the road where it was, with the new mark', async () => {
  const { page, state, api } = await open()
  expect([state.scrollTarget, state.layout]).toEqual(['#bottom-path-section', 1])
  // The list runs backwards: lesson 8, lesson 7, then their chapter.
  const [lesson, , chapter] = page.sections.value[0]!.list
  page.open(chapter!)
  page.open(lesson!)
  // The single call is the lesson's; opening the chapter led nowhere.
  expect(vi.mocked(navigate).mock.calls).toEqual([['navigateTo', { url: '/pkgLiteracy/pages/wordXxl/index', params: { catalog_id: 8, chapter: 0 } }]])
  api.completed.mockResolvedValue([8])
  page.hide()
  await page.show()
  // The new mark shows although the chapters were fetched only once.
  expect([page.sections.value[0]!.list[0]!.complete, state.layout, api.chapters.mock.calls.length]).toEqual([true, 1, 1])
  // A new page has no layout yet, so it goes by the lesson that the first page stored.
  expect((await open()).state.scrollTarget).toBe('#catalog_8')
})

test('a lesson that the book no longer has isn\'t looked for', async () => {
  storage.setCache('xxlword_list_index_12', { catalog_id: 99 }, 1000)
  expect((await open()).state.scrollTarget).toBe('#bottom-path-section')
})

test('a road that didn\'t come can be asked for again', async () => {
  const { state } = await open({})
  // Without a book id the road reports what is lacking, both in the state and as a toast.
  expect([state.failure, dialogs.toast?.title]).toEqual(['缺少课本信息', '缺少课本信息'])
  const { page, state: other, api } = await open()
  expect(other.chapters).toHaveLength(1)
  // With the chapters gone, the next show has to fetch them again.
  other.chapters = null
  // The rejection carries no message, so the page's fallback text appears. It happens once, which
  // lets the following show succeed.
  api.chapters.mockRejectedValueOnce(undefined)
  page.hide()
  await page.show()
  expect([other.failure, other.loading]).toEqual(['请求失败', false])
  page.hide()
  await page.show()
  expect([other.failure, other.chapters]).toEqual(['', chapters])
})
