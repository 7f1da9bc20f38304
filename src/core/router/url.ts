import { LegacyRouteAliases } from './aliases'

export type QueryValues = Record<string, unknown>

/** Percent-decodes every text once. */
export function decodeQuery(query: QueryValues = {}): Record<string, string> {
  return Object.fromEntries(Object.entries(query).map(([name, value]) => [name, typeof value === 'string' ? decodeText(value) : value])) as Record<string, string>
}

/** Percent-decodes a text, or leaves it as it was where that can't be done. */
export function decodeText(text: string): string {
  try {
    return decodeURIComponent(text)
  }
  catch {
    return text
  }
}

export function appendQuery(url: string, params: QueryValues = {}): string {
  const pairs = Object.entries(params)
    .filter(([, value]) => value !== null && value !== undefined)
    .map(([name, value]) => `${encodeURIComponent(name)}=${encodeURIComponent(String(value))}`)
  if (!pairs.length) return url
  return url + (url.includes('?') ? '&' : '?') + pairs.join('&')
}

/** The page's current address: old paths are replaced, and exactly one slash leads. Web addresses stay as they are. */
export function resolveRoute(url: string): string {
  if (/^[a-z][a-z\d+.-]*:\/\//i.test(url)) return url
  const at = url.indexOf('?')
  const path = (at < 0 ? url : url.slice(0, at)).replace(/^\/+/, '')
  const query = at < 0 ? '' : url.slice(at)
  return '/' + (LegacyRouteAliases.get(path) ?? path) + query
}
