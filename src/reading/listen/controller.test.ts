/*
 * Checks the listening controller together with the real audio owner, on a silent player whose
 * progress, endings and failures the tests cause themselves. `create` builds a page with mocked
 * services, and `open` also shows it, which for a signed-in pupil starts the reading. Two clocks
 * run apart: fake timers move the timeouts and `Date.now`, while `now` is the clock handed to the
 * controller, so a test has to move the one that its subject reads. Since playback outlives the
 * visible page, many tests hide it, let something happen and show it again.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { ApiError } from '@/core/api/errors'
import type { TaskCompletionResult } from '@/core/points/service'
import { BackgroundAudioOwner } from '@/study/audio/owner'
import { createSilentPlayer, type SilentPlayer } from '@/study/audio/testing'
import type { TextbookArticle } from '@/study/lessons/article'
import type { ReadingRankRow } from '@/study/lessons/rankRow'
import { ListeningController } from './controller'

/**
 * At 1.71 seconds the tests already expect the second character, which starts at 2000, to be the
 * current one.
 */
const krc = [[{ text: '床', start: 1000 }, { text: '前', start: 2000 }]]
/**
 * The page begins with the second reader, the one who has timings, so "ling" is the source after
 * opening. The chapter id 71 and the article id 501 differ on purpose: the list goes by the first,
 * the ranks by the second.
 */
const article = { id: 501, title: '静夜思', full_text: ['床前'], text_py: ['chuáng', 'qián'], grade_id: 2, readers: [{ name: '青松', audio: 'song', is_vip: 0 }, { name: '铃兰', audio: 'ling', krc, is_vip: 1 }] }
/**
 * This text has no readers, only audio of its own, so "xiao" shows that it has taken over.
 */
const next = { id: 502, title: '春晓', full_text: ['春眠'], audio: 'xiao' }
const book = { chapter: [{ id: 1, children: [{ id: 71 }, { id: 72 }] }], stage_id: 1 }
const pupil = { name: '小满', nickname: '小满', userid: 9, avatar: '', score: 90, audio_url: 'pupil', level: 2, read_sections: [1] }

let player: SilentPlayer
let audio: BackgroundAudioOwner
let now: number
const user = { current: { userid: 7 } as { userid: number } | null }

beforeEach(() => {
  vi.useFakeTimers({ now: 0 })
  now = 0
  player = createSilentPlayer()
  // A new owner for each test, so that no page of an earlier one still holds the player.
  audio = new BackgroundAudioOwner(() => player as never)
  user.current = { userid: 7 }
})

/** A page that waits for the start of the app. */
function create(query: Record<string, string> = {}, stored: Record<string, unknown> = {}) {
  // Every id but 71 yields the same second text, so 72, 73 and 900 all sound as "xiao" and are
  // told apart by the state or the requested id.
  const service = {
    article: vi.fn(async (id: number) => (id === 71 ? article : next) as TextbookArticle),
    ranks: vi.fn(async () => [pupil] as ReadingRankRow[]),
    video: vi.fn(async () => ({ video_url: 'film' })),
    record: vi.fn(async () => {}),
    statistic: vi.fn(async () => ({}) as never),
  }
  // A key that isn't stored reads as null. `player_loop` sets the loop mode: 1 lesson, 2 list, 3
  // unit.
  const device = { storage: { getRaw: (key: string) => stored[key] ?? null, setRaw: vi.fn() }, navigate: vi.fn(), showToast: vi.fn() }
  const calls = { completeTask: vi.fn(async () => ({ is_complete: true, is_popup: true }) as TaskCompletionResult), vacation: vi.fn(async () => {}), pauseVideo: vi.fn(), report: vi.fn() }
  // User and time are functions, so a test can change either while the controller is at work.
  const controller = new ListeningController({ service, book: async () => book as never, player: audio, user: () => user.current, now: () => now, ...calls }, device as never)
  controller.load({ id: '71', book_id: '12', group: 'textbook', entrance: 'textbook', ...query })
  return { controller, state: controller.state, text: controller.text, service, ...device, ...calls, toast: () => device.showToast.mock.lastCall?.[0].title }
}

