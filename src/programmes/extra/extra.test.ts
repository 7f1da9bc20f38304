/*
 * Checks how the book list is cached and how the page of one book filters its texts, moves through
 * them and recovers from a failed request. Storage, file, server and router are passed in as
 * mocks, while toasts are caught by mocking the dialogs module. openBook goes through a visit in
 * the order a page needs, load before show, and opened() then tells which address was asked for
 * last.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { navigate } from '@/core/router/router'
import { createExtraBook } from './extraBook'
import { createExtraBooksLoader } from './extraBooks'

/**
 * vi.mock is lifted above the imports, so the array its factory refers to has to be made just as
 * early.
 */
const toasts = vi.hoisted(() => [] as string[])
vi.mock('@/platform/dialogs', async original => ({ ...await original<object>(), showToast: ({ title }: { title: string }) => toasts.push(title) }))
// Emptied in place, because the mocked showToast pushes into this same array.
beforeEach(() => void (toasts.length = 0))

const HOUR = 3_600_000

test('the list of books is fetched once for all and kept for four to eight hours', async () => {
  const kept: number[] = []
  const store = { getCache: () => null, setCache: (key: string, _value: unknown, duration: number) => void (key === 'extraBooks:list' && kept.push(duration)) }
  const list = { must_read: [], classical: [] }
  const fetchFile = vi.fn(async (): Promise<unknown> => list)
  // Both ends of the random range: floor(5 × 0 + 4) is 4 and floor(5 × 0.999 + 4) is 8.
  for (const random of [0, 0.999]) {
    const loader = createExtraBooksLoader({ store, fetchFile, random: () => random })
    // The two calls run at the same time and share one fetch, so two loaders make two fetches, not
    // four.
    expect(await Promise.all([loader.load(), loader.load()])).toEqual([list, list])
  }
  expect(fetchFile).toHaveBeenCalledTimes(2)
  expect(kept).toEqual([4 * HOUR, 8 * HOUR])

  // Without `classical` the list is refused before it is stored, which is why `kept` doesn't grow.
  fetchFile.mockResolvedValue({ must_read: [] })
  await expect(createExtraBooksLoader({ store, fetchFile }).load()).rejects.toThrow('课外阅读书单无效')
  expect(kept).toHaveLength(2)
})

const star = (kinds: string[]) => ({ listen: kinds.includes('listen'), read: kinds.includes('read'), recite: kinds.includes('recite') })

async function openBook(latestArticleId: number | null) {
  const go = vi.fn(async (..._move: Parameters<typeof navigate>) => ({ status: 'success' }))
  const learning = {
    book: vi.fn(async () => ({ chapter: [{ id: 1, title: '一' }, { id: 2, aid: 20, title: '二' }, { id: 3, title: '三' }], book_name: '书', audio_num: 3 })),
    learning: vi.fn(async () => ({ stars: { 20: star(['read']), 2: star(['recite']) }, latestArticleId })),
  }
  const book = createExtraBook({ user: () => ({ userid: 7 }), learning, go: go as unknown as typeof navigate })
  book.load({ book_id: '5', vacation_plan: 'extra-read:1:0' })
  await book.show()
  return { book, learning, opened: () => go.mock.lastCall?.[1].params }
}

test('a filter hides texts, yet the next one is that of the whole book', async () => {
  const { book, opened } = await openBook(20)
  expect(book.last?.title).toBe('二')
  // Text 2 has the aid 20, and the stars filed under 20 come before those under 2. So it counts as
  // read and drops out.
  book.state.tab = 1
  expect(book.articles.map(({ id }) => id)).toEqual([1, 3])
  book.next()
  expect(opened()).toEqual({ id: 3, book_id: 5, group: 'extra', vacation_plan: 'extra-read:1:0' })
})

test('a book begins with its first text and ends with its last', async () => {
  const fresh = await openBook(null)
  // With no latest text the first one counts as the last studied, so the next is the second.
  fresh.book.next()
  expect(fresh.opened()).toMatchObject({ id: 2 })
  const read = await openBook(3)
  read.book.next()
  expect(read.opened()).toBeUndefined()
  expect(toasts).toEqual(['已是最后一篇'])
})

test('what arrived stays when the rest fails, and only the rest is asked for again', async () => {
  const { book, learning } = await openBook(3)
  // Only progress fails. The texts came with the first show, so the second doesn't ask for them
  // again.
  learning.learning.mockRejectedValueOnce(new Error('offline'))
  book.hide()
  await book.show()
  expect(toasts).toEqual(['offline'])
  expect(book.state).toMatchObject({ loaded: true, latestId: 3 })
  expect(learning.book).toHaveBeenCalledTimes(1)
})
