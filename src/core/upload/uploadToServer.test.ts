// @vitest-environment node
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { PostByFetch } from '@/platform/testing'
import { uploadFile } from '@/platform/upload'
import type { BlobStore } from '../../../backend/blobs'
import { startTestServer, type TestServer } from '../../../backend/testing.ts'
import { StsCredentialCache } from './credentials'
import { StorageUploader } from './uploader'

let server: TestServer
let stored: BlobStore
beforeAll(async () => {
  vi.stubGlobal('XMLHttpRequest', PostByFetch)
  server = await startTestServer({ prepare: ({ blobs }) => { stored = blobs } })
})
afterAll(() => server.close())

/** The app's own uploader, signed in at this server. */
async function uploader(clock?: () => number) {
  const { token } = await server.signIn()
  const api = { request: (path: string) => server.call(path, {}, token) } as never
  // The session number stays 1, so credentials are renewed here only by age or after a failed
  // upload.
  return new StorageUploader({
    credentials: new StsCredentialCache(api, () => 1),
    uploadTransport: { upload: uploadFile },
    endpoint: () => `${server.url}/cos/`,
    clock,
  })
}

const localFile = (bytes: Uint8Array<ArrayBuffer>) => URL.createObjectURL(new Blob([bytes]))

test('two uploads of the app share one credential request and come back byte for byte', async () => {
  // The bytes run through 0 to 255 again and again, so any conversion to text on the way would
  // show.
  const bytes = Uint8Array.from({ length: 70_000 }, (_, index) => index % 256)
  const upload = await uploader()
  // The second key has `..` parts that a URL would resolve. It travels as a form field and must be
  // stored exactly as written.
  const keys = ['read/soe/extra/100001/500101/1.mp3', 'read/作业 (1)/../../../100001/1/1.mp3']
  const [file] = await Promise.all(keys.map(key => upload.upload(key, localFile(bytes))))
  expect(await server.calls('/api/tool/sts')).toHaveLength(1)

  for (const key of keys) expect(stored.get(key)).toEqual({ bytes: Buffer.from(bytes), type: 'audio/mpeg' })
  expect((await fetch(file!.url)).status).toBe(403)
  await expect(upload.upload('read/soe/extra/100002/500101/1.mp3', localFile(bytes))).rejects.toThrow('HTTP 403')
})

// The signature covers a day on either side of its clock. Shifted by a whole day, that span just
// touches the present second with one of its ends, and this is expected not to suffice.
test.each([['from yesterday', -86_400], ['from tomorrow', 86_400]])('a signature %s is refused', async (_, shift) => {
  const upload = await uploader(() => Date.now() / 1000 + shift)
  await expect(upload.upload('a.png', localFile(new Uint8Array(1)))).rejects.toThrow('COS 上传失败: HTTP 403')
})
