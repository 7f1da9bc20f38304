import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Account } from './accounts.ts'
import type { SeenCall } from './controls.ts'
import type { KeptEntry } from './core/logs.ts'
import type { Params } from './family.ts'
import { type ServerOptions, startServer } from './server.ts'
import { signatureOf } from './signature.ts'

const TEST_SECRET = '3F6C0A9D51E84B7782C4D1E05B9A7F26'

/** A server with a folder of its own on a free port, and the controls to steer it. */
export async function startTestServer(options: Partial<ServerOptions> = {}) {
  const data = options.data ?? mkdtempSync(join(tmpdir(), 'voxbell-'))
  const server = await startServer({ port: 0, host: '127.0.0.1', signSecret: TEST_SECRET, controls: true, ...options, data })
  const url = `http://127.0.0.1:${server.port}`

  async function control<T = unknown>(name: string, body: Params = {}): Promise<T> {
    const answer = await fetch(`${url}/__test/${name}`, { method: 'POST', headers: { 'content-type': 'application/json' }, body: JSON.stringify(body) })
    if (!answer.ok) throw new Error(`The control ${name} answered ${answer.status}: ${await answer.text()}`)
    return (await answer.json() as { result: T }).result
  }

  return {
    url,
    data,
    control,
    signIn: (name = '班级学生') => control<Account & { token: string }>('sign-in', { name }),
    revoke: (who: { token?: string, userid?: number }) => control('revoke', who),
    /** The next calls of the path are refused with this code. */
    answer: (path: string, code: number, msg = '', times = 1) => control('plan', { path, times, outcome: { kind: 'answer', code, msg, data: null } }),
    /** The connection breaks before an answer. A browser may ask again by itself: to cut it off for longer, use Playwright's `page.route`. */
    drop: (path: string, times = 1) => control('plan', { path, times, outcome: { kind: 'drop' } }),
    /** The call is heard and done, but its answer gets lost. */
    lose: (path: string, times = 1) => control('plan', { path, times, outcome: { kind: 'lose' } }),
    delay: (path: string, ms: number, times = 1) => control('plan', { path, times, outcome: { kind: 'delay', ms } }),
    calls: (path?: string) => control<SeenCall[]>('calls', { path }),
    /** What the app reported to the log service. */
    logs: () => control<KeptEntry[]>('logs'),
    reset: () => control('reset'),
    /** A signed call, as the app sends it. */
    async call<T = any>(path: string, params: Params = {}, token = ''): Promise<{ code: number, msg: string, data: T }> { // eslint-disable-line @typescript-eslint/no-explicit-any
      const body: Params = { v: '1.0', product_id: 'vxbl', timestamp: Math.floor(Date.now() / 1000), ...params }
      const headers = { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) }
      const answer = await fetch(url + path, { method: 'POST', headers, body: JSON.stringify({ ...body, sign: signatureOf(body, TEST_SECRET) }) })
      return await answer.json() as { code: number, msg: string, data: T }
    },
    async close() {
      await server.close()
      if (!options.data) rmSync(data, { recursive: true, force: true })
    },
  }
}

export type TestServer = Awaited<ReturnType<typeof startTestServer>>
