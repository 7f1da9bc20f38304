/*
 * Drives the pupil's own report and the shared one through the life of a page, with the app around
 * them mocked. A model is given the query of an address, then shown and hidden, and its state and
 * the calls to the tools are checked. The mocks are shared by all tests and set up anew before
 * each, so a test overrides just the answers it cares about.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { ReportTools } from './context'
import { createReportModel } from './reportModel'
import { createSharedReport } from './sharedReport'

/**
 * Holds the one character that scores low in the reading below, so the search for weak characters
 * finds id 31.
 */
const catalogs = [{ type: 'new_words', data: { level_one: [{ id: 31, value: '疑', py: 'yí' }] } }]
/**
 * The user has no id, so the report counts as the viewer's own. Its score of 88 is praised because
 * level 2 asks for 85; level 1 would ask for 90.
 */
const reading = {
  _id: 12, SuggestedScore: 88, chapter_id: 5, chapter_name: '静夜思', group: 'primary-textbook', like_count: 3, read_sections: [2],
  level_info: { level: 2, title: '黄金', desc: '' }, wordscore: [{ Word: '疑', SuggestedScore: 40 }], chapter: { stage_id: 1, category: '古诗' }, user: { nickname: '小满' },
}
/**
 * The address as the practice leaves it after a new reading. Other values of 'from' open the same
 * record without greeting or points.
 */
const fresh = { scoreid: '12', from: 'newRead', entrance: 'textbook', assessment_done: '1' }

/**
 * Looked up on each call of page.user(), so assigning it changes the pupil under a living model.
 */
let user: { userid: number } | null
const tools = {
  api: { readReport: vi.fn(), reciteReport: vi.fn(), like: vi.fn() },
  points: { completeTask: vi.fn() },
  catalogs: { article: vi.fn(), get: vi.fn() },
  links: { copyStudentReportLink: vi.fn() },
  storage: { getRaw: vi.fn(), setRaw: vi.fn() },
  navigate: vi.fn(),
  showToast: vi.fn(),
  track: vi.fn(),
}
const toast = () => tools.showToast.mock.lastCall?.[0].title

beforeEach(() => {
  user = { userid: 7 }
  // Drops answers as well as recorded calls, so the defaults have to be set after it.
  vi.resetAllMocks()
  tools.api.readReport.mockResolvedValue(reading)
  tools.api.like.mockResolvedValue({})
  tools.points.completeTask.mockResolvedValue({ is_popup: false, is_complete: true })
  tools.catalogs.article.mockResolvedValue({ catalogs })
  tools.navigate.mockResolvedValue({ status: 'success', url: '' })
})

const page = { user: () => user, stopAudio: vi.fn(), isPartner: () => false }
/**
 * Stops short of showing the page, so that a test can hide it while the report is still on its
 * way.
 */
function open(query: Record<string, string> = fresh, kind: 'read' | 'recite' = 'read') {
  const model = createReportModel(kind, page, tools as unknown as ReportTools)
  model.load(query)
  model.ready()
  return model
}
/**
 * Lets work that show() doesn't wait for come to its end, such as the search for weak characters.
 * It needs real timers.
 */
const settled = () => new Promise(resolve => setTimeout(resolve))

test('a fresh report greets and earns points, once', async () => {
  const model = open()
  await model.show()
  await settled()
  expect(model.state).toMatchObject({ score: 88, weakWords: [{ id: 31 }], encouragement: 'high', flower: true, level: 2 })
  expect(model.state.tipUrl).toMatch(/read-tips-001\.mp3$/)
  // The first hiding comes before the stars have landed, so the picture is kept; the second comes
  // after and clears it.
  for (const seen of ['high', '']) {
    model.hide()
    await model.show()
    expect(model.state.encouragement).toBe(seen)
    model.landed()
  }
  // Showing the same report again doesn't fetch it again.
  expect(tools.api.readReport).toHaveBeenCalledOnce()

  const again = open({ scoreid: '12', from: 'record' })
  await again.show()
  await settled()
  expect(again.state).toMatchObject({ weakWords: [{ id: 31 }], encouragement: '', reward: null, flower: false })
  // The count covers both openings, so the one from the records added nothing.
  expect(tools.points.completeTask).toHaveBeenCalledExactlyOnceWith({ taskSlug: 'yw_ai_reading_test', recordId: '12', isShowGoods: true })
})

