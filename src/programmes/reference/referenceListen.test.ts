/*
 * Tests the listening page's model and, at the end, the book service it gets its chapters from.
 * The model runs with a real BackgroundAudioOwner over a silent player, so claiming, losing and
 * regaining the player take their true course. The tests drive that player by hand with hear, end
 * and fail, and move fake timers on to reach the next attempt after a failure.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { navigate } from '@/core/router/router'
import { BackgroundAudioOwner } from '@/study/audio/owner'
import { createSilentPlayer } from '@/study/audio/testing'
import { createReferenceBookService } from './referenceBook'
import type { ReferenceBook } from './answers'
import { createReferenceListen } from './referenceListen'

/**
 * vi.mock is lifted above the imports, so the array its factory uses has to be hoisted with it.
 */
const toasts = vi.hoisted(() => [] as string[])
vi.mock('@/platform/dialogs', async original => ({ ...await original<object>(), showToast: ({ title }: { title: string }) => toasts.push(title) }))
beforeEach(() => {
  vi.useFakeTimers()
  // Emptying the array, not replacing it, keeps the one that the mocked showToast pushes into.
  toasts.length = 0
})

const chapter = (title: string, id?: number) => ({ title, audio: `${title}.mp3`, author_name: '', author_cover: '', id })

/**
 * Goes through load and show as a page would, so the first chapter already plays when this
 * returns. Chapter a has a text, b has none.
 */
async function listen(page?: string) {
  const player = createSilentPlayer()
  const audio = new BackgroundAudioOwner(() => player)
  const service = { chapters: vi.fn(async () => [chapter('a', 5), chapter('b')]) }
  const go = vi.fn()
  const model = createReferenceListen({ user: () => ({ userid: 7 }), service, audio, report: vi.fn(), track: vi.fn(), go: go as unknown as typeof navigate })
  model.load(page === undefined ? {} : { page })
  await model.show()
  return { model, player, audio, service, go }
}

// Zero and text that is no number fall back to page 1. Page 3 becomes index 2, which two chapters
// don't have, so loading the chapters sets it to 0.
test.each([[undefined, 'a'], ['0', 'a'], ['x', 'a'], ['2', 'b'], ['3', 'a']])('page %s begins with chapter %s', async (page, title) => {
  expect((await listen(page)).model.current?.title).toBe(title)
})

test('one chapter follows another, and after the last there is silence', async () => {
  const { model, player, service } = await listen()
  player.end()
  // The end of a starts b without a tap; the end of b finds no index 2 and sets the time back to
  // 0.
  expect([model.current?.title, player.src, model.state.playing]).toEqual(['b', 'b.mp3', true])
  player.hear([8], 10)
  player.end()
  expect(model.state).toMatchObject({ index: 1, playing: false, time: 0 })

  model.toggle()
  model.hide()
  // The player is heard while the page is hidden; coming back shows second 4 and doesn't fetch the
  // chapters again.
  player.hear([4], 10)
  await model.show()
  expect(model.state).toMatchObject({ playing: true, time: 4 })
  expect(service.chapters).toHaveBeenCalledTimes(1)
  model.dispose()
  expect(player.paused).toBe(true)
})

test('the play button works after another page has taken the player', async () => {
  const { model, player, audio } = await listen()
  model.hide()
  // A claim with a different symbol takes the player away, so the model's snapshot is empty on
  // return and playing turns false.
  audio.claim(Symbol('other'), 'other.mp3', '', 1, () => {})
  await model.show()
  expect(model.state.playing).toBe(false)
  model.toggle()
  expect([player.src, model.state.playing]).toEqual(['a.mp3', true])
})

