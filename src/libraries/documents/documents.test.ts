/*
 * Exercises the page models for chapters, list, detail and download records against APIs held in
 * memory. openList and openDetail build a model, load its query and await show, so a test starts
 * where the first load has ended. From there a test queues single answers or failures, which come
 * before the default ones, and drives the model through its public methods.
 */
import { flushPromises } from '@vue/test-utils'
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError, LoginRequiredError } from '@/core/api/errors'
import { dialogs } from '@/platform/dialogs'
import { createDocChapters } from './chapters/chapters'
import { createDocDetail } from './detail/docDetail'
import type { DocumentItem, DocumentPreview } from './answers'
import { createDocRecords } from './downloads/docRecords'
import { createDocList } from './list/docList'

const answer = <T>(data: T) => ({ code: 200, msg: '', data })
const book = { book_id: 5, stage_id: 1, subject_id: 1, book_name: '二年级上册', subject_name: '语文', version_name: '通用版' }

// The store and the toast outlive a test, so a toast left by one failure could be taken for that
// of the next.
beforeEach(() => {
  setActivePinia(createPinia())
  dialogs.toast = null
})

test('a unit test stands for its unit, and lessons lose the year behind their names', async () => {
  // Expected below: the year in full-width brackets is cut, while 123 in plain brackets stays.
  // Both later children are disabled, yet the unit test among them is still offered.
  const children = [{ id: 1, name: '山行（2024）' }, { id: 2, name: '江南(123)', state: 'disable' }, { id: 3, name: '检测', state: 'disable', catalog: 'unit' }]
  // The asked book_id comes back in the answer, which lets the last check trace the 88 of
  // defaultBook. The second chapter has no children and appears in neither result.
  const api = { fetchDocChapters: async (book_id: number) => answer({ book: { ...book, book_id, stage_id: 2 }, chapter: [{ id: 9, name: '第一单元', children }, { id: 10, name: '空' }] }) }
  const open = async (type: string) => {
    const page = createDocChapters({ api, defaultBook: async () => 88 })
    page.load({ type } as never)
    await page.show()
    return page
  }
  const [lessons, tests] = [await open('1'), await open('2')]
  expect(lessons.displayed.value.map(group => group.children.map(({ nameText }) => nameText))).toEqual([['山行', '江南(123)', '检测']])
  expect(lessons.displayed.value[0]!.children.map(lessons.isOffered)).toEqual([true, false, true])
  expect(tests.displayed.value.map(group => group.children.map(({ id }) => id))).toEqual([[3]])
  expect(tests.state.book.book_id).toBe(88)
})

/**
 * The total stays 12 however few ids are given, so in these tests a list ends by an empty page and
 * not by its count.
 */
const documents = (...ids: number[]) => answer({ total: 12, documents: ids.map((id): DocumentItem => ({ id, title: `${id}`, file_type: 'PDF' })) })

/**
 * With no chapter in the query, tag_id 9 is taken as the zone, and the book falls back to the
 * default 5.
 */
async function openList(query = { tag_id: '9' }) {
  const api = {
    fetchDocCatalogs: vi.fn(async () => answer({ book: { ...book, tag_name: '期末复习' }, tagList: [{ tag_id: 1, name: '试卷' }, { tag_id: 2, name: '课文' }] })),
    fetchDocuments: vi.fn(async (_: boolean, __: object) => documents(1, 2)),
  }
  const page = createDocList({ api, defaultBook: async () => 5 })
  page.load(query as never)
  await page.show()
  return { page, api, ids: () => page.state.documents.map(({ id }) => id) }
}

test('a list of documents grows page by page, until nothing more comes', async () => {
  const { page, api, ids } = await openList()
  // The 9 of the query arrives as column_id, whereas tag_id is the chosen tag, 0 for all. The
  // leading true selects the zone endpoint.
  expect(api.fetchDocuments).toHaveBeenLastCalledWith(true, expect.objectContaining({ column_id: 9, page: 1, tag_id: 0 }))
  expect(page.share()).toMatchObject({ title: '通用版二年级上册语文期末复习测试卷-Voxbell', params: { book_id: 5, tag_id: 9 } })
  // One page with a row and one empty page are queued. Four rounds then make only two requests,
  // because the empty page ends the list; with the one from show that is three.
  api.fetchDocuments.mockResolvedValueOnce(documents(3)).mockResolvedValueOnce(documents())
  for (let round = 0; round < 4; round++) await page.more()
  expect([ids(), api.fetchDocuments.mock.calls.length]).toEqual([[1, 2, 3], 3])
})

test('a tag whose documents don\'t come shows none of another tag, and can be tried again', async () => {
  const { page, api, ids } = await openList()
  api.fetchDocuments.mockRejectedValueOnce(new ApiError('服务开小差了', 500))
  await page.select(1)
  expect([ids(), page.state.ready, page.state.failure]).toEqual([[], false, '服务开小差了'])
  // The failed request left lastPage at 0 and ready false, so this asks for page 1 again and gets
  // the default answer.
  await page.more()
  expect([ids(), page.state.failure]).toEqual([[1, 2], ''])
})

test('after two quick taps the second tag\'s documents are shown', async () => {
  const { page, api, ids } = await openList()
  // Filled in by the promise below, so that the first request can be answered after the second.
  let answerFirst = (_: ReturnType<typeof documents>) => {}
  api.fetchDocuments.mockReturnValueOnce(new Promise((resolve) => { answerFirst = resolve })).mockResolvedValueOnce(documents(7))
  const first = page.select(1)
  await page.select(2)
  // Document 6 arrives when the second tag already shows its own, and must not replace them.
  answerFirst(documents(6))
  await first
  expect(ids()).toEqual([7])
})

