import { shallowReactive } from 'vue'
import { createAudioContext } from '@/platform/audio'
import type { AudioPlayer } from '@/platform/audio/player'

/** Plays several clips in a row. */
export class SequentialClipPlayer {
  readonly state = shallowReactive({
    /** Names what plays; empty in silence. */
    type: '',
    /** How many clips follow the one that plays. */
    remaining: 0,
  })

  private player?: AudioPlayer
  private queue: string[] = []

  constructor(private createPlayer: () => AudioPlayer = createAudioContext) {}

  /** Without any clip what plays goes on. */
  play(clips: readonly (string | undefined)[], type: string): void {
    const queue = clips.filter(clip => !!clip) as string[]
    if (!queue.length) return
    this.stop()
    this.queue = queue
    this.state.type = type
    this.next()
  }

  /** Whether the clip at this place of a run of so many plays. The last clip belongs to the last place, however many there are. */
  isAt(place: number, count: number): boolean {
    return place === count - this.state.remaining - 1
  }

  stop(): void {
    this.queue = []
    Object.assign(this.state, { type: '', remaining: 0 })
    this.player?.pause()
  }

  destroy(): void {
    this.stop()
    this.player?.destroy()
    this.player = undefined
  }

  private next(): void {
    const clip = this.queue.shift()
    if (!clip) return this.stop()
    this.state.remaining = this.queue.length
    // The same player for all: an iPhone only lets sound by itself what a tap has started once.
    this.player ??= this.prepare()
    this.player.src = clip
    this.player.play()
  }

  private prepare(): AudioPlayer {
    const player = this.createPlayer()
    player.on('ended', () => this.state.type && this.next())
    // The browser didn't let it sound.
    player.on('stop', () => this.stop())
    player.onError(() => this.stop())
    return player
  }
}
