// The app's temporary files live in memory. A file's path is an address that a player or an image can show as it is.
const files = new Map<string, Blob>()

export function keepFile(content: Blob): string {
  const path = URL.createObjectURL(content)
  files.set(path, content)
  return path
}

/** The file at a path that `keepFile` gave, as long as nobody removed it. */
export const resolveLocalFile = (path: string): Blob | undefined => files.get(path)

/** Rejects when there is no such file. */
export async function readFile(path: string, start = 0, end?: number): Promise<Uint8Array<ArrayBuffer>> {
  const file = resolveLocalFile(path)
  if (!file) throw new Error('there is no such file')
  return new Uint8Array(await file.slice(start, end).arrayBuffer())
}

export function removeFile(path: string): void {
  if (files.delete(path)) URL.revokeObjectURL(path)
}
