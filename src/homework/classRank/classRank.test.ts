/*
 * Checks which rows of a class rank lead to a report and what their numbers count. The router's
 * navigation is mocked, so a test sees where a tap would lead without leaving the page.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import * as router from '@/core/router/router'
import { createClassRank } from './classRank'

const navigate = vi.fn(async () => ({ status: 'success' as const, url: '' }))

beforeEach(() => {
  setActivePinia(createPinia())
  navigate.mockClear()
  vi.spyOn(router, 'navigate').mockImplementation(navigate)
})

async function open(answer: object, query: Record<string, string> = { homework_id: '8', memberid: '5' }) {
  // One mock answers both queries, so the same helper serves tasks and summer plans.
  const rank = vi.fn(async () => answer as never)
  const page = createClassRank({ teach: { getHomeworkRank: rank, getLevelRank: rank } })
  page.load(query)
  await page.show()
  return page
}

test('a private reading opens from the pupil\'s own row only', async () => {
  const row = { record_id: 3, is_privacy: 1, score: 90 }
  const page = await open({ behavior: 'recite', list: [row], oneself_record: row })
  page.open(page.state.rows[0])
  expect(navigate).not.toHaveBeenCalled()
  // This is the same record, but the second argument now marks it as the pupil's own.
  page.open(page.state.self, true)
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgReading/pages/reciteScoreShare/index', params: { scoreid: 3 } })
})

test('games count right words and time, a summer plan its levels', async () => {
  // 10 sections less 3 errors make 7 right words, and 59.9 seconds are cut to 00:59, not rounded
  // up.
  const game = await open({ behavior: 'new-word-xxl', list: [{ sections: Array.from({ length: 10 }), error_words_count: 3, duration: 59.9 }] })
  expect(game.state.rows[0]).toMatchObject({ correct: 7, duration: '00:59' })
  // The 12 levels take the place of the score 95.
  const summer = await open({ list: [{ completed_levels: 12, score: 95 }] }, { from: 'summer_plan', plan_id: '2' })
  expect([summer.state.rows[0]!.score, summer.unit.value]).toEqual([12, '关'])
})
