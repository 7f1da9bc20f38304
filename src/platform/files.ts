// The app's temporary files live in memory. A file's path is an address that a player or an image can show as it is;
// only recordings get theirs when somebody plays them, for making it would hold up their scores.
const files = new Map<string, { content: Blob | Uint8Array<ArrayBuffer>, address?: string }>()
let recordings = 0

const nameless = (path: string) => path.split('#', 1)[0]!

/** An address has no ending. Where the kind of the file matters later, its name stands behind it, which players and images overlook. */
export function keepFile(content: Blob, name = ''): string {
  const address = URL.createObjectURL(content)
  files.set(address, { content, address })
  return name ? `${address}#${encodeURIComponent(name)}` : address
}

export function keepRecording(content: Uint8Array<ArrayBuffer>): string {
  const path = `recording:${++recordings}`
  files.set(path, { content })
  return path
}

/** Something was recorded since the app was started. */
export const hasRecorded = (): boolean => recordings > 0

/** The file at a path that one of the above gave, as long as nobody removed it. */
export function resolveLocalFile(path: string): Blob | undefined {
  const content = files.get(nameless(path))?.content
  return content instanceof Uint8Array ? new Blob([content], { type: 'audio/mpeg' }) : content
}

/** Where players and uploads find what stands at a path or an address. */
export function addressOf(path: string): string {
  const file = files.get(path)
  return file ? file.address ??= URL.createObjectURL(resolveLocalFile(path)!) : path
}

/** Rejects when there is no such file. */
export async function readFile(path: string, start = 0, end?: number): Promise<Uint8Array<ArrayBuffer>> {
  const content = files.get(nameless(path))?.content
  if (!content) throw new Error('there is no such file')
  const part = content.slice(start, end)
  return part instanceof Blob ? new Uint8Array(await part.arrayBuffer()) : part
}

export function removeFile(path: string): void {
  const { address } = files.get(nameless(path)) ?? {}
  files.delete(nameless(path))
  if (address) URL.revokeObjectURL(address)
}

/** For a file that was handed to the system, which may take its time to read it. */
export const removeFileLater = (path: string): void => void setTimeout(() => removeFile(path), 60_000)

/** Leaves a file in the device's downloads. */
export function saveFile(address: string, name: string): void {
  const link = document.createElement('a')
  Object.assign(link, { href: address, download: name })
  link.click()
}
