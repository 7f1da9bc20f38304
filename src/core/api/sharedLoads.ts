/** Who asks for something that is on its way already gets the same answer. */
export function createSharedLoads() {
  const pending = new Map<string, Promise<unknown>>()

  return function share<Answer>(key: string, load: () => Promise<Answer>): Promise<Answer> {
    const known = pending.get(key) as Promise<Answer> | undefined
    if (known) return known
    const answer = load().finally(() => pending.delete(key))
    pending.set(key, answer)
    return answer
  }
}
