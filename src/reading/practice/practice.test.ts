import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import { database } from '@/platform/database'
import { RecordingLost } from '@/study/speech/copyRecording'
import { Draft } from '@/study/drafts/draft'
import { freshAssessmentMarker } from './finishing'
import { openPractice, poem, story } from './testing'

const QUIET = '请认真朗读哦~'
const homework = { homework_id: '5', memberid: '70', submit_score: '80' }

const claims = vi.hoisted(() => new Set<string>())
vi.mock('@/platform/claim', () => ({ claim: async (name: string) => claims.has(name) ? undefined : claims.add(name) && (() => claims.delete(name)) }))
vi.mock('@/platform/database', async () => (await import('@/study/drafts/testing')).databaseInMemory())

beforeEach(async () => {
  vi.useFakeTimers()
  claims.clear()
  await database.remove('')
})

test('three sections become one record, and its report waits for the pupil', async () => {
  const { practice, start, read, service, navigate } = await openPractice({ article: story })
  await start()
  await read()
  await practice.next()
  await read()
  await practice.next()
  await read()
  expect(service.store.mock.calls.map(([body]) => body)).toMatchObject([
    { sentence_index: 0, record_id: '', isend: '' },
    { sentence_index: 1, record_id: 1, isend: '' },
    { sentence_index: 2, record_id: 1, isend: 1 },
  ])
  expect(navigate).not.toHaveBeenCalled()
  await practice.createReport()
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgReading/pages/score/index', params: expect.objectContaining({ assessment_done: 1, scoreid: 1, from: 'newRead', level: 1 }) })
  expect([freshAssessmentMarker.take(7, 1), freshAssessmentMarker.take(7, 1)]).toEqual([true, false])
  expect(practice.state.phase).toBe('ready')
})

test('a failed section leads back to the last result, and the record goes on', async () => {
  const { practice, state, start, read, breakOff, service, toast } = await openPractice({ article: story })
  await start()
  await read(50)
  await practice.next()
  await breakOff()
  expect(state).toMatchObject({ phase: 'done', index: 0, stars: 2, time: 5, recordId: 1 })
  expect(toast()).toBe('网络异常')
  await practice.next()
  await read()
  expect(service.store.mock.lastCall![0]).toMatchObject({ sentence_index: 1, record_id: 1, retry: 0 })
})

test('a score that can\'t be stored yet waits, and its report opens once it could', async () => {
  const { practice, state, start, read, pass, service, navigate } = await openPractice()
  let arrive = () => {}
  const retry = vi.fn(() => arrive())
  service.store.mockImplementationOnce((_, delivery) => new Promise((resolve) => {
    arrive = () => resolve({ record_id: 1, score: 85, duration: 9 })
    delivery!.page!.held(retry)
  }))
  await start()
  await read()
  expect(state.phase).toBe('unsaved')
  practice.resume()
  await pass(0)
  expect([state.phase, retry.mock.calls.length, navigate.mock.calls.length]).toEqual(['ready', 1, 1])
})

test('the stars of a section don\'t wait until it is stored, the next one does', async () => {
  const { practice, state, start, read, pass, service } = await openPractice({ article: story })
  let arrive = () => {}
  service.store.mockImplementationOnce(() => new Promise((resolve) => {
    arrive = () => resolve({ record_id: 1, score: 85, duration: 9 })
  }))
  await start()
  await read(50)
  expect([practice.readStatus, state.stars, state.phase]).toEqual(['readed', 2, 'storing'])
  await pass(1)
  expect([state.stars, state.phase]).toEqual([2, 'saving'])
  await practice.next()
  expect(state.index).toBe(0)
  arrive()
  await pass(0)
  await practice.next()
  expect([state.index, state.phase]).toEqual([1, 'recording'])
})

test('what the server refuses for good gives way to a new reading', async () => {
  const { state, start, read, service, toast } = await openPractice()
  service.store.mockRejectedValueOnce(new ApiError('记录与课文不符，请重新开始', 400))
  await start()
  await read()
  expect([state.phase, toast()]).toEqual(['ready', '记录与课文不符，请重新开始'])
})

