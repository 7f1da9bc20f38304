/*
 * Runs EntryProcessor with the real distribution service, source capture and new-user reporter
 * over a fake request function and a fixed clock. Each request is recorded in order, so the tests
 * can check which calls a link causes, and with which inviter, as well as what ends up in the
 * distribution store and in storage. Signing in and out is played through the session store
 * together with resetAccount.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useSessionStore } from '../session/stores'
import { StorageService } from '../storage/service'
import { isPartnerChannelMember, useDistributionStore } from './distribution'
import { EntryProcessor } from './processor'
import { EntrySourceCapture, NewUserReporter } from './reports'
import { createEntryCalls, DistributionService } from './service'

const NOW = new Date('2025/03/07 10:00:00').getTime()
const HOUR = 3_600_000
const user = { userid: 7, unionid: 'me', openid: 'open', datetime: '2025-03-07 09:55:00' }
const association = { channel: '晨光书店', fid: 'f9', channel_config: { need_about_entry: 1 } }

/**
 * Answers by request path. An Error is thrown, a promise is awaited and anything else becomes the
 * data of a successful reply, so a test changes the server by replacing one entry.
 */
let answers: Record<string, unknown>
let sent: [string, Record<string, unknown>][]
let storage: StorageService
let processor: EntryProcessor
const track = vi.fn()
const paths = () => sent.map(([path]) => path.split('/').slice(-2).join('/'))

beforeEach(() => {
  localStorage.clear()
  setActivePinia(createPinia())
  useSessionStore().ready('token', user)
  answers = { '/api/product/distributor/unionid/get': { unionid: 'found' }, '/api/product/user/assoc/distributor': association }
  sent = []
  // The mock is shared by all tests and needs a reset before each one. Returning true stands for
  // an event that went to a sink.
  track.mockReset().mockReturnValue(true)
  storage = new StorageService(undefined, () => NOW)
  const request = async (path: string, params: Record<string, unknown>) => {
    sent.push([path, params])
    const answer = await answers[path]
    if (answer instanceof Error) throw answer
    return { code: 200, msg: '', data: answer }
  }
  // Both arguments of createEntryCalls get the same fake, so whichever of them a call uses, it
  // lands in sent.
  processor = new EntryProcessor({
    distribution: new DistributionService(createEntryCalls({ request } as never, request)),
    source: new EntrySourceCapture({ report: track }, storage),
    newUser: new NewUserReporter({ report: track }, storage, () => 'pages/index/index', () => NOW),
  })
})

const events = () => track.mock.calls.map(([event]) => event)

// The spaces around the fid are trimmed, the empty pv_uid is sent as undefined, and the inviter
// looked up for the distributor, 'found', takes the place of the link's puid 'other'. The report
// goes out before the association.
test('a distributor\'s link leads to the inviter, who is reported and associated', async () => {
  await processor.onShow({ query: { fid: ' f9 ', puid: 'other', invite_activity: '6', pv_uid: '' } })
  expect(sent[1]).toEqual(['/api/product/invite/report', {
    inviter_unionid: 'found', be_invited_unionid: 'me', be_invited_openid: 'open', invite_activity: '6', pv_uid: undefined,
  }])
  expect(sent[2]![1]).toMatchObject({ puid: 'found', fid: 'f9' })
  expect(useDistributionStore()).toMatchObject({ status: 'ready', puid: 'found', assocDistributor: association, channelSetting: { need_about_entry: 1 } })
})

// With no usable answer to the lookup, the puid of the link is used in its decoded form: 'o%2Fwn'
// becomes 'o/wn'.
test.each([['an empty answer', { unionid: '' }], ['a failure', new Error('offline')]])('the link\'s own inviter stays after %s', async (_, answer) => {
  answers['/api/product/distributor/unionid/get'] = answer
  await processor.onShow({ query: { fid: 'f9', puid: 'o%2Fwn' } })
  expect(useDistributionStore()).toMatchObject({ status: 'ready', puid: 'o/wn' })
})