async function open(...page: Parameters<typeof create>) {
  const opened = create(...page)
  await opened.controller.show()
  return opened
}

/**
 * Counts from 0: `seconds(81)` gives 0 to 80, which are 81 different seconds.
 */
const seconds = (count: number) => Array.from({ length: count }, (_, second) => second)
/**
 * Advancing by nothing lets pending promises and timers that are due run, without time passing.
 */
const settle = () => vi.advanceTimersByTimeAsync(0)

// What counts is different seconds, and more than 80 of 100 are needed. The third row plays 120
// seconds but only 60 different ones.
test.each([
  ['81 of 100 seconds', seconds(81), 1],
  ['80 of 100 seconds', seconds(80), 0],
  ['the same seconds again and again', [...seconds(60), ...seconds(60)], 0],
  ['nothing but the end', [90, 91, 99], 0],
])('who has heard %s', async (_, heard, count) => {
  const { service, completeTask, text } = await open()
  player.hear(heard, 100)
  player.end()
  await settle()
  expect([service.record.mock.calls.length, completeTask.mock.calls.length]).toEqual([count, count])
  expect(text.reward).toEqual(count ? { is_complete: true, is_popup: true } : null)
})

test('two endings within two seconds count once, and what fails is written down', async () => {
  // The task arrives encoded, and the controller has to decode `%3A` to the colon expected below.
  // The empty entrance keeps the points task out of it.
  const { service, completeTask, vacation, report } = await open({ entrance: '', vacation_plan: 'textbook-listen%3A5' }, { player_loop: 1 })
  service.record.mockRejectedValue(new Error('503'))
  // The loop assigns the outer `now`. The ending at 0 counts, the one at 1999 is too close to it,
  // and the one at 2000 counts again, which makes two records.
  for (now of [0, 1999, 2000]) {
    player.hear(seconds(10), 10)
    player.end()
    await settle()
  }
  expect(service.record).toHaveBeenCalledTimes(2)
  expect(vacation).toHaveBeenCalledWith('textbook-listen:5')
  expect(completeTask).not.toHaveBeenCalled()
  expect(report).toHaveBeenCalledWith(new Error('503'), article)
  // The failed record doesn't stop the lesson from being repeated.
  expect(player.paused).toBe(false)
})

test('the points of a text stay in view while it sounds again', async () => {
  const { completeTask, text } = await open({}, { player_loop: 1 })
  // The rounds lie ten seconds apart, so that the second isn't dropped as a double ending.
  const round = async (second: number) => {
    now = second * 1000
    player.hear(seconds(10), 10)
    player.end()
    await settle()
  }
  await round(10)
  // The second answer brings no popup and must not replace the reward of the first round.
  completeTask.mockResolvedValue({ is_complete: false, is_popup: false })
  await round(20)
  expect([completeTask.mock.calls.length, text.reward?.is_popup]).toEqual([2, true])
})

test('the line that is read shows green, by the timing of the reader who reads it', async () => {
  const { controller, state, text } = await open()
  expect([player.src, state.showPy]).toEqual(['ling', true])
  player.hear([1.71], 20)
  expect(controller.currentItem).toBe('py-0-1')
  // The second example is "song", who has no timings. The line must go out, since those of the
  // former reader don't fit.
  controller.selectReader(text.examples[1]!)
  player.hear([1.71], 20)
  expect([player.src, state.outer]).toEqual(['song', -1])
  controller.selectReader(pupil as ReadingRankRow)
  player.hear([1.71], 20)
  // A pupil's reading has no timings either, but brings level and read sections into the state.
  expect([player.src, state.outer, state.readerLevel, state.readerSections]).toEqual(['pupil', -1, 2, [1]])
})

