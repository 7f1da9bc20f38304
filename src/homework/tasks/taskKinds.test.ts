/*
 * Checks which page a tap on a homework task opens, as a table over kind, completion and deadline.
 * Each row changes a few fields of one open reading task and names the expected address, "expired"
 * or null.
 */
import { expect, test } from 'vitest'
import { homeworkPracticeRoute, type PracticeTask } from './taskKinds'

const task: PracticeTask = { id: 8, behavior: 'read', group: '', chapterId: 5, submitScore: 80, isEnded: false, isDone: false, recordId: '', homeworkRecordId: 0 }
/**
 * The record id is what leads to a report. Done without it, a task opens its practice page again.
 */
const done = { isDone: true, recordId: 31, homeworkRecordId: 40 }

// "custom-song" is unknown but contains "custom", so it is practised like custom-read; "dance"
// matches nothing and gives null.
test.each<[string, Partial<PracticeTask>, string | null, object?]>([
  ['a text', {}, '/pkgReading/pages/newRead/index', { id: 5, group: 'textbook', homework_id: 8, memberid: 7, submit_score: 80, entrance: 'homework' }],
  ['a done text', done, '/pkgReading/pages/score/index', { scoreid: 31, homework_id: 8, memberid: 7, entrance: 'homework' }],
  ['a done text after its deadline', { ...done, isEnded: true }, 'expired'],
  ['a teacher\'s text after its deadline', { behavior: 'custom-recite', isEnded: true }, 'expired'],
  ['a teacher\'s done text after its deadline', { ...done, behavior: 'custom-recite', isEnded: true }, '/pkgHomework/pages/customReciteScore/index', { record_id: 31 }],
  ['a kind of teacher\'s text that came later', { behavior: 'custom-song' }, '/pkgHomework/pages/customRead/index', { homework_id: 8, memberid: 7, submit_score: 80 }],
  ['a done free task', { ...done, behavior: 'yw-custom' }, null],
  ['a done paper dictation', { ...done, behavior: 'yw-word-paper' }, null],
  ['a done game', { ...done, behavior: 'new-word-xxl' }, '/pkgHomework/pages/wordXxlHomeworkScore/index', { record_id: 31, hw_record_id: 40 }],
  ['a done task without its record', { behavior: 'yw-game-mole', isDone: true }, '/pkgGame/pages/whackMole/index'],
  ['an unknown kind', { behavior: 'dance' }, null],
])('%s opens its page', (_, fields, url, params) => {
  const route = homeworkPracticeRoute({ ...task, ...fields }, 7)
  // Brings the three kinds of result down to one value: the text itself, the route's url or null.
  expect(typeof route === 'string' ? route : route?.url ?? null).toBe(url)
  // Rows without params check the address alone.
  if (params) expect(route).toEqual({ url, params })
})
