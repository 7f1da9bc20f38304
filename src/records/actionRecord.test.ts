/*
 * Checks in tables how a stored record is put into words, timed, told as a duel and linked to a
 * page. Each row overrides a few fields of a minimal record, so the row shows what decides the
 * result. All the functions are called directly, without mocks.
 */
import { expect, test } from 'vitest'
import { describeRecord, duelOf, formatRecordDuration, routeOfRecord } from './actionRecord'
import type { ActionRecord, RecordKind } from './answers'

const record = (more: Partial<ActionRecord>): ActionRecord => ({ id: 1, record_id: 2, like_count: 0, ...more })

// Ten paragraphs are cut after eight and counted in full, and 65.4 seconds become 01:05. A
// duration of 0 gives no text. The ids 7 and '7' count as the same user, which makes the duel face
// to face.
test.each<[RecordKind, Partial<ActionRecord>, text: string, duration: string]>([
  ['read', { read_sections: [1, 2, 3, 4, 5, 6, 7, 8, 9, 10], duration: 65.4 }, '第1,2,3,4,5,6,7,8...共10自然段', '01:05'],
  ['recite', { duration: 0 }, '全文', ''],
  ['word_write', { total: 8, duration: 30 }, '听写8个单词', ''],
  ['listen', { duration: 30 }, '', ''],
  ['read', { duration: 30, pk_info: { challenger_user_id: 7, sharer_user_id: '7' } }, '面对面朗读 PK', ''],
  ['recite', { pk_info: { challenger_user_id: 7, sharer_user_id: 8 } }, '在线背诵 PK', ''],
])('a %s record %j says "%s"', (kind, more, text, duration) => {
  expect([describeRecord(record(more), kind), formatRecordDuration(record(more), kind)]).toEqual([text, duration])
})

test.each([
  ['a parent on its device', 7, { own: 95, rival: '家长', theirs: 40, outcome: '胜' }],
  ['a friend', 8, { own: 40, rival: '孩子', theirs: 95, outcome: '负' }],
])('a duel with %s is told from the child\'s side', (_, sharer_user_id, told) => {
  // 95.6 is cut to 95, not rounded to 96. With equal ids the child has the sharer's score, 95
  // against 40; with sharer 8 it has the challenger's 40.
  expect(duelOf({ challenger_user_id: 7, sharer_user_id, challenger_score: 40, sharer_score: 95.6, status: 2 })).toEqual(told)
})

// A duel decides before `from`, and a matching `group` before the usual page of its source.
// Records that aren't the viewer's own open the share pages, and an unknown source has no route.
test.each<[Partial<ActionRecord>, isOwn: boolean, url: string | undefined]>([
  [{ action: 'read', from: 'textbook', pk_info: { id: 5 } }, true, '/pkgLiteracy/pages/challengeReport/index'],
  [{ action: 'read', from: 'textbook', group: 'sync_unit' }, true, '/pkgSyncRead/pages/score/index'],
  [{ action: 'read', from: 'textbook' }, true, '/pkgReading/pages/score/index'],
  [{ action: 'read', from: 'material', group: 'TongueTwister' }, true, '/pkgLiteracy/pages/scoreRkl/index'],
  [{ action: 'read', from: 'material' }, true, '/pkgLiteracy/pages/score/index'],
  [{ action: 'recite', from: 'roda' }, true, '/pkgReading/pages/reciteScore/index'],
  [{ action: 'word_read' }, false, '/pkgLiteracy/pages/wordReadScoreShare/index'],
  [{ action: 'word_write', from: 'online' }, true, '/pkgLiteracy/pages/dictationOnlineReport/index'],
  [{ action: 'word_write', from: 'offline' }, false, '/pkgLiteracy/pages/dictationOfflineShare/index'],
  [{ action: 'read', from: 'elsewhere' }, true, undefined],
])('%j (own: %s) opens %s', (more, isOwn, url) => {
  expect(routeOfRecord(record(more), isOwn)?.url).toBe(url)
})
