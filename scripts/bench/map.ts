/*
 * Times one opening of a game's level map on a slowed phone, from the tap until the levels are
 * painted. The page's own routes answer both level calls, so the size of the map doesn't depend on
 * the server's data; they must be set before the app is opened.
 */
import type { Browser } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { openPhone, paintedAt, slowDown, tap } from './phone.ts'

const LEVELS = 300

/** Opening a game's map of three hundred levels, half of which are passed. */
export async function measureMap(browser: Browser, server: TestServer): Promise<number> {
  const phone = await openPhone(browser, server)
  const { page } = phone
  const answer = (call: string, list: object[]) => page.route(`**/yw/typo/level/${call}`, route => route.fulfill({ json: { code: 200, msg: 'success', data: { list } } }))
  await answer('list', Array.from({ length: LEVELS }, (_, index) => ({ id: index + 1 })))
  // Levels 1 to 150 get two stars; 151 to 300 have no entry.
  await answer('status', Array.from({ length: LEVELS / 2 }, (_, index) => ({ level_id: index + 1, stars: 2 })))
  // Calls that pass through it aren't answered here.
  await page.route('**/worker.js', route => route.abort())
  await page.goto(`${server.url}/#/pkgLiteracy/pages/gameHall/index?book_id=132948&grade_id=3&term=1`)
  await page.getByRole('button', { name: '消灭错别字' }).waitFor()
  // Lets the game hall finish loading at full speed, so that its work doesn't count towards the
  // opening.
  await page.waitForTimeout(3000)
  await slowDown(phone)
  const tapped = await tap(phone, '消灭错别字')
  const opening = await paintedAt(phone, 'levels') - tapped
  await phone.context.close()
  return opening
}
