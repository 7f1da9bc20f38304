import { RecordPermissionError, recordPermissionMessages } from './error'

export interface MicrophoneRuntime {
  /** The page in view, and its pupil, wait for the microphone from now on. */
  noteAsker(): void
  isAuthorized(): Promise<boolean>
  /** Asks for the microphone; rejects when it isn't given. */
  authorize(): Promise<void>
  /** Whether the pupil wants to change the refusal. */
  confirmOpenSettings(): Promise<boolean>
  /** Resolves with whether the microphone may be used afterwards. */
  openSettings(): Promise<boolean>
}

/** No recording begins before `ensure` has resolved. */
export class MicrophonePermission {
  private pending: Promise<void> | null = null

  constructor(private runtime: MicrophoneRuntime) {}

  /** Whoever asks while a question is still open gets its answer, so that there is one dialog at a time. */
  ensure(): Promise<void> {
    this.runtime.noteAsker()
    this.pending ??= this.run().finally(() => { this.pending = null })
    return this.pending
  }

  private async run(): Promise<void> {
    const { denied, failed } = recordPermissionMessages
    try {
      if (await this.runtime.isAuthorized() || await this.isGranted()) return
      if (!await this.runtime.confirmOpenSettings()) throw new RecordPermissionError(denied, 'denied')
      if (!await this.runtime.openSettings()) throw new RecordPermissionError(failed, 'failed')
    }
    catch (error) {
      throw error instanceof RecordPermissionError ? error : new RecordPermissionError(failed, 'failed', error)
    }
  }

  private isGranted(): Promise<boolean> {
    return this.runtime.authorize().then(() => true, () => false)
  }
}
