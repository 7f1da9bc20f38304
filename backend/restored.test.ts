// @vitest-environment node
import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterEach, beforeEach, expect, test } from 'vitest'
import type { Params } from './family.ts'
import { startTestServer, type TestServer } from './testing.ts'

/**
 * The test starts several servers one after another on the same folder; this holds the latest,
 * which is the one closed at the end.
 */
let folder: string
let server: TestServer
beforeEach(() => { folder = mkdtempSync(join(tmpdir(), 'voxbell-')) })
// The server is closed first, as its data lies in the folder that is removed.
afterEach(async () => {
  await server.close()
  rmSync(folder, { recursive: true })
})

/**
 * The second row are ids of homework, each handed in below with another kind of result.
 */
const [POEM, MEMBER] = [500_101, 7001]
const [TEXT, WORDS, TEACHERS_TEXT, DICTATION] = [8101, 8111, 8131, 8117]

// In the second case only the database goes back, while the other files keep what was added after
// the copy.
test.each([['all', ''], ['the database', 'voxbell.db']])('of a copy of the data, %s is brought back: what a device names of the time since is asked for again, or let go', async (_, part) => {
  const [data, copy] = [join(folder, 'data'), join(folder, 'copy')]
  server = await startTestServer({ data })
  await server.control('hear', { userid: (await server.signIn()).userid, score: 90 })
  await server.close()
  // Copied while no server runs, so that nothing is written meanwhile. The copy knows the pupil
  // and one recording.
  cpSync(data, copy, { recursive: true })

  // Whatever is made from here to the next close is missing in the copy.
  server = await startTestServer({ data })
  // The helpers below read these variables and `server` at each call, so they go on working after
  // the restart and the new sign-in.
  let { token, userid } = await server.signIn()
  const hear = () => server.control<string>('hear', { userid, score: 90 })
  const read = async (part: Params) => server.call('/api/product/yw/read/record/store', { chapter_id: POEM, duration: 9, scoreinfo: { SuggestedScore: 90, tmp_audio_url: await hear() }, ...part }, token)
  const handIn = (homework_id: number, result: Params) => server.call('/api/teach/homework/submit/yw', { homework_id, memberid: MEMBER, duration: 9, ...result }, token)
  // One record is left open, the other is ended by `isend`: the first is to be continued later,
  // the second handed in.
  const half = (await read({ sentence_index: 0 })).data.record_id
  const whole = (await read({ sentence_index: 0, isend: 1 })).data.record_id
  const { sections } = (await server.call('/api/teach/homework/sections', { homework_id: WORDS }, token)).data
  const wordscore: Params[] = []
  for (const { id } of sections) wordscore.push({ id, overall: 90, audioUrl: await hear() })
  const spoken = { sections: [{ audio_url: await hear(), wordscore: [], scoreinfo: {} }] }
  await server.close()

  // Removed before copying, because copying alone would leave newer files in place.
  rmSync(join(data, part), { recursive: true })
  cpSync(join(copy, part), join(data, part), { recursive: true })
  server = await startTestServer({ data })
  ;({ token, userid } = await server.signIn())
  // No photo is ever uploaded to this address.
  const photo = `${server.url}/cos/private/vxbl/${userid}/homework/20261229/1_0.png`
  // The first word gets a new recording after the restart, so only the others may be reported as
  // lost.
  const [first, ...others] = wordscore
  const answers = [
    await read({ sentence_index: 1, record_id: half }),
    await handIn(TEXT, { record_id: whole }),
    await handIn(TEACHERS_TEXT, spoken),
    await handIn(WORDS, { wordscore: [{ ...first, audioUrl: await hear() }, ...others] }),
    await handIn(DICTATION, { sections: [{ image: photo }] }),
  ]
  // All are refused with 410, but `lost` names only what can be asked for singly: ids of words, or
  // the address of a photo.
  expect(answers.map(({ code, data }) => [code, data.lost])).toEqual([[410, []], [410, []], [410, []], [410, others.map(({ id }) => id)], [410, [photo]]])

  // A first part that is read once more begins another record, which knows of no second one.
  const { code, data: { record_id } } = await read({ sentence_index: 0, record_id: half })
  expect([code, record_id === half]).toEqual([200, false])
  // With only part 0 stored, part 2 is refused, and so is handing in the record that no part has
  // ended yet.
  expect([(await read({ sentence_index: 2, record_id })).code, (await handIn(TEXT, { record_id })).code]).toEqual([410, 410])
  // Part 1 follows on part 0 and is taken.
  expect((await read({ sentence_index: 1, record_id, isend: 1 })).code).toBe(200)
})
