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
