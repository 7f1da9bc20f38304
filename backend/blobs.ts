import { createHash, randomUUID } from 'node:crypto'
import { createWriteStream, existsSync, mkdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'

export interface Blob { bytes: Buffer, type: string }

/** Where an object lies, to be read in parts: a video would fill the memory. */
export interface StoredFile { path: string, size: number, type: string }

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

  /** Takes in a file as it arrives. What breaks off leaves nothing behind, and the former object stays. */
  async receive(key: string, source: AsyncIterable<Uint8Array>, type: string): Promise<void> {
    const file = this.fileOf(key)
    const arriving = `${file}.${randomUUID()}`
    try {
      await pipeline(source, createWriteStream(arriving))
      writeFileSync(`${file}.type`, type)
      renameSync(arriving, file)
    }
    catch (error) {
      rmSync(arriving, { force: true })
      throw error
    }
  }

  find(key: string): StoredFile | null {
    const path = this.fileOf(key)
    return existsSync(path) ? { path, size: statSync(path).size, type: readFileSync(`${path}.type`, 'utf8') } : null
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
