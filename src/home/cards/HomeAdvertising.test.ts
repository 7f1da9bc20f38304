/*
 * Mounts the home page's advertising popup with stubbed adverts, pictures and analytics, and
 * checks when it appears, where a tap leads and how it can be closed. Most cases go through open,
 * which sets the advert to be answered, mounts with everything permitting the popup and waits for
 * pending promises. What was reported is read back as a list of events, so a double count shows up
 * as well as a missing one.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { advertService } from '@/core/adverts'
import type { AdvertItem } from '@/core/adverts/service'
import type { Textbook } from '@/core/books/textbook'
import { ExternalOpener } from '@/core/external/opener'
import { CustomerGroupResolver } from '@/core/external/studyGroups'
import { backHandlers } from '@/core/page/backHandlers'
import { RouterAdapter } from '@/core/router/router'
import { analytics } from '@/core/services'
import { dialogs } from '@/platform/dialogs'
import * as images from '@/platform/images'
import type { Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import HomeAdvertising from './HomeAdvertising.vue'

const page = { id: 1 } as Page
const book = { book_id: 1, book_name: '二年级上册', stage_id: 1 } as Textbook
const advert = (more: Partial<AdvertItem> = {}): AdvertItem => ({ id: 301, name: '新学期', image_url: '/a.png', width: 560, height: 700, nav_type: 'navigate', nav_path: '/a', ...more })

let load: MockInstance<typeof advertService.load>
let reported: MockInstance<typeof analytics.report>
let fetched: MockInstance<typeof images.loadImage>

beforeEach(() => {
  // Storage, store, dialogs and spies are renewed for each test, so that a popup closed in one
  // cannot influence the next.
  localStorage.clear()
  setActivePinia(createPinia())
  Object.assign(dialogs, { toast: null, queue: [] })
  load = vi.spyOn(advertService, 'load')
  reported = vi.spyOn(analytics, 'report').mockReset()
  // Pictures arrive at once by default, because the popup does not appear before its picture has
  // loaded.
  fetched = vi.spyOn(images, 'loadImage').mockReset().mockResolvedValue(new Image())
})

/**
 * The props given last win, so a test can withhold a single condition, such as the user or the
 * privacy consent. The load spy is reset here, so special answers must be set after this call or
 * the reset removes them.
 */
async function open(item: AdvertItem, props = {}) {
  load.mockReset().mockResolvedValue([item])
  const home = mount(HomeAdvertising, {
    props: { user: { userid: 7 }, ready: true, active: true, isPartner: true, privacyAllowed: true, book, ...props },
    global: { provide: { [pageKey as symbol]: page } },
  })
  await flushPromises()
  return home
}
const isShown = (home: Awaited<ReturnType<typeof open>>) => home.find('img').exists()
const events = () => reported.mock.calls.map(([, params]) => params!.pop_up_event)

test('the popup waits until nothing lies over the page, comes back after an interruption, and stays closed', async () => {
  const home = await open(advert(), { privacyAllowed: false })
  // While consent is missing, the adverts are not even asked for.
  expect(load).not.toHaveBeenCalled()
  // Withdrawing the consent hides the popup and giving it back shows the same one again.
  for (const privacyAllowed of [true, false, true]) {
    await home.setProps({ privacyAllowed })
    await flushPromises()
    expect(isShown(home)).toBe(privacyAllowed)
  }
  await home.get('[aria-label="关闭活动"]').trigger('click')
  await home.setProps({ active: false })
  await home.setProps({ active: true })
  await flushPromises()
  // One load and one 'popup' event, although it was shown twice: the interruption is not counted
  // as a new showing, and leaving and returning does not revive a closed popup.
  expect([isShown(home), load.mock.calls.length, events()]).toEqual([false, 1, ['popup']])
})

test('the popup comes with its picture, and not without it', async () => {
  // Keeps the picture's promise open until the test calls arrive, so the moment between advert and
  // picture can be looked at.
  let arrive = (_: HTMLImageElement) => {}
  fetched.mockImplementationOnce(() => new Promise((resolve) => { arrive = resolve }))
  const home = await open(advert())
  // Before the picture is there, the popup must not take the back gesture either, since the pupil
  // sees nothing to close.
  expect([isShown(home), backHandlers.back(page)]).toEqual([false, false])
  arrive(new Image())
  await flushPromises()
  expect(isShown(home)).toBe(true)
  fetched.mockRejectedValueOnce(new Error('offline'))
  expect(isShown(await open(advert()))).toBe(false)
})

