/*
 * Checks which textbook the home page settles on, from what was chosen before, what a friend's
 * card names and what the configuration offers. A chosen book stands against everything else,
 * whereas a record marked `isGuess` gives way to a known book on a card. The tests use the real
 * catalog and history and replace only the configuration and the book query, so they also see what
 * is written down for the next opening.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { textbookCatalog } from '@/core/books'
import { type BookHistoryRecord, readBookHistory, saveBookHistory } from '@/core/books/history'
import { storage } from '@/core/services'
import { createHomeBook } from './homeBook'

/**
 * Hoisted together with `vi.mock`, whose factory would otherwise refer to a constant that isn't
 * set yet.
 */
const config = vi.hoisted(() => ({ load: vi.fn() }))
vi.mock('@/core/config/appConfig', async original => ({ ...await original<object>(), loadAppConfig: () => config.load() }))

const second = { book_id: 132948, book_name: '二年级上册', stage_id: 1, term: 1, grade_id: 2 }
const third = { ...second, book_id: 145366, book_name: '三年级上册', grade_id: 3 }

const queryBook = vi.fn()
const openHome = async (named?: string) => {
  const book = createHomeBook({ queryBook, findBook: id => textbookCatalog.findBook(id) })
  // The card's book has to be named before `update`, which settles the choice.
  book.guess(named)
  await book.update()
  return book
}

beforeEach(() => {
  localStorage.clear()
  storage.forget()
  storage.setRaw('userInfo', { userid: 7 })
  storage.setRaw('token', 'of 7')
  config.load.mockReset().mockResolvedValue({ grade: '2', term: '1' })
  queryBook.mockReset().mockResolvedValue(undefined)
})

// The columns are the id on the card, the record written down earlier, the expected id and whether
// it's still a guess. With card 145366, a chosen 132948 stays; the same record marked as a guess
// gives way to 145366.
test.each<[string, string | undefined, BookHistoryRecord | null, number, boolean]>([
  ['the chosen one, whatever a friend\'s card names', '145366', second, 132948, false],
  ['the chosen one, which the card names, too', '132948', second, 132948, false],
  ['that of the card in place of a guess', '145366', { ...second, isGuess: true }, 145366, true],
  ['that of the card for a newcomer', '145366', null, 145366, true],
  ['the last one, whatever an unknown card says', '5', { ...third, isGuess: true }, 145366, true],
  ['the last one, with ids as numbers', undefined, { ...second, book_id: '139442', grade_id: '2' as never }, 139442, false],
  ['the configured one when the last one has no grade', undefined, { ...third, grade_id: 0 }, 132948, true],
  ['the configured one, as a guess', undefined, null, 132948, true],
])('the textbook is %s', async (_, named, last, expected, isGuess) => {
  if (last) saveBookHistory(last)
  const { current } = await openHome(named)
  expect([current.value?.book_id, !!current.value?.isGuess]).toEqual([expected, isGuess])
  // The result is also written down. `Number` evens out ids that the history holds as text.
  expect(Number(readBookHistory()?.book_id)).toBe(expected)
})

test('without a configuration it is the first known one, unless another has been written down meanwhile', async () => {
  config.load.mockRejectedValue(new Error('offline'))
  expect((await openHome()).current.value?.book_name).toBe('一年级上册')
  localStorage.clear()
  // Not awaited, so that the next line writes its record while the update is still under way.
  const opened = openHome()
  saveBookHistory({ ...third, isGuess: true })
  expect((await opened).current.value?.book_name).toBe('三年级上册')
})

test('whoever agrees with the guess has chosen it, but not in place of what was chosen in another window', async () => {
  const [one, other] = [await openHome('145366'), await openHome()]
  one.confirm()
  expect(one.current.value).toEqual(expect.not.objectContaining({ isGuess: true }))
  // The card names 132948, but the confirmed 145366 is no longer a guess and stays.
  expect((await openHome('132948')).current.value?.book_id).toBe(145366)
  one.choose(second)
  // This window still shows 145366. Confirming it must take over the newer choice from the history
  // and not overwrite it.
  other.confirm()
  expect([other.current.value?.book_id, readBookHistory()?.book_id]).toEqual([132948, 132948])
})

test('a cover that comes late changes nothing but the cover', async () => {
  saveBookHistory({ ...third, isGuess: true })
  const book = await openHome()
  // Starts a refresh whose answer is held back. Calling the returned function delivers the answer
  // and gives the promise of the refresh to wait for.
  const arrival = (listed: object) => {
    let arrive!: (listed: object) => void
    queryBook.mockReturnValueOnce(new Promise(resolve => arrive = resolve))
    const refreshed = book.refreshCover()
    return () => (arrive(listed), refreshed)
  }
  await arrival({ book_id: 145366, cover: 'new' })()
  expect(book.current.value).toMatchObject({ cover: 'new', book_img: 'new', isGuess: true })

  const late = arrival({ book_id: 145366, cover: 'newer' })
  // Another book is chosen while the cover for 145366 is on its way. The late answer must leave
  // that record exactly as it was.
  saveBookHistory(second)
  await late()
  expect(readBookHistory()).toEqual(second)
})

test('what another page has chosen stands here on the next showing, on a full device, too', async () => {
  const book = await openHome()
  // Each write to the device fails from here on, yet the choice has to reach `update` within the
  // running app.
  vi.spyOn(localStorage, 'setItem').mockImplementation(() => { throw new Error('QuotaExceededError') })
  saveBookHistory(third)
  await book.update()
  expect(book.current.value).toMatchObject(third)
})
