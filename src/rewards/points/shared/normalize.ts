const POINTS_NUMERIC_FIELDS: ReadonlySet<string> = new Set([
  'type', 'vip_point_num', 'task_status', 'usable_point', 'done_times', 'done_status', 'gain_status', 'gain_points', 'un_gain_point',
  'total_usable_point', 'total_un_gain_point', 'deduct_point', 'gain_point', 'is_immediate_complete',
])
const POINTS_BOOLEAN_FIELDS: ReadonlySet<string> = new Set(['is_add', 'is_exchange', 'is_wish', 'is_expired', 'can_wish'])

const toNumber = (value: unknown) => typeof value === 'object' ? 0 : Number(value) || 0

function normalizeField(name: string, value: unknown): unknown {
  if (POINTS_NUMERIC_FIELDS.has(name)) return toNumber(value)
  if (POINTS_BOOLEAN_FIELDS.has(name)) return value === true || value === 1 || value === '1'
  return normalizePointsPayload(value)
}

/** The server writes counters, prices and flags as numbers, as texts, or not at all. Here they become numbers and booleans; ids stay as they came. */
export function normalizePointsPayload<Payload>(value: Payload): Payload {
  if (Array.isArray(value)) return value.map(normalizePointsPayload) as Payload
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([name, entry]) => [name, normalizeField(name, entry)])) as Payload
}
