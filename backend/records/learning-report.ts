/*
 * Compiles the study report of the seven days that end with the asked one. The report function
 * settles whose records count, builds one Day for each date, and hands the same week to abilities,
 * studyData, examples and durations, which each work out a part of the answer. The week must run
 * from the oldest day to the newest, because studyData takes its last entry for today. A week
 * without any study ends in a 404 before the parts are built.
 */
import type { Abilities, ReportAnswer, ReportedReading, StudyData, StudyReport } from '../../src/records/learningReport/answers.ts'
import { BEGINNER, dayOf, PUPIL } from '../accounts.ts'
import { type Counters, LEAST_HEARD, statisticsOf, timeHeard } from '../core/statistics.ts'
import { type Call, defineFamily, Refusal, type Whole } from '../family.ts'
import { classmatesReadings, findClassmate } from '../reading/classmates.ts'
import { isWrong, mean, type ReadingRecord, reachedWords, totals } from '../reading/record.ts'
import { address } from '../reading/report.ts'
import { lookUpReading } from '../reading/store.ts'
import { between } from '../store.ts'
import { type Practice, type PracticeAction, practiceLog } from '../study/practice-log.ts'
import type { World } from '../world.ts'
import { normalDay, practicesOn } from './practices.ts'
import { sharedRecords } from './readers.ts'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

/** Minutes that members study on the days of a week, for comparison. They are nobody's in particular. */
const MEMBERS_WEEK = [32, 41, 28, 36, 45, 52, 38]
/** So much listening in a week is worth the full score. */
const ENOUGH_LISTENING = 60 * MINUTE
/**
 * Praise starts above the weak scores, so no reading can be both the good and the bad example. A
 * best reading of 82 is neither.
 */
const PRAISED_FROM = 85
const WEAK_BELOW = 80
const MOST_CHARACTERS = 3

/** Until their pupils come, these accounts practise what their classmates do: on the first day the report would be empty. */
const pastOf: Record<number, number[]> = { [PUPIL]: [200_001, 200_005], [BEGINNER]: [200_005] }

/**
 * One date of the week with its finished practices; online is in milliseconds, too, since
 * durations puts it in place of listened time.
 */
interface Day { date: string, practices: Practice[], /** Milliseconds. */ listened: number, online: number }

/**
 * The practices may come from several readers, but the counters are the ones handed in for the
 * date.
 */
function dayIn(world: World, readers: number[], date: string, counters: Counters): Day {
  const practices = readers.flatMap(each => practicesOn(world, each, date)).filter(({ complete }) => complete)
  // The counters are spread last, so a counted heard_duration replaces the estimate, which grants
  // LEAST_HEARD for each finished listening.
  const listened = timeHeard({ heard_duration: LEAST_HEARD * of('listen', practices).length, ...counters })
  return { date, practices, listened, online: counters.online_duration ?? 0 }
}

/**
 * Time online alone doesn't make a day of study.
 */
const hasStudied = ({ practices, listened }: Day) => practices.length > 0 || listened > 0

const sum = (numbers: number[]) => numbers.reduce((total, number) => total + number, 0)
const of = (wanted: PracticeAction, practices: Practice[]) => practices.filter(({ action }) => action === wanted)
/**
 * Practices keep their duration in seconds, the report wants milliseconds. A missing duration adds
 * nothing.
 */
const timeOf = (practices: Practice[]) => 1000 * sum(practices.map(({ duration = 0 }) => duration))
const ofWords = (practices: Practice[]) => practices.filter(({ action }) => action === 'word_read' || action === 'word_write')

/**
 * With 10 words and 2 errors this is 80. A total of 0 gives 0 and is never divided by.
 */
const shareRight = ({ total = 0, error_count = 0 }: Practice) => total && 100 * (total - error_count) / total
/**
 * The share of right words stands in only where a practice has no score; a score of 0 is kept.
 */
const scoreOf = (practices: Practice[]) => Math.round(mean(practices.map(practice => practice.score ?? shareRight(practice))))

