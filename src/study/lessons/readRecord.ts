import { DeadEnd } from '@/core/api/errors'
import type { UserRecord } from '@/core/session/user'
import type { TextbookArticle } from './article'
import type { AssessmentSection } from './sections'

/** Where in its reading a section stands that is about to be recorded. */
export interface ReadingRecordContext {
  article: TextbookArticle
  user: Pick<UserRecord, 'userid'>
  group: string
  /** 1 when the section just read is read again. */
  retry: 0 | 1
  /** Of the section, from 0. */
  index: number
  sections: AssessmentSection[]
  /** Orders of the chosen paragraphs, out of so many. */
  selected: readonly number[]
  paragraphCount: number
  level: number
  /** Of the class, if the pupil is in one. */
  memberId?: string | number | null
}

export interface ReadRecordPayload {
  type: 'read'
  userid: UserRecord['userid']
  /** Comes with the scores, as does all that isn't known before the recording. */
  record_id: ''
  retry: 0 | 1
  sentence_index: number
  scoreinfo: { assessment_mode: string, assessment_ref_text: string }
  chapter_name: string
  group: 'primary-textbook' | 'extra'
  chapter_id: number
  isend: 1 | ''
  is_section: 0 | 1
  is_fulltext: 0 | 1
  level: number
  memberid: string | number | null
  read_sections?: readonly number[]
  reftext?: string[]
}

/** The body that stores one section and adds it to the record of its reading, but for its scores. */
export function buildReadRecord(context: ReadingRecordContext): ReadRecordPayload {
  const { article, index, sections, selected, paragraphCount } = context
  const section = sections[index]
  if (!section) throw new DeadEnd('缺少朗读分段，请重新选择')
  const hasSections = sections.length > 1
  const isPartial = !article.is_short_article && paragraphCount > 0 && selected.length !== paragraphCount
  return {
    type: 'read',
    userid: context.user.userid,
    record_id: '',
    retry: context.retry,
    sentence_index: hasSections ? index : 0,
    scoreinfo: { assessment_mode: section.zy_mode || 'chapter', assessment_ref_text: section.refText },
    chapter_name: article.title,
    group: context.group === 'textbook' ? 'primary-textbook' : 'extra',
    chapter_id: article.id,
    isend: index === sections.length - 1 ? 1 : '',
    is_section: hasSections ? 1 : 0,
    is_fulltext: isPartial ? 0 : 1,
    level: context.level,
    memberid: context.memberId || null,
    ...(isPartial && index === 0 && { read_sections: selected }),
    ...(isPartial && { reftext: section.s_arr }),
  }
}
