import type { PageQuery } from '@/platform/query'
import { uniquePositiveIds } from '@/study/lessons/ids'
import type { PracticeMode } from './modes'

/** What the address of a practice page says; texts that it doesn't say are empty. */
export function readPracticeQuery(query: PageQuery, mode: PracticeMode) {
  const text = (name: string) => String(query[name] ?? '')
  const selected = uniquePositiveIds(text('pk_sections'))
  const pk = text('pkMode') === '1'
  const startsItself = pk && selected.length > 0
  // A card that was sent from homework names that as its entrance, too, but leads to the text alone.
  const isCard = text('entrance') === 'homework' && !text('homework_id')
  return {
    /** 0 for a link that names no text. */
    id: Number.parseInt(text('id'), 10) || 0,
    group: text('group'),
    entrance: isCard ? text('group') === 'textbook' ? 'textbook' : '' : text('entrance'),
    /** Task of a study plan that this reading does. */
    vacation: text('vacation_plan'),
    from: text('from'),
    planId: text('plan_id'),
    studentId: text('student_id'),
    homeworkId: text('homework_id'),
    memberId: text('memberid'),
    /** A teacher tries the homework. */
    trialMemberId: text('ty_memberid'),
    /** The pass mark of the homework; 0 without one. */
    submitScore: Number(text('submit_score')) || 0,
    targetRecordId: text('targetRecordId'),
    pkRecordType: text('pkRecordType'),
    fromPlan: text('from_plan'),
    channel: text('channel'),
    day: text('day'),
    bookId: text('book_id'),
    /** The reading answers a challenge. */
    pk,
    pkLocked: pk && (mode === 'read' || startsItself),
    /** The challenge says which paragraphs, so nothing is left to choose. */
    startsItself,
    parent: text('isParent') === '1',
    /** Orders of the chosen paragraphs. */
    selected,
  }
}
