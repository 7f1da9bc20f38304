import { expect, test, vi } from 'vitest'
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
  vi.spyOn(HTMLMediaElement.prototype, 'play').mockRejectedValue(new DOMException('', 'NotAllowedError'))
  const player = create()
  const told = vi.fn()
  player.on(event, told)
  player.src = 'a.mp3'
  player.play()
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
  expect([loaded, player.src, player.currentTime]).toEqual([[null], 'a.mp3', 7])
  player.play()
  expect([loaded, player.currentTime]).toEqual([[null, 'a.mp3'], 7])
})
