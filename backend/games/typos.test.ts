// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'
import { typoLevels } from './typoLevels.ts'

/**
 * Hunts stored by one test remain for the others, and each test's numbers build on the seeded
 * hunts.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

const yw = async (path: string, params: object, token: string) => (await server.call(`/api/product/yw/typo/${path}`, params, token)).data

test('every typo stands in its text, differs from what is right and is explained, and slow readers come to the end in time', () => {
  expect([1, 2, 3, 4, 5, 6].map(grade => typoLevels.filter(level => level.grade === grade).length)).toEqual([15, 15, 15, 15, 15, 15])
  for (const { seconds, article: { detail, typo_chars } } of typoLevels) {
    // Indexes run on from the title through all paragraphs, so the map's size is the length of the
    // whole text.
    const characters = new Map(detail.flatMap(({ chars }) => chars).map(({ index, text }) => [index, text]))
    // More than a second and a half for each character: a text of 100 needs over 150 seconds.
    expect(seconds).toBeGreaterThan(1.5 * characters.size)
    expect(typo_chars.length).toBeGreaterThan(2)
    for (const { index, typo, correct, analysis } of typo_chars) {
      // The text itself carries the right character; the wrong one is found only in the list of
      // typos.
      expect(characters.get(index)).toBe(correct)
      expect(typo).not.toBe(correct)
      expect(analysis).toContain(correct)
    }
  }
})

test('a level is passed once all typos are found, which opens the next', async () => {
  const { token } = await server.signIn('无班学生')
  const { list } = await yw('level/list', { grade_id: 3 }, token)
  const article = await yw('article/get', { level_id: list[0].id }, token)
  // Stores a hunt and reads its report back, since storing answers with nothing but the id.
  const play = async (found_indexes: unknown[], error_count = 0, level_id = list[0].id) => {
    const { id } = await yw('record/store', { level_id, article_id: article.id, duration: 12, found_indexes, error_count }, token)
    return yw('record/query', { record_id: id }, token)
  }
  // Typos are reported by their place in the list, not by their index in the text.
  const all = article.typo_chars.map((_: unknown, place: number) => place)
  // The repeated 0, the place out of range and the text are dropped; one typo found isn't enough
  // to pass.
  expect(await play([0, 0, 99, 'x'])).toMatchObject({ result: 0, stars: 0, found_indexes: [0] })
  // Levels without any result are left out, so a single failed try gives a list of one.
  expect(await yw('level/status', { grade_id: 3 }, token)).toEqual({ list: [{ level_id: 301, stars: 0, status: 0 }] })
  // One of the four others has also failed once, and still counts as one who did better.
  await yw('record/store', { level_id: list[0].id, duration: 12, found_indexes: [] }, (await server.signIn('班级学生')).token)
  // Three errors leave one star. Of four other players only the classmate with four errors, also
  // at one star but slower, is beaten: 1 of 4 is 25.
  expect(await play(all, 3)).toMatchObject({ result: 1, stars: 1, exceed: 25, next_level: { id: 302 } })
  expect(await play(all)).toMatchObject({ stars: 3, exceed: 100 })
  // Level 315 is the last of its grade, and the next grade isn't offered.
  expect(await play([], 0, 315)).not.toHaveProperty('next_level')
  expect((await yw('level/status', { grade_id: 3 }, token)).list[0]).toEqual({ level_id: 301, stars: 3, status: 1 })
})

test('a hint is paid for with points', async () => {
  const [rich, poor] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  const buy = ({ token }: { token: string }, goods_id = 101) => server.call('/api/product/user/point/exchange/goods', { goods_id }, token)
  const balance = async () => (await server.call('/api/product/user/point/info', {}, rich.token)).data.info.total_usable_point
  const before = await balance()
  // The entries are awaited in order, so the balance is read after all three attempts; only the
  // first may have cost anything.
  expect([(await buy(rich)).code, (await buy(rich, 999_999)).code, (await buy(poor)).msg, await balance()]).toEqual([200, 404, 'mirel不足', before - 10])
  expect((await server.call('/api/product/user/point/record/list', {}, rich.token)).data.list[0]).toMatchObject({ title: '错别字提示', deduct_point: 10 })
})
