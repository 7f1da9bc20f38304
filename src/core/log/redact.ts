/**
 * Takes secrets out of what is about to be logged. redactSecrets finds them in text by pattern,
 * while sanitizeForLog walks through a value, blanks members by their name and passes strings on
 * to redactSecrets. The depth and the set of objects already met travel down with each step.
 * Routes are handled apart, by letting through only known forms.
 */
const BEARER = /Bearer\s+[\w.~-]+/gi
const QUERY_SECRET = /([?&](?:token|session_key|openid|unionid)=)[^&\s]*/gi
const JSON_SECRET = /("(?:token|session_key|openid|unionid|password)"\s*:\s*")(?:[^"\\]|\\.)*(")/gi
/**
 * Matches anywhere in a name, so "accessToken" is caught too. It has no g flag, since test() would
 * then remember its position from one name to the next.
 */
const SECRET_NAME = /authorization|password|passwd|secret|session[_-]?key|token|openid|unionid|phone(?!me)|mobile/i

const MAX_DEPTH = 6
const MAX_ITEMS = 100

export function redactSecrets(text: string): string {
  return text
    .replace(BEARER, 'Bearer [REDACTED]')
    .replace(QUERY_SECRET, '$1[REDACTED]')
    .replace(JSON_SECRET, '$1[REDACTED]$2')
}

/** A copy that is safe to send away: without secrets, and bounded unless asked otherwise. */
export function sanitizeForLog(value: unknown, depth = 0, seen = new Set<object>(), unbounded = false): unknown {
  if (typeof value === 'string') return redactSecrets(value)
  if (typeof value !== 'object' || value === null) return value
  // `unbounded` lifts the limits on depth and array length, but neither the redaction nor the
  // check for repeated objects.
  if (!unbounded && depth >= MAX_DEPTH) return '[MAX_DEPTH]'
  if (seen.has(value)) return '[CIRCULAR]'
  // Objects are never taken out again, which ends cycles and also writes an object shared by two
  // members only once.
  seen.add(value)

  const inner = (member: unknown) => sanitizeForLog(member, depth + 1, seen, unbounded)
  // The message and stack of an Error aren't enumerable, so Object.entries below would lose them.
  if (value instanceof Error) return sanitizeError(value, inner)
  if (Array.isArray(value)) return (unbounded ? value : value.slice(0, MAX_ITEMS)).map(inner)
  return Object.fromEntries(Object.entries(value).map(([name, member]) => [name, SECRET_NAME.test(name) ? '[REDACTED]' : inner(member)]))
}

function sanitizeError(error: Error, inner: (member: unknown) => unknown): unknown {
  const details = error as Error & Record<string, unknown>
  const extra = ['code', 'statusCode', 'response'].filter(name => details[name] !== undefined)
  return {
    name: error.name,
    message: redactSecrets(error.message),
    ...(error.stack && { stack: redactSecrets(error.stack) }),
    ...Object.fromEntries(extra.map(name => [name, inner(details[name])])),
  }
}

const ROUTE = /^(?:pages|(?:pkg|subpackage)\w*)\/[\w/-]+$/

/** The route without its query; anything that isn't one of the app's own routes is not told. */
export function sanitizeRoute(path: unknown): string {
  // "/pages/index/index?x=1" becomes "pages/index/index"; null and undefined become an empty text,
  // which doesn't match.
  const route = String(path ?? '').split('?')[0]!.replace(/^\//, '')
  return ROUTE.test(route) ? route.slice(0, 120) : '(unknown)'
}
