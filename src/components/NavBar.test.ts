/*
 * Mounts the navigation bar with fresh stores and checks when it loads points, for whom it hides
 * them, and how earned points are animated. The tests drive it through the membership,
 * distribution and points stores, while the service that loads the balance is replaced, so a
 * number appears only after `ready` or `mirelAdd` gives one. Time is faked, because the flight of
 * points runs on timers.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { useDistributionStore } from '@/core/entry/distribution'
import { pointsService } from '@/core/points'
import { usePointsStore } from '@/core/points/store'
import { useMembershipStore } from '@/core/session/stores'
import NavBar from './NavBar.vue'

// Idle work runs at once, and the cancel function handed back does nothing.
vi.mock('@/platform/idle', () => ({ whenIdle: (task: () => void) => (task(), () => {}) }))

let initialize: MockInstance

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  initialize = vi.spyOn(pointsService, 'initialize').mockResolvedValue()
})

/**
 * Gives false when there is no box, so that a missing box can't be mistaken for an empty one.
 */
const points = (bar: ReturnType<typeof mount>) => bar.find('.points').exists() && bar.get('.points').text()

test('the points are loaded once the entry is known, for each pupil', async () => {
  const bar = mount(NavBar)
  useMembershipStore().syncUser({ userid: 7 })
  await flushPromises()
  // Knowing the pupil is not enough; the entry decides whether points apply.
  expect(initialize).not.toHaveBeenCalled()
  useDistributionStore().complete(null)
  await flushPromises()
  usePointsStore().ready(35)
  useMembershipStore().syncUser({ userid: 8 })
  await flushPromises()
  expect([initialize.mock.calls.length, points(bar)]).toEqual([2, '35'])
})

test('a partner\'s member has no points box and loads no points', async () => {
  useMembershipStore().syncUser({ userid: 7, is_vip: true, is_paid: false })
  useDistributionStore().complete({ channel_group: 'pmwq' })
  const bar = mount(NavBar)
  expect([points(bar), initialize.mock.calls.length]).toEqual([false, 0])
})

test('earned points fly into the box, one flight at a time, and the balance returns', async () => {
  usePointsStore().ready(35)
  const bar = mount(NavBar)
  const { mirelAdd } = bar.vm as unknown as { mirelAdd: (base: number, add: number, source: { left: number, top: number, width: number }) => void }
  const pass = async (time: number) => {
    await vi.advanceTimersByTimeAsync(time)
    return points(bar)
  }
  mirelAdd(100, 20, { left: 10, top: 50, width: 40 })
  mirelAdd(500, 20, { left: 10, top: 50, width: 40 })
  // The second call comes during the first flight and is dropped: 500 never shows. The box goes
  // from 100 to 120, then back to the stored balance of 35.
  expect([await pass(0), await pass(900), await pass(600)]).toEqual(['100', '120 +20', '35'])
  mirelAdd(200, 5, { left: 0, top: 0, width: 0 })
  expect(await pass(0)).toBe('200')
  bar.unmount()
  expect(vi.getTimerCount()).toBe(0)
})

test('a page may answer the back button itself', async () => {
  const bar = mount(NavBar, { props: { customBack: true } })
  await bar.get('[aria-label=返回]').trigger('click')
  expect(bar.emitted('back')).toHaveLength(1)
})
