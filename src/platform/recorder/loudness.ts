import { type Microphone, microphoneInUse } from './microphone'

/** Decibels: what a room sounds like in which nobody speaks, and a clear voice. */
const [ROOM, VOICE] = [-50, -20]

/** They listen beside the recording, which knows nothing of them, and go with their microphone. */
const meters = new WeakMap<Microphone, AnalyserNode>()
let samples = new Float32Array()

/** How loud it is where somebody records: from 0, when nothing is heard, to 1. */
export function loudness(): number {
  const microphone = microphoneInUse()
  if (!microphone) return 0
  const meter = meters.get(microphone) ?? connectMeter(microphone)
  meter.getFloatTimeDomainData(samples)
  const power = samples.reduce((sum, sample) => sum + sample * sample, 0) / samples.length
  return Math.min(1, Math.max(0, (10 * Math.log10(power) - ROOM) / (VOICE - ROOM)))
}

function connectMeter(microphone: Microphone): AnalyserNode {
  const meter = microphone.context.createAnalyser()
  microphone.source.connect(meter)
  meters.set(microphone, meter)
  samples = new Float32Array(meter.fftSize)
  return meter
}
