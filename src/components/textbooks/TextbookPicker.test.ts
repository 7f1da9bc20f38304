/*
 * Mounts the textbook picker on a stubbed catalogue and checks it from outside: what it shows,
 * what it emits and how often it asks for the list. open waits until the stubbed answer has been
 * drawn, so a test can start with the finished list or with its error.
 */
import { flushPromises, mount } from '@vue/test-utils'
import { beforeEach, expect, type MockInstance, test, vi } from 'vitest'
import { textbookCatalog } from '@/core/books'
import type { Textbook } from '@/core/books/textbook'
import TextbookPicker from './TextbookPicker.vue'

/**
 * Ids come as texts and as numbers, and names under book or book_name, so that both forms are
 * covered. The last stage has no books.
 */
const stages = [
  { stage_id: '1', stage: '小学', books: [{ book_id: '3002381', book: '二年级上册【新】', grade_id: '2', term: '1', pvw_grade_id: 44, stage: '小学' }] },
  { stage_id: 2, stage: '初中', books: [{ book_id: 534, book_name: '七年级上册', cover: '/534.png' }] },
  { stage_id: 3, stage: '高中', books: [] },
]
let query: MockInstance

beforeEach(() => {
  // Each call gets its own copy, so nothing a picker does to its list reaches another test.
  query = vi.spyOn(textbookCatalog, 'query').mockImplementation(async () => structuredClone(stages))
})

async function open(props: { selected?: Textbook, hideStage?: number } = {}) {
  const picker = mount(TextbookPicker, { props: { show: true, ...props } })
  await flushPromises()
  return picker
}
const tab = (picker: ReturnType<typeof mount>) => picker.find('[aria-selected=true]').text()
const names = (picker: ReturnType<typeof mount>) => picker.findAll('.books button').map(book => book.text())

test('a book whose ids came as texts is chosen with numbers and its full name', async () => {
  const picker = await open()
  expect([tab(picker), names(picker)]).toEqual(['小学', ['二年级上册【新】']])
  await picker.get('.books button').trigger('click')
  // The stage id is the number 1 although the list has '1', and the name keeps the mark that
  // tileOf takes out.
  expect(picker.emitted('select')).toEqual([[{
    book_id: 3002381, grade_id: 2, term: 1, stage_id: 1, stage: '小学', book_name: '二年级上册【新】', pvw_grade_id: 44, cover: undefined,
    book_img: expect.stringContaining('/3002381.png'),
  }]])
  expect(picker.emitted('painted')).toHaveLength(1)
})

test('every opening starts at the stage of the chosen book, without a new request', async () => {
  // The id is a text here and a number in the list, yet the book has to show as pressed.
  const picker = await open({ selected: { book_id: '534', stage_id: 2 }, hideStage: 3 })
  expect(picker.findAll('[role=tab]').map(stage => stage.text())).toEqual(['小学', '初中'])
  expect(picker.get('[aria-pressed=true]').text()).toBe('七年级上册')
  // Leaves the stage of the chosen book, so that the next opening has something to set right.
  await picker.get('[role=tab]').trigger('click')
  expect(tab(picker)).toBe('小学')
  await picker.setProps({ show: false })
  await picker.setProps({ show: true })
  expect(tab(picker)).toBe('初中')
  expect(query).toHaveBeenCalledOnce()
})

test('a failed list can be loaded again, once at a time', async () => {
  let answer = (_: typeof stages) => {}
  // The first request fails. The second stays open until answer is called, which leaves time to
  // look at the picker while it loads.
  query.mockRejectedValueOnce(new Error('offline')).mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  const picker = await open()
  expect(picker.text()).toContain('教材列表加载失败，请检查网络后重试')
  const retry = picker.get('.button')
  await retry.trigger('click')
  expect(picker.text()).toContain('正在重新加载教材列表...')
  // An empty disabled attribute means that the button is disabled, so a second tap can't send
  // another request.
  expect([retry.text(), retry.attributes('disabled')]).toEqual(['加载中...', ''])
  answer(stages)
  await flushPromises()
  expect(names(picker)).toHaveLength(1)
  // One request for the opening and one for the retry.
  expect(query).toHaveBeenCalledTimes(2)
})
