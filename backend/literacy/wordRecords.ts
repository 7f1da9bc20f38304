import { wordLesson } from '../content/articles.ts'
import { type Word, wordCard } from '../content/vocabulary.ts'
import { type Call, defineFamily, type Params, Refusal } from '../family.ts'
import { amount, ids, listOf } from '../params.ts'
import { madeAt } from '../repeats.ts'
import { ownRecording } from '../speech/keptRecordings.ts'
import { defineCollection } from '../store.ts'
import { newRecordId, notePractice, type Practice } from '../study/practice-log.ts'
import { checkSize } from '../study/size.ts'
import { withoutWriting } from '../study/withoutWriting.ts'
import { fileAddress, ownFile } from '../storage/rights.ts'
import type { World } from '../world.ts'
import { wordsAsRead, wordSet } from './wordSets.ts'
import { lightStar } from './wordStars.ts'

/** A practice of words as the app handed it in, with whose it is and when it was made. */
export interface WordRecord extends Params { id: number, userid: number, at: number, words: Params[] }

const MOST_WORDS = 1000
const STAR_FROM = 80
const ON_PAPER = 2

const wordReadings = defineCollection<WordRecord>('word-readings')
const dictations = defineCollection<WordRecord>('dictations')

const lessonOf = ({ catalog_id, article_id }: Params) => wordLesson(Number(catalog_id) || Number(article_id))

/** How a word was practised. What others see of the word itself is ours. */
const practised = (told: Params, word: Word): Params => ({ ...withoutWriting(told, `${word.value} ${word.syllables}`), id: word.id, value: word.value })

/** A word that was read aloud, with how it should sound and how it did. */
export const readWord = (told: Params, word: Word, { user, world }: Pick<Call, 'user' | 'world'>): Params => ({
  ...practised(told, word),
  refText: word.value,
  audio: `cos${wordCard(word).audio}`,
  read_audio: ownFile(user.userid, told.read_audio),
  audioUrl: ownRecording(world, user.userid, told.audioUrl),
})

/** The words of a practice with what the app tells of each. */
function toldWords(params: Params): [told: Params, word: Word][] {
  const told = listOf(params.words)
  const known = new Map(wordsAsRead(ids(told.map(({ id }) => id)), lessonOf(params)).map(word => [word.id, word]))
  const words = told.flatMap((each): [Params, Word][] => known.has(Number(each.id)) ? [[each, known.get(Number(each.id))!]] : [])
  if (!words.length || words.length > MOST_WORDS) throw new Refusal(400, '练习内容不完整，请重新提交')
  return words
}

interface Told extends Pick<Practice, 'action' | 'from' | 'error_count' | 'score'> { words: Params[], /** The lesson's, unless a teacher gave another one. */ title?: string }

function keep(records: ReturnType<typeof dictations>, { params, user, world }: Call, { words, title = wordSet(words.map(({ id }) => id), lessonOf(params)).title, ...row }: Told, details: Params) {
  checkSize(words)
  const [id, at, duration] = [newRecordId(world), madeAt(params), amount(params.duration)]
  records.put(id, {
    title,
    catalog_id: amount(params.catalog_id),
    word_group_id: String(amount(params.word_group_id) || ''),
    duration,
    words,
    ...details,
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
  const words = toldWords(params).map(([told, word]) => practised(told, word))
  const [type, error_count] = [Number(params.type) === ON_PAPER ? ON_PAPER : 1, amount(params.error_count)]
  const answer = keep(dictations(world), call, { words, action: 'word_write', from: type === ON_PAPER ? 'offline' : 'online', error_count }, { type, error_count })
  lightStar(world, user.userid, params.catalog_id, 'write')
  return answer
}

/** The app copies the recordings while the pupil reads on. A weak line leaves gaps, but the speech service has them all. */
function completeCopies({ blobs }: World, words: Params[]): void {
  for (const { read_audio, audioUrl } of words) {
    if (read_audio && audioUrl && !blobs.has(read_audio)) blobs.put(read_audio, blobs.get(audioUrl)!.bytes, 'audio/mpeg')
  }
}

/** Keeps words that were read aloud, each as `readWord` has it. */
export function keepReading(call: Call, words: Params[], title?: string) {
  const { params, user, world } = call
  const score = amount(params.score, 100)
  const answer = keep(wordReadings(world), call, { words, title, action: 'word_read', from: 'word', score }, {
    article_id: String(amount(params.article_id) || ''),
    score,
    tone_score: amount(params.tone_score, 100),
    phn_score: amount(params.phn_score, 100),
  })
  completeCopies(world, words)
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
    '/api/product/yw/word/read/record/store': call => keepReading(call, toldWords(call.params).map(([told, word]) => readWord(told, word, call))),
    '/api/product/yw/word/read/record/detail': ({ params, world }) => readingOfWords(world, params.record_id),
  },
})
