/*
 * Checks saving to the album, cancelling, the choice of avatar and the export size, with fake
 * timers in place of real waiting. Albums are made by `createAlbum`, and dialogs are answered
 * through their queue. `saveImageToAlbum` remembers a running save in its module, and nothing here
 * resets that between tests, so a test that holds a save back must let it finish or time out
 * before it ends.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { PhotoAlbum } from '@/platform/album'
import { dialogs } from '@/platform/dialogs'
import * as images from '@/platform/images'
import { CancelToken } from '../step/cancelToken'
import { saveImageToAlbum } from './album'
import { DEFAULT_AVATAR_URL, loadAvatarPath, posterExportSize, posterMediaActions } from './media'
import { SaveCancelledError } from './steps'

const yes = () => true

beforeEach(() => {
  vi.useFakeTimers()
  dialogs.queue.length = 0
})

/**
 * `permission` matters only after `save` has failed; it isn't asked beforehand.
 */
function createAlbum(save: PhotoAlbum['save'] = async () => {}, permission: ReturnType<PhotoAlbum['permission']> = 'authorized') {
  return { save: vi.fn(save), permission: () => permission, openSettings: vi.fn(async () => {}) }
}

test('a token ends what waits for it, each thing once', () => {
  const token = CancelToken()
  const [kept, forgotten, late] = [vi.fn(), vi.fn(), vi.fn()]
  token.register(kept)
  // Calling what `register` returns withdraws the callback, so cancelling doesn't reach it.
  token.register(forgotten)()
  token.cancel()
  token.cancel()
  // Registered after the cancellation, it runs at once rather than waiting for an event that has
  // passed.
  token.register(late)
  expect([kept, forgotten, late].map(step => step.mock.calls.length)).toEqual([1, 0, 1])
})

test('after a cancelled save the next one waits until the system is done with it', async () => {
  let finish = () => {}
  const album = createAlbum(() => new Promise((resolve) => { finish = resolve }))
  const token = CancelToken()
  const save = saveImageToAlbum('a.png', yes, token, album)
  token.cancel()
  expect(await save).toBe(false)
  // The first caller has given up, but the system's promise is still open and keeps the place
  // taken. The album isn't touched by this attempt, hence one call to `save` in the end.
  expect(await saveImageToAlbum('a.png', yes, CancelToken(), album)).toBe(false)
  finish()
  // Lets the `finally` behind the finished save run, which frees the place.
  await vi.advanceTimersByTimeAsync(0)
  expect(await saveImageToAlbum('a.png', yes, CancelToken(), createAlbum())).toBe(true)
  expect(album.save).toHaveBeenCalledOnce()
})

test.each<[string, string, () => boolean, boolean | string]>([
  ['a failure', 'no space', yes, 'no space'],
  ['the user\'s own cancellation', 'saveImage:fail cancel', yes, false],
  ['a failure that no longer matters', 'no space', vi.fn(yes).mockReturnValueOnce(true).mockReturnValue(false), false],
])('%s while saving', async (_, errMsg, isWanted, expected) => {
  const outcome = saveImageToAlbum('a.png', isWanted, undefined, createAlbum(() => Promise.reject({ errMsg })))
  expect(await outcome.catch(error => error.errMsg)).toBe(expected)
})

test('a system that fails at once leaves room for the next save', async () => {
  const broken = createAlbum()
  // Thrown before there is a promise. The async wrapper in `saveImageToAlbum` turns it into a
  // rejection, without which the place would stay taken until the time limit.
  broken.save.mockImplementation(() => { throw new Error('no album') })
  await expect(saveImageToAlbum('a.png', yes, undefined, broken)).rejects.toThrow('no album')
  expect(await saveImageToAlbum('a.png', yes, undefined, createAlbum())).toBe(true)
})

test('without permission the pupil is shown the way to the settings', async () => {
  const album = createAlbum(() => Promise.reject({ errMsg: 'auth deny' }), 'denied')
  const save = saveImageToAlbum('a.png', yes, undefined, album)
  // The question is put only after the rejection has been handled, so the queue is still empty
  // before this.
  await vi.advanceTimersByTimeAsync(0)
  expect(dialogs.queue[0]).toMatchObject({ title: '相册权限未开启', buttons: ['取消', '去设置'] })
  // Button 1 is the second one, which leads to the settings. The save still reports false, as the
  // pupil has to press it again afterwards.
  dialogs.queue[0]!.answer(1)
  expect(await save).toBe(false)
  expect(album.openSettings).toHaveBeenCalledOnce()
})

test('a system that never answers holds up other saves no longer than this one, however late it reports', async () => {
  let report = () => {}
  const late = saveImageToAlbum('a.png', yes, undefined, createAlbum(() => new Promise<void>((resolve) => { report = resolve }))).catch((error: Error) => error.message)
  await vi.advanceTimersByTimeAsync(119_000)
  // One second before the limit of 120 the place is still taken, so this save is turned away
  // before it reaches the real album.
  await expect(posterMediaActions.save('a.png', CancelToken())).rejects.toBeInstanceOf(SaveCancelledError)
  await vi.advanceTimersByTimeAsync(1000)
  expect(await late).toBe('等待系统保存超时，请重试')

  let finish = () => {}
  const next = saveImageToAlbum('a.png', yes, undefined, createAlbum(() => new Promise<void>((resolve) => { finish = resolve })))
  // The timed-out save reports while `next` is running. It clears only its own entry, so `next`
  // keeps the place and the third save is refused.
  report()
  await vi.advanceTimersByTimeAsync(0)
  expect(await saveImageToAlbum('a.png', yes, undefined, createAlbum())).toBe(false)
  finish()
  expect(await next).toBe(true)
})

// The last address in each list is the one whose path is returned; a second entry shows the
// fallback after a failed fetch.
test.each([
  ['https://faces.example/a.png', ['https://faces.example/a.png']],
  ['https://gone.example/a.png', ['https://gone.example/a.png', DEFAULT_AVATAR_URL]],
  ['../a.png', [DEFAULT_AVATAR_URL]],
  ['/images/default_user_logo.png', [DEFAULT_AVATAR_URL]],
  [undefined, [DEFAULT_AVATAR_URL]],
])('for the avatar %s these are tried: %j', async (avatar, tried) => {
  const load = vi.spyOn(images, 'getImageInfo').mockImplementation(async (source) => {
    if (source.includes('gone')) throw new Error('404')
    return { path: `local:${source}`, width: 1, height: 1 }
  })
  expect(await loadAvatarPath(avatar)).toBe(`local:${tried.at(-1)}`)
  expect(load.mock.calls.map(([source]) => source)).toEqual(tried)
})

test.each([[3, 750, 1215], [Number.NaN, 250, 405], [0, 250, 405]])('with %d pixels to a point a poster has %i by %i', (ratio, destWidth, destHeight) => {
  expect(posterExportSize(250, 405, ratio)).toEqual({ destWidth, destHeight })
})
