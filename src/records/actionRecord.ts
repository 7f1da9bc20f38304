/*
 * Turns one learning record into what a list shows of it: a description, a duration, the two sides
 * of a duel, the source name for a like and the page to open. The functions keep no state and
 * leave the record as it was. Where the wording, the duration or the page is chosen, pk_info is
 * looked at before the kind, since a duel has its own wording, shows no duration and leads to its
 * own report.
 */
import type { QueryValues } from '@/core/router/url'
import { sectionsLabel } from '@/study/text/sectionsLabel'
import { formatClock } from '@/study/text/timing'
import type { ActionRecord, PkInfo, RecordKind } from './answers'

export const LEARNING_RECORDS = '/pkgStudy/pages/learningRecords/index'

export const RecordTypeLetters: Record<RecordKind, string> = { read: '读', recite: '背', listen: '听', word_read: '读', word_write: '写' }

export const ReadingLevelNames: Record<number, string> = { 1: '青铜', 2: '黄金', 3: '王者' }

/**
 * Missing values, text that is no number and negative ones all become 0, so callers may pass a raw
 * field.
 */
const wholeSeconds = (seconds: unknown): number => Math.round(Math.max(0, Number(seconds) || 0))

/**
 * Rounds before it splits, so the seconds stay below 60: 59.6 becomes 60 and gives 1 minute 0
 * seconds, not 0 minutes 60.
 */
export function splitSeconds(seconds: unknown): { minutes: number, seconds: number } {
  const whole = wholeSeconds(seconds)
  return { minutes: Math.floor(whole / 60), seconds: whole % 60 }
}

/** Records count paragraphs without a measure word. */
export const formatReadSections = (sections?: number[] | null): string => sectionsLabel(sections).replace('个自然段', '自然段')

/**
 * Compared as text because an id may come as a number or a string: 7 and '7' are the same user.
 */
const isFaceToFace = ({ challenger_user_id, sharer_user_id }: PkInfo): boolean => String(challenger_user_id) === String(sharer_user_id)

/** A duel as its child sees it: on the child's own device, it was a parent who took it up. */
export function duelOf(duel: PkInfo) {
  const scores = [duel.challenger_score, duel.sharer_score].map(score => Math.trunc(score ?? 0))
  const outcomes = ['胜', '负']
  const isParent = isFaceToFace(duel)
  // Both lists must turn together. With scores 80 and 95 and status 2 on one device, own becomes
  // 95, theirs 80, and index 1 of the turned outcomes is 胜.
  if (isParent) [scores, outcomes].forEach(list => list.reverse())
  // Status 1 and 2 pick index 0 and 1; a missing status gives -1, which finds nothing and so
  // counts as a draw.
  return { own: scores[0], rival: isParent ? '家长' : '孩子', theirs: scores[1], outcome: outcomes[(duel.status ?? 0) - 1] ?? '平' }
}

export function describeRecord({ pk_info, total, read_sections }: ActionRecord, kind: RecordKind): string {
  if (pk_info) {
    const action = { read: '朗读', recite: '背诵' }[kind as string] ?? RecordTypeLetters[kind]
    return `${isFaceToFace(pk_info) ? '面对面' : '在线'}${action} PK`
  }
  if (kind === 'word_read') return `跟读${total ?? 0}个单词`
  if (kind === 'word_write') return `听写${total ?? 0}个单词`
  return kind === 'listen' ? '' : formatReadSections(read_sections)
}

export function formatRecordDuration({ pk_info, duration }: ActionRecord, kind: RecordKind): string {
  const isTimed = !pk_info && (kind === 'read' || kind === 'recite')
  // A missing or zero duration gives an empty text instead of a clock at zero.
  return isTimed && duration ? formatClock(wholeSeconds(duration)) : ''
}

/** How the likes call names the record's kind; empty for a record that can't be liked. */
export function likeSourceOf({ from, action }: ActionRecord): string {
  if (from === 'textbook' && (action === 'read' || action === 'recite')) return `textbook_${action}`
  return from === 'material' && action === 'read' ? 'material' : ''
}

interface Route { url: string, params: QueryValues }

const dictations: Record<string, string> = { online: 'dictationOnline', offline: 'dictationOffline' }

/** The page that tells about a record. Others see a pupil's word records on pages of their own. */
export function routeOfRecord(record: ActionRecord, isOwn: boolean): Route | null {
  const { action, from, group, record_id, chapter_id, level } = record
  // A duel without either id isn't lost here: it goes on and is routed by its action like any
  // other record.
  const pkId = record.pk_info?.pk_id || record.pk_info?.id
  if (pkId) return { url: '/pkgLiteracy/pages/challengeReport/index', params: { pkId } }

  const score = { scoreid: record_id, from: 'record' }
  if (action === 'read') {
    const reading = { ...score, chapter_id, level }
    if (from === 'textbook') return group === 'sync_unit' ? { url: '/pkgSyncRead/pages/score/index', params: score } : { url: '/pkgReading/pages/score/index', params: reading }
    // A reading from any other source falls through all the checks below and ends as null.
    if (from === 'material') return { url: `/pkgLiteracy/pages/${group === 'TongueTwister' ? 'scoreRkl' : 'score'}/index`, params: reading }
  }
  if (action === 'recite' && (from === 'textbook' || from === 'roda')) {
    return { url: '/pkgReading/pages/reciteScore/index', params: from === 'roda' ? { ...score, channel: 'roda' } : score }
  }
  if (action === 'listen') return { url: '/pkgReading/pages/newDetail/index', params: { id: chapter_id, group: group || 'textbook', book_id: record.book_id } }

  const words = { record_id, from: 'learningRecords' }
  if (action === 'word_read') return { url: `/pkgLiteracy/pages/wordReadScore${isOwn ? '' : 'Share'}/index`, params: words }
  // For a dictation with from 'online' this gives dictationOnline, hence dictationOnlineReport for
  // the owner and dictationOnlineShare for others. An unknown source gives null.
  const dictation = action === 'word_write' && dictations[from ?? '']
  return dictation ? { url: `/pkgLiteracy/pages/${dictation}${isOwn ? 'Report' : 'Share'}/index`, params: words } : null
}
