export type PageQuery = Record<string, string>

/** Splits a query text. Values stay percent-encoded: each page decodes its own query, once. */
function parseQuery(text: string): PageQuery {
  const pairs = new Map<string, string>()
  for (const piece of text.split('&')) {
    if (!piece) continue
    const at = piece.indexOf('=')
    const name = at < 0 ? piece : piece.slice(0, at)
    if (!pairs.has(name)) pairs.set(name, at < 0 ? '' : piece.slice(at + 1))
  }
  return Object.fromEntries(pairs)
}

/** Splits "/pages/list/index?id=1" into the route without its leading slash and the raw query. */
export function splitAddress(address: string): { route: string, query: PageQuery } {
  const at = address.indexOf('?')
  const path = at < 0 ? address : address.slice(0, at)
  return { route: path.replace(/^\/+/, ''), query: parseQuery(at < 0 ? '' : address.slice(at + 1)) }
}
