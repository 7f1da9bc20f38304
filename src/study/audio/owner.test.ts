/*
 * Checks which page may steer the shared player and which one hears its events. Two symbols act as
 * the pages' keys, and a silent player, new for each test, is moved by hand through `hear` and
 * `end`.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { BackgroundAudioOwner, type PlayerEvent } from './owner'
import { createSilentPlayer, type SilentPlayer } from './testing'

const first = Symbol('first')
const second = Symbol('second')

let player: SilentPlayer
let create: () => SilentPlayer
let audio: BackgroundAudioOwner
const heard = { first: vi.fn<(event: PlayerEvent) => void>(), second: vi.fn<(event: PlayerEvent) => void>() }

beforeEach(() => {
  player = createSilentPlayer()
  create = vi.fn(() => player)
  audio = new BackgroundAudioOwner(create)
  heard.first.mockReset()
  heard.second.mockReset()
})

test('there is one player, made when somebody first wants to hear something', () => {
  // Neither call may create a player, as there is nothing yet to stop or pause.
  audio.release(first)
  audio.pause(first)
  expect([audio.snapshot(first), audio.isOwner(first)]).toEqual([undefined, false])
  expect(create).not.toHaveBeenCalled()
  audio.claim(first, 'a', '静夜思', 1.5, heard.first)
  audio.claim(second, 'b', '春晓', 1, heard.second)
  expect(create).toHaveBeenCalledOnce()
})

test('a page left behind can\'t disturb what another one plays', () => {
  audio.claim(first, 'a', '静夜思', 1, heard.first)
  audio.claim(second, 'b', '春晓', 1.25, heard.second)
  // The first claim has already sent this listener a `play`; only what follows the second claim
  // matters here.
  heard.first.mockReset()
  audio.pause(first)
  audio.seek(first, 9)
  audio.speed(first, 2)
  audio.release(first)
  player.hear([3], 20)
  expect(player).toMatchObject({ src: 'b', title: '春晓', playbackRate: 1.25, currentTime: 3, paused: false })
  expect(audio.snapshot(first)).toBeUndefined()
  expect(audio.snapshot(second)).toEqual({ time: 3, duration: 20, playing: true })
  expect(heard.first).not.toHaveBeenCalled()
  expect(heard.second).toHaveBeenLastCalledWith({ type: 'time', time: 3, duration: 20 })
})

test.each([
  ['goes on where it is', false, 7],
  ['begins anew when forced', true, 0],
])('a source that is loaded already %s', (_, force, time) => {
  audio.claim(first, 'a', '静夜思', 1, heard.first)
  player.hear([7], 20)
  // For the same source only `force` assigns `src` again, and that sets the silent player back
  // from 7 to 0.
  audio.claim(second, 'a', '静夜思', 1, heard.second, force)
  expect(audio.snapshot(second)?.time).toBe(time)
})

test('events of a replaced source, or of nobody\'s, are dropped', () => {
  audio.claim(first, 'a', '静夜思', 1, heard.first)
  heard.first.mockReset()
  // The owner's source is still `a`, so the two no longer match: the event is dropped and the page
  // doesn't count as owner.
  player.src = 'elsewhere'
  player.end()
  expect(audio.isOwner(first)).toBe(false)
  // With the source put back, `release` finds the player its own again and stops it. It clears the
  // owner first, so the `stop` event reaches nobody.
  player.src = 'a'
  audio.release(first)
  player.end()
  expect(player.stop).toHaveBeenCalledOnce()
  expect(heard.first).not.toHaveBeenCalled()
})
