import type { LaunchOptions } from '../appStore'

export interface AnalyticsSink {
  init(): void
  resume(options: LaunchOptions): void
  pause(): void
  setOpenid(openid: string): void
  trackEvent(name: string, payload: Record<string, unknown>): void
}

interface TrackerParts {
  sink?: AnalyticsSink
  isAllowed(): boolean
  /** Routes of the open pages, oldest first. */
  routes(): string[]
  userid(): string
}

interface EventOptions { reportCurrentPage?: boolean, reportSourcePage?: boolean, sourcePage?: 'current' }

const UNKNOWN = '000000'

/** Forms analytics events. No sink is configured in this system, so nothing leaves the device. */
export class AnalyticsTracker {
  constructor(private parts: TrackerParts) {}

  /** Tells whether the event went to a sink. */
  report(event: string, params: Record<string, unknown> = {}, options: EventOptions = {}): boolean {
    const { sink, isAllowed, routes, userid } = this.parts
    if (!sink || !event || !isAllowed()) return false
    const [current = UNKNOWN, previous = UNKNOWN] = routes().reverse()
    const payload: Record<string, unknown> = { ...params, userid: userid() || UNKNOWN }
    if (options.reportCurrentPage) payload.current_page ??= current
    if (options.reportSourcePage !== false) payload.source_page ??= options.sourcePage === 'current' ? current : previous
    sink.trackEvent(event, payload)
    return true
  }
}
