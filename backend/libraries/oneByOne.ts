/** Does one thing after the other, whoever asks for it. What fails holds up nobody. */
export function oneByOne() {
  let last: Promise<unknown> = Promise.resolve()
  return <Made>(make: () => Promise<Made> | Made): Promise<Made> => {
    const made = last.then(make)
    last = made.catch(() => {})
    return made
  }
}
