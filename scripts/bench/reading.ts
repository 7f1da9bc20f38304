import { fileURLToPath } from 'node:url'
import { chromium } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { openPhone, paintedAt, slowDown, tap } from './phone.ts'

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
  const browser = await chromium.launch({
    executablePath: process.env.CHROMIUM_PATH,
    args: ['--disable-background-networking', '--use-fake-device-for-media-stream', `--use-file-for-fake-audio-capture=${VOICE}`],
  })
  const phone = await openPhone(browser, server)
  await phone.session.send('Page.addScriptToEvaluateOnNewDocument', { source: WATCH })
  await server.control('readings', { orders: [{ overall: 90 }] })
  await phone.page.goto(`${server.url}/#/${LONG_TEXT}`)
  await phone.page.getByText('开始朗读').waitFor()
  // The font for the texts comes a moment after the start, usually before anybody reads.
  await phone.page.waitForFunction(() => document.fonts.check('16px 楷体', '静') && document.fonts.size > 0)
  await slowDown(phone)

  await tap(phone, '开始朗读')
  await phone.page.getByText(/录音中/).waitFor()
  const begun = await phone.page.evaluate(() => performance.now())
  await phone.page.waitForTimeout(seconds * 1000)
  const finished = await tap(phone, '读完了')
  const painted = await paintedAt(phone, 'result')
  const { tasks, sent, answered } = await phone.page.evaluate<{ tasks: [number, number][], sent: number, answered: number }>('seen')
  await browser.close()

  const blocks = tasks.filter(([start]) => start > begun && start < finished).map(([, duration]) => duration)
  return { longestBlock: Math.max(0, ...blocks), added: sent - finished + painted - answered }
}
