/*
 * Drives the upload model as a pupil would, with the recorder, pickers, storage and database
 * replaced by fakes and the clock stopped. `open` builds a new model on the same database, so
 * calling it twice in a test stands for a later visit or a reload. `hooks` holds what the model
 * gave the recorder, which lets a test send pieces of sound or a fault at a chosen second. The
 * tests then look at the list, the toast and the calls of the fakes.
 */
import { createPinia, setActivePinia } from 'pinia'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { storageUploader } from '@/core/upload'
import { database } from '@/platform/database'
import { dialogs } from '@/platform/dialogs'
import { keepFile, removeFile, resolveLocalFile } from '@/platform/files'
import { createSilentPlayer } from '@/study/audio/testing'
import { isOnlyHere } from '@/study/drafts/draft'
import { markOf } from '../upload/homeworkUpload'
import { createCustomizeUploadModel } from './customizeUpload'
import type { CustomizeMediaRuntime } from './mediaRuntime'

vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

const said = () => dialogs.toast?.title
/**
 * Zero milliseconds move no clock, yet let pending promises and due timers run.
 */
const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)
const picked = (name: string, size = 1) => ({ path: `blob:${name}`, name, size })

let hooks: Parameters<ReturnType<CustomizeMediaRuntime['recorder']>['start']>[0]
const recorder = {
  start: vi.fn((given: typeof hooks) => {
    // The fake answers at once, so a recording is running by the time `startRecord` resolves, and
    // is listed when `stopRecord` returns.
    hooks = given
    hooks.start()
  }),
  stop: vi.fn(() => hooks.stop({ tempFilePath: 'blob:voice' })),
  cancel: vi.fn(),
}
const runtime = {
  audio: createSilentPlayer,
  recorder: () => recorder,
  permission: vi.fn(async () => {}),
  images: vi.fn(async () => ['blob:1#photo.jpg', 'blob:2#photo.jpg']),
  video: vi.fn(),
  files: vi.fn(),
  preview: vi.fn(),
  tellLeftOut: vi.fn(),
  confirm: vi.fn(async () => true),
}
/**
 * For an upload that stays under way until the test ends.
 */
const never = () => new Promise<never>(() => {})
/**
 * The address is made from the key, so a test can work out the expected url.
 */
const upload = vi.fn(async (key: string, _path: string) => ({ url: `https://cos/${key}` }))
const submit = vi.fn(async (_: object) => ({ record_id: 1 }))

async function open(submit_format = '0') {
  const page = createCustomizeUploadModel({ user: () => ({ userid: 7 }), runtime: runtime as unknown as CustomizeMediaRuntime, submit, rejoin: () => undefined, standing: () => 'open' })
  page.load({ homework_id: '1', memberid: '2', submit_format })
  page.show()
  // It opens once it is known what was left there.
  await pass(0)
  return page
}

/** Also ends what a test has left on the one line that all uploads share. */
async function loseNetwork() {
  // `onLine` is false just while the event is handled; afterwards the browser's own value counts
  // again.
  const network = vi.spyOn(navigator, 'onLine', 'get').mockReturnValue(false)
  window.dispatchEvent(new Event('offline'))
  network.mockRestore()
  await pass(0)
}

async function record(page: Awaited<ReturnType<typeof open>>, seconds: number) {
  page.openRecord()
  await page.startRecord()
  await pass(seconds * 1000)
}

beforeEach(async () => {
  setActivePinia(createPinia())
  // Drafts left by an earlier test would otherwise turn up when the next one opens its page.
  await database.remove('')
  // Months count from zero, so 6 is July and gives the 07 in the expected names. The clock moves
  // through `pass` alone, which makes ids and keys predictable.
  vi.useFakeTimers({ now: new Date(2026, 6, 1, 8).getTime() })
  vi.clearAllMocks()
  vi.spyOn(storageUploader, 'upload').mockImplementation(upload)
  dialogs.toast = null
})
afterEach(async () => {
  // The order matters: `loseNetwork` waits through `pass`, which needs the fake timers.
  await loseNetwork()
  vi.useRealTimers()
})

test.each([['1', ['record']], ['3', ['record']], ['5', ['file']], ['7', ['image', 'record', 'video', 'file']]])('format %s offers %j', async (format, offered) => {
  expect((await open(format)).menu.value).toEqual(offered)
})

