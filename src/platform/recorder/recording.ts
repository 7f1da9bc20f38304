import { interruptApp } from '../app'
import { keepRecording } from '../files'
import { returnMicrophone, takeMicrophone } from './microphone'

export interface RecordingOutcome {
  /** Path of the MP3 file; empty when there was nothing to hear. */
  done(path: string): void
  failed(cause: unknown): void
  /** The next seconds of the file, while it grows: of a long recording something should be left when its page is thrown away. */
  piece?(sound: Uint8Array<ArrayBuffer>): void
}

export interface PlatformRecording { stop(): void }

const FINISH_LIMIT = 2000

/**
 * Records from the open microphone: MP3, 16 kHz, mono, encoded while it goes on. Runs at once, or throws.
 * Exactly one outcome follows, at the latest shortly after `stop`.
 */
export function startRecording({ done, failed, piece }: RecordingOutcome): PlatformRecording {
  const microphone = takeMicrophone()
  const { context, capture, encoder, stream } = microphone
  const [track] = stream.getAudioTracks()
  let settled = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function settle(faulty: boolean, tell: () => void): void {
    if (settled) return
    settled = true
    clearTimeout(timer)
    track!.onended = track!.onmute = context.onstatechange = null
    returnMicrophone(microphone, faulty)
    tell()
  }
  const isHearing = () => context.state === 'running'
  const fail = (reason: string) => settle(true, () => failed(new Error(reason)))

  encoder.onmessage = ({ data }: MessageEvent<Uint8Array<ArrayBuffer> | { piece: Uint8Array<ArrayBuffer> }>) => {
    if ('piece' in data) piece?.(data.piece)
    else settle(!isHearing(), () => done(data.length ? keepRecording(data) : ''))
  }
  encoder.onerror = event => fail(event.message || 'the encoder failed')
  // A headset was pulled out, or a call takes the microphone away without ending anything: what was read so far counts.
  track!.onended = track!.onmute = interruptApp
  context.onstatechange = () => {
    if (!isHearing()) interruptApp()
  }

  const samples = new MessageChannel()
  encoder.postMessage({ port: samples.port1, sampleRate: context.sampleRate, inPieces: !!piece }, [samples.port1])
  capture.port.postMessage(samples.port2, [samples.port2])

  return {
    stop() {
      // What stands still hears no orders.
      if (isHearing()) capture.port.postMessage(null)
      else encoder.postMessage(null)
      timer ??= setTimeout(() => fail('the recording did not end'), FINISH_LIMIT)
    },
  }
}
