import { fileURLToPath } from 'node:url'
import type { Page } from '@playwright/test'
import config from '../../playwright.config.ts'

const voice = fileURLToPath(new URL('./jing-ye-si.wav', import.meta.url))
const { launchOptions } = config.use!

/** A microphone that hears 静夜思, again and again. */
export const microphone = {
  permissions: ['microphone'],
  launchOptions: { ...launchOptions, args: [...launchOptions!.args!, '--use-fake-device-for-media-stream', `--use-file-for-fake-audio-capture=${voice}`] },
}

/** What the clock says once somebody has read for so many seconds. A busy machine may not look at it in that very second. */
export const readFor = (seconds: number) => new RegExp(`录音中 00:(0[${seconds}-9]|[1-5]\\d)`)

/** Taps the button as soon as something is recorded, until a toast answers. In the page itself: from here, a busy machine would be seconds late. */
export const stopAtOnce = (page: Page, button: string) => page.evaluate(button => new Promise<void>((resolve) => {
  const tap = () => {
    if (document.querySelector('.toast')) return resolve()
    const buttons = [...document.querySelectorAll('button')]
    buttons.find(({ textContent }) => textContent.includes(button))?.click()
    requestAnimationFrame(tap)
  }
  tap()
}), button)

/** How many of the page's audio contexts the browser still holds, after clearing up. */
export async function audioContexts(page: Page): Promise<number> {
  const browser = await page.context().newCDPSession(page)
  await browser.send('HeapProfiler.collectGarbage')
  const { result } = await browser.send('Runtime.evaluate', { expression: 'AudioContext.prototype' })
  const { objects } = await browser.send('Runtime.queryObjects', { prototypeObjectId: result.objectId! })
  const { result: count } = await browser.send('Runtime.callFunctionOn', { objectId: objects.objectId, functionDeclaration: 'function () { return this.length }' })
  await browser.detach()
  return count.value as number
}
