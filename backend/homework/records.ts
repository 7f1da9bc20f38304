import { type HomeworkTaskKind, judgedIn } from '../../src/study/classes/homeworkKinds.ts'
import type { Account } from '../accounts.ts'
import { readable } from '../content/readable.ts'
import { knownWord } from '../content/vocabulary.ts'
import { wordId } from '../content/words.ts'
import { type Call, Refusal } from '../family.ts'
import { asTaught } from '../literacy/wordRecords.ts'
import type { Best } from '../reading/bests.ts'
import { findClassmate } from '../reading/classmates.ts'
import { soundsOf } from '../reading/record.ts'
import { lookUpReading } from '../reading/store.ts'
import { remembered } from '../remembered.ts'
import { countsFrom, madeAt } from '../workDates.ts'
import { sealOf } from '../secret.ts'
import { countFor } from '../speech/keptRecordings.ts'
import { between, defineCollection } from '../store.ts'
import { newRecordId } from '../study/practice-log.ts'
import { checkSize } from '../study/size.ts'
import { isAssessed } from '../study/withoutWriting.ts'
import type { World } from '../world.ts'
import { classWith, type Pupil, pupils, pupilsIn, pupilsOf } from './classes.ts'
import { kindOf, type Result } from './kinds.ts'
import { findHomework, hasEnded, type Homework, homeworks } from './tasks.ts'

/** A result that was handed in to a class. */
export interface HomeworkRecord extends Result {
  id: number
  homeworkId: number
  /** The pupil, or the teacher who tries the task. */
  memberId: number
  userid: number
  at: number
}

const BELOW_MARK = 503
/** Apps then ask for it no more. */
const HANDED_IN_BEFORE = 409
const FIRST_TRIAL = 90_000_000

const records = defineCollection<HomeworkRecord>('homework-records', [['homeworkId', 'memberId'], 'recordId', ['userid', 'at']])

/** Under this member id a teacher tries the tasks. Such results stay out of ranks and reports. */
export const trialMember = ({ userid }: Pick<Account, 'userid'>) => FIRST_TRIAL + userid

// The pupils of the seeds have handed in since before the beginning. Their records are made up when somebody asks.
// The id says of what and whom, and ends in seven digits that nobody can guess, as shared cards open whatever they name.
const FIRST_MADE_UP = 10_000_000
const FIRST_SEEDED_PUPIL = 5000
const SEEDED_PUPILS = 1000
const SEALS = 10 ** 7

function madeUpId(world: World, homework: Homework, pupil: Pupil): number {
  const plain = FIRST_MADE_UP + homework.id * SEEDED_PUPILS + pupil.id - FIRST_SEEDED_PUPIL
  return plain * SEALS + Number.parseInt(sealOf(world, `hand-in ${plain}`).slice(0, 12), 16) % SEALS
}

/** Classmates take their time: the day on which a task is published belongs to the pupil. */
function isMadeUp({ id, accounts: [userid = 0] }: Pupil, homework: Homework): boolean {
  if (homework.doneBy?.includes(id)) return true
  return !!findClassmate(userid) && homework.publishAt < new Date().setHours(0, 0, 0, 0) && (homework.id + id) % 7 > 0
}

const madeUpResult = remembered(
  (homework: Homework, userid: number, place: number) => kindOf(homework).madeUp(homework, userid, place),
  ({ id }, userid) => `${id} ${userid}`,
)

function madeUp(world: World, pupil: Pupil, homework: Homework): HomeworkRecord[] {
  if (!isMadeUp(pupil, homework)) return []
  const [userid] = pupil.accounts as [number]
  const place = pupil.id % 10
  const game = homework.doneWith && homework.doneBy!.includes(pupil.id) ? { recordId: homework.doneWith, score: 100, errorCount: 0, missed: [] } : {}
  return [{ ...madeUpResult(homework, userid, place), ...game, id: madeUpId(world, homework, pupil), homeworkId: homework.id, memberId: pupil.memberId, userid, at: homework.publishAt + place * 60 * 60 * 1000 }]
}

function madeUpRecord(world: World, id: number) {
  const plain = Math.floor(id / SEALS) - FIRST_MADE_UP
  const homework = findHomework(Math.floor(plain / SEEDED_PUPILS))
  const pupil = pupils(world).get(FIRST_SEEDED_PUPIL + plain % SEEDED_PUPILS)
  return homework && pupil && madeUp(world, pupil, homework).find(record => record.id === id)
}

