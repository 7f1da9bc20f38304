import { Worker } from 'node:worker_threads'
import type { Assessment, ReadingTask } from './assessment.ts'
import type { SpeechOrder } from './order.ts'
import { SpeechRefusal } from './status.ts'

export interface Question { id: number, task: ReadingTask, recording: Uint8Array, order: SpeechOrder }
export type Answer = { id: number } & ({ result: Assessment } | { status: number } | { error: unknown })

interface Waiting { resolve(result: Assessment): void, reject(error: unknown): void }

/** Listens to recordings in a thread of its own, so that nobody else's call waits for it. */
class Judge {
  private thread?: Worker
  private waiting = new Map<number, Waiting>()
  private asked = 0

  /** Starting takes a second, which passes while the pupil's recording is still on its way. */
  prepare(): Worker {
    if (this.thread) return this.thread
    const thread = this.thread = new Worker(new URL('./judgeThread.mjs', import.meta.url))
    thread.on('message', (answer: Answer) => this.receive(answer))
    thread.on('error', error => this.giveUp(error))
    // Listening would hold the process again, so this comes last.
    thread.unref()
    return thread
  }

  assess(task: ReadingTask, recording: Uint8Array, order: SpeechOrder): Promise<Assessment> {
    const id = ++this.asked
    return new Promise((resolve, reject) => {
      this.waiting.set(id, { resolve, reject })
      this.prepare().postMessage({ id, task, recording, order } satisfies Question)
    })
  }

  private receive(answer: Answer): void {
    const { resolve, reject } = this.waiting.get(answer.id)!
    this.waiting.delete(answer.id)
    if ('result' in answer) resolve(answer.result)
    else reject('status' in answer ? new SpeechRefusal(answer.status) : answer.error)
  }

  /** The next reading gets a new thread. */
  private giveUp(error: unknown): void {
    this.thread = undefined
    for (const { reject } of this.waiting.values()) reject(error)
    this.waiting.clear()
  }
}

export const judge = new Judge()
