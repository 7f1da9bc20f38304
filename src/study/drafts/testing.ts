interface Kept { key: string, file?: Blob }

/** Like a browser it refuses what can't be copied, and gives each window a copy of its own. */
const copyOf = ({ file, ...plain }: Kept): Kept => ({ ...structuredClone(plain), file })

/** Takes the place of `platform/database`, for tests run without a browser. */
export function databaseInMemory() {
  const kept = new Map<string, Kept>()
  const keysFrom = (start: string) => [...kept.keys()].filter(key => key.startsWith(start)).sort()
  return {
    database: {
      keys: async (start: string) => keysFrom(start),
      all: async (start: string) => keysFrom(start).map(key => copyOf(kept.get(key)!)),
      put: async (piece: Kept) => void kept.set(piece.key, copyOf(piece)),
      remove: async (start: string) => keysFrom(start).forEach(key => kept.delete(key)),
    },
  }
}

const never = () => new Promise<never>(() => {})

/** What the windows of one browser have claimed. The returned function is for one of them. */
export function createClaims() {
  const claims = new Map<string, { isOpen(): boolean, lost(): void }>()
  const listeners = new Set<(name: string, work: never) => void>()
  const aMoment = async (steps: number) => {
    while (steps--) await null
  }
  return (isOpen: () => boolean) => ({
    async claim(name: string, lost: () => void) {
      if (!isOpen()) return never()
      const before = claims.get(name)
      const mine = { isOpen, lost }
      claims.set(name, mine)
      // Browsers grant a claim before the other window hears of its loss.
      void aMoment(20).then(before?.lost)
      return () => void (claims.get(name) === mine && claims.delete(name))
    },
    async claimed() {
      await aMoment(40)
      return isOpen() ? new Set(claims.keys()) : never()
    },
    passOn(name: string, work: unknown): void {
      if (isOpen()) for (const heard of listeners) void aMoment(20).then(() => heard(name, structuredClone(work) as never))
    },
    onPassedOn(heard: (name: string, work: never) => void): void {
      listeners.add((name, work) => isOpen() && heard(name, work))
    },
    /** The end of a window gives back what it has claimed. */
    close() {
      for (const [name, claim] of claims) {
        if (claim.isOpen !== isOpen) continue
        claims.delete(name)
        claim.lost()
      }
    },
  })
}

/** Chooses what happens on an evening. The same number gives the same evening again. */
export function chance(seed: number) {
  let state = seed + 1
  return (below: number) => {
    state = Math.imul(state ^ state >>> 15, 0x2C1B3C6D) + 0x9E3779B9 | 0
    return (state >>> 8) % below
  }
}
