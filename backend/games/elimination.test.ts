// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

const BOOK = 132948
const GOOSE = 600103

test('a game is kept for its player, told to others, and finishes a lesson once all its characters are cleared', async () => {
  const [player, friend] = [await server.signIn('无班学生'), await server.signIn('班级学生')]
  // The player's token is the default; another pupil is passed as a third argument.
  const call = (path: string, params: object, { token } = player) => server.call(`/api/product/yw/${path}`, params, token)
  const finished = async () => (await call('game/xxl/catalog/get', { book_id: BOOK })).data.catalog_id

  // With no word_ids given, the answer holds the characters of the whole lesson.
  const { words, book_id, catalog_id } = (await call('words/get', { catalog_id: GOOSE, word_ids: [] })).data
  // The first two characters get three errors each. The report must count 2 characters, not 6
  // errors.
  const word_detail = words.map(({ id, value, py }: { id: number, value: string, py: string }, i: number) => ({ id, value, py, complete_at: i, err_count: i < 2 ? 3 : 0 }))
  const record = { book_id, catalog_id, catalog_name: '咏鹅', duration: 40, stars: 3 }
  // One character is missing here, so the lesson mustn't count as finished yet.
  await call('game/xxl/create', { ...record, word_detail: word_detail.slice(1) })
  expect(await finished()).toEqual([])
  const { id } = (await call('game/xxl/create', { ...record, word_detail })).data
  expect(await finished()).toEqual([GOOSE])

  const seen = (await call('game/xxl/detail', { id }, friend)).data
  expect(seen).toMatchObject({ user_id: player.userid, user_name: '无班学生', word_count: 11, word_err_count: 2, stars: 3 })
  // No group was sent, so the field has to be absent from the answer.
  expect(seen).not.toHaveProperty('word_group_id')
  // A game without a single known character is refused.
  expect((await call('game/xxl/create', { ...record, word_detail: [] })).code).toBe(400)
})

test('a lesson stays finished when characters join it', async () => {
  const { token } = await server.signIn('无班学生')
  const call = (path: string, params: object) => server.call(`/api/product/yw/${path}`, params, token)
  // This lesson is from another book than the one above, because the server still holds the same
  // pupil's earlier games and the final list must contain this lesson alone.
  const [firstGrade, fallenTeeth] = [119480, 600551]
  const { words } = (await call('words/get', { catalog_id: fallenTeeth, word_ids: [] })).data
  // Leaves out the character that joined the lesson later, as in a game played before it came.
  const before = words.filter(({ value }: { value: string }) => value !== '他')
  // Makes sure that the lesson still has its eight other characters, so that the game below clears
  // everything that is asked for.
  expect(before).toHaveLength(8)
  await call('game/xxl/create', { book_id: firstGrade, catalog_id: fallenTeeth, catalog_name: '你的牙呢', duration: 40, stars: 3, word_detail: before })
  expect((await call('game/xxl/catalog/get', { book_id: firstGrade })).data.catalog_id).toEqual([fallenTeeth])
})
