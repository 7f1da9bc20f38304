/*
 * Checks which tasks `PlanCompletion` hands to its sender, here the mock `complete`, and with
 * which numbers. The map `stored` plays the cache in which opened tasks are left. Both are shared,
 * so they are reset before each test.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PlanCompletion, type PlanErrand } from './planCompletion'

const complete = vi.fn()
const stored = new Map<string, string>()
const plans = new PlanCompletion(complete, { getCache: key => (stored.get(key) ?? null) as never })

beforeEach(() => {
  stored.clear()
  complete.mockReset().mockResolvedValue({})
})

// The text is decoded before it is split, so %3A works as a colon. 79.9 is below the mark of 80,
// 85.7 passes and is sent as 85, and a missing score counts as 0 for `word-read`.
test.each([
  ['textbook-listen%3A12', undefined, { plan_id: 12, record_id: 3, score: undefined }],
  ['textbook-read:12:7', 79.9, null],
  ['textbook-read:12:7', 85.7, { plan_id: 12, record_id: 3, score: 85 }],
  ['word-read:12', undefined, null],
  ['textbook-read:', 90, null],
  ['', 90, null],
])('the task "%s" with the score %s', async (token, score, sent) => {
  expect(await plans.complete(token, 3, score)).toBe(!!sent)
  expect(complete.mock.calls).toEqual(sent ? [[sent, undefined]] : [])
})

test('a refused completion is a plain no', async () => {
  complete.mockRejectedValue(new Error('closed'))
  expect(await plans.complete('textbook-listen:12')).toBe(false)
})

test('of the tasks that were opened last, those count that a text fulfils', () => {
  expect(plans.opened('poem-read', 7)).toEqual([])
  // The third part names the text, and 0 fits any: article 8 gets only the second task.
  stored.set('vacation_plan', 'poem-read:12:7').set('final_review_vacation_plan', 'poem-read:13:0')
  expect([plans.opened('poem-read', 7), plans.opened('poem-read', 8), plans.opened('sync-read', 7)]).toEqual([['poem-read:12:7', 'poem-read:13:0'], ['poem-read:13:0'], []])
})

// The record's number is `record_id`, or else `id`, as with 501. "stored" takes the score from the
// answer, so the text 88.6 is sent as 88.
test.each([
  ['a game', { task: 'word-xxl:4:7' }, { id: 501 }, [{ plan_id: 4, record_id: 501, score: undefined }]],
  ['a contest, with the score of the record', { task: 'daily-challenge:5', score: 'stored' }, { record_id: 3, score: '88.6' }, [{ plan_id: 5, record_id: 3, score: 88 }]],
  ['a poem, which two plans wait for', { task: 'textbook-read:6', opened: ['poem-read:13:0'], score: 90 }, { record_id: 3 }, [{ plan_id: 6, record_id: 3, score: 90 }, { plan_id: 13, record_id: 3, score: 90 }]],
  ['a poem that an earlier version has left', { left: ['poem-read', 7], score: 90 }, { record_id: 3 }, [{ plan_id: 12, record_id: 3, score: 90 }]],
  ['nothing that was stored', { task: 'word-xxl:4:7' }, null, []],
] as const)('a record that arrives completes its tasks, for its pupil and its day: %s', async (_, errand, answer, sent) => {
  // Present in each case, but only the errand with `left` looks it up.
  stored.set('vacation_plan', 'poem-read:12:7')
  const work = { at: 1_800_000_000_000, userid: 7 }
  plans.arrived(errand as unknown as PlanErrand, answer, work)
  await vi.waitFor(() => expect(complete.mock.calls).toEqual(sent.map(task => [task, work])))
})
