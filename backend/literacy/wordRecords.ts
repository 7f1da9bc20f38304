import { type Call, defineFamily, type Params, Refusal } from '../family.ts'
import { amount, listOf } from '../params.ts'
import { madeAt } from '../repeats.ts'
import { ownRecording } from '../speech/keptRecordings.ts'
import { defineCollection } from '../store.ts'
import { newRecordId, notePractice, type Practice } from '../study/practice-log.ts'
import { fileAddress, ownFile } from '../storage/rights.ts'
import type { World } from '../world.ts'
import { lightStar } from './wordStars.ts'

/** A practice of words as the app handed it in, with whose it is and when it was made. */
export interface WordRecord extends Params { id: number, userid: number, at: number, words: Params[] }

const MOST_WORDS = 1000
const STAR_FROM = 80
const ON_PAPER = 2

const wordReadings = defineCollection<WordRecord>('word-readings')
const dictations = defineCollection<WordRecord>('dictations')


function keep(records: ReturnType<typeof dictations>, { params, user, world }: Call, row: Pick<Practice, 'action' | 'from' | 'error_count' | 'score'>, told: Params) {
  const words = listOf(params.words)
  if (!words.length || words.length > MOST_WORDS) throw new Refusal(400, '练习内容不完整，请重新提交')
  const [id, at, title, duration] = [newRecordId(world), madeAt(params), String(params.title ?? ''), amount(params.duration)]
  records.put(id, {
    title,
    catalog_id: amount(params.catalog_id),
    word_group_id: params.word_group_id ? String(params.word_group_id) : '',
    duration,
    words,
    ...told,
    id,
    userid: user.userid,
    at,
  })
  notePractice(world, { id, userid: user.userid, title, at, complete: true, duration, total: words.length, ...row })
  return { record_id: id }
}

/** Shared cards open records, so any signed-in pupil may read one. */
function found(records: ReturnType<typeof dictations>, id: unknown) {
  const record = records.get(String(id))
  if (!record) throw new Refusal(404, '记录不存在或已失效')
  return record
}

function storeDictation(call: Call) {
  const { params, user, world } = call
  const [type, error_count] = [Number(params.type) === ON_PAPER ? ON_PAPER : 1, amount(params.error_count)]
  const answer = keep(dictations(world), call, { action: 'word_write', from: type === ON_PAPER ? 'offline' : 'online', error_count }, { type, error_count })
  lightStar(world, user.userid, params.catalog_id, 'write')
  return answer
}

/** The app copies the recordings while the pupil reads on. A weak line leaves gaps, but the speech service has them all. */
function completeCopies({ params, user, world: { blobs }, world }: Call): void {
  for (const { read_audio, audioUrl } of listOf(params.words)) {
    const [key, sound] = [ownFile(user.userid, read_audio), ownRecording(world, user.userid, audioUrl)]
    if (key && sound && !blobs.has(key)) blobs.put(key, blobs.get(sound)!.bytes, 'audio/mpeg')
  }
}

export function storeReading(call: Call) {
  const { params, user, world } = call
  const score = amount(params.score, 100)
  const answer = keep(wordReadings(world), call, { action: 'word_read', from: 'word', score }, {
    article_id: params.article_id ? String(params.article_id) : '',
    score,
    tone_score: amount(params.tone_score, 100),
    phn_score: amount(params.phn_score, 100),
  })
  completeCopies(call)
  if (score >= STAR_FROM) lightStar(world, user.userid, params.catalog_id, 'read')
  return answer
}

/** The app hands in the sounds without the address of their server. */
export const heardWord = (world: World, word: Params, userid: number): Params => ({
  ...word,
  score: amount(word.overall, 100),
  audio: word.audio ? `${world.origin}/${word.audio}` : '',
  read_audio: String(word.read_audio ?? '').startsWith('yw-static/') ? `${world.origin}/cos/${word.read_audio}` : fileAddress(world, userid, word.read_audio),
})

function readingOfWords(world: World, id: unknown) {
  const record = found(wordReadings(world), id)
  return { ...record, words: record.words.map(word => heardWord(world, word, record.userid)) }
}

/** Dictations and readings of words. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/word/write/record/store': storeDictation,
    '/api/product/yw/word/write/record/detail': ({ params, world }) => found(dictations(world), params.record_id),
    '/api/product/yw/word/read/record/store': storeReading,
    '/api/product/yw/word/read/record/detail': ({ params, world }) => readingOfWords(world, params.record_id),
  },
})
