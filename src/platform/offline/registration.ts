import { onApp } from '../appEvents'
import { askWorker } from '../askWorker'
import { hasRecorded } from '../files'
import { whenIdle } from '../idle'
import { isStartFree } from '../newVersion'
import { alivePages } from '../pages'

/** By then the first page stands and what it shows was fetched. */
const CALM_AFTER = 2500
const ANSWER_LIMIT = 10_000

let registration: ServiceWorkerRegistration | undefined

/** Has the browser keep the whole app on the device. It can't on pages without a secure address; nothing else changes there. */
export function keepOnDevice(): void {
  if (!import.meta.env.PROD || !navigator.serviceWorker) return
  setTimeout(() => whenIdle(async () => {
    try {
      registration = await navigator.serviceWorker.register('/worker.js')
    }
    catch (error) {
      // The next start tries again.
      console.warn('[offline] the app is not kept yet', error)
    }
  }), CALM_AFTER)
  // A newer version is fetched while nobody uses this one, so that the next start shows it.
  onApp('hide', () => void registration?.update().catch(() => {}))
}

/** A newer version is on the device. A reading may still be on its way to its score, also after its page is gone, and goes first. */
export const isNewVersionHere = (): boolean => !!registration?.waiting && !hasRecorded() && isStartFree(alivePages.value)

/** Its name; nothing when it mustn't take over. */
async function askNewVersion(question: 'may you take over?' | 'take over'): Promise<string | null> {
  if (!isNewVersionHere()) return null
  return askWorker<string | null>(registration!.waiting!, question, ANSWER_LIMIT).catch(() => null)
}

/** Name of the newer version, if it may take over at once. */
export const newVersionName = (): Promise<string | null> => askNewVersion('may you take over?')

/** Begins anew with the newer version. False when something else is open by now. */
export async function takeNewVersion(): Promise<boolean> {
  const restart = new AbortController()
  navigator.serviceWorker.addEventListener('controllerchange', () => location.reload(), { signal: restart.signal })
  const isTaken = !!await askNewVersion('take over')
  if (!isTaken) restart.abort()
  return isTaken
}