test('everything is handed in by kind, with endings that tell what it is', async () => {
  const page = await open()
  runtime.files.mockResolvedValue([picked('poem.mp3'), picked('notes.txt'), picked('week.xlsx'), picked('diary.docx')])
  await page.pick('file')
  // The ending in capitals is accepted and comes out as `mov` in name and key.
  runtime.video.mockResolvedValue(picked('clip.MOV'))
  await page.pick('video')
  await page.pick('video')
  await page.images()
  await page.submit()
  const now = Date.now()
  // `place` counts in the order of adding. `notes.txt` is refused and takes no place, so the three
  // documents have 0 to 2, the films 3 and 4, the pictures 5 and 6, although the pictures are
  // handed in first.
  const key = (place: number, ending: string) => `https://cos/private/vxbl/7/homework/20260701/${now + place}.${ending}`
  expect(submit.mock.calls[0]![0]).toEqual({
    homework_id: '1', memberid: '2',
    sections: [
      { type: 'image', files: [5, 6].map(place => ({ name: `${now + place}.jpg`, url: key(place, 'jpg') })) },
      { type: 'audio', files: [{ name: 'poem.mp3', url: key(0, 'mp3') }] },
      { type: 'excel', files: [{ name: 'week.xlsx', url: key(1, 'xlsx') }] },
      { type: 'doc', files: [{ name: 'diary.docx', url: key(2, 'docx') }] },
      { type: 'video', files: [{ name: '视频_20260701.mov', url: key(3, 'mov') }, { name: '视频2_20260701.mov', url: key(4, 'mov') }] },
    ],
  })
})

// The second size is 200 × 1024 × 1024 = 209715200 bytes plus one, so it lies just over the limit.
test.each([
  [picked('clip.avi'), '仅支持mp4/mov格式'],
  [picked('clip.mp4', 209_715_201), '视频超过200M限制'],
])('the film %o is refused', async (film, message) => {
  runtime.video.mockResolvedValue(film)
  const page = await open()
  await page.pick('video')
  // No upload was called, so the refusal came before anything was sent.
  expect([said(), upload.mock.calls.length]).toEqual([message, 0])
})

test('films and documents have to be in the storage before anything is handed in, or to be removed; all else goes on meanwhile', async () => {
  const page = await open()
  const mayHandIn = () => !page.model.disabled.value
  // Replaced by the real `resolve` as soon as the upload is called; until then it does nothing.
  let arrive = (_: { url: string }) => {}
  upload.mockImplementationOnce(() => new Promise((resolve) => { arrive = resolve }))
  void page.images()
  await pass(0)
  // A picture still on its way does not hold up handing in.
  expect(mayHandIn()).toBe(true)
  arrive({ url: 'photo' })
  await pass(0)
  runtime.video.mockResolvedValue(picked('clip.mp4'))
  upload.mockRejectedValueOnce(new Error('offline'))
  await page.pick('video')
  // The film stays listed after its failure and blocks handing in until `sendRest` has brought it
  // to the storage.
  expect([said(), mayHandIn()]).toEqual(['上传失败', false])
  page.model.sendRest()
  await pass(0)
  expect(mayHandIn()).toBe(true)

  runtime.files.mockResolvedValue([picked('diary.docx')])
  // This document stays on its way, so removing it is the one way to go on.
  upload.mockImplementationOnce(never)
  void page.pick('file')
  await pass(0)
  await record(page, 5)
  page.stopRecord()
  expect([page.media.items.map(({ name }) => name), mayHandIn()]).toEqual([['视频_20260701.mp4', 'diary.docx', '录音_20260701.mp3'], false])
  // Index 1 is the document. The film, which has arrived, and the recording remain, and neither
  // blocks.
  await page.remove('media', 1)
  expect([page.media.items.length, mayHandIn()]).toEqual([2, true])
  page.dispose()
})

test('an empty file, such as one that still lies in a cloud, has to be removed before anything is handed in', async () => {
  const page = await open()
  // `picked` still claims a size of 1, so the emptiness has to be noticed in the file itself and
  // not in what the picker says.
  runtime.files.mockResolvedValue([{ ...picked('diary.docx'), path: keepFile(new Blob([])) }])
  await page.pick('file')
  const { disabled, hasRest } = page.model
  // `hasRest` is false although the piece was not sent: sending again would not help, so it is not
  // offered.
  expect([markOf(page.media.items[0]!, false), disabled.value, hasRest.value, upload.mock.calls.length]).toEqual(['传不上去，请删掉', true, false, 0])
  page.dispose()
})

