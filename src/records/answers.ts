import type { PublicUserInfo } from '../core/profile/answers'

export type RecordKind = 'read' | 'recite' | 'listen' | 'word_read' | 'word_write'

/** A challenge between two pupils, or a child and a parent. */
export interface PkInfo {
  pk_id?: number | string
  id?: number | string
  challenger_user_id?: number | string
  sharer_user_id?: number | string
  challenger_score?: number
  sharer_score?: number
  /** 1 when the challenger won, 2 when the sharer did. */
  status?: number
}

/** Something that a pupil did. */
export interface ActionRecord {
  /** Of this row, by which it is deleted. */
  id: number | string
  /** Of the reading, recitation or dictation behind it. */
  record_id: number | string
  title?: string
  time?: string
  score?: number
  level?: number
  /** Seconds. */
  duration?: number
  read_sections?: number[]
  /** Words of a word reading or dictation. */
  total?: number
  like_count: number
  is_like?: boolean
  from?: string
  action?: RecordKind
  group?: string
  chapter_id?: number | string
  book_id?: number | string
  pk_info?: PkInfo | null
}

export interface ActionRecordGroup { key: RecordKind, name: string, records: ActionRecord[] }

export interface FamilyMember extends PublicUserInfo { role_name?: string }
