/*
 * Turns a reported fault into a record and hands it to the log sink. Everyday outcomes are dropped
 * first; the rest is sanitized and joined with the user, page and device that the context names at
 * that moment. Some realtime faults also carry diagnostics, limited by the time of the last
 * snapshot of their kind, which is the only state kept between reports.
 */
import { ApiError } from '../api/errors'
import { sanitizeForLog } from './redact'
import type { LogRecord, LogSink, LogTopic } from './sink'

export type LogLevel = 'error' | 'warn' | 'info' | 'debug'
export type LogScene = 'default' | 'soe' | 'audio' | 'upload' | 'login' | 'request' | 'download'

export interface Report {
  error?: unknown
  data?: unknown
  scene?: LogScene
  level?: LogLevel
  page?: string
  userid?: string | number
  engine?: string
}

interface ReporterContext {
  userid(): string | number
  page(): string
  device(): Record<string, unknown> | ''
  version(): string
  platform(): string
  networkType(): string
  diagnostics(): unknown
}

/**
 * Milliseconds between two snapshots of the same kind.
 */
const SNAPSHOT_PAUSE = 10_000
const WEB_ASSEMBLY = /WebAssembly|Wasm|_malloc/
const FOREIGN_STACK = /__plugin__\/|plugin-private:\/\//
/**
 * Tested against name, message and errMsg joined by colons, so the class name of an error is
 * enough for a match.
 */
const WORTH_DIAGNOSTICS = /WebAssembly|Wasm|_malloc|Component is not found|Plugin .*not defined|TypeError|ReferenceError|RangeError|SpeechEngineError|InvalidArticleLink|operateRecorder:fail|语音启动超时|录音启动超时|评测结果超时|SocketTask/s
// What a pupil hears for reading carelessly is no fault of the app.
const ENCOURAGEMENT = /^(?:请认真朗读哦[!！~～]?|请认真背诵[!！]?)$/

interface ErrorDetails { name?: unknown, message?: unknown, errMsg?: unknown, stack?: unknown, code?: unknown, speechReported?: unknown }

const detailsOf = (error: unknown): ErrorDetails => typeof error === 'object' && error !== null ? error as ErrorDetails : {}

/** Turns faults into log records. It never throws and shows nothing. */
export class ErrorReporter {
  /**
   * With -Infinity the time passed is infinite, so the first fault of each kind gets its snapshot.
   */
  private lastSnapshot = { webAssembly: -Infinity, other: -Infinity }

  constructor(private sink: Pick<LogSink, 'report'>, private context: ReporterContext, private now: () => number = Date.now) {}

  async report(report: Report, topic: LogTopic = 'realtime-log'): Promise<unknown> {
    try {
      if (this.isExpected(report, topic)) return undefined
      // The await keeps a rejection of the sink inside this try; a bare return would let it
      // through to the caller.
      return await this.sink.report(topic, this.buildRecord(report, topic))
    }
    catch {
      return undefined
    }
  }

  private isExpected({ error, scene }: Report, topic: LogTopic): boolean {
    const realtime = topic === 'realtime-log'
    const text = typeof error === 'string' ? error : detailsOf(error).message
    // An error without a message becomes the text "undefined", which doesn't match.
    if (realtime && ENCOURAGEMENT.test(String(text))) return true
    if (realtime && error instanceof ApiError && error.code === 503 && error.message === '分数未达标') return true
    const { name, speechReported, code } = detailsOf(error)
    // Holds for both topics. The code may be a number or a text, hence the comparison as text.
    return scene === 'soe' && name === 'SpeechEngineError' && (speechReported === true || String(code) === '23104')
  }

  private buildRecord(report: Report, topic: LogTopic): LogRecord {
    const { context } = this
    const realtime = topic === 'realtime-log'
    const scene = report.scene ?? 'default'
    const system = sanitizeForLog(context.device()) as Record<string, unknown> | ''
    // '/unknown' counts as no page, so the context's page takes its place. `system` may be an
    // empty text, and then device_id is empty as well.
    const identity = {
      userid: report.userid ?? context.userid(),
      page: report.page && report.page !== '/unknown' ? report.page : context.page(),
      product: 'vxbl',
      system,
      platform: 'app',
      client_platform: context.platform(),
      device_id: (system && system.deviceId) || '',
      version: context.version(),
    }
    // The other topic carries its data uncut, and no error, level, scene or diagnostics.
    if (!realtime) return { ...identity, data: sanitizeForLog(report.data, 0, new Set(), true), engine: report.engine ?? '' }
    return {
      ...identity,
      data: sanitizeForLog(report.data),
      error: sanitizeForLog(report.error),
      level: report.level ?? 'error',
      scene,
      diagnostics: this.snapshot(report.error),
      ...(scene === 'soe' && { network_type: context.networkType(), engine: report.engine || undefined }),
    }
  }

  /**
   * Gives diagnostics only for a fault that is worth them and doesn't come too soon after the last
   * of its kind. Undefined leaves the field out, since the sink skips such values.
   */
  private snapshot(error: unknown): unknown {
    const { name, message, errMsg, stack } = detailsOf(error)
    const text = typeof error === 'object' && error !== null ? [name, message, errMsg].filter(part => typeof part === 'string').join(':') : String(error)
    const trace = typeof error === 'string' ? error : String(stack ?? '')
    const kind = WEB_ASSEMBLY.test(text) ? 'webAssembly' : 'other'
    // Faults whose stack leads into a plugin get no diagnostics, unless they concern WebAssembly.
    if (kind === 'other' && FOREIGN_STACK.test(trace)) return undefined
    if (!WORTH_DIAGNOSTICS.test(text)) return undefined

    const now = this.now()
    const since = now - this.lastSnapshot[kind]
    // After a snapshot at 0, a fault at 3000 gets none and one at 10000 does. A negative
    // difference means that the clock was set back, and then the pause is ignored.
    if (since >= 0 && since < SNAPSHOT_PAUSE) return undefined
    // Noted before the diagnostics are read, so a failed reading uses up the pause too.
    this.lastSnapshot[kind] = now
    try {
      return sanitizeForLog(this.context.diagnostics())
    }
    catch {
      return undefined
    }
  }
}
