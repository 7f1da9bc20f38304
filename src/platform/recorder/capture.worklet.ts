// Runs on the audio thread: gathers the microphone's samples and hands them straight to the encoder.

declare const registerProcessor: (name: string, processor: unknown) => void
declare class AudioWorkletProcessor { readonly port: MessagePort }

// Small enough that little is left to encode when the recording ends.
const BLOCK = 1024

class Capture extends AudioWorkletProcessor {
  private encoder?: MessagePort
  private block = new Float32Array(BLOCK)
  private filled = 0
  private isOver = false

  constructor() {
    super()
    // A port begins a recording, null ends it; nothing follows on "over".
    this.port.onmessage = ({ data }) => {
      if (data instanceof MessagePort) this.encoder = data
      else if (data === 'over') this.isOver = true
      else this.end()
    }
  }

  process([input]: Float32Array[][], [output]: Float32Array[][]): boolean {
    // A microphone without sound to give still lets time pass.
    const samples = input?.[0] ?? new Float32Array(output?.[0]?.length ?? 128)
    for (let done = 0; this.encoder && done < samples.length;) {
      const part = samples.subarray(done, done + BLOCK - this.filled)
      this.block.set(part, this.filled)
      this.filled += part.length
      done += part.length
      if (this.filled === BLOCK) this.flush()
    }
    return !this.isOver
  }

  private flush(): void {
    const samples = this.block.slice(0, this.filled)
    this.encoder?.postMessage(samples, [samples.buffer])
    this.filled = 0
  }

  private end(): void {
    this.flush()
    this.encoder?.postMessage(null)
    this.encoder = undefined
  }
}

registerProcessor('capture', Capture)
