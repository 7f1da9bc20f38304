/*
 * Checks the home page model with replaced collaborators and fresh stores: who sees adverts, what
 * the share card says and where an advert leads. The stores are real, so a test signs a pupil in
 * or completes the entry through them.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { useDistributionStore } from '@/core/entry'
import { useMembershipStore } from '@/core/session/stores'
import type { UserRecord } from '@/core/session/user'
import { createHomePage } from './homeModel'

const navigate = vi.fn()
/**
 * Has a positive book id and grade, so it is taken from the history without a look at the
 * configuration.
 */
const book = { book_id: 132948, grade_id: 2, term: 1 }

function createHome() {
  const parts = { readBookHistory: () => book, saveBookHistory: vi.fn(), queryBook: vi.fn().mockResolvedValue(undefined), fetchShareDetail: vi.fn().mockResolvedValue({ content: '一起读' }) }
  return createHomePage({ ...parts, loadAppConfig: vi.fn(), knownConfig: () => null, navigate })
}

beforeEach(() => setActivePinia(createPinia()))

test.each<[string, UserRecord | null, boolean, boolean]>([
  ['a guest', null, false, false],
  ['a pupil', { userid: 7 }, true, true],
  // A member may turn out to be a partner's: nothing is promised before that is known.
  ['a member', { userid: 7, is_vip: true }, false, true],
])('%s sees adverts before and after the entry is known: %s', (_, user, before, after) => {
  useMembershipStore().syncUser(user)
  const { hasAdverts } = createHome()
  expect(hasAdverts.value).toBe(before)
  useDistributionStore().complete(null)
  expect(hasAdverts.value).toBe(after)
  // Begins the entry anew; the adverts must not flicker while it is processed.
  useDistributionStore().begin('', '')
  expect(hasAdverts.value).toBe(after)
  useDistributionStore().complete({ channel_group: 'pmwq' })
  expect(hasAdverts.value).toBe(after && !user?.is_vip)
})

test('the card names the textbook, in today\'s words once they are there', async () => {
  useMembershipStore().syncUser({ userid: 7 })
  const home = createHome()
  await home.show()
  expect(home.share()).toMatchObject({ title: expect.stringContaining('新学期语文提升计划'), path: '/pages/index/index', params: { book_id: 132948 } })
  // `show` does not wait for the share text, so the built-in title stands first.
  await vi.waitFor(() => expect(home.share().title).toBe('一起读'))
})

test.each([
  ['/pkgLiteracy/pages/gameHall/index?from=ad', { url: '/pkgLiteracy/pages/gameHall/index?from=ad&book_id=132948&grade_id=2&term=1' }],
  ['https://voxbell.example/a?b=1', { url: '/pkgCommon/pages/webview/index', params: { pageUrl: 'https://voxbell.example/a?b=1' } }],
  ['', undefined],
])('the advert for "%s" opens %j', async (path, target) => {
  // The mock is shared by all tests, and for an empty path `lastCall` has to be undefined.
  navigate.mockReset()
  const home = createHome()
  await home.show()
  home.openBanner({ path })
  expect(navigate.mock.lastCall?.[1]).toEqual(target)
})
