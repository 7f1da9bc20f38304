// @vitest-environment node
import { execFile } from 'node:child_process'
import { mkdtempSync, readdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { promisify } from 'node:util'
import { afterAll, expect, test } from 'vitest'
import { startTestServer } from './testing.ts'

/**
 * Runs the backup command as a process of its own against the folder of a live server, then starts
 * a second server on the copy. The tests depend on their order: the second one needs the copy and
 * the data folder that the first one leaves.
 */
const folder = mkdtempSync(join(tmpdir(), 'voxbell-'))
afterAll(() => rmSync(folder, { recursive: true }))
/** Called like something that is left out of the copy. */
const data = join(folder, 'voxbell.db')
const copy = join(folder, 'copy')
const command = fileURLToPath(new URL('backup.ts', import.meta.url))
/**
 * The command does its work as it loads and tells the outcome by its exit code, so a failure
 * arrives here as a rejection with `code` and `stderr`.
 */
const backUp = (to: string) => promisify(execFile)(process.execPath, ['--import', 'tsx', command, to], { env: { ...process.env, VOXBELL_DATA: data } })

test('a copy that is made while readings are stored is a whole server of its own', async () => {
  const server = await startTestServer({ data })
  writeFileSync(join(data, 'adverts.json'), '{"adverts":[],"placements":{}}')
  const { token, userid } = await server.signIn()
  const read = async () => {
    const tmp_audio_url = await server.control<string>('hear', { userid, score: 90 })
    const { data } = await server.call('/api/product/yw/read/record/store', { chapter_id: 500_101, isend: 1, scoreinfo: { SuggestedScore: 90, tmp_audio_url } }, token)
    return { record_id: data.record_id, sound: new URL(tmp_audio_url).pathname }
  }
  const before = [await read(), await read()]
  let isCopied = false
  // Set on failure too, or the loop below would never end; the error itself comes out where
  // `copying` is awaited.
  const copying = backUp(copy).finally(() => { isCopied = true })
  while (!isCopied) await read()
  expect((await copying).stdout).toContain(data)
  // Written into the same file on the disk: if the copy were only another name for it, the check
  // for `placements` below would fail.
  writeFileSync(join(data, 'adverts.json'), 'being edited')
  await server.close()

  // No `copy.unfinished` is left, since the finished folder was renamed.
  expect(readdirSync(folder).sort()).toEqual(['copy', 'voxbell.db'])
  const copied = await startTestServer({ data: copy })
  for (const { record_id, sound } of before) {
    expect((await copied.call('/api/product/yw/read/record/query', { record_id }, token)).data.SuggestedScore).toBe(90)
    // Only the path was kept of the address, because the copy is served from another one.
    expect((await fetch(copied.url + sound)).status).toBe(200)
  }
  await copied.close()
  expect(readFileSync(join(copy, 'adverts.json'), 'utf8')).toContain('placements')
  const [recording] = readdirSync(join(copy, 'blobs', 'contents'))
  const [kept, own] = [copy, data].map(place => statSync(join(place, 'blobs', 'contents', recording!)))
  // The same inode means that the recording lies on the disk once, under names in both folders.
  expect([kept!.mtimeMs, kept!.ino]).toEqual([own!.mtimeMs, own!.ino])
})

test('what can\'t be copied whole ends with an error and leaves nothing', async () => {
  await expect(backUp(copy)).rejects.toMatchObject({ code: 1, stderr: expect.stringContaining('exists already') })
  const file = join(data, 'voxbell.db')
  // The first 4096 bytes stay, with the header of the database among them, so it is the copying of
  // the damaged pages that fails.
  writeFileSync(file, readFileSync(file).fill(1, 4096))
  await expect(backUp(join(folder, 'other'))).rejects.toMatchObject({ code: 1, stderr: expect.stringContaining('malformed') })
  // Neither `other` nor `other.unfinished` is there.
  expect(readdirSync(folder).sort()).toEqual(['copy', 'voxbell.db'])
})