/** What was handed in with this reading. */
export function handInsOf(world: World, { id, userid, kind, articleId }: Pick<Best, 'id' | 'userid' | 'kind' | 'articleId'>): HomeworkRecord[] {
  if (!findClassmate(userid)) return records(world).where('recordId', id)
  const tasks = homeworks().filter(({ behavior, article }) => behavior === kind && article === articleId)
  const children = pupilsOf(world, { userid })
  return tasks.flatMap(task => children.filter(({ classes }) => classes.includes(task.classId)).flatMap(child => madeUp(world, child, task)))
    .filter(({ recordId }) => recordId === id)
}

export function findRecord(world: World, id: unknown): HomeworkRecord {
  const record = records(world).get(String(id)) ?? madeUpRecord(world, Number(id))
  if (!record) throw new Refusal(404, '记录不存在或已失效')
  return record
}

/** The better one first; of equals the quicker, then the earlier one. Work without a score counts by its newest version. */
const byResult = (a: Summary, b: Summary) =>
  a.score === undefined || b.score === undefined ? b.at - a.at : b.score - a.score || a.duration - b.duration || a.at - b.at

/** What lists and ranks tell of a hand-in; its sections, with all that is known of every character, are for its report. */
type Summary = Omit<HomeworkRecord, 'sections'>

/** The best hand-in of every member, by homework. */
const bests = defineCollection<Record<number, Summary>>('best-homework')

function withRecord(known: Record<number, Summary>, { sections: _, ...record }: HomeworkRecord): Record<number, Summary> {
  const former = known[record.memberId]
  return former && byResult(former, record) <= 0 ? known : { ...known, [record.memberId]: record }
}

const bestsOf = (world: World, homeworkId: number) => bests(world).get(homeworkId) ?? {}

/** Former versions kept nothing but the hand-ins themselves. */
export function takeOverHandIns(world: World): void {
  const found = new Map<number, Record<number, Summary>>()
  for (const record of records(world).each()) found.set(record.homeworkId, withRecord(found.get(record.homeworkId) ?? {}, record))
  // Each only once: when a class was written anew with every record, a school's year took a minute.
  for (const [homeworkId, best] of found) bests(world).put(homeworkId, best)
}

/** What can go wrong in a task: a word that some lesson teaches, or a character of its text. */
function canMiss({ article, text, words }: Homework, word: string): boolean {
  if (words) return knownWord(wordId(word))?.value === word
  return isAssessed(word, text?.lines.join('') ?? readable(article!)?.words ?? '')
}

/** Former versions took from a call how words are written, and which ones went wrong. The class reads both. */
export function takeOverMissedWords(world: World): void {
  const tasks = new Map(homeworks().map(task => [task.id, task]))
  for (const record of records(world).each()) {
    const task = tasks.get(record.homeworkId)
    const missed = record.missed.filter(word => task && canMiss(task, word))
    const errorCount = record.errorCount - record.missed.length + missed.length
    // A dictation has words, too, but photos are handed in.
    const sections = task?.words && judgedIn(task.behavior) !== 'upload' ? asTaught(record.sections) : record.sections
    records(world).put(record.id, { ...record, missed, errorCount, sections })
  }
  bests(world).clear()
  takeOverHandIns(world)
}

export interface Standing { pupil: Pupil, record: Summary, rank: number }

/** The best record of every pupil in the class, the best pupil first. */
export function standings(world: World, tasks: Homework[]): Map<number, Standing[]> {
  const members = new Map([...new Set(tasks.map(({ classId }) => classId))].map(id => [id, pupilsIn(world, { id })]))
  return new Map(tasks.map((homework) => {
    const kept = bestsOf(world, homework.id)
    const best = members.get(homework.classId)!.flatMap((pupil) => {
      const [record] = [kept[pupil.memberId] ?? [], madeUp(world, pupil, homework)].flat().sort(byResult)
      return record ? [{ pupil, record }] : []
    })
    return [homework.id, best.sort((a, b) => byResult(a.record, b.record)).map((row, i) => ({ ...row, rank: i + 1 }))]
  }))
}

