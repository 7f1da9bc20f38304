// @vitest-environment node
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
