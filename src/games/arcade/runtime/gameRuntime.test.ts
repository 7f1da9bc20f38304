/*
 * Drives the runtime with players and effects that only record whether they sound, a map for
 * storage and fake timers. Each test starts with a fresh, hidden runtime, so nothing is heard
 * before show. Music and voices appear among the players, short sounds and spoken words among the
 * effects.
 */
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { shareRuntime } from '@/core/share/runtime'
import type { SoundEffect } from '@/platform/audio/effect'
import type { AudioPlayer } from '@/platform/audio/player'
import { createGameRuntime, type GameRuntimeParts } from './gameRuntime'

/** Tells by its address what is heard. */
class SilentPlayer {
  src = ''
  loop = false
  sounds = false
  position = 'start'
  private listeners: Record<string, () => void> = {}
  on(event: string, listener: () => void) { this.listeners[event] = listener }
  onError(listener: () => void) { this.listeners.error = listener }
  tell(event: string) { this.listeners[event]?.() }
  play() { this.sounds = true }
  pause() {
    this.sounds = false
    // The position tells a pause from a stop: after a pause music would resume, after a stop it
    // begins anew.
    this.position = 'middle'
  }

  stop() {
    this.sounds = false
    this.position = 'start'
  }

  destroy() {
    this.sounds = false
    this.listeners = {}
  }
}

const players: SilentPlayer[] = []
const effects: { address: string, playing: boolean }[] = []
const stored = new Map<string, unknown>()
const vibrate = vi.fn()

function createPlayer(address = '') {
  const player = Object.assign(new SilentPlayer(), { src: address })
  players.push(player)
  return player as unknown as AudioPlayer
}

const parts: GameRuntimeParts = {
  storage: { getRaw: <T>(key: string) => (stored.get(key) ?? null) as T | null, setRaw: (key, value) => void stored.set(key, value) },
  // Voice players start without an address; the runtime sets it just before playing.
  createPlayer: () => createPlayer(),
  createMusic: createPlayer,
  createEffect(address) {
    const effect = { address, playing: false, volume: 1, play: () => { effect.playing = true }, stop: () => { effect.playing = false }, destroy: () => { effect.playing = false } }
    effects.push(effect)
    return effect as unknown as SoundEffect
  },
  vibrate,
}

const heard = () => players.filter(player => player.sounds).map(player => player.src.split('/').at(-1))
const create = () => createGameRuntime('wordNinja', { channels: ['music', 'voice', 'sound', 'vibration'] }, parts)
let runtime: ReturnType<typeof create>

beforeEach(() => {
  vi.useFakeTimers()
  // Emptied in place, because the parts below hold on to these very arrays.
  players.length = effects.length = 0
  stored.clear()
  vibrate.mockClear()
  runtime = create()
})
afterEach(() => {
  // Ends the runtime's watchers and timers while the fake clock is still in place.
  runtime.dispose()
  vi.useRealTimers()
})

it('holds clock and music the moment anything pauses the game, but lets a sound end that comes with a dialog', () => {
  const tick = vi.fn()
  runtime.show()
  runtime.clock.add(tick, 100, true)
  runtime.music('/bgm.mp3')
  runtime.play('/yy-static/hit.mp3')
  expect(effects[0]!.address).toContain('/cos/yy-static/hit.mp3')

  for (const pause of ['dialog', 'hint'] as const) {
    runtime.state[pause] = true
    // Read right after the write, without waiting for a tick: the pause has to work synchronously.
    expect([heard(), effects[0]!.playing]).toEqual([[], true])
    runtime.state[pause] = false
    expect(heard()).toEqual(['bgm.mp3'])
  }
  // This state is shared beyond the runtime, so it has to be switched back before the test goes
  // on.
  shareRuntime.loading(true)
  expect([heard(), runtime.paused.value]).toEqual([[], true])
  shareRuntime.loading(false)
  runtime.open()
  expect([heard(), effects[0]!.playing]).toEqual([[], false])
  // Open settings permit neither sounds nor vibration, so these requests are dropped, not put off.
  runtime.play('/yy-static/hit.mp3')
  runtime.vibrate()
  vi.advanceTimersByTime(1000)
  expect(tick).not.toHaveBeenCalled()
  expect(effects[0]!.playing).toBe(false)
  expect(vibrate).not.toHaveBeenCalled()

  runtime.close()
  // The 1000 ms spent in the settings don't count: 120 ms after closing, the tick of 100 ms has
  // come exactly once.
  vi.advanceTimersByTime(120)
  expect(tick).toHaveBeenCalledOnce()
  expect(heard()).toEqual(['bgm.mp3'])
})

