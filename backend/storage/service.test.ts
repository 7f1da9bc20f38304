// @vitest-environment node
import { Readable } from 'node:stream'
import { expect, test } from 'vitest'
import { signFormPost } from '../../src/core/upload/signature.ts'
import { createCredentials } from './credentials.ts'
import { startTestServer } from '../testing.ts'

test('an unsigned post is refused, and a missing object is missing', async () => {
  const server = await startTestServer()
  const form = new FormData()
  form.append('key', 'a.png')
  form.append('file', new Blob(['x']))
  expect((await fetch(`${server.url}/cos/`, { method: 'POST', body: form })).status).toBe(403)
  expect((await fetch(`${server.url}/cos/a.png`)).status).toBe(404)
  await server.close()
})

test('a video of 200 MB passes through without filling the memory, and players read parts of it', async () => {
  const server = await startTestServer()
  const { token } = await server.signIn()
  const { data } = await server.call('/api/tool/sts', {}, token)
  const { tmpSecretId, tmpSecretKey, sessionToken } = data.credentials
  const chunk = Buffer.alloc(1024 * 1024, 'x')

  /** The form as a browser sends it, made while it is read. */
  const upload = (key: string, megabytes: number) => {
    const boundary = 'voxbell'
    const fields = { key, 'success_action_status': 200, 'Signature': signFormPost(tmpSecretId, tmpSecretKey, Date.now() / 1000), 'x-cos-security-token': sessionToken }
    const head = Object.entries(fields).map(([name, value]) => `--${boundary}\r\nContent-Disposition: form-data; name="${name}"\r\n\r\n${value}\r\n`).join('')
    async function* body() {
      yield Buffer.from(`${head}--${boundary}\r\nContent-Disposition: form-data; name="file"; filename="file"\r\nContent-Type: video/quicktime\r\n\r\n`)
      for (let i = 0; i < megabytes; i++) yield chunk
      yield Buffer.from(`\r\n--${boundary}--\r\n`)
    }
    return fetch(`${server.url}/cos/`, { method: 'POST', headers: { 'content-type': `multipart/form-data; boundary=${boundary}` }, body: Readable.toWeb(Readable.from(body())), duplex: 'half' } as RequestInit)
  }

  const before = process.memoryUsage.rss()
  expect((await upload('private/clip.MOV', 200)).status).toBe(200)
  expect((process.memoryUsage.rss() - before) / chunk.length).toBeLessThan(150)
  const part = await fetch(`${server.url}/cos/private/clip.MOV`, { headers: { range: `bytes=${200 * chunk.length - 3}-` } })
  expect([part.status, part.headers.get('content-type'), await part.text()]).toEqual([206, 'video/quicktime', 'xxx'])

  expect((await upload('private/clip.MOV', 201)).status).toBe(413)
  expect((await fetch(`${server.url}/cos/private/clip.MOV`, { method: 'HEAD' })).headers.get('content-length')).toBe(String(200 * chunk.length))
  await server.close()
})

test('credentials end, and belong to their session token', async () => {
  let now = 1_700_000_000
  const desk = createCredentials(() => now)
  const { credentials: { tmpSecretId, tmpSecretKey, sessionToken }, expiredTime } = desk.issue()
  const sign = (key = tmpSecretKey) => signFormPost(tmpSecretId, key, now)
  expect(desk.refusal(sign(), sessionToken)).toBeNull()
  expect(desk.refusal(sign(), '')).toContain('session token')
  expect(desk.refusal(sign('guessed'), sessionToken)).toContain('signature is wrong')
  now = expiredTime
  expect(desk.refusal(sign(), sessionToken)).toContain('expired')
})