test('a recording that can\'t be copied on a weak line is stored all the same; one that is gone gives way to a new reading', async () => {
  const persist = vi.fn().mockRejectedValueOnce({ errMsg: 'downloadFile:fail' }).mockRejectedValueOnce(new RecordingLost('录音下载失败'))
  const { state, start, read, service, toast } = await openPractice({ persist })
  await start()
  await read()
  expect(service.store).toHaveBeenCalledOnce()
  await start()
  await read()
  expect([service.store.mock.calls.length, state.phase, toast()]).toEqual([1, 'ready', '录音下载失败'])
})

test('a recording outlives the connection, and the end of the session', async () => {
  const { practice, state, start, pass, breakOff, answer, repeat, service, user } = await openPractice()
  await start()
  await pass(5)
  practice.finish()
  await breakOff('连接已断开', true)
  expect([state.phase, repeat.mock.calls.length]).toEqual(['assessing', 1])
  await breakOff('连接已断开', true)
  expect(state.phase).toBe('unscored')

  user.current = null
  practice.identityChanged()
  practice.hide()
  user.current = { userid: 7 }
  await practice.show()
  expect([state.phase, repeat.mock.calls.length]).toEqual(['assessing', 2])
  await answer(90)
  expect(service.store).toHaveBeenCalledOnce()
})

test.each([
  { what: 'what was read to its end', finishes: true, next: 7, stored: 1 },
  { what: 'what was broken off', finishes: false, next: 7, stored: 0 },
  { what: 'what another pupil read', finishes: true, next: 8, stored: 0 },
])('after its page is gone, $what is stored $stored times', async ({ finishes, next, stored }) => {
  const { practice, start, pass, breakOff, answer, repeat, service, navigate, user } = await openPractice()
  await start()
  await pass(5)
  if (finishes) practice.finish()
  user.current = null
  practice.identityChanged()
  practice.hide()
  practice.dispose()
  await breakOff('请登录后重新操作', true)
  await breakOff('请登录后重新操作', true)
  repeat.mockClear()
  await pass(30)
  expect(repeat).not.toHaveBeenCalled()
  user.current = { userid: next }
  await pass(4)
  expect(repeat).toHaveBeenCalledTimes(stored)
  await answer(90)
  expect(service.store).toHaveBeenCalledTimes(stored)
  expect(navigate).not.toHaveBeenCalled()
})

/** The second section of a story has been read, and the network is gone. */
async function readWithoutNetwork() {
  const page = await openPractice({ article: story })
  await page.start()
  await page.read()
  await page.practice.next()
  await page.pass(5)
  page.practice.finish()
  await page.breakOff('连接已断开', true)
  await page.breakOff('连接已断开', true)
  return page
}

test('a recording without a score outlives its window, and counts once', async () => {
  await readWithoutNetwork()
  claims.clear()

  const later = await openPractice({ article: story })
  await later.pass(0)
  expect([later.state.phase, later.state.index, later.repeat.mock.calls.length]).toEqual(['assessing', 1, 1])
  await later.breakOff('连接已断开', true)
  await later.breakOff('连接已断开', true)
  expect([later.state.phase, later.state.time]).toEqual(['unscored', 5])
  later.practice.resume()
  await later.answer(90)
  expect(later.service.store.mock.calls.map(([body]) => body)).toMatchObject([{ sentence_index: 1, record_id: 1, duration: 5 }])
  await later.practice.next()
  await later.read()
  expect(later.service.store.mock.lastCall![0]).toMatchObject({ sentence_index: 2, record_id: 1, isend: 1 })

  claims.clear()
  const last = await openPractice({ article: story })
  await last.pass(0)
  expect(last.state.phase).toBe('ready')
})

test('whoever closes the app while a slow line still brings the score finds the recording again', async () => {
  const { practice, start, pass } = await openPractice()
  await start()
  await pass(5)
  practice.finish()
  await pass(0)
  claims.clear()
  const later = await openPractice()
  await later.pass(0)
  expect([later.state.phase, later.repeat.mock.calls.length]).toEqual(['assessing', 1])
})

test('a recording without a score gets it also after the pupil has left', async () => {
  const { practice, pass, repeat, answer, service } = await readWithoutNetwork()
  practice.hide()
  practice.dispose()
  repeat.mockClear()
  await pass(3)
  expect(repeat).toHaveBeenCalledOnce()
  await answer(90)
  expect(service.store.mock.lastCall![0]).toMatchObject({ sentence_index: 1, record_id: 1, duration: 5 })
})

