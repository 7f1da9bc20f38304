import { setTimeout as pause } from 'node:timers/promises'
import { fileURLToPath } from 'node:url'
import type { TestServer } from '../../backend/testing.ts'
import { launchBrowser } from './browser.ts'
import { paintedAt, prepare, slowDown, tap, waitFor, watchPainting } from './phone.ts'

const VOICE = fileURLToPath(new URL('../../tests/support/jing-ye-si.wav', import.meta.url))
const LONG_TEXT = 'pkgReading/pages/newRead/index?id=500112&group=textbook'

// Notes every task of the main thread over 50 ms, and when the recording left and the score came.
const WATCH = `(() => {
  const seen = window.seen = { tasks: [], sent: 0, answered: 0 }
  new PerformanceObserver(list => seen.tasks.push(...list.getEntries().map(({ startTime, duration }) => [startTime, duration]))).observe({ type: 'longtask' })
  const Real = WebSocket
  window.WebSocket = class extends Real {
    constructor(...details) {
      super(...details)
      this.addEventListener('message', () => { seen.answered = performance.now() })
    }
    send(data) {
      super.send(data)
      seen.sent = performance.now()
    }
  }
})()`

/** A reading of so many seconds: the longest block of the main thread meanwhile, and what the app adds to the service's answer. */
export async function measureReading(server: TestServer, seconds: number) {
  const browser = await launchBrowser('--use-fake-ui-for-media-stream', '--use-fake-device-for-media-stream', `--use-file-for-fake-audio-capture=${VOICE}`)
  const phone = await browser.open()
  const { session } = phone
  await session.send('Page.navigate', { url: `${server.url}/static/logo.png` })
  await pause(500)
  await prepare(phone, server)
  await watchPainting(phone)
  await session.send('Page.addScriptToEvaluateOnNewDocument', { source: WATCH })
  await server.control('readings', { orders: [{ overall: 90 }] })
  await session.send('Page.navigate', { url: `${server.url}/#/${LONG_TEXT}` })
  // The font for the texts comes a moment after the start, usually before anybody reads.
  await waitFor(phone, 'document.body?.innerText.includes("开始朗读") && document.fonts.check("16px 楷体", "静") && document.fonts.size > 0')
  await slowDown(phone)

  await tap(phone, '开始朗读')
  const begun = await waitFor<number>(phone, 'document.body.innerText.includes("录音中") && performance.now()')
  await pause(seconds * 1000)
  const finished = await tap(phone, '读完了')
  const painted = await paintedAt(phone, 'result')
  const { tasks, sent, answered } = await waitFor<{ tasks: [number, number][], sent: number, answered: number }>(phone, 'seen')
  await phone.close()
  await browser.close()

  const blocks = tasks.filter(([start]) => start > begun && start < finished).map(([, duration]) => duration)
  return { longestBlock: Math.max(0, ...blocks), added: sent - finished + painted - answered }
}
