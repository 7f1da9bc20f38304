import { addressOf } from '../files'
import { LONGEST_SILENCE } from '../steadyFetch'
import { takePlayer } from './output'

type PlayerEvent = 'canplay' | 'play' | 'pause' | 'stop' | 'seeked' | 'ended' | 'timeUpdate'

export interface AudioFailure {
  /** Only what a pupil can do something about; empty otherwise. */
  errMsg: string
  errCode?: number
}

const NO_NETWORK = '网络不可用，请检查网络后重试'

/** Plays one sound at a time. Nothing that it does throws: what fails, also later, arrives as an error event. */
export class AudioPlayer {
  protected audio = takePlayer()
  private address = ''
  /** Where a sound that isn't loaded any more goes on; undefined while it is loaded. */
  private resting: number | undefined
  private listeners: Partial<Record<PlayerEvent, () => void>> = {}
  private failed: (error: AudioFailure) => void = () => {}
  private silence: ReturnType<typeof setTimeout> | undefined

  constructor() {
    const { audio } = this
    audio.preload = 'auto'
    audio.oncanplay = () => this.tell('canplay')
    audio.onplay = () => this.tell('play')
    audio.onpause = () => {
      // The browser also pauses at the end.
      if (!audio.ended) this.tell('pause')
    }
    audio.onseeked = () => this.tell('seeked')
    audio.onended = () => this.tell('ended')
    audio.ontimeupdate = () => {
      if (this.resting === undefined) this.tell('timeUpdate')
    }
    audio.onerror = () => this.failed({ errMsg: navigator.onLine ? '' : NO_NETWORK, errCode: audio.error?.code })
    for (const event of ['play', 'waiting', 'progress', 'canplay', 'pause', 'error']) audio.addEventListener(event, () => this.awaitSound())
  }

  /** Reads back as it was set, while the browser would answer with the address in its own spelling. */
  get src(): string { return this.address }
  /** Loads the sound and begins at its start, also when it is the same one again. */
  set src(address: string) {
    this.address = address
    this.resting = undefined
    this.audio.src = addressOf(address)
  }

  get autoplay(): boolean { return this.audio.autoplay }
  set autoplay(value: boolean) { this.audio.autoplay = value }
  get loop(): boolean { return this.audio.loop }
  set loop(value: boolean) { this.audio.loop = value }

  get playbackRate(): number { return this.audio.playbackRate }
  /** With every new source the browser falls back to the default rate. */
  set playbackRate(rate: number) { this.audio.defaultPlaybackRate = this.audio.playbackRate = rate }

  /** The browser goes on calling a broken source played. */
  get paused(): boolean { return this.audio.paused || !!this.audio.error }
  /** Seconds. */
  get currentTime(): number { return this.resting ?? this.audio.currentTime }
  /** Seconds; 0 until the sound's length is known. */
  get duration(): number { return Number.isFinite(this.audio.duration) ? this.audio.duration : 0 }

  play(): void {
    if (this.resting !== undefined) this.wake(this.resting)
    else if (this.audio.error) this.reload()
    this.audio.play().catch((error: DOMException) => {
      // An aborted start was meant so, and a broken source has its own event.
      if (error.name === 'NotAllowedError') this.blocked()
    })
  }

  pause(): void {
    this.audio.pause()
  }

  stop(): void {
    this.audio.pause()
    this.seek(0)
    this.tell('stop')
  }

  seek(seconds: number): void {
    if (this.resting === undefined) this.audio.currentTime = seconds
    else this.resting = seconds
  }

  /** Lets go of the loaded sound, as browsers hold only so many. It is fetched again when it is to be played. */
  rest(): void {
    if (!this.address || this.resting !== undefined) return
    this.resting = this.audio.ended ? 0 : this.audio.currentTime
    this.unload()
  }

  destroy(): void {
    this.listeners = {}
    this.failed = () => {}
    this.unload()
  }

  /** One listener for each event. */
  on(event: PlayerEvent, listener: () => void): void {
    this.listeners[event] = listener
  }

  onError(listener: (error: AudioFailure) => void): void {
    this.failed = listener
  }

  /** The browser waits for ever for a sound that hangs on a bad line, also when it is played again. */
  private awaitSound(): void {
    clearTimeout(this.silence)
    if (this.paused || this.audio.readyState >= HTMLMediaElement.HAVE_FUTURE_DATA) return
    this.silence = setTimeout(() => {
      this.rest()
      this.failed({ errMsg: NO_NETWORK })
    }, LONGEST_SILENCE)
  }

  private unload(): void {
    this.audio.pause()
    this.audio.removeAttribute('src')
    this.audio.load()
  }

  private wake(seconds: number): void {
    this.src = this.address
    this.audio.currentTime = seconds
  }

  /** The browser doesn't try a broken source again by itself. It goes on where it broke off. */
  private reload(): void {
    const { currentTime } = this.audio
    this.audio.load()
    this.audio.currentTime = currentTime
  }

  /** The browser lets nothing sound before the first tap. Whoever waits for the end must not wait for ever. */
  protected blocked(): void {
    this.tell('stop')
  }

  protected tell(event: PlayerEvent): void {
    this.listeners[event]?.()
  }
}
