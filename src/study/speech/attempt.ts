import type { SpeechParams } from './protocol'

type AttemptStage = 'permission' | 'record_start' | 'recording' | 'record_stop' | 'read' | 'authorization' | 'connect' | 'send' | 'result'

/** One recording and its assessment. */
export interface SpeechAttempt {
  id: string
  params: SpeechParams
  startedAt: number
  /** Page on which the pupil reads. */
  page?: string
  stage: AttemptStage
  /** How much longer than usual token and connection may take. */
  patience: number
  /** Opens the connection to the speech service. */
  token?: Promise<string>
  /** Ends the conversation with the speech service. */
  hangUp?(): void
  audioBytes?: number
  taskId?: string
  warningCode?: string
  /** Its diagnostic has been sent. */
  reported: boolean
}

let counter = 0

export function createAttempt({ mode, refText }: SpeechParams, page: string | undefined, patience = 1): SpeechAttempt {
  const startedAt = Date.now()
  return { id: `${startedAt.toString(36)}-${++counter}`, params: { mode, refText }, startedAt, page, stage: 'permission', patience, reported: false }
}
