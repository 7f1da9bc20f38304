/** For what never changes while the server runs: it is worked out when somebody asks for it first. */
export function remembered<Wanted extends unknown[], Value>(workOut: (...wanted: Wanted) => Value, keyOf: (...wanted: Wanted) => unknown = (...[first]) => first) {
  const known = new Map<unknown, Value>()
  return (...wanted: Wanted): Value => {
    const key = keyOf(...wanted)
    if (!known.has(key)) known.set(key, workOut(...wanted))
    return known.get(key)!
  }
}
