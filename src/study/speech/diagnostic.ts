/*
 * Builds one error log entry from a failed attempt and its failure; neither the text that was read
 * nor the message for the pupil goes into it.
 */
import type { Report } from '@/core/log/reporter'
import type { SpeechAttempt } from './attempt'
import type { Failure } from './failures'
import { statusCodeText } from './status'

/** What the error log learns of a failed attempt. */
export function attemptDiagnostic(attempt: SpeechAttempt, userId: unknown, reason: string, { status, cause }: Failure): Report {
  const { id, params, stage, startedAt, audioBytes, taskId, warningCode } = attempt
  // The code falls back to the cause when the status gives none. A mode such as 'Chapter' fails
  // the pattern because of its capital and is logged as 'unknown'.
  return {
    ...(typeof userId === 'string' && { userid: userId }),
    scene: 'soe',
    engine: 'zy-wss',
    level: reason === 'permission_denied' ? 'warn' : 'error',
    error: { name: 'SpeechEngineError', code: statusCodeText(status) ?? statusCodeText(cause), reason },
    data: {
      attempt_id: id,
      mode: /^[a-z_]{1,20}$/.test(params.mode) ? params.mode : 'unknown',
      stage,
      elapsed_ms: Math.max(0, Date.now() - startedAt),
      audio_bytes: audioBytes,
      task_id: taskId,
      warning_code: warningCode,
    },
  }
}
