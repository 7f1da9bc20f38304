import { claim } from '@/platform/claim'
import { keepRecording, removeFile } from '@/platform/files'
import { Draft } from '../drafts/draft'
import type { UnscoredRecording } from './engine'
import { readRecording } from './recordingFile'

type Piece<Details> = Omit<UnscoredRecording, 'sound'> & { details: Details, tempPath?: string }

const A_FEW_DAYS = 3 * 24 * 60 * 60 * 1000

/**
 * A recording that couldn't be scored yet, on the device, in case its page is gone before the network is back.
 * Its place is claimed by whoever has it in hand: no other window, and no page that goes on after it was left, scores it a second time.
 */
export class KeptRecording<Details extends object> {
  private draft?: Draft<Piece<Details>>
  private giveBack?: () => void
  private sound?: UnscoredRecording['sound']
  /** They follow one another, so that nothing is written down after it was dropped. */
  private steps: Promise<unknown> = Promise.resolve()

  /** `place` begins with the pupil's id, as that of every draft. */
  keep(place: string, { sound, ...recording }: UnscoredRecording, details: Details): void {
    if (sound === this.sound) return
    this.sound = sound
    void this.inTurn(async () => {
      if (!await this.hold(place)) return
      const tempPath = keepRecording(sound)
      await this.draft!.keep('recording', { ...recording, details, tempPath })
      removeFile(tempPath)
    })
  }

  /** What an earlier visit left at this place, unless somebody else has it in hand. */
  takeUp(place: string): Promise<{ recording: UnscoredRecording, details: Details } | undefined> {
    return this.inTurn(async () => {
      if (!await this.hold(place)) return
      const [piece] = await this.draft!.pieces()
      if (!piece?.tempPath) return this.free()
      const { details, tempPath, ...recording } = piece
      const sound = this.sound = await readRecording(tempPath)
      return { recording: { ...recording, sound }, details }
    })
  }

  /** It has its score, or nobody wants one any more. */
  drop(): void {
    this.sound = undefined
    void this.inTurn(async () => {
      if (this.giveBack) this.draft!.remove('recording')
      this.free()
    })
  }

  /** Leaves it to a later visit. */
  letGo(): void {
    this.sound = undefined
    void this.inTurn(async () => this.free())
  }

  private async hold(place: string): Promise<boolean> {
    this.draft = new Draft(place, A_FEW_DAYS)
    this.giveBack ??= await claim(place)
    return !!this.giveBack
  }

  private free(): undefined {
    this.giveBack?.()
    this.giveBack = undefined
  }

  private inTurn<Result>(step: () => Promise<Result>): Promise<Result | undefined> {
    // Where nothing can be claimed or read, a recording lasts as long as its page.
    const result = this.steps.then(step).catch(() => this.free())
    this.steps = result
    return result
  }
}
