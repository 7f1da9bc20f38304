import type { Socket, SocketEvents } from '@/platform/socket'
import type { SpeechAttempt } from './attempt'
import type { Failure, FailureReason } from './failures'
import type { SpeechEvaluationPayload } from './payload'
import type { SpeechMessage } from './protocol'
import { speechStatusMessages } from './status'

interface ConversationEvents {
  warning(status: string | number): void
  /** The last event: the scores. */
  result(payload: SpeechEvaluationPayload): void
  /** The last event: there are none. */
  failed(reason: FailureReason, failure?: Failure): void
}

const CONNECT_LIMIT = 5000
const RESULT_LIMIT = 10_000
/** Bytes that a weak line sends in a millisecond: a long recording may take a while. */
const WEAK_LINE = 16
const TASK_ID = /^[\w-]{1,80}$/

/** Sends the frames of one recording to the speech service and hears its answers. Returns what ends it early and silently. */
export function converse(attempt: SpeechAttempt, frames: (string | Uint8Array<ArrayBuffer>)[], connect: (events: SocketEvents) => Socket, events: ConversationEvents): () => void {
  let ended = false
  let timer: ReturnType<typeof setTimeout> | undefined

  function end(): void {
    ended = true
    clearTimeout(timer)
    socket.close()
  }

  function fail(reason: FailureReason, failure?: Failure): void {
    if (ended) return
    end()
    events.failed(reason, failure)
  }

  function limit(milliseconds: number, reason: () => FailureReason): void {
    clearTimeout(timer)
    timer = setTimeout(() => fail(reason()), milliseconds)
  }

  async function send(): Promise<void> {
    if (ended) return
    attempt.stage = 'send'
    limit(RESULT_LIMIT + Math.floor((attempt.audioBytes ?? 0) / WEAK_LINE), () => attempt.stage === 'send' ? 'send_timeout' : 'result_timeout')
    try {
      // The socket keeps the order, so no frame has to wait for the one before it.
      await Promise.all(frames.map(frame => socket.send(frame)))
      attempt.stage = 'result'
    }
    catch (cause) {
      fail('send_failed', { cause })
    }
  }

  function receive(data: unknown): void {
    if (ended || typeof data !== 'string') return
    try {
      answer(JSON.parse(data) as SpeechMessage)
    }
    catch (cause) {
      fail('invalid_message', { cause })
    }
  }

  function answer({ header = {}, payload }: SpeechMessage): void {
    const status = header.status ?? ''
    if (typeof payload?.taskId === 'string' && TASK_ID.test(payload.taskId)) attempt.taskId = payload.taskId

    if (header.name === 'EvaluationError') return fail('vendor_error', { status, message: speechStatusMessages[status] })
    if (header.name === 'EvaluationWarning') return events.warning(status)
    if (header.name !== 'EvaluationResult') return
    if (!Number.isFinite(payload?.overall)) return fail('invalid_result')
    attempt.stage = 'result'
    end()
    events.result(payload as SpeechEvaluationPayload)
  }

  const socket = connect({
    open: () => void send(),
    message: receive,
    refused: () => fail('connect_failed'),
    error: cause => fail('socket_error', { cause }),
    close: () => fail('socket_closed'),
  })
  limit(CONNECT_LIMIT * attempt.patience, () => 'connect_timeout')
  return end
}
