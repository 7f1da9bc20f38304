/*
 * Checks how long a reading stays on the device, what happens when another window has taken its
 * place, and when it holds back a new version of the app. Each test opens a place with `at`, gives
 * the reading a paper with `takeOver`, and then waits, because the writing goes on after that call
 * returns. The outcome is read through a `Draft` of the same place, or from what `Readings` and
 * `isStartFree` report.
 */
import { expect, test, vi } from 'vitest'
import { database } from '@/platform/database'
import { isStartFree } from '@/platform/newVersion'
import { Draft } from '../drafts/draft'
import type { Paper, Part } from './paper'
import type { ReadingTools } from './reading'
import { Readings } from './readings'

vi.mock('@/platform/database', async () => (await import('../drafts/testing')).databaseInMemory())

/**
 * A lone window: each claim succeeds, and no place counts as taken elsewhere.
 */
const windows = { claim: async () => () => {}, claimed: async () => new Set<string>(), passOn() {}, onPassedOn() {} }

test.each<[string, Partial<Paper>, number]>([
  ['a half-read text is there for three days', { texts: ['一', '二'] }, 3],
  ['half-read homework is there for a month', { texts: ['一', '二'], passMark: 80 }, 30],
  ['a part that has no score yet is there for a month', { texts: ['一', '二'], latest: { recipients: [] } as unknown as Part }, 30],
  ['a text that a class waits for is there for a month', { texts: ['一'] }, 30],
])('%s', async (_, more, days) => {
  const DAY = 24 * 60 * 60 * 1000
  const parts = [{ recipients: [{ path: '/api/teach/homework/submit/yw' }] }] as Part[]
  const paper: Paper = { userid: 7, selected: [], level: 1, parts, passMark: 0, answers: {}, texts: [], ...more }
  // Only the date is faked, so real timers run on while the test leaps over days.
  vi.useFakeTimers({ toFake: ['Date'] })
  const draft = new Draft<Paper>('7/text/')
  // Moves the clock on from where the last call left it, so the order of the three looks matters:
  // 365 days, then 3 or 30 more, then one millisecond too many.
  const isThereAfter = async (time: number) => {
    vi.setSystemTime(Date.now() + time)
    return !!await draft.first()
  }
  const reading = await new Readings({} as ReadingTools, windows).at('7/text/')
  reading.takeOver(paper)
  await vi.waitFor(async () => expect(await draft.first()).toEqual(paper))
  // What looks old for the first time may only have met a wrong clock.
  expect([await isThereAfter(365 * DAY), await isThereAfter(days * DAY), await isThereAfter(1)]).toEqual([true, true, false])
  vi.useRealTimers()
})

test('a window that stood still writes nothing over what another one has read since, but passes on what it had in hand', async () => {
  const draft = new Draft<Paper>('7/text/')
  const paper = (title: string): Paper => ({ userid: 7, title, selected: [], level: 1, texts: ['一'], parts: [], passMark: 0, answers: {} })
  let hear = () => {}
  const passOn = vi.fn()
  const readings = new Readings({} as ReadingTools, {
    claim: async (_, lost) => {
      hear = lost
      return () => {}
    },
    // `write` asks here just before it stores. The loss arrives at that moment, when the paper is
    // already queued, so it must be passed on instead of written.
    claimed: async () => {
      hear()
      return new Set()
    },
    passOn,
    onPassedOn() {},
  })
  const reading = await readings.at('7/text/')
  await draft.keep('paper', paper('of the other window'))
  reading.takeOver(paper('of this one'))
  await vi.waitFor(() => expect(passOn).toHaveBeenCalledWith('7/text/', paper('of this one')))
  expect(await draft.first()).toEqual(paper('of the other window'))
})

test.each<[string, Part['recipients'], boolean]>([
  ['that a class waits for holds a newer version of the app back', [{ path: '/api/teach/homework/submit/yw', body: {}, fromRecord: {} }], false],
  ['that nobody waits for doesn\'t, though its page may stay open for days', [], true],
])('on a full device a finished text %s', async (_, recipients, isFree) => {
  // Makes `writeDown` come back false, which puts the paper into `unkept`, where the guard finds
  // it.
  const full = vi.spyOn(database, 'put').mockRejectedValue(new Error('full'))
  vi.spyOn(console, 'warn').mockReturnValue()
  const readings = new Readings({} as ReadingTools, windows)
  const reading = await readings.at('7/poem/')
  reading.takeOver({ userid: 7, selected: [], level: 1, texts: ['一'], parts: [{ recipients, followUps: [] }] as unknown as Part[], passMark: 0, answers: {} })
  await vi.waitFor(() => expect(readings.isOnlyHere('7/poem/')).toBe(true))
  expect(isStartFree([])).toBe(isFree)

  // With room again, forgetting must also empty `unkept`, or this paper would still hold the app
  // back in later tests.
  full.mockRestore()
  reading.forget()
  await vi.waitFor(() => expect(isStartFree([])).toBe(true))
})
