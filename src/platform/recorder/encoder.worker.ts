import { createEncoder } from 'wasm-media-encoders'
import programAddress from 'wasm-media-encoders/wasm/mp3?url'

const SAMPLE_RATE = 16000
// Speech keeps its whole range at this rate, and a minute of it is uploaded in a moment.
const BITRATE = 32

async function prepare(): Promise<void> {
  // Fetched as bytes: not every static server knows the type of this file.
  const program = await (await fetch(programAddress)).arrayBuffer()
  const encoder = await createEncoder('audio/mpeg', program)

  /** The port brings a recording's samples, then null; the answer is the finished file. */
  onmessage = ({ data: { port, sampleRate } }: MessageEvent<{ port: MessagePort, sampleRate: number }>) => {
    encoder.configure({ sampleRate, channels: 1, outputSampleRate: SAMPLE_RATE, bitrate: BITRATE })
    const parts: Uint8Array<ArrayBuffer>[] = []
    port.onmessage = ({ data: samples }: MessageEvent<Float32Array | null>) => {
      // The encoder reuses its memory, hence the copy.
      parts.push((samples ? encoder.encode([samples]) : encoder.finalize()).slice())
      if (samples) return
      const file = join(parts)
      postMessage(file, { transfer: [file.buffer] })
    }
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

// Raised as an error, a failed start reaches whoever started this worker.
prepare().catch(reportError)