test('a browser that reloads the fresh report earns no more points', async () => {
  // Keeps the last value whatever its key, which is enough for a single remembered report.
  tools.storage.setRaw.mockImplementation((_, value) => tools.storage.getRaw.mockReturnValue(value))
  // Each round builds a new model, so what the second one knows of the first comes from storage.
  for (const _ of ['reading', 'reload']) {
    await open().show()
    await settled()
  }
  expect(tools.points.completeTask).toHaveBeenCalledOnce()
  // Another record is worth points of its own.
  await open({ ...fresh, scoreid: '13' }).show()
  await settled()
  expect(tools.points.completeTask).toHaveBeenCalledTimes(2)
})

test('whoever leaves early has the points, and the report is fetched again', async () => {
  const model = open()
  const showing = model.show()
  // show() isn't awaited yet, so the page is hidden before the answer is there.
  model.hide()
  await showing
  await settled()
  expect(tools.points.completeTask).toHaveBeenCalledOnce()
  // The late answer was dropped; the points had been asked for all the same.
  expect(model.state.score).toBeNull()
  await model.show()
  await settled()
  expect(model.state.score).toBe(88)
})

// The rows vary the answer about points and the chapter. Stage 3 is the senior school, and the
// score of 88 would otherwise earn the 'high' picture.
test.each([
  ['gives way to the points popup', { is_popup: true }, {}, ''],
  ['spares senior pupils', {}, { stage_id: 3 }, ''],
  ['greets everybody else', {}, {}, 'high'],
])('the encouragement %s', async (_, reward, chapter, encouragement) => {
  tools.points.completeTask.mockResolvedValue({ is_complete: true, ...reward })
  tools.api.readReport.mockResolvedValue({ ...reading, chapter })
  const model = open()
  await model.show()
  await settled()
  expect(model.state.encouragement).toBe(encouragement)
})

test('another pupil sees nothing of the report and earns nothing for it', async () => {
  const model = open()
  await model.show()
  await settled()
  user = { userid: 8 }
  // Since this answer names no owner id either, the new viewer becomes the owner.
  tools.api.readReport.mockResolvedValue({ ...reading, SuggestedScore: 70 })
  model.hide()
  model.forget()
  expect(model.state).toMatchObject({ score: null, owner: null, chapterName: '', weakWords: [], reward: null })
  await model.show()
  await settled()
  expect(model.state).toMatchObject({ score: 70, owner: { userid: 8 } })
  // The address still says that the reading is new, yet the second pupil doesn't complete the
  // task.
  expect(tools.points.completeTask).toHaveBeenCalledOnce()
})

// Chosen paragraphs or an unfinished record each prevent the invitation, although the score of 95
// stays the same.
test.each([
  ['all of it', {}, true],
  ['one paragraph', { read_sections: [2] }, false],
  ['half of it', { is_complete: false }, false],
])('whoever read a poem well, %s, is invited to recite it: %j', async (_, read, isInvited) => {
  // An empty list of paragraphs stands for the whole text; the rows override it.
  tools.api.readReport.mockResolvedValue({ ...reading, SuggestedScore: 95, read_sections: [], ...read })
  const model = open()
  await model.show()
  expect(model.showReciteGuide).toBe(isInvited)
})

test('two quick taps are one like, also if the phone is locked before its answer, and a failed one can be repeated', async () => {
  const model = open()
  await model.show()
  // Only the first call fails. The error has no message, so the fallback text is expected, and the
  // count stays at 3.
  tools.api.like.mockRejectedValueOnce(new Error())
  await model.like()
  expect([toast(), model.state.likes]).toEqual(['点赞失败，请重试', 3])
  // Both start before an answer is there, and the second is turned away. Hiding the page then
  // doesn't undo the like that is under way.
  const taps = [model.like(), model.like()]
  model.hide()
  await Promise.all(taps)
  // The failed like and the successful one; the extra tap sent nothing.
  expect(tools.api.like).toHaveBeenCalledTimes(2)
  expect(model.state).toMatchObject({ likes: 4, liked: true })
})

