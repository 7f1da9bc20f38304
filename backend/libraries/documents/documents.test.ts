// @vitest-environment node
import { MPEGDecoderWebWorker } from 'mpg123-decoder'
import { afterAll, afterEach, beforeAll, expect, test, vi } from 'vitest'
import { stages } from '../../content/books.ts'
import { reviewDocument, type ReviewKind } from '../../content/reviewDocuments.ts'
import { startTestServer, type TestServer } from '../../testing.ts'
import { chapter, chaptersOf, findDocument, findTextbook } from './shelf.ts'

let server: TestServer
let token: string
beforeAll(async () => {
  server = await startTestServer()
  token = (await server.signIn()).token
})
afterEach(() => void vi.useRealTimers())
afterAll(() => server.close())

/**
 * Gives only the data of an answer; its code isn't looked at.
 */
const ask = async (call: string, params = {}) => (await server.call(`/api/rdx/${call}`, params, token)).data

test('the papers that the review plans name can be looked at', async () => {
  const kinds: ReviewKind[] = ['basic', 'strengthen', 'mock-exam']
  const papers = stages.flatMap(({ books }) => books).flatMap(book => kinds.map(kind => reviewDocument(kind, book)))
  // A paper that is found under its title adds nothing, another adds its id, so a failure lists
  // just the papers concerned.
  const unknown = await Promise.all(papers.map(async ({ id, title }) => (await ask('document/detail', { document_id: id }))?.title === title ? [] : [id]))
  expect(unknown.flat()).toEqual([])
  const { previews } = await ask('document/detail', { document_id: papers[0]!.id })
  const page = await fetch(`${previews[0].preview_files[0].url}?x-oss-process=image/resize,w_200`)
  const picture = Buffer.from(await page.arrayBuffer())
  // In a PNG the width stands at byte 16, after 8 bytes of signature and 8 of chunk length and
  // type. A width of 200 is one that the server draws without rounding.
  expect([page.headers.get('content-type'), picture.readUInt32BE(16)]).toEqual(['image/png', 200])
})

test('the chapters lead to documents, page by page and tag by tag', async () => {
  const { book, chapter } = await ask('chapters', { book_id: 132948 })
  const lesson = { book_id: book.book_id, chapter_id: chapter[0].children[0].id, page: 1, count: 3 }
  expect((await ask('chapter/catalogs', { ...lesson, action: 'chapter' })).book.chapter_name).toBe('静夜思')
  // Seven documents at three a page fill two pages and leave one for the third.
  const [first, last] = [await ask('chapter/documents', lesson), await ask('chapter/documents', { ...lesson, page: 3 })]
  expect([first.total, first.documents.length, last.documents.length]).toEqual([7, 3, 1])
  expect((await ask('chapter/documents', { ...lesson, tag_id: 4 })).documents.map(({ file_type }: { file_type: string }) => file_type)).toEqual(['pptx'])
  // However many are asked for, a page holds ten at most.
  expect((await ask('zone/documents', { column_id: 9, grade_id: 2, term: 1, count: 10_000 })).documents).toHaveLength(10)
  // The last entry under a unit is its test, after the lessons.
  const test = { ...lesson, chapter_id: chapter[0].children.at(-1).id }
  expect((await ask('chapter/documents', test)).documents[0].title).toBe('第一单元检测卷')
})

test('nothing in the lists of lessons and of unit tests leads to an empty page', () => {
  const units = stages.flatMap(({ books }) => books).flatMap(({ book_id }) => chaptersOf(findTextbook(book_id)!))
  // An id that chapter() doesn't know stays in the list just like one without documents, so both
  // are caught.
  expect(units.flatMap(({ children }) => children).filter(({ id }) => !chapter(id)?.documents.length)).toEqual([])
  expect(units.filter(({ children }) => chapter(children.at(-1)!.id)!.documents[0]!.tag !== '试卷清单')).toEqual([])
})

