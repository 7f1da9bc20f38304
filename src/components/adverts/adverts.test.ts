/*
 * Checks the banner and the floating advert together with the stores that decide who may see
 * adverts. The loading of adverts is replaced by a spy, so each test can count requests, choose
 * the answer or hold it back. The usual pupil is a member who hasn't paid; whether that makes them
 * a partner's member depends on the entry that a test completes. Closed placements and local
 * storage outlive a widget and are therefore emptied before each test.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { advertService, ClosedAdCodes } from '@/core/adverts'
import type { AdvertItem } from '@/core/adverts/service'
import { useDistributionStore } from '@/core/entry/distribution'
import { ExternalOpener } from '@/core/external/opener'
import { CustomerGroupResolver } from '@/core/external/studyGroups'
import { useMembershipStore } from '@/core/session/stores'
import { dialogs } from '@/platform/dialogs'
import { bannerBox } from './banner'
import BannerCarousel from './BannerCarousel.vue'
import FloatingAd from './FloatingAd.vue'

/**
 * Has a usable size by default, because a banner whose first advert has no width shows nothing.
 */
const advert = (id: number, more: Partial<AdvertItem> = {}): AdvertItem => ({ id, image_url: `/${id}.png`, width: 690, height: 160, nav_type: 'custom', ...more })
const partner = { channel_group: 'pmwq' }

let load: MockInstance<typeof advertService.load>

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers()
  setActivePinia(createPinia())
  ClosedAdCodes.clear()
  useMembershipStore().syncUser({ userid: 7, is_vip: true, is_paid: false })
  // Only the first has a target, which the banner's jump event must carry.
  load = vi.spyOn(advertService, 'load').mockResolvedValue([advert(1, { nav_appid: 'wx1', nav_path: '/a' }), advert(2)])
})

const shown = (widget: ReturnType<typeof mount>) => widget.findAll('img').map(image => image.attributes('src'))

test('a banner waits for the entry, loads once, and moves on by itself', async () => {
  const banner = mount(BannerCarousel, { props: { code: 'AD_USER' } })
  await flushPromises()
  expect(load).not.toHaveBeenCalled()
  useDistributionStore().complete(null)
  await flushPromises()
  // `loaded` is told once, with true, as the placement has adverts.
  expect([shown(banner), banner.emitted('loaded')]).toEqual([['/1.png', '/2.png'], [[true]]])
  await banner.get('.current').trigger('click')
  expect(banner.emitted('bannerJump')).toEqual([[{ data: { path: '/a', appid: 'wx1' } }]])

  // One stay of the carousel is 4000 ms, so exactly one turn has happened.
  await vi.advanceTimersByTimeAsync(4000)
  expect(banner.get('.current img').attributes('src')).toBe('/2.png')
  await banner.setProps({ active: false })
  await vi.advanceTimersByTimeAsync(8000)
  await banner.setProps({ active: true })
  expect([banner.get('.current img').attributes('src'), load.mock.calls.length]).toEqual(['/2.png', 1])
  banner.unmount()
  // The carousel's interval has to end with the component, or it would go on turning.
  expect(vi.getTimerCount()).toBe(0)
})

test('an advert without a size is not shown, though the placement has some', async () => {
  load.mockResolvedValue([advert(1, { width: 0 })])
  useDistributionStore().complete(null)
  const banner = mount(BannerCarousel)
  await flushPromises()
  // `loaded` still says true: it is told before the width is checked and speaks of the placement,
  // not of what is shown.
  expect([shown(banner), banner.emitted('loaded')]).toEqual([[], [[true]]])
})

test.each([
  [{ width: 1000, height: 400 }, { maxWidth: 690, fillMaxWidth: false }, { width: 690, ratio: 2.5 }],
  [{ width: 300, height: 100 }, { maxWidth: 690, fillMaxWidth: false }, { width: 300, ratio: 3 }],
  [{ width: 300, height: 0 }, { maxWidth: 690, fillMaxWidth: true }, { width: 690, ratio: 1 }],
])('the advert %j within %j takes %j', (item, limits, box) => {
  // A width of 1000 within 690 is scaled by 0.69 to 690, and 1000 / 400 gives the ratio 2.5. A
  // width of 300 stays unless the banner has to fill its place; a height of 0 falls back to the
  // ratio 1.
  expect(bannerBox(item, limits)).toEqual(box)
})

