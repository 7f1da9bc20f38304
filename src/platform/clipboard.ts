/** Rejects when the system refuses. */
export async function writeClipboard(text: string): Promise<void> {
  await navigator.clipboard.writeText(text)
}
