/*
 * Checks the card builder and the report model against one stored battle, handing in stubs for the
 * pupil, the service and the diplomas. The model tests call load for the id and then show, which
 * fetches; only after that do they look at state, sharing or navigation.
 */
import { expect, it, vi } from 'vitest'
import * as router from '@/core/router/router'
import type { GameReportDetail } from './gameReport'
import { gameTable } from '../lessonGames'
import { createGameReportModel } from './gameReportModel'
import { buildReportCard } from './reportCard'

const row = (id: number, error_count: number, total_count?: number) => ({ id, word: '月', chinese: 'yuè', error_count, total_count })
/**
 * Of these rows the first gives (4 - 1) / 4 = 75 per cent, the second has more errors than
 * questions and so no accuracy, and the third was never asked. The duration is text on purpose: it
 * has to become a number first.
 */
const detail: GameReportDetail = { game_type: 'defense', product_user_id: 1, duration: '125', stars: 0, result_detail: { list: [row(1, 1, 4), row(2, 5, 4), row(3, 0, 0)] } }

it('counts what was asked in the tower defense only, and an accuracy only where it is possible', () => {
  const card = buildReportCard(detail, true, null)
  expect(card.rows.map(({ accuracy }) => accuracy)).toEqual([75, null])
  expect(card).toMatchObject({ errorCount: 2, displayDuration: '02:05', stars: 0 })
  // Where questions aren't counted, the unasked row stays and the stored error count of 7 is taken
  // over instead of being worked out from the rows.
  expect(buildReportCard({ ...detail, error_item_count: 7 }, false, null)).toMatchObject({ errorCount: 7, rows: { length: 3 } })
})

it('gives a diploma to the player of the tower defense alone, elsewhere with a classmate\'s report, too', async () => {
  // The stub always agrees to a diploma, so where none appears the model itself has withheld it.
  const awards = { shouldShow: vi.fn(() => true), mark: vi.fn(), award: vi.fn(async () => ({ awardName: '', popupText: '', shareText: '看我的', sealText: '', beatCount: 0 })) }
  const open = async (kind: 'defense' | 'ninja', userid: number) => {
    const model = createGameReportModel(gameTable[kind], { user: () => ({ userid }) as never, api: { report: async () => detail }, awards })
    model.load({ id: '9' })
    await model.show()
    await vi.waitFor(() => expect(model.state.loading).toBe(false))
    return model
  }
  expect((await open('defense', 2)).state.award).toBeNull()
  expect((await open('ninja', 2)).share().title).toBe('看我的')
  // The viewer is 2 and the player 1: mark gets both, the player as text because the card turns
  // ids into strings.
  expect(awards.mark).toHaveBeenLastCalledWith(2, 'ninja', '1')
  const own = await open('defense', 1)
  // The stored 0 stars become 1 on the diploma.
  expect(own.state).toMatchObject({ awardVisible: true, award: { star: 1 } })
  expect(awards.mark).toHaveBeenLastCalledWith(1, 'defense', '1')
  expect(own.share().title).toBe('我在125秒内拼写出2个生字，正确率高达75%，你行吗？')
})

it('takes the textbook of a friend\'s game along to the hall, where this device may know none', async () => {
  const navigate = vi.spyOn(router, 'navigate').mockResolvedValue({ status: 'success', url: '' })
  // The detail still names the tower defense. That is accepted here, as only a game that counts
  // its questions refuses the report of another.
  const model = createGameReportModel(gameTable.mole, { user: () => ({ userid: 2 }) as never, api: { report: async () => ({ ...detail, book: { book_id: 145366 } }) } })
  model.load({ id: '9' })
  await model.show()
  model.challenge()
  expect(navigate).toHaveBeenCalledWith('reLaunch', { url: '/pkgLiteracy/pages/gameHall/index', params: { book_id: '145366', grade_id: 3, term: 1 } })
})

it('takes no other game for a battle, whether or not it has a report of its own', async () => {
  for (const game_type of ['ninja', 'chaizi'] as const) {
    const model = createGameReportModel(gameTable.defense, { user: () => ({ userid: 1 }) as never, api: { report: async () => ({ ...detail, game_type }) as GameReportDetail } })
    model.load({ id: '9' })
    await model.show()
    // The refusal is thrown before the card is built, so data stays null.
    expect(model.state).toMatchObject({ data: null, failure: '当前报告不是生字防守战报告', isDeadEnd: true })
  }
})