/** Whoever goes over a lesson again learns no new words. */
function wordCount(practices: Practice[]): number {
  // Keeps the largest total for each title: a lesson practised with 8 words and later with 10 adds
  // 10, not 18. Reading and dictation of the same title share one entry.
  const lessons = new Map<string, number>()
  for (const { title, total = 0 } of ofWords(practices)) lessons.set(title, Math.max(total, lessons.get(title) ?? 0))
  return sum([...lessons.values()])
}

/**
 * Listening is measured against ENOUGH_LISTENING and capped, so 30 minutes give 50 and two hours
 * still 100. The task score is the share of days with a finished practice: 5 of 7 give 71.
 */
function abilities(week: Day[]): Whole<Abilities> {
  const practices = week.flatMap(day => day.practices)
  return {
    article_read_score: scoreOf(of('read', practices)),
    article_recite_score: scoreOf(of('recite', practices)),
    new_word_score: scoreOf(ofWords(practices)),
    listen_score: Math.min(100, Math.round(100 * sum(week.map(({ listened }) => listened)) / ENOUGH_LISTENING)),
    task_score: Math.round(100 * week.filter(({ practices }) => practices.length).length / week.length),
  }
}

/**
 * Fields with today tell of the last day in the week, those with total of everything up to its
 * end, so a report for an earlier day leaves out what was practised later.
 */
function studyData(world: World, userid: number, week: Day[], statistics: Record<string, Counters>): Whole<StudyData> {
  const { date, practices, listened } = week.at(-1)!
  const done = (action: PracticeAction) => ({ userid, complete: true, action, at: between(0, Date.parse(`${date}T23:59:59.999`)) })
  // What classmates practise is made up, and never stands in the log.
  const madeUp = week.flatMap(day => day.practices).filter(practice => findClassmate(practice.userid))
  // The log and the made-up practices are counted apart and added; of the latter only those of
  // this week are known here.
  const total = (action: PracticeAction) => practiceLog(world).countWhere(done(action)) + of(action, madeUp).length
  const earlier = findClassmate(userid)?.summary ?? { read_count: 0, recite_count: 0 }
  // The reported day is left out here because its listened time is added separately below;
  // otherwise it would count twice.
  const listenedBefore = Object.entries(statistics).filter(([day]) => day < date).map(([, counters]) => timeHeard(counters))
  const [read, recited] = [of('read', practices), of('recite', practices)]
  // Counts different texts: one text read three times is 1 here, but 3 in today_read_cnt.
  const textCount = (rows: Practice[]) => new Set(rows.map(({ chapter_id }) => chapter_id)).size
  return {
    today_read_article_cnt: textCount(read),
    today_read_cnt: read.length,
    today_read_score: scoreOf(read),
    total_read_cnt: earlier.read_count + total('read'),
    today_recite_article_cnt: textCount(recited),
    today_recite_cnt: recited.length,
    today_recite_score: scoreOf(recited),
    total_recite_cnt: earlier.recite_count + total('recite'),
    today_listen_duration: listened,
    total_listen_duration: listened + sum(listenedBefore),
    today_new_word_cnt: wordCount(practices),
    total_new_word_cnt: wordCount([...practiceLog(world).where(done('word_read')), ...practiceLog(world).where(done('word_write'))]),
  }
}

/**
 * Leaves out the tips, since praise and advice word their own.
 */
function told(record: ReadingRecord, world: World): Whole<Omit<ReportedReading, 'tips'>> {
  const { score, accuracy, fluency, completion } = totals(record)
  return { audio_url: address(record.sound, world), score, accuracy, fluency, completion }
}

/**
 * Names each misread character once and at most three of them, looking only at words the pupil
 * reached. The sentence needs at least one, which isWeak has made sure of for the record that
 * comes here.
 */
function advice(record: ReadingRecord): string {
  const missed = [...new Set(reachedWords(record).filter(isWrong).map(({ Word }) => `“${Word}”`))].slice(0, MOST_CHARACTERS)
  return `${missed.join('')}还没有读准。先听一遍范读，再一句一句跟着读，读准了再连起来。`
}

/** The app says of it that much was misread or left out, which isn't true of whoever only halts. */
const isWeak = (record: ReadingRecord) => totals(record).score < WEAK_BELOW && reachedWords(record).some(isWrong)