test('a guest\'s newest link counts for whoever signs in within a week, once the server has heard of it, and another card of that friend leaves the invitation', async () => {
  // Signs in, shows the app without a link and returns one pair per request: the inviter, named
  // inviter_unionid in the report and puid in the association, and the activity. The splice
  // empties sent, so each sign-in is judged alone.
  const signIn = async (userid: number) => {
    useSessionStore().ready('token', { ...user, userid })
    processor.resetAccount()
    await processor.onShow({ query: {} })
    return sent.splice(0).map(([, { inviter_unionid, puid, invite_activity }]) => [inviter_unionid ?? puid, invite_activity])
  }
  useSessionStore().clear()
  // The third link comes from the same friend without an activity and must leave the '6' in place;
  // the blank puid at the end must not displace the friend.
  const links: Record<string, string>[] = [{ puid: 'first' }, { puid: 'friend', invite_activity: '6' }, { puid: 'friend' }, { puid: '' }]
  for (const query of links) await processor.onShow({ query })
  expect(sent).toEqual([])
  answers['/api/product/user/assoc/distributor'] = new Error('offline')
  // The association fails here, so the link stays stored and the next sign-in sends the same two
  // requests. Once that has succeeded the link is used up, and pupil 8 causes just an association
  // without an inviter.
  expect(await signIn(7)).toEqual([['friend', '6'], ['friend', undefined]])
  answers['/api/product/user/assoc/distributor'] = association
  expect(await signIn(7)).toEqual([['friend', '6'], ['friend', undefined]])
  expect(await signIn(8)).toEqual([[undefined, undefined]])
})

// Each row gives the second link, the inviter and activity expected in the report, and the
// campaign with its hours. A classmate's card keeps the friend as inviter, but its own campaign
// replaces 'spring' and, lacking an et, gets 720 hours. Another invitation or a distributor's link
// takes over completely, and 'spring' goes with the old one.
test.each([
  ['an ordinary card', { puid: 'classmate' }, ['friend', '6'], ['spring', 48]],
  ['a card of a campaign', { puid: 'classmate', outm: 'summer' }, ['friend', '6'], ['summer', 720]],
  ['a campaign', { outm: 'summer', et: '24' }, ['friend', '6'], ['summer', 24]],
  ['another invitation', { puid: 'other', invite_activity: '6' }, ['other', '6'], undefined],
  ['a distributor\'s link', { fid: 'f9' }, ['found', undefined], undefined],
  ['a distributor\'s link from the same friend', { fid: 'f9', puid: 'friend' }, ['found', undefined], undefined],
])('of a friend\'s invitation and %s after it, the guest who signs in then was invited by the right one', async (_, second: Record<string, string>, inviter, campaign) => {
  const invitation = { puid: 'friend', invite_activity: '6', outm: 'spring', et: '48' }
  // The second link is opened once while still a guest and once in the showing that follows the
  // sign-in. Both ways have to end with the same inviter and campaign.
  for (const isOpenedAtLogin of [false, true]) {
    useSessionStore().clear()
    await processor.onShow({ query: invitation })
    if (!isOpenedAtLogin) await processor.onShow({ query: second })
    useSessionStore().ready('token', user)
    processor.resetAccount()
    await processor.onShow({ query: isOpenedAtLogin ? second : {} })
    const [reported] = sent.splice(0).filter(([path]) => path.endsWith('invite/report'))
    expect([reported![1].inviter_unionid, reported![1].invite_activity]).toEqual(inviter)
    const { value, expireTime = 0 } = storage.getCacheEntry('outm-data') ?? {}
    // Without a stored campaign value is undefined and the expression stops there, which matches
    // the rows that expect undefined. Otherwise the expiry is turned back into hours, such as 48
    // for 'spring'.
    expect(value && [value, (expireTime - NOW) / HOUR]).toEqual(campaign)
    // The campaign would otherwise carry over into the second round of the loop.
    storage.remove('outm-data')
  }
})

// The classmate does not replace the distributor's inviter, yet the campaign on the classmate's
// card is still remembered.
test('an ordinary card leaves a distributor\'s link in its place, too', async () => {
  useSessionStore().clear()
  await processor.onShow({ query: { fid: 'f9' } })
  await processor.onShow({ query: { puid: 'classmate', outm: 'summer' } })
  useSessionStore().ready('token', user)
  await processor.onShow({ query: {} })
  expect(sent.at(-1)![1]).toMatchObject({ fid: 'f9', puid: 'found' })
  expect(storage.getCache('outm-data')).toBe('summer')
})

// The first showing succeeds and saves the association. After the second one fails, the store
// still holds it; after $reset the store is empty, so the third failure has to bring it back from
// pupilStore.
test('a failed association keeps the earlier one, also after a new start, and lets everybody go on', async () => {
  await processor.onShow({})
  answers['/api/product/user/assoc/distributor'] = new Error('offline')
  await processor.onShow({})
  const known = { status: 'error', error: 'offline', assocDistributor: association, channelSetting: association.channel_config }
  expect(useDistributionStore()).toMatchObject(known)
  useDistributionStore().$reset()
  await processor.onShow({})
  expect(useDistributionStore()).toMatchObject(known)
})

