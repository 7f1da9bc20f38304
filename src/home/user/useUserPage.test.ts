/*
 * Drives the composable of the "mine" tab through page events, sign-ins and server answers, and
 * checks its state and what it passes on to the stores and the device. A component that renders
 * nothing hosts it, and a bare page object carries the show and hide events. Requests are answered
 * from a table by path, which a test may alter before it shows the page. The stores are new for
 * each test, but the device storage is not, so the entries that matter are removed by hand.
 */
import { mount, type VueWrapper } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ensureBootstrap } from '@/core/app/bootstrap'
import { followIdentity } from '@/core/app/identity'
import { useDistributionStore } from '@/core/entry/distribution'
import type { DistributorAssociation } from '@/core/entry/answers'
import { usePointsStore } from '@/core/points/store'
import { navigate } from '@/core/router/router'
import { api, auth, storage } from '@/core/services'
import { useMembershipStore, useSessionStore, useUserStatusStore } from '@/core/session/stores'
import type { UserRecord } from '@/core/session/user'
import { emitPage, type Page } from '@/platform/page'
import { platformStorage } from '@/platform/storage'
import { pageKey } from '@/platform/usePage'
import { insiderConfigLoader } from './insiderConfig'
import { TeacherAppOpener } from './teacherApp'
import { type UserPageModel, useUserPage } from './useUserPage'

vi.mock('@/core/app/bootstrap', () => ({ ensureBootstrap: vi.fn() }))
// Work put off until the device is idle runs at once here, so the tests needn't wait for it.
vi.mock('@/platform/idle', () => ({ idle: async () => {}, whenIdle: () => () => {} }))
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

const PROFILE = '/api/product/user/info/get'
const SUMMARY = '/api/product/user/statistic/summary'
const FOLLOWS = '/api/product/subscribe/query'

const pupil: UserRecord = { userid: 7, unionid: 'seven' }
const other: UserRecord = { userid: 8, unionid: 'eight' }

/** What the server answers; a function may throw or take its time. */
let answers: Record<string, unknown>
let page: Page
let view: VueWrapper
let mine: UserPageModel
/**
 * One mock takes the requests for all paths; `asked` counts those for a single one.
 */
