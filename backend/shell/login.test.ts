// @vitest-environment node
import { toString } from 'qrcode'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import type { Store } from '../store.ts'
import { startTestServer, type TestServer } from '../testing.ts'

let server: TestServer
let store: Store

// Keeps hold of the server's own store, which the last test needs to make a write fail.
beforeAll(async () => { server = await startTestServer({ prepare: world => void (store = world.store) }) })
afterAll(() => server.close())

const post = (path: string, body: object) => fetch(server.url + path, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) })

async function accountOf(name: string): Promise<number> {
  const people = await (await fetch(`${server.url}/phone/messaging/accounts`)).json() as { id: number, name: string }[]
  return people.find(person => person.name === name)!.id
}

async function codeFor(provider: string): Promise<string> {
  const answer = await post('/phone/messaging/code', { provider, account: await accountOf('两天新生') })
  return (await answer.json() as { code: string }).code
}

/**
 * Opened without a ticket, the phone page redirects to the newest code that nobody has confirmed,
 * which is the one just made. The redirect isn't followed, so that its address can be read.
 */
async function showScanCode() {
  const { data } = await server.call('/api/product/wx/tmp/qrcode/gen', { scene: 'login' })
  const link = (await fetch(`${server.url}/phone/scan`, { redirect: 'manual' })).headers.get('location')!
  const ticket = new URL(link).searchParams.get('ticket')!
  const confirm = async () => (await post('/phone/scan/confirm', { ticket, account: await accountOf('班级学生') })).status
  const status = async (scene = data.scene) => (await server.call('/api/product/wx/qrcode/login', { scene })).data
  return { ...data, link, ticket, confirm, status }
}

test('a code signs in its account, once, and only where its provider belongs', async () => {
  const code = await codeFor('weixin')
  // A code tried at the wrong provider is refused but not used up: the next call still signs in
  // with it.
  expect((await server.call('/api/product/login/for/huawei', { code })).code).toBe(400)
  const { data } = await server.call('/api/product/login', { code })
  expect(data.nickname).toBe('两天新生')
  expect((await server.call('/api/product/user/info/get', {}, data.token)).data.userid).toBe(data.userid)
  for (const wrong of [code, 'made up', undefined]) expect((await server.call('/api/product/login', { code: wrong })).code).toBe(400)
  expect((await server.call('/api/product/login/for/huawei', { code: await codeFor('huawei') })).code).toBe(200)
})

test('a scanned code signs in the device that shows it, also if that missed the first answer, and nobody else', async () => {
  // Made first and left unconfirmed, for the last step of this test.
  const other = await showScanCode()
  const { qrcode_image, link, ticket, confirm, status } = await showScanCode()
  // Drawn again with the same options as on the server, the link must give the same picture. This
  // shows that the code holds the ticket and not the scene.
  expect(decodeURIComponent(qrcode_image)).toContain(await toString(link, { type: 'svg', margin: 0, width: 480 }))
  expect(await status()).toEqual({ login_status: 'waiting' })
  expect(await confirm()).toBe(200)
  // The ticket is a hash of the scene. Sent in the scene's place it is hashed once more and
  // matches nothing, so a photograph of the code doesn't yield the session.
  expect(await status(ticket)).toEqual({ login_status: 'expired' })
  // The first answer may get lost on its way, so asking again has to succeed too.
  for (const _ of ['lost', 'heard']) expect(await status()).toMatchObject({ login_status: 'success', userinfo: { nickname: '班级学生', token: expect.any(String) } })
  const { headers } = await fetch(`${server.url}/phone/scan`, { redirect: 'manual' })
  // The confirmed code no longer counts as waiting, so the phone page falls back to the one made
  // before it.
  expect(headers.get('location')).toBe(other.link)
})

test('an expired code can neither be confirmed nor used', async () => {
  const { confirm, status } = await showScanCode()
  // Sets the end of every stored code to 0 instead of waiting five minutes.
  await server.control('expire-scans')
  expect(await confirm()).toBe(410)
  expect(await status()).toEqual({ login_status: 'expired' })
})

test('a partner\'s account needs its own password', async () => {
  const { token } = await server.signIn()
  const passes = async (account: string, password: string) => (await server.call('/api/product/channel/login', { account, password }, token)).data.passed
  // The accounts are read from the settings of the production build, so this passes only while
  // CHANNEL_LOGIN_ACCOUNTS has an entry for the pair.
  expect(await passes('10000000001', 'hechuan7')).toBe(true)
  expect(await passes('10000000001', 'lvye246')).toBe(false)
  expect(await passes('', '')).toBe(false)
})

test('a session ends 90 days after its last use, and a full disk ends none', async () => {
  const DAY = 24 * 60 * 60 * 1000
  const start = Date.now()
  const { token } = await server.signIn('内部用户')
  const visit = async (day: number) => {
    // Moves only the date. The real clock returns after each call, also after a failed one.
    vi.useFakeTimers({ toFake: ['Date'], now: start + day * DAY })
    return (await server.call('/api/product/user/info/get', {}, token).finally(() => vi.useRealTimers())).code
  }
  // No gap exceeds 90 days: 60, 60 and 85. Day 205 is far beyond 90 days after the sign-in, so it
  // passes only because each visit renews the session.
  expect([await visit(60), await visit(120), await visit(205)]).toEqual([200, 200, 200])
  const renewal = vi.spyOn(store.collection('sessions'), 'put').mockImplementation(() => { throw new Error('database or disk is full') })
  // 85 days after the last renewal the session still holds, and that the new one can't be written
  // must not fail the call.
  expect(await visit(290)).toBe(200)
  renewal.mockRestore()
  // The renewal of day 290 was lost, so the count still runs from day 205: 91 days, one too many.
  // Had it been stored, only 6 would have passed.
  expect(await visit(296)).toBe(601)
})
