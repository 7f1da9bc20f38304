import { homeworkPictures } from '@/core/config/settings'
import type { QueryValues } from '@/core/router/url'

type Id = number | string

export interface HomeworkRoute { url: string, params: QueryValues }

const page = (name: string, folder = 'pkgHomework') => `/${folder}/pages/${name}/index`

const CUSTOM_READ = page('customRead')

/** The page on which each kind of task is done. */
export const homeworkTaskPages: Readonly<Record<string, string>> = {
  'read': page('newRead', 'pkgReading'),
  'recite': page('recite', 'pkgReading'),
  'custom-read': CUSTOM_READ,
  'custom-recite': page('customRecite'),
  'new-word-read': page('wordWinterRead'),
  'new-word-xxl': page('wordXxl', 'pkgLiteracy'),
  'yw-game-balloon': page('balloonBattle', 'pkgGame'),
  'yw-game-mole': page('whackMole', 'pkgGame'),
  'yw-game-ninja': page('wordNinja', 'pkgGame'),
  'yw-word-paper': page('dictationPaper'),
  'yw-custom': page('customizeDetail'),
}

/** The page that reports on a done task. Custom texts have a rule of their own, and paper dictations have no report. */
export const homeworkScorePages: Readonly<Record<string, string>> = {
  'read': page('score', 'pkgReading'),
  'recite': page('reciteScore', 'pkgReading'),
  'new-word-read': page('wordWinterReadScore'),
  'new-word-xxl': page('wordXxlHomeworkScore'),
  'yw-game-balloon': page('balloonReport', 'pkgGame'),
  'yw-game-mole': page('whackMoleReport', 'pkgGame'),
  'yw-game-ninja': page('ninjaReport', 'pkgGame'),
}

const homeworkTaskIcons: Readonly<Record<string, string>> = {
  'read': 'logo_read',
  'recite': 'logo_recite',
  'custom-read': 'logo_read',
  'custom-recite': 'logo_recite',
  'new-word-read': 'logo_word_read',
  'new-word-xxl': 'logo_game',
  'yw-word-paper': 'logo_write',
  'yw-custom': 'logo_custom',
}

export const homeworkTaskIcon = (kind: string): string => `${homeworkPictures}/${homeworkTaskIcons[kind] ?? kind}.png`

export const homeworkTaskPage = (kind: string): string => homeworkTaskPages[kind] ?? ''

/** What the pupil reads as the name of a task. */
export function homeworkTaskName(kind: string, label: string, title: string): string {
  const names: Record<string, string> = { 'read': '课文朗读', 'recite': '课文背诵', 'custom-recite': '课文背诵', 'yw-custom': '自定义练习' }
  return names[kind] ?? (label || title)
}

/** The report of a done task, if there is one. */
export function homeworkScoreRoute(kind: string, taskId: Id, recordId: Id, homeworkRecordId: Id, memberid: Id): HomeworkRoute | null {
  if (!recordId) return null
  if (kind.includes('custom')) return { url: page(kind === 'custom-recite' ? 'customReciteScore' : 'customHomeworkScore'), params: { record_id: recordId } }
  const url = homeworkScorePages[kind]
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
    return isEnded ? 'expired' : { url: url || CUSTOM_READ, params: { ...work, submit_score: submitScore } }
  }
  if (isEnded) return 'expired'
  if (isDone && task.recordId) return report()
  const group = task.group === 'extra' ? 'extra' : 'textbook'
  return url ? { url, params: { id: task.chapterId, group, ...work, submit_score: submitScore, entrance: 'homework' } } : null
}
