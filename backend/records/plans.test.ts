// @vitest-environment node
import { afterAll, beforeAll, expect, test } from 'vitest'
import { findText } from '../content/articles.ts'
import { books } from '../content/books.ts'
import { reviewDocuments } from '../content/reviewDocuments.ts'
import { startTestServer, type TestServer } from '../testing.ts'
import { earlierTimetable, type Task, timetable } from './timetables.ts'

let server: TestServer
beforeAll(async () => { server = await startTestServer() })
afterAll(() => server.close())

// Nobody studies a collection of poems by plan.
const allTasks = books.filter(({ term }) => term).flatMap(({ book_id }) => [timetable, earlierTimetable].flatMap(write =>
  [write('final', book_id), write('summer', book_id), write('winter', book_id, 1), write('winter', book_id, 2)].flatMap(weeks => weeks!.flat(2))))

test('every task of every plan has an id of its own, and what it is about exists', () => {
  expect(new Set(allTasks.map(({ id }) => id)).size).toBe(allTasks.length)
  expect(allTasks.filter(({ id }) => !Number.isSafeInteger(id))).toEqual([])
  const missing = allTasks.filter(({ action, entity_id: id = 0 }) => {
    if (action.startsWith('review-')) return !reviewDocuments.some(document => document.id === id)
    if (action.startsWith('textbook-') || action === 'must-recite') return !findText(id)
    return action.startsWith('word-') && !findText(id - 100_000)
  })
  expect(missing).toEqual([])
})

test('a task that was done stays done, for this pupil and only in this plan', async () => {
  const [one, other] = [await server.signIn('无班学生'), await server.signIn('两天新生')]
  const plan = async (token: string, path: string, params = {}) => (await server.call(`/api/product/yw/pre/study/plans${path}`, { book_id: 3002381, ...params }, token)).data
  const { plans } = await plan(one.token, '/v2', { level: 1 })
  const task: Task = plans.week2.day1.list[0]
  expect(task).toMatchObject({ action: 'textbook-listen', is_done: false, week: 2, day: 1 })

  await server.call('/api/product/yw/pre/study/done', { plan_id: task.id }, one.token)
  const after = await plan(one.token, '/v2', { level: 1 })
  expect(after).toMatchObject({ days: 1, plans: { week2: { day1: { list: [{ is_done: true }, { is_done: false }, { is_done: false }] } } } })
  expect((await plan(other.token, '/v2', { level: 1 })).days).toBe(0)
  expect((await plan(one.token, '')).days).toBe(0)
})

test('who had begun a plan before the book got more texts goes on with it', async () => {
  const [BOOK, LISTENED, MOCK_EXAM] = [160_570, 16_057_001_001, 16_057_001_029]
  const { token } = await server.signIn('五天新生')
  await server.call('/api/product/yw/pre/study/done', { plan_id: LISTENED }, token)
  const { plans } = (await server.call('/api/product/yw/pre/study/plans/v2', { book_id: BOOK, level: 1 }, token)).data
  expect(plans.week1.day1.list[0]).toMatchObject({ id: LISTENED, title: '《示儿》', is_done: true })
  expect(Object.keys(plans)).toHaveLength(3)
  expect(plans.week3.day1.list[0]).toMatchObject({ id: MOCK_EXAM, action: 'review-mock-exam' })
})
