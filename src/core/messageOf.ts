/** How the platform writes down that no answer came. */
const NO_ANSWER = /^(?:request|uploadFile|downloadFile):fail/

/** The text of whatever was thrown or refused: an error, a platform's {errMsg}, or a plain text. */
export function messageOf(error: unknown, fallback = ''): string {
  if (typeof error === 'string') return error || fallback
  const { message, errMsg } = (error ?? {}) as { message?: unknown, errMsg?: unknown }
  const text = String(message || errMsg || fallback)
  // What the browser says of itself is for the log, not for a pupil.
  const isTechnical = [DOMException, TypeError, SyntaxError].some(kind => error instanceof kind) || NO_ANSWER.test(text)
  return fallback && isTechnical ? fallback : text
}
