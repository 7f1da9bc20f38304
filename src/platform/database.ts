import { MEDIA_CACHE } from './offline/mediaCache'

const NAME = 'voxbell'
const STORE = 'work'

const MEGABYTE = 1024 * 1024
/** Larger ones would fill the memory of a cheap phone. */
const LARGEST_BYTES = 20 * MEGABYTE

interface Entry { key: string, file?: Blob }
/** The private windows of Safari take bytes, but no files. */
interface Stored { key: string, file?: Blob | { bytes: ArrayBuffer, type: string } }

const outcome = <T>(request: IDBRequest<T>) => new Promise<T>((resolve, reject) => {
  request.onsuccess = () => resolve(request.result)
  request.onerror = () => reject(request.error)
})

/** Each step opens the database anew, for browsers cut the connection of an app that was away for long. */
async function use<T>(mode: IDBTransactionMode, ask: (store: IDBObjectStore) => IDBRequest<T>): Promise<T> {
  const opening = indexedDB.open(NAME, 1)
  opening.onupgradeneeded = () => opening.result.createObjectStore(STORE, { keyPath: 'key' })
  const database = await outcome(opening)
  try {
    const transaction = database.transaction(STORE, mode)
    const request = ask(transaction.objectStore(STORE))
    // A full device is noticed only at the very end.
    await new Promise((resolve, reject) => {
      transaction.oncomplete = resolve
      transaction.onabort = () => reject(transaction.error)
    })
    return request.result
  }
  finally {
    database.close()
  }
}

const beginningWith = (start: string) => IDBKeyRange.bound(start, `${start}\uFFFF`)

async function toBytes(entry: Entry): Promise<Stored> {
  const { file } = entry
  return file && file.size <= LARGEST_BYTES ? { ...entry, file: { bytes: await file.arrayBuffer(), type: file.type } } : entry
}

const toFile = ({ file, ...entry }: Stored): Entry => ({ ...entry, file: !file || file instanceof Blob ? file : new Blob([file.bytes], file) })

/** Pictures and sounds that were kept for a time without a network can be fetched again. */
async function makeRoom(): Promise<void> {
  try {
    await caches.delete(MEDIA_CACHE)
  }
  catch {
    // Some browsers have no such place.
  }
}

/** The browser's database takes whole files, also films. It may be forbidden, and it may be full: then its promises reject. */
export const database = {
  async all<Value extends Entry>(start: string): Promise<Value[]> {
    const stored = await use<Stored[]>('readonly', store => store.getAll(beginningWith(start)))
    return stored.map(toFile) as Value[]
  },

  keys: (start: string): Promise<string[]> => use('readonly', store => store.getAllKeys(beginningWith(start)) as IDBRequest<string[]>),

  async put<Value extends Entry>(entry: Value): Promise<void> {
    const write = (stored: Stored) => use('readwrite', store => store.put(stored))
    try {
      await write(entry)
    }
    catch {
      await makeRoom()
      await write(await toBytes(entry))
    }
  },

  remove: (start: string): Promise<void> => use('readwrite', store => store.delete(beginningWith(start))),
}
