/*
 * Checks how adverts are fetched, how often they may be shown and what a tap on them opens. Time
 * and chance are in the tests' hands: the storage reads its clock from now, which pass moves on,
 * and the service takes a fixed number for random. A new service on the same storage stands for a
 * restart of the app.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ExternalOpener } from '../external/opener'
import { RouterAdapter } from '../router/router'
import { StorageService } from '../storage/service'
import { type AdvertAudience, type AdvertItem, AdvertService } from './service'
import { openAdTarget, openBookBanner } from './targets'

const advert = (id: number, frequency?: AdvertItem['frequency']): AdvertItem => ({ id, frequency, image_url: '', width: 690, height: 160, nav_type: 'navigate' })
const pupil: AdvertAudience = { user: { userid: 7, unionid: 'u' }, platform: 'windows', outm: 'a%20b' }

let now: number
let audience: AdvertAudience
let storage: StorageService
const request = vi.fn()
/**
 * With 0 an answer is remembered for 30 minutes, the shortest time, and selectPopup takes the
 * first candidate.
 */
const createService = (random = 0) => new AdvertService({ request }, () => audience, storage, () => random)
const pass = (minutes: number) => { now += minutes * 60_000 }
const ids = (items: AdvertItem[]) => items.map(item => item.id)

beforeEach(() => {
  localStorage.clear()
  now = 1_000_000
  audience = pupil
  storage = new StorageService(undefined, () => now)
  request.mockReset().mockResolvedValue({ data: [advert(1)] })
})

test('equal placements share one request, which is remembered for the same audience for a while', async () => {
  const service = createService()
  await Promise.all([service.load('AD_USER'), service.load('AD_USER')])
  // This service has loaded nothing itself and finds the answer in the storage.
  await createService().load('AD_USER')
  // 'windows' is not among the platforms the service names, so it sends an empty text.
  expect(request.mock.calls).toEqual([['/api/product/advert/get', { code: 'AD_USER', userid: 7, unionid: 'u', is_teacher: 0, outm: 'a%20b', adfn: '', device_platform: '' }]])
  // The key contains the whole request, so another channel means a second request. The third comes
  // after 31 minutes, when the first answer has run out.
  audience = { ...pupil, channel: '晨光书店' }
  await service.load('AD_USER')
  audience = pupil
  pass(31)
  await service.load('AD_USER')
  expect(request).toHaveBeenCalledTimes(3)
})

test('a refused request is not remembered, and without a user nothing is asked', async () => {
  request.mockRejectedValueOnce(new Error('offline'))
  await expect(createService().load('AD_USER')).rejects.toThrow('offline')
  // An answer without data counts as no adverts.
  request.mockResolvedValueOnce({ data: null })
  expect(await createService().load('AD_USER')).toEqual([])
  audience = { user: null }
  await expect(createService().load('AD_USER')).rejects.toThrow('用户信息未就绪')
})

test('an advert that was shown anywhere is not shown again before its time, not even after a restart', () => {
  // frequency is in seconds, as a number or a text. A missing one or 'often' counts as 0, which
  // means no limit.
  const offered = [advert(1, 3600), advert(2), advert(3, '60'), advert(4, 'often'), advert(5, -1)]
  expect(ids(createService().filterByFrequency(offered))).toEqual([1, 2, 3, 4, 5])
  expect(ids(createService().filterByFrequency(offered))).toEqual([2, 4, 5])
  // Advert 1 is still held back. A negative frequency passes filterByFrequency but is never picked
  // as a popup.
  expect(createService().selectPopup([advert(1, 3600), advert(5, -1)])).toBeNull()
  pass(2)
  // After two minutes the 60 seconds of advert 3 are over, the hour of advert 1 is not.
  expect(ids(createService().filterByFrequency(offered))).toEqual([2, 3, 4, 5])
  pass(60)
  // Adverts 1 to 4 are candidates; 0.99 * 4 is rounded down to 3, the index of advert 4.
  expect(createService(0.99).selectPopup(offered)?.id).toBe(4)
  expect(createService().selectPopup(offered)?.id).toBe(1)
  // The pick just before has marked advert 1 as shown for another hour.
  expect(createService().selectPopup([advert(1, 3600)])).toBeNull()
})

test('a web address is handed over whole, whatever it carries', async () => {
  const open = vi.spyOn(RouterAdapter, 'navigateTo').mockImplementation(({ complete }) => complete?.({ errMsg: 'ok' }))
  await openAdTarget({ nav_type: 'navigate', nav_path: 'https://voxbell.example/a?x=1&ad_id=2' })
  // The address is encoded as a whole, so its own & and = don't split the parameters of the page.
  expect(open.mock.lastCall![0].url).toBe('/pkgCommon/pages/webview/index?pageUrl=https%3A%2F%2Fvoxbell.example%2Fa%3Fx%3D1%26ad_id%3D2')
})

// Grade and stage are appended to the path with & if it already has a query, otherwise with ?. An
// empty path becomes the index page, and without an appid nothing is opened.
test.each([
  [160080, { appid: 'wx1', path: '/pages/lesson?from=ad' }, { appId: 'wx1', path: '/pages/lesson?from=ad&grade_id=50&stage_id=1' }],
  [999, { appid: 'wx1', path: '' }, { appId: 'wx1', path: '/pages/index/index?grade_id=47&stage_id=1' }],
  [160080, { appid: '', path: '/pages/lesson' }, undefined],
])('the advert of the book %i to %j opens %j', async (book, target, request) => {
  const open = vi.spyOn(ExternalOpener, 'openMiniProgram').mockResolvedValue()
  await openBookBanner(book, target)
  expect(open.mock.lastCall?.[0]).toEqual(request)
})
