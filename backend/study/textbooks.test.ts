// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { stages } from '../content/books.ts'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
// One server serves the whole suite, so what one test stores is still there for the next.
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

/**
 * Plain GET without a signature, for the JSON files; `server.call` posts a signed body instead.
 */
const json = async <T>(path: string) => await (await fetch(server.url + path)).json() as T
const fetchPart = (address: string) => fetch(address.replace('localhost', '127.0.0.1'), { headers: { range: 'bytes=0-99' } })

/**
 * Goes from the configured grade and term to the first book on the shelf that has both, then to
 * its chapters. If no book matched, the destructuring would throw, and the tests built on this
 * would stop here.
 */
async function defaultBook() {
  const { grade, term } = await json<{ grade: number, term: number }>('/qz-config/vxbl/config.json')
  const { book_id } = stages.flatMap(stage => stage.books).find(book => book.grade_id === grade && book.term === term)!
  return (await server.call('/api/product/yw/chapters/get', { book_id })).data
}

test('a guest opens the default textbook, finds 静夜思 in its first unit and hears it', async () => {
  const [unit] = (await defaultBook()).chapter
  const row = unit.children.find((child: { name: string }) => child.name === '静夜思')
  // The row has two numbers: its `id` asks for the lesson, and its `aid` has to come back as the
  // article's id.
  const { data } = await server.call('/api/product/yw/article/catalog/get', { chapter_id: row.id })
  const article = data.catalogs.find((entry: { type: string }) => entry.type === 'articles').data
  expect(article).toMatchObject({ id: row.aid, is_short_article: 1, need_recite: 1 })
  for (const reader of article.readers) {
    const answer = await fetchPart(reader.audio)
    // 206 shows that the range was honoured; a server that ignores it would answer 200 with the
    // whole file.
    expect([answer.status, answer.headers.get('content-type')]).toEqual([206, 'audio/mpeg'])
  }
})

test('further reading, texts by their own id and the film are there; what is missing is refused', async () => {
  const children = (await defaultBook()).chapter.flatMap((unit: { children?: object[] }) => unit.children ?? [])
  const unit = children.find((child: { catalog?: string }) => child.catalog === 'unit')
  const { data } = await server.call('/api/product/yw/catalog/get', { catalog_id: unit.id })
  const [{ id, name }] = data.catalogs_arr
  // The id from the unit's list is asked for on its own, and its title has to be the name in the
  // list.
  expect((await server.call('/api/product/yw/article/item/get', { id })).data.title).toBe(name)

  const goose = children.find((child: { name: string }) => child.name === '咏鹅')
  const film = await server.call('/api/product/yw/article/video/url', { article_id: goose.aid })
  expect((await fetchPart(film.data.video_url)).headers.get('content-type')).toBe('video/mp4')
  // A refusal is read from `code` in the body, since `call` doesn't look at the HTTP status.
  expect(await server.call('/api/product/yw/chapters/get', { book_id: 1 })).toMatchObject({ code: 404, data: null })
})

test.each([88, 3900001, 3900101])('book %i belongs to no term, so the app takes it for no textbook', async (book_id) => {
  // The book is still answered: with a refusal `data` would be null, and reading `term` would
  // throw.
  expect((await server.call('/api/product/yw/chapters/get', { book_id })).data.term).toBe(0)
})

test('every cover on the shelf is a picture', async () => {
  const shelf = await json<{ books: { cover: string }[] }[]>('/qz-config-build/vxbl/stagebook.json')
  const answers = await Promise.all(shelf.flatMap(stage => stage.books).map(book => fetchPart(book.cover)))
  // The set folds equal types into one, so a single cover of another type adds an entry and fails
  // the comparison.
  expect(new Set(answers.map(answer => answer.headers.get('content-type')))).toEqual(new Set(['image/png']))
})

test('a star belongs to who listened, and goes out when the book is reset', async () => {
  const [listener, other] = [await server.signIn('班级学生'), await server.signIn('无班学生')]
  const { book_id, chapter: [unit] } = await defaultBook()
  const article_id = unit.children[0].aid
  // Sends the listener's userid with either token, so only the token can make the two answers
  // differ.
  const learning = async (who: { token: string }) => (await server.call('/api/product/yw/learning/query/v3', { userid: listener.userid, book_id }, who.token)).data

  // The body names the other pupil, but the token is the listener's, and the star has to follow
  // the token.
  await server.call('/api/product/yw/learning/store', { userid: other.userid, action: 'listen', book_id, article_id, title: '' }, listener.token)
  expect(await learning(listener)).toEqual({ light_ups: { [article_id]: ['listen'] }, latest: { article_id } })
  expect(await learning(other)).toEqual({ light_ups: {}, latest: null })

  await server.call('/api/product/yw/learning/reset', { book_id }, listener.token)
  expect((await learning(listener)).light_ups).toEqual({})
})

test('a book tells how many pupils have studied it, and nothing before the first', async () => {
  // A server of its own, because the test before has already stored a listening on the shared one.
  const classroom = await startTestServer()
  const learners = async (book_id: number) => (await classroom.call('/api/product/yw/chapters/get', { book_id })).data.learn_num
  const { book_id, chapter: [unit] } = await defaultBook()
  expect(await learners(book_id)).toBeUndefined()
  for (const name of ['班级学生', '无班学生']) {
    const { token } = await classroom.signIn(name)
    // Two pupils with two texts make four calls, yet 2 is expected below: pupils count, not texts.
    for (const { aid } of unit.children.slice(0, 2)) await classroom.call('/api/product/yw/learning/store', { action: 'listen', book_id, article_id: aid }, token)
  }
  // Only `Date` is faked, so real timers and the network go on. The server runs in this process
  // and moves 61 minutes ahead together with the timestamps of the calls.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 61 * 60_000 })
  expect([await learners(book_id), await learners(139442)]).toEqual([2, undefined])
  vi.useRealTimers()
  await classroom.close()
})

test('nobody lights a reading star by saying so', async () => {
  const { token } = await server.signIn()
  expect((await server.call('/api/product/yw/learning/store', { action: 'read', article_id: 500101 }, token)).code).toBe(400)
})
