import { buildReadRecord, type ReadingRecordContext, type ReadRecordPayload } from '@/study/lessons/readRecord'

export interface ReciteRecordPayload extends Omit<ReadRecordPayload, 'type' | 'group' | 'memberid' | 'reftext'> {
  type: 'reciteV2'
  action: 'create'
  memberid: string | number
  reftext: string[]
  /** Of the plan for going over texts that are known by heart; empty outside it. */
  day: string
  book_id: string
}

/** The body that stores one recited section. */
export function buildReciteRecord(context: ReadingRecordContext, { day, bookId }: { day: string, bookId: string }): ReciteRecordPayload {
  const { group: _, ...record } = buildReadRecord(context)
  return {
    ...record,
    type: 'reciteV2',
    action: 'create',
    memberid: context.memberId || '',
    reftext: context.sections[context.index]!.s_arr,
    day,
    book_id: bookId,
  }
}
