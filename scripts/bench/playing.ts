import type { Browser } from '@playwright/test'
import type { TestServer } from '../../backend/testing.ts'
import { busyShare, openPhone } from './phone.ts'

/** What the app has stored once the guides of the games were seen. */
const GUIDED = { TWK_WORD_NINJA_GUIDE_COUNT: 3, TWK_BALLOON_PLAY_COUNT: 3 }

/** How busy a game keeps the main thread of a phone with three pixels a point while it just runs. */
export async function measurePlaying(browser: Browser, server: TestServer, game: 'wordNinja' | 'balloonBattle', seconds: number): Promise<number> {
  const phone = await openPhone(browser, server, false)
  const { page, session } = phone
  await session.send('Emulation.setDeviceMetricsOverride', { width: 390, height: 844, deviceScaleFactor: 3, mobile: true })
  await page.evaluate(values => Object.entries(values).forEach(([key, value]) => localStorage.setItem(`voxbell:${key}`, String(value))), GUIDED)
  await page.goto(`${server.url}/#/pkgGame/pages/${game}/index?article_id=500101&from=${game}_chapterSelect`)
  await page.getByRole('button', { name: /开始(挑战|游戏)/ }).tap()
  const share = await busyShare(phone, () => page.waitForTimeout(seconds * 1000))
  await phone.context.close()
  return share
}
