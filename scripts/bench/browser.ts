import { spawn } from 'node:child_process'
import { once } from 'node:events'
import { mkdtempSync } from 'node:fs'
import { rm } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { WebSocket } from 'ws'
import type { Session } from './phone.ts'

interface Answer { result: Record<string, string>, error?: { message: string } }

/**
 * A browser without the test tool, for measuring what takes a moment. The test tool has every request traced to the line that
 * made it, for which the browser reads the whole program once more: that made a start 200 ms longer than it is for a pupil.
 */
export async function launchBrowser(...extras: string[]) {
  const folder = mkdtempSync(join(tmpdir(), 'voxbell-browser-'))
  const options = ['--headless=new', '--remote-debugging-port=0', '--no-first-run', '--disable-gpu', '--disable-background-networking', `--user-data-dir=${folder}`, ...extras]
  // Chromium refuses to start as root with its sandbox.
  if (process.getuid?.() === 0) options.push('--no-sandbox')
  const browser = spawn(process.env.CHROMIUM_PATH!, options, { stdio: ['ignore', 'ignore', 'pipe'] })
  const socket = new WebSocket(await addressOf(browser.stderr))
  await once(socket, 'open')

  const answers = new Map<number, (answer: Answer) => void>()
  socket.on('message', (text) => {
    const answer = JSON.parse(String(text))
    answers.get(answer.id)?.(answer)
    answers.delete(answer.id)
  })
  let calls = 0
  async function send(method: string, params: object = {}, sessionId?: string): Promise<Answer['result']> {
    const id = ++calls
    const answer = new Promise<Answer>(resolve => answers.set(id, resolve))
    socket.send(JSON.stringify({ id, method, params, sessionId }))
    const { result, error } = await answer
    if (error) throw new Error(`${method}: ${error.message}`)
    return result
  }

  return {
    /** A phone's window with a storage of its own. */
    async open(): Promise<{ session: Session, close(): Promise<void> }> {
      const { browserContextId } = await send('Target.createBrowserContext')
      const { targetId } = await send('Target.createTarget', { url: 'about:blank', browserContextId })
      const { sessionId } = await send('Target.attachToTarget', { targetId, flatten: true })
      const session = { send: (method: string, params?: object) => send(method, params, sessionId) } as unknown as Session
      await session.send('Page.enable')
      await session.send('Emulation.setDeviceMetricsOverride', { width: 390, height: 844, deviceScaleFactor: 2, mobile: true })
      await session.send('Emulation.setTouchEmulationEnabled', { enabled: true })
      return { session, close: async () => void await send('Target.disposeBrowserContext', { browserContextId }) }
    },

    async close(): Promise<void> {
      socket.close()
      browser.kill()
      await once(browser, 'exit')
      // Its other processes write for a moment longer.
      await rm(folder, { recursive: true, force: true, maxRetries: 10 })
    },
  }
}

async function addressOf(messages: NodeJS.ReadableStream): Promise<string> {
  let said = ''
  for await (const part of messages) {
    said += part
    const address = /ws:\/\/\S+(?=\s)/.exec(said)
    if (address) return address[0]
  }
  throw new Error(`The browser didn't start: ${said}`)
}
