// @vitest-environment node
import { randomUUID } from 'node:crypto'
import { mkdtempSync, readdirSync, rmSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Readable } from 'node:stream'
import { expect, test } from 'vitest'
import { signFormPost } from '../../src/core/upload/signature.ts'
import { BlobStore } from '../blobs.ts'
import { createCredentials } from './credentials.ts'
import { startTestServer } from '../testing.ts'

const CLIP = 'private/vxbl/100001/clip.MOV'

test('an unsigned post is refused, and a missing object is missing', async () => {
  const server = await startTestServer()
  const form = new FormData()
  form.append('key', 'a.png')
  form.append('file', new Blob(['x']))
  // The form has no Signature field, so check() looks for an empty id, finds no holder, and the
  // post ends with 403.
  expect((await fetch(`${server.url}/cos/`, { method: 'POST', body: form })).status).toBe(403)
  const endless = new FormData()
  // Twenty fields are more than the ten that FORM allows. The error of the form's reader brings
  // its own status, which partsOf keeps instead of putting 400 in its place.
  for (let field = 0; field < 20; field++) endless.append('key', 'x')
  expect((await fetch(`${server.url}/cos/`, { method: 'POST', body: endless })).status).toBe(413)
  // Neither is a whole form: the first type names no boundary, and the body breaks off before any
  // part is complete.
  const broken = (type: string) => fetch(`${server.url}/cos/`, { method: 'POST', headers: { 'content-type': type }, body: '--a' })
  expect([(await broken('multipart/form-data')).status, (await broken('multipart/form-data; boundary=a')).status]).toEqual([400, 400])
  expect((await fetch(`${server.url}/cos/a.png`)).status).toBe(404)
  await server.close()
})

test('clocks may differ by hours, but what credentials have signed ends with them', () => {
  let now = Date.UTC(2026, 6, 1) / 1000
  const storage = createCredentials(() => now)
  const { credentials: { tmpSecretId, tmpSecretKey, sessionToken } } = storage.issue(7)
  // The signer's clock is 3 seconds or 10 minutes ahead, 10 minutes behind, or 20 hours ahead. For
  // check() to accept the last one, the signed period must begin at least 20 hours before the
  // signer's own time.
  const posts = [3, 600, -600, 20 * 3600].map(ahead => signFormPost(tmpSecretId, tmpSecretKey, now + ahead))
  const answers = () => posts.map(post => storage.check(post, sessionToken))
  expect(answers()).toEqual([7, 7, 7, 7])
  // This is exactly the lifetime of the credentials, and check() refuses from that second on. It
  // looks at their end before it looks at the signed period, so all four get the same reason and
  // the set has one member.
  now += 30 * 60
  expect(new Set(answers())).toEqual(new Set(['The credentials are unknown or expired']))
})

test('a video of 200 MB passes through without filling the memory, and players read parts of it', async () => {
  const server = await startTestServer()
  const { token } = await server.signIn()
  const { data } = await server.call('/api/tool/sts', {}, token)
  const { tmpSecretId, tmpSecretKey, sessionToken } = data.credentials
  // The same buffer is yielded again and again, so the sending side needs no 200 MB of its own.
  const chunk = Buffer.alloc(1024 * 1024, 'x')

  /** The form as a browser sends it, made while it is read. */
  const upload = (key: string, megabytes: number) => {
    const boundary = 'voxbell'
    // The fields have to come before the file: takeObject decides by what it has read when the
    // file's part begins. With success_action_status 200 it answers 200 instead of 204.
    const fields = { key, 'success_action_status': 200, 'Signature': signFormPost(tmpSecretId, tmpSecretKey, Date.now() / 1000), 'x-cos-security-token': sessionToken }
    const head = Object.entries(fields).map(([name, value]) => `--${boundary}\r\nContent-Disposition: form-data; name="${name}"\r\n\r\n${value}\r\n`).join('')
    async function* body() {
      yield Buffer.from(`${head}--${boundary}\r\nContent-Disposition: form-data; name="file"; filename="file"\r\nContent-Type: video/quicktime\r\n\r\n`)
      for (let i = 0; i < megabytes; i++) yield chunk
      yield Buffer.from(`\r\n--${boundary}--\r\n`)
    }
    // Node's fetch demands duplex "half" for a body that is a stream.
    return fetch(`${server.url}/cos/`, { method: 'POST', headers: { 'content-type': `multipart/form-data; boundary=${boundary}` }, body: Readable.toWeb(Readable.from(body())), duplex: 'half' } as RequestInit)
  }

  const before = process.memoryUsage.rss()
  const answer = await upload(CLIP, 200)
  expect(answer.status).toBe(200)
  // Divided by the chunk's length, the growth is in MB. A film held whole in this process would
  // add 200 and break the limit.
  expect((process.memoryUsage.rss() - before) / chunk.length).toBeLessThan(150)
  // The browser of who has uploaded may look at it.
  const cookie = answer.headers.get('set-cookie')!.split(';')[0]!
  // The range starts at byte 209715197 and has no end, so it reaches to the last byte, 209715199:
  // three bytes. typeOf lowers the case of the extension, so ".MOV" still gives video/quicktime.
  const part = await fetch(`${server.url}/cos/${CLIP}`, { headers: { cookie, range: `bytes=${200 * chunk.length - 3}-` } })
  expect([part.status, part.headers.get('content-type'), await part.text()]).toEqual([206, 'video/quicktime', 'xxx'])

  // One MB above LARGEST. That shows only when the film has been read, as whole() throws after the
  // last byte; the film stored before must still be there, which the HEAD request proves by its
  // length.
  expect((await upload(CLIP, 201)).status).toBe(413)
  expect((await fetch(`${server.url}/cos/${CLIP}`, { method: 'HEAD', headers: { cookie } })).headers.get('content-length')).toBe(String(200 * chunk.length))

  for (const key of [CLIP, CLIP.replace('100001', '100002')]) expect((await fetch(`${server.url}/cos/${key}`)).status).toBe(403)
  // fetch sends the cookie whatever its Path says, so it's the pass itself that must not fit: it
  // was made for the folder of 100001.
  expect((await fetch(`${server.url}/cos/${CLIP.replace('100001', '100002')}`, { headers: { cookie } })).status).toBe(403)
  expect((await upload(CLIP.replace('100001', '100002'), 1)).status).toBe(403)
  await server.close()
})

