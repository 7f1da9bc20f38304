// How the app and the speech service talk; `backend/speech/` holds the other side.
//
// One WebSocket for each recording, to
//   <speechServiceHost>/soe/zh-cmn-Hans-CN/<mode, URL-encoded>/v2/ws
// Browsers can't set headers on a socket, and addresses end up in logs, so the one-time token travels as a subprotocol:
//   the client offers ["vxbl-speech", "token." + base64url(token)], the server selects "vxbl-speech".
//
// The client sends three frames:
//   1. text    {"header":{"namespace":"SpeechEvaluator","name":"StartEvaluation"},"payload":{"langType":"zh-cmn-Hans-CN",
//              "format":"mp3","looseness":9|5|1,"audioUrl":true,"sampleRate":16000,"userId":"...","params":{"mode":"...","refText":"..."}}}
//   2. binary  the whole MP3 file: MPEG-2 Layer III, 16 kHz, mono
//   3. text    {"header":{"namespace":"SpeechEvaluator","name":"StopEvaluation"}}
// The server answers with text frames {"header":{"name","status"},"payload":{"taskId", ...}}; the name is
//   "EvaluationWarning" (the attempt goes on), "EvaluationError" (it failed with that status) or "EvaluationResult".

import type { SpeechEvaluationPayload } from './payload'

export const SPEECH_SUBPROTOCOL = 'vxbl-speech'
const LANGUAGE = 'zh-cmn-Hans-CN'

export interface SpeechParams { mode: string, refText: string }

export interface SpeechMessage {
  header?: { name?: string, status?: string | number }
  payload?: Partial<SpeechEvaluationPayload>
}

/** A host without a scheme is spoken to over a secure connection. */
export function speechAddress(host: string, mode: string): string {
  const base = /^\w+:\/\//.test(host) ? host.replace(/^http/, 'ws') : `wss://${host}`
  return `${base}/soe/${LANGUAGE}/${encodeURIComponent(mode)}/v2/ws`
}

function speechFrame(name: string, payload?: unknown): string {
  return JSON.stringify({ header: { namespace: 'SpeechEvaluator', name }, payload })
}

export function startFrame({ userId, looseness }: { userId: string, looseness: number }, params: SpeechParams): string {
  return speechFrame('StartEvaluation', {
    langType: LANGUAGE,
    format: 'mp3',
    looseness,
    audioUrl: true,
    sampleRate: 16000,
    userId,
    params: { mode: params.mode, refText: params.refText },
  })
}

export const stopFrame = () => speechFrame('StopEvaluation')
