/** Rejects when the system refuses, or the text can't be made. */
export async function writeClipboard(text: string | Promise<string>): Promise<void> {
  if (typeof text === 'string' || !('ClipboardItem' in window)) return navigator.clipboard.writeText(await text)
  // Safari copies only in answer to a tap, but then waits for a text that has yet to come from the server.
  const bytes = text.then(made => new Blob([made], { type: 'text/plain' }))
  try {
    await navigator.clipboard.write([new ClipboardItem({ 'text/plain': bytes })])
  }
  catch (error) {
    await text
    throw error
  }
}

/** The text that was copied last. Rejects when the system or the pupil refuses. */
export const readClipboard = (): Promise<string> => navigator.clipboard.readText()
