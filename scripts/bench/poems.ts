import type { Browser } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { keptOnDevice, longestBlock, openPhone, paintedAt, slowDown, swipeDown, tap } from './phone.ts'

const POETS = 200

/** Opening the list of three hundred poems, and the longest block while somebody looks for one of them. */
export async function measurePoems(browser: Browser, server: TestServer) {
  const phone = await openPhone(browser, server)
  const { page } = phone
  await page.goto(`${server.url}/#/pkgStudy/pages/poetry/index?book_id=132948`)
  await page.getByRole('button', { name: '古诗三百首' }).waitFor()
  await keptOnDevice(phone)
  await page.waitForTimeout(1000)
  await slowDown(phone)
  const tapped = await tap(phone, '古诗三百首')
  const opening = await paintedAt(phone, 'poems') - tapped

  const typing = await longestBlock(phone, async () => {
    for (const word of ['春', '春夜', '', '李白', '月', '']) {
      await page.getByPlaceholder('搜索诗名或作者...').fill(word)
      await page.waitForTimeout(500)
    }
  })
  await phone.context.close()
  return { opening, typing }
}

/** The longest block while a finger goes down a list of two hundred poets. */
export async function measurePoets(browser: Browser, server: TestServer): Promise<number> {
  const phone = await openPhone(browser, server, false)
  const { page } = phone
  await page.route('**/poem/author/list', async (route) => {
    const answer = await (await route.fetch()).json()
    const { list } = answer.data
    answer.data.list = Array.from({ length: POETS }, (_, index) => ({ ...list[index % list.length], id: index + 1 }))
    await route.fulfill({ json: answer })
  })
  await page.goto(`${server.url}/#/pkgStudy/pages/poetryAuthorList/index`)
  await page.getByText(`共${POETS}位`).waitFor()
  const longest = await longestBlock(phone, () => swipeDown(phone))
  await phone.context.close()
  return longest
}
