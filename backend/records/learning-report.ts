import { BEGINNER, PUPIL } from '../accounts.ts'
import { type Call, defineFamily, Refusal } from '../family.ts'
import { statisticsOf } from '../core/statistics.ts'
import { texts } from '../content/texts.ts'
import { classmatesReadings } from '../reading/classmates.ts'
import { address } from '../reading/report.ts'
import type { World } from '../world.ts'
import { normalDay } from './practices.ts'
import { sharedRecords } from './readers.ts'

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE

const CLASSMATE = 200_001

const poem = texts.find(({ name }) => name === 'deng-guan-que-lou')!
const [best, , , , weak] = classmatesReadings(poem.id, 1)

/** The seven days up to the report's, with so many minutes each. */
const week = (day: string, minutes: number[]) =>
  minutes.map((count, index) => ({ date: new Date(Date.parse(day) - (minutes.length - 1 - index) * DAY).toISOString().slice(0, 10), duration: count * MINUTE }))

/** How long the pupil has listened here, until the end of that day. The written reports tell of the time before. */
function listened(world: World, userid: number, day: string) {
  const days = Object.entries(statisticsOf(world, userid)).filter(([date]) => date <= day)
  const durations = days.map(([date, { listen_textbook_duration = 0 }]) => ({ date, duration: listen_textbook_duration }))
  const sum = (of: typeof durations) => of.reduce((total, { duration }) => total + duration, 0)
  return { today: sum(durations.filter(({ date }) => date === day)), total: sum(durations) }
}

const fullReport = (day: string, world: World, { today, total } = { today: 0, total: 0 }) => ({
  ability: { article_read_score: 86, listen_score: 92, new_word_score: 74, task_score: 65, article_recite_score: 58 },
  study_data: {
    today_read_article_cnt: 2, today_read_cnt: 5, today_read_score: 88, total_read_cnt: 146,
    today_recite_article_cnt: 1, today_recite_cnt: 2, today_recite_score: 81, total_recite_cnt: 39,
    today_listen_duration: 14 * MINUTE + today, total_listen_duration: 1260 * MINUTE + total, today_new_word_cnt: 12, total_new_word_cnt: 318,
  },
  excellent: { audio_url: address(best!.sound, world), tips: '声音响亮，停顿自然，“欲穷千里目”一句读出了登高望远的气势。' },
  bad_record: {
    chapter_name: poem.title[0],
    myself: { audio_url: address(weak!.sound, world), score: 62, fluency: 70, accuracy: 64, completion: 58, tips: '“依”“穷”两个字的声调还不稳，“更上一层楼”漏读了“层”字。先听一遍范读，再一句一句跟着读，读准了再连起来。' },
    other: { audio_url: address(best!.sound, world), score: 96, fluency: 95, accuracy: 97, completion: 100 },
  },
  weekday_durations: {
    vip_durations: week(day, [32, 41, 28, 36, 45, 52, 38]),
    self_durations: week(day, [18, 25, 0, 22, 30, 34, 26]),
    tips: '周末学得最久。平日里每天多读十分钟，进步会更稳。',
  },
  study_durations: { read_ms: 72 * MINUTE, recite_ms: 31 * MINUTE, listen_ms: 52 * MINUTE + total, tips: '读和听都很用心，可以把读熟的古诗背给家人听一听。' },
})

function report(call: Call) {
  const { world } = call
  const { userid, share_key } = sharedRecords(call)
  const day = normalDay(call.params.date)
  const reports: Record<number, () => object> = {
    [PUPIL]: () => ({ ...fullReport(day, world, listened(world, PUPIL, day)), is_latest: 1 }),
    [CLASSMATE]: () => fullReport(day, world),
    [BEGINNER]: () => ({ ability: { article_read_score: 60, listen_score: 45 }, study_durations: { read_ms: 12 * MINUTE, listen_ms: 20 * MINUTE, tips: '刚刚开始，先从每天听一课做起。' } }),
  }
  const found = reports[userid]
  if (!found) throw new Refusal(404, '未找到报告')
  return { report_data: found(), date_at: day, share_key }
}

/** What would take a teacher: an analysis of the last days. So a few pupils have a written one, and the others none. */
export const family = defineFamily({
  signedIn: { '/api/product/yw/study/report/query': report },
})
