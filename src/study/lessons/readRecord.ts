import { DeadEnd } from '@/core/api/errors'
import type { UserRecord } from '@/core/session/user'
import type { AssessedWord, AssessmentResult } from '../speech/result'
import type { TextbookArticle } from './article'
import type { AssessmentSection } from './sections'

/** Where in its reading an assessed section stands. */
export interface ReadingRecordContext {
  article: TextbookArticle
  user: Pick<UserRecord, 'userid'>
  group: string
  /** 0 or empty for the first section. */
  recordId: number | string
  /** 1 when the section just read is read again. */
  retry: 0 | 1
  /** Of the section, from 0. */
  index: number
  sections: AssessmentSection[]
  /** Orders of the chosen paragraphs, out of so many. */
  selected: number[]
  paragraphCount: number
  level: number
  /** Whole seconds. */
  duration: number
  /** Of the class, if the pupil is in one. */
  memberId?: string | number | null
  /** Where the recording belongs. */
  audioPath: string
}

export interface ReadRecordPayload {
  type: 'read'
  userid: UserRecord['userid']
  record_id: number | string
  retry: 0 | 1
  sentence_index: number
  scoreinfo: Omit<AssessmentResult, 'Words'> & { assessment_mode: string, assessment_ref_text: string }
  wordscore: AssessedWord[]
  chapter_name: string
  group: 'primary-textbook' | 'extra'
  chapter_id: number
  audio_url: string
  isend: 1 | ''
  is_section: 0 | 1
  is_fulltext: 0 | 1
  level: number
  duration: number
  memberid: string | number | null
  read_sections?: number[]
  reftext?: string[]
}

/** The body that stores one assessed section and adds it to the record of its reading. */
export function buildReadRecord(context: ReadingRecordContext, { Words, ...scores }: AssessmentResult): ReadRecordPayload {
  const { article, index, sections, selected, paragraphCount, audioPath } = context
  const section = sections[index]
  if (!section) throw new DeadEnd('缺少朗读分段，请重新选择')
  const hasSections = sections.length > 1
  const isPartial = !article.is_short_article && paragraphCount > 0 && selected.length !== paragraphCount
  return {
    type: 'read',
    userid: context.user.userid,
    record_id: context.recordId || '',
    retry: context.retry,
    sentence_index: hasSections ? index : 0,
    scoreinfo: { ...scores, assessment_mode: section.zy_mode || 'chapter', assessment_ref_text: section.refText },
    wordscore: Words.map(word => ({ ...word, Word: section.refMap[word.Word] ?? word.Word })),
    chapter_name: article.title,
    group: context.group === 'textbook' ? 'primary-textbook' : 'extra',
    chapter_id: article.id,
    audio_url: hasSections ? scores.tmp_audio_url || audioPath : audioPath,
    isend: index === sections.length - 1 ? 1 : '',
    is_section: hasSections ? 1 : 0,
    is_fulltext: isPartial ? 0 : 1,
    level: context.level,
    duration: context.duration,
    memberid: context.memberId || null,
    ...(isPartial && index === 0 && { read_sections: selected }),
    ...(isPartial && { reftext: section.s_arr }),
  }
}
