/*
 * Checks that the page of further reading recovers from a failed load and passes the right ids to
 * the pages it opens. Only navigate is replaced, and its recorded calls are compared.
 */
import { expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import { createExtraArticle } from './extraArticle'

vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

test('the texts of a unit open by their own ids, in the book that the unit belongs to', async () => {
  const get = vi.fn().mockRejectedValueOnce(new Error('没有找到这组阅读')).mockResolvedValue({ title: '夜晚', book_id: 7, catalogs_arr: [] })
  const page = createExtraArticle({ get })
  // 'x' is no number, so bookId starts at 0. The 7 that listening passes on comes from the loaded
  // content.
  page.load({ id: '900201', book_id: 'x' })
  await page.show()
  expect(page.state).toMatchObject({ content: null, failure: '没有找到这组阅读' })
  await page.show()

  page.open('listen', 31)
  page.open('recite', 32)
  page.word(1, 5)
  page.feedback()
  // toEqual ignores undefined fields, so recite's undefined book_id matches its absence here.
  expect(vi.mocked(navigate).mock.calls.map(([, { url, params }]) => [url, params])).toEqual([
    ['/pkgReading/pages/newDetail/index', { id: 31, group: 'extra', book_id: 7 }],
    ['/pkgReading/pages/recite/index', { id: 32, group: 'extra' }],
    ['/pkgLiteracy/pages/newWord/index', { catalog_id: 900201, level: 1, word_id: 5, word_value: '' }],
    ['/pkgStudy/pages/feedback/index', { book_name: '课文', article_title: '夜晚' }],
  ])
})
