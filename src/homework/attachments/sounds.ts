/*
 * Plays the sounds of a list through one player, which is created at the first `play`. `state`
 * describes the active sound only, while `lengths` and `speeds` are kept by id and survive a
 * change of sound. The player's events drive `state`, as long as the page is concerned and a sound
 * is active. After `destroy` the next `play` creates a new player.
 */
import { shallowReactive } from 'vue'
import { createAudioContext } from '@/platform/audio'
import type { AudioPlayer } from '@/platform/audio/player'
import { formatClock } from '@/study/text/timing'

const START = '00:00'
const SPEEDS = [1, 1.25, 1.5, 2]

interface Parts {
  /** Whether what happens to the sound still concerns the page. */
  isHeard(): boolean
  failed(): void
  createPlayer?(): AudioPlayer
}

/** Plays one sound of a list. Only that one has a position. */
export function createSounds({ isHeard, failed, createPlayer = createAudioContext }: Parts) {
  const state = shallowReactive({ active: '', playing: false, time: START, percent: 0 })
  /** Seconds, as far as they are known. */
  const lengths = shallowReactive<Record<string, number>>({})
  const speeds = shallowReactive<Record<string, number>>({})
  let player: AudioPlayer | undefined

  const rewind = () => Object.assign(state, { playing: false, time: START, percent: 0 })

  function prepare(): AudioPlayer {
    const created = createPlayer()
    // With `active` empty, as after `stop` or `destroy`, late events are dropped and can't bring
    // back a position.
    const on = (event: Parameters<AudioPlayer['on']>[0], apply: () => void) => created.on(event, () => {
      if (isHeard() && state.active) apply()
    })
    const measure = () => {
      const { active } = state
      // A duration of 0 or NaN is passed over, and `timeUpdate` tries again. Once noted, a length
      // stays.
      if (created.duration && !lengths[active]) lengths[active] = created.duration
    }
    on('canplay', measure)
    on('play', () => { state.playing = true })
    on('pause', () => { state.playing = false })
    on('stop', () => { state.playing = false })
    on('ended', rewind)
    on('timeUpdate', () => {
      measure()
      const length = lengths[state.active] || 0
      state.time = formatClock(created.currentTime)
      // 5 s of 20 s give 25. Without a length it stays 0, and a position past the noted length is
      // held at 100.
      state.percent = length ? Math.min(100, Math.round(created.currentTime / length * 100)) : 0
    })
    created.onError(() => {
      if (!isHeard()) return
      state.playing = false
      failed()
    })
    return created
  }

  return {
    state,
    lengths,
    speedOf: (id: string): number => speeds[id] ?? 1,

    /** Begins a sound, or goes on with it. */
    play(id: string, address = id): void {
      player ??= prepare()
      if (id !== state.active) {
        // The old sound is stopped and its position cleared before the new id and address are set.
        // The same id skips all this and so goes on where it paused.
        player.stop()
        rewind()
        state.active = id
        player.src = address
      }
      // Set at each start, because the speed may have been chosen while another sound was active.
      player.playbackRate = speeds[id] ?? 1
      player.play()
    },
    pause(): void {
      player?.pause()
      state.playing = false
    },
    stop(): void {
      player?.stop()
      state.active = ''
      rewind()
    },
    faster(id: string): void {
      // From 2, at index 3, (3 + 1) % 4 leads back to 1; a sound without a chosen speed counts as
      // 1 and goes to 1.25.
      speeds[id] = SPEEDS[(SPEEDS.indexOf(speeds[id] ?? 1) + 1) % SPEEDS.length]!
      if (id === state.active && player) player.playbackRate = speeds[id]
    },
    destroy(): void {
      player?.destroy()
      player = undefined
      state.active = ''
      rewind()
      // Emptied key by key, because `lengths` has been handed out and must remain the same object.
      for (const known of [lengths, speeds]) Object.keys(known).forEach(id => delete known[id])
    },
  }
}

export type Sounds = ReturnType<typeof createSounds>
