import encoderProgram from 'wasm-media-encoders/wasm/mp3?url'
import { onApp } from '../appEvents'
import { lettersCame } from '../device'
import { renewOpenPage } from '../fetchedLater'
import { whenIdle } from '../idle'
import { withinTime } from '../timeLimit'
import { noteRecording } from './afterRecording'
import captureAddress from './capture.worklet.ts?worker&url'
import encoderAddress from './encoder.worker.ts?worker&url'
import { keepTool } from './tools'

export interface Microphone {
  stream: MediaStream
  source: MediaStreamAudioSourceNode
  context: AudioContext
  capture: AudioWorkletNode
  encoder: Worker
}

const SAMPLE_RATE = 16000
const PREPARE_LIMIT = 10_000
/** Half of the time in which the microphone has to be open: the browser may still have to ask for it. */
const TOOLS_LIMIT = 30_000
// From the permission over preparations and countdown to the first word.
const HOLD_BEFORE_USE = 10_000
const HOLD_AFTER_USE = 1500
const END_OF_CAPTURE = 100

let microphone: Microphone | undefined
let inUse = false
/** It was opened for a recording that hasn't begun yet. */
let isExpected = false
let opening: Promise<boolean> | undefined
/** For whoever asked last. */
let isWanted: () => boolean
let timer: ReturnType<typeof setTimeout> | undefined
let forgetApp = () => {}

whenIdle(async () => {
  // Whoever records before that fetches the tools at once.
  await lettersCame
  keepTools().catch(() => {})
})

const keepTools = () => Promise.all([keepTool(captureAddress), keepTool(encoderAddress), keepTool(encoderProgram)])

const isLive = ({ stream, context }: Microphone) =>
  context.state === 'running' && stream.getAudioTracks().every(track => track.readyState === 'live' && !track.muted)

/** False on devices without any way to record, and on pages without a secure address. */
export const canRecord = (): boolean => !!navigator.mediaDevices

function expectRecording(): void {
  isExpected = true
  noteRecording(true)
  releaseAfter(HOLD_BEFORE_USE)
}

/** True when a recording could begin at once; the microphone then stays open a while longer. */
export function keepMicrophoneOpen(): boolean {
  if (!microphone || !isLive(microphone)) return false
  expectRecording()
  return true
}

/**
 * Opens the microphone ahead of its use, so that no syllable is lost; the browser asks the user where it has to.
 * Resolves with false when the user refuses, rejects when there is no working microphone.
 * On a slow line a pupil may go elsewhere before the tools are there; `stillWanted` tells, so that nobody is asked out of the blue.
 */
export function openMicrophone(stillWanted: () => boolean): Promise<boolean> {
  if (keepMicrophoneOpen()) return Promise.resolve(true)
  isWanted = stillWanted
  opening ??= open().finally(() => {
    opening = undefined
    if (!microphone) noteRecording(false)
  })
  return opening
}

async function open(): Promise<boolean> {
  closeMicrophone()
  noteRecording(true)
  // First of all, or the microphone would be open while they come.
  const [captureTool, encoderTool, programTool] = await fetchTools()
  if (!isWanted()) throw new Error('录音已取消')
  const stream = await askForStream()
  if (!stream) return false
  const parts: Partial<Microphone> = { stream }
  try {
    const encoder = parts.encoder = new Worker(encoderTool, { type: 'module' })
    const source = parts.source = listenTo(stream)
    const context = parts.context = source.context as AudioContext
    const [capture] = await withinTime(PREPARE_LIMIT, Promise.all([startCapture(source, captureTool), startEncoder(encoder, programTool), context.resume()]))
    microphone = { stream, source, context, capture, encoder }
  }
  catch (cause) {
    shut(parts)
    throw new Error('麦克风没有准备好，请重试', { cause })
  }
  forgetApp = onApp('hide', () => {
    // A running recording ends first and lets go of the microphone then.
    if (!inUse) closeMicrophone()
  })
  expectRecording()
  return true
}

