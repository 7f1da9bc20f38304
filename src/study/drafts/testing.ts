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
