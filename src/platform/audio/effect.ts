import { addressOf } from '../files'
import { fetchWhileItComes } from '../steadyFetch'
import { openEffects } from './output'

/** A sound that comes later than this belongs to nothing any more. */
const TOO_LATE = 300

/** A short sound that is heard at the moment of its tap, for which media elements are too slow on phones. */
export class SoundEffect {
  volume = 1
  private buffer: Promise<AudioBuffer> | undefined
  private source: AudioBufferSourceNode | undefined
  private wanted = 0

  constructor(private address: string, private failed: () => void) {}

  /** Fetches the sound, so that it is there when it is wanted. */
  prepare(): void {
    this.load().catch(() => {})
  }

  /** Begins at the start, also while it still sounds. A higher rate makes it higher. */
  play(rate = 1): void {
    this.stop()
    const mine = ++this.wanted
    const asked = performance.now()
    this.load().then((buffer) => {
      if (mine === this.wanted && performance.now() - asked < TOO_LATE) this.start(buffer, rate)
    }, () => {
      if (mine === this.wanted) this.failed()
    })
  }

  stop(): void {
    this.wanted++
    this.source?.stop()
    this.source = undefined
  }

  destroy(): void {
    this.stop()
    this.buffer = undefined
    this.failed = () => {}
  }

  private start(buffer: AudioBuffer, playbackRate: number): void {
    const context = openEffects()
    const gain = new GainNode(context, { gain: this.volume })
    const source = new AudioBufferSourceNode(context, { buffer, playbackRate })
    source.connect(gain).connect(context.destination)
    source.onended = () => gain.disconnect()
    source.start()
    this.source = source
  }

  private load(): Promise<AudioBuffer> {
    this.buffer ??= this.fetch()
    return this.buffer
  }

  private async fetch(): Promise<AudioBuffer> {
    try {
      const answer = await fetchWhileItComes(addressOf(this.address))
      if (!answer.ok) throw new Error(`HTTP ${answer.status}`)
      return await openEffects().decodeAudioData(await answer.arrayBuffer())
    }
    catch (error) {
      // The next time is another attempt.
      this.buffer = undefined
      throw error
    }
  }
}
