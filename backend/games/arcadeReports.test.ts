// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

/**
 * One server serves all tests here, so what one test stores is still there in the next.
 */
let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

const BOOK = 132948
const GIFTS_OF_THE_WIND = 500111
const MOLE_HOMEWORK = 8115

interface GameWord { id: number, value: string, py: string }

/**
 * Binds the token to `ask`, so that two pupils can take turns within one test.
 */
async function as(name: string) {
  const { token, userid } = await server.signIn(name)
  return { userid, ask: async (path: string, params: object) => server.call(`/api/${path}`, params, token) }
}

test('a game is stored once, shown to others with its words, and finishes a lesson in this game only', async () => {
  const [player, friend] = [await as('无班学生'), await as('班级学生')]
  const { words } = (await player.ask('product/yw/article/words/get', { article_id: GIFTS_OF_THE_WIND })).data as { words: GameWord[] }
  // Only the first word has an error, and only the first two were asked, four times each; the
  // others carry a total_count of 0.
  const list = words.map(({ id }, i) => ({ id, error_count: i ? 0 : 1, total_count: i < 2 ? 4 : 0 }))
  // The book's id goes out as a string, yet the list of finished texts is asked for with a number:
  // `create` has to convert it before storing.
  const game = { game_type: 'defense', book_id: String(BOOK), article_id: GIFTS_OF_THE_WIND, duration: 65, stars: 3, list, repeat_key: 'a-battle' }
  const { id } = (await player.ask('product/yw/game/report/create', game)).data
  // The same repeat_key must bring back the first id instead of a second game.
  expect((await player.ask('product/yw/game/report/create', game)).data.id).toBe(id)

  const report = (await friend.ask('product/yw/game/report/query', { id })).data
  expect(report).toMatchObject({ product_user_id: player.userid, user_name: '无班学生', duration: 65, error_item_count: 1, book: { name: '二年级上册' } })
  // The game was sent with ids and counts only, so word and pinyin must come from the server.
  expect(report.result_detail.list.slice(0, 2)).toEqual([
    { id: words[0]!.id, word: '风', chinese: 'fēng', error_count: 1, total_count: 4 },
    { id: words[1]!.id, word: '是', chinese: 'shì', error_count: 0, total_count: 4 },
  ])

  const finished = async (game_type: string) => (await player.ask('product/yw/game/checked/article/list', { book_id: BOOK, game_type })).data.list
  expect(await finished('defense')).toEqual([GIFTS_OF_THE_WIND])
  expect(await finished('balloon')).toEqual([])
  // Every object inherits `toString`, so only a check for own keys refuses this game type. The new
  // repeat_key keeps it from counting as a repetition.
  expect((await player.ask('product/yw/game/report/create', { ...game, game_type: 'toString', repeat_key: 'b' })).code).toBe(400)
})

test('an arcade game is played with whole words and handed in as homework', async () => {
  const { ask } = await as('班级学生')
  const { sections } = (await ask('teach/homework/sections', { homework_id: MOLE_HOMEWORK })).data as { sections: GameWord[] }
  expect(sections.every(({ value, py }) => value && py)).toBe(true)
  const list = sections.map(({ id }, i) => ({ id, error_count: i ? 0 : 2 }))
  // Without a book the report has to find one through its words, which the next line checks.
  const { id } = (await ask('product/yw/game/report/create', { game_type: 'whack_a_mole', book_id: 0, duration: 50, stars: 3, list })).data
  expect((await ask('product/yw/game/report/query', { id })).data.book).toMatchObject({ book_id: BOOK })
  // The homework's own sections stay empty; record_id points to the game that was just stored.
  const hand = { homework_id: MOLE_HOMEWORK, memberid: 7001, record_id: id, sections: [], duration: 50 }
  const { record_id } = (await ask('teach/homework/submit/yw', hand)).data
  expect((await ask('teach/homework/record/item', { record_id })).data).toMatchObject({ record_id: id, score: 88, duration: 50 })
})

test('classmates have played, too, and their reports can be opened from the rank', async () => {
  const { ask } = await as('班级学生')
  const { list } = (await ask('teach/homework/rank', { homework_id: MOLE_HOMEWORK, memberid: 7001 })).data
  // The error count in the rank and the one in the report must agree, though they come from two
  // different answers.
  const { nickname, record_id, error_words_count } = list.at(-1)
  const report = (await ask('product/yw/game/report/query', { id: record_id })).data
  expect(report).toMatchObject({ game_type: 'whack_a_mole', user_name: nickname, error_item_count: error_words_count, result_detail: { list: expect.arrayContaining([expect.objectContaining({ chinese: 'tiān' })]) } })
})
