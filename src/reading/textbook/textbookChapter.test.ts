/*
 * Runs the chapter model through its page life of load, show and hide, with a mocked lesson source
 * and a mocked `navigate`. The tests check when a lesson is requested, which failure is shown,
 * what the link's parameters turn into and which urls the actions open. The actions offered for a
 * lesson and the rule for pinyin are checked as plain functions.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { navigate } from '@/core/router/router'
import type { CatalogEntry } from '@/study/lessons/catalog'
import { actionsFor } from './actions'
import { createTextbookChapter, needsPinyin } from './textbookChapter'

// The rest of the router stays real; `navigate` alone is replaced, so its arguments can be read.
vi.mock('@/core/router/router', async original => ({ ...await original<object>(), navigate: vi.fn() }))

const SECOND_GRADE = 132948
/**
 * The article's book name differs from that of the catalogue on purpose: the expected 二年级上册 shows
 * that the catalogue's name comes first.
 */
const article = { id: 500101, title: '静夜思', full_text: ['床前明月光，'], book_name: '课外书' }
const lesson = (more: object = {}) => ({ chapter_id: 700202, book_id: SECOND_GRADE, catalog_id: 600101, catalogs: [{ type: 'articles', data: article }], ...more })
const chapter = vi.fn()

beforeEach(() => {
  setActivePinia(createPinia())
  vi.mocked(navigate).mockReset()
  // The reset also drops answers queued with `Once`, which would otherwise leak into the next
  // test.
  chapter.mockReset().mockImplementation(async () => lesson())
})

async function openChapter(query: Record<string, string> = {}) {
  const page = createTextbookChapter({ chapter })
  page.load({ chapter_id: '700202', ...query })
  await page.show()
  return page
}

test('a link without a chapter asks for nothing', async () => {
  const { state } = await openChapter({ chapter_id: 'x1' })
  expect(state.failure).toBe('课文链接无效')
  expect(chapter).not.toHaveBeenCalled()
  // `parseInt` reads leading digits, so `12ab` asks for chapter 12, while `x1` gives NaN and then
  // 0, which is no chapter.
  await openChapter({ chapter_id: '12ab' })
  expect(chapter).toHaveBeenCalledWith(12)
})

test('a lesson is loaded once, and again only after a failure', async () => {
  // The message of an `Error` is shown as it is; the platform's `request:fail` object is replaced
  // by a general sentence.
  chapter.mockRejectedValueOnce(new Error('课文内容加载失败')).mockRejectedValueOnce({ errMsg: 'request:fail' })
  const page = await openChapter()
  expect(page.state.failure).toBe('课文内容加载失败')
  await page.show()
  expect(page.state.failure).toBe('网络不太好，请稍后再试')
  await page.show()
  page.hide()
  await page.show()
  expect(page.state).toMatchObject({ failure: '', loading: false, bookName: '二年级上册' })
  // Two failures and one success make three requests; the fourth `show` finds the content in
  // place.
  expect(chapter).toHaveBeenCalledTimes(3)
})

test('what arrives after the page was left is dropped, and coming back asks again', async () => {
  const page = createTextbookChapter({ chapter })
  page.load({ chapter_id: '700202' })
  const showing = page.show()
  // The page is hidden before the pending answer is taken in, so the content stays null although
  // the request succeeded.
  page.hide()
  await showing
  expect(page.state).toMatchObject({ content: null, loading: false })
  await page.show()
  expect(page.article.value?.title).toBe('静夜思')
})

// `word` needs a `new_words` entry in the lesson, and `sing` is not a known study type; both fall
// back to `read`.
test.each([
  ['word', [], 'read'],
  ['word', [{ type: 'new_words', data: {} }], 'word'],
  ['sing', [], 'read'],
])('who came to study "%s" in a lesson with %j gets "%s"', async (study_type, more, expected) => {
  chapter.mockResolvedValue(lesson({ catalogs: [...lesson().catalogs, ...more] }))
  const page = await openChapter({ study_type })
  expect(page.share().params).toEqual({ chapter_id: 700202, study_type: expected, book_name: '二年级上册' })
})

test('the ways into the text', async () => {
  const page = await openChapter()
  page.open('listen', 'comment')
  page.open('recite')
  page.open('ebook')
  page.word(3, 5, '明月')
  page.feedback()
  // Once hidden, the page opens nothing more, so the last `open` adds no sixth call.
  page.hide()
  page.open('read')
  expect(vi.mocked(navigate).mock.calls.map(([, { url, params }]) => [url, params])).toEqual([
    ['/pkgReading/pages/newDetail/index', { id: 700202, group: 'textbook', type: 'comment', book_id: SECOND_GRADE }],
    ['/pkgReading/pages/recite/index', { id: 700202, group: 'textbook', entrance: 'textbook' }],
    ['/pkgReading/pages/textbook_reading/index', { book_id: SECOND_GRADE }],
    ['/pkgLiteracy/pages/newWord/index', { level: 3, catalog_id: 600101, word_id: 5, word_value: '明月' }],
    ['/pkgStudy/pages/feedback/index', { book_name: '二年级上册', article_title: '静夜思' }],
  ])
})

// Stage 0 is a book that isn't known: it loses the exercises but keeps the e-book.
test.each<[CatalogEntry['type'], number, boolean, string]>([
  ['articles', 1, true, '听示范 去朗读 去背诵 去练习 点读'],
  ['articles', 0, true, '听示范 去朗读 去背诵 点读'],
  ['articles', 1, false, '听示范 去朗读 去背诵'],
  ['new_words', 1, true, '去练习 点读'],
])('a lesson of %s in a book of stage %i offers, open: %s, %s', (type, stage, isOpen, labels) => {
  expect(actionsFor([{ type }], { stage, isOpen }).map(({ label }) => label).join(' ')).toBe(labels)
})

test('pinyin is for the first three grades', () => {
  // The grade may come as a string, and `'3'` still counts as the third grade.
  const grades = [0, 1, '3', 4].map(grade_id => needsPinyin({ ...article, text_py: ['chuáng'], grade_id } as never))
  expect(grades).toEqual([false, true, true, false])
  expect(needsPinyin({ ...article, text_py: [], grade_id: 1 })).toBe(false)
})