test('equal files lie on the disk once, replacing one leaves the other, and half of a film goes when no more of it comes', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'voxbell-blobs-'))
  const blobs = new BlobStore(folder)
  blobs.put('heard', Buffer.from('你好'), 'audio/mpeg')
  // The same bytes in two pieces: how a file is cut on its way must not matter for recognising it
  // as equal.
  await blobs.receive('uploaded', Readable.from([Buffer.from('你'), Buffer.from('好')]), 'audio/mpeg')
  // Two keys with the same inode number lead to one file on the disk.
  const place = (key: string) => statSync(blobs.find(key)!.path).ino
  expect(place('uploaded')).toBe(place('heard'))
  blobs.put('heard', Buffer.from('再见'))
  blobs.put('uploaded', Buffer.from('再见'))
  // Two leftovers, untouched for ten minutes and for one minute. tidy() must take the first and
  // leave the second, which could still be growing.
  for (const [name, age] of [['1', 600], ['2', 60]] as const) {
    const half = join(folder, `${name.repeat(64)}.${randomUUID()}`)
    writeFileSync(half, 'half of a film')
    utimesSync(half, new Date(), Date.now() / 1000 - age)
  }
  await blobs.tidy()
  expect(readdirSync(folder).filter(name => /^[12]+\./.test(name))).toEqual([expect.stringMatching(/^2/)])
  // Both keys now hold the new text, so one content is left: the old one went when its last key
  // was replaced.
  expect([String(blobs.get('uploaded')!.bytes), readdirSync(join(folder, 'contents')).length]).toEqual(['再见', 1])
  rmSync(folder, { recursive: true })
})

test('an address of a private file holds for some hours, and for this file only', async () => {
  const server = await startTestServer({ prepare: ({ blobs }) => blobs.put(CLIP, Buffer.from('film')) })
  const { token } = await server.signIn()
  const hand = (url: string) => server.call('/api/teach/homework/submit/yw', { homework_id: 8142, memberid: 7001, sections: [{ type: 'image', files: [{ name: 'a', url }] }] }, token)
  // ownFile finds no key in either address: the first has no private path, and the second lies in
  // another pupil's folder.
  expect((await hand('javascript:alert(1)')).code).toBe(400)
  expect((await hand(`https://elsewhere.example/cos/${CLIP.replace('100001', '100002')}`)).code).toBe(400)
  const { data } = await hand(`${server.url}/cos/${CLIP}`)
  const report = await server.call('/api/teach/homework/record/item', data, token)
  const address = report.data.sections[0].files[0].url.replace('localhost', '127.0.0.1')
  const status = async (url: string) => (await fetch(url)).status
  // No cookie is sent, so the signature alone opens the file. It seals the key together with the
  // time of expiry, so changing either one, here the name or the first digit of the time, makes it
  // worthless.
  expect([await status(address), await status(address.replace('clip', 'other')), await status(address.replace(/expires=\d/, 'expires=9'))]).toEqual([200, 403, 403])
  await server.close()
})

test('credentials end, and belong to their session token', async () => {
  let now = 1_700_000_000
  // The clock is handed over as a function, so setting `now` later moves the time for credentials
  // already issued.
  const desk = createCredentials(() => now)
  const { credentials: { tmpSecretId, tmpSecretKey, sessionToken }, expiredTime } = desk.issue(7)
  const sign = (key = tmpSecretKey) => signFormPost(tmpSecretId, key, now)
  expect(desk.check(sign(), sessionToken)).toBe(7)
  // The signature is right here, but the session token is compared before it and must fit as well.
  expect(desk.check(sign(), '')).toContain('session token')
  expect(desk.check(sign('guessed'), sessionToken)).toContain('signature is wrong')
  // The last character becomes one that takes three bytes. A signature of 40 characters would keep
  // its 40 characters but have 42 bytes, and that must end in a refusal, not in an exception from
  // timingSafeEqual.
  expect(desk.check(sign().replace(/.$/, '好'), sessionToken)).toContain('signature is wrong')
  now = expiredTime
  expect(desk.check(sign(), sessionToken)).toContain('expired')
})
