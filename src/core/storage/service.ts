import { isStorageLasting } from '@/platform/storage'
import { StorageDriver } from './driver'

export interface CacheEntry<T = unknown> {
  value: T
  /** Epoch milliseconds. */
  expireTime: number
}

/** Keys of the server's answers, which can be asked for again. */
export const ANSWER_PREFIX = 'api:'
/** Keys of the copies that serve without a network. */
export const AWAY_PREFIX = 'away:'

const SMALLEST_ANSWER = 2000

const FIRST_SWEEP_DELAY = 1500
const NEXT_SWEEP_DELAY = 50
const KEYS_PER_SWEEP = 4

function isCacheEntry(value: unknown): value is CacheEntry {
  return typeof value === 'object' && value !== null && 'value' in value && typeof (value as CacheEntry).expireTime === 'number'
}

/** Everything the app keeps on the device: plain values, and entries that expire. */
export class StorageService {
  private cleanupTimer: ReturnType<typeof setTimeout> | null = null
  private cleanupKeys: string[] | null = null
  private cleanupDone = false

  constructor(private driver: StorageDriver = new StorageDriver(), private now: () => number = Date.now) {}

  getRaw<T = unknown>(key: string): T | null {
    return (this.driver.get(key) ?? null) as T | null
  }

  /** For what several windows write to: what a full device didn't take in from this one would hide what the others have written since. */
  getShared<T = unknown>(key: string): T | null {
    return (this.driver.getShared(key) ?? null) as T | null
  }

  /** Never fails: a full device makes room, or the value is remembered until the app ends. */
  setRaw(key: string, value: unknown): void {
    try {
      this.set(key, value, () => this.expendable())
    }
    catch {
      this.driver.hold(key, value)
    }
  }

  /** For what the device itself keeps. False when there is nothing left to give up. */
  makeRoom(): boolean {
    const [first] = this.expendable()
    if (first !== undefined) this.driver.remove(first)
    return first !== undefined
  }

  /** What was written last under the key ends with the app: the device is full, or the browser keeps nothing. */
  isOnlyHere(key: string): boolean {
    return this.driver.isHeld(key) || (!isStorageLasting() && this.getRaw(key) !== null)
  }

  /** Another window of the browser may have written. */
  forget(): void {
    this.driver.forget()
  }

  remove(key: string): void {
    this.driver.remove(key)
  }

  /** Only for keys written with `setCache`: a plain value found under the key is removed. */
  getCache<T = unknown>(key: string): T | null {
    return this.getCacheEntry<T>(key)?.value ?? null
  }

  getCacheEntry<T = unknown>(key: string): CacheEntry<T> | null {
    const stored = this.driver.get(key)
    if (stored === undefined) return null
    if (isCacheEntry(stored) && this.now() <= stored.expireTime) return stored as CacheEntry<T>
    this.driver.remove(key)
    return null
  }

  /** For answers, which can be asked for again. Throws on a full device. */
  setCache(key: string, value: unknown, durationMs: number): void {
    if (!Number.isFinite(durationMs) || durationMs <= 0) throw new RangeError('durationMs must be greater than 0')
    this.set(key, { value, expireTime: this.now() + durationMs }, () => this.copies())
  }

  /** An entry that nothing can bring back, such as what a pupil was asked: like a plain value it always finds room. */
  setMark(key: string, value: unknown, durationMs: number): void {
    this.setRaw(key, { value, expireTime: this.now() + durationMs } satisfies CacheEntry)
  }

  /** Starts or resumes the removal of expired entries, which runs once in the life of the process. */
  scheduleCleanup(): void {
    if (!this.cleanupDone && this.cleanupTimer === null) this.armCleanup(FIRST_SWEEP_DELAY)
  }

  pauseCleanup(): void {
    if (this.cleanupTimer !== null) clearTimeout(this.cleanupTimer)
    this.cleanupTimer = null
  }

  /** On a full device one after the other of what is `expendable` goes, until there is room. */
  private set(key: string, value: unknown, expendable: () => string[]): void {
    try {
      this.driver.set(key, value)
    }
    catch (error) {
      const [first, ...others] = expendable()
      if (first === undefined) throw error
      this.driver.remove(first)
      this.set(key, value, () => others)
    }
  }

  private expendable(): string[] {
    return [...this.copies(), ...this.fetchedAnswers()]
  }

  /** Oldest first. */
  private copies(): string[] {
    return this.driver.keys()
      .filter(key => key.startsWith(AWAY_PREFIX))
      .map(key => ({ key, until: this.getCacheEntry(key)?.expireTime ?? 0 }))
      .sort((one, other) => one.until - other.until)
      .map(({ key }) => key)
  }

  /** What can be asked for again, largest first. Marks and what screens hand over to each other are small. */
  private fetchedAnswers(): string[] {
    return this.driver.keys()
      .map(key => ({ key, size: this.driver.size(key) }))
      .filter(({ key, size }) => size >= SMALLEST_ANSWER && isCacheEntry(this.driver.get(key)))
      .sort((one, other) => other.size - one.size)
      .map(({ key }) => key)
  }

  private armCleanup(delay: number): void {
    this.cleanupTimer = setTimeout(() => {
      this.cleanupTimer = null
      try {
        this.cleanUpSome()
      }
      catch {
        // The next show of the app goes on with the keys that are left.
      }
    }, delay)
  }

  private cleanUpSome(): void {
    const keys = (this.cleanupKeys ??= this.driver.keys())
    for (let visited = 0; visited < KEYS_PER_SWEEP && keys.length; visited++) {
      const key = keys.pop()!
      const stored = this.driver.get(key)
      if (isCacheEntry(stored) && this.now() >= stored.expireTime) this.driver.remove(key)
    }
    if (keys.length) return this.armCleanup(NEXT_SWEEP_DELAY)
    this.cleanupKeys = null
    this.cleanupDone = true
  }
}