test('files are ready a few seconds after they were asked for, and complete', async () => {
  // Being ready depends on the clock alone, so only Date is faked and the network keeps its real
  // timers.
  vi.useFakeTimers({ toFake: ['Date'] })
  const wanted = { document_id: 5001016 }
  await ask('document/unzip', wanted)
  expect(await ask('document/file/list', wanted)).toEqual([])
  // Moves the faked Date on by three seconds without waiting for them.
  vi.advanceTimersByTime(3000)
  const files: { filename: string, size: number }[] = await ask('document/file/list', wanted)
  const beginnings = await Promise.all(files.map(async (file) => {
    // An entry of the list is passed on as it came: its filepath is what the download call looks
    // for.
    const answer = await fetch((await ask('document/download', { ...wanted, ...file })).download_url)
    const bytes = Buffer.from(await answer.arrayBuffer())
    // The size in the list is promised before the download, so it has to be exact to the byte.
    expect(bytes).toHaveLength(file.size)
    // The number after startxref is the byte offset of the xref table in a PDF. Reading as latin1
    // keeps one character for each byte, so an offset counted in characters instead of bytes would
    // show.
    if (file.filename.endsWith('.pdf')) expect(bytes.subarray(Number(/startxref\n(\d+)/.exec(bytes.toString('latin1'))![1])).toString('latin1', 0, 4)).toBe('xref')
    return bytes.toString('latin1', 0, 2)
  }))
  // PK begins a ZIP container, as Office files are, and %P begins a PDF.
  expect(beginnings.slice(0, 4)).toEqual(['PK', '%P', '%P', '%P'])
})

test('the endless sound of a term is decoded once for everybody, and players get any part of it', async () => {
  // The first decoding fails, and later ones give three samples at once, so nothing real has to be
  // decoded.
  const decode = vi.spyOn(MPEGDecoderWebWorker.prototype, 'decode')
    .mockRejectedValueOnce(new Error('out of memory'))
    .mockResolvedValue({ channelData: [Float32Array.of(0, 0.5, 1)], sampleRate: 16_000, samplesDecoded: 3, errors: [] })
  const { id, files } = findDocument(400_719)!
  const address = `${server.url}/cos/yw-static/papers/${id}/files/${encodeURIComponent(files().at(-1)!.filename)}`
  // The failure reaches this one request and mustn't be kept, as the next ones need a new attempt.
  expect((await fetch(address)).status).toBe(500)

  const part = async (range: string) => Buffer.from(await (await fetch(address, { headers: { range: `bytes=${range}` } })).arrayBuffer()).toString('hex')
  // The samples 0, 0.5 and 1 as 16-bit numbers, low byte first: 0.5 * 32767 is cut to 16383, which
  // is 3fff and is stored as ff3f.
  const round = '0000ff3fff7f'.repeat(2)
  // A WAV header of 44 bytes and 220,000,000 bytes of sound.
  const size = 220_000_044
  // The first range starts in the header, with the upper half of the data length: 220,000,000 is
  // 0d1cef00, stored from its low end. The last one reaches beyond the end and is cut to the
  // single byte that is left.
  expect(await Promise.all(['42-57', `${size - 16}-`, `${size - 1}-${size + 9}`].map(part))).toEqual([`1c0d${round}0000`, `${round}${'00'.repeat(4)}`, '00'])
  // The one text of the term, after it had failed.
  expect(decode).toHaveBeenCalledTimes(2)

  // Browsers go on with a download that was broken off only if they can name what they have of it.
  const goOn = async (tag: string) => {
    const answer = await fetch(address, { headers: { 'range': 'bytes=9-', 'if-range': tag } })
    // Only the head of the answer matters, and the body may be the whole 220 MB.
    await answer.body!.cancel()
    return [answer.status, answer.headers.get('etag')]
  }
  const [, tag] = await goOn('"older"')
  // With the current tag the download goes on, as 206. With another one the file starts afresh, as
  // 200, and names its current tag.
  expect([await goOn(String(tag)), await goOn('"older"')]).toEqual([[206, expect.stringMatching(/^".+"$/)], [200, tag]])
})

test('a download is kept for the pupil and counted', async () => {
  const { userid } = await server.signIn()
  await ask('download/create', { document_id: 400210, document_title: 'whatever the app says' })
  // The title comes from the document itself, not from what the call sent.
  expect((await ask('download/records', { page: 1, rows: 10 })).map(({ document_title }: { document_title: string }) => document_title)).toEqual(['基础知识清单'])
  // Only download/create counts; asking for the address of a file, as an earlier test does, adds
  // nothing.
  expect((await server.call('/api/product/user/statistic/summary', { userid }, token)).data.download_count).toBe(1)
})
