// @vitest-environment node
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { Store } from './store.ts'
import { startTestServer, type TestServer } from './testing.ts'

/**
 * Runs sign-up, sign-in and the list of names over HTTP against a server on a temporary folder.
 * The same `start` opens it at first and again for the restart, so both times it finds the same
 * data. It also replaces `server` and `store`, which the helpers read only when called, so they
 * reach the server that runs now.
 */
const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
let server: TestServer
let store: Store

const start = async () => { server = await startTestServer({ data, prepare: world => void (store = world.store) }) }
beforeAll(start)
beforeEach(() => server.reset())
afterAll(async () => {
  await server.close()
  rmSync(data, { recursive: true })
})

async function signUp(name?: string): Promise<{ id?: number, error?: string }> {
  const answer = await fetch(`${server.url}/phone/messaging/accounts`, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify({ name }) })
  return await answer.json() as { id?: number, error?: string }
}
const names = async () => (await (await fetch(`${server.url}/phone/messaging/accounts`)).json() as { name: string }[]).map(({ name }) => name)

test('whoever writes a name that nobody has gets an account, which a restart doesn\'t take away', async () => {
  // Made one after the other, because the list puts the latest newcomer first: Anna, then 小 雨,
  // then the first seed.
  const ids = [await signUp(' 小 雨 '), await signUp('Anna')].map(({ id }) => id!)
  // The made-up classmates have lower ones.
  expect(Math.min(...ids)).toBeGreaterThan(1_000_000)
  // Taken before the restart and used after it, so the session has to outlive it as well.
  const { token } = await server.signIn('小 雨')
  await server.close()
  await start()
  expect((await server.call('/api/product/user/info/get', {}, token)).data).toMatchObject({ userid: ids[0], nickname: '小 雨' })
  expect((await names()).slice(0, 3)).toEqual(['Anna', '小 雨', '班级学生'])
})

// The first four differ from a known name only in spacing, a look-alike character, an invisible
// one or case. The long name has eleven characters, and `undefined` drops out of the JSON, so no
// name is sent at all.
test.each([
  ['小雨', '已经有“小 雨”了'],
  ['⼩雨', '已经有“小 雨”了'],
  ['小\u200b雨', '已经有“小 雨”了'],
  ['ANNA', '已经有“Anna”了'],
  ['班级学生', '已经有“班级学生”了'],
  ['一二三四五六七八九十一', '不能超过10个字符'],
  [' \u3164', '请写下名字'],
  [undefined, '请写下名字'],
])('the name "%s" is refused with a sentence: %s', async (name, sentence) => {
  for (const known of ['小 雨', 'Anna']) await signUp(known)
  expect(await signUp(name)).toEqual({ error: expect.stringContaining(sentence) })
  // Seven seeds and the two from above: the refused name has added nobody.
  expect(await names()).toHaveLength(9)
})

test('an account that the disk has damaged keeps nobody else from signing in', async () => {
  const told = vi.spyOn(console, 'error').mockImplementation(() => {})
  const { id } = await signUp('小雨')
  await signUp('乐乐')
  // JSON that breaks off can't be parsed, so this row is passed over when accounts are listed.
  store.database.exec(`UPDATE accounts SET document = '{"userid' WHERE key = '${id}'`)
  expect((await names()).slice(0, 2)).toEqual(['乐乐', '班级学生'])
  // The list no longer holds the first 小雨, so the name is free, but its number must not be given
  // out again.
  expect((await signUp('小雨')).id).not.toBe(id)
  expect(told).toHaveBeenCalledWith(expect.stringContaining(`"${id}" of "accounts"`))
})
