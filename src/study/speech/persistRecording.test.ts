import { expect, test, vi } from 'vitest'
import { urlBases } from '@/core/config/settings'
import { storageUploader } from '@/core/upload'
import { resolveLocalFile } from '@/platform/files'
import { persistRecording } from './persistRecording'

function serve(status = 200) {
  vi.spyOn(globalThis, 'fetch').mockResolvedValue(new Response(new Blob(['mp3']), { status }))
  const uploaded: string[] = []
  vi.spyOn(storageUploader, 'upload').mockImplementation(async (_key, path) => {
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
  vi.spyOn(storageUploader, 'upload').mockImplementation(async (_key, file) => {
    path = file
    throw new Error('COS 上传失败')
  })
  await expect(persistRecording('https://speech/1.mp3', 'read/1.mp3', () => true)).rejects.toThrow('COS 上传失败')
  expect(resolveLocalFile(path)).toBeUndefined()
})

test('a copy that failed is made later', async () => {
  vi.useFakeTimers()
  serve()
  const upload = vi.spyOn(storageUploader, 'upload').mockRejectedValueOnce(new Error('COS 上传失败')).mockResolvedValue({ url: '' })
  vi.mocked(fetch).mockImplementation(async () => new Response(new Blob(['mp3'])))
  await expect(persistRecording('https://speech/1.mp3', 'read/1.mp3', () => true)).rejects.toThrow('COS 上传失败')
  await vi.advanceTimersByTimeAsync(600_000)
  expect(upload.mock.calls.map(([key]) => key)).toEqual(['read/1.mp3', 'read/1.mp3'])
  vi.useRealTimers()
})

test('what nobody wants any more is not uploaded', async () => {
  const uploaded = serve()
  expect(await persistRecording('https://speech/1.mp3', 'read/1.mp3', () => false)).toBe('')
  expect(uploaded).toEqual([])
})

test('a recording that is gone is a failure', async () => {
  serve(404)
  await expect(persistRecording('https://speech/1.mp3', 'read/1.mp3', () => true)).rejects.toThrow('录音下载失败')
})
