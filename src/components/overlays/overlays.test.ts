/*
 * Checks how sheets, popups and panels move in and out, and who answers the back button meanwhile.
 * The overlays get the same hand-made page, under which they register their back handlers, so a
 * test that leaves one open must unmount it or it would answer in the next. Fake time steps
 * through the delays of the motions.
 */
import { mount } from '@vue/test-utils'
import { beforeEach, expect, test, vi } from 'vitest'
import { backHandlers } from '@/core/page/backHandlers'
import type { Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import AppPageContainer from './AppPageContainer.vue'
import ModalSheet from './ModalSheet.vue'
import PopupOverlay from './PopupOverlay.vue'

const page = { id: 1 } as Page
const global = { provide: { [pageKey as symbol]: page } }
/**
 * True means that an overlay took the press; false leaves it to the page.
 */
const pressBack = () => backHandlers.back(page)

beforeEach(() => void vi.useFakeTimers())

const openSheet = (props = {}) => mount(ModalSheet, { props: { show: true, ...props }, slots: { default: '难度' }, global })
const isEntered = (sheet: ReturnType<typeof openSheet>) => sheet.classes('entered')

async function pass(time: number): Promise<void> {
  await vi.advanceTimersByTimeAsync(time)
}

test('a sheet slides in, takes back presses until it is gone, and then leaves the page alone', async () => {
  const sheet = openSheet()
  expect(isEntered(sheet)).toBe(false)
  // The sheet is in the page from the start but gets its class only after 30 ms, so that there is
  // a position to slide from.
  await pass(30)
  expect(isEntered(sheet)).toBe(true)
  expect(pressBack()).toBe(true)
  expect(sheet.emitted('toggle')).toHaveLength(1)

  await sheet.setProps({ show: false })
  // While sliding out the sheet still swallows the press, but doesn't ask to be closed a second
  // time.
  expect([pressBack(), sheet.emitted('toggle')!.length]).toEqual([true, 1])
  await pass(200)
  expect([sheet.text(), pressBack()]).toEqual(['', false])
  expect(sheet.emitted('visibilityChange')).toEqual([[true], [false]])
})

test('a sheet closed at once never slides in', async () => {
  const sheet = openSheet()
  // Closes 10 ms before the entrance is due; the waiting timer has to be stopped, or the sheet
  // would slide in while leaving.
  await pass(20)
  await sheet.setProps({ show: false })
  await pass(30)
  expect(isEntered(sheet)).toBe(false)
  // Together with the 30 ms before, this makes the 200 ms after which the sheet is taken out.
  await pass(170)
  expect(sheet.text()).toBe('')
})

test('only the first opening is instant', async () => {
  const sheet = openSheet({ instantOnFirstOpen: true })
  expect(isEntered(sheet)).toBe(true)
  await sheet.setProps({ show: false })
  await pass(200)
  await sheet.setProps({ show: true })
  expect(isEntered(sheet)).toBe(false)
  // Unmounted while the entrance is still waiting, so its timer must go too.
  sheet.unmount()
  expect(vi.getTimerCount()).toBe(0)
})

test('a popup above a sheet closes first', async () => {
  const sheet = openSheet()
  const popup = mount(PopupOverlay, { props: { show: true }, global })
  pressBack()
  // The overlay opened last is asked first, and one press reaches only that one.
  expect([popup.emitted('close')?.length, sheet.emitted('toggle')]).toEqual([1, undefined])
  await popup.setProps({ show: false })
  pressBack()
  expect(sheet.emitted('toggle')).toHaveLength(1)
  sheet.unmount()
})

/**
 * The names in the order of their first appearance; clicks are left out, as they aren't steps of
 * the motion.
 */
const events = (container: ReturnType<typeof mount>) => Object.keys(container.emitted()).filter(name => name !== 'click')

test('a panel tells every step of its way in and out, also when it closes by itself', async () => {
  const container = mount(AppPageContainer, { props: { show: true }, slots: { default: '评测' }, global })
  expect(events(container)).toEqual(['beforeenter', 'enter'])
  await pass(300)
  expect(pressBack()).toBe(true)
  // The first press starts the way out, the second falls into it and is swallowed without new
  // events.
  expect(pressBack()).toBe(true)
  expect(events(container)).toEqual(['beforeenter', 'enter', 'afterenter', 'beforeleave', 'leave'])
  // The page follows what the panel did by itself. As it is already leaving, `move` returns early
  // and `beforeleave` isn't told twice.
  await container.setProps({ show: false })
  await pass(300)
  expect([container.emitted('beforeleave')!.length, container.emitted('afterleave')!.length]).toEqual([1, 1])
  expect([container.text(), pressBack()]).toEqual(['', false])
})

test('a panel shown again while it leaves stays', async () => {
  // A negative duration counts as 0, so the panel has entered after the next timer run.
  const container = mount(AppPageContainer, { props: { show: true, duration: -5 }, slots: { default: '评测' }, global })
  await pass(0)
  await container.setProps({ duration: 300, show: false })
  await pass(200)
  // Comes 200 ms into a leave of 300 ms. The new entrance replaces the waiting timer, so
  // `afterleave` is not told and `afterenter` comes a second time.
  await container.setProps({ show: true })
  await pass(300)
  expect(container.text()).toBe('评测')
  expect([container.emitted('afterleave'), container.emitted('afterenter')!.length]).toEqual([undefined, 2])
  container.unmount()
})

test('a tap on the mask closes a panel only if it may', async () => {
  const container = mount(AppPageContainer, { props: { show: true, overlayClosable: false }, global })
  await container.get('.mask').trigger('click')
  // The tap is told to the page even if the panel stays.
  expect([container.emitted('clickoverlay')?.length, container.emitted('leave')]).toEqual([1, undefined])
  await container.setProps({ overlayClosable: true })
  await container.get('.mask').trigger('click')
  expect(container.emitted('leave')).toHaveLength(1)
  container.unmount()
})