test.each([true, false])('while the app starts, also after a return, the text sounds only if that is wanted: %s', async (isWanted) => {
  const { controller, state, navigate } = create()
  await controller.prepare()
  controller.hide()
  await controller.prepare()
  // Preparing makes the page visible but leaves the player without a source, even the second time.
  expect([state.visible, player.src]).toEqual([true, ''])
  if (isWanted) {
    controller.togglePlay()
    player.hear([5], 20)
    expect(state).toMatchObject({ playing: true, time: 5 })
  }
  await controller.show()
  // A reading that the pupil has started goes on at second 5; showing the page must not begin it
  // anew.
  expect([player.src, player.paused, state.time]).toEqual(['ling', false, isWanted ? 5 : 0])
  // `study` is one of the actions that need the textbook, so the navigation is awaited.
  await controller.go('study')
  expect(navigate).toHaveBeenCalledWith('navigateTo', expect.objectContaining({ url: '/pkgLiteracy/pages/wordChapterList/index' }))
})

test('a session that has ended lets no text begin until somebody signs in', async () => {
  const { controller } = create()
  await controller.prepare()
  // The page was prepared for a pupil, but the session has ended before it is shown.
  user.current = null
  await controller.show()
  expect(player.src).toBe('')
  controller.hide()
  user.current = { userid: 7 }
  await controller.show()
  expect(player.src).toBe('ling')
})

test('the reading goes on unseen, and the page finds its place again', async () => {
  const { controller, state, text, service } = await open({}, { player_loop: 2 })
  now = 3000
  controller.hide()
  // The page was shown at 0 and hidden at 3000, and the difference is reported as listening time.
  expect(service.statistic).toHaveBeenCalledWith(7, { listen_textbook_duration: 3000 })
  // A hidden page doesn't follow the player; its time is caught up only by the next showing.
  player.hear([2], 20)
  expect(state.time).toBe(0)
  await controller.show()
  expect(state).toMatchObject({ time: 2, duration: 20, playing: true, outer: 0, inner: 1 })

  controller.hide()
  player.end()
  await settle()
  expect(player).toMatchObject({ src: 'xiao', title: '春晓', paused: false })
  // The text has moved on to 72 unseen, yet `playing` stays false until the page is shown,
  // although the player runs.
  expect([text.article?.title, state.id, state.playing]).toEqual(['春晓', 72, false])
  await controller.show()
  expect(state.playing).toBe(true)
})

test('a dead spot only interrupts the playlist, and whoever comes back learns of it', async () => {
  const { controller, service, toast } = await open({}, { player_loop: 2 })
  controller.hide()
  // The ending causes the first failure, the retry after 2 seconds the second, and the one 5
  // seconds later succeeds.
  service.article.mockRejectedValueOnce(new Error('网络异常')).mockRejectedValueOnce(new Error('网络异常'))
  player.end()
  await vi.advanceTimersByTimeAsync(2000)
  expect(player.src).toBe('ling')
  await vi.advanceTimersByTimeAsync(5000)
  expect(player).toMatchObject({ src: 'xiao', paused: false })

  // This time the reading itself doesn't come.
  player.fail()
  // Coming back tries at once instead of waiting for the next pause to pass.
  await controller.show()
  expect([player.paused, toast()]).toEqual([false, '刚才网络断了，播放停了一会儿，现在接着听'])
})

// The limit is one hour from the first failure: 10 minutes lie within it, 600 don't, so there the
// returning network starts nothing.
test.each([
  ['after a long dead spot the playlist goes on as soon as the network is back', 10, 0, { src: 'xiao', paused: false }],
  ['also when the network has flickered', 10, 20, { src: 'xiao', paused: false }],
  ['in the morning it wakes nobody', 600, 0, { paused: true }],
])('%s', async (_, minutes, flickers, expected) => {
  const { service } = await open({}, { player_loop: 2 })
  const { article } = service
  // Kept so that the service can answer again later in the test.
  const find = article.getMockImplementation()!
  article.mockRejectedValue(new Error('网络异常'))
  player.end()
  await settle()
  // The browser has gone back to the start.
  player.tell('timeUpdate')
  // Each event causes another failed attempt. Twenty are more than the list of pauses has entries,
  // so the last pause must go on serving.
  for (let i = 0; i < flickers; i++) {
    window.dispatchEvent(new Event('online'))
    await settle()
  }
  // The attempts made by the timer during this time fail too, as the service still rejects.
  await vi.advanceTimersByTimeAsync(minutes * 60_000)
  article.mockImplementation(find)
  window.dispatchEvent(new Event('online'))
  await settle()
  expect(player).toMatchObject(expected)
})