test.each([
  { who: 'another pupil', setting: { user: () => ({ userid: 8 }) } },
  { who: 'another homework', setting: { query: homework } },
  { who: 'a text that was changed', setting: { article: poem } },
  { who: 'a window beside the first one', setting: {}, isOpen: true },
  { who: 'a pupil who would rather read anew', setting: {}, givesUp: true },
  { who: 'a pupil who comes back after two weeks', setting: {}, weeks: 2 },
])('$who finds no recording without a score', async ({ setting, isOpen, givesUp, weeks = 0 }) => {
  const { practice, pass } = await readWithoutNetwork()
  if (givesUp) practice.giveUp()
  await pass(0)
  if (!isOpen) claims.clear()
  for (let week = 0; week < weeks; week++) {
    vi.setSystemTime(Date.now() + 7 * 24 * 60 * 60 * 1000)
    // What looks old for the first time may only have met a wrong clock.
    await new Draft('7/other/').pieces()
  }
  const later = await openPractice({ article: story, ...setting })
  await later.pass(0)
  expect([later.state.phase, later.repeat.mock.calls.length]).toEqual(['ready', 0])
})

test('whoever won\'t wait for the score reads again', async () => {
  const { practice, state, start, pass, breakOff } = await openPractice()
  await start()
  await pass(5)
  practice.finish()
  await breakOff('连接已断开', true)
  await breakOff('连接已断开', true)
  practice.giveUp()
  expect(state.phase).toBe('ready')
  await practice.start()
  expect(state.phase).toBe('countdown')
})

test('a repeat that fails leaves the record complete', async () => {
  const { practice, start, read, breakOff, navigate } = await openPractice({ profile: { manualReport: true } })
  await start()
  await read()
  await practice.next(true)
  await breakOff()
  await practice.createReport()
  expect(navigate.mock.lastCall).toMatchObject(['navigateTo', { params: { assessment_done: 1 } }])
})

test.each([
  ['silence', 0, { integrity: 100 }, QUIET],
  ['a fraction of the text', 60, { integrity: 4 }, '请认真朗读哦!'],
  ['a reading without sound', 60, { audioUrl: '' }, '未获取到录音，请重新朗读'],
])('%s is not stored', async (_, overall, payload, message) => {
  const { state, start, read, service, toast } = await openPractice()
  await start()
  await read(overall, payload)
  expect([service.store.mock.calls.length, state.phase, toast()]).toEqual([0, 'ready', message])
})

test('whoever stops after a second reads on', async () => {
  const { practice, state, start, pass, toast } = await openPractice()
  await start()
  await pass(1)
  practice.finish()
  expect([state.phase, toast()]).toEqual(['recording', '好像读得太快了呢，读完再点哦~'])
  await pass(1)
  practice.finish()
  expect(state.phase).toBe('assessing')
})

test('a recording ends by itself at its limit', async () => {
  const { state, start, pass } = await openPractice({ profile: { durationMs: 4000 } })
  await start()
  await pass(4)
  expect(state).toMatchObject({ phase: 'assessing', time: 4 })
})

test('one section opens its report by itself, but not over another page', async () => {
  const reading = await openPractice()
  await reading.start()
  await reading.read()
  expect(reading.navigate).toHaveBeenCalledOnce()

  const left = await openPractice()
  await left.start()
  await left.pass(5)
  left.practice.hide()
  await left.read()
  expect(left.service.store).toHaveBeenCalledOnce()
  expect(left.navigate).not.toHaveBeenCalled()
  expect(left.state.phase).toBe('done')
})

test('a text whose recording broke off is kept, but opens no report by itself and names no mistakes', async () => {
  freshAssessmentMarker.take(7, 1)
  const { practice, state, start, pass, answer, navigate } = await openPractice()
  await start()
  await pass(5)
  practice.hide()
  await practice.show()
  await answer(40)
  expect([state.phase, state.cutOff, navigate.mock.calls.length]).toEqual(['done', [0], 0])
  await practice.createReport()
  expect([navigate.mock.calls.length, freshAssessmentMarker.take(7, 1)]).toEqual([1, false])
})