const request = vi.fn()
const asked = (path: string) => request.mock.calls.filter(([asked]) => asked === path).length
/**
 * A timer fires after the pending promise callbacks, so chains of already settled answers have run
 * through by then.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

const signIn = (user: UserRecord) => auth.saveUser(user, `token-${user.userid}`)
followIdentity()

async function show() {
  emitPage(page, 'show')
  await settled()
}

// The pupil and the answer about the distributor are in place before the mounting, so the
// composable starts with a known audience. Nothing is requested until a test shows the page or
// refreshes it.
beforeEach(() => {
  setActivePinia(createPinia())
  storage.remove('diy_share_puid')
  storage.remove('office-account-subscribe:seven')
  answers = {
    [PROFILE]: { ...pupil, like_count: 3 },
    [SUMMARY]: { study_days: 5 },
    [FOLLOWS]: { is_subscribe: 1 },
    '/api/product/tasks/list': [{ _id: 'card' }],
    '/api/product/share/detail': { content: '一起读' },
    '/api/product/user/point/info': { info: { total_usable_point: '12345' } },
  }
  // The table is read when the request is made. A function in it is called and awaited, so it can
  // reject or stay open for as long as a test likes.
  request.mockReset().mockImplementation(async (path: string) => {
    const answer = answers[path]
    return { data: typeof answer === 'function' ? await answer() : answer }
  })
  vi.spyOn(api, 'request').mockImplementation(request)
  // Pupil `seven` is on the list and `eight` isn't, which lets a change of pupil show in
  // `isInsider`.
  vi.spyOn(insiderConfigLoader, 'load').mockResolvedValue({ insider_unionid_list: [{ value: 'seven' }] })
  vi.mocked(ensureBootstrap).mockReset().mockResolvedValue()
  vi.mocked(navigate).mockReset()
  signIn(pupil)
  useDistributionStore().complete(null)
  page = { id: 1, listeners: {} } as Page
  // `mine` is set during `setup`, so it belongs to the component's scope and ends when the view is
  // unmounted.
  view = mount({ setup: () => { mine = useUserPage() }, render: () => null }, { global: { provide: { [pageKey as symbol]: page } } })
})
// The identity is shared by the tests. A view left mounted would go on reacting to the sign-ins of
// the next one.
afterEach(() => view.unmount())

test('a showing loads everything once, and tells the rest of the app', async () => {
  emitPage(page, 'show')
  // These two calls meet the load that the showing began. Six requests, one for each path in the
  // table, prove that they joined it.
  void mine.refresh()
  await mine.refresh()
  expect(mine).toMatchObject({ error: false, isAwaited: false, state: { report: { study_days: 5 }, tasks: [{ _id: 'card' }], subscribed: true, share: { content: '一起读' } } })
  expect(request).toHaveBeenCalledTimes(6)
  expect(useMembershipStore().effectiveUser).toMatchObject({ like_count: 3 })
  expect(storage.getRaw('userInfo')).toMatchObject({ like_count: 3 })
  // The server sends the points as text; the store holds a number.
  expect(usePointsStore().points).toBe(12345)
  expect(useUserStatusStore().isInsider).toBe(true)
})

const refused = () => Promise.reject(new Error('refused'))

// Just a missing or foreign profile counts as an error of the page. The other parts fall back to a
// value of their own, null counters or no subscription.
test.each([
  ['another pupil\'s profile', PROFILE, { userid: 8 }, { error: true, state: { report: { study_days: 5 } } }],
  ['no profile', PROFILE, refused, { error: true, state: { report: { study_days: 5 } } }],
  ['no counters', SUMMARY, refused, { error: false, state: { report: null } }],
  ['no word about the official account', FOLLOWS, refused, { error: false, state: { subscribed: false } }],
])('with %s the page shows the rest', async (_, path, answer, expected) => {
  answers[path] = answer
  await show()
  expect(mine).toMatchObject(expected)
  // The profile of pupil 8 must replace pupil 7 neither in the session nor on the device.
  expect(useSessionStore().userInfo?.userid).toBe(7)
  expect(storage.getRaw('userInfo')).toMatchObject({ userid: 7 })
})

test('on a full device the page shows the new profile all the same', async () => {
  // Each write to the device throws from here on, so the new count can reach the page through
  // memory alone. The mock is taken back below, since later tests do store things.
  const full = vi.spyOn(platformStorage, 'set').mockImplementation(() => { throw new Error('full') })
  await show()
  expect(mine).toMatchObject({ error: false, user: { like_count: 3 } })
  full.mockRestore()
})

test('when the app can\'t start nothing is asked, and a retry begins anew', async () => {
  vi.mocked(ensureBootstrap).mockRejectedValueOnce(new Error('offline'))
  await show()
  // The start of the app comes before the requests: when it fails, not even the profile is asked
  // for.
  expect([mine.error, request.mock.calls.length]).toEqual([true, 0])
  await mine.refresh()
  expect(mine).toMatchObject({ error: false, state: { report: { study_days: 5 } } })
})

// The number is how often the counters are requested in all. Opening the page again or a new pupil
// asks a second time; leaving it doesn't.
test.each([
  ['the page was left', () => emitPage(page, 'hide'), 1],
  ['the page was left and opened again', () => (emitPage(page, 'hide'), emitPage(page, 'show')), 2],
  ['another pupil signed in', () => signIn(other), 2],
])('counters that arrive after %s are dropped', async (_, happen, requests) => {
  // Each request for the counters puts its own resolver here and stays open until the test calls
  // it.
  let arrive = (_: unknown) => {}
  answers[SUMMARY] = () => new Promise((resolve) => { arrive = resolve })
  await show()
  // Taken now because a second request would overwrite `arrive`. That second one is never
  // answered, so counters on the page could come from the outdated request alone.
  const late = arrive
  happen()
  await settled()
  late({ study_days: 99 })
  await settled()
  expect(mine.state.report).toBeNull()
  expect(asked(SUMMARY)).toBe(requests)
})

test('nothing of one pupil remains for the next but the texts of the shared card', async () => {
  await show()
  mine.teacherPopup = true
  emitPage(page, 'hide')
  signIn(other)
  // Read straight after the sign-in without waiting: the old pupil's data has to be gone at once,
  // even on a hidden page.
  expect(mine).toMatchObject({ teacherPopup: false, customPuid: '', isAwaited: true, state: { report: null, tasks: [], subscribed: true, share: { content: '一起读' } } })
  expect(useUserStatusStore().isInsider).toBe(false)
})

const channel = (channel_group: string, need_homework_entry?: number): DistributorAssociation => ({ channel_group, channel_config: { need_homework_entry } })

// The last two columns are `isPartner` and `teacherEnabled`. A member of the partner's channel who
// hasn't paid has the homework entry hidden although the channel asks for it; once `is_paid` is
// set, the same channel shows it.
test.each<[string, DistributorAssociation | null, Partial<UserRecord>, boolean, boolean]>([
  ['without a distributor', null, {}, false, false],
  ['of a distributor without settings', { channel_config: null }, {}, false, false],
  ['of a bookshop with homework', channel('bookshop', 1), {}, false, true],
  ['for whom a partner pays', channel('pmwq', 1), { is_vip: true }, true, false],
  ['of a partner who pays for herself', channel('pmwq', 1), { is_vip: true, is_paid: true }, false, true],
])('a pupil %s', (_, association, member, isPartner, teacherEnabled) => {
  // The page is never shown here: both values follow from the stores without a load.
  useMembershipStore().syncUser({ ...pupil, ...member })
  useDistributionStore().complete(association)
  expect(mine).toMatchObject({ isPartner, teacherEnabled })
})

// Capital letters in the scheme still make it a web address, which goes to the webview page. An
// empty target leads nowhere, and as `navigate` was reset beforehand there is no last call.
test.each([
  ['/pkgMember/pages/welfare/index', { url: '/pkgMember/pages/welfare/index' }],
  ['HTTPS://voxbell.example/card', { url: '/pkgCommon/pages/webview/index', params: { pageUrl: 'HTTPS://voxbell.example/card' } }],
  ['', undefined],
])('the welfare task "%s" opens its page', (target, expected) => {
  mine.task(target)
  expect(vi.mocked(navigate).mock.lastCall?.[1]).toEqual(expected)
})

test('the teachers\' app opens once, and the popup stays when it can\'t', async () => {
  // External apps open from a visible page only, so without this the calls below would do nothing.
  await show()
  mine.teacherPopup = true
  const open = vi.spyOn(TeacherAppOpener, 'open').mockRejectedValueOnce(new Error('cancelled')).mockResolvedValue()
  // The second call finds an opening under way and returns. The first is cancelled, which
  // `external` swallows, so neither rejects and the popup stays.
  await Promise.all([mine.external('teacher'), mine.external('teacher')])
  expect([open.mock.calls.length, mine.teacherPopup]).toEqual([1, true])
  await mine.external('teacher')
  expect(mine.teacherPopup).toBe(false)
})

test('only our own people choose a name for their links, and may give it back', async () => {
  mine.customPuid = 'friend'
  // Before the first load nobody is known to be an insider, so the name isn't stored.
  mine.savePuid()
  expect(storage.getCache('diy_share_puid')).toBeNull()
  await show()
  // ' friend ' is trimmed both in the field and on the device. Two blanks become an empty name,
  // which is stored over the old one and so takes it back.
  for (const [typed, kept] of [[' friend ', 'friend'], ['  ', '']]) {
    mine.customPuid = typed!
    mine.savePuid()
    expect([mine.customPuid, storage.getCache('diy_share_puid')]).toEqual([kept, kept])
  }
})