async function fetchTools(): ReturnType<typeof keepTools> {
  try {
    return await withinTime(TOOLS_LIMIT, keepTools())
  }
  catch (cause) {
    // After an update they may be gone.
    await renewOpenPage()
    throw new Error('网络不可用，请检查网络后重试', { cause })
  }
}

async function askForStream(): Promise<MediaStream | undefined> {
  try {
    // A reading is judged as it sounds: only its loudness is evened out.
    return await navigator.mediaDevices.getUserMedia({ audio: { channelCount: 1, echoCancellation: false, noiseSuppression: false, autoGainControl: true } })
  }
  catch (cause) {
    const name = cause instanceof DOMException ? cause.name : ''
    if (name === 'NotAllowedError') return undefined
    throw new Error(name === 'NotFoundError' ? '没有找到麦克风，请接上后重试' : '麦克风无法使用，请检查后重试', { cause })
  }
}

/** Some browsers only take a microphone at its own rate; the encoder then brings it down. */
function listenTo(stream: MediaStream): MediaStreamAudioSourceNode {
  const context = new AudioContext({ sampleRate: SAMPLE_RATE })
  try {
    return context.createMediaStreamSource(stream)
  }
  catch {
    void context.close()
    return new AudioContext().createMediaStreamSource(stream)
  }
}

async function startCapture(source: MediaStreamAudioSourceNode, tool: string): Promise<AudioWorkletNode> {
  await source.context.audioWorklet.addModule(tool)
  const capture = new AudioWorkletNode(source.context, 'capture', { numberOfInputs: 1, numberOfOutputs: 0, channelCount: 1, channelCountMode: 'explicit' })
  source.connect(capture)
  return capture
}

async function startEncoder(encoder: Worker, programAddress: string): Promise<void> {
  const ready = new Promise<void>((resolve, reject) => {
    encoder.onmessage = () => resolve()
    encoder.onerror = event => reject(new Error(event.message || 'the encoder did not start'))
  })
  // As bytes: not every static server knows the type of this file.
  const program = await (await fetch(programAddress)).arrayBuffer()
  encoder.postMessage(program, [program])
  return ready
}

/** Lends the open microphone to a recording. */
export function takeMicrophone(): Microphone {
  if (!keepMicrophoneOpen()) throw new Error('麦克风没有准备好，请重试')
  inUse = true
  clearTimeout(timer)
  return microphone!
}

/** For who only listens beside a recording. */
export const microphoneInUse = (): Microphone | undefined => inUse ? microphone : undefined

/** After a fault the next recording gets a new microphone; otherwise the next section may follow on the same one. */
export function returnMicrophone(lent: Microphone, faulty: boolean): void {
  if (lent !== microphone) return
  inUse = isExpected = false
  noteRecording(false)
  if (faulty) closeMicrophone()
  else releaseAfter(HOLD_AFTER_USE)
}

/** Whoever wanted to record doesn't want to any more. */
export function closeUnusedMicrophone(): void {
  if (isExpected && !inUse) closeMicrophone()
}

function releaseAfter(milliseconds: number): void {
  clearTimeout(timer)
  if (!inUse) timer = setTimeout(closeMicrophone, milliseconds)
}

function closeMicrophone(): void {
  clearTimeout(timer)
  inUse = false
  forgetApp()
  if (microphone) shut(microphone)
  microphone = undefined
  noteRecording(false)
}

function shut({ stream, source, context, capture, encoder }: Partial<Microphone>): void {
  stream?.getTracks().forEach(track => track.stop())
  encoder?.terminate()
  // Browsers keep a capture that still has a source, or didn't end before its context did, and the context with it, for ever.
  source?.disconnect()
  capture?.port.postMessage('over')
  setTimeout(() => void context?.close(), END_OF_CAPTURE)
}
