import { keepFile } from '@/platform/files'
import { Draft, dropDraft } from '@/study/drafts/draft'

interface Piece {
  sound: Uint8Array<ArrayBuffer>
  /** How long the recording is at its end. */
  seconds: number
}

/** A recording under way, written down piece by piece: a page that is reloaded or thrown away costs only its last seconds. */
export class RunningVoice {
  private place: string
  private draft: Draft<Piece>
  private count = 0

  constructor(homework: string) {
    this.place = `${homework}voice/`
    this.draft = new Draft(this.place)
  }

  add(sound: Piece['sound'], seconds: number): void {
    void this.draft.keep(String(this.count++).padStart(4, '0'), { sound, seconds })
  }

  /** What there is of a recording that never ended. */
  async found(): Promise<{ tempPath: string, duration: number } | undefined> {
    const pieces = await this.draft.pieces()
    return pieces.length ? { tempPath: keepFile(new Blob(pieces.map(({ sound }) => sound), { type: 'audio/mpeg' })), duration: pieces.at(-1)!.seconds } : undefined
  }

  drop(): Promise<void> {
    this.count = 0
    return dropDraft(this.place)
  }
}
