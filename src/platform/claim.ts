/** How the claims of this window hear of their loss. */
const losses = new Set<() => void>()

// WebKit brings back a page that was left for another site, but not its claims.
window.addEventListener('pageshow', ({ persisted }) => persisted && losses.forEach(lost => lost()))

/**
 * Takes a name that only one window of the browser can have, also away from another one, which then hears that it is `lost`.
 * The returned function gives it back, and so does the end of the window.
 */
export function claim(name: string, lost: () => void): Promise<() => void> {
  return new Promise((resolve) => {
    const hold = () => new Promise<void>((end) => {
      losses.add(lost)
      resolve(() => {
        losses.delete(lost)
        end()
      })
    })
    const request = async () => navigator.locks.request(name, { steal: true }, hold)
    request().catch((error: Error) => {
      // Browsers without locks know of no other window: there everybody gets what they ask for.
      if (error.name !== 'AbortError') return resolve(() => {})
      losses.delete(lost)
      lost()
    })
  })
}

const PASSED_ON = 'passed on'

/** For what a window still had in hand when it lost a name. Through a channel of its own this window hears it, too: it may have taken the name back already. */
export function passOn(name: string, work: unknown): void {
  const channel = new BroadcastChannel(PASSED_ON)
  channel.postMessage({ name, work })
  channel.close()
}

export function onPassedOn<Work>(heard: (name: string, work: Work) => void): void {
  new BroadcastChannel(PASSED_ON).onmessage = ({ data: { name, work } }: MessageEvent<{ name: string, work: Work }>) => heard(name, work)
}

/** The names that some window has. One that stood still has heard by then of what it lost. */
export async function claimed(): Promise<Set<string>> {
  const ask = async () => navigator.locks.query()
  const { held = [] } = await ask().catch(() => ({ held: [] }))
  return new Set(held.map(({ name }) => name!))
}
