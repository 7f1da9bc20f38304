/*
 * Queues log records and passes them to the injected sender, one batch at a time. A flush starts
 * when ten entries wait or 500 ms after a lone one arrived, and each finished batch starts the
 * next until the queue is empty. The promise that report returns settles with the answer to its
 * batch, or with undefined if the entry was dropped or no answer came.
 */
import type { HttpAnswer } from '@/platform/http'

export type LogTopic = 'record-log' | 'realtime-log'
export type LogRecord = Record<string, unknown>

interface LogEntry { contents: Record<string, string>, time: number }
interface QueuedEntry { topic: LogTopic, entry: LogEntry, done(answer?: HttpAnswer): void }

type SendLogs = (topic: LogTopic, body: { logs: LogEntry[], source: string }) => Promise<HttpAnswer>

const QUEUE_LIMIT = 40
const BATCH_SIZE = 10
const FLUSH_DELAY = 500
const RETRY_DELAY = 1000

const IDENTITY = ['userid', 'data', 'engine', 'page', 'product', 'system', 'platform', 'client_platform', 'device_id', 'version']
/**
 * Only the fields listed for a topic are sent; other members of a record are left out silently.
 */
const FIELDS: Record<LogTopic, string[]> = {
  'record-log': IDENTITY,
  'realtime-log': [...IDENTITY, 'error', 'level', 'scene', 'diagnostics', 'network_type'],
}

/**
 * Texts stay without quotes and objects become JSON. A cyclic object makes JSON.stringify throw
 * and ends as its plain String() form.
 */
function asText(value: unknown): string {
  if (typeof value !== 'object') return String(value)
  try {
    return JSON.stringify(value)
  }
  catch {
    return String(value)
  }
}

/** Queues log records and sends them in batches of one topic. It never fails: what can't be sent is dropped. */
export class LogSink {
  private queue: QueuedEntry[] = []
  private timer: ReturnType<typeof setTimeout> | null = null
  private sending = false

  constructor(private send: SendLogs, private now: () => number = Date.now) {}

  report(topic: LogTopic, record: LogRecord): Promise<HttpAnswer | undefined> {
    return new Promise((resolve) => {
      if (this.queue.length >= QUEUE_LIMIT && !this.makeRoom(topic)) return resolve(undefined)
      const contents = Object.fromEntries(FIELDS[topic]
        .filter(name => record[name] !== undefined && record[name] !== null)
        .map(name => [name, asText(record[name])]))
      this.queue.push({ topic, entry: { contents, time: this.now() }, done: resolve })
      // No timer is needed while a batch is under way, because its end calls flush again.
      if (this.queue.length >= BATCH_SIZE) this.flush()
      else if (!this.sending && this.timer === null) this.timer = setTimeout(() => this.flush(), FLUSH_DELAY)
    })
  }

  /** Errors are worth more than records: those go first when the queue is full. */
  private makeRoom(topic: LogTopic): boolean {
    const record = this.queue.findIndex(waiting => waiting.topic === 'record-log')
    if (record < 0 && topic === 'record-log') return false
    // Takes out the oldest waiting record or, if there is none, the oldest error at index 0.
    // Calling done() settles its promise, which would otherwise stay pending forever.
    this.queue.splice(Math.max(0, record), 1)[0]!.done()
    return true
  }

  flush(): void {
    if (this.timer !== null) clearTimeout(this.timer)
    this.timer = null
    const topic = this.queue[0]?.topic
    if (this.sending || !topic) return

    // The oldest entry decides the topic; others of that topic are picked from behind it, in their
    // order, up to ten.
    const batch = this.queue.filter(waiting => waiting.topic === topic).slice(0, BATCH_SIZE)
    this.queue = this.queue.filter(waiting => !batch.includes(waiting))
    this.sending = true
    // deliver turns a rejected send into undefined. If it rejected instead, `sending` would stay
    // true and nothing more would leave the queue.
    void this.deliver(topic, batch).then((answer) => {
      batch.forEach(sent => sent.done(answer))
      this.sending = false
      this.flush()
    })
  }

  private async deliver(topic: LogTopic, batch: QueuedEntry[]): Promise<HttpAnswer | undefined> {
    const body = { logs: batch.map(waiting => waiting.entry), source: '' }
    const attempt = () => this.send(topic, body).catch(() => undefined)
    const answer = await attempt()
    // A 404 is final, while 429, 5xx and a failed send get one more attempt after a second, whose
    // outcome counts whatever it is.
    if (answer && answer.statusCode !== 429 && answer.statusCode < 500) return answer
    await new Promise(resolve => setTimeout(resolve, RETRY_DELAY))
    return attempt()
  }
}
