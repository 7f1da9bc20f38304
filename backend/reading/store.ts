import type { TextbookArticle } from '../../src/study/lessons/article.ts'
import type { StoredReading } from '../../src/study/readings/answers.ts'
import { findText } from '../content/articles.ts'
import { isPoem } from '../content/poems.ts'
import { asRead, readable } from '../content/readable.ts'
import { isExtraText, isUnitText } from '../content/readingBooks.ts'
import { countPractice } from '../core/statistics.ts'
import { type Call, lost, Refusal, type Whole } from '../family.ts'
import { amount, ids } from '../params.ts'
import { madeAt } from '../workDates.ts'
import { joinKept, mostFor, ownRecording, shareRead } from '../speech/keptRecordings.ts'
import { defineCollection } from '../store.ts'
import { newRecordId, notePractice, practicesOfText } from '../study/practice-log.ts'
import { checkSize } from '../study/size.ts'
import { noteStudy } from '../study/textbook-stars.ts'
import { assessedWords } from '../study/withoutWriting.ts'
import type { World } from '../world.ts'
import { bests, ENOUGH_READ, noteBest } from './bests.ts'
import { classmatesReading } from './classmates.ts'
import { type AssessedWord, isHeard, isOfUnit, isWrong, type ReadingKind, type ReadingRecord, type ReadingSection, soundsOf, totals, UNIT, withSection, wordsOf } from './record.ts'

const readings = defineCollection<ReadingRecord>('readings', [], { mayMissRows: true })

export const lookUpReading = (world: World, id: unknown) => readings(world).get(String(id)) ?? classmatesReading(Number(id))

export function findReading(world: World, id: unknown) {
  const record = lookUpReading(world, id)
  if (!record) throw new Refusal(404, '记录不存在或已失效')
  return record
}

/** Records that go on from one another are one reading, known by the first of them. */
export const firstRecordOf = (world: World, id: number): number => readings(world).get(id)?.goesOnFrom ?? id

/** The reader's last finished one of the same text before this. Siblings share an account, so what was read for another child doesn't count. */
export function previousReading(world: World, record: ReadingRecord) {
  const { id, kind, memberId } = record
  const rows = practicesOfText(world, record).filter(row => row.id === id || row.action === kind && row.complete)
  for (let place = rows.findIndex(row => row.id === id) - 1; place >= 0; place--) {
    const previous = readings(world).get(rows[place]!.id)
    const isSiblings = memberId && previous?.memberId && previous.memberId !== memberId
    if (!isSiblings) return previous
  }
}

/** The newest one of a text outside the textbooks that has this part. */
export function newestReading(world: World, read: Pick<ReadingRecord, 'userid' | 'articleId' | 'title'>, part: number) {
  for (const { id, from } of practicesOfText(world, read).reverse()) {
    const record = from === 'material' ? readings(world).get(id) : undefined
    if (record?.sections.some(({ index }) => index === part)) return record
  }
}

export const lostReading = () => lost('之前读的内容找不到了，请从头再来一遍')

/** Whoever hands in a record must have made it. */
export function ownReading({ user, world }: Pick<Call, 'user' | 'world'>, id: unknown) {
  const record = lookUpReading(world, id)
  if (!record) throw lostReading()
  if (record.userid !== user.userid) throw new Refusal(403, '这不是你的记录')
  return record
}

/** For whoever waits for a whole text. The app hands in nothing else, so what is missing was here before. */
export function finishedReading(call: Pick<Call, 'user' | 'world'>, id: unknown) {
  const record = ownReading(call, id)
  if (!record.complete || record.sections.some(({ isUnheard }) => isUnheard)) throw lostReading()
  return record
}

/** The score that lights a text's star. Books for reading outside school ask for more, as their rules tell; but their poems stand in the library of poems, too, which promises a star from 80. */
const starFrom = (articleId: number) => isExtraText(articleId) && !isPoem(findText(articleId)!.text) ? 90 : 80

/** What the app tells of a recording of this text. The score is never higher than what the speech service heard in it. */
function section({ params, user, world }: Call, record: ReadingRecord, index: number): ReadingSection {
  const { scoreinfo = {}, wordscore, duration } = params
  const text = readable(record.articleId, record.title)
  const sound = ownRecording(world, user.userid, scoreinfo.tmp_audio_url)
  const most = mostFor(world, user.userid, sound, isOfUnit(record))
  return {
    index,
    score: amount(scoreinfo.SuggestedScore, most ?? 100),
    ...most === undefined && { isUnheard: true },
    accuracy: amount(scoreinfo.PronAccuracy, 100),
    fluency: amount(scoreinfo.PronFluency, 1),
    completion: amount(scoreinfo.PronCompletion, 1),
    duration: amount(duration),
    words: assessedWords(wordscore, text?.words ?? '', text?.sounds) as AssessedWord[],
    sound,
  }
}

/** The record with the part that was just read. What was given away, or finished better than that, stays as it was: its pupil goes on in a copy. */
export function withPart(call: Call, { isGiven, ...record }: ReadingRecord, index: number): ReadingRecord {
  const { params, world } = call
  const part = section(call, record, index)
  const doneAt = madeAt(params)
  countPractice(world, record.userid, part.duration, doneAt)
  const joined = { ...withSection(record, part), doneAt }
  const stays = isGiven || record.complete && totals(joined).score < totals(record).score
  return stays ? { ...joined, id: newRecordId(world), goesOnFrom: record.goesOnFrom ?? record.id, at: doneAt } : joined
}