it('lets the music make room for a voice, also for one that never ends', () => {
  runtime.show()
  runtime.music('/bgm.mp3')
  runtime.state.hint = true
  runtime.play('/one.mp3', 'voice')
  expect(heard()).toEqual(['one.mp3'])
  // The end of the hint lifts the pause, yet the music waits because the voice is still there.
  runtime.state.hint = false
  expect(heard()).toEqual(['one.mp3'])
  // Players are listed as they were created: the music is 0 and the first voice 1.
  players[1]!.tell('ended')
  expect(heard()).toEqual(['bgm.mp3'])
  runtime.play('/two.mp3', 'voice')
  // The second voice never tells that it ended, so the limit of 12 seconds cuts it off.
  vi.advanceTimersByTime(12_000)
  expect(heard()).toEqual(['bgm.mp3'])
})

it('speaks a word of the game over its music, unless voices are switched off', () => {
  runtime.show()
  runtime.music('/bgm.mp3')
  runtime.speak('/word.mp3')
  // The word is played as an effect and not by a voice player, which is why the music stays.
  expect([heard(), effects.map(({ playing }) => playing)]).toEqual([['bgm.mp3'], [true]])
  runtime.open()
  runtime.change('voice', false)
  runtime.close()
  runtime.speak('/word.mp3')
  expect(effects[0]!.playing).toBe(false)
})

it('keeps what is switched off in the open settings, and nothing else', () => {
  // Only a stored false switches something off; 'no' leaves the sound on.
  stored.set('game_settings_v1_wordNinja', { music: false, sound: 'no' })
  runtime = create()
  expect(runtime.items.value.map(({ key, enabled }) => [key, enabled])).toEqual([['music', false], ['sound', true], ['vibration', true], ['voice', true]])
  runtime.show()
  // The settings are closed, so this change has no effect.
  runtime.change('music', true)
  expect(runtime.settings.music).toBe(false)
  runtime.open()
  // This game has no such channel, so the switch is ignored and the saved record still says true.
  runtime.change('effects', false)
  runtime.change('music', true)
  expect(stored.get('game_settings_v1_wordNinja')).toEqual({ music: true, sound: true, effects: true, vibration: true, voice: true })

  runtime.close()
  runtime.music('/bgm.mp3')
  runtime.open()
  runtime.change('music', false)
  runtime.change('music', true)
  // Switching the music off stops it instead of pausing it, so it starts from the beginning after
  // the settings close.
  expect(players[0]!.position).toBe('start')
  runtime.close()
  expect(heard()).toEqual(['bgm.mp3'])
})

it('tells waiting steps whether their game goes on', async () => {
  const first = runtime.awaitVisible()
  runtime.show()
  expect(await first).toBe(true)

  runtime.open()
  const ofTheOldGame = runtime.awaitVisible()
  // reset also ends the pause, which alone would answer true. The waiting step has to hear false
  // first, as its game is over.
  runtime.reset()
  expect(runtime.paused.value).toBe(false)
  expect(await ofTheOldGame).toBe(false)

  runtime.hide()
  const last = runtime.awaitVisible()
  runtime.dispose()
  expect(await last).toBe(false)
  expect(await runtime.awaitVisible()).toBe(false)
  // A disposed runtime can't be shown again.
  runtime.show()
  expect(runtime.state.visible).toBe(false)
})
