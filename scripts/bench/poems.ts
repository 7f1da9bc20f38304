/*
 * Enlarges the server's list of poets on its way to the phone, then swipes down it and returns the
 * longest block seen meanwhile.
 */
import type { Browser } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { longestBlock, openPhone, swipeDown } from './phone.ts'

const POETS = 200

/** The longest block while a finger goes down a list of two hundred poets. */
export async function measurePoets(browser: Browser, server: TestServer): Promise<number> {
  const phone = await openPhone(browser, server, false)
  const { page } = phone
  await page.route('**/poem/author/list', async (route) => {
    const answer = await (await route.fetch()).json()
    const { list } = answer.data
    // Repeats the server's poets in turn under fresh ids: of 20, the first comes again with id 21.
    answer.data.list = Array.from({ length: POETS }, (_, index) => ({ ...list[index % list.length], id: index + 1 }))
    await route.fulfill({ json: answer })
  })
  await page.goto(`${server.url}/#/pkgStudy/pages/poetryAuthorList/index`)
  await page.getByText(`共${POETS}位`).waitFor()
  const longest = await longestBlock(phone, () => swipeDown(phone))
  await phone.context.close()
  return longest
}
