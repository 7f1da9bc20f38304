import { homeworkPictures } from '@/core/config/settings'
import type { QueryValues } from '@/core/router/url'

type Id = number | string

export interface HomeworkRoute { url: string, params: QueryValues }

const page = (name: string, folder = 'pkgHomework') => `/${folder}/pages/${name}/index`

interface TaskKind {
  /** Where it is done. */
  page: string
  /** Reports on it once it is done. Teachers' own texts have a rule of their own, and hand-ins have no report. */
  report?: string
  icon: string
  /** Others are called as the server says. */
  name?: string
}

const kinds: Readonly<Record<string, TaskKind>> = {
  'read': { page: page('newRead', 'pkgReading'), report: page('score', 'pkgReading'), icon: 'logo_read', name: '课文朗读' },
  'recite': { page: page('recite', 'pkgReading'), report: page('reciteScore', 'pkgReading'), icon: 'logo_recite', name: '课文背诵' },
  'custom-read': { page: page('customRead'), icon: 'logo_read' },
  'custom-recite': { page: page('customRecite'), icon: 'logo_recite', name: '课文背诵' },
  'new-word-read': { page: page('wordWinterRead'), report: page('wordWinterReadScore'), icon: 'logo_word_read' },
  'new-word-xxl': { page: page('wordXxl', 'pkgLiteracy'), report: page('wordXxlHomeworkScore'), icon: 'logo_game' },
  'yw-game-balloon': { page: page('balloonBattle', 'pkgGame'), report: page('balloonReport', 'pkgGame'), icon: 'yw-game-balloon' },
  'yw-game-mole': { page: page('whackMole', 'pkgGame'), report: page('whackMoleReport', 'pkgGame'), icon: 'yw-game-mole' },
  'yw-game-ninja': { page: page('wordNinja', 'pkgGame'), report: page('ninjaReport', 'pkgGame'), icon: 'yw-game-ninja' },
  'yw-word-paper': { page: page('dictationPaper'), icon: 'logo_write' },
  'yw-custom': { page: page('customizeDetail'), icon: 'logo_custom', name: '自定义练习' },
}

export const homeworkTaskIcon = (kind: string): string => `${homeworkPictures}/${kinds[kind]?.icon ?? kind}.png`
export const homeworkTaskPage = (kind: string): string => kinds[kind]?.page ?? ''
export const homeworkReportPage = (kind: string): string => kinds[kind]?.report ?? ''

/** What the pupil reads as the name of a task. */
export const homeworkTaskName = (kind: string, label: string, title: string): string => kinds[kind]?.name ?? (label || title)

/** The report of a done task, if there is one. */
export function homeworkScoreRoute(kind: string, taskId: Id, recordId: Id, homeworkRecordId: Id, memberid: Id): HomeworkRoute | null {
  if (!recordId) return null
  if (kind.includes('custom')) return { url: page(kind === 'custom-recite' ? 'customReciteScore' : 'customHomeworkScore'), params: { record_id: recordId } }
  const url = homeworkReportPage(kind)
  if (!url) return null
  if (kind === 'new-word-xxl') return { url, params: { record_id: recordId, hw_record_id: homeworkRecordId || 0 } }
  if (kind.startsWith('yw-game-')) return { url, params: { id: recordId, from: 'homework' } }
  const params = { scoreid: recordId, homework_id: taskId, memberid }
  return { url, params: kind === 'new-word-read' ? params : { ...params, entrance: 'homework' } }
}

export interface PracticeTask {
  id: Id
  behavior: string
  group: string
  chapterId: Id
  submitScore: number
  /** Past its deadline, and too late to hand in. */
  isEnded: boolean
  isDone: boolean
  recordId: Id
  homeworkRecordId: Id
}

/** What a tap on a task opens. Nothing for done work without a report, "expired" for what can't be handed in any more. */
export function homeworkPracticeRoute(task: PracticeTask, memberid: Id): HomeworkRoute | 'expired' | null {
  const { id, behavior, isDone, isEnded, submitScore } = task
  const report = () => homeworkScoreRoute(behavior, id, task.recordId, task.homeworkRecordId, memberid)
  const work = { homework_id: id, memberid }
  const url = homeworkTaskPage(behavior)

  if (behavior === 'yw-custom') {
    if (isDone) return null
    return isEnded ? 'expired' : { url, params: work }
  }
  if (behavior.includes('custom')) {
    if (isDone && task.recordId) return report()
    return isEnded ? 'expired' : { url: url || homeworkTaskPage('custom-read'), params: { ...work, submit_score: submitScore } }
  }
  if (isEnded) return 'expired'
  if (isDone && task.recordId) return report()
  const group = task.group === 'extra' ? 'extra' : 'textbook'
  return url ? { url, params: { id: task.chapterId, group, ...work, submit_score: submitScore, entrance: 'homework' } } : null
}
