// @vitest-environment node
import { mkdtempSync, readdirSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { Store } from './store.ts'
import { startTestServer, type TestServer } from './testing.ts'

const INFO = '/api/product/user/info/get'
let server: TestServer

beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

test('a signed call finds its user by the token alone', async () => {
  const { token, userid } = await server.signIn('内部用户')
  expect(await server.call(INFO, { userid: 1 }, token)).toMatchObject({ code: 200, data: { userid, nickname: '内部用户' } })
  expect(JSON.stringify(await server.call(INFO, {}, token))).not.toContain(token)
})

test('a wrong signature, an unknown call and a missing session are refused in the envelope', async () => {
  const unsigned = await fetch(server.url + INFO, { method: 'POST', headers: { 'content-type': 'application/json' }, body: '{"sign":"0"}' })
  expect([unsigned.status, (await unsigned.json() as { code: number }).code]).toEqual([200, 403])
  expect((await server.call('/api/nothing')).code).toBe(404)
  expect((await server.call(INFO)).code).toBe(601)
})

test('a revoked session is over for every call', async () => {
  const { token } = await server.signIn()
  await server.revoke({ token })
  expect((await server.call(INFO, {}, token)).code).toBe(601)
})

test('planned outcomes come once, and every call is remembered', async () => {
  const { token } = await server.signIn()
  await server.answer(INFO, 500, '坏了')
  await server.drop(INFO)
  expect(await server.call(INFO, {}, token)).toMatchObject({ code: 500, msg: '坏了' })
  await expect(server.call(INFO, {}, token)).rejects.toThrow()
  expect((await server.call(INFO, {}, token)).code).toBe(200)
  expect((await server.calls(INFO)).at(-1)).toMatchObject({ code: 200, params: { v: '1.0' } })
})

test('the controls exist only when asked for', async () => {
  const plain = await startTestServer({ controls: false })
  await expect(plain.signIn()).rejects.toThrow('404')
  await plain.close()
})

test('sessions survive a restart', async () => {
  const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
  const first = await startTestServer({ data })
  const { token } = await first.signIn()
  await first.close()
  const second = await startTestServer({ data })
  expect((await second.call(INFO, {}, token)).code).toBe(200)
  await second.close()
})

test('a damaged data file is set aside, not lost', () => {
  const folder = mkdtempSync(join(tmpdir(), 'voxbell-'))
  writeFileSync(join(folder, 'things.json'), '{"a": 1')
  const error = vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(new Store(folder).collection('things').list()).toEqual([])
  expect(error).toHaveBeenCalledOnce()
  expect(readdirSync(folder)).toEqual([expect.stringContaining('things.json.damaged-')])
})

test.each(['/assets/vxbl/fonts/../../../package.json', '/assets/vxbl/fonts/%2e%2e/%2e%2e/accounts.ts', '/nothing.json'])('%s is not served', async (path) => {
  const { request } = await import('node:http')
  const status = await new Promise(resolve => request(`${server.url}`, { path }, answer => resolve(answer.statusCode)).end())
  expect([400, 403, 404]).toContain(status)
})
