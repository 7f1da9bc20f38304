/*
 * Plays whole practices of a teacher's text on a simulated device, from the first reading to what
 * the server receives. open builds the page from the same text service, query and profile that the
 * real one uses, so division, pass mark and report address are tested along with it. A device
 * passed to open twice stands for a later visit, which may find an unfinished practice. The last
 * tests look at the division into sections and at the blanked lines alone.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DeadEnd } from '@/core/api/errors'
import { COMPLETE_TASK } from '@/core/points/api'
import { database } from '@/platform/database'
import type { PracticeOptions } from '@/reading/practice/options'
import { createDevice, type Device, openPractice } from '@/reading/practice/testing'
import { COUNT_STUDY, HAND_IN_HOMEWORK, STORE_READING } from '@/study/outbox/paths'
import { customProfile, customQuery, customTextService } from './customPractice'
import { blankedLine, practiceSections } from './customText'

// Practices are kept between visits, so the database is replaced by one in memory.
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

beforeEach(async () => {
  vi.useFakeTimers()
  await database.remove('')
})

/**
 * Four characters 75 times make 300, which fills a section, so any further line gets one of its
 * own.
 */
const long = '春天来了'.repeat(75)

/** The teacher's text of homework 8, on the page of a child. */
const open = async (lines: string[], device: Device = createDevice()) => openPractice({
  device,
  article: await customTextService({ article: async () => ({ title: '春天', full_text: lines }) }).article(8, '') as object,
  query: customQuery({ homework_id: '8', memberid: '5' }),
  profile: customProfile('read'),
  storePath: undefined,
} satisfies Partial<PracticeOptions> & Record<string, unknown>)

test('all parts are handed in together, and their mean has to reach the mark', async () => {
  const { state, practice, start, read, server, navigate } = await open([long, '花开了'])
  expect(practice.sections).toHaveLength(2)
  await start()
  await read(79)
  practice.next()
  await read(80, { seconds: 4 })
  // (79 + 80) / 2 is 79.5, just short of the 80 that customQuery sets when the query names no
  // mark.
  expect([state.modal, state.score]).toEqual(['score', 79.5])
  await practice.createReport()
  expect(server.taken(HAND_IN_HOMEWORK)).toEqual([])

  // The second part is read anew and its new score replaces the old one: (79 + 82) / 2 = 80.5,
  // which passes.
  practice.next(true)
  await read(82, { seconds: 4 })
  await practice.createReport()
  expect(server.taken(HAND_IN_HOMEWORK)).toMatchObject([{ homework_id: '8', memberid: '5', duration: 9, score: 80.5, sections: [{ audio_url: 'https://sound' }, { scoreinfo: { SuggestedScore: 82 } }] }])
  expect(server.taken(COMPLETE_TASK)).toMatchObject([{ task_slug: 'teach_yw_custom_read', record_id: 51 }])
  // A day's report would count it, and have no record of it to show.
  expect([...server.taken(STORE_READING), ...server.taken(COUNT_STUDY)]).toEqual([])
  // The report's load reads both values from its query; assessment_done marks a practice that has
  // just ended.
  expect(navigate.mock.lastCall).toMatchObject(['redirectTo', { params: { assessment_done: 1, record_id: 51 } }])
})

test('a silent part costs none of the others, and what was read is there later', async () => {
  const device = createDevice()
  const page = await open([long, '花开了'], device)
  await page.start()
  await page.read()
  page.practice.next()
  await page.read(0)
  // The silent second part leads back to the first, whose reading still counts as done.
  expect([page.state.phase, page.state.index, page.toast()]).toEqual(['done', 0, '请认真朗读'])
  await page.leave()
  const later = await open([long, '花开了'], device)
  expect([later.state.phase, later.state.index]).toEqual(['done', 0])
  await later.leave()
  // The homework is the same but its text has changed, so the kept reading doesn't fit and the
  // practice starts afresh.
  expect((await open([long, '叶子绿了'], device)).state.phase).toBe('ready')
})

test.each([['closed', true], ['in view', false]])('a text that lacks only the last tap on an app that is %s can still be handed in on the next day', async (_, isClosed) => {
  const device = createDevice()
  const page = await open(['春天来了'], device)
  await page.start()
  await page.read()
  page.practice.hide()
  // 25 hours, so that the day has changed whatever the hour of the reading.
  await page.pass(25 * 60 * 60)
  if (isClosed) device.restart()
  else await page.practice.show()
  const later = isClosed ? await open(['春天来了'], device) : page
  expect(later.state).toMatchObject({ phase: 'done', modal: 'score', score: 90 })
  await later.practice.createReport()
  // made_at has to be the time of the reading, not that of the tap a day later.
  expect(device.server.taken(HAND_IN_HOMEWORK)).toMatchObject([{ score: 90, made_at: [...device.speech.readAt][0] }])
})

test('whoever leaves before the last score has handed the text in, once', async () => {
  const device = createDevice()
  const page = await open(['春天来了'], device)
  await page.start()
  await page.pass(5)
  page.practice.finish()
  await page.leave()
  // The score arrives after the page was left.
  await page.answer()
  // toMatchObject compares the length of a list too, so a second submission would fail here.
  expect(device.server.taken(HAND_IN_HOMEWORK)).toMatchObject([{ homework_id: '8', score: 90 }])
  expect((await open(['春天来了'], device)).state.phase).toBe('ready')
})

test('sections hold less than 300 characters', () => {
  // 200 + 99 = 299 fits into one section; one more character would make 300, so it begins the
  // next.
  expect(practiceSections(['一'.repeat(200), '二'.repeat(99), '三']).map(({ refText }) => refText.length)).toEqual([299, 1])
})

test('what has no Chinese is shown with the line below it, at the end with the one above, and read by nobody', () => {
  // The second line is read as twelve characters: the 3 drops out, while the (hao3) that tells how
  // 好 is read stays. 290 + 12 is over the limit, so it starts a new section. The long pinyin line
  // counts for nothing, or it would fill sections by itself.
  const [spring, flowers] = ['春'.repeat(290), '花开3朵，好(hao3)！']
  const lines = ['Spring 1', 'chūn '.repeat(290), spring, ' ', 'huā kāi', flowers, 'The End', '2026']
  expect(practiceSections(lines).map(({ s_arr }) => s_arr)).toEqual([['Spring 1', 'chūn '.repeat(290), spring], ['huā kāi', flowers, 'The End', '2026']])
  expect(practiceSections(lines).map(({ refText }) => refText)).toEqual([spring, '花开朵，好(hao3)！'])
  expect(() => practiceSections(['The End', '……'])).toThrow(DeadEnd)
})

test('whoever recites sees only what divides the lines', () => {
  // The exclamation mark and the space are blanked as well, since they aren't among the marks that
  // stay.
  expect(blankedLine('春天！ (a)|花，').map(({ text }) => text || '_').join('')).toBe('____(_)|_，')
})
