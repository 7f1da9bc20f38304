import { createEncoder } from 'wasm-media-encoders'

const SAMPLE_RATE = 16000
// Speech keeps its whole range at this rate, and a minute of it is uploaded in a moment.
const BITRATE = 32
/** Bytes; so much is recorded in four seconds. */
const PIECE = 16_000

/** The first message brings the encoder's program, every later one a recording. */
onmessage = ({ data }: MessageEvent<ArrayBuffer>) => {
  // Raised as an error, a failed start reaches whoever started this worker.
  prepare(data).catch(reportError)
}

async function prepare(program: ArrayBuffer): Promise<void> {
  const encoder = await createEncoder('audio/mpeg', program)

  let take: (samples: Float32Array | null) => void

  /** The port brings a recording's samples, then null; the answer is the finished file, and before it, if wanted, its pieces. Null here ends it, too. */
  onmessage = ({ data }: MessageEvent<{ port: MessagePort, sampleRate: number, inPieces: boolean } | null>) => {
    if (!data) return take(null)
    const { port, sampleRate, inPieces } = data
    encoder.configure({ sampleRate, channels: 1, outputSampleRate: SAMPLE_RATE, bitrate: BITRATE })
    const parts: Uint8Array<ArrayBuffer>[] = []
    let handedOut = 0
    take = (samples) => {
      // The encoder reuses its memory, hence the copy.
      parts.push((samples ? encoder.encode([samples]) : encoder.finalize()).slice())
      if (samples) {
        const piece = inPieces ? join(parts.slice(handedOut)) : undefined
        if (!piece || piece.length < PIECE) return
        handedOut = parts.length
        return postMessage({ piece })
      }
      const file = join(parts)
      postMessage(file, { transfer: [file.buffer] })
    }
    port.onmessage = ({ data: samples }: MessageEvent<Float32Array | null>) => take(samples)
  }
  postMessage('ready')
}

function join(parts: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const whole = new Uint8Array(parts.reduce((length, part) => length + part.length, 0))
  let filled = 0
  for (const part of parts) {
    whole.set(part, filled)
    filled += part.length
  }
  return whole
}
