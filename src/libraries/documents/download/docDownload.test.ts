/*
 * Runs createDocDownload with fake file actions and fake timers, since the model waits between its
 * attempts to list the files. openPage loads document 4, shows the page and normally advances to
 * the first attempt at 500 ms, which lists both files. The mocks are shared by the tests, so their
 * recorded calls are cleared before each one.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { dialogs } from '@/platform/dialogs'
import { createDocDownload, LARGEST_FILE } from './docDownload'

const answer = <T>(data: T) => ({ code: 200, msg: '', data })
/**
 * The two sizes lie on either side of the limit: exactly LARGEST_FILE is still downloaded, one
 * byte more is not.
 */
const small = { filename: '练习.pdf', filepath: 'a', size: `${LARGEST_FILE}` }
const large = { filename: '录音.wav', filepath: 'b', size: `${LARGEST_FILE + 1}` }

const api = {
  listDocumentFiles: vi.fn(async () => answer([{ ...small }, { ...large }])),
  getDocumentDownloadUrl: vi.fn(async () => answer({ download_url: '/file' })),
}
const files = {
  download: vi.fn(() => ({ promise: Promise.resolve('blob:1'), abort: vi.fn() })),
  send: vi.fn(async () => {}),
  release: vi.fn(),
  copy: vi.fn(async () => {}),
}

beforeEach(() => {
  vi.useFakeTimers()
  setActivePinia(createPinia())
  vi.clearAllMocks()
  dialogs.toast = null
})
afterEach(() => void vi.useRealTimers())

async function openPage({ ready = true } = {}) {
  const page = createDocDownload({ platform: () => 'android', api, files, report: () => {} })
  page.load({ id: '4' })
  page.show()
  if (ready) await vi.advanceTimersByTimeAsync(500)
  return page
}

test('the files appear when the server has prepared them, and their failure only after ten attempts', async () => {
  api.listDocumentFiles.mockResolvedValueOnce(answer([])).mockRejectedValueOnce(new Error('offline')).mockRejectedValueOnce(new ApiError('资料还在整理', 400))
  const page = await openPage({ ready: false })
  // Three attempts bring nothing, so the fourth succeeds at 500 + 3 × 1000 = 3500 ms. One
  // millisecond earlier the page must still be waiting.
  await vi.advanceTimersByTimeAsync(3499)
  expect(page.state.loaded).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect([page.state.loaded, dialogs.toast]).toEqual([true, null])

  vi.clearAllMocks()
  // The line was bad only for a moment.
  api.listDocumentFiles.mockRejectedValueOnce({ errMsg: 'request:fail' })
  for (let attempt = 1; attempt < 10; attempt++) api.listDocumentFiles.mockResolvedValueOnce(answer([]))
  const other = await openPage({ ready: false })
  await vi.advanceTimersByTimeAsync(9500)
  expect([other.state.failure, api.listDocumentFiles.mock.calls.length]).toEqual(['下载失败，请稍后重试', 10])
})

test('files that the server refuses to the end are given up', async () => {
  // Here the last attempt fails too, so the server's own words reach the state, marked as a dead
  // end.
  for (let attempt = 0; attempt < 10; attempt++) api.listDocumentFiles.mockRejectedValueOnce(new ApiError('资料已下架', 400))
  const { state } = await openPage({ ready: false })
  await vi.advanceTimersByTimeAsync(9500)
  expect(state).toMatchObject({ failure: '资料已下架', isDeadEnd: true })
})

test('a file is fetched once, however often it is exported; one that is too large gets a link', async () => {
  const page = await openPage()
  await page.send(0)
  await page.send(0)
  // The second export reuses the copy: one link, one download, two handovers.
  expect([api.getDocumentDownloadUrl, files.download, files.send].map(call => call.mock.calls.length)).toEqual([1, 1, 2])
  // A link is fetched for the large file, but the number of downloads stays at 1.
  await page.send(1)
  expect([page.state.large, page.state.sending, files.download.mock.calls.length]).toEqual([true, false, 1])
  await page.copy()
  expect([files.copy.mock.calls[0], dialogs.toast?.title]).toEqual([['/file'], '复制链接成功'])
})

test('going away ends a download, and what still arrives is thrown away', async () => {
  let arrive = (_: string) => {}
  const download = { promise: new Promise<string>((resolve) => { arrive = resolve }), abort: vi.fn() }
  files.download.mockReturnValueOnce(download)
  const page = await openPage()
  const sending = page.send(0)
  // Lets the pending promises run until the download has begun. Hidden any earlier, the page would
  // have nothing to abort.
  await vi.advanceTimersByTimeAsync(0)
  page.hide()
  arrive('blob:late')
  await sending
  expect([download.abort.mock.calls.length, files.release.mock.calls, files.send.mock.calls.length]).toEqual([1, [['blob:late']], 0])
  page.show()
  // This works only if hide has reset sending, since the interrupted call leaves that to it.
  await page.send(0)
  expect(files.send).toHaveBeenCalledOnce()
})

test('another user gets neither the files nor their copies', async () => {
  const page = await openPage()
  await page.send(0)
  page.hide()
  page.forget()
  expect([files.release.mock.calls, page.state.files, page.state.loaded]).toEqual([[['blob:1']], [], false])
  page.show()
  // forget has cleared loaded, so show polls afresh and waits its first 500 ms again.
  await vi.advanceTimersByTimeAsync(500)
  expect(page.state.loaded).toBe(true)
})

// A full device is recognised by its number, a lost connection by its errMsg, and an ordinary
// error is told in its own words.
test.each([
  [{ errno: 603300, errMsg: 'saveFile:fail' }, '设备临时存储空间不足，请清理后重试'],
  [{ errMsg: 'downloadFile:fail Failed to fetch' }, '网络不太好，请稍后再试'],
  [new Error('上一项文件操作尚未结束'), '上一项文件操作尚未结束'],
])('the failure %o is told as "%s"', async (error, text) => {
  const page = await openPage()
  files.download.mockImplementationOnce(() => ({ promise: Promise.reject(error), abort: vi.fn() }))
  await page.send(0)
  expect([dialogs.toast?.title, page.state.sending]).toEqual([text, false])
})
