/** For what never changes while the server runs: it is worked out when somebody asks for it first. What doesn't exist is looked for again. */
export function remembered<Wanted extends unknown[], Value>(workOut: (...wanted: Wanted) => Value, keyOf: (...wanted: Wanted) => unknown = (...[first]) => first) {
  const known = new Map<unknown, Value>()
  return (...wanted: Wanted): Value => {
    const key = keyOf(...wanted)
    const value = known.get(key) ?? workOut(...wanted)
    if (value !== undefined) known.set(key, value)
    return value
  }
}
