import { DeadEnd } from '@/core/api/errors'
import { toneOf } from '@/study/text/tones'
import { safeDecode, splitIds } from '@/study/text/queryLists'
import type { WordItem } from '../words/wordItem'

/** Which words are read. */
export function parseWordReadQuery(query: Record<string, string>) {
  return {
    catalogId: (query.catalog_id ?? '') as number | string,
    /** A text of the textbook; its words were chosen on the page before. */
    articleId: query.article_id ?? '',
    wordIds: splitIds(query.word_ids),
    groupId: query.word_group_id ?? '',
    /** The task of a study plan that this reading fulfils. */
    vacation: query.vacation_plan ?? '',
    /** How the text reads each word, where it was read wrongly there. */
    targetPinyin: splitIds(query.target_pinyin),
    targetTone: splitIds(query.target_tone).map(Number),
  }
}

export type WordReadQuery = ReturnType<typeof parseWordReadQuery>

/** The homework that this reading does. */
export function parseWordReadHomework(query: Record<string, string>) {
  return {
    active: query.practice_context === 'homework',
    id: safeDecode(query.homework_id),
    member: safeDecode(query.ty_memberid || query.memberid),
    /** The lowest score that counts for a word. */
    minimum: Number(query.submit_score) || 0,
  }
}

export type WordReadHomework = ReturnType<typeof parseWordReadHomework>

const sameText = (one: string, other: string) => one.normalize('NFC') === other.normalize('NFC')

/** Whoever comes from a text practises its readings of the characters, and no others. */
export function checkTargets(words: readonly WordItem[], { wordIds, targetPinyin, targetTone }: WordReadQuery): void {
  if (!targetPinyin.length) return
  const isAsked = ({ id, py }: WordItem, place: number) =>
    String(id) === wordIds[place] && sameText(py, targetPinyin[place]!) && toneOf(py) === targetTone[place]
  const areAsked = words.length === targetPinyin.length && words.length === targetTone.length && words.every(isAsked)
  if (!areAsked) throw new DeadEnd('生字读音与课文不一致，请返回报告重试')
}
