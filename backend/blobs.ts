import { createHash, randomUUID } from 'node:crypto'
import { createReadStream, createWriteStream, existsSync, linkSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, statSync, writeFileSync } from 'node:fs'
import { type FileHandle, open, opendir, rm, stat } from 'node:fs/promises'
import { join } from 'node:path'
import { pipeline } from 'node:stream/promises'

/** Here every file lies under the digest of what it holds. */
const CONTENTS = 'contents'

export interface Blob { bytes: Buffer, type: string }

/** Where an object lies, to be read in parts: a video would fill the memory. */
export interface StoredFile { path: string, size: number, type: string }

const digestOf = (text: string | Uint8Array) => createHash('sha256').update(text).digest('hex')

async function digestOfFile(path: string): Promise<string> {
  const digest = createHash('sha256')
  await pipeline(createReadStream(path), digest)
  return digest.digest('hex')
}

/** What ends like this is still being written. */
export const UNFINISHED = /\.(?:new|link|[\da-f]{8}(?:-[\da-f]{4}){3}-[\da-f]{12})$/

/** Whoever has sent nothing for so long has given up; nginx ends such a line after a minute. */
const LONGEST_SILENCE = 5 * 60 * 1000

interface Description { type: string, /** By it everything of somebody can be found. Former versions didn't write it down. */ key?: string }

/** Never written into a file that is there: copies of the data folder share it. */
function describe(file: string, { type, key }: Description): void {
  writeFileSync(`${file}.type.new`, `${type}\n${key}`, { flush: true })
  renameSync(`${file}.type.new`, `${file}.type`)
}

function descriptionOf(file: string): Description {
  const [type, ...key] = readFileSync(`${file}.type`, 'utf8').split('\n')
  return { type: type!, key: key.length ? key.join('\n') : undefined }
}

/** Files under opaque keys. A key may hold anything: on disk only its digest is used. What was taken in outlives a power cut, like the records that name it. */
export class BlobStore {
  constructor(private folder: string) {
    mkdirSync(join(folder, CONTENTS), { recursive: true })
  }

  put(key: string, bytes: Uint8Array, type = 'application/octet-stream'): void {
    const file = this.fileOf(key)
    describe(file, { type, key })
    writeFileSync(`${file}.new`, bytes, { flush: true })
    this.keepOnce(`${file}.new`, digestOf(bytes))
    renameSync(`${file}.new`, file)
  }

  /** Takes in a file as it arrives. What breaks off leaves nothing behind, and a name that is taken keeps its file: a teacher may have seen it. */
  async receive(key: string, source: AsyncIterable<Uint8Array>, type: string): Promise<void> {
    const file = this.fileOf(key)
    const arriving = `${file}.${randomUUID()}`
    const digest = createHash('sha256')
    try {
      await pipeline(source, async function* (chunks: AsyncIterable<Uint8Array>) {
        for await (const chunk of chunks) {
          digest.update(chunk)
          yield chunk
        }
      }, createWriteStream(arriving, { flush: true }))
      const received = digest.digest('hex')
      if (existsSync(file)) {
        // The same file comes again if only the answer was lost.
        if (await digestOfFile(file) !== received) throw Object.assign(new Error('Another file has this name'), { statusCode: 409 })
        return
      }
      describe(file, { type, key })
      this.keepOnce(arriving, received)
      renameSync(arriving, file)
    }
    finally {
      rmSync(arriving, { force: true })
    }
  }

  /** For what would fill the memory and can be made anew: it has no name, so the system lets it go when the server ends. */
  async scratch(): Promise<FileHandle> {
    const path = join(this.folder, `${randomUUID()}.new`)
    const file = await open(path, 'wx+')
    // Where a file in use can't lose its name, the next start tidies it up.
    await rm(path).catch(() => {})
    return file
  }

  find(key: string): StoredFile | null {
    const path = this.fileOf(key)
    return existsSync(path) ? { path, size: statSync(path).size, type: descriptionOf(path).type } : null
  }

  get(key: string): Blob | null {
    const file = this.fileOf(key)
    if (!existsSync(file)) return null
    return { bytes: readFileSync(file), type: descriptionOf(file).type }
  }

  has(key: string): boolean {
    return existsSync(this.fileOf(key))
  }

  /** Equal files lie on the disk once, under several names: the app uploads copies of what the speech service has heard. */
  private keepOnce(file: string, digest: string): void {
    const known = join(this.folder, CONTENTS, digest)
    try {
      if (!existsSync(known)) return linkSync(file, known)
      linkSync(known, `${file}.link`)
      renameSync(`${file}.link`, file)
    }
    catch {
      // Some disks give a file one name only, and none gives it any number of them.
    }
  }

  /** Here at once, whoever has copies of the data folder. The same bytes under another key stay. */
  async delete(key: string): Promise<void> {
    const file = this.fileOf(key)
    if (existsSync(file)) rmSync(join(this.folder, CONTENTS, await digestOfFile(file)), { force: true })
    // Last what tells the key: if this breaks off, it is found again.
    for (const end of ['', '.new', '.type']) rmSync(file + end, { force: true })
  }

  /** The keys of all files that are kept, as far as they are known. */
  * keys(): Generator<string> {
    for (const name of readdirSync(this.folder)) {
      const { key } = name.endsWith('.type') ? descriptionOf(join(this.folder, name.slice(0, -'.type'.length))) : {}
      if (key !== undefined) yield key
    }
  }

  /** Lets go what was still arriving when the server was killed, and what has lost its last name to something newer. */
  async tidy(): Promise<void> {
    for await (const { name } of await opendir(this.folder)) {
      const file = join(this.folder, name)
      if (!UNFINISHED.test(name)) continue
      // Others arrive meanwhile and get their name, also at a second server on this folder.
      const found = await stat(file).catch(() => undefined)
      if (found && found.mtimeMs < Date.now() - LONGEST_SILENCE) await rm(file)
    }
    for await (const { name } of await opendir(join(this.folder, CONTENTS))) {
      const file = join(this.folder, CONTENTS, name)
      // Somebody's files may just be deleted.
      if ((await stat(file).catch(() => undefined))?.nlink === 1) await rm(file, { force: true })
    }
  }

  private fileOf(key: string): string {
    return join(this.folder, digestOf(key))
  }
}