test('adverts stay where they are while a return to the app asks anew through whom the pupil came', async () => {
  useDistributionStore().complete(null)
  const floating = mount(FloatingAd, { props: { code: 'AD_RIGHT_BOTTOM', active: true } })
  await flushPromises()
  // If this made the audience unknown, `pupil` in floatingAd.ts would become empty and its watcher
  // would drop both adverts.
  useDistributionStore().begin('', '')
  await flushPromises()
  expect([shown(floating).length, load.mock.calls.length]).toEqual([2, 1])
})

test('a partner\'s member sees no adverts, also when that is learnt later', async () => {
  const widgets = [mount(BannerCarousel), mount(FloatingAd, { props: { code: 'AD_RIGHT_BOTTOM', active: true } })]
  useDistributionStore().complete(null)
  await flushPromises()
  expect(widgets.map(shown).map(images => images.length)).toEqual([2, 2])
  // Now the same unpaid member counts as a partner's, and adverts already on screen have to go.
  useDistributionStore().complete(partner)
  await flushPromises()
  expect(widgets.map(shown)).toEqual([[], []])
  // Forgets the two earlier requests but keeps the prepared answer, so that only the new banner is
  // counted.
  load.mockClear()
  mount(BannerCarousel)
  await flushPromises()
  expect(load).not.toHaveBeenCalled()
})

test('closing a floating advert closes its placement on every page, and no other', async () => {
  useDistributionStore().complete(null)
  const float = (code: string) => mount(FloatingAd, { props: { code, active: true } })
  const [here, below, other] = [float('AD_RIGHT_BOTTOM'), float('AD_RIGHT_BOTTOM'), float('HOMEWORK_LIST')]
  await flushPromises()
  await here.get('[aria-label="关闭活动"]').trigger('click')
  // Mounted after the closing, it finds its code among the closed ones and doesn't show anything
  // either.
  const later = float('AD_RIGHT_BOTTOM')
  await flushPromises()
  expect([here, below, other, later].map(widget => shown(widget).length)).toEqual([0, 0, 2, 0])
  // The tap on the cross must not count as a tap on the advert around it.
  expect(here.emitted('bannerJump')).toBeUndefined()
})

test('an answer for the previous pupil is not shown to the next', async () => {
  useDistributionStore().complete(null)
  // Replaced by the promise's own `resolve` as soon as the first request is made; the test then
  // decides when that request ends.
  let answer = (_: AdvertItem[]) => {}
  load.mockImplementationOnce(() => new Promise((resolve) => { answer = resolve })).mockResolvedValueOnce([advert(3)])
  const floating = mount(FloatingAd, { props: { code: 'AD_RIGHT_BOTTOM', active: true } })
  await flushPromises()
  // Changes the pupil's key while the first request is still open. That request is marked late,
  // and a second one brings advert 3.
  useMembershipStore().syncUser({ userid: 8 })
  useDistributionStore().complete(null)
  await flushPromises()
  // The first answer arrives last and would overwrite advert 3 if it weren't dropped.
  answer([advert(1)])
  await flushPromises()
  expect(shown(floating)).toEqual(['/3.png'])
})

test('an advert for the study group opens the group of its link, and only of a valid one', async () => {
  // Even with a failing request `query` yields a link, which serves here as the valid one.
  const link = await CustomerGroupResolver.query({ request: vi.fn().mockRejectedValue(new Error('offline')) })
  vi.spyOn(CustomerGroupResolver, 'query').mockResolvedValueOnce(link).mockResolvedValueOnce('https://elsewhere.example/')
  load.mockResolvedValue([advert(1, { nav_type: 'group_chat' })])
  useDistributionStore().complete(null)
  const open = vi.spyOn(ExternalOpener, 'openMiniProgram').mockResolvedValue()
  // The first round gets the valid link and raises no toast; the second gets a foreign address and
  // must explain itself.
  for (const told of [undefined, '学习群地址暂不可用，请稍后重试']) {
    const banner = mount(BannerCarousel)
    await flushPromises()
    await banner.get('[aria-label="在微信加入学习群"]').trigger('click')
    expect(dialogs.toast?.title).toBe(told)
  }
  // One call for two taps: the foreign address opened nothing. The group is the last 32 characters
  // of the link.
  expect(open.mock.calls.map(([request]) => request.path)).toEqual([`/pkgMember/pages/joinCommunity/index?group=${link.slice(-32)}`])
})