test('a recitation for the review plan must reach 80, and its score is rounded down', async () => {
  // 79.6 is shown as 79 but compared unrounded with 80. The empty recite_user is enough for the
  // answer to count as complete.
  tools.api.reciteReport.mockResolvedValue({ _id: 3, recite_record: { score: 79.6, art_id: 5, title: '静夜思', group: '' }, recite_user: {} })
  const model = open({ scoreid: '3', from: 'recite', channel: 'roda' }, 'recite')
  await model.show()
  expect(model.state).toMatchObject({ score: 79, low: true, encouragement: '' })
})

test('whoever shares is rewarded, also when the messaging app was in front; whoever thinks better of it isn\'t', async () => {
  // The offer is due after one second, so advancing by five is ample.
  vi.useFakeTimers()
  const model = open()
  await model.show()
  // Without an offer, a finished share would just end the sharing state.
  model.state.welfare = true
  model.sharing()
  model.shared(false)
  await vi.advanceTimersByTimeAsync(5000)
  expect(model.state).toMatchObject({ sharing: false, shared: false })

  model.sharing()
  model.hide()
  // The share is confirmed while the page is hidden, so the offer has to wait for the next
  // showing.
  model.shared(true)
  await model.show()
  await vi.advanceTimersByTimeAsync(5000)
  expect(model.state.shared).toBe(true)
  // Other tests wait with settled(), which would hang on fake timers.
  vi.useRealTimers()
})

test('a report copied for the class names the one who read', async () => {
  // Reader 9 differs from viewer 7, so the card is kept as the server sent it.
  tools.api.readReport.mockResolvedValue({ ...reading, user: { userid: 9, nickname: '小满' } })
  const model = open({ scoreid: '12' })
  await model.show()
  expect(model.state).toMatchObject({ isOwn: false, owner: { nickname: '小满' } })
})

test('a link that names no record says so', async () => {
  await open({ scoreid: 'abc' }).show()
  expect(toast()).toBe('记录已失效')
})

test('a report that failed to come is asked for again', async () => {
  // Only the first request fails; the next one gets the default reading.
  tools.api.readReport.mockRejectedValueOnce(new Error())
  const model = open({ scoreid: '12', from: 'newRead', assessment_done: '1' })
  await model.show()
  expect(model.state).toMatchObject({ failure: '报告加载失败', loading: false })
  // A failed fetch leaves the pupil on the page, where showing it again repeats the request.
  expect(tools.navigate).not.toHaveBeenCalled()
  model.hide()
  await model.show()
  expect(model.state).toMatchObject({ failure: '', loaded: true })
})

test('two quick taps copy one link: Safari would end the first request for the second', async () => {
  const model = open()
  await model.show()
  // The second call comes before the first has finished and is swallowed by the busy flag.
  await Promise.all([model.copyClass(), model.copyClass()])
  expect(tools.links.copyStudentReportLink).toHaveBeenCalledOnce()
})

/**
 * The address says level 1 while the reading says level 2, which shows below which of them wins.
 */
function openShared(scoreid: string) {
  const model = createSharedReport('read', page, tools as unknown as ReportTools)
  model.load({ scoreid, level: '1' })
  return model
}

test('a challenge hands over the same paragraphs at the same level', async () => {
  const model = openShared('12')
  await model.show()
  await model.challenge()
  // The level of the answer has replaced that of the address, and the group is translated for the
  // practice page.
  expect(tools.storage.setRaw).toHaveBeenCalledWith('level_and_sections', { level: 2, read_sections: [2] })
  expect(tools.navigate).toHaveBeenCalledWith('navigateTo', { url: '/pkgReading/pages/newRead/index', params: { id: 5, group: 'textbook' } })
})

test('a link without a record leads home', async () => {
  // The literal text 'undefined' has no digits and so names no record.
  const model = openShared('undefined')
  await model.show()
  expect(tools.navigate).toHaveBeenCalledExactlyOnceWith('switchTab', { url: '/pages/index/index' })
  expect(tools.storage.setRaw).not.toHaveBeenCalled()
})
