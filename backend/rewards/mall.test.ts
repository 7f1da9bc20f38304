// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { PUPIL } from '../accounts.ts'
import { startTestServer, type TestServer } from '../testing.ts'

const POINTS = '/api/product/user/point/'
/**
 * Shared by the tests below, so purchases and news of one are still there in the next.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

const as = async (name: string) => {
  const { token } = await server.signIn(name)
  // Short names belong to the points calls, paths with a leading slash are sent as they are.
  return (path: string, params: object = {}) => server.call(path.startsWith('/') ? path : POINTS + path, params, token)
}

test('a purchase that is asked for again with its key is paid once, and one that is too dear not at all', async () => {
  const ask = await as('班级学生')
  const points = async () => (await ask('info')).data.info.total_usable_point
  expect((await ask('exchange/goods', { goods_id: 28, repeat_key: 'bicycle' })).code).toBe(400)
  // Both attempts succeed, but the second must only repeat the first answer.
  for (let attempt = 0; attempt < 2; attempt++) expect((await ask('exchange/goods', { goods_id: 403, repeat_key: 'sprout' })).code).toBe(200)
  // The pupil had 60, and the frame costs 40.
  expect(await points()).toBe(20)
  // A new key makes it a new purchase, and 20 points don't pay for 40.
  expect((await ask('exchange/goods', { goods_id: 403, repeat_key: 'again' })).code).toBe(400)
  expect(await points()).toBe(20)
  expect((await ask('record/list', { page: 1 })).data.list[0]).toMatchObject({ title: '头像框：嫩芽', type: 2, is_add: false, deduct_point: 40 })
})

test('others hear of what was exchanged, once, and of nothing that was refused or is no gift', async () => {
  const [ask, other] = [await as('内部用户'), await as('无班学生')]
  const news = async () => (await other('exchange/record/ads')).data.list
  // Kept for comparison, as the news may hold entries from before this test.
  const earlier = await news()
  for (let attempt = 0; attempt < 2; attempt++) await ask('exchange/goods', { goods_id: 17, repeat_key: 'umbrella' })
  // 401 is a frame, which is no gift, and 101 is the hint of the typo hunt, which isn't in the
  // goods at all.
  const [owned, hint] = [401, 101]
  for (const goods_id of [owned, hint]) await ask('exchange/goods', { goods_id })
  // Two attempts with one key make one entry, and it stands before the earlier ones.
  expect(await news()).toEqual([{ user: '内部用户', avatar: '', goods: '晴雨两用伞' }, ...earlier])
})

test('an exchanged decoration is worn at once, and others of one\'s own can be put on', async () => {
  const ask = await as('内部用户')
  const worn = async () => (await ask('/api/product/user/info/get')).data
  await ask('exchange/goods', { goods_id: 402 })
  expect(await worn()).toMatchObject({ avatar_frame_img: expect.stringContaining('frame-stars') })
  // Frames are sent as type 4 and titles as type 3. Frame 401 belongs to this pupil already, so it
  // is put on without an exchange.
  expect((await ask('/api/product/user/costume/set', { goods_id: 401, goods_type: 4 })).data.avatar_frame_img).toContain('frame-garland')
  expect(await worn()).toMatchObject({ avatar_frame_img: expect.stringContaining('frame-garland'), honor_title_img: '' })
  // Title 302 was never exchanged by this pupil, so it can't be worn.
  expect((await ask('/api/product/user/costume/set', { goods_id: 302, goods_type: 3 })).code).toBe(400)
})

test('what a pupil wears moves with the server, also if a former version kept it', async () => {
  // Needs a server of its own, because the address is fixed at the start.
  const moved = await startTestServer({
    address: 'https://moved.example',
    // The picture was kept with its full address. The answer must have the new host before the
    // same path, while a title that isn't there stays empty and doesn't turn into a bare host.
    prepare: ({ accounts }) => void accounts.update(PUPIL, { avatar_frame_img: 'http://localhost:8100/cos/frame.png' }),
  })
  const { avatar_frame_img, honor_title_img } = await moved.signIn('班级学生')
  expect([avatar_frame_img, honor_title_img]).toEqual(['https://moved.example/cos/frame.png', ''])
  // afterAll closes only the shared server.
  await moved.close()
})

test('the mall has goods for every purse, and coupons only for the shop\'s own pupils', async () => {
  const ask = await as('无班学生')
  // A max_point of 0 sets no upper limit and an empty `types` leaves nothing out, or the first
  // query couldn't fill a page.
  const list = async (query: object) => (await ask('goods/list', { page: 1, per_page: 20, types: [], min_point: 0, max_point: 0, ...query })).data.list
  const counts = await Promise.all([{}, { page: 2 }, { types: [2], page: 2 }, { types: [2], max_point: 10000 }, { types: [2], min_point: 50000 }, { types: [1] }, { types: [1], channel: '晨光书店' }].map(async query => (await list(query)).length))
  // Without the channel there are 28 gifts and 9 decorations, 37 in all, so 20 and 17. Gifts alone
  // leave 8 for the second page; 11 of them cost up to 10000 and 4 at least 50000. The two coupons
  // appear only with their channel.
  expect(counts).toEqual([20, 17, 8, 11, 4, 0, 2])
  const [cover] = await list({ types: [2] })
  expect(cover).toMatchObject({ name: '生字描红卡', vip_point_num: 0 })
  await ask('exchange/goods', { goods_id: cover.id })
  // A free gift goes to each pupil once. No key is sent, so this is a second request and not a
  // repeated one.
  expect((await ask('exchange/goods', { goods_id: cover.id })).code).toBe(400)
})

test('every picture of the mall is there', async () => {
  const ask = await as('无班学生')
  // A page of 100 holds the whole catalogue, and the channel brings in the coupons.
  const { list } = (await ask('goods/list', { per_page: 100, channel: '晨光书店' })).data
  const addresses = list.flatMap(({ cover, show_img }: { cover: string, show_img?: string }) => show_img ? [cover, show_img] : [cover]) as string[]
  // Missing pictures are collected by address, so a failure names them all at once.
  const missing = await Promise.all(addresses.map(async address => (await fetch(address.replace('localhost', '127.0.0.1'))).ok ? '' : address))
  expect(missing.filter(Boolean)).toEqual([])
})
