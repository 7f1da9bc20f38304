/*
 * Runs the real credential cache and uploader against two mocks: `request` hands out credentials
 * and `upload` receives the finished form. Session, time and randomness are injected, so a test
 * signs somebody in or lets credentials age by changing a variable. Each test begins with an empty
 * cache in session 1, so the number of `request` calls shows when the cache was used.
 */
import { createHash, createHmac } from 'node:crypto'
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '../api/errors'
import { StsCredentialCache } from './credentials'
import { buildObjectKey, StorageUploader } from './uploader'

const MINUTE = 60_000
const issued = { bucketName: 'bells', region: 'north', credentials: { tmpSecretId: 'id', tmpSecretKey: 'key', sessionToken: 'session-1' } }

let session: number
let now: number
const request = vi.fn()
const upload = vi.fn()
let cache: StsCredentialCache
let uploader: StorageUploader

beforeEach(() => {
  localStorage.clear()
  session = 1
  now = 1_700_000_000_000
  request.mockReset().mockResolvedValue({ data: issued })
  upload.mockReset().mockResolvedValue({ statusCode: 200 })
  cache = new StsCredentialCache({ request }, () => session, () => 0.5, () => now)
  uploader = new StorageUploader({
    credentials: cache,
    uploadTransport: { upload },
    endpoint: (bucket, region) => `https://${bucket}.${region}.test/`,
    clock: () => now / 1000,
  })
})

test('signs the form as the storage service recomputes it', async () => {
  // The extra 900 ms make the clock 1700000000.9 seconds. The signature has to round this down to
  // 1700000000, from which a day either way gives the two times below.
  now += 900
  await uploader.upload('a/b.png', 'blob:1')
  const hmac = (key: string, text: string) => createHmac('sha1', key).update(text).digest('hex')
  const time = '1699913600;1700086400'
  const digest = createHash('sha1').update('post\n/\n\n\n').digest('hex')
  const signature = hmac(hmac('key', time), `sha1\n${time}\n${digest}\n`)
  expect(upload).toHaveBeenCalledExactlyOnceWith({
    url: 'https://bells.north.test/',
    filePath: 'blob:1',
    name: 'file',
    formData: {
      'key': 'a/b.png',
      'success_action_status': 200,
      'Signature': `q-sign-algorithm=sha1&q-ak=id&q-sign-time=${time}&q-key-time=${time}&q-header-list=&q-url-param-list=&q-signature=${signature}`,
      'x-cos-security-token': 'session-1',
      'Content-Type': '',
    },
  })
})

test('uploads at the same time share one request for credentials, and nothing of them is stored', async () => {
  // The second key holds the characters `!'()*`, which `encodeURIComponent` leaves alone and the
  // uploader has to escape itself, while the slash must survive.
  const urls = await Promise.all([uploader.upload('a/b.png', 'blob:1'), uploader.upload('c (1)\'s/d!*.png', 'blob:2')])
  expect(request).toHaveBeenCalledOnce()
  expect(urls.map(({ url }) => url)).toEqual(['https://bells.north.test/a/b.png', 'https://bells.north.test/c%20%281%29%27s/d%21%2A.png'])
  expect(localStorage).toHaveLength(0)
})

// With 0.5 as the random number the longest lifetime is 15 + 10 × 0.5 = 20 minutes. An end 90
// seconds ahead leaves 30 after the spare minute; 30 seconds ahead would leave less than nothing,
// so the shortest lifetime of 1000 ms applies; an hour ahead is cut to 20 minutes.
test.each([
  ['90 seconds ahead', 90, 30_000],
  ['30 seconds ahead', 30, 1000],
  ['an hour ahead', 3600, 20 * MINUTE],
  ['not told', undefined, 20 * MINUTE],
])('credentials whose end is %s', async (_, seconds, lifetime) => {
  request.mockResolvedValue({ data: { ...issued, expiredTime: seconds && now / 1000 + seconds } })
  await cache.get()
  // One millisecond before the end the cached value still serves. The next millisecond reaches
  // `expires`, which no longer counts as valid.
  now += lifetime - 1
  await cache.get()
  expect(request).toHaveBeenCalledOnce()
  now += 1
  await cache.get()
  expect(request).toHaveBeenCalledTimes(2)
})

test('the next user never uploads with the previous user\'s rights', async () => {
  await cache.get()
  session++
  let answer = (_: unknown) => {}
  // The promise runs its callback at once, so `answer` can already settle this request from
  // outside, after the session has changed again.
  request.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  const late = uploader.upload('a.png', 'blob:1')
  session++
  const other = { ...issued, credentials: { ...issued.credentials, sessionToken: 'session-3' } }
  request.mockResolvedValue({ data: other })
  // The request still pending belongs to session 2, so session 3 starts its own instead of joining
  // it.
  await uploader.upload('b.png', 'blob:2')
  // The late answer must fail before it is cached, or it would replace the credentials of session
  // 3.
  answer({ data: issued })
  await expect(late).rejects.toThrow('会话已变更')
  expect(await cache.get()).toBe(other)
  expect(upload.mock.calls.map(([file]) => file.formData['x-cos-security-token'])).toEqual(['session-3'])
})

test('after a refused upload the next one asks for new credentials', async () => {
  upload.mockResolvedValueOnce({ statusCode: 403 }).mockRejectedValueOnce({ errMsg: 'uploadFile:fail timeout' })
  const refused = uploader.upload('a.png', 'blob:1')
  await expect(refused).rejects.toThrow('COS 上传失败: HTTP 403')
  // What the server has against a call is read out to the pupil.
  await expect(refused).rejects.not.toBeInstanceOf(ApiError)
  await expect(uploader.upload('a.png', 'blob:1')).rejects.toEqual({ errMsg: 'uploadFile:fail timeout' })
  await uploader.upload('a.png', 'blob:1')
  // Both the refusal and the transport error emptied the cache, so three uploads needed three
  // requests.
  expect(request).toHaveBeenCalledTimes(3)
})

test('a failed request for credentials is not remembered', async () => {
  request.mockRejectedValueOnce(new Error('offline'))
  await expect(uploader.upload('a.png', 'blob:1')).rejects.toThrow('offline')
  await expect(uploader.upload('a.png', 'blob:1')).resolves.toBeTruthy()
  await expect(uploader.upload('', 'blob:1')).rejects.toThrow('COS 上传路径和本地文件不能为空')
})

test('an object key tells owner, purpose and local day', () => {
  // Half past midnight tells local from UTC days: east of Greenwich it is still 4 January in UTC.
  // Months count from 0, so the day is 2024 × 10000 + 1 × 100 + 5.
  expect(buildObjectKey(7, 'feedback', '1.png', new Date(2024, 0, 5, 0, 30))).toBe('private/vxbl/7/feedback/20240105/1.png')
})
