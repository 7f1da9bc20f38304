/*
 * Imitates the background player for tests, without any sound. Playing, pausing and stopping are
 * spies that change the state and then tell the matching event at once, while `hear`, `end` and
 * `fail` let a test bring about what playback itself would.
 */
import { vi } from 'vitest'
import type { BackgroundPlayer } from '@/platform/audio/backgroundPlayer'

type Event = Parameters<BackgroundPlayer['on']>[0]

/** A player without sound: the test says how far it has come and what happens to it. */
export function createSilentPlayer() {
  const listeners: Partial<Record<Event, () => void>> = {}
  let failed: (error: { errMsg: string }) => void = () => {}
  let src = ''
  const player = {
    title: '', autoplay: false, playbackRate: 1, paused: true, currentTime: 0, duration: 0,
    get src() { return src },
    set src(address: string) {
      src = address
      // A new source begins paused at 0 with its duration unknown, and no event is told.
      Object.assign(player, { currentTime: 0, duration: 0, paused: true })
    },
    play: vi.fn(() => {
      // The state changes before the event, so a listener that reads `paused` sees the new value.
      player.paused = false
      player.tell('play')
    }),
    pause: vi.fn(() => {
      player.paused = true
      player.tell('pause')
    }),
    stop: vi.fn(() => {
      Object.assign(player, { paused: true, currentTime: 0 })
      player.tell('stop')
    }),
    seek: vi.fn((seconds: number) => { player.currentTime = seconds }),
    rest: vi.fn(),
    destroy: vi.fn(),
    // One listener is kept for each event; a later one replaces it.
    on: (event: Event, listener: () => void) => { listeners[event] = listener },
    onError: (listener: typeof failed) => { failed = listener },

    tell: (event: Event) => listeners[event]?.(),
    fail(): void {
      player.paused = true
      failed({ errMsg: '' })
    },
    /** Sounds at each of these seconds. */
    hear(seconds: Iterable<number>, duration: number): void {
      player.duration = duration
      // `hear([3, 4], 20)` tells `timeUpdate` twice, at 3 and at 4, and leaves `paused` as it was.
      for (const second of seconds) {
        player.currentTime = second
        player.tell('timeUpdate')
      }
    },
    end(): void {
      player.paused = true
      player.tell('ended')
    },
  }
  return player
}

export type SilentPlayer = ReturnType<typeof createSilentPlayer>