/** Where the app found a text. Only this server says that one is no textbook's. */
const groupOf = (asked: unknown, articleId: number) => asked === 'extra' || asked === UNIT && isUnitText(articleId) ? asked : 'primary-textbook'

function begin(kind: ReadingKind, { params, user, world }: Call): ReadingRecord {
  const [articleId] = ids([params.chapter_id])
  if (!articleId) throw new Refusal(400, '课文信息已失效，请返回重试')
  return {
    id: newRecordId(world),
    kind,
    userid: user.userid,
    memberId: ids([params.memberid])[0],
    articleId,
    title: readable(articleId)?.title ?? '课文',
    // Recitations name no group; they come from a textbook.
    group: groupOf(params.group, articleId),
    level: amount(params.level, 3) || 1,
    paragraphs: ids(params.read_sections),
    sections: [],
    complete: false,
    at: madeAt(params),
    ...kind === 'recite' && !!params.day && { isReview: true },
  }
}

function wholeSound(world: World, record: ReadingRecord) {
  const sounds = soundsOf(record)
  if (!record.complete || sounds.length < 2) return sounds[0]
  return joinKept(world, record.userid, sounds)
}

/** What the app has a pupil say for each paragraph, and sends to the speech service. */
export const partsToRead = ({ pinyin_text, full_text }: Pick<TextbookArticle, 'pinyin_text' | 'full_text'>): string[] =>
  pinyin_text?.length ? pinyin_text.map(({ refText }) => refText) : full_text

/** A recording counts for the text that was read in it, and not for any other. */
function holdsItsText(world: World, record: ReadingRecord): boolean {
  const { articleId, title, paragraphs, sections } = record
  const text = asRead(articleId, title, wordsOf(record), paragraphs)
  const parts = text ? partsToRead(text).filter((_, index) => !paragraphs.length || paragraphs.includes(index + 1)) : []
  return shareRead(world, sections.map(({ sound }) => sound), parts) >= ENOUGH_READ
}

/** A reading has one flower, whichever of its records has earned it. */
const isFlowerGiven = (world: World, record: ReadingRecord) =>
  !!record.goesOnFrom && practicesOfText(world, record).some(({ id, has_flower }) => has_flower && id !== record.id && firstRecordOf(world, id) === record.goesOnFrom)

function note(world: World, record: ReadingRecord): void {
  const { id, userid, kind, title, at, doneAt, complete, articleId, source, isReview, level, paragraphs } = record
  const from = source ? 'material' : isReview ? 'roda' : 'textbook'
  const group = source ?? record.group
  const { score, duration } = totals(record)
  const error_count = wordsOf(record).filter(isWrong).length
  const row = { id, userid, action: kind, from, title, at, done_at: doneAt, complete, is_unheard: !isHeard(record), score, duration, error_count, chapter_id: articleId, group, level, read_sections: paragraphs }
  notePractice(world, row, isFlowerGiven(world, record))
}

/** Former versions kept neither the best readings nor the flowers beside the records. */
export function takeOverReadings(world: World): void {
  for (const record of readings(world).each()) {
    note(world, record)
    noteBest(world, record, id => readings(world).get(id))
  }
}

/** Former versions compared what a unit's book gives for a reading with what others had for the whole text. */
export function takeOverUnitReadings(world: World): void {
  for (const best of bests(world).each()) {
    if (isUnitText(best.articleId)) noteBest(world, best, id => readings(world).get(id))
  }
}

export function keepReading(world: World, read: ReadingRecord): void {
  checkSize(read)
  const record = { ...read, sound: wholeSound(world, read), isOtherText: read.complete && !holdsItsText(world, read) }
  readings(world).put(record.id, record)
  note(world, record)
  noteBest(world, record, id => readings(world).get(id))
}

/** What somebody was given to judge or to compare with stays as it was. Readings that were made up are nowhere to change. */
export function sealReading(world: World, id: number): void {
  const record = readings(world).get(id)
  if (record) readings(world).put(id, { ...record, isGiven: true })
}

/** The first section begins it, also where that is read once more and the record is lost. Any other needs those before it. */
function recordFor(kind: ReadingKind, call: Call, index: number): ReadingRecord {
  const { params: { record_id }, world } = call
  if (!record_id || index === 0 && !lookUpReading(world, record_id)) return begin(kind, call)
  const record = ownReading(call, record_id)
  if (record.sections.filter(section => section.index < index).length < index) throw lostReading()
  return record
}

/** Adds one assessed section to the pupil's record. */
export function storeSection(kind: ReadingKind, call: Call): Whole<StoredReading> {
  const { params, user, world } = call
  const index = amount(params.sentence_index)
  const record = recordFor(kind, call, index)
  if (record.kind !== kind || record.articleId !== Number(params.chapter_id)) throw new Refusal(400, '记录与课文不符，请重新开始')

  const added = { ...withPart(call, record, index), complete: record.complete || Number(params.isend) === 1 }
  keepReading(world, added)
  const { score, duration } = totals(added)
  if (added.complete) noteStudy(world, user.userid, added.articleId, kind, added.doneAt!, score >= starFrom(added.articleId))
  return { record_id: added.id, score, duration }
}
