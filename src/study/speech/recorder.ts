import { onApp } from '@/platform/appEvents'
import { closeUnusedMicrophone } from '@/platform/recorder/microphone'
import { startRecording } from '@/platform/recorder/recording'
import { removeRecordingFile, verifyRecording } from './recordingFile'
import { activeRecording, type ActiveRecording, occupyRecording, type RecorderHooks, releaseRecording, requestRecordingStop, takeHooks } from './recordingSlot'

export type { RecorderHooks }

/** Records the pupil's voice into an MP3 file. Permission comes first: it is what opens the microphone. */
export class SpeechRecorder {
  private requireMp3: boolean

  constructor({ requireMp3 = false }: { requireMp3?: boolean } = {}, private record = startRecording) {
    this.requireMp3 = requireMp3
  }

  /** Throws when anything in the app still records. Otherwise exactly one of the hooks `stop` and `error` follows, unless `cancel` comes first. */
  start(hooks: RecorderHooks): void {
    if (activeRecording()) throw new Error('录音正在结束，请稍后重试')
    const recording: ActiveRecording = { owner: this, hooks, stopping: false }
    occupyRecording(recording)
    recording.forgetApp = onApp('hide', () => {
      // A page hears of it first: one that has ended its recording wants to keep what was read so far.
      if (recording.stopping) return
      const abandoned = takeHooks(recording)
      requestRecordingStop(recording)
      abandoned?.error('录音已中断，请返回后重新录制')
    })
    try {
      recording.platform = this.record({
        done: path => void this.deliver(recording, path),
        piece: hooks.piece && (sound => recording.hooks?.piece?.(sound)),
        failed: cause => releaseRecording(recording)?.error('录音失败，请检查麦克风是否可用后重试', cause),
      })
    }
    catch (error) {
      releaseRecording(recording)
      throw error
    }
    recording.hooks?.start()
  }

  stop(): void {
    const recording = this.own()
    if (recording) requestRecordingStop(recording)
  }

  /** Ends the recording; its caller hears nothing more. */
  cancel(): void {
    const recording = this.own()
    if (!recording) return closeUnusedMicrophone()
    takeHooks(recording)
    requestRecordingStop(recording)
  }

  private own(): ActiveRecording | undefined {
    const recording = activeRecording()
    return recording?.owner === this ? recording : undefined
  }

  private async deliver(recording: ActiveRecording, path: string): Promise<void> {
    // A platform may say the same thing twice; the file belongs to the caller by then.
    if (recording.path === path) return
    recording.path = path
    if (path && recording.hooks && this.requireMp3) {
      try {
        await verifyRecording(path)
      }
      catch (cause) {
        const hooks = releaseRecording(recording)
        removeRecordingFile(path)
        hooks?.error('录音格式或读取异常，请重新录制', cause)
        return
      }
    }
    const hooks = releaseRecording(recording)
    if (!path) hooks?.error('录音为空，请重新录制')
    else if (hooks) hooks.stop({ tempFilePath: path })
    else removeRecordingFile(path)
  }
}
