/** Rejects when the system refuses. */
export async function writeClipboard(text: string): Promise<void> {
  await navigator.clipboard.writeText(text)
}

/** The text that was copied last. Rejects when the system or the pupil refuses. */
export const readClipboard = (): Promise<string> => navigator.clipboard.readText()
