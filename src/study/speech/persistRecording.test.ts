/*
 * Runs `persistRecording` and `copyLater` against a stubbed `fetch` and a spied upload, with
 * `outbox.leave` replaced by a stub. `serve` sets up both ends of the copy and returns the list of
 * local paths that reached the upload. The tests then look at three things: the address or error
 * given back, whether the temporary file still resolves, and what was handed to the outbox.
 */
import { createPinia, setActivePinia } from 'pinia'
import { beforeEach, expect, test, vi } from 'vitest'
import { urlBases } from '@/core/config/settings'
import { useSessionStore } from '@/core/session/stores'
import { storageUploader } from '@/core/upload'
import { resolveLocalFile } from '@/platform/files'
import { outbox } from '../outbox'
import { COPY_RECORDING } from '../outbox/paths'
import { copyLater } from './copyRecording'
import { persistRecording } from './persistRecording'

vi.mock('@/platform/database', async () => (await import('../drafts/testing')).databaseInMemory())

beforeEach(() => {
  setActivePinia(createPinia())
  // Nothing is queued for real, so a test that wants the later copy calls `copyLater` itself.
  vi.spyOn(outbox, 'leave').mockResolvedValue(undefined)
})

function serve(status = 200) {
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(new Blob(['mp3']), { status }))
  const uploaded: string[] = []
  vi.spyOn(storageUploader, 'upload').mockImplementation(async (_key, path) => {
    // The file has to exist while it is uploaded; otherwise finding it gone afterwards would prove
    // nothing.
    expect(resolveLocalFile(path)).toBeDefined()
    uploaded.push(path)
    return { url: '' }
  })
  return uploaded
}

test('a recording is copied to the storage and leaves no file behind', async () => {
  const uploaded = serve()
  expect(await persistRecording('https://speech/1.mp3', 'read/1.mp3', () => true)).toBe(`${urlBases.cos}/read/1.mp3`)
  expect(resolveLocalFile(uploaded[0]!)).toBeUndefined()
})

test('a failed upload leaves no file behind either', async () => {
  let path = ''
  serve()
  // This replaces the upload from `serve`, so the path has to be caught here for the check after
  // the failure.
  vi.spyOn(storageUploader, 'upload').mockImplementation(async (_key, file) => {
    path = file
    throw new Error('COS 上传失败')
  })
  await expect(persistRecording('https://speech/1.mp3', 'read/1.mp3', () => true)).rejects.toThrow('COS 上传失败')
  expect(resolveLocalFile(path)).toBeUndefined()
})

test('a copy that failed is left to the outbox, with the sound that came already, though a sister has signed in meanwhile', async () => {
  serve()
  const signIn = (userid: number) => useSessionStore().ready('token', { userid })
  signIn(7)
  // User 8 signs in while the first upload runs. The outbox must still get userid 7, which holds
  // because `persistRecording` reads the user before it starts to copy.
  const upload = vi.spyOn(storageUploader, 'upload').mockImplementationOnce(async () => {
    signIn(8)
    throw new Error('COS 上传失败')
  }).mockRejectedValue(new Error('COS 上传失败'))
  await expect(persistRecording('https://speech/1.mp3', 'read/1.mp3', () => true)).rejects.toThrow('COS 上传失败')
  const copy = { url: 'https://speech/1.mp3', key: 'read/1.mp3' }
  expect(outbox.leave).toHaveBeenCalledExactlyOnceWith(COPY_RECORDING, copy, { userid: 7 })

  signIn(7)
  // From here on a download would fail with 404. That `copyLater` still gets as far as the upload
  // error shows it uses the sound fetched the first time.
  vi.mocked(fetch).mockResolvedValue(new Response(null, { status: 404 }))
  await expect(copyLater(copy)).rejects.toThrow('COS 上传失败')
  upload.mockResolvedValue({ url: '' })
  await copyLater(copy)
  // One upload came from `persistRecording` and two from `copyLater`, the last of them successful.
  expect(upload).toHaveBeenCalledTimes(3)
  // There is nothing left, neither here nor at the speech service.
  await copyLater(copy)
  expect(upload).toHaveBeenCalledTimes(3)
})

test('what nobody wants any more is not uploaded', async () => {
  const uploaded = serve()
  expect(await persistRecording('https://speech/1.mp3', 'read/1.mp3', () => false)).toBe('')
  expect(uploaded).toEqual([])
})

// `later` is the number of copies left to the outbox: none for 404, since `persistRecording`
// leaves out what is lost for good, and one for 502.
test.each([['is gone', 404, 0], ['the service can\'t give just now', 502, 1]])('a recording that %s is a failure, and is copied later if there is hope', async (_, status, later) => {
  serve(status)
  await expect(persistRecording('https://speech/1.mp3', 'read/1.mp3', () => true)).rejects.toThrow('录音下载失败')
  expect(outbox.leave).toHaveBeenCalledTimes(later)
})
