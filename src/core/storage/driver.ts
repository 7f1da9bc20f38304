import { platformStorage } from '@/platform/storage'

interface StorageBackend {
  get(key: string): unknown
  set(key: string, value: unknown): void
  remove(key: string): void
  keys(): string[]
  size(key: string): number
}

// Read on every request and every guarded move, so they are answered from memory.
const HOT_KEYS = new Set(['privacy_agreed', 'token', 'userInfo', 'pad_display_size'])

const present = (value: unknown) => value === '' || value === null ? undefined : value

/** Callers may change what they get without changing what is remembered. */
const copy = (value: unknown) => typeof value === 'object' && value !== null ? structuredClone(value) : value

/** A thin layer over the platform's storage. An empty text and a missing key are the same thing: absent. */
export class StorageDriver {
  private memo = new Map<string, unknown>()
  /** What a full device didn't take in. */
  private held = new Map<string, unknown>()

  constructor(private backend: StorageBackend = platformStorage) {}

  get(key: string): unknown {
    if (this.held.has(key)) return copy(this.held.get(key))
    if (this.memo.has(key)) return copy(this.memo.get(key))
    const value = present(this.backend.get(key))
    if (HOT_KEYS.has(key)) this.memo.set(key, copy(value))
    return value
  }

  /** As every window finds it, without what this one holds. */
  getShared(key: string): unknown {
    return present(this.backend.get(key))
  }

  set(key: string, value: unknown): void {
    this.backend.set(key, value)
    this.held.delete(key)
    if (HOT_KEYS.has(key)) this.memo.set(key, copy(present(this.backend.get(key))))
  }

  remove(key: string): void {
    this.backend.remove(key)
    this.held.delete(key)
    if (HOT_KEYS.has(key)) this.memo.set(key, undefined)
  }

  /** Remembers a value until the app ends, as the device would: a page's state can't be copied as it is. */
  hold(key: string, value: unknown): void {
    this.held.set(key, present(JSON.parse(JSON.stringify(value) ?? '""')))
  }

  isHeld(key: string): boolean {
    return this.held.has(key)
  }

  /** Another window may have written: what was read earlier counts no longer. */
  forget(): void {
    this.memo.clear()
  }

  keys(): string[] {
    return this.backend.keys() ?? []
  }

  size(key: string): number {
    return this.backend.size(key)
  }
}
