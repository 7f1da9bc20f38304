import type { DictatedCharacter, DictatedWord, DictationRecord } from '../../src/literacy/dictation/answers.ts'
import type { WordReadReportRecord } from '../../src/literacy/wordReadReport/answers.ts'
import { type WordLesson, wordLesson } from '../content/articles.ts'
import { withoutTone } from '../content/pinyin.ts'
import { type Word, wordCard } from '../content/vocabulary.ts'
import { countPractice } from '../core/statistics.ts'
import { type Call, defineFamily, type Params, Refusal, type Whole } from '../family.ts'
import { amount, ids, listOf } from '../params.ts'
import { madeAt } from '../workDates.ts'
import { mostFor, ownRecording, shareRead } from '../speech/keptRecordings.ts'
import { defineCollection } from '../store.ts'
import { newRecordId, notePractice, type Practice } from '../study/practice-log.ts'
import { checkSize } from '../study/size.ts'
import { toldOf } from '../study/withoutWriting.ts'
import { fileAddress, ownFile } from '../storage/rights.ts'
import type { World } from '../world.ts'
import { wordsAsRead, wordSet } from './wordSets.ts'
import { lightStar } from './wordStars.ts'

/** A practice of words, with whose it is and when it was made. */
interface WordRecord { id: number, userid: number, at: number, title: string, catalog_id: number, word_group_id: string, duration: number }

interface Dictation extends WordRecord, Whole<DictationRecord> { userid: number, catalog_id: number }

interface WordReading extends WordRecord { article_id: string, score: number, tone_score: number, phn_score: number, words: ReadWord[] }

const MOST_WORDS = 1000
const STAR_FROM = 80
const ON_PAPER = 2

const wordReadings = defineCollection<WordReading>('word-readings', [], { mayMissRows: true })
const dictations = defineCollection<Dictation>('dictations', [], { mayMissRows: true })

const lessonOf = ({ catalog_id, article_id }: Params) => wordLesson(Number(catalog_id) || Number(article_id))

/** How a word was practised. What others see of the word itself is ours. */
function practised({ words: _, ...told }: Params, word: Word) {
  const { id, value, py } = wordCard(word)
  return { ...toldOf(told, `${value} ${py}`, word.syllables.map(withoutTone)), id, value, py }
}

/** How a word was written, character by character. */
function written(told: Params, word: Word): Params & DictatedWord {
  const characters = listOf(told.words)
  const words = word.syllables.map((py, i): DictatedCharacter => ({ error_count: amount((characters[i] ?? told).error_count), value: [...word.value][i], py }))
  return { ...practised(told, word), error_count: amount(told.error_count), words }
}

/** A word that was read aloud, with how it should sound and how it did. */
const readWord = (told: Params, word: Word, { user, world }: Pick<Call, 'user' | 'world'>) => ({
  ...practised(told, word),
  refText: word.value,
  audio: `cos${wordCard(word).audio}`,
  read_audio: ownFile(user.userid, told.read_audio),
  audioUrl: ownRecording(world, user.userid, told.audioUrl),
})

type ReadWord = ReturnType<typeof readWord>

/** How these words were read for a class: none is worth more than the service heard in its recording, and one that wasn't read is worth nothing. */
export function wordsForClass(call: Call, wordIds: number[]) {
  const { params, user, world } = call
  return wordsAsRead(wordIds).map((word) => {
    const told = listOf(params.wordscore).find(({ id }) => Number(id) === word.id) ?? {}
    const known = readWord(told, word, call)
    const isThisWord = (!told.read_audio || known.read_audio) && shareRead(world, [known.audioUrl], [word.value]) === 1
    return { ...known, overall: isThisWord ? amount(told.overall, mostFor(world, user.userid, known.audioUrl) ?? 0) : 0 }
  })
}

/** What is told of words, with the words as their lesson has them. */
function withWords(told: Params[], lesson?: WordLesson): [told: Params, word: Word][] {
  const known = new Map(wordsAsRead(ids(told.map(({ id }) => id)), lesson).map(word => [word.id, word]))
  return told.flatMap((each): [Params, Word][] => known.has(Number(each.id)) ? [[each, known.get(Number(each.id))!]] : [])
}

/** Words that former versions kept as a call had written them. */
export const asTaught = (words: Params[], lesson?: WordLesson) => withWords(words, lesson).map(([told, word]) => ({ ...told, ...practised({}, word), refText: word.value }))

export function takeOverWords(world: World): void {
  for (const record of wordReadings(world).each()) wordReadings(world).put(record.id, { ...record, words: asTaught(record.words, lessonOf(record)) as ReadWord[] })
  for (const record of dictations(world).each()) dictations(world).put(record.id, { ...record, words: withWords(record.words, lessonOf(record)).map(([told, word]) => written(told, word)) })
}