test('homework below the pass mark is not handed in, above it once', async () => {
  const { practice, state, start, read, service, navigate, submitHomework } = await openPractice({ query: homework })
  service.store.mockResolvedValueOnce({ record_id: 1, score: 75, duration: 5 })
  await start()
  await read()
  expect(state.modal).toBe('score')
  await practice.createReport()
  expect(submitHomework).not.toHaveBeenCalled()

  practice.reset()
  await start()
  await read()
  navigate.mockResolvedValueOnce({ status: 'failed', url: '' })
  await practice.createReport()
  await practice.createReport()
  expect(submitHomework).toHaveBeenCalledExactlyOnceWith({ homework_id: '5', record_id: 1, score: 85, memberid: '70', sections: [], level: 1, duration: 9 }, expect.anything(), [])
  expect(navigate.mock.lastCall).toMatchObject(['redirectTo', { params: { homework_id: '5', memberid: '70' } }])
})

test('homework that can\'t be handed in yet waits, and goes on to its report', async () => {
  const { practice, state, start, read, pass, navigate, submitHomework } = await openPractice({ query: homework })
  submitHomework.mockImplementationOnce((_, { held }) => new Promise(resolve => held(() => resolve(undefined))))
  await start()
  await read()
  void practice.createReport()
  await pass(0)
  expect(state.phase).toBe('unsaved')
  practice.resume()
  await pass(0)
  expect([state.phase, navigate.mock.calls.length]).toEqual(['ready', 1])
})

test('a slow line doesn\'t hide that homework is being handed in', async () => {
  const { practice, state, start, read, pass, submitHomework } = await openPractice({ query: homework })
  submitHomework.mockImplementationOnce(() => new Promise(resolve => setTimeout(resolve, 5000)))
  await start()
  await read()
  void practice.createReport()
  expect(state.phase).toBe('storing')
  await pass(1)
  expect(state.phase).toBe('saving')
  await pass(4)
  expect(state.phase).toBe('ready')
})

test('a challenge with paragraphs begins by itself and is answered once', async () => {
  const query = { pkMode: '1', pk_sections: '3', targetRecordId: '9', pkRecordType: 'article-read' }
  const { practice, state, read, pass, service, navigate } = await openPractice({ article: story, query })
  expect([state.selected, practice.locked]).toEqual([[3], true])
  await pass(0.5 + 3)
  expect(state.phase).toBe('recording')
  navigate.mockResolvedValueOnce({ status: 'failed', url: '' })
  await read()
  await practice.createReport()
  expect(service.pk).toHaveBeenCalledExactlyOnceWith({ challenger_record_id: 1, sharer_record_id: '9', record_type: 'article-read' }, expect.anything())
  expect(navigate).toHaveBeenLastCalledWith('redirectTo', { url: '/pkgLiteracy/pages/challengeReport/index', params: { pkId: 31, isParent: 0 } })
})

test.each([
  ['chosen paragraphs', { level: 3, read_sections: [3, 1, 8] }, [1, 3], 3],
  ['the whole text', { level: 2, read_sections: [] }, [1, 2, 3], 2],
  ['nothing', null, [1, 2, 3], 1],
])('a page that hands over %s is heeded once', async (_, handOver, selected, level) => {
  const { practice, state, kept } = await openPractice({ article: story, stored: { level_and_sections: handOver } })
  practice.hide()
  await practice.show()
  expect(state).toMatchObject({ selected, level })
  expect(kept.get('level_and_sections') ?? null).toBeNull()
})

test('reciting needs the paragraphs that are to be known by heart', async () => {
  const { practice, state, toast } = await openPractice({ mode: 'recite', article: story, stored: { 'default-level': 3 } })
  expect(state.level).toBe(1)
  practice.select(2)
  await practice.start()
  expect(toast()).toBe('有必背段落未选择')
  practice.select()
  practice.select()
  await practice.start()
  expect([toast(), state.phase]).toEqual(['请先选择段落', 'ready'])
})

