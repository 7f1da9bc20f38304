import { MEDIA_CACHE } from './offline/mediaCache'

const NAME = 'voxbell'
const STORE = 'work'

/** What is kept has its key in itself. */
interface Keyed { key: string }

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

/** The browser's database takes whole files, also films. It may be forbidden, and it may be full: then its promises reject. */
export const database = {
  all: <Value extends Keyed>(start: string): Promise<Value[]> => use('readonly', store => store.getAll(beginningWith(start))),

  async put<Value extends Keyed>(value: Value): Promise<void> {
    const write = () => use('readwrite', store => store.put(value))
    try {
      await write()
    }
    catch {
      // Pictures and sounds that were kept for a time without a network can be fetched again.
      await caches.delete(MEDIA_CACHE)
      await write()
    }
  },

  remove: (start: string): Promise<void> => use('readwrite', store => store.delete(beginningWith(start))),
}
