import { existsSync } from 'node:fs'
import { availableParallelism } from 'node:os'
import { defineConfig } from '@playwright/test'

// A browser and its server keep two cores busy. With less, the app rightly blames the network for answers that take too long.
const workers = Math.min(4, Math.max(1, Math.floor(availableParallelism() / 2)))

// For editors that start the journeys themselves; without it the test tool looks for its own browser.
const SYSTEM_BROWSER = ['/usr/bin/chromium'].find(existsSync)

export default defineConfig({
  testDir: 'tests',
  fullyParallel: true,
  workers,
  // A machine that is busy for a moment must not fail a whole run; what needed a second try is listed as flaky.
  retries: process.env.CI ? 1 : 0,
  // Long enough for a machine that is busy with other things. Where all is well nobody waits for them.
  timeout: 240_000,
  expect: { timeout: 40_000 },
  reporter: 'list',
  use: {
    viewport: { width: 390, height: 844 },
    hasTouch: true,
    isMobile: true,
    locale: 'zh-CN',
    timezoneId: 'Asia/Shanghai',
    trace: 'retain-on-failure',
    // It would fetch the whole app for each journey; offline.spec.ts alone tries it.
    serviceWorkers: 'block',
    launchOptions: {
      executablePath: process.env.CHROMIUM_PATH || SYSTEM_BROWSER,
      // Without a language setting, as in containers, Chromium loses the Chinese names of files.
      env: { ...process.env, LC_ALL: 'C.UTF-8' },
      args: ['--disable-background-networking', '--disable-component-update', '--disable-sync', '--no-first-run'],
    },
  },
})
