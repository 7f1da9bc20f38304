// The app's own values and the device's records live side by side under two prefixes:
// clearing or listing the first never touches the second.
const APP = 'voxbell:'
const DEVICE = 'voxbell-device:'

const memory = new Map<string, string>()

/** Some browsers forbid storage altogether; the app then remembers until it is closed. */
function store(kind: 'localStorage' | 'sessionStorage' = 'localStorage'): Pick<Storage, 'getItem' | 'setItem' | 'removeItem'> & { names(): string[] } {
  try {
    const real = window[kind]
    return {
      getItem: name => real.getItem(name),
      setItem: (name, value) => real.setItem(name, value),
      removeItem: name => real.removeItem(name),
      names: () => Array.from({ length: real.length }, (_, index) => real.key(index)!),
    }
  }
  catch {
    return {
      getItem: name => memory.get(name) ?? null,
      setItem: (name, value) => void memory.set(name, value),
      removeItem: name => void memory.delete(name),
      names: () => [...memory.keys()],
    }
  }
}

/** Whether the browser keeps anything at all when the app is closed. */
export function isStorageLasting(): boolean {
  try {
    return !!window.localStorage
  }
  catch {
    return false
  }
}

const createStorage = (kind?: 'sessionStorage') => ({
  get(key: string): unknown {
    const text = store(kind).getItem(APP + key)
    if (text === null) return undefined
    try {
      return JSON.parse(text)
    }
    catch {
      return undefined
    }
  },
  set(key: string, value: unknown): void {
    store(kind).setItem(APP + key, JSON.stringify(value) ?? '""')
  },
  remove(key: string): void {
    store(kind).removeItem(APP + key)
  },
  /** How many characters the value takes. */
  size: (key: string): number => store(kind).getItem(APP + key)?.length ?? 0,
  keys(): string[] {
    return store(kind).names().filter(name => name.startsWith(APP)).map(name => name.slice(APP.length))
  },
})

/** The platform's synchronous storage. Values keep their type and are copies; writing may throw when it is full. */
export const platformStorage = createStorage()
/** The same for one window alone: it outlives a reload, and no other window sees it. */
export const windowStorage = createStorage('sessionStorage')

/** Another window of the browser has changed what is stored under that key; an empty one means everything. */
export const onStorageChanged = (listener: (key: string) => void): void =>
  addEventListener('storage', ({ key }) => listener(key?.replace(APP, '') ?? ''))

/** The same for a window that nobody looks at: whatever is still on its way there is older. */
export const onStorageOvertaken = (listener: (key: string) => void): void =>
  onStorageChanged(key => document.hidden && listener(key))

/** Gives something up that can be fetched again. False when there is nothing left. */
let makeRoom = (): boolean => false

export function makeRoomBy(giveUp: () => boolean): void {
  makeRoom = giveUp
}

/** Texts that belong to the device rather than to the app's storage, such as the answer to the consent question. */
export const deviceRecords = {
  get: (key: string): string | null => memory.get(DEVICE + key) ?? store().getItem(DEVICE + key),
  /** On a full device the record holds until the app ends. */
  set(key: string, value: string): void {
    // First, for where storage is forbidden the record is written to the memory, too.
    memory.delete(DEVICE + key)
    try {
      store().setItem(DEVICE + key, value)
    }
    catch {
      if (makeRoom()) this.set(key, value)
      else memory.set(DEVICE + key, value)
    }
  },
}