test('a list without a chapter or a zone says what is missing', async () => {
  // The blank tag_id becomes 0, so the query for the catalogs is empty even though the default
  // book is known.
  const { page, api } = await openList({ tag_id: '' })
  expect(api.fetchDocCatalogs).toHaveBeenCalledWith({})
  expect(api.fetchDocuments).not.toHaveBeenCalled()
  expect(page.state.ready).toBe(false)
})

const preview = (file_type: string, url = '/p.png'): DocumentPreview => ({ title: file_type, file_type, preview_files: [{ url }] })

/**
 * An empty fifles makes download call unzipDocument first; a test passes an entry to skip that
 * step. The user is null until a test signs one in.
 */
async function openDetail(fifles: unknown[] = []) {
  const api = {
    fetchDocDetail: vi.fn(async () => answer({ id: 4, title: '练习', fifles, previews: [preview('PDF'), preview('mp3'), preview('zip', '/p.svg')] })),
    createDownloadRecord: vi.fn(async () => answer(null)),
    unzipDocument: vi.fn(async () => answer(null)),
  }
  const open = vi.fn(async () => ({ status: 'success' as const, url: '' }))
  const user = vi.fn((): { userid: number } | null => null)
  const page = createDocDetail({ api, open, user })
  page.load({ id: '4' })
  await page.show()
  return { page, api, open, user }
}

test('the pages of a document are fetched in the size they are shown in', async () => {
  const { page, api } = await openDetail()
  expect(page.state.doc.previews.map(({ preview_files }) => preview_files[0]!.url)).toEqual(['/p.png?x-oss-process=image/resize,w_794,m_lfit,g_center/format,webp', '/p.png', '/p.svg'])
  // The next answer has only two previews, so index 2 would point past the end. It is expected to
  // drop to the last one, 1.
  page.state.selected = 2
  api.fetchDocDetail.mockResolvedValueOnce(answer({ id: 4, title: '练习', fifles: [], previews: [preview('pdf'), preview('pdf')] }))
  // Not awaited yet, because the loading indicator has to be looked at while the request is under
  // way.
  const again = page.refresh()
  // The document stands there already.
  expect(dialogs.loading).toBeNull()
  await again
  expect(page.state.selected).toBe(1)
})

test('a download is noted once and prepared only if need be', async () => {
  const one = await openDetail()
  // Both taps happen before the first has finished, and together they may lead to one record, one
  // unzip and one opening.
  await Promise.all([one.page.download(), one.page.download()])
  expect([one.api.createDownloadRecord, one.api.unzipDocument, one.open].map(call => call.mock.calls.length)).toEqual([1, 1, 1])
  const prepared = await openDetail([{}])
  await prepared.page.download()
  expect([prepared.api.unzipDocument, prepared.open].map(call => call.mock.calls.length)).toEqual([0, 1])
})

test('a guest\'s tap for the files is carried out after the login, unless nobody signed in', async () => {
  const { page, api, open, user } = await openDetail()
  // Hiding and showing stands for the trip to the login page. The flush lets work settle that show
  // may not wait for.
  const comeBack = async () => {
    page.hide()
    await page.show()
    await flushPromises()
  }
  api.createDownloadRecord.mockRejectedValueOnce(new LoginRequiredError())
  await page.download()
  // Nobody has signed in at this return, so the remembered tap must lapse and not open the files.
  await comeBack()
  expect(open).not.toHaveBeenCalled()
  api.createDownloadRecord.mockRejectedValueOnce(new LoginRequiredError())
  await page.download()
  user.mockReturnValue({ userid: 7 })
  await comeBack()
  expect(open).toHaveBeenCalledOnce()
})

test.each([
  ['createDownloadRecord', ' ', '下载失败。请稍后重试'],
  ['unzipDocument', '', '下载失败，请稍后重试'],
  ['unzipDocument', '资料已下架', '资料已下架'],
] as const)('a download that fails at %s with "%s" says "%s"', async (call, msg, text) => {
  const { page, api, open } = await openDetail()
  // With an empty msg the error itself says 请求失败, so the expected text shows that this message is
  // not the one told to the user.
  api[call].mockRejectedValueOnce(new ApiError(msg || '请求失败', 500, { code: 500, msg }))
  await page.download()
  expect([dialogs.toast?.title, page.state.downloading, open.mock.calls.length]).toEqual([text, false, 0])
})

test('downloads are listed to the end, each once, and begin anew for another user', async () => {
  const total = 25
  const download = (time: number) => ({ document_id: 1, document_title: '', created_at: `${time}` })
  // Newest first, from 25 down to 1. The document is the same in every row, so only created_at
  // tells them apart.
  const rows = Array.from({ length: total }, (_, index) => download(total - index))
  const api = { listDownloadRecords: vi.fn(async (page: number) => answer(rows.slice(10 * (page - 1), 10 * page))) }
  const page = createDocRecords(api)
  await page.show()
  // Pushes the rows down by one: page 2 now holds 16 to 7, of which 16 is known already, so 10 + 9
  // = 19 are listed. Page 3 brings the last six, page 4 is empty and ends the list after four
  // calls.
  rows.unshift(download(total + 1))
  for (let round = 0; round < 5; round++) await page.more()
  expect([page.state.records.length, api.listDownloadRecords.mock.calls.length]).toEqual([total, 4])
  page.forget()
  expect(page.state.records).toEqual([])
  await page.show()
  expect(page.state.records.length).toBe(10)
})
