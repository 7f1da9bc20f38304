// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

test('what the pages around the app link to exists', async () => {
  const seen = new Set(['agreement', 'privacy', 'feedback', 'help', 'about', 'cooperation', 'official-account'].map(name => `/web/${name}.html`))
  // The loop over a Set also visits what is added while it runs, so this follows links from page
  // to page until no new address turns up, and fetches a repeated link once.
  for (const address of seen) {
    const answer = await fetch(server.url + address)
    expect(answer.status, address).toBe(200)
    if (!answer.headers.get('content-type')?.includes('html')) continue
    for (const [, found] of (await answer.text()).matchAll(/(?:href|src)="(\/[^"]+)"/g)) seen.add(found!)
  }
  expect(seen).toContain('/inside-page/article/microphone')
})

test('a message is kept as it was written; an empty one is asked for again', async () => {
  // Redirects aren't followed, so the tests can see which page the answer points to.
  const write = (fields: Record<string, string>) => fetch(`${server.url}/web/feedback.html`, { method: 'POST', body: new URLSearchParams(fields), redirect: 'manual' })
  const kept = await write({ topic: '内容有错', text: ' 第 3 课 <b>少</b>了一个字 & 标点 ', contact: 'a@b.example' })
  expect(kept.headers.get('location')).toBe('/web/received.html')
  expect((await write({ text: '  ' })).headers.get('location')).toBe('/web/feedback.html')
  // Exactly at the limits: 99 lines of 9 characters and a break make 990, and 10 more make 1000.
  // With breaks counted as two characters it would be 1099, and the end would be cut off.
  const [text, contact] = [`${'字'.repeat(9)}\n`.repeat(99) + '字'.repeat(10), '字'.repeat(100)]
  expect((await write({ topic: '账号与隐私', text: text.replaceAll('\n', '\r\n'), contact })).headers.get('location')).toBe('/web/received.html')
  // Each & is sent as %26, so this body takes some three million bytes.
  expect((await write({ text: '&'.repeat(1_000_000) })).status).toBe(413)
  expect(await server.control('messages')).toEqual([
    { topic: '内容有错', text: '第 3 课 <b>少</b>了一个字 & 标点', contact: 'a@b.example', at: expect.any(Number) },
    { topic: '账号与隐私', text, contact, at: expect.any(Number) },
  ])
})