test('a dead spot only interrupts the book, which is told once, and goes on where it broke off', async () => {
  const { model, player } = await listen()
  player.hear([4], 10)
  // Two failures in a row. After both pauses the player runs again at second 4, but the second
  // failure is no news and adds no toast.
  for (const pause of [2000, 5000]) {
    player.fail()
    await vi.advanceTimersByTimeAsync(pause)
    expect(player).toMatchObject({ src: 'a.mp3', currentTime: 4, paused: false })
  }
  expect([toasts, model.state.failure]).toEqual([['音频播放失败'], '音频播放失败'])
  // A time event from a running player is the proof that sound is back, and clears the failure.
  player.hear([5], 10)
  expect(model.state.failure).toBe('')

  // Back on the page, nobody has to wait.
  model.hide()
  // No timer moves between the failure and show(), so it is show() itself that starts the waiting
  // attempt.
  player.fail()
  await model.show()
  expect([player.paused, toasts.at(-1)]).toEqual([false, '刚才网络断了，播放停了一会儿，现在接着听'])
})

test.each<[string, (parts: Awaited<ReturnType<typeof listen>>) => unknown]>([
  ['records', ({ audio }) => audio.silence()],
  ['goes on to read aloud', ({ model }) => model.read()],
  ['listens to something else', ({ audio }) => audio.claim(Symbol('other'), 'other.mp3', '', 1, () => {})],
])('who %s hears nothing of the book when the network is back', async (_, act) => {
  const parts = await listen()
  const { player } = parts
  player.fail()
  await act(parts)
  // Forgets the calls from the first start, so that what is counted afterwards could only come
  // from another attempt.
  player.play.mockClear()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(player.play).not.toHaveBeenCalled()
})

test('who asks for another attempt doesn\'t pause the one that is under way', async () => {
  const { model, player } = await listen()
  player.fail()
  await vi.advanceTimersByTimeAsync(2000)
  // The second attempt already plays here. toggle() would pause it, whereas tryAgain() goes
  // straight to play.
  model.tryAgain()
  expect(player.paused).toBe(false)
  player.fail()
  await vi.advanceTimersByTimeAsync(5000)
  expect(player.paused).toBe(false)
})

// An error that arrives while nothing plays schedules no attempt, so ten minutes later the player
// is still paused.
test('a pause in a dead spot stays one', async () => {
  const { model, player } = await listen()
  model.toggle()
  player.fail()
  await vi.advanceTimersByTimeAsync(600_000)
  expect(player.paused).toBe(true)
})

test('a chapter is read aloud in silence, if there is a text, and goes on afterwards where it was', async () => {
  const { model, player, go } = await listen()
  player.hear([4], 10)
  await model.read()
  expect(player.paused).toBe(true)
  expect(go.mock.lastCall?.[1].params).toEqual({ id: 5, book_id: 1, group: 'extra' })
  model.hide()
  await model.show()
  // Reading aloud paused the player without giving it up, so toggle() goes on at second 4 and not
  // at the beginning.
  model.toggle()
  expect(player).toMatchObject({ paused: false, currentTime: 4 })
  model.select(1)
  await model.read()
  expect(toasts).toEqual(['课文尚未开放'])
  expect(go).toHaveBeenCalledTimes(1)
})

test('a book without chapters is fetched again, a sound one is kept', async () => {
  const store = { getCache: () => null, setCache: vi.fn() }
  const fetchFile = vi.fn(async (): Promise<unknown> => '<html>')
  const service = createReferenceBookService({ store, fetchFile, learning: { book: async () => ({ chapter: [{ id: 9 }] }) } })
  await expect(service.book()).rejects.toThrow('书本数据缺失')
  expect(store.setCache).not.toHaveBeenCalled()
  fetchFile.mockResolvedValue({ audio_prefix: 'x/', list: [{ title: 'a', audio: '1' }, { title: 'b', audio: '2' }] } satisfies Partial<ReferenceBook>)
  // The textbook has one text for two chapters: the second chapter stays playable but has no id.
  expect((await service.chapters()).map(({ id, audio }) => [id, audio])).toEqual([[9, 'x/1'], [undefined, 'x/2']])
})
