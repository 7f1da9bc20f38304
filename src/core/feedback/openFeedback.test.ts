/*
 * Checks which book name reaches the feedback form, for an id from the built-in textbooks and for
 * one outside them.
 */
import { expect, test, vi } from 'vitest'
import { DefaultTextbooks } from '../books/defaultTextbooks'
import { navigate } from '../router/router'
import { openFeedback } from './openFeedback'

// Only navigate is replaced; everything else in the router module stays real.
vi.mock('../router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

const known = DefaultTextbooks[3]!

test.each([
  ['a built-in textbook by its name', String(known.book_id), known.book_name],
  ['any other book by the label of the page', 987654321, '生字学习'],
])('the form names %s', async (_, bookId, book_name) => {
  await openFeedback(bookId, '静夜思', '生字学习')
  expect(navigate).toHaveBeenLastCalledWith('navigateTo', { url: '/pkgStudy/pages/feedback/index', params: { book_name, article_title: '静夜思' } })
})