test('a reading that was paused in a dead spot stays silent', async () => {
  const { controller } = await open({}, { player_loop: 2 })
  // The toggle pauses the reading before it fails, so there is nothing to be taken up again.
  controller.togglePlay()
  player.fail()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(player.paused).toBe(true)
})

// Loop 3 is the last mode, so a single step turns the loop off, and with it the wish for a next
// lesson.
test.each<[string, (controller: ListeningController) => void]>([
  ['asks for silence', controller => controller.pause()],
  ['ends the loop', controller => controller.loop()],
])('who %s in a dead spot hears nothing more', async (_, act) => {
  const { controller, service } = await open({}, { player_loop: 3 })
  // Only the first request fails. A retry would succeed and play "xiao", so "ling" at the end
  // proves that none was made.
  service.article.mockRejectedValueOnce(new Error('网络异常'))
  player.end()
  await settle()
  act(controller)
  await vi.advanceTimersByTimeAsync(600_000)
  expect(player).toMatchObject({ src: 'ling', paused: true })
})

test('whoever records hears nothing of a playlist, neither now nor from a dead spot, until it is wanted again', async () => {
  const { controller, service, state } = await open({}, { player_loop: 2 })
  player.hear([5], 20)
  controller.hide()
  // The silence comes from the audio owner and not from the page, which has to learn of it on
  // return.
  audio.silence()
  expect(player.paused).toBe(true)
  await controller.show()
  expect(state).toMatchObject({ playing: false, time: 5 })
  controller.togglePlay()
  expect(player).toMatchObject({ src: 'ling', currentTime: 5, paused: false })

  let fail = () => {}
  // `fail` gets its real function only when the lesson is requested, so the ending has to be
  // processed first.
  service.article.mockImplementationOnce(() => new Promise((_, reject) => { fail = () => reject(new Error('网络异常')) }))
  player.end()
  await settle()
  // The lesson is still on its way here. Its failure afterwards must not plan an attempt that
  // would sound into the recording.
  audio.silence()
  fail()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(player.paused).toBe(true)
})

test('the next lesson is late, and leaves the player to who has taken it meanwhile', async () => {
  const { controller, service, state } = await open({}, { player_loop: 2 })
  let arrive = () => {}
  service.article.mockImplementationOnce(() => new Promise((resolve) => { arrive = () => resolve(next as TextbookArticle) }))
  player.end()
  controller.hide()
  // Another owner takes the player between the request and its answer; the arriving lesson may
  // change the text, but not the sound.
  audio.claim(Symbol('dictation'), 'word', '', 1, () => {})
  arrive()
  await settle()
  expect(player.src).toBe('word')
  await controller.show()
  expect([state.id, state.playing]).toEqual([72, false])
})

test('a lesson that the server refuses is passed over', async () => {
  const { service, text } = await open({}, { player_loop: 2 })
  const three = { chapter: [{ id: 1, children: [{ id: 71 }, { id: 72 }, { id: 73 }] }] }
  // The usual book ends with 72, so a third lesson is needed to have something to pass on to.
  text.book = three as never
  // A final refusal makes the playlist go on from 72 to 73, whereas a network error would repeat
  // 72.
  service.article.mockRejectedValueOnce(new ApiError('课文不存在', 404, { final: true }))
  player.end()
  await vi.advanceTimersByTimeAsync(2000)
  expect([service.article.mock.lastCall?.[0], player.src, player.paused]).toEqual([73, 'xiao', false])

  // Now every lesson is refused. The list comes round to 73, which is still loaded and sounds
  // again without a request.
  service.article.mockRejectedValue(new ApiError('课文不存在', 404, { final: true }))
  player.end()
  await vi.advanceTimersByTimeAsync(60_000)
  expect([player.src, player.paused]).toEqual(['xiao', false])
})

