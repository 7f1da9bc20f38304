// @vitest-environment node
import { type ChildProcess, spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { createServer } from 'node:net'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { afterAll, expect, test } from 'vitest'
import type { Params } from './family.ts'
import { signatureOf } from './signature.ts'

/**
 * Handed to the server process and used to sign the calls; both sides need the same value.
 */
const SECRET = 'killed'
const KILLS = 3
/**
 * Every start gets this same directory, so each server finds what the killed one before it had
 * written.
 */
const data = mkdtempSync(join(tmpdir(), 'voxbell-'))
let running: ChildProcess | undefined
// The server started last isn't killed by the test, and would otherwise outlive it.
afterAll(() => void running?.kill('SIGKILL'))

/**
 * Port 0 lets the system choose a free port, which is read from the probe before it closes.
 */
async function freePort(): Promise<number> {
  const probe = createServer().listen(0)
  await once(probe, 'listening')
  const { port } = probe.address() as { port: number }
  probe.close()
  // The port can be taken again only once the probe has really closed.
  await once(probe, 'close')
  return port
}

/** The server as `npm start` runs it. */
async function start() {
  const port = await freePort()
  const env = { ...process.env, PORT: String(port), VOXBELL_DATA: data, VOXBELL_CONTROLS: '1', VITE_SIGN_SECRET: SECRET }
  // A process of its own, because SIGKILL would end the test along with the server. It can't be
  // caught, so the server gets no chance to save anything on the way out.
  running = spawn(process.execPath, ['--import', 'tsx', fileURLToPath(new URL('main.ts', import.meta.url))], { env, stdio: ['ignore', 'pipe', 'inherit'] })
  // The first output is taken as the sign that the server is ready for calls.
  await once(running.stdout!, 'data')
  const post = async (path: string, body: object, token = ''): Promise<Params> => {
    const headers = { 'content-type': 'application/json', 'authorization': `Bearer ${token}` }
    return await (await fetch(`http://localhost:${port}${path}`, { method: 'POST', headers, body: JSON.stringify(body) })).json() as Params
  }
  return {
    signIn: async () => (await post('/__test/sign-in', { name: '班级学生' })).result.token as string,
    call(path: string, params: Params, token: string) {
      // The timestamp has to be in the body before it is signed, as the signature is made over
      // both.
      const body = { timestamp: Math.floor(Date.now() / 1000), ...params }
      return post(path, { ...body, sign: signatureOf(body, SECRET) }, token)
    },
  }
}

test('every reading that was answered is there after the server was killed, under its own id', async () => {
  /** Each reading has scores of its own, by which it is known. */
  const answered = new Map<number, number>()
  let readings = 0
  for (let round = 0; round < KILLS; round++) {
    const server = await start()
    const token = await server.signIn()
    const store = async () => {
      // Ends only by an error, such as the failed call once the server is gone.
      for (;;) {
        // Counted up before the first await, so the four loops never share a number.
        const mine = ++readings
        // Splits the number over two scores: 257 is sent as 57 and 2, and put together again below
        // as 100 * 2 + 57.
        const { data } = await server.call('/api/product/yw/read/record/store', { chapter_id: 500_101, sentence_index: 0, isend: 1, scoreinfo: { SuggestedScore: mine % 100, PronAccuracy: Math.floor(mine / 100) } }, token)
        expect(answered.has(data.record_id)).toBe(false)
        // Noted only after the answer. A reading that was stored but never answered isn't held
        // against the server.
        answered.set(data.record_id, mine)
        // The marks are 40, 80 and 120. Ids don't repeat, so the size passes each mark once, while
        // the other loops may have calls under way.
        if (answered.size === 40 * (round + 1)) running!.kill('SIGKILL')
      }
    }
    // All of them break off with the server.
    const outcomes = await Promise.allSettled([store(), store(), store(), store()])
    expect(outcomes.map(({ status }) => status)).toEqual(Array(4).fill('rejected'))
  }

  const server = await start()
  const token = await server.signIn()
  for (const [record_id, mine] of answered) {
    const { data } = await server.call('/api/product/yw/read/record/query', { record_id }, token)
    // A lost reading gives NaN, which equals no number, so it fails here too.
    expect(100 * data?.PronAccuracy + data?.SuggestedScore).toBe(mine)
  }
  // There may be more than 40 in a round, since answers already on their way can still arrive
  // after the kill.
  expect(answered.size).toBeGreaterThanOrEqual(40 * KILLS)
// The whole server starts four times.
}, 240_000)
