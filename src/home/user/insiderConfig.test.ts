/*
 * Checks that the list is requested sparingly, that wrong answers are not kept, and who counts as
 * one of those it names. The loader gets a store in memory, a fetcher that hands out prepared
 * answers in order, and a fixed random number, so the time of keeping can be foretold.
 */
import { expect, test, vi } from 'vitest'
import { InsiderConfigLoader, isInsider } from './insiderConfig'
import type { InsiderConfig } from './answers'

/**
 * One value is text and one a number, as the type allows both.
 */
const config: InsiderConfig = { insider_unionid_list: [{ value: 'friend' }, { value: 17 }] }
const DAY = 24 * 60 * 60 * 1000

function createLoader(...answers: { statusCode: number, data: unknown }[]) {
  const kept = new Map<string, unknown>()
  const store = {
    getCache: vi.fn((key: string) => kept.get(key) ?? null),
    setCache: vi.fn((key: string, value: unknown) => void kept.set(key, value)),
    remove: (key: string) => void kept.delete(key),
  }
  // A request beyond the prepared answers gets undefined, which makes the load fail instead of
  // passing unnoticed.
  const get = vi.fn(async () => answers.shift()!)
  return { loader: new InsiderConfigLoader(store as never, { get }, () => 0.25), store, get }
}

test('the list is fetched once for everybody and kept on the device', async () => {
  const { loader, store, get } = createLoader({ statusCode: 200, data: config }, { statusCode: 200, data: config })
  // The second load starts before the first has its answer, and has to share that request.
  expect(await Promise.all([loader.load(), loader.load()])).toEqual([config, config])
  expect(await loader.load()).toEqual(config)
  expect(get).toHaveBeenCalledOnce()
  // 14 days times 0.5 + 0.25 makes 10.5 days.
  expect(store.setCache).toHaveBeenCalledExactlyOnceWith('json_user_config_v2', config, 10.5 * DAY)
  // Forcing drops the kept list first, so the second prepared answer is used.
  await loader.load(true)
  expect(get).toHaveBeenCalledTimes(2)
})

test.each([
  ['a refusal', { statusCode: 503, data: '' }, '远程配置请求失败: HTTP 503'],
  ['the page of a captive portal', { statusCode: 200, data: '<html>' }, '远程配置格式错误'],
])('%s is not kept, and the next load asks again', async (_, answer, message) => {
  const { loader, store } = createLoader(answer, { statusCode: 200, data: config })
  await expect(loader.load()).rejects.toThrow(message)
  expect(store.setCache).not.toHaveBeenCalled()
  expect(await loader.load()).toEqual(config)
})

// '17' matches the number 17 of the list. A missing or empty id matches nobody.
test.each([['friend', true], ['17', true], ['stranger', false], ['', false], [undefined, false]])('"%s" is one of our own: %s', (unionid, expected) => {
  expect(isInsider(config, unionid)).toBe(expected)
})
