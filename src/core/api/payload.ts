/** Some endpoints answer with an object, others with the same object as JSON text. */
export function decodeResponsePayload<T = Record<string, unknown>>(data: unknown): T {
  return (typeof data === 'string' ? JSON.parse(data) : data) as T
}