test('an answer for the previous pupil is not shown to the next', async () => {
  let answer = (_: AdvertItem[]) => {}
  const home = await open(advert(), { user: null })
  // The first request, for pupil 7, stays open while the second, for pupil 8, is answered with
  // /b.png. The late answer with /a.png must then not replace it.
  load.mockImplementationOnce(() => new Promise((resolve) => { answer = resolve })).mockResolvedValueOnce([advert({ image_url: '/b.png' })])
  await home.setProps({ user: { userid: 7 } })
  await home.setProps({ user: { userid: 8 } })
  answer([advert()])
  await flushPromises()
  expect(home.get('img').attributes('src')).toBe('/b.png')
})

// The first row already has a query, so the advert's code and id follow with `&`. The redirect
// carries the book's details but no advert code. The last row has no target, since it opens a
// dialog instead of a page.
test.each([
  [advert({ nav_path: '/a?x=1' }), '/a?x=1&ad_code=POP_MAIN&ad_id=301'],
  [advert({ id: 9 }), `/a?ad_code=POP_MAIN&ad_id=9&subject_id=1&stage_id=1&grade_name=${encodeURIComponent('二年级上册')}`],
  [advert({ id: 9, nav_type: 'redirect' }), `/a?subject_id=1&stage_id=1&grade_name=${encodeURIComponent('二年级上册')}`],
  [advert({ nav_type: 'follow_official' }), undefined],
])('a tap on %j opens %s and closes the popup', async (item, target) => {
  // Both ways of navigating are caught and report completion at once, as otherwise the code behind
  // the tap could wait for an end that doesn't come.
  const opened = ['navigateTo', 'redirectTo'].map(way => vi.spyOn(RouterAdapter, way as 'navigateTo').mockReset().mockImplementation(({ complete }) => complete?.({ errMsg: 'ok' })))
  const home = await open(item)
  await home.get('img').trigger('click')
  await flushPromises()
  // The calls of both ways are gathered in one list, so a second navigation would fail the test
  // too.
  expect(opened.flatMap(way => way.mock.calls.map(([{ url }]) => url))).toEqual(target ? [target] : [])
  expect([dialogs.queue[0]?.title, isShown(home), events()]).toEqual([target ? undefined : '关注公众号', false, ['popup', 'click']])
})

test('the way into the study group counts as one tap', async () => {
  vi.spyOn(CustomerGroupResolver, 'query').mockResolvedValue('https://elsewhere.example/')
  const opener = vi.spyOn(ExternalOpener, 'openMiniProgram').mockResolvedValue()
  const home = await open(advert({ nav_type: 'group_chat' }))
  await home.get('img').trigger('click')
  await flushPromises()
  // The group's address is resolved, yet no mini program is opened. The tap is reported once and
  // the popup closes.
  expect([events(), isShown(home), opener.mock.calls.length]).toEqual([['popup', 'click'], false, 0])
})

// show_close 2 takes the close button away, but can_longpress 1 brings it back, since a tap on
// such a picture does not close the popup.
test.each([
  [{}, true],
  [{ show_close: 2 }, false],
  [{ show_close: 2, can_longpress: 1 }, true],
])('with %j the popup can be closed without opening it: %s', async (more, closable) => {
  const home = await open(advert(more))
  expect(home.find('[aria-label="关闭活动"]').exists()).toBe(closable)
  // back tells whether the popup took the gesture. The popup is still in the document in each
  // case, because Vue redraws later; after the flush below, the closable ones are gone.
  expect([backHandlers.back(page), isShown(home)]).toEqual([closable, true])
  await flushPromises()
  expect(isShown(home)).toBe(!closable)
})

test('a picture that is to be held says so, and stays', async () => {
  const home = await open(advert({ can_longpress: 1 }))
  await home.get('img').trigger('click')
  // The tap brings a hint instead of a 'click' event, and the popup must stay open for the pupil
  // to hold the picture.
  expect([dialogs.toast?.title, isShown(home), events()]).toEqual(['请长按图片识别', true, ['popup']])
})
