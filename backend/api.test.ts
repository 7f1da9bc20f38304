// @vitest-environment node
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Fastify from 'fastify'
import { expect, test, vi } from 'vitest'
import { serveApi } from './api.ts'
import { signatureOf } from './signature.ts'
import { defineCollection } from './store.ts'
import { createWorld } from './world.ts'

/**
 * Sends signed calls through `serveApi` to a handler that writes a row, may break off, and then
 * writes the row again as whole. The first call fails between the two writes, and the next ones
 * show what was kept and what a repetition gets.
 */
const works = defineCollection<{ isWhole: boolean }>('works')

test.each([
  ['once', {}, false],
  ['again with the same key', { repeat_key: 'mine' }, false],
  ['again with the same key, also where its answer takes time', { repeat_key: 'mine' }, true],
])('a call that fails half-way leaves nothing behind, and may be made %s', async (_, key, takesTime) => {
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const world = createWorld(mkdtempSync(join(tmpdir(), 'voxbell-')), false)
  const { token } = world.accounts.openSession(100_001)
  // Throws on the first call only; later ones pass.
  const finish = vi.fn().mockImplementationOnce(() => { throw new Error('broke off') })
  const app = Fastify()
  serveApi(app, [{
    signedIn: {
      '/api/work/store'() {
        const id = works(world).nextId()
        works(world).put(id, { isWhole: false })
        finish()
        works(world).put(id, { isWhole: true })
        return takesTime ? Promise.resolve(id) : id
      },
    },
  }], world, 'secret')
  // In seconds, as `admit` compares it. All calls of a case share these params, and so the same
  // key.
  const params = { timestamp: Math.floor(Date.now() / 1000), ...key }
  const call = async () => (await app.inject({
    method: 'POST', url: '/api/work/store', headers: { authorization: `Bearer ${token}` }, payload: { ...params, sign: signatureOf(params, 'secret') },
  })).json()

  // The list is read after the call has ended. The row with `isWhole: false` was already put, so
  // an empty list means that it was taken back.
  expect([(await call()).code, works(world).list()]).toEqual([500, []])
  const { data } = await call()
  if ('repeat_key' in key) expect((await call()).data).toBe(data)
  // One row even after the third call: the repetition got the stored answer, while a second run of
  // the handler would have taken a new id.
  expect(works(world).entries()).toEqual([[String(data), { isWhole: true }]])
})
