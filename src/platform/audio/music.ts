import { turnDown } from './output'
import { AudioPlayer } from './player'

/** Music that plays on and on. After a reload the browser lets nothing sound by itself; it then begins with the next tap. */
export class Music extends AudioPlayer {
  private wanted = false

  constructor(address: string, volume = 1) {
    super()
    if (volume < 1) turnDown(this.audio, volume)
    this.loop = true
    this.src = address
  }

  override play(): void {
    this.wanted = true
    super.play()
  }

  override pause(): void {
    this.wanted = false
    super.pause()
  }

  override destroy(): void {
    this.wanted = false
    super.destroy()
  }

  protected override blocked(): void {
    addEventListener('click', () => this.wanted && super.play(), { once: true, capture: true })
  }
}
