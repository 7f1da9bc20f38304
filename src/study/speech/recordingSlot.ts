import type { PlatformRecording } from '@/platform/recorder/recording'

export interface RecorderHooks {
  /** The microphone is recording. */
  start(): void
  /** The recording ended; its file is the caller's to remove. */
  stop(file: { tempFilePath: string }): void
  /** There is no recording; the message is meant for the pupil. */
  error(message: string, cause?: unknown): void
  /** The next seconds of the file, for who wants to keep them in case the page doesn't live to see its end. */
  piece?(sound: Uint8Array<ArrayBuffer>): void
}

export interface ActiveRecording {
  owner: object
  platform?: PlatformRecording
  /** Gone once the caller has heard the outcome or doesn't want to. */
  hooks?: RecorderHooks
  stopping: boolean
  path?: string
  timer?: ReturnType<typeof setTimeout>
  forgetApp?(): void
}

const STOP_LIMIT = 4000
// A recorder that is silent for so long after its stop won't speak any more; the microphone must not stay taken.
const GRACE = 4000

/** The whole app records one thing at a time. */
let active: ActiveRecording | undefined

export const activeRecording = () => active

export function occupyRecording(recording: ActiveRecording): void {
  active = recording
}

/** Frees the slot, if this recording still holds it, and hands over the hooks that wait for an outcome. */
export function releaseRecording(recording: ActiveRecording): RecorderHooks | undefined {
  if (active !== recording) return undefined
  active = undefined
  clearTimeout(recording.timer)
  recording.forgetApp?.()
  return takeHooks(recording)
}

export function takeHooks(recording: ActiveRecording): RecorderHooks | undefined {
  const { hooks } = recording
  recording.hooks = undefined
  return hooks
}

/** Asks the recorder to end; the slot stays taken until it has. */
export function requestRecordingStop(recording: ActiveRecording): void {
  if (recording.stopping) return
  recording.stopping = true
  const giveUp = (cause?: unknown) => {
    clearTimeout(recording.timer)
    recording.timer = setTimeout(() => releaseRecording(recording), GRACE)
    takeHooks(recording)?.error('录音未能正常结束，请重试', cause)
  }
  recording.timer = setTimeout(giveUp, STOP_LIMIT)
  try {
    recording.platform?.stop()
  }
  catch (cause) {
    recording.stopping = false
    giveUp(cause)
  }
}
