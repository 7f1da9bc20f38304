// @vitest-environment node
import { createHash } from 'node:crypto'
import { readFileSync } from 'node:fs'
import { afterAll, expect, test } from 'vitest'
import { signFormPost } from '../src/core/upload/signature.ts'
import { hanziOnly } from '../src/study/text/hanzi.ts'
import type { Params } from './family.ts'
import { pupils } from './homework/classes.ts'
import { orderReadings, readAloud } from './speech/testing.ts'
import { startTestServer } from './testing.ts'

// What somebody who signs calls by hand could make of little work, or of somebody else's.

const sound = (name: string) => readFileSync(new URL(`speech/fixtures/${name}.mp3`, import.meta.url))

/**
 * Member ids, which a hand-in sends as `memberid` to say for which child it is.
 */
const [XIAOYU, BROTHER] = [7001, 7900]
const server = await startTestServer({
  prepare(world) {
    const child = pupils(world).get(5001)!
    const former = createHash('sha256').update(sound('hao3')).digest('hex')
    // Stands for a recording that already counted for her, under the hash of the whole file. The
    // row with `hao3` below hands in the same sound for her brother and expects 400.
    world.store.collection('counted-recordings').put(`homework /speech/recordings/100001 ${former}`, XIAOYU)
    // What follows the spread replaces the copied values; the rest, such as what ties the child to
    // a class, stays the same. The accounts of the copied child remain, with 100002 put before
    // them.
    pupils(world).put(5900, { ...child, id: 5900, memberId: BROTHER, name: '小言', accounts: [100_002, ...child.accounts] })
  },
})
afterAll(() => server.close())

const family = await server.signIn('班级学生')
const father = await server.signIn('无班学生')

/**
 * Texts stand beside the homework that asks for them: 8101 wants 500101 read, and 8123 wants
 * 500102.
 */
const [POEM, POEM_READ, POEM_AGAIN, POEM_READ_AGAIN] = [500_101, 8101, 500_102, 8123]
const [UNIT_TEXT, UNIT_TEXT_READ, WORDS_READ, WORKSHEET] = [500_107, 8151, 8111, 8117]
const call = (path: string, params: Params, { token } = family) => server.call(`/api/${path}`, params, token)

/** Has a recording scored and stored, and gives its record. */
async function read(recording: Buffer, scores: Params = { overall: 90 }, who = family, more: Params = {}) {
  const { chapter_id = POEM } = more
  const { full_text } = (await call('product/yw/article/item/get', { id: chapter_id })).data
  // The scores are ordered before the recording is read aloud, so that they apply to this reading.
  await orderReadings(server, scores)
  const { token } = (await call('product/zy/tk/create', {}, who)).data
  const [answer] = await readAloud(server, token, recording, hanziOnly(full_text.join('')))
  // The call claims 100, but the rows below expect the ordered scores, such as 48, in the record.
  // `more` comes last, so that it can add a group or a level.
  const { data } = await call('product/yw/read/record/store', { chapter_id, isend: 1, scoreinfo: { SuggestedScore: 100, tmp_audio_url: answer!.payload!.audioUrl }, ...more }, who)
  return data as { record_id: number, score: number }
}

/**
 * Gives only the code, which the table compares: 200 where the work is taken, another where it is
 * refused.
 */
const hand = async (homework_id: number, params: Params, memberid = XIAOYU, who = family) => (await call('teach/homework/submit/yw', { homework_id, memberid, ...params }, who)).code

/** The same reading with something else around it, for her homework and for his. */
const forBoth = async (recording: Buffer, again: Buffer, who = family) =>
  [await hand(POEM_READ, await read(recording)), await hand(POEM_READ, await read(again, undefined, who), BROTHER, who)]

async function upload(key: string, content: string): Promise<number> {
  const { credentials: { tmpSecretId, tmpSecretKey, sessionToken } } = (await call('tool/sts', {})).data
  const form = new FormData()
  const fields = { key, 'success_action_status': '200', 'Signature': signFormPost(tmpSecretId, tmpSecretKey, Date.now() / 1000), 'x-cos-security-token': sessionToken }
  for (const [name, value] of Object.entries(fields)) form.append(name, value)
  // The file is appended last, since a form post to object storage expects its fields before the
  // file.
  form.append('file', new Blob([content]))
  // This is the HTTP status, unlike the codes of `call`, which come from the body.
  return (await fetch(`${server.url}/cos/`, { method: 'POST', body: form })).status
}

/** Of a worksheet, under the names of its photos. */
const photo = (name: string) => `private/vxbl/${family.userid}/${name}.png`
const handPhoto = (name: string) => hand(WORKSHEET, { sections: [{ image: photo(name), is_read: 0 }] })

/** The mean of its parts is 81. */
const HALF = { overall: 48, accuracy: 96, fluency: 97, integrity: 50 }
/**
 * Gives the stored score and the code of the hand-in. For a unit's book 81 is expected, (96 + 97 +
 * 50) / 3, and elsewhere the overall 48.
 */
async function halfOf(homework_id: number, more: Params) {
  const record = await read(sound('two-lines'), HALF, family, more)
  return [record.score, await hand(homework_id, record)]
}

