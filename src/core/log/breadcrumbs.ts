/**
 * Keeps a trail of what the app did in module state: the latest breadcrumbs, a tally of stages and
 * the last memory warning. The list, the tally and the length of texts are bounded, so recording
 * can go on for as long as the app runs. readTrail hands out copies of the crumbs and the tally,
 * so changing the result doesn't change the trail.
 */
export interface Breadcrumb { at: number, stage: string, details?: Record<string, unknown> }

const MAX_CRUMBS = 16
const MAX_STAGES = 32
const MAX_DETAILS = 4
const MAX_TEXT = 120

const started = Date.now()
const recent: Breadcrumb[] = []
const counts = new Map<string, number>()
const memory = { count: 0, level: null as number | null, at: 0 }

const uptime = () => Math.max(0, Date.now() - started)

/** Notes what the app was doing, for the diagnostics of a later fault. */
export function recordBreadcrumb(stage: string, details?: Record<string, unknown>): void {
  // Once 32 stages are known, a new one is no longer tallied, but it still enters the recent list.
  if (counts.has(stage) || counts.size < MAX_STAGES) counts.set(stage, (counts.get(stage) ?? 0) + 1)
  recent.push({ at: uptime(), stage, ...(details && { details: shorten(details) }) })
  if (recent.length > MAX_CRUMBS) recent.shift()
}

function shorten(details: Record<string, unknown>): Record<string, unknown> {
  return Object.fromEntries(Object.entries(details).slice(0, MAX_DETAILS)
    .map(([name, value]) => [name, typeof value === 'string' ? value.slice(0, MAX_TEXT) : value]))
}

export function recordMemoryWarning({ level }: { level?: number }): void {
  memory.count++
  // A missing or non-finite level becomes null, while 0 is kept.
  memory.level = Number.isFinite(level) ? level! : null
  memory.at = Date.now()
}

export function readTrail() {
  // Spreading a count of 0 adds nothing, so `memory` is absent until the first warning.
  return {
    uptimeMs: uptime(),
    counts: Object.fromEntries(counts),
    recent: recent.map(crumb => ({ ...crumb, ...(crumb.details && { details: { ...crumb.details } }) })),
    ...(memory.count && { memory: { count: memory.count, level: memory.level, agoMs: Date.now() - memory.at } }),
  }
}