// The unresolved promise holds the first showing at its association request. Only its own two
// requests may have gone out by then; the second showing adds its two after the answer, which
// makes four.
test('the second showing waits for the first', async () => {
  let answer = (_: unknown) => {}
  answers['/api/product/user/assoc/distributor'] = new Promise((resolve) => { answer = resolve })
  void processor.onShow({ query: { puid: 'a' } })
  const second = processor.onShow({ query: { puid: 'b' } })
  await vi.waitFor(() => expect(paths()).toEqual(['invite/report', 'assoc/distributor']))
  answer(null)
  await second
  expect(paths()).toHaveLength(4)
})

// One showing hangs in its request and another waits behind it when the pupil signs out. The late
// answer must not be written to the store, and the waiting showing must not send a request of its
// own.
test('nothing of a showing reaches the store after a sign-out', async () => {
  let answer = (_: unknown) => {}
  answers['/api/product/user/assoc/distributor'] = new Promise((resolve) => { answer = resolve })
  const running = processor.onShow({})
  const waiting = processor.onShow({})
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  useSessionStore().clear()
  useDistributionStore().$reset()
  processor.resetAccount()
  answer(association)
  await Promise.all([running, waiting])
  expect(useDistributionStore()).toMatchObject({ status: 'idle', assocDistributor: null })
  expect(sent).toHaveLength(1)
  expect(events()).toEqual([])
})

// Lifetimes that are not positive numbers fall back to 720 hours. '1e400' already reads as
// Infinity, while '1e305' is finite as hours and overflows only when multiplied by 3,600,000 to
// get milliseconds.
test.each([
  ['48', 48], [undefined, 720], ['0', 720], ['-3', 720], ['soon', 720], ['1e400', 720], ['1e305', 720],
])('a campaign with the lifetime %s is remembered for %s hours', async (et, hours) => {
  await processor.onShow({ query: { outm: 'spring', ...(et && { et }) } })
  expect(storage.getCacheEntry('outm-data')).toEqual({ value: 'spring', expireTime: NOW + hours * HOUR })
})

// The account is five minutes old at NOW and is reported. After resetAccount the stored mark alone
// prevents a second event.
test('a new account is reported once, an older one never', async () => {
  await processor.onShow({})
  expect(track).toHaveBeenCalledExactlyOnceWith('ch_new_user', {
    user_ID: '7', open_ID: 'open', union_ID: 'me', distributor_name: '晨光书店', distributor_ID: 'f9', landing_page: 'pages/index/index',
  }, { reportSourcePage: false })
  processor.resetAccount()
  await processor.onShow({})
  expect(events()).toHaveLength(1)

  // With the mark removed, only the age of the account, now twenty minutes, can keep the event
  // back.
  storage.remove('newUserIsReport')
  useSessionStore().ready('token', { ...user, datetime: '2025-03-07 09:40:00' })
  processor.resetAccount()
  await processor.onShow({})
  expect(events()).toHaveLength(1)
})

// Returning false means that no sink took the event. The first deferred call has nothing to send,
// the second showing does not try again by itself, and the last call repeats the event that was
// kept.
test('what could not be measured is reported as soon as it is allowed', async () => {
  track.mockReturnValue(false)
  processor.reportDeferredAnalytics()
  await processor.onShow({})
  await processor.onShow({})
  expect(events()).toEqual(['ch_new_user'])
  processor.reportDeferredAnalytics()
  expect(events()).toHaveLength(2)
})

// A missing is_paid counts as not paid, so the second row is a partner's member. The group, the
// membership and the absence of an own payment must all hold, and no association gives false.
test.each([
  [{ channel_group: 'pmwq' }, { is_vip: true, is_paid: false }, true],
  [{ channel_group: 'pmwq' }, { is_vip: true }, true],
  [{ channel_group: 'pmwq' }, { is_vip: true, is_paid: true }, false],
  [{ channel_group: 'pmwq' }, { is_vip: false }, false],
  [{ channel_group: 'other' }, { is_vip: true }, false],
  [null, { is_vip: true }, false],
])('partner channel: %o with %o is %s', (channel, flags, expected) => {
  expect(isPartnerChannelMember(channel, { userid: 7, ...flags })).toBe(expected)
})