test('a film that the camera has cleared away meanwhile is sent from the draft', async () => {
  const path = keepFile(new Blob(['film']))
  runtime.video.mockResolvedValue({ ...picked('clip.mp4'), path })
  // The first upload takes the file away before failing, so the second cannot read it from the old
  // path.
  upload.mockImplementationOnce(async () => {
    removeFile(path)
    throw new Error('there is no such file')
  })
  const page = await open()
  await pass(0)
  await page.pick('video')
  upload.mockImplementationOnce(async (key, path) => ({ url: `${key} ${resolveLocalFile(path)!.size}` }))
  page.model.sendRest()
  await pass(0)
  // The 4 is the size in bytes of `film`, read through the path given to the second upload, which
  // proves that the content survived.
  expect(page.media.items[0]!.url).toMatch(/mp4 4$/)
})

test('what is removed while the network comes back stays removed, and the panel for recording goes on answering', async () => {
  const page = await open()
  runtime.video.mockResolvedValue(picked('clip.mp4'))
  upload.mockRejectedValueOnce(new Error('offline')).mockImplementationOnce(never)
  await page.pick('video')
  page.openRecord()
  // The network returns while the question about deleting is still open, and the second upload
  // does not end, so the removal meets a film under way.
  runtime.confirm.mockImplementationOnce(async () => {
    window.dispatchEvent(new Event('online'))
    await pass(0)
    return true
  })
  await page.remove('media', 0)
  await page.startRecord()
  expect([page.media.items, page.panel.recording, page.model.transfers.value.total]).toEqual([[], true, 0])
  page.dispose()
  // The removed film has left no draft behind either.
  expect(await database.keys('')).toEqual([])
})

test('five files at most, no more are asked for than fit, and the pupil hears of those left out', async () => {
  const page = await open()
  runtime.files.mockResolvedValue([picked('notes.txt'), ...[1, 2, 3, 4].map(i => picked(`${i}.pdf`))])
  await page.pick('file')
  // Four of the five files fit into five places. The count of those too many is 0, and `&&` passes
  // that 0 on in place of a text.
  expect(runtime.tellLeftOut).toHaveBeenLastCalledWith(0, '有1份文件没有加入，仅支持doc/xls/pdf/mp3格式')
  await page.pick('file')
  expect(runtime.files).toHaveBeenLastCalledWith(1, expect.anything())
  expect(page.media.items).toHaveLength(5)
  // The picker returns the same five files although one was asked for: of four fitting ones, one
  // is taken and three are left over.
  expect(runtime.tellLeftOut).toHaveBeenLastCalledWith('只能再放1份，有3份没有加入', expect.anything())
  await page.pick('file')
  // The picker was opened twice, not three times: with no room left, the third call ends before
  // it.
  expect([said(), runtime.files.mock.calls.length]).toEqual(['最多5份文件', 2])
})

test('a recording that could not be sent stays, also for a later visit, and is handed in with what is to be sent', async () => {
  // A real blob is needed here, as the recording has to be read back from the draft on the later
  // visit.
  recorder.stop.mockImplementationOnce(() => hooks.stop({ tempFilePath: keepFile(new Blob(['voice'])) }))
  const page = await open()
  await record(page, 61)
  upload.mockRejectedValueOnce(new Error('offline'))
  page.stopRecord()
  await pass(0)
  expect([said(), page.media.items[0]!.url, page.media.items[0]!.duration]).toEqual(['上传失败', '', 61])
  // The first page is not disposed of, so what this one lists comes from the database.
  const later = await open()
  await pass(0)
  expect(later.media.items).toEqual([{ ...page.media.items[0], url: expect.stringMatching(/mp3$/), tempPath: expect.stringMatching(/^blob/) }])
  upload.mockClear()
  await page.submit()
  // The later visit has already sent the recording, so handing in sends nothing again.
  expect(upload).not.toHaveBeenCalled()
  // The body names the recording by an id, and the map in third place holds its key and duration
  // under that same id.
  const [[body,, files]] = submit.mock.calls as unknown as [[object, unknown, Map<string, object>]]
  const [[id, voice]] = [...files] as [[string, object]]
  expect(body).toMatchObject({ sections: [{ type: 'audio', files: [{ url: id }] }] })
  expect(voice).toMatchObject({ key: expect.stringMatching(/mp3$/), url: '', duration: 61 })
})

