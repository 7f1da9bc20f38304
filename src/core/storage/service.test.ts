/*
 * Runs the storage service and its driver against a backend in memory, with a clock that moves
 * only when a test moves it. Full devices are played by replacing `backend.set`, which the driver
 * looks up at each call. What is left is then read from `backend.values`, past the driver's
 * memory.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { StorageDriver } from './driver'
import { StorageService } from './service'

function memoryBackend() {
  const values = new Map<string, string>()
  return {
    values,
    // Values are kept as JSON text, so each read builds a new object and no test can change a
    // stored one by reference.
    get: (key: string) => values.has(key) ? JSON.parse(values.get(key)!) : undefined,
    set: (key: string, value: unknown) => void values.set(key, JSON.stringify(value)),
    remove: (key: string) => void values.delete(key),
    keys: () => [...values.keys()],
    size: (key: string) => values.get(key)?.length ?? 0,
  }
}

let backend: ReturnType<typeof memoryBackend>
let storage: StorageService

beforeEach(() => {
  // Has to come before the service is built, which takes hold of `Date.now` in its constructor.
  vi.useFakeTimers({ now: 1_000_000 })
  backend = memoryBackend()
  storage = new StorageService(new StorageDriver(backend))
})

test('an empty text is as absent as a key never written', () => {
  storage.setRaw('token', '')
  expect([storage.getRaw('token'), storage.getRaw('never')]).toEqual([null, null])
})

test('an entry is readable up to its last millisecond and then removed', () => {
  storage.setCache('entry', { n: 1 }, 100)
  // Written at 1,000,000 for 100 ms, the entry ends at 1,000,100, and that millisecond still
  // counts.
  vi.advanceTimersByTime(100)
  expect(storage.getCache('entry')).toEqual({ n: 1 })
  vi.advanceTimersByTime(1)
  expect(storage.getCache('entry')).toBeNull()
  expect(backend.values.has('entry')).toBe(false)
})

test('a plain value under an expiring key is removed, an entry holding null is not', () => {
  storage.setRaw('plain', 7)
  storage.setCache('nothing', null, 100)
  expect(storage.getCache('plain')).toBeNull()
  expect(storage.getRaw('plain')).toBeNull()
  // `getCache` gives null for a missing entry too, so only the entry itself tells the two apart.
  expect(storage.getCacheEntry('nothing')).toMatchObject({ value: null })
})

test.each([0, -1, Infinity, NaN])('a lifetime of %s is refused and the old value stays', (duration) => {
  storage.setCache('entry', 'old', 100)
  expect(() => storage.setCache('entry', 'new', duration)).toThrow(new RangeError('durationMs must be greater than 0'))
  expect(storage.getCache('entry')).toBe('old')
})

test('changing a value that was read changes nothing that is remembered', () => {
  storage.setRaw('userInfo', { userid: 1 })
  // `userInfo` is answered from the driver's memory; without a copy for each reader this
  // assignment would change what is remembered.
  storage.getRaw<{ userid: number }>('userInfo')!.userid = 2
  expect(storage.getRaw('userInfo')).toEqual({ userid: 1 })
})

test('a device that takes nothing in any more forgets who signs in only when the app ends', () => {
  storage.setRaw('token', 'old')
  const { set } = backend
  backend.set = () => { throw new Error('full') }
  storage.setRaw('token', 'new')
  // Drops what was read earlier but not what the device refused, otherwise the backend's 'old'
  // would come back.
  storage.forget()
  expect(storage.getRaw('token')).toBe('new')
  backend.set = set
  storage.setRaw('token', 'newest')
  expect([storage.getRaw('token'), backend.get('token')]).toEqual(['newest', 'newest'])
  backend.set = () => { throw new Error('full') }
  // `structuredClone` throws on a reactive proxy, so a held value has to go through JSON first.
  storage.setRaw('book-history', reactive({ book_id: 7 }))
  expect(storage.getRaw('book-history')).toEqual({ book_id: 7 })
})

test('a storage full of texts gives up the largest for who signs in and for what was shown once, and keeps what was handed over', () => {
  const text = (length: number) => ({ text: '读'.repeat(length) })
  storage.setCache('article/catalog:1', text(3000), 1000)
  storage.setCache('article/catalog:2', text(5000), 1000)
  storage.setCache('homework_group', 'handed over', 1000)
  storage.setRaw('unsent', text(9000))
  const { set } = backend
  backend.set = (key, value) => {
    if (backend.values.size >= 4) throw new Error('full')
    set(key, value)
  }
  // Four keys are the limit here, so one has to go. `unsent` is the largest but a plain value, and
  // `homework_group` is under 2000 characters; of the two catalogs the one with 5000 goes first.
  storage.setRaw('token', 'new')
  expect([...backend.values.keys()].sort()).toEqual(['article/catalog:1', 'homework_group', 'token', 'unsent'])
  storage.setMark('advert shown', 1, 1000)
  expect([...backend.values.keys()].sort()).toEqual(['advert shown', 'homework_group', 'token', 'unsent'])
})

test('copies for a device without a network make room first, the oldest before the others, also for new answers', () => {
  for (const [name, age] of [['newest', 300], ['oldest', 100], ['older', 200]] as const) storage.setCache(`away:${name}`, name, age)
  storage.setCache('catalog', { text: '读'.repeat(9000) }, 1000)
  const { set } = backend
  backend.set = (key, value) => {
    if (backend.values.size >= 4) throw new Error('full')
    set(key, value)
  }
  // Copies go by the time they expire, not by size: 1,000,100 makes room for the token, 1,000,200
  // for the lesson and 1,000,300 for the poem.
  storage.setRaw('token', 'new')
  storage.setCache('lesson', 'new', 1000)
  expect([...backend.values.keys()].sort()).toEqual(['away:newest', 'catalog', 'lesson', 'token'])
  storage.setCache('poem', 'new', 1000)
  // `setCache` gives up copies only. None is left, so it throws, although `setRaw` could still
  // have removed `catalog`.
  expect(() => storage.setCache('another', 'new', 1000)).toThrow('full')
})

test('the sweep removes four entries at a time, stops with the app and goes on with the next show', () => {
  for (let n = 0; n < 5; n++) storage.setCache(`old${n}`, n, 10)
  storage.setRaw('kept', 'value')
  storage.setCache('live', 1, 60_000)
  storage.scheduleCleanup()
  // The sweep takes keys from the end: `live`, `kept`, `old4` and `old3`. Two of them have
  // expired, so five of seven entries are left.
  vi.advanceTimersByTime(1500)
  storage.pauseCleanup()
  const left = backend.values.size
  vi.advanceTimersByTime(10_000)
  expect(backend.values.size).toBe(left)

  storage.scheduleCleanup()
  vi.advanceTimersByTime(1600)
  expect([...backend.values.keys()].sort()).toEqual(['kept', 'live'])

  storage.setCache('later', 1, 10)
  vi.advanceTimersByTime(100)
  // The sweep has been through its keys once, so this starts nothing and the expired entry stays
  // until it is read.
  storage.scheduleCleanup()
  vi.advanceTimersByTime(5000)
  expect(backend.values.has('later')).toBe(true)
})
