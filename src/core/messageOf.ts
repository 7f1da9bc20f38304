/** The text of whatever was thrown or refused: an error, a platform's {errMsg}, or a plain text. */
export function messageOf(error: unknown, fallback = ''): string {
  if (typeof error === 'string') return error || fallback
  const { message, errMsg } = (error ?? {}) as { message?: unknown, errMsg?: unknown }
  return String(message || errMsg || fallback)
}
