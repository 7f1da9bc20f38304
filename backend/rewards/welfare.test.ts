// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { textbooks } from '../content/books.ts'
import { chapter, chaptersOf } from '../libraries/documents/shelf.ts'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

// The name is read back out of the details' text, so this test also depends on the wording 叫“…”
// there: without it the pattern finds nothing and the test throws.
test('every study material that a grade is offered lies in the library, under the name that it tells', async () => {
  const { token } = await server.signIn()
  const ask = async (path: string, params: object) => (await server.call(`/api/product/welfare/${path}`, params, token)).data
  for (const grade_id of [1, 2, 3, 4, 5, 6]) {
    const offered = await ask('list', { grade_id })
    expect(offered.length).toBeGreaterThan(0)
    // One list of names for each textbook of the grade. The text's own title in 《》 is cut off,
    // which leaves names such as 生字描红.
    const sheets = textbooks.filter(book => book.grade_id === grade_id).map(book =>
      chaptersOf(book).flatMap(({ children }) => children).flatMap(({ id }) => chapter(id)!.documents).map(({ title }) => title.replace(/《.+》/, '')))
    for (const { id, thumbnail } of offered) {
      expect((await fetch(thumbnail.replace('localhost', '127.0.0.1'))).status, thumbnail).toBe(200)
      const [, name] = /叫“(.+?)”/.exec((await ask('item', { id })).content)!
      // A sheet missing from a single textbook is enough to fail.
      expect(sheets.filter(names => !names.includes(name!)), `${grade_id} ${name}`).toEqual([])
    }
  }
})
