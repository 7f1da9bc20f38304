/** Who asks for something that is on its way already gets the same answer; so does who asks within `lingers` milliseconds after it came. */
export function createSharedLoads(lingers = 0) {
  const known = new Map<string, Promise<unknown>>()

  return function share<Answer>(key: string, load: () => Promise<Answer>): Promise<Answer> {
    const earlier = known.get(key) as Promise<Answer> | undefined
    if (earlier) return earlier
    const answer = load()
    const forget = () => void known.delete(key)
    known.set(key, answer)
    answer.then(lingers ? () => void setTimeout(forget, lingers) : forget, forget)
    return answer
  }
}
