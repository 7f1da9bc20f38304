/*
 * Tests the play bar with silent players and fake timers. open() makes a bar that isn't mounted
 * yet, and each player it asks for lands in the shared list `players`, the newest last.
 * openLoaded() goes on to mount the bar, load a sound and let its player tell that it can play.
 * The tests then give orders as a page would, or let a player tell an event, and look at the
 * state, the toasts and the times told.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import type { AudioPlayer } from '@/platform/audio/player'
import { createSilentPlayer, type SilentPlayer } from '../audio/testing'
import { createPlayBar } from './playBar'

let players: SilentPlayer[]
const toast = vi.fn()
const timeUpdated = vi.fn()

beforeEach(() => {
  vi.useFakeTimers()
  // fail() writes each error to the console, which would clutter the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  players = []
  toast.mockReset()
  timeUpdated.mockReset()
})

function open(options = {}) {
  const createPlayer = () => {
    players.push(createSilentPlayer())
    return players.at(-1) as unknown as AudioPlayer
  }
  const bar = createPlayBar({ options: { show: true, auto_play: false, timeCallback: true, ...options }, timeUpdated, createPlayer, toast })
  return { bar, state: bar.state }
}

/** Its sound is loaded and ten seconds long. */
function openLoaded(options = {}) {
  const { bar, state } = open(options)
  bar.mount()
  bar.getAudioUrl('sound')
  // This is the bar's own player only as long as no other bar of the same test has loaded a sound
  // before.
  const player = players[0]!
  player.duration = 10
  player.tell('canplay')
  return { bar, state, player }
}

test('an address that comes before the bar is loaded with it, unless the page changed its mind', () => {
  const { bar } = open()
  bar.getAudioUrl('one')
  // Clears the waiting address, so that mount() finds nothing to load and no player is made.
  bar.audioPause()
  bar.mount()
  expect(players).toEqual([])
  const other = open()
  other.bar.getAudioUrl('two')
  other.bar.mount()
  expect(players.map(({ src }) => src)).toEqual(['two'])
})

test('a loaded sound waits with its length', () => {
  const { bar, state } = openLoaded()
  expect(state).toMatchObject({ elapsed: '00:00', total: '00:10', loading: false, playing: false })
  expect(bar.isPlaying()).toBe(false)
})

test('the knob moves a paused sound and starts it', () => {
  const { bar, state, player } = openLoaded()
  // 50 percent of 10 seconds is 5. The bar was paused, so drag() starts it as well.
  bar.drag(50)
  expect(player.seek).toHaveBeenCalledWith(5)
  expect(state).toMatchObject({ elapsed: '00:05', percent: 50, playing: true })
  player.end()
  expect(timeUpdated.mock.calls).toEqual([[{ currentTime: 5, duration: 10 }], [{ currentTime: 0, duration: 0 }]])
  expect(state).toMatchObject({ elapsed: '00:00', percent: 0, playing: false })
})

test('a sound that starts after the page asked for silence is paused at once', () => {
  const { bar, player, state } = openLoaded({ auto_play: true })
  bar.audioPause()
  // As an automatic start that comes late: the 'play' handler finds the request for silence and
  // pauses the player again.
  player.play()
  expect([player.paused, state.playing]).toEqual([true, false])
})

test.each([[true, 1], [false, 0]])('after a failure the next tap loads the sound again (bar shown: %s)', (show, toasts) => {
  const { bar, state, player } = openLoaded({ show })
  player.fail()
  expect(toast).toHaveBeenCalledTimes(toasts)
  bar.togglePlay()
  expect(player.destroy).toHaveBeenCalled()
  expect([players.length, players[1]!.src, state.playing]).toEqual([2, 'sound', true])
  // The first player is no longer the bar's, so its late event must not rewind the second one.
  player.tell('ended')
  expect(state.playing).toBe(true)
})

test('a length that never becomes known ends the loading mark', () => {
  const { bar, state } = open()
  bar.mount()
  bar.getAudioUrl('sound')
  // The poll gives up after 50 tries, 100 ms apart, which is at 5000 ms. No 'canplay' comes here,
  // and the length stays unknown.
  vi.advanceTimersByTime(4900)
  expect(state.loading).toBe(true)
  vi.advanceTimersByTime(100)
  expect(state).toMatchObject({ loading: false, total: '00:00' })
})
