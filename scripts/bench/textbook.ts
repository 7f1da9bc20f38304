/*
 * Opens a textbook on a slowed phone and swipes through thirty of its pages. The time until the
 * first picture and the longest block come from the first part, the growth of the heap from the
 * last twenty swipes. The page number at the end proves that each swipe turned a page.
 */
import type { Browser } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { longestBlock, openPhone, slowDown, swipe, tap, waitFor } from './phone.ts'

/** As thick as a real one. */
const BOOK = 160576
const PICTURES = `document.querySelectorAll('[id^="ebook-page-"] img')`

/**
 * A load event of a picture doesn't bubble, so the listener has to catch it on the way down. The
 * timeout after the frame lets the painting happen first, and ??= keeps the earliest time.
 */
const NOTE_PICTURE = `document.addEventListener('load', ({ target }) => {
  if (target.closest('[id^="ebook-page-"]')) requestAnimationFrame(() => setTimeout(() => { window.firstPicture ??= performance.now() }))
}, true)`

/** Opening a thick textbook, and what swiping through it costs. */
export async function measureTextbook(browser: Browser, server: TestServer) {
  // A real server has drawn its pages long ago.
  for (let page = 1; page <= 32; page++) await fetch(`${server.url}/cos/yw-static/ebook/pages/${BOOK}/${page}.png`)
  const phone = await openPhone(browser, server, false)
  const { page, session } = phone
  await page.goto(`${server.url}/#/pkgReading/pages/books/index`)
  await page.getByRole('button', { name: '六年级下册' }).waitFor()
  await page.waitForTimeout(3000)
  await slowDown(phone)
  await page.evaluate(NOTE_PICTURE)
  const tapped = await tap(phone, '六年级下册')
  const opening = await waitFor<number>(phone, 'window.firstPicture') - tapped

  const heap = async () => {
    // Without this, garbage not yet collected would count as growth.
    await session.send('HeapProfiler.collectGarbage')
    return (await session.send('Runtime.getHeapUsage')).usedSize
  }
  let pictures = 0
  const turn = async (times: number) => {
    for (let n = 0; n < times; n++) {
      await swipe(phone, { x: 330, y: 400 }, { x: 60, y: 400 })
      await page.waitForTimeout(500)
      pictures = Math.max(pictures, await page.evaluate<number>(`${PICTURES}.length`))
    }
  }
  await page.waitForTimeout(2000)
  const swiping = await longestBlock(phone, () => turn(10))
  const before = await heap()
  await turn(20)
  const growth = await heap() - before
  const place = await page.getByText(/^\d+\/\d+$/).innerText()
  await phone.context.close()
  // Ten and twenty swipes from page 1 lead to 31.
  if (!place.startsWith('31/')) throw new Error(`30 swipes led to page ${place}`)
  return { opening, swiping, pictures, growth }
}