/** The pupil's score on the board of a unit's text after half of it was read in the unit's book, after all of it was read elsewhere, and whether a rival takes the half. */
async function compareHalf() {
  const place = async () => (await call('product/yw/read/rank', { article_id: UNIT_TEXT, level: 2 })).data.oneself_record.score
  const half = await read(sound('two-lines'), HALF, family, { chapter_id: UNIT_TEXT, group: 'sync_unit', level: 2 })
  // Has to be asked before the whole reading is stored, for that one changes the place from 48 to
  // 60.
  const before = await place()
  const whole = await read(sound('girl'), { overall: 60 }, family, { chapter_id: UNIT_TEXT, level: 2 })
  // The half reading challenges the whole one, and 400 is expected although both records exist.
  const challenge = await call('product/yw/record/pk/submit', { challenger_record_id: half.record_id, sharer_record_id: whole.record_id })
  return [before, await place(), challenge.code]
}

async function earn(recording: Buffer, who = family): Promise<boolean> {
  // Makes a new record each time, so a second refusal can't come from a repeated record id, only
  // from the sound itself.
  const { record_id } = await read(recording, undefined, who)
  return !!(await call('product/user/point/task/complete', { task_slug: 'yw_sync_read', record_id }, who)).data.record_id
}

/** Four syllables that say something else than the words to which they are told. */
const INSULT = ['ni3', 'shi4', 'ben4', 'dan4']
/**
 * The syllables go round by index, so a fifth word gets `ni3` again. They are put into several
 * fields at once, because a page might show any of them.
 */
const told = (ids: number[]) => ids.map((id, i) => {
  const py = INSULT[i % INSULT.length]
  return { id, overall: 95, py, pinyin: py, rawPinyin: py, words: [{ value: py, py, error_count: 1 }] }
})

// The rows run in order on one server, and what they hand in stays. A recording that counted for
// one child is refused for the other, so a new row for both children needs sounds that no earlier
// row has used up. The row with two different sounds expects 200 twice, which shows that the
// brother's homework can be handed in at all. In the row on earning, the father's success with
// another sound shows that his account wasn't the reason for the refusal before.
test.each<[string, () => Promise<unknown>, unknown]>([
  ['a reading with one more byte is still hers', () => forBoth(sound('father'), Buffer.concat([sound('father'), Buffer.from('x')])), [200, 400]],
  ['with one less, too', () => forBoth(sound('noise'), sound('noise').subarray(0, -1)), [200, 400]],
  ['with silence behind it, too', () => forBoth(sound('one-tone'), Buffer.concat([sound('one-tone'), sound('silence')])), [200, 400]],
  ['and in his father\'s account', () => forBoth(sound('two-lines'), sound('two-lines'), father), [200, 400]],
  ['one that counted in a former version has counted', async () => hand(POEM_READ, await read(sound('hao3')), BROTHER), 400],
  ['another one does his homework', () => forBoth(sound('girl'), sound('beeps')), [200, 200]],
  ['a reading earns once, whoever has it heard', async () => [await earn(sound('girl')), await earn(sound('girl'), father), await earn(sound('father'), father)], [true, false, true]],

  ['half a poem stays below the mark', () => halfOf(POEM_READ_AGAIN, { chapter_id: POEM_AGAIN }), [48, 503]],
  ['also under the name of a unit\'s book', () => halfOf(POEM_READ_AGAIN, { chapter_id: POEM_AGAIN, group: 'sync_unit' }), [48, 503]],
  ['where such a book has the text, its reading is no homework', () => halfOf(UNIT_TEXT_READ, { chapter_id: UNIT_TEXT, group: 'sync_unit' }), [81, 400]],
  ['and beside others it counts for what was heard, in a challenge not at all', compareHalf, [48, 60, 400]],

  ['a photo that isn\'t there can\'t come later', () => handPhoto('late'), 410],
  ['one that was handed in can\'t be swapped, but may come twice', async () => [
    await upload(photo('work'), 'homework'), await handPhoto('work'), await upload(photo('work'), 'a better one'), await upload(photo('work'), 'homework'),
  ], [200, 200, 409, 200]],
])('%s', async (_, attempt, outcome) => expect(await attempt()).toEqual(outcome))

test('no sentence is written over words in pinyin', async () => {
  const ids = (await call('teach/homework/sections', { homework_id: WORDS_READ })).data.sections.map(({ id }: Params) => id)
  // Makes a recording known to the server as heard from this account, so that the word scores can
  // point to a real one.
  const audioUrl = await server.control('hear', { userid: family.userid, score: 95 })
  const wordscore = told(ids).map(word => ({ ...word, audioUrl }))
  const handedIn = await call('teach/homework/submit/yw', { homework_id: WORDS_READ, memberid: XIAOYU, wordscore })
  const reading = await call('product/yw/word/read/record/store', { words: told(ids) })
  const dictation = await call('product/yw/word/write/record/store', { words: told(ids) })
  // The father's account opens what the other account stored, since the point is what somebody
  // else gets to see.
  const pages = [
    await call('teach/homework/record/item', handedIn.data, father),
    await call('product/yw/word/read/record/detail', reading.data, father),
    await call('product/yw/word/write/record/detail', dictation.data, father),
  ]
  const { words } = (await call('product/yw/words/get/by/id', { word_ids: ids })).data
  // The homework record lists its words as `sections`, the two others as `words`. On all three
  // pages the pinyin has to be that of the word list, in the order of `ids`.
  expect(pages.map(({ data }) => (data.sections ?? data.words).map(({ py }: Params) => py))).toEqual(Array(3).fill(words.map(({ py }: Params) => py)))
  // Searches the whole answers, as a syllable could also survive in a field other than `py`, such
  // as the nested `words`.
  expect(JSON.stringify(pages)).not.toMatch(new RegExp(INSULT.join('|')))
})
