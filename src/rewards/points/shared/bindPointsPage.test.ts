/*
 * Binds the model of a goods page to a hand-made page and lets the channel change while an
 * exchange is still open. The goods must be asked for again with the new channel, and the payment
 * must nevertheless finish, open the web page once and lower the balance.
 */
import { mount } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { expect, test, vi } from 'vitest'
import { useDistributionStore } from '@/core/entry/distribution'
import { emitPage, type Page } from '@/platform/page'
import { pageKey } from '@/platform/usePage'
import { createGoodsDetail } from '../goods/goodsDetail'
import { bindPointsPage } from './bindPointsPage'

// Vitest hoists this above the imports, so the stub is in place before `bindPointsPage` is loaded.
vi.mock('@/core/app/bootstrap', () => ({ ensureBootstrap: async () => {} }))

test('a channel that becomes known during an exchange brings its own goods, and loses nothing that is being paid for', async () => {
  setActivePinia(createPinia())
  const entry = useDistributionStore()
  let paid = () => {}
  const api = {
    info: vi.fn(async () => ({ info: { total_usable_point: 100 } })),
    ads: async () => ({}),
    detail: vi.fn(async () => ({ id: 5, name: '书签', cover: '', type: 2, vip_point_num: 30 })),
    // Stays open until the test calls `paid`, which leaves room for the channel to change.
    exchange: () => new Promise<null>((resolve) => { paid = () => resolve(null) }),
    wish: async () => null,
  }
  const openWeb = vi.fn()
  const model = createGoodsDetail({ channel: () => entry.assocDistributor?.channel, user: () => ({ userid: 7 }), api, openWeb })
  model.load({ goods_id: '5' })
  const page = { id: 1, query: { goods_id: '5' }, listeners: {} } as unknown as Page
  const view = mount({ setup: () => void bindPointsPage(model), render: () => null }, { global: { provide: { [pageKey as symbol]: page } } })
  emitPage(page, 'show')
  await vi.waitFor(() => expect(model.detail.value).not.toBeNull())

  model.confirm()
  void model.exchange()
  entry.assocDistributor = { channel: '晨光书店' }
  // The reload has to be under way before the payment ends, or the two wouldn't overlap.
  await vi.waitFor(() => expect(api.detail.mock.lastCall).toEqual([5, { userid: 7 }, '晨光书店']))
  paid()
  await vi.waitFor(() => expect(openWeb).toHaveBeenCalledOnce())
  // 100 less the price of 30.
  expect(model.account.state.points).toBe(70)
  view.unmount()
})
