/*
 * Checks how the players report what the browser refuses, drops or never delivers. The media
 * element's methods are replaced by spies, so each test decides what `play` and `load` do, and
 * reads the outcome from the listeners and from the element's `src` attribute.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { createAudioContext, createBackgroundPlayer } from '.'

test('the source reads back as it was set', () => {
  const player = createAudioContext()
  player.src = '/readings/静夜思 1.mp3'
  expect(player.src).toBe('/readings/静夜思 1.mp3')
})

test.each([
  ['a player of its own has stopped', createAudioContext, 'stop'],
  ['the background player is paused', createBackgroundPlayer, 'pause'],
] as const)('when the browser lets nothing sound, %s', async (_, create, event) => {
  // This error name leads to `blocked`, which the two players answer differently: one tells
  // `stop`, the other `pause`.
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(new DOMException('', 'NotAllowedError'))
  const player = create()
  const told = vi.fn()
  player.on(event, told)
  player.src = 'a.mp3'
  player.play()
  // The rejection is handled in a microtask, so the listener hasn't been called when `play`
  // returns.
  await new Promise(setImmediate)
  expect(told).toHaveBeenCalledOnce()
})

test('a sound that rests is let go of, and goes on where it was', () => {
  const loaded: (string | null)[] = []
  vi.spyOn(HTMLMediaElement.prototype, 'load').mockImplementation(function (this: HTMLMediaElement) { loaded.push(this.getAttribute('src')) })
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) { loaded.push(this.getAttribute('src')) })
  const player = createAudioContext()
  player.src = 'a.mp3'
  player.seek(7)
  player.rest()
  // `rest` removes the attribute before it calls `load`, hence null; the address and second 7 are
  // kept in the player.
  expect([loaded, player.src, player.currentTime]).toEqual([[null], 'a.mp3', 7])
  player.play()
  expect([loaded, player.currentTime]).toEqual([[null, 'a.mp3'], 7])
})

/** A player whose sound is on its way, with the element that waits for it. */
function awaitSound() {
  vi.useFakeTimers()
  // While paused, the player sets no clock for a silent line.
  vi.spyOn(HTMLMediaElement.prototype, 'paused', 'get').mockReturnValue(false)
  const play = vi.spyOn(HTMLMediaElement.prototype, 'play').mockImplementation(async function (this: HTMLMediaElement) { this.dispatchEvent(new Event('play')) })
  const player = createAudioContext()
  const failed = vi.fn()
  player.onError(failed)
  player.src = 'a.mp3'
  player.play()
  // The element is private to the player, so it is taken from the `this` of the first `play` call.
  return { player, failed, element: play.mock.contexts[0] as HTMLMediaElement }
}

afterEach(() => void vi.useRealTimers())

test('a sound that hangs is given up, and fetched anew when it is played again', () => {
  const { player, failed, element } = awaitSound()
  vi.advanceTimersByTime(14_000)
  // Progress starts the clock again: 28 seconds pass in all, but only 14 since the last sign of
  // life. One more second reaches the limit.
  element.dispatchEvent(new Event('progress'))
  vi.advanceTimersByTime(14_000)
  expect(failed).not.toHaveBeenCalled()
  vi.advanceTimersByTime(1000)
  expect(failed).toHaveBeenCalledExactlyOnceWith({ errMsg: '网络不可用，请检查网络后重试' })
  expect(element.getAttribute('src')).toBeNull()
  // The player rests after giving up, so `play` sets the source again first.
  player.play()
  expect(element.getAttribute('src')).toBe('a.mp3')
})

test('a sound that fails is reported once: nobody waits for it any more', () => {
  const { failed, element } = awaitSound()
  // An own property hides the prototype's getter. With an error set the player counts as paused,
  // so the `error` event clears the clock and starts no new one.
  Object.defineProperty(element, 'error', { value: { code: 4 } })
  element.dispatchEvent(new Event('error'))
  vi.advanceTimersByTime(60_000)
  expect(failed).toHaveBeenCalledExactlyOnceWith({ errMsg: '', errCode: 4 })
})
