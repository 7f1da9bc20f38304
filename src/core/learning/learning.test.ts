/*
 * Checks chapter loading, star parsing and the caching of the follow state with a mocked client
 * and a real StorageService. Fake time starts at 0 before each test, so the times set later are
 * also the ages of what was stored first. The number of client calls tells whether an answer came
 * from storage or from a request.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { StorageService } from '../storage/service'
import { LearningService } from './service'
import { querySubscription } from './subscription'

const HOUR = 3_600_000
const book = { book_id: 12, book_name: '三年级上册', version_name: '通用版', learn_num: 3, stage_id: 1, pv_book_id: 12, audio_num: 2, chapter: [{ name: '山行' }] }
const client = { request: vi.fn() }
let storage: StorageService
let learning: LearningService

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: 0 })
  client.request.mockReset().mockResolvedValue({ data: book })
  storage = new StorageService()
  learning = new LearningService(client, storage)
})

const requests = () => client.request.mock.calls.length

test('everybody who wants a book shares one request, and its chapters last an hour', async () => {
  const [first, second] = await Promise.all([learning.book(12), learning.book('12')])
  // Emptying one caller's list must not reach the other caller's result or the stored chapters.
  first.chapter.length = 0
  expect(second).toEqual(book)
  // An age of exactly one hour still counts as recent; the extra millisecond further down brings
  // the second request.
  vi.setSystemTime(HOUR)
  expect(await learning.book(12)).toEqual(book)
  expect(requests()).toBe(1)
  expect(storage.getCacheEntry('book_summary_v1:12')).toEqual({
    value: { book_name: '三年级上册', version_name: '通用版', learn_num: 3, stage_id: 1, pv_book_id: 12 },
    expireTime: storage.getCacheEntry('book_v2:12')!.expireTime,
  })
  vi.setSystemTime(HOUR + 1)
  await learning.book(12)
  expect(requests()).toBe(2)
})

// 'abc' becomes NaN, which is no integer, so like the others it is refused before a request is
// made.
test.each([0, -3, 1.5, 'abc'])('%s is no book', async (id) => {
  await expect(learning.book(id)).rejects.toThrow('无效的教材id')
  expect(requests()).toBe(0)
})

test('an answer without chapters is refused and asked for again', async () => {
  client.request.mockResolvedValueOnce({ data: '{"book_id":12}' })
  await expect(learning.book(12)).rejects.toThrow('教材加载失败')
  // The stored value has no chapter array either, so it must be passed over although it hasn't
  // expired.
  storage.setCache('book_v2:12', { book_id: 12 }, HOUR)
  expect(await learning.book(12)).toEqual(book)
})

test('chapters and follow state that arrived count even if the device is full', async () => {
  vi.spyOn(storage, 'setCache').mockImplementation(() => { throw new Error('quota') })
  expect(await learning.book(12)).toEqual(book)
  client.request.mockResolvedValue({ data: { is_subscribe: 1 } })
  expect(await querySubscription(client, storage, 'u')).toBe(true)
})

test('the stars that are lit', async () => {
  // Each article gets all three flags: 'read' isn't named for article 5 and comes out as false.
  client.request.mockResolvedValueOnce({ data: { light_ups: { 5: ['listen', 'recite'] }, latest: { article_id: 5 } } })
  expect(await learning.learning(7, 12)).toEqual({ stars: { 5: { listen: true, read: false, recite: true } }, latestArticleId: 5 })
  client.request.mockResolvedValueOnce({ data: {} })
  expect(await learning.learning(7, 12)).toEqual({ stars: {}, latestArticleId: null })
})

test.each([
  [1, 30, 60],
  [0, 1, 5],
])('a follow state of %i is asked for again after %i to %i minutes', async (is_subscribe, earliest, latest) => {
  client.request.mockResolvedValue({ data: { is_subscribe } })
  const ask = async (minutes: number) => {
    vi.setSystemTime(minutes * 60_000)
    await querySubscription(client, storage, 'u')
    return requests()
  }
  // Math.random() stays below 1, so a positive answer lasts from 30 to just under 60 minutes and a
  // negative one from 1 to just under 5. The earliest time therefore always finds it stored, the
  // latest never.
  expect([await ask(0), await ask(earliest), await ask(latest)]).toEqual([1, 1, 2])
})

test('nobody follows without an id, and an empty answer is not kept', async () => {
  expect(await querySubscription(client, storage, '')).toBe(false)
  expect(requests()).toBe(0)
  client.request.mockResolvedValue({ data: null })
  // A null answer returns before anything is stored, so both calls reach the client.
  await querySubscription(client, storage, 'u')
  await querySubscription(client, storage, 'u')
  expect(requests()).toBe(2)
})
