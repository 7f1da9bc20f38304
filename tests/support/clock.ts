import { expect, type Locator, type Page } from '@playwright/test'

/**
 * The page's time stands still from now on, however long a busy machine takes for the next steps. Only `passUntil` and the page's own
 * clock move it, which has to be there from the start (`page.clock.install()`).
 */
export const stopClock = (page: Page) => expect(async () => {
  // Refused where that moment is over by then.
  await page.clock.pauseAt(await page.evaluate(() => Date.now()) + 100)
}).toPass()

/** Lets so much of the page's time pass, in milliseconds, again and again until something is to be seen. Servers and sounds take real time. */
export const passUntil = (sight: Locator, step = 200) => expect(async () => {
  await sight.page().clock.runFor(step)
  await expect(sight).toBeVisible({ timeout: 200 })
}).toPass({ intervals: [0] })
