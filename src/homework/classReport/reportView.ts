import { type HomeworkTaskKind, judgedIn } from '@/study/classes/homeworkKinds'
import type { HomeworkAnalysis, WeeklyReport } from '@/study/classes/teachRecords'
import { homeworkTaskIcon } from '../tasks/taskKinds'
import { formatHomeworkTime } from '../tasks/serverTime'

/** The words that a class got wrong of late, or one task with its words. */
export type ReportKind = 'weekly' | 'analysis'

/** Either answer, of which any field may be missing. */
export type ClassReportData = Partial<WeeklyReport & HomeworkAnalysis>

const BANDS = [
  { rate: '80%', tone: 'high', name: '高频' },
  { rate: '50%', tone: 'medium', name: '中频' },
  { rate: '20%', tone: 'low', name: '低频' },
] as const

/** Others are called as the server says. */
const TASK_NAMES: Partial<Record<string, string>> = {
  'new-word-xxl': '消消乐',
  'new-word-read': '生字跟读',
  'read': '朗读课文',
  'custom-read': '朗读课文',
  'recite': '背诵课文',
  'custom-recite': '背诵课文',
} satisfies Partial<Record<HomeworkTaskKind, string>>

export const isRecital = ({ behavior }: ClassReportData): boolean => judgedIn(behavior) === 'recital'

const isGame = ({ behavior }: ClassReportData) => judgedIn(behavior) === 'game'

/** Photos and files, which only the teacher judges: nobody knows of a word that went wrong. */
export const isUpload = ({ behavior }: ClassReportData): boolean => judgedIn(behavior) === 'upload'

/** "2026-07-01 …" becomes "07.01". */
const shortDay = (text: string) => text.replace(/^\d{4}-(\d{2})-(\d{2}).*$/s, '$1.$2')

const whole = (value: unknown) => Number.isFinite(Number(value)) ? Math.floor(Number(value)) : 0

const wordsIn = (entries: unknown): string[] => (Array.isArray(entries) ? entries : [])
  .map(entry => typeof entry === 'string' ? entry : entry?.word)
  .filter(word => typeof word === 'string' && word)

/** What went wrong, as the texts of each kind of report say it. */
function wording(kind: ReportKind, data: ClassReportData) {
  if (kind === 'weekly') return { heading: '班级共性易错内容', band: '易错', threshold: '易错人数≧' }
  if (isGame(data)) return { heading: '易选错生字', band: '易选错生字', threshold: '选错人数≧' }
  const verb = isRecital(data) ? '背' : '读'
  const slips = `${verb}错${verb}漏`
  return { heading: `${slips}生字`, band: slips, threshold: `${verb}错人数≧` }
}

function metricsOf(heading: string, data: ClassReportData) {
  const { analyse } = data
  const submitted = { label: '提交人数', value: whole(analyse?.submit_count) }
  if (isUpload(data)) return [submitted]
  return [
    submitted,
    isGame(data) ? { label: '平均选错生字', value: whole(analyse?.avg_error_words_count) } : { label: '平均分数', value: whole(analyse?.avg_score) || '–' },
    { label: isGame(data) ? heading : `易${heading}`, value: whole(analyse?.error_count) },
  ]
}

/** Everything that the page shows of a report, also while there is none. */
export function toReportView(kind: ReportKind, answer: ClassReportData | null) {
  const data = answer ?? {}
  const { behavior = '', week_start, week_end } = data
  const { heading, band, threshold } = wording(kind, data)
  const isWeekly = kind === 'weekly'
  const words = isWeekly ? data.word_analyses : data.analyse?.errors
  return {
    className: data.classroom_name || data.class_name || '班级名称',
    period: week_start && week_end ? `${shortDay(week_start)} - ${shortDay(week_end)}` : '',
    endAt: formatHomeworkTime(data.end_at),
    notice: data.notice ?? '',
    title: data.title ?? '',
    status: data.time_status ?? '',
    recite: isRecital(data),
    icon: homeworkTaskIcon(behavior),
    task: TASK_NAMES[behavior] ?? data.behavior_cn ?? '',
    heading,
    metrics: metricsOf(heading, data),
    groups: isUpload(data) ? [] : (isWeekly ? BANDS.slice(0, 2) : BANDS).map(({ rate, tone, name }) =>
      ({ rate, tone, label: name + band, threshold: threshold + rate, words: wordsIn(words?.[rate]) })),
  }
}
