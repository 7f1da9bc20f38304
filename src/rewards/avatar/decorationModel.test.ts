/*
 * Runs the decoration model against a stubbed API, with two frames, of which the second is owned,
 * and one title. Each test opens a fresh model and acts as the page would: select, confirm,
 * exchange, close. Most of them look at the frame that is shown, since it comes either from the
 * selection or from the profile.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import type { UserRecord } from '@/core/session/user'
import { dialogs } from '@/platform/dialogs'
import { AvatarDecorationModel } from './decorationModel'

const user: UserRecord = { userid: 7, avatar_frame_img: 'old-frame' }
/**
 * Everything costs 100 points, exactly what the pupil has by default, so an exchange just
 * succeeds.
 */
const decoration = (id: number, type: number, name: string, is_exchange = false) => ({ id, type, name, cover: '', show_img: `image-${id}`, vip_point_num: 100, is_exchange })
/**
 * The second name has no '：' and therefore gets the general label 装饰.
 */
const frames = [decoration(1, 4, '头像框：星光'), decoration(2, 4, '花环', true)]
const titles = [decoration(3, 3, '称谓：小诗人')]
const api = { profile: vi.fn(), goods: vi.fn(), info: vi.fn(), exchange: vi.fn(), wear: vi.fn() }

let isHidden: boolean
const open = async () => {
  // `dressed` is replaced so that the signed-in user is not refreshed for real.
  const model = AvatarDecorationModel({ isHidden: () => isHidden, user: () => user, api, dressed: async () => {} })
  await model.show()
  return model
}

beforeEach(() => {
  setActivePinia(createPinia())
  dialogs.toast = null
  isHidden = false
  api.profile.mockReset().mockResolvedValue(user)
  api.goods.mockReset().mockImplementation(async (type: number) => type === 4 ? frames : titles)
  api.info.mockReset().mockResolvedValue({ info: { total_usable_point: 100 } })
  api.exchange.mockReset().mockResolvedValue(null)
  api.wear.mockReset().mockResolvedValue({ avatar_frame_img: 'image-2' })
})

// Opening another tab drops the selection, so the frame returns to that of the profile, and a
// title tried on afterwards leaves the frame alone.
test('a decoration is tried on until another tab is opened', async () => {
  const model = await open()
  expect(model.items.value.map(({ label }) => label)).toEqual(['星光', '装饰'])
  model.select(model.items.value[0]!)
  expect([model.frame.value, model.honor.value]).toEqual(['image-1', ''])
  model.selectTab(3)
  expect(model.frame.value).toBe('old-frame')
  model.select(model.items.value[0]!)
  expect([model.frame.value, model.honor.value]).toEqual(['old-frame', 'image-3'])
})

test('what is owned is worn, everything else is exchanged, told also to who was away, and stays on', async () => {
  const model = await open()
  model.select(model.items.value[1]!)
  model.confirmSelection()
  await vi.waitFor(() => expect([model.frame.value, model.state.selected, model.state.busy]).toEqual(['image-2', null, false]))

  model.select(model.items.value[0]!)
  model.confirmSelection()
  const exchanging = model.exchange()
  // The page is hidden before the exchange is answered. Its success must not show while the page
  // is away, but wait for the next showing.
  model.hide()
  await exchanging
  expect(model.state).toMatchObject({ exchangeStep: '', busy: false })
  await model.show()
  expect(model.state.exchangeStep).toBe('success')
  // With the profile failing from here on, the new frame can only come from what `closeExchange`
  // writes into the state itself.
  api.profile.mockRejectedValue(new Error('offline'))
  model.closeExchange()
  expect(model.frame.value).toBe('image-1')
})

// The place picks the decoration: 1 is owned and is worn at once, 0 has to be exchanged first.
test.each([['worn', 1, 'image-2'], ['exchanged', 0, 'image-1']])('what is %s while an older profile is still on its way stays on, and is the pupil\'s', async (_, place, frame) => {
  const model = await open()
  const answers: (() => void)[] = []
  // The goods never arrive, so the mark of ownership checked at the end cannot come from a new
  // list.
  api.goods.mockReturnValue(new Promise(() => {}))
  // Each profile request stays open until the test answers it, always with the old frame.
  api.profile.mockImplementation(() => new Promise((resolve) => { answers.push(() => resolve(user)) }))
  model.hide()
  void model.show()
  model.select(model.items.value[place]!)
  model.confirmSelection()
  await model.exchange()
  model.closeExchange()
  await vi.waitFor(() => expect([model.frame.value, answers.length]).toEqual([frame, 2]))
  // The oldest request is answered last of all, and must not bring the old frame back.
  answers[0]!()
  await Promise.resolve()
  expect([model.frame.value, model.items.value[place]!.is_exchange]).toEqual([frame, true])
})

test('too few points are told without asking the server', async () => {
  // 90 points against a price of 100: the model decides this from the balance it already holds.
  api.info.mockResolvedValue({ info: { total_usable_point: 90 } })
  const model = await open()
  model.select(model.items.value[0]!)
  model.confirmSelection()
  await model.exchange()
  expect([model.state.exchangeStep, api.exchange.mock.calls.length]).toEqual(['insufficient', 0])
})

// The profile is still loaded for such a member; only the goods are left out.
test('a partner\'s member is asked for nothing', async () => {
  isHidden = true
  const model = await open()
  expect([model.name.value, api.goods.mock.calls.length]).toEqual(['', 0])
})
