import type { RawData, WebSocket } from 'ws'
import { amount } from '../params.ts'
import type { Assessment, ReadingTask } from './assessment.ts'
import { judge } from './judge.ts'
import type { SpeechOrder } from './order.ts'
import { SpeechRefusal } from './status.ts'

/** The app waits no longer for the longest recording on the weakest line. */
const PATIENCE = 90_000

/** Bytes. A text that can be judged takes a tenth of it. To look through as much as a recording may have would keep everybody waiting. */
const LONGEST_ORDER = 100_000
const TOO_LARGE = 1009

interface Frame { header?: { name?: string }, payload?: { looseness?: number, params?: { mode?: string, refText?: string } } }

function readTask({ looseness, params = {} }: NonNullable<Frame['payload']>): ReadingTask {
  return { mode: String(params.mode ?? 'chapter'), refText: String(params.refText ?? ''), looseness: amount(looseness, 9) || 9 }
}

function say(socket: WebSocket, name: string, { status, payload }: { status?: number, payload?: unknown }) {
  socket.send(JSON.stringify({ header: { namespace: 'SpeechEvaluator', name, status }, payload }))
}

export function refuse(socket: WebSocket, status: number) {
  say(socket, 'EvaluationError', { status })
  socket.close()
}

/** One reading: what is to be read, the sound, and the word that it has ended; then comes the answer. */
export function converse(socket: WebSocket, userid: number, orderFor: (text: string) => SpeechOrder, settle: (recording: Buffer, text: string, assessed: Assessment) => object) {
  let task: ReadingTask | undefined
  let order: SpeechOrder = {}
  let recording: Buffer | undefined
  let isAsked = false
  const isOpen = () => socket.readyState === socket.OPEN

  async function answer() {
    if (order.withhold) return
    if (order.error) return refuse(socket, order.error)
    if (!task || !recording) return socket.close(1002)
    const result = await judge.assess(userid, { task, recording, order }, isOpen)
    if (order.drop === 'result') return socket.terminate()
    if (!isOpen()) return
    if (order.warning) say(socket, 'EvaluationWarning', { status: order.warning, payload: { taskId: result.taskId } })
    say(socket, 'EvaluationResult', { payload: settle(recording, task.refText, result) })
    socket.close()
  }

  async function receive(data: RawData, isBinary: boolean) {
    if (isAsked) return
    if (isBinary) {
      recording = data as Buffer
      if (order.drop === 'sound') socket.terminate()
      return
    }
    if ((data as Buffer).length > LONGEST_ORDER) return socket.close(TOO_LARGE)
    const { header, payload } = JSON.parse(String(data)) as Frame
    if (header?.name === 'StartEvaluation') {
      task = readTask(payload ?? {})
      order = orderFor(task.refText)
      if (order.drop === 'open') return socket.terminate()
    }
    if (header?.name !== 'StopEvaluation') return
    isAsked = true
    await answer()
  }

  const timeout = setTimeout(() => socket.terminate(), PATIENCE)
  socket.on('close', () => clearTimeout(timeout))
  socket.on('message', (data, isBinary) => {
    receive(data, isBinary).catch((error) => {
      if (error instanceof SpeechRefusal) return refuse(socket, error.status)
      console.error('speech service:', error)
      socket.close(1011)
    })
  })
}