/** The words of a practice with what the app tells of each. */
function toldWords(params: Params) {
  const words = withWords(listOf(params.words), lessonOf(params))
  if (!words.length || words.length > MOST_WORDS) throw new Refusal(400, '练习内容不完整，请重新提交')
  return words
}

interface Told extends Pick<Practice, 'action' | 'from' | 'error_count' | 'score'> { words: Params[], /** The lesson's, unless a teacher gave another one. */ title?: string }

/** Notes that words were practised, and begins the record of it. */
function begin({ params, user, world }: Call, { words, title = wordSet(words.map(({ id }) => id), lessonOf(params)).title, ...row }: Told): WordRecord {
  checkSize(words)
  const practice = { id: newRecordId(world), userid: user.userid, at: madeAt(params), title, duration: amount(params.duration) }
  countPractice(world, user.userid, practice.duration, practice.at)
  notePractice(world, { ...practice, complete: true, total: words.length, ...row })
  return { ...practice, catalog_id: amount(params.catalog_id), word_group_id: String(amount(params.word_group_id) || '') }
}

/** Shared cards open records, so any signed-in pupil may read one. */
function existing<Found extends WordRecord>(record: Found | undefined): Found {
  if (!record) throw new Refusal(404, '记录不存在或已失效')
  return record
}

function storeDictation(call: Call) {
  const { params, user, world } = call
  const words = toldWords(params).map(([told, word]) => written(told, word))
  const type = Number(params.type) === ON_PAPER ? ON_PAPER : 1
  const error_count = amount(params.error_count)
  const record = begin(call, { words, action: 'word_write', from: type === ON_PAPER ? 'offline' : 'online', error_count })
  dictations(world).put(record.id, { ...record, type, error_count, words })
  lightStar(world, user.userid, params.catalog_id, 'write')
  return { record_id: record.id }
}

/** The app copies the recordings while the pupil reads on. A weak line leaves gaps, but the speech service has them all. */
function completeCopies({ blobs }: World, words: Params[]): void {
  for (const { read_audio, audioUrl } of words) {
    if (read_audio && audioUrl && !blobs.has(read_audio)) blobs.put(read_audio, blobs.get(audioUrl)!.bytes, 'audio/mpeg')
  }
}

/** Keeps words that were read aloud, each as `readWord` has it. */
export function keepReading(call: Call, words: ReadWord[], title?: string) {
  const { params, user, world } = call
  const score = amount(params.score, 100)
  const record = begin(call, { words, title, action: 'word_read', from: 'word', score })
  wordReadings(world).put(record.id, {
    ...record,
    article_id: String(amount(params.article_id) || ''),
    score,
    tone_score: amount(params.tone_score, 100),
    phn_score: amount(params.phn_score, 100),
    words,
  })
  completeCopies(world, words)
  if (score >= STAR_FROM) lightStar(world, user.userid, params.catalog_id, 'read')
  return { record_id: record.id }
}

/** The recording that the speech service has kept opens for good, as those of texts do. Where there is only its copy, the address holds for some hours. */
function ownVoice(world: World, { audioUrl, read_audio }: Params, userid: number): string {
  const kept = ownRecording(world, userid, audioUrl)
  if (kept) return world.origin + kept
  return String(read_audio ?? '').startsWith('yw-static/') ? `${world.origin}/cos/${read_audio}` : fileAddress(world, userid, read_audio)
}

/** The app hands in the sounds without the address of their server. */
export const heardWord = <Heard extends Params>(world: World, word: Heard, userid: number) => ({
  ...word,
  score: amount(word.overall, 100),
  audio: word.audio ? `${world.origin}/${word.audio}` : '',
  read_audio: ownVoice(world, word, userid),
})

function readingOfWords(world: World, id: unknown): Whole<WordReadReportRecord> {
  const record = existing(wordReadings(world).get(String(id)))
  return { ...record, words: record.words.map(word => heardWord(world, word, record.userid)) }
}

/** Dictations and readings of words. */
export const family = defineFamily({
  signedIn: {
    '/api/product/yw/word/write/record/store': storeDictation,
    '/api/product/yw/word/write/record/detail': ({ params, world }) => existing(dictations(world).get(String(params.record_id))),
    '/api/product/yw/word/read/record/store': call => keepReading(call, toldWords(call.params).map(([told, word]) => readWord(told, word, call))),
    '/api/product/yw/word/read/record/detail': ({ params, world }) => readingOfWords(world, params.record_id),
  },
})
