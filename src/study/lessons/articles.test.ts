/*
 * Runs ArticleService and CatalogCache over a StorageService on localStorage, with the client and
 * the outbox mocked. Before each test the device's storage is emptied, the clock set to 0 and the
 * objects built anew, so no kept lesson passes from one test to the next. The tests then change
 * the client's answer or the time and check what comes back and what was asked.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { StorageService } from '@/core/storage/service'
import { ArticleService } from './articleService'
import { CatalogCache } from './catalogCache'

const HOUR = 3_600_000
const poem = { id: 5, title: '静夜思', full_text: ['床前明月光，'] }
const client = { request: vi.fn() }
const outbox = { leave: vi.fn(async (_path: string, _body: object) => undefined) }
let storage: StorageService
let catalogs: CatalogCache
let articles: ArticleService

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers({ now: 0 })
  // The lesson comes as JSON text, so it must pass through the decoding of the payload before its
  // list is checked.
  client.request.mockReset().mockResolvedValue({ data: JSON.stringify({ catalogs: [{ type: 'new_words' }, { type: 'articles', data: poem }] }) })
  storage = new StorageService()
  catalogs = new CatalogCache(client, storage)
  articles = new ArticleService(client, catalogs, outbox)
})

/**
 * Drops the common beginning: "/api/product/yw/article/catalog/get" becomes "article/catalog/get".
 */
const paths = () => client.request.mock.calls.map(([path]) => path.split('/').slice(4).join('/'))

test('a lesson is asked for once in three hours, and never mixed up with a text of the same number', async () => {
  await Promise.all([catalogs.chapter(5), catalogs.chapter(5), catalogs.article(5)])
  expect(paths()).toEqual(['article/catalog/get', 'article/catalog/get/v2'])
  // Kept at 0 for three hours, the lesson still serves at exactly that limit; one millisecond
  // later it is requested again.
  vi.setSystemTime(3 * HOUR)
  expect(await articles.article(5, 'textbook')).toEqual(poem)
  expect(paths()).toHaveLength(2)
  vi.setSystemTime(3 * HOUR + 1)
  await catalogs.chapter(5)
  expect(paths()).toHaveLength(3)
})

test('after an update a lesson is asked for anew, and the one from before it is there without a network', async () => {
  const earlier = await catalogs.chapter(5)
  // The key must be the one that chapter(5) builds. The foreign edition fails the cache's check,
  // so the client is asked although the hour isn't over.
  storage.setCache('article/catalog:5', { ...earlier, edition: 'the one before' }, HOUR)
  client.request.mockRejectedValueOnce({ errMsg: 'request:fail' })
  expect(await catalogs.chapter(5)).toEqual(earlier)
  const mended = { ...poem, full_text: ['举头望明月，'] }
  client.request.mockResolvedValue({ data: { catalogs: [{ type: 'articles', data: mended }] } })
  expect(await articles.article(5, 'textbook')).toEqual(mended)
})

test('an answer without its list is refused and asked for again', async () => {
  // The default answer has "catalogs" but no "catalogs_arr", which get() demands.
  await expect(catalogs.get(5)).rejects.toThrow('课文内容加载失败')
  client.request.mockResolvedValue({ data: { catalogs_arr: [] } })
  expect(await catalogs.get(5)).toMatchObject({ catalogs_arr: [] })
})

test('a lesson arrives even if the device is full', async () => {
  vi.spyOn(storage, 'setCache').mockImplementation(() => { throw new Error('quota') })
  expect(await articles.article(5, 'textbook')).toEqual(poem)
})

test('single texts are shared while they are on their way, and asked for again afterwards, but for a device without a network', async () => {
  client.request.mockResolvedValue({ data: poem })
  await Promise.all([articles.article(5, 'extra'), articles.article(5, 'extra')])
  await articles.article(5, 'extra')
  expect(paths()).toEqual(['article/item/get', 'article/item/get'])
  client.request.mockRejectedValue({ errMsg: 'request:fail' })
  expect(await articles.article(5, 'extra')).toEqual(poem)
})

test('links and lessons without a text are told apart', async () => {
  await expect(articles.article(NaN, 'extra')).rejects.toThrow('课文链接无效，请返回重新选择')
  expect(client.request).not.toHaveBeenCalled()
  // The list itself is valid, so the cache accepts it; the service then finds no entry of type
  // "articles" and throws.
  client.request.mockResolvedValue({ data: { catalogs: [{ type: 'new_words', data: {} }] } })
  await expect(articles.article(5, 'textbook')).rejects.toThrow('课文内容加载失败')
})

test.each([
  ['failed', () => Promise.reject(new Error('busy'))],
  ['still waits for a network', () => new Promise<undefined>(() => {})],
])('a listened text counts although its study record %s', (_, answer) => {
  outbox.leave.mockImplementationOnce(answer)
  // Not awaited, as the second answer never settles. Both entries must leave before record() first
  // waits, the study record first, because it takes the answer set for one call.
  void articles.record(poem, 12, { userid: 7, nickname: '小雨' })
  expect(outbox.leave).toHaveBeenLastCalledWith('/api/product/user/statistic', { userid: 7, listen_count: 1 }, { userid: 7 })
})

test('the leaderboard of a text has ten rows, each with a face', async () => {
  client.request.mockResolvedValue({ data: { list: Array.from({ length: 15 }, (_, index) => ({ userid: index, avatar: index ? '' : 'https://face' })) } })
  const rows = await articles.ranks(5)
  expect([rows.length, rows[0]!.avatar, rows[1]!.avatar]).toEqual([10, 'https://face', '/static/home/default_user_logo.png'])
})
