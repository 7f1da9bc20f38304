// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
// Both tests talk to this one server, so links stored by the first are still there in the second.
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

test('a link leads anybody to the page that was shared, also with the words behind it', async () => {
  const { token } = await server.signIn()
  const scheme = (path: string) => server.call('/api/product/gen/miniapp/url/scheme', { identifier: 'vxbl', path, query: 'scoreid=5&puid=u' }, token)
  // The slash in front is cut off before the page is stored, which is why the next line expects
  // the path without it.
  const { id } = (await scheme('/pkgReading/pages/score/index')).data
  expect((await server.call('/api/product/scheme/url/item', { id })).data).toEqual({ path: 'pkgReading/pages/score/index', query: 'scoreid=5&puid=u' })
  // The id is 32 hex digits, and what follows them is dropped. Following the redirect would hide
  // the location header.
  const answer = await fetch(`${server.url}/web/open?id=${id}${encodeURIComponent('查看练习')}`, { redirect: 'manual' })
  expect(answer.headers.get('location')).toMatch(new RegExp(`/#/pages/redirect/index\\?scene=${id}$`))
  // An address with a scheme doesn't begin with pages or pkg, hence 400; no link has the id x,
  // hence 404.
  expect([(await scheme('https://elsewhere.example/')).code, (await server.call('/api/product/scheme/url/item', { id: 'x' })).code]).toEqual([400, 404])
})

test('the pictures of shared cards exist', async () => {
  const addresses = await Promise.all([1, 2, 4, 5, 9, 10].map(async type => (await server.call('/api/product/share/detail', { type })).data.image_url as string))
  const stored = ['default_user_logo', 'banner-Group-4435-2x-yw'].map(name => `${server.url}/cos/yw-static/images/${name}.png`)
  const answers = await Promise.all([...addresses, ...stored].map(address => fetch(address.replace('localhost', '127.0.0.1'))))
  // Six card pictures and two stored ones.
  expect(answers.map(answer => answer.status)).toEqual(Array(8).fill(200))
})