test('a text that stands in no list sounds again, whatever the loop', async () => {
  // The id 900 isn't among the chapters of the book, so even the list mode has no next entry and
  // repeats the text.
  await open({ id: '900', group: 'poetry', book_id: '' }, { player_loop: 2 })
  player.end()
  expect(player).toMatchObject({ src: 'xiao', currentTime: 0, paused: false })
})

test('a second page silences the first, which may take the player back', async () => {
  const first = await open()
  player.hear([5], 20)
  first.controller.hide()
  const second = await open({ id: '72' })
  // The first page no longer holds the player, so its pause must not touch the reading of the
  // second.
  first.controller.pause()
  expect(player).toMatchObject({ src: 'xiao', paused: false })
  second.controller.dispose()
  await first.controller.show()
  // Position and line belonged to a reading that has been replaced, so the first page starts from
  // nothing.
  expect(first.state).toMatchObject({ time: 0, duration: 0, playing: false, outer: -1 })
  first.controller.togglePlay()
  expect(player).toMatchObject({ src: 'ling', currentTime: 0, paused: false })
})

test.each([true, false])('a refused lesson leaves the old one as it was (playing: %s)', async (isPlaying) => {
  const { controller, state, text, service, toast } = await open()
  player.hear([5], 20)
  if (!isPlaying) controller.togglePlay()
  service.article.mockRejectedValueOnce(new Error('网络异常'))
  // This choice is refused, the same one below succeeds. With the catalog "unit" the group becomes
  // "extra", and the refusal has to take that back along with the id.
  await controller.selectChapter({ id: 72, catalog: 'unit' })
  expect(toast()).toBe('网络异常')
  expect(state).toMatchObject({ id: 71, group: 'textbook', time: 5, playing: isPlaying })
  expect([text.article, player.src, player.currentTime, player.paused]).toEqual([article, 'ling', 5, !isPlaying])
  await controller.selectChapter({ id: 72, catalog: 'unit' })
  expect([state.id, state.group, player.src, player.paused]).toEqual([72, 'extra', 'xiao', false])
})

test('who chooses another lesson while one is on its way hears the last choice', async () => {
  const { controller, state, service } = await open()
  service.article.mockImplementationOnce(() => new Promise(resolve => setTimeout(() => resolve(next as TextbookArticle), 5000)))
  for (const id of [72, 73, 71]) void controller.selectChapter({ id })
  await vi.advanceTimersByTimeAsync(5000)
  expect([state.id, player.src, player.paused]).toEqual([71, 'ling', false])
  // 73 was never requested: its tap was overtaken by the one on 71 while both waited for 72.
  expect(service.article.mock.calls.map(([id]) => id)).toEqual([71, 72, 71])
})

test('a lesson chosen just before the phone went into the pocket begins on return', async () => {
  const { controller, state } = await open()
  player.hear([5], 20)
  void controller.selectChapter({ id: 72 })
  // Hidden before the lesson arrives, so it is loaded in silence and starts from 0 on return.
  controller.hide()
  await settle()
  expect(player.paused).toBe(true)
  await controller.show()
  expect([player.src, state.time, state.playing]).toEqual(['xiao', 0, true])
})

test.each<[string, (controller: ListeningController) => unknown, () => Promise<TextbookArticle>]>([
  ['the next lesson arrives', () => player.end(), async () => next as TextbookArticle],
  ['a chosen lesson is refused', controller => controller.selectChapter({ id: 72 }), async () => { throw new Error('网络异常') }],
])('who has gone on to read aloud hears nothing when %s', async (_, wait, answer) => {
  const { controller, service, state } = await open({}, { player_loop: 2 })
  service.article.mockImplementationOnce(answer)
  void wait(controller)
  // Leaving for another page must cancel both the start of an arriving lesson and the resumption
  // of the old one after a refusal.
  controller.go('read')
  controller.hide()
  await settle()
  expect(player.paused).toBe(true)
  await controller.show()
  expect(state.playing).toBe(false)
})