test('homework may leave out paragraphs that are to be known by heart', async () => {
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
  practice.hide()
  await practice.show()
  grant()
  await pass(0)
  expect(state.phase).toBe('countdown')
  practice.hide()
  await practice.show()
  await pass(4)
  expect(state.phase).toBe('ready')

  void practice.start()
  practice.hide()
  grant()
  await pass(4)
  expect(state.phase).toBe('ready')
})

test('another pupil begins anew, and the first one\'s answer comes too late', async () => {
  const { practice, state, start, read, service, user, navigate } = await openPractice({ query: homework })
  practice.level(3)
  await start()
  let answer = (_: { record_id: number, score: number, duration: number }) => {}
  service.store.mockReturnValueOnce(new Promise((resolve) => { answer = resolve }))
  await read()
  user.current = { userid: 8 }
  practice.identityChanged()
  answer({ record_id: 4, score: 90, duration: 5 })
  await practice.show()
  expect(state).toMatchObject({ phase: 'ready', recordId: 0, level: 1, modal: '' })
  expect(service.article).toHaveBeenCalledTimes(2)
  expect(navigate).not.toHaveBeenCalled()
})

test('a finished text earns its points also for a pupil who leaves before its report', async () => {
  const earned = (record_id?: number) => [expect.objectContaining({ body: expect.objectContaining({ task_slug: 'yw_ai_reading_test', ...record_id && { record_id } }) })]
  const { practice, start, read, service, leave } = await openPractice({ article: story, query: { entrance: 'textbook' } })
  await start()
  for (const _ of [1, 2, 3]) {
    await read()
    await practice.next()
  }
  // Whoever leaves while the last section is on its way needs the outbox.
  expect(service.store.mock.calls.map(([, delivery]) => delivery!.handIns)).toEqual([undefined, undefined, earned()])
  practice.dispose()
  expect(leave.mock.calls).toEqual([earned(1)])
})

test('an earlier playback\'s end leaves the new one alone', async () => {
  const { practice, state, start, read, play } = await openPractice({ article: story })
  await start()
  await read()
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
  await practice.show()
  expect(state.failure).toBe('课文链接无效，请返回重新选择')
  expect(service.article).not.toHaveBeenCalled()
  expect(report).toHaveBeenCalledExactlyOnceWith(expect.objectContaining({ name: 'InvalidArticleLink' }), expect.objectContaining({ id_type: 'string', has_id: true, id: 'x' }))
})

test('a programme reads the whole text and counts the mean', async () => {
  const profile = { group: 'sync_unit', fullText: true, averageScore: true, reportPath: '/report', reportFrom: false as const, reportParams: () => ({ isRap: '1' }), finalSectionCompletesRecord: true, isolatedPreferences: true }
  const recordParams = vi.fn(() => ({}))
  const { state, start, read, navigate } = await openPractice({ article: poem, profile, recordParams, stored: { read_fontsize_type: 3 } })
  expect(state).toMatchObject({ group: 'sync_unit', font: 1 })
  await start()
  await read(20)
  expect(recordParams).toHaveBeenCalledWith(expect.anything(), expect.objectContaining({ SuggestedScore: 250 / 3 }))
  expect(navigate).toHaveBeenCalledWith('navigateTo', { url: '/report', params: expect.objectContaining({ assessment_done: 1, from: null, isRap: '1' }) })
})

test.each([
  ['read', { vacation_plan: 'textbook-read:3' }, 90, { task: 'textbook-read:3', left: ['poem-read', 11], score: 90 }],
  ['recite', { channel: 'roda', day: '2', book_id: '6' }, 90, undefined],
  ['recite', { vacation_plan: 'textbook-recite:3', from_plan: 'final_review' }, 79, undefined],
  ['recite', { vacation_plan: 'textbook-recite:3', from_plan: 'final_review' }, 80, { task: 'textbook-recite:3', score: 80 }],
] as const)('plans hear of a finished practice: %s %j with %i', async (mode, query, score, told) => {
  const { start, read, service, completeRecitePlan } = await openPractice({ mode, query, planTask: mode === 'read' ? 'poem-read' : undefined })
  await start()
  await read(score)
  expect(service.store.mock.lastCall![1]!.errand).toEqual(told)
  expect(completeRecitePlan).toHaveBeenCalledTimes('channel' in query ? 1 : 0)
})
