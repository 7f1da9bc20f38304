/**
 * Takes a name that only one can have, in all windows of the browser. The returned function gives it back, and so does the end of the window.
 * Undefined when somebody else has it.
 */
export async function claim(name: string): Promise<(() => void) | undefined> {
  return new Promise((resolve, reject) => {
    const hold = (lock: Lock | null) => lock ? new Promise<void>(resolve) : resolve(undefined)
    navigator.locks.request(name, { ifAvailable: true }, hold).catch(reject)
  })
}
