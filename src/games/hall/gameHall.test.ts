/*
 * Checks which games the hall shows for a grade, and with which params it opens them. Those params
 * come from the page's address and from the stored textbook. Storage, router spy and toast are
 * shared, so each test starts with all three cleared.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { saveBookHistory } from '@/core/books/history'
import { navigate } from '@/core/router/router'
import { storage } from '@/core/services'
import { dialogs } from '@/platform/dialogs'
import { hallBook } from '../shared/hall'
import { createGameHall, gameHallGames } from './gameHall'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

beforeEach(() => {
  storage.remove('book-history')
  vi.mocked(navigate).mockReset()
  dialogs.toast = null
})

function open(query: Record<string, string> = {}) {
  const hall = createGameHall()
  hall.load(query)
  // Set by hand in place of a page, because a hidden hall opens nothing.
  hall.state.visible = true
  return hall
}
const opened = () => vi.mocked(navigate).mock.lastCall?.[1]

// Each row lists the games that are missing. Grades "2.5" and "" hide the same game as grade 7.
test.each([['1', ['whackMole', 'wordNinja']], ['3', []], ['7', ['idiom']], ['2.5', ['idiom']], ['', ['idiom']]])('grade "%s" sees all games but %j', (grade_id, hidden) => {
  const shown = open({ grade_id }).games.value
  expect(gameHallGames.filter(game => !shown.includes(game)).map(({ id }) => id)).toEqual(hidden)
})

test('what the address leaves out comes from the stored textbook, but nothing overwrites it', () => {
  saveBookHistory({ book_id: 12, grade_id: 3, term: 1 })
  const hall = open({ book_id: '40' })
  hall.open('typo')
  // Book 40 of the address wins over the stored 12, while grade and term are filled in from
  // storage.
  expect(opened()).toEqual({ url: '/pkgLiteracy/pages/typoLevelList/index', params: { book_id: '40', grade_id: '3', term: '1' } })
  hall.open('idiom')
  expect(opened()?.params).toEqual({ grade_id: '3' })
})

test('without a textbook its games say so; a book chosen meanwhile counts for the arcade games', () => {
  const hall = open()
  hall.open('word')
  hall.open('whackMole')
  expect([dialogs.toast?.title, opened()]).toEqual(['缺少课本信息', undefined])
  saveBookHistory({ book_id: 12 })
  hall.open('word')
  // The word game stays shut although a book is stored by now; only the arcade game picks it up.
  expect(opened()).toBeUndefined()
  hall.open('whackMole')
  expect(opened()).toEqual({ url: '/pkgGame/pages/chapterSelect/index', params: { game: 'whackMole', book_id: 12 } })
  hall.state.visible = false
  hall.open('demolition')
  // The one call is the earlier `whackMole`, so the hidden hall added none.
  expect(navigate).toHaveBeenCalledOnce()
})

test('a card\'s way to the hall brings a textbook to a device that knows none: each game that it shows begins', () => {
  // The values become text, as an address would carry them.
  const hall = open(Object.fromEntries(Object.entries(hallBook()).map(([name, value]) => [name, String(value)])))
  for (const { id } of hall.games.value) hall.open(id)
  expect(navigate).toHaveBeenCalledTimes(hall.games.value.length)
  expect(dialogs.toast).toBeNull()
})
