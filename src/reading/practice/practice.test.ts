/*
 * Runs whole practices through the `openPractice` helper and checks phases, messages, calls to the
 * server and navigation. A test usually starts a recording, lets the helper deliver a score or a
 * failure, and then looks at the state and at what the server has taken. Time is faked, so
 * countdowns, limits and slow answers pass when a test moves the clock. Several tests hide and
 * show the page in between, because an interrupted reading must neither be lost nor go on
 * unnoticed.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { storage } from '@/core/services'
import { COMPLETE_TASK } from '@/core/points/api'
import { database } from '@/platform/database'
import { ANSWER_CHALLENGE, HAND_IN_HOMEWORK, NOTE_MISTAKES, REVIEW_DAY_DONE, STORE_READING } from '@/study/outbox/paths'
import { Draft } from '@/study/drafts/draft'
import { RecordingLost } from '@/study/speech/copyRecording'
import { openPractice, poem, story } from './testing'

const QUIET = '请认真朗读哦~'

// Vitest hoists this call above the imports, so the factory has to load its replacement by a
// dynamic import.
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

beforeEach(async () => {
  vi.useFakeTimers()
  await database.remove('')
})

test('three sections become one record, and its report waits for the pupil', async () => {
  const { practice, start, read, server, navigate } = await openPractice({ article: story })
  await start()
  await read()
  practice.next()
  await read()
  practice.next()
  await read()
  // The first part goes out without a record. The server's answer, 1, then goes with the two that
  // follow, and `isend` marks the last.
  expect(server.taken(STORE_READING)).toMatchObject([
    { sentence_index: 0, record_id: '', isend: '' },
    { sentence_index: 1, record_id: 1, isend: '' },
    { sentence_index: 2, record_id: 1, isend: 1 },
  ])
  expect(navigate).not.toHaveBeenCalled()
  await practice.createReport()
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgReading/pages/score/index', params: expect.objectContaining({ assessment_done: 1, scoreid: 1, from: 'newRead', level: 1 }) })
  expect(practice.state.phase).toBe('ready')
})

test('a failed section leads back to the last result, and the record goes on', async () => {
  const { practice, state, start, read, breakOff, server, toast } = await openPractice({ article: story })
  await start()
  await read(50)
  practice.next()
  await breakOff()
  // These are the values of the first section: its score of 50 gives two stars, and its five
  // seconds are back, too.
  expect(state).toMatchObject({ phase: 'done', index: 0, stars: 2, time: 5 })
  expect(toast()).toBe('网络异常')
  practice.next()
  await read()
  // The attempt that broke off was never stored, so reading the section again doesn't count as a
  // retry.
  expect(server.taken(STORE_READING).at(-1)).toMatchObject({ sentence_index: 1, record_id: 1, retry: 0 })
})

test('the stars of a section don\'t wait until it is stored, the next one does', async () => {
  const { practice, state, start, read, pass, server, device } = await openPractice({ article: story })
  await start()
  server.isOnline = false
  await read(50)
  // The score is shown at once, while storing still hangs on the missing connection.
  expect([practice.readStatus, state.stars, state.phase]).toEqual(['readed', 2, 'storing'])
  await pass(1)
  expect([state.stars, state.phase]).toEqual([2, 'unsaved'])
  // This tap must not move on: the first section isn't stored yet, so the index stays 0. After the
  // wake-up has stored it, the same tap leads to section 1.
  practice.next()
  expect(state.index).toBe(0)
  server.isOnline = true
  device.wake()
  await pass(0)
  practice.next()
  await pass(0)
  expect([state.index, state.phase]).toEqual([1, 'recording'])
})

test('a page says what it waits for only when the line is slow, also to a pupil who was away for a moment', async () => {
  const { practice, state, start, read, pass, server } = await openPractice({ article: story })
  // The first request takes five seconds. The phase is `storing` at first, `saving` after one
  // second and `done` after five, and hiding the page in between doesn't disturb that.
  server.request.mockImplementationOnce(() => new Promise(resolve => setTimeout(() => resolve({ data: { record_id: 1, score: 85, duration: 9 } }), 5000)))
  await start()
  await read()
  const seen = [state.phase]
  practice.hide()
  await practice.show()
  await pass(1)
  seen.push(state.phase)
  await pass(4)
  expect([...seen, state.phase]).toEqual(['storing', 'saving', 'done'])
  expect(practice.readStatus).toBe('readed')
})

test('what the server refuses for good gives way to a new reading', async () => {
  const { state, start, read, server, toast } = await openPractice()
  // Unlike a lost connection, a refusal doesn't leave the part waiting as `unsaved`; the page
  // returns to its start with the server's words.
  server.refusals.set(STORE_READING, '记录与课文不符，请重新开始')
  await start()
  await read()
  expect([state.phase, toast()]).toEqual(['ready', '记录与课文不符，请重新开始'])
})

test('a text whose recording can\'t be copied, or is gone, is stored all the same', async () => {
  const { device, navigate, start, read, server } = await openPractice({ profile: { copiesSound: true } })
  // Copying is an extra step before storing. Its failure must cost the pupil neither the record
  // nor the report, hence one of each below.
  device.copySound.mockRejectedValueOnce(new RecordingLost('录音下载失败'))
  await start()
  await read()
  expect([server.taken(STORE_READING).length, navigate.mock.calls.length]).toEqual([1, 1])
})

// The columns are the months that pass before the page is opened again and whether the pupil gives
// the unscored part up.
test.each([
  ['a pupil who comes back after three months', 3, false],
  ['a pupil who would rather read anew what a call has ended', 0, true],
])('%s finds no recording without a score', async (_, months, givesUp) => {
  const { device, practice, start, pass, breakOff } = await openPractice({ article: story })
  await start()
  await pass(5)
  if (givesUp) practice.hide()
  else practice.finish()
  await pass(1)
  await practice.show()
  await breakOff('连接已断开', true)
  await breakOff('连接已断开', true)
  if (givesUp) practice.repeatUnscored()
  await pass(0)
  // Three rounds move the clock by 93 days in all and look through the draft after each step. The
  // pupil who gives up skips the loop.
  for (let month = 0; month < months; month++) {
    vi.setSystemTime(Date.now() + 31 * 24 * 60 * 60 * 1000)
    // What looks old for the first time may only have met a wrong clock.
    await new Draft('7/').pieces()
  }
  device.restart()
  // Passing the same device on makes this a return to what it has kept, not a first visit.
  const later = await openPractice({ article: story, device })
  expect([later.state.phase, device.repeat.mock.calls.length]).toEqual(['ready', 1])
})

test('whoever won\'t wait for the score of a part that a call has ended reads the same one again', async () => {
  const { practice, state, start, read, pass, breakOff } = await openPractice({ article: story })
  // Hiding the page ends the recording early, and after two broken connections the part still has
  // no score. Then the pupil gives up waiting.
  const repeatUnscored = async () => {
    await pass(5)
    practice.hide()
    await practice.show()
    await breakOff('连接已断开', true)
    await breakOff('连接已断开', true)
    practice.repeatUnscored()
    await pass(0)
  }
  await start()
  await repeatUnscored()
  // Without any earlier result the page goes back to its start. In the second round a section is
  // already done, so the same index is recorded again at once.
  expect(state.phase).toBe('ready')
  await start()
  await read()
  practice.next()
  await repeatUnscored()
  expect(state).toMatchObject({ phase: 'recording', index: 1 })
})

// The columns are the overall score, other fields of the assessment and the message expected. A
// good score alone isn't enough: 60 with an integrity of 4, or without a recording, is turned down
// as well.
test.each([
  ['silence', 0, { integrity: 100 }, QUIET],
  ['a fraction of the text', 60, { integrity: 4 }, '请认真朗读哦!'],
  ['a reading without sound', 60, { audioUrl: '' }, '未获取到录音，请重新朗读'],
])('%s is not stored', async (_, overall, payload, message) => {
  const { state, start, read, server, toast } = await openPractice()
  await start()
  await read(overall, payload)
  expect([server.taken(STORE_READING).length, state.phase, toast()]).toEqual([0, 'ready', message])
})

test('why a text got no score stands there until the next attempt', async () => {
  const { practice, state, start, pass, breakOff, toast } = await openPractice()
  await start()
  await pass(5)
  await breakOff('声音过小，请大声朗读 (23104)')
  expect([state.phase, toast()]).toEqual(['ready', '声音过小，请大声朗读 (23104)'])
  practice.hide()
  await practice.show()
  // The toast carries the code in brackets, the reason kept on the page doesn't. It outlasts
  // hiding and showing, and the next start clears it.
  expect(state.reason).toBe('声音过小，请大声朗读')
  await start()
  expect(state).toMatchObject({ phase: 'recording', reason: '' })
})

test('whoever stops after a second reads on', async () => {
  const { practice, state, start, pass, toast } = await openPractice()
  await start()
  await pass(1)
  // Reading aloud has a `minimumFinishSeconds` of 1, and exactly one second is still too fast. The
  // recording goes on, and at two seconds the same tap is accepted.
  practice.finish()
  expect([state.phase, toast()]).toEqual(['recording', '好像读得太快了呢，读完再点哦~'])
  await pass(1)
  practice.finish()
  expect(state.phase).toBe('assessing')
})

test('a recording ends by itself at its limit', async () => {
  const { state, start, pass } = await openPractice({ profile: { durationMs: 4000 } })
  await start()
  // Nobody calls `finish` here: the profile's 4000 ms run out and the assessment begins by itself.
  await pass(4)
  expect(state).toMatchObject({ phase: 'assessing', time: 4 })
})

test('a challenge with paragraphs begins by itself and is answered once', async () => {
  const query = { pkMode: '1', pk_sections: '3', targetRecordId: '9', pkRecordType: 'article-read' }
  const { practice, state, read, pass, server, navigate } = await openPractice({ article: story, query })
  expect([state.selected, practice.locked]).toEqual([[3], true])
  // No start is called: three and a half seconds after opening, the challenge is already being
  // recorded.
  await pass(0.5 + 3)
  expect(state.phase).toBe('recording')
  // The first attempt to open the report fails. `createReport` then has to navigate again with the
  // answer it already holds, so the server is asked just once.
  navigate.mockResolvedValueOnce({ status: 'failed', url: '' })
  await read()
  await practice.createReport()
  expect(server.taken(ANSWER_CHALLENGE)).toMatchObject([{ challenger_record_id: 1, sharer_record_id: '9', record_type: 'article-read' }])
  expect(navigate).toHaveBeenLastCalledWith('redirectTo', { url: '/pkgLiteracy/pages/challengeReport/index', params: { pkId: 31, isParent: 0 } })
})

test('a challenge that was answered without a report is answered again by the next tap', async () => {
  const { practice, state, start, read, server, navigate, toast } = await openPractice({ query: { pkMode: '1', targetRecordId: '9' } })
  // Kept so that the replacement can pass on everything but the first answer to the challenge.
  const answer = server.request.getMockImplementation()!
  let isEmpty = true
  server.request.mockImplementation(async (path, body) => {
    if (path !== ANSWER_CHALLENGE || !isEmpty) return answer(path, body)
    isEmpty = false
    return { data: {} }
  })
  await start()
  await read()
  // An answer without a `pk_id` can't open a report, so nothing navigates and the page stays at
  // `done`. The next tap asks again and gets 31.
  expect([state.phase, toast(), navigate.mock.calls.length]).toEqual(['done', '对决报告生成失败，请重试', 0])
  await practice.createReport()
  expect(navigate).toHaveBeenCalledExactlyOnceWith('redirectTo', expect.objectContaining({ params: { pkId: 31, isParent: 0 } }))
})

test('homework counts as handed in once the class has it', async () => {
  const track = vi.fn()
  const { practice, start, read, server } = await openPractice({ query: { homework_id: '5' }, track })
  await start()
  await read()
  // Set after the reading, since homework is handed in when the report is asked for. The first
  // attempt meets the refusal and tracks nothing, the second gets through and tracks the score of
  // 90.
  server.refusals.set(HAND_IN_HOMEWORK, '老师正在修改这份练习')
  await practice.createReport()
  expect(track).not.toHaveBeenCalled()
  await practice.createReport()
  expect(track.mock.calls).toMatchObject([['homework_cn_score', { study_score: 90 }]])
})

// The handed-over [3, 1, 8] becomes [1, 3]: it is sorted, and 8 is dropped because the story has
// three paragraphs. An empty list and nothing at all both select everything, but the latter falls
// back to level 1.
test.each([
  ['chosen paragraphs', { level: 3, read_sections: [3, 1, 8] }, [1, 3], 3],
  ['the whole text', { level: 2, read_sections: [] }, [1, 2, 3], 2],
  ['nothing', null, [1, 2, 3], 1],
])('a page that hands over %s is heeded once', async (_, handOver, selected, level) => {
  const { practice, state, kept } = await openPractice({ article: story, stored: { level_and_sections: handOver } })
  practice.hide()
  await practice.show()
  expect(state).toMatchObject({ selected, level })
  // The key must be gone after it was heeded, or a later visit would take the same choice over
  // again.
  expect(kept.get('level_and_sections') ?? null).toBeNull()
})

test('a level that was handed over ends with the report, and not before', async () => {
  const { practice, state, start, read } = await openPractice({ stored: { 'level_and_sections': { level: 3, read_sections: [] }, 'default-level': 2 } })
  const levels = [state.level]
  practice.reset()
  for (const isRead of [false, true]) {
    if (isRead) {
      await start()
      await read()
    }
    practice.hide()
    await practice.show()
    levels.push(state.level)
  }
  // The handed-over level 3 beats the stored default of 2. It survives a reset and a return
  // without a reading, and gives way to 2 once a text has been read.
  expect(levels).toEqual([3, 3, 2])
})

// All three addresses name homework as the entrance, but it takes a `homework_id` to earn the
// homework's task. For `extra` the table of points tasks has no entry.
test.each([
  ['a textbook\'s text', { group: 'textbook' }, [{ task_slug: 'yw_ai_reading_test' }]],
  ['another text', { group: 'extra' }, []],
  ['homework', { group: 'textbook', homework_id: '5' }, [{ task_slug: 'teach_yw_read' }]],
])('a card from homework opens %s: it earns what that is worth', async (_, query, earned) => {
  const { practice, start, read, server } = await openPractice({ query: { entrance: 'homework', ...query } })
  await start()
  await read()
  await practice.createReport()
  expect(server.taken(COMPLETE_TASK)).toMatchObject(earned)
})

test('reciting needs the paragraphs that are to be known by heart', async () => {
  const { practice, state, toast } = await openPractice({ mode: 'recite', article: story, stored: { 'default-level': 3 } })
  // The stored default level of 3 has no effect on reciting.
  expect(state.level).toBe(1)
  practice.select(2)
  await practice.start()
  expect(toast()).toBe('有必背段落未选择')
  // Without an argument `select` switches all paragraphs. One was missing, so the first call
  // completes the choice and the second empties it, which brings the other message.
  practice.select()
  practice.select()
  await practice.start()
  expect([toast(), state.phase]).toEqual(['请先选择段落', 'ready'])
})

test('homework may leave out paragraphs that are to be known by heart', async () => {
  // The teacher's choice leaves paragraphs 2 and 3 out. That would stop a recital of one's own,
  // but not homework.
  const { state, start } = await openPractice({ mode: 'recite', article: story, query: { homework_id: '5' }, teacherChoice: [1] })
  await start()
  expect(state.phase).toBe('recording')
})

test('a refused microphone leads back to the start', async () => {
  const { state, start, toast } = await openPractice({ permission: () => Promise.reject(new Error('拒绝授权')) })
  await start()
  expect([state.phase, toast()]).toEqual(['ready', '拒绝授权'])
})

test('whoever comes back to a recording that broke off learns why', async () => {
  const { practice, state, start, pass, breakOff, showToast, toast } = await openPractice()
  await start()
  await pass(5)
  practice.hide()
  await breakOff('录音已中断，请返回后重新录制')
  // No toast while the page is hidden, as nobody would see it. It follows on the first return and
  // isn't repeated on the second.
  expect([state.phase, showToast.mock.calls.length]).toEqual(['ready', 0])
  await practice.show()
  practice.hide()
  await practice.show()
  expect([toast(), showToast.mock.calls.length]).toEqual(['录音已中断，请返回后重新录制', 1])
})

test('the question for the microphone may hide the app, leaving the page may not go unnoticed', async () => {
  let grant = () => {}
  const { practice, state, pass } = await openPractice({ permission: () => new Promise<void>((resolve) => { grant = resolve }) })
  void practice.start()
  // The system's question can itself hide the app, so hiding before the grant and coming back
  // doesn't cancel the start. Hiding during the countdown does.
  practice.hide()
  await practice.show()
  grant()
  await pass(0)
  expect(state.phase).toBe('countdown')
  practice.hide()
  await practice.show()
  await pass(4)
  expect(state.phase).toBe('ready')

  // This time the page is still hidden when the microphone is granted, so no countdown may lead to
  // a recording.
  void practice.start()
  practice.hide()
  grant()
  await pass(4)
  expect(state.phase).toBe('ready')
})

test('the sound belongs to the stars beside it, also while they aren\'t stored', async () => {
  const { practice, state, start, read, pass, play, server } = await openPractice({ article: story })
  await start()
  await read(50, { audioUrl: 'https://first' })
  server.isOnline = false
  practice.next()
  await read(95, { audioUrl: 'https://second' })
  await pass(1)
  // The second part isn't stored, but its four stars are on show, so its own sound has to play and
  // not that of the stored first part.
  practice.play()
  expect([state.phase, state.stars, play.mock.lastCall![0]]).toEqual(['unsaved', 4, 'https://second'])
})

test('an earlier playback\'s end leaves the new one alone', async () => {
  const { practice, state, start, read, play } = await openPractice({ article: story })
  await start()
  await read()
  // The three taps play, stop and play again, which makes two playbacks. The end of the first
  // comes late and must not switch off the second.
  practice.play()
  practice.play()
  practice.play()
  play.mock.calls[0]![1]()
  expect(state.playing).toBe(true)
  play.mock.calls[1]![1]()
  expect(state.playing).toBe(false)
})

test('a link without a text is told once', async () => {
  const { practice, state, service, report } = await openPractice({ query: { id: 'x' } })
  // Showing the page tries the link a second time. The failure stays, but the report below is
  // still a single one.
  await practice.show()
  expect(state.failure).toBe('课文链接无效，请返回重新选择')
  expect(service.article).not.toHaveBeenCalled()
  expect(report).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ name: 'InvalidArticleLink' }), expect.objectContaining({ id_type: 'string', has_id: true, id: 'x' }))
})

test('a programme reads the whole text and counts the mean', async () => {
  const profile = { group: 'sync_unit', fullText: true, averageScore: true, reportPath: '/report', reportFrom: false as const, reportParams: () => ({ isRap: '1' }), isolatedPreferences: true }
  const { state, start, read, server, navigate } = await openPractice({ article: poem, profile, stored: { read_fontsize_type: 3 } })
  expect(state).toMatchObject({ group: 'sync_unit', font: 1 })
  await start()
  await read(20)
  // The stored score is the mean of three partial scores, 250 / 3 or about 83.3, and not the
  // overall 20 that was read.
  expect(server.taken(STORE_READING)).toMatchObject([{ scoreinfo: { SuggestedScore: 250 / 3 } }])
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/report', params: expect.objectContaining({ assessment_done: 1, from: null, isRap: '1' }) })
})

// The review plan hears through its own call and so expects no errand. The final review adds the
// mark of 80 that a recital must reach.
test.each([
  ['read', { vacation_plan: 'textbook-read:3' }, { task: 'textbook-read:3', opened: ['poem-read:4:11'], score: 90 }],
  ['recite', { channel: 'roda', day: '2', book_id: '6' }, undefined],
  ['recite', { vacation_plan: 'textbook-recite:3', from_plan: 'final_review' }, { task: 'textbook-recite:3', opened: [], score: 90, mark: 80 }],
] as const)('plans hear of a finished practice: %s %j', async (mode, query, told) => {
  const { start, read, server, device } = await openPractice({ mode, query, planTask: mode === 'read' ? 'poem-read' : undefined })
  storage.setCache('vacation_plan', 'poem-read:4:11', 1000)
  await start()
  // Removed while the recording runs: the errand was fixed when the part began, so the first row
  // still names the opened task.
  storage.remove('vacation_plan')
  await read()
  expect(device.arrived.mock.calls).toEqual(told ? [[told, expect.objectContaining({ record_id: 1 }), expect.objectContaining({ userid: 7 })]] : [])
  expect(server.taken(REVIEW_DAY_DONE)).toHaveLength('channel' in query ? 1 : 0)
})

test.each([
  ['for oneself, once', {}, [{ error_type: 1, record_id: 1 }]],
  ['not for a class', { homework_id: '5' }, []],
  ['not against a rival, as a parent may be reading', { pkMode: '1', targetRecordId: '9' }, []],
])('the mistake book hears of a text that was read %s', async (_, query, told) => {
  const { practice, start, read, server } = await openPractice({ query })
  await start()
  await read()
  // Reads the finished text once more. The first row still expects a single entry, so a repetition
  // isn't noted again.
  practice.next(true)
  await read()
  expect(server.taken(NOTE_MISTAKES)).toMatchObject(told)
})
