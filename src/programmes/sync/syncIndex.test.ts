/*
 * Checks how the index of texts beside the textbook picks its book and unit, what it asks for
 * again on return, and what it keeps when a request fails. Most cases go through openIndex, which
 * runs load and then show on an index with a fake service and a Map as its store. The last case
 * tests the unit service by itself, with a fake file and cache.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { BookChapters } from '@/core/learning/chapterItem'
import { chooseSyncBook, createSyncIndex } from './syncIndex'
import { createSyncUnitService, normalizeSyncStages } from './syncUnits'

const toasts = vi.hoisted(() => [] as string[])
vi.mock('@/platform/dialogs', async original => ({ ...await original<object>(), showToast: ({ title }: { title: string }) => toasts.push(title) }))
beforeEach(() => void (toasts.length = 0))

/**
 * Raw books on purpose: ids as strings, names under different fields, and a stage without books,
 * so that choosing is tested on normalized data.
 */
const stages = normalizeSyncStages([
  { stage_id: '1', stage: '小学', books: [{ id: '11', name: '一上', grade_id: 1, term_id: '1' }, { book_id: 32, book: '三下', grade_id: 3, term: 2 }] },
  { stage_id: 2, stage: '初中' },
])

// Grade 3 with term 1 falls back to book 11, because the only book of grade 3 has term 2. An empty
// term counts as none, so the grade alone finds book 32.
test.each([
  [{}, 11], [{ book_id: '32' }, 32], [{ book_id: '99' }, 11], [{ grade_id: '3', term: '2' }, 32],
  [{ grade_id: '3' }, 32], [{ grade_id: '3', term: '' }, 32], [{ grade_id: '3', term: '1' }, 11], [{ grade_id: '', term: '' }, 11],
])('%j opens book %i', (query, id) => {
  expect(chooseSyncBook(stages, query as Record<string, string>)?.book_id).toBe(id)
})

async function openIndex(query: Record<string, string> = {}) {
  const kept = new Map<string, unknown>()
  // Unit 2 has no children, which makes it the one that can't be chosen.
  const units = [0, 1, 2].map(index => ({ id: 100 + index, name: `${index}`, children: index === 2 ? [] : [{ id: index }] }))
  const service = {
    stages: vi.fn(async () => stages),
    book: vi.fn(async (id: number): Promise<BookChapters> => ({ book_id: id, chapter: units })),
    learning: vi.fn(async () => ({ 1: ['read'], 2: ['listen'] })),
  }
  const index = createSyncIndex({ user: () => ({ userid: 7 }), service, store: { getCache: key => kept.get(key) as never ?? null, setMark: (key, value) => void kept.set(key, value) } })
  index.load(query)
  await index.show()
  return { index, service }
}

test('the unit of the address serves one book, a chosen unit the next opening of its book', async () => {
  const { index } = await openIndex({ book_id: '32', unit_index: '1' })
  expect([index.state.unit, index.count, index.isRead(1), index.isRead(2)]).toEqual([1, 2, true, false])
  index.chooseUnit(2)
  expect([index.state.unit, toasts]).toEqual([1, ['内容即将上线～']])
  index.chooseUnit(1)
  const [one, other] = stages[0]!.books
  await index.select(one!)
  expect(index.state.unit).toBe(0)
  // Book 32 opens at unit 1 because chooseUnit(1) stored it. Book 11 opened at 0, as the stored
  // unit belongs to another book.
  await index.select(other!)
  expect(index.state.unit).toBe(1)
  // There are three units, so index 9 falls back to 0.
  expect((await openIndex({ unit_index: '9' })).index.state.unit).toBe(0)
})

test('coming back asks only for the marks', async () => {
  const { index, service } = await openIndex()
  index.hide()
  await index.show()
  expect([service.stages, service.book, service.learning].map(call => call.mock.calls.length)).toEqual([1, 1, 2])
})

test('a book that doesn\'t come leaves the one before it with its marks, and a first one can be tried again', async () => {
  const { index, service } = await openIndex()
  service.book.mockRejectedValueOnce(new Error('教材加载失败'))
  await index.select(stages[0]!.books[1]!)
  expect(index.state).toMatchObject({ selected: { book_id: 11 }, failure: '教材加载失败', loading: false })
  expect(index.count).toBe(2)
})

test('only a list of books is kept, and nothing else that was kept counts', async () => {
  const setCache = vi.fn()
  const fetchFile = vi.fn(async (): Promise<unknown> => '<html>')
  // The cache holds a page of HTML as well, so neither source offers a list and the call must
  // fail.
  const service = createSyncUnitService({ client: {} as never, store: { getCache: () => '<html>', setCache } as never, fetchFile })
  await expect(service.stages()).rejects.toThrow('书单格式错误')
  expect(setCache).not.toHaveBeenCalled()
  fetchFile.mockResolvedValue([])
  expect(await service.stages()).toEqual([])
  expect(setCache).toHaveBeenCalledWith('sync_unit_books_v2', [], expect.any(Number))
})
