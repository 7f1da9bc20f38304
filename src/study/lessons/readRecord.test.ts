/*
 * Checks the stored body of a reading in its two steps: buildReadRecord makes it before the
 * recording, and addScores then fills in the record's id, the sound, the duration and the scores.
 * The default context is a partial reading in three sections, which each test changes where it
 * needs to.
 */
import { expect, test } from 'vitest'
import { addScores, type Part } from '../readings/paper'
import type { AssessmentResult } from '../speech/result'
import { buildReadRecord, type ReadingRecordContext } from './readRecord'

const result = { tmp_audio_url: 'https://service/1.mp3', SuggestedScore: 90, Words: [{ Word: 'a1', SuggestedScore: 90 }] } as AssessmentResult
const section = (refText: string) => ({ refText, refMap: { a1: 'ā' }, s_arr: [refText], s_text_py: [] })

/**
 * Three of four paragraphs are chosen, so the reading is partial. The empty memberId must be
 * stored as null.
 */
const context = (more: Partial<ReadingRecordContext> = {}): ReadingRecordContext => ({
  article: { id: 11, title: '静夜思', full_text: [] },
  user: { userid: 7 }, group: 'textbook', retry: 0, index: 0, sections: [section('一'), section('二'), section('三')],
  selected: [1, 2, 4], paragraphCount: 4, level: 2, memberId: '', ...more,
})

const store = (context: ReadingRecordContext, recordId?: number) =>
  addScores({ store: { path: '', body: { ...buildReadRecord(context) } }, words: { a1: 'ā' }, audioPath: 'read/soe/extra/7/11/1.mp3', seconds: 30, result } as unknown as Part, recordId)

test('the sections of some paragraphs go into one record', () => {
  // The first section has no record yet; the last one joins record 5, closes it and no longer
  // repeats the chosen paragraphs.
  const [first, last] = [store(context()), store(context({ index: 2 }), 5)]
  expect(first).toMatchObject({ record_id: '', isend: '', is_section: 1, is_fulltext: 0, read_sections: [1, 2, 4], reftext: ['一'], audio_url: 'https://service/1.mp3', memberid: null })
  expect(last).toMatchObject({ record_id: 5, isend: 1, sentence_index: 2, reftext: ['三'] })
  expect(last).not.toHaveProperty('read_sections')
})

test('a whole text in one section names the place of its recording', () => {
  const record = store(context({ sections: [section('一')], selected: [1, 2, 3, 4], group: 'extra' }))
  // Compared as a whole, so a stray "reftext" or "read_sections" would fail: with four of four
  // paragraphs chosen, neither belongs in the body.
  expect(record).toEqual({
    type: 'read', userid: 7, record_id: '', retry: 0, sentence_index: 0,
    scoreinfo: { tmp_audio_url: 'https://service/1.mp3', SuggestedScore: 90, assessment_mode: 'chapter', assessment_ref_text: '一' },
    wordscore: [{ Word: 'ā', SuggestedScore: 90 }],
    chapter_name: '静夜思', group: 'extra', chapter_id: 11, audio_url: 'read/soe/extra/7/11/1.mp3',
    isend: 1, is_section: 0, is_fulltext: 1, level: 2, duration: 30, memberid: null,
  })
})
