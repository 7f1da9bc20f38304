/*
 * Builds a SpeechEngine on the app's real recorder, files, token request, socket and log; the
 * engine takes them as parts, so tests can hand it fakes.
 */
import { speechServiceHost } from '@/core/config/settings'
import { api, reporter } from '@/core/services'
import { whenIdle } from '@/platform/idle'
import { topPage } from '@/platform/pages'
import { openSocket } from '@/platform/socket'
import { ensureMicrophoneOnce } from '../permission'
import { SpeechEngine, type SpeechEngineConfig } from './engine'
import { speechAddress, SPEECH_SUBPROTOCOL } from './protocol'
import { SpeechRecorder } from './recorder'
import { readRecording, removeRecordingFile } from './recordingFile'
import { requestSpeechToken } from './token'

const AFTER_SCORE = 1000

export function createSpeechEngine(config: SpeechEngineConfig): SpeechEngine {
  return new SpeechEngine(config, {
    recorder: new SpeechRecorder(),
    read: readRecording,
    discard: removeRecordingFile,
    ensurePermission: ensureMicrophoneOnce,
    // The engine passes a higher patience for a repeat, and it has to reach the request for the
    // longer wait to apply there.
    requestToken: patience => requestSpeechToken(api, patience),
    connect: (mode, token, events) => openSocket({ address: speechAddress(speechServiceHost, mode), protocol: SPEECH_SUBPROTOCOL, token }, events),
    report(report, topic) {
      const send = () => void reporter.report(report, topic)
      // The record of a result is large, and the pupil is waiting for the score, which has to be stored first.
      if (topic === 'record-log') setTimeout(() => whenIdle(send), AFTER_SCORE)
      else send()
    },
    // Undefined while there is no top page; otherwise a slash goes before the route, so 'pages/a'
    // is reported as '/pages/a'.
    currentPage: () => topPage() && `/${topPage()!.route}`,
  })
}