/** The reading that went best, and the one that needs another look. */
function examples(world: World, week: Day[]): Pick<StudyReport, 'excellent' | 'bad_record'> {
  // Drops unheard readings, those whose record is gone and those without a sound to play, then
  // puts the highest score first.
  const readings = of('read', week.flatMap(({ practices }) => practices)).filter(({ is_unheard }) => !is_unheard)
    .flatMap(({ id }) => lookUpReading(world, id) ?? []).filter(({ sound }) => sound).sort((a, b) => totals(b).score - totals(a).score)
  // In that order the first is the best, and the last of the weak ones is the weakest. Either may
  // be missing, and then its part of the report is undefined.
  const [best, weakest] = [readings[0], readings.filter(isWeak).at(-1)]
  const praised = best && told(best, world)
  return {
    excellent: praised && praised.score >= PRAISED_FROM ? { audio_url: praised.audio_url, tips: `《${best.title}》读了${praised.score}分，真棒！` } : undefined,
    bad_record: weakest && weakRecord(weakest, world),
  }
}

/**
 * The first classmate's reading of the same text and level is set beside the pupil's; if there is
 * none, other stays undefined.
 */
function weakRecord(record: ReadingRecord, world: World): StudyReport['bad_record'] {
  const [member] = classmatesReadings(record.articleId, record.level, record.title)
  const myself: Whole<ReportedReading> = { ...told(record, world), tips: advice(record) }
  return { chapter_name: record.title, myself, other: member && told(member, world) }
}

function durations(week: Day[]): Whole<Pick<StudyReport, 'weekday_durations' | 'study_durations'>> {
  const practices = week.flatMap(day => day.practices)
  // Reading and reciting are summed from the practices, but listening from the days, where
  // counters may have replaced the estimate.
  const [read_ms, recite_ms, listen_ms] = [timeOf(of('read', practices)), timeOf(of('recite', practices)), sum(week.map(({ listened }) => listened))]
  const studied = week.filter(hasStudied).length
  return {
    weekday_durations: {
      vip_durations: week.map(({ date }, i) => ({ date, duration: MEMBERS_WEEK[i]! * MINUTE })),
      // Of classmates nobody has counted how long they were online.
      self_durations: week.map(({ date, practices, listened, online }) => ({ date, duration: online || timeOf(practices) + listened })),
      tips: `这七天学了${studied}天。${studied < 5 ? '每天读一小会儿，进步会更稳。' : '坚持得真好，继续保持！'}`,
    },
    study_durations: { read_ms, recite_ms, listen_ms, tips: recite_ms ? '把背熟的课文背给家人听一听吧。' : '读熟的课文，可以试着背一背。' },
  }
}

function report(call: Call): Whole<ReportAnswer> {
  const { world } = call
  const { userid, share_key } = sharedRecords(call)
  const date_at = normalDay(call.params.date)
  // Whole days are counted back from noon, so an hour gained or lost when the clocks change can't
  // push a step into a neighbouring date.
  const noon = Date.parse(`${date_at}T12:00:00`)
  const statistics = statisticsOf(world, userid)
  // Days before the account's first sign-in may borrow practices through pastOf; an account not
  // listed there keeps its own.
  const isPast = date_at < dayOf(world.accounts.firstSignIn(userid))
  const readers = isPast && pastOf[userid] || [userid]
  // The first step goes back six days and the last none, so a report for the 10th covers the 4th
  // to the 10th. The counters stay the account's own even where practices are borrowed.
  const week = MEMBERS_WEEK.map((_, i) => dayOf(noon - (MEMBERS_WEEK.length - 1 - i) * DAY)).map(date => dayIn(world, readers, date, statistics[date] ?? {}))
  if (!week.some(hasStudied)) throw new Refusal(404, '未找到报告')
  const report_data: StudyReport = {
    ability: abilities(week),
    study_data: studyData(world, userid, week, statistics),
    ...examples(world, week),
    ...durations(week),
    // The app asks for the day that was over last.
    is_latest: Number(date_at >= dayOf(Date.now() - DAY)),
  }
  return { report_data, date_at, share_key }
}

/** What a pupil did in the seven days up to one, and how well. */
export const family = defineFamily({
  signedIn: { '/api/product/yw/study/report/query': report },
})
