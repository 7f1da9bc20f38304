import { AudioPlayer } from './player'

function showOnLockScreen(title: string): void {
  if (!('mediaSession' in navigator)) return
  navigator.mediaSession.metadata = title ? new MediaMetadata({ title }) : null
}

/** Goes on while the screen is locked, where the device shows the title beside its own buttons. */
export class BackgroundPlayer extends AudioPlayer {
  title = ''

  override play(): void {
    showOnLockScreen(this.title)
    super.play()
  }

  override stop(): void {
    showOnLockScreen('')
    super.stop()
  }

  /** Nothing has begun, so nothing has to be reset either. */
  protected override blocked(): void {
    this.tell('pause')
  }
}
