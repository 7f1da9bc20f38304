/*
 * Drives `usePage` through a bare mounted component whose injected page is a plain object, so
 * showings and hidings come from `emitPage` and changes of pupil from `syncUser`. The model's
 * callbacks write to `happened`, and the tests compare that order with what `started` exposes.
 * `ensureBootstrap` is mocked, which lets a test hold back, finish or fail the start of the app.
 * The pupil watcher runs synchronously, whereas `show` waits for a promise, hence the calls to
 * `settled` in between.
 */
import { mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { emitPage, type Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import { ensureBootstrap } from '../app/bootstrap'
import { useAppStore } from '../appStore'
import { useMembershipStore, useSessionStore } from '../session/stores'
import { type PageModel, type PageStart, usePage } from './usePage'

vi.mock('../app/bootstrap', () => ({ ensureBootstrap: vi.fn() }))

let page: Page
let view: VueWrapper
let happened: string[]
let started: PageStart

/**
 * A timer fires after the pending promise callbacks, so `begin` has got past `ensureBootstrap` by
 * then, unless a test holds it back.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))
const signIn = (userid?: number) => useMembershipStore().syncUser(userid ? { userid } : null)

/**
 * Callbacks in `model` replace the recording ones, being spread last. `show` notes who is known
 * when it runs, not who was when the page came into view.
 */
function open(model: PageModel = {}): void {
  const created = {
    show: () => happened.push(`show ${useMembershipStore().serverUser?.userid ?? 'nobody'}`),
    hide: () => happened.push('hide'),
    forget: () => happened.push('forget'),
    fail: () => happened.push('fail'),
    ...model,
  }
  const setup = () => { started = usePage(() => created) }
  view = mount({ setup, render: () => null }, { global: { provide: { [pageKey as symbol]: page } } })
}

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(ensureBootstrap).mockReset().mockResolvedValue()
  page = { id: 1, query: {}, listeners: {} } as unknown as Page
  happened = []
})
afterEach(() => view.unmount())

test('a page in view begins anew for another pupil, and for nobody', async () => {
  signIn(7)
  open()
  emitPage(page, 'show')
  await settled()
  signIn(8)
  // `changePupil` calls the inner `hide`, which leaves `visible` alone, so the page doesn't
  // flicker while the next `begin` is under way.
  expect(started.visible).toBe(true)
  await settled()
  signIn()
  await settled()
  expect(happened).toEqual(['show 7', 'hide', 'forget', 'show 8', 'hide', 'forget', 'show nobody'])
})

test('a covered page only forgets', async () => {
  signIn(7)
  open()
  emitPage(page, 'show')
  await settled()
  emitPage(page, 'hide')
  // Signing out makes the owner undefined after one `forget`. Pupil 8 then finds nothing left to
  // drop, and `begin` isn't run because the page is covered.
  signIn()
  signIn(8)
  await settled()
  expect(started.visible).toBe(false)
  expect(happened).toEqual(['show 7', 'hide', 'forget'])
})

test('a pupil who becomes known while the app starts keeps what was fetched ahead', async () => {
  let finish = () => {}
  vi.mocked(ensureBootstrap).mockReturnValue(new Promise((resolve) => { finish = resolve }))
  open()
  emitPage(page, 'show')
  // The owner was undefined until now, so nothing is forgotten, and `begin` isn't run a second
  // time: the showing already waiting reports pupil 7.
  signIn(7)
  await settled()
  expect([started.visible, happened]).toEqual([false, []])
  finish()
  await settled()
  expect([started.visible, happened]).toEqual([true, ['show 7']])
})

test('whoever comes back while the app still starts finds the page prepared again, but not once it has started', async () => {
  let finish = () => {}
  vi.mocked(ensureBootstrap).mockReturnValue(new Promise((resolve) => { finish = resolve }))
  // `prepare` needs `userInfo`, while `show` reads `serverUser`, which stays empty here. That is
  // why 'prepare' runs and yet 'show nobody' follows.
  useSessionStore().userInfo = { userid: 7 }
  open({ prepare: () => happened.push('prepare') })
  emitPage(page, 'show')
  emitPage(page, 'hide')
  emitPage(page, 'show')
  await settled()
  expect([started.inView, started.visible, happened]).toEqual([true, false, ['prepare', 'hide', 'prepare']])
  // The mocked bootstrap doesn't set the status itself, and `begin` skips `prepare` only when it
  // reads 'ready'.
  useAppStore().bootstrapStatus = 'ready'
  finish()
  await settled()
  emitPage(page, 'hide')
  emitPage(page, 'show')
  await settled()
  expect(happened.slice(3)).toEqual(['show nobody', 'hide', 'show nobody'])
})

test('work that outlives its session is the model\'s own affair', async () => {
  signIn(7)
  open({ identityChanged: () => happened.push('changed') })
  emitPage(page, 'show')
  await settled()
  signIn(8)
  await settled()
  expect(happened).toEqual(['show 7', 'changed'])
})

test.each([true, 'restorable'] as const)('what outlives its session (%s) waits for its pupil to sign in again, and is hidden from another one', async (outlivesSession) => {
  signIn(7)
  open({ outlivesSession })
  // Just `true` counts as held work; 'restorable' keeps the page's content in the same way but
  // reports false.
  expect(page.holdsWork!()).toBe(outlivesSession === true)
  emitPage(page, 'show')
  await settled()
  emitPage(page, 'hide')
  signIn()
  signIn(7)
  expect(happened).toEqual(['show 7', 'hide'])
  // The owner is still 7 after this sign-out, so 8 is recognised as somebody else and `forget`
  // runs at once, without waiting for a timer.
  signIn()
  signIn(8)
  expect(happened).toEqual(['show 7', 'hide', 'forget'])
})

test('a page that couldn\'t begin says so until it is tried again', async () => {
  vi.mocked(ensureBootstrap).mockRejectedValueOnce({ errMsg: 'request:fail' })
  open()
  emitPage(page, 'show')
  await settled()
  expect([started.failure, started.visible, happened]).toEqual(['网络不太好，请稍后再试', false, ['fail']])
  // `retry` hides first, which explains the 'hide' for a page that was never visible, and `begin`
  // clears the failure before it asks again.
  await started.retry()
  expect([started.failure, started.visible, happened]).toEqual(['', true, ['fail', 'hide', 'show nobody']])
})
