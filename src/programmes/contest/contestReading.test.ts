/*
 * Checks what a pupil may still redo when the day of a contest is over. The tests open a practice
 * for 8 March, read in it, set the clock to the next morning and try to read anew. The toasts and
 * the state then show whether the old reading was kept or gave way.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { createDevice, openPractice, poem, story } from '@/reading/practice/testing'
import { ENTER_CONTEST } from '@/study/outbox/paths'
import { ContestPractice } from './contestReading'

vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

const toasts = vi.hoisted(() => [] as string[])
vi.mock('@/platform/dialogs', async original => ({
  ...await original<object>(),
  showToast: ({ title }: { title: string }) => toasts.push(title),
  // Questions are answered with yes, so a reading that stays wasn't saved by a pupil's refusal.
  showModal: async () => ({ confirm: true }),
}))

beforeEach(async () => {
  vi.useFakeTimers()
  // Months count from 0, so this is 8 March, the day that the tests ask for.
  vi.setSystemTime(new Date(2026, 2, 8, 18))
  await database.remove('')
  toasts.length = 0
})

type Page = Awaited<ReturnType<typeof openPractice>>

async function loseNetwork({ pass, breakOff }: Page): Promise<void> {
  await pass(1)
  await breakOff('连接已断开', true)
  await breakOff('连接已断开', true)
}

// The columns are the text, how it is read, what is tried the next day, the end of the toast and
// the state that must remain. The story stops at index 0 with more to come, so it is told to read
// on; the poem is at its last part and may be handed in.
test.each<[string, object, (page: Page) => Promise<void>, (page: Page) => unknown, string, object]>([
  ['with its score', poem, page => page.read(), ({ practice }) => practice.beginAnew(), '可以提交这份报告', { phase: 'done', stars: 3 }],
  ['half read', story, page => page.read(), ({ practice }) => practice.beginAnew(), '可以接着读完', { phase: 'done', index: 0 }],
  ['broken off without a network', poem, async (page) => {
    await page.pass(5)
    page.practice.hide()
    await page.practice.show()
    await loseNetwork(page)
  }, ({ practice }) => practice.repeatUnscored(), '这次录音还在', { phase: 'unscored' }],
])('a contest\'s text that stands there %s until the next day can\'t be read anew, and stays', async (_, article, read, readAnew, tells, expected) => {
  const page = await openPractice({
    article,
    device: createDevice(),
    create: (...collaborators) => new ContestPractice(...collaborators),
    profile: { fullText: true, manualReport: true },
    query: { day: '2026-03-08' },
  })
  await page.start()
  await read(page)
  vi.setSystemTime(new Date(2026, 2, 9, 7))
  await readAnew(page)
  expect([toasts, page.state]).toMatchObject([[`那天的挑战已经结束，${tells}`], expected])
})

// Without a new reading, the state's reason is still the noted refusal, so beginAnew passes
// without a toast and leads to `ready`. After a second reading the reason is gone, and the day
// counts as over again.
test.each([
  ['what the contest has refused gives way on the next day, too', false, 'ready', []],
  ['what was read well after a refusal stays on the next day', true, 'done', ['那天的挑战已经结束，可以提交这份报告']],
])('%s', async (_, isReadAgain, phase, told) => {
  const page = await openPractice({
    create: (...collaborators) => new ContestPractice(...collaborators),
    profile: { manualReport: true, recipients: () => [{ path: ENTER_CONTEST, body: { id: 11 }, fromRecord: { record_id: 'record_id' } }] },
    query: { day: '2026-03-08' },
  })
  await page.start()
  await page.read()
  page.server.refusals.set(ENTER_CONTEST, '这一篇还没有读完整')
  await page.practice.createReport()
  if (isReadAgain) {
    await page.practice.beginAnew()
    await page.start()
    await page.read()
  }
  vi.setSystemTime(new Date(2026, 2, 9, 7))
  await page.practice.beginAnew()
  expect([toasts, page.state.phase]).toEqual([told, phase])
})
