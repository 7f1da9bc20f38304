import { createHash } from 'node:crypto'
import { existsSync, mkdirSync, readFileSync, renameSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'

export interface Blob { bytes: Buffer, type: string }

/** Files under opaque keys. A key may hold anything: on disk only its digest is used. */
export class BlobStore {
  constructor(private folder: string) {
    mkdirSync(folder, { recursive: true })
  }

  put(key: string, bytes: Uint8Array, type = 'application/octet-stream'): void {
    const file = this.fileOf(key)
    writeFileSync(`${file}.type`, type)
    writeFileSync(`${file}.new`, bytes)
    renameSync(`${file}.new`, file)
  }

  get(key: string): Blob | null {
    const file = this.fileOf(key)
    if (!existsSync(file)) return null
    return { bytes: readFileSync(file), type: readFileSync(`${file}.type`, 'utf8') }
  }

  has(key: string): boolean {
    return existsSync(this.fileOf(key))
  }

  private fileOf(key: string): string {
    return join(this.folder, createHash('sha256').update(key).digest('hex'))
  }
}
