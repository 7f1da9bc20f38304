/*
 * Runs page moves against four made-up routes and checks what callers and pages hear of them. A
 * test calls `move`, which waits for the completion report and then has `mountNew` mount new
 * pages, whose listeners write their events to `told`. The page stack lives in the imported module
 * and outlasts a test, so each test begins with a relaunch to the home tab.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import { onPage, type Page } from './page'
import { setupPages } from './pageRoutes'
import * as pages from './pages'
import { pageMounted, pageStack } from './pages'
import { splitAddress } from './query'

const view = {}
const loadView = vi.fn(async () => view)
let told: string[] = []

// Stands in for the frames, which report each page once its components are set up.
const mounted = new Set<Page>()
/**
 * Listeners go on before `pageMounted`, because that call itself emits 'show' and 'ready'.
 */
function mountNew(): void {
  for (const page of pages.alivePages.value) {
    if (mounted.has(page)) continue
    mounted.add(page)
    const name = page.route.split('/')[1]
    for (const event of ['ready', 'show', 'hide', 'unload'] as const) onPage(page, event, () => told.push(`${name} ${event}`))
    pageMounted(page)
  }
}

/**
 * `complete` is reported last, so the text holds the reports in order. A failed move resolves too,
 * as 'fail complete'.
 */
function move(kind: 'navigateTo' | 'redirectTo' | 'reLaunch' | 'switchTab' | 'navigateBack', url = '', delta = 1): Promise<string> {
  return new Promise((resolve) => {
    const reports: string[] = []
    pages[kind]({ url, delta, success: () => reports.push('success'), fail: () => reports.push('fail'), complete: () => resolve([...reports, 'complete'].join(' ')) })
  }).then(async (report) => {
    mountNew()
    await nextTick()
    return report as string
  })
}

beforeEach(async () => {
  // Fetched views are remembered by route object. These objects are new for each test, so
  // `loadView` is asked again.
  setupPages({
    loadView,
    routes: [
      { path: 'pages/home', options: { isTabBar: true } },
      { path: 'pages/me', options: { isTabBar: true } },
      { path: 'pages/a', options: {} },
      { path: 'pages/b', options: {} },
    ],
  })
  await move('reLaunch', '/pages/home')
  told = []
})

test('a covered page is only hidden, a closed one hidden and unloaded', async () => {
  await move('navigateTo', '/pages/a?x=%20&x=2')
  expect(pageStack.value.at(-1)).toMatchObject({ query: { x: '%20' }, fullPath: '/pages/a?x=%20&x=2' })
  await move('navigateTo', '/pages/b')
  await move('navigateBack')
  // `home` hides as soon as the stack changes, while `a` shows only once mounted. On the way back
  // `a` is mounted already and gets no second 'ready'.
  expect(told).toEqual(['home hide', 'a show', 'a ready', 'a hide', 'b show', 'b ready', 'b hide', 'b unload', 'a show'])
})

test('tabs stay alive while a switch closes the other pages', async () => {
  const home = pageStack.value[0]
  await move('navigateTo', '/pages/a')
  await move('switchTab', '/pages/me')
  await move('switchTab', '/pages/home')
  expect(pageStack.value).toEqual([home])
  expect(told).not.toContain('home unload')
  expect(told).toContain('a unload')
  // Unlike a switch, a relaunch also closes the tabs that wait behind the stack.
  await move('reLaunch', '/pages/b')
  expect(told).toEqual(expect.arrayContaining(['home unload', 'me unload']))
  expect(pages.alivePages.value).toHaveLength(1)
})

test.each([
  ['an unknown route', 'navigateTo', '/pages/none'],
  ['a web address', 'navigateTo', 'https://example.org/pages/a'],
  ['a pushed tab', 'navigateTo', '/pages/me'],
  ['a switch to no tab', 'switchTab', '/pages/a'],
  ['a step back from the only page', 'navigateBack', ''],
] as const)('%s fails and completes', async (_, kind, url) => {
  expect(await move(kind, url)).toBe('fail complete')
  expect(pageStack.value).toHaveLength(1)
})

test('a view that never arrives fails, and only then the next move runs', async () => {
  vi.useFakeTimers()
  loadView.mockReturnValueOnce(new Promise(() => {}))
  const stuck = move('navigateTo', '/pages/a')
  const next = move('navigateTo', '/pages/b')
  // The limit for a view is 15 seconds: after 5 the second move still waits its turn, after 5 + 10
  // the first fails and lets it run.
  await vi.advanceTimersByTimeAsync(5000)
  expect(pageStack.value).toHaveLength(1)
  await vi.advanceTimersByTimeAsync(10_000)
  expect([await stuck, await next]).toEqual(['fail complete', 'success complete'])
  vi.useRealTimers()
})

test('the background hides the page on top and nothing else', async () => {
  await move('navigateTo', '/pages/a')
  told = []
  pages.setPagesForeground(false)
  pages.setPagesForeground(true)
  expect(told).toEqual(['a hide', 'a show'])
})

test('an address without a value, and one with a member of every object as its name', () => {
  // Built from entries because `__proto__` in an object literal would set the prototype instead of
  // a key. Only the first equals sign splits, so `a` keeps 'b=c'.
  expect(splitAddress('//pages/a?flag&__proto__=1&a=b=c')).toEqual({ route: 'pages/a', query: Object.fromEntries([['flag', ''], ['__proto__', '1'], ['a', 'b=c']]) })
})
