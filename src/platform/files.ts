// The app's temporary files live in memory. A file's path is an address that a player or an image can show as it is.
const files = new Map<string, Blob>()

/** What a file was made of, as long as that is at hand: browsers take a while to read a Blob. */
const contents = new WeakMap<Blob, Uint8Array<ArrayBuffer>>()

const addressOf = (path: string) => path.split('#', 1)[0]!

/** An address has no ending. Where the kind of the file matters later, its name stands behind it, which players and images overlook. */
export function keepFile(content: Blob, name = ''): string {
  const address = URL.createObjectURL(content)
  files.set(address, content)
  return name ? `${address}#${encodeURIComponent(name)}` : address
}

export function keepBytes(bytes: Uint8Array<ArrayBuffer>, type: string): string {
  const content = new Blob([bytes], { type })
  contents.set(content, bytes)
  return keepFile(content)
}

/** The file at a path that `keepFile` gave, as long as nobody removed it. */
export const resolveLocalFile = (path: string): Blob | undefined => files.get(addressOf(path))

/** Rejects when there is no such file. */
export async function readFile(path: string, start = 0, end?: number): Promise<Uint8Array<ArrayBuffer>> {
  const file = resolveLocalFile(path)
  if (!file) throw new Error('there is no such file')
  return contents.get(file)?.slice(start, end) ?? new Uint8Array(await file.slice(start, end).arrayBuffer())
}

export function removeFile(path: string): void {
  const address = addressOf(path)
  if (files.delete(address)) URL.revokeObjectURL(address)
}

/** Leaves a file in the device's downloads. */
export function saveFile(address: string, name: string): void {
  const link = document.createElement('a')
  Object.assign(link, { href: address, download: name })
  link.click()
}
