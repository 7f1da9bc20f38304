import { availableParallelism } from 'node:os'
import { Worker } from 'node:worker_threads'
import { hanziOnly } from '../../src/study/text/hanzi.ts'
import type { Assessment, ReadingTask } from './assessment.ts'
import { LONGEST_WORD } from './limits.ts'
import type { SpeechOrder } from './order.ts'
import { SpeechRefusal, speechStatus } from './status.ts'

export interface Question { task: ReadingTask, recording: Uint8Array, order: SpeechOrder }
export type Answer = { result: Assessment } | { status: number } | { error: unknown }

interface Asked {
  question: Question
  userid: number
  /** Lower ones are listened to first. */
  turn: number
  /**
   * When it will have waited for as long as it sounds. Within a turn, what is due first is listened to first: behind a class's long
   * stories a poem would wait for minutes, and with the shortest first a story might never be heard.
   */
  due: number
  isWanted(): boolean
  resolve(result: Assessment): void
  reject(error: unknown): void
}

/** One core stays free for everybody else's calls. */
const MOST_THREADS = Math.max(1, availableParallelism() - 1)

/** Brothers and sisters read at once. Whoever asks for more of one account waits until everybody else was heard. */
const AT_ONCE = 3

/** A minute of sound has 240 kB. */
const BYTES_A_MILLISECOND = 4

/** Starting a thread takes two seconds of a core. In that time one that is there listens to so many bytes, which is a dozen poems. */
const WORTH_A_THREAD = 300_000

/** Each thread takes 100 MB, so what only a whole class needs stays until the next lesson, and no longer. */
const LONGEST_REST = 60 * 60_000

/** Listens to recordings in threads of its own, at most as many as there are cores: a class finishes together, and nobody else's call may wait for it. */
export class Judge {
  private threads = new Set<Worker>()
  private resting = new Map<Worker, NodeJS.Timeout>()
  private listening = new Map<Worker, Asked>()
  private waiting: Asked[] = []
  private hasScoredText = false

  constructor(private mostThreads = MOST_THREADS) {}

  /** Starting takes a second, which passes while the pupil's recording is still on its way. */
  prepare(): void {
    if (!this.threads.size) this.start()
  }

  /** Who doesn't want the answer any more when it is their turn never gets one. */
  assess(userid: number, question: Question, isWanted: () => boolean): Promise<Assessment> {
    return new Promise((resolve, reject) => {
      const own = [...this.listening.values(), ...this.waiting].filter(asked => asked.userid === userid && asked.isWanted())
      const due = Date.now() + question.recording.length / BYTES_A_MILLISECOND
      this.waiting.push({ question, userid, turn: Math.floor(own.length / AT_ONCE), due, isWanted, resolve, reject })
      this.waiting.sort((a, b) => a.turn - b.turn || a.due - b.due)
      // The one that worked last, so that the others can go.
      const rested = [...this.resting.keys()].at(-1)
      if (rested) this.next(rested)
      else if (!this.threads.size || this.threads.size < this.mostThreads && this.soundAhead() / this.threads.size > WORTH_A_THREAD) this.start()
    })
  }

  /** Of whoever waits, and of those who are waited for: behind a long story a poem would wait for seconds. */
  private soundAhead(): number {
    return [...this.listening.values(), ...this.waiting].reduce((sum, { question }) => sum + question.recording.length, 0)
  }

  private start(): void {
    const thread = new Worker(new URL('./judgeThread.mjs', import.meta.url))
    this.threads.add(thread)
    thread.on('message', (answer: Answer | 'ready') => {
      if (answer !== 'ready') this.settle(thread, answer)
      this.next(thread)
    })
    thread.on('error', error => this.replace(thread, error))
    // Listening would hold the process again, so this comes last.
    thread.unref()
  }

  private next(thread: Worker): void {
    clearTimeout(this.resting.get(thread))
    this.resting.delete(thread)
    this.waiting = this.waiting.filter(({ isWanted }) => isWanted())
    const asked = this.waiting.shift()
    if (asked) {
      this.listening.set(thread, asked)
      thread.postMessage(asked.question)
    }
    else this.resting.set(thread, setTimeout(() => this.dismiss(thread), LONGEST_REST).unref())
  }

  private settle(thread: Worker, answer: Answer): void {
    const { question, resolve, reject } = this.listening.get(thread)!
    this.listening.delete(thread)
    this.hasScoredText ||= 'result' in answer && hanziOnly(question.task.refText).length > LONGEST_WORD
    if ('result' in answer) resolve(answer.result)
    else reject('status' in answer ? new SpeechRefusal(answer.status) : this.failure(answer.error))
  }

  /**
   * Without a refusal the app would send this recording again for ever, and its text couldn't be read anew. But until a text was
   * scored, it may be the service that breaks at all of them, though single words go well: then they wait for its repair.
   */
  private failure(error: unknown): unknown {
    if (!this.hasScoredText) return error
    console.error('speech service:', error)
    return new SpeechRefusal(speechStatus.broken)
  }

  /** One always stays, for the next pupil. */
  private dismiss(thread: Worker): void {
    if (this.threads.size === 1) return
    this.forget(thread)
    void thread.terminate()
  }

  /** What broke a thread costs one reading its answer, and never the others. */
  private replace(thread: Worker, error: unknown): void {
    const asked = this.listening.get(thread) ?? this.waiting.shift()
    this.forget(thread)
    asked?.reject(error)
    if (this.waiting.length) this.start()
  }

  private forget(thread: Worker): void {
    this.threads.delete(thread)
    this.resting.delete(thread)
    this.listening.delete(thread)
  }
}

export const judge = new Judge()