/** What the account has handed in for such tasks since then. */
export const homeworkDone = (world: World, userid: number, kind: HomeworkTaskKind, since: number) =>
  records(world).where({ userid, at: between(since, Date.now()) })
    .filter(({ homeworkId }) => findHomework(homeworkId)?.behavior === kind)
    .map(record => ({ id: record.id, at: record.at, sounds: () => recordingsIn(world, record) }))

/** Whether the class has something of this child. */
export const isHandedIn = (world: World, pupil: Pupil, homework: Homework): boolean =>
  isMadeUp(pupil, homework) || records(world).countWhere({ homeworkId: homework.id, memberId: pupil.memberId }) > 0

/** For whom the account hands in: the child that is named, or the only one in the class. A teacher who tries the task has none. */
export function memberFor({ params, user, world }: Call, homework: Homework): { id: number, child?: Pupil } {
  const wanted = Number(params.memberid) || undefined
  const isTeacher = classWith({ id: homework.classId })!.teacher.userid === user.userid
  if (isTeacher && wanted === trialMember(user)) return { id: wanted }
  const [child, sibling] = pupilsOf(world, user).filter(({ memberId, classes }) => classes.includes(homework.classId) && (!wanted || memberId === wanted))
  if (!child) throw new Refusal(404, '没有找到这份作业')
  if (sibling) throw new Refusal(403, '班级练习参数缺失，请从作业重新进入')
  return { id: child.memberId, child }
}

export function keepHandIn(world: World, handIn: Omit<HomeworkRecord, 'id'>): number {
  const record = { ...handIn, id: newRecordId(world) }
  bests(world).put(record.homeworkId, withRecord(bestsOf(world, record.homeworkId), record))
  records(world).put(record.id, record)
  return record.id
}

/** So many of a child's newest hand-ins for a task are compared with the one that comes. */
const COMPARED = 5

export const siblingsWork = () => new Refusal(400, '这次练习已经算给另一个孩子了，请再练一次')

/** What was read aloud for it. A reading that goes on after a hand-in is a new record, but its recordings stay the same. */
function recordingsIn(world: World, { recordId, sections }: Result): string[] {
  if (!recordId) return sections.flatMap(({ audio_url, audioUrl }) => audio_url ?? audioUrl ?? [])
  const reading = lookUpReading(world, recordId)
  return reading ? soundsOf(reading) : []
}

/** Brothers and sisters each do their own homework. */
export function countForChild(world: World, memberId: number, result: Result): void {
  const isOthers = !!result.recordId && records(world).where('recordId', result.recordId).some(other => other.memberId !== memberId)
  if (isOthers || !countFor(world, 'homework', memberId, recordingsIn(world, result))) throw siblingsWork()
}

export function submit(call: Call): { record_id: number } {
  const { params, user, world } = call
  const homework = findHomework(params.homework_id)
  if (!homework) throw new Refusal(404, '没有找到这份作业')
  const member = memberFor(call, homework)
  const kind = kindOf(homework)
  const result = kind.take(call, homework)
  checkSize(result.sections)

  const own = { homeworkId: homework.id, memberId: member.id }
  const isSame = (other: HomeworkRecord) => result.recordId ? other.recordId === result.recordId : JSON.stringify(other.sections) === JSON.stringify(result.sections)
  const repeated = records(world).newest(own, COMPARED).find(isSame)
  if (repeated) return { record_id: repeated.id }

  if (member.child) {
    // What came first stays: the teacher may have looked at it already.
    if (judgedIn(homework.behavior) === 'upload' && isHandedIn(world, member.child, homework)) throw new Refusal(HANDED_IN_BEFORE, '班级已经收到这份练习，不用再交了')
    countForChild(world, member.id, result)
    // Apps until December 2026 say `finished_at`.
    if (hasEnded(homework, countsFrom(params, params.counts_from ?? params.finished_at)) && !homework.isLateAllowed) throw new Refusal(403, '班级练习提交时间已截止，无法提交！')
    // Scores come rounded, so a mean right at the mark may look a hair below it. Who has passed before may practise on at leisure.
    if (kind.hasMark && !records(world).countWhere(own) && (result.weakest ?? result.score!) + 0.01 < homework.mark) throw new Refusal(BELOW_MARK, '分数未达标')
  }
  kind.note?.(call, homework, result)
  return { record_id: keepHandIn(world, { ...result, homeworkId: homework.id, memberId: member.id, userid: user.userid, at: madeAt(params) }) }
}