test('the sleep timer looks at the clock and keeps a loop running until then', async () => {
  const { controller, state, toast } = await open()
  // Index 1 stands for 10 minutes. The loop goes from off to lesson, since the reading would
  // otherwise end before the timer.
  controller.timer(1)
  expect([state.countdown, state.loop, toast()]).toEqual(['10:00', 1, '已切换至本课'])
  // While the timer runs, the step after 3 leads to 1 and skips 0.
  for (const loop of [2, 3, 1]) {
    controller.loop()
    expect(state.loop).toBe(loop)
  }
  controller.hide()
  // 999 of the 600000 milliseconds are left, so the reading goes on. The fake timers move only one
  // second each time: they cause the look at the clock, and `now` decides.
  now = 599_001
  vi.advanceTimersByTime(1000)
  expect(player.paused).toBe(false)
  now = 600_000
  vi.advanceTimersByTime(1000)
  expect([player.paused, state.timerIndex, state.countdown, state.loop]).toEqual([true, 0, '0:00', 1])
})

test('the view follows the reading, but not a moment after the pupil has moved the text', async () => {
  const { controller, state } = await open()
  const swipe = (length: number) => {
    // Only the distance counts: a move of 9 is taken for a tap, one of 10 stops the following.
    controller.touchStart(100)
    controller.touchEnd(100 - length)
    return state.autoFollow
  }
  expect([swipe(9), swipe(10)]).toEqual([true, false])
  vi.advanceTimersByTime(3000)
  expect(state.autoFollow).toBe(true)
})

test('readings that arrive for another pupil are dropped', async () => {
  const { controller, state, text, service } = await open()
  controller.readers()
  // The pupil changes after the request for 7 has gone out and before its answer is handled.
  user.current = { userid: 8 }
  controller.identityChanged()
  await settle()
  expect([text.ranks, state.ranksLoaded]).toEqual([[], false])
  controller.readers()
  await settle()
  // The ranks are asked by the article id 501, not the chapter id 71, and for the new pupil.
  expect([service.ranks.mock.lastCall, text.ranks]).toEqual([[501, 8], [pupil]])
})

test('who has just read best is among the best readers on return, though the list from before is still on its way', async () => {
  const { controller, text, service } = await open()
  const best = { ...pupil, userid: 7 } as ReadingRankRow
  // The first answer never comes, so a page that waited for it before asking again would stay
  // empty. The second is the old list, the third has the pupil in it.
  service.ranks.mockReturnValueOnce(new Promise(() => {})).mockResolvedValueOnce([pupil] as ReadingRankRow[]).mockResolvedValueOnce([best])
  const seen = []
  for (let showing = 0; showing < 3; showing++) {
    controller.readers()
    await settle()
    seen.push(text.ranks)
    // Leaving and returning outdates the list, so each round asks anew.
    controller.hide()
    await controller.show()
  }
  expect(seen).toEqual([[], [pupil], [best]])
})

test.each([
  ['read', '/pkgReading/pages/newRead/index'], ['recite', '/pkgReading/pages/recite/index'], ['feedback', '/pkgStudy/pages/feedback/index'],
  ['ebook', '/pkgReading/pages/textbook_reading/index'], ['morning', '/pkgLiteracy/pages/mornRead/index'], ['write', '/pkgLiteracy/pages/wordChapterList/index'],
] as const)('%s pauses the reading and opens %s', async (action, url) => {
  const { controller, navigate } = await open()
  // Not awaited, even for `write`: the book came with the opening, so the navigation has to happen
  // at once.
  controller.go(action)
  expect(navigate).toHaveBeenCalledWith('navigateTo', expect.objectContaining({ url }))
  expect(player.paused).toBe(true)
})
