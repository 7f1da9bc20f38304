import { expect, test } from 'vitest'
import type { AssessmentResult } from '../speech/result'
import { buildReadRecord, type ReadingRecordContext } from './readRecord'

const result = { tmp_audio_url: 'https://service/1.mp3', SuggestedScore: 90, Words: [{ Word: 'a1', SuggestedScore: 90 }] } as AssessmentResult
const section = (refText: string) => ({ refText, refMap: { a1: 'ā' }, s_arr: [refText], s_text_py: [] })

const context = (more: Partial<ReadingRecordContext> = {}): ReadingRecordContext => ({
  article: { id: 11, title: '静夜思', full_text: [] },
  user: { userid: 7 }, group: 'textbook', recordId: 0, retry: 0, index: 0, sections: [section('一'), section('二'), section('三')],
  selected: [1, 2, 4], paragraphCount: 4, level: 2, duration: 30, memberId: '', audioPath: 'read/soe/extra/7/11/1.mp3', ...more,
})

test('the sections of some paragraphs go into one record', () => {
  const [first, last] = [context(), context({ index: 2, recordId: 5 })].map(each => buildReadRecord(each, result))
  expect(first).toMatchObject({ record_id: '', isend: '', is_section: 1, is_fulltext: 0, read_sections: [1, 2, 4], reftext: ['一'], audio_url: 'https://service/1.mp3', memberid: null })
  expect(last).toMatchObject({ record_id: 5, isend: 1, sentence_index: 2, reftext: ['三'] })
  expect(last).not.toHaveProperty('read_sections')
})

test('a whole text in one section names the place of its recording', () => {
  const record = buildReadRecord(context({ sections: [section('一')], selected: [1, 2, 3, 4], group: 'extra' }), result)
  expect(record).toEqual({
    type: 'read', userid: 7, record_id: '', retry: 0, sentence_index: 0,
    scoreinfo: { tmp_audio_url: 'https://service/1.mp3', SuggestedScore: 90, assessment_mode: 'chapter', assessment_ref_text: '一' },
    wordscore: [{ Word: 'ā', SuggestedScore: 90 }],
    chapter_name: '静夜思', group: 'extra', chapter_id: 11, audio_url: 'read/soe/extra/7/11/1.mp3',
    isend: 1, is_section: 0, is_fulltext: 1, level: 2, duration: 30, memberid: null,
  })
})
