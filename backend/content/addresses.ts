/** The content names its files by their place in the object storage; the app needs whole addresses. */
export function withAddresses<T>(content: T, origin: string): T {
  return JSON.parse(JSON.stringify(content), (_, value) =>
    typeof value === 'string' && value.startsWith('/yw-static/') ? `${origin}/cos${value}` : value)
}