test('a phone that locks keeps what was read until then; ten minutes end by themselves', async () => {
  const page = await open()
  await record(page, 30)
  page.hide()
  await pass(0)
  page.show()
  expect([said(), page.media.items.length, page.panel.popup]).toEqual(['录音已中断，已保留前面的内容', 1, false])
  // Nobody stops this one. The clock does so at 600 seconds, and the extra second is not counted.
  await record(page, 601)
  expect(page.media.items[1]!.duration).toBe(600)
})

test('of a recording that a reload or a fault ended, the next visit has what the device got', async () => {
  await record(await open(), 30)
  // The piece is written down with the seconds reached, here 30; the next comes at 40.
  hooks.piece!(new Uint8Array([1, 2]))
  await pass(10_000)
  hooks.piece!(new Uint8Array([3]))
  const later = await open()
  await pass(0)
  const [voice] = later.media.items
  // Both pieces are joined: 2 + 1 = 3 bytes, and the duration is that of the last piece, 40
  // seconds.
  expect([said(), voice!.duration, resolveLocalFile(voice!.tempPath!)!.size]).toEqual(['录音已中断，已保留前面的内容', 40, 3])

  await record(later, 12)
  hooks.piece!(new Uint8Array([4]))
  // After a fault no file arrives, so the 12 seconds are rescued from the pieces without a reload.
  hooks.error('录音失败')
  await pass(0)
  await record(later, 5)
  hooks.piece!(new Uint8Array([5]))
  // Giving up also drops the pieces, so the 5 seconds are missing from the last visit.
  later.cancelRecord()
  const last = await open()
  await pass(0)
  expect(last.media.items.map(({ duration }) => duration)).toEqual([40, 12])
})

test('a recording that a full device has room for only in place of its pieces is written down all the same', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  // Taken before the spy is set, so that the fake can call the real method and not itself.
  const { put } = database
  const full = vi.spyOn(database, 'put').mockImplementation(async (entry) => {
    // Stands for a full device: a whole recording is refused as long as pieces of one are stored.
    if (entry.key.includes('/media/') && (await database.keys('7/')).some(key => key.includes('/voice/'))) throw new Error('full')
    await put(entry)
  })
  const page = await open()
  await record(page, 30)
  hooks.piece!(new Uint8Array([1]))
  upload.mockImplementationOnce(never)
  page.stopRecord()
  await pass(0)
  expect([isOnlyHere('7/'), await database.keys('7/')]).toEqual([false, [expect.stringContaining('/media/')]])
  full.mockRestore()
})

test('a long recording is only given up after a question, and goes on meanwhile; one that ends first is kept', async () => {
  const page = await open()
  await record(page, 9)
  // Nine seconds are given up without a question; the twelve below are asked about first.
  await page.cancelRecord()
  expect([page.panel.popup, runtime.confirm.mock.calls.length]).toEqual([false, 0])

  await record(page, 12)
  runtime.confirm.mockResolvedValueOnce(false)
  await page.cancelRecord()
  await pass(3000)
  expect([page.panel.recording, page.panel.recordDuration]).toEqual([true, 15])

  // This question is answered by its signal alone, as when a dialog is closed from outside.
  runtime.confirm.mockImplementationOnce(((_: string, signal: AbortSignal) => new Promise(resolve => signal.addEventListener('abort', () => resolve(false)))) as never)
  const asked = page.cancelRecord()
  // 15 seconds have run, so after 585 more the recording ends at 600, which aborts the question
  // and keeps the sound.
  await pass(600_000)
  await asked
  expect(page.media.items.map(({ duration }) => duration)).toEqual([600])
})

test('a slip of the finger is no recording, and a recorder that does not start leaves the panel open', async () => {
  const page = await open()
  // The clock first ticks after a whole second, so 0.8 seconds still count as 0.
  await record(page, 0.8)
  page.stopRecord()
  expect([said(), page.media.items.length]).toEqual(['录音时间太短', 0])
  // The recorder does not answer, and 5 seconds are exactly the deadline for its start.
  recorder.start.mockImplementationOnce(() => {})
  await record(page, 5)
  expect([said(), page.panel.popup, page.panel.preparing]).toEqual(['录音启动失败，请重试', true, false])
})
