interface Kept { key: string, file?: Blob }

/** Takes the place of `platform/database`, for tests run without a browser. */
export function databaseInMemory() {
  const kept = new Map<string, Kept>()
  const keysFrom = (start: string) => [...kept.keys()].filter(key => key.startsWith(start)).sort()
  return {
    database: {
      keys: async (start: string) => keysFrom(start),
      all: async (start: string) => keysFrom(start).map(key => kept.get(key)),
      // Like a browser it refuses what can't be copied.
      put: async ({ file, ...plain }: Kept) => void kept.set(plain.key, { ...structuredClone(plain), file }),
      remove: async (start: string) => keysFrom(start).forEach(key => kept.delete(key)),
    },
  }
}

const claims = new Set<string>()

/** Takes the place of `platform/claim`. */
export const claimsInMemory = () => ({
  claim: async (name: string) => claims.has(name) ? undefined : claims.add(name) && (() => void claims.delete(name)),
})

/** The end of a window gives back what it has claimed. */
export const closeWindows = () => claims.clear()
