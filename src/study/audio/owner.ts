import type { BackgroundPlayer } from '@/platform/audio/backgroundPlayer'

export interface PlayerEvent {
  /** After `silence` nothing begins by itself until the pupil wants it. */
  type: 'play' | 'pause' | 'stop' | 'ended' | 'time' | 'canplay' | 'error' | 'silence'
  /** Seconds, as is the duration, which is 0 until it is known. */
  time: number
  duration: number
  /** Only of an error. */
  error?: unknown
}

export interface PlaybackSnapshot { time: number, duration: number, playing: boolean }

/** Every page model makes one key of its own. */
export type OwnerKey = symbol

type SystemPlayer = Pick<BackgroundPlayer,
  'src' | 'title' | 'playbackRate' | 'currentTime' | 'duration' | 'paused' | 'play' | 'pause' | 'stop' | 'seek' | 'on' | 'onError'>

interface Owner { key: OwnerKey, src: string, listener(event: PlayerEvent): void }

/**
 * Lends the one background player to one page at a time. Whoever claims it last has it; what a former owner
 * still asks for is ignored, so a page left behind can't disturb the audio that another one has started since.
 */
export class BackgroundAudioOwner {
  private player: SystemPlayer | null = null
  private owner: Owner | null = null

  constructor(private createPlayer: () => SystemPlayer) {}

  /** Plays the source. One that is loaded already goes on where it is, unless `force` starts it anew. */
  claim(key: OwnerKey, src: string, title: string, rate: number, listener: Owner['listener'], force = false): void {
    const player = this.player ??= this.start()
    this.owner = { key, src, listener }
    player.playbackRate = rate
    if (force || player.src !== src) {
      player.title = title
      player.src = src
    }
    player.play()
  }

  isOwner(key: OwnerKey): boolean {
    return !!this.ownedBy(key)
  }

  /** Absent for everybody but the owner. */
  snapshot(key: OwnerKey): PlaybackSnapshot | undefined {
    const player = this.ownedBy(key)
    return player && { time: player.currentTime || 0, duration: player.duration || 0, playing: !player.paused }
  }

  pause(key: OwnerKey): void {
    this.ownedBy(key)?.pause()
  }

  /** For whoever records: whatever sounds here would be heard in the recording, and scored. The owner keeps its place. */
  silence(): void {
    const { player, owner } = this
    if (!player || !owner) return
    player.pause()
    owner.listener({ type: 'silence', time: player.currentTime || 0, duration: player.duration || 0 })
  }

  speed(key: OwnerKey, rate: number): void {
    const player = this.ownedBy(key)
    if (player) player.playbackRate = rate
  }

  seek(key: OwnerKey, seconds: number): void {
    this.ownedBy(key)?.seek(seconds)
  }

  release(key: OwnerKey): void {
    if (this.owner?.key !== key) return
    const player = this.ownedBy(key)
    this.owner = null
    player?.stop()
  }

  private ownedBy(key: OwnerKey): SystemPlayer | undefined {
    const { player, owner } = this
    return player && owner?.key === key && player.src === owner.src ? player : undefined
  }

  private start(): SystemPlayer {
    const player = this.createPlayer()
    const forward = (type: PlayerEvent['type'], details: Partial<PlayerEvent> = {}) => {
      // An event of a source that was replaced meanwhile concerns nobody any more.
      if (this.owner?.src !== player.src) return
      this.owner.listener({ type, time: player.currentTime || 0, duration: player.duration || 0, ...details })
    }
    for (const type of ['play', 'pause', 'stop', 'ended', 'canplay'] as const) player.on(type, () => forward(type))
    player.on('timeUpdate', () => forward('time'))
    player.onError(error => forward('error', { error }))
    return player
  }
}
